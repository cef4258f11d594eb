/*
 * Measures what recording mouse actions costs: a move dispatched with the recorder idle or
 * running, a recorded click, and the search for a node by its stored way. Each benchmark fills a
 * window with equal views and aims at the last one. The recorder is a single instance that
 * outlives a benchmark, so those that use it end with ShutDown and leave no recording to the next.
 */
#include "ViewWindow.h"
#include "zylui/automation/ActionRecorder.h"
#include "zylui/automation/MouseAction.h"
#include "zylui/ui/UI_SubView.h"

#include <benchmark/benchmark.h>

namespace {

using namespace zylui;
using namespace zylui::automateui;
using boost::intrusive_ptr;

// Controls that only their place tells apart, the last one on top
intrusive_ptr<ui::UI_SubView> FillWithTwins(benchmarks::Window& window, std::int64_t count)
{
    auto const parent = window.Fill(new ui::UI_SubView);
    intrusive_ptr<ui::UI_SubView> twin;
    for (std::int64_t i = 0; i < count; ++i) {
        twin = new ui::UI_SubView;
        // A hundred to a row: view 250 lands at x 400, y 12.
        twin->UI_SetLocalRectF({float(i % 100) * 8, float(i / 100) * 6, 8, 6});
        twin->UI_Show(true);
        parent->ChildPushBack(twin);
    }
    // This is the last view made, and null if the count is 0.
    return twin;
}

ui::MouseEvent MakeEvent(ui::PointerEvent::Action action)
{
    // A move carries button 0 and count 0, a press or release the left button and count 1.
    int const button = action == ui::PointerEvent::kActionMove ? 0 : ui::kLeftButton;
    return {action, button, button ? 1 : 0, {1, 1}, Flags<unsigned char>(), {}, {1, 1},
        ui::PointerEvent::kSubTypeMouse};
}

// A recorder that runs sees each move, and keeps only those of drags.
void MovePastRecorder(benchmark::State& state)
{
    benchmarks::Window window;
    auto const node = FillWithTwins(window, 1);
    if (state.range(0))
        ActionRecorder::GetInstance().StartRecording(L"");
    auto const move = MakeEvent(ui::PointerEvent::kActionMove);
    for (auto _ : state)
        benchmark::DoNotOptimize(node->UI_DispatchPointerEvent(move, true));
    ActionRecorder::GetInstance().ShutDown();
}
BENCHMARK(MovePastRecorder)->ArgName("isRecording")->Arg(0)->Arg(1);

void RecordClick(benchmark::State& state)
{
    benchmarks::Window window;
    auto const node = FillWithTwins(window, state.range(0));
    ActionRecorder::GetInstance().StartRecording(L"");
    for (auto _ : state) {
        // Down and up together make one whole click per pass.
        for (auto const action : {ui::PointerEvent::kActionDown, ui::PointerEvent::kActionUp})
            ActionRecorder::GetInstance().RecordMouseEvent(node, MakeEvent(action));
    }
    ActionRecorder::GetInstance().ShutDown();
}
BENCHMARK(RecordClick)->ArgName("twins")->Arg(100)->Arg(1000)->Arg(10000);

void FindNodeAgain(benchmark::State& state)
{
    benchmarks::Window window;
    auto const node = FillWithTwins(window, state.range(0));
    ParentToChildIdContainer const way(node, nullptr);
    // Checked once before timing; after SkipWithError the loop below does not run.
    if (way.GetNode(nullptr, ParentToChildIdContainer::kPreferIdIndex) != node)
        state.SkipWithError("The way leads elsewhere.");
    for (auto _ : state)
        benchmark::DoNotOptimize(way.GetNode(nullptr, ParentToChildIdContainer::kPreferIdIndex));
}
BENCHMARK(FindNodeAgain)->ArgName("twins")->Arg(100)->Arg(1000)->Arg(10000);

} // namespace
