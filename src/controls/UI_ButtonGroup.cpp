#include "zylui/controls/UI_ButtonGroup.h"

#include "ui/PlaceUnlessMoved.h"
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
    mPlaces[button] = button->UI_GetLocalRectF(true);
    Arrange_();
}

void UI_ButtonGroup::ChildRemoved(boost::intrusive_ptr<ui::UI_Node> child)
{
    UI_ControlView::ChildRemoved(child);
    mPlaces.erase(child.get());
    Arrange_();
}

void UI_ButtonGroup::Arrange_()
{
    constexpr float kSharedOutline = 1;

    RectT<float> frame = mButtonRect;
    for (std::size_t i = 0; i < ChildSize(); ++i) {
        auto const button = boost::dynamic_pointer_cast<UI_Button>(ChildGet(i));
        if (!button)
            continue;
        ui::PlaceUnlessMoved(*button, mPlaces[button.get()], frame);
        if (button->UI_IsShown())
            frame.Offset(frame.Width() - kSharedOutline, 0);
    }
}

} // namespace zylui::controls
