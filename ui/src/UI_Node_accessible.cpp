/*
 * Gives nodes their default accessibility. A node that is not accessible is transparent: the
 * accessible objects in it count as children of the nearest accessible node above. Counting,
 * indexing and the search for a parent all follow this rule and have to change together, or
 * clients would see a tree that contradicts itself.
 */
#include "zylcore/text/Convert.h"
#include "zylui/ui/NodeAccessibility.h"
#include "zylui/ui/UI_Node.h"

namespace zylui::ui {

using namespace accessibility;
using zylcore::geom::PixelRounding;

namespace {

// How many objects a child contributes: itself, or what is accessible in it.
ULong32 CountAccessible(UI_Node const& child)
{
    // Counts once, whatever it contains. Otherwise Acc_GetChildCount calls back here for the level
    // below.
    if (child.Acc_IsAccessible())
        return 1;
    ULong32 count = 0;
    return child.Acc_GetChildCount(count) ? count : 0;
}

} // namespace

// Skips the nodes that are not accessible. At the top it answers false and a null parent.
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
    for (auto child = ChildBegin(); child != ChildEnd(); ++child)
        count += CountAccessible(**child);
    return true;
}

// Passes over whole children until the index falls within one. Say A is accessible, B is not but
// holds two accessible nodes, and the index is 2: A takes one off, and B, with a count of 2, is
// asked for its index 1, its second node.
bool UI_Node::Acc_GetChildFromIndex(ULong32 index, AccessibleObject** child)
{
    *child = nullptr;
    for (auto candidate = ChildBegin(); candidate != ChildEnd(); ++candidate) {
        UI_Node& node = **candidate;
        ULong32 const count = CountAccessible(node);
        // Also skips a child with nothing accessible in it, as no index is below 0.
        if (index >= count) {
            index -= count;
            continue;
        }
        if (!node.Acc_IsAccessible())
            return node.Acc_GetChildFromIndex(index, child);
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

// Tests this node alone and does not look into its children. A miss is a success with a null hit;
// the right and bottom edges lie outside.
bool UI_Node::Acc_HitTest(PointT<Long32> const& point, AccessibleObject** hit)
{
    RectT<Long32> location;
    *hit = Acc_GetGlobalLocation(location) && location.ContainsHalfOpen(point) ? this : nullptr;
    return true;
}

bool UI_Node::Acc_GetName(UTF16String& name) const
{
    name = zylcore::utility::UTF8to16(mNodeID);
    return true;
}

bool UI_Node::Acc_GetValue(UTF16String&) const
{
    return false;
}

bool UI_Node::Acc_GetRole(Role& role) const
{
    role = kRoleClient;
    return true;
}

// Adds flags but clears none, so what the caller passes in remains.
bool UI_Node::Acc_GetState(Flags<ULong32>& state) const
{
    if (UI_HasKeyboardFocus(false))
        state.Set(kAccStateFocused);
    if (UI_WantsKeyboardFocus())
        state.Set(kAccStateFocusable);
    // A node that is shown itself still counts as invisible under a hidden parent.
    if (UI_IsHidden() || !UI_AreAllParentsVisible())
        state.Set(kAccStateInvisible);
    if (UI_IsDisabled())
        state.Set(kAccStateUnavailable);
    return true;
}

bool UI_Node::Acc_IsFocused(bool& focused) const
{
    focused = UI_HasKeyboardFocus(false);
    return true;
}

bool UI_Node::Acc_Select(Flags<ULong32> selection)
{
    // Taking the selection means taking the focus; requests without that flag are refused.
    if (selection.IsClear(kAccSelectTakeSelection))
        return false;
    UI_GainKeyboardFocus(kFocusAdvance);
    return true;
}

void UI_Node::CreateAccessibilityProxy(PlatformAccessibilityProxy& proxy)
{
    // Leaves the proxy untouched for a node that has nothing accessible to offer.
    if (CountAccessible(*this) > 0)
        CreateNodeAccessibilityProxy(proxy, Acc_GetAccessibilityHandler());
}

} // namespace zylui::ui
