#pragma once

#include "zylui/controls/UI_InteractiveControlView.h"
#include "zylui/ui/InputCapture.h"

#include <optional>

namespace zylui::controls {

// What people hold in a drag, as its owner left it at their last step. Who shows all again
// meanwhile sets the value from before the drag, since he has not heard of a result yet.
template <class Value> class HeldValue {
public:
    void Keep(Value const& value) { mHeld = value; } // after each step
    template <class Set>
    bool TakeBack(Value const& now, Value const& before, Set const& set) const // if it was lost
    {
        bool const isLost = mHeld && now == before && *mHeld != before;
        if (isLost)
            set(*mHeld);
        return isLost;
    }

private:
    std::optional<Value> mHeld;
};

// A press on a control until its release, during which the value changes: one interactive change. A
// cancelled one gives back the value from before.
class ChangeCapture : public ui::InputCapture {
public:
    ChangeCapture(UI_InteractiveControlView* control, ui::MouseEvent const& press);

    // PointerCapture
    void Begin() override { BeginChange(); }
    void End() override;

protected:
    // Answers false when a listener has ended this capture. Steps of the drag call it, too: when a
    // listener took the focus, the editing of the control's text ended, and the change with it.
    bool BeginChange();
    // Whether no listener has ended this capture
    bool IsHeld() const { return ui::UI_NodeManager::GetConst()->GetInputCapture() == this; }
    void GoOnFromHeldValue(); // wherever the owner has set it meanwhile

    virtual void TellResult() { GetControl()->FinishedUserChange(); }

private:
    virtual void RestoreValue() = 0;
    virtual bool TakeBackHeldValue() { return false; } // if it was lost (HeldValue)

    boost::intrusive_ptr<UI_InteractiveControlView> GetControl() const;
};

} // namespace zylui::controls
