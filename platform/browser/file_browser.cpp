#include "platform/browser/file_browser.h"

#include "platform/base/releaser.h"

#include <SDL.h>
#include <gio/gio.h>

#include <memory>
#include <thread>

namespace platform {
namespace {

// File browsers share a name on the session's bus, under which they can be asked for more than a
// folder.
void ShowAndWait(std::string const& address)
{
    constexpr int kPatience = 5000; // milliseconds: it may have to start
    char const* const addresses[] = {address.c_str(), nullptr};
    std::unique_ptr<GDBusConnection, Releaser<g_object_unref>> const bus(
        g_bus_get_sync(G_BUS_TYPE_SESSION, nullptr, nullptr));
    std::unique_ptr<GVariant, Releaser<g_variant_unref>> const answer(bus
            ? g_dbus_connection_call_sync(bus.get(), "org.freedesktop.FileManager1",
                "/org/freedesktop/FileManager1", "org.freedesktop.FileManager1", "ShowItems",
                g_variant_new("(^ass)", addresses, ""), nullptr, G_DBUS_CALL_FLAGS_NONE, kPatience,
                nullptr, nullptr)
            : nullptr);
    if (!answer)
        SDL_OpenURL(address.substr(0, address.rfind('/') + 1).c_str());
}

} // namespace

void ShowInFileBrowser(std::string const& address)
{
    std::thread(ShowAndWait, address).detach();
}

} // namespace platform
