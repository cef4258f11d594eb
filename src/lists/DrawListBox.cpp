#include "zylui/lists/DrawListBox.h"
#include "zylui/themes/DefaultTheme.h"

#include "zylui/controls/UI_StaticText.h"
#include "zylui/drawbot/DrawingUtils.h"

namespace zylui::controls {

using drawbot::ColorRGBA;
using drawbot::Drawbot;

bool DrawListBoxBackground(
    Drawbot* drawbot, boost::intrusive_ptr<ui::Theme> theme, RectT<float> const& rect)
{
    utils::DrawRect(drawbot, utils::FitToPixels(drawbot->GetSurface(), rect).rect,
        ui::ThemeOrDefault(theme).GetColor(ui::kColorList));
    return true;
}

bool DrawListBoxFrame(Drawbot* drawbot, boost::intrusive_ptr<ui::Theme> theme,
    RectT<float> const& rect, bool focused, bool framed)
{
    ui::Theme const& look = ui::ThemeOrDefault(theme);
    RectT<float> const frame = InsetRect(rect, 1.f);
    if (focused) { // up to the frame, also where that is more than a pixel
        auto* const surface = drawbot->GetSurface();
        drawbot::PathP ring(drawbot->GetSupplier());
        ring->AddRect(utils::FitToPixels(surface, rect).rect);
        ring->AddRect(utils::FitToPixels(surface, frame).rect);
        drawbot::BrushP const brush(
            drawbot->GetSupplier(), look.GetColor(ui::kColorFieldFocusRing));
        surface->FillPath(brush, ring, drawbot::kFillEvenOdd);
    }
    if (framed)
        utils::DrawOutline(drawbot, frame, look.GetColor(ui::kColorFrame), /*radius=*/0,
            utils::kAllEdges, /*width=*/1);
    return true;
}

bool DrawListBoxItemBackground(Drawbot* drawbot, boost::intrusive_ptr<ui::Theme> theme,
    RectT<float> const& rect, UI_StaticText* label, bool highlighted, bool selected,
    ColorRGBA const& highlightColor, ColorRGBA const& selectionColor, bool displaysDivider)
{
    ui::Theme const& look = ui::ThemeOrDefault(theme);
    ColorRGBA const& fill = highlighted ? highlightColor
        : selected                      ? selectionColor
                                        : look.GetColor(ui::kColorList);
    if (label) {
        ui::UI_Color const textColor = highlighted ? ui::kColorListTextHighlighted
            : selected                             ? ui::kColorListTextSelected
                                                   : ui::kColorListText;
        label->SetCustomTextColor(look.GetColor(textColor), /*whileDisabled=*/false);
    }

    drawbot::SurfaceInterface& surface = *drawbot->GetSurface();
    surface.PaintRect(fill, rect);
    if (displaysDivider) {
        RectT<float> line(rect.GetOrigin(), {rect.Width(), 1});
        surface.PaintRect(look.GetColor(ui::kColorItemLineAbove), line);
        line.Offset(0, rect.Height() - 1);
        surface.PaintRect(look.GetColor(ui::kColorItemLineBelow), line);
    }
    return true;
}

} // namespace zylui::controls
