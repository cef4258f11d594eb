#pragma once

#include "zylui/archives/ArchivedValues.h"
#include "zylui/archives/UI_NodeAdapterBase.h"

#include <functional>
#include <initializer_list>
#include <optional>

namespace zylui::ui {

// One property of the nodes of a class, which may be stored under several keys
struct PropertyRow {
    std::vector<char const*> keys;
    std::function<void(UI_Node&, PropList&, bool omitEnumItems)> write;
    std::function<void(UI_Node&, PropList const&)> read;
    std::function<void(UI_Node&)> localize = nullptr; // for texts
    bool isReadLast = false;
};

// The lines of a PropertyTable, whose class only the test knows
class ZYLUI_API PropertyRows {
public:
    using ClassTest = bool (*)(UI_Node const* node);

    explicit PropertyRows(ClassTest isOfClass);
    ~PropertyRows();

    std::vector<PropertyRow> const& GetRows() const { return mRows; }
    bool IsOfClass(UI_Node const* node) const { return mIsOfClass(node); }

protected:
    enum IfAbsent { kKeepOldValue_, kApplyDefault_ };

    // Has a name because the library carries the names of all types that the functions below take,
    // and that of the variant is 300 letters long.
    struct Stored {
        PropList::Value value; // of the kind that stands in the archive
    };
    template <class T> using Getter = std::function<T(UI_Node&)>;
    template <class T> using Setter = std::function<void(UI_Node&, T const&)>;

    void Add(PropertyRow row) { mRows.push_back(std::move(row)); }
    void AddValues(std::initializer_list<char const*> keys, // with a value for each
        std::function<void(UI_Node&, Stored*)> get,
        std::function<void(UI_Node&, Stored const*)> set, Stored const& absent, IfAbsent ifAbsent);
    void AddText(char const* key, Getter<UTF16String> get, Setter<UTF16String> set);
    void AddChoice(char const* key, std::initializer_list<char const*> names, Getter<Long32> get,
        Setter<Long32> set, std::optional<Long32> unlisted, Long32 unselected);
    void AddColor(char const* key, Getter<drawbot::ColorRGBA> get, Setter<drawbot::ColorRGBA> set);

