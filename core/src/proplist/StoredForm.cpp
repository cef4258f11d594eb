// Reading and writing the XML form of property lists.

#include "files/Native.h"
#include "xml/ElementParser.h"
#include "zylcore/errors/Error.h"
#include "zylcore/proplist/Utils.h"
#include "zylcore/text/Convert.h"

#include <boost/algorithm/hex.hpp>
#include <charconv>
#include <iterator>
#include <limits>
#include <string>
#include <string_view>
#include <unicode/utf.h>

namespace zylcore::proplist::utils {
namespace {

using namespace std::literals;

// Archived views take four for each level. So many need a fifth of the smallest usual stack.
constexpr std::size_t kMostNestedLists = 1000;

// The tag that an element of each kind begins with.
template <class T> constexpr std::string_view kTag;
// WriteText puts these out as they stand and Element::Is compares the int ones piece by piece, so
// type must come before size, both in single quotes.
template <> constexpr auto kTag<Long32> = "int type='signed' size='32'"sv;
template <> constexpr auto kTag<ULong32> = "int type='unsigned' size='32'"sv;
template <> constexpr auto kTag<long long> = "int type='signed' size='64'"sv;
template <> constexpr auto kTag<unsigned long long> = "int type='unsigned' size='64'"sv;
template <> constexpr auto kTag<char16_t> = "int type='unsigned' size='16'"sv;
template <> constexpr auto kTag<float> = "float"sv;
template <> constexpr auto kTag<double> = "double"sv;
template <> constexpr auto kTag<UTF8String> = "string"sv;
template <> constexpr auto kTag<UTF16String> = "ustring"sv;

void Require(bool condition)
{
    if (!condition)
        throw xml::Misplaced();
}

// An element as it opens. The texts are the parser's.
struct Element {
    // The attributes are pairs of name and value with a null at the end. Unknown names are
    // ignored.
    Element(char const* elementName, char const* const* attributes)
        : name(elementName)
    {
        for (; *attributes; attributes += 2) {
            std::string_view const attribute = attributes[0];
            if (attribute == "type")
                type = attributes[1];
            else if (attribute == "size")
                size = attributes[1];
            else if (attribute == "coded")
                isCoded = attributes[1] == "hex"sv;
        }
    }

    bool Is(std::string_view tag) const
    {
        if (name != "int")
            return name == tag;
        // Walks along the tag, so the order of the attributes in the XML does not matter. A signed
        // int of size 64 fails against the 32-bit tag at the fourth piece.
        for (auto const part : {"int type='"sv, type, "' size='"sv, size, "'"sv}) {
            if (tag.substr(0, part.size()) != part)
                return false;
            tag.remove_prefix(part.size());
        }
        return tag.empty();
    }

    std::string_view name, type, size;
    bool isCoded = false;
};

template <class T> T ReadScalar(UTF8String const& text)
{
    if constexpr (std::is_same_v<T, UTF8String>) {
        return text;
    } else if constexpr (std::is_same_v<T, UTF16String>) {
        UTF16String wide = utility::UTF8to16(text);
        // A replacement character sends the bytes through FromBytes, the way back from the ToBytes
        // that WriteValue uses for such texts.
        if (wide.find(L'\uFFFD') != UTF16String::npos)
            wide = filesupport::FromBytes(text);
        return wide;
    } else {
        // std::from_chars has no form for char16_t.
        std::conditional_t<std::is_same_v<T, char16_t>, unsigned short, T> number;
        auto const* const end = text.data() + text.size();
        auto const result = std::from_chars(text.data(), end, number);
        // Empty text and numbers out of range end here.
        Require(result.ec == std::errc());
        if constexpr (std::is_floating_point_v<T>) {
            // As some systems write what is no number
            std::string_view const rest(result.ptr, end - result.ptr);
            // In "-1.#INF" from_chars stops after "-1.", and the product keeps the sign: -1 times
            // infinity.
            if (rest == "#INF")
                return number * std::numeric_limits<T>::infinity();
            if (rest == "#QNAN" || rest == "#SNAN" || rest == "#IND")
                return std::numeric_limits<T>::quiet_NaN();
        }
        Require(result.ptr == end);
        return number;
    }
}

// Gives each type a function of the same signature, so that mSetScalar can point to the one chosen
// when the element opens.
template <class T> void SetScalar(PropList& list, UTF8String const& key, UTF8String const& text)
{
    list.SetValue(key, ReadScalar<T>(text));
}

// Fills the list while the parser goes through the text. Each open element knows what may stand in
// it; anything else is an error.
class ListReader : public xml::ElementHandler {
public:
    explicit ListReader(PropList& list)
        : mList(list)
    {
    }

