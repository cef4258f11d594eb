#include "zylcore/text/Text.h"

namespace zylcore::utility {

UTF16String GetLineEnding(int type)
{
    return type == 0 ? L"\r\n" : L"\r";
}

UTF16String ReplaceInString(
    UTF16String const& pattern, std::initializer_list<UTF16String> values, wchar_t mark)
{
    UTF16String result;
    for (std::size_t i = 0; i < pattern.size(); ++i) {
        bool const marked = pattern[i] == mark && i + 1 < pattern.size() && pattern[i + 1] >= L'0'
            && pattern[i + 1] <= L'9';
        if (!marked) {
            result += pattern[i];
            continue;
        }
        auto const index = static_cast<std::size_t>(pattern[++i] - L'0');
        if (index < values.size())
            result += values.begin()[index];
    }
    return result;
}

} // namespace zylcore::utility
