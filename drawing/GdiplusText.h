#pragma once

// What fonts and surfaces share to set text with GDI+.

#include "platform/platform.h"
#include "zylui/Types.h"
#include "zylui/drawbot/DrawbotTypes.h"

#include <memory>
#include <mutex>
#include <string_view>

namespace zylui::drawbot {

constexpr float kEndless = 100000; // for the sides of boxes that do not limit their text

// A GDI+ font with its measures in pixels. Equal fonts of a thread share one.
struct SharedFont {
    SharedFont(wchar_t const* familyName, Gdiplus::FontStyle style, float emSize);

    Gdiplus::Font font;
    float size;
    float ascent;
    float descent;
    float leading;
    unsigned long long const serial; // never given to another font, unlike an address
};

std::shared_ptr<SharedFont const> GetSharedFont(
    wchar_t const* familyName, wchar_t const* styleName, float size);

// A small picture that texts are measured on when there is no surface.
class MeasuringContext {
public:
    MeasuringContext();
    ~MeasuringContext(); // the last one takes the fonts and widths along that its thread keeps

    // Exact widths follow the ink. The latest widths of each thread are kept.
    float MeasureWidth(SharedFont const& font, std::wstring_view text, bool exact);
    float MeasureHeight(SharedFont const& font, std::wstring_view text, float width);

private:
    PointT<float> ApplyInterfaceScale();

    Gdiplus::Bitmap mBitmap;
    Gdiplus::Graphics mGraphics;
    std::mutex mMutex;
};

bool IsClearTypeOn();
Gdiplus::TextRenderingHint GetTextRenderingHint(
    AntiAliasPolicy antiAlias, TextDisplayPolicy textDisplay);

// The text with blanks and a full stop behind, so that GDI+ leaves its last letter whole. Empty for
// texts that are set as they are: short numbers and those of several lines.
std::wstring PadForSingleLine(std::wstring_view text);

} // namespace zylui::drawbot
