#pragma once

#include "zylui/panels/ColorPickerGradientView.h"

namespace zylui::sharedui {

// Where people pick the channel of a colour that the picker's mode names; its full value is on top.
class ZYLUI_API ColorPickerSliderView : public ColorPickerGradientView {
public:
    // The size is that of a compact picker.
    ColorPickerSliderView(bool isCustomControl, float width, float height);

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;

private:
    // ColorPickerGradientView
    ColorPickerAxes GetAxes_() const override { return {ColorPickerAxes::kNone, GetMode()}; }
    boost::intrusive_ptr<ui::InputCapture> NewCapture_(ui::MouseEvent const& press) override;
};

} // namespace zylui::sharedui
