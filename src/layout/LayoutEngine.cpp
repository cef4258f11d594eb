#include "zylui/layout/LayoutEngine.h"

#include "zylui/layout/Placeable.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace orrivan {

using implementation::view_proxy_t;
using zylcore::Long32;
using Guides = std::vector<Long32>;

namespace implementation {

struct view_proxy_t {
    view_proxy_t(poly<placeable> const& itsObject, placeable_attributes_t const& itsAttributes,
        view_proxy_t* itsContainer)
        : object(itsObject)
        , attributes(itsAttributes)
        , container(itsContainer)
    {
    }

    poly<placeable> const object;
    placeable_attributes_t attributes;
    view_proxy_t* container; // null at the top level
    std::vector<std::shared_ptr<view_proxy_t>> children; // positions may outlive them
    bool visible = true;
    bool removed = false;
    place_data_t place_data;
    place_data_t told; // to the object, whatever is worked out meanwhile

    // For the current solve
    std::vector<view_proxy_t*> shown; // children
    Long32 spacing_before = 0;
    std::array<Long32, 2> measured{}; // with all that the children need
    std::array<Long32, 2> required{}; // by the children
    std::array<Guides, 2> forward; // from the leading edge
    std::array<Guides, 2> reverse; // from the trailing edge
};

} // namespace implementation

namespace {

bool IsLeading(alignment_t alignment)
{
    return alignment == align_lead || alignment == align_lead_fill;
}
bool IsTrailing(alignment_t alignment)
{
    return alignment == align_trail || alignment == align_trail_fill;
}
bool IsForwardCapable(alignment_t alignment)
{
    return IsLeading(alignment) || alignment == align_trail_fill;
}
bool IsReverseCapable(alignment_t alignment)
{
    return IsTrailing(alignment) || alignment == align_lead_fill;
}
bool IsFlexible(alignment_t alignment)
{
    return alignment >= align_middle && alignment <= align_trail_fill;
}

// A child as one axis of its container sees it
struct Child {
    Child(view_proxy_t& itsNode, std::size_t axis)
        : node(itsNode)
        , attributes(itsNode.attributes.axis[axis])
        , alignment(attributes.alignment)
        , placed(itsNode.place_data[axis])
        , forward(itsNode.forward[axis])
        , reverse(itsNode.reverse[axis])
        , measured(itsNode.measured[axis])
        , isLeaf(itsNode.attributes.placement == placeable_attributes_t::placement_leaf)
        , takesForward(!attributes.suppress_guides && IsForwardCapable(alignment))
        , takesReverse(!attributes.suppress_guides && IsReverseCapable(alignment))
    {
    }

    Long32 GetLeadIndent() const { return IsLeading(alignment) ? node.attributes.indent : 0; }
    Long32 GetTrailIndent() const { return IsTrailing(alignment) ? node.attributes.indent : 0; }

    view_proxy_t& node;
    placeable_attributes_t::axis_attributes_t& attributes;
    alignment_t alignment;
    place_data_t::slice_t& placed;
    Guides& forward;
    Guides& reverse;
    Long32 measured;
    bool isLeaf;
    bool takesForward;
    bool takesReverse;
};

// One axis of a layout. A container's insets are its own frame and the margins around its children.
class AxisSolver {
public:
    AxisSolver(std::vector<view_proxy_t*> const& preorder, std::size_t axis)
        : mPreorder(preorder)
        , mAxis(axis)
    {
    }

    void AlignGuides()
    {
        ForEachUpward(&AxisSolver::Collect);
        ForEachUpward(&AxisSolver::RaiseGuides);
        std::size_t rounds = mPreorder.size() + 1; // guides that never settle come to an end
        for (bool changed = true; changed && rounds-- > 0;) {
            changed = false;
            for (view_proxy_t* const node : mPreorder)
                changed |= PassGuidesDown(*node);
            ForEachUpward(&AxisSolver::RaiseGuides);
        }
    }

    void Size(Long32 length)
    {
        view_proxy_t& root = *mPreorder.front();
        root.place_data[mAxis].length = length == 0 ? root.measured[mAxis] : length;
        for (view_proxy_t* const node : mPreorder) {
            if (IsAlong(*node))
                SizeAlong(*node);
            else
                SizeAcross(*node);
        }
        ForEachUpward(&AxisSolver::WidenOutset);
    }

