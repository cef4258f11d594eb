/*
 * Raises the error that reports a matrix without an inverse, so that callers share one message.
 */
#include "zylcore/values/MatrixT.h"

#include "zylcore/errors/Error.h"

namespace zylcore::geom {

void ThrowNonInvertableMatrix()
{
    config::ThrowError(config::ErrorLevel::kError,
        "$$$/zylcore/geom/matrix/Error/NonInvertableMatrix=Matrix cannot be inverted.", 107, 0,
        true);
}

} // namespace zylcore::geom
