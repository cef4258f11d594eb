#include "zylui/sliders/UI_TabSlider.h"

#include "zylui/drawbot/Drawbot.h"
#include "zylui/themes/Theme.h"

namespace zylui::controls {

UI_TabSlider::UI_TabSlider()
    : UI_ScrollBar(Flags<ULong32>(kScrollBarHorizontal | kScrollBarNoArrows))
{
}

void UI_TabSlider::UI_Draw(drawbot::Drawbot* drawbot) const
{
    drawbot->GetSurface()->PaintRect(
        UI_GetCurrentTheme()->GetColor(ui::kColorTabSlider), UI_GetLocalRectF(false));
    UI_Node::UI_Draw(drawbot);
}

} // namespace zylui::controls
