#pragma once

#include "zylcore/text/Text.h"
#include "zylui/Types.h"

#include <algorithm>
#include <optional>
#include <utility>

namespace zylui::ui {

// What people type finds names in any case, and an i those with a Turkish one.
inline UTF16String FoldTyped(UTF16String text)
{
    zylcore::utility::ToUpperCase(text);
    return zylcore::utility::FoldCase(std::move(text));
}

// The beginning of a name, of as many letters. An accent that is a sign of its own belongs to its
// letter.
inline UTF16String FoldStart(UTF16String name, std::size_t length)
{
    name = zylcore::utility::JoinAccents(std::move(name));
    name.resize(std::min(name.size(), length));
    return FoldTyped(std::move(name));
}

// The next row that begins with what people typed, from that place on and around the end. A row
// that cannot be chosen has no text.
template <class GetText>
std::optional<std::size_t> FindTyped(
    UTF16String const& typed, std::size_t first, std::size_t count, GetText const& getText)
{
    UTF16String const start = FoldStart(typed, typed.size());
    for (std::size_t i = 0; i < count; ++i) {
        std::size_t const row = (first + i) % count;
        if (FoldStart(getText(row), start.size()) == start)
            return row;
    }
    return {};
}

} // namespace zylui::ui
