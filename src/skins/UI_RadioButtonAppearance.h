#pragma once

#include "zylui/controls/ControlTypes.h"
#include "zylui/themes/Theme.h"

namespace zylui::drawbot {
class Drawbot;
}

namespace zylui::controls {

// A round mark with its label, laid out as UI_RadioButton does. The flags are those of
// ControlState. A null text or a font size of 0 leaves the label out.
void DrawRadioButtonAppearance(Flags<ULong32> state, RadioValue value, wchar_t const* text,
    float buttonSize, bool verticalAlign, float fontSize, RectT<float> const& rect,
    drawbot::Drawbot* drawbot, boost::intrusive_ptr<ui::Theme> theme, bool allowMnemonics,
    bool displayMnemonics, std::size_t mnemonicLocation);

} // namespace zylui::controls
