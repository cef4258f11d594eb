/*
 * Checks that Callback fits functions with fewer or narrower parameters to a wider signature, and
 * that Connections can cut such callbacks off. The holder of a callback shares the function
 * object, which is emptied when its Connections object goes.
 */
#include "zylcore/objects/Connections.h"

#include "support/TraceRecorder.h"

#include <gmock/gmock.h>

#include <optional>
#include <string>

namespace zylcore::utility {
namespace {

struct News {
    virtual ~News() = default;
};
struct Pressed : News { };
struct Moved : News { };

using NewsCallback = boost::shared_ptr<boost::function<void(News*)>>;
using Question = boost::shared_ptr<boost::function<int(std::string const&, int)>>;

TEST(CallbackTest, TakesAllThatIsToldOrNothing)
{
    // Both arguments arrive: 4 characters times 2 is 8.
    Question const all = Callback(
        [](std::string const& text, int count) { return static_cast<int>(text.size()) * count; });
    EXPECT_EQ((*all)("four", 2), 8);
    // A function without parameters fits the same signature; the arguments are dropped and its
    // result is still returned.
    Question const nothing = Callback([calls = 0]() mutable { return ++calls; });
    EXPECT_EQ((*nothing)("", 0), 1);
}

TEST(CallbackTest, TakesTheMessagesThatItKnows)
{
    int heard = 0;
    NewsCallback const callback = Callback([&](Pressed*) { ++heard; });
    Pressed pressed;
    (*callback)(&pressed);
    EXPECT_EQ(heard, 1);

    Moved moved;
    TraceRecorder trace;
    (*callback)(&moved);
    EXPECT_EQ(heard, 1);
    EXPECT_THAT(trace.PopText(), testing::ContainsRegex("Pressed .* where .*Moved"));
}

TEST(ConnectionsTest, NobodyCallsAnObjectThatHasGone)
{
    std::string heard;
    // The optional allows `connections` to be destroyed early while the callbacks live on.
    std::optional<Connections> connections(std::in_place);
    NewsCallback const message = connections->Add([&] { heard += "message "; });
    Question const question = connections->Add([&](auto&&...) { return 7; });
    Pressed pressed;
    (*message)(&pressed);
    EXPECT_EQ((*question)("", 0), 7);

    connections.reset();
    // The pointers stay valid after the reset, but the functions behind them are empty, so a
    // caller can test before calling.
    EXPECT_TRUE(message->empty());
    EXPECT_TRUE(question->empty());
    EXPECT_EQ(heard, "message ");
}

TEST(ConnectionsTest, WhatOthersForgotIsNotKept)
{
    Connections connections;
    auto const life = std::make_shared<int>();
    // The only outside pointer to each callback goes at once. If Connections kept them all, `life`
    // would have about 1001 owners; a limit of 10 leaves room for tidying up late.
    for (int i = 0; i < 1000; ++i)
        NewsCallback const forgotten = connections.Add([life] {});
    EXPECT_LT(life.use_count(), 10);
}

} // namespace
} // namespace zylcore::utility
