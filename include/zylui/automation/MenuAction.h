#pragma once

#include "zylui/automation/KeyboardAction.h"
#include "zylui/automation/MenuItemId.h"

namespace zylui::automateui {

// A choice from a native menu. Menus run a loop of their own, so the keys that lead to the item are
// played in it, a tenth of a second apart. Items are known by their text, in the language of the
// user.
class ZYLUI_API MenuAction : public Action {
public:
    using KeyStrokes = std::vector<boost::intrusive_ptr<KeyboardAction>>;

    bool RecordInto(
        double timestamp, boost::intrusive_ptr<ui::UI_Node> node, MultiMenuItemId const& item);

    MultiMenuItemId const& GetMenuIdentifier() const { return mMenuIdentifier; }
    void SetMenuIdentifier(MultiMenuItemId const& item) { mMenuIdentifier = item; }

    // The menu bar of a window or, for null, the popup menu that is open
    static bool GetMenuFromNode(boost::intrusive_ptr<ui::UI_Node> node,
        boost::intrusive_ptr<utility::OS_Menu>& menu, bool& isMenuBar);

    // Hand the keys to the player; false for an item that people can't choose.
    static bool PickMenu(boost::intrusive_ptr<ui::UI_Node> node, MultiMenuItemId const& item);
    static bool PickMenu(utility::OS_Menu const& menu, MultiMenuItemId const& item, bool isMenuBar);
    static bool GetKeyStrokesToPickMenuItem(utility::OS_Menu const& menu,
        MultiMenuItemId const& item, KeyStrokes& strokes, bool isMenuBar);

    // What the item is; false when there is none
    static bool Exists(utility::OS_Menu const& menu, MultiMenuItemId const& item);
    static bool IsAMenu(
        utility::OS_Menu const& menu, MultiMenuItemId const& item, bool& hasSubMenu);
    static bool GetIndex(utility::OS_Menu const& menu, MultiMenuItemId const& item, Long32& index);
    static bool GetString(
        utility::OS_Menu const& menu, MultiMenuItemId const& item, UTF16String& text);
    static bool GetCommandId(
        utility::OS_Menu const& menu, MultiMenuItemId const& item, ULong32& command);
    static bool IsEnabled(utility::OS_Menu const& menu, MultiMenuItemId const& item, bool& enabled);
    static bool IsChecked(utility::OS_Menu const& menu, MultiMenuItemId const& item, bool& checked);

protected:
    static bool PickMenu(KeyStrokes const& strokes);
    static void GetKeyStrokesToSelectFirstMenuItem(
        utility::OS_Menu const& menu, KeyStrokes& strokes, bool isMenuBar);
    static bool AppendKeyStrokesToPickMenuItem(utility::OS_Menu const& menu,
        MultiMenuItemId const& item, KeyStrokes& strokes, bool isMenuBar);

    // A whole event of this kind, and the path alone
    bool SerializeMenu(PropList& event, UTF8String const& kind) const;
    bool DeserializeMenu(PropList const& event, UTF8String const& kind);
    bool SerializeMenuIdentifier(PropList& list) const;
    bool DeserializeMenuIdentifier(PropList const& list);

private:
    MultiMenuItemId mMenuIdentifier;
};

// From the menu bar of the action's window
class ZYLUI_API MenuItemAction : public MenuAction {
public:
    static constexpr char const* kKey = "MenuItemAction"; // in scripts

    // Action
    bool Play() override { return PlayAgainstNode(GetNodeIdentifier().GetNode()); }
    bool Serialize(PropList& event) const override;
    bool Deserialize(PropList const& event) override { return DeserializeMenu(event, kKey); }

    virtual bool PlayAgainstNode(boost::intrusive_ptr<ui::UI_Node> node);
};

// From the popup menu that is open when it is played. Without an item it closes that menu.
class ZYLUI_API ContextMenuItemAction : public MenuAction {
public:
    static constexpr char const* kKey = "ContextMenuItemAction"; // in scripts

    // Action
    bool Play() override;
    bool Serialize(PropList& event) const override { return SerializeMenu(event, kKey); }
    bool Deserialize(PropList const& event) override { return DeserializeMenu(event, kKey); }
};

// The first item with the command, by the texts on the way to it. False leaves the way as it was.
ZYLUI_API bool GetMultiMenuItemIdForCommand(
    MultiMenuItemId& item, utility::OS_Menu const& menu, ULong32 command);

} // namespace zylui::automateui
