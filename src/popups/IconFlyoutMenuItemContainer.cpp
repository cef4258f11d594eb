#include "zylui/popups/IconFlyoutMenuItemContainer.h"

#include "zylui/drawbot/Drawbot.h"
#include "zylui/popups/UI_IconFlyoutMenu.h"

#include <algorithm>
#include <cmath>

namespace zylui::controls {

IconFlyoutMenuItemContainer::IconFlyoutMenuItemContainer()
    : OS_ViewContainer(/*doubleBuffered=*/false)
{
    UI_SetNodeID("IconFlyoutMenuItemContainer");
}

void IconFlyoutMenuItemContainer::UI_Draw(drawbot::Drawbot* drawbot) const
{
    UI_DispatchDrawFromRoot(
        GetThemeColor(ui::kColorFlyout), drawbot, /*throughIntermediateSurface=*/false);

    // This node counts in pixels.
    float const width = std::max(1.f, std::floor(UI_GetScaleMatrix().GetScaleX()));
    drawbot::PathP frame(drawbot->GetSupplier());
    frame->AddRect(InsetRect(UI_GetLocalRectF(false), width / 2));
    drawbot->GetSurface()->StrokePath(
        drawbot::PenP(drawbot->GetSupplier(), GetThemeColor(ui::kColorFlyoutFrame), width), frame);

    if (auto const* const menu = dynamic_cast<UI_IconFlyoutMenu const*>(UI_GetParentNode()))
        menu->Draw(drawbot);
}

} // namespace zylui::controls
