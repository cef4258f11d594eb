#include "platform/desktop/window.h"

#include "platform/base/rects.h"
#include "platform/base/text.h"
#include "platform/desktop/x11.h"
#include "zylui/platform/user/constants.h"

#include <X11/Xatom.h>
#include <X11/Xutil.h>
#include <X11/extensions/Xfixes.h>
#include <X11/extensions/shapeconst.h>

#include <errno.h>
#include <unistd.h>

#include <algorithm>
#include <string>
#include <utility>
#include <vector>

namespace platform {
namespace {

constexpr Patience kPatience{std::chrono::seconds(1), std::chrono::seconds(1)}; // with managers

// Of those at the edges of a window
bool AreSeveral(std::array<long, 4> const& monitors)
{
    return std::count(monitors.begin(), monitors.end(), monitors[0]) < int(monitors.size());
}

} // namespace

XWindow::XWindow(Display* display, ::Window leader, WindowStates const& states, Reports& reports,
    Desktop::SurfaceOptions const& options)
    : mDisplay(display)
    , mStates(states)
    , mReports(reports)
    , mKind(options.kind)
    , mIsOwned(options.owner != 0)
    , mBounds(options.bounds)
    , mVisual(XCanvas::FindVisual(display, options.perPixelAlpha))
    , mColors(XCreateColormap(display, DefaultRootWindow(display), mVisual.visual, AllocNone))
    , mId(Create())
    , mCanvas(display, mId, mVisual, options.perPixelAlpha)
    , mRestored(options.bounds)
    , mWanted(GetSize(options.bounds))
{
    Introduce(leader);
    SetTitle(options.title);
    if (mKind == Desktop::Kind::Tip)
        SetClickThrough(true);
}

XWindow::~XWindow()
{
    XDestroyWindow(mDisplay, mId);
    XFreeColormap(mDisplay, mColors);
}

::Window XWindow::Create() const
{
    XSetWindowAttributes look = {};
    look.colormap = mColors;
    look.override_redirect = !IsManaged();
    look.event_mask = KeyPressMask | KeyReleaseMask | ButtonPressMask | ButtonReleaseMask
        | PointerMotionMask | EnterWindowMask | LeaveWindowMask | ExposureMask | FocusChangeMask
        | StructureNotifyMask | PropertyChangeMask;
    return XCreateWindow(mDisplay, DefaultRootWindow(mDisplay), mBounds.left, mBounds.top,
        static_cast<unsigned>(std::max(GetWidth(mBounds), 1)),
        static_cast<unsigned>(std::max(GetHeight(mBounds), 1)), /*border=*/0, mVisual.depth,
        InputOutput, mVisual.visual,
        CWColormap | CWBorderPixel | CWBackPixmap | CWOverrideRedirect | CWEventMask, &look);
}

// What the desktop wants to know of a window before that is shown
void XWindow::Introduce(::Window leader)
{
    constexpr unsigned long kIsFramed = 2, kNoFrame = 0; // the layer draws its own
    auto const* const type = mKind == Desktop::Kind::Popup ? "_NET_WM_WINDOW_TYPE_POPUP_MENU"
        : mKind == Desktop::Kind::Tip                      ? "_NET_WM_WINDOW_TYPE_TOOLTIP"
        : mIsOwned ? "_NET_WM_WINDOW_TYPE_DIALOG" // or it would be tiled like a program of its own
                   : "_NET_WM_WINDOW_TYPE_NORMAL";
    auto const set = [this](char const* name, Atom kind, std::vector<unsigned long> const& values) {
        SetProperty(mDisplay, mId, GetAtom(name), kind, values);
    };
    set("_NET_WM_WINDOW_TYPE", XA_ATOM, {GetAtom(type)});
    set("_MOTIF_WM_HINTS", GetAtom("_MOTIF_WM_HINTS"), {kIsFramed, 0, kNoFrame, 0, 0});
    set("_NET_WM_PID", XA_CARDINAL, {static_cast<unsigned long>(getpid())});

    XSizeHints place = {};
    place.flags = USPosition;
    XWMHints hints = {};
    hints.flags = InputHint | WindowGroupHint;
    hints.input = True;
    hints.window_group = leader;
    XClassHint name = {program_invocation_short_name, program_invocation_short_name};
    XSetWMProperties(mDisplay, mId, nullptr, nullptr, nullptr, 0, &place, &hints, &name);
    std::array words = {GetAtom("WM_DELETE_WINDOW"), GetAtom("_NET_WM_PING")};
    XSetWMProtocols(mDisplay, mId, words.data(), static_cast<int>(words.size()));
}

// Who goes by ICCCM alone looks for it under another name, and may read only the signs of Western
// Europe there.
void XWindow::SetTitle(std::wstring const& title)
{
    auto const type = GetAtom("UTF8_STRING");
    auto const text = ToUtf8(title);
    SetProperty(mDisplay, mId, GetAtom("_NET_WM_NAME"), type, text);
    if (std::all_of(title.begin(), title.end(), [](wchar_t sign) { return sign < 0x100; }))
        SetProperty(mDisplay, mId, XA_WM_NAME, XA_STRING, std::string(title.begin(), title.end()));
    else
        SetProperty(mDisplay, mId, XA_WM_NAME, type, text);
}

void XWindow::SetOwner(XWindow const* owner)
{
    mOwner = owner;
    if (owner)
        XSetTransientForHint(mDisplay, mId, owner->mId);
    else
        XDeleteProperty(mDisplay, mId, XA_WM_TRANSIENT_FOR);
}

void XWindow::SetModal(bool modal)
{
    if (std::exchange(mIsModal, modal) != modal)
        ChangeState(modal, {GetAtom("_NET_WM_STATE_MODAL")});
}

void XWindow::SetTopmost(bool topmost)
{
    mIsTopmost = topmost;
    ChangeState(topmost, {GetAtom("_NET_WM_STATE_ABOVE")});
}

void XWindow::SetOpacity(float opacity)
{
    SetProperty(mDisplay, mId, GetAtom("_NET_WM_WINDOW_OPACITY"), XA_CARDINAL,
        std::vector{static_cast<unsigned long>(double{opacity} * 0xFFFFFFFF)});
}

// The window manager gives the keys to the window that takes the click.
void XWindow::SetClickThrough(bool clickThrough)
{
    XserverRegion const whole = None;
    auto const nowhere = XFixesCreateRegion(mDisplay, nullptr, 0);
    XFixesSetWindowShapeRegion(mDisplay, mId, ShapeInput, 0, 0, clickThrough ? nowhere : whole);
    XFixesDestroyRegion(mDisplay, nowhere);
}

// A window manager may hang, and show nothing.
void XWindow::Map()
{
    auto const tells = [](Display*, XEvent* event, XPointer wanted) -> Bool {
        return event->type == MapNotify
            && event->xmap.window == *reinterpret_cast<::Window*>(wanted);
    };
    XMapRaised(mDisplay, mId);
    auto window = mId;
    WaitUntil(mDisplay, kPatience, [&] {
        XEvent event;
        return XCheckIfEvent(mDisplay, &event, tells, reinterpret_cast<XPointer>(&window));
    });
}

void XWindow::Show(bool activate)
{
    // When people used it last. Never: the window manager gives it no focus.
    auto const lastUse = GetAtom("_NET_WM_USER_TIME");
    if (activate)
        XDeleteProperty(mDisplay, mId, lastUse);
    else
        SetProperty(mDisplay, mId, lastUse, XA_CARDINAL, std::vector{0ul});
    if (!mIsShown) {
        AwaitLeave();
        TellStates();
        mIsShown = true;
        Map();
    }
    if (mMaximised)
        AwaitAnswer(); // where it stands then
    else
        Move(mBounds);
    TellMonitors();
}

void XWindow::Hide()
{
    mIsShown = mMinimised = mIsModal = false;
    XWithdrawWindow(mDisplay, mId, DefaultScreen(mDisplay));
    mIsLeaving = IsManaged();
}

// The window manager puts a hidden window back where that stood and takes its states away. What
// comes before that is lost.
void XWindow::AwaitLeave()
{
    if (std::exchange(mIsLeaving, false) && mStates.HasManager())
        WaitUntil(mDisplay, kPatience, [&] {
            auto const state = ReadNumbers(ReadProperty(mDisplay, mId, GetAtom("WM_STATE")).bytes);
            return state.empty() || state[0] == WithdrawnState;
        });
}

// From when the desktop has heard of it, since a busy window manager may hold the server till then
void XWindow::AwaitAnswer()
{
    mMayDiffer = true;
    mWished = Clock::now();
    mReports.Stir();
}

void XWindow::Place(RECT const& bounds)
{
    AwaitLeave();
    if (std::exchange(mMonitors, {}))
        ChangeState(false, {GetAtom("_NET_WM_STATE_FULLSCREEN")});
    bool const goesBack = !mMaximised && AreSame(bounds, std::exchange(mLeft, {}));
    bool const isSizable = mLargest.cx > 0; // else it stood on no half
    if (goesBack && isSizable && mIsShown && mStates.HasManager())
        GoBack(bounds);
    else
        Move(bounds);
}

// To where it stood before it was maximised. When people had put it on a half of the screen, mutter
// 43, KWin 5.27 and marco 1.26 know its old place, and would forget that by a wish for the half.
// Marco tells that it stretches a window there, and needs to hear the place before.
void XWindow::GoBack(RECT const& left)
{
    if (!AreSame(left, mRestored))
        Move(mRestored);
    mBounds = left;
    AwaitAnswer();
}

// Xfwm4 4.18 and KWin 5.27 lay a panel over a window that is merely as large as the screen.
void XWindow::Fill(RECT const& place, std::array<long, 4> const& monitors)
{
    // A maximised window goes to another one by its number alone.
    mIsToldByNumber |= mMaximised && IsEmpty(Intersect(mBounds, place));
    Place(place); // the window manager takes the monitor where it stands
    if (AreSeveral(monitors) && !mStates.IsSupported("_NET_WM_FULLSCREEN_MONITORS"))
        return;
    mMonitors = monitors;
    TellLimits();
    ChangeState(true, {GetAtom("_NET_WM_STATE_FULLSCREEN")});
    TellMonitors();
}

// The window manager knows one by where the window stands, but remembers several from then on.
// Xfwm4 4.18 would lose the window when one goes that it has by number.
void XWindow::TellMonitors()
{
    constexpr long kByProgram = 1;
    if (!mMonitors || !mIsShown)
        return;
    mIsToldByNumber |= AreSeveral(*mMonitors);
    if (!mIsToldByNumber)
        return;
    auto const& [top, bottom, left, right] = *mMonitors;
    Tell(mDisplay, mId, GetAtom("_NET_WM_FULLSCREEN_MONITORS"),
        {top, bottom, left, right, kByProgram}, DefaultRootWindow(mDisplay));
}

void XWindow::Move(RECT const& bounds)
{
    mBounds = bounds;
    mWanted = GetSize(bounds);
    if (!mMaximised)
        mRestored = bounds;
    TellLimits();
    // The window manager places a maximised window itself. Mutter 43 and marco 1.26 take one that
    // asks for the whole screen for a film.
    if (!mIsShown || !mMaximised || !mStates.HasManager()) {
        XMoveResizeWindow(mDisplay, mId, bounds.left, bounds.top,
            static_cast<unsigned>(std::max(GetWidth(bounds), 1)),
            static_cast<unsigned>(std::max(GetHeight(bounds), 1)));
        XFlush(mDisplay);
    }
    AwaitAnswer();
}

void XWindow::SetLimits(SIZE smallest, SIZE largest)
{
    mSmallest = smallest;
    mLargest = largest;
    TellLimits();
}

// They are for the user: what the program itself wants is always among them, also while a busy
// window manager has yet to do it. Marco 1.26 lets no window fill a monitor that has one size for
// good.
void XWindow::TellLimits()
{
    constexpr SIZE kNone = {1, 1}, kAny = {0x7FFF, 0x7FFF};
    bool const isFree = mMonitors.has_value();
    bool const isSizable = mLargest.cx > 0 && mLargest.cy > 0;
    SIZE const least = isSizable ? mSmallest : mWanted;
    SIZE const smallest =
        isFree ? kNone : SIZE{std::min(least.cx, mWanted.cx), std::min(least.cy, mWanted.cy)};
    SIZE const largest =
        isFree ? kAny : SIZE{std::max(mLargest.cx, mWanted.cx), std::max(mLargest.cy, mWanted.cy)};
    if (AreSame(smallest, mToldSmallest) && AreSame(largest, mToldLargest))
        return;
    mToldSmallest = smallest;
    mToldLargest = largest;

    XSizeHints hints = {};
    long unused;
    XGetWMNormalHints(mDisplay, mId, &hints, &unused);
    hints.flags |= PMinSize | PMaxSize;
    hints.min_width = smallest.cx;
    hints.min_height = smallest.cy;
    hints.max_width = largest.cx;
    hints.max_height = largest.cy;
    XSetWMNormalHints(mDisplay, mId, &hints);
}

// I3 and Sway don't. The layer then hears that it stands as before.
void XWindow::Minimise()
{
    if (std::exchange(mMinimised, true))
        return; // the desktop itself has done it, and people may have it back by now
    XIconifyWindow(mDisplay, mId, DefaultScreen(mDisplay));
    XFlush(mDisplay);
    AwaitAnswer();
}

void XWindow::Restore()
{
    if (!std::exchange(mMinimised, false))
        return; // the desktop itself has restored it
    XMapWindow(mDisplay, mId);
    // Marco 1.26 leaves it mapped when it hides all windows to show the desktop.
    constexpr long kByProgram = 1;
    Tell(mDisplay, mId, GetAtom("_NET_ACTIVE_WINDOW"), {kByProgram, CurrentTime},
        DefaultRootWindow(mDisplay));
    AwaitAnswer();
}

void XWindow::Maximise(bool maximise)
{
    if (maximise && !mMaximised)
        mLeft = mIsShown ? mBounds : RECT{};
    mBounds = {};
    mMaximised = maximise;
    ChangeState(maximise,
        {GetAtom("_NET_WM_STATE_MAXIMIZED_HORZ"), GetAtom("_NET_WM_STATE_MAXIMIZED_VERT")});
    AwaitAnswer();
}

// Up to two that go together
void XWindow::ChangeState(bool on, std::vector<Atom> const& states)
{
    auto const name = GetAtom("_NET_WM_STATE");
    if (mIsShown && mStates.HasManager()) {
        constexpr long kByProgram = 1;
        Message message = {on, 0, 0, kByProgram};
        std::copy(states.begin(), states.end(), message.begin() + 1);
        return Tell(mDisplay, mId, name, message, DefaultRootWindow(mDisplay));
    }
    TellStates();
}

// The window manager, if any, reads them when the window comes. It has forgotten those from before.
void XWindow::TellStates()
{
    std::pair<bool, char const*> const states[] = {
        {mIsOwned, "_NET_WM_STATE_SKIP_TASKBAR"},
        {mIsOwned, "_NET_WM_STATE_SKIP_PAGER"},
        {mIsModal, "_NET_WM_STATE_MODAL"},
        {mIsTopmost, "_NET_WM_STATE_ABOVE"},
        {mMaximised, "_NET_WM_STATE_MAXIMIZED_HORZ"},
        {mMaximised, "_NET_WM_STATE_MAXIMIZED_VERT"},
        {mMonitors.has_value(), "_NET_WM_STATE_FULLSCREEN"},
    };
    std::vector<Atom> wanted;
    for (auto const& [isWanted, name] : states)
        if (isWanted)
            wanted.push_back(GetAtom(name));
    SetProperty(mDisplay, mId, GetAtom("_NET_WM_STATE"), XA_ATOM, wanted);
}

// By that a window manager knows whose new window may take the keys.
void XWindow::NoteUse(Time time)
{
    SetProperty(mDisplay, mId, GetAtom("_NET_WM_USER_TIME"), XA_CARDINAL, std::vector{time});
}

void XWindow::LetDrag(int hitCode, POINT pressed)
{
    constexpr long kByProgram = 1, kLeftButton = 1, kMove = 8;
    constexpr long kEdges[] = {7, 3, 1, 0, 2, 5, 6, 4}; // from HTLEFT on
    // Xfwm4 4.18 takes the pointer as of the last event that it saw, which fails when it was held
    // here after that. So it sees that something has changed, though nothing has.
    XChangeProperty(
        mDisplay, mId, GetAtom("_NET_WM_USER_TIME"), XA_CARDINAL, 32, PropModeAppend, nullptr, 0);
    Tell(mDisplay, mId, GetAtom("_NET_WM_MOVERESIZE"),
        {pressed.x, pressed.y, hitCode == HTCAPTION ? kMove : kEdges[hitCode - HTLEFT], kLeftButton,
            kByProgram},
        DefaultRootWindow(mDisplay));
}

void XWindow::EndDrag()
{
    constexpr long kEnd = 11;
    Tell(mDisplay, mId, GetAtom("_NET_WM_MOVERESIZE"), {0, 0, kEnd}, DefaultRootWindow(mDisplay));
}

void XWindow::ReportState()
{
    if (!mMayDiffer || !mIsShown || !IsManaged() || IsSettling(mWished))
        return;
    mMayDiffer = false;
    auto const state = mStates.Read(mId);
    if (!state)
        return;
    if (std::exchange(mMinimised, state->minimised) != state->minimised)
        mReports.Push(mMinimised ? Reports::Event::Type::Minimised : Reports::Event::Type::Restored,
            GetSurface());
    if (mMinimised)
        return;
    bool const maximised = state->maximised;
    if (!mIsChanging && !maximised && !state->fullScreen && !state->isStretched)
        mRestored = state->bounds;
    ReportBounds(state->bounds, maximised);
}

void XWindow::ReportBounds(RECT const& bounds, bool maximised)
{
    if (AreSame(bounds, mBounds) && maximised == mMaximised)
        return;
    if (maximised != mMaximised)
        mLeft = maximised ? mRestored : RECT{};
    mBounds = bounds;
    mMaximised = maximised;
    mReports.Push(Reports::Event::Type::Moved, GetSurface());
}

} // namespace platform
