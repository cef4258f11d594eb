#include "zylui/controls/DrawRadioButtonParams.h"
#include "zylui/controls/UI_RadioButton.h"
#include "zylui/controls/UI_RadioButtonAppearance.h"

namespace zylui::controls {

DrawRadioButtonParams::DrawRadioButtonParams(UI_RadioButton const* button)
    : DrawButtonParameters(button)
    , DrawTextControlBaseParameters(button)
{
    if (!button)
        return;
    mRadio.value = button->GetValue();
    mRadio.text = button->GetText();
    mRadio.size = button->GetButtonSize();
    mRadio.verticalAlign = button->GetVerticalAlign();
}

void UI_RadioButton::UI_Draw(drawbot::Drawbot* drawbot) const
{
    Draw(DrawRadioButtonParams(this), drawbot);
    UI_Node::UI_Draw(drawbot);
}

void UI_RadioButton::Draw(DrawRadioButtonParams const& params, drawbot::Drawbot* drawbot)
{
    DrawRadioButtonAppearance(params.GetControlState(), params.GetRadioValue(),
        params.GetString().c_str(), params.GetButtonSize(), params.GetVerticalAlign(),
        params.GetFontSize(), params.GetRectF(), drawbot, params.GetTheme(),
        params.GetAllowMnemonics(), params.GetDisplayMnemonics(), params.GetMnemonicLocation());
}

} // namespace zylui::controls
