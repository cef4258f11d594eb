#include "platform/desktop/window_state.h"

#include "platform/base/rects.h"
#include "platform/desktop/answers.h"
#include "platform/desktop/x11.h"

#include <X11/Xutil.h>

#include <algorithm>
#include <vector>

namespace platform {

WindowStates::WindowStates(Display* display)
    : mConnection(xcb_connect(DisplayString(display), nullptr), xcb_disconnect)
    , mDisplay(display)
    , mRoot(DefaultRootWindow(display))
    , mAtoms(GetAtoms<kNames>(display,
          {"_NET_WM_STATE", "_NET_WM_STATE_HIDDEN", "_NET_WM_STATE_MAXIMIZED_HORZ",
              "_NET_WM_STATE_MAXIMIZED_VERT", "_NET_WM_STATE_FULLSCREEN", "_NET_SUPPORTED"}))
{
}

// Other properties change with each key.
bool WindowStates::MayChangeBy(XEvent const& event) const
{
    return event.type != PropertyNotify || event.xproperty.atom == mAtoms[kStates];
}

std::optional<WindowState> WindowStates::Read(::Window window) const
{
    auto* const connection = mConnection.get();
    auto const id = static_cast<xcb_window_t>(window);
    auto const root = static_cast<xcb_window_t>(mRoot);
    constexpr std::uint32_t kAll = 10'000;
    // All questions are on their way before the first answer is read.
    auto const originAsked = xcb_translate_coordinates(connection, id, root, 0, 0);
    auto const sizeAsked = xcb_get_geometry(connection, id);
    auto const statesAsked = xcb_get_property(connection, /*delete=*/0, id,
        static_cast<xcb_atom_t>(mAtoms[kStates]), XCB_GET_PROPERTY_TYPE_ANY, 0, kAll);

    Answer<xcb_translate_coordinates_reply_t> const origin(
        xcb_translate_coordinates_reply(connection, originAsked, nullptr));
    Answer<xcb_get_geometry_reply_t> const size(
        xcb_get_geometry_reply(connection, sizeAsked, nullptr));
    auto const states = GetNumbers(
        Answer<xcb_get_property_reply_t>(xcb_get_property_reply(connection, statesAsked, nullptr)));
    if (!origin || !size)
        return {};

    auto const has = [&](Name name) {
        return std::count(states.begin(), states.end(), mAtoms[name]) > 0;
    };
    return WindowState{MakeRect({origin->dst_x, origin->dst_y}, {size->width, size->height}),
        has(kHidden) && HasManager(), // one that ends shows what it had minimised
        has(kAcross) && has(kUpright), has(kFullScreen), has(kAcross) || has(kUpright)};
}

bool WindowStates::HasManager() const
{
    XWindowAttributes root;
    XGetWindowAttributes(mDisplay, mRoot, &root);
    return root.all_event_masks & SubstructureRedirectMask;
}

bool WindowStates::IsSupported(char const* word) const
{
    auto const supported = ReadNumbers(ReadProperty(mDisplay, mRoot, mAtoms[kSupported]).bytes);
    auto const name = XInternAtom(mDisplay, word, /*only_if_exists=*/False);
    return HasManager() && std::count(supported.begin(), supported.end(), name) > 0;
}

} // namespace platform
