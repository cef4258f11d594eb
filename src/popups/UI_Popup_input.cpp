#include "PopupParts.h"
#include "ui/CaptureKeeper.h"
#include "ui/Cursor.h"
#include "ui/TypedCharacter.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/ui/KeyboardEvent.h"
#include "zylui/ui/MouseEvent.h"

namespace zylui::controls {

using ui::PointerEvent;
using ui::UI_NodeManager;
using zylcore::utility::HoldIfCounted;

// The mouse

bool UI_Popup::UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event)
{
    bool const steps = mAllowMouseScroll && event.IsAction(PointerEvent::kActionWheel)
        && event.GetMouseWheelDelta() != 0;
    if ((target != this && !steps) || IsDisabled())
        return false;

    SendHover(event);
    if (event.IsAction(PointerEvent::kActionDown) && event.IsButton(ui::kLeftButton))
        return Press_(event);
    if (!steps)
        return false;
    ui::DisplayCursor(ui::kUpDownCursor);
    IncrementValue(-event.GetMouseWheelDelta());
    return true;
}

// A menu opens with the press. What runs before may have made that impossible.
bool UI_Popup::Press_(ui::MouseEvent const& event)
{
    CallFunction(mOnClick);
    if (GetChangeFocusOnClick())
        UI_Button::UI_GainKeyboardFocus(ui::kFocusMouse);
    if (!CanOpen_() || ui::CaptureKeeper::Get().WasReleasedElsewhere(event))
        return true;

    if (!IsInTextArea_(event.GetPosition())) {
        DoPopupMenu(event.GetModKey());
        return true;
    }
    if (IsNumeric() && event.GetModKey().IsSet(ui::kModKeyControl))
        return false; // a drag over the number
    BeginInPlaceEdit(ui::kFocusMouse);
    return true;
}

bool UI_Popup::IsInTextArea_(PointT<float> const& point) const
{
    return IsEditable()
        && GetPopupRectPair(UI_GetLocalRectF(false), mArrowWidth).first.ContainsHalfOpen(point);
}

bool UI_Popup::UI_DoCursor(ui::UI_Node*, PointT<float> const& point, Flags<unsigned char> modifiers)
{
    if (IsDisabled() || !IsInTextArea_(point))
        return false;
    bool const scrubs = IsNumeric() && modifiers.IsSet(ui::kModKeyControl);
    return ui::DisplayCursor(scrubs ? ui::kScrubCursor : ui::kTextCursor);
}

// Timers and the tree

bool UI_Popup::UI_DoTimerNotify(Long32 id)
{
    if (!mParts->menu.IsReleaseTimer(id))
        return mParts->edit.DoTimer(id) || UI_Button::UI_DoTimerNotify(id);
    mParts->menu.Release();
    return true;
}

void UI_Popup::UI_NodeChanged(NodeChange change)
{
    UI_Button::UI_NodeChanged(change);
    if (change == kNodeChangeParent)
        RemovePreviousInPlaceEdit(false);
}

// The keyboard

bool UI_Popup::UI_GainKeyboardFocus(ui::FocusChangeReason reason)
{
    auto const keepAlive = HoldIfCounted(this);
    if (reason == ui::kFocusFromChild || reason == ui::kFocusLost) {
        if (UI_Node* const parent = UI_GetParentNode())
            parent->UI_GainKeyboardFocus(reason);
        return false;
    }
    // An edit begins when the menu is closed.
    bool const isInMenu = IsChangePending() && GetDownState() && !IsEditingInPlace();
    if (!IsEditable() || !UI_WantsKeyboardFocus() || isInMenu)
        return UI_Button::UI_GainKeyboardFocus(reason);
    bool const isThere = reason == ui::kFocusMouse && IsEditingInPlace(); // and goes on there
    BeginInPlaceEdit(isThere ? ui::kFocusRestored : reason);
    return true;
}

