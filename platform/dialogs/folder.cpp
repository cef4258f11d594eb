#include "platform/dialogs/folder.h"

#include "platform/base/releaser.h"
#include "zylui/platform/base/file_names.h"
#include "zylui/platform/base/translation.h"

#include <algorithm>
#include <dirent.h>
#include <filesystem>
#include <glib.h>
#include <memory>
#include <numeric>
#include <string_view>
#include <sys/stat.h>
#include <tuple>
#include <utility>

namespace platform {
namespace {

constexpr unsigned char ToLower(char letter)
{
    return static_cast<unsigned char>(letter >= 'A' && letter <= 'Z' ? letter + 32 : letter);
}

constexpr bool IsDigit(char letter)
{
    return letter >= '0' && letter <= '9';
}

// The number at the start without its leading zeros, which leaves the text
std::string_view TakeNumber(std::string_view& text)
{
    text.remove_prefix(std::min(text.find_first_not_of('0'), text.size()));
    auto const end = std::find_if_not(text.begin(), text.end(), IsDigit);
    auto const number = text.substr(0, static_cast<std::size_t>(end - text.begin()));
    text.remove_prefix(number.size());
    return number;
}

bool HasEnding(std::string const& file, std::string const& ending)
{
    return file.size() >= ending.size()
        && std::equal(ending.begin(), ending.end(), file.end() - ptrdiff_t(ending.size()),
            [](char a, char b) { return ToLower(a) == ToLower(b); });
}

using GText = std::unique_ptr<char, Releaser<g_free>>;

// Without the accents, and in small letters where a name has others than those from A to Z
std::string GetSortKey(std::string const& name)
{
    bool const isPlain = std::none_of(
        name.begin(), name.end(), [](char each) { return static_cast<signed char>(each) < 0; });
    GText const parts(
        isPlain ? nullptr : g_utf8_normalize(name.c_str(), -1, G_NORMALIZE_ALL)); // null: odd bytes
    if (!parts)
        return name;
    std::string letters;
    for (char const* next = parts.get(); *next;) {
        auto const* const start = std::exchange(next, g_utf8_next_char(next));
        if (g_unichar_combining_class(g_utf8_get_char(start)) == 0)
            letters.append(start, next);
    }
    return GText(g_utf8_casefold(letters.c_str(), -1)).get();
}

struct Sorted {
    std::string name;
    bool isFolder;
    std::size_t place;
};

// "Take 2" comes before "take 10".
bool ComesBefore(Sorted const& a, Sorted const& b)
{
    if (a.isFolder != b.isFolder)
        return a.isFolder;
    auto const differs =
        std::mismatch(a.name.begin(), a.name.end(), b.name.begin(), b.name.end()).first;
    auto common = static_cast<std::size_t>(differs - a.name.begin());
    while (common > 0 && IsDigit(a.name[common - 1]))
        --common;
    auto first = std::string_view(a.name).substr(common);
    auto second = std::string_view(b.name).substr(common);
    while (!first.empty() && !second.empty()) {
        if (IsDigit(first[0]) && IsDigit(second[0])) {
            auto const left = TakeNumber(first), right = TakeNumber(second);
            if (left != right)
                return std::tuple(left.size(), left) < std::tuple(right.size(), right);
            continue;
        }
        auto const left = ToLower(first[0]), right = ToLower(second[0]);
        if (left != right)
            return left < right;
        first.remove_prefix(1);
        second.remove_prefix(1);
    }
    return first.empty() && second.empty() ? std::tie(a.name, a.place) < std::tie(b.name, b.place)
                                           : first.empty();
}

// Only links and some file systems do not say at once.
bool IsFolder(dirent const& entry, int folder)
{
    if (entry.d_type != DT_LNK && entry.d_type != DT_UNKNOWN)
        return entry.d_type == DT_DIR;
    struct stat status = {};
    return fstatat(folder, entry.d_name, &status, 0) == 0 && S_ISDIR(status.st_mode);
}

} // namespace

std::optional<std::vector<FolderEntry>> ReadFolder(std::string const& path)
{
    std::unique_ptr<DIR, Releaser<closedir>> const folder(opendir(path.c_str()));
    if (!folder)
        return {};
    std::vector<FolderEntry> entries;
    while (auto const* const entry = readdir(folder.get())) {
        if (entry->d_name[0] != '.')
            entries.push_back({entry->d_name, IsFolder(*entry, dirfd(folder.get()))});
    }

    std::vector<Sorted> order;
    for (std::size_t i = 0; i < entries.size(); ++i)
        order.push_back({GetSortKey(entries[i].name), entries[i].isFolder, i});
    std::sort(order.begin(), order.end(), ComesBefore);
    std::vector<FolderEntry> sorted;
    sorted.reserve(entries.size());
    for (auto const& each : order)
        sorted.push_back(std::move(entries[each.place]));
    return sorted;
}

bool IsFolder(std::string const& path)
{
    std::error_code error;
    return std::filesystem::is_directory(path, error);
}

std::string GetHomeFolder()
{
    return g_get_home_dir();
}

std::wstring GetShownName(std::string const& path)
{
    return path == "/" ? GetText("$$$/platform/dialogs/Computer=Computer")
                       : FromFileName(std::filesystem::path(path).filename().string());
}

std::vector<Place> FindPlaces()
{
    std::vector<Place> places = {
        {GetText("$$$/platform/dialogs/Home=Home"), GetHomeFolder(), ItemKind::Folder}};
    constexpr GUserDirectory kOwn[] = {G_USER_DIRECTORY_DESKTOP, G_USER_DIRECTORY_DOCUMENTS,
        G_USER_DIRECTORY_DOWNLOAD, G_USER_DIRECTORY_MUSIC, G_USER_DIRECTORY_PICTURES,
        G_USER_DIRECTORY_VIDEOS};
    for (auto const own : kOwn) {
        char const* const path = g_get_user_special_dir(own);
        if (path && path != GetHomeFolder() && IsFolder(path))
            places.push_back({GetShownName(path), path, ItemKind::Folder});
    }
    places.push_back({GetShownName("/"), "/", ItemKind::Drive});
    for (std::string const parent : {"/media/", "/run/media/"}) {
        auto const path = parent + g_get_user_name();
        for (auto const& drive : ReadFolder(path).value_or(std::vector<FolderEntry>())) {
            if (drive.isFolder)
                places.push_back(
                    {FromFileName(drive.name), path + '/' + drive.name, ItemKind::RemovableDrive});
        }
    }
    return places;
}

FileType::FileType(std::wstring givenName, std::wstring const& patterns)
    : name(std::move(givenName))
{
    auto const bytes = ToFileName(patterns);
    for (std::size_t start = 0; start < bytes.size();) {
        auto const end = std::min(bytes.find(';', start), bytes.size());
        auto const pattern = bytes.substr(start, end - start);
        start = end + 1;
        if (pattern.empty())
            continue;
        auto const ending = pattern.find_first_not_of('*');
        if (pattern == "*.*" || ending == std::string::npos) {
            endings.clear();
            return;
        }
        endings.push_back(pattern.substr(ending));
    }
}

bool FileType::Includes(std::string const& file) const
{
    return endings.empty()
        || std::any_of(endings.begin(), endings.end(),
            [&](std::string const& ending) { return HasEnding(file, ending); });
}

bool FileType::Completes(std::string const& start, std::string const& file) const
{
    return std::any_of(endings.begin(), endings.end(), [&](std::string const& ending) {
        return file.size() == start.size() + ending.size() && HasEnding(file, ending)
            && file.compare(0, start.size(), start) == 0;
    });
}

} // namespace platform
