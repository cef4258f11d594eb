#pragma once

// The value types of the core library under the names that the interfaces of this one use them by.

#include "zylcore/Flags.h"
#include "zylcore/Types.h"
#include "zylcore/values/MatrixT.h"
#include "zylcore/values/PointT.h"
#include "zylcore/values/RectT.h"
#include "zylcore/values/ScaleMatrixT.h"

namespace zylui {

using zylcore::Long32;
using zylcore::ULong32;
using zylcore::UTF16String;
using zylcore::UTF8String;
using zylcore::geom::MatrixT;
using zylcore::geom::PointT;
using zylcore::geom::RectT;
using zylcore::geom::ScaleMatrixT;
using zylcore::utility::Flags;

} // namespace zylui