    std::vector<PropertyRow> mRows;

private:
    ClassTest mIsOfClass;
};

// What a class adds to the archives of its nodes, a line for each property: its key, the functions
// of the node that it is read from and applied with, and what the node gets when the key is absent.
// Reading and writing go by the same lines, from the first to the last.
//
//     static auto const table = PropertyTable<UI_Knob>()
//         .Value("minValue", &UI_Knob::GetMinValue, &UI_Knob::SetMinValue, 0.0)
//         .Optional("increment", &UI_Knob::GetIncrement, &UI_Knob::SetIncrement);
//
// The functions may be lambdas, where a pair of plain ones doesn't do.
template <class Node> class PropertyTable : public PropertyRows {
public:
    PropertyTable()
        : PropertyRows(
            [](UI_Node const* node) { return dynamic_cast<Node const*>(node) != nullptr; })
    {
    }

    // For an adapter that is not for all nodes of the class
    explicit PropertyTable(ClassTest isOfClass)
        : PropertyRows(isOfClass)
    {
    }

    // Without the key the node keeps what it has.
    template <class Get, class Set> PropertyTable& Optional(char const* key, Get get, Set set)
    {
        std::decay_t<std::invoke_result_t<Get, Node&>> const unused{};
        return AddValue(key, get, set, unused, kKeepOldValue_);
    }

    // Without the key it gets another value, whose type is also the one that is stored.
    template <class Get, class Set, class Stored>
    PropertyTable& Value(char const* key, Get get, Set set, Stored absent)
    {
        return AddValue(key, get, set, absent, kApplyDefault_);
    }

    // Two numbers that the node has as one value, such as a point or a range
    template <class Get, class Set>
    PropertyTable& OptionalPair(char const* first, char const* second, Get get, Set set)
    {
        return AddPair(first, second, get, set, kKeepOldValue_);
    }
    template <class Get, class Set>
    PropertyTable& ValuePair(char const* first, char const* second, Get get, Set set)
    {
        return AddPair(first, second, get, set, kApplyDefault_);
    }

    // A text in the user's language, none without the key
    template <class Get, class Set> PropertyTable& Text(char const* key, Get get, Set set)
    {
        AddText(key, WrapGetter(get), WrapSetter<UTF16String>(set));
        return *this;
    }

    // One of the values from 0 on, each with its name. Any other leaves the node as it is, and is
    // written as the unlisted one, or where that is none kept both ways, since a later version may
    // know it. A choice without a value counts as the unselected one.
    template <class Get, class Set>
    PropertyTable& Choice(char const* key, std::initializer_list<char const*> names, Get get,
        Set set, std::optional<Long32> unlisted = 0, Long32 unselected = -1)
    {
        using Enum = std::decay_t<std::invoke_result_t<Get, Node&>>;
        AddChoice(
            key, names,
            [get](UI_Node& node) { return static_cast<Long32>(std::invoke(get, AsOwn(node))); },
            [set](UI_Node& node, Long32 value) {
                std::invoke(set, AsOwn(node), static_cast<Enum>(value));
            },
            unlisted, unselected);
        return *this;
    }

    // Opaque black without the key
    template <class Get, class Set> PropertyTable& Color(char const* key, Get get, Set set)
    {
        AddColor(key, WrapGetter(get), WrapSetter<drawbot::ColorRGBA>(set));
        return *this;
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
        return Add(
            {key},
            [key, get](Node& node, PropList& section, bool) {
                section.SetValue(key, std::invoke(get, node));
            },
            [key, set](Node& node, PropList const& section) {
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

    // For what none of the above does: functions that take (Node&, PropList&, bool omitEnumItems)
    // and (Node&, PropList const&)
    template <class Write, class Read>
    PropertyTable& Add(std::vector<char const*> keys, Write write, Read read)
    {
        PropertyRows::Add({std::move(keys),
            [write](UI_Node& node, PropList& section, bool omitEnumItems) {
                write(AsOwn(node), section, omitEnumItems);
            },
            [read](UI_Node& node, PropList const& section) { read(AsOwn(node), section); }, nullptr,
            false});
        return *this;
    }

    // The line before is read after all others, such as a value after its limits.
    PropertyTable& ReadLast()
    {
        mRows.back().isReadLast = true;
        return *this;
    }

    // What is done with a node that has all its properties
    template <class Follow> PropertyTable& Then(Follow follow)
    {
        auto const writeNothing = [](Node&, PropList&, bool) {};
        auto const finish = [follow](Node& node, PropList const&) { follow(node); };
        return Add({}, writeNothing, finish).ReadLast();
    }

private:
    static Node& AsOwn(UI_Node& node) { return static_cast<Node&>(node); }

    template <class Get> static auto WrapGetter(Get get)
    {
        return [get](UI_Node& node) { return std::invoke(get, AsOwn(node)); };
    }
    template <class T, class Set> static auto WrapSetter(Set set)
    {
        return [set](UI_Node& node, T const& value) { std::invoke(set, AsOwn(node), value); };
    }

    template <class Get, class Set, class T>
    PropertyTable& AddValue(char const* key, Get get, Set set, T absent, IfAbsent ifAbsent)
    {
        using Kind = PropList::Kind<T>;
        AddValues(
            {key},
            [get](UI_Node& node, Stored* stored) {
                std::get<Kind>(stored->value) = static_cast<Kind>(std::invoke(get, AsOwn(node)));
            },
            [set](UI_Node& node, Stored const* stored) {
                std::invoke(set, AsOwn(node), std::get<Kind>(stored->value));
            },
            {Kind(absent)}, ifAbsent);
        return *this;
    }

    template <class Get, class Set>
    PropertyTable& AddPair(
        char const* first, char const* second, Get get, Set set, IfAbsent ifAbsent)
    {
        using Pair = std::decay_t<std::invoke_result_t<Get, Node&>>;
        auto const [absent, other] = Pair();
        using Kind = std::decay_t<decltype(absent)>;
        AddValues(
            {first, second},
            [get](UI_Node& node, Stored* stored) {
                auto const [one, two] = std::invoke(get, AsOwn(node));
                std::get<Kind>(stored[0].value) = one;
                std::get<Kind>(stored[1].value) = two;
            },
            [set](UI_Node& node, Stored const* stored) {
                std::invoke(set, AsOwn(node),
                    Pair(std::get<Kind>(stored[0].value), std::get<Kind>(stored[1].value)));
            },
            {absent}, ifAbsent);
        return *this;
    }
};

} // namespace zylui::ui
