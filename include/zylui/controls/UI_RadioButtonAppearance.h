#pragma once

#include "zylui/controls/ControlTypes.h"
#include "zylui/themes/Theme.h"

namespace zylui::drawbot {
class Drawbot;
}

namespace zylui::controls {

// A radio button: the round mark and, unless the text is null, its label. The flags are those of
// ControlState.
ZYLUI_API void DrawRadioButtonAppearance(Flags<ULong32> state, RadioValue value,
    wchar_t const* text, float buttonSize, bool verticalAlign, float fontSize,
    RectT<float> const& rect, drawbot::Drawbot* drawbot, boost::intrusive_ptr<ui::Theme> theme,
    bool allowMnemonics, bool displayMnemonics, std::size_t mnemonicLocation);

} // namespace zylui::controls
