#pragma once

#include "ui/TypedCharacter.h"
#include "zylcore/numbers/Numbers.h"

namespace zylui::controls {

using ui::GetTypedCharacter;

inline bool IsPunctuationOfNumbers(wchar_t character)
{
    using namespace zylcore::utility;
    for (auto const& each : {NumberPunctuation(), GetUserPunctuation(), kArabicPunctuation}) {
        if (character == each.decimal || character == each.group)
            return true;
    }
    return false;
}

} // namespace zylui::controls
