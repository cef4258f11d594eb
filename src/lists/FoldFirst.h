#pragma once

#include "zylcore/text/Text.h"
#include "zylui/Types.h"

namespace zylui::controls {

// What lists and trees compare when people type to find something: null for an empty text
inline wchar_t FoldFirst(UTF16String const& text)
{
    return text.empty() ? L'\0' : zylcore::utility::FoldCase(text.substr(0, 1)).front();
}

} // namespace zylui::controls
