#pragma once

#include "zylcore/text/Convert.h"
#include "zylui/archives/ArchivedValues.h"
#include "zylui/archives/UI_NodeAdapterBase.h"

#include <functional>
#include <initializer_list>

namespace zylui::ui {

// What a class adds to the archives of its nodes, a line for each property: its key, the functions
// of the node that it is read from and applied with, and what the node gets when the key is absent.
// Reading and writing go by the same lines, from the first to the last.
//
//     static auto const table = PropertyTable<UI_Knob>()
//         .Value("minValue", &UI_Knob::GetMinValue, &UI_Knob::SetMinValue, 0.0)
//         .Optional("steps", &UI_Knob::GetSteps, &UI_Knob::SetSteps);
//
// The functions may be lambdas, where a pair of plain ones doesn't do.
template <class Node> class PropertyTable {
public:
    using Writer = std::function<void(Node&, PropList&, bool omitEnumItems)>;
    using Reader = std::function<void(Node&, PropList const&)>;

    // Without the key the node keeps what it has.
    template <class Get, class Set> PropertyTable& Optional(char const* key, Get get, Set set)
    {
        using Stored = std::decay_t<std::invoke_result_t<Get, Node&>>;
        return Add({key}, MakeWriter<Stored>(key, get),
            [key = UTF8String(key), set](Node& node, PropList const& section) {
                Stored value{};
                if (ReadArchivedValue(section, key, value))
                    std::invoke(set, node, value);
            });
    }

    // Without the key it gets another value, whose type is also the one that is stored.
    template <class Get, class Set, class Stored>
    PropertyTable& Value(char const* key, Get get, Set set, Stored absent)
    {
        return Add({key}, MakeWriter<Stored>(key, get),
            [key = UTF8String(key), set, absent](Node& node, PropList const& section) {
                Stored value = absent;
                ReadArchivedValue(section, key, value);
                std::invoke(set, node, value);
            });
    }

    // Two numbers that the node has as one value, such as a point or a range
    template <class Get, class Set>
    PropertyTable& OptionalPair(char const* first, char const* second, Get get, Set set)
    {
        return AddPair(first, second, get, [set](Node& node, auto const& pair, bool complete) {
            if (complete)
                std::invoke(set, node, pair);
        });
    }
    template <class Get, class Set>
    PropertyTable& ValuePair(char const* first, char const* second, Get get, Set set)
    {
        return AddPair(first, second, get,
            [set](Node& node, auto const& pair, bool) { std::invoke(set, node, pair); });
    }

    // A text in the user's language, none without the key
    template <class Get, class Set> PropertyTable& Text(char const* key, Get get, Set set)
    {
        UTF8String const name = key;
        Add(
            {key},
            [name, get](Node& node, PropList& section, bool) {
                section.SetValue(
                    name, UI_NodeAdapterBase::GetTextToArchive(node, name, std::invoke(get, node)));
            },
            [name, set](Node& node, PropList const& section) {
                UTF16String text;
                section.GetValue(name, text);
                std::invoke(set, node, text);
            });
        mProperties.back().localize = [name, get, set](Node& node) {
            UTF16String text = std::invoke(get, node);
            if (UI_NodeAdapterBase::LocalizeText(node, name, text))
                std::invoke(set, node, text);
        };
        return *this;
    }

    // One of the values from 0 on, each with its name. Any other leaves the node as it is, and is
    // written as the unlisted one. A choice without a value counts as the unselected one.
    template <class Get, class Set>
    PropertyTable& Choice(char const* key, std::initializer_list<char const*> names, Get get,
        Set set, Long32 unlisted = 0, Long32 unselected = -1)
    {
        using Enum = std::decay_t<std::invoke_result_t<Get, Node&>>;
        std::vector<char const*> const items = names;
        std::vector<Long32> values;
        while (values.size() < items.size())
            values.push_back(static_cast<Long32>(values.size()));
        UTF8String const name = key;
        return Add(
            {key},
            [name, items, values, get, unlisted](Node& node, PropList& section, bool omitItems) {
                auto const value = static_cast<Long32>(std::invoke(get, node));
                bool const listed = value >= 0 && value <= values.back();
                WriteEnumProperty(name, values.data(), omitItems ? nullptr : items.data(),
                    values.size(), listed ? value : unlisted, section);
            },
            [name, last = values.back(), set, unselected](Node& node, PropList const& section) {
                Long32 const value = ReadEnumProperty(name, section, unselected);
                if (value >= 0 && value <= last)
                    std::invoke(set, node, static_cast<Enum>(value));
            });
    }

    // Opaque black without the key
    template <class Get, class Set> PropertyTable& Color(char const* key, Get get, Set set)
    {
        UTF8String const name = key;
        return Add(
            {key},
            [name, get](Node& node, PropList& section, bool) {
                WriteColorProperty(name, std::invoke(get, node), section);
            },
            [name, set](Node& node, PropList const& section) {
                std::invoke(set, node, ReadColorProperty(name, section));
            });
    }

    // The size of the texts in a control that has one of its own from then on
    PropertyTable& FontSize()
    {
        return Optional("fontSize", &Node::GetFontSize, [](Node& node, float size) {
            if (IsFontSize(size))
                node.SetCustomFontSize(size);
        });
    }

    // The number of a field, which is none after people have emptied it
    template <class Get, class Set> PropertyTable& Number(char const* key, Get get, Set set)
    {
        return Add({key}, MakeWriter<double>(key, get),
            [key = UTF8String(key), set](Node& node, PropList const& section) {
                double number = 0;
                section.GetValue(key, number);
                std::invoke(set, node, std::isinf(number) ? 0 : number);
            });
    }

    // How a control shows its number, a switch for each flag
    PropertyTable& NumberFormat()
    {
        return Add(
            UI_NodeAdapterBase::GetNumberFormatKeys(),
            [](Node& node, PropList& section, bool) {
                UI_NodeAdapterBase::NumberFormatFlagsToPropList(node.GetFormatFlags(), section);
            },
            [](Node& node, PropList const& section) {
                auto flags = node.GetFormatFlags();
                UI_NodeAdapterBase::NumberFormatFlagsFromPropList(flags, section);
                node.SetFormatFlags(flags);
            });
    }

    // For what none of the above does
    PropertyTable& Add(std::vector<char const*> keys, Writer write, Reader read)
    {
        mProperties.push_back({std::move(keys), std::move(write), std::move(read), nullptr, false});
        return *this;
    }

    // The line before is read after all others, such as a value after its limits.
    PropertyTable& ReadLast()
    {
        mProperties.back().isReadLast = true;
        return *this;
    }

    void GetNames(std::vector<UTF16String>& names) const
    {
        for (auto const& property : mProperties) {
            for (auto const* key : property.keys)
                names.push_back(zylcore::utility::AsciiToUTF16(key));
        }
    }
    void Write(Node& node, PropList& section, bool omitEnumItems) const
    {
        for (auto const& property : mProperties)
            property.write(node, section, omitEnumItems);
    }
    void Read(Node& node, PropList const& section) const
    {
        for (bool const last : {false, true}) {
            for (auto const& property : mProperties) {
                if (property.isReadLast == last)
                    property.read(node, section);
            }
        }
    }
    void Localize(Node& node) const
    {
        for (auto const& property : mProperties) {
            if (property.localize)
                property.localize(node);
        }
    }

private:
    struct Property {
        std::vector<char const*> keys;
        Writer write;
        Reader read;
        std::function<void(Node&)> localize;
        bool isReadLast = false;
    };

    template <class Stored, class Get> static Writer MakeWriter(UTF8String const& key, Get get)
    {
        return [key, get](Node& node, PropList& section, bool) {
            section.SetValue(key, static_cast<Stored>(std::invoke(get, node)));
        };
    }

    template <class Get, class Apply>
    PropertyTable& AddPair(char const* first, char const* second, Get get, Apply apply)
    {
        using Pair = std::decay_t<std::invoke_result_t<Get, Node&>>;
        UTF8String const names[] = {first, second};
        return Add(
            {first, second},
            [a = names[0], b = names[1], get](Node& node, PropList& section, bool) {
                auto const [one, other] = std::invoke(get, node);
                section.SetValue(a, one);
                section.SetValue(b, other);
            },
            [a = names[0], b = names[1], apply](Node& node, PropList const& section) {
                Pair pair{};
                auto& [one, other] = pair;
                bool const hasOne = ReadArchivedValue(section, a, one);
                bool const hasOther = ReadArchivedValue(section, b, other);
                apply(node, pair, hasOne && hasOther);
            });
    }

    std::vector<Property> mProperties;
};

} // namespace zylui::ui
