#include "platform/desktop/session_bus.h"

#include "platform/base/aside.h"

#include <unistd.h>

#include <chrono>
#include <cstdlib>
#include <future>

namespace platform {
namespace {

constexpr char const* kVariable = "DBUS_SESSION_BUS_ADDRESS";

std::string GetAddress()
{
    if (auto const* const address = std::getenv(kVariable))
        return address;
    auto const* const folder = std::getenv("XDG_RUNTIME_DIR");
    auto const path = std::string(folder ? folder : "") + "/bus";
    if (!folder || access(path.c_str(), F_OK) != 0)
        return "";
    std::unique_ptr<char, Releaser<dbus_free>> const escaped(
        dbus_address_escape_value(path.c_str()));
    return std::string("unix:path=") + escaped.get();
}

// One that refuses answers, too.
bool Answers()
{
    constexpr std::chrono::seconds kPatience(3);
    auto const answer = std::make_shared<std::promise<void>>();
    bool const isAsked = DoAside([answer] {
        OpenSessionBus();
        answer->set_value();
    });
    return !isAsked || answer->get_future().wait_for(kPatience) == std::future_status::ready;
}

} // namespace

Bus OpenSessionBus()
{
    auto const address = GetAddress();
    Bus bus(address.empty() ? nullptr : dbus_connection_open_private(address.c_str(), nullptr));
    return bus && dbus_bus_register(bus.get(), nullptr) ? std::move(bus) : nullptr;
}

ScAnsweringBus::ScAnsweringBus()
    : mHides(!Answers())
    , mAddress(std::getenv(kVariable) ? std::optional(std::getenv(kVariable)) : std::nullopt)
{
    if (mHides)
        setenv(kVariable, "disabled:", /*overwrite=*/true);
}

ScAnsweringBus::~ScAnsweringBus()
{
    if (mHides && mAddress)
        setenv(kVariable, mAddress->c_str(), /*overwrite=*/true);
    else if (mHides)
        unsetenv(kVariable);
}

} // namespace platform
