#include "platform/base/parts.h"

#include <dlfcn.h>
#include <link.h>

#include <cstdio>
#include <filesystem>

namespace platform {
namespace {

// Found while the library loads: its name may be relative to a folder that the program leaves.
auto const& folder = *new auto([] {
    dl_find_object self;
    _dl_find_object(reinterpret_cast<void*>(&FindInPart), &self);
    return std::filesystem::absolute(self.dlfo_link_map->l_name).replace_filename(PARTS_FOLDER);
}());

} // namespace

void* FindInPart(char const* part, char const* function)
{
    auto* const library = dlopen((folder / part).c_str(), RTLD_LAZY);
    auto* const found = library ? dlsym(library, function) : nullptr;
    if (!found)
        std::fprintf(stderr, "%s\n", dlerror());
    return found;
}

} // namespace platform
