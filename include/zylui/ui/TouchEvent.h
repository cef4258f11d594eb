#pragma once

#include "zylui/ui/PointerEvent.h"

namespace zylui::ui {

// One finger on the screen.
class ZYLUI_API TouchEvent : public PointerEvent {
public:
    TouchEvent(Action action, PointT<float> const& position, Flags<unsigned char> modifiers,
        OS_Event const& osEvent, int touchID, bool primary, bool noCoalesce, bool palm,
        SubType subType)
        : PointerEvent(action, position, modifiers, osEvent, subType)
        , mTouchID(touchID)
        , mPrimary(primary)
        , mNoCoalesce(noCoalesce)
        , mPalm(palm)
    {
    }

    // PointerEvent
    boost::shared_ptr<PointerEvent> Clone() const override;

    int GetTouchID() const { return mTouchID; }
    bool IsPrimaryTouch() const { return mPrimary; }
    bool IsNoCoalesce() const { return mNoCoalesce; }
    bool IsPalm() const { return mPalm; }

private:
    int mTouchID;
    bool mPrimary;
    bool mNoCoalesce;
    bool mPalm;
};

} // namespace zylui::ui
