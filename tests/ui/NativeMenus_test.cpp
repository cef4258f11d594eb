#include "zylui/ui/NativeMenus.h"

#include "support/NodeTest.h"
#include "support/RaisedCode.h"
#include "zylui/controls/OS_Menu_WIN.h"
#include "zylui/utility/WinConversions.h"

namespace zylui::ui {

class NativeMenusTest : public NodeTest {
protected:
    NativeMenusTest()
    {
        menu->AppendItem(L"Cut", 7, nullptr);
        menu->AppendItem(L"Copy to another place", 8, nullptr);
        window.UI_Show(true);
        window.UI_Activate();
    }

    // Where the menu lies that is open now
    static RectT<Long32> GetMenuRect()
    {
        RECT place = {};
        GetWindowRect(GetTopWindow(nullptr), &place);
        return utility::WINtoZYL(place);
    }

    boost::intrusive_ptr<utility::OS_Menu> menu = utility::CreateOSMenu();
    TestWindow window{{1000, 100, 920, 300}};
    boost::intrusive_ptr<UI_SubView> button = Add(window, {0, 50, 100, 20});
};

TEST_F(NativeMenusTest, AnswersWhatTheUserChooses)
{
    struct {
        char const* name;
        std::vector<int> keys;
        ULong32 chosen;
    } const cases[] = {
        {"the second item", {VK_DOWN, VK_DOWN, VK_RETURN}, 8},
        {"nothing", {VK_DOWN, VK_ESCAPE}, 0},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        for (bool const popup : {false, true}) {
            desk.Later([&] { EXPECT_TRUE(manager.IsZYLPopupMenuOnscreen()); });
            for (int const key : c.keys)
                desk.Later([this, key] { desk.Press(key); });
            EXPECT_EQ(popup ? UI_DoPopupMenu(*menu, *button, {0, 0, 100, 20}, false)
                            : UI_DoContextMenu(*menu, *button, {5, 5}),
                c.chosen);
            EXPECT_FALSE(manager.IsZYLPopupMenuOnscreen());
        }
    }
}

TEST_F(NativeMenusTest, OpensBesideItsButtonAndInsideTheScreen)
{
    RectT<Long32> place;
    auto const open = [&](RectT<float> const& rect, bool beside) {
        desk.Later([&] {
            place = GetMenuRect();
            desk.Press(VK_ESCAPE);
        });
        return UI_DoPopupMenu(*menu, *button, rect, beside);
    };

    open({0, 0, 100, 20}, false);
    EXPECT_EQ(place.GetOrigin(), (PointT<Long32>{1000, 170}));
    open({0, 0, 100, 20}, true);
    EXPECT_EQ(place.GetOrigin(), (PointT<Long32>{1100, 150}));
    open({10, 5, 0, 0}, false);
    EXPECT_EQ(place.GetOrigin(), (PointT<Long32>{1010, 155})) << "at a point";
    open({840, 0, 50, 20}, false);
    EXPECT_EQ(place.Right(), 1890) << "under a button near the right edge";
    open({840, 0, 500, 20}, false);
    EXPECT_EQ(place.Right(), 1920) << "under a button that is half outside";

    constexpr RectT<float> kOnNoScreen(5000, 0, 50, 20);
    EXPECT_EQ(UI_DoPopupMenu(*menu, *button, kOnNoScreen, false), 0u);
    EXPECT_EQ(UI_DoOSPopupMenu(*menu, *button, kOnNoScreen, false), 0xFFFFFFFF);
}

TEST_F(NativeMenusTest, TheKeyThatOpensItChoosesNothing)
{
    PostMessageW(window.GetPlatformWindow(), WM_KEYDOWN, VK_DOWN, 0);
    desk.Later([&] { desk.Press(VK_RETURN); });
    desk.Later([&] { desk.Press(VK_ESCAPE); });
    EXPECT_EQ(UI_DoPopupMenu(*menu, *button, {0, 0, 100, 20}, false), 0u);
}

// The host gives it to the native window, which owns it from then on.
TEST_F(NativeMenusTest, AMenuCanBeTheBarOfAWindow)
{
    class HostWindow : public OS_Window {
    public:
        HostWindow() { UI_CreateWindow(L"Host", nullptr, {0, 0, 400, 300}, WS_CAPTION, 0); }
        void UI_HandleOSEvent(OS_Event* event) override
        {
            if (event->GetMsg() == WM_COMMAND)
                chosen = event->GetWParam();
            OS_Window::UI_HandleOSEvent(event);
        }
        WPARAM chosen = 0;
    };
    HostWindow host;
    auto const bar = utility::CreateOSMenu();
    utility::ScAllowAccelerators::Allow(bar, true);
    bar->AppendItem(L"&Edit", menu);
    ASSERT_TRUE(SetMenu(host.GetPlatformWindow(), utility::GetPlatformMenu(*bar)));
    EXPECT_EQ(host.GetPlatformMenu(), utility::GetPlatformMenu(*bar));

    auto const field = Add(host, {0, 0, 50, 20});
    field->UI_SetWantsKeyboardFocus(true);
    host.UI_Show(true);
    host.UI_Activate();
    field->UI_GainKeyboardFocus(kFocusMouse);
    desk.Later([&] { desk.Press(VK_DOWN); });
    desk.Later([&] { desk.Press(VK_RETURN); });
    desk.Press('E', {VK_MENU});
    EXPECT_EQ(host.chosen, 8u);
    EXPECT_TRUE(field->UI_HasKeyboardFocus(true));
}

TEST_F(NativeMenusTest, ANodeOutsideAWindowHasNoMenus)
{
    boost::intrusive_ptr<UI_SubView> const lost(new UI_SubView);
    EXPECT_NE(RaisedCode([&] { UI_DoPopupMenu(*menu, *lost, {0, 0, 10, 10}, false); }), 0);
    EXPECT_NE(RaisedCode([&] { UI_DoContextMenu(*menu, *lost, {0, 0}); }), 0);
    EXPECT_FALSE(manager.IsZYLPopupMenuOnscreen());
}

} // namespace zylui::ui
