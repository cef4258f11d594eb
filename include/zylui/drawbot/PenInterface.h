#pragma once

#include "zylcore/objects/RefCountedObject.h"
#include "zylui/Export.h"
#include "zylui/drawbot/DrawbotTypes.h"

namespace zylui::drawbot {

// What SurfaceInterface::StrokePath draws lines with.
class ZYLUI_API PenInterface : public zylcore::utility::RefCountedObject {
public:
    virtual void SetWidth(float width) = 0;
    virtual float GetWidth() const = 0;

    virtual void SetMiterLimit(float limit) = 0;
    virtual float GetMiterLimit() const = 0;

    virtual void SetLineJoin(LineJoinType join) = 0;
    virtual LineJoinType GetLineJoin() const = 0;

    virtual void SetLineCap(LineCapType cap) = 0;
    virtual LineCapType GetLineCap() const = 0;

    // Lengths of dashes and gaps in turn, in pen widths. Note that the two take their arguments in
    // opposite order.
    virtual void SetDashArray(float const* dashes, int count) = 0;
    virtual void GetDashArray(int count, float* dashes) const = 0;
    virtual int GetDashCount() const = 0;
};

} // namespace zylui::drawbot
