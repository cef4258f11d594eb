/*
 * Throws the error for a failed type conversion, with the caller's key, category and code.
 */
#include "zylcore/objects/CheckedDynamicCast.h"

#include "zylcore/errors/Error.h"

namespace zylcore::utility {

void ThrowInvalidTypeConversion(char const* key, ULong32 category, Long32 code)
{
    config::ThrowError(config::ErrorLevel::kError, key, category, code, true);
}

} // namespace zylcore::utility
