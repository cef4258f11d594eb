#include "zylcore/objects/CheckedDynamicCast.h"

#include "zylcore/errors/Error.h"

namespace zylcore::utility {

void ThrowInvalidTypeConversion()
{
    config::ThrowError(config::ErrorLevel::kError,
        "$$$/zylcore/utility/Error/InvalidTypeConversion=Invalid type conversion.", 105, 21, true);
}

} // namespace zylcore::utility
