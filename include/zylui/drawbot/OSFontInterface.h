#pragma once

#include "zylui/drawbot/FontInterface.h"
#include "zylui/platform/platform.h"

#include <memory>

namespace zylui::drawbot {

class MeasuringContext;
class OSSupplier;

// A GDI+ font with its measures in pixels. Equal fonts of a thread share one.
struct SharedFont {
    SharedFont(wchar_t const* familyName, Gdiplus::FontStyle style, float emSize);

    Gdiplus::Font font;
    float size;
    float overhang; // how far letters may reach beyond the ends of their text
    float ascent;
    float descent;
    float leading;
    unsigned long long const serial; // never given to another font, unlike an address
};

// A light object over a GDI+ font that equal fonts of the same thread share.
class ZYLUI_API OSFontInterface : public FontInterface {
public:
    OSFontInterface(OSSupplier const* supplier, wchar_t const* familyName, wchar_t const* styleName,
        float size);

    SharedFont const& GetFont() const { return *mFont; }

    // Exact widths take in the blanks at the end, and room for letters that reach beyond the ends.
    float MeasureWidth(wchar_t const* text, Long32 count, bool exact) const;

    // FontInterface
    float GetAscent() const override { return mFont->ascent; }
    float GetDescent() const override { return mFont->descent; }
    float GetSize() const override { return mFont->size; }
    float GetLeading() const override { return mFont->leading; }
    float MeasureStringWidth(wchar_t const* text, Long32 count) const override
    {
        return MeasureWidth(text, count, true);
    }
    float MeasureMultiLineStringHeight(
        wchar_t const* text, float width, Long32 count) const override;

private:
    std::shared_ptr<SharedFont const> mFont;
    std::shared_ptr<MeasuringContext> mMeasuringContext;
};

} // namespace zylui::drawbot