    void Finish(bool absolutePositions)
    {
        for (view_proxy_t* const node : mPreorder) {
            Child const self(*node, mAxis);
            place_data_t::slice_t& placed = self.placed;
            if (IsLeading(self.alignment))
                placed.guide_set = self.forward;
            else if (IsTrailing(self.alignment))
                placed.guide_set = Turn(self.reverse, placed.length);
            if (absolutePositions || !node->attributes.own_space) {
                for (view_proxy_t* const child : node->shown)
                    child->place_data[mAxis].position += placed.position;
            }
        }
    }

private:
    bool IsAlong(view_proxy_t const& node) const
    {
        return node.attributes.placement
            == (mAxis == 0 ? placeable_attributes_t::placement_row
                           : placeable_attributes_t::placement_column);
    }
    Long32 GetLead(view_proxy_t const& node) const
    {
        return node.attributes.extents[mAxis].frame.first
            + node.attributes.axis[mAxis].margin.first;
    }
    Long32 GetTrail(view_proxy_t const& node) const
    {
        return node.attributes.extents[mAxis].frame.second
            + node.attributes.axis[mAxis].margin.second;
    }

    // Children come before their containers.
    void ForEachUpward(void (AxisSolver::*step)(view_proxy_t&))
    {
        for (auto node = mPreorder.rbegin(); node != mPreorder.rend(); ++node)
            (this->*step)(**node);
    }

    // Guides seen from the other edge, again in order
    static Guides Turn(Guides const& guides, Long32 length)
    {
        Guides turned;
        for (auto guide = guides.rbegin(); guide != guides.rend(); ++guide)
            turned.push_back(length - *guide);
        return turned;
    }

    static void Raise(Long32& value, Long32 atLeast) { value = std::max(value, atLeast); }

    // Settles what the children are aligned to and which guides there are.
    void Collect(view_proxy_t& node)
    {
        if (node.attributes.placement == placeable_attributes_t::placement_leaf)
            return;
        bool const along = IsAlong(node);
        std::vector<Long32> const& spacing = node.attributes.spacing;
        std::size_t forward = 0;
        std::size_t reverse = 0;
        for (std::size_t i = 0; i < node.shown.size(); ++i) {
            view_proxy_t& item = *node.shown[i];
            auto& attributes = item.attributes.axis[mAxis];
            if (attributes.alignment == align_inherit)
                attributes.alignment = node.attributes.axis[mAxis].child_alignment;
            attributes.suppress_guides |=
                !IsLeading(attributes.alignment) && !IsTrailing(attributes.alignment);
            if (along)
                item.spacing_before =
                    spacing.empty() ? 0 : spacing[std::min(i, spacing.size() - 1)];

            Child const child(item, mAxis);
            if (child.isLeaf) {
                extents_t::slice_t const& extents = item.attributes.extents[mAxis];
                child.forward = IsLeading(child.alignment) ? extents.guide_set : Guides();
                child.reverse = IsTrailing(child.alignment)
                    ? Turn(extents.guide_set, extents.length)
                    : Guides();
            }
            std::size_t const itsForward = child.takesForward ? child.forward.size() : 0;
            std::size_t const itsReverse = child.takesReverse ? child.reverse.size() : 0;
            forward = along ? forward + itsForward : std::max(forward, itsForward);
            reverse = along ? reverse + itsReverse : std::max(reverse, itsReverse);
        }
        node.forward[mAxis].assign(forward, 0);
        node.reverse[mAxis].assign(reverse, 0);
    }

    // A container's guides and length follow from its children.
    void RaiseGuides(view_proxy_t& node)
    {
        if (node.attributes.placement == placeable_attributes_t::placement_leaf)
            return;
        node.required[mAxis] = IsAlong(node) ? RaiseGuidesAlong(node) : RaiseGuidesAcross(node);
        Raise(node.measured[mAxis], node.required[mAxis]);
    }

