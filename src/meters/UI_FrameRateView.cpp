#include "zylui/meters/UI_FrameRateView.h"

#include "zylcore/numbers/Numbers.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/themes/DefaultTheme.h"

#include <numeric>

namespace zylui::controls {

UI_FrameRateView::UI_FrameRateView()
    : mLastTextTime(utility::CurrentTime())
{
}

void UI_FrameRateView::Redraw()
{
    UI_InvalidateAll();
    if (ui::UI_Node* const window = UI_GetParentEventRecipientNode())
        window->UI_Invalidate(nullptr, Flags<ULong32>(kInvalidateKeepCaches));
}

float UI_FrameRateView::UpdateFrameRate() const
{
    utility::OS_Time const now = utility::CurrentTime();
    double const elapsed = mLastFrameTime.IsValid() ? now - mLastFrameTime : 0;
    mLastFrameTime = now;
    mSamples[mFrameCount++ % mSamples.size()] = elapsed > 0 ? static_cast<float>(1 / elapsed) : 0;
    return std::accumulate(mSamples.begin(), mSamples.end(), 0.f)
        / static_cast<float>(std::min(mFrameCount, mSamples.size()));
}

void UI_FrameRateView::UI_Draw(drawbot::Drawbot* drawbot) const
{
    constexpr double kSecondsPerText = 0.33;

    float const rate = UpdateFrameRate();
    if (mLastFrameTime - mLastTextTime > kSecondsPerText) {
        mText = zylcore::utility::NumberToString(
            rate, 1, 1, Flags<unsigned short>(zylcore::utility::kFormatNoLocalization));
        mLastTextTime = mLastFrameTime;
    }
    drawbot::ScSaveSurfaceState const saved(drawbot->GetSurface());
    UI_ClipToSelf(drawbot); // for rates that no screen reaches
    DrawFrameRate(mText, drawbot);
}

void UI_FrameRateView::DrawFrameRate(UTF16String const& text, drawbot::Drawbot* drawbot)
{
    constexpr float kWidth = 60;
    constexpr float kHeight = 18;

    drawbot::SurfaceInterface* const surface = drawbot->GetSurface();
    drawbot::ScSaveSurfaceState const saved(surface);
    utils::DrawRect(drawbot, {0, 0, kWidth, kHeight}, {0, 0.5f});
    drawbot::FontP const font(drawbot->GetSupplier(), ui::GetFontName(0).c_str(), L"Bold", kHeight);
    surface->DrawString(drawbot::BrushP(drawbot->GetSupplier(), {1, 1}), font, text.c_str(),
        {0, kHeight - font->GetDescent()}, drawbot::kTextLeft, drawbot::kTruncateNone, 0);
}

} // namespace zylui::controls
