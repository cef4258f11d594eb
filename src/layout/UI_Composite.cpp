#include "zylui/layout/UI_Composite.h"

namespace zylui::ui {

using orrivan::extents_t;
using orrivan::place_data_t;
using orrivan::placeable_attributes_t;
using zylcore::utility::HoldIfCounted;

UI_Composite::UI_Composite(placeable_attributes_t::placement_t placement)
{
    placeable_attributes_t attributes;
    attributes.placement = placement;
    for (auto& axis : attributes.axis)
        axis.alignment = orrivan::align_lead_fill;
    orrivan::forest_iterator const root = insert({}, attributes, /*is_container=*/true, &mRoot);
    attributes.spacing.back() = 3;
    mContentPosition = insert(root, attributes, /*is_container=*/true, &mContent);
}

UI_Composite::~UI_Composite() = default;

void UI_Composite::UI_Draw(drawbot::Drawbot* drawbot) const
{
    UI_Node::UI_Draw(drawbot);
}

void UI_Composite::measure(extents_t& extents)
{
    auto const keepAlive = HoldIfCounted(this);
    mEngine.measure(/*absolute_positions=*/false, 0, 0);
    for (std::size_t axis = 0; axis < 2; ++axis) {
        place_data_t::slice_t const& content = mContent.place_data[axis];
        extents[axis].length = content.length;
        extents[axis].outset = content.outset;
        extents[axis].guide_set = content.guide_set;
    }
}

void UI_Composite::place(place_data_t const& data)
{
    auto const keepAlive = HoldIfCounted(this);
    place_data_t own = data; // what its content draws beyond its rect is no part of the rect
    own.horizontal_slice().outset = {};
    own.vertical_slice().outset = {};
    UI_SubView::place(own);
    mEngine.place(
        /*absolute_positions=*/false, own.horizontal_slice().length, own.vertical_slice().length);
}

void UI_Composite::set_visible(orrivan::forest_iterator position, bool visible)
{
    mEngine.set_visible(position, visible);
}

} // namespace zylui::ui
