#pragma once

#include "zylui/controls/UI_Button.h"
#include "zylui/sliders/SliderDirection.h"

namespace zylui::controls {

// The part of a slider that is dragged. It leaves that to the slider and shows the state.
class ZYLUI_API UI_SliderThumb : public UI_Button {
public:
    UI_SliderThumb(SliderDirection direction, bool hasBorder);

    SliderDirection GetDirection() const { return mDirection; }
    bool HasBorder() const { return mHasBorder; }
    bool IsThumbCaptured() const;

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;

private:
    SliderDirection mDirection;
    bool mHasBorder;
};

} // namespace zylui::controls
