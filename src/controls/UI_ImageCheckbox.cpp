#include "zylui/controls/UI_ImageCheckbox.h"

#include "SuppliedPicture.h"
#include "zylui/controls/DrawImageCheckboxParams.h"

namespace zylui::controls {

UI_ImageCheckbox::UI_ImageCheckbox()
    : UI_ImageToggleT(0)
{
}

DrawImageCheckboxParams::DrawImageCheckboxParams(UI_ImageCheckbox const* checkbox)
    : DrawWellParamsT(checkbox)
{
    if (checkbox)
        SetCheckImage(checkbox->GetImage());
}

void UI_ImageCheckbox::UI_Draw(drawbot::Drawbot* drawbot) const
{
    if (GetDrawsLikeAButton())
        return DrawLikeAButton_(DrawButtonParameters(this), GetValue() == kCheckboxOn, drawbot);
    DrawImageCheckboxParams params(this);
    params.SetWellImage(GetWell(*this, UI_GetDrawSupplier()));
    Draw(params, drawbot);
}

void UI_ImageCheckbox::Draw(DrawImageCheckboxParams const& params, drawbot::Drawbot* drawbot)
{
    bool const showsPicture = params.GetCheckboxValue() != kCheckboxOff || params.GetValueUnknown();
    DrawWellAndLabel(params, params.GetWellImage(), showsPicture ? params.GetCheckImage() : nullptr,
        params.GetString(), params.GetFontSize(), drawbot);
}

} // namespace zylui::controls
