#include "Gallery.h"
#include "zylui/controls/ColorMenuItem.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/controls/IconMenuItem.h"
#include "zylui/controls/OS_Menu.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/popups/ColorFlyoutMenuItem.h"
#include "zylui/popups/IconFlyoutMenuChangedMessage.h"
#include "zylui/popups/IconFlyoutMenuItem.h"
#include "zylui/popups/TextFlyoutMenuItem.h"
#include "zylui/popups/UI_IconFlyoutMenuWithTearOff.h"
#include "zylui/popups/UI_XMLMenuParser.h"
#include "zylui/ui/NativeMenus.h"

namespace gallery {

using namespace zylui;
using namespace zylui::controls;
using utility::OS_Menu;

namespace {

using Text = boost::intrusive_ptr<UI_StaticText>; // listeners may live longer than the page
using NativeMenu = boost::intrusive_ptr<OS_Menu>;

// Menus of the system

NativeMenu MakeEditMenu()
{
    NativeMenu const marks = utility::CreateOSMenu();
    marks->AppendItem(L"Set In", 11, nullptr);
    marks->AppendItem(L"Set Out", 12, nullptr);
    marks->SetItemEnabled(1, false);

    NativeMenu const menu = utility::CreateOSMenu();
    menu->AppendItem(L"Undo", 1, nullptr);
    menu->SetItemShortcutKey(0, ui::KeyboardCode::CreateFromKeyboardChar(L'Z', false),
        Flags<unsigned char>(ui::kModKeyControl));
    menu->AppendSeparator(0);
    menu->AppendItem(L"Snap", 2, nullptr);
    menu->SetItemMark(2, OS_Menu::kItemMarkCheck);
    menu->AppendItem(L"Frames", 3, nullptr);
    menu->SetItemMark(3, OS_Menu::kItemMarkRadio);
    menu->AppendItem(L"Samples", 4, nullptr);
    menu->AppendItem(L"Linked", 5, nullptr);
    menu->SetItemMark(5, OS_Menu::kItemMarkDash);
    menu->AppendSeparator(0);
    menu->AppendItem(L"Markers", 6, marks);
    return menu;
}

constexpr char kDescription[] = R"(<menudef>
  <menuitem title="&amp;New Sequence" id="21"/>
  <menu title="&amp;Import">
    <menuitem title="&amp;Clip..." id="22"/>
    <menuitem title="&amp;Folder..." id="23"/>
  </menu>
  <separator/>
  <menuitem title="&amp;Close" id="24"/>
</menudef>)";

NativeMenu MakeMenuFromDescription()
{
    NativeMenu const menu = utility::CreateOSMenu();
    ui::UI_XMLMenuParser const parser(menu, kDescription, nullptr, {});
    return menu;
}

// Opens its menu on a click of the right button.
class ContextArea : public ui::UI_SubView {
public:
    explicit ContextArea(Text line)
        : mLine(line)
    {
    }

    void UI_Draw(drawbot::Drawbot* drawbot) const override
    {
        utils::DrawOutline(drawbot, UI_GetLocalRectF(false), GetThemeColor(ui::kColorFlyoutFrame),
            /*radius=*/0, utils::kAllEdges, /*width=*/1);
        UI_Node::UI_Draw(drawbot);
    }

    bool UI_DoMouseEvent(ui::UI_Node*, ui::MouseEvent const& event) override
    {
        if (!event.IsContextMenuClick())
            return false;
        ULong32 const id = ui::UI_DoContextMenu(*MakeEditMenu(), *this, event.GetPosition());
        mLine->SetValue(L"Command " + std::to_wstring(id));
        return true;
    }

private:
    Text mLine;
};

// Custom-drawn ones

class RowMaker {
public:
    void AddText(wchar_t const* text, wchar_t const* shortcut = L"", bool selected = false)
    {
        boost::intrusive_ptr<BasicMenuItem> const record(new BasicMenuItem(0, text, L""));
        record->SetShortcutString(shortcut);
        Add<TextFlyoutMenuItem>(record, selected);
    }
    void AddIcon(wchar_t const* text, UTF16String const& icon, wchar_t const* shortcut)
    {
        boost::intrusive_ptr<IconMenuItem> const record(new IconMenuItem(0, text, icon, L""));
        record->SetImageDarkNormal(icon + L"_D");
        record->SetImageDarkRoolover(icon + L"_D");
        record->SetShortcutString(shortcut);
        Add<IconFlyoutMenuItem>(record, false);
    }
    void AddColor(wchar_t const* text, drawbot::ColorRGBA const& color)
    {
        Add<ColorFlyoutMenuItem>(
            boost::intrusive_ptr<ColorMenuItem>(new ColorMenuItem(0, text, color, L"")), false);
    }
    void AddSeparator() { Add<TextFlyoutMenuItem>(); }

