#pragma once

#include "zylui/drawbot/FontInterface.h"

#include <memory>

namespace zylui::drawbot {

class MeasuringContext;
class OSSupplier;
struct SharedFont;

// A light object over a GDI+ font that equal fonts of the same thread share.
class ZYLUI_API OSFontInterface : public FontInterface {
public:
    OSFontInterface(OSSupplier const* supplier, wchar_t const* familyName, wchar_t const* styleName,
        float size);

    SharedFont const& GetFont() const { return *mFont; }

    // Exact widths take in the blanks at the end, and room for letters that reach beyond the ends.
    float MeasureWidth(wchar_t const* text, Long32 count, bool exact) const;

    // FontInterface
    float GetAscent() const override;
    float GetDescent() const override;
    float GetSize() const override;
    float GetLeading() const override;
    float MeasureStringWidth(wchar_t const* text, Long32 count) const override;
    float MeasureMultiLineStringHeight(
        wchar_t const* text, float width, Long32 count) const override;

private:
    std::shared_ptr<SharedFont const> mFont;
    std::shared_ptr<MeasuringContext> mMeasuringContext;
};

} // namespace zylui::drawbot
