#include "platform/desktop/file_browser.h"

#include "platform/base/aside.h"
#include "platform/desktop/session_bus.h"

#include <SDL.h>

namespace platform {
namespace {

// File browsers share a name on the session's bus, under which they can be asked for more than a
// folder.
bool SelectInFileBrowser(std::string const& address)
{
    constexpr int kPatience = 5000; // milliseconds: it may have to start
    auto const bus = OpenSessionBus();
    if (!bus)
        return false;
    BusMessage const question(dbus_message_new_method_call("org.freedesktop.FileManager1",
        "/org/freedesktop/FileManager1", "org.freedesktop.FileManager1", "ShowItems"));
    char const* const name = address.c_str();
    char const* const* const names = &name;
    char const* const startupId = "";
    dbus_message_append_args(question.get(), DBUS_TYPE_ARRAY, DBUS_TYPE_STRING, &names, 1,
        DBUS_TYPE_STRING, &startupId, DBUS_TYPE_INVALID);
    return BusMessage(dbus_connection_send_with_reply_and_block(
               bus.get(), question.get(), kPatience, nullptr))
        != nullptr;
}

void OpenFolderOf(std::string const& address)
{
    SDL_OpenURL(address.substr(0, address.rfind('/') + 1).c_str());
}

} // namespace

void ShowInFileBrowser(std::string const& address)
{
    bool const isAsked = DoAside([address] {
        if (!SelectInFileBrowser(address))
            OpenFolderOf(address);
    });
    if (!isAsked)
        OpenFolderOf(address);
}

} // namespace platform
