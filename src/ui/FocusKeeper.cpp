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
    // Those who hear of the focus may take them out.
    Place const kept = place;
    if (!kept.leaf)
        return;
    auto const isThere = [leaf = HoldIfCounted(kept.leaf), previous = HoldIfCounted(kept.previous),
                             gapParent = HoldIfCounted(kept.gapParent)] {
        return (!previous || IsInATree(*previous)) && (!gapParent || IsInATree(*gapParent));
    };
    UI_RestoreFocus(*kept.leaf);
    // A node that does not want it has left it to one around, if any.
    bool const isBack = !mNow.leaf || Concerns(kept.leaf, mNow.leaf, /*includeDescendants=*/true);
    if (isBack && isThere())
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
    if (Concerns(mNow.previous, node, includeDescendants))
        mNow.previous = replacement;
    ReplaceInMemory(node, replacement, includeDescendants);
}

void FocusKeeper::ReplaceInMemory(
    UI_Node const* node, UI_Node* replacement, bool includeDescendants)
{
    auto const replace = [&](Place& place) {
        for (UI_Node** const kept : {&place.leaf, &place.previous}) {
            if (Concerns(*kept, node, includeDescendants))
                *kept = replacement;
        }
        if (Concerns(place.gapParent, node, includeDescendants))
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
