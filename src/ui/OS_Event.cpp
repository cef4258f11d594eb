/*
 * Keeps a window message with its time; an event made without a message gets the current time.
 */
#include "zylui/ui/OS_Event.h"

namespace zylui::ui {

OS_Event::OS_Event()
    : mTime(utility::CurrentTime())
{
}

OS_Event::OS_Event(HWND window, UINT message, WPARAM wParam, LPARAM lParam)
    : mWindow(window)
    , mMessage(message)
    , mWParam(wParam)
    , mLParam(lParam)
    , mTime(utility::OS_Time::GetLastMessageTime())
{
}

} // namespace zylui::ui