bool UI_Popup::UI_DoKeyboardEvent(ui::UI_Node*, ui::KeyboardEvent const& event)
{
    if (IsDisabled())
        return false;
    if (!event.IsActionKeyDown())
        return SearchByKey_(event);

    // In a field these keys move the caret and type.
    bool const isForText = event.CompareCode(ui::kKeyCodeHome) || event.CompareCode(ui::kKeyCodeEnd)
        || event.CompareCode(ui::kKeyCodeSpace);
    if (isForText && IsEditingInPlace())
        return false;

    if (long long const step = GetStep_(event.GetCode())) {
        auto const before = std::make_pair(GetValue(), IsValueKnown());
        IncrementValue(step);
        if (before != std::make_pair(GetValue(), IsValueKnown()) && IsEditingInPlace())
            SelectText();
        return true;
    }
    if (UI_NodeManager::GetConst()->CompareControlActivateShortcut(event)) {
        if (CanOpen_())
            DoPopupMenu(event.GetModKey());
        return true;
    }
    return SearchByKey_(event);
}

bool UI_Popup::UI_AllowsSingleKeyMnemonic() const
{
    return !IsEditable() && !mKeyboardSearchable;
}

bool UI_Popup::SearchByKey_(ui::KeyboardEvent const& event)
{
    wchar_t const letter = ui::GetCharacterOfPress(event);
    if (!letter || mType != kPopupType_Default || !mKeyboardSearchable)
        return false;
    unsigned long long length = 0;
    long long const found = FindNextStringCaseInsensitive(UTF16String(1, letter), length);
    if (length == 0)
        return false;
    mParts->choice.ChooseAndTell(found);
    return true;
}

// Steps

// Where steps begin, -1 in front of the list
long long UI_Popup::GetStepStart_() const
{
    bool const isAnywhere = IsValueUnknown() && mScrollFromStartAfterUnknown;
    return FindItem_(GetValue()) && !isAnywhere ? GetValue() : -1;
}

long long UI_Popup::GetStep_(ui::KeyboardCode code) const
{
    long long const toFirst = -GetStepStart_();
    switch (code.GetValue(/*withKeypadBit=*/false)) {
    case ui::kKeyCodeHome:
    case ui::kKeyCodePageUp:
        return toFirst;
    case ui::kKeyCodeEnd:
    case ui::kKeyCodePageDown:
        return toFirst + static_cast<long long>(mItems.size()) - 1;
    case ui::kKeyCodeUpArrow:
        return -1;
    case ui::kKeyCodeDownArrow:
        return 1;
    default:
        return 0;
    }
}

void UI_Popup::IncrementValue(long long step)
{
    if (step == 0)
        return;
    auto const keepAlive = HoldIfCounted(this);
    long long const start = GetStepStart_();
    if (start < 0 && step < 0)
        step = 1; // there is nothing in front of the first item
    long long const direction = step > 0 ? 1 : -1;
    long long found = start;
    for (long long i = start + direction; step != 0 && FindItem_(i); i += direction) {
        if (CanChoose_(i)) {
            found = i;
            step -= direction;
        }
    }
    bool const tellsAgain = mAlwaysNotify && IsValueKnown() && CanChoose_(start);
    if (found < 0 || (found == start && !tellsAgain))
        return;

    ChooseByStep_([&] {
        if (!CanChoose_(found)) // any more, since the owner heard of what people type elsewhere
            return false;
        mParts->choice.Choose(found);
        return true;
    });
}

// Each step in a field or in an open list is a result, too.
void UI_Popup::ChooseByStep_(SetNewValue_ const& choose)
{
    auto const keepAlive = HoldIfCounted(this);
    if (!IsChanging_())
        return ChangeInOneStep_(choose);
    choose();
    FinishedUserChange();
    if (IsChanging_()) // else the owner has ended it
        ContinueInteractiveChange(Flags<unsigned char>());
}

} // namespace zylui::controls
