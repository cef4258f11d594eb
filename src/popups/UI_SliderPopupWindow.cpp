#include "UI_SliderPopupWindow.h"

#include "zylui/drawbot/Drawbot.h"
#include "zylui/themes/DefaultTheme.h"

namespace zylui::controls {

PopupSliderViewContainer::PopupSliderViewContainer(bool transparent, bool doubleBuffered)
    : OS_PopupViewContainer(transparent, doubleBuffered)
{
}

// This node counts in pixels, its child in units.
void PopupSliderViewContainer::UI_SizeChanged(RectT<float> const& bounds)
{
    if (!ChildSize())
        return;
    RectT<float> inner = InsetRect(bounds, 1.f);
    UI_GetInverseScaleMatrix().Transform(inner);
    ChildGet(0)->UI_SetLocalRectF(inner);
}

void PopupSliderViewContainer::UI_Draw(drawbot::Drawbot* drawbot) const
{
    OS_PopupViewContainer::UI_Draw(drawbot);
    drawbot::PathP frame(drawbot->GetSupplier());
    frame->AddRect(InsetRect(UI_GetLocalRectF(false), 0.5f));
    drawbot->GetSurface()->StrokePath(
        drawbot::PenP(drawbot->GetSupplier(), ui::GetColor(ui::kColorFlyoutFrame), 1), frame);
}

UI_SliderPopupWindow::UI_SliderPopupWindow(ui::UI_Node& control, CloseFunction close)
    : DropDownWindow(control, new PopupSliderViewContainer, close)
{
    UI_SetNodeID("UI_SliderPopupWindow");
}

// A release that the slider leaves is not meant for the window, such as after a cancelled drag.
bool UI_SliderPopupWindow::UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event)
{
    bool const isBesideSlider = target == this || target == &GetContent();
    return isBesideSlider && DropDownWindow::UI_DoMouseEvent(target, event);
}

} // namespace zylui::controls
