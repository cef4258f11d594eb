#include "ToolBoxTest.h"
#include "support/PaintAgain.h"
#include "zylui/dialogs/UI_TearOffDialog.h"
#include "zylui/themes/Theme.h"
#include "zylui/ui/UI_ToolTipManager.h"

#include <memory>

namespace zylui::controls {
namespace {

// One item with the tools A, B and C, and one with D alone
class ToolBoxItemTest : public ToolBoxTest {
protected:
    // The menu is the topmost window; its rows are 24 high.
    POINT GetPlaceInMenu(int row) const
    {
        ui::UI_Node const& first = *box->ChildGet(0);
        RectT<float> const place = first.UI_LocalToGlobalF(first.UI_GetLocalRectF(false));
        return {LONG(place.Right()) + 30, LONG(place.Top()) + 24 * row + 12};
    }
    void ChooseInMenu(int row) { desk.Click(GetPlaceInMenu(row)); }

    static bool IsMenuOpen()
    {
        auto const* const menu = ui::OS_Window::UI_FindWindowFromID("UI_IconFlyoutMenu");
        return menu && menu->UI_IsShown();
    }

    static UI_TearOffDialog* GetPalette()
    {
        UI_TearOffDialog* palette = nullptr;
        ui::OS_Window::UI_EnumerateAllWindows([&](ui::OS_Window* open) {
            palette = dynamic_cast<UI_TearOffDialog*>(open);
            return !palette;
        });
        return palette;
    }
    UI_TearOffDialog* TearOff()
    {
        desk.Advance(1000);
        desk.Click(OnScreen(item, {5, 5}), 1, VK_RBUTTON);
        RECT menu{};
        GetWindowRect(GetActiveWindow(), &menu);
        desk.Click({menu.right - 5, menu.top + 20});
        desk.Advance(20);
        EXPECT_TRUE(manager.GetToolTipManager()->GetTipsEnabled());
        return GetPalette();
    }

