#pragma once

#include "zylui/ui/OS_Event.h"

#include <boost/make_shared.hpp>

namespace zylui::ui {

// What a pointing device did. Events are values; whoever receives one gets the position in
// coordinates of its own.
class ZYLUI_API PointerEvent {
public:
    enum Action : int {
        kActionNone = 0,
        kActionDown = 1, // double clicks too
        kActionUp = 2,
        kActionMove = 3,
        kActionWheel = 4,
        kActionMouseOver = 5, // on each move and on leaving a window, to update what is under it
        kActionHover = 6, // a finger or pen in range that does not touch
        kActionRotate = 7,
        kActionMagnify = 8,
        kActionSwipe = 9,
        kActionScroll = 10,
        kActionGestureBegin = 11,
        kActionGestureEnd = 12,
    };
    enum SubType : int {
        kSubTypeMouse = 0,
        kSubTypeTouch = 1, // mouse events that the system made from touches too
        kSubTypeOther = 2, // for hosts; the system makes none
        kSubTypePen = 3,
    };

    // A press is counted in the node manager's interaction registry; copies are not.
    PointerEvent(Action action, PointT<float> const& position, Flags<unsigned char> modifiers,
        OS_Event const& osEvent, SubType subType);
    virtual ~PointerEvent();

    virtual boost::shared_ptr<PointerEvent> Clone() const = 0;

    Action GetAction() const { return mAction; }
    PointT<float> GetPosition() const { return mPosition; }
    void SetPosition(PointT<float> const& position) { mPosition = position; }
    Flags<unsigned char> GetModKey() const { return mModifiers; }
    OS_Event const& GetOSEvent() const { return mOSEvent; }
    SubType GetSubType() const { return mSubType; }
    utility::OS_Time GetTime() const { return mOSEvent.GetTime(); }

protected:
    PointerEvent(PointerEvent const&) = default;
    PointerEvent& operator=(PointerEvent const&) = default;

private:
    Action mAction;
    PointT<float> mPosition;
    Flags<unsigned char> mModifiers;
    OS_Event mOSEvent;
    SubType mSubType;
};

} // namespace zylui::ui
