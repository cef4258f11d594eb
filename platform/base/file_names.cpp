#include "zylui/platform/base/file_names.h"

#include "platform/base/text.h"

namespace platform {
namespace {

constexpr wchar_t kOddByte = 0xDC00;

std::size_t GetLength(unsigned char lead) // of the character that it begins
{
    return lead < 0x80 ? 1 : lead < 0xE0 ? 2 : lead < 0xF0 ? 3 : 4;
}

} // namespace

std::string ToFileName(std::wstring_view text)
{
    std::string name;
    name.reserve(text.size());
    for (auto const unit : text) {
        if (unit >= kOddByte + 0x80 && unit <= kOddByte + 0xFF)
            name += static_cast<char>(unit - kOddByte);
        else
            name += ToUtf8({&unit, 1});
    }
    return name;
}

std::wstring FromFileName(std::string_view name)
{
    if (auto text = FromUtf8(name); ToUtf8(text) == name)
        return text;
    std::wstring text;
    while (!name.empty()) {
        auto const lead = static_cast<unsigned char>(name.front());
        auto const character = name.substr(0, GetLength(lead));
        auto const read = FromUtf8(character);
        bool const isWhole = ToUtf8(read) == character;
        text += isWhole ? read : std::wstring(1, static_cast<wchar_t>(kOddByte + lead));
        name.remove_prefix(isWhole ? character.size() : 1);
    }
    return text;
}

} // namespace platform
