#include "zylui/containers/UI_ContainerControlView.h"

#include "ui/AddShown.h"

namespace zylui::controls {

UI_ContainerControlView::UI_ContainerControlView()
{
    UI_SetNodeID("UI_ContainerControlView");
    ui::AddShown(*this, new UI_ControlsContainer);
}

void UI_ContainerControlView::UI_SizeChanged(RectT<float> const& bounds)
{
    GetControlsContainer()->UI_SetLocalRectF({{0, 0}, bounds.GetSize()});
    UI_ControlView::UI_SizeChanged(bounds);
}

} // namespace zylui::controls
