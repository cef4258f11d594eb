#pragma once

#include "zylcore/objects/ScAtEnd.h"
#include "zylui/ui/UI_NodeManager.h"

namespace zylui::dialogs {

// Controls have letters while the answer lives, whatever the program does otherwise.
[[nodiscard]] inline auto LetMnemonicsWork()
{
    bool const wereEnabled = ui::UI_NodeManager::Get()->IsMnemonicEnabled();
    ui::UI_NodeManager::Get()->EnableMnemonics();
    return zylcore::utility::ScAtEnd([wereEnabled] {
        if (!wereEnabled)
            ui::UI_NodeManager::Get()->DisableMnemonics();
    });
}

} // namespace zylui::dialogs
