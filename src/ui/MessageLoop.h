#pragma once

#include "AnsweringPeople.h"
#include "zylui/platform/platform.h"

namespace zylui::ui {

// Lets people go on until it is over. When the program ends meanwhile, so do the loops around.
template <class Condition> void RunMessagesUntil(Condition const& isOver)
{
    ScAnswering const nobody{ScAnswering::Cause()}; // but the messages that tell what people do
    while (!isOver()) {
        MSG message = {};
        BOOL const result = GetMessageW(&message, nullptr, 0, 0);
        if (result == 0)
            PostQuitMessage(static_cast<int>(message.wParam));
        if (result <= 0)
            return;
        TranslateMessage(&message);
        DispatchMessageW(&message);
    }
    PostMessageW(nullptr, WM_NULL, 0, 0); // loops around it look whether theirs is over, too
}

} // namespace zylui::ui
