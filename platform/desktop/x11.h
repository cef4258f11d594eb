#pragma once

#include "platform/base/releaser.h"

#include <X11/Xlib.h>

#include <array>
#include <chrono>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace platform {

using OwnDisplay = std::unique_ptr<Display, Releaser<XCloseDisplay>>;

// A further connection. Null when there is no more.
Display* OpenDisplay(char const* name);
// False once the X server has gone, as when people log out. Nothing that it is asked for comes.
bool HasServer();

// A window may vanish while a request for it is on the way, so errors on this display are only
// told. Those on the host's displays go to the host's handler, if it has set one.
void ReportErrors(Display* display);

// In one question to the server. The display knows them from then on.
template <std::size_t count>
std::array<Atom, count> GetAtoms(Display* display, std::array<char const*, count> const& names)
{
    std::array<Atom, count> atoms;
    XInternAtoms(display, const_cast<char**>(names.data()), static_cast<int>(count),
        /*only_if_exists=*/False, atoms.data());
    return atoms;
}

// What lies on a window under a name. Without it there is no type.
struct XProperty {
    Atom type = None;
    std::string bytes; // a number of 32 bits fills a long
};
XProperty ReadProperty(Display* display, ::Window window, Atom name, bool remove = false);

std::vector<unsigned long> ReadNumbers(std::string const& bytes);

// The X server's, which settles by it who did something last. The window is one of ours.
Time ReadClock(Display* display, ::Window window);
// That clock begins anew after some weeks.
inline bool IsLater(Time one, Time other)
{
    return static_cast<std::int32_t>(one - other) > 0;
}

void SetProperty(Display* display, ::Window window, Atom name, Atom type, std::string_view bytes);
void SetProperty(Display* display, ::Window window, Atom name, Atom type,
    std::vector<unsigned long> const& numbers);

// The buttons and modifier keys that are held, also where no event has told of them yet
unsigned AskWhatIsHeld(Display* display);

// The first window at a place that fits, from the desktop itself down, since the window manager may
// have put it into one of its own. Or none.
template <class Fits>::Window FindWindowAt(Display* display, int x, int y, Fits const& fits)
{
    auto const root = DefaultRootWindow(display);
    auto window = root;
    while (window && !fits(window)) {
        ::Window inner = None; // and stays so when the window has just gone
        int unused;
        XTranslateCoordinates(display, root, window, x, y, &unused, &unused, &inner);
        window = inner;
    }
    return window;
}

// A word about a window to the program that made it, with what belongs to it. With a root window it
// goes to the window manager.
using Message = std::array<long, 5>;
void Tell(Display* display, ::Window window, Atom word, Message const& message, ::Window root = 0);

// How long this program stands still for another one that is busy or hangs. Where the display is
// far away it waits longer.
struct Patience {
    std::chrono::milliseconds withoutSign, inAll;
};

// False when that is over. The condition reads what has come.
bool WaitUntil(Display* display, Patience const& patience, std::function<bool()> const& condition);

} // namespace platform
