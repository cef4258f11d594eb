#include "zylui/drawbot/Drawbot.h"
#include "zylui/entry/UI_TextCrawl.h"

#include <algorithm>

namespace zylui::controls {

using namespace drawbot;

DrawTextCrawlParameters::DrawTextCrawlParameters(UI_TextCrawl const* crawl)
    : DrawParameters(crawl)
{
    if (!crawl)
        return;
    if (crawl->mText)
        mText = crawl->mText;
    mLook = {
        crawl->GetFontSize(), crawl->GetTextColor(), crawl->mOffset, crawl->GetFadeInOutDistance()};
}

auto DrawTextCrawlParameters::MakeText_(std::vector<TextCrawlLine> lines) -> std::shared_ptr<Text_>
{
    auto text = std::make_shared<Text_>();
    for (TextCrawlLine const& line : lines)
        text->reach = std::max({text->reach, line.font->GetAscent(), line.font->GetDescent()});
    text->lines = std::move(lines);
    return text;
}

void DrawTextCrawlParameters::SetTextLines(std::vector<TextCrawlLine> const& lines)
{
    auto sorted = lines;
    std::stable_sort(sorted.begin(), sorted.end(),
        [](TextCrawlLine const& a, TextCrawlLine const& b) { return a.y < b.y; });
    mText = MakeText_(std::move(sorted));
}

// The paintings are the steps of the way, so that it is as smooth as they are.
void UI_TextCrawl::UI_Draw(Drawbot* drawbot) const
{
    const_cast<UI_TextCrawl*>(this)->DrawNextFrame_(drawbot);
}

void UI_TextCrawl::DrawNextFrame_(Drawbot* drawbot)
{
    if (mCrawlText.empty())
        return;
    ReflowText(drawbot);
    if (!mStarted)
        CalcOffset();
    Advance_();
    Draw(DrawTextCrawlParameters(this), drawbot);
    if (!mStarted)
        StartCrawl();
}

void UI_TextCrawl::Draw(DrawTextCrawlParameters const& params, Drawbot* drawbot)
{
    std::vector<TextCrawlLine> const& lines = params.mText->lines;
    float const reach = params.mText->reach;
    RectT<float> const& rect = params.GetRectF();
    ScSaveSurfaceState const saved(drawbot->GetSurface());
    drawbot->GetSurface()->SetAntiAliasPolicy(kAntiAliasNormal);
    UI_ClipToRect(rect, drawbot);

    auto const getBaseline = [&](TextCrawlLine const& line) {
        return rect.Bottom() + line.y - params.GetCrawlOffset();
    };
    auto const getAlpha = [&](float top, float bottom) {
        float const distance = std::min(top - rect.Top(), rect.Bottom() - bottom);
        float const fade = params.GetFadeInOutDist();
        return fade > 0 ? std::clamp(distance / fade, 0.f, 1.f) : 1;
    };
    auto line = std::partition_point(lines.begin(), lines.end(),
        [&](TextCrawlLine const& above) { return getBaseline(above) + reach <= rect.Top(); });
    for (; line != lines.end() && getBaseline(*line) - reach < rect.Bottom(); ++line) {
        float const baseline = getBaseline(*line);
        float const top = baseline - line->font->GetAscent();
        float const bottom = baseline + line->font->GetDescent();
        ColorRGBA color = params.GetTextColor();
        color.SetAlpha(color.GetAlpha() * getAlpha(top, bottom));
        if (color.GetAlpha() <= 0 || bottom <= rect.Top() || top >= rect.Bottom())
            continue;
        drawbot->GetSurface()->DrawString(BrushP(drawbot->GetSupplier(), color), line->font,
            line->text.c_str(), {rect.Left(), baseline}, kTextLeft, kTruncateNone, 0);
    }
}

} // namespace zylui::controls
