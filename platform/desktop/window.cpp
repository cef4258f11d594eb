#include "platform/desktop/window.h"

#include "platform/base/rects.h"
#include "platform/base/text.h"
#include "platform/desktop/x11.h"
#include "zylui/platform/user/constants.h"

#include <SDL.h>
#include <SDL_syswm.h>

#include <X11/Xatom.h>
#include <X11/Xutil.h>
#include <X11/extensions/Xfixes.h>
#include <X11/extensions/shapeconst.h>

#include <algorithm>
#include <cstdio>
#include <string>
#include <utility>
#include <vector>

namespace platform {
namespace {

constexpr Patience kPatience{std::chrono::seconds(1), std::chrono::seconds(1)}; // with managers

} // namespace

std::unique_ptr<XWindow> XWindow::Make(Display* display, WindowStates const& states,
    Reports& reports, Desktop::SurfaceOptions const& options)
{
    using Kind = Desktop::Kind;
    Uint32 flags = SDL_WINDOW_HIDDEN | SDL_WINDOW_BORDERLESS | SDL_WINDOW_RESIZABLE;
    if (options.kind == Kind::Popup)
        flags |= SDL_WINDOW_POPUP_MENU;
    if (options.kind == Kind::Tip)
        flags |= SDL_WINDOW_TOOLTIP;
    if (options.owner)
        flags |= SDL_WINDOW_SKIP_TASKBAR;

    auto const visual = XCanvas::FindVisual(display, options.perPixelAlpha);
    SDL_SetHint(SDL_HINT_VIDEO_X11_WINDOW_VISUALID, std::to_string(visual).c_str());
    auto const& bounds = options.bounds;
    auto* const window = SDL_CreateWindow(ToUtf8(options.title).c_str(), bounds.left, bounds.top,
        std::max(GetWidth(bounds), 1), std::max(GetHeight(bounds), 1), flags);
    SDL_SysWMinfo info;
    SDL_VERSION(&info.version);
    if (!window || !SDL_GetWindowWMInfo(window, &info)) {
        std::fprintf(stderr, "No window: %s\n", SDL_GetError());
        return nullptr;
    }
    return std::unique_ptr<XWindow>(
        new XWindow(display, states, reports, options, window, info.info.x11.window));
}

XWindow::XWindow(Display* display, WindowStates const& states, Reports& reports,
    Desktop::SurfaceOptions const& options, SDL_Window* window, ::Window id)
    : mDisplay(display)
    , mStates(states)
    , mReports(reports)
    , mWindow(window)
    , mSurface(SDL_GetWindowID(window))
    , mId(id)
    , mCanvas(display, id, options.perPixelAlpha)
    , mKind(options.kind)
    , mBounds(options.bounds)
    , mRestored(options.bounds)
    , mWanted(GetSize(options.bounds))
{
    if (options.owner && IsManaged()) // or it would be tiled like a program of its own
        SetProperty(display, id, GetAtom("_NET_WM_WINDOW_TYPE"), XA_ATOM,
            std::vector{GetAtom("_NET_WM_WINDOW_TYPE_DIALOG")});
    // After each grab SDL would ask the server six times which keys are down, which it needn't know.
    XWindowAttributes attributes;
    XGetWindowAttributes(display, id, &attributes);
    XSelectInput(display, id, attributes.your_event_mask & ~KeymapStateMask);
    if (mKind == Desktop::Kind::Tip) {
        auto const nowhere = XFixesCreateRegion(display, nullptr, 0);
        XFixesSetWindowShapeRegion(display, id, ShapeInput, 0, 0, nowhere);
        XFixesDestroyRegion(display, nowhere);
    }
}

XWindow::~XWindow()
{
    SDL_DestroyWindow(mWindow);
}

// SDL would wait for ever for a window manager that shows nothing.
bool XWindow::Map()
{
    auto const tells = [](Display*, XEvent* event, XPointer wanted) -> Bool {
        return event->type == MapNotify
            && event->xmap.window == *reinterpret_cast<::Window*>(wanted);
    };
    XMapRaised(mDisplay, mId);
    auto window = mId;
    return WaitUntil(mDisplay, kPatience, [&] {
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
    if (mMonitors)
        TellLimits(); // those of a hidden one
    if (!std::exchange(mIsShown, true) && Map())
        SDL_ShowWindow(mWindow);
    if (mMaximised)
        Maximise(true); // the window manager may have been late to forget it before
    else
        Move(mBounds);
    TellMonitors();
}

void XWindow::Hide()
{
    mIsShown = mMinimised = false;
    SDL_HideWindow(mWindow);
    XWithdrawWindow(mDisplay, mId, DefaultScreen(mDisplay)); // SDL leaves out a minimised one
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
    Move(bounds);
}

// Most window managers lay a panel over a window that is merely as large as the screen.
void XWindow::Fill(RECT const& place, std::array<long, 4> const& monitors)
{
    bool const isOne =
        std::count(monitors.begin(), monitors.end(), monitors[0]) == int(monitors.size());
    if (!mStates.IsSupported("_NET_WM_FULLSCREEN_MONITORS")) {
        Place(place); // or it might stay on the monitor that it fills
        if (!isOne)
            return;
    }
    AwaitLeave();
    mMonitors = monitors;
    Move(place);
    ChangeState(true, {GetAtom("_NET_WM_STATE_FULLSCREEN")});
    TellMonitors();
}

// Where they are known, a window that fills one goes to another by them alone.
void XWindow::TellMonitors()
{
    constexpr long kByProgram = 1;
    if (!mMonitors || !mIsShown)
        return;
    auto const& [top, bottom, left, right] = *mMonitors;
    Tell(mDisplay, mId, GetAtom("_NET_WM_FULLSCREEN_MONITORS"),
        {top, bottom, left, right, kByProgram}, DefaultRootWindow(mDisplay));
}

// SDL's own calls wait for the window manager's answer, too long for each step of a drag.
void XWindow::Move(RECT const& bounds)
{
    mBounds = bounds;
    mWanted = GetSize(bounds);
    if (!mMaximised)
        mRestored = bounds;
    TellLimits();
    // The window manager places a maximised window itself, and some take one that asks for the
    // whole screen for a film.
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
// window manager has yet to do it. Some let no window fill a monitor that has one size for good,
// and some maximise one that comes as large as a monitor and may have any.
void XWindow::TellLimits()
{
    constexpr SIZE kNone = {1, 1}, kAny = {0x7FFF, 0x7FFF};
    bool const isFree = mMonitors && mIsShown;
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

// Not all window managers do it. The layer then hears that it stands as before.
void XWindow::Minimise()
{
    mMinimised = true;
    XIconifyWindow(mDisplay, mId, DefaultScreen(mDisplay));
    XFlush(mDisplay);
    AwaitAnswer();
}

void XWindow::Restore()
{
    if (!std::exchange(mMinimised, false))
        return; // the desktop itself has restored it
    XMapWindow(mDisplay, mId);
    // Some window managers leave it mapped meanwhile.
    constexpr long kByProgram = 1;
    Tell(mDisplay, mId, GetAtom("_NET_ACTIVE_WINDOW"), {kByProgram, CurrentTime},
        DefaultRootWindow(mDisplay));
    AwaitAnswer();
}

void XWindow::Maximise(bool maximise)
{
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
    // The window manager, if any, reads it when the window comes.
    auto all = ReadNumbers(ReadProperty(mDisplay, mId, name).bytes);
    all.erase(std::remove_if(all.begin(), all.end(),
                  [&](Atom state) { return std::count(states.begin(), states.end(), state) > 0; }),
        all.end());
    if (on)
        all.insert(all.end(), states.begin(), states.end());
    SetProperty(mDisplay, mId, name, XA_ATOM, all);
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
    // Some window managers take the pointer as of the last event that they saw, which fails when it
    // was held here after that. So they see that something has changed, though nothing has.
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
            mSurface);
    // Some window managers forget for as long as it fills the screen that it was maximised before,
    // and for a moment longer.
    if (std::exchange(mFullScreen, state->fullScreen) && !mFullScreen)
        return AwaitAnswer();
    bool const maximised = state->fullScreen ? mMaximised : state->maximised;
    if (mMinimised)
        return;
    if (!mIsChanging && !maximised && !state->fullScreen && !state->isStretched)
        mRestored = state->bounds;
    if (maximised && !mMaximised)
        ReportBounds(mRestored, false); // the layer keeps these bounds to go back to
    ReportBounds(state->bounds, maximised);
}

void XWindow::ReportBounds(RECT const& bounds, bool maximised)
{
    if (AreSame(bounds, mBounds) && maximised == mMaximised)
        return;
    mBounds = bounds;
    mMaximised = maximised;
    auto& made = mReports.Push(Reports::Event::Type::Moved, mSurface);
    made.bounds = mBounds;
    made.maximised = mMaximised;
}

} // namespace platform
