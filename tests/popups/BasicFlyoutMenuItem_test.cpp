/*
 * Checks the rows of flyout menus: where their parts lie, that they can be clicked, and how they
 * are drawn. The helpers build a record, wrap it in a row and add the resources that each row's
 * constructor takes last. Layout is tested on a row alone by giving it a rectangle, while clicks
 * and pixels need the rows in a UI_IconFlyoutMenu that DoFlyout() has opened. Parts are reached by
 * their index in ChildGet(): 0 is a separator's line, 1 the text, 2 the shortcut and 3 the icon or
 * swatch.
 */
#include "support/ControlTest.h"
#include "zylui/controls/ColorMenuItem.h"
#include "zylui/controls/CustomIconMenuItem.h"
#include "zylui/controls/IconMenuItem.h"
#include "zylui/popups/ColorFlyoutMenuItem.h"
#include "zylui/popups/IconFlyoutMenuItem.h"
#include "zylui/popups/TextFlyoutMenuItem.h"
#include "zylui/popups/UI_IconFlyoutMenu.h"
#include "zylui/resources/DrawbotImageResourceCache.h"
#include "zylui/resources/ResourceManager.h"

namespace zylui::controls {

class BasicFlyoutMenuItemTest : public ControlTest {
protected:
    // Takes the arguments that differ between rows and appends the two shared ones. With no
    // arguments of its own, a TextFlyoutMenuItem becomes a separator.
    template <class Item, class... Record> boost::intrusive_ptr<Item> Make(Record... record)
    {
        return new Item(
            record..., *manager.GetResourceManager(), *manager.GetDrawbotImageResourceCache());
    }
    // The function is asked for the picture; a null one makes a row without an icon, whose part 3
    // still has its place.
    boost::intrusive_ptr<IconFlyoutMenuItem> MakeIconRow(CustomIconMenuItem::ImageFunction function)
    {
        return Make<IconFlyoutMenuItem>(boost::intrusive_ptr<CustomIconMenuItem>(
                                            new CustomIconMenuItem(7, L"Icon", function, L"")),
            false);
    }
    boost::intrusive_ptr<ColorFlyoutMenuItem> MakeColorRow(drawbot::ColorRGBA const& color)
    {
        return Make<ColorFlyoutMenuItem>(
            boost::intrusive_ptr<ColorMenuItem>(new ColorMenuItem(0, L"Color", color, L"")), false);
    }
};

TEST_F(BasicFlyoutMenuItemTest, PlacesItsParts)
{
    boost::intrusive_ptr<BasicMenuItem> const record(new BasicMenuItem(0, L"Text", L""));
    auto const supplyIcon = Callback(
        [this](UI_PictureSupplyMessage* message, Long32) { message->SetImage(GetIcon()); });
    auto const separator = Make<TextFlyoutMenuItem>();
    auto const separatorBesideLine = Make<TextFlyoutMenuItem>();
    // Set before the row gets its rectangle below, since that is when the parts are placed.
    separatorBesideLine->SetVerticalSeparator(true);

    struct {
        char const* name;
        boost::intrusive_ptr<BasicFlyoutMenuItem> row;
        std::size_t part;
        // Left, top, width and height within a row 200 wide. The text at 24 with width 176 reaches
        // the right edge, the shortcut ends 8 before it, and an icon moves the text from 24 to 46.
        // Pictures are centred in the row: 18 high in 24 leaves 3 above and below.
        RectT<float> frame;
    } const cases[] = {
        {"text", Make<TextFlyoutMenuItem>(record, true), 1, {24, 0, 176, 24}},
        {"shortcut", Make<TextFlyoutMenuItem>(record, true), 2, {0, 0, 192, 24}},
        {"text beside an icon", MakeIconRow(supplyIcon), 1, {46, 0, 154, 24}},
        {"icon of 18 x 18", MakeIconRow(supplyIcon), 3, {22, 3, 18, 18}},
        {"no icon", MakeIconRow(nullptr), 3, {24, 5, 15, 15}},
        {"swatch", MakeColorRow({1, 0, 0, 1}), 3, {21, 2, 20, 20}},
        {"separator", separator, 0, {4, 2, 192, 2}},
        {"separator beside a line", separatorBesideLine, 0, {22, 2, 176, 2}},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        // The height is the row's own, as a separator needn't be as high as a text.
        c.row->UI_SetLocalRectF({0, 0, 200, float(c.row->GetHeight())});
        RectT<float> const frame = c.row->ChildGet(c.part)->UI_GetLocalRectF(true);
        EXPECT_EQ(frame, c.frame) << frame.Left() << ' ' << frame.Top() << ' ' << frame.Width()
                                  << ' ' << frame.Height();
    }
}

TEST_F(BasicFlyoutMenuItemTest, IsChosenByAClickOnItsSwatchOrIcon)
{
    UI_IconFlyoutMenu menu(
        OnMessage("chosen"), manager.GetOSDrawSupplier(), content, /*useScrollBars=*/false);
    UI_IconFlyoutMenu::Rows rows{MakeColorRow({1, 0, 0, 1}), MakeIconRow(nullptr)};
    menu.AddButtons(rows);
    // The same rows are opened four times, so choosing one must leave the menu fit to be opened
    // again.
    for (bool const adjusts : {false, true}) {
        menu.SetAdjustPositionOfSelectedItem(adjusts);
        for (auto const& row : rows) {
            menu.DoFlyout({10, 10, 100, 20});
            // The click lands on the child, not on the row's bare ground, and must still choose
            // the row exactly once.
            Click(*row->ChildGet(3));
            EXPECT_EQ(PopHeard(), std::vector<std::string>{"chosen"});
        }
    }
}

TEST_F(BasicFlyoutMenuItemTest, LongTextsLeaveRoomForShortcuts)
{
    // A screen of 500 pixels is too narrow for 200 m's, so the menu can't simply grow with its
    // text.
    desk.SetScreens({{{0, 0, 500, 600}, {0, 0, 500, 600}, true, L""}});
    UI_IconFlyoutMenu menu(nullptr, manager.GetOSDrawSupplier(), content, /*useScrollBars=*/true);
    UI_IconFlyoutMenu::Rows rows;
    for (UTF16String const& text : {UTF16String(L"Short"), UTF16String(200, L'm')}) {
        boost::intrusive_ptr<BasicMenuItem> const record(new BasicMenuItem(0, text, L""));
        record->SetShortcutString(L"Ctrl+O");
        rows.push_back(Make<TextFlyoutMenuItem>(record, false));
    }
    menu.AddButtons(rows);
    menu.DoFlyout({10, 10, 50, 20});
    auto const shot = desk.GetScreenshot(menu.GetPlatformWindow());
    int different = 0;
    for (int y = 2; y < 22; ++y) {
        // Rows are 24 high, so each pixel is compared with the one 24 below it, in the other row.
        // Both have the same shortcut, so a long text that ran into these 34 columns would show as
        // a difference. The last 8 columns are the margin to the right of the shortcut.
        for (int x = shot.width - 42; x < shot.width - 8; ++x)
            different += shot.At(x, y) != shot.At(x, y + 24);
    }
    EXPECT_EQ(different, 0) << "pixels of the shortcut";
}

TEST_F(BasicFlyoutMenuItemTest, IsOpenedWithoutThePictureThatFails)
{
    UI_IconFlyoutMenu menu(nullptr, manager.GetOSDrawSupplier(), content, /*useScrollBars=*/false);
    auto const fail =
        Callback([](UI_PictureSupplyMessage*, Long32) { throw std::runtime_error("Not today"); });
    UI_IconFlyoutMenu::Rows rows{MakeIconRow(fail)};
    menu.AddButtons(rows);
    menu.DoFlyout({10, 10, 100, 20});
    EXPECT_TRUE(menu.UI_IsShown());
}

TEST_F(BasicFlyoutMenuItemTest, LooksAsBeforeOnceItIsEnabledAgain)
{
    UI_IconFlyoutMenu menu(nullptr, manager.GetOSDrawSupplier(), content, /*useScrollBars=*/false);
    // With an opacity of 0.25 the swatch would grow stronger if it were painted over its old
    // pixels, and the picture would no longer equal the first one.
    UI_IconFlyoutMenu::Rows rows{MakeColorRow({1, 0, 0, 0.25f}),
        Make<IconFlyoutMenuItem>(
            boost::intrusive_ptr<IconMenuItem>(new IconMenuItem(0, L"Icon", L"SP_Add_Sm_N", L"")),
            true)};
    menu.AddButtons(rows);
    menu.DoFlyout({10, 10, 100, 20});
    // Takes the whole menu, so a change that spills into the other row is noticed too.
    auto const getPixels = [&] { return desk.GetScreenshot(menu.GetPlatformWindow()).pixels; };
    auto const before = getPixels();
    for (auto const& row : rows) {
        row->SetItemEnabled(false);
        EXPECT_NE(getPixels(), before);
        EXPECT_FALSE(row->IsItemHighlightable());
        // Each row is enabled again before the next one's turn, because before shows all of them
        // enabled.
        row->SetItemEnabled(true);
        EXPECT_EQ(getPixels(), before);
    }
}

// Popups hand on the pictures that BindResourceManager() gave them.
TEST_F(BasicFlyoutMenuItemTest, HasTheUsualCheckMarkBesidePicturesOfTheHost)
{
    // A host that has no pictures at all: HasBinary() denies every name and GetBinary() leaves the
    // vector as it was. The check mark therefore can't come from here.
    struct HostPictures : utility::ResourceManager {
        void GetBinary(UTF16String const&, UTF16String const&, std::vector<char>*) const override {
        }
        bool HasBinary(UTF16String const&, UTF16String const&) const override { return false; }
        void MakeCursorFromPNG(int, UTF16String const&, short, short, LoadByPolicy) const override
        {
        }
        void DisplayCursor(int) const override { }
    } const pictures;
    utility::DrawbotImageResourceCache const cache;
    auto const getPicture = [&](bool selected) {
        auto const row = Show(
            new TextFlyoutMenuItem(new BasicMenuItem(0, L"Row", L""), selected, pictures, cache),
            {0, 0, 200, 24});
        auto const picture = GetPicture();
        // Taken out after its picture is made, so that the second picture doesn't show the first
        // row as well.
        content->ChildRemove(row);
        return picture;
    };
    // The two rows differ in nothing but being selected, so equal pictures would mean that the
    // mark is missing.
    EXPECT_NE(getPicture(true), getPicture(false));
}

TEST_F(BasicFlyoutMenuItemTest, ARowOfTheHostPlacesItsPartsItself)
{
    struct Row : BasicFlyoutMenuItem {
        using BasicFlyoutMenuItem::BasicFlyoutMenuItem;
        void UI_SizeChanged(RectT<float> const& bounds) override
        {
            ChildGet(1)->UI_SetLocalRectF({50, 0, 100, 24}); // its text
            // The base class runs last and would have the final word, so it must keep a frame that
            // the row has already given its text. The text stays at 50 with width 100 instead of
            // being stretched to the right edge.
            BasicFlyoutMenuItem::UI_SizeChanged(bounds);
        }
    };
    auto const row = Make<Row>(false);
    row->UI_SetLocalRectF({0, 0, 200, 24});
    EXPECT_EQ(row->ChildGet(1)->UI_GetLocalRectF(true), (RectT<float>(50, 0, 100, 24)));
}

} // namespace zylui::controls
