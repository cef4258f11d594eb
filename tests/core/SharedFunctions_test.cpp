/*
 * Exercises a list of shared functions that their owners can empty, replace or add to at any time,
 * even while the list is calling them. The fixture installs named listeners that write their name
 * and the value they got into one string, so a test reads from it who was called and in which
 * order. Emptying a function is how a listener leaves; the list skips it and drops the entry
 * later, when something is added.
 */
#include "zylcore/objects/SharedFunctions.h"

#include "support/TraceRecorder.h"

#include <boost/function.hpp>
#include <gmock/gmock.h>
#include <memory>
#include <string>

namespace zylcore::utility {
namespace {

using Listener = boost::shared_ptr<boost::function<void(int)>>;
using Listeners = SharedFunctions<Listener>;

class SharedFunctionsTest : public testing::Test {
protected:
    Listener Install(
        std::string name, boost::function<void()> action = [] {})
    {
        // The action runs before the name is noted, so a listener whose action throws leaves no
        // trace in the string.
        return listeners->Add(Callback([=](int value) {
            action();
            heard += name + std::to_string(value) + " ";
        }));
    }
    std::string Call(int value)
    {
        heard.clear();
        listeners->Call(value);
        return heard;
    }

    std::string heard;
    std::unique_ptr<Listeners> listeners = std::make_unique<Listeners>(false);
};

TEST_F(SharedFunctionsTest, EmptiedFunctionsAreSkippedAndDropped)
{
    Install("a");
    auto const b = Install("b");
    Install("c");
    b->clear();
    EXPECT_EQ(Call(1), "a1 c1 ");
    EXPECT_EQ(listeners->size(), 3u);

    // Adding null adds nothing but still sweeps out the emptied entry, which takes the size from 3
    // to 2.
    EXPECT_EQ(listeners->Add(nullptr), nullptr);
    EXPECT_EQ(listeners->size(), 2u);
    Install("d");
    EXPECT_EQ(Call(2), "a2 c2 d2 ");

    // Nobody calls the list in this loop, so adding alone must keep the emptied entries from
    // piling up.
    for (int i = 0; i < 1000; ++i)
        Install("short-lived")->clear();
    EXPECT_LT(listeners->size(), 10u);
    EXPECT_EQ(Call(3), "a3 c3 d3 ");
}

TEST_F(SharedFunctionsTest, FunctionsMayChangeTheListThatCallsThem)
{
    // Declared ahead of the functions, which capture them by reference and use them only once both
    // are assigned.
    Listener self;
    Listener later;
    self = Install("self", [&] {
        self->clear();
        later->clear();
        Install("new");
    });
    later = Install("later");
    Install("last");
    // The first function empties itself and still finishes, "later" is skipped though its turn had
    // not come, and "new" has to wait for the next call.
    EXPECT_EQ(Call(1), "self1 last1 ");
    EXPECT_EQ(Call(2), "last2 new2 ");

    // Destroys the list in the middle of its own call. The round must still reach "after", so it
    // cannot depend on the list being alive.
    Install("end", [&] { listeners.reset(); });
    Install("after");
    heard.clear();
    listeners->Call(3);
    EXPECT_EQ(heard, "last3 new3 end3 after3 ");
}

TEST_F(SharedFunctionsTest, FunctionsRunThemselves)
{
    Listener self;
    // The count lives in the function itself. Call(2) goes through depths 2, 1 and 0 and continues
    // with 2, 3 and 4, so nested calls must run the same function and not a copy with its own
    // count.
    self = listeners->Add(Callback([&, count = 0](int depth) mutable {
        heard += std::to_string(++count) + " ";
        if (depth > 0)
            listeners->Call(depth - 1);
    }));
    EXPECT_EQ(Call(0), "1 ");
    EXPECT_EQ(Call(2), "2 3 4 ");
}

TEST_F(SharedFunctionsTest, AFunctionMayStepAsideForAWhile)
{
    Listener self;
    boost::function<void(int)> before;
    self = listeners->Add(Callback([&, count = 0](int) mutable {
        // The copy is taken while the count is still 0, yet the third call is expected to say 2.
        // Copies must therefore share the state of the function that is running.
        before = *self;
        *self = [&](int) {
            heard += "other ";
            *self = before;
        };
        heard += std::to_string(++count) + " ";
    }));
    for (char const* const expected : {"1 ", "other ", "2 "})
        EXPECT_EQ(Call(0), expected);
}

TEST_F(SharedFunctionsTest, VisitsEndAtTheFirstYes)
{
    Install("a");
    Install("b");
    int visits = 0;
    EXPECT_TRUE(listeners->VisitUntil([&](auto const&) { return ++visits == 1; }));
    EXPECT_EQ(visits, 1);
    EXPECT_FALSE(listeners->VisitUntil([](auto const&) { return false; }));
}

TEST_F(SharedFunctionsTest, AFailureStopsCallsButNoNews)
{
    TraceRecorder trace;
    Install("a", [] { throw std::runtime_error("no news wanted"); });
    Install("b");
    EXPECT_THROW(Call(1), std::runtime_error);
    EXPECT_EQ(heard, "");
    // Call let the exception out before "b" had its turn. Tell goes on to "b" and leaves the
    // message in the trace instead.
    listeners->Tell(2);
    EXPECT_EQ(heard, "b2 ");
    EXPECT_THAT(trace.PopText(), testing::HasSubstr("no news wanted"));
}

TEST_F(SharedFunctionsTest, OnlyAListMadeSoEmptiesItsFunctionsInTheEnd)
{
    for (bool const clears : {false, true}) {
        listeners = std::make_unique<Listeners>(clears);
        auto const listener = Install("a");
        // The listener outlives the list here, so it shows whether the list emptied the function
        // on its way out.
        listeners.reset();
        EXPECT_EQ(listener->empty(), clears);
    }
    CallFunction(Listener(), 1);
}

TEST_F(SharedFunctionsTest, AHostCallsOneOfThem)
{
    Install("a");
    auto const b = Install("b");
    Listeners::CallOne(b, 1);
    b->clear();
    Listeners::CallOne(b, 2);
    Listeners::CallOne(nullptr, 3);
    EXPECT_EQ(heard, "b1 ");
}

} // namespace
} // namespace zylcore::utility
