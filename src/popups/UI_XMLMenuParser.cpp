#include "zylui/popups/UI_XMLMenuParser.h"

#include "zylcore/text/Convert.h"
#include "zylcore/text/Streams.h"
#include "zylcore/xml/Parser.h"
#include "zylui/controls/OS_Menu_WIN.h"
#include "zylui/utility/StringUtils.h"

#include <boost/make_shared.hpp>

#include <limits>

namespace zylui::ui {

using utility::OS_Menu;

namespace {

using Attributes = std::map<UTF16String, UTF16String>;

UTF16String const* Find(Attributes const& attributes, wchar_t const* name)
{
    auto const found = attributes.find(name);
    return found == attributes.end() ? nullptr : &found->second;
}

// The key of the text may stand in parentheses.
UTF16String GetTitle(Attributes const& attributes)
{
    UTF16String const* const title = Find(attributes, L"title");
    if (!title)
        return {};
    UTF16String key = *title;
    if (key.size() >= 2 && key.front() == L'(')
        key.erase(0, 1);
    if (title->size() >= 2 && !key.empty() && key.back() == L')')
        key.pop_back();
    return utility::LocalizeString(zylcore::utility::UTF16to8(key));
}

ULong32 ToID(UTF16String const& text)
{
    long long id = 0;
    zylcore::iUTF16StringStream(text) >> id;
    return id > 0 && id <= std::numeric_limits<ULong32>::max() ? static_cast<ULong32>(id) : 0;
}

class MenuParseHandler : public zylcore::xml::AbstractParseHandler {
public:
    MenuParseHandler(UI_XMLMenuParser::Menu_ rootMenu, UI_XMLMenuParser::MenusByID* menusByID,
        UI_XMLMenuParser::CommandToID const& commandToID)
        : mCommandToID(commandToID)
        , mMenusByID(menusByID)
        , mFirstInRoot(rootMenu ? rootMenu->Size() : 0)
    {
        mMenus.push_back(rootMenu);
    }

    void StartElement(UTF16String const& name, Attributes const& attributes) override
    {
        Kind const kind = GetKind(name);
        if (kind == kOther)
            return;
        Element const& parent = mElements.back();
        UTF16String const* const system = Find(attributes, L"os");
        UTF16String const* const bullet = Find(attributes, L"bullet");
        bool const isAtTop = parent.kind == kAppMenu && parent.applies;
        mElements.push_back({kind, system ? *system == L"win" : parent.applies,
            bullet ? *bullet == L"true" : parent.bullet});
        if (!mElements.back().applies)
            return;

        switch (kind) {
        case kMenu:
            AddMenu(attributes, isAtTop);
            break;
        case kAppMenu:
            Enter(mMenus.back() ? mMenus.back()->GetItemSubMenu(0) : nullptr);
            mNextAtTop = 0;
            break;
        case kMenuItem:
            AddItem(attributes, isAtTop);
            break;
        case kSeparator:
            AddSeparator(attributes, isAtTop);
            break;
        default:
            break;
        }
    }

    void EndElement(UTF16String const& name) override
    {
        Kind const kind = GetKind(name);
        if (kind == kOther)
            return;
        if ((kind == kMenu || kind == kAppMenu) && mElements.back().applies)
            mMenus.pop_back();
        mElements.pop_back();
    }

private:
    enum Kind { kOther, kMenuDefinition, kMenu, kAppMenu, kMenuItem, kSeparator };

    struct Element {
        Kind kind;
        bool applies;
        bool bullet;
    };

    static Kind GetKind(UTF16String const& name)
    {
        return name == L"menuitem" ? kMenuItem
            : name == L"separator" ? kSeparator
            : name == L"menu"      ? kMenu
            : name == L"appmenu"   ? kAppMenu
            : name == L"menudef"   ? kMenuDefinition
                                   : kOther;
    }

    ULong32 GetID(Attributes const& attributes) const
    {
        if (UTF16String const* const command = Find(attributes, L"command"))
            return mCommandToID ? mCommandToID(*command) : 0;
        UTF16String const* const id = Find(attributes, L"id");
        return id ? ToID(*id) : 0;
    }

