#pragma once

#include <cstdlib>
#include <initializer_list>

namespace platform {

// What the user has chosen for a purpose, such as "LC_NUMERIC", or null
inline char const* GetLocaleName(char const* category)
{
    for (char const* const setting : {"LC_ALL", category, "LANG"}) {
        char const* const name = std::getenv(setting);
        if (name && *name)
            return name;
    }
    return nullptr;
}

} // namespace platform
