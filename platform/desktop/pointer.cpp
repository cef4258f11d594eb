#include "platform/desktop/pointer.h"

#include "platform/base/rects.h"
#include "platform/desktop/keymap.h"
#include "zylui/platform/user/constants.h"

#include <SDL.h>

#include <utility>

namespace platform {
namespace {

SDL_SystemCursor GetSystemCursor(UINT identifier)
{
    std::pair<LPCWSTR, SDL_SystemCursor> const cursors[] = {
        {IDC_IBEAM, SDL_SYSTEM_CURSOR_IBEAM},
        {IDC_WAIT, SDL_SYSTEM_CURSOR_WAIT},
        {IDC_CROSS, SDL_SYSTEM_CURSOR_CROSSHAIR},
        {IDC_SIZENWSE, SDL_SYSTEM_CURSOR_SIZENWSE},
        {IDC_SIZENESW, SDL_SYSTEM_CURSOR_SIZENESW},
        {IDC_SIZEWE, SDL_SYSTEM_CURSOR_SIZEWE},
        {IDC_SIZENS, SDL_SYSTEM_CURSOR_SIZENS},
        {IDC_NO, SDL_SYSTEM_CURSOR_NO},
    };
    for (auto const& [name, cursor] : cursors)
        if (reinterpret_cast<std::uintptr_t>(name) == identifier)
            return cursor;
    return SDL_SYSTEM_CURSOR_ARROW;
}

// None for the wheel, whose turns X tells as buttons
unsigned GetButtonMask(unsigned button)
{
    return button <= Button3 ? Button1Mask << (button - Button1) : 0;
}

} // namespace

XPointer::XPointer(Display* display, ::Window holder, Reports& reports)
    : mDisplay(display)
    , mHolder(holder)
    , mReports(reports)
{
    // When SDL hears that the pointer enters a window, it ends the grab.
    XSelectInput(display, holder, NoEventMask);
}

void XPointer::Handle(XEvent const& event)
{
    mTold = Clock::now();
    switch (event.type) {
    case MotionNotify:
        // While a button is down the window itself may follow the pointer. SDL then leaves out
        // moves that change nothing in the window.
        Follow({event.xmotion.x_root, event.xmotion.y_root}, event.xmotion.same_screen);
        ReportMove(event.xmotion.state);
        break;
    case ButtonPress:
        Follow({event.xbutton.x_root, event.xbutton.y_root}, event.xbutton.same_screen);
        ReportButtons(mHeldButtons & event.xbutton.state);
        ReportButtons(mHeldButtons | GetButtonMask(event.xbutton.button));
        break;
    case ButtonRelease:
        Follow({event.xbutton.x_root, event.xbutton.y_root}, event.xbutton.same_screen);
        ReportButtons(mHeldButtons & ~GetButtonMask(event.xbutton.button));
        break;
    // SDL takes the pointer for where it was while this program had it for itself.
    case EnterNotify:
        mIsInside = true;
        if (POINT const place = {event.xcrossing.x_root, event.xcrossing.y_root};
            !mHeldButtons && !mIsGrabbed && !AreSame(place, mReports.pointer)) {
            mReports.pointer = place;
            mReports.Push(Reports::Event::Type::PointerMove);
        }
        break;
    case LeaveNotify:
        mIsInside = false;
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

// SDL ends the grab of a held button when the pointer comes back into the window. Buttons that are
// let go outside after that show only in what X tells next.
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

void XPointer::MoveTo(POINT position)
{
    SDL_WarpMouseGlobal(position.x, position.y);
    mReports.pointer = position;
}

POINT XPointer::GetPosition() const
{
    constexpr POINT kNowhere = {-1, -1};
    if (mHeldButtons || mIsInside || (mIsGrabbed && mRequestAfterGrab))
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
    if (grab) {
        XMapWindow(mDisplay, mHolder);
        KeepGrab();
    } else {
        XUngrabPointer(mDisplay, CurrentTime);
        XUnmapWindow(mDisplay, mHolder);
    }
    XFlush(mDisplay);
}

// SDL's own grab ends with the button, and SDL ends this one on many occasions. So it is renewed
// after whatever was asked of the X server, and tried again while another program has the pointer.
void XPointer::KeepGrab()
{
    if (!mIsGrabbed || NextRequest(mDisplay) == mRequestAfterGrab)
        return;
    bool const holds = XGrabPointer(mDisplay, mHolder, /*owner_events=*/False,
                           ButtonPressMask | ButtonReleaseMask | PointerMotionMask, GrabModeAsync,
                           GrabModeAsync, /*confine_to=*/0, /*cursor=*/0, CurrentTime)
        == GrabSuccess;
    mRequestAfterGrab = holds ? NextRequest(mDisplay) : 0;
    if (!holds)
        mReports.LookAgain();
}

void XPointer::DeleteCursor::operator()(SDL_Cursor* cursor) const
{
    SDL_FreeCursor(cursor);
}

void XPointer::Use(SDL_Cursor* cursor)
{
    SDL_SetCursor(cursor);
    mCursor.reset(cursor);
}

void XPointer::SetPicture(Desktop::Pixels const& picture, POINT hotSpot)
{
    SDL_ShowCursor(picture.bytes ? SDL_ENABLE : SDL_DISABLE);
    if (!picture.bytes)
        return;
    auto* const copy = SDL_CreateRGBSurfaceWithFormatFrom(const_cast<void*>(picture.bytes),
        picture.width, picture.height, 32, picture.stride, SDL_PIXELFORMAT_ARGB8888);
    Use(SDL_CreateColorCursor(copy, hotSpot.x, hotSpot.y));
    SDL_FreeSurface(copy);
}

void XPointer::SetStockPicture(UINT identifier)
{
    SDL_ShowCursor(SDL_ENABLE);
    Use(SDL_CreateSystemCursor(GetSystemCursor(identifier)));
}

} // namespace platform
