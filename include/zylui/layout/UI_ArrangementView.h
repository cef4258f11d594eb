#pragma once

#include "zylui/layout/DynamicGroup.h"
#include "zylui/ui/UI_SubView.h"

#include <map>

namespace zylui::ui {

// Arranges its children in their order, for whatever room there is. Take it for panels whose
// controls flow into the shape of the panel. A child keeps its size, unless its layout binding
// makes it stretch over the right or the bottom edge of its cell; hidden ones take no room.
// Arrangement views inside one another are arranged as a whole.
//
// Each change arranges the whole tree, so switch arranging off while adding many children. Hiding a
// child shows with the next arrangement. Invalidate() arranges; UI_Invalidate() only paints.
class ZYLUI_API UI_ArrangementView : public arrange::DefaultGroup<arrange::DynamicGroup>,
                                     public UI_SubView {
public:
    UI_ArrangementView();
    ~UI_ArrangementView() override { LeaveHostedGroup_(); }

    // Dividers in the gaps between neighbours. Subclasses may build others, also nodes.
    bool HasSeparators() const { return mSeparatorsEnabled; }
    void EnableSeparators(bool enable);

    // The size that a child was given, whatever it is stretched to
    PointT<float> GetNaturalSize(UI_Node const& child) const;

    // DynamicGroup
    bool VisitChildren(boost::function<bool(arrange::IArrangeable const&)> visitor) const override;
    bool VisitChildren(boost::function<bool(arrange::IArrangeable&)> visitor) override;
    arrange::ISeparator* BuildSeparator() override;
    void ClearSeparators() override;
    void Position(PointT<float> const& topLeft) override;
    void SetDimensions(PointT<float> const& size) override;

    // UI_SubView
    void UI_Show(bool show) override;
    void UI_SetParent(UI_Container* parent) override;
    void UI_NodeChanged(NodeChange change) override;
    void UI_LayoutChildren(PointT<float> oldSize, PointT<float> newSize) override;

    // UI_Container
    void ChildAdded(boost::intrusive_ptr<UI_Node> child) override;
    void ChildRemoved(boost::intrusive_ptr<UI_Node> child) override;
    void ChildOrderChanged() override;

protected:
    // DynamicGroup
    RectT<float> Room_(RectT<float> const& last) const override;
    void BeginPlacing_(PointT<float> const& topLeft) override;

private:
    class ArrangeableNodeBridge;
    class UI_ArrangeableSeparator;

    arrange::IArrangeable* GetArrangeable_(UI_Node const& child) const;
    bool IsRootArrangement() const { return !GetHostedGroup_()->Parent(); }
    bool IsArrangingChildren_() const { return UI_GetLayoutsChildren() && UI_GetParentNode(); }
    bool TakesPart_() const; // in the arrangement around it, if there is one
    bool IsOnSamePixels_() const; // as when it was arranged
    void ArrangeAnew_();
    void PlaceChild_(UI_Node& child, RectT<float> const& rect); // from the tree's place on

    std::map<UI_Node const*, boost::shared_ptr<ArrangeableNodeBridge>> mArrangeables;
    bool mSeparatorsEnabled = false;
    PointT<float> mArrangedSize; // of the root

    // For the children that are placed next: where this view lies. The tree begins at the global
    // place of the root view, and goes on from there in the units of the views.
    PointT<float> mOrigin;
    ScaleMatrixT<float> mToScreen{true};
};

} // namespace zylui::ui
