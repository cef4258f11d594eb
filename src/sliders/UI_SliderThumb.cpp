#include "zylui/sliders/UI_SliderThumb.h"

#include "zylcore/errors/Contract.h"
#include "zylui/sliders/DrawSliderThumbParameters.h"
#include "zylui/sliders/UI_Slider.h"
#include "zylui/ui/InputCapture.h"

namespace zylui::controls {

UI_SliderThumb::UI_SliderThumb(SliderDirection direction, bool hasBorder)
    : mDirection(direction)
    , mHasBorder(hasBorder)
{
    ZYL_REQUIRE(direction >= kSliderPointsUp && direction <= kSliderPointsLeftAndRight);
    UI_SetNodeID("UI_SliderThumb");
    SetAccessibleRole(accessibility::kRoleIndicator);
}

bool UI_SliderThumb::UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event)
{
    if (target == this)
        SendHover(event);
    return false;
}

bool UI_SliderThumb::IsThumbCaptured() const
{
    return ui::FindParentNodeOfType<UI_Slider const>(this, /*allowNull=*/false)
        ->IsSliderThumbCaptured(ui::UI_NodeManager::GetConst()->GetInputCapture());
}

void UI_SliderThumb::UI_Draw(drawbot::Drawbot* drawbot) const
{
    DrawSliderThumbParameters params(this);
    Flags<ULong32> state = params.GetControlState();
    if (IsThumbCaptured())
        state.Set(kControlStateRollover); // wherever the pointer goes
    auto const* const slider = dynamic_cast<UI_Slider const*>(UI_GetParentNode());
    if (slider && slider->GetControlState(true).IsSet(kControlStateFocused))
        state.Set(kControlStateFocused);
    params.SetControlState(state);
    UI_Slider::DrawThumb(params, drawbot);
}

} // namespace zylui::controls
