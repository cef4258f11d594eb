#include "zylui/ui/OS_ViewContainer.h"

#include "zylcore/errors/ErrorManager.h"
#include "zylui/drawbot/Drawbot.h"
#include "zylui/drawbot/SurfaceP.h"
#include "zylui/ui/UI_NodeManager.h"

namespace zylui::ui {

using zylcore::geom::PixelRounding;

OS_ViewContainer::OS_ViewContainer(bool doubleBuffered)
    : mDoubleBuffered(doubleBuffered)
{
    UI_SetNodeID("OS_ViewContainer");
    UI_CreateWindow(L"OS_ViewContainer", nullptr, {}, WS_POPUP | WS_CLIPCHILDREN, WS_EX_NOACTIVATE);
}

OS_ViewContainer::~OS_ViewContainer()
{
    zylcore::config::ErrorManager::Get().Run([this] { OS_ViewContainer::UI_Show(false); });
}

void OS_ViewContainer::UI_SynchronizeParent()
{
    UI_SynchronizeParentForPopupBornWindow();
    OS_ScaledView::UI_SynchronizeParent();
    if (UI_GetParentOSNode())
        OS_ScaledView::UI_SetLocalRect(RectToWholePixels(mRequestedRect, PixelRounding::kOutward));
}

void OS_ViewContainer::UI_SetLocalRect(RectT<Long32> const& frame)
{
    mRequestedRect = RectT<float>(frame);
    OS_ScaledView::UI_SetLocalRect(frame);
}

void OS_ViewContainer::UI_SetLocalRectF(RectT<float> const& frame)
{
    mRequestedRect = frame;
    OS_ScaledView::UI_SetLocalRect(RectToWholePixels(frame, PixelRounding::kOutward));
}

void OS_ViewContainer::UI_Draw(drawbot::Drawbot* drawbot) const
{
    if (!mDoubleBuffered) {
        OS_ScaledView::UI_Draw(drawbot);
        return;
    }
    drawbot::SurfaceP layer(drawbot->GetSupplier(), drawbot->GetSurface(), true);
    drawbot::Drawbot layerDrawbot(drawbot->GetSupplier(), layer.GetMutableImpl());
    OS_ScaledView::UI_Draw(&layerDrawbot);
    layer->Flush();
}

} // namespace zylui::ui
