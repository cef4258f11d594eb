#pragma once

#include "zylui/sliders/UI_ScrollBar.h"

namespace zylui::controls {

// The thin strip that scrolls the tabs of a tab well: a scroll bar without arrows or frame.
class ZYLUI_API UI_TabSlider : public UI_ScrollBar {
public:
    UI_TabSlider();

protected:
    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
};

} // namespace zylui::controls
