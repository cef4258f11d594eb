#include "NativeInView.h"

#include "AsSubView.h"
#include "zylui/ui/OS_Window.h"
#include "zylui/ui/UI_OSSubViewAdapter.h"
#include "zylui/utility/WinConversions.h"

namespace zylui::ui {

using utility::ZYLtoWIN;
using zylcore::geom::PixelRounding;

UI_SubView const* FindViewAround(OS_Window const& window)
{
    auto const* const view = AsSubView<UI_SubView const>(window.UI_GetParentNode());
    bool const isAdapted =
        view && dynamic_cast<UI_OSSubViewAdapter const*>(view->UI_GetParentNode());
    return isAdapted ? nullptr : view;
}

ScaleMatrixT<float> GetMatrixToWindow(UI_SubView const& view)
{
    ScaleMatrixT<float> matrix =
        view.UI_GetMatrixOnlyForChildren() ? view.UI_GetMatrix() : ScaleMatrixT<float>(true);
    return matrix.Concat(
        UI_Node::UI_GetSelfToSpecificParentMatrix(view, view.UI_GetParentEventRecipientNode()));
}

ScaleMatrixT<float> GetMatrixToView(OS_Window const& window)
{
    UI_SubView const* const view = FindViewAround(window);
    LONG const style = GetWindowLongW(window.GetPlatformWindow(), GWL_STYLE);
    if (!view || !(style & static_cast<LONG>(WS_CHILD)))
        return ScaleMatrixT<float>(true);
    ScaleMatrixT<float> matrix(
        PointT<float>(window.OS_Window::UI_GetLocalRect(true).GetOrigin()), {1, 1});
    ScaleMatrixT<float> toView =
        UI_Node::UI_GetSelfToSpecificParentMatrix(*view, view->UI_GetParentEventRecipientNode());
    toView.Invert(false);
    return matrix.Concat(toView);
}

bool IsShownInWindow(UI_Node const& view)
{
    UI_Node const* node = &view;
    while (node && !node->UI_ReceivesEventsFromOS() && node->UI_IsShown())
        node = node->UI_GetParentNode();
    return node && node->UI_ReceivesEventsFromOS();
}

RectT<float> GetVisibleArea(UI_Node const& node, UI_Node const* within)
{
    RectT<float> area = node.UI_GetLocalRectF(false);
    for (UI_Node const* cut = &node; cut != within; cut = cut->UI_GetParentNode()) {
        area.Intersect(cut->UI_GetLocalRectF(false));
        cut->UI_GetSelfToParentMatrix().Transform(area);
    }
    return area;
}

void CutByViews(OS_Window const& window)
{
    UI_SubView const* const view = FindViewAround(window);
    if (!view)
        return; // taken out by someone who heard of its new size
    RectT<Long32> const whole = window.OS_Window::UI_GetLocalRect(true);
    RectT<Long32> visible(whole.GetOrigin(), {0, 0});
    if (IsShownInWindow(*view)) {
        visible = whole.Intersection(RectToWholePixels(
            GetVisibleArea(*view, window.UI_GetParentOSNode()), PixelRounding::kNearest));
    }
    HRGN region = nullptr;
    if (visible != whole) {
        visible.Offset(-whole.GetOrigin());
        RECT const part = ZYLtoWIN(visible);
        region = CreateRectRgnIndirect(&part);
    }
    if (!SetWindowRgn(window.GetPlatformWindow(), region, TRUE))
        DeleteObject(region);
}

} // namespace zylui::ui
