/*
 * Draws a popup's contents from the root, over a background that is either transparent or the
 * theme's window colour, as chosen at construction.
 */
#include "zylui/ui/OS_PopupViewContainer.h"

#include "zylui/themes/DefaultTheme.h"

namespace zylui::ui {

OS_PopupViewContainer::OS_PopupViewContainer(bool transparent, bool doubleBuffered)
    : OS_ViewContainer(doubleBuffered)
    , mTransparent(transparent)
{
}

void OS_PopupViewContainer::UI_Draw(drawbot::Drawbot* drawbot) const
{
    UI_DispatchDrawFromRoot(mTransparent ? drawbot::ColorRGBA(0, 0) : GetColor(kColorWindow),
        drawbot, UI_GetDoubleBuffered());
}

} // namespace zylui::ui
