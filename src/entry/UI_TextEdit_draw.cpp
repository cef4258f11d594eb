#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/entry/DrawTextEditParameters.h"
#include "zylui/entry/UI_TextEdit.h"

namespace zylui::controls {

using namespace drawbot;

DrawTextEditParameters::DrawTextEditParameters(UI_TextEdit const* edit)
    : DrawParameters(edit)
    , DrawTextControlBaseParameters(edit)
{
    if (!edit)
        return;
    mFrame.errorState = edit->GetErrorState();
    mFrame.addonWidth = edit->mAddon->UI_GetLocalRectF(false).Width();
    mFrame.secondaryAddonWidth = edit->mSecondary->UI_GetLocalRectF(false).Width();
    mFrame.cornerRadius = edit->GetCornerRadius();
    mFrame.displayBorder = edit->ShouldDisplayBorder();
    mFrame.isCustomControl = edit->mIsCustomControl;
}

void UI_TextEdit::UI_Draw(Drawbot* drawbot) const
{
    Draw(DrawTextEditParameters(this), drawbot);
    UI_Node::UI_Draw(drawbot);
}

namespace {

// The frame's layers from the outside in. The rim and the shade have two colours.
struct FrameColors {
    ui::UI_Color rim, outline, shade, fill;
};

FrameColors const& GetFrameColors(DrawTextEditParameters const& params)
{
    static constexpr FrameColors kEnabled{
        ui::kColorFieldRim, ui::kColorFieldOutline, ui::kColorFieldShade, ui::kColorField};
    static constexpr FrameColors kDisabled{ui::kColorFieldRimDisabled,
        ui::kColorFieldOutlineDisabled, ui::kColorFieldShadeDisabled, ui::kColorFieldDisabled};
    static constexpr FrameColors kCustom{ui::kColorCustomFieldRim, ui::kColorCustomOutline,
        ui::kColorCustomFieldShade, ui::kColorCustomField};
    return params.GetIsCustomControl() ? kCustom : params.IsDisabled() ? kDisabled : kEnabled;
}

} // namespace

void UI_TextEdit::Draw(DrawTextEditParameters const& params, Drawbot* drawbot)
{
    if (!params.GetDisplayBorder())
        return;
    ScSaveSurfaceState const saved(drawbot->GetSurface());
    drawbot->GetSurface()->SetAntiAliasPolicy(kAntiAliasNormal);
    UI_ClipToRect(params.GetRectF(), drawbot);

    auto const fit = utils::FitToPixels(drawbot->GetSurface(), params.GetRectF());
    RectT<float> const& rect = fit.rect;
    float const radius = params.GetCornerRadius();
    auto const fill = [&](float inset, ui::UI_Color color) {
        utils::DrawRoundedFill(
            drawbot, InsetRect(rect, inset), params.GetColor(color), radius, utils::kAllEdges);
    };
    auto const shade = [&](RectT<float> const& area, ui::UI_Color first, float middle, int angle) {
        utils::DrawRoundedGradient(drawbot, area, radius, params.GetColor(first),
            params.GetColor(first + 1), middle, angle);
    };

    FrameColors const& colors = GetFrameColors(params);
    float const thickness = params.GetIsCustomControl() ? fit.unit : 2 * fit.unit;
    if (params.GetErrorState() || params.IsFocused())
        fill(0, params.GetErrorState() ? ui::kColorFieldError : ui::kColorFieldFocusRing);
    else
        shade(
            RectT<float>(rect).InsetByEdges(0, thickness - fit.unit, 0, 0), colors.rim, 0.41f, 90);
    fill(fit.unit, colors.outline);
    shade(InsetRect(rect, thickness), colors.shade, 0.39f, -90);
    fill(thickness, colors.fill);
}

} // namespace zylui::controls
