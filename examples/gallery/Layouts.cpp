/*
 * Provides a framed panel that lays out its content again when its size changes, and a slider that
 * narrows a set of panels together. The slider sets the panels' frames, and UI_SizeChanged passes
 * a panel's new size on to its layOut function.
 */
#include "Layouts.h"

#include "Gallery.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/sliders/UI_Slider.h"
#include "zylui/themes/DefaultTheme.h"

#include <algorithm>

namespace gallery {

using namespace zylui::controls;

// The outline is drawn before the base class draws, so whatever that draws lies over the line.
void Panel::UI_Draw(zylui::drawbot::Drawbot* drawbot) const
{
    zylui::utils::DrawOutline(drawbot, UI_GetLocalRectF(false),
        zylui::ui::GetColor(zylui::ui::kColorGroupLine),
        /*radius=*/0, zylui::utils::kAllEdges, /*width=*/1);
    UI_SubView::UI_Draw(drawbot);
}

// The base class handles the new size first, and layOut then works on top of that. A panel without
// a layOut function just takes the size.
void Panel::UI_SizeChanged(RectT<float> const& bounds)
{
    UI_SubView::UI_SizeChanged(bounds);
    if (layOut)
        layOut(bounds.GetSize());
}

// The slider's value is a share of the starting width, from narrowest to 1. The panels are kept as
// plain pointers, so they must exist for as long as the slider can call back.
void PlaceWidthSlider(zylui::ui::UI_SubView& page, std::vector<Panel*> panels, float narrowest)
{
    float const height = UI_Slider::GetRecommendedSize(kSliderPointsUp, /*hasBorder=*/false);
    Place<UI_StaticText>(page, {24, 486, 90, 16}).SetValue(L"Width of all:");
    auto& slider = Place<UI_Slider>(page, {120, 486, 220, height}, kSliderPointsUp, false);
    slider.SetExtent({narrowest, 1});
    slider.SetValue(1);

    // The starting widths are kept because each step is worked out from them. Rounding therefore
    // does not add up, and moving the slider back to 1 restores the panels. They must be read
    // before panels is moved into the callback.
    std::vector<float> widths;
    for (auto const* const panel : panels)
        widths.push_back(panel->UI_GetLocalRectF(true).Width());
    slider.NotifyWhenChangedInteractively(
        Callback([&slider, panels = std::move(panels), widths = std::move(widths)] {
            for (std::size_t i = 0; i < panels.size(); ++i) {
                RectT<float> frame = panels[i]->UI_GetLocalRectF(true);
                auto const part = static_cast<float>(slider.GetValue());
                // A panel of 552 at 0.5 becomes 276, but stays at 300 if that is its leastWidth.
                // Panels can thus stop shrinking at different points of the slider.
                float const width = std::max(std::round(widths[i] * part), panels[i]->leastWidth);
                panels[i]->UI_SetLocalRectF(frame.SetWidth(width));
            }
        }));
}

} // namespace gallery