    Long32 RaiseGuidesAcross(view_proxy_t& node)
    {
        Guides& forward = node.forward[mAxis];
        Guides& reverse = node.reverse[mAxis];
        Long32 const lead = GetLead(node);
        Long32 const trail = GetTrail(node);
        for (view_proxy_t* const item : node.shown) {
            Child const child(*item, mAxis);
            for (std::size_t i = 0; child.takesForward && i < child.forward.size(); ++i)
                Raise(forward[i], lead + child.GetLeadIndent() + child.forward[i]);
            for (std::size_t i = 0; child.takesReverse && i < child.reverse.size(); ++i)
                Raise(reverse[i], trail + child.GetTrailIndent() + child.reverse[i]);
        }

        Long32 required = lead + trail;
        for (view_proxy_t* const item : node.shown) {
            Child const child(*item, mAxis);
            Long32 before = lead + child.GetLeadIndent();
            Long32 behind = trail + child.GetTrailIndent();
            if (child.isLeaf && child.takesForward && !child.forward.empty())
                before = forward[0] - child.forward[0];
            if (child.isLeaf && child.takesReverse && !child.reverse.empty())
                behind = reverse[0] - child.reverse[0];
            Raise(required, child.measured + before + behind);
        }
        return required;
    }

    Long32 RaiseGuidesAlong(view_proxy_t& node)
    {
        Guides& forward = node.forward[mAxis];
        Guides& reverse = node.reverse[mAxis];
        Long32 moved = 0; // by guides at the trailing end
        Long32 distance = GetTrail(node);
        std::size_t slot = 0;
        for (auto item = node.shown.rbegin(); item != node.shown.rend(); ++item) {
            Child const child(**item, mAxis);
            if (child.takesReverse && !child.reverse.empty()) {
                std::size_t const first = slot;
                for (Long32 const guide : child.reverse)
                    Raise(reverse[slot++], distance + guide);
                if (child.isLeaf) {
                    Long32 const before =
                        std::exchange(distance, reverse[first] - child.reverse[0]);
                    moved += distance - before;
                }
            }
            distance += child.measured + child.node.spacing_before;
        }

        Long32 position = GetLead(node);
        slot = 0;
        for (view_proxy_t* const item : node.shown) {
            Child const child(*item, mAxis);
            position += item->spacing_before;
            if (child.takesForward && !child.forward.empty()) {
                std::size_t const first = slot;
                for (Long32 const guide : child.forward)
                    Raise(forward[slot++], position + guide);
                if (child.isLeaf)
                    position = forward[first] - child.forward[0];
            }
            position += child.measured;
        }
        if (node.attributes.axis[mAxis].equal_guide_gaps && forward.size() > 2)
            SpaceEvenly(forward);
        return position + GetTrail(node) + moved;
    }

    static void SpaceEvenly(Guides& guides)
    {
        Long32 widest = guides[1] - guides[0];
        for (std::size_t i = 2; i < guides.size(); ++i)
            Raise(widest, guides[i] - guides[i - 1]);
        for (std::size_t i = 1; i < guides.size(); ++i)
            guides[i] = guides[i - 1] + widest;
    }

    static bool Store(Long32& guide, Long32 value) { return std::exchange(guide, value) != value; }

    // The children's guides take the places that the container's have got.
    bool PassGuidesDown(view_proxy_t& node)
    {
        if (node.attributes.placement == placeable_attributes_t::placement_leaf)
            return false;
        return IsAlong(node) ? PassGuidesDownAlong(node) : PassGuidesDownAcross(node);
    }

    // A leaf moves so that its first guide fits, a container stretches. Answers whether any guide
    // has changed.
    static bool Fit(Child const& child, Guides& guides, Long32 const* wanted, Long32& edge)
    {
        bool changed = false;
        if (child.isLeaf && !guides.empty())
            edge = wanted[0] - guides[0];
        for (std::size_t i = child.isLeaf ? 1 : 0; i < guides.size(); ++i)
            changed |= Store(guides[i], wanted[i] - edge);
        return changed;
    }

    bool PassGuidesDownAcross(view_proxy_t& node)
    {
        bool changed = false;
        for (view_proxy_t* const item : node.shown) {
            Child const child(*item, mAxis);
            Long32 lead = GetLead(node) + child.GetLeadIndent();
            Long32 trail = GetTrail(node) + child.GetTrailIndent();
            if (child.takesForward)
                changed |= Fit(child, child.forward, node.forward[mAxis].data(), lead);
            if (child.takesReverse)
                changed |= Fit(child, child.reverse, node.reverse[mAxis].data(), trail);
        }
        return changed;
    }

