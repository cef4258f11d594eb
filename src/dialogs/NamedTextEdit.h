#pragma once

#include "zylui/entry/UI_TextEdit.h"

namespace zylui::dialogs {

// Screen readers call it by a text of the dialog.
class NamedTextEdit : public controls::UI_TextEdit {
public:
    explicit NamedTextEdit(UTF16String const& name, Flags<ULong32> editFlags = Flags<ULong32>())
        : UI_TextEdit(editFlags)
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

} // namespace zylui::dialogs
