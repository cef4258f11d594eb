#pragma once

#include <string_view>

namespace Gdiplus {

// A kind of picture file, known by its first bytes.
struct PictureFormat {
    std::string_view signature;
    char const* loader;
    bool (*isWhole)(std::string_view file); // null where the loader notices a missing end
};

PictureFormat const* FindPictureFormat(std::string_view file); // null for all that GDI+ refuses

} // namespace Gdiplus
