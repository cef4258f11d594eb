#pragma once

#include <cstddef>

namespace platform {

enum class CharacterBreak { First, Last };

// In a part of its own: where the text's first character ends, or its last one begins, as readers
// see them.
extern "C" std::size_t FindCharacterBreak(
    wchar_t const* text, std::size_t length, CharacterBreak which);

} // namespace platform
