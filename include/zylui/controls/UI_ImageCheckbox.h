#pragma once

#include "zylui/controls/UI_ImageToggleT.h"

namespace zylui::controls {

class DrawImageCheckboxParams;

class ZYLUI_API UI_ImageCheckbox : public UI_ImageToggleT<UI_Checkbox> {
public:
    UI_ImageCheckbox();

    static void Draw(DrawImageCheckboxParams const& params, drawbot::Drawbot* drawbot);

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;

protected:
    friend class DrawImageCheckboxParams;
};

} // namespace zylui::controls
