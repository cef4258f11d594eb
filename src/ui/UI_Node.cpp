#include "zylui/ui/UI_Node.h"

#include "AnsweringPeople.h"
#include "CaptureKeeper.h"
#include "FocusKeeper.h"
#include "ForEachChild.h"
#include "GetNativeWindow.h"
#include "ModalOwners.h"
#include "OpenerWatch.h"
#include "TypingKeeper.h"
#include "themes/SupplyDefaultTheme.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylui/drawbot/CacheInterface.h"
#include "zylui/ui/KeyboardFocus.h"
#include "zylui/ui/UI_NodeManager.h"
#include "zylui/ui/UI_ToolTipManager.h"

#include <algorithm>

namespace zylui::ui {

using zylcore::config::ErrorManager;

UI_Node::UI_Node() = default;

UI_Node::~UI_Node()
{
    UI_RemoveAllTimers();
    if (UI_NodeManager* const manager = UI_NodeManager::Get())
        manager->ForgetDyingNode_(this);
}

boost::weak_ptr<void> UI_Node::UI_GetLife() const
{
    if (!mLife)
        mLife = boost::make_shared<char>();
    return mLife;
}

// The tree

UI_Node* UI_Node::UI_GetParentNode()
{
    return mParentContainer ? mParentContainer->GetAsANode() : nullptr;
}

UI_Node const* UI_Node::UI_GetParentNode() const
{
    return mParentContainer ? mParentContainer->GetAsANode() : nullptr;
}

UI_Node* UI_Node::UI_GetRootNode()
{
    UI_Node* root = this;
    while (UI_Node* const parent = root->UI_GetParentNode())
        root = parent;
    return root;
}

UI_Container* UI_Node::UI_GetRootContainer()
{
    UI_Container* container = mParentContainer;
    while (container && container->GetAsANode() && container->GetAsANode()->UI_GetParentContainer())
        container = container->GetAsANode()->UI_GetParentContainer();
    return container;
}

UI_Node::NodePath UI_Node::UI_GetNodeParents()
{
    NodePath path;
    for (UI_Node* node = this; node; node = node->UI_GetParentNode())
        path.push_back(node);
    std::reverse(path.begin(), path.end());
    return path;
}

std::vector<UI_Node const*> UI_Node::UI_GetNodeParents() const
{
    NodePath const path = const_cast<UI_Node*>(this)->UI_GetNodeParents();
    return {path.begin(), path.end()};
}

UI_Node* UI_Node::UI_GetParentEventRecipientNode()
{
    UI_Node* node = UI_GetParentNode();
    while (node && !node->UI_ReceivesEventsFromOS())
        node = node->UI_GetParentNode();
    return node;
}

UI_Node const* UI_Node::UI_GetParentEventRecipientNode() const
{
    return const_cast<UI_Node*>(this)->UI_GetParentEventRecipientNode();
}

bool UI_Node::UI_IsChildOf(UI_Node const& ancestor) const
{
    UI_Node const* node = UI_GetParentNode();
    while (node && node != &ancestor)
        node = node->UI_GetParentNode();
    return node != nullptr;
}

bool UI_Node::UI_IsChild(boost::intrusive_ptr<UI_Node> node) const
{
    return node && node->UI_IsChildOf(*this);
}

int UI_Node::UI_GetIndex() const
{
    if (mParentContainer && mIndex >= 0)
        mParentContainer->UpdateIndex_(*this);
    return mIndex;
}

UI_Container::ChildList::iterator UI_Node::UI_ChildFindFromID(UTF8String const& id)
{
    return std::find_if(
        ChildBegin(), ChildEnd(), [&](auto const& child) { return child->mNodeID == id; });
}

UI_Container::ChildList::const_iterator UI_Node::UI_ChildFindFromID(UTF8String const& id) const
{
    return std::find_if(
        ChildBegin(), ChildEnd(), [&](auto const& child) { return child->mNodeID == id; });
}

boost::intrusive_ptr<UI_Node> UI_Node::UI_ChildGetFromID(UTF8String const& id) const
{
    auto const found = UI_ChildFindFromID(id);
    return found == ChildEnd() ? nullptr : *found;
}

void UI_Node::UI_SetParent(UI_Container* parent)
{
    // Set before any handler runs: UI_Container::AddChild() sees by it whether one moved the node
    // on.
    ++mParentChanges;
    UI_Container* const oldParent = std::exchange(mParentContainer, parent);
    if (!parent)
        mIndex = -1;
    // When the old tree is dying, the node has had the default theme since the root went.
    ThemeSupplier const theme = UI_GetThemeSupplier();
    if (oldParent && !(theme && *theme == &SupplyDefaultTheme))
        UI_ResetThemeSupplier();

    // When the focus is in this node, the old parents lose it and the new ones gain it.
    UI_TellOfFocusWithin(oldParent, false);
    UI_TellOfFocusWithin(parent, true);

    UI_Node const* const parentNode = UI_GetParentNode();
    UI_DispatchParentDisabledChange(false, parentNode && parentNode->UI_IsDisabled());
}

void UI_Node::ChildAdded(boost::intrusive_ptr<UI_Node> child)
{
    UI_InvalidateAll();
    child->UI_SetThemeSupplier(
        IsActiveThemeOwner() ? GetSharedThemeSupplier() : UI_GetThemeSupplier());
}

// Themes

void UI_Node::UI_SetThemeSupplier(ThemeSupplier supplier)
{
    if (IsActiveThemeOwner())
        return;
    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    ErrorManager::Get().Run([&] { ThemeClient::UI_SetThemeSupplier(supplier); });
    ForEachChild(*this, [&](UI_Node& child) { child.UI_SetThemeSupplier(supplier); });
}

void UI_Node::UI_ThemeUpdated(Flags<ULong32> flags)
{
    if (flags.IsSet(kThemeLookChanged))
        UI_InvalidateAll();
    if (flags.IsSet(kThemeUpdateChildren))
        ForEachChild(*this, [&](UI_Node& child) { child.UI_ThemeUpdated(flags); });
}

// Shown and enabled

bool UI_Node::UI_AreAllParentsVisible() const
{
    UI_Node const* const parent = UI_GetParentNode();
    return UI_IsShown() && parent && parent->UI_AreAllParentsVisible();
}

bool UI_Node::UI_IsDisabled() const
{
    return mStateFlags.IsSet(kStateSelfDisabled | kStateParentDisabled | kStateSuspended);
}

void UI_Node::UI_SetStateFlags(Flags<ULong32> flags)
{
    constexpr ULong32 kOwnFlags =
        kStateMouseOver | kStateSelfDisabled | kStateParentDisabled | kStateSuspended;
    mStateFlags =
        Flags<ULong32>((flags.GetValue() & ~kOwnFlags) | (mStateFlags.GetValue() & kOwnFlags));
}

void UI_Node::UI_SetDisabledBy_(StateFlag reason, bool disabled)
{
    if (mStateFlags.IsSet(reason) == disabled)
        return;
    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    ErrorManager::Get().Run([&] { UI_ChangeDisabledBy_(reason, disabled); });
    UI_DispatchParentDisabledChange(true, UI_IsDisabled());
    FocusKeeper::Get().ComeBackTo(*this); // also when one who hears of the end has enabled it
    UI_NodeManager* const manager = UI_NodeManager::Get();
    if (!UI_ReceivesEventsFromOS() || UI_IsDisabled() || !manager)
        return;
    // People who waited in this window go on where they were, also if they looked elsewhere.
    HWND window = GetActiveWindow();
    if (!window && manager->IsApplicationFrontmost())
        window = FindUsableWindow(FocusKeeper::Get().GetWindow());
    if (OS_Window::UI_GetWindow(window) == this)
        FocusKeeper::Get().Activate(window);
    else if (!GetFocus() && FocusKeeper::Get().ReturnsTo(*this))
        FocusKeeper::Get().LeadIntoPanel(GetNativeWindow(*this));
}

void UI_Node::UI_ChangeDisabledBy_(StateFlag reason, bool disabled)
{
    if (mStateFlags.IsSet(reason) == disabled)
        return;
    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    mStateFlags.Set(reason, disabled);
    if (disabled)
        UI_EndUse();
    UI_DisabledStateChanged();
}

// Unless it can be used again soon, the focus moves on, and what people hold or type there ends.
void UI_Node::UI_EndUse()
{
    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    if (IsAnsweringPeople())
        TypingKeeper::Get().TellIn(*this);
    if (!mParentContainer && mOnFocusPath)
        UI_LeaveForNow();
    else if (!mParentContainer)
        FocusKeeper::Get().RememberControl(*this);
    if (mOnFocusPath || !TypingKeeper::Get().IsEmpty())
        FocusKeeper::Get().SettleLater();
    CaptureKeeper::Get().InterruptIn(*this);
    // A control that is disabled may say why. But in a window behind a dialog there is no tip.
    UI_NodeManager const* const manager = UI_NodeManager::GetConst();
    if (manager && (UI_IsHidden() || UI_ReceivesEventsFromOS()))
        manager->GetToolTipManager()->DisposeTipIn_(*this);
}

void UI_Node::UI_DispatchParentDisabledChange(bool fromSelf, bool disabled)
{
    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    if (!fromSelf) {
        if (UI_GetParentDisabled() == disabled)
            return;
        ErrorManager::Get().Run([&] { UI_SetParentDisabled(disabled); });
        if (UI_GetSelfDisabled())
            return; // the nodes below are disabled either way
    }
    // Each follows the present state, which those before it may have changed.
    ForEachChild(*this,
        [&](UI_Node& child) { child.UI_DispatchParentDisabledChange(false, UI_IsDisabled()); });
}

void UI_Node::UI_DisabledStateChanged()
{
    UI_InvalidateAll();
    mDisabledStateChangedFunctions.Tell();
}

void UI_Node::UI_InstallDisabledStateChangedNotifyFunction(NotifyFunction function)
{
    mDisabledStateChangedFunctions.Add(function);
}

// Notifications

void UI_Node::UI_DispatchNodeChange(NodeChange change)
{
    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    ErrorManager::Get().Run([&] { UI_NodeChanged(change); });
    popupNews.TellOfChange(*this);
    UI_TellChildren(change);
}

void UI_Node::UI_TellChildren(NodeChange change)
{
    ForEachChild(*this, [&](UI_Node& child) { child.UI_DispatchNodeChange(change); });
}

void UI_Node::UI_NodeChanged(NodeChange change)
{
    bool const concernsMouse = change == kNodeChangeParent || change == kNodeChangeVisibility;
    if (!concernsMouse || !mStateFlags.IsSet(kStateMouseOver))
        return;
    mStateFlags.Clear(kStateMouseOver);
    // When the parent dies, too, the mouse is over nothing, and who would hear of it may have gone.
    if (change == kNodeChangeVisibility || UI_GetMouseOverLeafNode())
        UI_MouseOverChanged();

    // Until the mouse moves, it counts as over the parent. Else this node would not hear of the
    // mouse when it is shown again under it.
    if (Concerns(UI_GetMouseOverLeafNode(), this, /*includeDescendants=*/true))
        UI_NodeManager::Get()->InheritMouseOver_(UI_GetParentNode());
}

void UI_Node::UI_SizeChanged(RectT<float> const&)
{
    mSizeChangedFunctions.Tell();
}

void UI_Node::UI_InstallSizeChangedNotifyFunction(NotifyFunction function)
{
    mSizeChangedFunctions.Add(function);
}

void UI_Node::CommitChangeTransaction(CommitChangeReason reason)
{
    mCommitChangedFunctions.Tell(reason);
}

void UI_Node::InstallCommitChangedNotifyFunction(CommitChangedFunction function)
{
    mCommitChangedFunctions.Add(function);
}

} // namespace zylui::ui