    boost::intrusive_ptr<Box> box = ShowBox({20, 20}, {"ABC D"});
    Item& item = GetItem(*box, 'A');
    Item& single = GetItem(*box, 'D');
};

TEST_F(ToolBoxItemTest, EachPressChoosesTheToolAgain)
{
    Click(item);
    EXPECT_EQ(GetShown(*box), "A* D");
    Click(item);
    Click(single);
    EXPECT_EQ(GetShown(*box), "A D*");
    EXPECT_EQ(PopHeard(), (std::vector<std::string>{"use A", "use A", "use D"}));
}

TEST_F(ToolBoxItemTest, OwnersHearOfTheKeysThatAreHeld)
{
    std::vector<bool> withShift;
    item.NotifyWhenChanged(Callback([&](UI_ButtonChangedMessage* message) {
        withShift.push_back(message->GetModKeys().IsSet(ui::kModKeyShift));
    }));
    Click(item);
    desk.Hold(VK_SHIFT);
    Click(item);
    EXPECT_EQ(withShift, (std::vector{false, true}));
}

TEST_F(ToolBoxItemTest, APressWithAltTakesTheNextTool)
{
    Click(item);
    PopHeard();
    desk.Hold(VK_MENU);
    for (char const* const shown : {"B* D", "C* D", "A* D"}) {
        desk.Advance(1000);
        Click(item);
        EXPECT_EQ(GetShown(*box), shown);
    }
    EXPECT_EQ(PopHeard(),
        (std::vector<std::string>{"use B", "use B", "use C", "use C", "use A", "use A"}));
}

TEST_F(ToolBoxItemTest, ItsOtherToolsAreInAMenu)
{
    struct {
        char const* name;
        std::function<void()> open;
    } const ways[] = {
        {"right button",
            [&] {
                desk.Click(OnScreen(item, {5, 5}), 1, VK_RBUTTON);
            }},
        {"held",
            [&] {
                MoveTo(item, {5, 5});
                desk.Hold(VK_LBUTTON);
                desk.Advance(260);
                desk.Release(VK_LBUTTON);
            }},
    };
    for (auto const& way : ways) {
        SCOPED_TRACE(way.name);
        item.SetValue('A');
        way.open();
        PopHeard();
        ChooseInMenu(2);
        EXPECT_EQ(GetShown(*box), "C* D");
        EXPECT_EQ(item.UI_GetToolTip(), L"Tool C");
        EXPECT_EQ(PopHeard(), std::vector<std::string>{"use C"});
        EXPECT_TRUE(manager.GetToolTipManager()->GetTipsEnabled());
    }
}

TEST_F(ToolBoxItemTest, AToolIsChosenWhereTheButtonComesUp)
{
    MoveTo(item, {5, 5});
    desk.Hold(VK_LBUTTON);
    desk.Advance(260);
    desk.MoveTo(GetPlaceInMenu(0));
    desk.MoveTo(GetPlaceInMenu(1));
    desk.Release(VK_LBUTTON);
    EXPECT_EQ(GetShown(*box), "B* D");
}

TEST_F(ToolBoxItemTest, ItsMenuStaysClosedBehindAnotherProgram)
{
    MoveTo(item, {5, 5});
    desk.Hold(VK_LBUTTON);
    desk.SwitchAway();
    desk.Advance(260);
    desk.Release(VK_LBUTTON);
    EXPECT_TRUE(manager.GetToolTipManager()->GetTipsEnabled()); // no menu is open
}

TEST_F(ToolBoxItemTest, ItsMenuOpensAnewAndGoesWithIt)
{
    auto const open = [&] { desk.Click(OnScreen(item, {5, 5}), 1, VK_RBUTTON); };
    auto const isOpen = [&] { return !manager.GetToolTipManager()->GetTipsEnabled(); };
    open();
    open(); // closes the first one
    desk.Advance(100);
    EXPECT_TRUE(isOpen());
    item.DeleteTool(MakeTool('A'));
    ChooseInMenu(1);
    EXPECT_EQ(GetShown(*box), "C* D");

    struct {
        char const* name;
        std::function<void()> leave, back;
    } const ways[] = {
        {"disabled", [&] { box->SetDisabled(true); }, [&] { box->SetDisabled(false); }},
        {"hidden", [&] { content->UI_Show(false); }, [&] { content->UI_Show(true); }},
        {"taken out", [&] { content->ChildRemove(box); }, [&] { content->ChildPushBack(box); }},
        {"without tools",
            [&] {
                item.DeleteTool(MakeTool('B'));
                item.DeleteTool(MakeTool('C'));
            },
            [] {}},
    };
    for (auto const& way : ways) {
        SCOPED_TRACE(way.name);
        open();
        EXPECT_TRUE(isOpen());
        way.leave();
        desk.Run();
        EXPECT_FALSE(isOpen());
        way.back();
    }
}

TEST_F(ToolBoxItemTest, ItsToolsCanBeTornOff)
{
    auto const choose = [&](int tool) {
        RectT<float> const tools = GetPalette()->UI_GetLocalRectF(false);
        Click(*GetPalette(), {tools.Width() * float(2 * tool + 1) / 6, 8});
    };

    box->SetTopLevelParentWindow(&window);
    TearOff();
    EXPECT_EQ(PointT<float>(GetPalette()->UI_GetGlobalStructureRect().GetOrigin()),
        item.UI_LocalToGlobalF(PointT<float>(24 - 5, 23 - 5)));
    choose(2);
    EXPECT_EQ(GetShown(*box), "C* D");
    Click(single, {2, 2});
    choose(2);
    EXPECT_EQ(GetShown(*box), "C* D");
    box->SetDisabled(true);
    choose(1);
    box->SetDisabled(false);
    EXPECT_EQ(PopHeard(), (std::vector<std::string>{"use C", "use D", "use C"}));
    desk.Press(VK_F4, {VK_MENU});
    EXPECT_FALSE(GetPalette());

    item.SetTearOffButtonClickNotifier(Callback([&](short group, RectT<float> rect) {
        EXPECT_EQ(box->GetToolInfoSetFromGroupId(group).size(), 3u);
        EXPECT_EQ(rect, item.UI_LocalToGlobalF(item.UI_GetLocalRectF(false)));
        heard.push_back("torn off");
    }));
    TearOff();
    EXPECT_EQ(PopHeard(), std::vector<std::string>{"torn off"});
    EXPECT_FALSE(GetPalette());
}

// The panel floats in a window of its own at first, and is docked then.
TEST_F(ToolBoxItemTest, ItsToolsCanBeTornOffWhenTheirWindowHasGone)
{
    auto floating = std::make_unique<ui::TestWindow>();
    box->SetTopLevelParentWindow(floating.get());
    ASSERT_TRUE(TearOff());
    DestroyWindow(floating->GetPlatformWindow()); // and the palette with it
    EXPECT_FALSE(GetPalette());
    floating.reset();
    EXPECT_TRUE(TearOff()) << "The host did not think of it.";
}

TEST_F(ToolBoxItemTest, ItsPaletteSuitsThePanelAndTheScreen)
{
    auto const name = zylcore::utility::ImmutableString::CreateStatic("dark panel");
    ui::Theme::RegisterTheme(name, ui::Theme::Get().Clone());
    content->SetThemeName(name, /*updateChildren=*/true);
    window.UI_SetGlobalStructureRect({1920 - 60, 100, 60, 300}); // at the right edge
    auto* const palette = TearOff();
    EXPECT_EQ(palette->GetViewContainer()->UI_GetCurrentTheme(), box->UI_GetCurrentTheme());
    EXPECT_LE(palette->UI_GetGlobalStructureRect().Right(), 1920);
}

TEST_F(ToolBoxItemTest, ItsPaletteFollowsTheTools)
{
    auto* const palette = TearOff();
    ASSERT_TRUE(palette);
    float const width = palette->UI_GetLocalRectF(false).Width() / 3;
    auto const choose = [&](int tool) { Click(*palette, {width * (float(tool) + 0.5f), 8}); };

    item.AddTool(MakeTool('X'));
    EXPECT_EQ(palette->UI_GetLocalRectF(false).Width(), 4 * width);
    choose(3);
    EXPECT_EQ(GetShown(*box), "X* D");
    item.DeleteTool(MakeTool('A'));
    choose(0);
    EXPECT_EQ(GetShown(*box), "B* D");
}

// The selected tool stays in use when another one goes.
TEST_F(ToolBoxItemTest, ToolsComeAndGo)
{
    box->SetSelectedTool('C');
    item.DeleteTool(MakeTool('A'));
    EXPECT_EQ(GetShown(*box), "C* D");
    EXPECT_EQ(item.GetSelectedToolIndex(), 1u);
    item.DeleteTool(MakeTool('C'));
    EXPECT_EQ(GetShown(*box), "B D");
    item.DeleteTool(MakeTool('X'));
    GetPicture();
    item.DeleteTool(MakeTool('B'));
    EXPECT_EQ(item.GetSubToolSize(), 0u);
    EXPECT_TRUE(ShowsEveryChange(desk, window.GetPlatformWindow()));
    EXPECT_EQ(item.UI_GetToolTip(), L"");
    desk.Click(OnScreen(item, {5, 5}), 1, VK_RBUTTON);
    Click(item);
    EXPECT_TRUE(item.IsValueUnknown());
    EXPECT_THROW(item.SetValue('B'), std::runtime_error);

    item.AddTools({MakeTool('E'), MakeTool('F')});
    item.UpdateToolTip('F', L"Other");
    EXPECT_EQ(item.UI_GetToolTip(), L"Tool E");
    item.UpdateToolTip('E', L"First");
    EXPECT_EQ(item.UI_GetToolTip(), L"First");
}

// Under the mouse and in dark themes, too
TEST_F(ToolBoxItemTest, OnePictureIsEnough)
{
    Tool tool = MakeTool('D');
    tool.mImageRollover = tool.mImageDarkNormal = tool.mImageDarkRollover = L"";
    single.SetToolInfo('D', tool);
    auto const picture = single.GetImageRect();
    ASSERT_FALSE(picture.IsEmpty());
    MoveTo(single, {5, 5});
    EXPECT_EQ(single.GetImageRect(), picture);

    auto const name = zylcore::utility::ImmutableString::CreateStatic("dark");
    auto const dark = ui::Theme::Get().Clone();
    dark->SetColor(ui::kColorText, {1, 1});
    ui::Theme::RegisterTheme(name, dark);
    single.SetThemeName(name, /*updateChildren=*/true);
    EXPECT_EQ(single.GetImageRect(), picture);
}

// The button comes up in the dialog.
TEST_F(ToolBoxItemTest, APressEndsWithTheDialogThatItOpens)
{
    box->NotifyWhenChanged(Callback([this] {
        boost::intrusive_ptr<ui::UI_Dialog> const dialog(new ui::UI_Dialog(
            manager.GetOSDrawSupplier(), L"", {0, 0}, {100, 100}, false, content.get(), true));
        desk.Later([this] { desk.Advance(300); });
        desk.Later([this] { desk.Release(VK_LBUTTON); });
        desk.Later([dialog] { dialog->PostClose(); });
        dialog->RunModal();
    }));
    item.SetDragBeginNotifier(Callback([this](auto*, auto const&) { heard.push_back("dragged"); }));
    MoveTo(item, {5, 5});
    desk.Hold(VK_LBUTTON);
    MoveTo(item, {15, 15});
    desk.Advance(300);
    EXPECT_EQ(PopHeard(), std::vector<std::string>{"use A"});
    EXPECT_TRUE(manager.GetToolTipManager()->GetTipsEnabled()); // no menu is open
}

TEST_F(ToolBoxItemTest, ADoubleClickIsForTheHost)
{
    item.SetDoubleClickNotifier(Callback(
        [this](short tool) { heard.push_back(std::string("double ") + static_cast<char>(tool)); }));
    desk.Click(OnScreen(item, {5, 5}), 2);
    EXPECT_EQ(PopHeard(), (std::vector<std::string>{"use A", "double A", "use A"}));
    item.SetDoubleClickNotifier(boost::make_shared<boost::function<void(short)>>());
    desk.Advance(1000);
    desk.Click(OnScreen(item, {5, 5}), 2);
    EXPECT_EQ(PopHeard(), (std::vector<std::string>{"use A", "use A"}));
}

} // namespace
} // namespace zylui::controls
