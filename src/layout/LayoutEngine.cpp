#include "zylui/layout/LayoutEngine.h"

#include "zylcore/objects/ScAtEnd.h"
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

    // For the current solve
    std::vector<view_proxy_t*> shown; // children
    Long32 spacing_before = 0;
    std::array<Long32, 2> measured{}; // with all that the children need
    std::array<Long32, 2> required{}; // by the children
    std::array<std::array<Guides, 2>, 2> guides; // by axis and by the edge they are measured from
};

} // namespace implementation

namespace {

// The edges of a length
enum Side : std::size_t {
    kLead,
    kTrail,
};
constexpr Side kSides[] = {kLead, kTrail};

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
        , guides(itsNode.guides[axis])
        , measured(itsNode.measured[axis])
        , isLeaf(itsNode.attributes.placement == placeable_attributes_t::placement_leaf)
    {
    }

    bool IsAlignedTo(Side side) const
    {
        return side == kLead ? alignment == align_lead || alignment == align_lead_fill
                             : alignment == align_trail || alignment == align_trail_fill;
    }
    bool Fills() const { return alignment == align_lead_fill || alignment == align_trail_fill; }
    Long32 GetIndent(Side side) const { return IsAlignedTo(side) ? node.attributes.indent : 0; }

    // Whether it has guides that its container lines up
    bool HasGuides(Side side) const
    {
        return !guides[side].empty() && !attributes.suppress_guides
            && (Fills() || IsAlignedTo(side));
    }

    view_proxy_t& node;
    placeable_attributes_t::axis_attributes_t& attributes;
    alignment_t alignment;
    place_data_t::slice_t& placed;
    std::array<Guides, 2>& guides;
    Long32 measured;
    bool isLeaf;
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
            if (self.IsAlignedTo(kLead))
                placed.guide_set = self.guides[kLead];
            else if (self.IsAlignedTo(kTrail))
                placed.guide_set = Turn(self.guides[kTrail], placed.length);
            else
                placed.guide_set = node->attributes.extents[mAxis].guide_set;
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
    Long32 GetInset(view_proxy_t const& node, Side side) const
    {
        auto const& frame = node.attributes.extents[mAxis].frame;
        auto const& margin = node.attributes.axis[mAxis].margin;
        return side == kLead ? frame.first + margin.first : frame.second + margin.second;
    }

    // Across its container, a leaf stands where its first guide fits.
    Long32 GetDistance(view_proxy_t const& container, Child const& child, Side side) const
    {
        return child.isLeaf && child.HasGuides(side)
            ? container.guides[mAxis][side][0] - child.guides[side][0]
            : GetInset(container, side) + child.GetIndent(side);
    }

    // Goes along a container from one end, until the visitor answers false. That may move the
    // position of the child.
    template <class Visitor> bool Walk(view_proxy_t const& node, Side from, Visitor visit) const
    {
        Long32 position = GetInset(node, from);
        for (std::size_t i = 0; i < node.shown.size(); ++i) {
            Child const child(*node.shown[from == kLead ? i : node.shown.size() - 1 - i], mAxis);
            Long32 const spacing = child.node.spacing_before;
            position += from == kLead ? spacing : 0;
            if (!visit(child, position))
                return false;
            position += child.measured + (from == kLead ? 0 : spacing);
        }
        return true;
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
        std::array<std::size_t, 2> counts{};
        for (std::size_t i = 0; i < node.shown.size(); ++i) {
            view_proxy_t& item = *node.shown[i];
            auto& attributes = item.attributes.axis[mAxis];
            if (attributes.alignment == align_inherit)
                attributes.alignment = node.attributes.axis[mAxis].child_alignment;
            if (along)
                item.spacing_before =
                    spacing.empty() ? 0 : spacing[std::min(i, spacing.size() - 1)];

            Child const child(item, mAxis);
            extents_t::slice_t const& extents = item.attributes.extents[mAxis];
            for (Side const side : kSides) {
                Guides& guides = child.guides[side];
                if (child.isLeaf && !child.IsAlignedTo(side))
                    guides.clear();
                else if (child.isLeaf && side == kLead)
                    guides = extents.guide_set;
                else if (child.isLeaf)
                    guides = Turn(extents.guide_set, extents.length);
                std::size_t const count = child.HasGuides(side) ? guides.size() : 0;
                counts[side] = along ? counts[side] + count : std::max(counts[side], count);
            }
        }
        for (Side const side : kSides)
            node.guides[mAxis][side].assign(counts[side], 0);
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
        for (view_proxy_t* const item : node.shown) {
            Child const child(*item, mAxis);
            for (Side const side : kSides) {
                Long32 const edge = GetInset(node, side) + child.GetIndent(side);
                for (std::size_t i = 0; child.HasGuides(side) && i < child.guides[side].size(); ++i)
                    Raise(node.guides[mAxis][side][i], edge + child.guides[side][i]);
            }
        }

        Long32 required = GetInset(node, kLead) + GetInset(node, kTrail);
        for (view_proxy_t* const item : node.shown) {
            Child const child(*item, mAxis);
            Raise(required,
                child.measured + GetDistance(node, child, kLead)
                    + GetDistance(node, child, kTrail));
        }
        return required;
    }

