#include "platform/user/characters.h"

#include "platform/base/parts.h"
#include "zylui/platform/user/user.h"

namespace {

constexpr wchar_t kFirstMark = 0x300; // what comes before stands for itself
constexpr int kLongest = 64;

std::size_t FindBreak(wchar_t const* text, std::ptrdiff_t length, platform::CharacterBreak which)
{
    using namespace platform;

    static auto* const find = LoadFunction<decltype(FindCharacterBreak)>(
        "libplatform_characters.so", "FindCharacterBreak");
    auto const units = static_cast<std::size_t>(length);
    if (units > 1 && find)
        return find(text, units, which);
    return which == CharacterBreak::First ? 1 : units - 1;
}

} // namespace

LPWSTR CharNextW(LPCWSTR current)
{
    auto const* end = current;
    if (*end)
        ++end;
    while (*end >= kFirstMark && end - current < kLongest)
        ++end;
    bool const isEnd = end == current;
    return const_cast<LPWSTR>(
        current + (isEnd ? 0 : FindBreak(current, end - current, platform::CharacterBreak::First)));
}

LPWSTR CharPrevW(LPCWSTR start, LPCWSTR current)
{
    if (current == start)
        return const_cast<LPWSTR>(start);
    auto const* base = current - 1;
    while (base > start && *base >= kFirstMark && current - base < kLongest)
        --base;
    return const_cast<LPWSTR>(
        base + FindBreak(base, current - base, platform::CharacterBreak::Last));
}
