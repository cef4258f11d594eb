#include "platform/base/text.h"

namespace platform {
namespace {

constexpr char32_t kReplacement = 0xFFFD;

bool IsCharacter(char32_t code)
{
    return code < 0xD800 || (code > 0xDFFF && code <= 0x10FFFF);
}

} // namespace

std::string ToUtf8(std::wstring_view text)
{
    std::string result;
    result.reserve(text.size());
    for (auto const unit : text) {
        auto code = static_cast<char32_t>(unit);
        if (!IsCharacter(code))
            code = kReplacement;
        int const following = code < 0x80 ? 0 : code < 0x800 ? 1 : code < 0x10000 ? 2 : 3;
        constexpr unsigned char kLead[] = {0, 0xC0, 0xE0, 0xF0};
        result += static_cast<char>(kLead[following] | code >> (6 * following));
        for (int left = following; left-- > 0;)
            result += static_cast<char>(0x80 | (code >> (6 * left) & 0x3F));
    }
    return result;
}

std::wstring FromUtf8(std::string_view text)
{
    std::wstring result;
    result.reserve(text.size());
    for (std::size_t place = 0; place < text.size();) {
        auto const lead = static_cast<unsigned char>(text[place++]);
        if (lead < 0x80) {
            result += static_cast<wchar_t>(lead);
            continue;
        }
        int const following = lead < 0xC2 ? 0
            : lead < 0xE0                 ? 1
            : lead < 0xF0                 ? 2
            : lead < 0xF5                 ? 3
                                          : 0;
        auto code = static_cast<char32_t>(lead & (0x3F >> following));
        int left = following;
        while (left > 0 && place < text.size() && (text[place] & 0xC0) == 0x80) {
            code = code << 6 | (static_cast<unsigned char>(text[place++]) & 0x3F);
            --left;
        }
        constexpr char32_t kSmallest[] = {0x110000, 0x80, 0x800, 0x10000};
        bool const whole = left == 0 && code >= kSmallest[following] && IsCharacter(code);
        result += static_cast<wchar_t>(whole ? code : kReplacement);
    }
    return result;
}

std::u16string ToUtf16(std::wstring_view text)
{
    std::u16string result;
    result.reserve(text.size());
    for (auto const unit : text) {
        auto const code = static_cast<char32_t>(unit);
        if (code < 0x10000) {
            result += static_cast<char16_t>(code);
        } else if (code > 0x10FFFF) {
            result += static_cast<char16_t>(kReplacement);
        } else {
            result += static_cast<char16_t>(0xD7C0 + (code >> 10));
            result += static_cast<char16_t>(0xDC00 | (code & 0x3FF));
        }
    }
    return result;
}

std::wstring FromUtf16(std::u16string_view text)
{
    std::wstring result;
    result.reserve(text.size());
    for (std::size_t place = 0; place < text.size(); ++place) {
        char32_t const unit = text[place];
        char32_t const next = place + 1 < text.size() ? text[place + 1] : 0;
        bool const isPair = unit >> 10 == 0xD800 >> 10 && next >> 10 == 0xDC00 >> 10;
        result +=
            static_cast<wchar_t>(isPair ? 0x10000 + ((unit & 0x3FF) << 10 | (next & 0x3FF)) : unit);
        place += isPair;
    }
    return result;
}

} // namespace platform
