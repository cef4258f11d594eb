#include "zylui/automation/MenuAction.h"

#include "CloseWindowAction.h"
#include "NumberedKeys.h"
#include "PlayNext.h"
#include "zylui/automation/MouseAction.h"
#include "zylui/ui/OS_Window.h"

#include <functional>
#include <optional>

namespace zylui::automateui {

using boost::intrusive_ptr;
using utility::OS_Menu;

namespace {

constexpr char const* kClosesWindow = "ClosesWindow"; // in scripts

struct FoundItem {
    intrusive_ptr<OS_Menu> menu;
    Long32 index;
};

std::optional<FoundItem> FindItem(OS_Menu const& menu, MultiMenuItemId const& item)
{
    auto const holder = item.GetNestedParentMenu(menu);
    auto const last = item.GetFinalItemId();
    if (!holder || !last)
        return {};
    Long32 const index = last->GetIndex(*holder);
    if (index == MenuItemId::kNotFound)
        return {};
    return FoundItem{holder, index};
}

// Stores what the question about the item answers.
template <class Answer, class Question>
bool Ask(OS_Menu const& menu, MultiMenuItemId const& item, Answer& answer, Question const& question)
{
    auto const found = FindItem(menu, item);
    if (found)
        answer = std::invoke(question, *found->menu, found->index);
    return found.has_value();
}

void AddStrokes(MenuAction::KeyStrokes& strokes, short code, int count = 1)
{
    for (int i = 0; i < count; ++i)
        strokes.push_back(new KeyboardAction(KeyboardAction::kKeyStroke, code));
}

intrusive_ptr<OS_Menu> GetMenuThatOpens(OS_Menu const& menu, Long32 index)
{
    auto const subMenu = menu.GetItemEnabled(index) ? menu.GetItemSubMenu(index) : nullptr;
    return subMenu && subMenu->Size() > 0 ? subMenu : nullptr;
}

Long32 GetFirstItem(OS_Menu const& menu)
{
    Long32 first = 0;
    while (first < menu.Size() - 1 && menu.IsItemSeparator(first))
        ++first;
    return first;
}

// The key to the right goes into an open menu as long as its highlighted first item has another.
int CountStepsPast(OS_Menu const& bar, Long32 index)
{
    int steps = 1;
    auto menu = GetMenuThatOpens(bar, index);
    while (menu && (menu = GetMenuThatOpens(*menu, GetFirstItem(*menu))))
        ++steps;
    return steps;
}

void AddStrokesTo(OS_Menu const& menu, Long32 index, MenuAction::KeyStrokes& strokes, bool isBar)
{
    for (Long32 i = 0; i < index; ++i) {
        if (menu.IsItemSeparator(i))
            continue; // keys pass over it
        if (isBar)
            AddStrokes(strokes, -VK_RIGHT, CountStepsPast(menu, i));
        else
            AddStrokes(strokes, -VK_DOWN);
    }
}

bool AppendMenuItemPathForCommand(
    MultiMenuItemId::MenuItemIdList& items, OS_Menu const& menu, ULong32 command)
{
    for (Long32 i = 0; i < menu.Size(); ++i) {
        items.push_back(new MenuItemStringId(menu.GetItemText(i)));
        auto const subMenu = menu.GetItemSubMenu(i);
        if (menu.GetItemID(i) == command
            || (subMenu && AppendMenuItemPathForCommand(items, *subMenu, command)))
            return true;
        items.pop_back();
    }
    return false;
}

// Null when people could do nothing with it
ui::OS_Window* FindUsableWindow(ui::UI_Node* node)
{
    auto* const window = dynamic_cast<ui::OS_Window*>(node);
    HWND const handle = window ? window->GetPlatformWindow() : nullptr;
    return IsWindowVisible(handle) && IsWindowEnabled(handle) ? window : nullptr;
}

} // namespace

bool GetMultiMenuItemIdForCommand(MultiMenuItemId& item, OS_Menu const& menu, ULong32 command)
{
    MultiMenuItemId::MenuItemIdList items;
    bool const isFound = AppendMenuItemPathForCommand(items, menu, command);
    if (isFound)
        item.Initialize(items);
    return isFound;
}

bool MenuAction::RecordInto(
    double timestamp, intrusive_ptr<ui::UI_Node> node, MultiMenuItemId const& item)
{
    SetTimestamp(timestamp);
    SetNodeIdentifier(ParentToChildIdContainer(node, nullptr));
    mMenuIdentifier = item;
    return true;
}

bool MenuAction::GetMenuFromNode(
    intrusive_ptr<ui::UI_Node> node, intrusive_ptr<OS_Menu>& menu, bool& isMenuBar)
{
    auto const* const window = dynamic_cast<ui::OS_Window const*>(node.get());
    HMENU const found = !node ? ActionPlayer::GetCurrentContextMenu()
        : window              ? window->GetPlatformMenu()
                              : nullptr;
    if (!found)
        return false;
    menu = utility::CreateOSMenuFromPlatformMenu(found);
    isMenuBar = window != nullptr;
    return true;
}

// What the item is

bool MenuAction::Exists(OS_Menu const& menu, MultiMenuItemId const& item)
{
    return FindItem(menu, item).has_value();
}

bool MenuAction::IsAMenu(OS_Menu const& menu, MultiMenuItemId const& item, bool& hasSubMenu)
{
    return Ask(menu, item, hasSubMenu, [&](OS_Menu const& holder, Long32 index) {
        return hasSubMenu || holder.GetItemSubMenu(index);
    });
}

bool MenuAction::GetIndex(OS_Menu const& menu, MultiMenuItemId const& item, Long32& index)
{
    index = MenuItemId::kNotFound;
    return Ask(menu, item, index, [](OS_Menu const&, Long32 found) { return found; });
}

bool MenuAction::GetString(OS_Menu const& menu, MultiMenuItemId const& item, UTF16String& text)
{
    return Ask(menu, item, text, &OS_Menu::GetItemText);
}

bool MenuAction::GetCommandId(OS_Menu const& menu, MultiMenuItemId const& item, ULong32& command)
{
    return Ask(menu, item, command, &OS_Menu::GetItemID);
}

bool MenuAction::IsEnabled(OS_Menu const& menu, MultiMenuItemId const& item, bool& enabled)
{
    return Ask(menu, item, enabled, &OS_Menu::GetItemEnabled);
}

bool MenuAction::IsChecked(OS_Menu const& menu, MultiMenuItemId const& item, bool& checked)
{
    return Ask(menu, item, checked, &OS_Menu::GetItemChecked);
}

// Choosing

bool MenuAction::PickMenu(intrusive_ptr<ui::UI_Node> node, MultiMenuItemId const& item)
{
    intrusive_ptr<OS_Menu> menu;
    bool isMenuBar = false;
    return GetMenuFromNode(node, menu, isMenuBar) && PickMenu(*menu, item, isMenuBar);
}

bool MenuAction::PickMenu(OS_Menu const& menu, MultiMenuItemId const& item, bool isMenuBar)
{
    KeyStrokes strokes;
    return GetKeyStrokesToPickMenuItem(menu, item, strokes, isMenuBar) && PickMenu(strokes);
}

bool MenuAction::PickMenu(KeyStrokes const& strokes)
{
    ActionPlayer::Actions actions;
    for (auto const& stroke : strokes)
        actions.push_back(new KeyboardAction(*stroke));
    PlayNext(actions);
    return true;
}

bool MenuAction::GetKeyStrokesToPickMenuItem(
    OS_Menu const& menu, MultiMenuItemId const& item, KeyStrokes& strokes, bool isMenuBar)
{
    GetKeyStrokesToSelectFirstMenuItem(menu, strokes, isMenuBar);
    return AppendKeyStrokesToPickMenuItem(menu, item, strokes, isMenuBar);
}

// Alt+Space opens the menu of the window itself, which lies before the first one of the bar.
void MenuAction::GetKeyStrokesToSelectFirstMenuItem(
    OS_Menu const&, KeyStrokes& strokes, bool isMenuBar)
{
    strokes.clear();
    if (!isMenuBar)
        return AddStrokes(strokes, -VK_HOME); // whatever the pointer has highlighted
    strokes.push_back(new KeyboardAction(KeyboardAction::kKeyDown, VK_MENU));
    AddStrokes(strokes, VK_SPACE);
    strokes.push_back(new KeyboardAction(KeyboardAction::kKeyUp, VK_MENU));
    AddStrokes(strokes, -VK_RIGHT);
}

// Every item on the way has to be enabled, or the keys would choose something else.
bool MenuAction::AppendKeyStrokesToPickMenuItem(
    OS_Menu const& menu, MultiMenuItemId const& item, KeyStrokes& strokes, bool isMenuBar)
{
    auto const& items = item.GetMenuItemIdList();
    auto current = MultiMenuItemId().GetNestedParentMenu(menu);
    for (auto step = items.begin(); step != items.end() && current; ++step) {
        Long32 const index = (*step)->GetIndex(*current);
        if (index == MenuItemId::kNotFound || !current->GetItemEnabled(index))
            return false;
        AddStrokesTo(*current, index, strokes, isMenuBar);
        if (step + 1 == items.end()) {
            AddStrokes(strokes, VK_RETURN);
            return true;
        }
        current = current->GetItemSubMenu(index);
        if (!isMenuBar)
            AddStrokes(strokes, -VK_RIGHT);
        isMenuBar = false; // the menus of the bar are open already
    }
    return false;
}

// Playing

bool MenuItemAction::PlayAgainstNode(intrusive_ptr<ui::UI_Node> node)
{
    auto* const window = FindUsableWindow(node.get());
    if (!window || GetMenuIdentifier().GetMenuItemIdList().empty())
        return false;
    window->UI_Activate();
    if (GetActiveWindow() != window->GetPlatformWindow())
        return false; // the keys would choose from the menus of another one
    MouseAction::PerformMouseButtonUp(MouseAction::kLeftButton);
    KeyboardAction::PerformKeyUp(VK_MENU);
    return PickMenu(node, GetMenuIdentifier());
}

bool CloseWindowAction::PlayAgainstNode(intrusive_ptr<ui::UI_Node> node)
{
    auto* const window = FindUsableWindow(node.get());
    return window && PostMessageW(window->GetPlatformWindow(), WM_SYSCOMMAND, SC_CLOSE, 0);
}

bool ContextMenuItemAction::Play()
{
    if (GetMenuIdentifier().GetMenuItemIdList().empty())
        return EndMenu() != FALSE;
    return PickMenu(nullptr, GetMenuIdentifier());
}

// Scripts

bool MenuAction::SerializeMenu(PropList& event, UTF8String const& kind) const
{
    return SerializeMenuIdentifier(WriteEvent_(event, kind));
}

bool MenuAction::DeserializeMenu(PropList const& event, UTF8String const& kind)
{
    PropList const* const list = ReadEvent_(event, kind);
    return list && DeserializeMenuIdentifier(*list);
}

bool MenuAction::SerializeMenuIdentifier(PropList& list) const
{
    PropList& location = list.NewSubList("MenuLocation");
    int number = 0;
    for (auto const& item : mMenuIdentifier.GetMenuItemIdList()) {
        UTF8String const key = GetNumberedKey("MenuItemID", ++number, 1);
        if (auto const* const text = dynamic_cast<MenuItemStringId const*>(item.get()))
            location.SetValue(key, text->GetValue());
    }
    return true;
}

bool MenuAction::DeserializeMenuIdentifier(PropList const& list)
{
    PropList const* const location = list.GetSubList("MenuLocation");
    if (!location)
        return false;
    MultiMenuItemId::MenuItemIdList items;
    UTF16String text;
    while (location->GetValue(
        GetNumberedKey("MenuItemID", static_cast<int>(items.size()) + 1, 1), text))
        items.push_back(new MenuItemStringId(text));
    if (items.size() < location->GetValues().size())
        return false; // the way with a gap would lead to another item
    mMenuIdentifier.Initialize(items);
    return true;
}

bool MenuItemAction::Serialize(PropList& event) const
{
    bool const isWhole = SerializeMenu(event, kKey);
    event.GetSubList(kKey)->SetValue(kClosesWindow, false);
    return isWhole;
}

bool CloseWindowAction::IsIn(PropList const& event)
{
    PropList const* const list = event.GetSubList(kKey);
    bool closes = false;
    return list && list->GetValue(kClosesWindow, closes) && closes;
}

bool CloseWindowAction::Serialize(PropList& event) const
{
    bool const isWhole = MenuItemAction::Serialize(event);
    event.GetSubList(kKey)->SetValue(kClosesWindow, true);
    return isWhole;
}

} // namespace zylui::automateui
