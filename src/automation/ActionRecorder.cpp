#include "zylui/automation/ActionRecorder.h"

#include "Recording.h"
#include "zylcore/files/Paths.h"
#include "zylcore/objects/SharedFunctions.h"
#include "zylui/automation/ActionSerializer.h"
#include "zylui/ui/OS_Window.h"

namespace zylui::automateui {

using boost::intrusive_ptr;

namespace {

struct RecorderState {
    std::unique_ptr<ActionRecorder> instance;
    bool recordsAllMovements = false;
    zylcore::utility::SharedFunctions<ActionRecorder::ChangedFunction> changedFunctions;
};

// Never destroyed, since hosts may ask it while the program ends.
RecorderState& GetRecorderState()
{
    static auto& state = *new RecorderState;
    return state;
}

} // namespace

ActionRecorder::ActionRecorder() = default;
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
    RecorderState const& state = GetRecorderState();
    return state.instance && state.instance->mRecording;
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
    recorder.mRecording = std::make_unique<Recording>();
    ui::inputHooks.watcher = recorder.mRecording.get();
    GetRecorderState().changedFunctions.Tell();
}

void ActionRecorder::EndRecording(bool discard)
{
    auto const recording = std::exchange(mRecording, nullptr);
    UTF16String const path = mPath;
    ui::inputHooks.watcher = nullptr;
    try {
        if (recording && !discard)
            ActionSerializer().Serialize(recording->GetActions(), path);
    } catch (...) {
        GetRecorderState().changedFunctions.Tell();
        throw;
    }
    GetRecorderState().changedFunctions.Tell(); // who may read the script
}

void ActionRecorder::RecordKeyboardEvent(
    intrusive_ptr<ui::UI_Node> focus, ui::KeyboardEvent const& event)
{
    if (mRecording)
        mRecording->TakeKey(focus.get(), event);
}

void ActionRecorder::RecordMouseEvent(intrusive_ptr<ui::UI_Node> node, ui::MouseEvent const& event)
{
    if (mRecording && node)
        mRecording->TakeMouse(*node, event);
}

void ActionRecorder::RecordMenuItemEvent(
    intrusive_ptr<ui::OS_Window> window, ULong32 const& command)
{
    if (mRecording && window)
        mRecording->TakeMenuBar(window, command);
}

void ActionRecorder::RecordContextMenuItemEvent(
    utility::OS_Menu const& menu, ULong32 const& command)
{
    if (mRecording)
        mRecording->TakePopupMenu(menu, command);
}

} // namespace zylui::automateui
