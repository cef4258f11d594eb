// What it costs to lay out forms, beside painting the same form.

#include "zylui/controls/UI_TextButton.h"
#include "zylui/layout/UI_ArrangementView.h"
#include "zylui/layout/UI_Composite.h"
#include "zylui/platform/testing/testdesk.h"
#include "zylui/ui/OS_NodeManager.h"
#include "zylui/ui/OS_Window.h"
#include "zylui/utility/StartupShutdownGdiPlus.h"

#include <benchmark/benchmark.h>

#include <string>

namespace {

using namespace zylui;
using arrange::GroupArrangementType;
using controls::UI_TextButton;

constexpr float kWidth = 600;

class Manager : public ui::OS_NodeManager { };

class Window : public ui::OS_Window {
public:
    // Tall enough for PaintArrangedForm: 1000 buttons in lines of 4 make 250 lines, which at 18
    // each take 4500 of the 5000.
    Window() { UI_CreateWindow(L"", nullptr, {0, 0, 640, 5000}, WS_POPUP | WS_VISIBLE, 0); }
    bool UI_SupportsDrawbot() const override { return true; }
    drawbot::SupplierInterface const* UI_GetDrawSupplier() const override
    {
        return ui::UI_NodeManager::Get()->GetOSDrawSupplier();
    }
};

// Members are destroyed in reverse order, so the window goes first, then the manager, then GDI+.
// Keep the declarations in this order, as the window asks the node manager for its draw supplier.
struct Scene {
    Scene()
    {
        platform::UseHeadlessDesktop();
        ui::OS_Window::UI_Initialize(nullptr);
    }
    utility::StartupShutdownGdiPlus const gdiplus;
    Manager manager;
    Window window;
};

// The local pointer lets go on return, so the reference is good just as long as the parent keeps
// the view.
template <class View> View& Add(ui::UI_Container& parent)
{
    boost::intrusive_ptr<View> const view(new View);
    view->UI_SetLocalRectF({0, 0, kWidth, 20});
    view->UI_Show(true);
    parent.ChildPushBack(view);
    return *view;
}

// Replaces the 600 by 20 of Add with 80 by 18. The result is a counted pointer, so
// AddToWrappingView still holds its button after ChildRemove.
boost::intrusive_ptr<UI_TextButton> AddButton(ui::UI_Container& parent, int number)
{
    auto& button = Add<UI_TextButton>(parent);
    button.SetText(L"Button " + std::to_wstring(number));
    button.UI_SetLocalRectF({0, 0, 80, 18});
    button.UI_SetLayoutBinding(Flags<unsigned char>(ui::UI_SubView::kBindRightEdge));
    return &button;
}

// The benchmarks of forms take a number of buttons and divide it by this to get rows: 1000 buttons
// are 250 rows.
constexpr int kColumns = 4;

// Rows in a column
ui::UI_ArrangementView& BuildArrangement(ui::UI_Container& parent, int rows)
{
    auto& view = Add<ui::UI_ArrangementView>(parent);
    view.SetArrangementType(GroupArrangementType::Column, nullptr);
    // Arranging in the outer view is off while its lines are added, and goes on once when they are
    // complete.
    view.EnableArrangement(false);
    for (int row = 0; row < rows; ++row) {
        auto& line = Add<ui::UI_ArrangementView>(view);
        line.SetArrangementType(GroupArrangementType::Row, nullptr);
        for (int column = 0; column < kColumns; ++column)
            AddButton(line, column);
    }
    view.EnableArrangement(true);
    return view;
}

void PlaceArrangedForm(benchmark::State& state)
{
    Scene scene;
    auto& view = BuildArrangement(scene.window, static_cast<int>(state.range(0)) / kColumns);
    float width = kWidth;
    for (auto _ : state) {
        // Gives 560, 600, 560 and so on, so each call brings a width other than the last. That
        // holds for the first call too, because Add has set 600.
        width = width == kWidth ? kWidth - 40 : kWidth;
        view.UI_SetLocalRectF({0, 0, width, 100000});
    }
}
BENCHMARK(PlaceArrangedForm)->Arg(1000)->Arg(2000)->Unit(benchmark::kMicrosecond);

void PaintArrangedForm(benchmark::State& state)
{
    Scene scene;
    auto& view = BuildArrangement(scene.window, 1000 / kColumns);
    view.UI_SetLocalRectF({0, 0, kWidth, 4500});
    for (auto _ : state) {
        // Without this the update would find nothing new to paint after the first iteration.
        view.UI_InvalidateAll();
        scene.window.UI_UpdateNow(Flags<ULong32>(ui::UI_Node::kUpdateWindowNow));
    }
}
BENCHMARK(PaintArrangedForm)->Unit(benchmark::kMicrosecond);

boost::intrusive_ptr<ui::UI_Composite> BuildComposite(int rows)
{
    boost::intrusive_ptr<ui::UI_Composite> const view(
        new ui::UI_Composite(orrivan::placeable_attributes_t::placement_column));
    for (int i = 0; i < rows; ++i) {
        auto const row = view->AddRow();
        // Each button is registered twice: AddButton makes it a child of the composite, and
        // AddToRow gives it its place in the row.
        for (int column = 0; column < kColumns; ++column)
            view->AddToRow(row, AddButton(*view, column), orrivan::align_lead_fill);
    }
    return view;
}

void PlaceComposite(benchmark::State& state)
{
    Scene scene;
    auto const view = BuildComposite(static_cast<int>(state.range(0)) / kColumns);
    view->UI_Show(true);
    scene.window.ChildPushBack(view);
    orrivan::extents_t extents;
    // Has to come before the loop, as place gets its height from these extents. The loop then
    // varies the width alone.
    view->measure(extents);
    orrivan::place_data_t data;
    data.vertical_slice().length = extents.height();
    for (auto _ : state) {
        // The width becomes 600 first, unless it is that already, and then changes between 560 and
        // 600.
        data.horizontal_slice().length = data.horizontal_slice().length == 600 ? 560 : 600;
        view->place(data);
    }
}
BENCHMARK(PlaceComposite)->Arg(1000)->Arg(2000)->Unit(benchmark::kMicrosecond);

ui::UI_ArrangementView& AddWrappingView(ui::UI_Container& parent, long long buttons)
{
    auto& view = Add<ui::UI_ArrangementView>(parent);
    view.EnableArrangement(false);
    // Uneven widths from 40 to 62 make the lines break at different places: 40, 47, 54, 61, 45. As
    // 7 and 23 share no factor, 23 buttons pass before a width returns.
    for (int i = 0; i < buttons; ++i)
        AddButton(view, i)->UI_SetLocalRectF({0, 0, 40.f + float(i * 7 % 23), 18});
    view.UI_SetLocalRectF({0, 0, kWidth, 400});
    view.EnableArrangement(true);
    return view;
}

void OpenWrappingView(benchmark::State& state)
{
    Scene scene;
    for (auto _ : state) {
        AddWrappingView(scene.window, state.range(0));
        // Timed along with the building, and needed so that the next iteration starts with an
        // empty window.
        scene.window.DeleteChildren();
    }
}
BENCHMARK(OpenWrappingView)->Arg(10)->Arg(100)->Unit(benchmark::kMicrosecond);

void AddToWrappingView(benchmark::State& state)
{
    Scene scene;
    auto& view = AddWrappingView(scene.window, state.range(0));
    for (auto _ : state) {
        auto const button = AddButton(view, 0);
        // Taking the button out again is not timed. It keeps the view at the same number of
        // buttons for each addition.
        state.PauseTiming();
        view.ChildRemove(button);
        state.ResumeTiming();
    }
}
BENCHMARK(AddToWrappingView)->Arg(500)->Arg(1000)->Unit(benchmark::kMillisecond);

} // namespace
