#include "platform/desktop/screens.h"

#include "platform/base/rects.h"
#include "platform/base/text.h"
#include "platform/desktop/x11.h"

#include <X11/extensions/Xrandr.h>

#include <algorithm>
#include <cstdlib>
#include <memory>

namespace platform {
namespace {

template <class T> using Owned = std::unique_ptr<T, int (*)(void*)>;

RECT GetWholeArea(Display* display)
{
    ::Window root;
    int x, y;
    unsigned width, height, border, depth;
    XGetGeometry(
        display, DefaultRootWindow(display), &root, &x, &y, &width, &height, &border, &depth);
    return {0, 0, static_cast<int>(width), static_cast<int>(height)};
}

std::wstring GetName(Display* display, Atom atom)
{
    Owned<char> const name(atom ? XGetAtomName(display, atom) : nullptr, XFree);
    return FromUtf8(name ? name.get() : "");
}

// What panels and docks leave free, on the first of the virtual desktops and on all monitors
// together.
RECT GetWorkArea(Display* display)
{
    auto const name = XInternAtom(display, "_NET_WORKAREA", /*only_if_exists=*/False);
    auto const numbers = ReadNumbers(ReadProperty(display, DefaultRootWindow(display), name).bytes);
    if (numbers.size() < 4)
        return GetWholeArea(display);
    auto const get = [&](std::size_t place) { return static_cast<int>(numbers[place]); };
    return MakeRect({get(0), get(1)}, {get(2), get(3)});
}

} // namespace

std::vector<Desktop::Screen> ReadScreens(XDisplay* display)
{
    std::vector<Desktop::Screen> screens;
    auto const workArea = GetWorkArea(display);
    int count = 0;
    auto* const monitors =
        XRRGetMonitors(display, DefaultRootWindow(display), /*get_active=*/True, &count);
    for (auto const* monitor = monitors; monitor != monitors + std::max(count, 0); ++monitor) {
        auto const bounds = MakeRect({monitor->x, monitor->y}, {monitor->width, monitor->height});
        auto const free = Intersect(bounds, workArea);
        screens.push_back({bounds, IsEmpty(free) ? bounds : free, monitor->primary != 0,
            GetName(display, monitor->name)});
    }
    if (monitors)
        XRRFreeMonitors(monitors);

    if (screens.empty())
        screens.push_back({GetWholeArea(display), workArea, true, {}});
    if (std::none_of(screens.begin(), screens.end(), [](auto const& each) { return each.primary; }))
        screens.front().primary = true;
    return screens;
}

int ReadResolution(XDisplay* display)
{
    auto const* const set = XGetDefault(display, "Xft", "dpi");
    int const resolution = set ? std::atoi(set) : 0;
    return resolution > 0 ? resolution : Desktop::kOrdinaryResolution;
}

} // namespace platform
