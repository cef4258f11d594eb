#pragma once

#include "PopupChoice.h"
#include "PopupEdit.h"
#include "PopupMenu.h"

namespace zylui::controls {

// What every UI_Popup consists of, beside its items: what is chosen, and where people choose
struct UI_Popup::Parts_ {
    Parts_(UI_Popup& popup, bool isNumeric)
        : choice(popup)
        , menu(popup, choice)
        , edit(popup, choice, isNumeric)
    {
    }

    PopupChoice choice;
    PopupMenu menu;
    PopupEdit edit;
};

} // namespace zylui::controls
