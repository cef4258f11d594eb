#pragma once

#include "zylcore/Export.h"
#include "zylcore/Types.h"

namespace zylcore::debug {

// Takes a piece of debug output, in UTF-8 with its own line ends, from any thread.
ZYLCORE_API void DebugTrace(UTF8String const& text);

// Receives what is traced in place of the system's debug output. Another thread may still be inside
// Trace when a handler has been removed, so handlers live as long as the process.
class ZYLCORE_API TraceHandler {
public:
    virtual void Trace(UTF8String const& text) = 0;
    virtual ~TraceHandler() = default;
};

ZYLCORE_API TraceHandler* GetMasterTraceHandler(); // null at first
ZYLCORE_API void InstallMasterTraceHandler(TraceHandler* handler);
ZYLCORE_API void RemoveMasterTraceHandler();

} // namespace zylcore::debug
