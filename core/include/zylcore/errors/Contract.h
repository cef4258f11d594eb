#pragma once

#include "zylcore/Export.h"
#include "zylcore/Types.h"

namespace zylcore::debug {

ZYLCORE_API bool IsDebuggerAttached();

// Traces the broken contract. True when a debugger is attached, which the caller then stops in.
ZYLCORE_API bool BreakAfterContractDialog(char const* expression, char const* source, Long32 line);

// Reports a broken contract, stops in the debugger if there is one, and throws.
[[noreturn]] ZYLCORE_API void ThrowInputContractViolation(
    char const* expression, char const* source, Long32 line);

} // namespace zylcore::debug

// For what a caller must have seen to.
#define ZYL_REQUIRE(condition)                                                                     \
    ((condition) ? void()                                                                          \
                 : ::zylcore::debug::ThrowInputContractViolation(#condition, __FILE__, __LINE__))
