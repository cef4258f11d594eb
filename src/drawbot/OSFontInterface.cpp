/*
 * Measures text with a shared font and the supplier's measuring context. Both measuring methods
 * first turn the pointer and count into a view through GetText.
 */
#include "zylui/drawbot/OSFontInterface.h"

#include "GdiplusText.h"

#include "zylui/drawbot/OSSupplier.h"

#include <cwchar>

namespace zylui::drawbot {

namespace {

// A count reaches no further than the text.
std::wstring_view GetText(wchar_t const* text, Long32 count)
{
    if (!text)
        return {};
    return {text, count < 0 ? std::wcslen(text) : wcsnlen(text, count)};
}

} // namespace

OSFontInterface::OSFontInterface(
    OSSupplier const* supplier, wchar_t const* familyName, wchar_t const* styleName, float size)
    : mFont(GetSharedFont(familyName, styleName, size))
    , mMeasuringContext(supplier->mMeasuringContext)
{
}

float OSFontInterface::MeasureWidth(wchar_t const* text, Long32 count, bool exact) const
{
    return mMeasuringContext->MeasureWidth(*mFont, GetText(text, count), exact);
}

float OSFontInterface::MeasureMultiLineStringHeight(
    wchar_t const* text, float width, Long32 count) const
{
    return mMeasuringContext->MeasureHeight(*mFont, GetText(text, count), width);
}

} // namespace zylui::drawbot
