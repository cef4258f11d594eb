#pragma once

#include "zylui/controls/DrawButtonFace.h"

namespace zylui::controls {

class DrawPopupParameters;

// What a popup shows on its face: the icon or colour and the text of the item, a divider and the
// arrow.
class ZYLUI_API DrawPopup : public DrawButtonFace {
public:
    explicit DrawPopup(DrawPopupParameters const& params) // borrowed
        : mParams(params)
    {
    }

    // DrawButtonFace
    void Draw(Flags<ULong32> state, RectT<float> const& rect, PointT<float> const& offset,
        drawbot::Drawbot* drawbot, boost::intrusive_ptr<ui::Theme> theme,
        ColorChangeMap const* colorChangeMap) const override;

    // In the middle of the rect. Custom controls have colours of their own.
    static void DrawPopupArrow(RectT<float> const& rect, Flags<ULong32> state,
        drawbot::Drawbot* drawbot, boost::intrusive_ptr<ui::Theme> const& theme,
        ColorChangeMap const* colorChangeMap, bool pointsRight, bool isCustomControl);

private:
    DrawPopupParameters const& mParams;
};

} // namespace zylui::controls
