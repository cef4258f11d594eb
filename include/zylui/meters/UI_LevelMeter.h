#pragma once

#include "zylui/controls/UI_ControlView.h"
#include "zylui/drawbot/KeptPicture.h"

namespace zylui::controls {

// The level of one audio channel on a scale of 48 decibels. It rises at once and falls slowly, with
// each further call of SetLevel(). Positions on the scale go from 0 to 1, where 1 is full
// amplitude.
class ZYLUI_API UI_LevelMeter : public UI_ControlView {
public:
    using ClipIndicatorResetCallback =
        boost::shared_ptr<boost::function<void(boost::intrusive_ptr<UI_LevelMeter>)>>;
    using ContextMenuHandler = boost::shared_ptr<
        boost::function<void(boost::intrusive_ptr<UI_LevelMeter>, ui::MouseEvent const&)>>;

    static constexpr ULong32 kDefaultClipIndicatorSize = 4;

    UI_LevelMeter();

    // Takes an amplitude from 0 to 1 and answers a position: 0.5 is 6 dB below the top, 0.87.
    void SetLevel(float amplitude);
    float GetLevel() const { return mLevel; }
    float GetAmplitude() const; // that SetLevel() makes this level of
    void Reset();

    // How fast the level may fall, by so many calls of SetLevel() in a second
    void SetFallbackAndUpdateRate(float fallbackDecibelsPerSecond, float updatesPerSecond);
    float GetFallbackdBPerSecond() const { return mFallbackDecibelsPerSecond; }
    float GetUpdatesPerSecond() const { return mUpdatesPerSecond; }

    bool IsOrientationVertical() const { return mVertical; }
    void SetOrientation(bool vertical) { SetAndResetCaches_(vertical, mVertical); }

    // The positions where the bar changes its colour
    float GetCautionThreshold() const { return mCautionThreshold; }
    void SetCautionThreshold(float position) { SetThreshold_(position, mCautionThreshold); }
    float GetWarningThreshold() const { return mWarningThreshold; }
    void SetWarningThreshold(float position) { SetThreshold_(position, mWarningThreshold); }

    // A light at the loud end, which the owner switches on. A click puts it out.
    bool IsPeakClipped() const { return mPeakClipped; }
    void SetPeakClipped(bool clipped);
    bool GetShowClipIndicator() const { return mShowClipIndicator; }
    void SetShowClipIndicator(bool show) { SetAndResetCaches_(show, mShowClipIndicator); }
    ULong32 GetClipIndicatorSize() const { return mClipIndicatorSize; }
    void SetClipIndicatorSize(ULong32 size); // at least 2
    void SetClipIndicatorResetCallback(ClipIndicatorResetCallback const& callback)
    {
        mClipIndicatorResetCallback = callback;
    }
    void SetContextMenuHandlerCallback(ContextMenuHandler const& handler)
    {
        mContextMenuHandler = handler;
    }

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;
    UTF16String UI_GetToolTip() override; // the decibels at the mouse, else that of the owner

protected:
    // UI_Node
    void UI_NodeChanged(NodeChange change) override;
    void UI_ThemeUpdated(Flags<ULong32> flags) override;
    void UI_MouseOverChanged() override;

    void ThemeChanged() { ResetCachesAndInvalidate(); }
    void ResetCachesAndInvalidate();

    // The pictures of which painting shows parts. They are made with the first paint, or ahead by
    // these: those that are missing, or all.
    void InitCacheImages(RectT<float> const& bounds) const;
    void RenderCacheImages(RectT<float> const& bounds) const;

private:
    template <class T> void SetAndResetCaches_(T const& value, T& member)
    {
        if (std::exchange(member, value) != value)
            ResetCachesAndInvalidate();
    }
    void SetThreshold_(float position, float& member);
    float GetClipSize_() const; // 0 while the indicator is hidden
    float GetFullLength_() const; // of the lit bar at a level of 1
    float GetLitLength_(float viewScale) const;
    RectT<float> GetClipRect_() const;
    void DrawImage_(bool lit, RectT<float> const& bounds, RectT<float> const& part,
        drawbot::Drawbot* drawbot) const;
    void ShowDecibelsAt_(PointT<float> const& point); // in the tool tip
    void ForgetDecibels_(); // until the next move

    float mLevel = 0;
    float mCautionThreshold = 0.625f; // -18 dB
    float mWarningThreshold = 0.9375f; // -3 dB
    float mUpdatesPerSecond = 25;
    float mFallbackDecibelsPerSecond = 20;
    bool mVertical = true;
    bool mShowClipIndicator = true;
    bool mPeakClipped = false;
    ULong32 mClipIndicatorSize = kDefaultClipIndicatorSize;
    UTF16String mDecibels;
    Connections mHeard;
    mutable drawbot::KeptPicture mUnlitImage;
    mutable drawbot::KeptPicture mLitImage;
    ClipIndicatorResetCallback mClipIndicatorResetCallback;
    ContextMenuHandler mContextMenuHandler;
};

} // namespace zylui::controls
