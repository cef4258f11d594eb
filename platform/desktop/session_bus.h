#pragma once

#include "platform/base/releaser.h"

#include <dbus/dbus.h>

#include <memory>

namespace platform {

using BusMessage = std::unique_ptr<DBusMessage, Releaser<dbus_message_unref>>;

struct CloseBus {
    void operator()(DBusConnection* bus) const
    {
        dbus_connection_close(bus);
        dbus_connection_unref(bus);
    }
};
using Bus = std::unique_ptr<DBusConnection, CloseBus>;

// By which the programs of the session ask each other. Null where it has none: none is started for
// this. It may take long to answer, and so is called aside from the main thread.
Bus OpenSessionBus();

} // namespace platform
