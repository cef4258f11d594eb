// From a hand to the picture: each figure is one thing that people do, with all that is painted by
// it. QtSteps_benchmark.cpp has the same steps, for comparison:
//     build/check/bin/benchmarks --benchmark_filter=^Step

#include "StepTexts.h"
#include "ViewWindow.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/lists/UI_ListBox.h"
#include "zylui/meters/UI_LevelMeter.h"
#include "zylui/numbers/UI_NumberEdit.h"
#include "zylui/popups/UI_Popup.h"
#include "zylui/sliders/UI_Slider.h"
#include "zylui/themes/Theme.h"

#include <benchmark/benchmark.h>

namespace {

using namespace zylui;
using namespace zylui::controls;
using namespace benchmarks;

class Scene : public Window {
public:
    explicit Scene(PointT<Long32> size = {kStepWidth, kStepHeight})
        : Window(size)
    {
        // The same typeface and size as in QtScene, set before any control is placed.
        ui::Theme::Get().SetFontName(0, L"DejaVu Sans");
        ui::Theme::Get().SetFontSize(UI_ControlView::DefaultTextSizeId(), 12);
    }

    // Uses the same frames as PlaceButtonsAndSlider does for Qt, so equal points meet equal
    // controls. The returned pointer holds no reference: it counts on the window to keep the
    // slider, so do not use it after the scene is gone.
    UI_Slider* AddButtonsAndSlider()
    {
        for (int i = 0; i < kButtons; ++i)
            Place(new UI_TextButton, {i % kButtonsInRow * 48.f, i / kButtonsInRow * 20.f, 46, 18})
                ->SetText(L"Clip");
        auto const slider = Place(new UI_Slider(kSliderPointsUp), {400, 820, 500, 20});
        slider->SetExtent({0, 100});
        desk.Run();
        return slider.get();
    }
};

void StepToNextButton(benchmark::State& state)
{
    Scene scene;
    scene.AddButtonsAndSlider();
    int i = 0;
    for ([[maybe_unused]] auto _ : state) {
        // Walks the same points as the step for Qt, from button 1 on and round to 0 after the
        // last.
        i = (i + 1) % kButtons;
        scene.desk.MoveTo({i % kButtonsInRow * 48 + 20, i / kButtonsInRow * 20 + 8});
    }
}
BENCHMARK(StepToNextButton)->Unit(benchmark::kMicrosecond);

void StepOfSliderBesideButtons(benchmark::State& state)
{
    Scene scene;
    scene.AddButtonsAndSlider();
    scene.desk.MoveTo({650, 830});
    // Held before the loop and let go after it, so the steps are parts of a single drag. Their
    // points stay between 410 and 889, within the slider.
    scene.desk.Hold(VK_LBUTTON);
    int i = 0;
    for ([[maybe_unused]] auto _ : state)
        scene.desk.MoveTo({410 + ++i * 7 % 480, 830});
    scene.desk.Release(VK_LBUTTON);
}
BENCHMARK(StepOfSliderBesideButtons)->Unit(benchmark::kMicrosecond);

// Types one letter an iteration, beginning with B, as i is 1 by then. Each time i reaches a
// multiple of mostLetters the text is emptied first, so 25 keeps it at 25 letters or fewer. That
// emptying is timed too.
void TypeLetters(benchmark::State& state, Scene& scene, UI_TextEdit& text, int mostLetters)
{
    int i = 0;
    for ([[maybe_unused]] auto _ : state) {
        if (++i % mostLetters == 0)
            text.SetValue(L"");
        scene.desk.Press('A' + i % 26);
    }
}

void StepOfLetterInField(benchmark::State& state)
{
    Scene scene;
    auto const field = scene.Place(new UI_TextEdit, {10, 820, 300, 22});
    scene.desk.Click({100, 830});
    TypeLetters(state, scene, *field, 25);
}
BENCHMARK(StepOfLetterInField)->Unit(benchmark::kMicrosecond);

class Notes : public Scene {
public:
    Notes()
    {
        // The first broken line loads what breaks lines, and the first key its layout.
        text->SetValue(std::wstring(1000, L'a'));
        desk.Run();
        desk.Press(VK_RIGHT);
        // Replaces the thousand letters of the warm-up with the real lines, so they are not part
        // of what is timed.
        text->SetValue(GetLines());
        desk.Run();
        // Puts the cursor near the top, so typed letters have most of the text behind them.
        desk.Click({100, 100});
    }

