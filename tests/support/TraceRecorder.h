#pragma once

#include "zylcore/tracing/Trace.h"

#include <utility>

// Keeps what is traced while it lives.
class TraceRecorder : public zylcore::debug::TraceHandler {
public:
    TraceRecorder() { zylcore::debug::InstallMasterTraceHandler(this); }
    ~TraceRecorder() override { zylcore::debug::RemoveMasterTraceHandler(); }

    void Trace(zylcore::UTF8String const& text) override { mText += text; }
    zylcore::UTF8String PopText() { return std::exchange(mText, {}); }

private:
    zylcore::UTF8String mText;
};
