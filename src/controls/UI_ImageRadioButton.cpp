#include "zylui/controls/UI_ImageRadioButton.h"

#include "SuppliedPicture.h"
#include "zylui/controls/DrawImageRadioParams.h"

namespace zylui::controls {

UI_ImageRadioButton::UI_ImageRadioButton()
    : UI_ImageToggleT(4)
{
}

RectT<Long32> UI_ImageRadioButton::GetImageRect() const
{
    return GetImageBounds(GetImage());
}

// Drawing

DrawImageRadioParams::DrawImageRadioParams(UI_ImageRadioButton const* button)
    : DrawWellParamsT(button)
{
    if (button)
        SetCheckImage(button->GetImage());
}

void UI_ImageRadioButton::UI_Draw(drawbot::Drawbot* drawbot) const
{
    if (GetDrawsLikeAButton()) {
        DrawButtonParameters params(this);
        params.SetDrawOutline(!mBorderLess);
        return DrawLikeAButton_(params, GetValue() == kRadioOn, drawbot);
    }
    DrawImageRadioParams params(this);
    params.SetWellImage(GetWell(*this, UI_GetDrawSupplier()));
    Draw(params, drawbot);
}

void UI_ImageRadioButton::Draw(DrawImageRadioParams const& params, drawbot::Drawbot* drawbot)
{
    bool const showsPicture = params.GetRadioValue() != kRadioOff || params.GetValueUnknown();
    DrawWellAndLabel(params, params.GetWellImage(), showsPicture ? params.GetCheckImage() : nullptr,
        params.GetString(), params.GetFontSize(), drawbot);
}

} // namespace zylui::controls
