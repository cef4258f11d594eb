#include "LetMnemonicsWork.h"
#include "zylcore/localization/Localizer.h"
#include "zylcore/text/Text.h"
#include "zylui/dialogs/UI_MessageBox.h"
#include "zylui/ui/DataTypes.h"
#include "zylui/ui/KeyboardEvent.h"
#include "zylui/ui/OS_SendDataBase.h"
#include "zylui/utility/StringUtils.h"

#include <cwctype>
#include <set>

namespace zylui::dialogs {

using boost::intrusive_ptr;
using zylcore::utility::FoldCase;
using zylcore::utility::HoldIfCounted;
using zylcore::utility::LocateSingleAmpersandInString;
using zylcore::utility::StripDisplayString;

namespace {

// Without a locale the C library knows the English ones alone. Of the others, signs such as the
// apostrophe of "Don't" stand in two places.
bool IsLetterOrDigit(wchar_t character)
{
    if (character < 0x80)
        return std::iswalnum(static_cast<wint_t>(character)) != 0;
    return character >= 0xC0 && (character < 0x2000 || character > 0x206F);
}

// "Cancel (C)", or with "(&C)"
bool EndsWithLetter(UTF16String const& text, bool withMarker)
{
    std::size_t const ending = withMarker ? 4 : 3;
    return text.size() > ending && text[text.size() - ending] == L'(' && text.back() == L')'
        && (!withMarker || text[text.size() - 3] == L'&');
}

} // namespace

// The focus

void UI_MessageBox::RegisterForKeyboardFocus(
    intrusive_ptr<controls::UI_ControlView> control, long position, bool makeInitial)
{
    if (!control)
        return;
    control->SetWantsKeyboardFocus(true);
    auto const count = static_cast<long>(mFocusControls.size());
    long const place = position < 0 ? count : position;
    if (place > count)
        return;
    mFocusControls.insert(mFocusControls.begin() + place, control);
    if (makeInitial)
        SetInitialFocus(control);
}

// Tab goes by the order of the children.
void UI_MessageBox::UpdateTabOrder()
{
    auto const container = GetViewContainer();
    for (std::size_t i = 0; i < mFocusControls.size() && i < container->ChildSize(); ++i) {
        ui::UI_Node const& control = *mFocusControls[i];
        if (control.UI_GetParentNode() == container && control.UI_GetIndex() != static_cast<int>(i))
            container->ChildSwapOrder(i, static_cast<std::size_t>(control.UI_GetIndex()));
    }
}

void UI_MessageBox::UI_Show(bool show)
{
    auto const keepAlive = HoldIfCounted(this);
    if (show) {
        UpdateSmartLayout();
        UpdateTabOrder();
    }
    bool const wasClosed = IsClosed();
    UI_Dialog::UI_Show(show);
    if (wasClosed && !IsClosed()) // it opens again
        mResponse = kCancel;
    if (show && ui::UI_NodeManager::Get()->GetModalWindow() != this) // else it is activated next
        UI_GainKeyboardFocus(ui::kFocusRestored);
}

// Letters

// The owner may have written another text on the button since.
UI_MessageBox::ButtonTexts_& UI_MessageBox::GetTexts_(controls::UI_TextButton const& button)
{
    UTF16String const now = button.GetText();
    ButtonTexts_& texts = mTexts[&button];
    if (now != texts.shown && now != texts.written)
        texts = {now, now, now, now};
    return texts;
}

UTF16String UI_MessageBox::GetOriginalButtonText(ButtonInfo* info)
{
    return GetTexts_(*info->button).original;
}

UTF16String UI_MessageBox::GetButtonTextWithAcc(ButtonInfo* info)
{
    return GetTexts_(*info->button).withAcc;
}

wchar_t UI_MessageBox::GetShortcutKeyFromText(UTF16String& text)
{
    bool const isAtEnd = EndsWithLetter(text, false) || EndsWithLetter(text, true);
    return isAtEnd ? text[text.size() - 2] : text.at(0);
}

UTF16String UI_MessageBox::StripAcceleratorString(UTF16String& text)
{
    UTF16String stripped = text;
    if (EndsWithLetter(text, false))
        stripped.resize(text.size() - 3);
    else if (EndsWithLetter(text, true))
        stripped.erase(text.size() - 3, 1);
    utility::TrimSpacesAndTabs(stripped);
    return stripped;
}

// Each button gets the first letter of its text that no other part of the box has.
void UI_MessageBox::ChooseMnemonics_()
{
    std::set<UTF16String> used;
    auto const take = [&](wchar_t letter) {
        return IsLetterOrDigit(letter) && used.insert(FoldCase({letter})).second;
    };
    if (mCheckbox && mCheckbox->GetMnemonicLocation() < mCheckbox->GetText().size())
        take(mCheckbox->GetText()[mCheckbox->GetMnemonicLocation()]);
    for (ButtonInfo& info : mButtons) {
        auto& button = *info.button;
        UTF16String original = GetOriginalButtonText(&info);
        utility::TrimSpacesAndTabs(original);
        ButtonTexts_& texts = GetTexts_(button);
        UTF16String shown = texts.shown;
        texts.withAcc = shown;
        if (!info.displaysMnemonic || original.empty())
            continue;
        wchar_t letter = 0;
        button.UI_ProcessStringAndSetMnemonicInMultiFormat(original, shown, letter, -1);
        UTF16String const plain = shown;
        bool isFound = take(letter);
        for (int i = 0; !isFound && static_cast<std::size_t>(i) < plain.size(); ++i) {
            button.UI_ProcessStringAndSetMnemonicInMultiFormat(plain, shown, letter, i);
            isFound = take(letter);
        }
        utility::TrimSpacesAndTabs(shown);
        button.SetText(shown);

        bool const isWritten = EndsWithLetter(original, false)
            && LocateSingleAmpersandInString(original, false) == UTF16String::npos;
        StripDisplayString(original);
        texts.shown = shown;
        texts.withAcc = isWritten ? original : shown;
        RectT<float> frame = button.UI_GetLocalRectF(true);
        frame.SetWidth(std::max(frame.Width(),
            controls::UI_TextButton::UI_GetRecommendedSize(
                UI_GetDrawSupplier(), texts.withAcc, controls::UI_ControlView::DefaultTextSize())
                .x));
        button.UI_SetLocalRectF(frame);
    }
}

void UI_MessageBox::RunModal()
{
    auto const enabled = LetMnemonicsWork();
    ChooseMnemonics_();
    UI_Dialog::RunModal();
}

// Keys that the control with the focus leaves

void UI_MessageBox::ShowButtonTextsWithAcc_()
{
    for (ButtonInfo& info : mButtons) {
        if (!info.displaysMnemonic || !info.button->DoesPlatformAllowMnemonics())
            continue;
        UTF16String const text = GetButtonTextWithAcc(&info); // as a subclass likes it
        mTexts[info.button.get()].written = text;
        info.button->SetText(text);
        info.button->UI_TurnOnMnemonicDisplay();
        info.button->UI_InvalidateAll();
    }
}

bool UI_MessageBox::UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event)
{
    auto const focused = std::find_if(mButtons.begin(), mButtons.end(),
        [](ButtonInfo const& info) { return info.button->UI_HasKeyboardFocus(true); });
    if (!event.IsActionKeyDown() || focused == mButtons.end())
        return UI_Dialog::UI_DoKeyboardEvent(target, event);

    bool const isBack =
        event.CompareCode(ui::kKeyCodeUpArrow) || event.CompareCode(ui::kKeyCodeLeftArrow);
    bool const isForward =
        event.CompareCode(ui::kKeyCodeDownArrow) || event.CompareCode(ui::kKeyCodeRightArrow);
    if (isBack || isForward) {
        auto const index = static_cast<std::size_t>(focused - mButtons.begin());
        std::size_t const step = isForward ? 1 : mButtons.size() - 1;
        auto next = index;
        do
            next = (next + step) % mButtons.size();
        while (next != index && mButtons[next].button->IsDisabled());
        intrusive_ptr<controls::UI_TextButton> const button = mButtons[next].button;
        button->UI_GainKeyboardFocus(ui::kFocusRestored);
        return true;
    }

    if (event.GetModKey().IsSet(ui::kModKeyAlt))
        ShowButtonTextsWithAcc_();
    UTF16String shortcut(1, event.GetShortcutCharacter());
    zylcore::utility::ToUpperCase(shortcut);
    if (event.GetModKey().IsSet(ui::kModKeyControl)
        && shortcut
            == zylcore::config::Localizer::Get().Localize(
                "$$$/zylui/dialogs/messagebox/CopyToClipboard/KeyboardShortcut=C")) {
        auto const copy = datatransfer::NewClipboardSendData();
        copy->PutText(mMessage);
        copy->PutOnClipboard();
        return true;
    }
    return UI_Dialog::UI_DoKeyboardEvent(target, event);
}

} // namespace zylui::dialogs
