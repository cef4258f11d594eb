/*
 * Shows the picked colour, either as a bare swatch or as the upper half of an outlined chip with
 * the initial colour below, and passes presses on to the enclosing picker. The setters only store
 * their value and invalidate the view. Clamping and colour management happen on a copy at each
 * paint, so the stored colours stay as they were set.
 */
#include "zylui/panels/ColorPickerChipView.h"

#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/panels/UI_ColorPickerControlsContainer.h"
#include "zylui/themes/Theme.h"
#include "zylui/ui/MouseEvent.h"
#include "zylui/utility/StringUtils.h"

namespace zylui::sharedui {

ColorPickerChipView::ColorPickerChipView(bool isCustomControl, float width, float height)
    : mIsCustomControl(isCustomControl)
    , mSize(width, height)
{
}

void ColorPickerChipView::SetColor(drawbot::ColorRGBA const& color)
{
    mNewColor = color;
    UI_InvalidateAll();
}

void ColorPickerChipView::InstallColorManageFunction(ColorManageFunction function)
{
    mColorManage = function;
    UI_InvalidateAll();
}

bool ColorPickerChipView::UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event)
{
    if (target != this || UI_IsDisabled() || !event.IsAction(ui::PointerEvent::kActionDown))
        return false;
    // The view has to sit inside a UI_ColorPickerControlsContainer. The point is made relative to
    // the coloured area: with a border of 1, a press at (5, 9) is passed as (4, 8).
    ui::FindParentNodeOfType<UI_ColorPickerControlsContainer>(this, false)
        ->Pick_(&UI_ColorPickerControlsContainer::SetChipViewCoords,
            OffsetPoint(event.GetPosition(), -GetBorder(), -GetBorder()));
    return true;
}

void ColorPickerChipView::DrawColor_(
    RectT<float> const& rect, drawbot::ColorRGBA color, drawbot::Drawbot* drawbot) const
{
    auto const clamp = [](float channel) { return zylcore::geom::Clamp(0.f, channel, 1.f); };
    // A channel of 1.8 is shown as 1. This comes first, so the colour management function is given
    // only values from 0 to 1.
    color = {clamp(color.GetRed()), clamp(color.GetGreen()), clamp(color.GetBlue()),
        clamp(color.GetAlpha())};
    CallFunction(mColorManage, color);
    // Replaces the colour's own alpha, so a translucent colour is still shown opaque unless the
    // view is disabled.
    color.SetAlpha(UI_IsDisabled() ? 0.25f : 1);
    utils::DrawRect(drawbot, rect, color);
}

bool ColorPickerChipView::Acc_GetName(UTF16String& name) const
{
    name = utility::LocalizeString("$$$/zylui/sharedui/ColorPicker/ChipName=Picked Color");
    return true;
}

void ColorPickerChipView::UI_Draw(drawbot::Drawbot* drawbot) const
{
    drawbot::ScSaveSurfaceState const saved(drawbot->GetSurface());
    float const border = GetBorder();
    auto const fit = [&](RectT<float> const& rect) {
        return utils::FitToPixels(drawbot->GetSurface(), rect);
    };
    if (mIsCustomControl) {
        DrawColor_(fit({{border, border}, mSize}).rect, mNewColor, drawbot);
        return;
    }
    auto const width = static_cast<float>(GetWidth());
    auto const half = static_cast<float>(GetHeight() / 2);
    // With a border of 1, a width of 40 and halves of 20, this is 42 by 42.
    RectT<float> const around(0, 0, width + 2 * border, 2 * half + 2 * border);

    // The colours reach to the frame and to each other, whatever the scale.
    auto const [outside, unit] = fit(around);
    RectT<float> upper = InsetRect(outside, border * unit);
    RectT<float> lower = upper;
    // Both halves take this one fitted value. Fitting each by itself could round them apart and
    // leave a gap or an overlap.
    float const middle = fit({border, border, width, half}).rect.Bottom();
    upper.SetBottom(middle);
    lower.SetTop(middle);
    DrawColor_(upper, mNewColor, drawbot);
    DrawColor_(lower, mInitColor, drawbot);

    drawbot::ColorRGBA line = UI_GetCurrentTheme()->GetColor(ui::kColorButtonOutline);
    if (UI_IsDisabled())
        line.SetAlpha(line.GetAlpha() / 4);
    // Drawn after the colours, so they can't cover the frame.
    utils::DrawOutline(drawbot, around, line, /*radius=*/0, utils::kAllEdges, border);
}

} // namespace zylui::sharedui
