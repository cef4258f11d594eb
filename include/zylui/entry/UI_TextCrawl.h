#pragma once

#include "zylui/controls/UI_ControlView.h"
#include "zylui/entry/DrawTextCrawlParameters.h"
#include "zylui/utility/OS_Time.h"

#include <optional>

namespace zylui::controls {

// Text that rolls up through its frame like closing credits, from its first painting on. Its lines
// break where the frame ends.
//
// Tags at the start of a paragraph set its look: <B> bold, <I> italic, <S4> 4 larger, <L2> lines 2
// further apart, <P10> a gap of 10 before it.
class ZYLUI_API UI_TextCrawl : public UI_ControlView {
public:
    static constexpr Long32 DEFAULT_CRAWL_RATE = 15;
    static constexpr Long32 DEFAULT_LINE_SPACING = 13;

    UI_TextCrawl();

    UTF16String GetCrawlText() const { return mCrawlText; }
    void SetCrawlText(wchar_t const* text);
    float GetFontSize() const { return mFontSize; }
    void SetFontSize(float size) { SetTextProperty_(size, mFontSize); }
    float GetLineSpacing() const { return mLineSpacing; }
    void SetLineSpacing(float spacing) { SetTextProperty_(spacing, mLineSpacing); }
    drawbot::ColorRGBA GetTextColor() const;
    void SetTextColor(drawbot::ColorRGBA const& color);
    // Of the theme, in place of a colour; ~0 for none
    void SetTextColorID(ui::UI_Color id);

    // Units per second; 0 stands still
    float GetCrawlRate() const { return mCrawlRate; }
    void SetCrawlRate(float rate) { SetLook_(rate, mCrawlRate); }

    // Where it starts: 0 is below the frame, the frame's height is at its top. -1 is below the fade
    // at the top. A new offset takes the text there.
    float GetInitialOffset() const { return mInitialOffset; }
    void SetInitialOffset(float offset);
    float GetFadeInOutDistance() const { return mFadeInOutDistance; }
    void SetFadeInOutDistance(float distance);

    // Seconds. Below 0 it waits for UI_Play(), or comes to rest at the top of the frame instead of
    // rolling out and in again.
    float GetPauseBeforeStart() const { return mPauseBeforeStart; }
    void SetPauseBeforeStart(float seconds) { mPauseBeforeStart = seconds; }
    float GetPauseBeforeRestart() const { return mPauseBeforeRestart; }
    void SetPauseBeforeRestart(float seconds) { mPauseBeforeRestart = seconds; }

    void StartCrawl(); // from the initial offset
    void UI_Play();
    void UI_Pause();
    bool UI_IsPlaying() const { return mPlaying; }

    static void Draw(DrawTextCrawlParameters const& params, drawbot::Drawbot* drawbot);

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    bool UI_DoTimerNotify(Long32 id) override;
    PointT<float> UI_GetRecommendedSize(drawbot::Drawbot* drawbot) const override;

    // AccessibleObject
    bool Acc_ProvidesNameForSelf() const override { return true; }
    bool Acc_GetName(UTF16String& name) const override;

protected:
    void CalcOffset() const; // back to the start
    void ReflowText(drawbot::Drawbot* drawbot) const; // when something changed

    // UI_Node
    void UI_NodeChanged(NodeChange change) override;

private:
    friend class DrawTextCrawlParameters;

    void SetTextProperty_(float value, float& member)
    {
        if (SetLook_(value, member))
            mText.reset();
    }
    void DrawNextFrame_(drawbot::Drawbot* drawbot);
    void Advance_();

    UTF16String mCrawlText; // with a CR between paragraphs
    float mFontSize = DefaultTextSize();
    float mLineSpacing = DEFAULT_LINE_SPACING;
    drawbot::ColorRGBA mTextColor{0, 0, 0, 1};
    float mCrawlRate = DEFAULT_CRAWL_RATE;
    float mInitialOffset = -1;
    float mFadeInOutDistance = 0;
    float mPauseBeforeStart = 0;
    float mPauseBeforeRestart = 0;

    mutable float mOffset = 0;
    mutable DrawTextCrawlParameters::TextPointer_ mText; // null until it is set in lines
    utility::OS_Time mLastTime = utility::CurrentTime();
    bool mStarted = false;
    bool mPlaying = false;
    mutable bool mAtRest = false; // at the top, for good
    Long32 const mStartTimerID = ui::UI_NodeManager::Get()->GetUniqueTimerID();
    Long32 const mCrawlTimerID = ui::UI_NodeManager::Get()->GetUniqueTimerID();
    std::optional<ui::UI_Color> mTextColorID;
};

} // namespace zylui::controls
