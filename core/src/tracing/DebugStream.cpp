/*
 * Passes the text written through FrontBuffer to one shared back buffer, which SetStreamBuffer can
 * exchange while threads write.
 */
#include "zylcore/tracing/DebugStream.h"

#include <cwchar>
#include <mutex>
#include <utility>

namespace zylcore::utility {
namespace {

struct Back {
    std::recursive_mutex mutex; // what is written may lead to more output
    debug::DebugStreamBuffer<wchar_t> traced;
    std::wstreambuf* buffer = &traced;
};

Back& GetBack()
{
    static auto& back = *new Back; // threads may write while the process ends
    return back;
}

class FrontBuffer : public debug::UTF16StreamBufferImpl<wchar_t> {
protected:
    void Write(wchar_t const* piece) override
    {
        auto& back = GetBack();
        std::lock_guard const lock(back.mutex);
        // A null buffer switches the output off.
        if (!back.buffer)
            return;
        back.buffer->sputn(piece, static_cast<std::streamsize>(std::wcslen(piece)));
        // Flushes each piece at once, still under the lock.
        back.buffer->pubsync();
    }
};

} // namespace

UTF16OutputStream& streams::Debug()
{
    return debug::GetStreamOfThread<FrontBuffer>();
}

std::wstreambuf* SetStreamBuffer(std::wstreambuf* buffer)
{
    auto& back = GetBack();
    std::lock_guard const lock(back.mutex);
    // Hands back the former buffer so that the caller can restore it. By then no other thread is
    // inside a write to it.
    return std::exchange(back.buffer, buffer);
}

} // namespace zylcore::utility
