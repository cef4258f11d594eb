#include "platform/base/handles.h"
#include "zylui/platform/base/file_names.h"
#include "zylui/platform/desktop/desktop.h"
#include "zylui/platform/desktop/settings.h"
#include "zylui/platform/kernel/kernel.h"

#include <algorithm>
#include <cstring>
#include <filesystem>
#include <string_view>
#include <tuple>
#include <unistd.h>
#include <utility>

namespace platform {
namespace {

struct RegistryKey : HandleObject {
    explicit RegistryKey(std::wstring given)
        : path(std::move(given))
    {
    }
    std::wstring path; // ends in a backslash
};

bool StartsWith(std::wstring_view text, std::wstring_view start)
{
    return text.substr(0, start.size()) == start;
}

} // namespace

void SetDecimalPoint(wchar_t point)
{
    GetSystemSettings().decimalPoint = point;
}

} // namespace platform

using namespace platform;

DWORD GetCurrentThreadId()
{
    thread_local auto const identifier = static_cast<DWORD>(gettid());
    return identifier;
}

DWORD GetCurrentProcessId()
{
    return static_cast<DWORD>(getpid());
}

BOOL GetVersionExW(OSVERSIONINFOW* version)
{
    if (version->dwOSVersionInfoSize != sizeof *version)
        return FALSE;
    auto const& system = GetSystemSettings();
    *version = {
        sizeof *version, system.majorVersion, system.minorVersion, 0, VER_PLATFORM_WIN32_NT, {}};
    return TRUE;
}

ULONGLONG VerSetConditionMask(ULONGLONG mask, DWORD type, BYTE condition)
{
    return mask | static_cast<ULONGLONG>(condition) << (type == VER_MAJORVERSION ? 3 : 0);
}

BOOL VerifyVersionInfoW(OSVERSIONINFOEXW* wanted, DWORD, ULONGLONG)
{
    auto const& system = GetSystemSettings();
    return std::tie(system.majorVersion, system.minorVersion)
        >= std::tie(wanted->dwMajorVersion, wanted->dwMinorVersion);
}

DWORD GetFileAttributesW(LPCWSTR path)
{
    std::error_code error;
    auto const status = std::filesystem::status(ToFileName(path), error);
    if (!std::filesystem::exists(status))
        return INVALID_FILE_ATTRIBUTES;
    return std::filesystem::is_directory(status) ? FILE_ATTRIBUTE_DIRECTORY : FILE_ATTRIBUTE_NORMAL;
}

BOOL PathFileExistsW(LPCWSTR path)
{
    return GetFileAttributesW(path) != INVALID_FILE_ATTRIBUTES;
}

LONG RegOpenKeyExW(HKEY parent, LPCWSTR name, DWORD, DWORD, HKEY* key)
{
    if (parent != HKEY_CURRENT_USER)
        return ERROR_INVALID_HANDLE;
    auto const path = name + std::wstring(L"\\");
    auto const& values = GetSystemSettings().registry;
    auto const first = values.lower_bound(path);
    if (first == values.end() || !StartsWith(first->first, path))
        return ERROR_FILE_NOT_FOUND;
    *key = MakeHandle<HKEY>(std::make_shared<RegistryKey>(path));
    return ERROR_SUCCESS;
}

LONG RegQueryValueExW(HKEY handle, LPCWSTR name, DWORD*, DWORD* type, BYTE* bytes, DWORD* size)
{
    auto const key = Find<RegistryKey>(handle);
    if (!key)
        return ERROR_INVALID_HANDLE;
    auto const& values = GetSystemSettings().registry;
    auto const found = values.find(key->path + name);
    if (found == values.end())
        return ERROR_FILE_NOT_FOUND;

    auto const& value = found->second;
    auto const capacity = size ? std::exchange(*size, static_cast<DWORD>(value.size())) : 0;
    if (type)
        *type = REG_SZ;
    if (!bytes)
        return ERROR_SUCCESS;
    if (capacity < value.size())
        return ERROR_MORE_DATA;
    std::copy(value.begin(), value.end(), bytes);
    return ERROR_SUCCESS;
}

LONG RegCloseKey(HKEY key)
{
    return Find<RegistryKey>(key) && RemoveHandle(key) ? ERROR_SUCCESS : ERROR_INVALID_HANDLE;
}

BOOL PlaySoundW(LPCWSTR path, HMODULE, DWORD)
{
    if (!path)
        return Desktop::Get().PlaySoundFile(L""); // ends the one that plays
    return PathFileExistsW(path) && Desktop::Get().PlaySoundFile(path);
}
