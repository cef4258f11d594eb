#pragma once

#include "zylcore/objects/RefCountedObject.h"
#include "zylui/Export.h"

namespace zylui::drawbot {

// What SurfaceInterface::FillPath fills with.
class ZYLUI_API BrushInterface : public zylcore::utility::RefCountedObject { };

} // namespace zylui::drawbot
