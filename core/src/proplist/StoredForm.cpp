// Reading and writing the XML form of property lists.

#include "zylcore/errors/Error.h"
#include "zylcore/proplist/Utils.h"
#include "zylcore/xml/Parser.h"

#include <algorithm>
#include <boost/algorithm/hex.hpp>
#include <boost/make_shared.hpp>
#include <charconv>
#include <iterator>
#include <string_view>
#include <unicode/utf.h>

namespace zylcore::proplist::utils {
namespace {

using namespace std::literals;

constexpr std::size_t kMostNestedLists = 200;

// The tag that an element of each kind begins with.
template <class T> constexpr std::string_view kTag;
template <> constexpr auto kTag<Long32> = "int type='signed' size='32'"sv;
template <> constexpr auto kTag<ULong32> = "int type='unsigned' size='32'"sv;
template <> constexpr auto kTag<long long> = "int type='signed' size='64'"sv;
template <> constexpr auto kTag<unsigned long long> = "int type='unsigned' size='64'"sv;
template <> constexpr auto kTag<char16_t> = "int type='unsigned' size='16'"sv;
template <> constexpr auto kTag<float> = "float"sv;
template <> constexpr auto kTag<double> = "double"sv;
template <> constexpr auto kTag<UTF8String> = "string"sv;
template <> constexpr auto kTag<UTF16String> = "ustring"sv;

[[noreturn]] void ThrowNoPropList()
{
    config::ThrowError(config::ErrorLevel::kError,
        "$$$/zylcore/proplist/Error/NoPropList=Not a valid property list.", 105, 40, true);
}

void Require(bool condition)
{
    if (!condition)
        ThrowNoPropList();
}

struct Element {
    UTF8String tag;
    bool coded = false;
    UTF8String text;
    std::vector<Element> children;
};

class TreeBuilder : public xml::AbstractParseHandler {
public:
    void StartElement(
        UTF16String const& name, std::map<UTF16String, UTF16String> const& attributes) override
    {
        // Each list takes two levels, its pair included; the rest is for what the last one holds.
        Require(mOpen.size() <= 2 * kMostNestedLists + 4);
        auto const attribute = [&](wchar_t const* key) {
            auto const found = attributes.find(key);
            return found == attributes.end() ? UTF8String() : utility::UTF16to8(found->second);
        };
        Element element;
        element.tag = utility::UTF16to8(name);
        element.coded = attribute(L"coded") == "hex";
        if (element.tag == "int")
            element.tag += " type='" + attribute(L"type") + "' size='" + attribute(L"size") + "'";
        mOpen.push_back(&mOpen.back()->children.emplace_back(std::move(element)));
    }
    void EndElement(UTF16String const&) override { mOpen.pop_back(); }
    void Characters(UTF16String const& text) override
    {
        mOpen.back()->text += utility::UTF16to8(text);
    }

