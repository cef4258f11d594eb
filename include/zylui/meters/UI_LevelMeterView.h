#pragma once

#include "zylcore/objects/SharedFunctions.h"
#include "zylcore/scales/FaderTranslator.h"
#include "zylui/drawbot/LinearShaderP.h"
#include "zylui/sliders/LinearRuler.h"
#include "zylui/ui/UI_SubView.h"

#include <map>
#include <utility>

namespace zylui::controls {

// Audio meters side by side, each with a bar for every channel, and a ruler in decibels. Bars rise
// at once and fall slowly, with each further level: a host whose film has stopped goes on to set 0
// for half a second, or they would stand still. They keep markers of the highest and lowest levels,
// and a light that a clipped channel switches on; a click resets these.
//
//     boost::intrusive_ptr<UI_LevelMeterView> const view(
//         new UI_LevelMeterView(2, UI_LevelMeterView::kAutomatic, {}, L"Master"));
//     view->UI_SetLocalRectF({10, 10, 60, 200});
//     view->UI_Show(true);
//     panel.ChildPushBack(view);
//     view->SetLevel({left, right}, /*invalidate=*/true); // amplitudes, many times a second
class ZYLUI_API UI_LevelMeterView : public ui::UI_SubView {
public:
    enum LevelMeterOrientation : int {
        kAutomatic = 0, // bars follow the longer side of the view
        kVertical = 1,
        kHorizontal = 2,
    };
    enum LevelMeterType : int {
        kShownWhenCompact = 2, // others hide where several meters have no room beside the ruler
    };

    // What people choose in the host's menu
    struct LevelMeterSettings {
        enum Action : ULong32 { kResetIndicators = 1 };

        ULong32 mAction = 0;
        float mMinDB = -60;
        bool mDynamicPeaks = true;
        bool mShowValleys = false;
        bool mShowGradient = true;
        bool mLEDMeters = true;
    };

    // One meter; the vectors have an entry for each channel. Levels go from 0 at the quiet end of
    // the bar to 1.
    struct LevelMeterProperty {
        using Rects = std::vector<RectT<float>>;

        Long32 mChannelCount = 0;
        LevelMeterType mType{};
        UTF16String mName;
        RectT<float> mMeterRect;
        long long mDynamicPeakTime = 0; // when peaks and valleys last began anew
        long long mLastUpdateTime = 0; // 0 before the first levels
        bool mShown = true;
        Rects mChannelRects;
        Rects mClipRects;
        Rects mInvalidRects; // what changed since it was last invalidated
        Rects mLowSegmentRects; // the lit parts of the bar
        Rects mMidSegmentRects;
        Rects mTopSegmentRects;
        Rects mPeakRects;
        Rects mValleyRects;
        std::vector<float> mLevels;
        std::vector<bool> mClipped;
        std::vector<bool> mClipChanged;
        std::vector<bool> mShowMarkers;
        std::vector<float> mPeaks;
        std::vector<float> mValleys; // 2 is none
        std::vector<float> mMaxInputs; // the highest amplitudes
        RectT<float> mRepaintRect; // what the last levels changed, and so mostly what is painted
    };

    using SettingsChangedFunction =
        boost::shared_ptr<boost::function<void(LevelMeterSettings const&)>>;
    using ContextMenuHandler = boost::shared_ptr<
        boost::function<void(boost::intrusive_ptr<UI_LevelMeterView>, ui::MouseEvent const&)>>;

    UI_LevelMeterView();
    UI_LevelMeterView(Long32 channelCount, LevelMeterOrientation orientation, LevelMeterType type,
        UTF16String const& name);
    ~UI_LevelMeterView() override;

    // Meters stand in the order of their identifiers. Added and removed ones show after
    // ArrangeMeters().
    unsigned long AddMeter(Long32 channelCount, LevelMeterType type, UTF16String const& name);
    void RemoveMeter(unsigned long id) { mMeters.erase(id); }
    void RemoveAllMeters() { mMeters.clear(); }
    void ArrangeMeters() { ArrangeWithin_(UI_GetLocalRectF(false)); }
    Long32 GetNumMeters() const { return static_cast<Long32>(mMeters.size()); }
    Long32 GetChannelCountByID(unsigned long id) const;
    Long32 GetChannelCountByIndex(Long32 index) const;
    RectT<float> GetMeterRect(unsigned long id, Long32 channel) const; // -1 is the whole meter

