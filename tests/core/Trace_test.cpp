/*
 * Checks which trace categories are heard and when their text is built, how the key and text store
 * overwrites and sorts, and how the debug stream cuts its output into pieces. The stream tests put
 * in a buffer that keeps the pieces apart, so the cuts can be seen. All threads share that buffer,
 * so the old one has to be put back.
 */
#include "zylcore/tracing/Trace.h"

#include "support/TraceRecorder.h"
#include "zylcore/tracing/DebugDatabase.h"
#include "zylcore/tracing/DebugStream.h"

#include <gmock/gmock.h>

#include <thread>

namespace zylcore::debug {
namespace {

using testing::ElementsAre;

TEST(TraceTest, OnlyLoudEnoughCategoriesAreTraced)
{
    TraceRecorder trace;
    SetTraceVolume("test.paint", 0);
    int built = 0;
    // Counts how often the text is built, so a macro that built it and then dropped it would be
    // found out.
    auto const text = [&](char const* line) {
        ++built;
        return UTF8String(line);
    };
    ZYL_TRACE("test.paint", 1, text("too soft"));
    EXPECT_EQ(built, 0);

    SetTraceVolume("test.paint", 11);
    EXPECT_EQ(GetTraceVolume("test.paint"), 10);
    EXPECT_EQ(GetTraceVolume("test.unknown"), 0);
    ZYL_TRACE("test.paint", 10, text("paint\n"));
    ZYL_TRACE("test.always", 0, text("always\n"));
    EXPECT_EQ(trace.PopText(), "paint\nalways\n");

    std::list<UTF8String> categories;
    GetTraceCategories(categories);
    // test.always was only traced, its volume never set, and yet it is listed.
    EXPECT_THAT(categories, ElementsAre("test.always", "test.paint"));
}

TEST(DebugDatabaseTest, KeepsTextsByKey)
{
    DebugDatabase database;
    database.SetEntry("b", "1");
    database.SetEntry("a", "2");
    database.SetEntry("b", "3");

    std::list<UTF8String> keys;
    database.GetDebugKeys(keys);
    EXPECT_THAT(keys, ElementsAre("a", "b"));
    EXPECT_EQ(database.GetEntry("b"), "3");
    EXPECT_EQ(database.GetEntry("c"), "");
}

// Keeps each piece as it arrives.
class PieceBuffer : public UTF16StreamBufferImpl<wchar_t> {
public:
    std::vector<UTF16String> pieces;

protected:
    void Write(wchar_t const* piece) override { pieces.emplace_back(piece); }
};

TEST(DebugStreamTest, PiecesEndAtFlushesAndAt1024Units)
{
    PieceBuffer buffer;
    UTF16OutputStream stream(&buffer);
    // The second flush has nothing to pass on and adds no piece. Of the 2049 units, two full
    // pieces of 1024 come out and the last unit waits in the stream.
    stream << L"one" << std::flush << std::flush << UTF16String(2049, L'x');
    EXPECT_THAT(
        buffer.pieces, ElementsAre(L"one", UTF16String(1024, L'x'), UTF16String(1024, L'x')));
}

TEST(DebugStreamTest, ThreadsNeverMixInsideAPiece)
{
    PieceBuffer buffer;
    auto* const old = utility::SetStreamBuffer(&buffer);

    auto& debug = utility::streams::Debug();
    debug << L"main " << 1000;
    // The end of the thread passes on what it left unflushed, while the main thread's text waits
    // for its own flush.
    std::thread([] { utility::streams::Debug() << L"other" << std::flush << L"unflushed"; }).join();
    debug << L" thread" << std::flush;

    EXPECT_EQ(utility::SetStreamBuffer(old), &buffer);
    debug << std::flush;
    EXPECT_THAT(buffer.pieces, ElementsAre(L"other", L"unflushed", L"main 1000 thread"));

    TraceRecorder trace;
    debug << L"traced \u00e4" << std::flush;
    EXPECT_EQ(trace.PopText(), "traced \u00e4");

    auto* const traced = utility::SetStreamBuffer(nullptr);
    debug << L"unheard" << std::flush;
    EXPECT_EQ(utility::SetStreamBuffer(traced), nullptr);
    debug << L"heard" << std::flush;
    EXPECT_EQ(trace.PopText(), "heard");
}

} // namespace
} // namespace zylcore::debug
