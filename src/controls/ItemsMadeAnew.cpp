#include "ItemsMadeAnew.h"

#include "PressCapture.h"
#include "ui/FocusKeeper.h"
#include "ui/ModalOwners.h"
#include "ui/Routing.h"
#include "zylcore/threads/Threads.h"
#include "zylui/controls/UI_Button.h"
#include "zylui/ui/UI_NodeManager.h"

#include <algorithm>
#include <iterator>
#include <optional>
#include <tuple>
#include <typeindex>
#include <utility>
#include <vector>

namespace zylui::controls {

using ui::UI_Node;
using zylcore::threads::AsyncCallFromMainThread;
using zylcore::utility::HoldIfCounted;

namespace {

// By its class and what it says. Where that is nothing, people know it by its place, among as many
// as before.
using KnownItem = std::tuple<std::type_index, UTF16String, RectT<float>>;

// Of a control in which people are
struct Refill {
    ui::WeakNode<UI_Node> control;
    std::size_t count = 0; // of all from before
    std::vector<KnownItem> gone; // of those from before
    bool hasNew = false; // which may go, too
    bool isOver = false; // the owner has returned, or shows a message in the middle

    // The items at which people were
    std::optional<KnownItem> focused, pressed;
    ui::WeakNode<UI_Node> focusedItem;
    ui::WeakNode<UI_Node> focus; // where the keys are instead
    int pressedPart = -1; // a child of the item, or the item itself for -1
};

std::vector<Refill>& GetRefills()
{
    static auto& refills = *new std::vector<Refill>;
    return refills;
}

// Or null
Refill* FindRefill(UI_Node const& control)
{
    auto& refills = GetRefills();
    auto const found = std::find_if(refills.begin(), refills.end(),
        [&](Refill const& refill) { return refill.control.Get() == &control; });
    return found == refills.end() ? nullptr : &*found;
}

KnownItem Know(UI_Node& item)
{
    UTF16String name;
    item.Acc_GetName(name);
    return {typeid(item), name, name.empty() ? item.UI_GetLocalRectF(true) : RectT<float>()};
}

UI_Node::ChildList FindAll(UI_Node const& control, KnownItem const& known)
{
    UI_Node::ChildList items;
    std::copy_if(control.ChildBegin(), control.ChildEnd(), std::back_inserter(items),
        [&](auto const& item) { return Know(*item) == known; });
    return items;
}

// Or null
boost::intrusive_ptr<UI_Node> FindNew(Refill const& refill, std::optional<KnownItem> const& known)
{
    if (!known || std::count(refill.gone.begin(), refill.gone.end(), *known) != 1)
        return nullptr;
    UI_Node const& control = *refill.control.Get();
    bool const hasName = !std::get<UTF16String>(*known).empty();
    if (!hasName && control.ChildSize() != refill.count)
        return nullptr;
    auto const items = FindAll(control, *known);
    return items.size() == 1 ? items[0] : nullptr;
}

// That people hold in there, or null
boost::intrusive_ptr<PressCapture> FindPress(UI_Node const& around)
{
    auto const* const manager = ui::UI_NodeManager::GetConst();
    auto const press =
        boost::dynamic_pointer_cast<PressCapture>(manager ? manager->GetInputCapture() : nullptr);
    bool const isThere =
        press && ui::Concerns(press->GetNode().get(), &around, /*includeDescendants=*/true);
    return isThere ? press : nullptr;
}

// In a part of the item, or in the item itself for -1. A button that the owner has put back goes on
// by itself.
void GoOnPressing(UI_Node& item, int part)
{
    boost::intrusive_ptr const button(part < 0
            ? dynamic_cast<UI_Button*>(&item)
            : item.ChildGetAs<UI_Button>(static_cast<std::size_t>(part), /*plain=*/true));
    auto const press = boost::dynamic_pointer_cast<PressCapture>(
        ui::UI_NodeManager::GetConst()->GetInputCapture());
    if (press && !ui::IsInATree(*press->GetNode()) && button && button->UI_IsEnabled()
        && button->UI_AreAllParentsVisible())
        press->GoOnAt(*button);
}

void GoOn(Refill& refill)
{
    auto const pressed = FindNew(refill, std::exchange(refill.pressed, std::nullopt));
    UI_Node const* const focus = UI_Node::UI_GetKeyboardFocusLeafNode();
    auto const focused =
        focus && focus == refill.focus.Get() ? FindNew(refill, refill.focused) : nullptr;
    if (focused && focused->UI_WantsKeyboardFocus() && focused->UI_AreAllParentsVisible())
        focused->UI_GainKeyboardFocus(ui::kFocusRestored);
    if (pressed)
        GoOnPressing(*pressed, refill.pressedPart);
}

} // namespace

void HandleGoneItem(UI_Node& control, UI_Node& item)
{
    auto const& focus = ui::FocusKeeper::Get();
    UI_Node* const leaf = UI_Node::UI_GetKeyboardFocusLeafNode();
    for (Refill& refill : GetRefills()) { // the keys may have been here meanwhile
        if (refill.focusedItem && focus.HasInterrupted(*refill.focusedItem.Get()))
            refill.focus = leaf;
    }
    bool const wasFocused = focus.HasInterrupted(item);
    auto const press = FindPress(item);
    bool const isHere = wasFocused || press;
    Refill* refill = FindRefill(control);
    if (!refill || refill->isOver) {
        bool const isAnyone = isHere || FindPress(control) || focus.HasInterrupted(control)
            || control.UI_HasKeyboardFocus(/*leafOnly=*/false);
        if (!isAnyone)
            return;
        if (!refill)
            refill = &GetRefills().emplace_back();
        *refill = Refill();
        refill->control = &control;
        AsyncCallFromMainThread(GoOnAtNewItems);
    }
    KnownItem const known = Know(item);
    if (isHere || !refill->hasNew)
        refill->gone.push_back(known);
    if (!refill->hasNew)
        refill->count = refill->gone.size() + control.ChildSize();
    if (!isHere || !FindAll(control, known).empty())
        return;
    if (wasFocused) {
        refill->focused = known;
        refill->focusedItem = &item;
        refill->focus = leaf;
    }
    if (press) {
        refill->pressed = known;
        refill->pressedPart = press->GetNode() == &item ? -1 : press->GetNode()->UI_GetIndex();
    }
    AsyncCallFromMainThread([held = HoldIfCounted(&item)] {}); // who is there is known by the item
}

void HandleNewItem(UI_Node const& control)
{
    Refill* const refill = FindRefill(control);
    if (!refill)
        return;
    refill->hasNew = true;
    if (refill->isOver)
        AsyncCallFromMainThread(GoOnAtNewItems);
}

void GoOnAtNewItems()
{
    if (!ui::UI_NodeManager::Get())
        return;
    for (Refill& refill : std::exchange(GetRefills(), {})) { // who hears of it may begin others
        auto const control = HoldIfCounted(refill.control.Get());
        if (!control)
            continue;
        refill.isOver = true;
        GoOn(refill);
        if (ui::IsBehindMessage(*control) && !FindRefill(*control))
            GetRefills().push_back(refill);
    }
}

} // namespace zylui::controls