    // Take amplitudes, of which 1 is 0 dB: one for each channel or one for all, for the first meter
    // if none is named. Without invalidating, the changes show after RefreshMeters().
    void SetLevel(unsigned long id, std::vector<float> const& levels, bool invalidate);
    void SetLevel(std::vector<float> const& levels, bool invalidate);
    void SetLevel(unsigned long id, float level, bool invalidate);
    void SetLevel(float level, bool invalidate);
    void RefreshMeters();
    float GetGreatestPeakValue() const; // the highest amplitude of the first meter

    void ResetMeters(); // but for peaks that are to stay, after SetShowDynamicPeaks(false)
    void ResetPeaksAndValleys();
    void ResetAndUpdatesPeaksAndValleys();
    void ResetClippedStates();

    // The scale. A minimum that is not below the maximum is refused, as is what is no number.
    float GetMinDBValue() const { return mMinDB; }
    void SetMinDBValue(float decibels) { SetScaleValue_(decibels, decibels < mMaxDB, mMinDB); }
    float GetMaxDBValue() const { return mMaxDB; }
    void SetMaxDBValue(float decibels);
    float GetZeroRefDBValue() const { return mZeroRefDB; }
    // The level that the ruler calls 0
    void SetZeroRefDBValue(float zero) { SetScaleValue_(zero, zero > mMinDB, mZeroRefDB); }
    float GetClippedRefDBValue() const { return mClippedRefDB; }
    void SetClippedRefDBValue(float amplitude); // from which on a channel clips; no decibels
    void CreateFaderTranslator(float zeroPosition); // bends the scale, with 0 dB at that part of it
    boost::intrusive_ptr<zylcore::utility::FaderTranslator<double>> GetFaderTranslator() const
    {
        return mFaderTranslator;
    }
    boost::intrusive_ptr<utility::LinearRuler> GetRuler() const;

    // Look
    void SetOrientation(LevelMeterOrientation orientation)
    {
        SetLayout_(orientation, mOrientation);
    }
    bool GetShowValley() const { return mShowValley; }
    void SetShowValley(bool show) { SetLayout_(show, mShowValley); }
    bool GetShowPeaks() const { return mShowPeaks; }
    void SetShowPeaks(bool show) { SetLayout_(show, mShowPeaks); }
    bool GetShowDynamicPeaks() const { return mShowDynamicPeaks; }
    void SetShowDynamicPeaks(bool show) { mShowDynamicPeaks = show; } // begin anew every 2 seconds
    bool GetShowSonaraPeakIndicators() const { return mShowSonaraPeakIndicators; }
    void SetShowSonaraPeakIndicators(bool show); // markers stay while a channel is silent
    bool GetShowClipIndicators() const { return mShowClipIndicators; }
    void SetShowClipIndicators(bool show) { SetLayout_(show, mShowClipIndicators); }
    void SetShowRuler(bool show) { SetLayout_(show, mShowRuler); }
    void SetShowLEDMeters(bool show) { SetLayout_(show, mShowLEDMeters); }
    void SetShowGradient(bool show);
    void SetMeterGap(float gap);

    // The function changes the settings of this view, as long as there is one.
    SettingsChangedFunction GetLevelMeterSettingsChangedFunction() const
    {
        return mSettingsChangedFunction;
    }
    void SetContextMenuHandlerCallback(ContextMenuHandler const& handler)
    {
        mContextMenuHandler = handler;
    }

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;

protected:
    using Rects_ = LevelMeterProperty::Rects;

    // UI_Node
    void UI_SizeChanged(RectT<float> const& bounds) override;
    void UI_NodeChanged(NodeChange change) override;
    void UI_ThemeUpdated(Flags<ULong32> flags) override;

    virtual void DrawMeters(drawbot::Drawbot* drawbot) const;
    virtual void DrawFrames(drawbot::Drawbot* drawbot, LevelMeterProperty const& meter) const;
    virtual void DrawMeterValues(drawbot::Drawbot* drawbot, LevelMeterProperty const& meter) const;
    virtual void DrawMeterBar(drawbot::Drawbot* drawbot, RectT<float> const& low,
        RectT<float> const& middle, RectT<float> const& top, RectT<float> const& channel) const;
    virtual void UpdateLevelMeterRulerRect(RectT<float> const& bounds);
    virtual void UpdateLevelMeterColors();
    virtual void SettingsChanged(LevelMeterSettings const& settings);
    virtual void ResetLevels();

