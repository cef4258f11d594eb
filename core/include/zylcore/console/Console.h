#pragma once

#include "zylcore/Export.h"
#include "zylcore/text/Streams.h"

#include <boost/function.hpp>

// Commands that people type into a console while a program runs. All of it belongs to the main
// thread.
namespace zylcore::console {

class ZYLCORE_API Command {
public:
    Command(UTF16String const& name, UTF16String const& help);
    virtual ~Command();
    virtual void Execute(UTF16String const& arguments, UTF16OutputStream& out) = 0;

    UTF16String const& GetName() const { return mName; }
    UTF16String const& GetHelp() const { return mHelp; }

private:
    UTF16String mName;
    UTF16String mHelp;
};

// Makes a command for each run of it, which deletes it.
using CommandFactory = boost::function<Command*(UTF16String const& name, UTF16String const& help)>;

class ZYLCORE_API CommandRegistry {
public:
    // The help is a whole line: "con.run - <path> Runs a batch file of commands."
    static void RegisterCommand(
        UTF16String const& name, UTF16String const& help, CommandFactory const& factory);
    static void UnregisterCommand(UTF16String const& name);
};

// The name of a command, then blanks and its arguments. False when nobody knows it; an empty line
// does nothing.
ZYLCORE_API bool ExecuteCommand(UTF16String const& line, UTF16OutputStream& out);

ZYLCORE_API void ListCommands(UTF16OutputStream& out); // the help lines, by name

// For as long as a console shows what commands write. With the last one the log is closed.
ZYLCORE_API void Initialize();
ZYLCORE_API void Terminate();

} // namespace zylcore::console
