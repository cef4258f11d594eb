#pragma once

// What fonts and surfaces share to set text with GDI+.

#include "zylui/Types.h"
#include "zylui/drawbot/DrawbotTypes.h"
#include "zylui/drawbot/OSFontInterface.h"

#include <memory>
#include <mutex>
#include <string_view>

namespace zylui::drawbot {

constexpr float kEndless = 100000; // for the sides of boxes that do not limit their text

// Of texts that are measured and aligned with the blanks at their end.
constexpr int kExactFormatFlags = Gdiplus::StringFormatFlagsNoFitBlackBox
    | Gdiplus::StringFormatFlagsNoClip | Gdiplus::StringFormatFlagsMeasureTrailingSpaces;

std::shared_ptr<SharedFont const> GetSharedFont(
    wchar_t const* familyName, wchar_t const* styleName, float size);

// A small picture that texts are measured on when there is no surface.
class MeasuringContext {
public:
    MeasuringContext();
    ~MeasuringContext(); // the last one takes the fonts and widths along that its thread keeps

    // Exact widths count the blanks at the end and the overhang at both ends. The latest widths of
    // each thread are kept.
    float MeasureWidth(SharedFont const& font, std::wstring_view text, bool exact);
    float MeasureHeight(SharedFont const& font, std::wstring_view text, float width);

private:
    void ApplyScale(PointT<float> const& scale);

    Gdiplus::Bitmap mBitmap;
    Gdiplus::Graphics mGraphics;
    std::mutex mMutex;
};

bool IsClearTypeOn();
Gdiplus::TextRenderingHint GetTextRenderingHint(
    AntiAliasPolicy antiAlias, TextDisplayPolicy textDisplay);

} // namespace zylui::drawbot
