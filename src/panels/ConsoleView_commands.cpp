#include "ConsoleOutput.h"
#include "dialogs/Named.h"
#include "zylcore/console/Console.h"
#include "zylcore/console/ConsoleLogFile.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylcore/files/File.h"
#include "zylcore/files/NativeFile.h"
#include "zylcore/objects/ScIncDec.h"
#include "zylcore/text/Text.h"
#include "zylui/panels/ConsoleView.h"
#include "zylui/ui/KeyboardEvent.h"
#include "zylui/utility/StringUtils.h"

namespace zylui::sharedui {

using zylcore::console::ConsoleLogFile;
using zylcore::utility::EqualIgnoringCase;
using zylcore::utility::HoldIfCounted;
using zylcore::utility::UTF16to8;
using zylcore::utility::UTF8to16;

namespace {

constexpr std::size_t kLongestHistory = 20;

void ListAll(ConsoleView& console, UTF16String const&)
{
    constexpr wchar_t kDocumentation[] = L"https://zylui.example/console";

    console.Out() << L"Docs at " << kDocumentation << EndLine << EndLine;
    zylcore::console::ListCommands(console.Out());
}

bool ReadLine(std::FILE& file, UTF8String& line)
{
    line.clear();
    int byte;
    while ((byte = std::getc(&file)) != EOF && byte != '\n')
        line += static_cast<char>(byte);
    return byte != EOF || !line.empty();
}

struct LocalCommand {
    wchar_t const* name;
    wchar_t const* help;
    void (*run)(ConsoleView& console, UTF16String const& argument);
};

constexpr LocalCommand kLocalCommands[] = {
    {L"con.help", L"con.help - Lists all installed commands.", ListAll},
    {L"con.clear", L"con.clear - Clears the console output area.",
        [](ConsoleView& console, UTF16String const&) { console.ClearOutput(); }},
    {L"con.run", L"con.run - <path> Runs a batch file of commands.",
        [](ConsoleView& console, UTF16String const& path) { console.ExecuteBatchFile(path); }},
    {L"con.openlog", L"con.openlog <path> - Opens a log file to echo console output.",
        [](ConsoleView& console, UTF16String const& path) { console.OpenLog(path); }},
    {L"con.closelog", L"con.closelog - Closes the log file.",
        [](ConsoleView& console, UTF16String const&) { console.CloseLog(); }},
    {L"con.echo",
        L"con.echo <on | off> - Turns on or off echo of ZYL_TRACE statements. Omitting arguments "
        L"will return current state of echo",
        [](ConsoleView& console, UTF16String const& argument) { console.Echo(argument); }},
};

class ConsoleCommand : public zylcore::console::Command {
public:
    ConsoleCommand(UTF16String const& name, UTF16String const& help, LocalCommand const& command)
        : Command(name, help)
        , mCommand(command)
    {
    }

    void Execute(UTF16String const& argument, UTF16OutputStream&) override
    {
        auto* const console = ConsoleView::GetInstance(); // which may just be made
        auto const keepAlive = HoldIfCounted(console);
        if (console)
            mCommand.run(*console, argument);
    }

private:
    LocalCommand const& mCommand;
};

UTF16String WithoutLineEnds(UTF16String text) // wherever they stand
{
    auto const isLineEnd = [](wchar_t unit) { return unit == L'\r' || unit == L'\n'; };
    text.erase(std::remove_if(text.begin(), text.end(), isLineEnd), text.end());
    return text;
}

// The command line of a console: Return runs it, the arrows bring back commands from before.
class CommandEditText : public controls::UI_TextEdit {
public:
    explicit CommandEditText(ConsoleView* console)
        : UI_TextEdit(
            Flags<ULong32>(controls::kEditTextFlag_Multiline | controls::kEditTextFlag_TabToParent))
        , mConsole(console)
        , mKeyFilter(ui::UI_NodeManager::Get(), this)
    {
        SetFinishesOnEnter(false);
        NotifyWhenChangedInteractively(Callback(
            [this] { SetValue(WithoutLineEnds(GetValue())); })); // of a line that was pasted
    }

    // Sees keys before the text does, into which Return would put a line break. What counts is the
    // press: other keys may still be down, or go down before the release.
    bool UI_DoPreKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event) override
    {
        return target->UI_IsChildOf(*this) && TakeKey(event);
    }

    // A host may hand on keys, too.
    bool UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event) override
    {
        return TakeKey(event) || UI_TextEdit::UI_DoKeyboardEvent(target, event);
    }

private:
    bool TakeKey(ui::KeyboardEvent const& event)
    {
        if (event.IsActionKeyUp())
            return false;
        ULong32 const key = event.GetCode().GetValue(/*withKeypadBit=*/false);
        bool const isPress = event.IsActionKeyDown();
        if (key == ui::kKeyCodeEnter || key == ui::kKeyCodeNumEnter) {
            if (isPress && !event.IsRepeat())
                Run();
            return true;
        }
        if (isPress && key == ui::kKeyCodeUpArrow)
            mConsole->GotoPreviousCommand();
        else if (isPress && key == ui::kKeyCodeDownArrow)
            mConsole->GotoNextCommand();
        else
            return false;
        return true;
    }

    void Run()
    {
        UTF16String const command = GetValue();
        SetValue(UTF16String()); // what people type meanwhile belongs to the next one
        GoOnFromHere();
        mConsole->ProcessCommand(command);
    }

    ConsoleView* mConsole; // which it lies in
    ui::UI_NodeManager::AddAndRemoveKeyboardEventFilterNode const mKeyFilter;
};

