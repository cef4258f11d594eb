/*
 * Reads folders, finds the places where people start to look, and tells which files belong to a
 * type. ReadFolder lists the entries and sends them through Sort; FindPlaces uses the same listing
 * for plugged-in drives. Names stay bytes and pass through FromFileName only where they are shown.
 * When a folder cannot be read or a setting is not a whole path, a fallback or an empty result
 * takes its place.
 */
#include "platform/dialogs/folder.h"

#include "platform/base/parts.h"
#include "platform/base/releaser.h"
#include "platform/dialogs/sort_keys.h"
#include "zylui/platform/base/file_names.h"
#include "zylui/platform/base/translation.h"

#include <algorithm>
#include <dirent.h>
#include <filesystem>
#include <glib.h>
#include <memory>
#include <pwd.h>
#include <sys/stat.h>
#include <tuple>
#include <unistd.h>
#include <utility>

namespace platform {
namespace {

constexpr unsigned char ToLower(char letter)
{
    // Only ASCII letters change, so the bytes of longer UTF-8 characters pass through as they are.
    return static_cast<unsigned char>(letter >= 'A' && letter <= 'Z' ? letter + 32 : letter);
}

bool HasEnding(std::string const& file, std::string const& ending)
{
    // The sizes are compared first, since a longer ending would put the start before the beginning
    // of the name.
    return file.size() >= ending.size()
        && std::equal(ending.begin(), ending.end(), file.end() - ptrdiff_t(ending.size()),
            [](char a, char b) { return ToLower(a) == ToLower(b); });
}

struct Sorted {
    bool isFile;
    std::string key;
    FolderEntry entry;
};

// Folders first. Without the part that knows languages, names stand in the order of their bytes.
std::vector<FolderEntry> Sort(std::vector<FolderEntry> entries)
{
    if (entries.size() < 2)
        return entries;
    static PartFunction<decltype(MakeSortKeys)> makeKeys{
        "libplatform_characters.so", "MakeSortKeys"};
    std::vector<std::string> keys;
    // The keys begin as the plain names, so they will do when the library has no function to
    // offer.
    for (auto const& entry : entries)
        keys.push_back(entry.name);
    if (makeKeys)
        makeKeys(keys);
    std::vector<Sorted> sorted;
    // The flag is turned round because false sorts before true, which puts folders first.
    for (std::size_t i = 0; i < entries.size(); ++i)
        sorted.push_back({!entries[i].isFolder, std::move(keys[i]), std::move(entries[i])});
    std::sort(sorted.begin(), sorted.end(), [](Sorted const& a, Sorted const& b) {
        // The name decides between equal keys, so the order does not depend on how the file system
        // lists them.
        return std::tie(a.isFile, a.key, a.entry.name) < std::tie(b.isFile, b.key, b.entry.name);
    });
    std::transform(sorted.begin(), sorted.end(), entries.begin(),
        [](Sorted& each) { return std::move(each.entry); });
    return entries;
}

// Only links and some file systems do not say at once.
bool IsFolder(dirent const& entry, int folder)
{
    if (entry.d_type != DT_LNK && entry.d_type != DT_UNKNOWN)
        return entry.d_type == DT_DIR;
    struct stat status = {};
    // Without flags this follows links: a link to a folder counts as a folder, a broken one as a
    // file.
    return fstatat(folder, entry.d_name, &status, 0) == 0 && S_ISDIR(status.st_mode);
}

// Else it depends on the folder in which the program was started.
bool IsWhole(std::string const& path)
{
    // An empty path is not whole, for its index 0 gives the closing zero.
    return path[0] == '/';
}

} // namespace

std::optional<std::vector<FolderEntry>> ReadFolder(std::string const& path)
{
    std::unique_ptr<DIR, Releaser<closedir>> const folder(opendir(path.c_str()));
    if (!folder)
        return {};
    std::vector<FolderEntry> entries;
    while (auto const* const entry = readdir(folder.get())) {
        // This drops "." and ".." as well as the hidden entries.
        if (entry->d_name[0] != '.')
            entries.push_back({entry->d_name, IsFolder(*entry, dirfd(folder.get()))});
    }
    return Sort(std::move(entries));
}

bool IsFolder(std::string const& path)
{
    // With an error code to fill, a missing path gives false and throws nothing.
    std::error_code error;
    return std::filesystem::is_directory(path, error);
}

// Who is started without one may have an empty HOME. The system knows it, too.
std::string GetHomeFolder()
{
    std::string const home = g_get_home_dir();
    // Null when HOME will do or the system does not know the user; the next line checks both
    // before it reads the entry.
    auto const* const user = IsWhole(home) ? nullptr : getpwuid(getuid());
    return IsWhole(home) ? home : user && IsWhole(user->pw_dir) ? user->pw_dir : "/";
}

std::string GetSettingsFolder()
{
    std::string const wished = g_get_user_config_dir();
    return IsWhole(wished) ? wished : (std::filesystem::path(GetHomeFolder()) / ".config").string();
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
        // A special folder may be unset, which gives null, or set to the home folder, which would
        // then stand in the list twice.
        if (path && path != GetHomeFolder() && IsFolder(path))
            places.push_back({GetShownName(path), path, ItemKind::Folder});
    }
    places.push_back({GetShownName("/"), "/", ItemKind::Drive});
    for (std::string const parent : {"/media/", "/run/media/"}) {
        auto const path = parent + g_get_user_name();
        // A parent that is missing counts as empty, so the other one is still searched.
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
        // Without another semicolon the end is the length. "*.jpg;*.png" gives 0 to 5, then 6 to
        // 11, and the start at 12 ends the loop.
        auto const end = std::min(bytes.find(';', start), bytes.size());
        auto const pattern = bytes.substr(start, end - start);
        start = end + 1;
        // An empty pattern must stop here, or it would count as every file below.
        if (pattern.empty())
            continue;
        auto const ending = pattern.find_first_not_of('*');
        if (pattern == "*.*" || ending == std::string::npos) {
            // No endings means every file, so one such pattern outweighs those before it, and
            // returning keeps later ones from narrowing it.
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
        // "photo" and ".jpg" complete to "photo.JPG": 5 + 4 = 9 bytes. The ending may differ in
        // case, the start may not. Without endings nothing completes, though Includes then takes
        // every file.
        return file.size() == start.size() + ending.size() && HasEnding(file, ending)
            && file.compare(0, start.size(), start) == 0;
    });
}

} // namespace platform
