#include "platform/base/parts.h"

#include <dlfcn.h>

#include <cstdio>
#include <filesystem>

namespace platform {

void* FindInPart(char const* part, char const* function)
{
    Dl_info self;
    dladdr(reinterpret_cast<void const*>(&FindInPart), &self);
    auto const path = std::filesystem::path(self.dli_fname).replace_filename(part);
    auto* const library = dlopen(path.c_str(), RTLD_LAZY);
    auto* const found = library ? dlsym(library, function) : nullptr;
    if (!found)
        std::fprintf(stderr, "%s\n", dlerror());
    return found;
}

} // namespace platform
