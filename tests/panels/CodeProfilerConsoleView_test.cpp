/*
 * Checks the panel that lists measured code and lets people start, stop and reset the measuring.
 * The panel follows the shared profiler manager by refreshing from time to time, so a test changes
 * the manager or a log, lets time pass in GetColumn and then reads the children by index. Columns
 * are children 0 to 5, followed by the start button, the reset button, the text of the volume and
 * its slider.
 */
#include "support/ControlTest.h"
#include "zylcore/tracing/CodeProfiler.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/panels/CodeProfilerConsoleView.h"
#include "zylui/sliders/UI_Slider.h"

namespace zylui::sharedui {
namespace {

using testing::HasSubstr;
using testing::Not;
using zylcore::debug::CodeProfilerManager;

class CodeProfilerConsoleViewTest : public controls::ControlTest {
protected:
    CodeProfilerConsoleViewTest()
    {
        // The manager is shared between tests, and runs from an earlier one would spoil the
        // counts.
        log->ClearAllData();
        view->UI_Show(true); // before it is in a window
        view->UI_SetLocalRectF({0, 0, 400, 300});
        content->ChildPushBack(view);
        desk.Run();
    }
    ~CodeProfilerConsoleViewTest() override
    {
        // Both settings belong to the manager and would reach the next test. ArrowsChangeTheVolume
        // counts on starting at 1.
        CodeProfilerManager::Get().SetIsConditionalProfiling(false);
        CodeProfilerManager::Get().SetProfilingVolume(1);
    }

    // The profiler object ends with the function, which makes one very short run, counted while
    // profiling is on.
    void Measure() { zylcore::debug::CodeProfiler const measured(log); }
    UTF16String GetColumn(std::size_t column)
    {
        // Gives the panel time to refresh, as it does not show a change at once.
        desk.Advance(200);
        return view->ChildGetAs<controls::UI_StaticText>(column, false)->GetValue();
    }

