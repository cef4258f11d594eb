#pragma once

#include <cstddef>

namespace platform {

enum class CharacterBreak { First, Last };

// In a part of its own: where the text's first character ends, or its last one begins, as readers
// see them.
extern "C" std::size_t FindCharacterBreak(
    wchar_t const* text, std::size_t length, CharacterBreak which);

struct WordEnds {
    std::size_t start, end;
};

// There too: the word that has the character at a place, also in scripts without blanks.
extern "C" WordEnds FindWord(wchar_t const* text, std::size_t length, std::size_t place);

} // namespace platform
