#pragma once

#include "zylui/entry/UI_TextEdit.h"

#include <utility>

namespace zylui::dialogs {

// Screen readers call it by a text of the dialog, since no label stands beside it.
template <class Control> class Named : public Control {
public:
    template <class... Arguments>
    explicit Named(UTF16String const& name, Arguments&&... arguments)
        : Control(std::forward<Arguments>(arguments)...)
        , mName(name)
    {
    }

    bool Acc_GetName(UTF16String& name) const override
    {
        name = mName;
        return true;
    }

private:
    UTF16String mName;
};

using NamedTextEdit = Named<controls::UI_TextEdit>;

} // namespace zylui::dialogs
