#include "platform/dialogs/shell.h"

#include "platform/desktop/desktop.h"

HINSTANCE ShellExecuteW(HWND, LPCWSTR, LPCWSTR file, LPCWSTR, LPCWSTR, INT)
{
    constexpr ULONG_PTR kStarted = 33, kNotFound = 2;
    bool const started = platform::Desktop::Get().OpenAddress(file);
    return reinterpret_cast<HINSTANCE>(started ? kStarted : kNotFound);
}
