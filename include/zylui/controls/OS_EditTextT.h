#pragma once

#include "zylui/controls/OS_EditText.h"
#include "zylui/ui/OS_Window.h"

namespace zylui::controls {

// An edit control that is a native window of the tree.
template <class Window> class OS_EditTextT : public Window, public OS_EditText {
public:
    explicit OS_EditTextT(Flags<ULong32> editFlags)
        : OS_EditText(editFlags)
    {
        this->UI_SetNodeID("OS_EditText");
    }

    // AccessibleObject. The control around it stands for it.
    bool Acc_IsAccessible() const override { return false; }

    // UI_Node
    bool UI_WantsKeyboardFocus() const override { return true; }
    bool UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event) override
    {
        return DoKeyboardEvent(GetNode(), target, event)
            || Window::UI_DoKeyboardEvent(target, event);
    }
    void CommitChangeTransaction(ui::UI_Node::CommitChangeReason reason) override // both bases'
    {
        auto const keepAlive = zylcore::utility::HoldIfCounted(GetNode());
        OS_EditText::CommitChangeTransaction(reason);
        ui::UI_Node::CommitChangeTransaction(reason);
    }

    // OS_EditText
    ui::UI_Node* GetNode() override { return this; }
    ui::UI_Node const* GetNode() const override { return this; }
};

ZYLUI_API boost::intrusive_ptr<OS_EditTextT<ui::OS_Window>> CreateOSEditText(
    Flags<ULong32> editFlags, EditTextAlignment alignment);

} // namespace zylui::controls
