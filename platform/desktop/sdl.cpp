#include "platform/desktop/sdl.h"

#include "platform/base/rects.h"
#include "platform/base/text.h"
#include "platform/desktop/clipboard.h"
#include "platform/desktop/drag_out.h"
#include "platform/desktop/drops.h"
#include "platform/desktop/event_times.h"
#include "platform/desktop/file_browser.h"
#include "platform/desktop/focus.h"
#include "platform/desktop/key_events.h"
#include "platform/desktop/keys.h"
#include "platform/desktop/pointer.h"
#include "platform/desktop/reader_watch.h"
#include "platform/desktop/reports.h"
#include "platform/desktop/screens.h"
#include "platform/desktop/session_bus.h"
#include "platform/desktop/sound.h"
#include "platform/desktop/user_settings.h"
#include "platform/desktop/window.h"
#include "platform/desktop/x11.h"

#include <SDL.h>
#include <SDL_syswm.h>
#include <X11/Xatom.h>
#include <X11/Xutil.h>

#include <poll.h>
#include <sys/eventfd.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <map>
#include <optional>
#include <utility>

namespace platform {
namespace {

constexpr float kWheelStep = 120;

// What the X server must be asked for, while callers want it at every turn
template <class T> class Kept {
public:
    template <class Read> T const& Get(Read const& read)
    {
        constexpr std::chrono::seconds kTime(1);
        auto const now = Clock::now();
        if (!mValue || now - mRead > kTime) {
            mRead = now;
            mValue = read();
        }
        return *mValue;
    }

private:
    std::optional<T> mValue;
    Clock::time_point mRead;
};

// Joins the parts of the desktop, each of which has its own task, and hands them what SDL and the X
// server tell.
class SdlDesktop : public Desktop {
public:
    SdlDesktop(Display* display, ::Window keeper, std::unique_ptr<XClipboard> clipboard,
        std::unique_ptr<XDrops> drops)
        : mDisplay(display)
        , mClipboard(std::move(clipboard))
        , mDrops(std::move(drops))
        , mWaker(eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC))
        , mPointer(display, keeper, mReports)
    {
        ReportErrors(display);
        SDL_SetEventFilter(Filter, this);
    }

    Surface Create(SurfaceOptions const& options) override;
    void Destroy(Surface surface) override;
    void Show(Surface surface, bool activate) override;
    void Hide(Surface surface) override { Get(surface).Hide(); }
    void Place(Surface surface, RECT const& bounds) override { Get(surface).Place(bounds); }
    void Fill(Surface surface, RECT const& screens) override;
    bool LetDrag(Surface surface, int hitCode, POINT pressed) override;
    void SetLimits(Surface surface, SIZE smallest, SIZE largest) override
    {
        Get(surface).SetLimits(smallest, largest);
    }
    void Raise(Surface surface) override { mFocus.Raise(Get(surface)); }
    void SetOwner(Surface surface, Surface owner) override;
    void SetTopmost(Surface surface, bool topmost) override;
    void SetTitle(Surface surface, std::wstring const& title) override;
    void SetOpacity(Surface surface, float opacity) override;
    void Minimise(Surface surface) override { Get(surface).Minimise(); }
    void Restore(Surface surface) override { Get(surface).Restore(); }
    void Maximise(Surface surface, bool maximise) override { Get(surface).Maximise(maximise); }
    void Focus(Surface surface) override { mFocus.Set(Get(surface)); }
    void ExpectFocus(Surface surface) override { mFocus.Expect(Get(surface)); }
    bool HasFocus(Surface surface) const override { return mFocus.IsAt(*mWindows.at(surface)); }
    void Present(
        Surface surface, Pixels const& pixels, RECT const* changed, std::size_t count) override
    {
        Get(surface).Present(pixels, changed, count);
    }

