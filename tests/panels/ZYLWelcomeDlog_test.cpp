/*
 * Opens the welcome screen with pictures made on the spot, acts in it as people would, and checks
 * its result, its layout and its colours. Run queues the steps, and ExecDlog then blocks until one
 * of them ends the screen and returns the number of the chosen command. Steps therefore write what
 * they find into variables of the test, which reads them after Run. Several tests change the scale
 * or the theme, which the screen shares with the rest of the program.
 */
#include "support/DialogTest.h"
#include "support/FindView.h"
#include "support/PictureFile.h"
#include "support/TemporaryFolder.h"
#include "zylui/controls/UI_Checkbox.h"
#include "zylui/controls/UI_HotTextButton.h"
#include "zylui/panels/ZYLWelcomeDlog.h"
#include "zylui/resources/OS_ResourceManager.h"
#include "zylui/themes/Theme.h"

namespace zylui::sharedui {
namespace {

// The same picture under each name but two
class TestPictures : public utility::OS_ResourceManager {
public:
    TestPictures()
        : OS_ResourceManager(nullptr)
    {
    }

    // Chooses by name alone and ignores the type. Names without a picture of their own, such as
    // "Icon" or "Top", get the large white one.
    void GetBinary(
        UTF16String const& name, UTF16String const&, std::vector<char>* bytes) const override
    {
        *bytes = name == L"Low" ? mLow
            : name == L"High"   ? mHigh
            : name == L"Halves" ? mHalves
                                : mLarge;
    }
    bool HasBinary(UTF16String const&, UTF16String const&) const override { return true; }

private:
    // Fills the first half of the pixels with one colour and the rest with the other. The border
    // lies between two rows only if the height is even: 18 by 18 has 324 pixels, so 162 or 9 full
    // rows are upper ones.
    static std::vector<char> Make(int width, int height, std::uint32_t upper, std::uint32_t lower)
    {
        TemporaryFolder const folder;
        std::string const path = folder.path / "picture.png";
        auto const size = static_cast<std::size_t>(width * height);
        std::vector<std::uint32_t> pixels(size, lower);
        std::fill_n(pixels.begin(), size / 2, upper);
        platform::Screenshot{width, height, pixels}.SavePng(path);
        std::string const bytes = ReadFile(path);
        return {bytes.begin(), bytes.end()};
    }

    std::vector<char> const mLarge = Make(600, 200, 0xFFFFFFFF, 0xFFFFFFFF);
    std::vector<char> const mLow = Make(18, 18, 0xFF3060C0, 0xFF3060C0);
    std::vector<char> const mHigh = Make(18, 60, 0xFF3060C0, 0xFF3060C0);
    // Pure red above pure green, so that a mixture of both can only come from smoothing.
    std::vector<char> const mHalves = Make(18, 18, 0xFFFF0000, 0xFF00FF00);
};

class WelcomeTest : public ui::OpenDialogTest {
protected:
    // Starts at 1 because 0 is the result when the screen is closed without a command.
    enum { kNew = 1, kOpen, kRecent, kExit, kHelp };

    WelcomeTest() { window.SetNeverDelete(); }

    // The screen gets the address of the fixture's pictures, so it must not outlive the fixture.
    std::unique_ptr<ZYLWelcomeDlog> Make(WelcomeDlgVersion version = kWelcomeTiles)
    {
        auto welcome = std::make_unique<ZYLWelcomeDlog>(
            &pictures, &window, L"Welcome", L"Top", L"Bottom", L"Exit", L"Recent", version);
        welcome->AddActionBtn(L"New", L"Icon", kNew, L"", kWelcomeLeft);
        welcome->AddActionBtn(L"Open", L"Icon", kOpen, L"", kWelcomeRightTop);
        welcome->SetExitActionId(kExit);
        return welcome;
    }

    // Takes the steps by value and moves them into the queue. They have to be there before
    // ExecDlog, which doesn't return while the screen is open.
    long Run(ZYLWelcomeDlog& welcome, std::vector<std::function<void()>> steps)
    {
        for (auto& step : steps)
            InDialog(std::move(step));
        CloseInTheEnd();
        long const result = welcome.ExecDlog();
        desk.Run();
        return result;
    }

    TestPictures const pictures;

