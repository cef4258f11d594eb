#include "zylui/toolbars/PopupWindowViewContainer.h"

#include "zylui/drawbot/DrawingUtils.h"

namespace zylui::controls {

PopupWindowViewContainer::PopupWindowViewContainer()
    : OS_ViewContainer(/*doubleBuffered=*/true)
{
}

void PopupWindowViewContainer::UI_SizeChanged(RectT<float> const& bounds)
{
    UI_InvalidateAll(); // the frame goes with the edges
    OS_ViewContainer::UI_SizeChanged(bounds);
}

void PopupWindowViewContainer::UI_Draw(drawbot::Drawbot* drawbot) const
{
    UI_DispatchDrawFromRoot(
        GetThemeColor(ui::kColorWindow), drawbot, /*throughIntermediateSurface=*/true);
    utils::DrawOutline(drawbot, InsetRect(UI_GetLocalRectF(false), 1.f), {0, 0, 0, 1},
        /*radius=*/0, utils::kAllEdges, /*width=*/1);
}

} // namespace zylui::controls
