/*
 * Draws a radio button's round mark and the label beside it. DrawRadioButtonAppearance() lays both
 * out, hands the mark to DrawPaintedMark() with a look that identifies its picture, and then draws
 * the text straight onto the surface. MarkPainter paints in layers from the back to the front, so
 * the order of its calls decides what stays visible.
 */
#include "zylui/controls/UI_RadioButtonAppearance.h"
#include "zylui/themes/DefaultTheme.h"

#include "controls/MarkAndLabel.h"
#include "skins/PaintedMark.h"
#include "skins/ShadeFace.h"
#include "zylui/controls/UI_RadioButton.h"
#include "zylui/drawbot/DrawingUtils.h"

#include <algorithm>

namespace zylui::controls {

using namespace drawbot;

namespace {

// The mark is drawn in a square with sides of 14 and scaled from there.
constexpr float kDesignSize = 14;
constexpr PointT<float> kCenter(7, 7);
constexpr PointT<float> kBelowCenter(7, 8);

// Works in the units of the design square, so the surface has to be scaled before. It keeps a
// reference to the theme, which must outlive it.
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
        // The light disc reaches from 2 to 14 downwards and the rim just to 13, which leaves a
        // bright edge of 1 below the mark. Focus replaces it with a disc as wide as the square.
        if (mState.IsSet(kControlStateFocused))
            FillDisc(kCenter, 7, ui::kColorRadioFocus);
        else
            FillDisc(kBelowCenter, 6, ui::kColorRadioLight);
        if (down) // its upper edge shows as the shadow of the rim
            FillDisc(kCenter, 5, ui::kColorRadioDownShadow);

        PointT<float> const center = down ? kBelowCenter : kCenter;
        bool const isRollover =
            mState.IsSet(kControlStateRollover) && mState.IsClear(kControlStateDisabled);
        // Three pairs of gradient colours follow one another: 0 and 1 for normal, 2 and 3 for
        // rollover, 4 and 5 for down, which goes before rollover.
        ui::UI_Color const color = ui::kColorRadioFace + (down ? 4 : isRollover ? 2 : 0);
        ShadeFace(mDrawbot, {center.x - 5, center.y - 5, 10, 10}, FormCircle(center, 5),
            GetColor(color), GetColor(color + 1), 0.2967f, -90);

        // Comes last to cover the edge of the face, which when down reaches 1 below the rim's
        // inner edge.
        utils::StrokePath(mDrawbot, FormCircle(kCenter, 5.5f), GetColor(ui::kColorRadioRim), 1);
    }

    // Goes on top of the body. The dot stays in place while the button is down.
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
        utils::FillPath(mDrawbot, FormCircle(center, radius), GetColor(color));
    }

    Flags<ULong32> mState;
    ui::Theme const& mTheme;
    Drawbot* mDrawbot;
};

} // namespace

void DrawRadioButtonAppearance(Flags<ULong32> state, RadioValue value, wchar_t const* text,
    float buttonSize, bool verticalAlign, float fontSize, RectT<float> const& rect,
    Drawbot* drawbot, boost::intrusive_ptr<ui::Theme> theme, bool allowMnemonics,
    bool displayMnemonics, std::size_t mnemonicLocation)
{
    ui::Theme const& colors = ui::ThemeOrDefault(theme);
    ScSaveSurfaceState const saved(drawbot->GetSurface());
    drawbot->GetSurface()->SetAntiAliasPolicy(kAntiAliasNormal);
    ui::UI_Node::UI_ClipToRect(rect, drawbot);

    bool const hasText = text && *text;
    float const size = std::min(buttonSize, rect.Height());
    auto [mark, label] = UI_RadioButton::GetButtonTextRects(size, rect, verticalAlign);
    mark.SetWidth(size);
    if (hasText && fontSize > 0)
        MakeRoomForLabel(mark, label, rect,
            FontP(drawbot->GetSupplier(), colors.GetFontName(0).c_str(), nullptr, fontSize));
    bool const isOn = value == kRadioOn;
    // The lowest bit tells on from off: state 5 gives 11 when on and 10 otherwise. A colour that
    // MarkPainter newly takes has to lie between the two IDs.
    MarkLook const look{"radio", state.GetValue() << 1 | ULong32(isOn), colors,
        ui::kColorRadioLight, ui::kColorRadioDownShadow};
    DrawPaintedMark(drawbot, mark, look, [&](Drawbot* target) {
        // A size of 21 gives a scale of 1.5. What is drawn here must go to target, not to drawbot,
        // or the picture would lack it.
        float const scale = size / kDesignSize;
        target->GetSurface()->Transform(MatrixT<float>(true).Scale(scale, scale, 0, 0));
        MarkPainter const painter(state, colors, target);
        painter.DrawBody();
        if (isOn)
            painter.DrawDot();
    });

    if (!hasText)
        return;
    label.SetHeight(size);
    bool const isDisabled = state.IsSet(kControlStateDisabled);
    utils::DrawString(drawbot, colors.GetFontName(0),
        colors.GetColor(isDisabled ? ui::kColorRadioLabelDisabled : ui::kColorRadioLabel), text,
        label, fontSize, kTextLeft, kTruncateEndEllipsis, displayMnemonics, allowMnemonics,
        mnemonicLocation, nullptr);
}

} // namespace zylui::controls
