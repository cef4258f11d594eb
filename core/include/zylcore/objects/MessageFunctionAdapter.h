#pragma once

#include "zylcore/Export.h"
#include "zylcore/objects/CheckedDynamicCast.h"

#include <typeinfo>
#include <utility>

namespace zylcore::utility {

ZYLCORE_API void ReportWrongMessage(std::type_info const& expected, std::type_info const& sent);

// Lets a function of one message class stand where any message may come. Another message does not
// reach the function: that is reported, and those who hear of it next still do.
template <class Message, class To, class Function> class MessageFunctionAdapter {
public:
    explicit MessageFunctionAdapter(Function function)
        : mFunction(std::move(function))
    {
    }

    void operator()(Message* message) const
    {
        if (!message)
            ThrowInvalidTypeConversion();
        if (auto* const expected = dynamic_cast<To*>(message))
            mFunction(expected);
        else
            ReportWrongMessage(typeid(To), typeid(*message));
    }

private:
    Function mFunction;
};

} // namespace zylcore::utility
