#include "FocusKeeper.h"
#include "KeysInRow.h"
#include "PathChange.h"
#include "TypingKeeper.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylcore/objects/ScAtEnd.h"
#include "zylui/controls/OS_EditText.h"
#include "zylui/ui/KeyboardEvent.h"
#include "zylui/ui/KeyboardFocus.h"
#include "zylui/ui/UI_NodeManager.h"

namespace zylui::ui {

using zylcore::utility::HoldIfCounted;
using zylcore::utility::ScIncDec;

namespace {

UI_Node* GetLeaf()
{
    return FocusKeeper::Get().GetPlace().leaf;
}

} // namespace

UI_Node* UI_Node::UI_GetKeyboardFocusLeafNode()
{
    FocusKeeper::Get().Settle();
    return GetLeaf();
}

UI_Node* UI_Node::UI_GetPreviousKeyboardFocusNode()
{
    return FocusKeeper::Get().GetPlace().previous.Get();
}

void UI_Node::UI_ClearPreviousKeyboardFocus()
{
    FocusKeeper::Get().SetPrevious(nullptr);
}

bool UI_Node::UI_HasKeyboardFocus(bool leafOnly) const
{
    // What can't be used any more keeps it only until somebody looks after that.
    return (leafOnly ? GetLeaf() == this : mOnFocusPath)
        && !(FocusKeeper::Get().IsToSettle() && UI_IsDisabled());
}

// Gaining and losing

bool UI_Node::UI_GainKeyboardFocus(FocusChangeReason reason)
{
    if (reason == kFocusAdvance && !UI_WantsKeyboardFocusFromAdvance())
        return false;
    if (!UI_WantsKeyboardFocus() || !UI_NodeManager::Get()) {
        if (UI_Node* const parent = UI_GetParentNode())
            parent->UI_GainKeyboardFocus(reason);
        return false;
    }
    UI_TakeKeyboardFocus(reason);
    return true;
}

void UI_Node::UI_TakeKeyboardFocus(FocusChangeReason reason)
{
    auto const keepAlive = HoldIfCounted(this);
    KeysInRow::Get().Know(*this, reason);
    UI_Node* const oldLeaf = GetLeaf();
    bool const isPressed = reason == kFocusMouse && UI_WantsKeyboardFocusFromAdvance();
    if (oldLeaf == this)
        return FocusKeeper::Get().Stay(isPressed);

    PathChange const losing(oldLeaf, this);
    PathChange const gaining(this, oldLeaf);
    NodePath changed;
    {
        ScIncDec<int> const updating(&UI_NodeManager::Get()->mUpdatingFocus);
        FocusKeeper::Get().MoveTo(this, isPressed);
        UI_SetKeyboardFocusState(false, losing, changed, reason);
        UI_SetKeyboardFocusState(true, gaining, changed, reason);
        if (GetLeaf() == this)
            Acc_GetAccessibilityHandler().NotifyAccessibleEvent(accessibility::kAccEventFocus);
    }
    UI_DispatchFocusChange(changed, reason);

    // When a handler has closed this window, the focus goes to the one that people are in now.
    auto const* const window = dynamic_cast<OS_Window*>(UI_GetRootNode());
    OS_Window* const active = OS_Window::UI_GetWindow(GetActiveWindow());
    if (window && !window->GetPlatformWindow() && active && UI_HasKeyboardFocus(/*leafOnly=*/true))
        active->UI_ActivationChanged(kWindowActivated);
}

// The edit of a host may be drawn by a view that is none itself.
bool UI_Node::UI_TextEditControlHasFocus()
{
    UI_Node* const leaf = GetLeaf();
    return leaf
        && (FindParentNodeOfType<controls::OS_EditText>(leaf, /*allowNull=*/true)
            || TypingKeeper::Get().HasKeys());
}

void UI_Node::UI_LoseKeyboardFocus()
{
    auto const keepAlive = HoldIfCounted(this);
    UI_Node* const parent = UI_GetParentNode();
    auto const gain = [=] { return parent && parent->UI_GainKeyboardFocus(kFocusFromChild); };
    KeysInRow::Get().End(*this);
    if (!Concerns(GetLeaf(), this, /*includeDescendants=*/true))
        return; // the keys are elsewhere, and stay there
    if (!FocusKeeper::Get().Offer(gain))
        UI_UpdateKeyboardFocusStateDueToLoss();
}

void UI_Node::UI_UpdateKeyboardFocusStateDueToLoss()
{
    UI_Node* const leaf = GetLeaf();
    if (!Concerns(leaf, this, /*includeDescendants=*/true))
        return;

    PathChange const losing(leaf, UI_GetParentNode());
    NodePath changed;
    {
        ScIncDec<int> const updating(&UI_NodeManager::Get()->mUpdatingFocus);
        FocusKeeper::Get().MoveTo(UI_GetParentNode());
        UI_SetKeyboardFocusState(false, losing, changed, kFocusLost);
    }
    UI_DispatchFocusChange(changed, kFocusLost);
}

void UI_Node::UI_SetKeyboardFocusState(
    bool focused, PathChange const& path, NodePath& changed, FocusChangeReason reason)
{
    UI_NodeManager const* const manager = UI_NodeManager::GetConst();
    if (manager->IsGroupingFocusChanges())
        return;

    auto const isOnPath = [](UI_Node const& node) {
        return Concerns(GetLeaf(), &node, /*includeDescendants=*/true);
    };

    // Anyone who is told below may move the focus on; then the nodes follow that change.
    auto const isOutdated = [&](UI_Node const& node) {
        bool const isLeaf = GetLeaf() == &node;
        return (path.leafOnly ? isLeaf : isOnPath(node)) != focused;
    };

    auto const tell = [&](UI_Node& node) {
        if (node.UI_InvalidateOnKeyboardFocusChange(/*isLeaf=*/&node == path.leaf))
            node.UI_InvalidateAll();
        if (manager->IsSuspendingOSFocusChanges())
            return;
        node.UI_NotifyBeforeFocusChangeWithOS(focused, reason);
        if (isOutdated(node))
            return;
        if (!focused)
            return node.UI_ClearKeyboardFocusWithOS();
        node.UI_SetKeyboardFocusWithOS();
        // This may have closed a menu, which has given the focus to another node.
        UI_Node* const current = GetLeaf();
        if (current && current != path.leaf)
            current->UI_SetKeyboardFocusWithOS();
    };

    NodePath nodes;
    std::copy_if(path.nodes.begin(), path.nodes.end(), std::back_inserter(nodes),
        [&](UI_Node* node) { return node == path.leaf || node->mOnFocusPath != focused; });

    for (UI_Node* const node : nodes) {
        if (isOutdated(*node))
            continue;
        // Whatever it throws, the others follow the change.
        zylcore::config::ErrorManager::Get().Run([&] { tell(*node); });
        node->mOnFocusPath = isOnPath(*node);
        if (!isOutdated(*node))
            changed.push_back(node);
    }
    for (UI_Node* const node : nodes) // also those that a handler has kept from hearing
        node->mOnFocusPath = isOnPath(*node);
}

// When a container gets or loses a child with the focus in it, the leaf stays, and the container
// and the nodes around it gain or lose the focus.
void UI_Node::UI_TellOfFocusWithin(UI_Container* container, bool focused)
{
    UI_NodeManager* const manager = UI_NodeManager::Get();
    UI_Node* const node = container ? container->GetAsANode() : nullptr;
    if (!manager || !node || node->mOnFocusPath == focused)
        return;
    if (focused != Concerns(GetLeaf(), node, /*includeDescendants=*/true))
        return;

    UI_NodeManager::SuspendOSFocusUpdates const suspended(manager);
    FocusChangeReason const reason = focused ? kFocusRestored : kFocusLost;
    PathChange around(node, nullptr);
    around.leaf = nullptr; // stays the same
    NodePath changed;
    UI_SetKeyboardFocusState(focused, around, changed, reason);
    UI_DispatchFocusChange(changed, reason);
}

void UI_Node::UI_DispatchFocusChange(NodePath const& changed, FocusChangeReason reason)
{
    UI_NodeManager* const manager = UI_NodeManager::Get();
    if (manager->IsGroupingFocusChanges())
        return;
    // When a listener opens a dialog, the focus changes in there are no part of this one.
    zylcore::utility::ScAtEnd const goOn(
        [manager, suspended = std::exchange(manager->mSuspendOSFocus, 0),
            updating = std::exchange(manager->mUpdatingFocus, 0)] {
            manager->mSuspendOSFocus = suspended;
            manager->mUpdatingFocus = updating;
        });
    for (UI_Node* const node : changed)
        zylcore::config::ErrorManager::Get().Run([&] { node->UI_FocusChanged(reason); });
    TypingKeeper::Get().End();
}

void UI_Node::NotifyFocusChanged(UI_Node* node, FocusChangeReason reason) const
{
    mFocusChangedFunctions.Tell(node, reason);
}

void UI_Node::InstallFocusChangedFunction(FocusChangedFunction function)
{
    mFocusChangedFunctions.Add(function);
}

void UI_Node::UI_NotifyBeforeFocusChangeWithOS(bool gaining, FocusChangeReason reason)
{
    mBeforeFocusChangeFunctions.Tell(gaining, reason);
}

void UI_Node::UI_SetNotifyBeforeChangingFocusWithOS(BeforeFocusChangeFunction function)
{
    mBeforeFocusChangeFunctions.Add(function);
}

// Tab

void UI_Node::UI_SetTabOrderWeight(unsigned long long weight)
{
    mTabOrderWeight = weight;
    if (mParentContainer)
        mParentContainer->mTabOrder.clear();
}

void UI_Node::UI_PrepareForKeyboardFocusFromAdvance(UI_Node* candidate)
{
    if (UI_Node* const parent = UI_GetParentNode())
        parent->UI_PrepareForKeyboardFocusFromAdvance(candidate);
}

UI_Node* UI_Node::UI_GetFirstFocusableChildNode()
{
    for (std::size_t i = 0; i < ChildSize(); ++i) {
        UI_Node* const child = ChildGet(i).get();
        if (child->UI_WantsKeyboardFocus())
            return child;
        if (UI_Node* const deeper = child->UI_GetFirstFocusableChildNode())
            return deeper;
    }
    return nullptr;
}

bool UI_Node::UI_DoAdvanceKeyboardFocus(UI_Node* target, KeyboardEvent const& event)
{
    bool const forward = event.CompareShortcut(kKeyCodeTab, Flags<unsigned char>());
    bool const backward = event.CompareShortcut(kKeyCodeTab, Flags<unsigned char>(kModKeyShift));
    if (!event.IsActionKeyDown() || (!forward && !backward))
        return false;

    // When the node with the focus was taken out, such as a deleted row, Tab goes on from its gap.
    FocusKeeper::Place const& place = FocusKeeper::Get().GetPlace();
    if (UI_Node* const parent = place.gapParent.Get()) {
        int const last = static_cast<int>(parent->ChildSize()) - 1;
        int const next = place.gapIndex;
        if (forward)
            UI_AdvanceFocus(forward, std::min(next - 1, last), parent);
        else
            UI_AdvanceFocus(forward, next <= last ? next : -1, parent);
        return true;
    }

    // When the focus went up to a node around, as at the end of an edit, Tab goes on from below.
    UI_Node* const last = UI_GetPreviousKeyboardFocusNode();
    if (last && !place.isPressed && last != target && last->UI_IsChildOf(*target))
        target = last;

    // When the focus is on what Tab passes over, such as the page of a tab, Tab goes on to its
    // content.
    if (forward && target->UI_WantsKeyboardFocus() && !target->UI_WantsKeyboardFocusFromAdvance())
        UI_AdvanceFocus(forward, -1, target);
    else if (UI_Container* const container = target->UI_GetParentContainer())
        UI_AdvanceFocus(forward, target->UI_GetIndex(), container);
    else
        UI_AdvanceFocus(forward, -1, this);
    return true;
}

// Windows

void UI_Node::UI_ActivationChanged(WindowActivation activation)
{
    UI_NodeManager* const manager = UI_NodeManager::Get();
    if (!manager || manager->IsUpdatingFocus())
        return;
    if (activation == kWindowDeactivated)
        UI_LeaveForNow();
    else
        FocusKeeper::Get().Welcome(*this);
}

// When people come back to the window, FocusKeeper::Welcome() gives it the focus again.
void UI_Node::UI_LeaveForNow()
{
    FocusKeeper::Get().Remember();
    FocusKeeper::Get().RememberControl(*this);
    UI_UpdateKeyboardFocusStateDueToLoss();
}

} // namespace zylui::ui
