#pragma once

#include "zylcore/objects/RefCountedObject.h"
#include "zylui/Export.h"
#include "zylui/Types.h"

namespace zylui::drawbot {

// A font of one face, style and size. All measures are in pixels; a count of -1 stands for the text
// up to its terminating zero.
class ZYLUI_API FontInterface : public zylcore::utility::RefCountedObject {
public:
    virtual float GetAscent() const = 0;
    virtual float GetDescent() const = 0;
    virtual float GetSize() const = 0;
    virtual float GetLeading() const = 0;

    virtual float MeasureStringWidth(wchar_t const* text, Long32 count) const = 0;
    virtual float MeasureMultiLineStringHeight(
        wchar_t const* text, float width, Long32 count) const = 0;
};

} // namespace zylui::drawbot
