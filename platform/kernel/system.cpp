#include "platform/desktop/desktop.h"
#include "platform/desktop/settings.h"
#include "platform/kernel/kernel.h"

#include <tuple>
#include <unistd.h>

DWORD GetCurrentThreadId()
{
    thread_local auto const identifier = static_cast<DWORD>(gettid());
    return identifier;
}

DWORD GetTickCount()
{
    return platform::Desktop::Get().Ticks();
}

BOOL QueryPerformanceCounter(LARGE_INTEGER* counter)
{
    counter->QuadPart = platform::Desktop::Get().Counter();
    return TRUE;
}

BOOL QueryPerformanceFrequency(LARGE_INTEGER* frequency)
{
    frequency->QuadPart = 1'000'000'000;
    return TRUE;
}

ULONGLONG VerSetConditionMask(ULONGLONG mask, DWORD type, BYTE condition)
{
    return mask | static_cast<ULONGLONG>(condition) << (type == VER_MAJORVERSION ? 3 : 0);
}

BOOL VerifyVersionInfoW(OSVERSIONINFOEXW* wanted, DWORD, ULONGLONG)
{
    auto const& system = platform::GetSystemSettings();
    return std::tie(system.majorVersion, system.minorVersion)
        >= std::tie(wanted->dwMajorVersion, wanted->dwMinorVersion);
}
