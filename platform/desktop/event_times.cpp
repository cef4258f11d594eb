#include "platform/desktop/event_times.h"

#include <SDL.h>
#include <SDL_syswm.h>
#include <X11/extensions/XInput2.h>

#include <algorithm>
#include <deque>

// The header that declares it has other types by the names of ours.
using ReadEvent = Bool (*)(Display*, XGenericEventCookie*, void* wire);
extern "C" ReadEvent XESetWireToEventCookie(Display*, int extension, ReadEvent);

namespace platform {
namespace {

// Moves and fingers come as events of an extension, whose times SDL keeps to itself.
struct Made {
    int type, finger, x, y;
    Time time;
};
std::deque<Made> waiting; // read, and not handed out yet
ReadEvent readEvent = nullptr;
Time lastMade = 0; // of the others

// Called while the display reads.
Bool NoteTime(Display* display, XGenericEventCookie* event, void* wire)
{
    if (!readEvent(display, event, wire))
        return False;
    if (!QLength(display))
        waiting.clear(); // some moves lead to nothing
    if (event->evtype == XI_Motion
        || (event->evtype >= XI_TouchBegin && event->evtype <= XI_TouchEnd)) {
        auto const& made = *static_cast<XIDeviceEvent const*>(event->data);
        waiting.push_back({made.evtype, made.detail, static_cast<int>(made.event_x),
            static_cast<int>(made.event_y), made.time});
    }
    return True;
}

template <class Fits> Time PopTime(Fits const& fits)
{
    auto const found = std::find_if(waiting.begin(), waiting.end(), fits);
    if (found == waiting.end())
        return CurrentTime;
    auto const time = found->time;
    waiting.erase(waiting.begin(), found + 1);
    return time;
}

Time PopFingerTime(int type, SDL_TouchFingerEvent const& event)
{
    return PopTime(
        [&](Made const& made) { return made.type == type && made.finger == event.fingerId; });
}

Time GetTime(SDL_Event const& event)
{
    switch (event.type) {
    case SDL_SYSWMEVENT: {
        auto const& made = event.syswm.msg->msg.x11.event;
        // All of keys, buttons and the pointer have it in the same place.
        return lastMade = made.type <= LeaveNotify ? made.xkey.time : CurrentTime;
    }
    case SDL_MOUSEWHEEL:
        return lastMade; // X tells of it as a button
    case SDL_MOUSEMOTION:
        return PopTime([&](Made const& made) {
            return made.type == XI_Motion && made.x == event.motion.x && made.y == event.motion.y;
        });
    case SDL_FINGERDOWN:
        return PopFingerTime(XI_TouchBegin, event.tfinger);
    case SDL_FINGERMOTION:
        return PopFingerTime(XI_TouchUpdate, event.tfinger);
    case SDL_FINGERUP:
        return PopFingerTime(XI_TouchEnd, event.tfinger);
    default:
        return CurrentTime;
    }
}

} // namespace

void KeepEventTimes(Display* display)
{
    int extension, unused;
    if (XQueryExtension(display, "XInputExtension", &extension, &unused, &unused))
        readEvent = XESetWireToEventCookie(display, extension, NoteTime);
}

void SetEventTime(SDL_Event& event)
{
    event.common.timestamp = static_cast<Uint32>(GetTime(event));
}

} // namespace platform
