#pragma once

#include "zylui/layout/LayoutEngine.h"
#include "zylui/layout/Placeable.h"
#include "zylui/ui/UI_SubView.h"

namespace zylui::ui {

// A view that lays out its content with an engine of its own and takes part in the layout around it
// like any control. Subclasses insert their children under the content position; each child follows
// the one before at a distance of 3.
class ZYLUI_API UI_Composite : public UI_SubView {
public:
    explicit UI_Composite(orrivan::layout_attributes_placement_t::placement_t placement =
                              orrivan::layout_attributes_placement_t::placement_row);
    ~UI_Composite() override;

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    void measure(orrivan::extents_t& extents) override;
    void place(orrivan::place_data_t const& data) override;

    // Shows at the next layout.
    void set_visible(orrivan::forest_iterator position, bool visible);

protected:
    // Stands for an area. It asks for nothing and keeps what it is given.
    struct stub_t {
        void measure(orrivan::extents_t&) { }
        void place(orrivan::place_data_t const& data) { place_data = data; }
        orrivan::place_data_t place_data;
    };

    orrivan::layout_engine_t& get_engine() { return mEngine; }
    orrivan::forest_iterator get_content_position() const { return mContentPosition; }

    // An object that the composite measures and places from now on. It is not owned, unless it is a
    // node.
    template <class T>
    orrivan::forest_iterator insert(orrivan::forest_iterator parent,
        orrivan::placeable_attributes_t const& attributes, bool is_container, T* object)
    {
        mHandles.push_back(std::make_unique<Handle>(object));
        return mEngine.insert_placeable(parent, attributes, is_container, mHandles.back().get());
    }

private:
    using Handle = orrivan::poly<orrivan::placeable>;

    stub_t mRoot;
    stub_t mContent;
    std::vector<std::unique_ptr<Handle>> mHandles;
    orrivan::layout_engine_t mEngine;
    orrivan::forest_iterator mContentPosition;
};

} // namespace zylui::ui
