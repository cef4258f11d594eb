/*
 * Keeps a table of named commands for the whole process and runs the one a typed line begins with.
 * A factory makes a fresh command object for each run, and the object is gone when the run ends. A
 * count of the consoles in use decides when the shared log file is closed.
 */
#include "zylcore/console/Console.h"

#include "zylcore/console/ConsoleLogFile.h"
#include "zylcore/text/Text.h"

#include <algorithm>
#include <map>
#include <memory>

namespace zylcore::console {
namespace {

constexpr wchar_t kBlanks[] = L" \t";

struct RegisteredCommand {
    UTF16String help;
    CommandFactory factory;
};

std::map<UTF16String, RegisteredCommand>& GetCommands()
{
    static auto& commands = *new std::map<UTF16String, RegisteredCommand>; // until the process ends
    return commands;
}

int consoles = 0;

} // namespace

Command::Command(UTF16String const& name, UTF16String const& help)
    : mName(name)
    , mHelp(help)
{
}

Command::~Command() = default;

void CommandRegistry::RegisterCommand(
    UTF16String const& name, UTF16String const& help, CommandFactory const& factory)
{
    // A name registered again gets the new help and factory in place of the old ones.
    GetCommands()[name] = {help, factory};
}

void CommandRegistry::UnregisterCommand(UTF16String const& name)
{
    GetCommands().erase(name);
}

bool ExecuteCommand(UTF16String const& line, UTF16OutputStream& out)
{
    // A blank line counts as done, while an unknown command gives false.
    auto const begin = line.find_first_not_of(kBlanks);
    if (begin == UTF16String::npos)
        return true;
    // Where nothing is found, npos is cut down to the size. In "  log  a b" the name is at 2 to 5
    // and the arguments start at 7; without arguments the command gets an empty text.
    auto const end = std::min(line.find_first_of(kBlanks, begin), line.size());
    auto const found = GetCommands().find(line.substr(begin, end - begin));
    if (found == GetCommands().end())
        return false;

    auto const arguments = std::min(line.find_first_not_of(kBlanks, end), line.size());
    auto const [help, factory] = found->second; // which the command may unregister
    std::unique_ptr<Command> const command(factory(UTF16String(found->first), help));
    command->Execute(line.substr(arguments), out);
    return true;
}

void ListCommands(UTF16OutputStream& out)
{
    for (auto const& [name, command] : GetCommands())
        out << command.help << utility::GetLineEnding(0);
    out.flush();
}

void Initialize()
{
    ++consoles;
}

// Needs an Initialize() before it, since the log file closes just when the count comes down to 0.
void Terminate()
{
    if (--consoles == 0)
        ConsoleLogFile::GetInstance().CloseLogFile();
}

} // namespace zylcore::console
