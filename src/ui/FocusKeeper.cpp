#include "FocusKeeper.h"

#include "GetNativeWindow.h"
#include "ModalOwners.h"
#include "Routing.h"
#include "TabOrder.h"
#include "TypingKeeper.h"
#include "zylcore/threads/Threads.h"
#include "zylui/ui/KeyboardFocus.h"

#include <algorithm>
#include <utility>

namespace zylui::ui {

using zylcore::utility::HoldIfCounted;

bool Concerns(UI_Node const* kept, UI_Node const* node, bool includeDescendants)
{
    return kept && (kept == node || (includeDescendants && kept->UI_IsChildOf(*node)));
}

bool MayHaveFocus(UI_Node& node)
{
    return IsInATree(node) && node.UI_IsEnabled()
        && (node.UI_GetRootNode()->UI_IsHidden() || IsVisible(node));
}

FocusKeeper& FocusKeeper::Get()
{
    static auto& keeper = *new FocusKeeper;
    return keeper;
}

void FocusKeeper::MoveTo(UI_Node* leaf, bool isPressed)
{
    UI_Node const* const window = leaf ? leaf->UI_GetRootNode() : nullptr;
    if (leaf)
        Remember();
    mByWindow.erase(window);
    mNow = {leaf, mNow.leaf, isPressed};
    ++mMoves;
}

void FocusKeeper::Stay(bool isPressed)
{
    mNow = {mNow.leaf, mNow.previous, isPressed};
}

void FocusKeeper::SetGap(UI_Node* parent, int index)
{
    mNow.gapParent = parent;
    mNow.gapIndex = index;
}

// What cannot be used

void FocusKeeper::SettleLater()
{
    if (!std::exchange(mIsToSettle, true))
        zylcore::threads::AsyncCallFromMainThread([this] { Settle(); });
}

void FocusKeeper::Settle()
{
    if (!std::exchange(mIsToSettle, false))
        return;
    if (mNow.leaf && !MayHaveFocus(*mNow.leaf))
        GiveTo(*mNow.leaf);
    TypingKeeper::Get().EndTakenAway();
}

void FocusKeeper::ComeBackTo(UI_Node const& node)
{
    if (Concerns(mNow.leaf, &node, /*includeDescendants=*/true) && MayHaveFocus(*mNow.leaf))
        mNow.leaf->UI_SetKeyboardFocusWithOS(); // which the system gives to nothing out of use
    UI_Node* const lost = mNow.lost.Get();
    bool const isBack = Concerns(lost, &node, /*includeDescendants=*/true) && MayHaveFocus(*lost);
    if (!isBack || (mNow.leaf && mNow.leaf->UI_GetRootNode() != lost->UI_GetRootNode()))
        return;
    auto& typing = TypingKeeper::Get();
    if (!typing.IsInterrupted(*lost) || !typing.SendBack(*lost))
        GiveTo(*lost);
}

void FocusKeeper::ExpectBack(UI_Node& leaf)
{
    mNow.lost = TypingKeeper::Get().FindControl(&leaf);
}

void FocusKeeper::HandleClosed(UI_Node const& field, UI_Node& control)
{
    if (Concerns(mNow.lost.Get(), &field, /*includeDescendants=*/true))
        mNow.lost = &control;
}

void FocusKeeper::HandlePress(UI_Node& window)
{
    Settle();
    if (mNow.lost
        && (!mNow.leaf || Concerns(mNow.lost.Get(), mNow.leaf, /*includeDescendants=*/true)))
        return; // nobody takes it
    mNow.lost = nullptr;
    TypingKeeper::Get().HandlePress(window);
}

// Gives the focus back to the leaf, and restores the place from which Tab goes on.
void FocusKeeper::ReturnTo(Place const& place)
{
    Place const kept = place;
    auto const keepAlive = HoldIfCounted(kept.leaf);
    ReturnTo(*kept.leaf);

    // Focus handlers may have taken out the other nodes of the place.
    auto const isThere = [](WeakNode<UI_Node> const& node) {
        return !node || IsInATree(*node.Get());
    };
    // When the leaf did not want the focus, a node around it has it, or none.
    bool const isBack = !mNow.leaf || Concerns(kept.leaf, mNow.leaf, /*includeDescendants=*/true);
    WeakNode<UI_Node> const lost = mNow.lost ? mNow.lost : kept.lost;
    if (isBack && isThere(kept.previous) && isThere(kept.gapParent))
        mNow = {mNow.leaf, kept.previous, kept.isPressed, kept.gapParent, kept.gapIndex, lost};
}

void FocusKeeper::ReturnTo(UI_Node& leaf)
{
    if (!TypingKeeper::Get().SendBackToCaret(leaf))
        GiveTo(leaf);
}

void FocusKeeper::GiveTo(UI_Node& leaf)
{
    auto const keepAlive = HoldIfCounted(&leaf);
    if (!IsInATree(leaf))
        return;
    if (MayHaveFocus(leaf)) {
        // UI_GainKeyboardFocus() might give it to a field in the node or to a node around.
        leaf.UI_TakeKeyboardFocus(kFocusRestored);
        return;
    }
    // A control around it may want it, such as one that shows a field only while people type. From
    // what is disabled people go on.
    UI_Node* unusable = &leaf; // the outermost one
    for (UI_Node* node = &leaf; node; node = node->UI_GetParentNode()) {
        if (!MayHaveFocus(*node)) {
            unusable = node;
        } else if (leaf.UI_IsEnabled() && node->UI_WantsKeyboardFocusFromAdvance()
            && node->UI_WantsKeyboardFocus()) {
            node->UI_GainKeyboardFocus(kFocusRestored);
            return ExpectBack(leaf);
        }
    }
    auto const keepUnusable = HoldIfCounted(unusable);
    if (UI_Container* const container = unusable->UI_GetParentContainer())
        GiveFocusToNext(/*forward=*/true, unusable->UI_GetIndex(), *container);
    if (Concerns(mNow.leaf, unusable, /*includeDescendants=*/true)) // nobody took it
        unusable->UI_LoseKeyboardFocus();
    ExpectBack(leaf);
}

// Windows

namespace {

UI_Node const* FindWindowAround(HWND inner) // or null
{
    return OS_Window::UI_GetWindow(GetOutermostWindow(inner));
}

} // namespace

HWND FocusKeeper::GetWindow() const
{
    HWND const active = GetActiveWindow();
    if (!active)
        return mUsed.empty() ? nullptr : mUsed.back();
    OS_Window const* window = OS_Window::UI_GetWindow(active);
    if (!window && mNow.leaf) // in a panel that lies in a window of the host's own
        window = dynamic_cast<OS_Window const*>(mNow.leaf->UI_GetRootNode());
    while (window && window->GetOwner())
        window = OS_Window::UI_GetWindow(window->GetOwner()->GetPlatformWindow(false));
    return window ? GetRootWindow(*window) : active; // a popup may belong to a part of it
}

HWND FocusKeeper::FindLastUsed(HWND except) const
{
    auto const last = std::find_if(mUsed.rbegin(), mUsed.rend(),
        [=](HWND window) { return window != except && FindUsableWindow(window) == window; });
    return last == mUsed.rend() ? nullptr : *last;
}

void FocusKeeper::Activate(HWND window)
{
    HWND const outermost = GetOutermostWindow(window);
    SetActiveWindow(outermost);
    OS_Window* const node = OS_Window::UI_GetWindow(window);
    if (!GetActiveWindow())
        NoteUse(window);
    else if (node && GetActiveWindow() == outermost)
        Welcome(*node); // when it was active, or lies in a window of the host's own
}

void FocusKeeper::LeadIntoPanel(HWND owner)
{
    HWND const outermost = GetOutermostWindow(owner);
    OS_Window const* const inner = OS_Window::UI_GetWindow(owner);
    if (inner && outermost == GetActiveWindow() && !OS_Window::UI_GetWindow(outermost))
        Activate(GetRootWindow(*inner));
}

void FocusKeeper::LeadBackFrom(OS_Window* window, bool wasHidden)
{
    auto const last = std::find_if(mModalWindows.rbegin(), mModalWindows.rend(),
        [&](auto const& modal) { return modal.window == window; });
    if (last == mModalWindows.rend())
        return;
    HWND const before = last->windowBefore;
    auto const leafBefore = HoldIfCounted(last->leafBefore.Get());
    auto const above = mModalWindows.erase(std::prev(last.base()));
    HWND const dialog = window ? window->GetPlatformWindow() : nullptr;
    if (above != mModalWindows.end() && above->windowBefore == dialog)
        above->windowBefore = before; // a dialog that it opened leads people back in its place

    // From a sheet that lies in their window, or was just taken out, people go back to where they
    // were in there.
    bool const isSheet = leafBefore
        && ((GetWindowLongW(dialog, GWL_STYLE) & static_cast<LONG>(WS_CHILD))
            || (window && window->UI_IsChildOf(*leafBefore->UI_GetRootNode())));
    if (isSheet) {
        if (wasHidden || !mNow.leaf || Concerns(mNow.leaf, window, /*includeDescendants=*/true))
            ReturnTo(*leafBefore);
        return;
    }

    // When people have gone on in a window that the dialog did not disable, they stay there. When
    // the dialog was hidden before it ended, it was the system that led them there, and they go
    // back.
    HWND next = GetWindow();
    HWND const back = FindUsableWindow(before);
    bool const goesBack =
        next == dialog || (dialog && wasHidden && back) || FindUsableWindow(next) != next;
    if (goesBack) {
        next = back;
        bool const isSystemNext = !mModalWindows.empty() && !GetModalWindow(); // it leads them on
        if (!next && !isSystemNext)
            next = FindLastUsed(/*except=*/dialog);
    }
    // The host of a dialog below may do more when that is activated than the system has done.
    OS_Window* const node = OS_Window::UI_GetWindow(next);
    bool const isDialog = node && node == GetModalWindow();
    if (!goesBack && !isDialog && GetActiveWindow() && GetFocus())
        return;
    if (node)
        node->UI_Activate();
    else
        Activate(next);
    if (!before && mNow.leaf)
        mNow.leaf->UI_GetRootNode()->UI_LeaveForNow();
}

// People come back from a popup to the window that it belongs to.
void FocusKeeper::NoteUse(HWND window)
{
    OS_Window const* const node = OS_Window::UI_GetWindow(window);
    if (!node || node->GetOwner())
        return;
    mUsed.erase(std::remove_if(mUsed.begin(), mUsed.end(),
                    [=](HWND used) { return used == window || !IsWindow(used); }),
        mUsed.end());
    mUsed.push_back(window);
}

void FocusKeeper::Welcome(UI_Node& window)
{
    bool const isInControl =
        FindWindowAround(GetFocus()) == &window && !OS_Window::UI_GetWindow(GetFocus());
    bool const isThere = window.UI_HasKeyboardFocus(/*leafOnly=*/false);
    // Their owner has led them there while they were in another program, which had the keys.
    if (isThere && !GetFocus())
        mNow.leaf->UI_SetKeyboardFocusWithOS();
    if (isThere || isInControl)
        return;
    UI_Node const* const before = mNow.leaf;
    auto const found = mByWindow.find(&window);
    Place const left = found == mByWindow.end() ? Place() : found->second;
    if (left.control)
        found->second.control = nullptr; // from which its host may lead people on
    if (IsWindowVisible(left.control) && IsWindowEnabled(left.control)
        && FindWindowAround(left.control) == &window) {
        SetFocus(left.control);
    } else {
        if (left.leaf)
            ReturnTo(left);
        // When a focus handler led people on, such as to a dialog, they stay there.
        if (!mNow.leaf || mNow.leaf == before)
            window.UI_GainKeyboardFocus(kFocusRestored);
    }
    // No node here wants it, and where it was people are no more, such as in a panel that went with
    // the window of the host's own around it.
    if (mNow.leaf && mNow.leaf == before && mNow.leaf->UI_GetRootNode() != window.UI_GetRootNode())
        mNow.leaf->UI_GetRootNode()->UI_LeaveForNow();
}

void FocusKeeper::Remember()
{
    if (mNow.leaf && IsInATree(*mNow.leaf)) // else the node that was taken out counts as a window
        mByWindow[mNow.leaf->UI_GetRootNode()] = mNow;
}

void FocusKeeper::RememberControl(UI_Node& window)
{
    HWND const focus = GetFocus();
    if (FindWindowAround(focus) != &window)
        return; // it was disabled before people left it
    bool const isNode = OS_Window::UI_GetWindow(focus);
    if (!isNode || mByWindow.count(&window))
        mByWindow[&window].control = isNode ? nullptr : focus;
}

bool FocusKeeper::ReturnsTo(UI_Node const& node) const
{
    auto const isIn = [&](Place const& place) {
        return Concerns(place.leaf, &node, /*includeDescendants=*/true);
    };
    return std::any_of(
        mByWindow.begin(), mByWindow.end(), [&](auto const& entry) { return isIn(entry.second); });
}

void FocusKeeper::Replace(UI_Node const* node, UI_Node* replacement, bool includeDescendants)
{
    if (Concerns(mNow.previous.Get(), node, includeDescendants))
        mNow.previous = replacement;
    ReplaceInMemory(node, replacement, includeDescendants);
}

void FocusKeeper::ReplaceInMemory(
    UI_Node const* node, UI_Node* replacement, bool includeDescendants)
{
    auto const replace = [&](Place& place) {
        if (Concerns(place.leaf, node, includeDescendants))
            place.leaf = replacement;
        if (Concerns(place.previous.Get(), node, includeDescendants))
            place.previous = replacement;
        if (Concerns(place.gapParent.Get(), node, includeDescendants))
            place.gapParent = nullptr;
    };
    for (auto& [window, place] : mByWindow)
        replace(place);
}

void FocusKeeper::Forget(UI_Node const* window)
{
    mByWindow.erase(window);
    auto const isWindow = [&](ModalWindow const& modal) { return modal.window == window; };
    mModalWindows.erase(
        std::remove_if(mModalWindows.begin(), mModalWindows.end(), isWindow), mModalWindows.end());
}

void FocusKeeper::Clear()
{
    mNow = {mNow.leaf};
    mByWindow.clear();
}

} // namespace zylui::ui
