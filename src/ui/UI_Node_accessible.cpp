#include "FocusKeeper.h"
#include "IsCutAway.h"
#include "NameFromNodeID.h"
#include "TreeVersion.h"
#include "zylui/ui/NodeAccessibility.h"
#include "zylui/ui/UI_Node.h"

#include <algorithm>
#include <optional>
#include <unordered_map>

namespace zylui::ui {

using namespace accessibility;
using zylcore::geom::PixelRounding;

namespace {

// What is known of a node's accessible children until the tree changes. Assistive programs ask for
// one after the other, and counting anew each time would take ever longer.
struct Listing {
    std::optional<ULong32> count;
    std::size_t position = 0; // of the last one found in the node's list,
    ULong32 before = 0; // and the accessible objects before it
};

Listing& GetListing(UI_Node const& node)
{
    static std::unordered_map<UI_Node const*, Listing> listings;
    static unsigned long long version = 0;
    if (std::exchange(version, treeVersion) != treeVersion)
        listings.clear();
    return listings[&node];
}

// How many objects a child contributes: itself, or what is accessible in it.
ULong32 CountAccessible(UI_Node const& child)
{
    if (child.Acc_IsAccessible())
        return 1;
    ULong32 count = 0;
    return child.Acc_GetChildCount(count) ? count : 0;
}

} // namespace

bool IsCutAway(UI_Node const& node)
{
    RectT<Long32> place;
    for (UI_Node const* view = node.UI_GetParentNode(); view; view = view->UI_GetParentNode()) {
        RectT<Long32> shown;
        if (view->UI_GetClipToSelfEnabled()
            && (!place.IsEmpty() || node.Acc_GetGlobalLocation(place)) && !place.IsEmpty()
            && view->UI_Node::Acc_GetGlobalLocation(shown) && shown.Intersection(place).IsEmpty())
            return true;
    }
    return false;
}

bool UI_Node::Acc_GetParent(AccessibleObject** parent)
{
    UI_Node* node = UI_GetParentNode();
    while (node && !node->Acc_IsAccessible())
        node = node->UI_GetParentNode();
    *parent = node;
    return node != nullptr;
}

bool UI_Node::Acc_GetChildCount(ULong32& count) const
{
    count = 0;
    if (ChildSize() == 0)
        return true;
    if (auto const known = GetListing(*this).count) {
        count = *known;
        return true;
    }
    for (auto child = ChildBegin(); child != ChildEnd(); ++child)
        count += CountAccessible(**child);
    GetListing(*this).count = count;
    return true;
}

bool UI_Node::Acc_GetChildFromIndex(ULong32 index, AccessibleObject** child)
{
    *child = nullptr;
    if (ChildSize() == 0)
        return false;
    auto [known, position, before] = GetListing(*this);
    while (index < before && position > 0)
        before -= std::min(before, CountAccessible(*ChildGet(--position)));
    if (position == 0)
        before = 0;
    for (; position < ChildSize(); ++position) {
        UI_Node& node = *ChildGet(position);
        ULong32 const count = CountAccessible(node);
        if (index >= before + count) {
            before += count;
            continue;
        }
        GetListing(*this) = {known, position, before};
        if (!node.Acc_IsAccessible())
            return node.Acc_GetChildFromIndex(index - before, child);
        *child = &node;
        return true;
    }
    return false;
}

bool UI_Node::Acc_GetGlobalLocation(RectT<Long32>& rect) const
{
    rect = RectToWholePixels(UI_LocalToGlobalF(UI_GetLocalRectF(false)), PixelRounding::kNearest);
    return true;
}

bool UI_Node::Acc_HitTest(PointT<Long32> const& point, AccessibleObject** hit)
{
    RectT<Long32> location;
    *hit = Acc_GetGlobalLocation(location) && location.ContainsHalfOpen(point) ? this : nullptr;
    return true;
}

bool UI_Node::Acc_GetName(UTF16String& name) const
{
    name = GetNameFromNodeID(*this);
    return true;
}

bool UI_Node::Acc_GetRole(Role& role) const
{
    role = kRoleClient;
    return true;
}

bool UI_Node::Acc_GetState(Flags<ULong32>& state) const
{
    if (Concerns(UI_GetKeyboardFocusLeafNode(), this, /*includeDescendants=*/true))
        state.Set(kAccStateFocused);
    if (UI_WantsKeyboardFocus())
        state.Set(kAccStateFocusable);
    if (UI_IsHidden() || !UI_AreAllParentsVisible())
        state.Set(kAccStateInvisible);
    if (UI_IsDisabled())
        state.Set(kAccStateUnavailable);
    if (IsCutAway(*this))
        state.Set(kAccStateOffscreen);
    return true;
}

bool UI_Node::Acc_IsFocused(bool& focused) const
{
    focused = UI_HasKeyboardFocus(false);
    return true;
}

bool UI_Node::Acc_Select(Flags<ULong32> selection)
{
    if (selection.IsClear(kAccSelectTakeSelection))
        return false;
    UI_GainKeyboardFocus(kFocusAdvance);
    return true;
}

void UI_Node::CreateAccessibilityProxy(PlatformAccessibilityProxy& proxy)
{
    if (CountAccessible(*this) > 0)
        CreateNodeAccessibilityProxy(proxy, Acc_GetAccessibilityHandler());
}

} // namespace zylui::ui