    void GrabPointer(bool grab) override;
    void MovePointer(POINT position) override { mPointer.MoveTo(position); }
    POINT GetPointer() const override { return mPointer.GetPosition(); }
    bool IsOverSurface(POINT position) const override;
    void SetCursor(Pixels const& picture, POINT hotSpot) override
    {
        mPointer.SetPicture(picture, hotSpot);
    }
    void SetStockCursor(UINT identifier) override { mPointer.SetStockPicture(identifier); }
    Keymap& GetKeymap() override { return mKeys.GetMap(); }
    bool HasInputMethod() const override { return mKeys.GetMethod().IsOpen(); }
    void DiscardDraft() override { mKeys.BeginAnew(); }
    void SetWritingPlace(std::optional<POINT> place) override
    {
        mKeys.GetMethod().SetWritingPlace(place);
        mIsAhead = false;
    }

    std::vector<Screen> GetScreens() const override
    {
        return mKeptScreens.Get([this] { return mScreens.Read(); });
    }
    int GetResolution() const override { return ReadResolution(mDisplay); }
    UINT GetDoubleClickTime() const override
    {
        return mDoubleClickTime.Get([this] { return ReadDoubleClickTime(mDisplay); });
    }
    bool HasTouchScreen() const override;
    Clipboard& GetClipboard() override { return *mClipboard; }
    DragOut* GetDragOut() override;
    void AnswerDrag(bool takes) override { mDrops->Answer(takes); }
    bool PlaySoundFile(std::wstring const& path) override;
    void Beep() override;
    bool OpenAddress(std::wstring const& address) override;

    DWORD Ticks() const override { return GetTicks(); }
    long long Counter() const override;

    void Wait(int milliseconds) override;
    void Wake() override;
    bool Poll(Event& event) override;

private:
    XWindow& Get(Surface surface) { return *mWindows.at(surface); }
    XWindow* Find(::Window id) const; // null for that of another program
    XWindow* Find(SDL_Window* window) const;

    static int Filter(void* desktop, SDL_Event* event); // 0: it is of no use
    bool HasNews() const; // that nobody has read yet
    void Listen();
    void Settle();
    void Translate(SDL_Event const& event);
    void TranslateWindowEvent(SDL_WindowEvent const& event);
    void TranslateRaw(XEvent const& event);
    void TranslateTouch(SDL_TouchFingerEvent const& event, Event::TouchPhase phase);
    void ReportDrops();

