#include "zylui/controls/DrawButtonFace.h"
#include "zylui/controls/DrawTextButtonParameters.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/controls/UI_TextButtonAppearance.h"
#include "zylui/drawbot/Drawbot.h"

namespace zylui::controls {

DrawTextButtonParameters::DrawTextButtonParameters(UI_TextButton const* button)
    : DrawButtonParameters(button)
    , DrawTextControlBaseParameters(button)
{
    if (!button)
        return;
    mLabel.text = button->GetLabelText();
    mLabel.indent = button->GetTextIndent();
}

namespace {

class DrawButtonText : public DrawButtonFace {
public:
    explicit DrawButtonText(DrawTextButtonParameters const& params)
        : mParams(params)
    {
    }

    void Draw(Flags<ULong32> state, RectT<float> const& rect, PointT<float> const& offset,
        drawbot::Drawbot* drawbot, boost::intrusive_ptr<ui::Theme> theme,
        ColorChangeMap const* colorChangeMap) const override
    {
        DrawTextButtonAppearance(drawbot, theme, state, rect, offset, mParams.GetString().c_str(),
            mParams.GetFontSize(), mParams.GetTextIndent(), mParams.GetTextAlignment(),
            colorChangeMap, mParams.GetAllowMnemonics(), mParams.GetDisplayMnemonics(),
            mParams.GetMnemonicLocation());
    }

private:
    DrawTextButtonParameters const& mParams;
};

} // namespace

void UI_TextButton::UI_Draw(drawbot::Drawbot* drawbot) const
{
    DrawTextButtonParameters params(this);
    if (params.IsDown())
        params.SetOffset(params.GetOffset() + GetDownOffset());
    ShowFocusInDialog_(params);
    Draw(params, drawbot);
    UI_Node::UI_Draw(drawbot);
}

void UI_TextButton::Draw(DrawTextButtonParameters const& params, drawbot::Drawbot* drawbot)
{
    DrawButtonText const text(params);
    DrawWithFace_(params, text, drawbot);
}

} // namespace zylui::controls
