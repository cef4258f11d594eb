#pragma once

#include "zylui/controls/UI_ColorChangeSupport.h"
#include "zylui/drawbot/DrawbotTypes.h"
#include "zylui/themes/Theme.h"

namespace zylui::drawbot {
class Drawbot;
}

// The label of buttons: text with a line of shadow, in colours that follow the state. The flags are
// those of controls::ControlState. No text or a font size of 0 draws nothing.
namespace zylui::controls {

ZYLUI_API void DrawButtonLabelAppearance(drawbot::Drawbot* drawbot,
    boost::intrusive_ptr<ui::Theme> theme, Flags<ULong32> const& state, RectT<float> const& rect,
    PointT<float> const& offset, wchar_t const* text, float fontSize, float indent,
    drawbot::TextAlignment alignment, float opacity, ColorChangeMap const* colorChangeMap,
    bool allowMnemonics, bool displayMnemonics, std::size_t mnemonicLocation);

// As on a text button, with smooth edges whatever the surface has. Answers true.
ZYLUI_API bool DrawTextButtonAppearance(drawbot::Drawbot* drawbot,
    boost::intrusive_ptr<ui::Theme> theme, Flags<ULong32> const& state, RectT<float> const& rect,
    PointT<float> const& offset, wchar_t const* text, float fontSize, float indent,
    drawbot::TextAlignment alignment, ColorChangeMap const* colorChangeMap, bool allowMnemonics,
    bool displayMnemonics, std::size_t mnemonicLocation);

} // namespace zylui::controls