    Display* const mDisplay;
    std::unique_ptr<XClipboard> const mClipboard;
    std::unique_ptr<XDrops> const mDrops;
    std::unique_ptr<XDragOut> mDragOut; // from the first one on
    int const mWaker;
    Reports mReports;
    WindowStates const mStates{mDisplay};
    std::map<Surface, std::unique_ptr<XWindow>> mWindows; // by SDL's numbers
    XFocus mFocus{mDisplay, mStates, mReports};
    XPointer mPointer;
    Surface mDragged = 0; // by the window manager
    XKeys mKeys{mDisplay, mReports};
    bool mIsAhead = false; // of the program, which has yet to take a press
    ReaderWatch mReaders{[this] { Wake(); }};
    Sound mSound;
    XScreens const mScreens{mDisplay};
    mutable Kept<std::vector<Screen>> mKeptScreens;
    mutable Kept<UINT> mDoubleClickTime;
};

Desktop::Surface SdlDesktop::Create(SurfaceOptions const& options)
{
    auto window = XWindow::Make(mDisplay, mStates, mReports, options);
    if (!window)
        return 0;
    mDrops->AllowDrops(window->GetId());
    auto const surface = window->GetSurface();
    mWindows[surface] = std::move(window);
    if (options.owner)
        SetOwner(surface, options.owner);
    return surface;
}

void SdlDesktop::Destroy(Surface surface)
{
    auto const& window = Get(surface);
    mFocus.Forget(window);
    mWindows.erase(surface);
}

void SdlDesktop::Show(Surface surface, bool activate)
{
    auto& window = Get(surface);
    mFocus.Forget(window); // what it had before it was hidden
    window.Show(activate);
    if (!activate || !window.IsManaged())
        mFocus.ReclaimFrom(window);
}

void SdlDesktop::Fill(Surface surface, RECT const& screens)
{
    auto const all = GetScreens();
    auto const find = [&](auto edge) { // the number of one that has it in common
        auto const found = std::find_if(all.begin(), all.end(), [&](Screen const& screen) {
            return screen.bounds.*edge == screens.*edge
                && !IsEmpty(Intersect(screen.bounds, screens));
        });
        return static_cast<long>(found - all.begin());
    };
    Get(surface).Fill(
        screens, {find(&RECT::top), find(&RECT::bottom), find(&RECT::left), find(&RECT::right)});
}

void SdlDesktop::SetOwner(Surface surface, Surface owner)
{
    auto const window = Get(surface).GetId();
    if (owner)
        XSetTransientForHint(mDisplay, window, Get(owner).GetId());
    else
        XDeleteProperty(mDisplay, window, XA_WM_TRANSIENT_FOR);
}

void SdlDesktop::SetTopmost(Surface surface, bool topmost)
{
    SDL_SetWindowAlwaysOnTop(Get(surface).GetSdlWindow(), topmost ? SDL_TRUE : SDL_FALSE);
}

void SdlDesktop::SetTitle(Surface surface, std::wstring const& title)
{
    SDL_SetWindowTitle(Get(surface).GetSdlWindow(), ToUtf8(title).c_str());
}

void SdlDesktop::SetOpacity(Surface surface, float opacity)
{
    SDL_SetWindowOpacity(Get(surface).GetSdlWindow(), opacity);
}

// The window manager takes the pointer for that long, which it can't from a program that holds it.
bool SdlDesktop::LetDrag(Surface surface, int hitCode, POINT pressed)
{
    auto& window = Get(surface);
    if (!window.IsManaged() || !mStates.IsSupported("_NET_WM_MOVERESIZE"))
        return false;
    mPointer.Grab(false);
    window.LetDrag(hitCode, pressed);
    mDragged = surface;
    return true;
}

void SdlDesktop::GrabPointer(bool grab)
{
    // The button may have come up before the window manager heard of the drag.
    if (auto const dragged = mWindows.find(std::exchange(mDragged, 0)); dragged != mWindows.end())
        dragged->second->EndDrag();
    mPointer.Grab(grab);
}

XWindow* SdlDesktop::Find(::Window id) const
{
    auto const found = std::find_if(mWindows.begin(), mWindows.end(),
        [=](auto const& each) { return each.second->GetId() == id; });
    return found == mWindows.end() ? nullptr : found->second.get();
}

XWindow* SdlDesktop::Find(SDL_Window* window) const
{
    auto const found = mWindows.find(window ? SDL_GetWindowID(window) : 0);
    return found == mWindows.end() ? nullptr : found->second.get();
}

bool SdlDesktop::IsOverSurface(POINT position) const
{
    return FindWindowAt(mDisplay, position.x, position.y, [this](::Window window) {
        return Find(window) != nullptr;
    }) != None;
}

bool SdlDesktop::HasTouchScreen() const
{
    for (int i = 0; i < SDL_GetNumTouchDevices(); ++i)
        if (SDL_GetTouchDeviceType(SDL_GetTouchDevice(i)) == SDL_TOUCH_DEVICE_DIRECT)
            return true;
    return false;
}

DragOut* SdlDesktop::GetDragOut()
{
    if (!mDragOut)
        mDragOut = OpenXDragOut(DisplayString(mDisplay));
    return mDragOut.get();
}

bool SdlDesktop::PlaySoundFile(std::wstring const& path)
{
    if (path.empty()) {
        mSound.Stop();
        return true;
    }
    mReports.Stir(); // its end is looked for
    return mSound.Play(path);
}

void SdlDesktop::Beep()
{
    XBell(mDisplay, 0);
    XFlush(mDisplay);
}

bool SdlDesktop::OpenAddress(std::wstring const& address)
{
    auto const text = ToUtf8(address);
    if (text.rfind("file:", 0) != 0)
        return SDL_OpenURL(text.c_str()) == 0;
    ShowInFileBrowser(text);
    return true;
}

long long SdlDesktop::Counter() const
{
    return std::chrono::nanoseconds(Clock::now().time_since_epoch()).count();
}

// SDL has just read it from X. Of the raw events only those of keys, pointer, focus and the state
// of windows have something left to tell.
int SdlDesktop::Filter(void* desktop, SDL_Event* event)
{
    if (event->type != SDL_SYSWMEVENT) {
        SetEventTime(*event);
        return true;
    }
    auto& raw = event->syswm.msg->msg.x11.event;
    ShowKeyEvent(raw);
    SetEventTime(*event);
    static_cast<SdlDesktop*>(desktop)->mKeys.Note(raw);
    auto const type = raw.type;
    return type <= FocusOut || type == MapNotify || type == UnmapNotify || type == ReparentNotify
        || type == ConfigureNotify || type == PropertyNotify;
}

bool SdlDesktop::HasNews() const
{
    return XPending(mDisplay) > 0 || SDL_HasEvents(SDL_FIRSTEVENT, SDL_LASTEVENT);
}

void SdlDesktop::Wait(int milliseconds)
{
    mKeys.GetMethod().Listen();
    if (!mReports.IsEmpty() || HasNews())
        return;
    auto const settling = mReports.IsStirred() ? static_cast<int>(kSettlingTime.count()) : -1;
    for (int const limit : {settling, mDrops->GetWait()}) {
        if (limit >= 0 && (milliseconds < 0 || milliseconds > limit))
            milliseconds = limit;
    }
    constexpr int kNone = -1;
    pollfd sources[] = {{ConnectionNumber(mDisplay), POLLIN, 0}, {mWaker, POLLIN, 0},
        {mClipboard->GetConnection(), POLLIN, 0}, {mDrops->GetConnection(), POLLIN, 0},
        {mDragOut ? mDragOut->GetConnection() : kNone, POLLIN, 0},
        {mKeys.GetMethod().GetConnection(), POLLIN, 0}};
    mReaders.Wait(sources, std::size(sources), milliseconds);
    mReports.NoteRest();
    if (sources[1].revents) {
        std::uint64_t count;
        [[maybe_unused]] auto const size = read(mWaker, &count, sizeof count);
    }
}

void SdlDesktop::Wake()
{
    std::uint64_t const one = 1;
    [[maybe_unused]] auto const size = write(mWaker, &one, sizeof one);
}

bool SdlDesktop::Poll(Event& event)
{
    if (mReports.IsEmpty() && !mIsAhead)
        Listen();
    if (mReports.IsEmpty())
        return false;
    event = mReports.Pop();
    mIsAhead = event.down && HasInputMethod();
    return true;
}

void SdlDesktop::Listen()
{
    mClipboard->Serve();
    if (mDragOut)
        mDragOut->Serve();
    mReaders.Serve();
    SDL_Event raw;
    while (!(HasInputMethod() && mReports.HasPress()) && SDL_PollEvent(&raw)) {
        mReports.Stir();
        mReports.SetTime(raw.common.timestamp);
        Translate(raw);
    }
    mReports.SetTime(CurrentTime);
    if (!HasNews()) {
        if (mReports.Settles())
            Settle();
        mPointer.CatchUp(mKeys.GetMap());
    }
    mKeys.GetMethod().Listen();
    ReportDrops();
    for (auto const& [surface, window] : mWindows)
        window->ReportState();
    mFocus.Report(Find(SDL_GetKeyboardFocus()));
    mPointer.KeepGrab();
}

void SdlDesktop::Settle()
{
    for (auto const& [surface, window] : mWindows)
        window->Settle();
    if (!mSound.Ends())
        mReports.Stir();
}

void SdlDesktop::Translate(SDL_Event const& event)
{
    switch (event.type) {
    case SDL_MOUSEMOTION: {
        // While a button is down X tells of them. SDL takes it for down until the next press when a
        // window manager that moved the window had its release.
        auto const window = mWindows.find(event.motion.windowID);
        if (mPointer.HoldsButton() || mPointer.IsGrabbed() || window == mWindows.end())
            break;
        mReports.pointer = window->second->GetPosition() + POINT{event.motion.x, event.motion.y};
        mReports.Push(Event::Type::PointerMove);
        break;
    }
    case SDL_SYSWMEVENT:
        TranslateRaw(event.syswm.msg->msg.x11.event);
        break;
    case SDL_MOUSEWHEEL: {
        auto& made = mReports.Push(Event::Type::Wheel, event.wheel.windowID);
        made.wheelX = static_cast<int>(event.wheel.preciseX * kWheelStep);
        made.wheelY = static_cast<int>(event.wheel.preciseY * kWheelStep);
        break;
    }
    case SDL_FINGERDOWN:
        TranslateTouch(event.tfinger, Event::TouchPhase::Down);
        break;
    case SDL_FINGERMOTION:
        TranslateTouch(event.tfinger, Event::TouchPhase::Move);
        break;
    case SDL_FINGERUP:
        TranslateTouch(event.tfinger, Event::TouchPhase::Up);
        break;
    case SDL_WINDOWEVENT:
        TranslateWindowEvent(event.window);
        break;
    }
}

void SdlDesktop::TranslateWindowEvent(SDL_WindowEvent const& event)
{
    if (!mWindows.count(event.windowID))
        return;
    switch (event.event) {
    case SDL_WINDOWEVENT_EXPOSED:
    case SDL_WINDOWEVENT_SIZE_CHANGED:
        mReports.Push(Event::Type::Exposed, event.windowID);
        break;
    case SDL_WINDOWEVENT_CLOSE:
        mReports.Push(Event::Type::CloseWished, event.windowID);
        break;
    case SDL_WINDOWEVENT_LEAVE:
        if (!mPointer.IsGrabbed())
            mReports.Push(Event::Type::PointerLeft, event.windowID);
        break;
    }
}

void SdlDesktop::TranslateRaw(XEvent const& event)
{
    switch (event.type) {
    case ButtonPress:
    case ButtonRelease:
    case MotionNotify:
        mReports.modifiers =
            mKeys.GetMap().GetModifiers(event.xkey.state); // at the same place in all
        mPointer.Handle(event);
        break;
    case EnterNotify:
    case LeaveNotify:
        mPointer.Handle(event);
        break;
    case KeyPress:
        if (auto* const window = Find(event.xkey.window))
            window->NoteUse(event.xkey.time);
        [[fallthrough]];
    case KeyRelease:
        if (!mReaders.HandleKey(event.xkey, mKeys.GetSymbol(event.xkey)))
            mKeys.Handle(event.xkey);
        break;
    case FocusIn:
        if (auto const* const window = Find(event.xfocus.window)) { // or it has gone meanwhile
            if (event.xfocus.detail != NotifyInferior && event.xfocus.detail != NotifyPointer)
                mFocus.Enter(*window);
            mKeys.CatchUp();
        }
        break;
    case FocusOut:
        if (event.xfocus.mode != NotifyGrab) // for a shortcut of the desktop's
            mKeys.Leave();
        break;
    default: // the place, size or state of a window
        if (auto* const window = Find(event.xany.window); window && mStates.MayChangeBy(event))
            window->NoteChange();
        break;
    }
}

void SdlDesktop::TranslateTouch(SDL_TouchFingerEvent const& event, Event::TouchPhase phase)
{
    auto const found = mWindows.find(event.windowID);
    auto const state =
        found == mWindows.end() ? std::nullopt : mStates.Read(found->second->GetId());
    if (!state)
        return;
    auto const size = GetSize(state->bounds);
    auto& made = mReports.Push(Event::Type::Touch, event.windowID);
    made.position = GetOrigin(state->bounds)
        + POINT{
            static_cast<int>(event.x * float(size.cx)), static_cast<int>(event.y * float(size.cy))};
    made.touchId = static_cast<DWORD>(event.fingerId);
    made.phase = phase;
}

void SdlDesktop::ReportDrops()
{
    using Step = XDrops::Step;
    while (auto const step = mDrops->Poll()) {
        auto const type = step->kind == Step::kMoved ? Event::Type::DragMoved
            : step->kind == Step::kLeft              ? Event::Type::DragLeft
            : step->kind == Step::kDropped           ? Event::Type::DragDropped
            : step->isFiles                          ? Event::Type::FilesDragged
                                                     : Event::Type::TextDragged;
        auto& made = mReports.Push(type);
        made.position = step->position;
        made.text = step->data;
    }
}

// SDL would open an input method of its own, and two of them take the keys from each other.
bool InitWithoutInputMethod()
{
    constexpr char const* kVariable = "XMODIFIERS";
    auto const* const value = std::getenv(kVariable);
    std::string const before = value ? value : "";
    setenv(kVariable, "@im=nobody", /*overwrite=*/true);
    auto* const hostsHandler = XSetErrorHandler(nullptr);
    bool const succeeded = SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
    XSetErrorHandler(hostsHandler); // SDL's would end the program
    if (value)
        setenv(kVariable, before.c_str(), /*overwrite=*/true);
    else
        unsetenv(kVariable);
    return succeeded;
}

} // namespace

