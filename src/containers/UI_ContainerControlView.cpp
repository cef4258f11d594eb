#include "zylui/containers/UI_ContainerControlView.h"

#include "zylui/containers/UI_ControlsContainer.h"

namespace zylui::controls {

UI_ContainerControlView::UI_ContainerControlView()
{
    UI_SetNodeID("UI_ContainerControlView");
    boost::intrusive_ptr<UI_ControlsContainer> const container(new UI_ControlsContainer);
    container->UI_Show(true);
    ChildPushBack(container);
}

UI_ControlsContainer const* UI_ContainerControlView::GetControlsContainer() const
{
    return ChildGetAs<UI_ControlsContainer>(0, /*plain=*/false);
}

void UI_ContainerControlView::UI_SizeChanged(RectT<float> const& bounds)
{
    GetControlsContainer()->UI_SetLocalRectF({{0, 0}, bounds.GetSize()});
    UI_ControlView::UI_SizeChanged(bounds);
}

} // namespace zylui::controls