    // Ends with the first child that changed: where the others go follows from its new length.
    bool PassGuidesDownAlong(view_proxy_t& node)
    {
        Long32 distance = GetTrail(node);
        Long32 const* wanted = node.reverse[mAxis].data();
        for (auto item = node.shown.rbegin(); item != node.shown.rend(); ++item) {
            Child const child(**item, mAxis);
            if (child.takesReverse) {
                if (Fit(child, child.reverse, wanted, distance))
                    return true;
                wanted += child.reverse.size();
            }
            distance += child.measured + child.node.spacing_before;
        }

        Long32 position = GetLead(node);
        wanted = node.forward[mAxis].data();
        for (view_proxy_t* const item : node.shown) {
            Child const child(*item, mAxis);
            position += item->spacing_before;
            if (child.takesForward) {
                if (Fit(child, child.forward, wanted, position))
                    return true;
                wanted += child.forward.size();
            }
            position += child.measured;
        }
        return false;
    }

    void SizeAcross(view_proxy_t& node)
    {
        Long32 const length = node.place_data[mAxis].length;
        for (view_proxy_t* const item : node.shown) {
            Child const child(*item, mAxis);
            place_data_t::slice_t& placed = child.placed;
            Long32 start = GetLead(node) + child.GetLeadIndent();
            Long32 end = length - GetTrail(node) - child.GetTrailIndent();
            if (child.isLeaf && child.takesForward && IsLeading(child.alignment)
                && !child.forward.empty())
                start = node.forward[mAxis][0] - child.forward[0];
            if (child.isLeaf && child.takesReverse && IsTrailing(child.alignment)
                && !child.reverse.empty())
                end = length - node.reverse[mAxis][0] + child.reverse[0];

            placed.length = child.measured;
            switch (child.alignment) {
            case align_lead_fill:
            case align_trail_fill:
                placed.length = end - start;
                placed.position = start;
                break;
            case align_lead:
                placed.position = start;
                break;
            case align_trail:
                placed.position = end - placed.length;
                break;
            case align_middle:
            case align_scaled:
                placed.position = (start + end - placed.length) / 2;
                break;
            case align_inherit:
                break;
            }
        }
    }

    // What the container has more than its children need, or less, for those who can take it
    struct Surplus {
        Long32 Take()
        {
            Long32 const share = rest / takers--;
            rest -= share;
            taken += share;
            return share;
        }
        Long32 rest;
        Long32 takers;
        Long32 taken = 0; // guides behind those who took it move on
    };

    void SizeAlong(view_proxy_t& node)
    {
        Long32 const length = node.place_data[mAxis].length;
        Surplus surplus{length - node.required[mAxis], 0};
        for (view_proxy_t* const item : node.shown)
            surplus.takers += IsFlexible(item->attributes.axis[mAxis].alignment);

        std::size_t const leading = PackFromEnd(node, surplus);
        Long32 const lead = GetLead(node);
        Long32 const content = length - lead - GetTrail(node);
        surplus.taken = 0;
        Long32 position = lead;
        std::size_t slot = 0;
        for (std::size_t i = 0; i < leading; ++i) {
            Child const child(*node.shown[i], mAxis);
            place_data_t::slice_t& placed = child.placed;
            if (IsTrailing(child.alignment))
                throw std::logic_error("Right align item before other item.");
            position += child.node.spacing_before;
            if (child.takesForward && !child.forward.empty()) {
                if (child.isLeaf)
                    position = node.forward[mAxis][slot] - child.forward[0] + surplus.taken;
                slot += child.forward.size();
            }
            Long32 const share = IsFlexible(child.alignment) ? surplus.Take() : 0;
            placed.length = child.measured;
            if (child.alignment != align_inherit)
                placed.position = position;
            if (child.alignment == align_lead_fill) {
                placed.length += share;
            } else if (child.alignment == align_middle) {
                placed.position += share / 2;
                position += share;
            } else if (child.alignment == align_scaled) {
                placed.position += Slide(position - lead, content - child.measured - share, share);
                position += share;
            }
            position += placed.length;
        }
    }

    // The farther back an object begins within its range, the farther back in its share it goes.
    static Long32 Slide(Long32 start, Long32 range, Long32 share)
    {
        if (range == 0)
            return 0;
        double const way = static_cast<double>(start) / range * share;
        return static_cast<Long32>(std::floor(way + 0.5));
    }

