#include "platform/desktop/screens.h"

#include "platform/base/rects.h"
#include "platform/base/text.h"
#include "platform/desktop/answers.h"
#include "platform/desktop/x11.h"

#include <X11/extensions/Xrandr.h>

#include <algorithm>
#include <string>

namespace platform {
namespace {

using Screen = Desktop::Screen;
using Numbers = std::vector<std::uint32_t>;

std::wstring GetName(Display* display, Atom atom)
{
    std::unique_ptr<char, Releaser<XFree>> const name(atom ? XGetAtomName(display, atom) : nullptr);
    return FromUtf8(name ? name.get() : "");
}

std::vector<RECT> GetRects(Numbers const& numbers)
{
    std::vector<RECT> rects;
    for (std::size_t i = 0; i + 4 <= numbers.size(); i += 4) {
        auto const get = [&](std::size_t place) { return static_cast<int>(numbers[i + place]); };
        rects.push_back(MakeRect({get(0), get(1)}, {get(2), get(3)}));
    }
    return rects;
}

void Limit(Screen& screen, RECT const& free)
{
    if (auto const both = Intersect(screen.workArea, free); !IsEmpty(both))
        screen.workArea = both;
}

// A panel tells how far it reaches into the area of all monitors from each side, and there from
// where to where. So it lies on the monitor where that ends; others may stand behind it.
void LeaveOutPanel(Screen& screen, Numbers const& panel, SIZE all)
{
    constexpr std::size_t kSides = 4;
    if (panel.size() < 3 * kSides)
        return; // it is none
    auto const get = [&](std::size_t place) { return static_cast<int>(panel[place]); };
    auto const isBeside = [&](std::size_t side, int from, int to) {
        auto const range = kSides + 2 * side;
        return get(range) < to && get(range + 1) >= from;
    };
    auto const& bounds = screen.bounds;
    RECT const ends = {get(0), get(2), all.cx - get(1), all.cy - get(3)};
    auto free = bounds;
    if (ends.left < bounds.right && isBeside(0, bounds.top, bounds.bottom))
        free.left = std::max(free.left, ends.left);
    if (ends.right > bounds.left && isBeside(1, bounds.top, bounds.bottom))
        free.right = std::min(free.right, ends.right);
    if (ends.top < bounds.bottom && isBeside(2, bounds.left, bounds.right))
        free.top = std::max(free.top, ends.top);
    if (ends.bottom > bounds.top && isBeside(3, bounds.left, bounds.right))
        free.bottom = std::min(free.bottom, ends.bottom);
    Limit(screen, free);
}

} // namespace

XScreens::XScreens(XDisplay* display)
    : mDisplay(display)
    , mRoot(static_cast<std::uint32_t>(DefaultRootWindow(display)))
    , mConnection(xcb_connect(DisplayString(display), nullptr), xcb_disconnect)
{
}

std::vector<Numbers> XScreens::Ask(Numbers const& windows, char const* name) const
{
    constexpr std::uint32_t kAll = 10'000;
    auto* const connection = mConnection.get();
    auto const atom = static_cast<xcb_atom_t>(XInternAtom(mDisplay, name, False));
    std::vector<xcb_get_property_cookie_t> questions;
    for (auto const window : windows)
        questions.push_back(xcb_get_property(
            connection, /*delete=*/0, window, atom, XCB_GET_PROPERTY_TYPE_ANY, 0, kAll));
    std::vector<Numbers> answers;
    for (auto const question : questions)
        answers.push_back(GetNumbers(Answer<xcb_get_property_reply_t>(
            xcb_get_property_reply(connection, question, nullptr))));
    return answers;
}

RECT XScreens::GetWholeArea() const
{
    ::Window root;
    int x, y;
    unsigned width, height, border, depth;
    XGetGeometry(mDisplay, mRoot, &root, &x, &y, &width, &height, &border, &depth);
    return {0, 0, static_cast<int>(width), static_cast<int>(height)};
}

// Window managers tell what is free of all monitors together. Of several, one with a panel would
// take that room from the others.
void XScreens::LeaveOutPanels(std::vector<Screen>& screens) const
{
    if (screens.size() == 1) {
        auto const free = GetRects(AskDesktop("_NET_WORKAREA")); // of each virtual desktop
        if (!free.empty())
            Limit(screens.front(), free.front());
        return;
    }
    auto const desktop = AskDesktop("_NET_CURRENT_DESKTOP");
    auto const own = GetRects(AskDesktop(
        ("_GTK_WORKAREAS_D" + std::to_string(desktop.empty() ? 0 : desktop[0])).c_str()));
    if (!own.empty()) {
        for (auto& screen : screens)
            for (auto const& free : own)
                Limit(screen, free);
        return;
    }
    auto const windows = AskDesktop("_NET_CLIENT_LIST");
    auto const panels = Ask(windows, "_NET_WM_STRUT_PARTIAL");
    auto const all = GetSize(GetWholeArea());
    for (auto& screen : screens)
        for (auto const& panel : panels)
            LeaveOutPanel(screen, panel, all);
}

std::vector<Screen> XScreens::Read() const
{
    std::vector<Screen> screens;
    int count = 0;
    auto* const monitors = XRRGetMonitors(mDisplay, mRoot, /*get_active=*/True, &count);
    for (auto const* monitor = monitors; monitor != monitors + std::max(count, 0); ++monitor) {
        auto const bounds = MakeRect({monitor->x, monitor->y}, {monitor->width, monitor->height});
        screens.push_back(
            {bounds, bounds, monitor->primary != 0, GetName(mDisplay, monitor->name)});
    }
    if (monitors)
        XRRFreeMonitors(monitors);

    if (screens.empty())
        screens.push_back({GetWholeArea(), GetWholeArea(), true, {}});
    if (std::none_of(screens.begin(), screens.end(), [](auto const& each) { return each.primary; }))
        screens.front().primary = true;
    LeaveOutPanels(screens);
    return screens;
}

} // namespace platform
