#pragma once

#include "zylcore/objects/RefCountedObject.h"
#include "zylui/Export.h"
#include "zylui/Types.h"

namespace zylui::drawbot {

class SurfaceInterface;

// Drawing that is kept to be shown again by SurfaceInterface::DrawCache.
class ZYLUI_API CacheInterface : public zylcore::utility::RefCountedObject {
public:
    // The surface to draw the kept picture on; null when none could be made.
    virtual SurfaceInterface* GetSurface() const = 0;

    // Whether the picture would look the same if it were drawn anew on that surface for that rect.
    virtual bool IsValid(SurfaceInterface const& surface, RectT<float> const& rect) const = 0;
};

} // namespace zylui::drawbot
