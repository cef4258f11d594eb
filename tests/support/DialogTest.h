#pragma once

#include "support/ControlTest.h"
#include "zylui/dialogs/UI_Dialog.h"

namespace zylui::ui {

// Dialogs over a host's window. What people do in them are steps that run while they are open; what
// comes of a step shows in the next one.
class OpenDialogTest : public controls::ControlTest {
protected:
    template <class Dialog> Dialog& GetOpen()
    {
        return *zylcore::utility::CheckedDynamicCast<Dialog>(manager.GetModalWindow());
    }

    void InDialog(std::function<void()> step) { desk.Later(std::move(step)); }

    // Ends what a test left open, for else it would never return
    void CloseInTheEnd()
    {
        desk.Later([this, number = ++mDialogs] {
            auto* const dialog = dynamic_cast<OS_Dialog*>(manager.GetModalWindow());
            if (!dialog || number != mDialogs) // which is closed already
                return;
            ADD_FAILURE() << "The dialog was still open.";
            dialog->PostClose();
        });
    }

    drawbot::SupplierInterface const* supplier = manager.GetOSDrawSupplier();

private:
    int mDialogs = 0;
};

} // namespace zylui::ui
