#pragma once

#include "platform/base/releaser.h"

#include <xcb/xcb.h>

#include <cstdint>
#include <cstdlib>
#include <memory>
#include <vector>

namespace platform {

// What the X server answers over a connection on which many questions are on their way at a time
template <class T> using Answer = std::unique_ptr<T, Releaser<std::free>>;

inline std::vector<std::uint32_t> GetNumbers(Answer<xcb_get_property_reply_t> const& answer)
{
    if (!answer || answer->format != 32)
        return {};
    auto const* const first =
        static_cast<std::uint32_t const*>(xcb_get_property_value(answer.get()));
    return {first, first + answer->value_len};
}

} // namespace platform
