#include "support/FindView.h"
#include "support/ProgressTest.h"
#include "zylcore/text/Convert.h"
#include "zylui/controls/UI_PictureButton.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/meters/UI_ProgressBar.h"
#include "zylui/progress/ProgressCategoryContainerViewController.h"

#include <random>
#include <thread>

namespace zylui::utility {
namespace {

using controls::TreeRowP;
using controls::UI_MultiColumnTree;
using zylcore::utility::UTF16to8;

// The panel of a host, as people read it
class ProgressPanelTest : public ProgressTest {
protected:
    using Panel = ProgressCategoryContainerViewController;

    ProgressPanelTest() { Open(); }

    void Open(UTF16String const& infoText = L"")
    {
        panel = boost::make_shared<Panel>(manager.GetOSDrawSupplier(), infoText);
        panel->AttachProgressCategoryContainerTree(content);
        desk.Run();
    }
    void Close()
    {
        panel.reset();
        content->ChildRemove(*content->ChildBegin());
    }

    // A line for each row: its title, what is painted as its state and the controls there
    static std::string AsText(UI_MultiColumnTree const& tree, std::string const& indent = "")
    {
        std::string text;
        for (TreeRowP const& row : tree.GetOpenedRows()) {
            text += indent + UTF16to8(tree.GetAccessibleCellData(row, 0)) + ':';
            UTF16String const painted = tree.GetAccessibleCellData(row, 1);
            if (!painted.empty())
                text += ' ' + UTF16to8(painted);
            if (auto const cell = row->GetCellView(1))
                text += GetControls(*cell);
            text += '\n';
            if (auto const child = row->GetCustomChild())
                text += AsText(*FindView<UI_MultiColumnTree>(*child), indent + "  ");
        }
        return text;
    }
    std::string GetText()
    {
        desk.Run();
        return AsText(*FindView<UI_MultiColumnTree>(*content));
    }
    auto GetPicture()
    {
        desk.Advance(250); // then the last report shows
        return desk.GetScreenshot(window.GetPlatformWindow()).pixels;
    }

    // The first button of that name
    void Press(UTF16String const& name)
    {
        desk.Run();
        auto* const button = FindView<controls::UI_PictureButton>(*content,
            [&](auto& shown) { return shown.UI_IsShown() && shown.UI_GetToolTip() == name; });
        ASSERT_TRUE(button);
        Click(*button);
    }

    static std::string GetControls(ui::UI_SubView& cell)
    {
        std::string text;
        for (std::size_t i = 0; i < cell.ChildSize(); ++i) {
            auto const child = cell.ChildGet(i);
            if (!child->UI_IsShown())
                continue;
            if (auto const* const label = dynamic_cast<controls::UI_StaticText*>(child.get()))
                text += ' ' + UTF16to8(label->GetValue());
            else if (auto const* const bar = dynamic_cast<controls::UI_ProgressBar*>(child.get()))
                text += " [" + std::to_string(bar->GetAmount()) + ']';
            else
                text += " (" + UTF16to8(child->UI_GetToolTip()) + ')';
        }
        return text;
    }

