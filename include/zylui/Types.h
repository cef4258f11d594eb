#pragma once

// What all of this library uses of the core one, under the names of its interfaces: values, and the
// words for callbacks.

#include "zylcore/Flags.h"
#include "zylcore/Types.h"
#include "zylcore/objects/CallFunction.h"
#include "zylcore/objects/Connections.h"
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
using zylcore::utility::Callback;
using zylcore::utility::CallFunction;
using zylcore::utility::Connections;
using zylcore::utility::Flags;

} // namespace zylui
