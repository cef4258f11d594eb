#pragma once

#include "zylui/controls/UI_InteractiveControlView.h"
#include "zylui/ui/InputCapture.h"

#include <functional>

namespace zylui::controls {

// A press on a control until its release, during which the value changes: one interactive change. A
// cancelled one gives back the value from before.
//
// What people have moved is theirs until they let go. The owner answers a step while he hears of
// it. What he sets at any other time waits, and counts only when he also takes the control away
// from them, since that may show something else by now.
class ZYLUI_API ChangeCapture : public ui::InputCapture {
public:
    ChangeCapture(UI_InteractiveControlView* control, ui::MouseEvent const& press);

    // PointerCapture
    void Begin() override { BeginChange_(); }
    void End() override;

    // For setters: whether people hold the control or a part of it, so that this waits
    template <class Set> static bool Postpone_(ui::UI_Node const& control, Set const& set)
    {
        ChangeCapture* const held = FindHeld_(control);
        if (held)
            held->mWaiting = set;
        return held != nullptr;
    }

protected:
    // Answers false when a listener has ended this capture. Steps of the drag call it, too: when a
    // listener took the focus, the editing of the control's text ended, and the change with it.
    bool BeginChange_();
    // Whether no listener has ended this capture
    bool IsHeld_() const { return ui::UI_NodeManager::GetConst()->GetInputCapture() == this; }

    virtual void TellResult_() { GetControl_()->FinishedUserChange(); }

private:
    virtual void RestoreValue_() = 0;

    static ChangeCapture* FindHeld_(ui::UI_Node const& control); // or null
    boost::intrusive_ptr<UI_InteractiveControlView> GetControl_() const;

    std::function<void()> mWaiting; // by the owner
};

} // namespace zylui::controls
