#include "dialogs/FilterExtensions.h"

#include "zylcore/text/Text.h"

#include <boost/algorithm/string/replace.hpp>

#include <filesystem>

namespace zylui::dialogs {
namespace {

// The dot before the extension, npos without one. The first character of a name is none.
std::size_t FindExtensionDot(UTF16String const& path)
{
    constexpr wchar_t kSeparators[] = {L'/', std::filesystem::path::preferred_separator, 0};
    std::size_t const name = path.find_last_of(kSeparators) + 1;
    std::size_t const dot = path.rfind(L'.');
    return dot != UTF16String::npos && dot > name ? dot : UTF16String::npos;
}

} // namespace

UTF16String ReplaceExtension(UTF16String const& name, UTF16String const& extension)
{
    if (name.empty())
        return name;
    UTF16String const base = name.substr(0, FindExtensionDot(name));
    return extension.empty() ? base : base + L'.' + extension;
}

UTF16String GetDefaultExtension(std::vector<FileDialogFilterInfo> const& filters, size_t index)
{
    return index < filters.size() ? filters[index].defaultExtension : UTF16String();
}

UTF16String NameWithFilterExtension(
    UTF16String const& name, std::vector<FileDialogFilterInfo> const& filters, size_t index)
{
    UTF16String const extension = GetDefaultExtension(filters, index);
    return extension.empty() ? name : ReplaceExtension(name, extension);
}

UTF16String AddFilterExtension(UTF16String const& path, UTF16String const& extension)
{
    std::size_t const dot = path.rfind(L'.');
    bool const hasIt = dot != UTF16String::npos
        && zylcore::utility::EqualIgnoringCase(path.substr(dot + 1), extension);
    return extension.empty() || hasIt ? path : path + L'.' + extension;
}

UTF16String GetPattern(FileDialogFilterInfo const& filter)
{
    return L"*." + boost::replace_all_copy(filter.extensions, L";", L";*.");
}

} // namespace zylui::dialogs
