/*
 * Times a tool box being filled, painted and given another chosen tool, and sets the painting of
 * 100 picture buttons beside it. FillWithTools gives the three tool box benchmarks the same
 * content. Those that paint run the window's desk in each pass, after invalidating the view or
 * choosing another tool.
 */
#include "ViewWindow.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/controls/UI_PictureButton.h"
#include "zylui/drawbot/DrawbotTypes.h"
#include "zylui/toolbars/UI_ToolBoxT.h"

#include <benchmark/benchmark.h>

namespace {

using namespace zylui;
using namespace zylui::controls;

constexpr short kTools = 100;
constexpr unsigned kColumns = 20;

using ToolBox = UI_ToolBoxT<short>;

void FillWithTools(ToolBox& box)
{
    std::vector<std::vector<ToolBoxItemInfoT<short>>> tools;
    for (short id = 0; id < kTools; ++id) {
        ToolBoxItemInfoT<short> tool;
        tool.mToolID = id;
        tool.mToolTip = L"Tool";
        tool.mImageNormal = tool.mImageRollover = L"SP_Play_Xs_N";
        // Each tool goes in as a list of its own, so the group has 100 lists of one.
        tools.push_back({tool});
    }
    box.SetColumns(kColumns);
    box.AddToolGroup(tools);
}

void FillToolBox(benchmark::State& state)
{
    benchmarks::Window window;
    // The box is released at the end of the statement, so its making and its end are timed with
    // the filling.
    for ([[maybe_unused]] auto _ : state)
        FillWithTools(*boost::intrusive_ptr<ToolBox>(new ToolBox));
}
BENCHMARK(FillToolBox)->Unit(benchmark::kMicrosecond);

void PaintToolBox(benchmark::State& state)
{
    benchmarks::Window window;
    auto const box = window.Fill(new ToolBox);
    FillWithTools(*box);
    for ([[maybe_unused]] auto _ : state) {
        // Without this a later pass would have nothing to paint.
        box->UI_InvalidateAll();
        window.desk.Run();
    }
}
BENCHMARK(PaintToolBox)->Unit(benchmark::kMicrosecond);

// As many pictures on plain buttons
void PaintPictureButtons(benchmark::State& state)
{
    benchmarks::Window window;
    auto const view = window.Fill(new ui::UI_SubView);
    // 20 columns of 24 and 5 rows of 23 give 480 by 115.
    view->UI_SetLocalRectF({0, 0, 24.f * kColumns, 23.f * kTools / kColumns});
    for (unsigned i = 0; i < unsigned(kTools); ++i) {
        boost::intrusive_ptr<UI_PictureButton> const button(new UI_PictureButton);
        button->SetImageSupplyFunction(Callback([](UI_PictureSupplyMessage* message) {
            message->SetImage(ui::UI_NodeManager::GetConst()->GetImage(
                message->GetDrawSupplier(), "SP_Play_Xs_N", drawbot::kImageFilePNG));
        }));
        // Button 45 is in column 5 and row 2, at x 120 and y 46.
        button->UI_SetLocalRectF({24.f * float(i % kColumns), 23.f * float(i / kColumns), 24, 23});
        button->UI_Show(true);
        view->ChildPushBack(button);
    }
    for ([[maybe_unused]] auto _ : state) {
        view->UI_InvalidateAll();
        window.desk.Run();
    }
}
BENCHMARK(PaintPictureButtons)->Unit(benchmark::kMicrosecond);

void ChooseTool(benchmark::State& state)
{
    benchmarks::Window window;
    auto const box = window.Fill(new ToolBox);
    FillWithTools(*box);
    short tool = 0;
    for ([[maybe_unused]] auto _ : state) {
        // Tool 1 comes first and 0 follows 99, so each pass chooses another tool than the last.
        box->SetSelectedTool(tool = short((tool + 1) % kTools));
        window.desk.Run();
    }
}
BENCHMARK(ChooseTool)->Unit(benchmark::kMicrosecond);

} // namespace
