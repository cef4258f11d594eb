/*
 * Adapts a picture button and a host's control to life in a tool bar: both ask a function for
 * their tool tip and have edges that can be made inactive. The button turns away presses on its
 * edges and does not act in editing mode, while the control wrapper places its contents anew
 * whenever edges or size change.
 */
#include "zylui/toolbars/UI_PictureButtonWrapper.h"

#include "zylui/toolbars/ToolBarItem.h"
#include "zylui/toolbars/UI_CustomControlWrapper.h"
#include "zylui/ui/MouseEvent.h"

namespace zylui::controls {

UTF16String UI_PictureButtonWrapper::UI_GetToolTip()
{
    return CallFunction(mGetTooltipFunction);
}

void UI_PictureButtonWrapper::SetInactiveEdges(float top, float bottom, float left, float right)
{
    mInactiveEdges = {top, bottom, left, right};
}

bool UI_PictureButtonWrapper::UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event)
{
    // Filters presses only, so moves and releases still reach the button after a press that began
    // inside. With edges of 2 in a 20 wide button, x counts from 2 up to, but not including, 18.
    bool const isOnEdge = event.IsAction(ui::PointerEvent::kActionDown) && mInactiveEdges.IsAny()
        && !mInactiveEdges.GetInner(UI_GetLocalRectF(false)).ContainsHalfOpen(event.GetPosition());
    return !isOnEdge && UI_PictureButton::UI_DoMouseEvent(target, event);
}

// Nothing acts while it is edited, whoever presses it.
void UI_PictureButtonWrapper::PerformAction(
    bool value, Flags<unsigned char> modifiers, bool interactive)
{
    auto const* const tool = dynamic_cast<ToolBarItem const*>(UI_GetParentNode());
    if (!tool || !tool->InEditingMode())
        UI_PictureButton::PerformAction(value, modifiers, interactive);
}

// Controls of the host's

UTF16String UI_CustomControlWrapper::UI_GetToolTip()
{
    return CallFunction(mGetTooltipFunction);
}

void UI_CustomControlWrapper::SetInactiveEdges(float top, float bottom, float left, float right)
{
    mInactiveEdges = {top, bottom, left, right};
    mHasInactiveEdges = mInactiveEdges.IsAny();
    PlaceControls();
}

void UI_CustomControlWrapper::UI_SizeChanged(RectT<float> const& bounds)
{
    PlaceControls();
    UI_InteractiveControlView::UI_SizeChanged(bounds);
}

} // namespace zylui::controls
