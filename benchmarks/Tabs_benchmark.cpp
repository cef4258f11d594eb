/*
 * Times a tab well and a tab container with few and with many tabs. The two fixtures build on
 * Window: they place the control in a headless window and fill it by the benchmark's argument
 * before the timed loop begins. The benchmarks of the well then rename or click, while those of
 * the pages run the desk in each pass, so that painting is timed too.
 */
#include "ViewWindow.h"
#include "zylui/containers/UI_TabContainer.h"
#include "zylui/containers/UI_TabItem.h"
#include "zylui/containers/UI_TabWell.h"
#include "zylui/controls/UI_TextButton.h"

#include <benchmark/benchmark.h>

// How much tabs cost by their number. One in front is changed and shown beside any number of
// others.
namespace {

using namespace zylui;
using namespace zylui::controls;

using benchmarks::Window;

void AddTabs(UI_TabWell& well, long long count)
{
    for (unsigned long long i = 0; i < static_cast<unsigned long long>(count); ++i)
        well.AddTab(i, L"Effect Controls", true, false, false);
}

class Tabs : public Window {
public:
    explicit Tabs(benchmark::State const& state)
    {
        // Fill gave the well the whole window; this makes it a strip 27 pixels high.
        well->UI_SetLocalRectF({0, 0, 800, 27});
        AddTabs(*well, state.range(0));
    }

    boost::intrusive_ptr<UI_TabWell> well = Fill(new UI_TabWell(nullptr, /*showFlyout=*/true));
};

void MakeTabs(benchmark::State& state)
{
    Window const window;
    for ([[maybe_unused]] auto _ : state) {
        // Never placed in the window, which is there for the setup it does. The well is released
        // at the end of each pass, so that is timed too.
        boost::intrusive_ptr<UI_TabWell> const well(new UI_TabWell(nullptr, /*showFlyout=*/true));
        well->UI_SetLocalRectF({0, 0, 800, 27});
        AddTabs(*well, state.range(0));
    }
}
BENCHMARK(MakeTabs)->Arg(10)->Arg(100)->Unit(benchmark::kMicrosecond);

void RenameFirstTab(benchmark::State& state)
{
    Tabs window(state);
    bool isLong = false;
    for ([[maybe_unused]] auto _ : state)
        window.well->UpdateTabName(0, (isLong = !isLong) ? L"Effects and Presets" : L"Effects");
}
BENCHMARK(RenameFirstTab)->Arg(1)->Arg(100)->Unit(benchmark::kMicrosecond);

void ScrollTabs(benchmark::State& state)
{
    Tabs window(state);
    // Goes 799, 1, 799 and so on, from one end of the strip to the other.
    LONG x = 1;
    for ([[maybe_unused]] auto _ : state)
        window.desk.Click({x = 800 - x, 3}); // beside the thumb
}
BENCHMARK(ScrollTabs)->Arg(20)->Arg(200)->Unit(benchmark::kMicrosecond);

class Pages : public Window {
public:
    explicit Pages(benchmark::State const& state)
    {
        for (int i = 0; i < state.range(0); ++i) {
            boost::intrusive_ptr<UI_TabView> const page(new UI_TabView);
            page->SetName(L"Tab");
            for (int j = 0; j < 100; ++j) {
                boost::intrusive_ptr<UI_TextButton> const button(new UI_TextButton);
                button->SetText(L"Apply");
                // The division drops the remainder, so button 57 is in row 5, at x 490 and y 210.
                button->UI_SetLocalRectF({j % 10 * 70.f, 10 + j / 10 * 40.f, 60, 20});
                button->UI_Show(true);
                page->ChildPushBack(button);
            }
            tabs->AddTab(page);
        }
        // Works off the first painting, which would otherwise fall into the first timed pass.
        desk.Run();
    }

    boost::intrusive_ptr<UI_TabContainer> tabs = Fill(new UI_TabContainer);
};

void BringPageToFront(benchmark::State& state)
{
    Pages window(state);
    std::size_t front = 0;
    for ([[maybe_unused]] auto _ : state) {
        // Swaps pages 1 and 0, so two pages are the least this can run with.
        window.tabs->BringTabToFront(front = 1 - front);
        window.desk.Run();
    }
}
BENCHMARK(BringPageToFront)->Arg(2)->Arg(16)->Unit(benchmark::kMicrosecond);

void PaintPageInFront(benchmark::State& state)
{
    Pages window(state);
    for ([[maybe_unused]] auto _ : state) {
        window.tabs->UI_InvalidateAll();
        window.desk.Run();
    }
}
BENCHMARK(PaintPageInFront)->Arg(2)->Arg(16)->Unit(benchmark::kMicrosecond);

} // namespace
