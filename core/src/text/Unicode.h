#pragma once

#include "zylcore/numbers/Numbers.h"

namespace zylcore::utility {

// What the tables of Unicode say. They are a library of their own, since loading them takes as long
// as opening a window.
struct Unicode {
    wchar_t (*toLower)(wchar_t unit);
    wchar_t (*toUpper)(wchar_t unit);
    wchar_t (*toTitle)(wchar_t unit);
    wchar_t (*fold)(wchar_t unit);
    wchar_t (*join)(wchar_t letter, wchar_t accent);
    bool (*isLetter)(wchar_t unit);
    bool (*isWhiteSpace)(wchar_t unit);
    NumberPunctuation (*readUserPunctuation)();
};

extern "C" Unicode const* GetUnicodeTables(); // in that library

// The same for every character. Plain English needs no tables.
wchar_t ToLower(wchar_t unit);
wchar_t ToUpper(wchar_t unit);
wchar_t ToTitle(wchar_t unit);
wchar_t Fold(wchar_t unit); // alike for all forms of a letter
wchar_t Join(wchar_t letter, wchar_t accent); // 0 where no character is both
bool IsLetter(wchar_t unit);
bool IsWhiteSpace(wchar_t unit);
NumberPunctuation ReadUserPunctuation();

} // namespace zylcore::utility
