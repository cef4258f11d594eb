#include "FocusKeeper.h"

#include "GetNativeWindow.h"
#include "ModalOwners.h"
#include "Routing.h"
#include "zylcore/objects/ScAtEnd.h"
#include "zylui/ui/KeyboardFocus.h"

#include <algorithm>
#include <utility>

namespace zylui::ui {

using zylcore::utility::HoldIfCounted;

bool Concerns(UI_Node const* kept, UI_Node const* node, bool includeDescendants)
{
    return kept && (kept == node || (includeDescendants && kept->UI_IsChildOf(*node)));
}

FocusKeeper& FocusKeeper::Get()
{
    static auto& keeper = *new FocusKeeper;
    return keeper;
}

void FocusKeeper::MoveTo(UI_Node* leaf)
{
    UI_Node const* const window = leaf ? leaf->UI_GetRootNode() : nullptr;
    if (leaf)
        Remember();
    mByWindow.erase(window);
    mNow = {leaf, mNow.leaf};
}

void FocusKeeper::SetGap(UI_Node* parent, int index)
{
    mNow.gapParent = parent;
    mNow.gapIndex = index;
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
    if (isBack && isThere(kept.previous) && isThere(kept.gapParent))
        mNow = {mNow.leaf, kept.previous, kept.gapParent, kept.gapIndex};
}

// Who ends the typing in a text that is at its end, such as to save each result, brings nobody
// back.
void FocusKeeper::ReturnTo(UI_Node& leaf)
{
    for (UI_Node* const text : mEnding) {
        if (Concerns(&leaf, text, /*includeDescendants=*/true))
            GoOnTyping(*text);
    }
    GiveTo(leaf);
}

void FocusKeeper::GiveTo(UI_Node& leaf)
{
    auto const keepAlive = HoldIfCounted(&leaf);
    if (!IsInATree(leaf))
        return;
    // While the window is hidden, nothing in it is visible, and all may have the focus.
    bool const isOpen = !leaf.UI_GetRootNode()->UI_IsHidden();
    auto const isUsable = [&](UI_Node const& node) {
        return node.UI_IsEnabled() && (!isOpen || node.UI_AreAllParentsVisible());
    };
    Reopen(leaf);
    if (isUsable(leaf)) {
        // UI_GainKeyboardFocus() might give it to a field in the node or to a node around.
        leaf.UI_TakeKeyboardFocus(kFocusRestored);
        return;
    }
    // When the leaf is in a field that a control shows only while people type, the control gets the
    // focus.
    for (UI_Node* around = leaf.UI_GetParentNode(); around; around = around->UI_GetParentNode()) {
        if (!around->UI_WantsKeyboardFocusFromAdvance() || !around->UI_WantsKeyboardFocus())
            continue;
        if (isUsable(*around)) {
            around->UI_GainKeyboardFocus(kFocusRestored);
            return;
        }
    }
    if (UI_Container* const container = leaf.UI_GetParentContainer())
        UI_AdvanceFocus(true, leaf.UI_GetIndex(), container);
}

// Windows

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
    return window ? window->GetPlatformWindow() : active;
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
        Enter(window);
    else if (node && GetActiveWindow() == outermost)
        Welcome(*node); // when it was active, or lies in a window of the host's own
}

// People come back from a popup to the window that it belongs to.
void FocusKeeper::Enter(HWND window)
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
    if (window.UI_HasKeyboardFocus(/*leafOnly=*/false))
        return;
    UI_Node const* const before = mNow.leaf;
    auto const left = mByWindow.find(&window);
    if (left != mByWindow.end() && left->second.leaf)
        ReturnTo(left->second);
    // When a focus handler led people on, such as to a dialog, they stay there.
    if (!mNow.leaf || mNow.leaf == before)
        window.UI_GainKeyboardFocus(kFocusRestored);
}

void FocusKeeper::Remember()
{
    if (mNow.leaf)
        mByWindow[mNow.leaf->UI_GetRootNode()] = mNow;
}

// Typing

