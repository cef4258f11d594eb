#include "zylui/archives/PropertyTable.h"

#include "zylcore/errors/Contract.h"

#include <array>
#include <numeric>

namespace zylui::ui {

PropertyRows::PropertyRows(ClassTest isOfClass)
    : mIsOfClass(isOfClass)
{
}

PropertyRows::~PropertyRows() = default;

void PropertyRows::AddValues(std::initializer_list<char const*> names,
    std::function<void(UI_Node&, Stored*)> get, std::function<void(UI_Node&, Stored const*)> set,
    Stored const& absent, IfAbsent ifAbsent)
{
    std::vector<UTF8String> const keys(names.begin(), names.end());
    std::array<Stored, 2> const defaults{absent, absent};
    ZYL_REQUIRE(keys.size() <= defaults.size());
    Add({names,
        [=](UI_Node& node, PropList& section, bool) {
            auto values = defaults;
            get(node, values.data());
            for (std::size_t i = 0; i < keys.size(); ++i)
                std::visit(
                    [&](auto const& value) { section.SetValue(keys[i], value); }, values[i].value);
        },
        [=](UI_Node& node, PropList const& section) {
            auto values = defaults;
            bool isComplete = true;
            for (std::size_t i = 0; i < keys.size(); ++i)
                isComplete &= std::visit(
                    [&](auto& value) { return ReadArchivedValue(section, keys[i], value); },
                    values[i].value);
            if (isComplete || ifAbsent == kApplyDefault_)
                set(node, values.data());
        }});
}

void PropertyRows::AddText(char const* key, Getter<UTF16String> get, Setter<UTF16String> set)
{
    Add({{key},
        [=](UI_Node& node, PropList& section, bool) {
            section.SetValue(key, UI_NodeAdapterBase::GetTextToArchive(node, key, get(node)));
        },
        [=](UI_Node& node, PropList const& section) {
            UTF16String text;
            section.GetValue(key, text);
            set(node, text);
        },
        [=](UI_Node& node) {
            UTF16String text = get(node);
            if (UI_NodeAdapterBase::LocalizeText(node, key, text))
                set(node, text);
        }});
}

void PropertyRows::AddChoice(char const* key, std::initializer_list<char const*> names,
    Getter<Long32> get, Setter<Long32> set, std::optional<Long32> unlisted, Long32 unselected)
{
    std::vector<char const*> const items = names;
    std::vector<Long32> values(items.size());
    std::iota(values.begin(), values.end(), 0);
    auto const isListed = [last = values.back()](
                              Long32 value) { return value >= 0 && value <= last; };
    Add({{key},
        [=](UI_Node& node, PropList& section, bool omitItems) {
            Long32 const value = get(node);
            WriteEnumProperty(key, values.data(), omitItems ? nullptr : items.data(), values.size(),
                isListed(value) ? value : unlisted.value_or(0), section);
            if (!unlisted)
                section.GetSubList(key)->SetValue("selected", value);
        },
        [=](UI_Node& node, PropList const& section) {
            Long32 const value = ReadEnumProperty(key, section, unselected);
            if (isListed(value) || (!unlisted && value >= 0))
                set(node, value);
        }});
}

void PropertyRows::AddColor(
    char const* key, Getter<drawbot::ColorRGBA> get, Setter<drawbot::ColorRGBA> set)
{
    Add({{key},
        [=](UI_Node& node, PropList& section, bool) {
            WriteColorProperty(key, get(node), section);
        },
        [=](UI_Node& node, PropList const& section) {
            set(node, ReadColorProperty(key, section));
        }});
}

} // namespace zylui::ui
