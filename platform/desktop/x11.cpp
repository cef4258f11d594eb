#include "platform/desktop/x11.h"

#include <X11/Xatom.h>
#include <poll.h>

#include <algorithm>
#include <atomic>
#include <cstdio>

namespace platform {
namespace {

std::vector<Display const*> ownDisplays;
XErrorHandler hostsHandler = nullptr;
XIOErrorHandler hostsEndHandler = nullptr;
std::atomic<bool> hasServer{true};

bool IsOwn(Display const* display)
{
    return std::count(ownDisplays.begin(), ownDisplays.end(), display) > 0;
}

int ReportError(Display* display, XErrorEvent* error)
{
    if (hostsHandler && !IsOwn(display))
        return hostsHandler(display, error);
    char text[200];
    XGetErrorText(display, error->error_code, text, sizeof text);
    std::fprintf(stderr, "X request %d: %s\n", error->request_code, text);
    return 0;
}

// By default Xlib ends the program in here.
int HandleEnd(Display* display)
{
    return IsOwn(display) ? 0 : hostsEndHandler(display);
}

// The program goes on for as long as it needs to end by itself.
void OutliveServer(Display* display)
{
    auto* const before = XSetIOErrorHandler(HandleEnd);
    if (before != HandleEnd)
        hostsEndHandler = before;
    XSetIOErrorExitHandler(
        display, [](Display*, void*) { hasServer = false; }, /*data=*/nullptr);
}

} // namespace

void ReportErrors(Display* display)
{
    ownDisplays.push_back(display);
    auto* const before = XSetErrorHandler(nullptr);
    auto* const standard = XSetErrorHandler(ReportError); // which ends the program
    if (before != standard && before != ReportError)
        hostsHandler = before;
}

Display* OpenDisplay(char const* name)
{
    auto* const display = XOpenDisplay(name);
    if (display) {
        ReportErrors(display);
        OutliveServer(display);
    }
    return display;
}

bool HasServer()
{
    return hasServer;
}

XProperty ReadProperty(Display* display, ::Window window, Atom name, bool remove)
{
    constexpr long kWhole = 0x1FFFFFFF;
    XProperty property;
    int bits = 0;
    unsigned long count = 0, left;
    unsigned char* data = nullptr;
    XGetWindowProperty(display, window, name, 0, kWhole, remove, AnyPropertyType, &property.type,
        &bits, &count, &left, &data);
    if (data)
        property.bytes.assign(reinterpret_cast<char const*>(data),
            count * (bits == 32 ? sizeof(unsigned long) : static_cast<std::size_t>(bits / 8)));
    XFree(data);
    return property;
}

std::vector<unsigned long> ReadNumbers(std::string const& bytes)
{
    auto const* const first = reinterpret_cast<unsigned long const*>(bytes.data());
    return {first, first + bytes.size() / sizeof *first};
}

// It tells the time of each change.
Time ReadClock(Display* display, ::Window window)
{
    static auto const name = XInternAtom(display, "ZYLUI_TIME", /*only_if_exists=*/False);
    XChangeProperty(display, window, name, XA_INTEGER, 32, PropModeReplace, nullptr, 0);
    auto const isChange = [](Display*, XEvent* event, XPointer) -> Bool {
        return event->type == PropertyNotify && event->xproperty.atom == name;
    };
    XSync(display, /*discard=*/False);
    XEvent event;
    return XCheckIfEvent(display, &event, isChange, nullptr) ? event.xproperty.time : CurrentTime;
}

unsigned AskWhatIsHeld(Display* display)
{
    ::Window window;
    int place;
    unsigned state = 0;
    XQueryPointer(display, DefaultRootWindow(display), &window, &window, &place, &place, &place,
        &place, &state);
    return state;
}

void SetProperty(Display* display, ::Window window, Atom name, Atom type, std::string_view bytes)
{
    XChangeProperty(display, window, name, type, 8, PropModeReplace,
        reinterpret_cast<unsigned char const*>(bytes.data()), static_cast<int>(bytes.size()));
}

void SetProperty(Display* display, ::Window window, Atom name, Atom type,
    std::vector<unsigned long> const& numbers)
{
    XChangeProperty(display, window, name, type, 32, PropModeReplace,
        reinterpret_cast<unsigned char const*>(numbers.data()), static_cast<int>(numbers.size()));
}

void Tell(Display* display, ::Window window, Atom word, Message const& message, ::Window root)
{
    XEvent event = {};
    event.xclient.type = ClientMessage;
    event.xclient.window = window;
    event.xclient.message_type = word;
    event.xclient.format = 32;
    std::copy(message.begin(), message.end(), event.xclient.data.l);
    XSendEvent(display, root ? root : window, /*propagate=*/False,
        root ? SubstructureNotifyMask | SubstructureRedirectMask : NoEventMask, &event);
    XFlush(display);
}

bool WaitUntil(Display* display, Patience const& patience, std::function<bool()> const& condition)
{
    using Clock = std::chrono::steady_clock;
    using Milliseconds = std::chrono::milliseconds;
    constexpr int kWaysOfAnAnswer = 10; // to the server and back, until the other one has answered
    constexpr Milliseconds kRest(100);

    auto const asked = Clock::now();
    XSync(display, /*discard=*/False);
    auto const start = Clock::now();
    auto const distance = kWaysOfAnAnswer * (start - asked);
    auto const end = start + patience.inAll + distance;
    auto lastSign = start;
    while (!condition()) {
        if (!HasServer())
            return false;
        auto const now = Clock::now();
        auto const left =
            std::min<Clock::duration>(end - now, lastSign + patience.withoutSign + distance - now);
        if (left <= left.zero())
            return false;
        pollfd source = {ConnectionNumber(display), POLLIN, 0};
        auto const limit = std::chrono::ceil<Milliseconds>(std::min<Clock::duration>(left, kRest));
        if (!poll(&source, 1, static_cast<int>(limit.count())))
            XSync(display, /*discard=*/False); // old servers keep what they have to tell until then
        if (XEventsQueued(display, QueuedAfterReading) > 0)
            lastSign = Clock::now();
    }
    return true;
}

} // namespace platform
