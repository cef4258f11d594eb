/*
 * Reports a broken input contract in three steps: a trace line with the place and the expression,
 * a stop in the debugger if one is attached, and an error for the caller.
 */
#include "zylcore/errors/Contract.h"

#include "zylcore/errors/Error.h"
#include "zylcore/tracing/Trace.h"
#include "zylui/platform/platform.h"

namespace zylcore::debug {

bool IsDebuggerAttached()
{
    return IsDebuggerPresent() != FALSE;
}

// A contract may break inside a paint, so no dialog is shown.
bool BreakAfterContractDialog(char const* expression, char const* source, Long32 line)
{
    DebugTrace(UTF8String(source) + ":" + std::to_string(line)
        + ": contract violated: " + expression + "\n");
    return IsDebuggerAttached();
}

void ThrowInputContractViolation(char const* expression, char const* source, Long32 line)
{
    // Without a debugger the break could end the process. With one, the error is still thrown once
    // the program goes on.
    if (BreakAfterContractDialog(expression, source, line))
        DebugBreak();
    config::ThrowError(config::ErrorLevel::kFault,
        "$$$/zylcore/utility/Error/Contract/InputContractViolation="
        "An input contract violation has occurred!",
        105, 25, true);
}

} // namespace zylcore::debug
