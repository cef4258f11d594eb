#include "zylcore/errors/Error.h"
#include "zylcore/objects/CheckedDynamicCast.h"
#include "zylcore/objects/MessageFunctionAdapter.h"

#include <boost/function.hpp>
#include <gtest/gtest.h>

namespace zylcore::utility {
namespace {

struct Message {
    virtual ~Message() = default;
};
struct Changed : Message { };
struct ButtonChanged : Changed { };
struct Hover : Message { };

template <class Action> void ExpectInvalidConversion(Action action)
{
    try {
        action();
        ADD_FAILURE() << "no error";
    } catch (config::Error const& error) {
        EXPECT_EQ(error.GetCategory(), 105u);
        EXPECT_EQ(error.GetCode(), 21);
    }
}

TEST(CheckedDynamicCastTest, RaisesForOtherClassesAndForNull)
{
    ButtonChanged button;
    Hover hover;
    Message const& constant = button;
    EXPECT_EQ(CheckedDynamicCast<Changed>(static_cast<Message*>(&button)), &button);
    EXPECT_EQ(CheckedDynamicCast<Changed>(&constant), &button);
    ExpectInvalidConversion([&] { CheckedDynamicCast<Changed>(static_cast<Message*>(&hover)); });
    ExpectInvalidConversion([] { CheckedDynamicCast<Changed>(static_cast<Message*>(nullptr)); });
}

TEST(MessageFunctionAdapterTest, HandsOverMessagesOfItsClassOnly)
{
    Message* heard = nullptr;
    using Handler = boost::function<void(Changed*)>;
    boost::function<void(Message*)> const function =
        MessageFunctionAdapter<Message, Changed, Handler>(
            [&](Changed* message) { heard = message; });

    ButtonChanged button;
    function(&button);
    EXPECT_EQ(heard, &button);

    heard = nullptr;
    Hover hover;
    ExpectInvalidConversion([&] { function(&hover); });
    EXPECT_EQ(heard, nullptr);
}

} // namespace
} // namespace zylcore::utility