    // Anywhere in the open screen, by what screen readers call it
    void Press(UTF16String const& name)
    {
        // Searches when the step runs, since the buttons exist only in the open screen.
        auto const* const button =
            FindView<controls::UI_Button>(GetOpen<ui::OS_Dialog>(), [&](auto& shown) {
                UTF16String shownName;
                return shown.Acc_GetName(shownName) && shownName == name;
            });
        // Ends only this function when there is no such button; the step after it still runs.
        ASSERT_TRUE(button);
        Click(*button);
    }
};

TEST_F(WelcomeTest, KeepsHighIconsInTheirRow)
{
    // Returns the pixels of the first button while the second one has the given icon. An icon 60
    // high beside one of 18 must not change a single pixel there.
    auto const getFirstRow = [this](wchar_t const* secondIcon) {
        ZYLWelcomeDlog welcome(
            &pictures, &window, L"Welcome", L"Top", L"Top", L"Exit", L"Recent", kWelcomeRows);
        welcome.AddActionBtn(L"First", L"Low", kNew, L"", kWelcomeLeft);
        welcome.AddActionBtn(L"Second", secondIcon, kOpen, L"", kWelcomeLeft);
        std::vector<std::uint32_t> row;
        Run(welcome, {[&] {
            auto& dialog = GetOpen<ui::OS_Dialog>();
            auto const* const button = FindView<controls::UI_Button>(dialog, [](auto& shown) {
                UTF16String name;
                return shown.Acc_GetName(name) && name == L"First";
            });
            RectT<Long32> place = {};
            button->Acc_GetGlobalLocation(place);
            // The button tells its place on the screen, but the screenshot starts at the corner of
            // the dialog, so the dialog's origin is taken off.
            place.Offset(-dialog.UI_GetGlobalStructureRect().GetOrigin());
            auto const picture = desk.GetScreenshot(GetActiveWindow());
            for (int y = place.Top(); y < place.Bottom(); ++y)
                for (int x = place.Left(); x < place.Right(); ++x)
                    row.push_back(picture.At(x, y));
            dialog.OnCloseButton();
        }});
        return row;
    };
    EXPECT_TRUE(getFirstRow(L"High") == getFirstRow(L"Low"));
}

// Its edges would be steps otherwise.
TEST_F(WelcomeTest, SmoothsPicturesThatItEnlarges)
{
    // The scale has to be set before the screen is made, so that the icons are drawn enlarged from
    // the start.
    manager.SetScaleMatrix({{0, 0}, {1.5f, 1.5f}});
    for (auto const version : {kWelcomeTiles, kWelcomeRows}) {
        ZYLWelcomeDlog welcome(
            &pictures, &window, L"Welcome", L"Top", L"Top", L"Exit", L"Recent", version);
        welcome.AddActionBtn(L"New", L"Halves", kNew, L"", kWelcomeLeft);
        Run(welcome, {[&] {
            auto const pixels = desk.GetScreenshot(GetActiveWindow()).pixels;
            // Finds a pixel with both red and green but no blue, such as an even mixture of about
            // 128, 128 and 0. Enlarging without smoothing would leave only pure red and pure
            // green, and white fails because of its blue.
            EXPECT_TRUE(std::any_of(pixels.begin(), pixels.end(), [](std::uint32_t pixel) {
                return (pixel >> 16 & 0xFF) > 50 && (pixel >> 8 & 0xFF) > 50 && !(pixel & 0xFF);
            }));
            GetOpen<ui::OS_Dialog>().OnCloseButton();
        }});
    }
}

TEST_F(WelcomeTest, EndsWithWhatPeopleChoose)
{
    // Each case needs its own screen, as its last step ends it. The first Escape has to do
    // nothing: if it closed the screen, the result would not be kHelp from the second one with
    // Shift.
    struct {
        char const* name;
        std::vector<std::function<void()>> steps;
        long result;
    } const cases[] = {
        {"an action", {[this] { Press(L"New"); }}, kNew},
        {"another one", {[this] { Press(L"Open"); }}, kOpen},
        {"by Tab and Return", {[this] { desk.Press(VK_TAB); }, [this] { desk.Press(VK_RETURN); }},
            kNew},
        {"a key", {[this] { desk.Press(VK_F1, {VK_SHIFT}); }}, kHelp},
        {"Escape stays, unless it is a command",
            {[this] { desk.Press(VK_ESCAPE); }, [this] { desk.Press(VK_ESCAPE, {VK_SHIFT}); }},
            kHelp},
        {"the close box", {[this] { desk.Press(VK_F4, {VK_MENU}); }}, 0},
        {"the program", {[] { ZYLWelcomeDlog::TerminateRunningWelcomeScreen(7); }}, 7},
    };
    for (auto const version : {kWelcomeTiles, kWelcomeRows}) {
        for (auto const& c : cases) {
            SCOPED_TRACE(c.name);
            auto const welcome = Make(version);
            // Both keys are bound with Shift only, so the plain Escape of the cases above is no
            // command.
            for (auto const key : {ui::kKeyCodeF1, ui::kKeyCodeEsc})
                welcome->AddKeyCommand(kHelp, key, ui::KeyboardEvent::kActionKeyDown,
                    Flags<unsigned char>(ui::kModKeyShift));
            EXPECT_EQ(Run(*welcome, c.steps), c.result);
            // The screen has to be unregistered however it was ended, by a button, a key, the
            // close box or the program.
            EXPECT_FALSE(ZYLWelcomeDlog::WelcomeScreenIsRunning());
            EXPECT_EQ(GetActiveWindow(), window.GetPlatformWindow());
            // The dialog is gone by now, but the object can still be used. Adding a button must
            // not need the open dialog.
            welcome->AddActionBtn(L"Late", L"", kNew, L"", kWelcomeLeft);
        }
    }
}

TEST_F(WelcomeTest, ListsTheLatestRecentFilesOnly)
{
    auto const welcome = Make();
    welcome->SetMRUList({{L"/old", L"Old"}}, kRecent, drawbot::kTruncatePathEllipsis);
    // Replaces the first list rather than adding to it, so "B" is the second entry and not the
    // third.
    welcome->SetMRUList({{L"/a", L"A"}, {L"/b", L"B"}}, kRecent, drawbot::kTruncatePathEllipsis);
    UTF16String path = L"none";
    // All entries share the one command kRecent; which of them was chosen is known only from the
    // path asked for next.
    EXPECT_EQ(Run(*welcome, {[this] { Press(L"B"); }}), kRecent);
    welcome->GetSelectedMRUItem(path);
    EXPECT_EQ(path, L"/b");

    auto const other = Make();
    other->SetMRUList({{L"/a", L"A"}}, kRecent, drawbot::kTruncatePathEllipsis);
    EXPECT_EQ(Run(*other, {[this] { Press(L"Exit"); }}), kExit);
    // Stands for a value of the caller, which has to stay as it is when the screen ended without a
    // recent file.
    path = L"none";
    other->GetSelectedMRUItem(path);
    EXPECT_EQ(path, L"none");
}

TEST_F(WelcomeTest, TextsHaveRoomWhenTheScaleChanges)
{
    auto const setScale = [&](float scale) { manager.SetScaleMatrix({{0, 0}, {scale, scale}}); };
    // Makes and opens the screen at one scale, changes to 1 while it is open and then measures.
    // With 1 from the start nothing changes, which gives the widths to compare with. Text measured
    // at 2 and not measured again could end up with too little room or too much.
    auto const getWidths = [&](float before) {
        setScale(before);
        auto const welcome = Make();
        welcome->AddCheckbox(L"Show at start", true, OnMessage("changed"), L"");
        welcome->SetMRUList(
            {{L"/a", L"Interview with the team"}}, kRecent, drawbot::kTruncatePathEllipsis);
        std::vector<float> widths;
        Run(*welcome, {[&] {
            setScale(1);
            auto& dialog = GetOpen<ui::OS_Dialog>();
            // Reads the widths within the step, as the views go away with the dialog.
            widths = {FindView<controls::UI_Checkbox>(dialog)->UI_GetLocalRectF(false).Width(),
                FindView<controls::UI_HotTextButton>(dialog)->UI_GetLocalRectF(false).Width()};
            dialog.OnCloseButton();
        }});
        return widths;
    };
    EXPECT_EQ(getWidths(2), getWidths(1));
}

TEST_F(WelcomeTest, ItsBrightnessLeavesTheThemeOfTheProgramAlone)
{
    ui::Theme::Get().SetColor(ui::kColorWindow, {0.2f, 0.3f, 0.4f, 1});
    // Reads the colour back from the theme and compares it with that later, so the test doesn't
    // depend on how the theme stores the numbers.
    auto const before = ui::Theme::Get().GetColor(ui::kColorWindow);
    ZYLWelcomeDlog welcome(&pictures, &window, L"", L"Top", L"Top", L"", L"", kWelcomeTiles, L"",
        L"", /*brightness=*/0.9f);
    Run(welcome, {[this] {
        auto& dialog = GetOpen<ui::OS_Dialog>();
        desk.GetScreenshot(dialog.GetPlatformWindow());
        // The screen's own views must have a theme with the brightness asked for, while the shared
        // theme keeps its window colour.
        EXPECT_FLOAT_EQ(dialog.GetViewContainer()->UI_GetCurrentTheme()->GetBrightness(), 0.9f);
        dialog.OnCloseButton();
    }});
    EXPECT_EQ(ui::Theme::Get().GetColor(ui::kColorWindow), before);
}

} // namespace
} // namespace zylui::sharedui
