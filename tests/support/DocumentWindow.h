#pragma once

#include "support/NodeTest.h"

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
    void UI_ActivationChanged(WindowActivation activation) override
    {
        TestWindow::UI_ActivationChanged(activation);
        if (activation != kWindowDeactivated)
            mCome();
    }

    std::function<void()> const mCome;
};

} // namespace zylui::ui
