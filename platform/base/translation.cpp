#include "zylui/platform/base/translation.h"

#include "platform/base/text.h"

namespace platform {
namespace {

std::wstring GetEnglish(std::string const& key)
{
    return FromUtf8(std::string_view(key).substr(key.find('=') + 1));
}

Translator translate = GetEnglish;

} // namespace

void SetTranslator(Translator translator)
{
    translate = translator;
}

std::wstring GetText(char const* key, std::wstring const& name)
{
    auto text = translate(key);
    if (auto const mark = text.find(L"@0"); mark != std::wstring::npos)
        text.replace(mark, 2, name);
    return text;
}

} // namespace platform
