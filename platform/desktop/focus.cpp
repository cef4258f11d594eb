#include "platform/desktop/focus.h"

#include "platform/desktop/window.h"

#include <SDL.h>
#include <SDL_syswm.h>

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

void XFocus::Set(XWindow const& window)
{
    auto* const holder = SDL_GetKeyboardFocus();
    mHolder = !window.IsManaged() && holder ? SDL_GetWindowID(holder) : 0;
    bool const isOtherWished = mSurface != window.GetSurface() && IsSettling(mWished);
    mSurface = window.GetSurface();
    mWindow = window.GetId();
    mWished = Clock::now();
    mReports.Stir();
    // Some window managers give the focus without raising the window, and some give it to whoever
    // raises itself.
    if (isOtherWished || Ask() != mWindow)
        SDL_RaiseWindow(window.GetSdlWindow());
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

// What the desktop makes of a wish shows once it has settled.
bool XFocus::Report()
{
    auto* const window = SDL_GetKeyboardFocus();
    auto const surface = window ? SDL_GetWindowID(window) : 0;
    if (surface == mSurface || (surface && surface == mHolder) || IsSettling(mWished))
        return false;
    mSurface = surface;
    mWindow = GetId(window);
    mHolder = 0;
    mReports.Push(
        surface ? Reports::Event::Type::FocusGained : Reports::Event::Type::FocusLost, surface);
    return !surface;
}

} // namespace platform
