/*
 * Checks two ways from a base message to the derived class that a receiver wants. The cast raises
 * code 21 when the object doesn't fit, whereas the adapter skips its handler and leaves a line in
 * the trace.
 */
#include "support/RaisedCode.h"
#include "support/TraceRecorder.h"
#include "zylcore/objects/CheckedDynamicCast.h"
#include "zylcore/objects/MessageFunctionAdapter.h"

#include <boost/function.hpp>
#include <gmock/gmock.h>

namespace zylcore::utility {
namespace {

// A virtual function makes the class polymorphic, without which no cast could find the real class
// at run time.
struct Message {
    virtual ~Message() = default;
};
struct Changed : Message { };
struct ButtonChanged : Changed { };
struct Hover : Message { };

TEST(CheckedDynamicCastTest, RaisesForOtherClassesAndForNull)
{
    ButtonChanged button;
    Hover hover;
    Message const& constant = button;
    // The static_cast hides the real class, so the answer has to come from the object itself.
    EXPECT_EQ(CheckedDynamicCast<Changed>(static_cast<Message*>(&button)), &button);
    EXPECT_EQ(CheckedDynamicCast<Changed>(&constant), &button);
    EXPECT_EQ(RaisedCode([&] { CheckedDynamicCast<Changed>(static_cast<Message*>(&hover)); }), 21);
    EXPECT_EQ(RaisedCode([] { CheckedDynamicCast<Changed>(static_cast<Message*>(nullptr)); }), 21);
}

TEST(MessageFunctionAdapterTest, HandsOverMessagesOfItsClassOnly)
{
    Message* heard = nullptr;
    using Handler = boost::function<void(Changed*)>;
    boost::function<void(Message*)> const function =
        MessageFunctionAdapter<Message, Changed, Handler>(
            [&](Changed* message) { heard = message; });

    // A class derived from Changed counts as Changed and reaches the handler too.
    ButtonChanged button;
    function(&button);
    EXPECT_EQ(heard, &button);

    heard = nullptr;
    Hover hover;
    // Recording starts before the call that is expected to write the trace.
    TraceRecorder trace;
    function(&hover);
    EXPECT_EQ(heard, nullptr);
    EXPECT_THAT(trace.PopText(), testing::ContainsRegex("Changed .* where .*Hover"));
}

} // namespace
} // namespace zylcore::utility
