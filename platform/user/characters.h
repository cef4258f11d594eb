#pragma once

#include <cstddef>
#include <string_view>

namespace platform {

// A part of a text that people take as one, such as a word
struct Piece {
    std::size_t start, end;
};

enum class CharacterBreak {
    First, // where the text's first character ends, as readers see them
    Last, // where its last one begins
    LastSign, // and in that the sign typed last, where a syllable is written with several
};

// What is known of all scripts. These rules here are simple ones, for where the part that knows
// more is missing.
class Characters {
public:
    virtual ~Characters() = default;

    virtual std::size_t FindBreak(std::wstring_view text, CharacterBreak which) const;

    struct Word : Piece {
        bool isWord; // or what stands between two
    };
    virtual Word FindWord(std::wstring_view text, std::size_t place) const;
    // The start of the next word, or of the one that begins last before the place
    virtual std::size_t FindNextWord(std::wstring_view text, std::size_t place) const;
    virtual std::size_t FindPreviousWord(std::wstring_view text, std::size_t place) const;

    // Whether a paragraph is written to the right, as its first letter is
    virtual bool RunsRight(std::wstring_view paragraph) const;
    // Whether two parts of one can be laid out without each other. Words that run otherwise than
    // the paragraph must not be parted: the second one would stand on the wrong side.
    virtual bool MayPart(std::wstring_view before, std::wstring_view behind, bool runsRight) const;
};

Characters const& GetCharacters();
extern "C" Characters const* GetAllCharacters(); // in a part of its own

// Else a text is written from left to right, and nobody need ask.
constexpr bool MayRunLeft(wchar_t c)
{
    return c >= 0x590
        && (c < 0x900 || c == 0x200F || c == 0x202B || c == 0x202E || c == 0x2067
            || (c >= 0xFB1D && c < 0xFE00) || (c >= 0xFE70 && c < 0xFEFF)
            || (c >= 0x10800 && c < 0x11000) || (c >= 0x1E800 && c < 0x1F000));
}

std::size_t FindLastSign(std::wstring_view text); // what Backspace takes at its end

} // namespace platform
