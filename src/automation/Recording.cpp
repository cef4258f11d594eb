#include "Recording.h"

#include "CloseWindowAction.h"
#include "HoldNode.h"
#include "PlayNext.h"
#include "ui/TypedCharacter.h"
#include "zylui/automation/ActionRecorder.h"
#include "zylui/controls/UI_Button.h"
#include "zylui/ui/KeyState.h"
#include "zylui/ui/OS_PopupWindow.h"
#include "zylui/ui/UI_NodeManager.h"

#include <algorithm>
#include <cstdlib>

namespace zylui::automateui {

using boost::intrusive_ptr;

namespace {

constexpr double kClickTime = 0.5; // seconds, which are too long already
constexpr float kClickWay = 3;
constexpr float kJitter = 1;

// Where moves do something by themselves: in drags and in menus, which scroll under the pointer
bool DoMovesCount(ui::UI_Node& node)
{
    ui::UI_NodeManager const* const manager = ui::UI_NodeManager::GetConst();
    return ActionRecorder::IsRecordingAllMouseMovements() || (manager && manager->HasInputCapture())
        || GetCapture() || dynamic_cast<ui::OS_PopupWindow const*>(node.UI_GetRootNode());
}

bool IsSoonAfter(Action const& first, Action const& second)
{
    return first.GetTimestamp() + kClickTime > second.GetTimestamp();
}

// On the same node and nearly at the same place
bool IsAt(MouseAction const& first, MouseAction const& second, float way)
{
    return Distance(first.GetLocation(), second.GetLocation()) <= way
        && first.GetNodeIdentifier() == second.GetNodeIdentifier();
}

bool FollowsQuickly(MouseAction const& first, MouseAction const& second, float way)
{
    return first.GetButton() == second.GetButton() && IsSoonAfter(first, second)
        && IsAt(first, second, way);
}

// Of the same key or button
bool IsSame(KeyboardAction const& a, KeyboardAction const& b)
{
    return a.GetKeyboardCode() == b.GetKeyboardCode();
}
bool IsSame(MouseAction const& a, MouseAction const& b)
{
    return a.GetButton() == b.GetButton();
}

bool IsAlt(KeyboardAction const& action)
{
    return std::abs(action.GetKeyboardCode()) == VK_MENU;
}

struct Modifier {
    short key;
    unsigned char flag;
};
constexpr Modifier kModifiers[] = {
    {VK_CONTROL, ui::kModKeyControl}, {VK_SHIFT, ui::kModKeyShift}, {VK_MENU, ui::kModKeyAlt}};

bool IsHeld(short key, Flags<unsigned char> modifiers)
{
    bool const isRightAlt = key == -VK_MENU; // on most keyboards it is no Alt, but AltGr
    return utility::IsKeyDown(isRightAlt ? VK_RMENU : std::abs(key), /*asynchronous=*/false)
        || std::any_of(std::begin(kModifiers), std::end(kModifiers), [&](Modifier const& modifier) {
               return modifier.key == key && modifiers.IsSet(modifier.flag);
           });
}

bool IsModifier(KeyboardAction const& action)
{
    return std::any_of(std::begin(kModifiers), std::end(kModifiers), [&](Modifier const& modifier) {
        return modifier.key == std::abs(action.GetKeyboardCode());
    });
}

// The press that goes with it; null when nobody saw one
template <class Kind>
intrusive_ptr<Kind> PopHeld(std::vector<intrusive_ptr<Kind>>& held, Kind const& action)
{
    auto const found = std::find_if(held.begin(), held.end(),
        [&](intrusive_ptr<Kind> const& press) { return IsSame(*press, action); });
    if (found == held.end())
        return nullptr;
    auto const press = *found;
    held.erase(found);
    return press;
}

// Leads into the menus of a window
bool IsMenuKey(KeyboardAction const* action)
{
    return action && (IsAlt(*action) || action->GetKeyboardCode() == VK_F10);
}

// Accents that wait for their letter have keys of their own.
void NoteCharacter(KeyboardAction& press, ui::KeyboardEvent const& event)
{
    wchar_t const character = ui::GetCharacterOfPress(event);
    if (character > L' ' && IsTypedWith(press.GetKeyboardCode(), character))
        press.SetKeyboardChar(character);
}

} // namespace

template <class Kind> intrusive_ptr<Kind> Recording::GetLast(std::size_t fromEnd) const
{
    return mActions.size() > fromEnd
        ? dynamic_cast<Kind*>(mActions[mActions.size() - 1 - fromEnd].get())
        : nullptr;
}

DWORD Recording::GetInputTime(ui::OS_Event const& event)
{
    return event.GetMsg() ? static_cast<DWORD>(GetMessageTime()) : GetTickCount();
}

double Recording::GetElapsedTime(DWORD inputTime) const
{
    auto const late = GetTickCount() - inputTime; // in a busy program
    return std::max(utility::CurrentTime() - mStartTime - late * 0.001, 0.0);
}

void Recording::Append(Action* action)
{
    action->SetTimestamp(GetElapsedTime(static_cast<DWORD>(GetMessageTime())));
    mActions.push_back(action);
}

void Recording::NoteInput(ui::UI_Node* node, DWORD inputTime)
{
    mLastInputTime = inputTime;
    if (node) // else it is a popup menu's, for the window where people opened that
        mLastInputWindow = node->UI_GetRootNode();
}

// Keys and buttons

void Recording::RecordKey(ui::UI_Node* focus, ui::KeyboardEvent const& event)
{
    constexpr short kHandledByInputMethod = 0xE5; // its text follows
    constexpr wchar_t kDelete = 0x7F;
    constexpr LPARAM kScanCode = 0xFF << 16;

    if (!focus || ui::FindSystemWindow(focus) || event.GetOSCode() == kHandledByInputMethod)
        return;
    KeyP const action(new KeyboardAction);
    DWORD const inputTime = GetInputTime(event.GetOSEvent());
    action->RecordInto(GetElapsedTime(inputTime), HoldNode(*focus), event);
    if (!IsAlt(*action)) // it may come up only because the desktop takes Alt and F4
        NoteInput(focus, inputTime);
    bool const hasNumber =
        KeyboardAction::GetSerializeableKeyboardCodeFromOSKeyboardCode(action->GetKeyboardCode())
        != 0;
    // A host may post keys without it, and their characters have none, either.
    bool const isPosted = (event.GetOSEvent().GetLParam() & kScanCode) == 0;
    bool const isSent = !event.GetOSEvent().GetMsg(); // its character follows at once, if any

    if (event.IsActionKeyUp()) {
        if (isSent)
            mPostedCharacters = 0;
        if (KeyP const press = PopHeld(mHeldKeys, *action))
            Release(press, action);
    } else if (event.IsActionKeyDown() && event.IsRepeat() && IsAlt(*action)) {
        return; // which says nothing
    } else if (event.IsActionKeyDown() && hasNumber) {
        KeyP const press = PopHeld(mHeldKeys, *action);
        if (press && !event.IsRepeat())
            ReleaseUnseen(press);
        ReleaseUnseen(event.GetModKey()); // before, since a key that a host posts is not held
        NoteCharacter(*action, event);
        mHeldKeys.push_back(action);
        PressUnseen(event.GetModKey(), action->GetTimestamp());
        mActions.push_back(action);
        bool const types = event.GetCharacter(0) != 0 || (isSent && !IsModifier(*action));
        mPostedCharacters = isPosted ? mPostedCharacters + types : 0;
    } else if (event.IsActionKeyChar() && isPosted && mPostedCharacters > 0) {
        --mPostedCharacters;
    } else if (event.IsActionKeyChar() && !hasNumber && event.GetCharacter(0) >= L' '
        && event.GetCharacter(0) != kDelete) {
        action->SetActionType(KeyboardAction::kTypeChar); // no key that scripts know has typed it
        action->SetKeyboardChar(event.GetCharacter(0));
        mActions.push_back(action);
    }
}

void Recording::RecordMouse(ui::UI_Node& node, ui::MouseEvent const& event)
{
    auto const type = MouseAction::ZyluiMouseActionToAutomationMouseAction(event.GetAction());
    if (type == MouseAction::kNoMouseAction || ui::FindSystemWindow(&node)
        || (type == MouseAction::kMouseMove && !DoMovesCount(node)))
        return;
    ClickP const action(new MouseAction);
    DWORD const inputTime = GetInputTime(event.GetOSEvent());
    action->RecordInto(GetElapsedTime(inputTime), HoldNode(node), event);
    NoteInput(&node, inputTime);

    bool const isButton = type == MouseAction::kMouseDown || type == MouseAction::kMouseUp;
    ClickP const press = isButton ? PopHeld(mHeldButtons, *action) : nullptr;
    if (press && type == MouseAction::kMouseDown)
        ReleaseUnseen(press);
    ReleaseUnseen(event.GetModKey(), type == MouseAction::kMouseMove ? event.GetButton() : 0);
    PressUnseen(event.GetModKey(), action->GetTimestamp());
    if (type == MouseAction::kMouseUp) {
        if (press)
            Release(press, action);
        return;
    }
    if (type == MouseAction::kMouseMove) {
        auto const last = GetLast<MouseAction>();
        bool const rests =
            last && last->GetGlobalRecordedLocation() == action->GetGlobalRecordedLocation();
        bool const trembles = last && last->GetActionType() == MouseAction::kMouseDown
            && IsAt(*last, *action, kJitter);
        if (!rests && !trembles)
            mActions.push_back(action);
        return;
    }
    if (type == MouseAction::kMouseDown)
        mHeldButtons.push_back(action);
    mActions.push_back(action);
}

// A quick press and its release become one action, and quick clicks one with a count. A click keeps
// the time of its press, by which the system tells double clicks.

void Recording::Release(KeyP const& press, KeyP const& release)
{
    if (press != mActions.back() || !IsSoonAfter(*press, *release)
        || !(press->GetNodeIdentifier() == release->GetNodeIdentifier())) {
        mActions.push_back(release);
        return;
    }
    press->SetActionType(KeyboardAction::kKeyStroke);
    press->SetTimestamp(release->GetTimestamp());
}

void Recording::Release(ClickP const& press, ClickP const& release)
{
    // A button that is held for longer may repeat what it does.
    double const time = release->GetTimestamp() - press->GetTimestamp();
    if (press != mActions.back() || time > controls::UI_Button::GetDefaultButtonRepeatDelay()
        || !FollowsQuickly(*press, *release, kClickWay)) {
        mActions.push_back(release);
        return;
    }
    press->SetActionType(MouseAction::kMouseClick);
    press->SetNumClicks(1);
    // Under a pointer that stood still, the press has moved the node, such as a row at the edge.
    if (press->GetGlobalRecordedLocation() != release->GetGlobalRecordedLocation())
        press->SetLocation(release->GetLocation());
    auto const clickBefore = GetLast<MouseAction>(1);
    if (clickBefore && clickBefore->GetActionType() == MouseAction::kMouseClick
        && FollowsQuickly(*clickBefore, *press, kJitter)) {
        clickBefore->SetNumClicks(clickBefore->GetNumClicks() + 1);
        clickBefore->SetTimestamp(press->GetTimestamp()); // a third one has as long to follow
        mActions.pop_back();
    }
}

// What people press or let go of in a menu, in a dialog of the system or in another program

void Recording::ReleaseUnseen(KeyP const& press)
{
    KeyP const release(new KeyboardAction(*press));
    release->SetActionType(KeyboardAction::kKeyUp);
    Release(press, release);
}

void Recording::ReleaseUnseen(ClickP const& press)
{
    ClickP const release(new MouseAction(*press));
    release->SetActionType(MouseAction::kMouseUp);
    Release(press, release);
}

void Recording::PressUnseen(Flags<unsigned char> modifiers, double time)
{
    for (Modifier const& modifier : kModifiers) {
        short const key = modifier.key;
        bool const isKnown = std::any_of(mHeldKeys.begin(), mHeldKeys.end(),
            [&](KeyP const& press) { return std::abs(press->GetKeyboardCode()) == key; });
        if (isKnown || !IsHeld(key, modifiers))
            continue;
        KeyP const press(new KeyboardAction(KeyboardAction::kKeyDown, key));
        press->SetTimestamp(time);
        mHeldKeys.push_back(press);
        mActions.push_back(press);
    }
}

void Recording::ReleaseUnseen(Flags<unsigned char> modifiers, int buttons)
{
    auto const release = [this](auto& held, auto const& isHeld) {
        for (auto i = held.size(); i-- > 0;) {
            if (!isHeld(*held[i]))
                ReleaseUnseen(PopHeld(held, *held[i]));
        }
    };
    buttons |= utility::GetRecentEventMouseButtonState();
    release(
        mHeldButtons, [&](MouseAction const& press) { return (buttons & press.GetButton()) != 0; });
    release(mHeldKeys,
        [&](KeyboardAction const& press) { return IsHeld(press.GetKeyboardCode(), modifiers); });
}

// What comes of menus, frames and dialogs of the system

void Recording::RecordWindowMessage(
    ui::OS_Window& window, UINT message, WPARAM wParam, LPARAM lParam)
{
    constexpr WPARAM kCommand = 0xFFF0; // the system uses the bits below
    constexpr LONG kAtOnce = 30; // milliseconds, in which nobody chooses from a menu

    if (ui::FindSystemWindow(&window))
        return;
    // A button, a key or a choice may send what the menus of a window send, or close it as Alt and
    // F4 do, and does so again by itself. What is sent at once has the time of the input, however
    // long the work before it takes.
    auto const sinceInput = static_cast<DWORD>(GetMessageTime()) - mLastInputTime.value_or(0);
    bool const isOwnWork = mLastInputTime && static_cast<LONG>(sinceInput) < kAtOnce;
    if (message == WM_COMMAND && HIWORD(wParam) == 0 && !lParam && !isOwnWork)
        RecordMenuBar(HoldNode(window), LOWORD(wParam));
    else if (message == WM_SYSCOMMAND && (wParam & kCommand) == SC_KEYMENU)
        ForgetMenuKeys();
    else if (message == WM_CLOSE && !(isOwnWork && &window == mLastInputWindow))
        AppendMenuAction(new CloseWindowAction, HoldNode(window), {});
}

// The keys that led into the menus of a window: a choice from there plays by keys of its own.
void Recording::ForgetMenuKeys()
{
    mLastInputTime.reset();
    auto const toKey = [](intrusive_ptr<Action> const& action) {
        return dynamic_cast<KeyboardAction const*>(action.get());
    };
    bool const isHeld = std::any_of(mHeldKeys.begin(), mHeldKeys.end(),
        [](KeyP const& press) { return IsMenuKey(press.get()); });
    auto const last = std::find_if(mActions.rbegin(), mActions.rend(), toKey);
    if (!isHeld && (last == mActions.rend() || !IsMenuKey(toKey(*last))))
        return; // no key did it

    auto const press = std::find_if(last, mActions.rend(), [&](auto const& action) {
        auto const* const key = toKey(action);
        return IsMenuKey(key) && key->GetActionType() != KeyboardAction::kKeyUp;
    });
    for (auto place = press.base() - (press != mActions.rend()); place != mActions.end();) {
        auto const* const key = toKey(*place);
        if (key)
            PopHeld(mHeldKeys, *key);
        place = key ? mActions.erase(place) : place + 1;
    }
}

void Recording::RecordMenuBar(intrusive_ptr<ui::OS_Window> const& window, ULong32 command)
{
    HMENU const bar = window->GetPlatformMenu();
    MultiMenuItemId item;
    if (!bar
        || !GetMultiMenuItemIdForCommand(
            item, *utility::CreateOSMenuFromPlatformMenu(bar), command))
        return;
    AppendMenuAction(new MenuItemAction, window, item);
}

void Recording::RecordPopupMenu(utility::OS_Menu const& menu, ULong32 command)
{
    if (ui::FindSystemWindow(GetActiveWindow()))
        return;
    MultiMenuItemId item; // none closes the menu
    if (command) // by the texts that its menu has when it is open, whatever the host's object says
        GetMultiMenuItemIdForCommand(
            item, *utility::CreateOSMenuFromPlatformMenu(utility::GetPlatformMenu(menu)), command);
    AppendMenuAction(new ContextMenuItemAction, nullptr, item);
}

void Recording::AppendMenuAction(
    MenuAction* action, intrusive_ptr<ui::UI_Node> const& node, MultiMenuItemId const& item)
{
    ReleaseUnseen();
    auto const inputTime = static_cast<DWORD>(GetMessageTime());
    action->RecordInto(GetElapsedTime(inputTime), node, item);
    mActions.push_back(action);
    NoteInput(node.get(), inputTime);
}

// Keys do the same as that menu.
void Recording::RecordEditMenu(UINT command)
{
    if (ui::FindSystemWindow(GetActiveWindow()))
        return;
    AppendMenuAction(new ContextMenuItemAction, nullptr, {}); // closes it
    struct {
        UINT command;
        short key;
    } const keys[] = {
        {EM_UNDO, 'Z'}, {WM_CUT, 'X'}, {WM_COPY, 'C'}, {WM_PASTE, 'V'}, {EM_SETSEL, 'A'}};
    for (auto const& each : keys) {
        if (each.command == command)
            AppendWithControl(each.key);
    }
    if (command == WM_CLEAR)
        Append(new KeyboardAction(KeyboardAction::kKeyStroke, -VK_DELETE));
}

void Recording::AppendWithControl(short key)
{
    Append(new KeyboardAction(KeyboardAction::kKeyDown, VK_CONTROL));
    Append(new KeyboardAction(KeyboardAction::kKeyStroke, key));
    Append(new KeyboardAction(KeyboardAction::kKeyUp, VK_CONTROL));
}

void Recording::RecordDialogAnswer(UTF16String const& answer)
{
    ReleaseUnseen();
    if (answer.empty())
        return Append(new KeyboardAction(KeyboardAction::kKeyStroke, VK_ESCAPE));
    AppendWithControl('A'); // in place of the whole text
    for (wchar_t const character : answer) {
        auto* const typed = new KeyboardAction(KeyboardAction::kTypeChar, 0);
        typed->SetKeyboardChar(character);
        Append(typed);
    }
    Append(new KeyboardAction(KeyboardAction::kKeyStroke, VK_RETURN));
}

} // namespace zylui::automateui
