#include "zylui/archives/ArchivedValues.h"

#include "zylcore/text/Convert.h"

#include <algorithm>

namespace zylui::ui {

void WriteEnumProperty(UTF8String const& key, Long32 const* values, char const* const* names,
    std::size_t count, Long32 value, PropList& list)
{
    auto const found = std::find(values, values + count, value);
    PropList& choice = list.NewSubList(key);
    choice.SetValue(kArchivedTypeKey, Long32(kArchivedEnum));
    choice.SetValue(
        "selected", found == values + count ? Long32(-1) : static_cast<Long32>(found - values));
    if (!names)
        return;
    std::vector<UTF16String> items;
    std::transform(names, names + count, std::back_inserter(items),
        [](char const* name) { return zylcore::utility::AsciiToUTF16(name); });
    choice.SetValue("items", items);
}

Long32 ReadEnumProperty(UTF8String const& key, PropList const& list, Long32 unselected)
{
    auto const* const choice = list.GetSubList(key);
    if (!choice)
        return -1;
    choice->GetValue("selected", unselected);
    return unselected;
}

void WriteColorProperty(UTF8String const& key, drawbot::ColorRGBA const& color, PropList& list)
{
    PropList& parts = list.NewSubList(key);
    parts.SetValue(kArchivedTypeKey, Long32(kArchivedColor));
    parts.SetValue("red", color.GetRed());
    parts.SetValue("green", color.GetGreen());
    parts.SetValue("blue", color.GetBlue());
    parts.SetValue("alpha", color.GetAlpha());
}

drawbot::ColorRGBA ReadColorProperty(UTF8String const& key, PropList const& list)
{
    auto const* const parts = list.GetSubList(key);
    if (!parts)
        return {0, 0, 0, 1};
    auto const read = [&](char const* part) {
        float value = 0;
        ReadArchivedValue(*parts, part, value);
        return value;
    };
    return {read("red"), read("green"), read("blue"), read("alpha")};
}

} // namespace zylui::ui
