#include "platform/desktop/startup.h"

#include "platform/desktop/x11.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

namespace platform {

XStartup::XStartup(Display* display)
    : mDisplay(display)
{
    constexpr char const* kVariable = "DESKTOP_STARTUP_ID";
    if (auto const* const id = std::getenv(kVariable))
        mId = id;
    unsetenv(kVariable); // programs that this one starts are others
}

void XStartup::Mark(::Window window) const
{
    if (!mId.empty())
        SetProperty(mDisplay, window, XInternAtom(mDisplay, "_NET_STARTUP_ID", False),
            XInternAtom(mDisplay, "UTF8_STRING", False), mId);
}

// The words go to all who listen, in pieces, the last of which ends with a 0.
void XStartup::End(::Window window)
{
    if (mId.empty())
        return;
    std::string words = "remove: ID=\"";
    for (char const each : std::exchange(mId, {}))
        words += each == '"' || each == '\\' ? std::string{'\\', each} : std::string{each};
    words += '"';
    words += '\0';

    auto const [begin, more] =
        GetAtoms<2>(mDisplay, {"_NET_STARTUP_INFO_BEGIN", "_NET_STARTUP_INFO"});
    XEvent event = {};
    event.xclient.type = ClientMessage;
    event.xclient.window = window;
    event.xclient.message_type = begin;
    event.xclient.format = 8;
    auto& piece = event.xclient.data.b;
    for (std::size_t sent = 0; sent < words.size(); sent += sizeof piece) {
        std::fill(std::begin(piece), std::end(piece), '\0');
        words.copy(piece, sizeof piece, sent);
        XSendEvent(
            mDisplay, DefaultRootWindow(mDisplay), /*propagate=*/False, PropertyChangeMask, &event);
        event.xclient.message_type = more;
    }
    XFlush(mDisplay);
}

} // namespace platform
