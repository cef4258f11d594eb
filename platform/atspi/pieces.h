#pragma once

#include "platform/user/characters.h"

#include <algorithm>
#include <cwctype>

namespace platform {

// What is read aloud at once. A word is so with the spaces behind it.
enum class PieceKind { Character, Word, Sentence, Line };

inline bool BeginsPiece(std::wstring_view text, std::size_t place, PieceKind kind)
{
    auto const isSpace = [&](std::size_t at) { return std::iswspace(std::wint_t(text[at])) != 0; };
    auto const before = place - 1;
    if (place == 0 || text[before] == L'\n')
        return true;
    if (place == text.size())
        return kind == PieceKind::Character;
    switch (kind) {
    case PieceKind::Character:
        return true;
    case PieceKind::Word:
        return !isSpace(place) && GetCharacters().FindWord(text, place).start == place;
    case PieceKind::Sentence: {
        if (isSpace(place)) // first, or many of them would take for ever
            return false;
        auto const end = text.find_last_not_of(L" \t", before);
        return end < before
            && std::wstring_view(L".!?\u2026").find(text[end]) != std::wstring_view::npos;
    }
    default:
        return false;
    }
}

// The one at the place, by a function that says where one begins
template <class Begins> Piece FindPiece(std::size_t length, std::size_t place, Begins const& begins)
{
    Piece piece = {std::min(place, length), std::min(place + 1, length)};
    while (!begins(piece.start))
        --piece.start;
    while (piece.end < length && !begins(piece.end))
        ++piece.end;
    return piece;
}

} // namespace platform
