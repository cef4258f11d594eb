#pragma once

#include "zylcore/values/Math.h"
#include "zylui/controls/UI_InteractiveControlView.h"
#include "zylui/ui/InputCapture.h"

#include <functional>

namespace zylui::controls {

// A press on a control until its release, during which the value changes: one interactive change. A
// cancelled one gives back the value from before its first step.
//
// What people have moved is theirs until they let go. The owner answers a step while he hears of
// it. What he sets at any other time, since he refreshes, rounds late or plays a film, is undone
// before the next picture, step or end. But it stays when he also takes the control away from them,
// since that may show something else by now.
class ChangeCapture : public ui::InputCapture {
public:
    ChangeCapture(UI_InteractiveControlView* control, ui::MouseEvent const& press);

    // PointerCapture
    void Begin() override { BeginChange(); }
    void End() override;
    void PrepareToPaint() override { TakeBackHeldValue(); }

    static void NoteStep(UI_InteractiveControlView const& control); // of which all have heard

protected:
    struct Value {
        std::function<bool()> isThere;
        std::function<void()> bringBack; // within limits that are others by now
    };

    // Answers false when a listener has ended this capture. Steps of the drag call it, too: when a
    // listener took the focus, the editing of the control's text ended, and the change with it.
    bool BeginChange();
    void PrepareStep(); // first of all
    // Whether no listener has ended this capture
    bool IsHeld() const { return ui::UI_NodeManager::GetConst()->GetInputCapture() == this; }
    bool HasStepped() const { return mHeld.isThere != nullptr; }
    bool HasNewValue() const { return !mBefore.isThere(); }

    virtual void RestoreValue() { mBefore.bringBack(); }
    virtual void TellResult() { GetControl()->FinishedUserChange(); }

private:
    virtual Value GetValue() = 0; // as it is now

    void TakeBackHeldValue();
    boost::intrusive_ptr<UI_InteractiveControlView> GetControl() const;

    Value mBefore, mHeld;
    Value mOwners; // that he has set since the last step
    bool mIsUntold = false; // the held one, since then
};

inline bool AreAlikeAsFloats(double a, double b) // for owners who keep those, and reckon with them
{
    return zylcore::geom::NearlyEqual(a, b, 1e-6);
}

} // namespace zylui::controls