    // Placed after the base Scene is ready and before the constructor's body runs, which already
    // fills this control.
    boost::intrusive_ptr<UI_TextEdit> const text = Place(
        new UI_TextEdit(Flags<ULong32>(kEditTextFlag_Multiline | kEditTextFlag_VerticalScrollBar)),
        {10, 10, 800, 600});
};

void StepOfLetterInLongText(benchmark::State& state)
{
    Notes notes;
    // 1 << 30 is far beyond the 200 iterations, so the text is not emptied on the way.
    TypeLetters(state, notes, *notes.text, /*mostLetters=*/1 << 30);
}
BENCHMARK(StepOfLetterInLongText)->Iterations(200)->Unit(benchmark::kMicrosecond);

void StepOfLineAddedToLongText(benchmark::State& state)
{
    Notes notes;
    // Takes the cursor to the end of the text, where the new lines go, before timing starts.
    notes.desk.Press(VK_END, {VK_CONTROL});
    int i = 0;
    for ([[maybe_unused]] auto _ : state) {
        notes.text->AppendText(L"Encoded frame " + std::to_wstring(++i) + L"\n");
        notes.desk.Run();
    }
}
BENCHMARK(StepOfLineAddedToLongText)->Iterations(200)->Unit(benchmark::kMicrosecond);

// In place of all that is there
void StepOfPastedLines(benchmark::State& state)
{
    Notes notes;
    // Set once before the loop. As each step selects the whole text and pastes over it, the text
    // has the same length from the first paste on.
    notes.desk.SetClipboardText(GetLines(state.range(0)));
    for ([[maybe_unused]] auto _ : state) {
        notes.desk.Press('A', {VK_CONTROL});
        notes.desk.Press('V', {VK_CONTROL});
    }
}
BENCHMARK(StepOfPastedLines)->Arg(500)->Arg(50'000)->Unit(benchmark::kMicrosecond);

void StepThroughMenu(benchmark::State& state)
{
    constexpr int kMoment = 600; // longer than a double click

    Scene scene;
    auto const popup = scene.Place(new UI_Popup, {100, 100, 160, 22});
    std::vector<PopupItemDescriptor> items;
    for (int i = 0; i < kMenuItems; ++i)
        items.push_back(UTF16String(L"Frame " + std::to_wstring(i)));
    popup->SetItems(items);
    popup->SetValue(3);
    scene.desk.Run();
    for ([[maybe_unused]] auto _ : state) {
        state.PauseTiming();
        // Moves the desk's time on between steps, so that two clicks on the same place do not
        // count as a double click. This is kept out of the figure.
        scene.desk.Advance(kMoment);
        state.ResumeTiming();
        // Escape is handed over before the click that opens the menu. If Click does not return
        // while the menu is open, a key pressed on a later line would come too late to close it.
        scene.desk.Later([&] { scene.desk.Press(VK_ESCAPE); });
        scene.desk.Click({120, 110});
    }
}
BENCHMARK(StepThroughMenu)->Unit(benchmark::kMicrosecond);

class Clips : public Scene {
public:
    Clips()
    {
        mList->Init();
        for (int i = 0; i < kClips; ++i)
            mList->AppendItem(L"Clip " + std::to_wstring(i));
        desk.Run();
        desk.Click({100, 100});
    }

private:
    // Made before the constructor's body, which fills it and clicks into it.
    boost::intrusive_ptr<UI_ListBox> const mList =
        Place(new UI_ListBox(/*horizontal=*/false, /*showCheckbox=*/false,
                  /*trackHighlight=*/false, /*wrap=*/false),
            {10, 10, 400, 600});
};

void StepOfWheelOverList(benchmark::State& state) // which new items have scrolled to its end
{
    Clips clips;
    // Wheels up, away from the end, where the step for Qt begins at the top and wheels down.
    for ([[maybe_unused]] auto _ : state)
        clips.desk.Wheel(1);
}
BENCHMARK(StepOfWheelOverList)->Iterations(300)->Unit(benchmark::kMicrosecond);

void StepOfArrowInList(benchmark::State& state)
{
    Clips clips;
    // Goes up from the row that the click has picked near the end. 300 strokes cannot reach the
    // first of 10000 rows, so there is a row to move to each time.
    for ([[maybe_unused]] auto _ : state)
        clips.desk.Press(VK_UP);
}
BENCHMARK(StepOfArrowInList)->Iterations(300)->Unit(benchmark::kMicrosecond);

// What a mixing desk does 30 times a second
void StepOfMeters(benchmark::State& state)
{
    auto const strips = static_cast<int>(state.range(0));
    Scene scene({strips * kStripWidth, kStripHeight});
    std::vector<boost::intrusive_ptr<UI_LevelMeter>> meters;
    for (int i = 0; i < strips; ++i) {
        // Frames of the controls below count from the corner of their strip, not of the window, so
        // they are the same for all strips.
        auto const strip = scene.Place(
            new ui::UI_SubView, {float(i * kStripWidth), 0, kStripWidth - 2, kStripHeight});
        scene.Place(new UI_TextButton, {4, 10, 24, 20}, strip.get())->SetText(L"M");
        scene.Place(new UI_TextButton, {30, 10, 24, 20}, strip.get())->SetText(L"S");
        scene.Place(new UI_NumberEdit, {4, 40, 50, 20}, strip.get());
        scene.Place(new UI_Slider(kSliderPointsLeft), {4, 70, 16, 400}, strip.get());
        for (float const left : {24.f, 40.f}) {
            meters.push_back(scene.Place(new UI_LevelMeter, {left, 70, 14, 400}, strip.get()));
            // The same 20 and 30 from which QtMeter works out its fall, so both kinds of meter
            // sink alike.
            meters.back()->SetFallbackAndUpdateRate(20, 30);
        }
    }
    scene.desk.Run();
    int picture = 0;
    for ([[maybe_unused]] auto _ : state) {
        ++picture;
        // Meters differ in speed and start: GetBeat gives meter i 1 + i % 4 beats a second,
        // shifted by 0.13 of a beat per meter. Meter 0 in picture 15 is half a beat on, at exp(-2)
        // = 0.14. The new levels are all set before the one Run.
        for (std::size_t i = 0; i < meters.size(); ++i)
            meters[i]->SetLevel(GetBeat(i, picture));
        scene.desk.Run();
    }
}
BENCHMARK(StepOfMeters)->Arg(kStrips)->Arg(4 * kStrips)->Unit(benchmark::kMicrosecond);

} // namespace
