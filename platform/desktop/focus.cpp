#include "platform/desktop/focus.h"

#include "platform/desktop/window.h"
#include "platform/desktop/x11.h"

#include <algorithm>
#include <utility>

namespace platform {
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
    if (window.IsManaged() || !mWindow)
        mWindow = &window;
    AwaitAnswer();
}

void XFocus::AwaitAnswer()
{
    mMayDiffer = true;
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
    auto const* const before = mWindow;
    bool const isOtherWished = before && before != &window && IsSettling(mWished);
    Note(window);
    if (!window.IsManaged())
        return Raise(window);
    mOvertaken = isOtherWished ? before : nullptr;
    // How high the one stands that has it is up to people.
    if (isOtherWished || !IsAt(window)) {
        Activate(window, before);
        AwaitAnswer(); // from now on: a busy window manager may have held the server
    }
}

// Window managers let no window take the keys from people who are busy elsewhere. So they hear when
// people last did something in the program. Mutter 43 and marco 1.26 count only what they did in
// the window itself, unless they are told more.
void XFocus::Activate(XWindow const& window, XWindow const* before) const
{
    if (!mStates.HasManager()) {
        Raise(window);
        if (window.IsShown())
            XSetInputFocus(mDisplay, window.GetId(), RevertToParent, CurrentTime);
        return;
    }
    // Who is here may be led on, though it was a key of the desktop's that has brought him.
    if (before && before != &window && IsAt(*before))
        return TellManager(window, ReadClock(mDisplay, window.GetId()), before);
    auto const userTime = XInternAtom(mDisplay, "_NET_WM_USER_TIME", /*only_if_exists=*/False);
    Time lastUse = 0;
    for (auto const* const used : {before, &window}) {
        if (used)
            for (auto const time :
                ReadNumbers(ReadProperty(mDisplay, used->GetId(), userTime).bytes))
                if (!lastUse || (time && IsLater(time, lastUse)))
                    lastUse = time;
    }
    TellManager(window, lastUse ? lastUse : ReadClock(mDisplay, window.GetId()), before);
}

void XFocus::TellManager(XWindow const& window, Time lastUse, XWindow const* before) const
{
    constexpr long kByProgram = 1;
    Tell(mDisplay, window.GetId(), XInternAtom(mDisplay, "_NET_ACTIVE_WINDOW", False),
        {kByProgram, static_cast<long>(lastUse),
            before ? static_cast<long>(before->GetId()) : long{None}},
        DefaultRootWindow(mDisplay));
}

void XFocus::Forget(XWindow const& window)
{
    for (auto** const known : {&mWindow, &mOvertaken}) {
        if (*known == &window)
            *known = nullptr;
    }
}

// It may have them back at once, when people minimise it and change their mind.
void XFocus::NoteMinimised()
{
    if (!mWindow || !mWindow->IsMinimised())
        return;
    mMayDiffer = true;
    Follow(nullptr);
}

void XFocus::Raise(XWindow const& window) const
{
    if (window.IsManaged() && mWindow && mWindow != &window) {
        // Xfwm4 4.18 gives the focus to whoever wants to the very top.
        XWindowChanges changes = {};
        changes.sibling = mWindow->GetId();
        changes.stack_mode = Above;
        XReconfigureWMWindow(
            mDisplay, window.GetId(), DefaultScreen(mDisplay), CWSibling | CWStackMode, &changes);
    } else {
        XRaiseWindow(mDisplay, window.GetId());
    }
    XFlush(mDisplay);
}

// Keys that were read with it are for that window already.
void XFocus::Enter(XWindow const& window)
{
    mMayDiffer = true;
    if (window.IsMinimised())
        return; // until it is back
    bool const isNews = &window != mWindow && &window != mOvertaken && !IsSettling(mWished);
    if (isNews && (mStates.HasManager() || IsAt(window)))
        Follow(&window);
}

void XFocus::Leave()
{
    mMayDiffer = true;
    mLeft = Clock::now();
}

void XFocus::NotePress(XWindow const& window)
{
    if (&window == mOvertaken)
        mOvertaken = nullptr;
}

// A window manager gives the focus to a window before that hears of the press.
bool XFocus::MayHavePressed() const
{
    constexpr unsigned kButtons = Button1Mask | Button2Mask | Button3Mask;
    return AskWhatIsHeld(mDisplay) & kButtons || XEventsQueued(mDisplay, QueuedAlready);
}

void XFocus::Report(XWindow const* focused)
{
    // It may be on its way to another window, or where people are pressing just now.
    bool const isBack = focused && focused == mOvertaken;
    if (mWindow && (!focused || isBack) && (IsSettling(mLeft) || (isBack && MayHavePressed())))
        return mReports.LookAgain();
    // Xfwm4 4.18 and Sway 1.7 may give it to a new window late, though the program has led people
    // on since.
    auto const* const overtaken = std::exchange(mOvertaken, nullptr);
    if (overtaken && mWindow && mStates.HasManager() && focused == overtaken) {
        TellManager(*mWindow, ReadClock(mDisplay, mWindow->GetId()), overtaken);
        return AwaitAnswer();
    }
    // GNOME leaves it to a window that it hides to show the desktop, and tells nothing of the focus
    // when the window is back.
    bool const isHidden = focused && focused->IsMinimised();
    mMayDiffer = isHidden;
    if (isHidden)
        focused = nullptr;
    if (focused != mWindow)
        Follow(focused);
}

void XFocus::Follow(XWindow const* window)
{
    mWindow = window;
    mReports.Push(window ? Reports::Event::Type::FocusGained : Reports::Event::Type::FocusLost,
        window ? window->GetSurface() : 0);
}

} // namespace platform
