#include "zylui/controls/UI_Button.h"

#include "ui/AnsweringPeople.h"
#include "ui/CustomSetting.h"
#include "ui/NameFromNodeID.h"
#include "zylcore/localization/Localizer.h"
#include "zylcore/objects/ScAtEnd.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/controls/UI_ButtonGroup.h"
#include "zylui/controls/UI_TextControlBase.h"
#include "zylui/ui/KeyboardEvent.h"
#include "zylui/ui/UI_ModKeyNotifier.h"

namespace zylui::controls {

using ui::PointerEvent;
using ui::UI_NodeManager;
using zylcore::utility::HoldIfCounted;

UI_Button::UI_Button()
{
    UI_SetNodeID("UI_Button");
    SetAccessibleRole(accessibility::kRolePushButton);
    UI_InteractiveControlView::SetValueKnown();
}

// Options

void UI_Button::SetMode_(DisplayMode_& member, DisplayMode_ mode, bool on)
{
    if (on || member == mode)
        SetLook_(on ? mode : kDisplayByState_, member);
}

// The press

void UI_Button::PerformAction(bool value, Flags<unsigned char> modifiers, bool interactive)
{
    if (IsDisabled())
        return;
    auto const keepAlive = HoldIfCounted(this);
    mIsActionDue = false;
    SetValueKnown();
    SetDownState(!mSpringLoaded && value);
    SendButtonChangedMessage(modifiers);
    if (interactive) {
        ScBeginAndEndInteractiveChange change(this);
        ContinueInteractiveChange(modifiers);
        change.Finish();
    }
}

// A subclass may refuse, or do something else instead. Unless it says otherwise, the button then
// comes up all the same.
void UI_Button::ActOnPress_(bool value, Flags<unsigned char> modifiers)
{
    auto const keepAlive = HoldIfCounted(this);
    zylcore::utility::ScAtEnd const comeUp([this, value] {
        if (mIsActionDue)
            SetDownState(!value);
    });
    mIsActionDue = true;
    PerformAction(value, modifiers, /*interactive=*/false);
}

void UI_Button::SetDownState(bool down)
{
    mIsActionDue = false;
    UI_InteractiveControlView::SetDownState(down);
}

void UI_Button::SendButtonChangedMessage(Flags<unsigned char> modifiers)
{
    auto const keepAlive = HoldIfCounted(this);
    SetValue(GetDownState() ? kButtonOn : kButtonOff);
    UI_ButtonChangedMessage message(modifiers, *this);
    SendControlMessages(GetChangedCallbacks_(), &message);
}

void UI_Button::SetValue(ButtonValue value)
{
    auto const keepAlive = HoldIfCounted(this);
    bool const changed = SetKnownValue_(value, mValue);
    bool const down = value == kButtonOn;
    // An owner who refreshes by himself takes no press back with the value that he knows.
    bool const isNoNews = GetDownState() == down || (ShowsPress_() && !ui::IsAnsweringPeople());
    if (!changed && isNoNews)
        return;
    if (mDownBeforeDrag)
        mDownBeforeDrag = down;
    SetDownState(down);
    Acc_GetAccessibilityHandler().NotifyAccessibleEvent(accessibility::kAccEventStateChange);
}

// The mouse

bool UI_Button::UI_DoMouseEvent(ui::UI_Node*, ui::MouseEvent const& event)
{
    if (IsDisabled())
        return false;

    SendHover(event);
    if (!event.IsButton(ui::kLeftButton))
        return false;
    if (event.IsAction(PointerEvent::kActionDown))
        return Press_(event);
    return event.IsAction(PointerEvent::kActionUp) && Release_(event);
}

bool UI_Button::Press_(ui::MouseEvent const& event)
{
    bool const wasVisible = UI_AreAllParentsVisible(); // else a host hands on the presses
    if (mChangeFocusOnClick)
        UI_GainKeyboardFocus(ui::kFocusMouse);
    // What lost the focus may have disabled or hidden this button, or taken it out of the window.
    if (IsDisabled() || UI_AreAllParentsVisible() != wasVisible)
        return true;

    UndoKeyboardPress_();
    if (mSpringLoaded)
        SetDownState(false);
    if (mNotificationOnMouseDown) {
        bool const down = !GetDownState();
        SetDownState(down);
        ActOnPress_(down, event.GetModKey());
        return true;
    }
    float const repeatInterval =
        InteractiveCallbackSize() > 0 ? GetDefaultButtonRepeatInterval() : 0;
    UI_NodeManager::Get()->BeginInputCapture(
        new ButtonInputCapture(this, repeatInterval, event, mModifiers));
    return true;
}

bool UI_Button::Release_(ui::MouseEvent const& event)
{
    if (!mNotificationOnMouseUp || UI_NodeManager::GetConst()->HasInputCapture())
        return false;
    PerformAction(false, event.GetModKey(), /*interactive=*/false);
    return true;
}

bool UI_Button::IsButtonCaptured() const
{
    auto const capture = UI_NodeManager::GetConst()->GetActiveInputCapture(this);
    return dynamic_cast<ButtonInputCapture*>(capture.get()) != nullptr;
}

// The keyboard

bool UI_Button::UI_DoKeyboardEvent(ui::UI_Node*, ui::KeyboardEvent const& event)
{
    if (IsDisabled())
        return false;

    if (event.IsActionKeyDown() && event.CompareShortcut(ui::kKeyCodeEsc, Flags<unsigned char>())) {
        // Escape goes on to the window, which may close.
        if (ui::GetCustomSetting(ui::LOSE_FOCUS_FROM_BUTTON_ON_ESC, true))
            UI_LoseKeyboardFocus();
        return false;
    }
    bool const isEnter = IsPressedByEnter_()
        && (event.CompareShortcut(ui::kKeyCodeEnter, Flags<unsigned char>())
            || event.CompareShortcut(ui::kKeyCodeNumEnter, Flags<unsigned char>()));
    if (isEnter && event.IsRepeat())
        return true;
    return (isEnter || UI_NodeManager::GetConst()->CompareControlActivateShortcut(event))
        && HandleControlActivateViaKeyboard(event);
}

bool UI_Button::HandleControlActivateViaKeyboard(ui::KeyboardEvent const& event)
{
    if (event.IsActionKeyDown()) {
        mKeyboardPress = true;
        SetDownState(mSpringLoaded || !GetDownState());
        return true;
    }
    if (!event.IsActionKeyUp() || !std::exchange(mKeyboardPress, false))
        return false;
    if (mSpringLoaded && !GetDownState())
        return false; // the press was undone meanwhile

    bool const value = GetDownState(); // before anyone shows all again as he hears of the change
    ScBeginAndEndInteractiveChange change(this);
    if (IsDisabled()) { // by one who heard of that
        SetDownState(!mSpringLoaded && mValue == kButtonOn);
        return true;
    }
    ActOnPress_(value, event.GetModKey());
    ContinueInteractiveChange(event.GetModKey());
    change.Finish();
    return true;
}

void UI_Button::UndoKeyboardPress_()
{
    if (std::exchange(mKeyboardPress, false))
        SetDownState(!mSpringLoaded && mValue == kButtonOn);
}

bool UI_Button::UI_GainKeyboardFocus(ui::FocusChangeReason reason)
{
    auto const keepAlive = HoldIfCounted(this);
    bool const wasVisible = UI_AreAllParentsVisible();
    bool const gained = UI_InteractiveControlView::UI_GainKeyboardFocus(reason);
    if (gained && reason == ui::kFocusMnemonic && UI_AreAllParentsVisible() == wasVisible)
        PerformAction(mSpringLoaded || !GetDownState(), mModifiers, /*interactive=*/true);
    return gained;
}

void UI_Button::ButtonFocusChangedHandler(UI_Node*, ui::FocusChangeReason)
{
    if (!UI_HasKeyboardFocus(false))
        UndoKeyboardPress_(); // the key will be released elsewhere
}

void UI_Button::UI_FocusChanged(ui::FocusChangeReason reason)
{
    ButtonFocusChangedHandler(this, reason);
    UI_InteractiveControlView::UI_FocusChanged(reason);
}

// A strip closes the gap of a hidden button.
void UI_Button::UI_NodeChanged(NodeChange change)
{
    UI_InteractiveControlView::UI_NodeChanged(change);
    if (change != kNodeChangeVisibility)
        return;
    if (auto* const group = dynamic_cast<UI_ButtonGroup*>(UI_GetParentNode()))
        group->Arrange_();
}

// Modifier keys

void UI_Button::InsertModifiedToolTip(Flags<unsigned char> modifiers, UTF16String const& text)
{
    mToolTips.Insert(modifiers, text);
    SetModifierKeyCallbackEnabled(true);
}

void UI_Button::ModKeyChanged(Flags<unsigned char> modifiers)
{
    if (modifiers == mModifiers)
        return;
    mModifiers = modifiers;
    if (mToolTips.IsEmpty())
        return;
    auto const toolTips = mToolTips; // the one for these keys does not replace that for none
    UI_SetToolTip(toolTips.Get(modifiers));
    mToolTips = toolTips;
}

void UI_Button::UI_SetToolTip(UTF16String const& text, Long32 width)
{
    mToolTips.Replace(text);
    UI_InteractiveControlView::UI_SetToolTip(text, width);
}

void UI_Button::SetModifierKeyCallbackEnabled(bool enabled)
{
    if (enabled == mModifierKeyCallbackEnabled)
        return;
    mModifierKeyCallbackEnabled = enabled;
    if (enabled) {
        ui::UI_ModKeyNotifier::Get().InstallModKeyChangedFunction(mModifierKeyFunctions.Add(
            [this](Flags<unsigned char> modifiers) { ModKeyChanged(modifiers); }));
    } else {
        mModifierKeyFunctions.Clear();
    }
}

// Accessibility

bool UI_Button::Acc_GetName(UTF16String& name) const
{
    auto const* const text = dynamic_cast<UI_TextControlBase const*>(this);
    name = text ? text->GetLabelText() : UTF16String();
    if (name.empty())
        name = ui::GetToolTip(*this);
    if (name.empty())
        name = ui::GetNameFromNodeID(*this);
    return !name.empty() || UI_InteractiveControlView::Acc_GetName(name);
}

bool UI_Button::Acc_GetState(Flags<ULong32>& state) const
{
    bool const answered = UI_InteractiveControlView::Acc_GetState(state);
    state.Set(accessibility::kAccStatePressed, GetDownState());
    state.Set(accessibility::kAccStateSelectable, !mSpringLoaded); // it stays down
    return answered;
}

bool UI_Button::Acc_GetDefaultActionDescription(UTF16String& description) const
{
    description = zylcore::config::Localizer::Get().Localize(
        "$$$/zylui/accessibility/defaultActionForButton/Press=Press");
    return true;
}

bool UI_Button::Acc_DoDefaultAction()
{
    return PressForReader_(!GetDownState(), /*interactive=*/true);
}

bool UI_Button::PressForReader_(bool value, bool interactive)
{
    if (IsDisabled() || !UI_AreAllParentsVisible())
        return false;
    PerformAction(value, Flags<unsigned char>(), interactive);
    return true;
}

} // namespace zylui::controls
