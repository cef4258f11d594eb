#pragma once

#include "zylui/dialogs/UI_MessageBox.h"

namespace zylui::dialogs {

// Asks for a line of text, which stands in the value afterwards whatever people answered. True for
// OK, which needs a text unless an empty one is allowed.
ZYLUI_API bool SimpleInputBox(drawbot::SupplierInterface const* supplier, UTF16String const& title,
    UTF16String const& message, UTF16String& value, bool besideMessage, ui::UI_Node* parent,
    bool allowEmpty = false, float minWidth = 0, float minHeight = 0,
    UI_MessageBox::Button okButton = UI_MessageBox::kOK,
    UI_MessageBox::Button cancelButton = UI_MessageBox::kCancel);

// OK or Cancel, with other texts if they are given
ZYLUI_API bool SimpleConfirmationBox(drawbot::SupplierInterface const* supplier,
    UTF16String const& title, UTF16String const& message, ui::UI_Node* parent,
    wchar_t const* okText = nullptr, wchar_t const* cancelText = nullptr);

ZYLUI_API void SimpleErrorMessageBox(drawbot::SupplierInterface const* supplier,
    UTF16String const& title, UTF16String const& message, ui::UI_Node* parent,
    wchar_t const* okText = nullptr);

} // namespace zylui::dialogs
