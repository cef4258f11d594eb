/*
 * Checks how a host window lives and ends: the program stops with its last window even when
 * closing throws, typing reaches the right field from the start, and a remembered place survives a
 * restart. The tests drive real window handles through desk and look at what comes out of the
 * message queue, the fields or the window's rectangle. Restarts are played within one process by
 * starting and finalizing the preferences around a window, over a folder that the runs of one test
 * share.
 */
#include "examples/shared/Host.h"
#include "support/NodeTest.h"
#include "support/TemporaryFolder.h"

#include <functional>
#include <stdexcept>

namespace {

class UnsavedWindow : public host::Window {
public:
    UnsavedWindow()
        : Window(L"", {300, 200})
    {
    }

protected:
    void UI_DuringClose() override { throw std::runtime_error("The disk is full"); }
};

using HostTest = zylui::ui::NodeTest;

// Else it would run on where nobody sees it.
TEST_F(HostTest, TheProgramEndsThoughItsLastWindowCannotSave)
{
    boost::intrusive_ptr<host::Window> const first(new host::Window(L"", {300, 200}));
    boost::intrusive_ptr<host::Window> const last(new UnsavedWindow);
    first->UI_Show(true);
    last->UI_Show(true);
    // Runs what is due, then takes one message off the queue. Because it is removed, the second
    // call can't find what the first one saw.
    auto const hasEnded = [this] {
        desk.Run();
        MSG message = {};
        return PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE) && message.message == WM_QUIT;
    };
    DestroyWindow(first->GetPlatformWindow());
    EXPECT_FALSE(hasEnded());
    DestroyWindow(last->GetPlatformWindow());
    EXPECT_TRUE(hasEnded());
}

// Else keys do nothing before the first click.
TEST_F(HostTest, PeopleBeginAtTheFirstControlUnlessTheProgramChoosesAnother)
{
    using zylui::controls::UI_TextEdit;

    for (bool const chooses : {true, false}) {
        SCOPED_TRACE(chooses);
        boost::intrusive_ptr<host::Window> const window(new host::Window(L"", {300, 200}));
        auto& page = host::Place<zylui::ui::UI_SubView>(window->GetContent(), {});
        auto& name = host::Place<UI_TextEdit>(page, {10, 10, 100, 20});
        auto& notes = host::Place<UI_TextEdit>(page, {10, 40, 100, 20});
        // The focus is set before the window is shown, so showing and activating it must leave
        // that choice alone.
        if (chooses)
            notes.UI_GainKeyboardFocus(zylui::ui::kFocusRestored);
        window->UI_Show(true);
        window->UI_Activate();

        desk.Type(L"Reel");
        desk.Press(VK_RETURN); // leaves the field
        // Goes nowhere if the Return has ended the typing. Otherwise the field would hold more
        // than "Reel" and the comparison below would fail.
        desk.Type(L"1");

        EXPECT_EQ(name.GetValue(), chooses ? L"" : L"Reel");
        EXPECT_EQ(notes.GetValue(), chooses ? L"Reel" : L"");
    }
}

using Place = zylui::RectT<zylui::Long32>;

class RememberedPlaceTest : public HostTest {
protected:
    // Where the window comes when the program starts again, and people then use it.
    Place Start(std::function<void(host::Window&)> const& use = {})
    {
        // Without a reset, so what an earlier Start in the same test wrote to the folder is read
        // again.
        zylui::ui::PrefManager::Initialize(mFolder.GetPath(), /*reset=*/false);
        boost::intrusive_ptr<host::Window> const window(new host::Window(L"", {700, 500}));
        window->RememberPlace(L"Player");
        window->UI_Show(true);
        // Read before use gets the window, so the result is where it was found and not where it is
        // left. That is why another Start has to follow to see the effect.
        auto const place = window->UI_GetGlobalStructureRect();
        if (use)
            use(*window);
        DestroyWindow(window->GetPlatformWindow());
        host::RunMessageLoop(); // which ends with the last window
        zylui::ui::PrefManager::Finalize();
        return place;
    }

private:
    TemporaryFolder const mFolder;
};

TEST_F(RememberedPlaceTest, HasAllOfTheTitleInSightThoughAMonitorHasGone)
{
    platform::Desktop::Screen const one = {{0, 0, 1280, 1024}, {0, 0, 1280, 1024}, true, L"1"};
    platform::Desktop::Screen const other = {
        {1280, 0, 2304, 768}, {1280, 0, 2304, 768}, false, L"2"};
    struct {
        char const* name;
        // Places are left, top, width and height, while the screens above are given by their
        // edges. A window 700 wide that reaches past 1280 comes back to 1280 - 700 = 580. One 2000
        // wide is cut to 1280 and begins at 0. The last one ends at 1300, below the screen's 1024,
        // but stays, as its title is in sight.
        Place left, found;
    } const cases[] = {
        {"on the other one", {1400, 100, 700, 500}, {580, 100, 700, 500}},
        {"mostly there", {1200, 100, 700, 500}, {580, 100, 700, 500}},
        {"across both", {100, 100, 2000, 600}, {0, 100, 1280, 600}},
        {"partly below the screen", {100, 800, 700, 500}, {100, 800, 700, 500}},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        // Both screens again, since the round before ended with one.
        desk.SetScreens({one, other});
        Start([&](host::Window& window) { window.UI_SetGlobalStructureRect(c.left); });
        EXPECT_EQ(Start(), c.left);
        desk.SetScreens({one});
        EXPECT_EQ(Start(), c.found);
    }
}

TEST_F(RememberedPlaceTest, IsNotThatOfAFilmOverTheWholeScreen)
{
    Place const place(300, 200, 700, 500);
    Start([&](host::Window& window) {
        window.UI_SetGlobalStructureRect(place);
        // Goes past the window's own methods, straight to the platform: a bare popup at 0, 0 with
        // 1920 by 1080. The next start must still find the 700 by 500 from before.
        HWND const native = window.GetPlatformWindow();
        SetWindowLongW(native, GWL_STYLE, WS_POPUP | WS_VISIBLE);
        SetWindowPos(native, nullptr, 0, 0, 1920, 1080, SWP_NOZORDER | SWP_FRAMECHANGED);
    });
    EXPECT_EQ(Start(), place);
}

} // namespace
