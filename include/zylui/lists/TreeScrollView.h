#pragma once

#include "zylui/containers/UI_ScrollView.h"

namespace zylui::controls {

// Scrolls the rows of a tree, and lets the header above them follow to the side.
class ZYLUI_API TreeScrollView : public UI_ScrollView {
public:
    using UI_ScrollView::UI_ScrollView;

    void SetLinkedHeader(boost::intrusive_ptr<ui::UI_Node> header) { mHeader = header; }

    // AccessibleObject. The two scroll bars
    bool Acc_GetChildCount(ULong32& count) const override;
    bool Acc_GetChildFromIndex(ULong32 index, accessibility::AccessibleObject** child) override;

protected:
    // UI_ScrollView
    void SetTransformMatrixFromScroll(bool trackVelocity) override;

public:
    // By the shortest way, or until the top of the rect is at that of the view. The view stays
    // where it is from side to side unless horizontal.
    virtual void ScrollRectIntoView(
        RectT<float> const& rect, bool updateNow, bool horizontal, bool alignTop);

private:
    boost::intrusive_ptr<ui::UI_Node> mHeader;
};

} // namespace zylui::controls
