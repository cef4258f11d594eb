// Message boxes in one call

#include "zylui/dialogs/UI_MessageBox.h"

namespace zylui::dialogs::messagebox {

using ui::ConstMessageCallback;
using ui::UI_Node;
using Supplier = drawbot::SupplierInterface;
using Node = boost::intrusive_ptr<UI_Node>;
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

template <class Parent>
Button Ask(Supplier const* supplier, Text const& title, Text const& message, int buttons,
    Button defaultButton, Icon icon, Parent const& parent, ConstMessageCallback const& iconSupply,
    float minWidth, float minHeight, Text const& checkboxText = Text(), bool* check = nullptr)
{
    return Run(new UI_MessageBox(supplier, title, message, buttons, defaultButton, icon, parent,
                   UI_MessageBox::kWindowStyle, minWidth, minHeight, iconSupply),
        checkboxText, check);
}

template <class Parent>
Button AskWithTexts(Supplier const* supplier, Text const& title, Text const& message,
    Parent const& parent, Text const& ok, Text const& cancel, Text const& option1,
    Text const& option2, Text const& checkboxText, bool* check, Button defaultButton, Icon icon,
    ConstMessageCallback const& iconSupply, float minWidth, float minHeight)
{
    int buttons = 0;
    auto const add = [&buttons](Text const& text, Button button) {
        buttons |= text.empty() ? 0 : button;
        return text.empty() ? nullptr : &text;
    };
    Text const* const okText = add(ok, UI_MessageBox::kOK);
    Text const* const cancelText = add(cancel, UI_MessageBox::kCancel);
    Text const* const option1Text = add(option1, UI_MessageBox::kOption1);
    Text const* const option2Text = add(option2, UI_MessageBox::kOption2);
    return Run(new UI_MessageBox(supplier, title, message, parent, okText, cancelText, option1Text,
                   option2Text, buttons, defaultButton, icon, UI_MessageBox::kWindowStyle, minWidth,
                   minHeight, iconSupply),
        checkboxText, check);
}

template <class Parent>
void Tell(Supplier const* supplier, Text const& title, Text const& message, Icon icon,
    Parent const& parent)
{
    Ask(supplier, title, message, UI_MessageBox::kOK, UI_MessageBox::kOK, icon, parent, nullptr, 0,
        0);
}

} // namespace

Button Messagebox(Supplier const* supplier, Text const& title, Text const& message, int buttons,
    Button defaultButton, Icon icon, Node parent, ConstMessageCallback iconSupply, float minWidth,
    float minHeight)
{
    return Ask(supplier, title, message, buttons, defaultButton, icon, parent, iconSupply, minWidth,
        minHeight);
}

Button Messagebox(Supplier const* supplier, Text const& title, Text const& message, int buttons,
    Button defaultButton, Icon icon, HWND parent, ConstMessageCallback iconSupply, float minWidth,
    float minHeight)
{
    return Ask(supplier, title, message, buttons, defaultButton, icon, parent, iconSupply, minWidth,
        minHeight);
}

Button Messagebox(Supplier const* supplier, Text const& title, Text const& message, Node parent,
    Text const& okText, Text const& cancelText, Text const& option1Text, Text const& option2Text,
    Text const& checkboxText, bool* checkValue, Button defaultButton, Icon icon,
    ConstMessageCallback iconSupply, float minWidth, float minHeight)
{
    return AskWithTexts(supplier, title, message, parent, okText, cancelText, option1Text,
        option2Text, checkboxText, checkValue, defaultButton, icon, iconSupply, minWidth,
        minHeight);
}

Button Messagebox(Supplier const* supplier, Text const& title, Text const& message, HWND parent,
    Text const& okText, Text const& cancelText, Text const& option1Text, Text const& option2Text,
    Text const& checkboxText, bool* checkValue, Button defaultButton, Icon icon,
    ConstMessageCallback iconSupply, float minWidth, float minHeight)
{
    return AskWithTexts(supplier, title, message, parent, okText, cancelText, option1Text,
        option2Text, checkboxText, checkValue, defaultButton, icon, iconSupply, minWidth,
        minHeight);
}

void ShowNote(Supplier const* supplier, Text const& title, Text const& message, UI_Node* parent)
{
    Tell(supplier, title, message, UI_MessageBox::kNoteIcon, Node(parent));
}

void ShowNote(Supplier const* supplier, Text const& title, Text const& message, HWND parent)
{
    Tell(supplier, title, message, UI_MessageBox::kNoteIcon, parent);
}

void ShowStop(Supplier const* supplier, Text const& title, Text const& message, UI_Node* parent)
{
    Tell(supplier, title, message, UI_MessageBox::kStopIcon, Node(parent));
}

void ShowStop(Supplier const* supplier, Text const& title, Text const& message, HWND parent)
{
    Tell(supplier, title, message, UI_MessageBox::kStopIcon, parent);
}

void ShowCaution(Supplier const* supplier, Text const& title, Text const& message, UI_Node* parent)
{
    Tell(supplier, title, message, UI_MessageBox::kCautionIcon, Node(parent));
}

void ShowCaution(Supplier const* supplier, Text const& title, Text const& message, HWND parent)
{
    Tell(supplier, title, message, UI_MessageBox::kCautionIcon, parent);
}

Button ShowNoteWithCheckbox(Supplier const* supplier, Text const& title, Text const& message,
    Text const& checkboxText, bool& checkValue, UI_Node* parent, int buttons, Button defaultButton,
    Icon icon, ConstMessageCallback iconSupply)
{
    return Ask(supplier, title, message, buttons, defaultButton, icon, Node(parent), iconSupply, 0,
        0, checkboxText, &checkValue);
}

Button ShowNoteWithCheckbox(Supplier const* supplier, Text const& title, Text const& message,
    Text const& checkboxText, bool& checkValue, HWND parent, int buttons, Button defaultButton,
    Icon icon, ConstMessageCallback iconSupply)
{
    return Ask(supplier, title, message, buttons, defaultButton, icon, parent, iconSupply, 0, 0,
        checkboxText, &checkValue);
}

} // namespace zylui::dialogs::messagebox