    boost::shared_ptr<Panel> panel;
};

TEST_F(ProgressPanelTest, FollowsAJobFromItsStartToItsEnd)
{
    EXPECT_EQ(GetText(), "Rendering:\n  Scene 1: Waiting...\n");
    item->SetProgress(0, 200, L"Frame 0");
    desk.Advance(1000);
    item->SetProgress(50, 200, L"Frame 50");
    EXPECT_EQ(GetText(), "Rendering: 00:03 [25] 25%\n  Scene 1: [25]\n");
    desk.Advance(1000);
    item->SetProgress(200, 200, L"");
    EXPECT_EQ(GetText(), "Rendering:\n  Scene 1: Complete\n");
    item->SetProgress(50, 200, L""); // a second pass
    desk.Advance(1000);
    EXPECT_EQ(GetText(), "Rendering: 00:07 [25] 25%\n  Scene 1: [25]\n");
    container.RemoveProgressItem(item);
    EXPECT_EQ(GetText(), "Rendering:\n");
    container.RemoveProgressCategory(category);
    EXPECT_EQ(GetText(), "");
}

// Which has no supplier yet, and which nobody holds
TEST_F(ProgressPanelTest, MayBeMadeInTheConstructorOfItsView)
{
    struct JobsView : ui::UI_SubView {
        JobsView() { panel->AttachProgressCategoryContainerTree(this); }
        boost::shared_ptr<Panel> const panel = boost::make_shared<Panel>(UI_GetDrawSupplier(), L"");
    };
    Close();
    auto const view = Show(new JobsView, {0, 0, 400, 300});
    view->panel->UpdateSize({0, 0, 400, 300});
    EXPECT_EQ(GetText(), "Rendering:\n  Scene 1: Waiting...\n");
}

TEST_F(ProgressPanelTest, ShowsTheLastOfManyReportsInTime)
{
    for (float value = 1; value <= 50; ++value)
        item->SetProgress(value, 100, L"");
    EXPECT_EQ(GetText(), "Rendering: 00:00 [50] 50%\n  Scene 1: [50]\n");
    item->SetProgress(60, 100, L"");
    item->SetProgress(70, 100, L"");
    EXPECT_EQ(GetText(), "Rendering: 00:00 [50] 50%\n  Scene 1: [50]\n");
    desk.Advance(250);
    EXPECT_EQ(GetText(), "Rendering: 00:00 [70] 70%\n  Scene 1: [70]\n");

    boost::intrusive_ptr<ui::UI_Node> const view = content->ChildGet(0);
    item->SetProgress(80, 100, L"");
    desk.Run();
    content->ChildRemove(view); // a panel behind another one
    item->SetProgress(90, 100, L"");
    desk.Advance(1000);
    content->ChildPushBack(view);
    desk.Advance(250);
    EXPECT_EQ(GetText(), "Rendering: 00:00 [90] 90%\n  Scene 1: [90]\n");
}

TEST_F(ProgressPanelTest, LeavesNothingOfTheEndWhenAJobStartsAgain)
{
    item->SetProgressItemCancelationNotificationFxn([](auto) { return true; });
    item->SetProgress(100, 100, UTF16String(99, L'g'));
    auto const atEnd = GetPicture();
    item->SetProgress(50, 100, L"");
    auto const again = GetPicture();
    EXPECT_NE(again, atEnd);
    content->UI_InvalidateAll();
    EXPECT_EQ(GetPicture(), again);
}

TEST_F(ProgressPanelTest, SumsUpTheJobsThatRun)
{
    auto const add = [&](float value, float maximum, ProgressItem::ProgressState state) {
        auto const job = category->CreateProgressItem(L"");
        job->SetProgressState(state);
        job->SetProgress(value, maximum, L"");
    };
    item->SetProgress(60, 100, L"");
    add(20, 100, ProgressItem::kProgressStateRunning);
    add(90, 100, ProgressItem::kProgressStatePaused);
    add(100, 100, ProgressItem::kProgressStateNone);
    desk.Advance(10000);
    item->SetStatusMessage(L"Frame 60");
    EXPECT_THAT(GetText(), testing::StartsWith("Rendering: 00:40 [40] 40%\n"));
}

TEST_F(ProgressPanelTest, TakesWhateverNumbersAHostReports)
{
    constexpr auto kHours = 3600 * 1000;
    struct {
        char const* name;
        float value, maximum;
        int milliseconds;
        char const* text;
    } const cases[] = {
        {"the first byte of a large file", 1, 1e12f, 60000, "Rendering: 999h:00 [0] 0%\n"},
        {"a long job", 50, 100, 3725000, "Rendering: 01h:02 [50] 50%\n"},
        {"more than all", 150, 100, kHours, "Rendering:\n"},
        {"less than nothing", -1, 100, 1000, "Rendering: 01:39 [0] 0%\n"},
        {"no number", std::numeric_limits<float>::quiet_NaN(), 100, 1000,
            "Rendering: 01:39 [0] 0%\n"},
        {"no total", 5, 0, 1000, "Rendering: 01:39 [0] 0%\n"},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        container.RemoveProgressItem(item);
        item = category->CreateProgressItem(L"");
        item->SetProgress(0, 1, L"");
        desk.Advance(c.milliseconds);
        item->SetProgress(c.value, c.maximum, L"");
        EXPECT_THAT(GetText(), testing::StartsWith(c.text));
    }
}

// Stripes run over the bar as long as it shows, and no longer.
TEST_F(ProgressPanelTest, SaysWhenNobodyKnowsTheTotal)
{
    item->SetProgress(0, 0, L"");
    GetText();
    auto const cell = FindView<controls::UI_ProgressBar>(*content, [&](auto const& bar) {
        return bar.UI_GetParentNode()->ChildSize() == 2; // without the texts of the summary
    });
    ASSERT_TRUE(cell);
    for (auto const& [value, isUnknown] : {std::pair(0.f, false), {5.f, true}, {6.f, true}}) {
        item->SetProgress(value, 0, L"");
        desk.Advance(250);
        EXPECT_EQ(cell->IsValueUnknown(), isUnknown);
    }
    item->SetProgressState(ProgressItem::kProgressStatePaused);
    item->SetStatusMessage(L"");
    desk.Advance(250);
    EXPECT_FALSE(cell->IsValueUnknown());
}

TEST_F(ProgressPanelTest, PausesAsTheHostAnswers)
{
    using Item = ProgressItem;
    Item::ProgressState answer = Item::kProgressStatePaused;
    int asked = 0;
    item->SetProgressItemPauseResumeNotificationFxn([&](auto, Item::ProgressState& state) {
        ++asked;
        state = answer;
    });
    item->SetProgress(50, 100, L"Frame 50");
    struct {
        char const* name;
        Item::ProgressState answer;
        char const* text;
    } const cases[] = {
        {"goes on", Item::kProgressStateRunning, "Scene 1: [50] (Pause/Resume)"},
        {"pauses", Item::kProgressStatePaused, "Scene 1: Paused... (Pause/Resume)"},
        {"stays paused", Item::kProgressStatePaused, "Scene 1: Paused... (Pause/Resume)"},
        {"resumes", Item::kProgressStateRunning, "Scene 1: [50] (Pause/Resume)"},
        {"pauses again", Item::kProgressStatePaused, "Scene 1: Paused... (Pause/Resume)"},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        answer = c.answer;
        asked = 0;
        Press(L"Pause/Resume");
        EXPECT_EQ(asked, 1);
        EXPECT_EQ(item->GetProgressState(), c.answer);
        EXPECT_THAT(GetText(), testing::HasSubstr(c.text));
    }

    item->SetProgressState(Item::kProgressStateRunning); // the host by itself
    item->SetProgress(60, 100, L"");
    desk.Advance(250);
    EXPECT_THAT(GetText(), testing::HasSubstr("Scene 1: [60] (Pause/Resume)"));

    item->SetProgressItemPauseResumeNotificationFxn({}); // it can no longer be paused
    Press(L"Pause/Resume");
    EXPECT_THAT(GetText(), testing::HasSubstr("Scene 1: [60]"));
}

// A host with rows of his own, who doesn't tell the item that his job pauses
TEST_F(ProgressPanelTest, ARowStaysPausedWhateverTheJobReports)
{
    Close();
    auto const cell = Show(new ui::UI_SubView, {0, 0, 300, 20});
    auto const row = boost::make_shared<ProgressItemViewController>(manager.GetOSDrawSupplier());
    item->SetProgressItemChangedNotificationFxn(
        Callback([weakRow = boost::weak_ptr<ProgressItemViewController>(row)](
                     auto const& job, UTF16String const& status) {
            ProgressItemViewController::WeakRefToStrongRef_OnProgressValueChanged(
                weakRow, job, status);
        }));
    std::vector<ProgressItem::ProgressState> asked;
    row->AttachProgressItemControls(
        cell, {}, [&](auto, auto& state) { asked.push_back(state); }, 0, 0,
        ProgressItem::kProgressStateNone, L"");
    auto const report = [&](float value) {
        item->SetProgress(value, 100, L"");
        desk.Advance(250);
        return GetControls(*cell);
    };

    EXPECT_EQ(report(20), " [20] (Pause/Resume)");
    Press(L"Pause/Resume");
    EXPECT_EQ(report(21), " Paused... (Pause/Resume)"); // the end of a step
    Press(L"Pause/Resume");
    EXPECT_EQ(report(22), " [22] (Pause/Resume)");
    EXPECT_THAT(asked,
        testing::ElementsAre(
            ProgressItem::kProgressStatePaused, ProgressItem::kProgressStateRunning));

    Press(L"Pause/Resume");
    EXPECT_EQ(report(100), " Complete (Pause/Resume)");
}

// Such as one in another window
TEST_F(ProgressPanelTest, SaysOfAPausedJobWhatEveryOtherPanelSays)
{
    auto const place = Show(new ui::UI_SubView, {0, 0, 400, 300});
    auto const other = boost::make_shared<Panel>(manager.GetOSDrawSupplier(), L"");
    auto const openOther = [&] {
        other->AttachProgressCategoryContainerTree(place);
        desk.Advance(250);
        return AsText(*FindView<UI_MultiColumnTree>(*place));
    };
    item->SetProgressItemPauseResumeNotificationFxn([](auto, auto&) {});
    item->SetProgress(50, 100, L"Frame 50");
    desk.Run();
    auto paused = ProgressItem::kProgressStatePaused;
    item->DoPauseOrResumeProgress(paused); // as "Pause all" of a host does
    desk.Advance(250);
    EXPECT_EQ(GetText(), "Rendering:\n  Scene 1: Paused... (Pause/Resume)\n");
    EXPECT_EQ(openOther(), GetText());
    EXPECT_EQ(item->GetStatusMessage(), L"Frame 50"); // a host may show that elsewhere
    item->SetProgress(51, 100, L"Frame 51"); // the end of a step, which says nothing of the pause
    desk.Advance(250);
    EXPECT_EQ(GetText(), "Rendering:\n  Scene 1: Paused... (Pause/Resume)\n");
    EXPECT_EQ(openOther(), GetText());
    item->SetStatusMessage(L"Waits for the disk");
    desk.Advance(250);
    EXPECT_EQ(GetText(), "Rendering:\n  Scene 1: Waits for the disk (Pause/Resume)\n");
    EXPECT_EQ(openOther(), GetText());
}

TEST_F(ProgressPanelTest, SaysWhyAJobPausesByItself)
{
    item->SetProgressState(ProgressItem::kProgressStatePaused);
    item->SetProgress(50, 100, L"Waits for the network");
    EXPECT_EQ(GetText(), "Rendering:\n  Scene 1: Waits for the network\n");
}

TEST_F(ProgressPanelTest, SaysTheSameOfAJobThatComesIntoViewLater)
{
    using Item = ProgressItem;
    struct {
        Item::ProgressState state;
        wchar_t const* message;
    } const cases[] = {
        {Item::kProgressStateNone, L"Connects"},
        {Item::kProgressStateNone, L"Waits for an answer"},
        {Item::kProgressStateNone, L""},
        {Item::kProgressStateStopped, L"The disk is full."},
        {Item::kProgressStateStopped, L""},
    };
    item->SetProgressItemPauseResumeNotificationFxn([](auto, auto&) {});
    for (auto const& c : cases) {
        item->SetProgressState(c.state);
        item->SetStatusMessage(c.message);
        desk.Advance(250);
        std::string const shown = GetText();
        Close();
        Open();
        EXPECT_EQ(GetText(), shown);
    }
}

// A click would cancel another job.
TEST_F(ProgressPanelTest, RowsStayWhereTheyAreWhenThoseAboveTheViewGo)
{
    for (int i = 0; i < 40; ++i)
        category->CreateProgressItem(std::to_wstring(i));
    desk.Run();
    desk.MoveTo({100, 100});
    for (int const wheel : {-5, -100}) {
        desk.Wheel(wheel);
        auto const& tree = *FindView<UI_MultiColumnTree>(
            *content, [](auto const& shown) { return shown.GetRowHeight() == 18; });
        TreeRowP const last = tree.GetVisibleRows().back();
        auto const getPlace = [&] { return last->GetCellView(0)->UI_LocalToGlobalF({0, 0}).y; };
        float const before = getPlace();
        container.RemoveProgressItem(category->GetProgressItems().front());
        desk.Run();
        EXPECT_EQ(getPlace(), before);
    }
}

// A job that ends leaves it where no key cancels another one.
TEST_F(ProgressPanelTest, TheFocusGoesOnToTheNextJobWhenPeopleCancel)
{
    for (wchar_t const* const name : {L"Scene 2", L"Scene 3"})
        category->CreateProgressItem(UTF16String(name));
    for (auto const& job : category->GetProgressItems()) {
        job->SetProgressItemCancelationNotificationFxn([](auto) { return true; });
        job->SetProgress(50, 100, L"");
    }
    GetPicture();
    desk.Press(VK_TAB);
    for (int i = 0; i < 3; ++i)
        desk.Hold(VK_SPACE); // which repeats
    desk.Release(VK_SPACE);
    GetPicture();
    EXPECT_EQ(category->GetProgressItems().size(), 2u);

    category->GetProgressItems().front()->SetProgress(100, 100, L"");
    GetPicture();
    desk.Press(VK_SPACE);
    EXPECT_EQ(category->GetProgressItems().size(), 2u);
    desk.Press(VK_TAB);
    desk.Press(VK_SPACE);
    EXPECT_EQ(category->GetProgressItems().size(), 1u);
}

TEST_F(ProgressPanelTest, CancelsWhenTheHostAgrees)
{
    bool agrees = false;
    item->SetProgressItemCancelationNotificationFxn([&](auto) { return agrees; });
    item->SetProgress(50, 100, L"");
    Press(L"Cancel");
    EXPECT_EQ(GetText(), "Rendering: 00:00 [50] 50%\n  Scene 1: [50] (Cancel)\n");
    agrees = true;
    Press(L"Cancel");
    EXPECT_EQ(GetText(), "Rendering:\n");
}

// Such as the jobs of one document, in its window alone
TEST_F(ProgressPanelTest, CancelsInACategoryThatOnlyTheHostKnows)
{
    Close();
    boost::intrusive_ptr<ProgressCategory> const own(new ProgressCategory(L"Scene.doc"));
    auto const job = own->CreateProgressItem(L"Save");
    job->SetProgressItemCancelationNotificationFxn([](auto) { return true; });
    auto const jobs =
        boost::make_shared<ProgressCategoryViewController>(manager.GetOSDrawSupplier());
    jobs->AttachProgressItemTree(Show(new ui::UI_SubView, {0, 0, 400, 300}), own);
    Press(L"Cancel");
    EXPECT_THAT(own->GetProgressItems(), testing::IsEmpty());
}

TEST_F(ProgressPanelTest, KeysPauseAndCancel)
{
    item->SetProgressItemCancelationNotificationFxn([](auto) { return true; });
    item->SetProgressItemPauseResumeNotificationFxn([](auto, auto&) {});
    item->SetProgress(50, 100, L"");
    desk.Run();
    desk.Press(VK_TAB);
    desk.Press(VK_SPACE);
    desk.Press(VK_TAB);
    EXPECT_THAT(GetText(), testing::HasSubstr("Scene 1: Paused..."));
    desk.Press(VK_SPACE);
    EXPECT_THAT(category->GetProgressItems(), testing::IsEmpty());
}

// Mostly the host asks a question, and the job goes on while people read it.
TEST_F(ProgressPanelTest, TheJobAndThePanelMayGoBeforeTheHostAnswers)
{
    std::function<void()> const meanwhile[] = {
        [&] { item->SetProgress(100, 100, L""); },
        [&] { container.RemoveProgressItem(item); },
        [&] { container.RemoveProgressCategory(category); },
        [&] { Close(); },
    };
    for (auto const& happens : meanwhile) {
        for (wchar_t const* const button : {L"Cancel", L"Pause/Resume"}) {
            category = container.GetOrCreateProgressCategory(L"Rendering");
            container.RemoveProgressItem(item);
            item = category->CreateProgressItem(L"Scene 1");
            if (!panel)
                Open();
            auto const ask = [&] {
                happens();
                desk.Run();
                return false;
            };
            item->SetProgressItemCancelationNotificationFxn([&](auto) { return ask(); });
            item->SetProgressItemPauseResumeNotificationFxn([&](auto, auto&) { ask(); });
            item->SetProgress(50, 100, L"");
            Press(button);
            if (item->IsComplete()) {
                EXPECT_EQ(GetText(), "Rendering:\n  Scene 1: Complete\n");
            }
        }
    }
}

TEST_F(ProgressPanelTest, AJobThatFailsBeforeTheHostAnswersStaysSo)
{
    item->SetProgressItemPauseResumeNotificationFxn([&](auto, auto&) {
        item->SetProgressState(ProgressItem::kProgressStateStopped);
        item->SetStatusMessage(L"The disk is full.");
        desk.Run();
    });
    item->SetProgress(50, 100, L"");
    Press(L"Pause/Resume");
    EXPECT_EQ(GetText(), "Rendering:\n  Scene 1: The disk is full. (Pause/Resume)\n");
    EXPECT_TRUE(container.HasDoneJobs());
}

TEST_F(ProgressPanelTest, AJobThatStoppedSaysWhyAndCanGoOn)
{
    item->SetProgressItemCancelationNotificationFxn([](auto) { return true; });
    item->SetProgress(50, 100, L"");
    item->SetProgressState(ProgressItem::kProgressStateStopped);
    item->SetStatusMessage(L"The disk is full.");
    EXPECT_EQ(GetText(), "Rendering:\n  Scene 1: The disk is full.\n");

    item->SetProgressItemPauseResumeNotificationFxn([](auto, auto&) {});
    Close();
    Open();
    EXPECT_EQ(GetText(), "Rendering:\n  Scene 1: The disk is full. (Pause/Resume) (Cancel)\n");
    Press(L"Pause/Resume");
    EXPECT_EQ(GetText(), "Rendering: 00:00 [50] 50%\n  Scene 1: [50] (Pause/Resume) (Cancel)\n");
}

TEST_F(ProgressPanelTest, AJobThatIsDoneAndThenStopsIsComplete)
{
    item->SetProgressItemPauseResumeNotificationFxn([](auto, auto&) {});
    item->SetProgress(100, 100, L"");
    for (char const* const when : {"before the panel hears of it", "afterwards"}) {
        SCOPED_TRACE(when);
        item->SetProgressState(ProgressItem::kProgressStateStopped); // which tells nobody
        EXPECT_EQ(GetText(), "Rendering:\n  Scene 1: Complete\n");
        item->SetProgressState(ProgressItem::kProgressStateRunning);
        item->SetProgress(100, 100, L"");
        desk.Run();
    }
}

// Down to nothing and open again, with a job that came meanwhile
TEST_F(ProgressPanelTest, FindsItsLayoutAgain)
{
    item->SetProgress(50, 100, L"");
    for (auto const& job : {item, category->CreateProgressItem(L"Scene 2")}) {
        job->SetProgressItemCancelationNotificationFxn([](auto) { return true; });
        job->SetProgress(50, 100, L"");
    }
    Close();
    Open();
    auto const before = GetPicture();
    for (float const width : {300.f, 150.f, 10.f, 0.f}) {
        panel->UpdateSize({0, 0, width, 300});
        panel->UpdateSize({0, 0, width, width});
        desk.Run();
    }
    Close();
    content->UI_SetLocalRectF({0, 0, 20, 20});
    Open();
    content->UI_SetLocalRectF({0, 0, 400, 300});
    panel->UpdateSize({0, 0, 400, 300});
    EXPECT_EQ(GetPicture(), before);
}

TEST_F(ProgressPanelTest, SharesItsHeightAmongTheCategories)
{
    auto const getHeights = [&] {
        std::vector<float> heights;
        for (TreeRowP const& row : FindView<UI_MultiColumnTree>(*content)->GetVisibleRows())
            heights.push_back(row->GetCustomChild()->UI_GetLocalRectF(true).Height());
        return heights;
    };
    panel->UpdateSize({0, 0, 400, 400});
    desk.Run();
    EXPECT_THAT(getHeights(), testing::ElementsAre(373)); // and no bar to scroll it by a line
    container.GetOrCreateProgressCategory(L"Uploads");
    desk.Run();
    EXPECT_THAT(getHeights(), testing::ElementsAre(173, 173));
    container.GetOrCreateProgressCategory(L"Downloads");
    desk.Run();
    EXPECT_THAT(getHeights(), testing::ElementsAre(138, 138, 138));
}

TEST_F(ProgressPanelTest, SaysWhatItIsForWhileThereAreNoJobs)
{
    auto const withJob = GetPicture();
    Close();
    Open(L"Exports appear here.");
    EXPECT_EQ(GetPicture(), withJob);
    container.RemoveProgressItem(item);
    auto const text = GetPicture();
    EXPECT_NE(text, withJob);
    container.RemoveProgressCategory(category);
    EXPECT_EQ(GetPicture(), text);
    category = container.GetOrCreateProgressCategory(L"Rendering");
    EXPECT_EQ(GetPicture(), text);
    category->CreateProgressItem(L"Scene 1");
    EXPECT_EQ(GetPicture(), withJob);
}

// Makes jobs, reports, ends them and clears up, as any part of a host does
class Worker {
public:
    explicit Worker(unsigned seed)
        : mRandom(seed)
    {
    }

