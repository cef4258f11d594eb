#pragma once

#include "dialogs/NativeModal.h"
#include "ui/AddShown.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/dialogs/UI_Dialog.h"

namespace zylui::dialogs {

// A window that the system layer asks for. Hosts and recorded scripts take it for one of the
// system: what people do in it is nobody else's business, only the answer counts.
class SystemWindow : public ui::UI_Dialog {
public:
    ~SystemWindow() override;

    // UI_Node
    bool UI_DoPreKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event) override;

    // OS_Dialog
    void PostClose() override;
    void OnReturnKey() override { } // the button does it

protected:
    void Run(); // returns when it is closed
    void SetSeen(bool isSeen); // by recorders and event filters

    SystemWindow(UTF16String const& title, PointT<float> const& size, bool resizable, HWND owner);

    // A shown control in the window
    template <class Control>
    boost::intrusive_ptr<Control> Add(Control* control, RectT<float> const& frame = {0, 0, 0, 0})
    {
        return ui::AddShown(*GetViewContainer(), control, frame);
    }

    boost::intrusive_ptr<controls::UI_TextButton> AddButton(
        char const* text, RectT<float> const& frame = {0, 0, 0, 0}); // as the localizer knows it

    // UI_Node
    void UI_NodeChanged(NodeChange change) override;

private:
    void StayInSight();

    bool mHasKeys = false; // since the first that went down here
    ScNativeModal* const mModal; // for which the host runs it, or null
    ui::UI_NodeManager::AddAndRemoveKeyboardEventFilterNode mKeyboardFilter;
};

} // namespace zylui::dialogs
