#pragma once

#include "zylcore/Export.h"
#include "zylcore/Types.h"

#include <list>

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

// Traces the text if the category is turned up to the volume; otherwise the text is not even built.
#define ZYL_TRACE(category, volume, text)                                                          \
    (::zylcore::debug::IsTraced(category, volume) ? ::zylcore::debug::DebugTrace(text) : void())

// Categories are known from their first use on. Volumes go from 0, the first, to 10.
ZYLCORE_API bool IsTraced(UTF8String const& category, Long32 volume);
ZYLCORE_API void GetTraceCategories(std::list<UTF8String>& categories);
ZYLCORE_API Long32 GetTraceVolume(UTF8String const& category);
ZYLCORE_API void SetTraceVolume(UTF8String const& category, Long32 volume);

} // namespace zylcore::debug
