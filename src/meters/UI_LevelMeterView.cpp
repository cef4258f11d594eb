#include "zylui/meters/UI_LevelMeterView.h"

#include "BarLength.h"
#include "UI_LevelMeterView_ruler.h"
#include "zylcore/system/HighPrecisionTime.h"
#include "zylui/drawbot/HSBColor.h"
#include "zylui/drawbot/SupplierInterface.h"
#include "zylui/themes/DefaultTheme.h"
#include "zylui/ui/MouseEvent.h"
#include "zylui/ui/WeakNode.h"
#include "zylui/utility/StringUtils.h"

#include <cmath>

namespace zylui::controls {

using drawbot::ColorRGBA;
using zylcore::utility::AmplitudeToDecibels;
using zylcore::utility::HighPrecisionTime;

namespace {

constexpr float kNoValley = 2;
constexpr double kSilence = 1e-6; // amplitudes and levels

// Where the middle and the top part of a bar begin
struct SegmentDecibels {
    double first, second;
};
constexpr SegmentDecibels kGradientSegments{-19, -7.5};
constexpr SegmentDecibels kSolidSegments{-18, -6};

// From green over yellow to red. The louder half of the colours lies in the topmost decibels.
ColorRGBA GetLevelColor(double decibels)
{
    struct Anchor {
        double place, red, green, blue;
    };
    constexpr Anchor anchors[] = {
        {0, 55, 140, 70}, {0.5, 55, 245, 70}, {0.75, 245, 245, 70}, {1, 245, 70, 70}};
    constexpr double kQuietest = 65;

    double const place = std::pow(1 - std::min(std::abs(decibels), kQuietest) / kQuietest, 2.3);
    Anchor const* upper = anchors + 1;
    while (place > upper->place)
        ++upper;
    Anchor const& lower = upper[-1];
    double const t = (place - lower.place) / (upper->place - lower.place);
    auto const mix = [t](double a, double b) {
        return static_cast<unsigned char>(a + (b - a) * t);
    };
    ColorRGBA color(0, 1);
    color.FromBytes(mix(lower.red, upper->red), mix(lower.green, upper->green),
        mix(lower.blue, upper->blue), 255);
    return color;
}

} // namespace

UI_LevelMeterView::UI_LevelMeterView()
    : mRulerView(new ui::UI_SubView)
{
    UI_SetClipToSelfEnabled(true);
    CreateDBRuler();
    UpdateLevelMeterColors();
    UpdateLevelMeterSegmentLevels();
    ui::InstallThemeChangedFunction(mHeard.Add([this] { ThemeChanged(); }));

    mSettingsChangedFunction = Callback(
        [self = ui::WeakNode(this)](LevelMeterSettings const& settings) { // hosts may keep it
            if (self)
                self->SettingsChanged(settings);
        });

    mRulerView->UI_SetCustomDrawFunction(mHeard.Add(
        [this](ui::UI_Node const*, drawbot::Drawbot* drawbot) { return DrawRuler(drawbot); }));
    ChildPushBack(mRulerView);
}

UI_LevelMeterView::UI_LevelMeterView(Long32 channelCount, LevelMeterOrientation orientation,
    LevelMeterType type, UTF16String const& name)
    : UI_LevelMeterView()
{
    mOrientation = orientation;
    SetVertical(orientation == kVertical);
    AddMeter(channelCount, type,
        name.empty() ? utility::LocalizeString("$$$/zylui/controls/UI_LevelMeterView/Master=Master")
                     : name);
}

UI_LevelMeterView::~UI_LevelMeterView() = default;

void UI_LevelMeterView::CreateDBRuler()
{
    mRuler = new Ruler_;
    mRuler->SetStyle(Flags<ULong32>(utility::LinearRuler::kDozenSteps));
    mRuler->SetTextNearTickStart(false);
    mRuler->SetMajorTickExtent(0, 4);
    mRuler->SetMinorTickExtent(0, 2);
    mRuler->SetVertical(mVertical);
    mRuler->HideTruncatedStrings(true);
    mRuler->SetFontSize(9);
    mRuler->SetTheme(UI_GetCurrentTheme());
}

boost::intrusive_ptr<utility::LinearRuler> UI_LevelMeterView::GetRuler() const
{
    return mRuler;
}

// Meters

unsigned long UI_LevelMeterView::AddMeter(
    Long32 channelCount, LevelMeterType type, UTF16String const& name)
{
    static unsigned long lastID = 0;

    auto const count = static_cast<std::size_t>(std::max<Long32>(0, channelCount));
    LevelMeterProperty meter;
    meter.mChannelCount = static_cast<Long32>(count);
    meter.mType = type;
    meter.mName = name;
    for (Rects_* const rects : {&meter.mChannelRects, &meter.mClipRects, &meter.mInvalidRects,
             &meter.mLowSegmentRects, &meter.mMidSegmentRects, &meter.mTopSegmentRects,
             &meter.mPeakRects, &meter.mValleyRects})
        rects->resize(count);
    meter.mLevels.resize(count);
    meter.mClipped.resize(count);
    meter.mClipChanged.resize(count);
    meter.mShowMarkers.resize(count, mShowSonaraPeakIndicators);
    meter.mPeaks.resize(count);
    meter.mValleys.resize(count, kNoValley);
    meter.mMaxInputs.resize(count);
    mMeters.emplace(++lastID, std::move(meter));
    return lastID;
}

UI_LevelMeterView::LevelMeterProperty const* UI_LevelMeterView::FindMeter_(unsigned long id) const
{
    auto const found = mMeters.find(id);
    return found == mMeters.end() ? nullptr : &found->second;
}

UI_LevelMeterView::LevelMeterProperty* UI_LevelMeterView::FindMeter_(unsigned long id)
{
    return const_cast<LevelMeterProperty*>(std::as_const(*this).FindMeter_(id));
}

Long32 UI_LevelMeterView::GetChannelCountByID(unsigned long id) const
{
    LevelMeterProperty const* const meter = FindMeter_(id);
    return meter ? meter->mChannelCount : 0;
}

Long32 UI_LevelMeterView::GetChannelCountByIndex(Long32 index) const
{
    if (index < 0 || index >= GetNumMeters())
        return 0;
    return std::next(mMeters.begin(), index)->second.mChannelCount;
}

RectT<float> UI_LevelMeterView::GetMeterRect(unsigned long id, Long32 channel) const
{
    LevelMeterProperty const* const meter = FindMeter_(id);
    if (!meter || channel < -1 || channel >= meter->mChannelCount)
        return {};
    return channel < 0 ? meter->mMeterRect
                       : meter->mChannelRects[static_cast<std::size_t>(channel)];
}

// Levels

void UI_LevelMeterView::SetLevel(
    unsigned long id, std::vector<float> const& levels, bool invalidate)
{
    if (LevelMeterProperty* const meter = FindMeter_(id))
        SetLevel(levels, *meter, invalidate);
}

void UI_LevelMeterView::SetLevel(std::vector<float> const& levels, bool invalidate)
{
    if (!mMeters.empty())
        SetLevel(levels, mMeters.begin()->second, invalidate);
}

void UI_LevelMeterView::SetLevel(unsigned long id, float level, bool invalidate)
{
    if (LevelMeterProperty* const meter = FindMeter_(id))
        UpdateLevels_(*meter, invalidate, [level](std::size_t) { return level; });
}

void UI_LevelMeterView::SetLevel(float level, bool invalidate)
{
    if (!mMeters.empty())
        SetLevel(mMeters.begin()->first, level, invalidate);
}

void UI_LevelMeterView::SetLevel(
    std::vector<float> const& levels, LevelMeterProperty& meter, bool invalidate)
{
    if (levels.size() >= meter.mLevels.size())
        UpdateLevels_(
            meter, invalidate, [&levels](std::size_t channel) { return levels[channel]; });
    else // the bars fall from here on
        meter.mLastUpdateTime = HighPrecisionTime::GetTickCount();
}

template <class GetAmplitude>
void UI_LevelMeterView::UpdateLevels_(
    LevelMeterProperty& meter, bool invalidate, GetAmplitude const& getAmplitude)
{
    constexpr double kFallTime = 400; // of a silent channel through the whole scale
    constexpr double kDecay = 0.15; // of what another one falls at each update
    constexpr double kDynamicPeakTime = 2000;

    long long const now = HighPrecisionTime::GetTickCount();
    bool const isFirst = meter.mLastUpdateTime == 0;
    double const elapsed = HighPrecisionTime::GetElapsedMilliseconds(now, meter.mLastUpdateTime);
    double const fall = isFirst ? 1 : elapsed / kFallTime;
    double const decay = isFirst ? 1 : kDecay;
    meter.mLastUpdateTime = now;
    bool const startsAnew = mShowDynamicPeaks
        && (isFirst
            || HighPrecisionTime::GetElapsedMilliseconds(now, meter.mDynamicPeakTime)
                > kDynamicPeakTime);
    if (startsAnew)
        meter.mDynamicPeakTime = now;

    for (std::size_t i = 0; i < meter.mLevels.size(); ++i) {
        float const amplitude = getAmplitude(i);
        double target = 0;
        if (amplitude >= mClippedRefDB) {
            target = 1;
            if (!meter.mClipped[i])
                meter.mClipChanged[i] = true;
            meter.mClipped[i] = true;
            meter.mShowMarkers[i] = true;
        } else if (amplitude > kSilence) {
            double const decibels = AmplitudeToDecibels(amplitude);
            target = GetScalePosition_(decibels);
            meter.mShowMarkers[i] =
                mFaderTranslator || decibels >= mMinDB || mShowSonaraPeakIndicators;
        } else { // or no number
            meter.mShowMarkers[i] = mShowSonaraPeakIndicators;
        }

        double const old = meter.mLevels[i];
        double const shown = target == 0 ? std::max(0., old - fall)
            : target < old               ? old - (old - target) * decay
                                         : target;
        auto const level = static_cast<float>(shown);
        meter.mLevels[i] = level;
        meter.mPeaks[i] = startsAnew ? level : std::max(meter.mPeaks[i], level);
        meter.mMaxInputs[i] = std::max(startsAnew ? 0 : meter.mMaxInputs[i], amplitude);
        float const lowest = startsAnew ? level : std::min(meter.mValleys[i], level);
        meter.mValleys[i] = lowest > kSilence ? lowest : kNoValley;
        UpdateLevelMeterDrawingRects(static_cast<Long32>(i), meter);
    }
    if (invalidate)
        InvalidateChanges_(meter);
}

void UI_LevelMeterView::InvalidateChanges_(LevelMeterProperty& meter)
{
    RectT<float> changed;
    for (RectT<float>& strip : meter.mInvalidRects)
        changed.Union(std::exchange(strip, {}));
    if (changed.IsEmpty())
        return;

    // Many strips, each at a height of its own, would cut the window's area into thousands of
    // pieces. On common lines they stay few.
    constexpr float kDistance = 16;
    BarAxis const axis(mVertical);
    auto const [first, last] = axis.GetSpan(changed);
    changed = axis.PlaceBetween(changed, std::floor(first / kDistance) * kDistance,
        std::ceil(last / kDistance) * kDistance);
    meter.mRepaintRect = changed;
    InvalidateRect(*this, changed);
}

void UI_LevelMeterView::RefreshMeters()
{
    for (auto& [id, meter] : mMeters)
        InvalidateChanges_(meter);
}

float UI_LevelMeterView::GetGreatestPeakValue() const
{
    float greatest = 0;
    if (!mMeters.empty()) {
        for (float const input : mMeters.begin()->second.mMaxInputs)
            greatest = std::max(greatest, input);
    }
    return greatest;
}

// Resets

void UI_LevelMeterView::ResetLevels()
{
    for (auto& [id, meter] : mMeters) {
        std::fill(meter.mLevels.begin(), meter.mLevels.end(), 0.f);
        std::fill(meter.mValleys.begin(), meter.mValleys.end(), kNoValley);
        if (mShowDynamicPeaks) {
            std::fill(meter.mPeaks.begin(), meter.mPeaks.end(), 0.f);
            std::fill(meter.mMaxInputs.begin(), meter.mMaxInputs.end(), 0.f);
            meter.mShowMarkers.assign(meter.mShowMarkers.size(), mShowSonaraPeakIndicators);
        }
    }
    UpdateAllLevelMeterDrawingRects();
}

void UI_LevelMeterView::ResetMeters()
{
    ResetLevels();
    RefreshMeters();
}

void UI_LevelMeterView::ResetPeaksAndValleys()
{
    for (auto& [id, meter] : mMeters) {
        meter.mPeaks = meter.mLevels;
        std::fill(meter.mValleys.begin(), meter.mValleys.end(), kNoValley);
        std::fill(meter.mMaxInputs.begin(), meter.mMaxInputs.end(), 0.f);
    }
}

void UI_LevelMeterView::ResetAndUpdatesPeaksAndValleys()
{
    ResetPeaksAndValleys();
    UpdateAllLevelMeterDrawingRects();
    RefreshMeters();
}

void UI_LevelMeterView::ResetClippedStates()
{
    for (auto& [id, meter] : mMeters) {
        meter.mClipped.assign(meter.mClipped.size(), false);
        meter.mClipChanged.assign(meter.mClipChanged.size(), false);
    }
    UI_InvalidateAll();
}

void UI_LevelMeterView::Reset()
{
    ResetLevels();
    ResetPeaksAndValleys();
    ThemeChanged(); // the colours and parts of the bars follow the scale, too
}

// Scale

void UI_LevelMeterView::SetScaleValue_(float value, bool isValid, float& member)
{
    if (!isValid || !std::isfinite(value))
        return;
    member = value;
    Reset();
}

void UI_LevelMeterView::SetMaxDBValue(float decibels)
{
    SetScaleValue_(decibels, decibels > mMinDB, mMaxDB);
    if (mFaderTranslator)
        CreateFaderTranslator(static_cast<float>(mFaderTranslator->GetZeroPosition()));
}

void UI_LevelMeterView::SetClippedRefDBValue(float amplitude)
{
    if (std::isfinite(amplitude))
        mClippedRefDB = amplitude;
}

void UI_LevelMeterView::CreateFaderTranslator(float zeroPosition)
{
    if (!std::isfinite(zeroPosition))
        return;
    mFaderTranslator = new zylcore::utility::FaderTranslator<double>(zeroPosition, mMaxDB);
    Reset();
}

double UI_LevelMeterView::GetScalePosition_(double decibels) const
{
    double const range = static_cast<double>(mMaxDB) - mMinDB;
    return mFaderTranslator ? mFaderTranslator->GetNormalizedValue(decibels)
                            : std::clamp((decibels - mMinDB) / range, 0., 1.);
}

// Look

bool UI_LevelMeterView::UsesGradient_() const
{
    drawbot::SupplierInterface const* const supplier = UI_GetDrawSupplier();
    return mShowGradient && (!supplier || supplier->GetShadersEnabled());
}

void UI_LevelMeterView::UpdateLevelMeterSegmentLevels()
{
    SegmentDecibels const segments = UsesGradient_() ? kGradientSegments : kSolidSegments;
    mSegmentLevel1 = static_cast<float>(GetScalePosition_(segments.first));
    mSegmentLevel2 = static_cast<float>(GetScalePosition_(segments.second));
}

void UI_LevelMeterView::UpdateLevelMeterColors()
{
    SegmentDecibels const segments = UsesGradient_() ? kGradientSegments : kSolidSegments;
    mGradientBottomColor = GetLevelColor(mMinDB);
    mLowSegmentColor = mGradientLowColor = GetLevelColor(segments.first);
    mMidSegmentColor = mGradientMidColor = GetLevelColor(segments.second);
    mTopSegmentColor = GetLevelColor(0);
    UpdateColorGradientKeyframes();

    auto const theme = UI_GetCurrentTheme();

    // Darker than the panel around
    float hue = 0;
    float saturation = 0;
    float brightness = 0;
    drawbot::RGBtoHSB(theme->GetColor(ui::kColorWindow), hue, saturation, brightness, false);
    float const background = std::clamp(brightness - 0.25f, 0.f, 0.5f);
    float const frame = background < 0.25f ? brightness + 0.1f : background - 0.25f;
    mBackgroundColor = drawbot::HSBtoRGB(hue, saturation, background, 1);
    mFrameColor = drawbot::HSBtoRGB(hue, saturation, frame, 1);
}

void UI_LevelMeterView::UpdateColorGradientKeyframes()
{
    auto const getPlace = [this](double decibels) {
        return static_cast<float>(GetScalePosition_(decibels));
    };
    mGradientKeyframes = {{0.f, mGradientBottomColor},
        {getPlace(kGradientSegments.first), mGradientLowColor},
        {getPlace(kGradientSegments.second), mGradientMidColor}, {getPlace(0), mTopSegmentColor}};
    if (mGradientKeyframes.back().first < 1)
        mGradientKeyframes.emplace_back(1.f, mTopSegmentColor);
    mGradient = {};
}

void UI_LevelMeterView::SetShowSonaraPeakIndicators(bool show)
{
    mShowSonaraPeakIndicators = show;
    ResetMeters();
}

void UI_LevelMeterView::SetShowGradient(bool show)
{
    mShowGradient = show;
    ThemeChanged();
}

void UI_LevelMeterView::SetMeterGap(float gap)
{
    if (std::isfinite(gap) && gap >= 0)
        SetLayout_(gap, mMeterGap);
}

void UI_LevelMeterView::ThemeChanged()
{
    mRuler->SetTheme(UI_GetCurrentTheme());
    UpdateLevelMeterSegmentLevels();
    UpdateLevelMeterColors();
    ArrangeMeters();
}

void UI_LevelMeterView::UI_ThemeUpdated(Flags<ULong32> flags)
{
    ThemeChanged();
    UI_SubView::UI_ThemeUpdated(flags);
}

// The window decides whether there are gradients.
void UI_LevelMeterView::UI_NodeChanged(NodeChange change)
{
    UI_SubView::UI_NodeChanged(change);
    if (change == kNodeChangeParent || change == kNodeChangeNativeWindow)
        ThemeChanged();
}

void UI_LevelMeterView::SettingsChanged(LevelMeterSettings const& settings)
{
    if (settings.mMinDB != mMinDB)
        SetMinDBValue(settings.mMinDB);
    if (settings.mAction == LevelMeterSettings::kResetIndicators) {
        ResetPeaksAndValleys();
        ResetClippedStates();
    }
    mShowValley = settings.mShowValleys;
    mShowDynamicPeaks = settings.mDynamicPeaks;
    mShowGradient = settings.mShowGradient;
    mShowLEDMeters = settings.mLEDMeters;
    ThemeChanged();
}

// Mouse

bool UI_LevelMeterView::UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event)
{
    if (event.IsLeftButtonSingleDown()) {
        ResetPeaksAndValleys();
        ResetClippedStates();
        UpdateAllLevelMeterDrawingRects();
    } else if (event.IsContextMenuClick() && mContextMenuHandler && *mContextMenuHandler) {
        CallFunction(mContextMenuHandler, boost::intrusive_ptr<UI_LevelMeterView>(this), event);
        return true;
    }
    return UI_SubView::UI_DoMouseEvent(target, event);
}

} // namespace zylui::controls
