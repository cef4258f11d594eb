#include "platform/gdi/dc_internal.h"

namespace platform {

Region DeviceContext::GetClip() const
{
    if (!state.clip)
        return visible;
    auto clip = *state.clip;
    clip.Move(origin);
    clip.Intersect(visible);
    return clip;
}

} // namespace platform
