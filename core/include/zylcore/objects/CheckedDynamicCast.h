#pragma once

#include "zylcore/Export.h"
#include "zylcore/Types.h"

#include <type_traits>

namespace zylcore::utility {

constexpr char kInvalidTypeConversion[] =
    "$$$/zylcore/utility/Error/InvalidTypeConversion=Invalid type conversion.";

[[noreturn]] ZYLCORE_API void ThrowInvalidTypeConversion(
    char const* key = kInvalidTypeConversion, ULong32 category = 105, Long32 code = 21);

// Raises the error for an object of another class, and for null. A const object stays const.
template <class To, class From>
auto CheckedDynamicCast(From* object, char const* key = kInvalidTypeConversion,
    ULong32 category = 105, Long32 code = 21)
{
    using Result = std::conditional_t<std::is_const_v<From>, To const, To>;
    if (auto* const result = dynamic_cast<Result*>(object))
        return result;
    ThrowInvalidTypeConversion(key, category, code);
}

} // namespace zylcore::utility
