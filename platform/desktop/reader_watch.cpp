#include "platform/desktop/reader_watch.h"

#include "platform/atspi/readers.h"
#include "platform/base/aside.h"
#include "platform/base/parts.h"
#include "platform/desktop/session_bus.h"

namespace platform {
namespace {

bool IsReaderThere(DBusConnection* bus)
{
    BusMessage const question(dbus_message_new_method_call(
        "org.a11y.Bus", "/org/a11y/bus", "org.freedesktop.DBus.Properties", "Get"));
    char const* const interface = "org.a11y.Status";
    char const* const property = "IsEnabled";
    dbus_message_set_auto_start(question.get(), FALSE);
    dbus_message_append_args(question.get(), DBUS_TYPE_STRING, &interface, DBUS_TYPE_STRING,
        &property, DBUS_TYPE_INVALID);
    BusMessage const answer(dbus_connection_send_with_reply_and_block(
        bus, question.get(), DBUS_TIMEOUT_USE_DEFAULT, nullptr));
    DBusMessageIter all, value;
    dbus_bool_t isEnabled = FALSE;
    if (answer && dbus_message_iter_init(answer.get(), &all)
        && dbus_message_iter_get_arg_type(&all) == DBUS_TYPE_VARIANT) {
        dbus_message_iter_recurse(&all, &value);
        if (dbus_message_iter_get_arg_type(&value) == DBUS_TYPE_BOOLEAN)
            dbus_message_iter_get_basic(&value, &isEnabled);
    }
    return isEnabled;
}

// False when the bus is gone.
bool AwaitChange(DBusConnection* bus)
{
    while (dbus_connection_get_dispatch_status(bus) != DBUS_DISPATCH_DATA_REMAINS)
        if (!dbus_connection_read_write(bus, /*timeout: none*/ -1))
            return false;
    while (BusMessage(dbus_connection_pop_message(bus))) { } // the next question is for all of them
    return true;
}

// Their own bus may take the connection and never answer, for which only this thread waits.
bool Connect()
{
    static PartFunction<decltype(ConnectToScreenReaders)> connect{
        "libplatform_atspi.so", "ConnectToScreenReaders"};
    return connect && connect();
}

// False when none can come any more.
bool AwaitReader()
{
    auto const bus = OpenSessionBus();
    if (!bus)
        return false;
    for (auto const* const change :
        {"path='/org/a11y/bus',interface='org.freedesktop.DBus.Properties'",
            "member='NameOwnerChanged',arg0='org.a11y.Bus'"})
        dbus_bus_add_match(bus.get(), change, nullptr);
    while (!(IsReaderThere(bus.get()) && Connect()))
        if (!AwaitChange(bus.get()))
            return false;
    return true;
}

} // namespace

bool ReaderWatch::Begin()
{
    return DoAside([this] {
        if (!AwaitReader())
            return;
        mHasCome = true;
        mWake();
    });
}

// The program has done what there was to do.
void ReaderWatch::Rest()
{
    mRested = Clock::now();
    mHasBegun = mHasBegun || Begin(); // or later, when there is a thread for it
    if (mReaders)
        mReaders->TellChanges();
}

void ReaderWatch::Serve()
{
    constexpr std::chrono::milliseconds kLongestWork(100); // some never wait
    if (Clock::now() - mRested > kLongestWork)
        Rest();
    if (mHasCome.exchange(false)) {
        static PartFunction<decltype(OpenScreenReaders)> open{
            "libplatform_atspi.so", "OpenScreenReaders"};
        mReaders = open ? open() : nullptr;
    }
    if (mReaders)
        mReaders->Serve();
}

bool ReaderWatch::HandleKey(XKeyEvent const& key, unsigned symbol)
{
    return mReaders
        && mReaders->HandleKey({key.type == KeyPress, symbol, key.keycode, key.state,
            static_cast<unsigned>(key.time)});
}

int ReaderWatch::Wait(pollfd* sources, std::size_t count, int milliseconds)
{
    Rest();
    int const ready = mReaders ? mReaders->Wait(sources, count, milliseconds)
                               : poll(sources, count, milliseconds);
    mRested = Clock::now();
    return ready;
}

} // namespace platform
