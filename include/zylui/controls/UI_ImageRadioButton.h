#pragma once

#include "zylui/controls/UI_ImageToggleT.h"

namespace zylui::controls {

class DrawImageRadioParams;

class ZYLUI_API UI_ImageRadioButton : public UI_ImageToggleT<UI_RadioButton> {
public:
    UI_ImageRadioButton();

    bool GetBorderLess() const { return mBorderLess; } // for the button face
    void SetBorderLess(bool borderLess) { SetLook_(borderLess, mBorderLess); }

    RectT<Long32> GetImageRect() const;

    static void Draw(DrawImageRadioParams const& params, drawbot::Drawbot* drawbot);

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;

protected:
    friend class DrawImageRadioParams;

private:
    bool mBorderLess = false;
};

} // namespace zylui::controls
