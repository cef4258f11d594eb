#include "zylui/ui/OS_ScaledView.h"

#include "AsSubView.h"
#include "ChildPlaces.h"
#include "ForEachChild.h"
#include "zylui/ui/UI_NodeManager.h"

#include <utility>

namespace zylui::ui {

ScaleMatrixT<float> OS_ScaledView::UI_GetScaleMatrix() const
{
    UI_NodeManager const* const manager = UI_NodeManager::GetConst();
    return manager && !mIgnoreScale ? manager->GetScaleMatrix() : ScaleMatrixT<float>(true);
}

ScaleMatrixT<float> OS_ScaledView::UI_GetInverseScaleMatrix() const
{
    ScaleMatrixT<float> matrix = UI_GetScaleMatrix();
    matrix.Invert(true);
    return matrix;
}

void OS_ScaledView::ChildAdded(boost::intrusive_ptr<UI_Node> child)
{
    OS_Window::ChildAdded(child);
    mGivenScale = UI_GetScaleMatrix().GetScale();
    ScaleView_(*child);
}

// Elsewhere it has the scale of what it lies in then.
void OS_ScaledView::ChildRemoved(boost::intrusive_ptr<UI_Node> child)
{
    OS_Window::ChildRemoved(child);
    PointT<float> const scale = UI_GetScaleMatrix().GetScale();
    auto* const view = AsSubView<UI_SubView>(child.get());
    if (scale == PointT<float>(1, 1) || !view || view->UI_GetMatrixOnlyForChildren())
        return;
    if (view->UI_GetMatrix().GetScale() == scale) // and no other that the host has given it
        view->UI_SetMatrix(ScaleMatrixT<float>(true));
}

void OS_ScaledView::UI_NodeChanged(NodeChange change)
{
    OS_Window::UI_NodeChanged(change);
    if (change != kNodeChangeTransform)
        return;
    PointT<float> const before = std::exchange(mGivenScale, UI_GetScaleMatrix().GetScale());
    ForEachChild(*this, [&](UI_Node& child) {
        // What the host has zoomed keeps that.
        auto const* const view = AsSubView<UI_SubView const>(&child);
        if (view
            && (view->UI_GetMatrixOnlyForChildren() || view->UI_GetMatrix().GetScale() == before))
            ScaleView_(child);
    });
    UI_InvalidateAll(); // where views were that scale only their children
}

void OS_ScaledView::ScaleView_(UI_Node& child) const
{
    auto* const view = AsSubView<UI_SubView>(&child);
    if (mIgnoreScale || !view)
        return;
    if (!view->UI_GetMatrixOnlyForChildren())
        return view->UI_SetMatrix(UI_GetScaleMatrix());
    ChildPlaces::Forget(*view); // it asks this window for the scale
    view->UI_DispatchNodeChange(kNodeChangeGeometry);
}

} // namespace zylui::ui
