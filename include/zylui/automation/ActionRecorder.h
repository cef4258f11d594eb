#pragma once

#include "zylcore/objects/SharedFunctions.h"
#include "zylui/Export.h"
#include "zylui/Types.h"

#include <boost/function.hpp>
#include <boost/intrusive_ptr.hpp>
#include <boost/noncopyable.hpp>
#include <boost/shared_ptr.hpp>

#include <memory>

namespace zylui::ui {
class KeyboardEvent;
class MouseEvent;
class OS_Window;
class UI_Node;
} // namespace zylui::ui

namespace zylui::utility {
class OS_Menu;
}

namespace zylui::automateui {

class Recording;

// Writes down what people do in the windows of this program, for ActionPlayer:
//
//     ActionRecorder::GetInstance().StartRecording(path);
//     ActionRecorder::GetInstance().EndRecording(/*discard=*/false); // when they have done it
//
// Whatever people type stands in the script in the clear, passwords too. So does the click that
// ends the recording: a button that both starts and ends one would start it when the script plays.
//
// A script plays to the same end where it finds the program as it was: its windows as large and
// laid out alike, the same items in lists and menus, the same files, and no other program in front.
// Texts are also the same with another keyboard; commands are given by the keys, wherever these are
// on it.
// It knows nothing of what people do with the frames of windows, except closing them, and of
// dialogs of the system no more than the files chosen there. What repeats while a button is held,
// or scrolls during a drag, may come once more or less.
class ZYLUI_API ActionRecorder : private boost::noncopyable {
public:
    using ChangedFunction = boost::shared_ptr<boost::function<void()>>;

    virtual ~ActionRecorder();

    static ActionRecorder& GetInstance();
    void ShutDown(); // discards what is being recorded

    // Told of each start and of each end
    static void NotifyWhenChanged(ChangedFunction function)
    {
        GetInstance().mChangedFunctions.Add(function);
    }
    static bool IsRecording() { return GetInstance().mRecording != nullptr; }

    // Also outside of drags and menus
    static void SetRecordingAllMouseMovements(bool all) { GetInstance().mTakesAllMoves = all; }
    static bool IsRecordingAllMouseMovements() { return GetInstance().mTakesAllMoves; }

    // Removes a file that is there. A recording that runs is written first.
    void StartRecording(UTF16String const& path);

    // A script that can't be written is an error, but the recording has ended.
    void EndRecording(bool discard);

    // What the windows tell of while a recording runs. A popup menu that is closed without a choice
    // tells of command 0.
    void RecordKeyboardEvent(
        boost::intrusive_ptr<ui::UI_Node> focus, ui::KeyboardEvent const& event);
    void RecordMouseEvent(boost::intrusive_ptr<ui::UI_Node> node, ui::MouseEvent const& event);
    void RecordMenuItemEvent(boost::intrusive_ptr<ui::OS_Window> window, ULong32 const& command);
    void RecordContextMenuItemEvent(utility::OS_Menu const& menu, ULong32 const& command);

private:
    ActionRecorder();

    std::unique_ptr<Recording> mRecording; // null while none runs
    UTF16String mPath;
    bool mTakesAllMoves = false;
    zylcore::utility::SharedFunctions<ChangedFunction> mChangedFunctions;
};

} // namespace zylui::automateui
