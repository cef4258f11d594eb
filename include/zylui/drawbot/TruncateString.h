#pragma once

#include "zylui/Export.h"
#include "zylui/Types.h"
#include "zylui/drawbot/DrawbotTypes.h"

namespace zylui::drawbot {

class FontInterface;

// The longest form of the text that is narrower than the width; a text that fits is left as it is.
ZYLUI_API UTF16String TruncateString(
    FontInterface const& font, wchar_t const* text, TextTruncation truncation, float width);

// Measures a long text only as far as it may be seen.
ZYLUI_API bool FitsIntoWidth_(FontInterface const& font, wchar_t const* text, float width);

// Leaves out the middle of a long path. From a count of 8 on, the first 7 characters stay.
ZYLUI_API void GeneratePathEllipsisString(
    UTF16String const& source, ULong32 count, UTF16String& result);

} // namespace zylui::drawbot
