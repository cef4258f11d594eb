#pragma once

#include <optional>
#include <string>
#include <vector>

namespace platform {

// Names are bytes here and become text where they are shown: few of many are.
struct FolderEntry {
    std::string name;
    bool isFolder;
};

// Folders first, each by name as readers of the user's language look for it, without the hidden
// ones. Nothing more is asked of a file than its name. None: the folder cannot be read.
std::optional<std::vector<FolderEntry>> ReadFolder(std::string const& path);

bool IsFolder(std::string const& path);
std::string GetHomeFolder();
std::string GetSettingsFolder(); // of all programs
std::wstring GetShownName(std::string const& path); // the last part of it

enum class ItemKind { File, Folder, Drive, RemovableDrive };

// Where people keep their files, and the drives that are plugged in
struct Place {
    std::wstring name;
    std::string path;
    ItemKind kind;
};
std::vector<Place> FindPlaces();

struct FileType {
    std::wstring name;
    std::vector<std::string> endings; // ".jpg"; none: every file

    // From patterns as "*.jpg;*.png". "*.*" means every file.
    FileType(std::wstring name, std::wstring const& patterns);
    bool Includes(std::string const& file) const;
    bool Completes(std::string const& start, std::string const& file) const; // with an ending
};

} // namespace platform
