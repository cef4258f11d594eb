// Message boxes in one call

#include "zylui/dialogs/UI_MessageBox.h"

namespace zylui::dialogs::messagebox {

using ui::ConstMessageCallback;
using ui::DialogParent;
using Supplier = drawbot::SupplierInterface;
using Text = UTF16String;

namespace {

Button Run(boost::intrusive_ptr<UI_MessageBox> const& box, Text const& checkboxText, bool* check)
{
    if (check)
        box->InitOptionalCheckbox(checkboxText, *check);
    box->RunModal();
    if (check)
        *check = box->GetOptionalCheckbox()->IsChecked();
    return box->GetResponse();
}

} // namespace

Button Messagebox(Supplier const* supplier, Text const& title, Text const& message, int buttons,
    Button defaultButton, Icon icon, DialogParent parent, ConstMessageCallback iconSupply,
    float minWidth, float minHeight)
{
    return Run(new UI_MessageBox(supplier, title, message, buttons, defaultButton, icon, parent,
                   UI_MessageBox::kWindowStyle, minWidth, minHeight, iconSupply),
        Text(), nullptr);
}

Button Messagebox(Supplier const* supplier, Text const& title, Text const& message,
    DialogParent parent, Text const& okText, Text const& cancelText, Text const& option1Text,
    Text const& option2Text, Text const& checkboxText, bool* checkValue, Button defaultButton,
    Icon icon, ConstMessageCallback iconSupply, float minWidth, float minHeight)
{
    int buttons = 0;
    auto const add = [&buttons](Text const& text, Button button) {
        buttons |= text.empty() ? 0 : button;
        return text.empty() ? nullptr : &text;
    };
    Text const* const ok = add(okText, UI_MessageBox::kOK);
    Text const* const cancel = add(cancelText, UI_MessageBox::kCancel);
    Text const* const option1 = add(option1Text, UI_MessageBox::kOption1);
    Text const* const option2 = add(option2Text, UI_MessageBox::kOption2);
    return Run(
        new UI_MessageBox(supplier, title, message, parent, ok, cancel, option1, option2, buttons,
            defaultButton, icon, UI_MessageBox::kWindowStyle, minWidth, minHeight, iconSupply),
        checkboxText, checkValue);
}

void ShowNote(Supplier const* supplier, Text const& title, Text const& message, DialogParent parent)
{
    Messagebox(supplier, title, message, UI_MessageBox::kOK, UI_MessageBox::kOK,
        UI_MessageBox::kNoteIcon, parent);
}

void ShowStop(Supplier const* supplier, Text const& title, Text const& message, DialogParent parent)
{
    Messagebox(supplier, title, message, UI_MessageBox::kOK, UI_MessageBox::kOK,
        UI_MessageBox::kStopIcon, parent);
}

void ShowCaution(
    Supplier const* supplier, Text const& title, Text const& message, DialogParent parent)
{
    Messagebox(supplier, title, message, UI_MessageBox::kOK, UI_MessageBox::kOK,
        UI_MessageBox::kCautionIcon, parent);
}

Button ShowNoteWithCheckbox(Supplier const* supplier, Text const& title, Text const& message,
    Text const& checkboxText, bool& checkValue, DialogParent parent, int buttons,
    Button defaultButton, Icon icon, ConstMessageCallback iconSupply)
{
    return Run(new UI_MessageBox(supplier, title, message, buttons, defaultButton, icon, parent,
                   UI_MessageBox::kWindowStyle, 0, 0, iconSupply),
        checkboxText, &checkValue);
}

} // namespace zylui::dialogs::messagebox
