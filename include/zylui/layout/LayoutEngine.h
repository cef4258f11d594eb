#pragma once

#include "zylui/Export.h"
#include "zylui/ui/LayoutRecords.h"

#include <boost/noncopyable.hpp>

#include <memory>
#include <utility>

namespace orrivan {

namespace implementation {
struct view_proxy_t;
}
class placeable;
template <class Interface> class poly;

// A place in the engine's forest of objects. A default one stands for the top level. One whose
// object was taken out or has left can be kept, but stands for nothing any more.
class forest_iterator {
public:
    forest_iterator() = default;

private:
    friend class layout_engine_t;
    explicit forest_iterator(std::weak_ptr<implementation::view_proxy_t> node)
        : mNode(std::move(node))
        , mIsTopLevel(false)
    {
    }
    std::weak_ptr<implementation::view_proxy_t> mNode;
    bool mIsTopLevel = true;
};

// Lays out a forest of objects in rows, columns and overlays: measures them, lines up their guides
// across containers, shares out the surplus and tells each object its place. The first object at
// the top level is the one that gets the size asked for.
class ZYLUI_API layout_engine_t : private boost::noncopyable {
public:
    using lengths_t = std::pair<zylcore::Long32, zylcore::Long32>; // width and height

    layout_engine_t();
    ~layout_engine_t();

    // The engine keeps nodes alive, but no other object. Only containers can have children, and
    // only while they are there: else this throws.
    forest_iterator insert_placeable(forest_iterator parent,
        placeable_attributes_t const& attributes, bool is_container, poly<placeable>* object,
        bool as_first_child = false);
    void remove(forest_iterator position); // with all that is in it; nodes leave their parent
    // With all that is in it. Nodes are hidden or shown at the next layout.
    void set_visible(forest_iterator position, bool visible);

    // Where the object would go if each had the size that it asks for. Nothing moves. With a width,
    // all have it that they have measured before.
    place_data_t preview(forest_iterator position, zylcore::Long32 width = 0);

    // Both lay out and answer the size. A length of 0 asks for the measured one. Absolute positions
    // are relative to the first object instead of to each container.
    lengths_t measure(bool absolute_positions, zylcore::Long32 width, zylcore::Long32 height);
    lengths_t place(bool absolute_positions, zylcore::Long32 width, zylcore::Long32 height);

private:
    struct Forest;
    std::unique_ptr<Forest> mForest;
};

} // namespace orrivan
