#include "zylui/controls/UI_ButtonGroup.h"

#include "zylui/controls/UI_Button.h"

namespace zylui::controls {

UI_ButtonGroup::UI_ButtonGroup(float buttonWidth, float buttonHeight, bool)
    : mButtonRect(0, 0, buttonWidth, buttonHeight)
{
}

void UI_ButtonGroup::ChildAdded(boost::intrusive_ptr<ui::UI_Node> child)
{
    UI_ControlView::ChildAdded(child);
    auto* const button = dynamic_cast<UI_Button*>(child.get());
    if (!button)
        return;
    button->SetDefaultAppearance(false);
    button->SetStrokeSizes({0.f, 0.f});
    button->SetInsetUndrawnSpace(false);
    button->SetDrawInnerBevelOutline(false);
    button->SetDrawOuterBevelOutline(false);
    button->UI_SetLocalRectF(mButtonRect);
}

} // namespace zylui::controls