bool FocusKeeper::ReturnsTo(UI_Node const& node) const
{
    auto const isIn = [&](Place const& place) {
        return Concerns(place.leaf, &node, /*includeDescendants=*/true);
    };
    return std::any_of(
        mByWindow.begin(), mByWindow.end(), [&](auto const& entry) { return isIn(entry.second); });
}

bool FocusKeeper::IsTyping(UI_Node const& text) const
{
    return std::any_of(
        mTyping.begin(), mTyping.end(), [&](auto const& edited) { return edited.Get() == &text; });
}

bool FocusKeeper::GoOnTyping(UI_Node& text)
{
    if (IsTyping(text))
        return true;
    mTyping.emplace_back(&text);
    return false;
}

bool FocusKeeper::KeepTyping(UI_Node const& text)
{
    if (!ReturnsTo(text))
        StopTyping(text);
    return IsTyping(text);
}

void FocusKeeper::StopTyping(UI_Node const& text)
{
    auto const isText = [&](auto const& edited) { return edited.Get() == &text; };
    mTyping.erase(std::remove_if(mTyping.begin(), mTyping.end(), isText), mTyping.end());
}

void FocusKeeper::EndTyping(UI_Node const* node)
{
    auto const isOver = [&](WeakNode<UI_Node> const& text) {
        return !text || (node && Concerns(text.Get(), node, /*includeDescendants=*/true))
            || !(text->UI_HasKeyboardFocus(false) || ReturnsTo(*text.Get()));
    };
    // EndEditing() tells the owner, who may change the list, so each search begins anew.
    for (;;) {
        auto const ended = std::find_if(mTyping.begin(), mTyping.end(), isOver);
        if (ended == mTyping.end())
            return;
        auto const text = HoldIfCounted(ended->Get());
        mTyping.erase(ended);
        if (text)
            dynamic_cast<controls::OS_EditText&>(*text).EndEditing();
    }
}

void FocusKeeper::TellEnd(UI_Node& text, std::function<void()> const& tell)
{
    UI_Node* const last[] = {mNow.leaf, mNow.previous.Get()};
    auto const* const leaf = std::find_if(std::begin(last), std::end(last),
        [&](UI_Node* node) { return Concerns(node, &text, /*includeDescendants=*/true); });
    if (leaf != std::end(last))
        mLeft = {&text, *leaf};
    mEnding.push_back(&text);
    zylcore::utility::ScAtEnd const told([this] { mEnding.pop_back(); });
    tell();
}

void FocusKeeper::TakePress(UI_Node& window)
{
    if (mLeft.text && mLeft.text->UI_GetRootNode() == window.UI_GetRootNode())
        mLeft = {};
}

bool FocusKeeper::SendBack(UI_Node const& node)
{
    auto const text = HoldIfCounted(mLeft.text.Get());
    auto const leaf = HoldIfCounted(mLeft.leaf.Get());
    if (!text || !leaf || !Concerns(leaf.get(), &node, /*includeDescendants=*/true))
        return false;
    if (leaf->UI_HasKeyboardFocus(/*leafOnly=*/true))
        dynamic_cast<controls::OS_EditText&>(*text).BeginAgain();
    else
        GiveTo(*leaf);
    return true;
}

void FocusKeeper::Close(UI_Node& field)
{
    auto const isGone = [](WeakNode<UI_Node> const& closed) { return !closed; };
    mClosed.erase(std::remove_if(mClosed.begin(), mClosed.end(), isGone), mClosed.end());
    mClosed.emplace_back(&field);
    field.UI_Show(false);
}

void FocusKeeper::Reopen(UI_Node const& leaf)
{
    auto const closed = std::find_if(mClosed.begin(), mClosed.end(), [&](auto const& field) {
        return field && Concerns(&leaf, field.Get(), /*includeDescendants=*/true);
    });
    if (closed == mClosed.end())
        return;
    auto const field = HoldIfCounted(closed->Get());
    mClosed.erase(closed);
    field->UI_Show(true);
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
    mLeft = {};
}

} // namespace zylui::ui
