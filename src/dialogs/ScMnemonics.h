#pragma once

#include "zylui/dialogs/UI_MessageBox.h"

namespace zylui::dialogs {

// Lets controls have letters while a box stands, whatever the program does otherwise.
class UI_MessageBox::ScMnemonics {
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
