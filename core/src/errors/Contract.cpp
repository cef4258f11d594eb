#include "zylcore/errors/Contract.h"

#include "platform/platform.h"
#include "zylcore/errors/Error.h"
#include "zylcore/tracing/Trace.h"

namespace zylcore::debug {
namespace {

void ReportAndBreak(char const* expression, char const* source, Long32 line)
{
    if (BreakAfterContractDialog(expression, source, line) && IsDebuggerAttached())
        DebugBreak();
}

} // namespace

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
    ReportAndBreak(expression, source, line);
    config::ThrowError(config::ErrorLevel::kFault,
        "$$$/zylcore/utility/Error/Contract/InputContractViolation="
        "An input contract violation has occurred!",
        105, 25, true);
}

void ThrowOutputContractViolation(char const* expression, char const* source, Long32 line)
{
    ReportAndBreak(expression, source, line);
    config::ThrowError(config::ErrorLevel::kFault,
        "$$$/zylcore/utility/Error/Contract/OutputContractViolation="
        "An output contract violation has occurred!",
        105, 26, true);
}

} // namespace zylcore::debug
