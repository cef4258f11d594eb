#pragma once

#include "zylcore/Export.h"

#include <type_traits>

namespace zylcore::utility {

[[noreturn]] ZYLCORE_API void ThrowInvalidTypeConversion();

// Raises an error for an object of another class, and for null. A const object stays const.
template <class To, class From> auto CheckedDynamicCast(From* object)
{
    using Result = std::conditional_t<std::is_const_v<From>, To const, To>;
    if (auto* const result = dynamic_cast<Result*>(object))
        return result;
    ThrowInvalidTypeConversion();
}

} // namespace zylcore::utility
