#include "FocusKeeper.h"

#include "ModalOwners.h"
#include "Routing.h"
#include "zylui/ui/KeyboardFocus.h"

#include <algorithm>
#include <utility>

namespace zylui::ui {

using zylcore::utility::HoldIfCounted;

bool Concerns(UI_Node const* kept, UI_Node const* node, bool includeDescendants)
{
    return kept && (kept == node || (includeDescendants && kept->UI_IsChildOf(*node)));
}

void FocusKeeper::MoveTo(UI_Node* leaf)
{
    UI_Node const* const window = leaf ? leaf->UI_GetRootNode() : nullptr;
    if (leaf && mNow.leaf && mNow.leaf->UI_GetRootNode() != window)
        Remember(mNow.leaf->UI_GetRootNode());
    mByWindow.erase(window);
    mNow = {leaf, mNow.leaf};
}

void FocusKeeper::SetGap(UI_Node* parent, int index)
{
    mNow.gapParent = parent;
    mNow.gapIndex = index;
}

void FocusKeeper::ReturnTo(Place const& place)
{
    if (!place.leaf)
        return;
    Place const kept = place;
    auto const keepAlive = HoldIfCounted(kept.leaf);
    UI_RestoreFocus(*kept.leaf);

    // Those who heard of it may have taken out the others.
    auto const isThere = [](WeakNode<UI_Node> const& node) {
        return !node || IsInATree(*node.Get());
    };
    // A node that does not want it has left it to one around, if any.
    bool const isBack = !mNow.leaf || Concerns(kept.leaf, mNow.leaf, /*includeDescendants=*/true);
    if (isBack && isThere(kept.previous) && isThere(kept.gapParent))
        mNow = {mNow.leaf, kept.previous, kept.gapParent, kept.gapIndex};
}

// Windows

HWND FocusKeeper::GetWindow() const
{
    HWND const active = GetActiveWindow();
    return active || mUsed.empty() ? active : mUsed.back();
}

HWND FocusKeeper::FindLastUsed(HWND except) const
{
    auto const getTurn = [this](HWND window) { // larger for later ones, 0 for those never used
        return std::find(mUsed.rbegin(), mUsed.rend(), window).base() - mUsed.begin();
    };
    HWND found = nullptr;
    OS_Window::UI_EnumerateAllWindows([&](OS_Window const* each) {
        HWND const window = each->GetPlatformWindow();
        bool const isPopup = GetWindowLongW(window, GWL_EXSTYLE) & WS_EX_NOACTIVATE;
        bool const isLater = !found || getTurn(window) > getTurn(found);
        if (window != except && !isPopup && isLater && FindUsableWindow(window) == window)
            found = window;
        return true;
    });
    return found;
}

void FocusKeeper::Activate(HWND window)
{
    SetActiveWindow(window);
    if (!GetActiveWindow())
        Enter(window);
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

void FocusKeeper::Remember(UI_Node* window)
{
    // What lost the focus a moment ago may have been all that had it.
    UI_Node const* const last = mNow.leaf ? mNow.leaf : mNow.previous.Get();
    if (Concerns(last, window, /*includeDescendants=*/true)
        && (mNow.leaf || mByWindow.count(window) == 0))
        mByWindow[window] = mNow;
}

FocusKeeper::Place FocusKeeper::Find(UI_Node const* window) const
{
    auto const entry = mByWindow.find(window);
    return entry == mByWindow.end() ? Place() : entry->second;
}

// Typing

bool FocusKeeper::ReturnsTo(UI_Node const& node) const
{
    auto const isIn = [&](Place const& place) {
        return Concerns(place.leaf, &node, /*includeDescendants=*/true);
    };
    return std::any_of(mByWindow.begin(), mByWindow.end(),
               [&](auto const& entry) { return isIn(entry.second); })
        || std::any_of(mModalWindows.begin(), mModalWindows.end(),
            [&](ModalWindow const& modal) { return isIn(modal.before); });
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
    // Owners hear of each end, and may bring the next.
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
    for (ModalWindow& modal : mModalWindows)
        replace(modal.before);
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
