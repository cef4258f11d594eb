#include "zylui/entry/ShortcutField.h"

#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/entry/DrawTextEditParameters.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/ui/KeyboardEvent.h"
#include "zylui/ui/MouseEvent.h"

namespace zylui::controls {

using ui::KeyboardCode;
using ui::KeyboardEvent;

ShortcutField::ShortcutField()
{
    UI_SetNodeID("ShortcutField");
    SetWantsKeyboardFocus(true);
    TakeMnemonicsOfOthers();
    SetRole(accessibility::kRoleText);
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
    UI_InvalidateAll();
}

void ShortcutField::UI_FocusChanged(ui::FocusChangeReason reason)
{
    if (UI_HasKeyboardFocus(false))
        mPresses.emplace(ui::UI_NodeManager::Get(), this);
    else
        mPresses.reset();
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
    UI_GainKeyboardFocus(ui::kFocusRestored);
    return true;
}

namespace {

bool MayBeShortcut(KeyboardEvent const& event)
{
    unsigned short const key = KeyboardEvent::GetControlCode(event.GetOSCode());
    bool const isModifier = key >= ui::kKeyCodeNumLock && key <= ui::kKeyCodeApps;
    return event.GetCode() != KeyboardCode() && key != ui::kKeyCodeSpace && !isModifier;
}

} // namespace

bool ShortcutField::UI_DoKeyboardEvent(ui::UI_Node*, KeyboardEvent const& event)
{
    // The system may tell of Print Screen only when it is let go.
    bool const counts = event.IsActionKeyDown()
        || (event.IsActionKeyUp() && event.CompareCode(ui::kKeyCodePrintScreen));
    if (counts && MayBeShortcut(event)) {
        SetKeyboardCode(event.GetCode(), event.GetModKey().Clear(ui::kModKeyCapsLock));
        SendChangedMessage();
    }
    return true;
}

bool ShortcutField::Acc_GetValue(UTF16String& value) const
{
    value = KeyboardEvent::GetShortcutString(mKey, mModifiers);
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

    UTF16String const text = KeyboardEvent::GetShortcutString(mKey, mModifiers);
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
