#pragma once

#include "zylui/layout/LayoutEngine.h"
#include "zylui/layout/Placeable.h"
#include "zylui/ui/UI_SubView.h"

namespace zylui::ui {

// A view that lays out its content with an engine of its own and takes part in the layout around it
// like any control. Take it for forms, whose rows line up with each other. Whoever has it measured
// and placed decides on its size. In a plain view the host does that, for each new size:
//
//     boost::intrusive_ptr<UI_Composite> const form(
//         new UI_Composite(orrivan::placeable_attributes_t::placement_column));
//     auto const row = form->AddRow();
//     form->AddToRow(row, label);
//     field->UI_SetLocalRectF({0, 0, 60, 20});
//     form->AddToRow(row, field, orrivan::align_lead_fill);
//     orrivan::extents_t extents;
//     form->measure(extents);
//     orrivan::place_data_t data; // begins at the upper left corner of the parent
//     data.horizontal_slice().length = 300;
//     data.vertical_slice().length = extents.height();
//     form->place(data);
//
// Labels, text buttons, check boxes, radio buttons and popups know how large they want to be.
// All other controls ask for the size that they have, so give them one first. Measuring a node that
// is no control raises an error, unless its class overrides measure().
//
// Subclasses may also insert under the content position, where each child follows the one before at
// a distance of 3.
class ZYLUI_API UI_Composite : public UI_SubView {
public:
    explicit UI_Composite(orrivan::layout_attributes_placement_t::placement_t placement =
                              orrivan::layout_attributes_placement_t::placement_row);

    // A row at the end, as wide as the composite
    orrivan::forest_iterator AddRow(Long32 spacing = 10);
    // Makes the node a child, and the last one in the row. Those that fill share the room to spare.
    void AddToRow(orrivan::forest_iterator row, boost::intrusive_ptr<UI_Node> node,
        orrivan::alignment_t alignment = orrivan::align_lead);

    // For rows and for all that was inserted. Both show at the next layout. Nodes may as well be
    // removed like any child.
    void set_visible(orrivan::forest_iterator position, bool visible);
    void remove(orrivan::forest_iterator position);

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override { UI_Node::UI_Draw(drawbot); }
    void measure(orrivan::extents_t& extents) override;
    // Where the content gets higher or lower by the width that it was given. What a subclass has
    // measured otherwise stays.
    void measure_vertical(
        orrivan::extents_t& extents, orrivan::place_data_t const& placement) override;
    void place(orrivan::place_data_t const& data) override;

protected:
    // Stands for an area. It asks for nothing and keeps what it is given.
    struct stub_t {
        void measure(orrivan::extents_t&) { }
        void place(orrivan::place_data_t const& data) { place_data = data; }
        orrivan::place_data_t place_data;
    };

    orrivan::forest_iterator get_content_position() const { return mContentPosition; }

    // An object that the composite measures and places from now on. It is not owned, unless it is a
    // node.
    template <class T>
    orrivan::forest_iterator insert(orrivan::forest_iterator parent,
        orrivan::placeable_attributes_t const& attributes, bool is_container, T* object)
    {
        orrivan::poly<orrivan::placeable> handle(object);
        if constexpr (std::is_base_of_v<UI_Node, T>) {
            if (object->UI_GetParentContainer() == this)
                handle.takes_part(); // until it leaves, also before the first layout
        }
        return mEngine.insert_placeable(parent, attributes, is_container, &handle);
    }

private:
    stub_t mArea; // for all areas, as nobody asks where they are
    orrivan::layout_engine_t mEngine;
    orrivan::forest_iterator mContentPosition;
    Long32 mMeasuredHeight = 0; // of the content, at the width that it asks for
};

} // namespace zylui::ui
