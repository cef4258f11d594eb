#pragma once

#include "zylui/layout/LayoutNotifier.h"
#include "zylui/layout/StrategicLayoutDecorator.h"

namespace zylui::layout {

// Puts a layout together, one item around all before it: the item added last is the outermost one.
// Items keep the size that they want and leave extra space to the starting layout. Those added as
// shared split it among them instead; a group of them ends with the first item of the other axis,
// with centring, and with GetLayout().
class ZYLUI_API SmartLayoutBuilder : public zylcore::utility::RefCountedObject {
public:
    using Layout = boost::intrusive_ptr<SmartLayout>;
    using Node_ = boost::intrusive_ptr<ui::UI_Node>;

    // What an item does with room across the row or column
    enum LayoutSpacing : int {
        kLayoutSpacingFill = 0,
        kLayoutSpacingCenter = 1,
        kLayoutSpacingStart = 2, // at the top or left
        kLayoutSpacingEnd = 3,
    };

    explicit SmartLayoutBuilder(Layout start = nullptr);

    Layout GetLayout();
    void SetLayout(Layout layout) { mLayout = std::move(layout); }

    void VerticallyCenter() { mLayout = new AlignVerticallyCentered(GetLayout()); }
    void HorizontallyCenter() { mLayout = new AlignHorizontallyCentered(GetLayout()); }

    void AddSpacer_Left(float gap, bool shared) { AddSpacer_(LayoutSide::kLeft, gap, shared); }
    void AddSpacer_Right(float gap, bool shared) { AddSpacer_(LayoutSide::kRight, gap, shared); }
    void AddSpacer_Top(float gap, bool shared) { AddSpacer_(LayoutSide::kAbove, gap, shared); }
    void AddSpacer_Bottom(float gap, bool shared) { AddSpacer_(LayoutSide::kBelow, gap, shared); }
    void AddSpacer_AllSides(float gap) { mLayout = new SpacerOnAllSides(GetLayout(), gap); }

    void AddLayout_Left(Layout item, bool shared, LayoutSpacing spacing)
    {
        AddLayout_(LayoutSide::kLeft, std::move(item), shared, spacing);
    }
    void AddLayout_Right(Layout item, bool shared, LayoutSpacing spacing)
    {
        AddLayout_(LayoutSide::kRight, std::move(item), shared, spacing);
    }
    void AddLayout_Top(Layout item, bool shared, LayoutSpacing spacing)
    {
        AddLayout_(LayoutSide::kAbove, std::move(item), shared, spacing);
    }
    void AddLayout_Bottom(Layout item, bool shared, LayoutSpacing spacing)
    {
        AddLayout_(LayoutSide::kBelow, std::move(item), shared, spacing);
    }

    void AddUINode_Left(Node_ node, PointT<float> const& size, bool shared, LayoutSpacing spacing)
    {
        AddLayout_Left(new UI_NodeLayout(std::move(node), size), shared, spacing);
    }
    void AddUINode_Right(Node_ node, PointT<float> const& size, bool shared, LayoutSpacing spacing)
    {
        AddLayout_Right(new UI_NodeLayout(std::move(node), size), shared, spacing);
    }
    void AddUINode_Top(Node_ node, PointT<float> const& size, bool shared, LayoutSpacing spacing)
    {
        AddLayout_Top(new UI_NodeLayout(std::move(node), size), shared, spacing);
    }
    void AddUINode_Bottom(Node_ node, PointT<float> const& size, bool shared, LayoutSpacing spacing)
    {
        AddLayout_Bottom(new UI_NodeLayout(std::move(node), size), shared, spacing);
    }

private:
    void AddSpacer_(LayoutSide side, float gap, bool shared);
    void AddLayout_(LayoutSide side, Layout item, bool shared, LayoutSpacing spacing);
    boost::intrusive_ptr<ExtraSpaceAlgorithm> JoinGroup_(LayoutSide side, bool shared);
    void FinishGroup_();

    Layout mLayout;
    boost::intrusive_ptr<SharedExtraSpace> mGroup; // null unless open
    bool mIsGroupHorizontal = false;
};

} // namespace zylui::layout
