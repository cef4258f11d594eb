#pragma once

#include "InputHooks.h"
#include "zylui/ui/OS_Window.h"

#include <boost/container/small_vector.hpp>

#include <algorithm>
#include <optional>
#include <utility>

// What pointer, cursor and keyboard routing have in common.
namespace zylui::ui {

// What the first function that sets stop answers, or false when none does
template <class Functions, class Event>
bool CallEventFunctions(Functions const& functions, UI_Node* node, Event const& event, bool& stop)
{
    stop = false;
    bool answer = false;
    functions.VisitUntil([&](auto const& function) {
        answer = function(node, event, stop);
        return stop;
    });
    return stop && answer;
}

template <class Functions, class Event>
std::optional<bool> CallEventFunctions(
    Functions const& functions, UI_Node* node, Event const& event)
{
    bool stop = false;
    bool const answer = CallEventFunctions(functions, node, event, stop);
    return stop ? std::optional(answer) : std::nullopt;
}

// Asks event filters, the newest first, until one answers true. They may remove and destroy any.
template <class Filters, class Offer>
bool OfferToFilters(Filters const& filters, UI_Node* target, Offer const& offer)
{
    OS_Window const* const systemWindow = FindSystemWindow(target);
    boost::container::small_vector<std::pair<unsigned long long, UI_Node*>, 8> asked;
    for (auto const& [filter, added] : filters)
        asked.emplace_back(added, filter);
    std::sort(asked.rbegin(), asked.rend());
    for (auto const& [added, filter] : asked) {
        if (filters.count(filter) == 0 || FindSystemWindow(filter) != systemWindow)
            continue;
        auto const keepAlive = zylcore::utility::HoldIfCounted(filter);
        if (offer(*filter))
            return true;
    }
    return false;
}

// Offers a point to the deepest node under it and then to those around that one, until one takes
// it. Nodes that filter their children are asked on the way down too, before there is a target.
// Each gets the point in coordinates of its own: offer(node, target, point). The caller holds the
// first node.
template <class HitResult, class Offer>
HitResult OfferTowardsLeaf(
    UI_Node& node, PointT<float> const& point, bool skipNativeChildren, Offer const& offer)
{
    using zylcore::utility::HoldIfCounted;
    bool const filters = node.UI_GetStateFlags().IsSet(UI_Node::kStateFiltersChildren);
    if (filters && offer(node, nullptr, point))
        return {true, &node, HoldIfCounted(&node)};

    PointT<float> inChild = point;
    auto const [hit, position] = node.GetChildHit(false, skipNativeChildren, &inChild);
    if (!hit)
        return {offer(node, &node, point), &node, HoldIfCounted(&node)};

    boost::intrusive_ptr<UI_Node> const child = *position;
    auto result = OfferTowardsLeaf<HitResult>(*child, inChild, skipNativeChildren, offer);
    if (!result.consumed)
        result.consumed = offer(node, result.target, point);
    return result;
}

// Goes on with the ancestors of the node where that began. The point is the node's.
template <class Offer>
bool OfferTowardsRoot(UI_Node* node, UI_Node* target, PointT<float> point, Offer const& offer)
{
    auto keepAlive = zylcore::utility::HoldIfCounted(node);
    while (UI_Node* const parent = node->UI_GetParentNode()) {
        node->UI_GetSelfToParentMatrix().Transform(point);
        node = parent;
        keepAlive = zylcore::utility::HoldIfCounted(node);
        if (offer(*node, target, point))
            return true;
    }
    return false;
}

// A node that is scaled to nothing has all points at its origin.
inline PointT<float> TransformBack(PointT<float> point, ScaleMatrixT<float> fromNode)
{
    fromNode.Invert(false);
    fromNode.Transform(point);
    return point;
}

inline PointT<float> ScreenToNode(PointT<float> const& point, UI_Node const& node)
{
    return TransformBack(point, UI_Node::UI_GetSelfToRootMatrix(node));
}

// Mostly from a window to a node in it, which do without the place of the window.
inline PointT<float> ConvertPoint(
    PointT<float> const& point, UI_Node const& from, UI_Node const& to)
{
    ScaleMatrixT<float> matrix(true);
    UI_Node const* around = &to;
    for (; around && around != &from; around = around->UI_GetParentNode())
        matrix.Concat(around->UI_GetSelfToParentMatrix());
    return TransformBack(around ? point : from.UI_LocalToGlobalF(point), matrix);
}

// False for a node that was taken out, or lies in one that was, and for all in a closed window. The
// native window of a control that was taken out lies on the desktop. A host may also paint and feed
// views that were never in a window, such as over a film.
inline bool IsInATree(UI_Node& node)
{
    UI_Node* const root = node.UI_GetRootNode();
    auto const* const window = dynamic_cast<OS_Window*>(root);
    if (!window)
        return root->UI_GetParentContainer() || root->UI_GetParentChanges_() == 0;
    HWND const handle = window->GetPlatformWindow();
    return handle && GetParent(handle) != GetDesktopWindow();
}

// Only its host knows whether a tree in no window shows.
inline bool IsVisible(UI_Node const& node)
{
    if (node.UI_AreAllParentsVisible())
        return true;
    UI_Node const* shown = &node;
    while (shown->UI_IsShown() && shown->UI_GetParentNode())
        shown = shown->UI_GetParentNode();
    return shown->UI_IsShown() && !shown->UI_ReceivesEventsFromOS();
}

} // namespace zylui::ui
