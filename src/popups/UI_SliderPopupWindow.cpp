#include "UI_SliderPopupWindow.h"

#include "zylui/drawbot/Drawbot.h"
#include "zylui/themes/DefaultTheme.h"
#include "zylui/ui/KeyboardEvent.h"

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

UI_SliderPopupWindow::UI_SliderPopupWindow(
    drawbot::SupplierInterface const* drawSupplier, CloseFunction close)
    : DropDownWindow(drawSupplier, new PopupSliderViewContainer, close)
{
    UI_SetNodeID("UI_SliderPopupWindow");
}

// A release that the slider leaves is not meant for the window, such as after a cancelled drag.
bool UI_SliderPopupWindow::UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event)
{
    bool const isBesideSlider = target == this || target == &GetContent();
    return isBesideSlider && DropDownWindow::UI_DoMouseEvent(target, event);
}

bool UI_SliderPopupWindow::UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event)
{
    bool const isTab =
        event.CompareShortcut(ui::KeyboardCode(ui::kKeyCodeTab), Flags<unsigned char>());
    if (!isTab || !event.IsActionKeyDown() || event.IsRepeat())
        return DropDownWindow::UI_DoKeyboardEvent(target, event);
    AskToClose(/*cancelled=*/false);
    return true;
}

} // namespace zylui::controls
