#include "platform/desktop/headless.h"
#include "platform/desktop/sdl.h"

#include <chrono>
#include <thread>

namespace platform {
namespace {

bool headlessWished = false;

std::unique_ptr<Desktop> OpenDesktop()
{
    auto desktop = headlessWished ? nullptr : OpenSdlDesktop();
    return desktop ? std::move(desktop) : std::make_unique<HeadlessDesktop>();
}

} // namespace

void UseHeadlessDesktop()
{
    headlessWished = true;
}

void Desktop::Sleep(DWORD milliseconds)
{
    std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds));
}

Desktop& Desktop::Get()
{
    // Never destroyed: other threads look at the clock to the last.
    static auto& desktop = *OpenDesktop().release();
    return desktop;
}

} // namespace platform
