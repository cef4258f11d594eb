#pragma once

#include "zylui/ui/PointerEvent.h"

#include <typeinfo>

namespace zylui::ui {

// Masks for the button of a mouse event.
enum MouseButton : int {
    kLeftButton = 1,
    kMiddleButton = 2,
    kRightButton = 4,
};

class ZYLUI_API MouseEvent : public PointerEvent {
public:
    enum WheelAxis : int {
        kWheelHorizontal = 0,
        kWheelVertical = 1,
    };

    // Moves and wheel turns name the buttons that are held. The wheel delta counts whole notches.
    MouseEvent(Action action, int button, int clickCount, PointT<float> const& position,
        Flags<unsigned char> modifiers, OS_Event const& osEvent, PointT<Long32> const& wheelDelta,
        SubType subType);

    // Null when the event is of another kind.
    static MouseEvent* GetMouseEventForPointerEvent(PointerEvent* event)
    {
        return dynamic_cast<MouseEvent*>(event);
    }
    static MouseEvent const* GetMouseEventForPointerEvent(PointerEvent const* event)
    {
        if (event && typeid(*event) == typeid(MouseEvent)) // nearly always, and known sooner
            return static_cast<MouseEvent const*>(event);
        return dynamic_cast<MouseEvent const*>(event);
    }

    // PointerEvent
    boost::shared_ptr<PointerEvent> Clone() const override;

    int GetButton() const { return mButton; }
    int GetPhysicalButton() const { return mPhysicalButton; }
    void SetPhysicalButton(int button) { mPhysicalButton = button; }
    int GetClickCount() const { return mClickCount; }

    PointT<Long32> const& GetMouseWheelDeltaPoint() const { return mWheelDelta; }
    WheelAxis GetMouseWheelAxis() const;
    Long32 GetMouseWheelDelta() const; // along that axis
    bool IsHorizontalScroll() const; // Shift turns the vertical wheel into a horizontal one
    bool IsMouseWheelInverted() const { return mWheelInverted; }

    bool IsAction(Action action) const { return GetAction() == action; }
    bool IsButton(int mask) const { return (mButton & mask) != 0; }
    bool IsButtonSingleDown(int mask) const { return IsPress_(mask, 1); }
    bool IsButtonDoubleClick(int mask) const { return IsPress_(mask, 2); }
    bool IsLeftButtonSingleDown() const { return IsPress_(kLeftButton, 1); }
    bool IsMiddleButtonSingleDown() const { return IsPress_(kMiddleButton, 1); }
    bool IsRightButtonSingleDown() const { return IsPress_(kRightButton, 1); }
    bool IsLeftButtonDoubleClick() const { return IsPress_(kLeftButton, 2); }
    bool IsMiddleButtonDoubleClick() const { return IsPress_(kMiddleButton, 2); }
    bool IsRightButtonDoubleClick() const { return IsPress_(kRightButton, 2); }
    bool IsContextMenuClick() const { return IsRightButtonSingleDown(); }

    // The release of the button that began the drag.
    bool IsEndDragEvent(MouseEvent const& initial) const
    {
        return IsAction(kActionUp) && mPhysicalButton == initial.mPhysicalButton;
    }
    bool IsMouseFromTouch() const { return GetSubType() == kSubTypeTouch; }

private:
    bool IsPress_(int mask, int clickCount) const
    {
        return IsAction(kActionDown) && IsButton(mask) && mClickCount == clickCount;
    }

    int mButton;
    int mPhysicalButton;
    int mClickCount;
    PointT<Long32> mWheelDelta;
    bool mWheelInverted = false;
};

} // namespace zylui::ui