    void Enter(UI_XMLMenuParser::Menu_ const& menu)
    {
        mMenus.push_back(menu);
        if (menu)
            utility::ScAllowAccelerators::Allow(menu, true);
    }

    // Titles mark their letters in menus, and in what holds menus: also those before the first one.
    // What the host has put into the root menu himself stays as he wrote it.
    void MarkLetters(UI_XMLMenuParser::Menu_ const& menu) const
    {
        utility::ScAllowShortcuts const withShortcuts(menu, true);
        std::vector<UTF16String> titles;
        for (Long32 i = mFirstInRoot; i < menu->Size(); ++i)
            titles.push_back(menu->GetItemText(i));
        if (utility::ScAllowAccelerators::Allow(menu, true))
            return; // they do already
        Long32 index = mFirstInRoot;
        for (UTF16String const& title : titles) {
            if (title.find(L'&') != title.npos)
                menu->SetItemText(index, title.c_str());
            ++index;
        }
    }

    // The host, who knows the command, may raise an error before there is an item.
    void AddMenu(Attributes const& attributes, bool isAtTop)
    {
        UI_XMLMenuParser::Menu_ const parent = mMenus.back();
        ULong32 const itemID = parent ? GetID(attributes) : 0;
        UI_XMLMenuParser::Menu_ const menu = parent ? utility::CreateOSMenu() : nullptr;
        Enter(menu);
        if (!menu)
            return;
        MarkLetters(parent);
        UTF16String const title = GetTitle(attributes);
        if (isAtTop)
            parent->InsertItem(mNextAtTop++, title.c_str(), menu);
        else if (itemID != 0)
            parent->AppendItem(title, itemID, menu);
        else
            parent->AppendItem(title.c_str(), menu);
        if (UTF16String const* const id = Find(attributes, L"menuid"); id && mMenusByID)
            mMenusByID->emplace(*id, menu);
    }

    void AddItem(Attributes const& attributes, bool isAtTop)
    {
        OS_Menu* const menu = mMenus.back().get();
        if (!menu)
            return;
        ULong32 const id = GetID(attributes);
        UTF16String const title = GetTitle(attributes);
        Long32 const index = isAtTop ? mNextAtTop++ : menu->AppendItem(title, id, nullptr);
        if (isAtTop) {
            menu->InsertItem(index, title.c_str(), nullptr);
            menu->SetItemID(index, id);
        }
        menu->SetItemRadioChecked(index, mElements.back().bullet);
    }

    void AddSeparator(Attributes const& attributes, bool isAtTop)
    {
        OS_Menu* const menu = mMenus.back().get();
        if (!menu)
            return;
        ULong32 const id = GetID(attributes);
        if (isAtTop)
            menu->InsertSeparator(mNextAtTop++, id);
        else
            menu->AppendSeparator(id);
    }

    UI_XMLMenuParser::CommandToID mCommandToID;
    UI_XMLMenuParser::MenusByID* mMenusByID;
    Long32 mFirstInRoot;
    std::vector<Element> mElements{{kOther, true, false}};
    std::vector<UI_XMLMenuParser::Menu_> mMenus; // null where an "appmenu" found none
    Long32 mNextAtTop = 0; // in the "appmenu"
};

} // namespace

UI_XMLMenuParser::UI_XMLMenuParser(
    Menu_ rootMenu, UTF8String const& description, MenusByID* menusByID, CommandToID commandToID)
{
    zylcore::xml::GetParser(boost::make_shared<MenuParseHandler>(rootMenu, menusByID, commandToID))
        ->Parse(description);
}

UI_XMLMenuParser::Menu_ UI_XMLMenuParser::GetMenuForID(
    UTF16String const& menuID, MenusByID const& menusByID)
{
    auto const found = menusByID.find(menuID);
    return found == menusByID.end() ? nullptr : found->second;
}

} // namespace zylui::ui