    Long32 RaiseGuidesAlong(view_proxy_t& node)
    {
        Long32 required = GetInset(node, kLead) + GetInset(node, kTrail);
        for (view_proxy_t const* const item : node.shown)
            required += item->spacing_before + item->measured[mAxis];
        for (Side const side : kSides) {
            Long32* guides = node.guides[mAxis][side].data();
            Walk(node, side, [&](Child const& child, Long32& position) {
                if (!child.HasGuides(side))
                    return true;
                Long32 const& first = *guides;
                for (Long32 const guide : child.guides[side])
                    Raise(*guides++, position + guide);
                if (child.isLeaf) {
                    Long32 const before = std::exchange(position, first - child.guides[side][0]);
                    required += position - before;
                }
                return true;
            });
        }
        Guides& forward = node.guides[mAxis][kLead];
        if (node.attributes.axis[mAxis].equal_guide_gaps && forward.size() > 2)
            SpaceEvenly(forward);
        return required;
    }

    static void SpaceEvenly(Guides& guides)
    {
        Long32 widest = guides[1] - guides[0];
        for (std::size_t i = 2; i < guides.size(); ++i)
            Raise(widest, guides[i] - guides[i - 1]);
        for (std::size_t i = 1; i < guides.size(); ++i)
            guides[i] = guides[i - 1] + widest;
    }

    // The children's guides take the places that the container's have got.
    bool PassGuidesDown(view_proxy_t& node)
    {
        if (node.attributes.placement == placeable_attributes_t::placement_leaf)
            return false;
        return IsAlong(node) ? PassGuidesDownAlong(node) : PassGuidesDownAcross(node);
    }

    // A leaf moves so that its first guide fits, a container stretches. Answers whether any guide
    // has changed.
    static bool Fit(Child const& child, Side side, Long32 const* wanted, Long32& edge)
    {
        if (!child.HasGuides(side))
            return false;
        Guides& guides = child.guides[side];
        if (child.isLeaf)
            edge = wanted[0] - guides[0];
        bool changed = false;
        for (std::size_t i = child.isLeaf ? 1 : 0; i < guides.size(); ++i) {
            Long32 const guide = wanted[i] - edge;
            changed |= std::exchange(guides[i], guide) != guide;
        }
        return changed;
    }

    bool PassGuidesDownAcross(view_proxy_t& node)
    {
        bool changed = false;
        for (view_proxy_t* const item : node.shown) {
            Child const child(*item, mAxis);
            for (Side const side : kSides) {
                Long32 edge = GetInset(node, side) + child.GetIndent(side);
                changed |= Fit(child, side, node.guides[mAxis][side].data(), edge);
            }
        }
        return changed;
    }

    // Ends with the first child that changed: where the others go follows from its new length.
    bool PassGuidesDownAlong(view_proxy_t& node)
    {
        auto const settle = [&](Side side) {
            Long32 const* wanted = node.guides[mAxis][side].data();
            return Walk(node, side, [&](Child const& child, Long32& position) {
                bool const changed = Fit(child, side, wanted, position);
                wanted += child.HasGuides(side) ? child.guides[side].size() : 0;
                return !changed;
            });
        };
        return !settle(kTrail) || !settle(kLead);
    }

    void SizeAcross(view_proxy_t& node)
    {
        for (view_proxy_t* const item : node.shown) {
            Child const child(*item, mAxis);
            place_data_t::slice_t& placed = child.placed;
            Long32 const start = GetDistance(node, child, kLead);
            Long32 const end = node.place_data[mAxis].length - GetDistance(node, child, kTrail);

            placed.length = child.Fills() ? end - start : child.measured;
            if (child.alignment == align_trail)
                placed.position = end - placed.length;
            else if (child.alignment == align_middle || child.alignment == align_scaled)
                placed.position = (start + end - placed.length) / 2;
            else if (child.alignment != align_inherit)
                placed.position = start;
        }
    }