    // Packs the children that are aligned to the end and answers how many come before them.
    std::size_t PackFromEnd(view_proxy_t& node, Surplus& surplus)
    {
        Long32 const length = node.place_data[mAxis].length;
        Long32 end = length - GetTrail(node);
        std::size_t slot = 0;
        std::size_t first = node.shown.size();
        for (; first > 0; --first) {
            Child const child(*node.shown[first - 1], mAxis);
            if (!IsTrailing(child.alignment))
                break;
            if (child.takesReverse && !child.reverse.empty()) {
                if (child.isLeaf)
                    end = length - node.reverse[mAxis][slot] + child.reverse[0] - surplus.taken;
                slot += child.reverse.size();
            }
            Long32 const share = child.alignment == align_trail_fill ? surplus.Take() : 0;
            child.placed.length = child.measured + share;
            child.placed.position = end - child.placed.length;
            end = child.placed.position - child.node.spacing_before;
        }
        return first;
    }

    // A container covers what its children draw beyond themselves.
    void WidenOutset(view_proxy_t& node)
    {
        if (node.shown.empty())
            return;
        place_data_t::slice_t& placed = node.place_data[mAxis];
        bool const along = IsAlong(node);
        for (view_proxy_t* const item : node.shown) {
            place_data_t::slice_t const& child = item->place_data[mAxis];
            if (!along || item == node.shown.front())
                Raise(placed.outset.first, child.outset.first - child.position);
            if (!along || item == node.shown.back())
                Raise(placed.outset.second,
                    child.position + child.length + child.outset.second - placed.length);
        }
    }

    std::vector<view_proxy_t*> const& mPreorder;
    std::size_t const mAxis;
};

} // namespace

struct layout_engine_t::Forest {
    using Nodes = std::vector<std::shared_ptr<view_proxy_t>>;

    // All nodes, containers before their children
    struct Listing {
        std::vector<view_proxy_t*> shown;
        std::vector<view_proxy_t*> hidden;
    };

    // Objects that are measured or placed may take out others, which have to live until the end.
    struct Walk {
        explicit Walk(Forest& itsForest)
            : forest(itsForest)
        {
            ++forest.walks;
        }
        ~Walk()
        {
            if (--forest.walks == 0)
                Nodes const dying = std::exchange(forest.removed, {});
        }
        Forest& forest;
    };

    static std::shared_ptr<view_proxy_t> Find(forest_iterator const& position)
    {
        auto node = position.mNode.lock();
        return node && !node->removed ? node : nullptr;
    }

    void Remove(Nodes& siblings, Nodes::iterator node)
    {
        MarkRemoved(**node);
        removed.push_back(std::move(*node));
        siblings.erase(node);
    }

    static void MarkRemoved(view_proxy_t& node)
    {
        node.removed = true;
        for (auto const& child : node.children)
            MarkRemoved(*child);
    }

    static void Leave(view_proxy_t const& node)
    {
        node.object.leave();
        for (auto const& child : node.children)
            Leave(*child);
    }

    static bool TakesPart(view_proxy_t const& node)
    {
        return !node.removed && node.object.takes_part();
    }

    void List(Nodes& siblings, view_proxy_t* container, bool visible, Listing& listing)
    {
        for (std::size_t i = 0; i < siblings.size();) {
            view_proxy_t& node = *siblings[i];
            if (!TakesPart(node)) {
                Remove(siblings, siblings.begin() + static_cast<std::ptrdiff_t>(i));
                continue;
            }
            bool const isShown = visible && node.visible;
            (isShown ? listing.shown : listing.hidden).push_back(&node);
            if (isShown && container)
                container->shown.push_back(&node);
            node.shown.clear();
            List(node.children, &node, isShown, listing);
            ++i;
        }
    }

    Listing List()
    {
        Listing listing;
        List(topLevel, nullptr, /*visible=*/true, listing);
        for (std::size_t i = 0; i < removed.size(); ++i)
            Leave(*removed[i]);
        return listing;
    }

    void Measure()
    {
        std::vector<view_proxy_t*> const preorder = List().shown;
        for (auto item = preorder.rbegin(); item != preorder.rend(); ++item) {
            view_proxy_t& node = **item;
            if (node.removed)
                continue;
            extents_t extents;
            node.object.measure(extents);
            node.attributes.extents = extents;
        }
    }

