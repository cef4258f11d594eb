#include "zylui/automation/MouseAction.h"

#include "PlayNext.h"
#include "zylcore/objects/ScAtEnd.h"
#include "zylui/automation/ActionPlayer.h"
#include "zylui/ui/OS_Input.h"
#include "zylui/utility/WinConversions.h"

#include <algorithm>
#include <cmath>

namespace zylui::automateui {

using ui::OS_Window;
using ui::PointerEvent;
using ui::UI_Node;

namespace {

// The deepest node there. The point moves into its coordinates.
UI_Node& FindDeepest(UI_Node& node, PointT<float>& point)
{
    auto const [isHit, child] =
        node.GetChildHit(/*recursive=*/true, /*skipNativeChildren=*/false, &point);
    return isHit ? **child : node;
}

// What a native window of the host lies in, too
OS_Window* FindWindow(PointT<Long32> const& place)
{
    HWND native = WindowFromPoint(utility::ZYLtoWIN(place));
    while (native && !OS_Window::UI_GetWindow(native))
        native = (GetWindowLongPtrW(native, GWL_STYLE) & WS_CHILD) ? GetParent(native) : nullptr;
    return OS_Window::UI_GetWindow(native);
}

// Whether input at this place of the screen reaches the node or something in it. A node may let
// through what lies beside its letters, so that what it lies in gets that.
bool IsReached(PointT<Long32> const& place, UI_Node const& node)
{
    OS_Window* const window = FindWindow(place);
    if (!window)
        return false;
    ui::MouseEvent press(PointerEvent::kActionDown, ui::kLeftButton, 1,
        window->UI_GlobalToLocalF(PointT<float>(place)), Flags<unsigned char>(), ui::OS_Event(),
        {0, 0}, PointerEvent::kSubTypeMouse);
    UI_Node& receiver = window->UI_GetPointerReceiver_(press);
    PointT<float> point = press.GetPosition();
    UI_Node const& reached = FindDeepest(receiver, point);
    return &reached == &node || reached.UI_IsChildOf(node)
        || (node.UI_IsChildOf(reached) && node.UI_AreAllParentsVisible());
}

bool IsInOwnWindow(PointT<Long32> const& place)
{
    DWORD process = 0;
    GetWindowThreadProcessId(WindowFromPoint(utility::ZYLtoWIN(place)), &process);
    return process == GetCurrentProcessId();
}

// A control may have become smaller since. Only windows get what lies beside them.
PointT<float> MoveInto(UI_Node const& node, PointT<float> const& point)
{
    if (dynamic_cast<OS_Window const*>(&node))
        return point;
    RectT<float> const area = node.UI_GetLocalRectF(false);
    auto const clamp = [](float first, float value, float end) {
        return std::max(first, std::min(value, end - 1));
    };
    return {clamp(area.Left(), point.x, area.Right()), clamp(area.Top(), point.y, area.Bottom())};
}

} // namespace

bool MouseAction::RecordInto(
    double timestamp, boost::intrusive_ptr<UI_Node> node, ui::MouseEvent const& event)
{
    SetTimestamp(timestamp);
    mActionType = ZyluiMouseActionToAutomationMouseAction(event.GetAction());
    mButton = ZyluiMouseButtonToAutomationMouseButton(event.GetButton());
    mWheelAxis = ZyluiWheelAxisToAutomationWheelAxis(event.GetMouseWheelAxis());
    mWheelDelta = event.GetMouseWheelDelta();
    mGlobalRecordedLocation = event.GetPosition();
    mLocation = event.GetPosition();
    if (node)
        node = &FindDeepest(*node, mLocation);
    SetNodeIdentifier(ParentToChildIdContainer(node, nullptr));
    return true;
}

// Playing

bool MouseAction::Play()
{
    return GetNodeIdentifier().IsEmpty() ? PlayWithoutNode() : PlayAgainstNode();
}

bool MouseAction::PlayAgainstNode(boost::intrusive_ptr<UI_Node> node)
{
    if (!node)
        return mActionType == kMouseUp && PerformMouseButtonUp(mButton); // or it stays held
    if (!std::isfinite(mLocation.x) || !std::isfinite(mLocation.y))
        return false;
    bool const isDrag = mActionType == kMouseMove || mActionType == kMouseUp; // out of the node
    zylcore::utility::ScAtEnd const played([this, place = mLocation] { mLocation = place; });
    mLocation = node->UI_LocalToGlobalF(isDrag ? mLocation : MoveInto(*node, mLocation));
    return (isDrag || IsReached(PointToWholePixels(mLocation), *node)) && PlayWithoutNode();
}

bool MouseAction::PlayWithoutNode()
{
    if (!std::isfinite(mLocation.x) || !std::isfinite(mLocation.y))
        return false;
    PointT<Long32> const place = PointToWholePixels(mLocation);
    bool const isThere = ui::GetGlobalMousePosition() == place;
    if (!PerformMouseMove(place))
        return false;
    if (mActionType == kMouseMove)
        return true;
    // A drag of the system drops where it saw the mouse.
    if (mActionType == kMouseUp && !isThere && ActionPlayer::IsPlaying()) {
        boost::intrusive_ptr<MouseAction> const release(new MouseAction(*this));
        release->SetNodeIdentifier({});
        PlayNext({release});
        return true;
    }
    if (mActionType == kMouseUp) // wherever a drag ended
        return PerformMouseButtonUp(mButton);
    if (!IsInOwnWindow(place))
        return false;
    switch (mActionType) {
    case kMouseDown:
        return PerformMouseButtonDown(mButton);
    case kMouseWheel:
        return PerformMouseWheel(mWheelDelta, mWheelAxis);
    case kMouseClick:
        return PerformMouseButtonClick(mButton, mNumClicks);
    default:
        return false;
    }
}

bool MouseAction::PerformMouseMoveToNode(ParentToChildIdContainer const& node)
{
    return PerformMouseMoveToNode(node.GetNode());
}

bool MouseAction::PerformMouseMoveToNode(
    ParentToChildIdContainer const& node, PointT<Long32> const& point)
{
    return PerformMouseMoveToNode(node.GetNode(), point);
}

bool MouseAction::PerformMouseMoveToNode(boost::intrusive_ptr<UI_Node> node)
{
    return node
        && PerformMouseMoveToNode(
            node, PointToWholePixels(node->UI_GetLocalRectF(false).GetCenter()));
}

bool MouseAction::PerformMouseMoveToNode(
    boost::intrusive_ptr<UI_Node> node, PointT<Long32> const& point)
{
    return node
        && PerformMouseMove(PointToWholePixels(node->UI_LocalToGlobalF(PointT<float>(point))));
}

// Scripts

bool MouseAction::Serialize(PropList& event) const
{
    PropList& list = WriteEvent_(event, kKey);
    list.SetValue("MouseActionType", Long32{mActionType});
    list.SetValue("MouseButton", Long32{mButton});
    list.SetValue("NumClicks", mNumClicks);
    list.SetValue("LocationX", mLocation.x);
    list.SetValue("LocationY", mLocation.y);
    list.SetValue("MouseWheelAxis", Long32{mWheelAxis});
    list.SetValue("MouseWheelDelta", Long32{mWheelDelta});
    list.SetValue("GlobalRecordedLocationX", mGlobalRecordedLocation.x);
    list.SetValue("GlobalRecordedLocationY", mGlobalRecordedLocation.y);
    return true;
}

bool MouseAction::Deserialize(PropList const& event)
{
    PropList const* const list = ReadEvent_(event, kKey);
    Long32 type = 0;
    Long32 button = 0;
    Long32 wheelAxis = kVerticalAxis; // older scripts know no other
    Long32 wheelDelta = 0;
    if (!list || !list->GetValue("MouseActionType", type) || !list->GetValue("MouseButton", button)
        || !list->GetValue("NumClicks", mNumClicks) || !list->GetValue("LocationX", mLocation.x)
        || !list->GetValue("LocationY", mLocation.y)
        || !list->GetValue("MouseWheelDelta", wheelDelta) || type < kNoMouseAction
        || type > kMouseClick)
        return false;
    mActionType = static_cast<ActionType>(type);
    mButton = ZyluiMouseButtonToAutomationMouseButton(button);
    list->GetValue("MouseWheelAxis", wheelAxis);
    mWheelAxis = wheelAxis == kHorizontalAxis ? kHorizontalAxis : kVerticalAxis;
    mWheelDelta = wheelDelta;
    mGlobalRecordedLocation = {0, 0};
    list->GetValue("GlobalRecordedLocationX", mGlobalRecordedLocation.x);
    list->GetValue("GlobalRecordedLocationY", mGlobalRecordedLocation.y);
    return true;
}

// The library's own numbers. Automation has more actions, knows only these buttons, and numbers the
// axes the other way round.

MouseAction::ActionType MouseAction::ZyluiMouseActionToAutomationMouseAction(
    PointerEvent::Action const& action)
{
    return action >= PointerEvent::kActionDown && action <= PointerEvent::kActionWheel
        ? static_cast<ActionType>(action)
        : kNoMouseAction;
}

PointerEvent::Action MouseAction::AutomationMouseActionToZyluiMouseAction(ActionType const& type)
{
    return type >= kMouseDown && type <= kMouseWheel ? static_cast<PointerEvent::Action>(type)
                                                     : PointerEvent::kActionNone;
}

MouseAction::Button MouseAction::ZyluiMouseButtonToAutomationMouseButton(int const& button)
{
    return button == kLeftButton || button == kMiddleButton || button == kRightButton
        ? static_cast<Button>(button)
        : kNoButton;
}

int MouseAction::AutomationMouseButtonToZyluiMouseButton(Button const& button)
{
    return ZyluiMouseButtonToAutomationMouseButton(button);
}

MouseAction::WheelAxis MouseAction::ZyluiWheelAxisToAutomationWheelAxis(int const& axis)
{
    return axis == ui::MouseEvent::kWheelHorizontal ? kHorizontalAxis : kVerticalAxis;
}

int MouseAction::AutomationWheelAxisToZyluiWheelAxis(WheelAxis const& axis)
{
    return axis == kHorizontalAxis ? ui::MouseEvent::kWheelHorizontal
                                   : ui::MouseEvent::kWheelVertical;
}

} // namespace zylui::automateui
