#pragma once

#include "zylcore/text/Streams.h"
#include "zylui/archives/UI_NodeArchive.h"
#include "zylui/lists/UI_MultiColumnTreeRow.h"

#include <deque>
#include <optional>

namespace zylui::controls {
class UI_ControlChangedMessage;
class UI_MultiColumnTree;
class UI_TextButton;
class UI_TextEdit;
} // namespace zylui::controls

namespace zylui::sharedui {

class CodeProfilerConsoleView;
using zylcore::UTF16OutputStream;

// Looks into the running program: what it writes to the debug stream and traces, commands to type,
// the volumes of the traces and the debug keys to change, and what its profiler has measured.
//
//     boost::intrusive_ptr<ConsoleView> const console(new ConsoleView(supplier));
//     console->ShowView(ConsoleView::kViewStateConsole);
//
// There is one at a time; a second one is an error. Other threads write at any time, also while it
// opens and closes.
class ZYLUI_API ConsoleView : public ui::UI_SubView {
public:
    enum ViewState : int {
        kViewStateTraceCategories = 0,
        kViewStateConsole = 1,
        kViewStateDebugKeys = 2,
        kViewStateTraceCategoriesWithLog = 3,
        kViewStateOutputOnly = 4,
        kViewStateProfiler = 5,
    };

    static Long32 kMaxLineCount; // a longer output begins anew; counts the pieces written

    explicit ConsoleView(drawbot::SupplierInterface const* supplier);
    ~ConsoleView() override;

    static ConsoleView* GetInstance(); // null without one

    ViewState GetVisibleView() const { return mViewState; }
    void ShowView(ViewState state);
    void ShowConsoleControls(bool show); // besides the output

    UTF16String GetOutput() const; // with all that was written until now
    void ClearOutput();

    // This thread's way into the console alone. What is written shows with the next flush.
    UTF16OutputStream& Out();
    void PostBuffer(UTF8String const& piece); // from any thread

    // As if people had typed it. Commands may close the console.
    void ProcessCommand(UTF16String const& line);
    void ExecuteBatchFile(UTF16String const& path); // a command in each line
    void OpenLog(UTF16String const& path);
    void CloseLog();
    void Echo(UTF16String const& argument); // "on" or "off" for traces; empty asks
    void GotoPreviousCommand();
    void GotoNextCommand();

    // UI_Node
    bool UI_WantsKeyboardFocus() const override { return true; }
    void UI_FocusChanged(ui::FocusChangeReason reason) override;

protected:
    // UI_Node
    void UI_SizeChanged(RectT<float> const& bounds) override;

    virtual void InitControls();

    boost::intrusive_ptr<ui::UI_Node> GetNodeForID(UTF8String const& id) const; // of the archive
    boost::intrusive_ptr<ui::UI_Node> CreateCustomNodes(UTF16String const& className);
    void ClearButtonChanged(controls::UI_ControlChangedMessage* message);
    void HelpButtonChanged(controls::UI_ControlChangedMessage* message);
    void RegisterLocalCommands();
    void UnregisterLocalCommands();

    // For the echo of what is traced. Hosts' handlers go on hearing it.
    void InstallTraceHandler();
    void RemoveTraceHandler();
    bool IsTraceHandlerInstalled() const;
    bool IsEchoEnabled() const { return IsTraceHandlerInstalled(); }

private:
    friend class ConsoleOutput;

    void DisplayBuffer();
    void EmptyOutput_();
    void ShowCommand_(std::size_t position); // of the history; an empty one behind the newest
    void LayOut_(RectT<float> const& bounds);
    void PlaceOutput_();
    void RebuildTreeView();
    void OnTreeViewRowVisibilityChanged(controls::TreeRowP row);
    float MeasureKeys_() const;
    bool ShowsDebugKeys_() const { return mViewState == kViewStateDebugKeys; }

    Connections mHeard;
    ui::NamedNodeMap mNodes; // by the identifiers of the archive
    boost::intrusive_ptr<ui::UI_SubView> mPanel; // made from it
    controls::UI_TextEdit* mCommandLine = nullptr; // in the panel, like the output
    controls::UI_TextEdit* mOutput = nullptr;
    std::optional<RectT<float>> mOutputMargins; // that it has again when it shares the panel
    Long32 mDisplayedMessages = 0;
    std::deque<UTF16String> mHistory; // of the commands, the oldest first
    std::size_t mHistoryPosition = 0;
    boost::intrusive_ptr<controls::UI_TextButton> mLogButton;
    boost::intrusive_ptr<controls::UI_MultiColumnTree> mTree;
    boost::intrusive_ptr<CodeProfilerConsoleView> mProfilerView;
    std::map<controls::TreeRowP, UTF8String> mRowKeys;
    float mKeysWidth = 0; // of the longest one
    ViewState mViewState = kViewStateConsole;
};

// Ends a line and shows it.
ZYLUI_API UTF16OutputStream& EndLine(UTF16OutputStream& out);

} // namespace zylui::sharedui
