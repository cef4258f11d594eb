#pragma once

#include "zylcore/Export.h"
#include "zylcore/objects/ScAtEnd.h"
#include "zylcore/text/Convert.h"
#include "zylcore/text/Streams.h"
#include "zylcore/tracing/Trace.h"

#include <streambuf>

namespace zylcore::debug {

// Cuts what is written into pieces, one for each flush and at most 1024 units long.
template <class Char, class Traits = std::char_traits<Char>>
class UTF16StreamBufferImpl : public std::basic_streambuf<Char, Traits> {
public:
    UTF16StreamBufferImpl() { this->setp(std::begin(mUnits), std::end(mUnits)); }

protected:
    virtual void Write(Char const* piece) = 0;

    typename Traits::int_type overflow(typename Traits::int_type unit) override
    {
        sync();
        if (Traits::eq_int_type(unit, Traits::eof()))
            return Traits::not_eof(unit);
        return this->sputc(Traits::to_char_type(unit));
    }

    int sync() override
    {
        std::basic_string<Char, Traits> const piece(this->pbase(), this->pptr());
        this->setp(std::begin(mUnits), std::end(mUnits)); // first, since Write may come back here
        if (!piece.empty())
            Write(piece.c_str());
        return 0;
    }

private:
    Char mUnits[1024];
};

template <class Char, class Traits = std::char_traits<Char>>
class DebugStreamBuffer : public UTF16StreamBufferImpl<Char, Traits> {
protected:
    void Write(Char const* piece) override { DebugTrace(utility::UTF16to8(piece)); }
};

// This thread's own stream into an output that all threads share. The buffer hands over what each
// flush has in one piece, so they never mix inside it.
template <class Buffer> UTF16OutputStream& GetStreamOfThread()
{
    struct Front {
        Front() { stream.imbue(std::locale::classic()); }
        ~Front() { stream.flush(); }

        Buffer buffer;
        UTF16OutputStream stream{&buffer};
    };
    // A plain pointer, since global objects may write when what belongs to the main thread has gone
    thread_local Front* front = nullptr;
    thread_local bool hasEnded = false;
    if (!front) {
        thread_local utility::ScAtEnd const endOfThread([] {
            delete front;
            front = nullptr;
            hasEnded = true;
        });
        front = new Front;
        if (hasEnded) // nobody comes to flush it
            front->stream.setf(std::ios::unitbuf);
    }
    front->stream.clear(); // one failed piece must not silence the thread
    return front->stream;
}

} // namespace zylcore::debug

namespace zylcore::utility {

namespace streams {

// This thread's own front on the one debug stream, which has its text with each flush
ZYLCORE_API UTF16OutputStream& Debug();

} // namespace streams

// Puts a buffer behind the debug stream, or null to silence it, and answers the one before, which
// is no longer in use then.
ZYLCORE_API std::wstreambuf* SetStreamBuffer(std::wstreambuf* buffer);

} // namespace zylcore::utility
