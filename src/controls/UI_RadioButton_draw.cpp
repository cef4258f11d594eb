#include "MarkAndLabel.h"
#include "skins/PaintedMark.h"
#include "skins/ShadeFace.h"
#include "zylui/controls/DrawRadioButtonParams.h"
#include "zylui/controls/UI_RadioButton.h"
#include "zylui/drawbot/DrawingUtils.h"

#include <algorithm>

namespace zylui::controls {

using namespace drawbot;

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

namespace {

// The mark is drawn in a square with sides of 14 and scaled from there.
constexpr float kDesignSize = 14;
constexpr PointT<float> kCenter(7, 7);
constexpr PointT<float> kBelowCenter(7, 8);

class MarkPainter {
public:
    MarkPainter(Flags<ULong32> state, ui::Theme const& theme, Drawbot* drawbot)
        : mState(state)
        , mTheme(theme)
        , mDrawbot(drawbot)
    {
    }

    void DrawBody() const
    {
        bool const down = mState.IsSet(kControlStateDown);
        if (mState.IsSet(kControlStateFocused))
            FillDisc(kCenter, 7, ui::kColorRadioFocus);
        else
            FillDisc(kBelowCenter, 6, ui::kColorRadioLight);
        if (down) // its upper edge shows as the shadow of the rim
            FillDisc(kCenter, 5, ui::kColorRadioDownShadow);

        PointT<float> const center = down ? kBelowCenter : kCenter;
        bool const isRollover =
            mState.IsSet(kControlStateRollover) && mState.IsClear(kControlStateDisabled);
        ui::UI_Color const color = ui::kColorRadioFace + (down ? 4 : isRollover ? 2 : 0);
        ShadeFace(mDrawbot, {center.x - 5, center.y - 5, 10, 10}, FormCircle(center, 5),
            GetColor(color), GetColor(color + 1), 0.2967f, -90);

        mDrawbot->GetSurface()->StrokePath(
            PenP(mDrawbot->GetSupplier(), GetColor(ui::kColorRadioRim), 1),
            FormCircle(kCenter, 5.5f));
    }

    void DrawDot() const
    {
        FillDisc(kBelowCenter, 2, ui::kColorRadioDotShadow);
        FillDisc(kCenter, 2, ui::kColorRadioDot);
    }

private:
    ColorRGBA GetColor(ui::UI_Color id) const
    {
        ColorRGBA color = mTheme.GetColor(id);
        if (mState.IsSet(kControlStateDisabled))
            color.SetAlpha(color.GetAlpha() * 0.55f);
        return color;
    }

    PathP FormCircle(PointT<float> const& center, float radius) const
    {
        PathP path(mDrawbot->GetSupplier());
        path->AddArc(center, radius, 0, 360);
        return path;
    }

    void FillDisc(PointT<float> const& center, float radius, ui::UI_Color color) const
    {
        mDrawbot->GetSurface()->FillPath(BrushP(mDrawbot->GetSupplier(), GetColor(color)),
            FormCircle(center, radius), kFillWinding);
    }

    Flags<ULong32> mState;
    ui::Theme const& mTheme;
    Drawbot* mDrawbot;
};

} // namespace

void UI_RadioButton::UI_Draw(Drawbot* drawbot) const
{
    Draw(DrawRadioButtonParams(this), drawbot);
    UI_Node::UI_Draw(drawbot);
}

void UI_RadioButton::Draw(DrawRadioButtonParams const& params, Drawbot* drawbot)
{
    ScSaveSurfaceState const saved(drawbot->GetSurface());
    drawbot->GetSurface()->SetAntiAliasPolicy(kAntiAliasNormal);
    UI_ClipToRect(params.GetRectF(), drawbot);

    ui::Theme const& theme = *params.GetTheme();
    UTF16String const& text = params.GetString();
    float const size = std::min(params.GetButtonSize(), params.GetRectF().Height());
    auto [mark, label] = GetButtonTextRects(size, params.GetRectF(), params.GetVerticalAlign());
    mark.SetWidth(size);
    if (!text.empty() && params.GetFontSize() > 0)
        MakeRoomForLabel(mark, label, params.GetRectF(),
            FontP(drawbot->GetSupplier(), theme.GetFontName(0).c_str(), nullptr,
                params.GetFontSize()));
    Flags<ULong32> const state = params.GetControlState();
    bool const isOn = params.GetRadioValue() == kRadioOn;
    MarkLook const look{"radio", state.GetValue() << 1 | ULong32(isOn), theme, ui::kColorRadioLight,
        ui::kColorRadioDownShadow};
    DrawPaintedMark(drawbot, mark, look, [&](Drawbot* target) {
        float const scale = size / kDesignSize;
        target->GetSurface()->Transform(MatrixT<float>(true).Scale(scale, scale, 0, 0));
        MarkPainter const painter(state, theme, target);
        painter.DrawBody();
        if (isOn)
            painter.DrawDot();
    });

    if (text.empty())
        return;
    label.SetHeight(size);
    utils::DrawString(drawbot, theme.GetFontName(0),
        theme.GetColor(params.IsDisabled() ? ui::kColorRadioLabelDisabled : ui::kColorRadioLabel),
        text.c_str(), label, params.GetFontSize(), kTextLeft, kTruncateEndEllipsis,
        params.GetDisplayMnemonics(), params.GetAllowMnemonics(), params.GetMnemonicLocation(),
        nullptr);
}

} // namespace zylui::controls
