/*
 * Finds where characters and words begin and end, for moving through text and deleting from it.
 * The functions that step by character first cut out a short run around the place and let the
 * object from GetCharacters decide within it. That object comes from a separate library if it can
 * be had; otherwise the simple rules here apply, which take each wchar_t as a character and split
 * words at spaces.
 */
#include "platform/user/characters.h"

#include "platform/base/parts.h"
#include "zylui/platform/user/user.h"

#include <algorithm>

namespace platform {
namespace {

constexpr wchar_t kFirstMark = 0x300; // what comes before stands for itself
constexpr std::ptrdiff_t kLongest = 64;

wchar_t const* FindLast(wchar_t const* start, wchar_t const* end, CharacterBreak which)
{
    if (end == start)
        return start;
    auto const* base = end - 1;
    // Goes back to a unit below kFirstMark, which can't belong to what precedes it, or stops at 64
    // units. In "ae" followed by U+0301 the run starts at the e.
    while (base > start && *base >= kFirstMark && end - base < kLongest)
        --base;
    std::wstring_view const text(base, static_cast<std::size_t>(end - base));
    return base + (text.size() > 1 ? GetCharacters().FindBreak(text, which) : 0);
}

} // namespace

// The text must not be empty, or size() - 1 wraps around.
std::size_t Characters::FindBreak(std::wstring_view text, CharacterBreak which) const
{
    return which == CharacterBreak::First ? 1 : text.size() - 1;
}

// Takes a place up to the text's length. In "ab  cd", place 3 gives the gap from 2 to 4, and place
// 6 an empty one at the end.
Characters::Word Characters::FindWord(std::wstring_view text, std::size_t place) const
{
    bool const isWord = place < text.size() && text[place] > L' ';
    auto const isOther = [=](wchar_t c) { return (c > L' ') != isWord; };
    auto const here = text.begin() + static_cast<std::ptrdiff_t>(place);
    auto const start = std::find_if(std::make_reverse_iterator(here), text.rend(), isOther).base();
    auto const end = std::find_if(here, text.end(), isOther);
    return {{static_cast<std::size_t>(start - text.begin()),
                static_cast<std::size_t>(end - text.begin())},
        isWord};
}

std::size_t Characters::FindNextWord(std::wstring_view text, std::size_t place) const
{
    auto const here = FindWord(text, place);
    return here.isWord ? FindWord(text, here.end).end : here.end;
}

// From 4 in "ab  cd" it meets the gap that starts at 2, then the word before it, and returns 0.
std::size_t Characters::FindPreviousWord(std::wstring_view text, std::size_t place) const
{
    auto const before = FindWord(text, place ? place - 1 : 0);
    return before.isWord || !before.start ? before.start : FindWord(text, before.start - 1).start;
}

bool Characters::RunsRight(std::wstring_view) const
{
    return true;
}

bool Characters::MayPart(std::wstring_view, std::wstring_view, bool) const
{
    return true;
}

Characters const& GetCharacters()
{
    static Characters const simple;
    static PartFunction<decltype(GetAllCharacters)> find{
        "libplatform_characters.so", "GetAllCharacters"};
    return find ? *find() : simple;
}

std::size_t FindLastSign(std::wstring_view text)
{
    auto const* const start = text.data();
    return static_cast<std::size_t>(
        FindLast(start, start + text.size(), CharacterBreak::LastSign) - start);
}

} // namespace platform

using namespace platform;

LPWSTR CharNextW(LPCWSTR current)
{
    auto const* end = current;
    if (*end)
        ++end;
    // The terminating zero is below kFirstMark and ends the run; at the end of the text the
    // pointer comes back unmoved.
    while (*end >= kFirstMark && end - current < kLongest)
        ++end;
    std::wstring_view const text(current, static_cast<std::size_t>(end - current));
    return const_cast<LPWSTR>(current
        + (text.size() > 1 ? GetCharacters().FindBreak(text, CharacterBreak::First) : text.size()));
}

LPWSTR CharPrevW(LPCWSTR start, LPCWSTR current)
{
    return const_cast<LPWSTR>(FindLast(start, current, CharacterBreak::Last));
}