    void Start(char const* name, char const* const* attributes) override
    {
        Element const element(name, attributes);
        // Drops the blanks between elements, which Text collects too.
        mText.clear();
        mIsCoded = element.isCoded;
        if (mOpen.empty())
            return Open(kMap, element.name == "prop.map");

        // These refer into mOpen, whose elements Open may move, so they must not be used after it.
        auto& [outer, list, children] = mOpen.back();
        // Counts the element even before it is checked; End compares the total.
        std::size_t const position = children++;
        switch (outer) {
        case kMap:
            return Open(kList, element.name == "prop.list" && position == 0, &mList);
        case kList:
            return Open(kPair, element.name == "prop.pair", list);
        case kPair:
            Require(position < 2);
            return position == 0 ? Open(kKey, element.name == "key") : OpenValue(element, *list);
        case kArray:
            // The type comes first and sets mItemTag, which each later child has to match.
            return position == 0 ? Open(kArrayType, element.name == "array.type")
                                 : Open(kItem, element.Is(mItemTag));
        case kArrayType:
            // One empty sample element names the type. A second one is refused before it could
            // change mItems.
            return Open(kEmpty, position == 0 && FindItems<UTF16String, Long32, float>(element));
        default:
            // Keys, scalars, items and empty elements hold no others.
            throw xml::Misplaced();
        }
    }

    void End(char const*) override
    {
        // A copy, because pop_back destroys the element.
        auto const [part, list, children] = mOpen.back();
        mOpen.pop_back();
        switch (part) {
        case kMap:
        case kArrayType:
            return Require(children == 1);
        case kPair:
            return Require(children == 2);
        case kKey:
            // Kept for the value that follows. The keys of a nested list overwrite it, but
            // OpenValue has used it by then.
            mKey = DecodeText();
            return;
        case kScalar:
            return mSetScalar(*list, mKey, DecodeText());
        case kItem:
            return std::visit([this](auto& items) { AddItem(items); }, mItems);
        case kArray:
            // The type at least must be there, or mItems could still be that of an earlier array.
            // An array without items is valid.
            Require(children > 0);
            // The capture copies list because a lambda cannot capture a structured binding before
            // C++20.
            return std::visit([&, to = list](auto& items) { to->SetValue(mKey, items); }, mItems);
        default:
            return;
        }
    }

    void Text(char const* text, std::size_t length) override { mText.append(text, length); }

private:
    enum Part { kMap, kList, kPair, kKey, kScalar, kArray, kArrayType, kItem, kEmpty };
    struct OpenElement {
        Part part;
        PropList* list; // that its pairs or its value go to
        std::size_t children;
    };

    void Open(Part part, bool isExpected, PropList* list = nullptr)
    {
        Require(isExpected);
        mOpen.push_back({part, list, 0});
    }

    void OpenValue(Element const& element, PropList& list)
    {
        if (element.name == "prop.list") {
            // Open are the map and, for each level, a list and a pair. Before the 1000th list that
            // makes 2 * 1000 - 1 = 1999 elements, which passes; before the next it is 2001, which
            // fails. WriteList draws the same line.
            Require(mOpen.size() < 2 * kMostNestedLists); // each stands in a pair of another one
            Open(kList, true, &list.NewSubList(mKey));
        } else if (element.name == "array") {
            Open(kArray, true, &list);
        } else if (element.name == "true" || element.name == "false") {
            // The value is complete at the opening tag; kEmpty only keeps other elements out.
            list.SetValue(mKey, element.name == "true");
            Open(kEmpty, true);
        } else {
            Open(kScalar,
                FindScalar<Long32, ULong32, long long, unsigned long long, char16_t, float, double,
                    UTF8String, UTF16String>(element),
                &list);
        }
    }

    template <class... Kinds> bool FindScalar(Element const& element)
    {
        // Stops at the first tag that fits and notes its setter. Without a match the result is
        // false and Open throws.
        return ((element.Is(kTag<Kinds>) && (mSetScalar = SetScalar<Kinds>, true)) || ...);
    }

    template <class... Kinds> bool FindItems(Element const& element)
    {
        // Also starts an empty vector of that type, which tells the later visits of mItems how to
        // read an item.
        return ((element.Is(kTag<Kinds>)
                    && (mItemTag = kTag<Kinds>, mItems = std::vector<Kinds>(), true))
            || ...);
    }