    // The 7 is the volume from which this log is shown; at 6 its line is missing.
    zylcore::debug::ProfileDataLog* const log =
        CodeProfilerManager::Get().CreateNewProfileDataLog("Tile", 7);
    boost::intrusive_ptr<CodeProfilerConsoleView> const view{new CodeProfilerConsoleView};
};

TEST_F(CodeProfilerConsoleViewTest, ShowsWhatWasMeasured)
{
    auto& button = *view->ChildGetAs<controls::UI_TextButton>(6, false);
    CodeProfilerManager::Get().SetProfilingVolume(7);
    Measure();
    EXPECT_EQ(GetColumn(1), L"calls\r\n0\r\n");
    EXPECT_EQ(view->ChildGetAs<controls::UI_StaticText>(8, false)->GetValue(), L"Volume: 7");
    EXPECT_EQ(view->ChildGetAs<controls::UI_Slider>(9, false)->GetValue(), 7);
    EXPECT_EQ(button.GetText(), L"start profiling");
    Click(button);
    EXPECT_EQ(button.GetText(), L"stop profiling");
    Measure();
    EXPECT_EQ(GetColumn(1), L"calls\r\n1\r\n");
    // Drops the run that was really timed, so that the figures are exact. Runs are given in
    // seconds and shown in milliseconds: 0.02 and 0.04 make a total of 60.00 and an average of
    // 30.00.
    log->ClearAllData();
    log->AddRun(0.02);
    log->AddRun(0.04);
    wchar_t const* const expected[] = {L"profile id\r\nTile\r\n", L"calls\r\n2\r\n",
        L"total time\r\n60.00\r\n", L"average\r\n30.00\r\n", L"max\r\n40.00\r\n",
        L"min\r\n20.00\r\n"};
    for (std::size_t i = 0; i < std::size(expected); ++i)
        EXPECT_EQ(GetColumn(i), expected[i]);
    Click(*view->ChildGet(7)); // resets
    EXPECT_EQ(GetColumn(1), L"calls\r\n0\r\n");
    CodeProfilerManager::Get().SetIsConditionalProfiling(false);
    // Called for the time it lets pass, after which the button has its new text.
    GetColumn(1);
    EXPECT_EQ(button.GetText(), L"start profiling");
}

TEST_F(CodeProfilerConsoleViewTest, TheVolumeDecidesWhatIsMeasuredAndShown)
{
    auto& slider = *view->ChildGetAs<controls::UI_Slider>(9, false);
    auto const width = slider.UI_GetLocalRectF(false).Width();
    // The click gives the slider the focus, and End then takes it to its highest volume.
    Click(slider, {width - 2, 5});
    desk.Press(VK_END);
    EXPECT_THAT(GetColumn(0), HasSubstr(L"Tile"));
    EXPECT_GE(CodeProfilerManager::Get().GetProfilingVolume(), 7);
    EXPECT_EQ(view->ChildGetAs<controls::UI_StaticText>(8, false)->GetValue(),
        L"Volume: " + std::to_wstring(CodeProfilerManager::Get().GetProfilingVolume()));
    CodeProfilerManager::Get().SetProfilingVolume(6);
    EXPECT_THAT(GetColumn(0), Not(HasSubstr(L"Tile")));
}

TEST_F(CodeProfilerConsoleViewTest, ArrowsChangeTheVolume)
{
    view->ChildGet(9)->UI_GainKeyboardFocus(ui::kFocusRestored);
    desk.Press(VK_RIGHT);
    desk.Press(VK_RIGHT);
    desk.Press(VK_LEFT);
    // From 1, two steps up and one down.
    EXPECT_EQ(CodeProfilerManager::Get().GetProfilingVolume(), 2);
}

TEST_F(CodeProfilerConsoleViewTest, HiddenItRefreshesNothing)
{
    // Hiding the parent has to stop the refreshing just as hiding the panel does.
    for (ui::UI_Node* const hidden :
        {static_cast<ui::UI_Node*>(view.get()), content->GetAsANode()}) {
        CodeProfilerManager::Get().SetProfilingVolume(6);
        // Lets the panel take in volume 6 before it is hidden, or the later check would see an
        // older state.
        desk.Advance(200);
        hidden->UI_Show(false);
        CodeProfilerManager::Get().SetProfilingVolume(7);
        EXPECT_THAT(GetColumn(0), Not(HasSubstr(L"Tile")));
        hidden->UI_Show(true);
        EXPECT_THAT(GetColumn(0), HasSubstr(L"Tile"));
    }
}

// The columns are texts of their own.
TEST_F(CodeProfilerConsoleViewTest, EachCodeHasALineOfItsOwn)
{
    CodeProfilerManager::Get().SetProfilingVolume(7);
    // Three hours are 10,800,000 ms. With the long name below, this tests whether an entry too
    // wide for its column breaks into a second line and pushes down the ones after it.
    log->AddRun(3 * 60 * 60);
    CodeProfilerManager::Get().CreateNewProfileDataLog("Draw all of the tiles", 1);
    CodeProfilerManager::Get().CreateNewProfileDataLog("Zoom", 1);
    for (float const width : {500, 400, 380, 300}) {
        view->UI_SetLocalRectF({0, 0, width, 300});
        desk.Advance(200);
        auto const shown = desk.GetScreenshot(window.GetPlatformWindow());
        auto const findLastLine = [&](ui::UI_Node const& column) {
            RectT<float> const frame = column.UI_GetLocalRectF(true);
            // Searches upwards for the lowest row with a dark pixel, which is the foot of the
            // column's last line.
            for (int y = 299; y > 0; --y) {
                for (int x = int(frame.Left()); x < std::min(400, int(frame.Right())); ++x) {
                    if ((shown.At(x, y) & 0xFF) < 100)
                        return y;
                }
            }
            return 0;
        };
        int const last = findLastLine(*view->ChildGet(1));
        // The tolerance of 4 pixels leaves room for letters that reach below the line, but not for
        // a whole extra line.
        for (std::size_t const column : {0, 2, 3, 4})
            EXPECT_NEAR(findLastLine(*view->ChildGet(column)), last, 4) << width << ", " << column;
    }
}

} // namespace
} // namespace zylui::sharedui
