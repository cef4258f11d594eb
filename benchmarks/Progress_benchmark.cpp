/*
 * Splits the cost of a progress report in two: what the caller pays to hand it over, and what the
 * main thread pays to work it off. MeasureThread and MeasureMainThread run the same calls and the
 * same desk.Run, and each stops the clock for the other's half. An empty call posted to the main
 * thread gives the figure to compare with. Jobs sets up the category and its panel, and must take
 * the category out again because the container is shared by the whole process.
 */
#include "ViewWindow.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/progress/ProgressCategoryContainerViewController.h"

#include <benchmark/benchmark.h>

#include <atomic>
#include <thread>

// What it costs to report from a job in the background, beside a bare call of the main thread
namespace {

using namespace zylui;
using zylcore::threads::AsyncCallFromMainThread;

constexpr int kCalls = 1000;

// A panel over many jobs, of which the first reports
class Jobs : public benchmarks::Window {
public:
    // Overwrites item in each round, so it ends as the job created last. At least one job is
    // needed, or Report has nothing to call.
    explicit Jobs(benchmark::State const& state)
    {
        for (int i = 0; i < state.range(0); ++i)
            item = mCategory->CreateProgressItem(L"Scene " + std::to_wstring(i));
        mPanel->AttachProgressCategoryContainerTree(mView);
        // Works off what creating and attaching left pending before the clock starts.
        desk.Run();
    }
    ~Jobs()
    {
        // Otherwise the next Jobs would be given this category by its name, old jobs included.
        utility::ProgressCategoryContainer::GetInstance().RemoveProgressCategory(mCategory);
        desk.Run();
    }

    // The maximum is above each value that comes in: 999 of 1001 at most, so the job is never
    // reported as complete.
    void Report(int value) { item->SetProgress(float(value), kCalls + 1, L"Frame 1200 of 3000"); }

    boost::intrusive_ptr<utility::ProgressItem> item;

private:
    boost::intrusive_ptr<ui::UI_SubView> mView = Fill(new ui::UI_SubView);
    boost::intrusive_ptr<utility::ProgressCategory> mCategory =
        utility::ProgressCategoryContainer::GetInstance().GetOrCreateProgressCategory(L"Render");
    boost::shared_ptr<utility::ProgressCategoryContainerViewController> mPanel =
        boost::make_shared<utility::ProgressCategoryContainerViewController>(
            ui::UI_NodeManager::Get()->GetOSDrawSupplier(), L"");
};

// Times the calls alone. The queue is emptied off the clock after each 1000, so it doesn't grow
// over the rounds.
template <class Call> void MeasureThread(benchmark::State& state, Jobs& jobs, Call call)
{
    for ([[maybe_unused]] auto _ : state) {
        for (int i = 0; i < kCalls; ++i)
            call(i);
        state.PauseTiming();
        jobs.desk.Run();
        state.ResumeTiming();
    }
    state.SetItemsProcessed(state.iterations() * kCalls);
}

// The counterpart: the calls are made off the clock, and the time is that of working them off.
template <class Call> void MeasureMainThread(benchmark::State& state, Jobs& jobs, Call call)
{
    for ([[maybe_unused]] auto _ : state) {
        state.PauseTiming();
        for (int i = 0; i < kCalls; ++i)
            call(i);
        state.ResumeTiming();
        jobs.desk.Run();
    }
    state.SetItemsProcessed(state.iterations() * kCalls);
}

void PostBareCall(benchmark::State& state)
{
    Jobs jobs(state);
    MeasureThread(state, jobs, [](int) { AsyncCallFromMainThread([] {}); });
}
BENCHMARK(PostBareCall)->Arg(1);

void Report(benchmark::State& state)
{
    Jobs jobs(state);
    MeasureThread(state, jobs, [&](int value) { jobs.Report(value); });
}
BENCHMARK(Report)->Arg(1);

void RunBareCall(benchmark::State& state)
{
    Jobs jobs(state);
    MeasureMainThread(state, jobs, [](int) { AsyncCallFromMainThread([] {}); });
}
BENCHMARK(RunBareCall)->Arg(1);

void HearReport(benchmark::State& state)
{
    Jobs jobs(state);
    MeasureMainThread(state, jobs, [&](int value) { jobs.Report(value); });
}
BENCHMARK(HearReport)->Arg(1)->Arg(10000);

// Each with a row of its own
void CreateAndRemoveJobs(benchmark::State& state)
{
    Jobs jobs(state);
    // The same name as in Jobs, so this is the category that the panel already shows.
    auto const category =
        utility::ProgressCategoryContainer::GetInstance().GetOrCreateProgressCategory(L"Render");
    for ([[maybe_unused]] auto _ : state) {
        // A value of 1 out of 1 completes each job, so that RemoveDoneJobs takes it. Those made by
        // Jobs have reported nothing and stay.
        for (int i = 0; i < state.range(0); ++i)
            category->CreateProgressItem(L"")->SetProgress(1, 1, L"");
        jobs.desk.Run();
        category->RemoveDoneJobs();
        jobs.desk.Run();
    }
}
BENCHMARK(CreateAndRemoveJobs)->Arg(10)->Arg(1000)->Arg(10000)->Unit(benchmark::kMillisecond);

// From the press of the mouse to what it does, while four threads report without pause
void ClickWhileThreadsReport(benchmark::State& state)
{
    Jobs jobs(state);
    auto const button = jobs.Fill(new controls::UI_TextButton);
    bool isPressed = false;
    button->NotifyWhenChanged(Callback([&] { isPressed = true; }));
    // Atomic because four threads read it while this one writes. isPressed needs no such care, as
    // the button is handled on this thread.
    std::atomic<bool> isOver{false};
    std::vector<std::thread> threads;
    for (int i = 0; i < 4; ++i) {
        threads.emplace_back([&] {
            // Starts again at 0 after 999, which keeps the value below the maximum that Report
            // gives.
            for (int value = 0; !isOver; value = (value + 1) % kCalls)
                jobs.Report(value);
        });
    }
    for ([[maybe_unused]] auto _ : state) {
        isPressed = false;
        // Press and release go in by one call, so no other input comes between them. Without a
        // move they land where the pointer is.
        INPUT click[2] = {};
        click[0].type = click[1].type = INPUT_MOUSE;
        click[0].mi.dwFlags = MOUSEEVENTF_LEFTDOWN;
        click[1].mi.dwFlags = MOUSEEVENTF_LEFTUP;
        SendInput(2, click, sizeof click[0]);
        // isPressed is asked first, so no message is taken out of the queue without being
        // dispatched. The loop also ends when the queue is empty.
        for (MSG message; !isPressed && PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE);)
            DispatchMessageW(&message);
    }
    // Has to come before the joins, or the threads would never end. They must be joined before
    // jobs goes, as they report through it.
    isOver = true;
    for (auto& thread : threads)
        thread.join();
}
BENCHMARK(ClickWhileThreadsReport)->Arg(1)->Unit(benchmark::kMillisecond)->MinTime(0.2);

} // namespace
