#include "zylui/entry/UI_TextCrawl.h"

#include "zylcore/text/Text.h"

namespace zylui::controls {

UI_TextCrawl::UI_TextCrawl()
{
    UI_SetNodeID("UI_TextCrawl");
    SetAccessibleRole(accessibility::kRoleStaticText);
}

// Text and look

void UI_TextCrawl::SetCrawlText(wchar_t const* text)
{
    UTF16String paragraphs = text;
    zylcore::utility::ConvertLineEndings(1, paragraphs);
    if (SetKnownValue_(paragraphs, mCrawlText))
        mText.reset();
}

drawbot::ColorRGBA UI_TextCrawl::GetTextColor() const
{
    return mTextColorID ? GetThemeColor(*mTextColorID) : mTextColor;
}

void UI_TextCrawl::SetTextColor(drawbot::ColorRGBA const& color)
{
    SetLook_({}, mTextColorID);
    SetLook_(color, mTextColor);
}

void UI_TextCrawl::SetTextColorID(ui::UI_Color id)
{
    constexpr auto kNone = static_cast<ui::UI_Color>(~0ull);
    SetLook_(id == kNone ? std::nullopt : std::optional(id), mTextColorID);
}

// The way up

void UI_TextCrawl::SetInitialOffset(float offset)
{
    SetLook_(offset, mInitialOffset);
    CalcOffset();
}

void UI_TextCrawl::SetFadeInOutDistance(float distance)
{
    SetLook_(distance, mFadeInOutDistance);
    CalcOffset();
}

void UI_TextCrawl::CalcOffset() const
{
    constexpr float kBelowTheFade = -1;
    mOffset = mInitialOffset == kBelowTheFade
        ? UI_GetLocalRectF(false).Height() - mFadeInOutDistance
        : mInitialOffset;
    mAtRest = false;
}

void UI_TextCrawl::StartCrawl()
{
    if (!UI_GetParentNode())
        return;
    mStarted = true;
    CalcOffset();
    if (mPauseBeforeStart >= 0 || mCrawlRate <= 0) // else its owner may have started it
        UI_Pause();
    if (mCrawlRate <= 0)
        return;
    if (mPauseBeforeStart > 0)
        UI_InstallTimer(mPauseBeforeStart, mStartTimerID);
    else if (mPauseBeforeStart == 0)
        UI_Play();
}

void UI_TextCrawl::UI_Play()
{
    constexpr float kSecondsPerFrame = 0.0333f;

    if (mPlaying)
        return;
    mPlaying = true;
    mLastTime = utility::CurrentTime();
    UI_InstallTimer(kSecondsPerFrame, mCrawlTimerID);
}

void UI_TextCrawl::UI_Pause()
{
    mPlaying = false;
    UI_RemoveTimer(mCrawlTimerID);
    UI_RemoveTimer(mStartTimerID);
}

// The timers belong to the place that it leaves.
void UI_TextCrawl::UI_NodeChanged(NodeChange change)
{
    UI_ControlView::UI_NodeChanged(change);
    if (change != kNodeChangeParent)
        return;
    UI_Pause();
    mStarted = false;
}

bool UI_TextCrawl::UI_DoTimerNotify(Long32 id)
{
    if (id == mStartTimerID) {
        UI_RemoveTimer(mStartTimerID);
        UI_Play();
        return true;
    }
    if (id != mCrawlTimerID)
        return UI_ControlView::UI_DoTimerNotify(id);
    if (UI_AreAllParentsVisible())
        UI_InvalidateAll();
    else
        mLastTime = utility::CurrentTime(); // nobody saw it move
    return true;
}

void UI_TextCrawl::Advance_()
{
    utility::OS_Time const now = utility::CurrentTime();
    if (mPlaying)
        mOffset += static_cast<float>(now - mLastTime) * mCrawlRate;
    mLastTime = now;

    float const height = UI_GetLocalRectF(false).Height();
    bool const loops = mPauseBeforeRestart >= 0;
    if (mPlaying && mOffset > (loops ? mText->height + height : height)) {
        UI_Pause();
        mAtRest = !loops;
        mOffset = 0;
        if (loops)
            UI_InstallTimer(mPauseBeforeRestart, mStartTimerID);
    }
    if (mAtRest || (!loops && !mPlaying && mCrawlRate <= 0))
        mOffset = height;
}

} // namespace zylui::controls
