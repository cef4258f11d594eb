#pragma once

#include "zylcore/proplist/PropList.h"
#include "zylui/Export.h"
#include "zylui/Types.h"
#include "zylui/drawbot/ColorRGBA.h"

#include <cmath>

namespace zylui::ui {

using zylcore::proplist::PropList;

// What the lists are that stand for one value. Their key is kArchivedType.
enum ArchivedType : Long32 {
    kArchivedRect = 1,
    kArchivedEnum = 2,
    kArchivedColor = 3,
    kArchivedConstraints = 4,
};
constexpr char kArchivedTypeKey[] = ".aptype";

// A choice is archived as its place among the values, -1 for none of them. The names, if given, are
// for people who read the archive.
ZYLUI_API void WriteEnumProperty(UTF8String const& key, Long32 const* values,
    char const* const* names, std::size_t count, Long32 value, PropList& list);
// -1 without one
ZYLUI_API Long32 ReadEnumProperty(
    UTF8String const& key, PropList const& list, Long32 unselected = -1);

ZYLUI_API void WriteColorProperty(
    UTF8String const& key, drawbot::ColorRGBA const& color, PropList& list);

// Opaque black without a colour. Components that are missing are 0.
ZYLUI_API drawbot::ColorRGBA ReadColorProperty(UTF8String const& key, PropList const& list);

// Archives come from anywhere. A number that is none counts as absent.
template <class T> bool ReadArchivedValue(PropList const& list, UTF8String const& key, T& value)
{
    T read{};
    if (!list.GetValue(key, read))
        return false;
    if constexpr (std::is_floating_point_v<T>) {
        if (!std::isfinite(read))
            return false;
    }
    value = std::move(read);
    return true;
}

constexpr bool IsFontSize(float size)
{
    constexpr float kLargest = 10000; // beyond any window
    return size > 0 && size <= kLargest;
}

} // namespace zylui::ui