    template <class T> void AddItem(std::vector<T>& items)
    {
        items.push_back(ReadScalar<T>(DecodeText()));
    }

    // Decodes in place, so it may run only once for each element. An odd count of digits, or one
    // that is not hexadecimal, is an error like a misplaced element.
    UTF8String const& DecodeText()
    {
        if (mIsCoded) {
            try {
                mText = boost::algorithm::unhex(mText);
            } catch (boost::algorithm::hex_decode_error const&) {
                throw xml::Misplaced();
            }
        }
        return mText;
    }

    PropList& mList;
    std::vector<OpenElement> mOpen;
    UTF8String mText; // of the innermost element
    bool mIsCoded = false;
    UTF8String mKey;
    void (*mSetScalar)(PropList& list, UTF8String const& key, UTF8String const& text) = nullptr;
    // Refers to one of the kTag texts, which live on, unlike the parser's texts in Element.
    std::string_view mItemTag;
    std::variant<std::vector<UTF16String>, std::vector<Long32>, std::vector<float>> mItems;
};

// XML has no place for most control characters and for broken text.
bool FitsXML(UTF8String const& text)
{
    for (std::size_t i = 0; i < text.size();) {
        UChar32 character;
        // Gives a negative character for broken UTF-8, which the test for control characters below
        // then catches too.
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

// Writes keys as well as values. Text that XML cannot hold goes out as hexadecimal digits with a
// mark, by which DecodeText knows to turn it back.
void WriteText(UTF8String& xml, std::string_view tag, UTF8String const& text)
{
    xml.append("<").append(tag);
    if (FitsXML(text))
        AppendEscaped(xml += ">", text);
    else
        xml.append(" coded='hex'>").append(boost::algorithm::hex(text));
    // Only the name is repeated at the end: int for the tag int type='signed' size='32'.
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
        UTF8String text = utility::UTF16to8(value);
        if (text.find(u8"\uFFFD") != UTF8String::npos) // as the names of some files
            text = filesupport::ToBytes(value);
        WriteText(xml, kTag<T>, text);
    } else {
        using Number = std::conditional_t<std::is_same_v<T, char16_t>, unsigned short, T>;
        // Enough for 20 characters of a 64-bit integer and 24 of a double such as
        // -1.7976931348623157e+308. Without a precision, std::to_chars writes the shortest form
        // that reads back as the same value.
        char text[32];
        auto const end = std::to_chars(text, std::end(text), static_cast<Number>(value)).ptr;
        WriteText(xml, kTag<T>, {text, end});
    }
}

template <class T> void WriteValue(UTF8String& xml, std::vector<T> const& items, std::size_t level)
{
    xml += "<array>\r\n<array.type>\r\n";
    // Names the type even for an array without items; ListReader wants it before the first item.
    WriteText(xml, kTag<T>, "");
    xml += "</array.type>\r\n";
    for (auto const& item : items)
        WriteValue(xml, item, level);
    xml += "</array>\r\n";
}

// Declared ahead because it and WriteList call each other. As it is no template, it is preferred
// to the one for arrays.
void WriteValue(UTF8String& xml, std::vector<PropList> const& list, std::size_t level);

void WriteList(UTF8String& xml, PropList const& list, std::size_t level)
{
    if (level > kMostNestedLists) // it could not be read again
        config::ThrowError(config::ErrorLevel::kError,
            "$$$/zylcore/proplist/Error/TooDeep=The property list is nested too deeply.", 105, 40,
            true);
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
    // SetValue and NewSubList store exactly one list in the vector, so there is a front.
    WriteList(xml, list.front(), level + 1);
}

} // namespace

void ReadPropList(UTF8String const& xml, PropList& list)
{
    // Filled in place of the caller's list, which therefore stays as it was if the text has an
    // error. On success the old content is replaced, not merged.
    PropList result;
    ListReader reader(result);
    try {
        xml::ParseElements(xml, reader);
    } catch (xml::Misplaced const& misplaced) {
        config::ThrowError(config::ErrorLevel::kError,
            "$$$/zylcore/proplist/Error/NoPropList=Not a valid property list (line ^0).", 105, 40,
            true, std::to_string(misplaced.line));
    }
    list = std::move(result);
}

void WritePropList(UTF8String& xml, PropList const& list)
{
    xml = "<?xml version='1.0'?>\r\n<prop.map version='4'>\r\n";
    WriteList(xml, list, 1);
    xml += "</prop.map>\r\n";
}

} // namespace zylcore::proplist::utils
