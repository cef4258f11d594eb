/*
 * Checks where a menu with a strip for tearing it off opens, what its rows and its button tell,
 * and how the button looks under the mouse. Open makes the menu, fills it and shows it beside an
 * anchor, and the tests then compare its rectangle on the screen, the messages heard or single
 * pixels. Clicks are given in screen pixels, so they depend on the sizes worked out in the first
 * test.
 */
#include "zylui/popups/UI_IconFlyoutMenuWithTearOff.h"

#include "support/ControlTest.h"
#include "zylui/controls/BasicMenuItem.h"
#include "zylui/popups/TextFlyoutMenuItem.h"

namespace zylui::controls {

class UI_IconFlyoutMenuWithTearOffTest : public ControlTest {
protected:
    void Open(int rowCount, RectT<float> const& anchor)
    {
        menu = new UI_IconFlyoutMenuWithTearOff(
            OnMessage("closed"), OnMessage("torn off"), manager.GetOSDrawSupplier(), content);
        Fill(rowCount);
        menu->DoFlyout(anchor);
    }
    // Works on whatever menu points to, so a test can fill a subclass by assigning it there first.
    void Fill(int rowCount)
    {
        menu->SetFlyoutMenuMinWidth(120);
        UI_IconFlyoutMenu::Rows rows;
        for (int i = 0; i < rowCount; ++i)
            rows.push_back(new TextFlyoutMenuItem(new BasicMenuItem(i, L"Row", L""), false,
                *manager.GetResourceManager(), *manager.GetDrawbotImageResourceCache()));
        menu->AddButtons(rows);
        menu->AddButtons(rows); // in place of the first ones
    }

    boost::intrusive_ptr<UI_IconFlyoutMenuWithTearOff> menu;
};

TEST_F(UI_IconFlyoutMenuWithTearOffTest, OpensBesideItsAnchor)
{
    // The width is the minimum of 120 plus 10 for the strip, and three rows take 72. Near the
    // right edge the menu goes to the left of the anchor, 1800 - 130 = 1670, and near the lower
    // one their bottoms meet, 1030 - 72 = 958. Scale enlarges the menu but not the anchor. Sixty
    // rows would need 1440, so they are cut to 940, and the scroll bar adds 13.
    struct {
        float scale;
        RectT<float> anchor;
        int rowCount;
        RectT<Long32> place;
    } const cases[] = {
        {1, {100, 100, 30, 30}, 3, {130, 100, 130, 72}},
        {1, {1800, 100, 30, 30}, 3, {1670, 100, 130, 72}},
        {1, {100, 1000, 30, 30}, 3, {130, 958, 130, 72}},
        {1.5f, {100, 100, 30, 30}, 3, {130, 100, 195, 108}},
        {2, {100, 100, 30, 30}, 3, {130, 100, 260, 144}},
        {1, {100, 100, 30, 30}, 60, {130, 100, 143, 940}}, // with a scroll bar
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(&c - cases);
        manager.SetScaleMatrix({{0, 0}, {c.scale, c.scale}});
        Open(c.rowCount, c.anchor);
        RectT<Long32> const place = menu->UI_GetGlobalStructureRect();
        EXPECT_EQ(place, c.place) << place.Left() << ' ' << place.Top() << ' ' << place.Width()
                                  << ' ' << place.Height();
    }
}

TEST_F(UI_IconFlyoutMenuWithTearOffTest, ASubclassMayAddToTheStripAndToTheMenu)
{
    struct Menu : UI_IconFlyoutMenuWithTearOff {
        using UI_IconFlyoutMenuWithTearOff::GetTearOffButtonContainer;
        using UI_IconFlyoutMenuWithTearOff::UI_IconFlyoutMenuWithTearOff;
        void SetContentSize(PointT<float> const& size) override
        {
            // Asks for 30 more than the rows need, which makes the window 72 + 30 = 102 high.
            UI_IconFlyoutMenuWithTearOff::SetContentSize({size.x, size.y + 30});
        }
    };
    boost::intrusive_ptr<Menu> const own(
        new Menu(nullptr, OnMessage("torn off"), manager.GetOSDrawSupplier(), content));
    own->GetTearOffButtonContainer()->ChildPushBack(new ui::UI_SubView);
    menu = own;
    Fill(3);
    menu->DoFlyout({100, 100, 30, 30});
    EXPECT_EQ(menu->UI_GetGlobalStructureRect(), (RectT<Long32>(130, 100, 130, 102)));
    // The rows end at 172, so this point lies in the added part and shows that the button reaches
    // down there too, even with another child in the strip.
    desk.Click({255, 190});
    EXPECT_EQ(PopHeard(), std::vector<std::string>{"torn off"});
}

TEST_F(UI_IconFlyoutMenuWithTearOffTest, TellsOfItsRowsAndOfTheButton)
{
    Open(3, {100, 100, 30, 30});
    // The window spans 130 to 260 and the strip its last 10, so 255 hits the button and 245 a row.
    desk.Click({255, 130});
    EXPECT_EQ(PopHeard(), std::vector<std::string>{"torn off"});
    desk.Click({245, 130});
    EXPECT_EQ(PopHeard(), std::vector<std::string>{"closed"});
}

TEST_F(UI_IconFlyoutMenuWithTearOffTest, ItsButtonLooksPressedWhileTheMouseIsOverIt)
{
    Open(3, {100, 100, 30, 30});
    // Takes a new picture at each call. In the window, x = 122 lies within the strip, which begins
    // at 120.
    auto const getPixel = [&] { return desk.GetScreenshot(menu->GetPlatformWindow()).At(122, 5); };
    auto const before = getPixel();
    // Right of the window, outside it on the other side, and over its rows. A click must not
    // change the look while the mouse stays, nor keep it once the mouse has left.
    for (POINT const away : {POINT{400, 130}, POINT{50, 50}, POINT{200, 130}}) {
        SCOPED_TRACE(away.x);
        desk.MoveTo({255, 130});
        EXPECT_NE(getPixel(), before);
        desk.Click({255, 130});
        EXPECT_NE(getPixel(), before);
        desk.MoveTo(away);
        EXPECT_EQ(getPixel(), before);
    }
}

} // namespace zylui::controls
