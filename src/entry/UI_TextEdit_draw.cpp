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

constexpr ui::UI_Color kFocusColor = 161;
constexpr ui::UI_Color kErrorColor = 337;

// The frame's layers from the outside in
struct FrameColors {
    ui::UI_Color outerFirst, outerSecond, ring, innerFirst, innerSecond, fill;
};

FrameColors const& GetFrameColors(DrawTextEditParameters const& params)
{
    static constexpr FrameColors kEnabled{210, 211, 212, 213, 214, 278};
    static constexpr FrameColors kDisabled{215, 216, 217, 218, 219, 279};
    static constexpr FrameColors kCustom{10004, 10005, 10006, 10007, 10008, 10003};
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
    auto const shade = [&](RectT<float> const& area, ui::UI_Color first, ui::UI_Color second,
                           float middle, int angle) {
        utils::DrawRoundedGradient(
            drawbot, area, radius, params.GetColor(first), params.GetColor(second), middle, angle);
    };

    FrameColors const& colors = GetFrameColors(params);
    float const thickness = params.GetIsCustomControl() ? fit.unit : 2 * fit.unit;
    if (params.GetErrorState() || params.IsFocused())
        fill(0, params.GetErrorState() ? kErrorColor : kFocusColor);
    else
        shade(RectT<float>(rect).InsetByEdges(0, thickness - fit.unit, 0, 0), colors.outerFirst,
            colors.outerSecond, 0.41f, 90);
    fill(fit.unit, colors.ring);
    shade(InsetRect(rect, thickness), colors.innerFirst, colors.innerSecond, 0.39f, -90);
    fill(thickness, colors.fill);
}

} // namespace zylui::controls
