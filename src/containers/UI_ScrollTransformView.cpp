#include "zylui/containers/UI_ScrollTransformView.h"

namespace zylui::controls {

UI_ScrollTransformView::UI_ScrollTransformView()
{
    UI_SetNodeID("UI_ScrollTransformView");
    UI_SetMatrixOnlyForChildren(true);
}

void UI_ScrollTransformView::UI_Draw(drawbot::Drawbot* drawbot) const
{
    UI_ClipToSelf(drawbot);
    UI_SubView::UI_Draw(drawbot);
}

} // namespace zylui::controls
