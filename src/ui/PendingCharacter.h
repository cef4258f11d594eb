#pragma once

#include "zylui/platform/platform.h"

namespace zylui::ui {

// The end of the program comes whichever messages are asked for, and must not be lost.
inline void DiscardNextMessage(UINT first, UINT last)
{
    MSG message;
    if (PeekMessageW(&message, nullptr, first, last, PM_REMOVE) && message.message == WM_QUIT)
        PostQuitMessage(static_cast<int>(message.wParam));
}

// The character of a key that has done its work would act once more, on whatever has the focus now.
inline void DiscardPendingCharacter(wchar_t character = 0) // 0: whatever the key types
{
    MSG message;
    if (PeekMessageW(&message, nullptr, WM_KEYFIRST, WM_KEYLAST, PM_NOREMOVE)
        && message.message == WM_CHAR
        && (!character || message.wParam == static_cast<WPARAM>(character)))
        PeekMessageW(&message, nullptr, WM_CHAR, WM_CHAR, PM_REMOVE);
}

} // namespace zylui::ui
