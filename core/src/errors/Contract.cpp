#include "zylcore/errors/Contract.h"

#include "zylcore/errors/Error.h"
#include "zylcore/tracing/Trace.h"
#include "zylui/platform/platform.h"

namespace zylcore::debug {
namespace {

[[noreturn]] void ReportAndThrow(
    char const* expression, char const* source, Long32 line, char const* key, Long32 code)
{
    if (BreakAfterContractDialog(expression, source, line))
        DebugBreak();
    config::ThrowError(config::ErrorLevel::kFault, key, 105, code, true);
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
    ReportAndThrow(expression, source, line,
        "$$$/zylcore/utility/Error/Contract/InputContractViolation="
        "An input contract violation has occurred!",
        25);
}

void ThrowOutputContractViolation(char const* expression, char const* source, Long32 line)
{
    ReportAndThrow(expression, source, line,
        "$$$/zylcore/utility/Error/Contract/OutputContractViolation="
        "An output contract violation has occurred!",
        26);
}

} // namespace zylcore::debug
