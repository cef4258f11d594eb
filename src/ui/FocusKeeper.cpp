#include "FocusKeeper.h"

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
    if (leaf && mNow.leaf && mNow.leaf->UI_GetRootNode() != leaf->UI_GetRootNode())
        Remember(mNow.leaf->UI_GetRootNode());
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

void FocusKeeper::Remember(UI_Node* window)
{
    if (Concerns(mNow.leaf, window, /*includeDescendants=*/true))
        mByWindow[window] = mNow;
    else
        mByWindow.erase(window);
}

FocusKeeper::Place FocusKeeper::Take(UI_Node const* window)
{
    auto const entry = mByWindow.extract(window);
    return entry ? entry.mapped() : Place();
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
