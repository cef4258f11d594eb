#include "ItemsMadeAnew.h"

#include "ButtonInputCapture.h"
#include "ui/FocusKeeper.h"
#include "ui/Routing.h"
#include "zylcore/threads/Threads.h"
#include "zylui/controls/UI_Button.h"
#include "zylui/ui/UI_NodeManager.h"

#include <algorithm>
#include <iterator>
#include <optional>
#include <typeindex>
#include <utility>
#include <vector>

namespace zylui::controls {

using ui::UI_Node;
using zylcore::threads::AsyncCallFromMainThread;
using zylcore::utility::HoldIfCounted;

namespace {

using KnownItem = std::pair<std::type_index, UTF16String>; // by its class and what it says

// Of the control in which people are
struct Refill {
    ui::WeakNode<UI_Node> control;
    std::vector<KnownItem> gone;
    bool isOver = false; // the owner has returned, or shows a message in the middle

    // The items at which people were
    std::optional<KnownItem> focused, pressed;
    ui::WeakNode<UI_Node> focus; // where the keys are instead
    int pressedPart = -1; // a child of the item, or the item itself for -1
};

Refill& GetRefill()
{
    static auto& refill = *new Refill;
    return refill;
}

KnownItem Know(UI_Node& item)
{
    KnownItem known(typeid(item), {});
    item.Acc_GetName(known.second);
    return known;
}

UI_Node::ChildList FindAll(UI_Node const& control, KnownItem const& known)
{
    UI_Node::ChildList items;
    std::copy_if(control.ChildBegin(), control.ChildEnd(), std::back_inserter(items),
        [&](auto const& item) { return Know(*item) == known; });
    return items;
}

// Or null
boost::intrusive_ptr<UI_Node> FindNew(std::optional<KnownItem> const& known)
{
    Refill const& refill = GetRefill();
    if (!known || std::count(refill.gone.begin(), refill.gone.end(), *known) != 1)
        return nullptr;
    auto const items = FindAll(*refill.control.Get(), *known);
    return items.size() == 1 ? items[0] : nullptr;
}

// That people hold in there, or null
boost::intrusive_ptr<ButtonInputCapture> FindPress(UI_Node const& around)
{
    auto const* const manager = ui::UI_NodeManager::GetConst();
    auto const press = boost::dynamic_pointer_cast<ButtonInputCapture>(
        manager ? manager->GetInputCapture() : nullptr);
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
    auto const press = boost::dynamic_pointer_cast<ButtonInputCapture>(
        ui::UI_NodeManager::GetConst()->GetInputCapture());
    if (press && !ui::IsInATree(*press->GetNode()) && button && button->UI_IsEnabled()
        && button->UI_AreAllParentsVisible())
        press->GoOnAt(*button);
}

} // namespace

void HandleGoneItem(UI_Node& control, UI_Node& item)
{
    Refill& refill = GetRefill();
    bool const wasFocused = ui::FocusKeeper::Get().HasInterrupted(item);
    auto const press = FindPress(item);
    if (refill.isOver || refill.control.Get() != &control) {
        bool const isAnyone = wasFocused || press || FindPress(control)
            || control.UI_HasKeyboardFocus(/*leafOnly=*/false);
        if (!isAnyone)
            return;
        refill = Refill();
        refill.control = &control;
        AsyncCallFromMainThread(GoOnAtNewItems);
    }
    KnownItem const known = Know(item);
    refill.gone.push_back(known);
    if ((!wasFocused && !press) || known.second.empty() || !FindAll(control, known).empty())
        return;
    if (wasFocused) {
        refill.focused = known;
        refill.focus = UI_Node::UI_GetKeyboardFocusLeafNode();
    }
    if (press) {
        refill.pressed = known;
        refill.pressedPart = press->GetNode() == &item ? -1 : press->GetNode()->UI_GetIndex();
        AsyncCallFromMainThread([held = HoldIfCounted(&item)] {}); // the press ends with its item
    }
}

void HandleNewItem(UI_Node const& control)
{
    Refill const& refill = GetRefill();
    if (refill.isOver && refill.control.Get() == &control)
        AsyncCallFromMainThread(GoOnAtNewItems);
}

void GoOnAtNewItems()
{
    Refill& refill = GetRefill();
    auto const control = HoldIfCounted(refill.control.Get());
    if (!control || !ui::UI_NodeManager::Get())
        return;
    refill.isOver = true;
    auto const pressed = FindNew(std::exchange(refill.pressed, std::nullopt));
    int const part = refill.pressedPart;
    boost::intrusive_ptr<UI_Node> focused;
    UI_Node* const focus = UI_Node::UI_GetKeyboardFocusLeafNode();
    // People come back from a message in the middle.
    if (focus && focus->UI_GetRootNode() == control->UI_GetRootNode()) {
        if (focus == refill.focus.Get())
            focused = FindNew(refill.focused);
        refill.control = nullptr;
    }
    if (focused && focused->UI_WantsKeyboardFocus() && focused->UI_AreAllParentsVisible())
        focused->UI_GainKeyboardFocus(ui::kFocusRestored);
    if (pressed)
        GoOnPressing(*pressed, part);
}

} // namespace zylui::controls