    // What the container has more than its children need, or less, for those who can take it
    struct Surplus {
        Long32 HandOut()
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
        Long32 const lead = GetInset(node, kLead);
        Long32 const content = length - lead - GetInset(node, kTrail);
        surplus.taken = 0;
        Long32 position = lead;
        std::size_t slot = 0;
        for (std::size_t i = 0; i < leading; ++i) {
            Child const child(*node.shown[i], mAxis);
            place_data_t::slice_t& placed = child.placed;
            if (child.IsAlignedTo(kTrail))
                throw std::logic_error("Right align item before other item.");
            position += child.node.spacing_before;
            if (child.HasGuides(kLead)) {
                Guides const& guides = child.guides[kLead];
                if (child.isLeaf)
                    position = node.guides[mAxis][kLead][slot] - guides[0] + surplus.taken;
                slot += guides.size();
            }
            Long32 const share = IsFlexible(child.alignment) ? surplus.HandOut() : 0;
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
        Long32 end = length - GetInset(node, kTrail);
        std::size_t slot = 0;
        std::size_t first = node.shown.size();
        for (; first > 0; --first) {
            Child const child(*node.shown[first - 1], mAxis);
            if (!child.IsAlignedTo(kTrail))
                break;
            if (child.HasGuides(kTrail)) {
                Guides const& guides = child.guides[kTrail];
                if (child.isLeaf)
                    end = length - node.guides[mAxis][kTrail][slot] + guides[0] - surplus.taken;
                slot += guides.size();
            }
            Long32 const share = child.alignment == align_trail_fill ? surplus.HandOut() : 0;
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

    struct Listing {
        std::vector<view_proxy_t*> shown; // containers before their children
        std::vector<view_proxy_t*> upwards; // the same, containers behind them
        std::vector<view_proxy_t*> hidden;
    };

    // Objects that are measured or placed may take out others, which have to live until the end.
    auto Walk()
    {
        ++walks;
        return zylcore::utility::ScAtEnd([this] {
            if (--walks == 0)
                Nodes const dying = std::exchange(removed, {});
        });
    }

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
            if (isShown)
                listing.upwards.push_back(&node);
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
        for (view_proxy_t* const node : List().upwards) {
            if (node->removed)
                continue;
            extents_t extents;
            node->object.measure(extents);
            node->attributes.extents = extents;
        }
    }

    static void MeasureVertical(view_proxy_t& node)
    {
        if (node.removed)
            return;
        extents_t extents = node.attributes.extents;
        node.object.measure_vertical(extents, node.place_data);
        node.attributes.extents[1] = extents[1];
    }

    // A solve begins with what the objects have measured.
    static void Seed(view_proxy_t& node, std::size_t axis)
    {
        extents_t::slice_t const& extents = node.attributes.extents[axis];
        node.place_data[axis] = {extents.length, 0, extents.outset, {}};
        node.measured[axis] = extents.length;
    }

    // Works out where everything goes.
    static void Solve(Listing const& listing, bool absolutePositions, Long32 width, Long32 height)
    {
        for (std::size_t axis = 0; axis < 2 && !listing.shown.empty(); ++axis) {
            for (view_proxy_t* const node : listing.upwards) {
                if (axis == 1)
                    MeasureVertical(*node);
                Seed(*node, axis);
            }
            AxisSolver solver(listing.shown, axis);
            solver.AlignGuides();
            solver.Size(axis == 0 ? width : height);
            solver.Finish(absolutePositions);
        }
    }

    // A node has one place.
    static void ReplaceIn(Nodes const& siblings, poly<placeable> const& object)
    {
        for (auto const& node : siblings) {
            node->object.replace_by(object);
            ReplaceIn(node->children, object);
        }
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
    Forest::ReplaceIn(mForest->topLevel, *object);
    auto const node = std::make_shared<view_proxy_t>(*object, attributes, container.get());
    if (!is_container)
        node->attributes.placement = placeable_attributes_t::placement_leaf;
    auto& siblings = container ? container->children : mForest->topLevel;
    siblings.insert(as_first_child ? siblings.begin() : siblings.end(), node);
    return forest_iterator(node);
}

void layout_engine_t::remove(forest_iterator position)
{
    auto const walk = mForest->Walk();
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
    auto const walk = mForest->Walk();
    if (width == 0)
        mForest->Measure();
    mForest->Solve(mForest->List(), /*absolutePositions=*/false, width, 0);
    auto const node = Forest::Find(position);
    return node ? node->place_data : place_data_t();
}

layout_engine_t::lengths_t layout_engine_t::measure(
    bool absolute_positions, Long32 width, Long32 height)
{
    auto const walk = mForest->Walk();
    mForest->Measure();
    return place(absolute_positions, width, height);
}

layout_engine_t::lengths_t layout_engine_t::place(
    bool absolute_positions, Long32 width, Long32 height)
{
    auto const walk = mForest->Walk();
    Forest::Listing const listing = mForest->List();
    lengths_t lengths(0, 0);
    if (!listing.shown.empty()) {
        Forest::Solve(listing, absolute_positions, width, height);
        place_data_t const& root = listing.shown.front()->place_data;
        lengths = {root[0].length, root[1].length};
    }
    std::vector<place_data_t> told; // whatever is worked out meanwhile
    told.reserve(listing.shown.size());
    for (view_proxy_t* const node : listing.shown)
        told.push_back(std::move(node->place_data));

    // Whoever is hidden or placed may lay out anew, and then this layout is out of date.
    int const layout = ++mForest->layouts;
    auto const isToHear = [&](view_proxy_t const& node) {
        return layout == mForest->layouts && Forest::TakesPart(node);
    };
    for (view_proxy_t* const node : listing.hidden) {
        if (isToHear(*node))
            node->object.hide();
    }
    for (std::size_t i = 0; i < told.size(); ++i) {
        if (isToHear(*listing.shown[i]))
            listing.shown[i]->object.place(told[i]);
    }
    return lengths;
}

} // namespace orrivan
