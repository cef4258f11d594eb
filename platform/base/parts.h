#pragma once

#include <dlfcn.h>

#include <cstdio>

namespace platform {

// Some parts of the layer are libraries of their own, since they take longer to load than all that
// every program needs. They come with the first call of a function in them, and stay. Null where a
// part cannot be loaded.
template <class Function> Function* LoadFunction(char const* part, char const* name)
{
    auto* const library = dlopen(part, RTLD_LAZY);
    auto* const function = library ? dlsym(library, name) : nullptr;
    if (!function)
        std::fprintf(stderr, "%s\n", dlerror());
    return reinterpret_cast<Function*>(function);
}

} // namespace platform
