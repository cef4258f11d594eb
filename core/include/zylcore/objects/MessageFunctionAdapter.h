#pragma once

#include "zylcore/objects/CheckedDynamicCast.h"

#include <utility>

namespace zylcore::utility {

// Lets a function of one message class stand where any message may come. Another message raises an
// error and does not reach the function.
template <class Message, class To, class Function> class MessageFunctionAdapter {
public:
    explicit MessageFunctionAdapter(Function function)
        : mFunction(std::move(function))
    {
    }

    void operator()(Message* message) const { mFunction(CheckedDynamicCast<To>(message)); }

private:
    Function mFunction;
};

} // namespace zylcore::utility
