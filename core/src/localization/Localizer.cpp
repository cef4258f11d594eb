/*
 * Finds the text to show for a key such as "$$$/a/b=Default". The part before the first "=" is
 * looked up in the texts that were set, and the part behind it serves when there is no
 * translation. Marks for apostrophes and line ends are then replaced in either.
 */
#include "zylcore/localization/Localizer.h"

#include "zylcore/text/Convert.h"
#include "zylcore/text/Text.h"

namespace zylcore::config {
namespace {

void ReplaceAll(UTF16String& text, UTF16String const& mark, UTF16String const& value)
{
    // The search goes on behind the inserted value, so a value that contains the mark cannot cause
    // an endless loop.
    for (auto at = text.find(mark); at != UTF16String::npos;
         at = text.find(mark, at + value.size()))
        text.replace(at, mark.size(), value);
}

} // namespace

Localizer& Localizer::Get()
{
    static auto& localizer = *new Localizer; // used until the process ends
    return localizer;
}

UTF16String Localizer::Localize(UTF8String const& text) const
{
    bool const inParentheses = text.rfind("($$$/", 0) == 0 && text.back() == ')';
    // "($$$/a=b)" becomes "$$$/a=b", and the result has no parentheses.
    UTF8String const key = inParentheses ? text.substr(1, text.size() - 2) : text;
    if (key.rfind("$$$/", 0) != 0)
        return utility::UTF8to16(text);

    auto const equals = key.find('=');
    // A key without "=" is looked up whole, and gives an empty text when it is unknown.
    auto const translation = mTexts.find(key.substr(0, equals));
    UTF16String result;
    if (translation != mTexts.end())
        result = translation->second;
    else if (equals != UTF8String::npos)
        result = utility::UTF8to16(key.substr(equals + 1));

    ReplaceAll(result, L"^}", L"\u2019");
    ReplaceAll(result, L"#{endl}", utility::GetLineEnding(0));
    return result;
}

void Localizer::SetTexts(std::map<UTF8String, UTF16String> texts)
{
    mTexts = std::move(texts);
}

} // namespace zylcore::config
