#pragma once

#include "zylui/ui/PointerEvent.h"

namespace zylui::ui {

// For hosts that read a tablet themselves; the system makes none.
class ZYLUI_API PenEvent : public PointerEvent {
public:
    enum Proximity : int {
        kProximityUnknown = 0,
        kProximityEnter = 1,
        kProximityLeave = 2,
    };

    PenEvent(Action action, PointT<float> const& position, Flags<unsigned char> modifiers,
        OS_Event const& osEvent, SubType subType, ULong32 normalPressure, Proximity proximity)
        : PointerEvent(action, position, modifiers, osEvent, subType)
        , mNormalPressure(normalPressure)
        , mProximity(proximity)
    {
    }

    // PointerEvent
    boost::shared_ptr<PointerEvent> Clone() const override
    {
        return boost::make_shared<PenEvent>(*this);
    }

    ULong32 GetNormalPressure() const { return mNormalPressure; }
    Proximity GetProximity() const { return mProximity; }

private:
    ULong32 mNormalPressure;
    Proximity mProximity;
};

} // namespace zylui::ui