    UI_IconFlyoutMenu::Rows rows;

private:
    template <class Row, class... Arguments> void Add(Arguments... arguments)
    {
        ui::UI_NodeManager const& manager = *ui::UI_NodeManager::GetConst();
        rows.push_back(new Row(
            arguments..., *manager.GetResourceManager(), *manager.GetDrawbotImageResourceCache()));
    }
};

UI_IconFlyoutMenu::Rows MakeToolRows()
{
    RowMaker maker;
    maker.AddText(L"Select", L"V", /*selected=*/true);
    maker.AddText(L"Ripple Edit", L"B");
    maker.AddText(L"Rolling Edit", L"N");
    maker.rows.back()->SetItemEnabled(false);
    maker.AddSeparator();
    maker.AddIcon(L"Play", L"SP_Play_Xs_N", L"Space");
    maker.AddIcon(L"Pause", L"SP_Pause_Xs_N", L"K");
    maker.AddSeparator();
    maker.AddColor(L"Red Label", {0.8f, 0.1f, 0.1f, 1});
    maker.AddColor(L"Blue Label", {0.1f, 0.3f, 0.8f, 1});
    return maker.rows;
}

UI_IconFlyoutMenu::Rows MakeFrameRows()
{
    RowMaker maker;
    for (int i = 1; i <= 200; ++i)
        maker.AddText((L"Frame " + std::to_wstring(i)).c_str(), L"", i == 1);
    return maker.rows;
}

ui::MessageCallback ShowChoice(Text line)
{
    return Callback([line](IconFlyoutMenuChangedMessage* message) {
        line->SetValue(message->GetItemIndex() < 0
                ? L"Closed without a choice"
                : L"Row " + std::to_wstring(message->GetItemIndex()));
    });
}

} // namespace

void FillMenuPage(ui::UI_SubView& page)
{
    Text const line(&Place<UI_StaticText>(page, {24, 492, 552, 16}));
    line->SetValue(L"What you choose shows here.");
    Rows rows(page);

    // Each button holds its menu.
    auto const addMenu = [&](wchar_t const* text, auto* newMenu, UI_IconFlyoutMenu::Rows menuRows) {
        boost::intrusive_ptr const menu(newMenu);
        menu->EnableVerticalSeparator(true);
        menu->AddButtons(menuRows);
        AddButton(rows, text, [menu](ui::UI_Node& button) {
            menu->DoFlyout(button.UI_LocalToGlobalF(button.UI_GetLocalRectF(false)));
        });
    };
    auto const* const supplier = page.UI_GetDrawSupplier();
    rows.StartGroup(L"Menus with icons, colours and shortcuts");
    rows.StartRow(L"To be torn off");
    addMenu(L"Tools",
        new UI_IconFlyoutMenuWithTearOff(
            ShowChoice(line), Callback([line] { line->SetValue(L"Torn off"); }), supplier, &page),
        MakeToolRows());
    rows.StartRow(L"Long and short");
    addMenu(L"With arrows", new UI_IconFlyoutMenu(ShowChoice(line), supplier, &page, false),
        MakeFrameRows());
    addMenu(L"With a bar", new UI_IconFlyoutMenu(ShowChoice(line), supplier, &page, true),
        MakeFrameRows());
    addMenu(
        L"Short", new UI_IconFlyoutMenu(ShowChoice(line), supplier, &page, false), MakeToolRows());

    auto const addSystemMenu = [&](wchar_t const* text, NativeMenu (*makeMenu)()) {
        AddButton(rows, text, [line, makeMenu](ui::UI_Node& button) {
            ULong32 const id = ui::UI_DoPopupMenu(
                *makeMenu(), button, button.UI_GetLocalRectF(false), /*beside=*/false);
            line->SetValue(L"Command " + std::to_wstring(id));
        });
    };
    rows.StartGroup(L"Menus of the system");
    rows.StartRow(L"Below a button");
    addSystemMenu(L"Edit", &MakeEditMenu);
    rows.StartRow(L"Under the mouse", 72);
    auto& area = rows.Add<ContextArea>({196, 72}, line);
    Place<UI_StaticText>(area, {8, 28, 180, 16}).SetValue(L"Click here with the right button.");
    rows.StartRow(L"From a description");
    addSystemMenu(L"File", &MakeMenuFromDescription);
    rows.StartRow(L"", 124);
    auto& description = rows.Add<UI_StaticText>({400, 124});
    description.SetIsMultiline(true);
    description.SetValue(UTF16String(std::begin(kDescription), std::end(kDescription) - 1));
}

} // namespace gallery
