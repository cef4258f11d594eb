#include "platform/base/parts.h"

#include <dlfcn.h>
#include <fcntl.h>
#include <link.h>
#include <unistd.h>

#include <cstdio>
#include <filesystem>

namespace platform {
namespace {

// Found while the library loads: its name may be relative to a folder that the program leaves.
auto const& folder = *new auto([] {
    dl_find_object self;
    _dl_find_object(reinterpret_cast<void*>(&HasFileHandle), &self);
    return std::filesystem::absolute(self.dlfo_link_map->l_name).replace_filename(PARTS_FOLDER);
}());

} // namespace

bool HasFileHandle()
{
    int const file = open("/", O_PATH | O_CLOEXEC);
    close(file);
    return file >= 0;
}

void* PartEntry::Load()
{
    auto* const library = dlopen((folder / mPart).c_str(), RTLD_LAZY);
    mFound = library ? dlsym(library, mName) : nullptr;
    if (!mFound && HasFileHandle()) {
        mIsMissing = true;
        std::fprintf(stderr, "%s\n", dlerror());
    }
    return mFound;
}

} // namespace platform
