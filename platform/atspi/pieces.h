#pragma once

#include "platform/user/characters.h"
#include "zylui/platform/user/user.h"

#include <cwctype>
#include <string>

namespace platform {

// What is read aloud at once. Words and sentences are so with the spaces behind them.
enum class PieceKind { Character, Word, Sentence, Line };

// The one at the place; behind the last letter, the one that people type on
inline Piece FindPiece(std::wstring const& text, std::size_t place, PieceKind kind)
{
    auto const isSpace = [&](std::size_t at) { return std::iswspace(std::wint_t(text[at])) != 0; };
    auto const beginsLine = [&](std::size_t at) { return at == 0 || text[at - 1] == L'\n'; };
    auto const beginsSentence = [&](std::size_t at) {
        if (isSpace(at)) // first, or many of them would take for ever
            return false;
        auto const end = text.find_last_not_of(L" \t", at - 1);
        return end < at - 1
            && std::wstring_view(L".!?\u2026").find(text[end]) != std::wstring_view::npos;
    };

    if (kind == PieceKind::Character) {
        auto const* const start = text.c_str() + place;
        return {place, place + static_cast<std::size_t>(CharNextW(start) - start)};
    }
    if (place == text.size()) {
        if (beginsLine(place))
            return {place, place};
        --place;
    }
    if (kind == PieceKind::Word) {
        while (isSpace(place) && !beginsLine(place))
            --place;
        Piece word = GetCharacters().FindWord(text, place);
        while (word.end < text.size() && isSpace(word.end) && !beginsLine(word.end))
            ++word.end;
        return word;
    }
    auto const begins = [&](std::size_t at) {
        return beginsLine(at) || (kind == PieceKind::Sentence && beginsSentence(at));
    };
    Piece piece = {place, place + 1};
    while (!begins(piece.start))
        --piece.start;
    while (piece.end < text.size() && !begins(piece.end))
        ++piece.end;
    return piece;
}

} // namespace platform
