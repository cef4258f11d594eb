#include "platform/desktop/addresses.h"

#include "platform/base/aside.h"
#include "platform/desktop/session_bus.h"

#include <glib.h>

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

bool Open(std::string address)
{
    char command[] = "xdg-open";
    char* words[] = {command, address.data(), nullptr};
    return g_spawn_async(nullptr, words, nullptr, G_SPAWN_SEARCH_PATH, nullptr, nullptr, nullptr,
        /*error=*/nullptr);
}

bool OpenFolderOf(std::string const& file)
{
    return Open(file.substr(0, file.rfind('/') + 1));
}

} // namespace

bool OpenAddressByDesktop(std::string const& address)
{
    if (address.rfind("file:", 0) != 0)
        return Open(address);
    return DoAside([address] { // the file browser may have to start
        if (!SelectInFileBrowser(address))
            OpenFolderOf(address);
    }) || OpenFolderOf(address);
}

} // namespace platform
