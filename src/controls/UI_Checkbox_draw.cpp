#include "MarkAndLabel.h"
#include "skins/PaintedMark.h"
#include "zylui/controls/DrawCheckBoxParams.h"
#include "zylui/controls/DrawCheckbox.h"
#include "zylui/controls/UI_Checkbox.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/themes/DefaultTheme.h"

namespace zylui::controls {

using namespace drawbot;

DrawCheckBoxParams::DrawCheckBoxParams(UI_Checkbox const* checkbox)
    : DrawButtonParameters(checkbox)
    , DrawTextControlBaseParameters(checkbox)
{
    if (!checkbox)
        return;
    mBox.value = checkbox->GetValue();
    mBox.text = checkbox->GetText();
    mBox.size = checkbox->GetCheckSize();
    mBox.verticalAlign = checkbox->GetVerticalAlign();
}

namespace {

// The box is painted as four frames, each on top of the last. A frame takes two colours.
struct BoxColors {
    ui::UI_Color label;
    ui::UI_Color box; // the first; the frames follow from the inside out
    int innerAngle; // of the gradients of the two inner frames
};

BoxColors const& GetBoxColors(DrawCheckBoxParams const& params)
{
    static constexpr BoxColors kNormal{ui::kColorButtonLabel, ui::kColorCheckbox, -90};
    static constexpr BoxColors kRollover{
        ui::kColorButtonLabelRollover, ui::kColorCheckboxRollover, 90};
    static constexpr BoxColors kDown{ui::kColorButtonLabelRolloverDown, ui::kColorCheckboxDown, 90};
    static constexpr BoxColors kDisabled{
        ui::kColorButtonLabelDisabled, ui::kColorCheckboxDisabled, -90};
    return params.IsDisabled() ? kDisabled
        : params.IsDown()      ? kDown
        : params.IsRollover()  ? kRollover
                               : kNormal;
}

void DrawBox(RectT<float> const& box, BoxColors const& colors, DrawCheckBoxParams const& params,
    Drawbot* drawbot)
{
    struct Frame {
        PointT<float> inset;
        float middle;
        int angle;
    };
    Frame const frames[] = {
        {{0, 0}, 0.4121f, -90},
        {{1, 1}, 0.5374f, -90},
        {{2, 2}, 0.3901f, colors.innerAngle},
        {{2, 3}, 0.4011f, colors.innerAngle},
    };
    ui::Theme const& theme = ui::ThemeOrDefault(params.GetTheme());
    auto const [outside, unit] = utils::FitToPixels(drawbot->GetSurface(), box);
    for (int i = 0; i < 4; ++i) {
        bool const isFocusRing = i == 0 && params.IsFocused();
        ui::UI_Color const first =
            isFocusRing ? ui::kColorFieldFocusRing : colors.box + 2 * (3 - i);
        RectT<float> rect = outside;
        rect.Inset(frames[i].inset.x * unit, frames[i].inset.y * unit);
        utils::DrawGradient(drawbot, rect, theme.GetColor(first),
            theme.GetColor(isFocusRing ? first : first + 1), frames[i].middle, frames[i].angle);
    }
}

} // namespace

void UI_Checkbox::UI_Draw(Drawbot* drawbot) const
{
    Draw(DrawCheckBoxParams(this), drawbot);
    UI_Node::UI_Draw(drawbot);
}

void UI_Checkbox::Draw(DrawCheckBoxParams const& params, Drawbot* drawbot)
{
    ScSaveSurfaceState const saved(drawbot->GetSurface());
    drawbot->GetSurface()->SetAntiAliasPolicy(kAntiAliasNormal);
    UI_ClipToRect(params.GetRectF(), drawbot);

    ui::Theme const& theme = ui::ThemeOrDefault(params.GetTheme());
    UTF16String const& text = params.GetString();
    auto [box, label] =
        GetButtonTextRects(params.GetCheckSize(), params.GetRectF(), params.GetVerticalAlign());
    if (!text.empty() && params.GetFontSize() > 0)
        MakeRoomForLabel(box, label, params.GetRectF(),
            FontP(drawbot->GetSupplier(), theme.GetFontName(0).c_str(), nullptr,
                params.GetFontSize()));
    BoxColors const& colors = GetBoxColors(params);
    ULong32 const value = params.GetValueUnknown() ? kCheckboxMixed : params.GetCheckboxValue();
    ULong32 const state = params.GetControlState().GetValue();
    ui::UI_Color const lastColor =
        params.IsFocused() ? ui::kColorFieldFocusRing : ui::kColorCheckboxCheckEdge + 3;
    MarkLook const look{"check", state << 2 | value, theme, ui::kColorCheckbox, lastColor};
    RectT<float> const area({0, 0}, box.GetSize());
    DrawPaintedMark(drawbot, box, look, [&](Drawbot* target) {
        DrawBox(area, colors, params, target);
        DrawCheckbox(params.GetValueUnknown(), params.GetCheckboxValue())
            .Draw(params.GetControlState(), area, {}, target, params.GetTheme(), nullptr);
    });

    if (text.empty())
        return;
    label.SetHeight(params.GetCheckSize());
    utils::DrawString(drawbot, theme.GetFontName(0), theme.GetColor(colors.label), text.c_str(),
        label, params.GetFontSize(), kTextLeft, kTruncateEndEllipsis, params.GetDisplayMnemonics(),
        params.GetAllowMnemonics(), params.GetMnemonicLocation(), nullptr);
}

} // namespace zylui::controls
