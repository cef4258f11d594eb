#pragma once

#include "zylui/ui/UI_Container.h"

#include <boost/container/small_vector.hpp>

#include <cstddef>
#include <vector>

namespace zylui::ui {

// Where the many children of a container show, so that what is painted in one place costs nothing
// for those elsewhere. Each is asked once, and again after it has moved, or after it or the
// container is to be painted anew as a whole: a view may move what is in it by a matrix.
class ChildPlaces {
public:
    using Children = UI_Container::ChildList;
    using Indices = boost::container::small_vector<std::size_t, 64>;

    // The children that may show within the rect, in their order; all of few. What they paint ends
    // within their painted rect.
    static Indices Find(UI_Container const& parent, RectT<float> const& rect);

    // These are looked at one by one as quickly.
    static bool HasFew(UI_Container const& parent)
    {
        constexpr std::size_t kMany = 24;
        return parent.mChildren.size() < kMany && !parent.mChildrenAreStacked;
    }

    // Whether they lie below one another in their order, as UI_Container has it for long lists
    static void SetStacked(UI_Container& parent, bool areStacked)
    {
        parent.mChildrenAreStacked = areStacked;
    }

    static RectT<float> GetPaintedRect(UI_Node const& child); // in its own coordinates

    static void Forget(UI_Node const& child); // it may lie elsewhere now
    static void ForgetAll(UI_Container const& parent) { parent.mPlaces = nullptr; }
    void ForgetFrom(std::size_t index); // others stand there now, or none

private:
    struct Edges {
        float left, top, right, bottom;

        bool IsKnown() const { return left == left; }
        bool Meets(Edges const& other) const
        {
            return left <= other.right && other.left <= right && top <= other.bottom
                && other.top <= bottom;
        }
        bool LiesIn(Edges const& other) const
        {
            return left >= other.left && right <= other.right && top >= other.top
                && bottom <= other.bottom;
        }
    };
    static Edges Ask(UI_Node const& child);

    void Prepare(std::size_t count);
    Edges const& Get(Children const& children, std::size_t level, std::size_t index);
    void Search(Children const& children, std::size_t level, std::size_t first, std::size_t end,
        Edges const& area, Indices& found);
    void AddAll(
        std::size_t level, std::size_t index, Indices& found) const; // the children below it

    // The first level has the children, each further one what so many of the last one cover
    // together. What lies above an unknown place is unknown, too.
    static constexpr std::size_t kGroup = 8;
    std::vector<std::vector<Edges>> mLevels;
};

} // namespace zylui::ui
