#pragma once

#include "zylcore/objects/RefCountedObject.h"
#include "zylui/Export.h"

namespace zylui::drawbot {

// A gradient, which SurfaceInterface::ShadePath fills with.
class ZYLUI_API ShaderInterface : public zylcore::utility::RefCountedObject { };

class ZYLUI_API LinearShaderInterface : public ShaderInterface { };

class ZYLUI_API RadialShaderInterface : public ShaderInterface { };

} // namespace zylui::drawbot
