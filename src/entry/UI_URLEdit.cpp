#include "zylui/entry/UI_URLEdit.h"

#include "controls/SuppliedPicture.h"
#include "zylcore/system/System.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/controls/UI_PictureButton.h"
#include "zylui/ui/KeyboardEvent.h"
#include "zylui/utility/StringUtils.h"

namespace zylui::controls {

UI_URLEdit::UI_URLEdit(Flags<ULong32> editFlags)
    : mTextEdit(new UI_TextEdit(editFlags.Clear(kEditTextFlag_Multiline)))
    , mGoButton(new UI_PictureButton)
{
    constexpr float kWidth = 100;
    constexpr float kButtonSize = 19;

    UI_SetLayoutsChildren(true);
    UI_SetLocalRectF({0, 0, kWidth, 0});
    mTextEdit->SetUnknownStateText(UTF16String());
    mTextEdit->UI_SetLocalRectF({0, 0, 78, 0});
    mTextEdit->UI_SetLayoutBinding(Flags<unsigned char>(kBindRightEdge | kBindBottomEdge));
    mGoButton->UI_SetLocalRectF({kWidth - kButtonSize, 0, kButtonSize, kButtonSize});
    mGoButton->UI_SetLayoutBinding(Flags<unsigned char>(kBindLeftEdge | kBindRightEdge));
    mGoButton->SetImageSupplyFunction(SupplyIcon("SP_GoTo_Md_N"));
    mGoButton->UI_SetToolTip(
        utility::LocalizeString("$$$/zylui/controls/UI_URLEdit/Open=Open"), /*width=*/0);
    mGoButton->NotifyWhenChanged(
        mHeard.Add([this](UI_ButtonChangedMessage* message) { OnButtonClicked(message); }));
    mTextEdit->NotifyWhenChangedInteractively(
        mHeard.Add([this] { mGoButton->UI_SetEnabled(!GetValue().empty()); }));
    mGoButton->UI_SetEnabled(false);

    boost::intrusive_ptr<ui::UI_Node> const children[] = {mTextEdit, mGoButton};
    for (auto const& child : children) {
        child->UI_Show(true);
        ChildPushBack(child);
    }
}

UI_URLEdit::~UI_URLEdit() = default;

void UI_URLEdit::SetValue(UTF16String text)
{
    mTextEdit->SetValueKnown();
    mTextEdit->SetValue(text);
    mGoButton->UI_SetEnabled(true);
}

void UI_URLEdit::SetValueUnknown()
{
    mTextEdit->SetValueUnknown();
    mGoButton->UI_SetEnabled(false);
}

void UI_URLEdit::NotifyWhenChanged(ui::MessageCallback callback)
{
    mTextEdit->NotifyWhenChanged(callback);
}

// The button

void UI_URLEdit::SetButtonWantsKeyboardFocus(bool wants)
{
    mGoButton->SetWantsKeyboardFocus(wants);
}

void UI_URLEdit::OnButtonClicked(UI_ButtonChangedMessage*)
{
    UTF16String address = GetValue();
    utility::TrimSpacesAndTabs(address); // which come along with what people paste
    if (IsValueKnown() && !address.empty())
        zylcore::utility::OpenURLInDefaultBrowser(address);
}

// Focus and keys

bool UI_URLEdit::UI_GainKeyboardFocus(ui::FocusChangeReason reason)
{
    if (reason == ui::kFocusFromChild) // what the field gives up is not for the field
        return UI_ControlView::UI_GainKeyboardFocus(reason);
    bool const isForButton = reason == ui::kFocusAdvance && mTextEdit->UI_HasKeyboardFocus(false);
    return !isForButton && mTextEdit->UI_GainKeyboardFocus(reason);
}

bool UI_URLEdit::UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event)
{
    Flags<unsigned char> const control(ui::kModKeyControl);
    bool const opens = event.IsActionKeyDown() && !event.IsRepeat()
        && (event.CompareShortcut(ui::kKeyCodeEnter, control)
            || event.CompareShortcut(ui::kKeyCodeNumEnter, control));
    if (!opens)
        return UI_ControlView::UI_DoKeyboardEvent(target, event);
    OnButtonClicked(nullptr);
    return true;
}

} // namespace zylui::controls