    Element const& GetRoot() const { return mDocument.children.front(); }

private:
    Element mDocument;
    std::vector<Element*> mOpen{&mDocument};
};

UTF8String GetText(Element const& element)
{
    if (!element.coded)
        return element.text;
    try {
        return boost::algorithm::unhex(element.text);
    } catch (boost::algorithm::hex_decode_error const&) {
        ThrowNoPropList();
    }
}

template <class T> T Read(Element const& element)
{
    Require(element.tag == kTag<T>);
    if constexpr (std::is_same_v<T, UTF8String>) {
        return GetText(element);
    } else if constexpr (std::is_same_v<T, UTF16String>) {
        return utility::UTF8to16(GetText(element));
    } else {
        std::conditional_t<std::is_same_v<T, char16_t>, unsigned short, T> number;
        auto const* const end = element.text.data() + element.text.size();
        auto const result = std::from_chars(element.text.data(), end, number);
        Require(result.ec == std::errc() && result.ptr == end);
        return number;
    }
}

template <class... Kinds>
void ReadScalar(Element const& element, UTF8String const& key, PropList& list)
{
    auto const isKind = [&](auto kind) { return element.tag == kTag<decltype(kind)>; };
    Require(((isKind(Kinds()) && (list.SetValue(key, Read<Kinds>(element)), true)) || ...));
}

template <class... Kinds>
void ReadArray(Element const& element, UTF8String const& key, PropList& list)
{
    auto const& parts = element.children;
    Require(!parts.empty() && parts[0].tag == "array.type" && parts[0].children.size() == 1);
    auto const readItems = [&](auto kind) {
        using Kind = decltype(kind);
        if (parts[0].children[0].tag != kTag<Kind>)
            return false;
        std::vector<Kind> items;
        std::transform(parts.begin() + 1, parts.end(), std::back_inserter(items), Read<Kind>);
        list.SetValue(key, items);
        return true;
    };
    Require((readItems(Kinds()) || ...));
}

void ReadList(Element const& element, PropList& list, std::size_t level)
{
    Require(element.tag == "prop.list" && level <= kMostNestedLists);
    for (auto const& pair : element.children) {
        Require(pair.tag == "prop.pair" && pair.children.size() == 2);
        Require(pair.children[0].tag == "key");
        auto const key = GetText(pair.children[0]);
        auto const& value = pair.children[1];
        if (value.tag == "prop.list")
            ReadList(value, list.NewSubList(key), level + 1);
        else if (value.tag == "array")
            ReadArray<UTF16String, Long32, float>(value, key, list);
        else if (value.tag == "true" || value.tag == "false")
            list.SetValue(key, value.tag == "true");
        else
            ReadScalar<Long32, ULong32, long long, unsigned long long, char16_t, float, double,
                UTF8String, UTF16String>(value, key, list);
    }
}

// XML has no place for most control characters and for broken text.
bool FitsXML(UTF8String const& text)
{
    for (std::size_t i = 0; i < text.size();) {
        UChar32 character;
        U8_NEXT(text.data(), i, text.size(), character);
        bool const isBlank = character == '\t' || character == '\n' || character == '\r';
        if ((character < ' ' && !isBlank) || character == 0xFFFE || character == 0xFFFF)
            return false;
    }
    return true;
}

void AppendEscaped(UTF8String& xml, UTF8String const& text)
{
    for (char const character : text) {
        switch (character) {
        case '&':
            xml += "&amp;";
            break;
        case '<':
            xml += "&lt;";
            break;
        case '>':
            xml += "&gt;";
            break;
        case '\r': // a reader takes a bare one for a line feed
            xml += "&#13;";
            break;
        default:
            xml += character;
        }
    }
}

void WriteText(UTF8String& xml, std::string_view tag, UTF8String const& text)
{
    xml.append("<").append(tag);
    if (FitsXML(text))
        AppendEscaped(xml += ">", text);
    else
        xml.append(" coded='hex'>").append(boost::algorithm::hex(text));
    xml.append("</").append(tag.substr(0, tag.find(' '))).append(">\r\n");
}

void WriteValue(UTF8String& xml, bool value, std::size_t)
{
    xml += value ? "<true/>\r\n" : "<false/>\r\n";
}

template <class T> void WriteValue(UTF8String& xml, T const& value, std::size_t)
{
    if constexpr (std::is_same_v<T, UTF8String>) {
        WriteText(xml, kTag<T>, value);
    } else if constexpr (std::is_same_v<T, UTF16String>) {
        WriteText(xml, kTag<T>, utility::UTF16to8(value));
    } else {
        using Number = std::conditional_t<std::is_same_v<T, char16_t>, unsigned short, T>;
        char text[32];
        auto const end = std::to_chars(text, std::end(text), static_cast<Number>(value)).ptr;
        WriteText(xml, kTag<T>, {text, end});
    }
}

template <class T> void WriteValue(UTF8String& xml, std::vector<T> const& items, std::size_t level)
{
    xml += "<array>\r\n<array.type>\r\n";
    WriteText(xml, kTag<T>, "");
    xml += "</array.type>\r\n";
    for (auto const& item : items)
        WriteValue(xml, item, level);
    xml += "</array>\r\n";
}

void WriteValue(UTF8String& xml, std::vector<PropList> const& list, std::size_t level);

void WriteList(UTF8String& xml, PropList const& list, std::size_t level)
{
    Require(level <= kMostNestedLists); // it could not be read again
    xml += "<prop.list>\r\n";
    for (auto const& [key, value] : list.GetValues()) {
        xml += "<prop.pair>\r\n";
        WriteText(xml, "key", key);
        std::visit([&](auto const& held) { WriteValue(xml, held, level); }, value);
        xml += "</prop.pair>\r\n";
    }
    xml += "</prop.list>\r\n";
}

void WriteValue(UTF8String& xml, std::vector<PropList> const& list, std::size_t level)
{
    WriteList(xml, list.front(), level + 1);
}

} // namespace

void ReadPropList(UTF8String const& xml, PropList& list)
{
    auto const builder = boost::make_shared<TreeBuilder>();
    xml::GetParser(builder)->Parse(xml);

    auto const& map = builder->GetRoot();
    Require(map.tag == "prop.map" && map.children.size() == 1);
    PropList result;
    ReadList(map.children[0], result, 1);
    list = std::move(result);
}

void WritePropList(UTF8String& xml, PropList const& list)
{
    xml = "<?xml version='1.0'?>\r\n<prop.map version='4'>\r\n";
    WriteList(xml, list, 1);
    xml += "</prop.map>\r\n";
}

} // namespace zylcore::proplist::utils
