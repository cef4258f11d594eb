#include "ConsoleOutput.h"

#include "zylcore/console/ConsoleLogFile.h"
#include "zylcore/objects/ScIncDec.h"
#include "zylcore/threads/Threads.h"

#include <algorithm>
#include <utility>

namespace zylui::sharedui {

using zylcore::utility::ScIncDec;

namespace {

thread_local int tShown = 0; // what this thread traces is in the console already

class FrontBuffer : public zylcore::debug::UTF16StreamBufferImpl<wchar_t> {
protected:
    void Write(wchar_t const* piece) override
    {
        ConsoleOutput::Get().Post(zylcore::utility::UTF16to8(piece));
    }
};

} // namespace

thread_local int ConsoleOutput::displaying = 0;

ConsoleOutput& ConsoleOutput::Get()
{
    static auto& output = *new ConsoleOutput;
    return output;
}

void ConsoleOutput::Open()
{
    {
        std::lock_guard const lock(mMutex);
        mIsOpen = true;
    }
    mSavedBuffer = zylcore::utility::SetStreamBuffer(&mDebugBuffer);
    SetEcho(true);
}

void ConsoleOutput::Close()
{
    GetStream().flush(); // the next console begins with a line of its own
    SetEcho(false);
    auto* const present = zylcore::utility::SetStreamBuffer(mSavedBuffer);
    if (present != &mDebugBuffer) // a host's, which came in front of it since
        zylcore::utility::SetStreamBuffer(present);
    std::lock_guard const lock(mMutex);
    mIsOpen = false;
    mDisplayAsked = false; // of nobody any more
    mTaken.clear();
    mWaiting.clear();
}

// People read the last lines. The log has all of them.
void ConsoleOutput::Post(UTF8String const& piece)
{
    constexpr std::size_t kSliceLength = 0x8000;
    constexpr std::size_t kMostSlices = 100;

    // The output would end at the first zero, and lose what others wrote after it.
    UTF8String text = piece;
    text.erase(std::remove(text.begin(), text.end(), '\0'), text.end());

    std::lock_guard const lock(mMutex);
    if (!mIsOpen)
        return;
    zylcore::console::ConsoleLogFile::GetInstance().Write(text); // the program may crash next
    if (mWaiting.empty() || mWaiting.back().text.size() >= kSliceLength)
        mWaiting.emplace_back();
    if (mWaiting.size() > kMostSlices)
        mWaiting.pop_front();
    mWaiting.back().text += text;
    ++mWaiting.back().pieces;
    if (displaying == 0)
        AskForDisplay();
}

void ConsoleOutput::AskForDisplay()
{
    if (std::exchange(mDisplayAsked, true))
        return;
    zylcore::threads::AsyncCallFromMainThread([] {
        if (auto* const console = ConsoleView::GetInstance())
            console->DisplayBuffer();
    });
}

ConsoleOutput::Slice ConsoleOutput::Pop()
{
    std::lock_guard const lock(mMutex);
    mDisplayAsked = false;
    if (mTaken.empty()) {
        mTaken.swap(mWaiting);
        if (mTaken.empty())
            return {};
        mTaken.front().isFirst = true;
    }
    Slice const slice = std::move(mTaken.front());
    mTaken.pop_front();
    if (!mTaken.empty() || !mWaiting.empty())
        AskForDisplay();
    return slice;
}

std::size_t ConsoleOutput::CountSlices()
{
    std::lock_guard const lock(mMutex);
    return mTaken.size() + mWaiting.size();
}

void ConsoleOutput::Discard()
{
    std::lock_guard const lock(mMutex);
    mTaken.clear();
    mWaiting.clear();
}

UTF16OutputStream& ConsoleOutput::GetStream()
{
    return zylcore::debug::GetStreamOfThread<FrontBuffer>();
}

// What is written to the debug stream is traced, too, and shows once all the same.
void ConsoleOutput::DebugBuffer::Write(wchar_t const* piece)
{
    Get().Post(zylcore::utility::UTF16to8(piece));
    ScIncDec<int> const shown(&tShown);
    DebugStreamBuffer::Write(piece);
}

void ConsoleOutput::TraceHandler::Trace(UTF8String const& text)
{
    if (Get().mIsEchoOn && tShown == 0)
        Get().Post(text);
    ScIncDec<int> const shown(&tShown);
    if (mNext)
        mNext->Trace(text);
}

// A host's handler that came in front may keep all traces to itself, so one of ours goes before it.
// Another one behind it shows nothing twice.
void ConsoleOutput::SetEcho(bool on)
{
    auto* const first = zylcore::debug::GetMasterTraceHandler();
    auto const find = [&](auto const& matches) {
        return std::find_if(mTraceHandlers.begin(), mTraceHandlers.end(), matches);
    };
    auto const ours = find([&](auto& handler) { return &handler == first; });
    bool const isFirst = ours != mTraceHandlers.end();
    mIsEchoOn = on;
    if (on && !isFirst) {
        auto const used = find([&](auto& handler) { return handler.mNext == first; });
        zylcore::debug::InstallMasterTraceHandler(
            used == mTraceHandlers.end() ? &mTraceHandlers.emplace_back(first) : &*used);
    } else if (!on && isFirst) {
        zylcore::debug::InstallMasterTraceHandler(ours->mNext);
    }
}

} // namespace zylui::sharedui
