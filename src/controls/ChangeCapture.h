#pragma once

#include "zylui/controls/UI_InteractiveControlView.h"
#include "zylui/ui/InputCapture.h"

namespace zylui::controls {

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

    virtual void TellResult() { GetControl()->FinishedUserChange(); }

private:
    virtual void RestoreValue() = 0;

    boost::intrusive_ptr<UI_InteractiveControlView> GetControl() const;
};

} // namespace zylui::controls