    static void MeasureVertical(view_proxy_t& node)
    {
        if (node.removed || !node.object.offers_vertical())
            return;
        extents_t extents = node.attributes.extents;
        node.object.measure_vertical(extents, node.place_data);
        node.attributes.extents[1] = extents[1];
    }

    // A solve begins with what the objects have measured.
    static void Seed(view_proxy_t& node, std::size_t axis)
    {
        extents_t::slice_t const& extents = node.attributes.extents[axis];
        node.place_data[axis] = {extents.length, 0, extents.outset, extents.guide_set};
        node.measured[axis] = extents.length;
    }

    // Works out where everything goes.
    static void Solve(std::vector<view_proxy_t*> const& preorder, bool absolutePositions,
        Long32 width, Long32 height)
    {
        for (std::size_t axis = 0; axis < 2; ++axis) {
            for (auto item = preorder.rbegin(); item != preorder.rend(); ++item) {
                if (axis == 1)
                    MeasureVertical(**item);
                Seed(**item, axis);
            }
            AxisSolver solver(preorder, axis);
            solver.AlignGuides();
            solver.Size(axis == 0 ? width : height);
            solver.Finish(absolutePositions);
        }
    }

    lengths_t Place(bool absolutePositions, Long32 width, Long32 height)
    {
        Walk const walk(*this);
        Listing const listing = List();
        lengths_t lengths(0, 0);
        if (!listing.shown.empty()) {
            Solve(listing.shown, absolutePositions, width, height);
            place_data_t const& root = listing.shown.front()->place_data;
            lengths = {root[0].length, root[1].length};
        }
        for (view_proxy_t* const node : listing.shown)
            node->told = node->place_data;

        // Whoever is hidden or placed may lay out anew, and then this layout is out of date.
        int const layout = ++layouts;
        for (view_proxy_t* const node : listing.hidden) {
            if (layout == layouts && TakesPart(*node))
                node->object.hide();
        }
        for (view_proxy_t* const node : listing.shown) {
            place_data_t const data = node->told;
            if (layout == layouts && TakesPart(*node))
                node->object.place(data);
        }
        return lengths;
    }

    Nodes topLevel;
    Nodes removed;
    int walks = 0;
    int layouts = 0;
};

layout_engine_t::layout_engine_t()
    : mForest(std::make_unique<Forest>())
{
}

layout_engine_t::~layout_engine_t() = default;

forest_iterator layout_engine_t::insert_placeable(forest_iterator parent,
    placeable_attributes_t const& attributes, bool is_container, poly<placeable>* object,
    bool as_first_child)
{
    auto const container = Forest::Find(parent);
    if (!container && !parent.mIsTopLevel)
        throw std::logic_error("The container has left the layout.");
    auto const node = std::make_shared<view_proxy_t>(*object, attributes, container.get());
    if (!is_container)
        node->attributes.placement = placeable_attributes_t::placement_leaf;
    auto& siblings = container ? container->children : mForest->topLevel;
    siblings.insert(as_first_child ? siblings.begin() : siblings.end(), node);
    return forest_iterator(node);
}

void layout_engine_t::remove(forest_iterator position)
{
    Forest::Walk const walk(*mForest);
    auto const node = Forest::Find(position);
    if (!node)
        return;
    auto& siblings = node->container ? node->container->children : mForest->topLevel;
    mForest->Remove(siblings, std::find(siblings.begin(), siblings.end(), node));
    Forest::Leave(*node);
}

void layout_engine_t::set_visible(forest_iterator position, bool visible)
{
    if (auto const node = Forest::Find(position))
        node->visible = visible;
}

place_data_t layout_engine_t::preview(forest_iterator position, Long32 width)
{
    Forest::Walk const walk(*mForest);
    if (width == 0)
        mForest->Measure();
    mForest->Solve(mForest->List().shown, /*absolutePositions=*/false, width, 0);
    auto const node = Forest::Find(position);
    return node ? node->place_data : place_data_t();
}

layout_engine_t::lengths_t layout_engine_t::measure(
    bool absolute_positions, Long32 width, Long32 height)
{
    Forest::Walk const walk(*mForest);
    mForest->Measure();
    return place(absolute_positions, width, height);
}

layout_engine_t::lengths_t layout_engine_t::place(
    bool absolute_positions, Long32 width, Long32 height)
{
    return mForest->Place(absolute_positions, width, height);
}

} // namespace orrivan
