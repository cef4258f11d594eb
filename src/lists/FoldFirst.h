#pragma once

#include "zylcore/text/Text.h"
#include "zylui/ui/KeyboardEvent.h"

namespace zylui::controls {

// What lists and trees compare when people type to find something: null for an empty text
inline wchar_t FoldFirst(UTF16String const& text)
{
    return text.empty() ? L'\0' : zylcore::utility::FoldCase(text.substr(0, 1)).front();
}

inline wchar_t GetTypedLetter(ui::KeyboardEvent const& event)
{
    return event.GetNumCharacters() > 0 ? FoldFirst({event.GetCharacter(0)}) : L'\0';
}

} // namespace zylui::controls
