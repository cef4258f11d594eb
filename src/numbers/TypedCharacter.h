#pragma once

#include "ui/TypedCharacter.h"
#include "zylcore/numbers/Numbers.h"

namespace zylui::controls {

using ui::GetTypedCharacter;

inline bool IsPunctuationOfNumbers(wchar_t character)
{
    auto const& user = zylcore::utility::GetUserPunctuation();
    return character == L'.' || character == L',' || character == user.decimal
        || character == user.group;
}

} // namespace zylui::controls
