#pragma once

#include "support/NodeTest.h"
#include "zylui/ui/OS_Event.h"

#include <functional>
#include <utility>

namespace zylui::ui {

// Says when people come to it, as programs do whose inspector shows the document in front.
class DocumentWindow : public TestWindow {
public:
    DocumentWindow(RectT<Long32> const& frame, std::function<void()> come)
        : TestWindow(frame)
        , mCome(std::move(come))
    {
    }

private:
    void UI_HandleOSEvent(OS_Event* event) override
    {
        if (event->GetMsg() == WM_ACTIVATE && LOWORD(event->GetWParam()) != WA_INACTIVE)
            mCome(); // also before the library has heard of it
        TestWindow::UI_HandleOSEvent(event);
    }

    std::function<void()> const mCome;
};

} // namespace zylui::ui
