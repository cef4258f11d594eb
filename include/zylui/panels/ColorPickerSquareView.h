#pragma once

#include "zylui/panels/ColorPickerGradientView.h"

namespace zylui::sharedui {

// Where people pick the two channels of a colour that the picker's slider leaves
class ZYLUI_API ColorPickerSquareView : public ColorPickerGradientView {
public:
    // The size is that of a compact picker.
    ColorPickerSquareView(bool isCustomControl, float height, float width);

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    bool UI_DoCursor(
        ui::UI_Node* target, PointT<float> const& point, Flags<unsigned char> modifiers) override;

private:
    // ColorPickerGradientView
    ColorPickerAxes GetAxes_() const override;
    boost::intrusive_ptr<ui::InputCapture> NewCapture_(ui::MouseEvent const& press) override;
    bool ShowCursor_() const override;
};

} // namespace zylui::sharedui
