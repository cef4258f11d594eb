/*
 * Times the painting of level meters, a progress bar and a path bar after the changes they get in
 * use. Studio and Path are test windows that own one control each and offer the step that the
 * benchmarks repeat. In most loops a change is followed by an immediate update, so painting falls
 * into the same iteration as its cause. The random levels have a fixed seed, so the plain and the
 * LED meters get the same series.
 */
#include "ViewWindow.h"
#include "zylui/containers/UI_ScrollView.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/meters/UI_LevelMeterView.h"
#include "zylui/meters/UI_ProgressBar.h"
#include "zylui/specials/UI_PathBar.h"

#include <benchmark/benchmark.h>

#include <random>

// What meters and progress bars take from the work that they stand beside, painting included
namespace {

using namespace zylui;
using namespace zylui::controls;

// The stereo meters of a mixer with 32 tracks
class Studio : public benchmarks::Window {
public:
    explicit Studio(bool asLEDs)
    {
        view->SetOrientation(UI_LevelMeterView::kVertical);
        view->SetShowLEDMeters(asLEDs);
        for (int i = 0; i < 32; ++i)
            mTracks.push_back({view->AddMeter(2, UI_LevelMeterView::LevelMeterType(), L"")});
        view->ArrangeMeters();
        // Tracks start equally loud, so a hundred rounds spread them out before timing. The paint
        // after them leaves no old changes for the first iteration.
        for (int i = 0; i < 100; ++i)
            ShowLevels();
        Paint();
    }

    void ShowLevels()
    {
        for (Track& track : mTracks) {
            // Loudness drifts by a random factor and is held between 0.05 and 0.8. A level is that
            // times another factor from 0.8 to 1.25, so it stays between 0.04 and 1.
            track.loudness = std::clamp(track.loudness * mStep(mRandom), 0.05f, 0.8f);
            for (float& level : track.levels)
                level = track.loudness * mStep(mRandom);
            view->SetLevel(track.meter, track.levels, /*invalidate=*/true);
        }
    }
    void Paint() { view->UI_UpdateNow(Flags<ULong32>(ui::UI_Node::kUpdateWindowNow)); }

    boost::intrusive_ptr<UI_LevelMeterView> view = Fill(new UI_LevelMeterView);

private:
    struct Track {
        unsigned long meter;
        float loudness = 0.3f;
        // Two values for the two channels given to AddMeter. The round brackets matter: braces
        // around the 2 would make one element with the value 2.
        std::vector<float> levels = std::vector<float>(2);
    };

    std::vector<Track> mTracks;
    std::mt19937 mRandom{1};
    std::uniform_real_distribution<float> mStep{0.8f, 1.25f};
};

// Repaints the whole view with unchanged levels, whereas ShowLevels below leaves it to SetLevel
// what has to be painted.
void PaintMeters(benchmark::State& state, bool asLEDs)
{
    Studio studio(asLEDs);
    for ([[maybe_unused]] auto _ : state) {
        studio.view->UI_InvalidateAll();
        studio.Paint();
    }
}
BENCHMARK_CAPTURE(PaintMeters, Plain, false)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(PaintMeters, LEDs, true)->Unit(benchmark::kMicrosecond);

void ShowLevels(benchmark::State& state, bool asLEDs)
{
    Studio studio(asLEDs);
    for ([[maybe_unused]] auto _ : state) {
        studio.ShowLevels();
        studio.Paint();
    }
}
BENCHMARK_CAPTURE(ShowLevels, Plain, false)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(ShowLevels, LEDs, true)->Unit(benchmark::kMicrosecond);

// Counts how often the bar is really drawn. The counter is mutable because UI_Draw is const.
class CountedBar : public UI_ProgressBar {
public:
    void UI_Draw(drawbot::Drawbot* drawbot) const override
    {
        ++paints;
        UI_ProgressBar::UI_Draw(drawbot);
    }
    mutable int paints = 0;
};

void MakeProgress(benchmark::State& state)
{
    constexpr ULong32 kSteps = 1000000;

    benchmarks::Window window;
    auto const bar = window.Fill(new CountedBar);
    for ([[maybe_unused]] auto _ : state) {
        // Reset in each iteration, so the reported counter is that of the last one and not a sum.
        bar->paints = 0;
        // Includes both ends, which makes 1000001 calls. Each asks for an update at once, so the
        // number of paints shows how many steps led to a drawing.
        for (ULong32 i = 0; i <= kSteps; ++i) {
            bar->SetProgress(i, kSteps);
            bar->UI_UpdateNow(Flags<ULong32>(ui::UI_Node::kUpdateWindowNow));
        }
    }
    state.counters["paints"] = bar->paints;
}
BENCHMARK(MakeProgress)->Unit(benchmark::kMillisecond);

class Path : public benchmarks::Window {
public:
    Path() { bar->UI_SetLocalRectF({0, 0, 400, 24}); }

    void AddAtoms(long long count)
    {
        // Has to be a named object: it lasts until the function returns and so spans the
        // additions. A temporary would be gone before the first atom.
        UI_ScUpdatePathBar const update(bar.get());
        for (long long i = 0; i < count; ++i)
            bar->AddPathAtom(ui::UI_NodeManager::Get()->GetOSDrawSupplier(),
                L"Folder " + std::to_wstring(i), /*data=*/nullptr, /*image=*/nullptr,
                /*hasArrow=*/false, /*depressed=*/false);
    }

    boost::intrusive_ptr<UI_PathBar> bar = Fill(new UI_PathBar);
};

void FillPath(benchmark::State& state)
{
    Path path;
    for ([[maybe_unused]] auto _ : state)
        path.AddAtoms(state.range(0));
}
BENCHMARK(FillPath)->Arg(10)->Arg(100)->Arg(1000)->Unit(benchmark::kMicrosecond);

// By one atom and back, painting included
void ScrollPath(benchmark::State& state)
{
    Path path;
    path.AddAtoms(state.range(0));
    // Relies on the scroll view being the first child of the bar.
    auto* const view = path.bar->ChildGetAs<UI_ScrollView>(0, /*plain=*/false);
    float distance = 70;
    for ([[maybe_unused]] auto _ : state) {
        // Goes by -70 and then by 70, so two iterations cancel out.
        distance = -distance;
        view->OffsetScroll({distance, 0}, nullptr, nullptr, /*updateNow=*/true);
    }
}
BENCHMARK(ScrollPath)->Arg(10)->Arg(100)->Arg(1000)->Unit(benchmark::kMicrosecond);

} // namespace