    void Work()
    {
        auto& container = ProgressCategoryContainer::GetInstance();
        constexpr wchar_t const* kTitles[] = {L"Exports", L"Uploads", L"Backups"};
        auto const category = container.GetOrCreateProgressCategory(UTF16String(kTitles[Roll(3)]));
        if (!mItem || Roll(4) == 0) {
            mItem = category->CreateProgressItem(std::to_wstring(Roll(1000)));
            mItem->SetProgressItemCancelationNotificationFxn([](auto) { return true; });
            mItem->SetProgressItemPauseResumeNotificationFxn([](auto, auto&) {});
        }
        mItem->SetProgress(static_cast<float>(Roll(10)), 9, L"");
        if (Roll(8) == 0)
            mItem->SetProgressState(static_cast<ProgressItem::ProgressState>(Roll(4)));
        if (Roll(8) == 0)
            container.RemoveProgressItem(mItem);
        if (Roll(20) == 0)
            container.RemoveDoneJobs();
        if (Roll(40) == 0)
            container.RemoveProgressCategory(category);
    }

private:
    int Roll(int sides) { return static_cast<int>(mRandom() % static_cast<unsigned>(sides)); }

    std::mt19937 mRandom;
    boost::intrusive_ptr<ProgressItem> mItem;
};

TEST_F(ProgressPanelTest, AgreesWithTheJobsOfManyThreads)
{
    auto const getShown = [&] {
        std::vector<UTF16String> titles;
        panel->UpdateSize({0, 0, 400, 2000}); // so that all categories are in view
        desk.Run();
        for (TreeRowP const& row : FindView<UI_MultiColumnTree>(*content)->GetOpenedRows()) {
            auto const& jobs = *FindView<UI_MultiColumnTree>(*row->GetCustomChild());
            titles.push_back(L"Category");
            for (TreeRowP const& job : jobs.GetOpenedRows())
                titles.push_back(jobs.GetAccessibleCellData(job, 0));
        }
        return titles;
    };
    auto const getExpected = [&] {
        std::vector<UTF16String> titles;
        for (auto const& present : container.GetProgressCategories()) {
            titles.push_back(L"Category");
            for (auto const& job : present->GetProgressItems())
                titles.push_back(job->GetTitle());
        }
        return titles;
    };

    for (unsigned round = 0; round < 10; ++round) {
        std::vector<std::thread> threads;
        for (unsigned i = 0; i < 8; ++i) {
            threads.emplace_back([seed = round * 8 + i] {
                Worker worker(seed);
                for (int step = 0; step < 100; ++step)
                    worker.Work();
            });
        }
        desk.MoveTo({200, 200});
        desk.Wheel(-3);
        desk.Click({385, 60}); // where the first job has a button
        Close();
        desk.Advance(100);
        Open();
        panel->UpdateSize({0, 0, 400, 100});
        desk.Wheel(2);
        for (auto& thread : threads)
            thread.join();
        desk.Advance(250);
        EXPECT_EQ(getShown(), getExpected());
    }
}

} // namespace
} // namespace zylui::utility
