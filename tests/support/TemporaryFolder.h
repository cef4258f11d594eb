#pragma once

#include "zylcore/files/Paths.h"
#include "zylcore/text/Convert.h"

#include <filesystem>
#include <random>

// An empty folder of its own for a test, gone with everything in it at the end.
class TemporaryFolder {
public:
    TemporaryFolder() { std::filesystem::create_directory(path); }
    ~TemporaryFolder() { std::filesystem::remove_all(path); }
    TemporaryFolder(TemporaryFolder const&) = delete;
    TemporaryFolder& operator=(TemporaryFolder const&) = delete;

    zylcore::UTF16String GetPath() const { return zylcore::utility::UTF8to16(path.u8string()); }
    zylcore::UTF16String operator/(zylcore::UTF16String const& name) const
    {
        return zylcore::filesupport::BuildPathSpec(GetPath(), name);
    }

    std::filesystem::path const path = std::filesystem::temp_directory_path()
        / ("zylui-\u00e4-" + std::to_string(std::random_device()()));
};
