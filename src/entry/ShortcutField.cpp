#include "zylui/entry/ShortcutField.h"

#include "controls/MenuKeys.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/entry/DrawTextEditParameters.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/ui/KeyboardEvent.h"
#include "zylui/ui/MouseEvent.h"
#include "zylui/utility/StringUtils.h"

namespace zylui::controls {

using ui::KeyboardCode;
using ui::KeyboardEvent;

ShortcutField::ShortcutField()
{
    UI_SetNodeID("ShortcutField");
    SetWantsKeyboardFocus(true);
    SetAccessibleRole(accessibility::kRoleText);
}

bool ShortcutField::GetKeyboardCode(KeyboardCode& key, Flags<unsigned char>& modifiers) const
{
    key = mKey;
    modifiers = mModifiers;
    return mKey != KeyboardCode(0);
}

void ShortcutField::SetKeyboardCode(KeyboardCode const& key, Flags<unsigned char> const& modifiers)
{
    mKey = key;
    mModifiers = modifiers;
    if (mState == kAsks_)
        mState = kHasOne_;
    UI_InvalidateAll();
}

void ShortcutField::SetState_(State_ state)
{
    SetCatchesMnemonics_(state != kWaits_);
    State_ const last = std::exchange(mState, state);
    if ((last == kAsks_) == (state == kAsks_))
        return;
    UI_InvalidateAll();
    Acc_GetAccessibilityHandler().NotifyAccessibleEvent(accessibility::kAccEventValueChange);
}

void ShortcutField::UI_FocusChanged(ui::FocusChangeReason reason)
{
    bool const isFocused = UI_HasKeyboardFocus(false);
    if (isFocused)
        mPresses.emplace(ui::UI_NodeManager::Get(), this);
    else
        mPresses.reset();
    bool const cameByKeys =
        isFocused && (reason == ui::kFocusAdvance || reason == ui::kFocusMnemonic);
    bool const isAsked = isFocused && reason == ui::kFocusMouse; // by a button "Record", say
    SetState_(isAsked || (mState == kTakesAll_ && !cameByKeys) ? kTakesAll_ : kWaits_);
    UI_InteractiveControlView::UI_FocusChanged(reason);
}

bool ShortcutField::UI_DoPreMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event)
{
    if (target != this && event.IsAction(ui::PointerEvent::kActionDown))
        UI_LoseKeyboardFocus();
    return false;
}

bool ShortcutField::UI_DoMouseEvent(ui::UI_Node*, ui::MouseEvent const& event)
{
    if (IsDisabled() || !event.IsAction(ui::PointerEvent::kActionDown)
        || !event.IsButton(ui::kLeftButton))
        return false;
    SetState_(kTakesAll_); // it may have the focus by Tab
    UI_GainKeyboardFocus(ui::kFocusRestored);
    return true;
}

namespace {

// Some keys, such as those of the keypad without Num Lock, have a name in menus only.
UTF16String GetShortcutText(KeyboardCode const& key, Flags<unsigned char> modifiers)
{
    UTF16String const text = KeyboardEvent::GetShortcutString(key, modifiers);
    return text.empty() ? utility::GetMenuShortcut(key, modifiers) : text;
}

bool MayBeShortcut(KeyboardEvent const& event)
{
    unsigned short const key = KeyboardEvent::GetControlCode(event.GetOSCode());
    bool const isModifier = key >= ui::kKeyCodeNumLock && key <= ui::kKeyCodeApps;
    return key != ui::kKeyCodeSpace && !isModifier
        && !GetShortcutText(event.GetCode(), event.GetModKey()).empty();
}

} // namespace

bool ShortcutField::UI_DoKeyboardEvent(ui::UI_Node* target, KeyboardEvent const& event)
{
    bool const isSpace = event.IsActionKeyDown() && !event.IsRepeat()
        && event.CompareShortcut(ui::kKeyCodeSpace, Flags<unsigned char>());
    if (mState != kTakesAll_ && isSpace && !IsDisabled()) {
        SetState_(mState == kWaits_ ? kAsks_ : kWaits_);
        return true;
    }
    if (mState == kWaits_)
        return UI_InteractiveControlView::UI_DoKeyboardEvent(target, event);
    if (!MayBeShortcut(event))
        return true;

    // The system may tell of Print Screen only when it is let go.
    if (event.IsActionKeyDown()
        || (event.IsActionKeyUp() && event.CompareCode(ui::kKeyCodePrintScreen))) {
        SetKeyboardCode(event.GetCode(), event.GetModKey().Clear(ui::kModKeyCapsLock));
        SendChangedMessage();
    }
    if (mState == kHasOne_ && event.IsActionKeyUp())
        SetState_(kWaits_); // not before, or others would get the key while it is held
    return true;
}

UTF16String ShortcutField::GetShownText_() const
{
    return mState == kAsks_
        ? utility::LocalizeString("$$$/zylui/controls/ShortcutField/Ask=Press keys")
        : GetShortcutText(mKey, mModifiers);
}

bool ShortcutField::Acc_GetValue(UTF16String& value) const
{
    value = GetShownText_();
    return true;
}

// Drawing

void ShortcutField::UI_Draw(drawbot::Drawbot* drawbot) const
{
    Flags<ULong32> const state = GetControlState(true);
    DrawBackground(drawbot, UI_GetLocalRectF(false), state);
    DrawText(drawbot, UI_GetLocalRectF(false), state);
}

void ShortcutField::DrawBackground(
    drawbot::Drawbot* drawbot, RectT<float> const& rect, Flags<ULong32> state) const
{
    DrawTextEditParameters frame;
    static_cast<DrawParameters&>(frame) = DrawParameters(this);
    frame.SetRectF(rect);
    frame.SetControlState(state);
    UI_TextEdit::Draw(frame, drawbot); // like its neighbours
}

void ShortcutField::DrawText(
    drawbot::Drawbot* drawbot, RectT<float> const& rect, Flags<ULong32> state) const
{
    constexpr float kMargin = 4;

    UTF16String const text = GetShownText_();
    drawbot::ScSaveSurfaceState const saved(drawbot->GetSurface());
    drawbot->GetSurface()->SetAntiAliasPolicy(drawbot::kAntiAliasNormal);
    RectT<float> const room = RectT<float>(rect).Inset(kMargin, 0);
    utils::ClipToRect(room, drawbot);
    utils::DrawString(drawbot, GetThemeFontName(0),
        GetThemeColor(
            state.IsSet(kControlStateDisabled) ? ui::kColorFieldTextDisabled : ui::kColorFieldText),
        text.c_str(), room, GetThemeFontSize(DefaultTextSizeId()), drawbot::kTextLeft,
        drawbot::kTruncateNone,
        /*displayMnemonics=*/false, /*allowMnemonics=*/false, utils::kNoMnemonic, nullptr);
}

} // namespace zylui::controls
