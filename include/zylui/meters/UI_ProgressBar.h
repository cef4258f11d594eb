#pragma once

#include "zylui/controls/UI_ControlView.h"
#include "zylui/drawbot/KeptPicture.h"

namespace zylui::controls {

// Shows how much of a job is done. While nobody knows, after SetValueUnknown(), stripes run over a
// full bar.
class ZYLUI_API UI_ProgressBar : public UI_ControlView {
public:
    UI_ProgressBar();

    // May be called for every small step: the bar is repainted where its end moved by a pixel.
    void SetProgress(ULong32 amount, ULong32 total);
    ULong32 GetAmount() const { return mAmount; }
    ULong32 GetTotal() const { return mTotal; } // 0 is an empty bar

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    bool UI_DoTimerNotify(Long32 id) override;

    // AccessibleObject
    bool Acc_GetName(UTF16String& name) const override; // the tool tip, else a label gives one
    bool Acc_GetValue(UTF16String& value) const override;

protected:
    // UI_Node
    void UI_NodeChanged(NodeChange change) override;
    void UI_ThemeUpdated(Flags<ULong32> flags) override;

    // UI_ControlView
    void KnownValueStateChanged() override;

    virtual void DrawBarberShop(drawbot::Drawbot* drawbot) const; // the stripes

    void ThemeChanged() { ResetCachesAndInvalidate(); }
    void ResetCachesAndInvalidate();

    // The pictures of which painting shows parts. They are made with the first paint, or ahead by
    // these: those that are missing, or all.
    void InitCacheImages(RectT<float> const& bounds) const;
    void RenderCacheImages(RectT<float> const& bounds) const;

private:
    static constexpr Long32 kStripeWidth_ = 21; // a pen of 15 at 45 degrees

    float GetFillWidth_() const;
    void RunStripes_();
    void DrawImages_(RectT<float> const& bounds, RectT<float> const& filled,
        RectT<float> const& rest, drawbot::Drawbot* drawbot) const;

    ULong32 mAmount = 0;
    ULong32 mTotal = 1;
    Connections mHeard;
    mutable drawbot::KeptPicture mTrackImage;
    mutable drawbot::KeptPicture mFillImage;
    Long32 mStripeOffset = -kStripeWidth_;
    Long32 mTimerID;
};

} // namespace zylui::controls
