#include "platform/desktop/focus.h"

#include "platform/desktop/window.h"
#include "platform/desktop/x11.h"

#include <SDL.h>
#include <SDL_syswm.h>

#include <algorithm>
#include <utility>

namespace platform {
namespace {

::Window GetId(SDL_Window* window)
{
    SDL_SysWMinfo info;
    SDL_VERSION(&info.version);
    return window && SDL_GetWindowWMInfo(window, &info) ? info.info.x11.window : None;
}

} // namespace

// SDL holds changes back for a while.
::Window XFocus::Ask() const
{
    ::Window focused;
    int revert;
    XGetInputFocus(mDisplay, &focused, &revert);
    return focused;
}

bool XFocus::IsAt(XWindow const& window) const
{
    return Ask() == window.GetId();
}

void XFocus::Note(XWindow const& window)
{
    auto* const holder = SDL_GetKeyboardFocus();
    mHolder = !window.IsManaged() && holder ? SDL_GetWindowID(holder) : 0;
    mSurface = window.GetSurface();
    mWindow = window.GetId();
    mWished = Clock::now();
    mReports.Stir();
}

void XFocus::Expect(XWindow const& window)
{
    if (window.IsManaged() && mStates.HasManager())
        Note(window);
    else
        Set(window);
}

void XFocus::Set(XWindow const& window)
{
    bool const isOtherWished = mSurface != window.GetSurface() && IsSettling(mWished);
    auto const before = mSurface ? mWindow : None;
    bool const isOlder = window.GetSurface() < mSurface; // than the one before; SDL counts them
    mOvertaken = isOtherWished && isOlder ? before : None;
    Note(window);
    // Some window managers give the focus without raising the window, and some give it to whoever
    // raises itself.
    if (isOtherWished || Ask() != mWindow)
        Activate(window, before);
}

// Window managers let no window take the keys from people who are busy elsewhere. SDL tells them
// when people last did something in this one. That is too long ago when they have just done it in
// another one of the program, and never in a new window, which some take for now, though people may
// have gone on since. And SDL keeps the wish to itself while a busy window manager has yet to show
// the window.
void XFocus::Activate(XWindow const& window, ::Window before) const
{
    bool const hasManager = mStates.HasManager();
    if (!window.IsManaged() || !hasManager) {
        SDL_RaiseWindow(window.GetSdlWindow());
        if (!hasManager && window.IsManaged() && window.IsShown()) // SDL leaves that out
            XSetInputFocus(mDisplay, window.GetId(), RevertToParent, CurrentTime);
        return;
    }
    auto const userTime = XInternAtom(mDisplay, "_NET_WM_USER_TIME", /*only_if_exists=*/False);
    Time lastUse = 0;
    for (auto const id : {before, window.GetId()}) {
        if (id)
            for (auto const time : ReadNumbers(ReadProperty(mDisplay, id, userTime).bytes))
                lastUse = std::max(lastUse, time);
    }
    TellManager(window.GetId(), lastUse ? lastUse : ReadClock(mDisplay, window.GetId()), before);
}

void XFocus::TellManager(::Window window, Time lastUse, ::Window before) const
{
    constexpr long kByProgram = 1;
    XRaiseWindow(mDisplay, window);
    Tell(mDisplay, window, XInternAtom(mDisplay, "_NET_ACTIVE_WINDOW", False),
        {kByProgram, static_cast<long>(lastUse), static_cast<long>(before)},
        DefaultRootWindow(mDisplay));
}

void XFocus::Forget(XWindow const& window)
{
    if (mSurface == window.GetSurface())
        mSurface = 0;
}

void XFocus::Raise(XWindow const& window) const
{
    if (window.IsManaged() && mSurface && mSurface != window.GetSurface()) {
        // Some window managers give the focus to whoever wants to the very top.
        XWindowChanges changes = {};
        changes.sibling = mWindow;
        changes.stack_mode = Above;
        XReconfigureWMWindow(
            mDisplay, window.GetId(), DefaultScreen(mDisplay), CWSibling | CWStackMode, &changes);
    } else {
        XRaiseWindow(mDisplay, window.GetId());
    }
    XFlush(mDisplay);
}

void XFocus::TakeBackFrom(XWindow const& window) const
{
    if (mSurface && Ask() == window.GetId())
        XSetInputFocus(mDisplay, mWindow, RevertToParent, CurrentTime);
}

// Keys that were read with it are for that window already. Without a window manager SDL gives the
// focus for a moment also to a window that is to be shown without.
void XFocus::Enter(XWindow const& window)
{
    auto const surface = window.GetSurface();
    bool const isNews = surface != mSurface && surface != mHolder && !IsSettling(mWished);
    if (isNews && window.GetId() != mOvertaken && (window.MayTakeFocus() || mStates.HasManager()))
        Follow(surface, window.GetId());
}

// What the desktop makes of a wish shows once it has settled.
void XFocus::Report()
{
    if (IsSettling(mWished))
        return;
    // Some desktops give it to a new window only once that has painted, though the program has led
    // people on since.
    auto const overtaken = std::exchange(mOvertaken, None);
    if (overtaken && mSurface && mStates.HasManager() && Ask() == overtaken) {
        TellManager(mWindow, ReadClock(mDisplay, mWindow), overtaken);
        mWished = Clock::now();
        mReports.Stir();
        return;
    }
    auto* const window = SDL_GetKeyboardFocus();
    auto const surface = window ? SDL_GetWindowID(window) : 0;
    if (surface == mSurface || (surface && surface == mHolder))
        return;
    if (mSurface && Ask() == mWindow) { // SDL has yet to notice
        mReports.Stir();
        return;
    }
    Follow(surface, GetId(window));
}

void XFocus::Follow(Desktop::Surface surface, ::Window window)
{
    mSurface = surface;
    mWindow = window;
    mHolder = 0;
    mReports.Push(
        surface ? Reports::Event::Type::FocusGained : Reports::Event::Type::FocusLost, surface);
}

} // namespace platform
