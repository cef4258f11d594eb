#pragma once

#include "zylui/ui/UI_NodeManager.h"

namespace zylui::dialogs {

// Lets controls have letters while a box is open, whatever the program does otherwise.
class ScMnemonics {
public:
    ScMnemonics()
        : mWereEnabled(ui::UI_NodeManager::Get()->IsMnemonicEnabled())
    {
        ui::UI_NodeManager::Get()->EnableMnemonics();
    }
    ~ScMnemonics()
    {
        if (!mWereEnabled)
            ui::UI_NodeManager::Get()->DisableMnemonics();
    }
    ScMnemonics(ScMnemonics const&) = delete;
    ScMnemonics& operator=(ScMnemonics const&) = delete;

private:
    bool mWereEnabled;
};

} // namespace zylui::dialogs
