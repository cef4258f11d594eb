/*
 * Native window for views that keeps the rectangle it was asked for, mRequestedRect, apart from
 * the whole pixels its window gets. The setters store the request and call Place_, which works out
 * the pixels, and the getters return the request as long as the node decides the place. Inside a
 * view the request is in that view's coordinates, so node changes place the window anew or, for a
 * new parent or native window, move it first.
 */
#include "zylui/ui/OS_ViewContainer.h"

#include "NativeInView.h"
#include "drawbot/DrawThroughLayer.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylui/ui/UI_NodeManager.h"

namespace zylui::ui {

using zylcore::geom::PixelRounding;

namespace {

// In a view, and after that, the native window has another place than the node.
bool IsPlacedByNode(OS_ViewContainer const& container)
{
    if (container.UI_GetParentNode())
        return FindViewAround(container);
    // UI_BecomeChildWindow sets WS_CHILD, so a container that was taken out of its parent may
    // still have it and then answers with its request.
    LONG const style = GetWindowLongW(container.GetPlatformWindow(), GWL_STYLE);
    return style & static_cast<LONG>(WS_CHILD);
}

} // namespace

OS_ViewContainer::OS_ViewContainer(bool doubleBuffered)
    : mDoubleBuffered(doubleBuffered)
{
    UI_SetNodeID("OS_ViewContainer");
    // Born as a hidden popup without a size, as no parent is known yet. UI_SynchronizeParent makes
    // it a child later.
    UI_CreateWindow(L"OS_ViewContainer", nullptr, {}, WS_POPUP | WS_CLIPCHILDREN, WS_EX_NOACTIVATE);
}

OS_ViewContainer::~OS_ViewContainer()
{
    // Hidden here, since after this body the virtual calls that hiding leads to would reach just
    // the base classes.
    zylcore::config::ErrorManager::Get().Run([this] { OS_ViewContainer::UI_Show(false); });
}

void OS_ViewContainer::UI_SynchronizeParent()
{
    if (FindViewAround(*this)) {
        // Without a window around the view it waits outside of all, and is still shown by itself.
        OS_Window const* const window = UI_GetParentOSNode();
        HWND const around = window ? window->GetPlatformWindow(true) : nullptr;
        // Comes before the move, because SetParent does not change WS_CHILD and WS_POPUP by
        // itself.
        UI_BecomeChildWindow();
        UI_MoveInto(around ? around : HWND_MESSAGE);
        Place_();
        return;
    }
    SetWindowRgn(GetPlatformWindow(), nullptr, TRUE); // it may come from a view
    UI_SynchronizeParentForPopupBornWindow();
    OS_ScaledView::UI_SynchronizeParent();
    if (UI_GetParentOSNode())
        Place_();
}

void OS_ViewContainer::UI_NodeChanged(NodeChange change)
{
    OS_ScaledView::UI_NodeChanged(change);
    if (!FindViewAround(*this))
        return;
    if (change == kNodeChangeParent || change == kNodeChangeNativeWindow)
        UI_SynchronizeParent();
    else
        Place_();
}

void OS_ViewContainer::Place_()
{
    UI_SubView const* const view = FindViewAround(*this);
    if (!view) {
        // Outward rounding cuts nothing off: 10.4 to 20.2 becomes 10 to 21, where the nearest
        // pixels used inside a view give 10 to 20.
        OS_ScaledView::UI_SetLocalRect(RectToWholePixels(mRequestedRect, PixelRounding::kOutward));
        return;
    }
    // Moving the window sends messages, and their handlers may drop the last other reference.
    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    RectT<float> place = mRequestedRect;
    GetMatrixToWindow(*view).Transform(place);
    OS_ScaledView::UI_SetLocalRect(RectToWholePixels(place, PixelRounding::kNearest));
    CutByViews(*this);
}

RectT<Long32> OS_ViewContainer::UI_GetLocalRect(bool inParent) const
{
    return inParent && IsPlacedByNode(*this)
        ? RectToWholePixels(mRequestedRect, PixelRounding::kOutward)
        : OS_ScaledView::UI_GetLocalRect(inParent);
}

RectT<float> OS_ViewContainer::UI_GetLocalRectF(bool inParent) const
{
    return inParent && IsPlacedByNode(*this) ? mRequestedRect
                                             : OS_ScaledView::UI_GetLocalRectF(inParent);
}

void OS_ViewContainer::UI_SetLocalRect(RectT<Long32> const& frame)
{
    mRequestedRect = RectT<float>(frame);
    Place_();
}

void OS_ViewContainer::UI_SetLocalRectF(RectT<float> const& frame)
{
    mRequestedRect = frame;
    Place_();
}

void OS_ViewContainer::UI_Draw(drawbot::Drawbot* drawbot) const
{
    auto const draw = [this](drawbot::Drawbot* target) { OS_ScaledView::UI_Draw(target); };
    if (mDoubleBuffered)
        DrawThroughLayer(drawbot, draw);
    else
        draw(drawbot);
}

} // namespace zylui::ui
