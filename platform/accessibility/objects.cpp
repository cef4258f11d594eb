#include "platform/accessibility/oleacc.h"

namespace {

platform::WinEventListener& GetListener()
{
    static platform::WinEventListener listener;
    return listener;
}

} // namespace

void NotifyWinEvent(DWORD event, HWND window, LONG object, LONG child)
{
    if (auto const listener = GetListener())
        listener(event, window, object, child);
}

void platform::SetWinEventListener(WinEventListener listener)
{
    GetListener() = std::move(listener);
}
