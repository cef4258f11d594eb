/*
 * Shows background jobs and a panel that lists them. The buttons start detached threads that only
 * sleep and count, and each thread reports to an item in a container shared by the whole program.
 * The page adds a few items that stand still, one for each look. Items stay in the container when
 * the page is closed, and a job needs nothing from the page to go on.
 */
#include "Gallery.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/progress/ProgressCategoryContainerViewController.h"
#include "zylui/ui/UI_NodeManager.h"

#include <atomic>
#include <chrono>
#include <memory>
#include <thread>

namespace gallery {

using namespace zylui;
using namespace zylui::controls;
using utility::ProgressCategoryContainer;
using utility::ProgressItem;

namespace {

struct Job {
    wchar_t const* name;
    // The thread makes as many turns as there are steps, and the total is what it reports as the
    // end. Search makes 200 turns and reports a total of 0.
    float steps, total; // without a total, nobody knows how far it is
    // The sleep before each step. Render takes 300 steps of 50 milliseconds, so about 15 seconds.
    std::chrono::microseconds pace;
    bool canBePaused, canBeCanceled;
    // The job gives up at this step before reporting it, so Upload gets to 59 of 100. Steps count
    // from 1, so 0 means that it does not fail.
    float failsAt = 0;
};

// On a thread of its own. It goes on when the page is closed.
void Start(Job const& job)
{
    auto const item = ProgressCategoryContainer::GetInstance()
                          .GetOrCreateProgressCategory(L"On threads")
                          ->CreateProgressItem(UTF16String(job.name));
    // Both the item's callback and the thread hold this flag, so it lasts as long as either needs
    // it. It is atomic because they may use it on different threads.
    auto const isCanceled = std::make_shared<std::atomic<bool>>(false);
    // The assignment is also the answer. A job that refuses stores false and returns false, and
    // its thread goes on.
    item->SetProgressItemCancelationNotificationFxn(
        [=](auto const&) { return *isCanceled = job.canBeCanceled; });
    // The callback has nothing to do, as the thread reads the paused state from the item itself.
    if (job.canBePaused)
        item->SetProgressItemPauseResumeNotificationFxn([](auto const&, auto&) {});

    // Copies the job, the item and the flag, so the thread does not depend on the caller's Job or
    // on the page.
    std::thread([=] {
        // A cancelled job does not count as paused, or its thread could wait on without seeing
        // that it should end.
        auto const isPaused = [&] {
            return !*isCanceled && item->GetProgressState() == ProgressItem::kProgressStatePaused;
        };
        for (float step = 1; step <= job.steps && !*isCanceled; ++step) {
            // Sleeps once for each step and then again while the job is paused, so the step is not
            // lost but reported after the pause.
            do
                std::this_thread::sleep_for(job.pace);
            while (isPaused());
            if (step == job.failsAt)
                break;
            item->SetProgress(step, job.total, L"");
        }
        // A job that is complete keeps its state. Without this return it would be marked as
        // stopped as well.
        if (item->IsComplete())
            return;
        item->SetProgressState(ProgressItem::kProgressStateStopped);
        item->SetStatusMessage(job.failsAt > 0 ? L"The disk is full." : L"");
    }).detach();
}

// Jobs that stand still
void ShowExamples()
{
    auto const exports =
        ProgressCategoryContainer::GetInstance().GetOrCreateProgressCategory(L"Exports");
    // The category is the same one on each visit, so without this check the examples would be
    // added again every time.
    if (!exports->GetProgressItems().empty())
        return; // the page was open before
    struct {
        wchar_t const* name;
        float value;
        ProgressItem::ProgressState state;
        wchar_t const* status;
    } const examples[] = {
        {L"Trailer", 100, ProgressItem::kProgressStateNone, L"Exported to the desktop"},
        {L"Feature film", 64, ProgressItem::kProgressStateRunning, L""},
        {L"Credits", 20, ProgressItem::kProgressStatePaused, L""},
        {L"Poster", 0, ProgressItem::kProgressStateNone, L""},
    };
    for (auto const& example : examples) {
        auto const item = exports->CreateProgressItem(UTF16String(example.name));
        item->SetProgressItemCancelationNotificationFxn([](auto const&) { return true; });
        item->SetProgressItemPauseResumeNotificationFxn([](auto const&, auto&) {});
        item->SetProgressState(example.state);
        if (example.value > 0) // or it has not begun
            item->SetProgress(example.value, 100, example.status);
    }
}

// The panel with all jobs, as large as this view
class JobsView : public ui::UI_SubView {
public:
    void Open() { mPanel->AttachProgressCategoryContainerTree(this); }

protected:
    void UI_SizeChanged(RectT<float> const& bounds) override
    {
        ui::UI_SubView::UI_SizeChanged(bounds);
        // Passes on each new size, so that the panel keeps filling this view.
        mPanel->UpdateSize(bounds);
    }

private:
    // Made together with the view, so it is there for a change of size that comes before Open.
    boost::shared_ptr<utility::ProgressCategoryContainerViewController> const mPanel =
        boost::make_shared<utility::ProgressCategoryContainerViewController>(
            ui::UI_NodeManager::Get()->GetOSDrawSupplier(), /*infoText=*/L"");
};

} // namespace

void FillProgressPage(ui::UI_SubView& page)
{
    using std::chrono::microseconds;
    constexpr Job kRender{L"Render", 300, 300, microseconds(50000), true, true};
    constexpr Job kBackUp{L"Back up", 100, 100, microseconds(100000), false, false};
    constexpr Job kSearch{L"Search", 200, 0, microseconds(50000), false, true};
    constexpr Job kUpload{L"Upload", 100, 100, microseconds(50000), false, true, /*failsAt=*/60};
    // A float counts in ones without a gap up to 16777216, so adding 1 still works at 3000000
    // steps.
    constexpr Job kCount{L"Count", 3000000, 3000000, microseconds(0), true, true};

    Rows rows(page);
    // The handler copies the function, as the reference to it is good only during this call.
    auto const add = [&rows](wchar_t const* text, boost::function<void()> const& press) {
        AddButton(rows, text, [press](auto&) { press(); }, {128, 24});
    };
    rows.StartGroup(L"Jobs in the background");
    rows.StartRow(L"Start a job");
    add(L"Render", [=] { Start(kRender); });
    add(L"Upload, and fail", [=] { Start(kUpload); });
    add(L"Report at full speed", [=] { Start(kCount); });
    rows.StartRow(L"Or another");
    add(L"Refuse to be cancelled", [=] { Start(kBackUp); });
    add(L"Work without a total", [=] { Start(kSearch); });
    add(L"Remove finished", [] { ProgressCategoryContainer::GetInstance().RemoveDoneJobs(); });

    ShowExamples();
    auto& jobs = Place<JobsView>(page, {24, 118, 552, 386});
    jobs.UI_SetLayoutBinding(
        Flags<unsigned char>(ui::UI_SubView::kBindRightEdge | ui::UI_SubView::kBindBottomEdge));
    jobs.Open();
}

} // namespace gallery
