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
    // What an item does with room across the row or column
    enum LayoutSpacing : int {
        kLayoutSpacingFill = 0,
        kLayoutSpacingCenter = 1,
        kLayoutSpacingStart = 2, // at the top or left
        kLayoutSpacingEnd = 3,
    };

    explicit SmartLayoutBuilder(boost::intrusive_ptr<SmartLayout> start = nullptr);

    boost::intrusive_ptr<SmartLayout> GetLayout();
    void SetLayout(boost::intrusive_ptr<SmartLayout> layout) { mLayout = std::move(layout); }

    void VerticallyCenter();
    void HorizontallyCenter();

    void AddSpacer_Left(float gap, bool shared);
    void AddSpacer_Right(float gap, bool shared);
    void AddSpacer_Top(float gap, bool shared);
    void AddSpacer_Bottom(float gap, bool shared);
    void AddSpacer_AllSides(float gap);

    void AddLayout_Left(boost::intrusive_ptr<SmartLayout> item, bool shared, LayoutSpacing spacing);
    void AddLayout_Right(
        boost::intrusive_ptr<SmartLayout> item, bool shared, LayoutSpacing spacing);
    void AddLayout_Top(boost::intrusive_ptr<SmartLayout> item, bool shared, LayoutSpacing spacing);
    void AddLayout_Bottom(
        boost::intrusive_ptr<SmartLayout> item, bool shared, LayoutSpacing spacing);

    void AddUINode_Left(boost::intrusive_ptr<ui::UI_Node> node, PointT<float> const& size,
        bool shared, LayoutSpacing spacing);
    void AddUINode_Right(boost::intrusive_ptr<ui::UI_Node> node, PointT<float> const& size,
        bool shared, LayoutSpacing spacing);
    void AddUINode_Top(boost::intrusive_ptr<ui::UI_Node> node, PointT<float> const& size,
        bool shared, LayoutSpacing spacing);
    void AddUINode_Bottom(boost::intrusive_ptr<ui::UI_Node> node, PointT<float> const& size,
        bool shared, LayoutSpacing spacing);

private:
    template <class Spacing>
    void AddSpacer(
        boost::intrusive_ptr<StrategicLayoutDecorator> spacer, bool shared, Spacing& group);
    template <class Spacing>
    void AddLayout(boost::intrusive_ptr<SmartLayout> item, bool shared,
        boost::intrusive_ptr<LayoutPlacementAlgorithm> placement, Spacing& group);
    template <class Spacing> void FinishSpacing(Spacing& group);
    void FinishAllSpacing();

    boost::intrusive_ptr<SmartLayout> mLayout;
    boost::intrusive_ptr<SharedExtraSpace_Horizontal> mHorizontalGroup; // null unless open
    boost::intrusive_ptr<SharedExtraSpace_Vertical> mVerticalGroup;
};

} // namespace zylui::layout