controls::UI_TextEdit* MakeOutputEdit() // no label stands beside it
{
    return new dialogs::NamedTextEdit(
        utility::LocalizeString("$$$/zylui/sharedui/ConsoleView/Output=Output"),
        Flags<ULong32>(controls::kEditTextFlag_Multiline
            | controls::kEditTextFlag_HorizontalScrollBar
            | controls::kEditTextFlag_VerticalScrollBar));
}

} // namespace

boost::intrusive_ptr<ui::UI_Node> ConsoleView::CreateCustomNodes(UTF16String const& className)
{
    if (className == L"zylui::sharedui::CommandEditText")
        return new CommandEditText(this);
    return className == L"zylui::sharedui::OutputEditText" ? MakeOutputEdit() : nullptr;
}

UTF16OutputStream& EndLine(UTF16OutputStream& out)
{
    return out << L"\r\n" << std::flush;
}

void ConsoleView::RegisterLocalCommands()
{
    for (LocalCommand const& command : kLocalCommands) {
        zylcore::console::CommandRegistry::RegisterCommand(command.name, command.help,
            [&command](UTF16String const& name, UTF16String const& help) {
                return new ConsoleCommand(name, help, command);
            });
    }
}

void ConsoleView::UnregisterLocalCommands()
{
    for (LocalCommand const& command : kLocalCommands)
        zylcore::console::CommandRegistry::UnregisterCommand(command.name);
}

void ConsoleView::ProcessCommand(UTF16String const& line)
{
    auto const keepAlive = HoldIfCounted(this);
    UTF16String command = line;
    utility::TrimSpacesAndTabs(command);
    command = WithoutLineEnds(command);
    auto& out = zylcore::utility::streams::Debug();
    bool isKnown = true; // also one that fails, which ends neither a batch file nor the history
    zylcore::config::ErrorManager::Get().Run(
        [&] { isKnown = zylcore::console::ExecuteCommand(command, out); });
    if (!isKnown)
        Out() << L"Command " << command << L" unknown!. Try 'con.help'." << EndLine;
    out.flush();

    // After those of a batch file that it ran
    if (mHistory.empty() || mHistory.back() != command) {
        if (mHistory.size() == kLongestHistory)
            mHistory.pop_front();
        mHistory.push_back(command);
    }
    mHistoryPosition = mHistory.size();
}

void ConsoleView::GotoPreviousCommand()
{
    if (mHistoryPosition > 0)
        ShowCommand_(mHistoryPosition - 1);
}

void ConsoleView::GotoNextCommand()
{
    ShowCommand_(std::min(mHistoryPosition + 1, mHistory.size()));
}

void ConsoleView::ShowCommand_(std::size_t position)
{
    mHistoryPosition = position;
    UTF16String const command = position < mHistory.size() ? mHistory[position] : UTF16String();
    mCommandLine->SetValue(command);
    mCommandLine->SetSelection({command.size(), command.size()}); // people add to it
}

void ConsoleView::ExecuteBatchFile(UTF16String const& path)
{
    constexpr int kDeepest = 10;
    constexpr std::string_view kByteOrderMark = "\xEF\xBB\xBF"; // which many editors begin with
    static int depth = 0;

    if (depth == kDeepest) {
        Out() << L"File " << path << L" not run: more than " << kDeepest
              << L" files run each other!" << EndLine;
        return;
    }
    auto const file = zylcore::filesupport::OpenNativeFile(path, "rb");
    if (!file || !zylcore::filesupport::File(path).Exists()) {
        Out() << L"File " << path << L" not found!" << EndLine;
        return;
    }
    auto const keepAlive = HoldIfCounted(this);
    zylcore::utility::ScIncDec<int> const running(&depth);
    for (UTF8String line; GetInstance() == this && ReadLine(*file, line);) {
        if (line.compare(0, kByteOrderMark.size(), kByteOrderMark) == 0)
            line.erase(0, kByteOrderMark.size());
        ProcessCommand(UTF8to16(line));
    }
}

// The log

void ConsoleView::OpenLog(UTF16String const& path)
{
    bool const isOpen = ConsoleLogFile::GetInstance().OpenLogFile(UTF16to8(WithoutLineEnds(path)));
    Out() << (isOpen ? L"Log opened."
                     : L"Log failed to open. Likely a bad path or file already in use.")
          << EndLine;
}

void ConsoleView::CloseLog()
{
    ConsoleLogFile::GetInstance().CloseLogFile();
    Out() << L"Log closed." << EndLine;
}

// The echo

void ConsoleView::InstallTraceHandler()
{
    ConsoleOutput::Get().SetEcho(true);
}

void ConsoleView::RemoveTraceHandler()
{
    ConsoleOutput::Get().SetEcho(false);
}

bool ConsoleView::IsTraceHandlerInstalled() const
{
    return ConsoleOutput::Get().IsEchoOn();
}

void ConsoleView::Echo(UTF16String const& argument)
{
    if (argument.empty()) {
        Out() << L"Echo is currently " << (IsEchoEnabled() ? L"on" : L"off") << L'!' << EndLine;
    } else if (EqualIgnoringCase(argument, L"on")) {
        InstallTraceHandler();
        Out() << L"Echo is now on!" << EndLine;
    } else if (EqualIgnoringCase(argument, L"off")) {
        RemoveTraceHandler();
        Out() << L"Echo is now off!" << EndLine;
    } else {
        Out() << L"Echo - invalid argument: " << argument << L'!' << EndLine;
    }
}

} // namespace zylui::sharedui
