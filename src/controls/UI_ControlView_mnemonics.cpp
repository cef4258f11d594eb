#include "ui/ForEachChild.h"
#include "zylcore/text/Text.h"
#include "zylui/controls/UI_ControlView.h"
#include "zylui/ui/KeyboardEvent.h"

namespace zylui::controls {

using zylcore::utility::LocateSingleAmpersandInString;
using zylcore::utility::StripDisplayString;

// The letter

bool UI_ControlView::UI_ProcessStringAndSetMnemonic(
    UTF16String const& label, UTF16String& displayed)
{
    UTF16String const text = label; // both may be the same
    displayed = text;
    if (!AllowMnemonics() || text.empty())
        return false;
    StripDisplayString(displayed);
    std::size_t const marker = LocateSingleAmpersandInString(text, false);
    wchar_t letter = marker == UTF16String::npos ? L'\0' : text[marker + 1];
    return SetMnemonicKeyCodeAndLocation(letter, LocateSingleAmpersandInString(text, true));
}

bool UI_ControlView::UI_ProcessStringAndSetMnemonicInMultiFormat(
    UTF16String const& label, UTF16String& displayed, wchar_t& mnemonic, int index)
{
    UTF16String const text = label;
    displayed = text;
    if (!AllowMnemonics() || text.empty())
        return false;

    if (index >= 0) {
        mnemonic = text.at(std::size_t(index));
        return SetMnemonicKeyCodeAndLocation(mnemonic, std::size_t(index));
    }
    StripDisplayString(displayed);
    std::size_t const length = text.size();
    std::size_t const marker = LocateSingleAmpersandInString(text, false);
    std::size_t location = 0;
    if (marker != UTF16String::npos) {
        mnemonic = text[marker + 1];
        location = LocateSingleAmpersandInString(text, true);
    } else if (length > 3 && text[length - 3] == L'(' && text[length - 1] == L')') {
        mnemonic = text[length - 2];
        location = displayed.size() - 2; // beyond what is displayed
        displayed.resize(displayed.size() - 3);
    } else {
        mnemonic = text[0];
    }
    return SetMnemonicKeyCodeAndLocation(mnemonic, location);
}

bool UI_ControlView::SetMnemonicKeyCodeAndLocation(wchar_t& letter, std::size_t location)
{
    UTF16String capital(1, letter);
    zylcore::utility::ToLowerCase(capital); // keys tell a Turkish capital i without its dot
    zylcore::utility::ToUpperCase(capital);
    letter = capital.front();
    mMnemonicKeyCode = ui::KeyboardCode::CreateFromKeyboardChar(letter, false);
    if (letter == 0)
        return false;
    mMnemonicLocation = location;
    FilterKeyboardEvents_();
    return true;
}

// The keys

void UI_ControlView::FilterKeyboardEvents_()
{
    if (!mKeyboardFilter)
        mKeyboardFilter.Reset(new KeyboardFilter_(ui::UI_NodeManager::Get(), this));
}

bool UI_ControlView::UI_DoPreKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event)
{
    auto const* const focused = dynamic_cast<UI_ControlView const*>(target);
    if (!event.IsActionKeyDown() || (focused && focused->mCatchesMnemonics))
        return false;
    // The keys of a dialog are not for the window behind it.
    auto const isOurs = [&] { return !target || target->UI_GetRootNode() == UI_GetRootNode(); };
    if (MatchesMnemonic_(event) && isOurs() && !IsDisabled() && UI_AreAllParentsVisible()) {
        auto const press = event.IsRepeat() ? kPressIsOver
            : target                        ? target->UI_DoPressWhileTyping(this)
                                            : kPressEndsTyping;
        if (press == kPressEndsTyping) {
            SetWantsKeyboardFocus(true);
            UI_GainKeyboardFocus(ui::kFocusMnemonic);
        } else if (press == kPressGivesUpTyping) { // the keys stay where they are
            Acc_DoDefaultAction();
        }
        FlushPostActionKeyEvents(event);
        return true;
    }
    if (event.GetModKey().IsSet(ui::kModKeyAlt) && !event.IsRepeat() && AllowMnemonics()) {
        UI_TurnOnMnemonicDisplay();
        UI_InvalidateAll(); // a subclass may mark the letter in a way of its own
    }
    return false;
}

bool UI_ControlView::MatchesMnemonic_(ui::KeyboardEvent const& event) const
{
    if (event.CompareShortcut(GetMnemonicKeyCode(), Flags<unsigned char>(ui::kModKeyAlt)))
        return true;
    // With Control it is a shortcut of the host.
    return event.CompareCode(GetMnemonicKeyCode()) && event.GetModKey().IsClear(ui::kModKeyControl)
        && UI_CanGainSingleKeyMnemonicFocus();
}

bool UI_ControlView::UI_CanGainSingleKeyMnemonicFocus() const
{
    auto const* const focused = dynamic_cast<UI_ControlView*>(UI_GetKeyboardFocusLeafNode());
    return focused && focused->UI_AllowsSingleKeyMnemonic();
}

// The underline

void UI_ControlView::UI_TurnOnMnemonicDisplay()
{
    SetLook_(AllowMnemonics() && DoesPlatformAllowMnemonics(), mDisplayMnemonic);
}

bool UI_ControlView::Acc_GetKeyboardShortcut(UTF16String& shortcut) const
{
    ui::KeyboardCode const code = GetMnemonicKeyCode();
    if (AllowMnemonics() && DoesPlatformAllowMnemonics() && code != ui::KeyboardCode())
        shortcut = UTF16String(L"Alt+") + code.GetCharacter();
    return true;
}

} // namespace zylui::controls

namespace zylui::ui {

void UI_SubView::UI_TurnMnemonicsOnOffForAllChildren(bool on)
{
    auto const turn = [on](auto const& self, UI_Node& node) -> void {
        if (auto* const control = dynamic_cast<controls::UI_ControlView*>(&node)) {
            if (on)
                control->UI_TurnOnMnemonicDisplay();
            else
                control->UI_TurnOffMnemonicDisplay();
        }
        ForEachChild(node, [&](UI_Node& child) { self(self, child); });
    };
    turn(turn, *this);
}

} // namespace zylui::ui
