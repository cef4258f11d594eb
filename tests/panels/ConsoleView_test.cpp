/*
 * Drives a console panel through a simulated desktop and checks what it shows and does. The
 * fixture opens a panel before each test; tests write to it, type, click or switch views, then
 * PopOutput() lets the window work, reads the output field and clears it, so that an expectation
 * covers just what came since the last call. The trace handler, the debug stream's buffer, the
 * registered commands and the debug database are shared by the whole process. Tests that install a
 * handler, a buffer or a command therefore take it out again before they end. A second panel
 * cannot be made while one is open, so Close() has to come before the next Open().
 */
#include "support/ControlTest.h"
#include "support/PictureFile.h"
#include "support/TemporaryFolder.h"
#include "zylcore/console/Console.h"
#include "zylcore/tracing/DebugDatabase.h"
#include "zylcore/tracing/DebugStream.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/lists/UI_MultiColumnTree.h"
#include "zylui/panels/ConsoleView.h"

#include <fstream>
#include <thread>

namespace zylui::sharedui {
namespace {

using zylcore::debug::DebugTrace;
using zylcore::utility::streams::Debug;

class ConsoleViewTest : public controls::ControlTest {
protected:
    // Each test body starts with an open panel that has already been laid out, so tests need not
    // call Open() unless they closed it.
    ConsoleViewTest() { Open(); }

    void Open()
    {
        console = Show(new ConsoleView(manager.GetOSDrawSupplier()), {0, 0, 400, 300});
        console->ShowView(ConsoleView::kViewStateConsole);
        desk.Run();
    }
    void Close()
    {
        // The window and the fixture both hold a reference. Both have to go before the panel can
        // be destroyed, which is why the pointer is reset as well.
        content->ChildRemove(console);
        console = nullptr;
    }

    // What people read
    UTF16String PopOutput()
    {
        // Posted text reaches the field while the window runs, so reading without this could miss
        // the latest pieces.
        desk.Run();
        // Reads the field itself and not GetOutput(), so the tests see what is displayed.
        UTF16String const output =
            console->ChildGet(0)->ChildGetAs<controls::UI_TextEdit>(0, false)->GetValue();
        console->ClearOutput();
        return output;
    }

    // At the command line, which has the focus
    void Enter(std::wstring const& command)
    {
        // Focus goes to the panel, which passes it on to its command line. Nothing here touches
        // the panel after Return, because a command may have closed it and left the pointer null.
        console->UI_GainKeyboardFocus(ui::kFocusRestored);
        desk.Type(command);
        desk.Press('\r');
    }

    // The first child of the panel holds the console view: its child 0 is the output field, its
    // child 2 the command line.
    controls::UI_TextEdit& GetCommandLine() const
    {
        return *console->ChildGet(0)->ChildGetAs<controls::UI_TextEdit>(2, false);
    }
    controls::UI_MultiColumnTree& GetTree() const
    {
        return *console->ChildGetAs<controls::UI_MultiColumnTree>(2, false);
    }
    // Column 0 holds the key and column 1 the value. There must be at least one visible row, since
    // front() of an empty list is undefined.
    boost::intrusive_ptr<ui::UI_SubView> GetFirstValue() const
    {
        return GetTree().GetVisibleRows().front()->GetCellView(1);
    }

