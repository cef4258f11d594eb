/*
 * Implements a view container with a native window of its own. The window is born as a popup
 * without a parent and adapts when the container joins a tree. The rect that was asked for is kept
 * unrounded, while the window itself covers whole pixels. The top-level variant answers for itself
 * in matters of visibility and keyboard focus.
 */
#include "zylui/ui/OS_ViewContainer.h"

#include "zylui/drawbot/Drawbot.h"
#include "zylui/drawbot/SurfaceP.h"
#include "zylui/ui/OS_TopLevelViewContainer.h"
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
    // Hiding also ends captures that still name this container.
    OS_ViewContainer::UI_Show(false);
}

void OS_ViewContainer::UI_Show(bool show)
{
    UI_NodeManager* const manager = UI_NodeManager::Get();
    // Ends the captures before the window goes. The manager may be gone already when a container
    // is destroyed.
    if (!show && manager && manager->HasCapture() && manager->GetCaptureView() == this)
        manager->EndActiveCaptures(true);
    OS_ScaledView::UI_Show(show);
}

void OS_ViewContainer::UI_SynchronizeParent()
{
    UI_SynchronizeParentForPopupBornWindow();
    OS_ScaledView::UI_SynchronizeParent();
    // Starts from the requested rect, since rounding the window's present rect would lose the
    // fractions.
    if (UI_GetParentOSNode())
        OS_ScaledView::UI_SetLocalRect(RectToWholePixels(mRequestedRect, PixelRounding::kOutward));
}

// Records the rect too, or the next UI_SynchronizeParent would bring back an older one.
void OS_ViewContainer::UI_SetLocalRect(RectT<Long32> const& frame)
{
    mRequestedRect = RectT<float>(frame);
    OS_ScaledView::UI_SetLocalRect(frame);
}

void OS_ViewContainer::UI_SetLocalRectF(RectT<float> const& frame)
{
    mRequestedRect = frame;
    // Outward, so no part of the view is cut off: an edge pair of 0.5 and 10.5 becomes 0 and 11.
    OS_ScaledView::UI_SetLocalRect(RectToWholePixels(frame, PixelRounding::kOutward));
}

bool OS_ViewContainer::UI_SupportsDrawbot() const
{
    return true;
}

drawbot::SupplierInterface const* OS_ViewContainer::UI_GetDrawSupplier() const
{
    UI_Node const* const parent = UI_GetParentNode();
    // A container without a parent draws with the manager's supplier.
    return parent ? parent->UI_GetDrawSupplier() : UI_NodeManager::Get()->GetOSDrawSupplier();
}

void OS_ViewContainer::UI_Draw(drawbot::Drawbot* drawbot) const
{
    if (!mDoubleBuffered) {
        OS_ScaledView::UI_Draw(drawbot);
        return;
    }
    drawbot::SurfaceP layer(drawbot->GetSupplier(), drawbot->GetSurface(), true);
    // Draws into the layer, which is declared first and so outlives this drawbot.
    drawbot::Drawbot layerDrawbot(drawbot->GetSupplier(), layer.GetMutableImpl());
    OS_ScaledView::UI_Draw(&layerDrawbot);
    layer->Flush();
}

OS_TopLevelViewContainer::OS_TopLevelViewContainer(bool doubleBuffered)
    : OS_ViewContainer(doubleBuffered)
{
}

bool OS_TopLevelViewContainer::UI_AreAllParentsVisible() const
{
    // Asks Windows instead of walking up the nodes.
    return UI_IsShown() && IsWindowVisible(GetPlatformWindow());
}

bool OS_TopLevelViewContainer::UI_DoKeyboardEvent(UI_Node* target, KeyboardEvent const& event)
{
    return UI_DoAdvanceKeyboardFocus(target, event);
}

} // namespace zylui::ui
