#pragma once

#include "zylui/controls/UI_ColorChangeSupport.h"
#include "zylui/themes/Theme.h"

namespace zylui::drawbot {
class Drawbot;
}

namespace zylui::controls {

// Draws what a button shows on its face: a label, a picture, a mark.
class ZYLUI_API DrawButtonFace {
public:
    virtual ~DrawButtonFace() = default;

    // The rect is that of the whole button; the offset moves what is drawn in it.
    virtual void Draw(Flags<ULong32> state, RectT<float> const& rect, PointT<float> const& offset,
        drawbot::Drawbot* drawbot, boost::intrusive_ptr<ui::Theme> theme,
        ColorChangeMap const* colorChangeMap) const = 0;
};

} // namespace zylui::controls
