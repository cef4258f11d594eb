#include "platform/desktop/fingers.h"

#include "platform/base/releaser.h"
#include "platform/desktop/x11.h"

#include <X11/extensions/XInput2.h>

#include <algorithm>
#include <cmath>
#include <memory>
#include <utility>

namespace platform {
namespace {

using Phase = Desktop::Event::TouchPhase;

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
    auto const& read = *static_cast<XIDeviceEvent const*>(event.xcookie.data);
    auto const phase = read.evtype == XI_TouchBegin ? Phase::Down
        : read.evtype == XI_TouchEnd                ? Phase::Up
                                                    : Phase::Move;
    mNoted.push_back({read.time, read.event, static_cast<DWORD>(read.detail), phase,
        {static_cast<int>(std::lround(read.root_x)), static_cast<int>(std::lround(read.root_y))},
        (read.flags & XITouchEmulatingPointer) != 0});
    XFreeEventData(mDisplay, &event.xcookie);
}

std::optional<XFingers::Press> XFingers::Handle(XEvent const& event)
{
    if (!IsTouch(event) || mNoted.empty())
        return {};
    auto const touch = mNoted.front();
    mNoted.pop_front();
    bool const isPress = touch.phase == Phase::Down;
    if (isPress && touch.movesPointer)
        Lift(); // all that were there before
    mReports.SetTime(touch.time);
    Report(touch);
    return isPress ? std::optional(Press{touch.window, touch.time}) : std::nullopt;
}

void XFingers::Report(Touch const& touch)
{
    mTold = Clock::now();
    if (touch.phase == Phase::Up)
        mDown.erase(touch.finger);
    else
        mDown[touch.finger] = touch;
    if (touch.movesPointer)
        mReports.pointer = touch.place;
    auto& made =
        mReports.Push(Desktop::Event::Type::Touch, static_cast<Desktop::Surface>(touch.window));
    made.position = touch.place;
    made.touchId = touch.finger;
    made.phase = touch.phase;
}

// No event tells that a finger has left when its window has gone before, or when somebody has taken
// the pointer for himself. To X it holds the first button.
void XFingers::CatchUp()
{
    if (mDown.empty())
        return;
    mReports.LookAgain();
    if (IsSettling(mTold))
        return;
    mTold = Clock::now();
    if (std::none_of(
            mDown.begin(), mDown.end(), [](auto const& each) { return each.second.movesPointer; }))
        return;
    if (!(AskWhatIsHeld(mDisplay) & Button1Mask) && !XEventsQueued(mDisplay, QueuedAlready))
        Lift();
}

void XFingers::Lift()
{
    for (auto [finger, touch] : std::exchange(mDown, {})) {
        touch.phase = Phase::Up;
        Report(touch);
    }
}

} // namespace platform
