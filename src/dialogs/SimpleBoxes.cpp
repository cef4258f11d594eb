#include "zylui/dialogs/SimpleBoxes.h"

#include "Named.h"
#include "zylui/layout/StrategicLayoutDecorator.h"

namespace zylui::dialogs {

using boost::intrusive_ptr;
using controls::UI_TextButton;
using controls::UI_TextEdit;

namespace {

void InsertField(UI_MessageBox& box, intrusive_ptr<UI_TextEdit> const& field, bool besideMessage)
{
    constexpr PointT<float> kSize{200, 19};
    constexpr float kGap = UI_MessageBox::kRowSpacingAboveAndBelow;

    auto const message = box.GetPreButtonLayoutDecorator();
    if (besideMessage)
        message->InsertLayoutDecorator(new layout::SpacerOnTheRight(nullptr, kGap, false));
    else
        message->InsertLayoutDecorator(new layout::SpacerOnTheBottom(nullptr, kGap, false));
    message->InsertLayoutDecorator(new layout::LayoutJoiner(
        new layout::AlignHorizontallyCentered(
            new layout::AlignVerticallyCentered(new layout::UI_NodeLayout(field, kSize))),
        nullptr,
        besideMessage ? layout::LayoutPlacement_RightOfDO::GetSharedPtr()
                      : layout::LayoutPlacement_BelowDO::GetSharedPtr(),
        layout::ExtraSpace_Pass::GetSharedPtr()));
}

UI_MessageBox::Button Ask(drawbot::SupplierInterface const* supplier, UTF16String const& title,
    UTF16String const& message, int buttons, UI_MessageBox::Icon icon, ui::UI_Node* parent,
    wchar_t const* okText, wchar_t const* cancelText)
{
    intrusive_ptr<UI_MessageBox> const box(new UI_MessageBox(supplier, title, message, buttons,
        UI_MessageBox::kOK, icon, parent, UI_MessageBox::kWindowStyle, 0, 0, nullptr));
    if (okText)
        box->SetButtonText(UI_MessageBox::kOK, okText);
    if (cancelText)
        box->SetButtonText(UI_MessageBox::kCancel, cancelText);
    box->RunModal();
    return box->GetResponse();
}

} // namespace

bool SimpleInputBox(drawbot::SupplierInterface const* supplier, UTF16String const& title,
    UTF16String const& message, UTF16String& value, bool besideMessage, ui::UI_Node* parent,
    bool allowEmpty, float minWidth, float minHeight, UI_MessageBox::Button okButton,
    UI_MessageBox::Button cancelButton)
{
    intrusive_ptr<UI_MessageBox> const box(
        new UI_MessageBox(supplier, title, message, okButton | cancelButton, okButton,
            UI_MessageBox::kNoIcon, parent, /*windowStyle=*/0, minWidth, minHeight, nullptr));
    intrusive_ptr<UI_TextEdit> const field(new NamedTextEdit(message));
    field->SetValue(value);
    field->UI_SetNodeID("InputBox");
    box->RegisterForKeyboardFocus(field, 0, /*makeInitial=*/true);
    box->GetViewContainer()->ChildPushBack(field);
    field->UI_Show(true);
    InsertField(*box, field, besideMessage);

    // Without a text there is nothing to say OK to.
    ui::MessageCallback const textChanged =
        Callback([&] { box->GetSpecificButton(okButton)->SetDisabled(field->GetValue().empty()); });
    if (!allowEmpty) {
        intrusive_ptr<UI_TextButton> const ok = box->GetSpecificButton(okButton);
        ok->SetDisabled(value.empty());
        box->SetOkButton(ok);
        field->NotifyWhenChangedInteractively(textChanged);
    }

    field->SelectAll();
    box->RunModal();
    textChanged->clear(); // somebody may hold the field a little longer
    value = field->GetValue();
    return box->GetResponse() == okButton;
}

bool SimpleConfirmationBox(drawbot::SupplierInterface const* supplier, UTF16String const& title,
    UTF16String const& message, ui::UI_Node* parent, wchar_t const* okText,
    wchar_t const* cancelText)
{
    return Ask(supplier, title, message, UI_MessageBox::kOK | UI_MessageBox::kCancel,
               UI_MessageBox::kCautionIcon, parent, okText, cancelText)
        == UI_MessageBox::kOK;
}

void SimpleErrorMessageBox(drawbot::SupplierInterface const* supplier, UTF16String const& title,
    UTF16String const& message, ui::UI_Node* parent, wchar_t const* okText)
{
    Ask(supplier, title, message, UI_MessageBox::kOK, UI_MessageBox::kStopIcon, parent, okText,
        /*cancelText=*/nullptr);
}

} // namespace zylui::dialogs
