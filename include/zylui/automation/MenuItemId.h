#pragma once

#include "zylui/controls/OS_Menu.h"

#include <deque>

namespace zylui::automateui {

// Names an item within one menu. Scripts know texts only.
class ZYLUI_API MenuItemId : public zylcore::utility::RefCountedObject {
public:
    static constexpr Long32 kNotFound = -1;

    virtual Long32 GetIndex(utility::OS_Menu const& menu) const = 0;
};

class ZYLUI_API MenuItemStringId : public MenuItemId {
public:
    explicit MenuItemStringId(UTF16String const& text)
        : mText(text)
    {
    }

    UTF16String GetValue() const { return mText; }
    Long32 GetIndex(utility::OS_Menu const& menu) const override;

private:
    UTF16String mText;
};

class ZYLUI_API MenuItemIndexId : public MenuItemId {
public:
    explicit MenuItemIndexId(ULong32 index)
        : mIndex(static_cast<Long32>(index))
    {
    }

    Long32 GetValue() const { return mIndex; }
    Long32 GetIndex(utility::OS_Menu const& menu) const override;

private:
    Long32 mIndex;
};

class ZYLUI_API MenuItemCommandId : public MenuItemId {
public:
    explicit MenuItemCommandId(ULong32 command)
        : mCommand(command)
    {
    }

    ULong32 GetValue() const { return mCommand; }
    Long32 GetIndex(utility::OS_Menu const& menu) const override;

private:
    ULong32 mCommand;
};

// The way to an item: through the sub-menus that the items before the last one open
class ZYLUI_API MultiMenuItemId {
public:
    using MenuItemIdList = std::deque<boost::intrusive_ptr<MenuItemId>>;

    MultiMenuItemId() = default;
    explicit MultiMenuItemId(MenuItemIdList const& items)
        : mItems(items)
    {
    }

    void Initialize(MenuItemIdList const& items) { mItems = items; }
    MenuItemIdList const& GetMenuItemIdList() const { return mItems; }
    boost::intrusive_ptr<MenuItemId> GetFinalItemId() const; // null without any

    // The menu that the last item is in, or null
    boost::intrusive_ptr<utility::OS_Menu> GetNestedParentMenu(utility::OS_Menu const& menu) const;

private:
    MenuItemIdList mItems;
};

} // namespace zylui::automateui
