#include "zylui/ui/OS_ScaledView.h"

#include "zylui/ui/UI_NodeManager.h"
#include "zylui/ui/UI_SubView.h"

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
    if (!mIgnoreScale && child->UI_IsSubView())
        static_cast<UI_SubView&>(*child).UI_SetMatrix(UI_GetScaleMatrix());
}

} // namespace zylui::ui
