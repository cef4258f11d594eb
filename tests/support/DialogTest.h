#pragma once

#include "support/ControlTest.h"
#include "zylui/dialogs/UI_Dialog.h"

namespace zylui::ui {

// Dialogs over a host's window. What people do in them are steps that run while they are open.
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
        desk.Later([this] {
            while (auto* const dialog = dynamic_cast<OS_Dialog*>(manager.GetModalWindow())) {
                ADD_FAILURE() << "The dialog was still open.";
                dialog->PostClose();
                break;
            }
        });
    }

    drawbot::SupplierInterface const* supplier = manager.GetOSDrawSupplier();
};

} // namespace zylui::ui
