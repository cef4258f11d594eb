#pragma once

#include "zylcore/Export.h"
#include "zylcore/Types.h"

#include <cstddef>
#include <initializer_list>

namespace zylcore::utility {

// Letters change one by one by Unicode's simple mapping, alike in every locale.
ZYLCORE_API void ToLowerCase(UTF16String& text);
ZYLCORE_API void ToUpperCase(UTF16String& text);
ZYLCORE_API void ToTitleCase(UTF16String& text); // the first letter of each word
ZYLCORE_API UTF16String LowerCase(UTF16String text);

// Folded texts are equal when the texts differ in case only.
ZYLCORE_API UTF16String FoldCase(UTF16String text);
ZYLCORE_API bool EqualIgnoringCase(UTF16String const& a, UTF16String const& b);

// Letters and their accents in one character where there is one, as people type them. Names of
// files may have them apart.
ZYLCORE_API UTF16String JoinAccents(UTF16String text);

// Type 0 is CR LF, the separator of multi-line texts on every platform; type 1 is CR.
ZYLCORE_API UTF16String GetLineEnding(int type);
ZYLCORE_API void ConvertLineEndings(
    int type, UTF16String& text); // from any mix of CR LF, CR and LF

// Of the character that the unit belongs to, with its accents and all that is joined to it
ZYLCORE_API std::size_t FindCharacterStart(UTF16String const& text, std::size_t index);

// The first or the last units, fewer where the cut would split a character.
ZYLCORE_API UTF16String TruncateStringToNumChars(
    UTF16String const& text, std::size_t count, bool fromEnd);

// Puts the values in place of "@0" to "@9", or of another mark with a digit; nothing where there is
// no value. Marks inside the values stay.
ZYLCORE_API UTF16String ReplaceInString(
    UTF16String const& pattern, std::initializer_list<UTF16String> values, wchar_t mark = L'@');

// A single "&" marks the letter after it as the mnemonic, "&&" shows one "&". Before a blank or at
// the end it is a plain character: "Save & Close". The first marker's place, or the place of its
// letter in the displayed text; npos without one.
ZYLCORE_API std::size_t LocateSingleAmpersandInString(
    UTF16String const& text, bool inDisplayedText);
ZYLCORE_API void StripDisplayString(UTF16String& text);

ZYLCORE_API void ValidateForHex(UTF16String& text); // keeps hexadecimal digits

// The decimal number at the start of the text, after blanks; 0 if there is none or it needs more
// than 32 bits.
ZYLCORE_API ULong32 ReadUnsigned(UTF16String const& text);

} // namespace zylcore::utility
