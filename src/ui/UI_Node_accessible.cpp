#include "FocusKeeper.h"
#include "IsCutAway.h"
#include "NameFromNodeID.h"
#include "TreeVersion.h"
#include "zylui/ui/NodeAccessibility.h"
#include "zylui/ui/UI_Node.h"

#include <memory>
#include <unordered_map>
#include <utility>
#include <vector>

namespace zylui::ui {

using namespace accessibility;
using zylcore::geom::PixelRounding;

namespace {

// The children that are no accessible objects themselves, but may have some in them. Assistive
// programs ask for one object after the other, and to go through all children for each would take
// ever longer. So these are known until the tree changes, and only what is in them is counted anew.
using Panes = std::shared_ptr<std::vector<std::size_t> const>;

Panes FindPanes(UI_Node const& node)
{
    static std::unordered_map<UI_Node const*, Panes> known;
    static unsigned long long version = 0;
    if (std::exchange(version, treeVersion) != treeVersion)
        known.clear();
    if (auto const found = known.find(&node); found != known.end())
        return found->second;
    std::vector<std::size_t> panes;
    for (std::size_t i = 0; i < node.ChildSize(); ++i) {
        if (!node.ChildBegin()[std::ptrdiff_t(i)]->Acc_IsAccessible())
            panes.push_back(i);
    }
    return known[&node] = std::make_shared<std::vector<std::size_t> const>(std::move(panes));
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
    Panes const panes = FindPanes(*this);
    count = static_cast<ULong32>(ChildSize() - panes->size());
    for (std::size_t const pane : *panes)
        count += pane < ChildSize() ? CountAccessible(*ChildGet(pane)) : 0;
    return true;
}

bool UI_Node::Acc_GetChildFromIndex(ULong32 index, AccessibleObject** child)
{
    *child = nullptr;
    if (ChildSize() == 0)
        return false;
    std::size_t position = index; // in the list, were there no panes
    Panes const panes = FindPanes(*this);
    for (std::size_t const pane : *panes) {
        if (position < pane || pane >= ChildSize())
            break;
        UI_Node& node = *ChildGet(pane);
        ULong32 const count = CountAccessible(node);
        if (position < pane + count)
            return node.Acc_GetChildFromIndex(static_cast<ULong32>(position - pane), child);
        position = position - count + 1;
    }
    if (position >= ChildSize())
        return false;
    *child = ChildGet(position).get();
    return true;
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
