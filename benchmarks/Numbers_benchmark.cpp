/*
 * Times forms of number controls: opening them, typing into one field, switching the unit of 200
 * fields and reading an expression. OpenForm and Form are templates over the control, and the
 * overloads of SetUp give each kind its content, so the kinds run through the same steps. The unit
 * registry is shared by the whole process, which is why each Form sets the unit anew.
 */
#include "BareEdit.h"
#include "ViewWindow.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/numbers/UI_HotTextNumber.h"
#include "zylui/numbers/UI_UnitNumberEdit.h"

#include <benchmark/benchmark.h>

// Forms of numbers, painting included. Fields stand beside as many bare edit controls, hot text
// beside buttons.
namespace {

using namespace zylui;
using namespace zylui::controls;

using benchmarks::BareEdit;

// Fields refer to this unit and the registry says what it stands for, so one call there reaches
// all of them.
constexpr CustomNumberEditUnit kRulers{1};

void SetUp(BareEdit& edit, int number)
{
    edit.SetValue((std::to_wstring(number) + L" mm").c_str());
}
void SetUp(UI_UnitNumberEdit& field, int number)
{
    field.SetCustomUnit(kRulers);
    field.SetValue(number);
}
void SetUp(UI_TextButton& button, int number)
{
    button.SetText(std::to_wstring(number));
}
void SetUp(UI_HotTextNumber& text, int number)
{
    text.SetValue(number);
}

template <class Control> class Form : public benchmarks::Window {
public:
    // SwitchUnitOfAllFields may stop at inches, after an odd number of rounds, so a new form can't
    // rely on millimetres.
    Form() { UnitHandlerRegistry::Get().SetNativeUnit(kRulers, NumberEditUnit_MM); }

    // Call Close before opening again: page holds just the latest page, and Close removes no
    // other.
    void Open(int count)
    {
        page = Fill(new ui::UI_SubView);
        for (int i = 0; i < count; ++i) {
            boost::intrusive_ptr<Control> const control(new Control);
            // Twelve to a row: control 30 is in column 6 of row 2, at x = 384, y = 40.
            control->UI_SetLocalRectF({float(i % 12 * 64), float(i / 12 * 20), 60, 18});
            SetUp(*control, i);
            control->UI_Show(true);
            page->ChildPushBack(control);
        }
        desk.Run();
    }
    void Close()
    {
        // The parent is asked for at run time, as Fill and not this class chose it.
        static_cast<ui::UI_SubView&>(*page->UI_GetParentNode()).ChildRemove(page);
        page.reset();
        desk.Run();
    }

    boost::intrusive_ptr<ui::UI_SubView> page;
};

template <class Control> void OpenForm(benchmark::State& state)
{
    Form<Control> form;
    for ([[maybe_unused]] auto _ : state) {
        form.Open(static_cast<int>(state.range(0)));
        state.PauseTiming();
        form.Close();
        state.ResumeTiming();
    }
}
// Compare within a pair: edits and fields come by 200, buttons and hot texts by 1,000.
BENCHMARK_TEMPLATE(OpenForm, BareEdit)->Arg(200)->Unit(benchmark::kMicrosecond);
BENCHMARK_TEMPLATE(OpenForm, UI_UnitNumberEdit)->Arg(200)->Unit(benchmark::kMicrosecond);
BENCHMARK_TEMPLATE(OpenForm, UI_TextButton)->Arg(1'000)->Unit(benchmark::kMicrosecond);
BENCHMARK_TEMPLATE(OpenForm, UI_HotTextNumber)->Arg(1'000)->Unit(benchmark::kMicrosecond);

// However large the form, a key and a step change one field.
void TypeAndStep(benchmark::State& state)
{
    Form<UI_UnitNumberEdit> form;
    form.Open(static_cast<int>(state.range(0)));
    auto const field = form.page->ChildGetAs<UI_UnitNumberEdit>(0, false);
    field->UI_GainKeyboardFocus(ui::kFocusMouse);
    for ([[maybe_unused]] auto _ : state) {
        // With everything selected the typed 2 replaces the text, so it doesn't grow from round to
        // round.
        field->SelectAll();
        form.desk.Type(L"2");
        form.desk.Press(VK_UP);
    }
}
BENCHMARK(TypeAndStep)->Arg(1)->Arg(200)->Unit(benchmark::kMicrosecond);

void SwitchUnitOfAllFields(benchmark::State& state)
{
    Form<UI_UnitNumberEdit> form;
    form.Open(200);
    bool inInches = false;
    for ([[maybe_unused]] auto _ : state) {
        // Flipped before use: the form starts in millimetres, so the first round goes to inches
        // and each round is a real change.
        inInches = !inInches;
        UnitHandlerRegistry::Get().SetNativeUnit(
            kRulers, inInches ? NumberEditUnit_Inch : NumberEditUnit_MM);
        form.desk.Run();
    }
}
BENCHMARK(SwitchUnitOfAllFields)->Unit(benchmark::kMicrosecond);

void ReadExpression(benchmark::State& state)
{
    double points = 0;
    for ([[maybe_unused]] auto _ : state) {
        UnitHandlerRegistry::Get().CalculateToBaseUnit(
            L"1,234.5 millimetres + 3p6", NumberEditUnit_MM, 72, points);
        benchmark::DoNotOptimize(points);
    }
}
BENCHMARK(ReadExpression)->Unit(benchmark::kMicrosecond);

} // namespace
