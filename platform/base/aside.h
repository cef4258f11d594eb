#pragma once

#include <system_error>
#include <thread>
#include <utility>

namespace platform {

// Does something on a thread of its own, for which nobody waits. False where none is left.
template <class Work> bool DoAside(Work&& work)
try {
    std::thread(std::forward<Work>(work)).detach();
    return true;
} catch (std::system_error const&) {
    return false;
}

} // namespace platform
