/*
 * Wraps a few Windows services: version checks, looking up functions in modules, opening web
 * addresses and the performance counter. The two HighPrecisionTime functions belong together,
 * since tick counts mean nothing until the frequency turns them into milliseconds.
 */
#include "zylcore/system/System.h"

#include "zylcore/system/HighPrecisionTime.h"
#include "zylcore/text/Text.h"
#include "zylui/platform/platform.h"

namespace zylcore::utility {

bool IsRunningWindows8OrAbove()
{
    return IsWindowsVersionOrLater(6, 2);
}

bool IsWindowsVersionOrLater(ULong32 major, ULong32 minor)
{
    OSVERSIONINFOEXW wanted = {};
    wanted.dwOSVersionInfoSize = sizeof(wanted);
    wanted.dwMajorVersion = major;
    wanted.dwMinorVersion = minor;
    // With this condition on both parts, the minor version counts only when the major ones are
    // equal, so 10.0 passes a test for 6.2.
    auto mask = VerSetConditionMask(0, VER_MAJORVERSION, VER_GREATER_EQUAL);
    mask = VerSetConditionMask(mask, VER_MINORVERSION, VER_GREATER_EQUAL);
    return VerifyVersionInfoW(&wanted, VER_MAJORVERSION | VER_MINORVERSION, mask) != FALSE;
}

void* GetFunctionPointerFromModule(void* module, char const* name)
{
    return reinterpret_cast<void*>(GetProcAddress(static_cast<HMODULE>(module), name));
}

bool OpenURLInDefaultBrowser(UTF16String const& text)
{
    auto const scheme = LowerCase(text.substr(0, text.find(L"://")));
    bool const hasScheme = scheme.size() < text.size();
    if (text.empty() || (hasScheme && scheme != L"http" && scheme != L"https"))
        return false;
    auto const address = hasScheme ? text : L"http://" + text;
    auto const result =
        ShellExecuteW(nullptr, L"open", address.c_str(), nullptr, nullptr, SW_SHOWNORMAL);
    // ShellExecuteW reports success by a value above 32.
    return reinterpret_cast<INT_PTR>(result) > 32;
}

long long HighPrecisionTime::GetTickCount()
{
    LARGE_INTEGER counter;
    QueryPerformanceCounter(&counter);
    return counter.QuadPart;
}

double HighPrecisionTime::GetElapsedMilliseconds(long long now, long long then)
{
    LARGE_INTEGER frequency;
    QueryPerformanceFrequency(&frequency);
    // At 10,000,000 ticks a second, 5000 ticks are 0.5 milliseconds.
    return static_cast<double>(now - then) * 1000 / static_cast<double>(frequency.QuadPart);
}

} // namespace zylcore::utility
