#pragma once

#include "zylui/ui/UI_SubView.h"

namespace zylui::controls {

// The window onto the content of a scroll view: its matrix scales and shifts only what is in it.
class ZYLUI_API UI_ScrollTransformView : public ui::UI_SubView {
public:
    UI_ScrollTransformView()
    {
        UI_SetNodeID("UI_ScrollTransformView");
        UI_SetMatrixOnlyForChildren(true);
        UI_SetClipToSelfEnabled(true);
    }
};

} // namespace zylui::controls