Desktop* OpenSdlDesktop()
{
    struct {
        char const* name;
        char const* value;
    } const hints[] = {
        {SDL_HINT_VIDEODRIVER, "x11"}, // Wayland lets no window say where it stands
        {SDL_HINT_NO_SIGNAL_HANDLERS, "1"},
        {SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1"},
        {SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0"},
        // SDL then knows the screen of DISPLAY alone, and makes all windows there.
        {SDL_HINT_VIDEO_X11_XRANDR, "0"},
        {SDL_HINT_MOUSE_AUTO_CAPTURE, "0"},
        {SDL_HINT_TOUCH_MOUSE_EVENTS, "0"},
    };
    for (auto const& hint : hints)
        SDL_SetHintWithPriority(hint.name, hint.value, SDL_HINT_OVERRIDE); // users set some, too
    SDL_SetMainReady();
    ScAnsweringBus const bus;
    if (!InitWithoutInputMethod())
        return nullptr;

    // Keeps the connection, and the pointer while that is grabbed
    auto* const keeper = SDL_CreateWindow("", -1, -1, 1, 1, SDL_WINDOW_HIDDEN | SDL_WINDOW_TOOLTIP);
    SDL_SysWMinfo info;
    SDL_VERSION(&info.version);
    if (!keeper || !SDL_GetWindowWMInfo(keeper, &info))
        return nullptr;
    auto* const display = info.info.x11.display;
    // SDL leaves out that a window has a title of its own when no window manager has used the word
    // yet.
    XInternAtom(display, "_MOTIF_WM_HINTS", /*only_if_exists=*/False);
    auto clipboard = OpenXClipboard(DisplayString(display));
    auto drops = OpenXDrops(display);
    if (!clipboard || !drops)
        return nullptr;
    SDL_EventState(SDL_SYSWMEVENT, SDL_ENABLE);
    for (auto const type : {SDL_KEYDOWN, SDL_KEYUP, SDL_TEXTINPUT, SDL_TEXTEDITING,
             SDL_MOUSEBUTTONDOWN, SDL_MOUSEBUTTONUP})
        SDL_EventState(type, SDL_IGNORE); // keys and buttons are taken from X
    KeepEventTimes(display);
    HideKeyEvents(display);
    return new SdlDesktop(display, info.info.x11.window, std::move(clipboard), std::move(drops));
}

} // namespace platform
