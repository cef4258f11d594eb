#pragma once

#include "popups/Dismissal.h"
#include "zylui/specials/UI_TabStop.h"
#include "zylui/ui/OS_ViewContainer.h"
#include "zylui/ui/WeakNode.h"

namespace zylui::controls {

// Three markers to choose from. It changes the stop that the mouse is over.
class UI_TabStop::UI_InnerJustifySelectionView : public ui::UI_SubView {
public:
    explicit UI_InnerJustifySelectionView(UI_TabStop* ruler)
        : mRuler(ruler)
    {
    }

    void SetCurrent(TabStopInfo::JustificationType current)
    {
        SetAndInvalidateIfChanged(*this, current, mCurrent);
    }

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;

private:
    ui::WeakNode<UI_TabStop> const mRuler;
    TabStopInfo::JustificationType mCurrent = TabStopInfo::kJustifyLeft;
};

class UI_TabStop::UI_JustifySelectionPopup : public ui::OS_PopupWindow {
public:
    static constexpr PointT<float> kSize{56, 16};

    explicit UI_JustifySelectionPopup(UI_TabStop* ruler);

    void ForgetRuler() { mDismissal.Forget(); }
    void Open(RectT<float> const& frame, TabStopInfo::JustificationType current); // in the ruler
    bool IsOpen() const { return mDismissal.IsOpen(); }
    bool Close() { return mDismissal.Close(); }

    // UI_Node
    bool UI_DoPreMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override
    {
        return mDismissal.HandlePreMouse(target, event);
    }
    bool UI_DoTimerNotify(Long32 id) override;

protected:
    // UI_Node
    void UI_ActivationChanged(WindowActivation activation) override
    {
        OS_PopupWindow::UI_ActivationChanged(activation);
        mDismissal.HandleActivation(activation);
    }

private:
    void Place(RectT<float> const& frame); // in the ruler

    ui::WeakNode<UI_TabStop> const mRuler;
    boost::intrusive_ptr<ui::OS_ViewContainer> mContainer;
    boost::intrusive_ptr<UI_InnerJustifySelectionView> mView;
    Dismissal mDismissal;
};

} // namespace zylui::controls
