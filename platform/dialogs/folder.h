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

// Folders first, each by name without regard to case, without the hidden ones. Nothing more is
// asked of a file than its name. None: the folder cannot be read.
std::optional<std::vector<FolderEntry>> ReadFolder(std::string const& path);

struct FileType {
    std::wstring name;
    std::vector<std::string> endings; // ".jpg"; none: every file

    // From patterns as "*.jpg;*.png". "*.*" means every file.
    FileType(std::wstring name, std::wstring const& patterns);
    bool Includes(std::string const& file) const;
};

} // namespace platform
