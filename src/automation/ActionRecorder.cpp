#include "zylui/automation/ActionRecorder.h"

#include "Recording.h"
#include "zylcore/files/Paths.h"
#include "zylcore/objects/ScAtEnd.h"
#include "zylui/automation/ActionSerializer.h"
#include "zylui/ui/OS_Window.h"

namespace zylui::automateui {

using boost::intrusive_ptr;

ActionRecorder::ActionRecorder() = default;
ActionRecorder::~ActionRecorder() = default;

// Never destroyed, since hosts may ask it while the program ends.
ActionRecorder& ActionRecorder::GetInstance()
{
    static auto& instance = *new ActionRecorder;
    return instance;
}

void ActionRecorder::ShutDown()
{
    if (IsRecording())
        EndRecording(/*discard=*/true);
}

void ActionRecorder::StartRecording(UTF16String const& path)
{
    if (IsRecording())
        EndRecording(/*discard=*/false);
    zylcore::filesupport::RemoveFile(path);
    mPath = path;
    mRecording = std::make_unique<Recording>();
    ui::inputHooks.watcher = mRecording.get();
    mChangedFunctions.Tell();
}

void ActionRecorder::EndRecording(bool discard)
{
    auto const recording = std::exchange(mRecording, nullptr);
    ui::inputHooks.watcher = nullptr;
    zylcore::utility::ScAtEnd const tell([this] { mChangedFunctions.Tell(); }); // who may read it
    if (recording && !discard)
        ActionSerializer().Serialize(recording->GetActions(), mPath);
}

void ActionRecorder::RecordKeyboardEvent(
    intrusive_ptr<ui::UI_Node> focus, ui::KeyboardEvent const& event)
{
    if (mRecording)
        mRecording->RecordKey(focus.get(), event);
}

void ActionRecorder::RecordMouseEvent(intrusive_ptr<ui::UI_Node> node, ui::MouseEvent const& event)
{
    if (mRecording && node)
        mRecording->RecordMouse(*node, event);
}

void ActionRecorder::RecordMenuItemEvent(
    intrusive_ptr<ui::OS_Window> window, ULong32 const& command)
{
    if (mRecording && window)
        mRecording->RecordMenuBar(window, command);
}

void ActionRecorder::RecordContextMenuItemEvent(
    utility::OS_Menu const& menu, ULong32 const& command)
{
    if (mRecording)
        mRecording->RecordPopupMenu(menu, command);
}

} // namespace zylui::automateui
