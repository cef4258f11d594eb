#pragma once

#include "zylcore/tracing/DebugStream.h"
#include "zylui/panels/ConsoleView.h"

#include <atomic>
#include <deque>
#include <list>
#include <mutex>

namespace zylui::sharedui {

// All that is written for the console, from any thread, until the main thread shows it. It is there
// until the process ends, since others may still be writing when a console dies.
class ConsoleOutput {
public:
    static ConsoleOutput& Get();

    // Between the two, the console has what is written to the debug stream and, with echo, what is
    // traced.
    void Open();
    void Close();

    // As much as shows in a moment
    struct Slice {
        UTF8String text;
        Long32 pieces = 0;
        bool isFirst = false; // of those that were there when the last ones had been taken
    };
    void Post(UTF8String const& piece); // asks for a display, unless this thread shows just now
    static thread_local int displaying;
    Slice Pop(); // asks for another display while more is left
    std::size_t CountSlices();
    void Discard();

    UTF16OutputStream& GetStream(); // this thread's front

    bool IsEchoOn() const { return mIsEchoOn; }
    void SetEcho(bool on);

private:
    class DebugBuffer : public zylcore::debug::DebugStreamBuffer<wchar_t> {
    protected:
        void Write(wchar_t const* piece) override;
    };

    class TraceHandler : public zylcore::debug::TraceHandler {
    public:
        explicit TraceHandler(zylcore::debug::TraceHandler* next)
            : mNext(next)
        {
        }
        void Trace(UTF8String const& text) override;

        zylcore::debug::TraceHandler* const mNext;
    };

    ConsoleOutput() = default;

    void AskForDisplay();

    std::mutex mMutex;
    std::deque<Slice> mWaiting;
    std::deque<Slice> mTaken; // one after the other
    bool mIsOpen = false;
    bool mDisplayAsked = false;

    DebugBuffer mDebugBuffer;
    std::wstreambuf* mSavedBuffer = nullptr;
    std::atomic<bool> mIsEchoOn{false};
    // Other threads and hosts' handlers may use them for good.
    std::list<TraceHandler> mTraceHandlers;
};

} // namespace zylui::sharedui
