#pragma once

#include "zylcore/objects/MessageFunctionAdapter.h"

#include <boost/function.hpp>
#include <boost/make_shared.hpp>
#include <boost/shared_ptr.hpp>

#include <functional>
#include <type_traits>
#include <utility>

namespace zylcore::utility {

// Makes any type of callback of a function. It takes what is told, or nothing of it:
//
//     button->NotifyWhenChanged(Callback([] { Save(); }));
//
// Where any message may come, it may take the one class of messages that it knows. Another one is
// reported and does not reach it.
//
//     button->NotifyWhenChanged(
//         Callback([](UI_ButtonChangedMessage* message) { Save(message->GetModKeys()); }));
template <class Function> class Callback {
public:
    explicit Callback(Function function)
        : mFunction(std::move(function))
    {
    }

    template <class Result, class... Arguments>
    operator boost::shared_ptr<boost::function<Result(Arguments...)>>() const
    {
        using Called = boost::function<Result(Arguments...)>;
        if constexpr (std::is_invocable_v<Function&, Arguments...>)
            return boost::make_shared<Called>(mFunction);
        else if constexpr (std::is_invocable_v<Function&>)
            return boost::make_shared<Called>(
                [call = mFunction](Arguments...) mutable -> Result { return call(); });
        else
            return boost::make_shared<Called>(
                ForOneMessage<Arguments...>(std::function(mFunction)));
    }

private:
    template <class Message, class Known>
    static auto ForOneMessage(std::function<void(Known*)> function)
    {
        using Sent = std::remove_pointer_t<Message>;
        static_assert(std::is_base_of_v<Sent, Known>,
            "A handler takes all that is told, nothing of it, or one class of the messages.");
        return MessageFunctionAdapter<Sent, Known, std::function<void(Known*)>>(
            std::move(function));
    }

    Function mFunction;
};

} // namespace zylcore::utility
