#include "platform/desktop/headless.h"

namespace platform {

void UseHeadlessDesktop() { }

Desktop& Desktop::Get()
{
    // Never destroyed: other threads look at the clock to the last.
    static auto& desktop = *new HeadlessDesktop;
    return desktop;
}

} // namespace platform
