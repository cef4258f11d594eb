#include "zylui/dialogs/UI_MessageBox.h"

#include "LetMnemonicsWork.h"
#include "ui/GetNativeWindow.h"
#include "zylcore/errors/Contract.h"
#include "zylcore/localization/Localizer.h"
#include "zylcore/objects/ScAtEnd.h"
#include "zylcore/text/Convert.h"
#include "zylui/dialogs/UI_MBIconStaticImage.h"

namespace zylui::dialogs {

using boost::intrusive_ptr;
using zylcore::utility::HoldIfCounted;

UTF16String const UI_MessageBox::kBlankString;

struct UI_MessageBox::StandardButton_ {
    Button id;
    char const* text;
    void (UI_MessageBox::*handler)(ButtonMessage_* message);
};

UI_MessageBox::StandardButton_ const UI_MessageBox::kStandardButtons_[16] = {
    {kAppend, "$$$/zylui/dialogs/Append=Append", &UI_MessageBox::AppendButtonChanged},
    {kOK, "$$$/zylui/dialogs/OK=OK", &UI_MessageBox::OkButtonChanged},
    {kDelete, "$$$/zylui/dialogs/Delete=Delete", &UI_MessageBox::DeleteButtonChanged},
    {kSave, "$$$/zylui/dialogs/Save=Save", &UI_MessageBox::SaveButtonChanged},
    {kBrowse, "$$$/zylui/dialogs/Browse=Browse", &UI_MessageBox::BrowseButtonChanged},
    {kYes, "$$$/zylui/dialogs/Yes=Yes", &UI_MessageBox::YesButtonChanged},
    {kYesToAll, "$$$/zylui/dialogs/YesToAll=Yes To All", &UI_MessageBox::YesToAllButtonChanged},
    {kOption1, "$$$/zylui/dialogs/Option1=Option 1", &UI_MessageBox::Option1ButtonChanged},
    {kOption2, "$$$/zylui/dialogs/Option2=Option 2", &UI_MessageBox::Option2ButtonChanged},
    {kNo, "$$$/zylui/dialogs/No=No", &UI_MessageBox::NoButtonChanged},
    {kNoToAll, "$$$/zylui/dialogs/NoToAll=No To All", &UI_MessageBox::NoToAllButtonChanged},
    {kAbort, "$$$/zylui/dialogs/Abort=Abort", &UI_MessageBox::AbortButtonChanged},
    {kRetry, "$$$/zylui/dialogs/Retry=Retry", &UI_MessageBox::RetryButtonChanged},
    {kIgnore, "$$$/zylui/dialogs/Ignore=Ignore", &UI_MessageBox::IgnoreButtonChanged},
    {kDontSave, "$$$/zylui/dialogs/DontSave=Don^}t Save", &UI_MessageBox::DontSaveButtonChanged},
    {kCancel, "$$$/zylui/dialogs/Cancel=Cancel", &UI_MessageBox::CancelButtonChanged},
};

UI_MessageBox::UI_MessageBox(drawbot::SupplierInterface const* supplier, UTF16String const& title,
    UTF16String const& message, Button defaultButton, ui::DialogParent parent,
    unsigned long windowStyle, float minWidth, float minHeight)
    : UI_Dialog(supplier, title, {100, 100}, {400, 100}, /*resizable=*/false,
        ui::FindMessageOwner(parent),
        /*center=*/false, /*frameless=*/false, /*themedBackground=*/true, /*doubleBuffered=*/true,
        static_cast<ULong32>(windowStyle), Flags<ULong32>(1))
    , mMessage(message)
    , mDefaultButton(defaultButton)
    , mMinimumSize(minWidth, minHeight)
{
}

UI_MessageBox::UI_MessageBox(drawbot::SupplierInterface const* supplier, UTF16String const& title,
    UTF16String const& message, ui::DialogParent parent, UTF16String const* okText,
    UTF16String const* cancelText, UTF16String const* option1Text, UTF16String const* option2Text,
    int buttons, Button defaultButton, Icon icon, unsigned long windowStyle, float minWidth,
    float minHeight, ui::ConstMessageCallback iconSupply)
    : UI_MessageBox(
        supplier, title, message, defaultButton, parent, windowStyle, minWidth, minHeight)
{
    mIconSupply = std::move(iconSupply);
    UI_MessageBox::CommonInit(
        icon, buttons ? buttons : kOK, okText, cancelText, option1Text, option2Text);
}

UI_MessageBox::UI_MessageBox(drawbot::SupplierInterface const* supplier, UTF16String const& title,
    UTF16String const& message, int buttons, Button defaultButton, Icon icon,
    ui::DialogParent parent, unsigned long windowStyle, float minWidth, float minHeight,
    ui::ConstMessageCallback iconSupply)
    : UI_MessageBox(
        supplier, title, message, defaultButton, parent, windowStyle, minWidth, minHeight)
{
    mIconSupply = std::move(iconSupply);
    UI_MessageBox::CommonInit(icon, buttons, nullptr, nullptr, nullptr, nullptr);
}

UI_MessageBox::~UI_MessageBox() = default;

// Parts

void UI_MessageBox::CommonInit(Icon icon, int buttons, UTF16String const* okText,
    UTF16String const* cancelText, UTF16String const* option1Text, UTF16String const* option2Text)
{
    UI_SetNodeID("UI_MessageBox");
    InitIcon(icon);
    InitTextMessage();
    InitButtons(buttons, okText, cancelText, option1Text, option2Text);
    PopulateControls();
}

void UI_MessageBox::InitIcon(Icon icon)
{
    mIconImage = messagebox::CreateMessageboxIcon(
        icon, UI_GetDrawSupplier(), /*isSmall=*/false, mIconSupply);
    if (!mIconImage)
        return;
    GetViewContainer()->ChildPushBack(mIconImage);
    mIconImage->UI_Show(true);
}

void UI_MessageBox::InitButtons(int buttons, UTF16String const* okText,
    UTF16String const* cancelText, UTF16String const* option1Text, UTF16String const* option2Text)
{
    std::map<Button, UTF16String const*> const texts = {
        {kOK, okText}, {kCancel, cancelText}, {kOption1, option1Text}, {kOption2, option2Text}};
    for (StandardButton_ const& standard : kStandardButtons_) {
        auto const text = texts.find(standard.id);
        bool const isGiven = text != texts.end() && text->second;
        InitSpecificButton(buttons, standard.id,
            isGiven ? *text->second : zylcore::config::Localizer::Get().Localize(standard.text),
            mHeard.Add([this, handler = standard.handler](
                           ButtonMessage_* message) { (this->*handler)(message); }));
    }
    if (!GetInitialFocus() && !mFocusControls.empty())
        SetInitialFocus(mFocusControls.front());
}

void UI_MessageBox::InitSpecificButton(
    int buttons, Button id, UTF16String const& text, ui::MessageCallback callback)
{
    if (!(buttons & id))
        return;
    bool const isDefault = id == mDefaultButton;
    intrusive_ptr<controls::UI_TextButton> const button(new controls::UI_TextButton);
    UTF16String marked = text;
    button->SetText(StripAcceleratorString(marked));
    button->UI_SetNodeID(zylcore::utility::UTF16to8(text));
    mButtons.push_back({button, id, nullptr, /*displaysMnemonic=*/true});
    UTF16String const shown = button->GetText();
    mTexts[button.get()] = {text, shown, shown, shown};
    RegisterForKeyboardFocus(button, -1, isDefault);
    button->NotifyWhenChanged(callback); // which hosts may use in many boxes
    GetViewContainer()->ChildPushBack(button);
    button->UI_Show(true);
    if (isDefault)
        button->SetDefaultAppearance(true);
}

void UI_MessageBox::InitOptionalCheckbox(UTF16String const& text, bool& checkValue)
{
    InitCheckbox(text, checkValue);
    PopulateCheckbox();
}

void UI_MessageBox::InitCheckbox(UTF16String const& text, bool& checkValue)
{
    mCheckbox = new controls::UI_Checkbox;
    UTF16String label;
    auto const enabled = LetMnemonicsWork();
    mCheckbox->UI_ProcessStringAndSetMnemonic(text, label);
    mCheckbox->SetText(label);
    mCheckbox->UI_SetNodeID("CheckBox");
    RegisterForKeyboardFocus(mCheckbox, -1, false);
    GetViewContainer()->ChildPushBack(mCheckbox);
    mCheckbox->SetChecked(checkValue);
    mCheckbox->UI_Show(true);
}

// Buttons by their number

UI_MessageBox::ButtonInfo const* UI_MessageBox::FindButton_(Button id) const
{
    auto const found = std::find_if(
        mButtons.begin(), mButtons.end(), [id](ButtonInfo const& info) { return info.id == id; });
    return found == mButtons.end() ? nullptr : &*found;
}

intrusive_ptr<controls::UI_TextButton> UI_MessageBox::GetSpecificButton(Button id) const
{
    ButtonInfo const* const info = FindButton_(id);
    return info ? info->button : nullptr;
}

intrusive_ptr<layout::LayoutDecorator> UI_MessageBox::GetSpecificButtonButtonLayoutDecorator(
    Button id) const
{
    ButtonInfo const* const info = FindButton_(id);
    return info ? info->layoutDecorator : nullptr;
}

void UI_MessageBox::SetButtonText(Button id, UTF16String const& text)
{
    if (ButtonInfo const* const info = FindButton_(id)) {
        info->button->SetText(text);
        mTexts[info->button.get()] = {text, text, text, text};
    }
}

void UI_MessageBox::SetButtonDisplaysMnemonic(Button id, bool displays)
{
    for (ButtonInfo& info : mButtons) {
        if (info.id == id)
            info.displaysMnemonic = displays;
    }
}

// Closing

void UI_MessageBox::AttemptToDebugBreak(ButtonMessage_* message)
{
    constexpr unsigned char kAll = ui::kModKeyControl | ui::kModKeyShift | ui::kModKeyAlt;
    if (message && (message->GetModKeys().GetValue() & kAll) == kAll
        && zylcore::debug::IsDebuggerAttached())
        DebugBreak();
}

void UI_MessageBox::Answer_(Button response)
{
    if (IsClosed())
        return;
    mResponse = response;
    PostClose();
}

void UI_MessageBox::Close_(ButtonMessage_* message, Button response)
{
    AttemptToDebugBreak(message);
    Answer_(response);
}

// A button of the box may also be the dialog's OK button, and then answers twice.
bool UI_MessageBox::MayCloseWithOK_()
{
    if (IsClosed() || mIsValidating) // people press again before the owner has answered
        return false;
    mIsValidating = true;
    zylcore::utility::ScAtEnd const answered([this] { mIsValidating = false; });
    return !mValidateOK || !*mValidateOK || CallFunction(mValidateOK);
}

void UI_MessageBox::OkButtonChanged(ButtonMessage_* message)
{
    auto const keepAlive = HoldIfCounted(this);
    AttemptToDebugBreak(message);
    if (MayCloseWithOK_())
        Answer_(kOK);
}

void UI_MessageBox::DefaultCloseOk()
{
    auto const keepAlive = HoldIfCounted(this);
    ButtonInfo const* const button = FindButton_(mDefaultButton);
    if ((button && button->button->IsDisabled()) || !MayCloseWithOK_())
        return;
    Answer_(mDefaultButton);
}

void UI_MessageBox::DefaultCloseCancel()
{
    CancelButtonChanged(nullptr);
}

} // namespace zylui::dialogs
