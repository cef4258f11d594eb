#include "zylui/containers/UI_SectionView.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/drawbot/ShapeHelpers.h"
#include "zylui/themes/Theme.h"

namespace zylui::controls {

using namespace drawbot;

void UI_SectionView::UI_Draw(Drawbot* drawbot) const
{
    {
        ScSaveSurfaceState const saved(drawbot->GetSurface());
        drawbot->GetSurface()->SetAntiAliasPolicy(kAntiAliasNormal);
        DrawHeader_(drawbot);
        DrawLabel_(drawbot);
        if (mOpened && mDrawPolicy.IsClear(kSectionDrawNoFrame))
            DrawContentFrame_(drawbot);
    }
    UI_SubView::UI_Draw(drawbot);
}

ColorRGBA const& UI_SectionView::GetMappedColor_(ui::UI_Color id) const
{
    return UI_GetCurrentTheme()->GetColor(UI_GetColorFromChangeMap(id, &GetColorChangeMap()));
}

void UI_SectionView::DrawHeader_(Drawbot* drawbot) const
{
    constexpr float kRadius = 3;

    auto const [header, unit] = utils::FitToPixels(drawbot->GetSurface(), GetHeaderRect_());
    if (mDrawGradientHeader) {
        utils::DrawGradient(drawbot, header, GetMappedColor_(ui::kColorHeaderRim),
            GetMappedColor_(ui::kColorHeaderRim + 1), 0.39f, 90);
        utils::DrawGradient(drawbot, InsetRect(header, unit), GetMappedColor_(ui::kColorHeader),
            GetMappedColor_(ui::kColorHeader + 1), 0.41f, 90);
        drawbot->GetSurface()->PaintRect(GetMappedColor_(ui::kColorHeaderSeparator),
            {header.Left(), header.Bottom() - unit, header.Width(), unit});
    } else if (mDrawPolicy.IsClear(kSectionDrawNoHeaderFill)) {
        // Opened it joins the frame below.
        utils::DrawRoundedFill(drawbot, header, GetMappedColor_(ui::kColorSectionHeader), kRadius,
            {true, true, true, !mOpened});
    }
}

void UI_SectionView::DrawLabel_(Drawbot* drawbot) const
{
    constexpr ColorRGBA kLightLabel(0.85f, 0.85f, 0.9f, 1);

    SupplierInterface const* const supplier = drawbot->GetSupplier();
    RectT<float> area = GetHeaderRect_();
    area.SetLeft(area.Left() + GetLabelStart_());
    if (mLabel.empty() || area.IsEmpty())
        return;
    FontP const font(supplier, GetFontName().c_str(), nullptr, GetFontSize());
    bool const light = UI_IsEnabled() && mDrawPolicy.IsSet(kSectionDrawNoHeaderFill)
        && UI_GetCurrentTheme()->GetIconType() == ui::kIconsForDarkTheme;
    ColorRGBA const& color = light
        ? kLightLabel
        : GetMappedColor_(UI_IsEnabled() ? ui::kColorText : ui::kColorTextDisabled);
    drawbot->GetSurface()->DrawString(BrushP(supplier, color), font, mLabel.c_str(),
        {area.Left(), GetFontBaseline(font, area)}, kTextLeft, kTruncateEndEllipsis, area.Width());
}

// Its lines stand beside and below the content.
void UI_SectionView::DrawContentFrame_(Drawbot* drawbot) const
{
    SurfaceInterface* const surface = drawbot->GetSurface();
    auto [frame, unit] = utils::FitToPixels(surface, UI_GetLocalRectF(false));
    frame.SetTop(utils::FitToPixels(surface, GetHeaderRect_()).rect.Bottom());
    if (frame.IsEmpty())
        return;
    if (mContentFillColor.GetAlpha() != 0)
        surface->PaintRect(mContentFillColor, frame);

    RectT<float> const line = InsetRect(frame, unit / 2);
    PathP path(drawbot->GetSupplier());
    path->MoveTo(line.GetOrigin());
    path->LineTo(line.GetBottomLeft());
    path->LineTo(line.GetBottomRight());
    path->LineTo(line.GetTopRight());
    surface->StrokePath(
        PenP(drawbot->GetSupplier(), GetMappedColor_(ui::kColorSectionHeader), unit), path);
}

} // namespace zylui::controls
