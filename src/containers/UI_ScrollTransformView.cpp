#include "zylui/containers/UI_ScrollTransformView.h"

namespace zylui::controls {

UI_ScrollTransformView::UI_ScrollTransformView()
{
    UI_SetNodeID("UI_ScrollTransformView");
    UI_SetMatrixOnlyForChildren(true);
    UI_SetClipToSelfEnabled(true);
}

} // namespace zylui::controls
