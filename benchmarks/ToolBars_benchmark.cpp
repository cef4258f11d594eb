/*
 * Times a tool bar being painted, filled, updated, resized and dragged over, and sets plain
 * picture buttons beside it for painting and filling. Bar places the tool bar in a headless
 * window, fills it from MakeTools and paints it straight onto a surface of its own, without
 * running the desk. Resizing and dragging run with growing numbers of tools and report how their
 * time grows.
 */
#include "ViewWindow.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/drawbot/Drawbot.h"
#include "zylui/drawbot/SurfaceP.h"
#include "zylui/toolbars/ToolBarItemWell.h"
#include "zylui/toolbars/UI_ToolBar.h"
#include "zylui/ui/DataTypes.h"
#include "zylui/ui/OS_ReceiveData.h"
#include "zylui/ui/OS_SendData.h"

#include <benchmark/benchmark.h>

namespace {

using namespace zylui;
using namespace zylui::controls;

constexpr float kToolWidth = 24;

// Ids start at 1, one above the index: three tools get the ids 1 to 3 and the names Tool 0 to Tool
// 2.
ToolBarItemsInfo MakeTools(long long count)
{
    ToolBarItemsInfo tools;
    for (long long i = 0; i < count; ++i)
        tools.push_back(
            ToolBarItemInfo::CreatePictureButton(ULong32(i + 1), 0, Long32(i), 0, ULong32(i), true,
                L"", L"", L"Tool " + std::to_wstring(i), true, true, {0, 0, kToolWidth, 25}));
    return tools;
}

class Bar : public benchmarks::Window {
public:
    explicit Bar(long long count)
    {
        bar->SetLeftJustify(true);
        bar->AddToolBarItems(MakeTools(count), /*replace=*/true);
        SetWidth(kToolWidth * float(count) + 200);
    }
    void SetWidth(float width) { bar->UI_SetLocalRectF({0, 0, width, 29}); }
    // Counts on the item well being the bar's child at index 1.
    ToolBarItemWell& GetWell() { return *bar->ChildGetAs<ToolBarItemWell>(1, /*plain=*/false); }
    void Paint() { mPainter.Paint(*bar); }

    boost::intrusive_ptr<UI_ToolBar> const bar = Fill(new UI_ToolBar(L"Bar"));

private:
    // The drawbot is made with a pointer taken from the surface, so the surface is declared first
    // and outlives it.
    struct Painter {
        explicit Painter(drawbot::SupplierInterface const* supplier)
            : surface(supplier, 3000, 40, true)
            , drawbot(supplier, surface.GetMutableImpl())
        {
        }
        void Paint(ui::UI_Node const& node)
        {
            ui::UI_Node::UI_DispatchDrawToChild(&node, &drawbot);
        }
        drawbot::SurfaceP surface;
        drawbot::Drawbot drawbot;
    };

    // Must follow the bar, whose draw supplier it is made with.
    Painter mPainter{bar->UI_GetDrawSupplier()};
};

// What a host would have without a tool bar
void AddPictureButtons(ui::UI_Container& parent)
{
    auto const supply = Callback([] {});
    auto const changed = Callback([] {});
    for (int i = 0; i < 100; ++i) {
        boost::intrusive_ptr<UI_PictureButton> const button(new UI_PictureButton);
        button->SetImageSupplyFunction(supply);
        button->NotifyWhenChanged(changed);
        button->SetDisplayBorderAlways(true);
        button->UI_SetToolTip(L"Tool", 400);
        parent.ChildPushBack(button);
        button->UI_SetLocalRectF({kToolWidth * float(i), 0, kToolWidth, 25});
        button->UI_Show(true);
    }
}

void PaintTools(benchmark::State& state)
{
    Bar bar(100);
    for (auto _ : state)
        bar.Paint();
}
BENCHMARK(PaintTools)->Unit(benchmark::kMicrosecond);

void PaintPictureButtons(benchmark::State& state)
{
    Bar bar(0);
    AddPictureButtons(*bar.bar);
    // A bar without tools is 200 wide, too little for 100 buttons of 24, which take 2400. The
    // painter's surface is 3000 wide too.
    bar.SetWidth(3000);
    for (auto _ : state)
        bar.Paint();
}
BENCHMARK(PaintPictureButtons)->Unit(benchmark::kMicrosecond);

void BuildTools(benchmark::State& state)
{
    Bar bar(0);
    ToolBarItemsInfo const tools = MakeTools(100);
    for (auto _ : state) {
        bar.bar->AddToolBarItems(tools, /*replace=*/true);
        // Empties the bar again, so the next pass fills an empty one. The time covers both.
        bar.bar->AddToolBarItems({}, /*replace=*/true);
    }
}
BENCHMARK(BuildTools)->Unit(benchmark::kMicrosecond);

void BuildPictureButtons(benchmark::State& state)
{
    Bar bar(0);
    boost::intrusive_ptr<ui::UI_SubView> const view = bar.Fill(new ui::UI_SubView);
    for (auto _ : state) {
        AddPictureButtons(*view);
        view->DeleteChildren();
    }
}
BENCHMARK(BuildPictureButtons)->Unit(benchmark::kMicrosecond);

// As hosts do after each change of their document
void SetUnchangedStates(benchmark::State& state)
{
    Bar bar(100);
    for (auto _ : state) {
        for (ULong32 id = 1; id <= 100; ++id) {
            bar.bar->EnableTool(id, true);
            bar.bar->SetDownState(id, false);
        }
    }
}
BENCHMARK(SetUnchangedStates)->Unit(benchmark::kMicrosecond);

// Runs with 16, 64, 256 and 1024 tools. The multiplier has to be set before the range that uses
// it, and a benchmark using this must call SetComplexityN, or the growth can't be fitted.
void WithManyTools(benchmark::internal::Benchmark* benchmark)
{
    benchmark->RangeMultiplier(4)->Range(16, 1024)->Complexity()->Unit(benchmark::kMicrosecond);
}

void ResizeBar(benchmark::State& state)
{
    Bar bar(state.range(0));
    float const width = kToolWidth * float(state.range(0));
    bool isWide = false;
    for (auto _ : state) {
        // Changes the width in each pass: with 16 tools it goes 192, 384, 192.
        bar.SetWidth(isWide ? width : width / 2);
        isWide = !isWide;
    }
    state.SetComplexityN(state.range(0));
}
BENCHMARK(ResizeBar)->Apply(WithManyTools);

// From one tool to the next
void DragOverBar(benchmark::State& state)
{
    using namespace datatransfer;

    Bar bar(state.range(0));
    OleInitialize(nullptr);
    RegisterCustomDataType(L"ZYL/PictureToolBarItem");
    OS_SendData send;
    // Holds 1, the first id of MakeTools, and the name that Bar gives its tool bar.
    send.PutAsString(L"ZYL/PictureToolBarItem", L"1:Bar");
    send.PutOnClipboard();
    OS_ReceiveData data;
    bar.GetWell().SetEditingMode(true);
    float x = 100;
    for (auto _ : state) {
        Long32 effect = 0;
        // Without this check a refused drag would be timed as if it were a real one.
        if (!bar.GetWell().UI_HandleDragOver({x, 10}, data, effect))
            state.SkipWithError("The bar refuses the tool.");
        // Moves by the width of one tool, between 100 and 124.
        x = x == 100 ? 100 + kToolWidth : 100;
    }
    state.SetComplexityN(state.range(0));
}
BENCHMARK(DragOverBar)->Apply(WithManyTools);

} // namespace
