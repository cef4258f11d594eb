#include "skins/PopupArrow.h"
#include "zylui/numbers/UI_Stepper.h"
#include "zylui/themes/DefaultTheme.h"

namespace zylui::controls {

using namespace drawbot;

using Button = UI_Stepper::UI_StepperUpDownButton;

// The stepper

bool UI_Stepper::ShouldDrawLikeButton() const
{
    return mDrawStyle == kStepperLikeButton
        || (mDrawStyle == kStepperLikeButtonOnHover
            && GetControlState(true).IsSet(kControlStateRollover));
}

bool UI_Stepper::UI_InvalidateOnMouseOverChange(bool) const
{
    return mDrawStyle == kStepperLikeButtonOnHover;
}

void UI_Stepper::SetDrawStyle(StepperStyle style)
{
    SetLook_(style, mDrawStyle);
    mUpButton->SetDrawStyle(style);
    mDownButton->SetDrawStyle(style);
}

// Its buttons

Button::UI_StepperUpDownButton(DrawStepper::StepperDirection direction)
    : mDirection(direction)
{
    UI_SetNodeID("UI_StepperUpDownButton");
}

DrawStepperParameters::DrawStepperParameters(Button const* button)
    : DrawButtonParameters(button)
    , mDirection(button->GetDirection())
{
}

void Button::UI_Draw(Drawbot* drawbot) const
{
    DrawStepperParameters params(this);
    auto const* const stepper = dynamic_cast<UI_Stepper const*>(UI_GetParentNode());
    bool const likeButton = mDrawStyle == kStepperLikeButton
        || (mDrawStyle == kStepperLikeButtonOnHover
            && (stepper ? stepper->ShouldDrawLikeButton() : params.IsRollover()));
    params.SetDrawContainer(likeButton);
    params.SetDrawOutline(likeButton);
    params.SetInsetUndrawnSpace(false);
    if (params.IsDown())
        params.SetOffset(params.GetOffset() + GetDownOffset());
    DrawWithFace_(params, DrawStepper(params.GetDirection()), drawbot);
    UI_Node::UI_Draw(drawbot);
}

// Their arrows

void DrawStepper::Draw(Flags<ULong32> state, RectT<float> const& rect, PointT<float> const&,
    Drawbot* drawbot, boost::intrusive_ptr<ui::Theme> theme, ColorChangeMap const* map) const
{
    constexpr float kWidth = 6;
    constexpr float kHeight = 4;

    bool const isDown = mDirection == kStepperDown;
    float const space = (rect.Height() - kHeight) / 2;
    float const base =
        zylcore::geom::RoundToInt(isDown ? rect.Top() + space : rect.Bottom() - space);
    float const tip = base + (isDown ? kHeight : -kHeight);
    float const middle = rect.GetCenter().x;

    ScSaveSurfaceState const saved(drawbot->GetSurface());
    drawbot->GetSurface()->SetAntiAliasPolicy(kAntiAliasHigh);
    DrawPopupTriangle(drawbot,
        {{middle + kWidth / 2, base}, {middle - kWidth / 2, base}, {middle, tip}},
        GetPopupArrowLook(ui::ThemeOrDefault(theme), state, map));
}

} // namespace zylui::controls
