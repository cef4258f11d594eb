/*
 * Splits file names into stem and extension by what the filters list, and puts the default
 * extension of a chosen filter onto them. SplitByFilters does the matching for the functions that
 * rename, which differ in what they let go: one makes a proposal, one follows a change of filter,
 * and one keeps all that people typed. An index past the filters counts as a filter without a
 * default extension.
 */
#include "dialogs/FilterExtensions.h"

#include "zylcore/text/Text.h"

#include <boost/algorithm/string/classification.hpp>
#include <boost/algorithm/string/replace.hpp>
#include <boost/algorithm/string/split.hpp>

#include <filesystem>

namespace zylui::dialogs {
namespace {

// Behind the folders
std::size_t FindName(UTF16String const& path)
{
    constexpr wchar_t kSeparators[] = {L'/', std::filesystem::path::preferred_separator, 0};
    // Without a separator, npos + 1 wraps around to 0, the start of the name.
    return path.find_last_of(kSeparators) + 1;
}

std::vector<UTF16String> GetExtensions(FileDialogFilterInfo const& filter)
{
    std::vector<UTF16String> extensions;
    boost::split(extensions, filter.extensions, boost::is_any_of(L";"));
    // The default may be absent from the list. If it is empty, SplitByFilters passes over it.
    extensions.push_back(filter.defaultExtension);
    return extensions;
}

UTF16String Join(UTF16String const& stem, UTF16String const& extension)
{
    // An empty part leads neither to ".jpg" nor to "name." with a bare dot.
    return stem.empty() || extension.empty() ? stem : stem + L'.' + extension;
}

// As "md", "JPEG" or "mp4", but neither "Lee" nor "1" or "v2"
UTF16String WithoutForeignExtension(UTF16String const& name)
{
    std::size_t const dot = name.rfind(L'.');
    // A dot at the very start, as in ".profile", belongs to the name.
    if (dot == UTF16String::npos || dot <= FindName(name))
        return name;
    UTF16String const end = name.substr(dot + 1);
    auto const count = [&](wchar_t first, wchar_t last) {
        return static_cast<std::size_t>(std::count_if(
            end.begin(), end.end(), [=](wchar_t each) { return each >= first && each <= last; }));
    };
    std::size_t const digits = count(L'0', L'9');
    // The letters must share one case: "Lee" counts 2 of its 3 characters and stays, while "mp4"
    // counts 2 letters and 1 digit and goes.
    std::size_t const letters = std::max(count(L'a', L'z'), count(L'A', L'Z'));
    bool const isExtension = letters >= 2 && digits <= 1 && letters + digits == end.size();
    return isExtension || end.empty() ? name.substr(0, dot) : name;
}

} // namespace

SplitFileName SplitByFilters(UTF16String const& name, FileDialogFilters const& filters)
{
    SplitFileName split = {name, {}};
    for (FileDialogFilterInfo const& filter : filters) {
        for (UTF16String const& extension : GetExtensions(filter)) {
            // The longest match wins, wherever it is listed, and at least one character must
            // remain before the dot. With "gz;tar.gz", "backup.tar.gz" is first split into
            // "backup.tar" and "gz", then at 13 - 6 - 1 = 6 into "backup" and "tar.gz".
            if (extension.size() <= split.extension.size() || extension == L"*"
                || name.size() < FindName(name) + extension.size() + 2)
                continue;
            std::size_t const dot = name.size() - extension.size() - 1;
            UTF16String const end = name.substr(dot + 1);
            if (name[dot] == L'.' && zylcore::utility::EqualIgnoringCase(end, extension))
                split = {name.substr(0, dot), end};
        }
    }
    return split;
}

UTF16String GetDefaultExtension(FileDialogFilters const& filters, size_t index)
{
    return index < filters.size() ? filters[index].defaultExtension : UTF16String();
}

UTF16String NameWithFilterExtension(
    UTF16String const& name, FileDialogFilters const& filters, size_t index)
{
    UTF16String const extension = GetDefaultExtension(filters, index);
    // The test for an empty extension has to come first, as it also keeps filters[index] in range.
    // Any extension of the filter will do: "a.jpeg" stays under "jpg;jpeg".
    if (extension.empty() || !SplitByFilters(name, {filters[index]}).extension.empty())
        return name;
    auto const [stem, other] = SplitByFilters(name, filters);
    return Join(other.empty() ? WithoutForeignExtension(name) : stem, extension);
}

UTF16String ChangeFilterExtension(
    UTF16String const& name, FileDialogFilters const& filters, size_t index)
{
    // Unlike above, "a.jpeg" becomes "a.jpg" here if "jpg" is the default.
    return Join(SplitByFilters(name, filters).stem, GetDefaultExtension(filters, index));
}

UTF16String AddFilterExtension(
    UTF16String const& path, FileDialogFilters const& filters, size_t index)
{
    UTF16String const extension = GetDefaultExtension(filters, index);
    bool const hasOne =
        extension.empty() || !SplitByFilters(path, {filters[index]}).extension.empty();
    // Under a filter for "jpg" alone, "photo.png" becomes "photo.png.jpg".
    return hasOne ? path : Join(path, extension);
}

UTF16String GetPattern(FileDialogFilterInfo const& filter)
{
    return L"*." + boost::replace_all_copy(filter.extensions, L";", L";*.");
}

} // namespace zylui::dialogs
