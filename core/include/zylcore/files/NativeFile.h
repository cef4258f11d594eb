#pragma once

#include "zylcore/Export.h"
#include "zylcore/Types.h"

#include <cstdio>
#include <filesystem>
#include <memory>

namespace zylcore::filesupport {

// Paths as the functions of C++ take them. Names that are no UTF-8 find their file, too.
ZYLCORE_API std::filesystem::path ToNative(UTF16String const& path);
ZYLCORE_API UTF16String FromNative(std::filesystem::path const& path);

struct CloseNativeFile {
    void operator()(std::FILE* file) const { std::fclose(file); }
};
using NativeFileP = std::unique_ptr<std::FILE, CloseNativeFile>;

// As std::fopen(). But programs that are started meanwhile don't inherit the file, as they do that
// of a std::fstream: its disk could not be removed as long as they run.
ZYLCORE_API NativeFileP OpenNativeFile(UTF16String const& path, char const* mode);

} // namespace zylcore::filesupport
