#include "platform/desktop/input_relay.h"

#include "platform/base/releaser.h"
#include "platform/desktop/x11.h"

#include <cstdlib>
#include <memory>
#include <utility>

namespace platform {

InputRelay::InputRelay(Display* display, xcb_connection_t* connection)
    : mDisplay(display)
    , mConnection(connection)
    , mWindow(xcb_generate_id(connection))
{
    xcb_create_window(connection, XCB_COPY_FROM_PARENT, mWindow,
        static_cast<xcb_window_t>(DefaultRootWindow(display)), 0, 0, 1, 1, 0,
        XCB_WINDOW_CLASS_INPUT_ONLY, XCB_COPY_FROM_PARENT, 0, nullptr);
}

bool InputRelay::Handle(xcb_generic_event_t& event)
{
    switch (event.response_type & 0x7F) {
    case XCB_CLIENT_MESSAGE: {
        auto& message = reinterpret_cast<xcb_client_message_event_t&>(event);
        if (message.window == mWindow) {
            mWaiting.push_back(message);
            HandOn();
            return true;
        }
        if (message.type == XInternAtom(mDisplay, "_XIM_XCONNECT", False))
            Connect(std::exchange(message.data.data32[0], mWindow));
        return false;
    }
    case XCB_PROPERTY_NOTIFY: {
        auto const& change = reinterpret_cast<xcb_property_notify_event_t&>(event);
        if (change.window != mServer)
            return false;
        if (change.state == XCB_PROPERTY_DELETE)
            mNames.push_back(change.atom);
        HandOn();
        return true;
    }
    case XCB_DESTROY_NOTIFY: {
        auto& window = reinterpret_cast<xcb_destroy_notify_event_t&>(event).window;
        if (window == mServer)
            window = mWindow;
        return false;
    }
    }
    return false;
}

void InputRelay::Connect(xcb_window_t server)
{
    mServer = server;
    mWaiting.clear();
    auto const names = GetAtoms<20>(mDisplay,
        {"_client0", "_client1", "_client2", "_client3", "_client4", "_client5", "_client6",
            "_client7", "_client8", "_client9", "_client10", "_client11", "_client12", "_client13",
            "_client14", "_client15", "_client16", "_client17", "_client18", "_client19"});
    mNames.assign(names.begin(), names.end());
    std::uint32_t const events = XCB_EVENT_MASK_STRUCTURE_NOTIFY | XCB_EVENT_MASK_PROPERTY_CHANGE;
    xcb_change_window_attributes(mConnection, server, XCB_CW_EVENT_MASK, &events);
}

void InputRelay::HandOn()
{
    while (!mNames.empty() && !mWaiting.empty()) {
        auto message = mWaiting.front();
        mWaiting.pop_front();
        message.window = mServer;
        if (message.format == 32) { // its text is a property
            auto* const numbers = message.data.data32;
            std::unique_ptr<xcb_get_property_reply_t, Releaser<std::free>> const text(
                xcb_get_property_reply(mConnection,
                    xcb_get_property(mConnection, /*delete=*/true, mWindow, numbers[1],
                        XCB_ATOM_STRING, 0, numbers[0]),
                    nullptr));
            if (!text)
                continue;
            numbers[0] = static_cast<std::uint32_t>(xcb_get_property_value_length(text.get()));
            numbers[1] = mNames.front();
            mNames.pop_front();
            xcb_change_property(mConnection, XCB_PROP_MODE_REPLACE, mServer, numbers[1],
                XCB_ATOM_STRING, 8, numbers[0], xcb_get_property_value(text.get()));
        }
        xcb_send_event(mConnection, /*propagate=*/false, mServer, XCB_EVENT_MASK_NO_EVENT,
            reinterpret_cast<char const*>(&message));
    }
}

} // namespace platform
