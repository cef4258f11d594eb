#include "UI_PathAtomButton.h"
#include "zylui/drawbot/DrawingUtils.h"

namespace zylui::controls {

using drawbot::Drawbot;
using drawbot::ScSaveSurfaceState;

void DrawPathFace(DrawTextButtonParameters& params, bool isRaised, Drawbot* drawbot)
{
    params.SetDrawOutline(isRaised);
    params.SetInsetUndrawnSpace(isRaised);
    params.SetDrawInnerBevelOutline(isRaised);
    params.SetDrawInnerGradient(isRaised);
    UI_TextButton::Draw(params, drawbot);
}

namespace {

void DrawFace(DrawTextButtonParameters params, RectT<float> const& rect,
    PointT<float> const& offset, bool pressed, bool isHot, Drawbot* drawbot)
{
    params.SetControlState(params.GetControlState().Set(kControlStateDown, pressed));
    params.SetRectF(rect);
    if (pressed)
        params.SetOffset(offset);
    DrawPathFace(params, pressed || isHot, drawbot);
}

// A dark line and a light one before the arrow
void DrawSeparator(RectT<float> const& arrow, ui::ThemeClient const& theme, Drawbot* drawbot)
{
    auto const [rect, unit] = utils::FitToPixels(
        drawbot->GetSurface(), {arrow.Left() - 1, arrow.Top() + 1, 1, arrow.Height() - 2});
    RectT<float> line(rect.GetOrigin(), {unit, rect.Height()});
    utils::DrawRect(drawbot, line, theme.GetThemeColor(ui::kColorDividerDark));
    utils::DrawRect(drawbot, line.Offset(unit, 0), theme.GetThemeColor(ui::kColorDividerLight));
}

void DrawGlyph(PointT<float> const& center, bool dimmed, bool pointsDown, bool mirrored,
    ui::ThemeClient const& theme, Drawbot* drawbot)
{
    constexpr PointT<float> kSize(12, 10);

    ScSaveSurfaceState const saved(drawbot->GetSurface()); // the glyph changes the transform
    drawbot->GetSurface()->SetAntiAliasPolicy(drawbot::kAntiAliasNormal);
    utils::DrawArrowGlyph(dimmed, pointsDown, mirrored,
        {{center.x - kSize.x / 2, center.y - kSize.y / 2}, kSize}, drawbot,
        theme.UI_GetCurrentTheme());
}

} // namespace

void UI_PathAtomButton::UI_Draw(Drawbot* drawbot) const
{
    UI_PathBar const* const bar = GetPathBar();
    DrawTextButtonParameters params(this);
    bool const isPoppedUp = bar && bar->IsPopupUp(this);
    bool const isHot = params.IsRollover() || isPoppedUp;
    bool const isPressed = params.IsDown();
    bool const looksDimmed = mDimmed && !isHot;
    ColorChangeMap colors = GetColorChangeMap();
    if (looksDimmed)
        colors.insert({{ui::kColorButtonLabel, ui::kColorButtonLabelDisabled},
            {ui::kColorButtonLabelShadow, ui::kColorButtonLabelShadowDisabled}});
    params.SetColorChangeMap(&colors);

    RectT<float> const bounds = UI_GetLocalRectF(false);
    RectT<float> const arrow = GetArrowRect();
    if (!mHasArrow || !(isPressed || isPoppedUp)) {
        DrawFace(params, bounds, {0, 0}, isPressed, isHot, drawbot);
    } else if (!isHot) {
        RectT<float> beside = bounds;
        beside.SetRight(arrow.Left());
        DrawFace(params, beside, {0, 0}, /*pressed=*/true, isHot, drawbot);
    } else {
        // Each part is pressed by itself.
        auto const drawPart = [&](float left, float right, bool pressed) {
            ScSaveSurfaceState const saved(drawbot->GetSurface());
            UI_ClipToRect({left, bounds.Top(), right - left, bounds.Height()}, drawbot);
            DrawFace(params, bounds, GetContentOffset(), pressed, isHot, drawbot);
        };
        float const middle = arrow.Left() - 1;
        drawPart(bounds.Left(), middle, !isPoppedUp || bar->IsDepressed(this));
        drawPart(middle, bounds.Right(), isPoppedUp);
    }

    if (mHasArrow && isHot)
        DrawSeparator(arrow, *this, drawbot);
    if (mHasArrow && (isHot || !mIsLast)) {
        PointT<float> const center = arrow.GetCenter() - PointT<float>(isHot ? 1.f : 0.f, 0);
        DrawGlyph(center, looksDimmed, /*pointsDown=*/isHot,
            /*mirrored=*/!isHot && mDownstreamOnLeft, *this, drawbot);
    }
    UI_Node::UI_Draw(drawbot);
}

void UI_PathAtomArrow::UI_Draw(Drawbot* drawbot) const
{
    DrawGlyph(UI_GetLocalRectF(false).GetCenter(), IsDisabled(), /*pointsDown=*/false,
        mDownstreamOnLeft, *this, drawbot);
}

} // namespace zylui::controls
