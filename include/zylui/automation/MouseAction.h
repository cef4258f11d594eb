#pragma once

#include "zylui/automation/Action.h"
#include "zylui/ui/MouseEvent.h"

namespace zylui::automateui {

// What people did with the mouse. A press, a click or a turn of the wheel is played only where the
// node, or something in it, is under the pointer; without a node it needs a window of this program.
class ZYLUI_API MouseAction : public Action {
public:
    enum ActionType : int {
        kNoMouseAction = 0,
        kMouseDown = 1,
        kMouseUp = 2,
        kMouseMove = 3,
        kMouseWheel = 4,
        kMouseClick = 5,
    };
    enum Button : int {
        kNoButton = 0,
        kLeftButton = 1,
        kMiddleButton = 2,
        kRightButton = 4,
    };
    enum WheelAxis : int {
        kVerticalAxis = 0,
        kHorizontalAxis = 1,
    };

    static constexpr char const* kKey = "MouseAction"; // in scripts

    // On the deepest node at that place
    bool RecordInto(
        double timestamp, boost::intrusive_ptr<ui::UI_Node> node, ui::MouseEvent const& event);

    ActionType GetActionType() const { return mActionType; }
    void SetActionType(ActionType type) { mActionType = type; }
    Button GetButton() const { return mButton; }
    void SetButton(Button button) { mButton = button; }
    ULong32 GetNumClicks() const { return mNumClicks; }
    void SetNumClicks(ULong32 count) { mNumClicks = count; }
    PointT<float> GetLocation() const { return mLocation; } // in the node; played on the screen
    void SetLocation(PointT<float> location) { mLocation = location; }
    PointT<float> GetGlobalRecordedLocation() const { return mGlobalRecordedLocation; }
    int GetWheelDelta() const { return mWheelDelta; } // notches
    void SetWheelDelta(int notches) { mWheelDelta = notches; }

    // Action
    bool Play() override;
    bool Serialize(PropList& event) const override;
    bool Deserialize(PropList const& event) override;

    virtual bool PlayWithoutNode(); // at its place on the screen, where the others end, too
    virtual bool PlayAgainstNode(boost::intrusive_ptr<ui::UI_Node> node);
    virtual bool PlayAgainstNode() { return PlayAgainstNode(GetNodeIdentifier().GetNode()); }

    // The mouse as if people used it, wherever the pointer is
    static bool PerformMouseMove(PointT<Long32> const& screenPoint);
    static bool PerformMouseButtonDown(Button button);
    static bool PerformMouseButtonUp(Button button);
    static bool PerformMouseButtonClick(Button button, ULong32 count);
    static bool PerformMouseWheel(Long32 notches, WheelAxis axis = kVerticalAxis);

    // To the middle of the node, or to a point in it
    static bool PerformMouseMoveToNode(ParentToChildIdContainer const& node);
    static bool PerformMouseMoveToNode(
        ParentToChildIdContainer const& node, PointT<Long32> const& point);
    static bool PerformMouseMoveToNode(boost::intrusive_ptr<ui::UI_Node> node);
    static bool PerformMouseMoveToNode(
        boost::intrusive_ptr<ui::UI_Node> node, PointT<Long32> const& point);

    static ActionType ZyluiMouseActionToAutomationMouseAction(
        ui::PointerEvent::Action const& action);
    static ui::PointerEvent::Action AutomationMouseActionToZyluiMouseAction(ActionType const& type);
    static Button ZyluiMouseButtonToAutomationMouseButton(int const& button);
    static int AutomationMouseButtonToZyluiMouseButton(Button const& button);
    static WheelAxis ZyluiWheelAxisToAutomationWheelAxis(int const& axis);
    static int AutomationWheelAxisToZyluiWheelAxis(WheelAxis const& axis);

private:
    ActionType mActionType = kNoMouseAction;
    Button mButton = kNoButton;
    ULong32 mNumClicks = 0;
    PointT<float> mLocation;
    WheelAxis mWheelAxis = kVerticalAxis;
    int mWheelDelta = 0;
    PointT<float> mGlobalRecordedLocation; // in the window
};

} // namespace zylui::automateui
