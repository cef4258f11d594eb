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
              "_NET_WM_STATE_MAXIMIZED_VERT", "_NET_WM_STATE_FULLSCREEN", "WM_STATE",
              "_NET_SUPPORTED"}))
{
}

// Other properties change with each key.
bool WindowStates::MayChangeBy(XEvent const& event) const
{
    auto const property = event.xproperty.atom;
    return event.type != PropertyNotify || property == mAtoms[kStates]
        || property == mAtoms[kOldState];
}

std::optional<WindowState> WindowStates::Read(::Window window) const
{
    auto* const connection = mConnection.get();
    auto const id = static_cast<xcb_window_t>(window);
    auto const root = static_cast<xcb_window_t>(mRoot);
    auto const ask = [&](xcb_window_t of, Name name) {
        constexpr std::uint32_t kAll = 10'000;
        return xcb_get_property(connection, /*delete=*/0, of, static_cast<xcb_atom_t>(mAtoms[name]),
            XCB_GET_PROPERTY_TYPE_ANY, 0, kAll);
    };
    auto const read = [&](xcb_get_property_cookie_t question) {
        return GetNumbers(Answer<xcb_get_property_reply_t>(
            xcb_get_property_reply(connection, question, nullptr)));
    };
    // All questions are on their way before the first answer is read.
    auto const originAsked = xcb_translate_coordinates(connection, id, root, 0, 0);
    auto const sizeAsked = xcb_get_geometry(connection, id);
    auto const statesAsked = ask(id, kStates);
    auto const oldStateAsked = ask(id, kOldState);
    auto const supportedAsked = ask(root, kSupported);

    Answer<xcb_translate_coordinates_reply_t> const origin(
        xcb_translate_coordinates_reply(connection, originAsked, nullptr));
    Answer<xcb_get_geometry_reply_t> const size(
        xcb_get_geometry_reply(connection, sizeAsked, nullptr));
    auto const states = read(statesAsked);
    auto const oldState = read(oldStateAsked);
    auto const supported = read(supportedAsked);
    if (!origin || !size)
        return {};

    auto const has = [&](std::vector<std::uint32_t> const& list, Name name) {
        return std::count(list.begin(), list.end(), mAtoms[name]) > 0;
    };
    // What is on another virtual desktop is iconic, too, though nobody minimised it. Only old
    // window managers have no other word for it.
    bool const isIconic = !oldState.empty() && oldState[0] == IconicState;
    bool const isMinimised = has(supported, kHidden) ? has(states, kHidden) : isIconic;
    return WindowState{MakeRect({origin->dst_x, origin->dst_y}, {size->width, size->height}),
        isMinimised && HasManager(), // one that ends shows what it had minimised
        has(states, kAcross) && has(states, kUpright), has(states, kFullScreen),
        has(states, kAcross) || has(states, kUpright)};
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