    void SetLevel(std::vector<float> const& levels, LevelMeterProperty& meter, bool invalidate);
    void CreateDBRuler(); // in place of the last one; the next layout gives it its place and range
    void Reset();
    void ThemeChanged();
    void UpdateLevelMeterSegmentLevels();
    void UpdateLevelMeterRect(RectT<float> const& bounds);
    void UpdateLevelMeterDrawingRects(Long32 channel, LevelMeterProperty& meter);
    void UpdateAllLevelMeterDrawingRects();
    void CalculateLevelMeterDrawingRects(double level, double peak, double valley,
        RectT<float> const& channel, RectT<float>& low, RectT<float>& middle, RectT<float>& top,
        RectT<float>& peakMarker, RectT<float>& valleyMarker) const;
    RectT<float> GetRulerViewRect(bool forDrawing) const;
    bool DrawRuler(drawbot::Drawbot* drawbot) const;
    void UpdateColorGradientKeyframes(); // after a change of the colours of levels

    // What subclasses paint, and with which colours
    std::map<unsigned long, LevelMeterProperty> mMeters;
    bool mVertical = false;
    drawbot::ColorRGBA mBackgroundColor{0, 1};
    drawbot::ColorRGBA mFrameColor{0.2f, 1};
    drawbot::ColorRGBA mPeakColor{1, 1, 0, 1};
    drawbot::ColorRGBA mValleyColor{0.28627452f, 0.34901962f, 0.5058824f, 1};
    drawbot::ColorRGBA mGradientBottomColor{0, 1};
    drawbot::ColorRGBA mLowSegmentColor{0, 1};
    drawbot::ColorRGBA mGradientLowColor{0, 1};
    drawbot::ColorRGBA mMidSegmentColor{0, 1};
    drawbot::ColorRGBA mGradientMidColor{0, 1};
    drawbot::ColorRGBA mTopSegmentColor{0, 1};

private:
    using Stops_ = drawbot::LinearShaderP::Stops_;
    class Ruler_;

    struct Gradient_ {
        float start = 0;
        float end = 0; // along the bars
        drawbot::LinearShaderP shader;
    };

    void ArrangeWithin_(RectT<float> const& bounds);
    template <class T> void SetLayout_(T value, T& member)
    {
        if (std::exchange(member, value) != value)
            ArrangeMeters();
    }
    void SetScaleValue_(float value, bool isValid, float& member);
    void SetVertical(bool vertical);
    bool UsesGradient_() const;
    double GetScalePosition_(double decibels) const;
    LevelMeterProperty* FindMeter_(unsigned long id);
    LevelMeterProperty const* FindMeter_(unsigned long id) const;
    template <class GetAmplitude>
    void UpdateLevels_(
        LevelMeterProperty& meter, bool invalidate, GetAmplitude const& getAmplitude);
    void InvalidateChanges_(LevelMeterProperty& meter);
    RectT<float> GetBarArea_(RectT<float> const& rect) const;
    void PlaceChannels_(LevelMeterProperty& meter);

    Connections mHeard;
    boost::intrusive_ptr<Ruler_> mRuler;
    boost::intrusive_ptr<ui::UI_SubView> mRulerView;
    float mMinDB = -60;
    float mMaxDB = 0;
    float mZeroRefDB = 0;
    float mClippedRefDB = 4;
    LevelMeterOrientation mOrientation = kAutomatic;
    RectT<float> mRulerRect;
    bool mShowValley = false;
    bool mShowGradient = true;
    bool mShowDynamicPeaks = true;
    bool mShowPeaks = true;
    bool mShowClipIndicators = true;
    bool mShowRuler = true;
    bool mShowLEDMeters = true;
    bool mShowSonaraPeakIndicators = false;
    float mSegmentLevel1 = 0; // where the middle and the top part of a bar begin
    float mSegmentLevel2 = 0;
    float mMeterGap = 5;
    Stops_ mGradientKeyframes;
    mutable Gradient_ mGradient; // of the last bar, which is that of the next one as well
    SettingsChangedFunction mSettingsChangedFunction;
    ContextMenuHandler mContextMenuHandler;
    boost::intrusive_ptr<zylcore::utility::FaderTranslator<double>> mFaderTranslator;
};

} // namespace zylui::controls
