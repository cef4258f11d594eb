#include "platform/desktop/key_events.h"

#include <X11/Xlib.h>

#include <initializer_list>

// The header that declares it has other types by the names of ours.
using ReadKeyEvent = Bool (*)(Display*, XEvent*, void* wire);
extern "C" ReadKeyEvent XESetWireToEvent(Display*, int type, ReadKeyEvent);

namespace platform {
namespace {

constexpr int kHidden = 0x80; // events of the X server have lower numbers
ReadKeyEvent readEvent = nullptr;

// Called while the display reads.
Bool Hide(Display* display, XEvent* event, void* wire)
{
    if (!readEvent(display, event, wire))
        return False;
    event->type += kHidden;
    return True;
}

} // namespace

int const kKeymapChange = kHidden + MappingNotify;

void HideKeyEvents(Display* display)
{
    for (int const type : {KeyPress, KeyRelease, KeymapNotify, MappingNotify})
        readEvent = XESetWireToEvent(display, type, Hide);
}

void ShowKeyEvent(XEvent& event)
{
    if (event.type == kHidden + KeyPress || event.type == kHidden + KeyRelease)
        event.type -= kHidden;
}

} // namespace platform
