/*
 * Fills a page with level meters, progress bars and a frame rate view, and drives the meters from
 * one simulated tone. FillMeterPage builds the controls, keeps pointers to the meters in a shared
 * Meters and installs a timer; a tick calls Meters::Play, which moves the clock on and hands the
 * result of GetAmplitude to the meters, channel by channel. The frame rate view has to be set
 * before the first Play, which dereferences it.
 */
#include "Gallery.h"
#include "zylui/meters/UI_FrameRateView.h"
#include "zylui/meters/UI_LevelMeter.h"
#include "zylui/meters/UI_LevelMeterView.h"
#include "zylui/meters/UI_ProgressBar.h"

namespace gallery {

using namespace zylui::controls;
using zylui::PointT;

namespace {

// A tone that swells within three seconds, clips for half a second and falls silent.
float GetAmplitude(float seconds)
{
    constexpr float kPeriod = 5;
    constexpr float kFullAt = 3;
    constexpr float kSilentFrom = 3.5f;

    float const time = std::fmod(seconds, kPeriod);
    // The exponent climbs evenly from -2.5 to 0, so the swell rises steadily in decibels: about
    // 0.003 at 0 seconds, 0.056 at 1.5 and just under 1 at 3. The 1.2 after that exceeds 1, the
    // limit past which Play reports clipping.
    return time < kFullAt    ? std::pow(10.f, (time / kFullAt - 1) * 2.5f)
        : time < kSilentFrom ? 1.2f
                             : 0;
}

// At rest no heavier than what stands around it
class Meter : public UI_LevelMeterView {
public:
    using UI_LevelMeterView::UI_LevelMeterView;

private:
    void UpdateLevelMeterColors() override
    {
        // Runs first, so that the two colours below have the last word over what the base class
        // sets.
        UI_LevelMeterView::UpdateLevelMeterColors();
        mBackgroundColor = GetThemeColor(zylui::ui::kColorMeter);
        mFrameColor = GetThemeColor(zylui::ui::kColorMeterFrame);
    }
};

// Everything that shows the tone. Each channel hears it a little later than the one before.
struct Meters {
    std::vector<UI_LevelMeterView*> views;
    std::vector<UI_LevelMeter*> single;
    UI_FrameRateView* frameRate = nullptr;
    float seconds = 2.2f;

    void Play(float elapsed)
    {
        constexpr float kDelay = 0.12f;

        seconds += elapsed;
        // Channel i lags by i * 0.12 seconds, so the sixth channel shows what the first showed 0.6
        // seconds ago.
        for (UI_LevelMeterView* const view : views) {
            std::vector<float> levels;
            for (int i = 0; i < view->GetChannelCountByIndex(0); ++i)
                levels.push_back(GetAmplitude(seconds - kDelay * static_cast<float>(i)));
            view->SetLevel(levels, /*invalidate=*/true);
        }
        for (std::size_t i = 0; i < single.size(); ++i) {
            float const amplitude = GetAmplitude(seconds - kDelay * static_cast<float>(i));
            single[i]->SetLevel(amplitude);
            if (amplitude > 1)
                single[i]->SetPeakClipped(true);
        }
        frameRate->UI_InvalidateAll();
    }
};

UI_LevelMeterView* AddView(Rows& rows, PointT<float> const& size, int channelCount)
{
    auto& view = rows.Add<Meter>(size, channelCount, UI_LevelMeterView::kAutomatic,
        UI_LevelMeterView::LevelMeterType(), L"");
    view.SetClippedRefDBValue(1);
    return &view;
}

void FillMeters(Rows& rows, Meters& meters)
{
    constexpr float kHeight = 190;

    rows.StartGroup(L"A tone swells, clips and falls silent; a click resets the lights");
    rows.StartRow(L"Stereo and surround", kHeight);
    meters.views.push_back(AddView(rows, {58, kHeight}, 2));
    meters.views.push_back(AddView(rows, {110, kHeight}, 6));
    meters.views.back()->SetShowLEDMeters(false);
    meters.views.back()->SetShowValley(true);
    for (int i = 0; i < 2; ++i)
        meters.single.push_back(&rows.Add<UI_LevelMeter>({14, kHeight}));
    rows.StartRow(L"Lying", 48);
    meters.views.push_back(AddView(rows, {300, 48}, 2));
    auto& lying = rows.Add<UI_LevelMeter>({96, 14});
    lying.SetOrientation(false);
    meters.single.push_back(&lying);
}

void FillProgressBars(Rows& rows)
{
    constexpr PointT<float> kSize(300, 12);

    rows.StartGroup(L"Progress bars");
    // The first entry spells out std::pair so that the type of the list can be deduced; the braces
    // after it are converted to that type.
    for (auto const& [name, percentage] :
        {std::pair(L"Not begun", 0), {L"40 percent", 40}, {L"Done", 100}}) {
        rows.StartRow(name, 14);
        rows.Add<UI_ProgressBar>(kSize).SetProgress(static_cast<zylui::ULong32>(percentage), 100);
    }
    rows.StartRow(L"Nobody knows", 14);
    rows.Add<UI_ProgressBar>(kSize).SetValueUnknown();
}

} // namespace

void FillMeterPage(zylui::ui::UI_SubView& page)
{
    constexpr float kSecondsPerFrame = 0.04f;

    Rows rows(page);
    // Shared with the timer callback, whose copy keeps this state alive after the function
    // returns.
    auto const meters = boost::make_shared<Meters>();
    FillMeters(rows, *meters);
    FillProgressBars(rows);
    rows.StartRow(L"Frame rate", 18);
    meters->frameRate = &rows.Add<UI_FrameRateView>({60, 18});
    meters->Play(0);

    zylui::Long32 const timer = zylui::ui::UI_NodeManager::Get()->GetUniqueTimerID();
    page.UI_InstallTimerNotifyFunction(Callback([meters, timer](zylui::Long32 id) {
        // Ticks with another ID leave the tone where it is, and the result says so to the caller.
        if (id == timer)
            meters->Play(kSecondsPerFrame);
        return id == timer;
    }));
    page.UI_InstallTimer(kSecondsPerFrame, timer);
}

} // namespace gallery
