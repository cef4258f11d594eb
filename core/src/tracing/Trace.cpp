#include "zylcore/tracing/Trace.h"

#include "platform/platform.h"
#include "zylcore/text/Convert.h"

#include <atomic>

namespace zylcore::debug {
namespace {

std::atomic<TraceHandler*> gMasterHandler;

} // namespace

void DebugTrace(UTF8String const& text)
{
    if (auto* const handler = GetMasterTraceHandler())
        handler->Trace(text);
    else
        OutputDebugStringW(utility::UTF8to16(text).c_str());
}

TraceHandler* GetMasterTraceHandler()
{
    return gMasterHandler;
}

void InstallMasterTraceHandler(TraceHandler* handler)
{
    gMasterHandler = handler;
}

void RemoveMasterTraceHandler()
{
    gMasterHandler = nullptr;
}

} // namespace zylcore::debug
