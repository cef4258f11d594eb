#pragma once

#include "zylui/controls/ControlTypes.h"
#include "zylui/controls/DrawButtonFace.h"

namespace zylui::controls {

// The mark in a check box: a check, a bar for a mixed or unknown value, or nothing. It fills the
// rect and takes its colours straight from the theme.
class ZYLUI_API DrawCheckbox : public DrawButtonFace {
public:
    DrawCheckbox(bool valueUnknown, CheckboxValue value)
        : mValueUnknown(valueUnknown)
        , mValue(value)
    {
    }

    // DrawButtonFace
    void Draw(Flags<ULong32> state, RectT<float> const& rect, PointT<float> const& offset,
        drawbot::Drawbot* drawbot, boost::intrusive_ptr<ui::Theme> theme,
        ColorChangeMap const* colorChangeMap) const override;

private:
    bool mValueUnknown;
    CheckboxValue mValue;
};

} // namespace zylui::controls
