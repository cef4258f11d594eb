/*
 * Times popups beside plain buttons: painting them closed, opening and dismissing their menus,
 * measuring one and moving through an open menu. Desk supplies the window, a page for the controls
 * and a surface to paint them on. AddPopup puts its popup at index 0, which is where the clicks at
 * (5, 5) land. The system's menu keeps the click from returning until it closes, so its keys are
 * queued beforehand; the other kinds get theirs after the click.
 */
#include "ViewWindow.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/drawbot/Drawbot.h"
#include "zylui/drawbot/SurfaceP.h"
#include "zylui/popups/UI_PopupListBox.h"

#include <benchmark/benchmark.h>

#include <functional>

namespace {

using namespace zylui;
using namespace zylui::controls;

// A window full of controls
class Desk : public benchmarks::Window {
public:
    // Twenty to a row and fifty rows: index 45 is in column 5 of row 2, at x = 400, y = 40. From
    // 1000 on the places repeat. The reference stays valid because the page holds the control.
    template <class Control> Control& Add(int index)
    {
        boost::intrusive_ptr<Control> const control(new Control);
        control->UI_SetLocalRectF({float(index % 20 * 80), float(index / 20 % 50 * 20), 78, 19});
        control->UI_Show(true);
        mPage->ChildPushBack(control);
        return *control;
    }
    // Draws the children straight to the surface below, without waiting for the window to be
    // painted.
    void Paint()
    {
        for (std::size_t i = 0; i < mPage->ChildSize(); ++i)
            ui::UI_Node::UI_DispatchDrawToChild(mPage->ChildGet(i).get(), &mDrawbot);
    }

private:
    // Declared first, as the surface and the drawbot take their supplier from the page. The size
    // of the surface is that of the grid in Add: 20 * 80 by 50 * 20.
    boost::intrusive_ptr<ui::UI_SubView> mPage = Fill(new ui::UI_SubView);
    drawbot::SurfaceP mSurface{mPage->UI_GetDrawSupplier(), 1600, 1000, true};
    drawbot::Drawbot mDrawbot{mPage->UI_GetDrawSupplier(), mSurface.GetMutableImpl()};
};

std::vector<PopupItemDescriptor> MakeItems(long long count)
{
    std::vector<PopupItemDescriptor> items;
    for (long long i = 1; i <= count; ++i)
        items.emplace_back(L"Item " + std::to_wstring(i));
    return items;
}

void PaintTextButtons(benchmark::State& state)
{
    Desk desk;
    // The labels are the ten texts that PaintClosedPopups gives its popups as items, so both paint
    // like texts.
    for (int i = 0; i < 1000; ++i)
        desk.Add<UI_TextButton>(i).SetText(L"Item " + std::to_wstring(i % 10 + 1));
    for (auto _ : state)
        desk.Paint();
}
BENCHMARK(PaintTextButtons)->Unit(benchmark::kMillisecond);

void PaintClosedPopups(benchmark::State& state)
{
    Desk desk;
    for (int i = 0; i < 1000; ++i) {
        auto& popup = desk.Add<UI_Popup>(i);
        popup.SetItems(MakeItems(10));
        popup.SetValue(i % 10);
    }
    for (auto _ : state)
        desk.Paint();
}
BENCHMARK(PaintClosedPopups)->Unit(benchmark::kMillisecond);

enum MenuKind { kSystemMenu, kDrawnMenu, kList };

// Fixes the size so that Add can create it without arguments.
class ListPopup : public UI_PopupListBox {
public:
    ListPopup()
        : UI_PopupListBox(/*popupWidth=*/160, /*popupHeight=*/900)
    {
    }
};

void AddPopup(Desk& desk, MenuKind kind, long long itemCount)
{
    UI_Popup& popup = kind == kList ? desk.Add<ListPopup>(0) : desk.Add<UI_Popup>(0);
    popup.SetItems(MakeItems(itemCount));
    popup.SetShouldUseCustomDrawnMenu(kind == kDrawnMenu);
}

void OpenAndDismissMenu(benchmark::State& state, MenuKind kind)
{
    Desk desk;
    AddPopup(desk, kind, state.range(0));
    for (auto _ : state) {
        desk.desk.Advance(200); // or it would not open again
        // Queued ahead, because the click below returns only when this menu has closed.
        if (kind == kSystemMenu)
            desk.desk.Later([&] { desk.desk.Press(VK_ESCAPE); });
        desk.desk.Click({5, 5});
        if (kind != kSystemMenu)
            desk.desk.Press(VK_ESCAPE);
    }
    // Tells Complexity() in WithManyItems which size the time belongs to.
    state.SetComplexityN(state.range(0));
}

void WithManyItems(benchmark::internal::Benchmark* benchmark)
{
    // Runs 64, 256, 1024 and 4096 items.
    benchmark->RangeMultiplier(4)->Range(64, 4096)->Complexity()->Unit(benchmark::kMillisecond);
}
BENCHMARK_CAPTURE(OpenAndDismissMenu, System, kSystemMenu)->Apply(WithManyItems);
BENCHMARK_CAPTURE(OpenAndDismissMenu, Drawn, kDrawnMenu)->Apply(WithManyItems);
BENCHMARK_CAPTURE(OpenAndDismissMenu, List, kList)->Apply(WithManyItems);

void MeasureUnchangedItems(benchmark::State& state)
{
    Desk desk;
    auto& popup = desk.Add<UI_Popup>(0);
    popup.SetItems(MakeItems(1000));
    for (auto _ : state) {
        orrivan::extents_t extents;
        popup.measure(extents);
        benchmark::DoNotOptimize(extents);
    }
}
BENCHMARK(MeasureUnchangedItems);

// Highlights one row after the other and paints them. The menu shows 41 rows at a time.
void MoveOverMenu(benchmark::State& state, MenuKind kind)
{
    Desk desk;
    AddPopup(desk, kind, state.range(0));
    desk.desk.Click({5, 5});
    // The pointer goes to 100, then 122, and so on, so each move highlights another row while the
    // menu stays open.
    LONG y = 100;
    for (auto _ : state) {
        desk.desk.MoveTo({20, y});
        y = y == 100 ? 122 : 100;
    }
}
// The system's menu runs a loop of its own.
void GoThroughSystemMenu(benchmark::State& state)
{
    Desk desk;
    AddPopup(desk, kSystemMenu, state.range(0));
    int key = VK_UP;
    // Each call presses one key and queues itself again, which keeps the steps going inside the
    // menu's loop. KeepRunning replaces the usual for loop; its first call starts the clock, so
    // opening the menu isn't timed. When it returns false, Escape closes the menu and lets the
    // click return.
    std::function<void()> const move = [&] {
        if (!state.KeepRunning())
            return desk.desk.Press(VK_ESCAPE);
        // The first key is Down, then Up, so the highlight goes back and forth.
        desk.desk.Press(key = key == VK_UP ? VK_DOWN : VK_UP);
        desk.desk.Later(move);
    };
    desk.desk.Later(move);
    desk.desk.Click({5, 5});
}
void WithRowsOutOfView(benchmark::internal::Benchmark* benchmark)
{
    // 40 rows fit into the 41 that the drawn menu shows; with 1000 and 10000 nearly all are out of
    // view.
    benchmark->Arg(40)->Arg(1000)->Arg(10000)->Unit(benchmark::kMicrosecond);
}
BENCHMARK(GoThroughSystemMenu)->Apply(WithRowsOutOfView);
BENCHMARK_CAPTURE(MoveOverMenu, Drawn, kDrawnMenu)->Apply(WithRowsOutOfView);
BENCHMARK_CAPTURE(MoveOverMenu, List, kList)->Apply(WithRowsOutOfView);

} // namespace
