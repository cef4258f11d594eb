#include "platform/desktop/fingers.h"

#include "platform/base/releaser.h"

#include <X11/extensions/XInput2.h>

#include <algorithm>
#include <cmath>
#include <memory>

namespace platform {
namespace {

bool IsTouchScreen(XIDeviceInfo const& device)
{
    return std::any_of(device.classes, device.classes + device.num_classes, [](auto const* each) {
        return each->type == XITouchClass
            && reinterpret_cast<XITouchClassInfo const*>(each)->mode == XIDirectTouch;
    });
}

} // namespace

XFingers::XFingers(Display* display, Reports& reports)
    : mDisplay(display)
    , mReports(reports)
{
    int extension, unused;
    int major = 2, minor = 2; // the first that knows them
    if (XQueryExtension(display, "XInputExtension", &extension, &unused, &unused)
        && XIQueryVersion(display, &major, &minor) == Success && (major > 2 || minor >= 2))
        mExtension = extension;
}

bool XFingers::HaveScreen() const
{
    int count = 0;
    std::unique_ptr<XIDeviceInfo, Releaser<XIFreeDeviceInfo>> const devices(
        mExtension ? XIQueryDevice(mDisplay, XIAllDevices, &count) : nullptr);
    return std::any_of(devices.get(), devices.get() + count, IsTouchScreen);
}

void XFingers::Follow(::Window window) const
{
    if (!mExtension)
        return;
    unsigned char bits[XIMaskLen(XI_LASTEVENT)] = {};
    for (int const type : {XI_TouchBegin, XI_TouchUpdate, XI_TouchEnd})
        XISetMask(bits, type);
    XIEventMask wanted = {XIAllMasterDevices, sizeof bits, bits};
    XISelectEvents(mDisplay, window, &wanted, 1);
}

void XFingers::Note(XEvent& event)
{
    if (!IsTouch(event) || !XGetEventData(mDisplay, &event.xcookie))
        return;
    using Phase = Desktop::Event::TouchPhase;
    auto const& read = *static_cast<XIDeviceEvent const*>(event.xcookie.data);
    auto const phase = read.evtype == XI_TouchBegin ? Phase::Down
        : read.evtype == XI_TouchEnd                ? Phase::Up
                                                    : Phase::Move;
    mNoted.push_back({read.time, static_cast<Desktop::Surface>(read.event),
        static_cast<DWORD>(read.detail), phase,
        {static_cast<int>(std::lround(read.root_x)), static_cast<int>(std::lround(read.root_y))}});
    XFreeEventData(mDisplay, &event.xcookie);
}

void XFingers::Handle(XEvent const& event)
{
    if (!IsTouch(event) || mNoted.empty())
        return;
    auto const touch = mNoted.front();
    mNoted.pop_front();
    mReports.SetTime(touch.time);
    auto& made = mReports.Push(Desktop::Event::Type::Touch, touch.surface);
    made.position = touch.place;
    made.touchId = touch.finger;
    made.phase = touch.phase;
}

} // namespace platform
