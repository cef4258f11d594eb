#include "zylui/controls/UI_OwnerDrawButton.h"

namespace zylui::controls {

void UI_OwnerDrawButton::UI_Draw(drawbot::Drawbot* drawbot) const
{
    CallFunction(mDrawFunction, const_cast<UI_OwnerDrawButton*>(this), drawbot);
}

} // namespace zylui::controls
