#include "zylui/layout/UI_Composite.h"

namespace zylui::ui {

using orrivan::extents_t;
using orrivan::forest_iterator;
using orrivan::place_data_t;
using orrivan::placeable_attributes_t;
using zylcore::utility::HoldIfCounted;

UI_Composite::UI_Composite(placeable_attributes_t::placement_t placement)
{
    placeable_attributes_t attributes;
    attributes.placement = placement;
    for (auto& axis : attributes.axis)
        axis.alignment = orrivan::align_lead_fill;
    forest_iterator const root = insert({}, attributes, /*is_container=*/true, &mArea);
    attributes.spacing.back() = 3;
    mContentPosition = insert(root, attributes, /*is_container=*/true, &mArea);
}

forest_iterator UI_Composite::AddRow(Long32 spacing)
{
    placeable_attributes_t row;
    row.placement = placeable_attributes_t::placement_row;
    row.axis[0].alignment = orrivan::align_lead_fill;
    row.own_space = false; // the row is no node itself
    row.spacing = {0, spacing};
    return insert(mContentPosition, row, /*is_container=*/true, &mArea);
}

void UI_Composite::AddToRow(
    forest_iterator row, boost::intrusive_ptr<UI_Node> node, orrivan::alignment_t alignment)
{
    ChildPushBack(node);
    placeable_attributes_t attributes;
    attributes.axis[0].alignment = alignment;
    insert(row, attributes, /*is_container=*/false, node.get());
}

void UI_Composite::set_visible(forest_iterator position, bool visible)
{
    mEngine.set_visible(position, visible);
}

void UI_Composite::remove(forest_iterator position)
{
    auto const keepAlive = HoldIfCounted(this);
    mEngine.remove(position);
}

namespace {

void MeasureContent(place_data_t::slice_t const& content, extents_t::slice_t& extents)
{
    extents.length = content.length;
    extents.outset = content.outset;
    extents.guide_set = content.guide_set;
}

} // namespace

void UI_Composite::measure(extents_t& extents)
{
    auto const keepAlive = HoldIfCounted(this);
    place_data_t const content = mEngine.preview(mContentPosition);
    MeasureContent(content[0], extents[0]);
    MeasureContent(content[1], extents[1]);
    mMeasuredHeight = content[1].length;
}

void UI_Composite::measure_vertical(extents_t& extents, place_data_t const& placement)
{
    auto const keepAlive = HoldIfCounted(this);
    place_data_t const content = mEngine.preview(mContentPosition, placement[0].length);
    if (extents.height() == mMeasuredHeight && content[1].length != mMeasuredHeight)
        MeasureContent(content[1], extents[1]);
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

} // namespace zylui::ui
