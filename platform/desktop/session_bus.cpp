#include "platform/desktop/session_bus.h"

#include <unistd.h>

#include <cstdlib>
#include <string>

namespace platform {
namespace {

std::string GetAddress()
{
    if (auto const* const address = std::getenv("DBUS_SESSION_BUS_ADDRESS"))
        return address;
    auto const* const folder = std::getenv("XDG_RUNTIME_DIR");
    auto const path = std::string(folder ? folder : "") + "/bus";
    if (!folder || access(path.c_str(), F_OK) != 0)
        return "";
    std::unique_ptr<char, Releaser<dbus_free>> const escaped(
        dbus_address_escape_value(path.c_str()));
    return std::string("unix:path=") + escaped.get();
}

} // namespace

Bus OpenSessionBus()
{
    auto const address = GetAddress();
    Bus bus(address.empty() ? nullptr : dbus_connection_open_private(address.c_str(), nullptr));
    return bus && dbus_bus_register(bus.get(), nullptr) ? std::move(bus) : nullptr;
}

} // namespace platform
