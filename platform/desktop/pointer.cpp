#include "platform/desktop/pointer.h"

#include "platform/base/rects.h"
#include "platform/base/releaser.h"
#include "platform/desktop/fingers.h"
#include "platform/desktop/keymap.h"
#include "zylui/platform/user/constants.h"

#include <X11/Xcursor/Xcursor.h>
#include <X11/cursorfont.h>
#include <X11/extensions/XInput2.h>

#include <algorithm>
#include <memory>
#include <utility>

namespace platform {
namespace {

// By its name in the desktop's theme, or what every X server has in its place
Cursor LoadStockPicture(Display* display, UINT identifier)
{
    struct {
        LPCWSTR identifier;
        char const* name;
        unsigned shape;
    } const pictures[] = {
        {IDC_IBEAM, "text", XC_xterm},
        {IDC_WAIT, "wait", XC_watch},
        {IDC_CROSS, "crosshair", XC_tcross},
        {IDC_SIZENWSE, "nwse-resize", XC_top_left_corner},
        {IDC_SIZENESW, "nesw-resize", XC_top_right_corner},
        {IDC_SIZEWE, "ew-resize", XC_sb_h_double_arrow},
        {IDC_SIZENS, "ns-resize", XC_sb_v_double_arrow},
        {IDC_NO, "not-allowed", XC_pirate},
        {IDC_ARROW, "default", XC_left_ptr},
    };
    auto const* const found =
        std::find_if(std::begin(pictures), std::end(pictures) - 1, [=](auto const& each) {
            return reinterpret_cast<std::uintptr_t>(each.identifier) == identifier;
        });
    auto const themed = XcursorLibraryLoadCursor(display, found->name);
    return themed ? themed : XCreateFontCursor(display, found->shape);
}

// None for the wheel, whose turns X tells as buttons
unsigned GetButtonMask(unsigned button)
{
    return button <= Button3 ? Button1Mask << (button - Button1) : 0;
}

} // namespace

void XPointer::Handle(XEvent const& event)
{
    mTold = Clock::now();
    switch (event.type) {
    case MotionNotify:
        Follow({event.xmotion.x_root, event.xmotion.y_root}, event.xmotion.same_screen);
        ReportMove(event.xmotion.state);
        break;
    case ButtonPress:
        Follow({event.xbutton.x_root, event.xbutton.y_root}, event.xbutton.same_screen);
        ReportButtons(mHeldButtons & event.xbutton.state);
        ReportButtons(mHeldButtons | GetButtonMask(event.xbutton.button));
        ReportWheel(event.xbutton);
        break;
    case ButtonRelease:
        Follow({event.xbutton.x_root, event.xbutton.y_root}, event.xbutton.same_screen);
        ReportButtons(mHeldButtons & ~GetButtonMask(event.xbutton.button));
        break;
    case EnterNotify:
        mIsInside = true;
        if (!mHeldButtons && !mIsGrabbed) {
            mReports.pointer = {event.xcrossing.x_root, event.xcrossing.y_root};
            mReports.Push(Reports::Event::Type::PointerMove);
        }
        break;
    case LeaveNotify:
        mIsInside = false;
        if (!mIsGrabbed && event.xcrossing.mode == NotifyNormal)
            mReports.Push(Reports::Event::Type::PointerLeft,
                static_cast<Desktop::Surface>(event.xcrossing.window));
        break;
    }
}

// A drag may lead to another screen, whose places are counted anew. It then stays at the edge.
void XPointer::Follow(POINT position, bool isOnScreen)
{
    if (isOnScreen)
        mReports.pointer = position;
}

void XPointer::ReportMove(unsigned state)
{
    ReportButtons(mHeldButtons & state);
    mReports.Push(Reports::Event::Type::PointerMove);
}

// While people hold a button the pointer may be another program's for a moment, or nobody's before
// a window here has it for itself. What they do then no event tells.
void XPointer::CatchUp(Keymap const& keymap)
{
    if (!mHeldButtons)
        return;
    mReports.LookAgain();
    if (IsSettling(mTold))
        return;
    mTold = Clock::now();
    POINT position = {};
    unsigned state = 0;
    if (!Ask(position, state))
        position = mReports.pointer;
    bool const isNews = mHeldButtons & ~state || !AreSame(position, mReports.pointer);
    if (isNews && !XEventsQueued(mDisplay, QueuedAlready)) { // or they tell of it in its order
        mReports.modifiers = keymap.GetModifiers(state);
        mReports.pointer = position;
        ReportMove(state);
    }
}

void XPointer::ReportButtons(unsigned held)
{
    constexpr std::pair<unsigned, UINT> kButtons[] = {
        {Button1Mask, VK_LBUTTON}, {Button3Mask, VK_RBUTTON}, {Button2Mask, VK_MBUTTON}};
    unsigned const changed = std::exchange(mHeldButtons, held) ^ held;
    for (auto const& [mask, button] : kButtons) {
        if (!(changed & mask))
            continue;
        auto& event = mReports.Push(Reports::Event::Type::Button);
        event.virtualKey = button;
        event.down = (held & mask) != 0;
    }
}

// A step of the wheel is a press of a button that it lacks.
void XPointer::ReportWheel(XButtonEvent const& press)
{
    constexpr int kStep = 120;
    constexpr unsigned kUp = Button4, kDown = Button5, kLeft = 6, kRight = 7;
    auto const turned = [&](unsigned forth, unsigned back) {
        return ((press.button == forth) - (press.button == back)) * kStep;
    };
    if (press.button < kUp || press.button > kRight)
        return;
    auto& made =
        mReports.Push(Reports::Event::Type::Wheel, static_cast<Desktop::Surface>(press.window));
    made.wheelX = turned(kRight, kLeft);
    made.wheelY = turned(kUp, kDown);
}

void XPointer::MoveTo(POINT position)
{
    XWarpPointer(mDisplay, None, DefaultRootWindow(mDisplay), 0, 0, 0, 0, position.x, position.y);
    mReports.pointer = position;
}

POINT XPointer::GetPosition() const
{
    constexpr POINT kNowhere = {-1, -1};
    if (mHeldButtons || mIsInside || mHoldsGrab)
        return mReports.pointer;
    POINT position = {};
    unsigned unused;
    return Ask(position, unused) ? position : kNowhere;
}

bool XPointer::Ask(POINT& position, unsigned& state) const
{
    ::Window unused;
    int x, y;
    return XQueryPointer(mDisplay, DefaultRootWindow(mDisplay), &unused, &unused, &position.x,
        &position.y, &x, &y, &state);
}

void XPointer::Grab(bool grab)
{
    mIsGrabbed = grab;
    mHoldsGrab = false;
    if (grab) {
        XMapWindow(mDisplay, mHolder);
        KeepGrab();
    } else {
        XUngrabPointer(mDisplay, CurrentTime);
        XUnmapWindow(mDisplay, mHolder);
    }
    XFlush(mDisplay);
}

// It is tried again while another program has the pointer. A finger stays with the window that it
// has touched, wherever it goes, and would be taken from that.
void XPointer::KeepGrab()
{
    if (!mIsGrabbed || mHoldsGrab || mFingers.AreDown())
        return;
    mHoldsGrab = XGrabPointer(mDisplay, mHolder, /*owner_events=*/False,
                     ButtonPressMask | ButtonReleaseMask | PointerMotionMask, GrabModeAsync,
                     GrabModeAsync, /*confine_to=*/0, /*cursor=*/0, CurrentTime)
        == GrabSuccess;
    if (!mHoldsGrab)
        mReports.LookAgain();
}

void XPointer::HearAllPresses(bool hears)
{
    if (std::exchange(mHearsAllPresses, hears) == hears)
        return;
    unsigned char bits[XIMaskLen(XI_LASTEVENT)] = {};
    if (hears)
        for (int const type : {XI_RawButtonPress, XI_RawTouchBegin})
            XISetMask(bits, type);
    XIEventMask wanted = {XIAllMasterDevices, sizeof bits, bits};
    XISelectEvents(mDisplay, DefaultRootWindow(mDisplay), &wanted, 1);
}

void XPointer::AddWindow(::Window window)
{
    mWindows.insert(window);
    XDefineCursor(mDisplay, window, mPicture);
}

void XPointer::SetPicture(Desktop::Pixels const& picture, POINT hotSpot)
{
    bool const isHidden = !picture.bytes;
    SIZE const size = isHidden ? SIZE{1, 1} : SIZE{picture.width, picture.height};
    std::unique_ptr<XcursorImage, Releaser<XcursorImageDestroy>> const image(
        XcursorImageCreate(size.cx, size.cy));
    image->xhot = static_cast<XcursorDim>(hotSpot.x);
    image->yhot = static_cast<XcursorDim>(hotSpot.y);
    std::fill_n(image->pixels, size.cx * size.cy, 0);
    for (int y = 0; y < size.cy && !isHidden; ++y)
        std::copy_n(reinterpret_cast<XcursorPixel const*>(
                        static_cast<char const*>(picture.bytes) + y * picture.stride),
            size.cx, image->pixels + y * size.cx);
    Use(XcursorImageLoadCursor(mDisplay, image.get()));
}

void XPointer::SetStockPicture(UINT identifier)
{
    Use(LoadStockPicture(mDisplay, identifier));
}

void XPointer::Use(Cursor picture)
{
    for (auto const window : mWindows)
        XDefineCursor(mDisplay, window, picture);
    if (auto const before = std::exchange(mPicture, picture))
        XFreeCursor(mDisplay, before);
    XFlush(mDisplay);
}

} // namespace platform