    // Null between Close() and Open(). The helpers dereference it unchecked, so they must not be
    // called in between.
    boost::intrusive_ptr<ConsoleView> console;
};

TEST_F(ConsoleViewTest, ShowsEachPieceOnce)
{
    // Without a line end it takes the flush to hand the text on.
    Debug() << L"debug stream, " << std::flush;
    DebugTrace("trace, ");
    console->Out() << L"console" << EndLine;
    EXPECT_EQ(PopOutput(), L"debug stream, trace, console\r\n");

    // The length is given because a plain literal would end at the zero. The nine bytes are "a
    // zero", the zero, a comma and a blank; the zero is dropped and the rest is shown.
    DebugTrace(UTF8String("a zero\0, ", 9)); // hides nothing that follows
    DebugTrace("trace");
    EXPECT_EQ(PopOutput(), L"a zero, trace");

    // Echo takes its argument in any case and mutes traces only: the debug stream is still shown
    // below.
    console->Echo(L"OFF");
    // Discards the reply to the echo command, which would otherwise be part of the next
    // expectation.
    PopOutput();
    Debug() << L"debug stream" << std::flush;
    DebugTrace("trace");
    EXPECT_EQ(PopOutput(), L"debug stream");
}

// In slices, between which the window lives. Only of what nobody could read the first lines are
// left out.
TEST_F(ConsoleViewTest, ShowsManyLinesAtOnce)
{
    // The smaller count has to be kept whole, the larger one has to lose its beginning. In both
    // the end must be complete.
    for (int const lines : {10000, 500000}) {
        for (int i = 1; i <= lines; ++i)
            console->PostBuffer(std::to_string(i) + "\r\n");
        // For 10000 lines this is "9999", a line end and "10000", so the last two lines must
        // follow each other without a gap.
        UTF16String const last = std::to_wstring(lines - 1) + L"\r\n" + std::to_wstring(lines);
        UTF16String const output = PopOutput();
        EXPECT_EQ(output.substr(0, 3) == L"1\r\n", lines == 10000);
        EXPECT_THAT(output, testing::EndsWith(last + L"\r\n"));
    }
}

// What a host put on top since stays in the chain, and hears all the same.
TEST_F(ConsoleViewTest, LeavesOtherTraceHandlersInPlace)
{
    class Handler : public zylcore::debug::TraceHandler {
    public:
        void Trace(UTF8String const& text) override
        {
            heard += text;
            next->Trace(text);
        }
        UTF8String heard;
        // Read when the handler is constructed, so it is whatever was master just before this one
        // is installed.
        zylcore::debug::TraceHandler* const next = zylcore::debug::GetMasterTraceHandler();
    };
    // Static, so that it outlives the test body. It is constructed here, with the panel already
    // open, which puts it in front of whatever the panel installed.
    static Handler handler;
    zylcore::debug::InstallMasterTraceHandler(&handler);
    // Switching off, on and off again must neither remove the handler in front nor add the console
    // twice, which would show "tracetrace".
    for (wchar_t const* const echo : {L"off", L"on", L"off"}) {
        console->Echo(echo);
        PopOutput();
        DebugTrace("trace");
        // The comparison with a wstring compares the text; two bare pointers would compare
        // addresses.
        EXPECT_EQ(PopOutput(), echo == std::wstring(L"on") ? L"trace" : L"");
    }
    EXPECT_EQ(zylcore::debug::GetMasterTraceHandler(), &handler);
    // One "trace" per round, whether the echo was on or off.
    EXPECT_EQ(handler.heard, "tracetracetrace");
    // Takes the handler out of the chain by making its successor the master again.
    zylcore::debug::InstallMasterTraceHandler(handler.next);
}

// One that keeps all traces to itself
TEST_F(ConsoleViewTest, ComesBackInFrontOfAHostsTraceHandler)
{
    class Handler : public zylcore::debug::TraceHandler {
    public:
        void Trace(UTF8String const& text) override { heard += text; }
        UTF8String heard;
    };
    static Handler handler;
    zylcore::debug::InstallMasterTraceHandler(&handler);
    // The host's handler passes nothing on, so the console would stay deaf behind it. Turning the
    // echo on puts the console in front, and it still hands each trace to the host, as heard
    // shows.
    console->Echo(L"on");
    PopOutput();
    DebugTrace("trace");
    EXPECT_EQ(PopOutput(), L"trace");
    EXPECT_EQ(handler.heard, "trace");
    console->Echo(L"off");
    EXPECT_EQ(zylcore::debug::GetMasterTraceHandler(), &handler);

    // The echo was off when this panel closed, yet the new one shows traces at once: each panel
    // starts with the echo on and in front of the current master.
    Close();
    Open();
    DebugTrace("trace");
    EXPECT_EQ(PopOutput(), L"trace");
    Close();
    EXPECT_EQ(zylcore::debug::GetMasterTraceHandler(), &handler);
    zylcore::debug::RemoveMasterTraceHandler();
}

// A panel that closes may only take its own buffer away. If someone has replaced that since, the
// replacement has to stay.
TEST_F(ConsoleViewTest, LeavesAHostsBufferBehindTheDebugStream)
{
    std::wstringbuf buffer;
    auto* const before = zylcore::utility::SetStreamBuffer(&buffer);
    Close();
    Debug() << L"to the host" << std::flush;
    EXPECT_EQ(buffer.str(), L"to the host");
    // The buffer is a local variable, so the stream must let go of it before the test returns.
    zylcore::utility::SetStreamBuffer(before);
}

TEST_F(ConsoleViewTest, RunsWhatPeopleType)
{
    // Blanks around the command are ignored, and "maybe" arrives as the argument without the one
    // behind it.
    Enter(L"  con.echo maybe ");
    EXPECT_EQ(PopOutput(), L"Echo - invalid argument: maybe!\r\n");
    Enter(L"foo");
    EXPECT_EQ(PopOutput(), L"Command foo unknown!. Try 'con.help'.\r\n");
    // Only two commands were entered, so the third step up has nowhere to go and stays at the
    // oldest, which Return then runs.
    desk.Press(VK_UP);
    desk.Press(VK_UP);
    desk.Press(VK_UP);
    desk.Press('\r');
    EXPECT_EQ(PopOutput(), L"Echo - invalid argument: maybe!\r\n");
    // Up and down again ends at the empty line, and Return there does nothing.
    desk.Press(VK_UP);
    desk.Press(VK_DOWN);
    desk.Press('\r');
    EXPECT_EQ(PopOutput(), L"");
    Enter(L"con.help");
    EXPECT_THAT(PopOutput(),
        testing::AllOf(testing::StartsWith(L"Docs at http"),
            testing::HasSubstr(L"\r\n\r\ncon.clear - Clears the console output area.\r\n")));
}

// Their next key goes down before the last one comes up.
TEST_F(ConsoleViewTest, RunsWhatFluentHandsType)
{
    console->UI_GainKeyboardFocus(ui::kFocusRestored);
    desk.Type(L"con.ech");
    desk.Hold('O');
    // Return goes down while O is still held. The command must be "con.echo", complete with that
    // O.
    desk.Hold('\r');
    desk.Release('O');
    // C goes down before Return comes up and already belongs to the next command, which ends up as
    // "con.echo on".
    desk.Hold('C');
    desk.Release('\r');
    desk.Release('C');
    desk.Type(L"on.echo on");
    desk.Hold('\r');
    desk.Hold('\r'); // for so long that it repeats
    desk.Release('\r');
    EXPECT_EQ(PopOutput(), L"Echo is currently on!\r\nEcho is now on!\r\n");
    // The repeated Return left no empty entry in the history, so one step up finds the last real
    // command.
    desk.Press(VK_UP);
    EXPECT_EQ(GetCommandLine().GetValue(), L"con.echo on");
}

// The field would show the empty line behind it.
TEST_F(ConsoleViewTest, TakesAPastedLineWithoutItsEnd)
{
    console->UI_GainKeyboardFocus(ui::kFocusRestored);
    desk.Type(L" on");
    desk.Press(VK_HOME);
    desk.SetClipboardText(L"con.echo\r\n");
    desk.Press('V', {VK_CONTROL});
    desk.Type(L" ");
    // The pasted text goes in front of " on" and the caret stays behind it, so the typed blank
    // makes two. The line end is dropped and does not run the command.
    EXPECT_EQ(GetCommandLine().GetValue(), L"con.echo  on");
}

TEST_F(ConsoleViewTest, GoesOnAfterACommandThatFails)
{
    class Fail : public zylcore::console::Command {
    public:
        using Command::Command;
        void Execute(UTF16String const&, UTF16OutputStream&) override
        {
            throw std::runtime_error("no device");
        }
    };
    // The registry keeps a function that makes the command from its name and help text.
    zylcore::console::CommandRegistry::RegisterCommand(
        L"fail", L"", [](auto& name, auto& help) { return new Fail(name, help); });
    TemporaryFolder const folder;
    // The stream is a temporary, so the file is written and closed by the end of the statement,
    // before the batch is run.
    std::ofstream(folder.path / "Batch.txt") << "con.echo\nfail\ncon.echo\n";
    console->ExecuteBatchFile(folder / L"Batch.txt");
    // The line after the failing one still runs, and the message of the exception is shown.
    EXPECT_THAT(PopOutput(), testing::EndsWith(L"no device\r\nEcho is currently on!\r\n"));
    // A typed command that fails must leave the field empty and enter the history like one that
    // works.
    Enter(L"fail");
    EXPECT_EQ(GetCommandLine().GetValue(), L"");
    desk.Press(VK_UP);
    EXPECT_EQ(GetCommandLine().GetValue(), L"fail");
    zylcore::console::CommandRegistry::UnregisterCommand(L"fail");
}

TEST_F(ConsoleViewTest, RunsACommandThatIsSelected)
{
    console->UI_GainKeyboardFocus(ui::kFocusRestored);
    desk.Type(L"con.echo");
    // With everything selected, a typed character would replace the text. Return must run it
    // instead.
    desk.Press('A', {VK_CONTROL});
    desk.Press('\r');
    EXPECT_EQ(PopOutput(), L"Echo is currently on!\r\n");
}

TEST_F(ConsoleViewTest, TakesUpTypingAfterAnotherView)
{
    console->UI_GainKeyboardFocus(ui::kFocusRestored);
    desk.Type(L"con.");
    // Showing the current view again must lose neither the text, the focus nor the caret, as
    // "echo" is typed right behind "con.".
    console->ShowView(ConsoleView::kViewStateConsole); // which they see already
    desk.Type(L"echo");
    console->ShowView(ConsoleView::kViewStateProfiler);
    // The command line is out of sight here, so Return must not run the text waiting in it.
    desk.Press('\r');
    EXPECT_EQ(PopOutput(), L"");
    console->ShowView(ConsoleView::kViewStateConsole);
    // Coming back restores the focus too: there is no click or focus call before this Return.
    desk.Press('\r');
    EXPECT_EQ(PopOutput(), L"Echo is currently on!\r\n");
}

TEST_F(ConsoleViewTest, PeopleWhoComeBackGoOnWhereTheyWere)
{
    console->UI_GainKeyboardFocus(ui::kFocusRestored);
    desk.Type(L"con.o");
    // The caret is now before the "o", so "ech" completes "con.echo" only if switching away and
    // back keeps its place.
    desk.Press(VK_LEFT);
    desk.SwitchAway();
    desk.SwitchBack();
    desk.Type(L"ech");
    EXPECT_EQ(GetCommandLine().GetValue(), L"con.echo");

    console->Out() << L"Frame 12 is missing." << std::flush;
    desk.Run();
    Click(*console->ChildGet(0)->ChildGet(0), {30, 8});
    desk.Press('A', {VK_CONTROL});
    desk.SwitchAway();
    desk.SwitchBack();
    // Copies the whole line only if both the focus and the selection in the output field survived
    // the switch.
    desk.Press('C', {VK_CONTROL});
    EXPECT_EQ(desk.GetClipboardText(), L"Frame 12 is missing.");
}

TEST_F(ConsoleViewTest, PeopleAddToACommandThatTheyBringBack)
{
    Enter(L"con.echo");
    PopOutput();
    // The caret has to be at the end of the recalled command, so that " off" is added to it.
    desk.Press(VK_UP);
    desk.Type(L" off");
    desk.Press('\r');
    EXPECT_EQ(PopOutput(), L"Echo is now off!\r\n");
}

// Such as one that closed a message box
TEST_F(ConsoleViewTest, IgnoresAReturnThatWasPressedElsewhere)
{
    console->UI_GainKeyboardFocus(ui::kFocusRestored);
    desk.Type(L"con.echo");
    Show(new controls::UI_TextEdit, {0, 280, 100, 20})->UI_GainKeyboardFocus(ui::kFocusRestored);
    desk.Hold('\r');
    // The focus changes while Return is down, so the command line sees only the release. That
    // alone must not run what is typed there.
    console->UI_GainKeyboardFocus(ui::kFocusRestored);
    desk.Release('\r');
    EXPECT_EQ(PopOutput(), L"");
    // The text is still in the hidden command line, and Return in this view must not reach it.
    console->ShowView(ConsoleView::kViewStateDebugKeys);
    console->UI_GainKeyboardFocus(ui::kFocusRestored);
    desk.Press('\r');
    EXPECT_EQ(PopOutput(), L"");
}

TEST_F(ConsoleViewTest, TheOutputCanBeCopied)
{
    console->Out() << L"Frame 12 is missing." << std::flush;
    desk.Run();
    Click(*console->ChildGet(0)->ChildGet(0), {30, 8});
    desk.Press('A', {VK_CONTROL});
    desk.Press('C', {VK_CONTROL});
    EXPECT_EQ(desk.GetClipboardText(), L"Frame 12 is missing.");
}

TEST_F(ConsoleViewTest, RunsBatchFiles)
{
    TemporaryFolder const folder;
    UTF16String const path = folder / L"Batch.txt";
    // Binary mode keeps each "\r\n" as written; text mode on Windows would turn it into "\r\r\n".
    // The blank first line must not count as a command.
    std::ofstream(std::filesystem::u8path(zylcore::utility::UTF16to8(path)), std::ios::binary)
        << "\r\ncon.echo\r\ncon.run " << zylcore::utility::UTF16to8(path) << "\r\n";
    console->ExecuteBatchFile(path);
    UTF16String const output = PopOutput();
    std::size_t runs = 0;
    for (auto at = output.find(L"Echo is currently on!"); at != UTF16String::npos;
         at = output.find(L"Echo is currently on!", at + 1))
        ++runs;
    // The file runs itself through con.run. Nesting ends after ten runs with a message, where it
    // would otherwise go on until the stack overflows.
    EXPECT_EQ(runs, 10u);
    EXPECT_THAT(output, testing::HasSubstr(L"not run"));
    // A folder exists but cannot be read as a file, and is reported like a missing one.
    console->ExecuteBatchFile(folder.GetPath());
    EXPECT_EQ(PopOutput(), L"File " + folder.GetPath() + L" not found!\r\n");
}

// As many editors write them
TEST_F(ConsoleViewTest, RunsTheFirstCommandBehindAByteOrderMark)
{
    TemporaryFolder const folder;
    // The literal is split because "c" is a hexadecimal digit and would be taken as part of the
    // escape \xBF.
    std::ofstream(folder.path / "Batch.txt") << "\xEF\xBB\xBF"
                                                "con.echo\n";
    console->ExecuteBatchFile(folder / L"Batch.txt");
    EXPECT_EQ(PopOutput(), L"Echo is currently on!\r\n");
}

TEST_F(ConsoleViewTest, BringsBackTheCommandThatRanABatchFile)
{
    TemporaryFolder const folder;
    std::ofstream(folder.path / "Batch.txt") << "con.echo\n";
    // The history gets the typed con.run, not the commands from the file.
    Enter(L"con.run " + folder / L"Batch.txt");
    PopOutput();
    // Opening the file again empties it first. The changed reply shows that the recalled command
    // reads the file anew.
    std::ofstream(folder.path / "Batch.txt") << "con.echo maybe\n";
    desk.Press(VK_UP);
    desk.Press('\r');
    EXPECT_EQ(PopOutput(), L"Echo - invalid argument: maybe!\r\n");
}

TEST_F(ConsoleViewTest, LogsAllThatIsWrittenWhileTheLogIsOpen)
{
    TemporaryFolder const folder;
    console->Out() << L"before, " << std::flush;
    console->OpenLog(folder / L"Console.log");
    console->Out() << L"between" << EndLine;
    console->CloseLog();
    console->Out() << L"after" << std::flush;
    PopOutput();
    // Text written before the log was opened or after it was closed is left out, though all of it
    // appears in the panel.
    EXPECT_EQ(ReadFile(folder.path / "Console.log"), "Log opened.\r\nbetween\r\n");
}

// The program may crash or hang next.
TEST_F(ConsoleViewTest, LogsEachLineAtOnce)
{
    TemporaryFolder const folder;
    console->OpenLog(folder / L"Console.log");
    console->Out() << L"Opening the device..." << EndLine;
    // The log is still open here, so the line must have reached the file without waiting for
    // CloseLog().
    EXPECT_THAT(ReadFile(folder.path / "Console.log"), testing::EndsWith("the device...\r\n"));
}

TEST_F(ConsoleViewTest, CommandsMayCloseIt)
{
    class Quit : public zylcore::console::Command {
    public:
        Quit(UTF16String const& name, UTF16String const& help, std::function<void()> close)
            : Command(name, help)
            , mClose(std::move(close))
        {
        }
        // Drops the fixture's reference while the panel is still in the middle of running this
        // command.
        void Execute(UTF16String const&, UTF16OutputStream&) override { mClose(); }

    private:
        std::function<void()> mClose;
    };
    // The command captures the fixture, so it has to be unregistered before the test ends.
    zylcore::console::CommandRegistry::RegisterCommand(L"quit", L"",
        [this](auto& name, auto& help) { return new Quit(name, help, [this] { Close(); }); });
    TemporaryFolder const folder;
    // The panel closes at the first line with another one still to come.
    std::ofstream(folder.path / "Batch.txt") << "quit\nquit\n";
    console->ExecuteBatchFile(folder / L"Batch.txt");
    EXPECT_EQ(ConsoleView::GetInstance(), nullptr);
    Open();
    Enter(L"quit");
    EXPECT_EQ(ConsoleView::GetInstance(), nullptr);
    zylcore::console::CommandRegistry::UnregisterCommand(L"quit");
    // Writing now must not reach the buffer of the panel that is gone.
    Debug() << L"to the system" << std::flush;
}

TEST_F(ConsoleViewTest, ThereIsOneAtATime)
{
    // The pointer would own the second panel if the constructor did not throw, so a failure of
    // this test leaks nothing.
    EXPECT_ANY_THROW(boost::intrusive_ptr<ConsoleView>(new ConsoleView(nullptr)));
    console->Out() << L"still there" << std::flush;
    EXPECT_EQ(PopOutput(), L"still there");
}

TEST_F(ConsoleViewTest, ALongOutputBeginsAnew)
{
    // Posts kMaxLineCount + 1 pieces, and all are kept. One more discards them and starts over
    // with itself, so only "b" remains.
    for (int i = 0; i <= ConsoleView::kMaxLineCount; ++i)
        console->PostBuffer("a");
    EXPECT_EQ(console->GetOutput().size(), std::size_t(ConsoleView::kMaxLineCount + 1));
    console->PostBuffer("b");
    EXPECT_EQ(PopOutput(), L"b");
}

TEST_F(ConsoleViewTest, KeepsTheNewestLineInSight)
{
    // The top is not zero here, so mixing up coordinates of the panel and of its parent would push
    // the output out of bounds.
    console->UI_SetLocalRectF({0, 200, 400, 100}); // at the bottom of its window
    for (auto const state : {ConsoleView::kViewStateConsole, ConsoleView::kViewStateOutputOnly}) {
        console->ShowView(state);
        for (int i = 0; i < 2; ++i) {
            // The controls are shown only in the first pass of the console view. In the other
            // three combinations they are hidden, and the output must still fit.
            console->ShowConsoleControls(i == 0 && state == ConsoleView::kViewStateConsole);
            auto const bounds = console->UI_GetLocalRectF(false);
            auto const output = console->ChildGet(0)->ChildGet(0)->UI_GetLocalRectF(true);
            EXPECT_GE(output.Top(), 0);
            EXPECT_LE(output.Bottom(), bounds.Bottom());
        }
    }
}

TEST_F(ConsoleViewTest, ScrollsAlongWhenItGetsLower)
{
    // Sixty lines are more than the panel can show, so there is something to scroll.
    for (int i = 0; i < 60; ++i)
        console->Out() << L"line " << i << EndLine;
    desk.Run();
    console->UI_SetLocalRectF({0, 0, 400, 200});
    auto const shown = GetPicture();
    // If the output already stood at its end after shrinking, scrolling there changes no pixel.
    console->ChildGet(0)->ChildGetAs<controls::UI_TextEdit>(0, false)->ScrollToEnd();
    EXPECT_TRUE(GetPicture() == shown);
}

TEST_F(ConsoleViewTest, CutsWhatDoesNotFit)
{
    for (auto const view : {ConsoleView::kViewStateConsole, ConsoleView::kViewStateProfiler}) {
        console->ShowView(view);
        console->UI_SetLocalRectF({100, 100, 60, 60});
        desk.Run();
        auto const shown = desk.GetScreenshot(window.GetPlatformWindow());
        for (int x = 0; x < 400; ++x) {
            for (int y = 0; y < 300; ++y) {
                if (x < 100 || x >= 160 || y < 100 || y >= 160) {
                    // Outside the square from 100 to 159 each pixel must match the background in
                    // the corner. It asserts, so that the first stray pixel ends the test instead
                    // of adding up to 116400 reports per view.
                    ASSERT_EQ(shown.At(x, y), shown.At(0, 0)) << x << ", " << y;
                }
            }
        }
    }
}

TEST_F(ConsoleViewTest, ChangesVolumesAndKeys)
{
    auto const getKeys = [&] {
        desk.Run();
        std::vector<UTF16String> keys;
        for (auto const& row : GetTree().GetVisibleRows())
            keys.push_back(
                row->GetCellView(0)->ChildGetAs<controls::UI_StaticText>(0, false)->GetValue());
        return keys;
    };
    auto const clickValue = [&] {
        Click(*GetFirstValue(), {20, 9});
        // Selects the old value, so that typing replaces it.
        desk.Press('A', {VK_CONTROL});
    };
    auto& database = zylcore::debug::DebugDatabase::Instance();
    // The empty key must not be listed. The third name is UTF-8 and has to appear as "Ä" in the
    // tree.
    for (char const* const key : {"beta", "Alpha", "", "\xC3\x84gypten"})
        database.SetEntry(key, "off");
    console->ShowView(ConsoleView::kViewStateDebugKeys);
    // Sorted, not in the order of entry. The match is exact, so the database must hold no other
    // keys at this point.
    EXPECT_THAT(getKeys(), testing::ElementsAre(L"Alpha", L"beta", L"\u00C4gypten"));
    clickValue();
    desk.Type(L"on");
    desk.Press('\r');
    EXPECT_EQ(database.GetEntry("Alpha"), "on");
    UTF16String name;
    // The field has no label of its own, so a screen reader needs the key as its name.
    accessibility::FindNameForAccessibleObject(GetFirstValue()->ChildGet(0).get(), name);
    EXPECT_EQ(name, L"Alpha");

    zylcore::debug::SetTraceVolume("Audio", 3);
    console->ShowView(ConsoleView::kViewStateTraceCategories);
    EXPECT_THAT(getKeys(), testing::Contains(L"Audio"));
    clickValue();
    desk.Type(L"6.5");
    desk.Press('\r');
    // 6.5 is rounded to 7, and the field then shows the stored number. The category is read from
    // the first row, as others may sort before "Audio".
    EXPECT_EQ(zylcore::debug::GetTraceVolume(zylcore::utility::UTF16to8(getKeys().front())), 7);
    EXPECT_EQ(GetFirstValue()->ChildGetAs<controls::UI_TextEdit>(0, false)->GetValue(), L"7");
}

TEST_F(ConsoleViewTest, TheWheelScrollsTheVolumesAndChangesNone)
{
    // Forty categories do not fit into the panel, which leaves room to scroll in both passes.
    for (int i = 10; i < 50; ++i)
        zylcore::debug::SetTraceVolume("Part" + std::to_string(i), 5);
    console->ShowView(ConsoleView::kViewStateTraceCategories);
    desk.Run();
    for (bool const hasFocus : {false, true}) {
        // Holds on to the field under the mouse, because after scrolling another row may be the
        // first.
        auto const value = GetFirstValue();
        UTF16String const before = value->ChildGetAs<controls::UI_TextEdit>(0, false)->GetValue();
        if (hasFocus)
            Click(*value, {40, 9});
        else
            MoveTo(*value, {40, 9});
        auto const first = GetTree().GetFirstVisibleOpenedRowIndex();
        desk.Wheel(-1);
        EXPECT_EQ(value->ChildGetAs<controls::UI_TextEdit>(0, false)->GetValue(), before);
        EXPECT_GT(GetTree().GetFirstVisibleOpenedRowIndex(), first);
    }
}

TEST_F(ConsoleViewTest, ValuesFillWhatTheKeysLeaveThem)
{
    // The key is wider than any of the widths below, so unchecked it would leave no room for its
    // value.
    zylcore::debug::DebugDatabase::Instance().SetEntry(
        "Render.DrawTheOutlinesOfAllTilesThatWereMadeAnewInThisFrameOrInTheOneBeforeIt", "on");
    console->ShowView(ConsoleView::kViewStateDebugKeys);
    desk.Run();
    // A width of 0 comes in between to check that the columns recover. At 250 the value must get
    // at least 83.3.
    for (float const width : {300, 400, 0, 250}) {
        console->UI_SetLocalRectF({0, 0, width, 300});
        desk.Run();
        auto const cell = GetFirstValue();
        EXPECT_GE(cell->UI_GetLocalRectF(false).Width(), width / 3);
        EXPECT_EQ(cell->ChildGet(0)->UI_GetLocalRectF(false), cell->UI_GetLocalRectF(false));
    }
}

TEST_F(ConsoleViewTest, TabReachesTheValuesOutOfSight)
{
    constexpr int kCount = 40;
    auto& database = zylcore::debug::DebugDatabase::Instance();
    // Two digits, A10 to A49, so the sorted order is also the numeric one and Tab meets the keys
    // in step with the loop.
    auto const getKey = [](int i) { return "A" + std::to_string(10 + i); };
    for (int i = 0; i < kCount; ++i)
        database.SetEntry(getKey(i), "off");
    console->ShowView(ConsoleView::kViewStateDebugKeys);
    desk.Run();
    Click(*GetFirstValue(), {20, 9});
    for (int i = 0; i < kCount; ++i) {
        desk.Press('A', {VK_CONTROL});
        desk.Type(L"on");
        // Tab stores the value and goes to the next one, which has to be scrolled into sight once
        // the visible rows are used up.
        desk.Press(VK_TAB);
        desk.Run();
        EXPECT_EQ(database.GetEntry(getKey(i)), "on") << i;
    }
}

// Other parts of a host write whenever they like.
TEST_F(ConsoleViewTest, OpensAndClosesWhileThreadsWrite)
{
    std::atomic<bool> isOver{false};
    std::vector<std::thread> threads;
    for (int i = 0; i < 8; ++i) {
        // The number is captured by value because the loop goes on changing it while the thread
        // runs.
        threads.emplace_back([&, i] {
            while (!isOver) {
                if (i % 2 == 0)
                    Debug() << L"debug " << i << EndLine;
                else
                    DebugTrace("trace\r\n");
                std::this_thread::yield();
            }
        });
    }
    for (int i = 0; i < 30; ++i) {
        // Switching the echo changes the chain of trace handlers while the odd threads are writing
        // through it.
        console->Echo(i % 2 == 0 ? L"off" : L"on");
        if (i % 3 == 0)
            console->GetOutput();
        Close();
        // Unlike Open(), this does not run the desktop, so the next Close() can meet a panel with
        // text still waiting to be shown.
        console = Show(new ConsoleView(manager.GetOSDrawSupplier()), {0, 0, 400, 300});
    }
    isOver = true;
    // The threads use the local flag, and destroying a thread that was not joined ends the
    // program.
    for (auto& thread : threads)
        thread.join();
    // Clears what the threads left behind. After it only "the end" may appear, so none of their
    // text may arrive late.
    PopOutput();
    Debug() << L"the end" << std::flush;
    EXPECT_EQ(PopOutput(), L"the end");
}

} // namespace
} // namespace zylui::sharedui
