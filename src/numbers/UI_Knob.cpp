#include "zylui/numbers/UI_Knob.h"

#include "ui/Cursor.h"
#include "zylui/ui/UI_NodeManager.h"

namespace zylui::controls {

UI_Knob::UI_Knob()
{
    UI_SetNodeID("UI_Knob");
    SetScrubOnPress_(false);
    UI_SetClipToSelfEnabled(true); // the focus ring of a small one is larger
}

void UI_Knob::SetMinValue(double value)
{
    mMinValue = value;
    LimitEditBox_();
}

void UI_Knob::SetMaxValue(double value)
{
    mMaxValue = value;
    LimitEditBox_();
}

void UI_Knob::SetValue(double value)
{
    auto const [least, most] = GetLimits_();
    UI_AnglePicker::SetValue(std::max(std::min(value, most), least)); // not-a-number stays
}

void UI_Knob::DoScrub(PointT<float> const& current, PointT<float> const&,
    PointT<float> const& initial, double initialValue, Flags<unsigned char> modifiers)
{
    PointT<float> const way = current - initial;
    TurnTo_(initialValue + double(way.x - way.y) * GetStep_(modifiers));
}

bool UI_Knob::UI_DoCursor(ui::UI_Node* target, PointT<float> const& point, Flags<unsigned char>)
{
    if (IsDisabled() || target != this || !UI_GetLocalRectF(false).ContainsHalfOpen(point))
        return false;
    return ui::DisplayCursor(ui::kScrubCursor);
}

// Other keys are not for knobs, which cannot be pressed.
bool UI_Knob::UI_DoKeyboardEvent(ui::UI_Node*, ui::KeyboardEvent const& event)
{
    return IsEnabled() && StepByKey_(event);
}

} // namespace zylui::controls
