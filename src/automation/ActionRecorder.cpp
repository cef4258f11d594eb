#include "zylui/automation/ActionRecorder.h"

#include "HoldNode.h"
#include "ui/InputHooks.h"
#include "zylcore/files/Paths.h"
#include "zylui/automation/ActionSerializer.h"
#include "zylui/automation/KeyboardAction.h"
#include "zylui/automation/MenuAction.h"
#include "zylui/automation/MouseAction.h"
#include "zylui/ui/OS_Window.h"
#include "zylui/ui/UI_NodeManager.h"

#include <algorithm>

namespace zylui::automateui {

using boost::intrusive_ptr;
using ui::inputHooks;

namespace {

constexpr double kClickTime = 0.5; // seconds, which are too long already
constexpr float kClickWay = 3;
constexpr float kJitter = 1;

struct RecorderState {
    std::unique_ptr<ActionRecorder> instance;
    bool isRecording = false;
    bool recordsAllMovements = false;
    zylcore::utility::SharedFunctions<ActionRecorder::ChangedFunction> changedFunctions;
};

// Never destroyed, since hosts may ask it while the program ends.
RecorderState& GetRecorderState()
{
    static auto& state = *new RecorderState;
    return state;
}

void Watch(bool watch)
{
    if (!watch) {
        inputHooks.mouse = nullptr;
        inputHooks.keyboard = nullptr;
        inputHooks.menuBar = nullptr;
        inputHooks.popupMenu = nullptr;
        return;
    }
    inputHooks.mouse = [](ui::UI_Node& node, ui::MouseEvent const& event) {
        ActionRecorder::GetInstance().RecordMouseEvent(HoldNode(node), event);
    };
    inputHooks.keyboard = [](ui::UI_Node* focus, ui::KeyboardEvent const& event) {
        ActionRecorder::GetInstance().RecordKeyboardEvent(
            focus ? HoldNode(*focus) : nullptr, event);
    };
    inputHooks.menuBar = [](ui::OS_Window& window, ULong32 command) {
        ActionRecorder::GetInstance().RecordMenuItemEvent(HoldNode(window), command);
    };
    inputHooks.popupMenu = [](utility::OS_Menu const& menu, ULong32 command) {
        ActionRecorder::GetInstance().RecordContextMenuItemEvent(menu, command);
    };
}

bool IsDragged()
{
    ui::UI_NodeManager const* const manager = ui::UI_NodeManager::GetConst();
    return (manager && manager->HasInputCapture()) || GetCapture();
}

bool IsSoonAfter(Action const& first, Action const& second)
{
    return first.GetTimestamp() + kClickTime > second.GetTimestamp();
}

// With the same button, on the same node and nearly at the same place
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

} // namespace

ActionRecorder::~ActionRecorder() = default;

ActionRecorder& ActionRecorder::GetInstance()
{
    RecorderState& state = GetRecorderState();
    if (!state.instance)
        state.instance.reset(new ActionRecorder);
    return *state.instance;
}

void ActionRecorder::ShutDown()
{
    if (IsRecording())
        EndRecording(/*discard=*/true);
    if (!IsRecording()) // nobody has begun the next one
        GetRecorderState().instance.reset();
}

void ActionRecorder::NotifyWhenChanged(ChangedFunction function)
{
    GetRecorderState().changedFunctions.Add(function);
}

bool ActionRecorder::IsRecording()
{
    return GetRecorderState().isRecording;
}

void ActionRecorder::SetRecordingAllMouseMovements(bool all)
{
    GetRecorderState().recordsAllMovements = all;
}

bool ActionRecorder::IsRecordingAllMouseMovements()
{
    return GetRecorderState().recordsAllMovements;
}

void ActionRecorder::StartRecording(UTF16String const& path)
{
    if (IsRecording())
        EndRecording(/*discard=*/false);
    zylcore::filesupport::RemoveFile(path);
    ActionRecorder& recorder = GetInstance(); // who heard of the end may have shut this one down
    recorder.mPath = path;
    recorder.mStartTime = utility::CurrentTime();
    GetRecorderState().isRecording = true;
    Watch(true);
    GetRecorderState().changedFunctions.Tell();
}

void ActionRecorder::EndRecording(bool discard)
{
    bool const writes = IsRecording() && !discard;
    auto const actions = std::exchange(mActions, {});
    UTF16String const path = mPath;
    GetRecorderState().isRecording = false;
    Watch(false);
    try {
        if (writes)
            ActionSerializer().Serialize(actions, path);
    } catch (...) {
        GetRecorderState().changedFunctions.Tell();
        throw;
    }
    GetRecorderState().changedFunctions.Tell(); // who may read the script
}

double ActionRecorder::GetElapsedTime() const
{
    return utility::CurrentTime() - mStartTime;
}

template <class Kind> intrusive_ptr<Kind> ActionRecorder::GetLast(std::size_t fromEnd) const
{
    return mActions.size() > fromEnd
        ? dynamic_cast<Kind*>(mActions[mActions.size() - 1 - fromEnd].get())
        : nullptr;
}

void ActionRecorder::RecordKeyboardEvent(
    intrusive_ptr<ui::UI_Node> focus, ui::KeyboardEvent const& event)
{
    if (!IsRecording() || !focus || (!event.IsActionKeyDown() && !event.IsActionKeyUp()))
        return;
    intrusive_ptr<KeyboardAction> const action(new KeyboardAction);
    action->RecordInto(GetElapsedTime(), focus, event);

    auto const press = GetLast<KeyboardAction>();
    if (press && action->GetActionType() == KeyboardAction::kKeyUp
        && press->GetActionType() == KeyboardAction::kKeyDown
        && press->GetKeyboardCode() == action->GetKeyboardCode() && IsSoonAfter(*press, *action)
        && press->GetNodeIdentifier() == action->GetNodeIdentifier()) {
        press->SetActionType(KeyboardAction::kKeyStroke);
        press->SetTimestamp(action->GetTimestamp());
        return;
    }
    // A press that nobody saw has closed a menu or another window of the system.
    if (action->GetActionType() == KeyboardAction::kKeyUp && action->GetKeyboardCode() == VK_ESCAPE
        && !IsHeld(VK_ESCAPE))
        action->SetActionType(KeyboardAction::kKeyStroke);
    mActions.push_back(action);
}

bool ActionRecorder::IsHeld(short key) const
{
    auto const isOfKey = [key](intrusive_ptr<Action> const& action) {
        auto const* const ofKey = dynamic_cast<KeyboardAction const*>(action.get());
        return ofKey && ofKey->GetKeyboardCode() == key;
    };
    auto const last = std::find_if(mActions.rbegin(), mActions.rend(), isOfKey);
    return last != mActions.rend()
        && static_cast<KeyboardAction const&>(**last).GetActionType() == KeyboardAction::kKeyDown;
}

void ActionRecorder::RecordMouseEvent(intrusive_ptr<ui::UI_Node> node, ui::MouseEvent const& event)
{
    auto const type = MouseAction::ZyluiMouseActionToAutomationMouseAction(event.GetAction());
    if (!IsRecording() || !node || type == MouseAction::kNoMouseAction
        || (type == MouseAction::kMouseMove && !IsRecordingAllMouseMovements() && !IsDragged()))
        return;
    intrusive_ptr<MouseAction> const action(new MouseAction);
    action->RecordInto(GetElapsedTime(), node, event);

    auto const press = GetLast<MouseAction>();
    bool const isPressed = press && press->GetActionType() == MouseAction::kMouseDown;
    if (isPressed && type == MouseAction::kMouseMove && IsAt(*press, *action, kJitter))
        return;
    if (!isPressed || type != MouseAction::kMouseUp
        || !FollowsQuickly(*press, *action, kClickWay)) {
        mActions.push_back(action);
        return;
    }

    press->SetActionType(MouseAction::kMouseClick);
    press->SetNumClicks(1);
    // Under a pointer that stood still, the press has moved the node, such as a row at the edge.
    if (press->GetGlobalRecordedLocation() != action->GetGlobalRecordedLocation())
        press->SetLocation(action->GetLocation());
    press->SetTimestamp(action->GetTimestamp());
    auto const clickBefore = GetLast<MouseAction>(1);
    if (clickBefore && clickBefore->GetActionType() == MouseAction::kMouseClick
        && FollowsQuickly(*clickBefore, *press, kJitter)) {
        clickBefore->SetNumClicks(clickBefore->GetNumClicks() + 1);
        clickBefore->SetTimestamp(press->GetTimestamp()); // a third one has as long to follow
        mActions.pop_back();
    }
}

void ActionRecorder::RecordMenuItemEvent(
    intrusive_ptr<ui::OS_Window> window, ULong32 const& command)
{
    HMENU const bar = IsRecording() && window ? window->GetPlatformMenu() : nullptr;
    MultiMenuItemId item;
    if (!bar
        || !GetMultiMenuItemIdForCommand(
            item, *utility::CreateOSMenuFromPlatformMenu(bar), command))
        return;
    intrusive_ptr<MenuItemAction> const action(new MenuItemAction);
    action->RecordInto(GetElapsedTime(), window, item);
    mActions.push_back(action);
}

void ActionRecorder::RecordContextMenuItemEvent(
    utility::OS_Menu const& menu, ULong32 const& command)
{
    MultiMenuItemId item;
    if (!IsRecording() || !GetMultiMenuItemIdForCommand(item, menu, command))
        return;
    intrusive_ptr<ContextMenuItemAction> const action(new ContextMenuItemAction);
    action->RecordInto(GetElapsedTime(), nullptr, item);

    // The menu has used up the release of the press that opened it.
    auto const press = GetLast<MouseAction>();
    if (press && press->GetActionType() == MouseAction::kMouseDown) {
        press->SetActionType(MouseAction::kMouseClick);
        press->SetNumClicks(1);
    }
    mActions.push_back(action);
}

} // namespace zylui::automateui
