#include "platform/desktop/screen_saver.h"

#include "platform/base/aside.h"
#include "platform/base/text.h"
#include "platform/desktop/session_bus.h"

#include <errno.h>

#include <string>

namespace platform {
namespace {

// The desktop's own stays off for as long as who asked for it is on the session's bus.
void AskDesktop(std::future<void> const& end)
{
    auto const bus = OpenSessionBus();
    if (!bus)
        return;
    BusMessage const question(dbus_message_new_method_call("org.freedesktop.ScreenSaver",
        "/org/freedesktop/ScreenSaver", "org.freedesktop.ScreenSaver", "Inhibit"));
    // A name that is no UTF-8 would end the program.
    auto const program = ToUtf8(FromUtf8(program_invocation_short_name));
    char const* const name = program.c_str();
    char const* const reason = "A film fills the screen";
    dbus_message_set_auto_start(question.get(), FALSE);
    dbus_message_append_args(
        question.get(), DBUS_TYPE_STRING, &name, DBUS_TYPE_STRING, &reason, DBUS_TYPE_INVALID);
    BusMessage const answer(dbus_connection_send_with_reply_and_block(
        bus.get(), question.get(), DBUS_TIMEOUT_USE_DEFAULT, nullptr));
    end.wait();
}

} // namespace

void ScreenSaver::KeepOff(bool hasFilm)
{
    constexpr std::chrono::seconds kInterval(30); // none comes earlier

    if (!hasFilm)
        return mFilm.reset();
    if (!mFilm) {
        mFilm.emplace();
        DoAside([end = mFilm->get_future()] { AskDesktop(end); });
    }
    if (auto const now = Clock::now(); now - mKeptOff > kInterval) {
        mKeptOff = now;
        XResetScreenSaver(mDisplay); // that of the X server itself
    }
}

} // namespace platform
