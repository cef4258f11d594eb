#include "zylui/ui/KeyboardFocus.h"

#include "AnsweringPeople.h"
#include "FocusKeeper.h"
#include "GetNativeWindow.h"
#include "PendingCharacter.h"
#include "Routing.h"
#include "TabOrder.h"
#include "TypingKeeper.h"
#include "zylcore/errors/Contract.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylui/controls/UI_ControlView.h"
#include "zylui/ui/UI_NodeManager.h"
#include "zylui/ui/UI_RowsView.h"
#include "zylui/ui/WeakNode.h"

#include <algorithm>
#include <utility>

namespace zylui::ui {

using zylcore::utility::HoldIfCounted;

namespace {

// A part that takes no keys, such as a label, hands them to its control. When people leave that,
// its field would have the focus for a moment and select all.
bool LeadsBack(UI_Node const& node)
{
    UI_Node const* const parent = node.UI_GetParentNode();
    return parent && parent->UI_HasKeyboardFocus(false) && !node.UI_WantsKeyboardFocus()
        && dynamic_cast<controls::UI_ControlView const*>(parent);
}

bool GiveFocus(UI_Node& node)
{
    // Tab goes on to the parts of a group, which would hand the focus to the same one each time.
    bool const isGroup =
        !node.UI_WantsKeyboardFocusFromAdvance() && node.UI_GetFirstFocusableChildNode();
    if (isGroup || IsInDisabled(node) || LeadsBack(node))
        return false;
    bool const wantsFocus = node.UI_WantsKeyboardFocus() && node.UI_WantsKeyboardFocusFromAdvance();
    if (wantsFocus)
        node.UI_PrepareForKeyboardFocusFromAdvance(&node); // may bring it into view
    if (!node.UI_AreAllParentsVisible() || !node.UI_GainKeyboardFocus(kFocusAdvance))
        return false;
    if (!wantsFocus) // and hands it to a part of its own
        node.UI_PrepareForKeyboardFocusFromAdvance(&node);
    return true;
}

UI_Container* GetContainerAround(UI_Container& container)
{
    UI_Node* const node = container.GetAsANode();
    return node ? node->UI_GetParentContainer() : nullptr;
}

// What Tab does not leave
UI_Container& FindTop(UI_Container& start)
{
    UI_Container* top = &start;
    for (auto* parent = GetContainerAround(start);
         parent && parent->AllowFocusToAdvanceFromChildren(); parent = GetContainerAround(*parent))
        top = parent;
    return *top;
}

boost::intrusive_ptr<UI_Node> GetNextChild(
    UI_Container& container, UI_Container::FocusDirection direction, int index)
{
    if (container.ChildSize() == 0)
        return nullptr;
    auto const [wrapped, next] = container.UI_GetNextFocusIndex(direction, index);
    return wrapped ? nullptr : container.ChildGet(static_cast<std::size_t>(next));
}

} // namespace

bool IsTabStop(UI_Node& node)
{
    return node.UI_IsEnabled() && node.UI_WantsKeyboardFocus()
        && node.UI_WantsKeyboardFocusFromAdvance() && node.UI_AreAllParentsVisible();
}

boost::intrusive_ptr<UI_Node> FindInTabOrder(UI_Container::FocusDirection direction,
    int const startIndex, UI_Container& start, std::function<bool(UI_Node&)> const& accepts)
{
    UI_Container& top = FindTop(start);
    auto const keepTopAlive = HoldIfCounted(top.GetAsANode());
    UI_Node const* const startNode = start.GetAsANode();
    auto const keepStartAlive = HoldIfCounted(start.GetAsANode());

    UI_Container* container = &start;
    auto keepAlive = keepStartAlive;
    int index = startIndex; // of the child that the search comes from, or -1
    bool wentAround = false;
    while (!wentAround || container != &start || index != startIndex) {
        if (auto const child = GetNextChild(*container, direction, index)) {
            if (!Concerns(startNode, child.get(), /*includeDescendants=*/true) && accepts(*child))
                return child;
            if (child->UI_GetParentContainer() != container)
                return nullptr;
            container = child.get();
            keepAlive = child;
            index = -1;
        } else if (container == &top) {
            if (std::exchange(wentAround, true))
                return nullptr;
            index = -1;
        } else if (UI_Container* const parent = GetContainerAround(*container)) {
            index = container->GetAsANode()->UI_GetIndex();
            container = parent;
            keepAlive = HoldIfCounted(parent->GetAsANode());
        } else {
            return nullptr; // taken out of the tree meanwhile
        }
    }
    return nullptr;
}

bool GiveFocusToNext(bool forward, int index, UI_Container& start)
{
    auto const keepAlive = HoldIfCounted(start.GetAsANode()); // its row may go as others come
    auto const direction = forward ? UI_Container::kFocusForward : UI_Container::kFocusBackward;
    bool const isThere = 0 <= index && index < static_cast<int>(start.ChildSize());
    auto const child = isThere ? start.ChildGet(std::size_t(index)) : nullptr;
    if (child && FindParentNodeOfType<UI_RowsView>(child.get(), /*allowNull=*/true)) {
        child->UI_PrepareForKeyboardFocusFromAdvance(child.get()); // the rows beside it come back
        index = child->UI_GetIndex();
    }
    return FindInTabOrder(direction, index, start, GiveFocus) != nullptr;
}

bool UI_AdvanceFocus(bool forward, int index, UI_Container* parent_containerP)
{
    ZYL_REQUIRE(parent_containerP);
    if (!GiveFocusToNext(forward, index, *parent_containerP))
        return false;
    // The character of the key that has led there is not for whoever has the focus now.
    DiscardPendingCharacter(IsAnsweringKey() ? L'\0' : L'\t');
    return true;
}

std::pair<bool, int> UI_Container::UI_GetNextFocusIndex(FocusDirection direction, int index)
{
    auto const byWeight = [](auto const& a, auto const& b) {
        return a->UI_GetTabOrderWeight() < b->UI_GetTabOrderWeight();
    };
    if (mTabOrder.empty()) {
        mTabOrder.assign(mChildren.begin(), mChildren.end());
        std::stable_sort(mTabOrder.begin(), mTabOrder.end(), byWeight);
    }

    int const count = static_cast<int>(mTabOrder.size());
    ZYL_REQUIRE(count > 0 && index >= -1);
    int place = direction == kFocusForward ? -1 : count;
    if (index >= count) {
        place = count; // the last one has just gone
    } else if (index >= 0) {
        auto const& child = mChildren[static_cast<std::size_t>(index)];
        place = index; // as long as no weights differ
        if (mTabOrder[static_cast<std::size_t>(index)] != child)
            place = static_cast<int>(
                std::find(mTabOrder.begin(), mTabOrder.end(), child) - mTabOrder.begin());
    }

    int const next = place + direction;
    bool const wrapped = next < 0 || next >= count;
    auto const reached = static_cast<std::size_t>(next < 0 ? count - 1 : next >= count ? 0 : next);
    return {wrapped, mTabOrder[reached]->UI_GetIndex()};
}

namespace {

void SendBack(UI_Node& node, bool refusesResult)
{
    auto& typing = TypingKeeper::Get();
    auto const keepAlive = HoldIfCounted(&node);
    if (refusesResult && node.UI_GetRootNode()->UI_IsHidden())
        return typing.TakeBackIn(node); // a window that has gone takes nobody back
    bool const haveJustLeft = typing.HaveJustLeft(node); // else the result was accepted long ago
    if (!typing.SendBack(node)) {
        if (!MayHaveFocus(node) || !node.UI_GainKeyboardFocus(kFocusRestored))
            FocusKeeper::Get().ReturnTo(node);
        return;
    }
    if (refusesResult && haveJustLeft)
        typing.RefuseIn(node);
}

} // namespace

// Who sends people back refuses their result, unless they ask for that, such as by a button beside
// the field. What they have left it by goes on first, such as a click or the end of the window.
// Only a key waits, since the next one is for the field.
void UI_RestoreFocus(UI_Node& node)
{
    auto& typing = TypingKeeper::Get();
    bool const isTelling = typing.IsTellingEnd();
    if (!isTelling || IsAnsweringKey())
        return SendBack(node, /*refusesResult=*/isTelling || !IsAnsweringPeople());
    typing.SendBackLater(node, [node = WeakNode(&node)] {
        if (node)
            SendBack(*node.Get(), /*refusesResult=*/true);
    });
}

void UI_GainFocusUnlessContainsFocus(UI_Node* node)
{
    UI_NodeManager const* const manager = UI_NodeManager::GetConst();
    if (!manager || manager->IsUpdatingFocus())
        return;
    if (!Concerns(FocusKeeper::Get().GetPlace().leaf, node, /*includeDescendants=*/true))
        node->UI_GainKeyboardFocus(kFocusRestored);
}

} // namespace zylui::ui

namespace zylui::utility {

KeyFocusLock::KeyFocusLock()
    : mNode(zylcore::utility::HoldIfCounted(ui::FocusKeeper::Get().GetPlace().leaf))
{
}

KeyFocusLock::~KeyFocusLock()
{
    if (!mNode)
        return;
    zylcore::config::ErrorManager::Get().Run([this] {
        if (!ui::MayHaveFocus(*mNode))
            ui::FocusKeeper::Get().ReturnTo(*mNode);
        else if (!ui::TypingKeeper::Get().SendBackToCaret(*mNode))
            mNode->UI_GainKeyboardFocus(ui::kFocusRestored);
    });
}

} // namespace zylui::utility
