#include "platform/desktop/x_desktop.h"

#include "platform/base/parts.h"
#include "platform/base/rects.h"
#include "platform/base/text.h"
#include "platform/desktop/addresses.h"
#include "platform/desktop/clipboard.h"
#include "platform/desktop/drag_out.h"
#include "platform/desktop/drops.h"
#include "platform/desktop/fingers.h"
#include "platform/desktop/focus.h"
#include "platform/desktop/keys.h"
#include "platform/desktop/pointer.h"
#include "platform/desktop/reader_watch.h"
#include "platform/desktop/reports.h"
#include "platform/desktop/screen_saver.h"
#include "platform/desktop/screens.h"
#include "platform/desktop/startup.h"
#include "platform/desktop/user_settings.h"
#include "platform/desktop/window.h"
#include "platform/desktop/x11.h"
#include "platform/sound/sound.h"

#include <X11/Xatom.h>

#include <poll.h>
#include <sys/eventfd.h>
#include <unistd.h>

#include <algorithm>
#include <deque>
#include <map>
#include <optional>
#include <utility>

namespace platform {
namespace {

// What the X server must be asked for, while callers want it at every turn
template <class T> class Kept {
public:
    template <class Read> T const& Get(Read const& read)
    {
        constexpr std::chrono::seconds kTime(1);
        auto const now = Clock::now();
        if (!mValue || now - mRead > kTime) {
            mRead = now;
            auto value = read();
            if (!mValue || HasServer()) // or it has told nothing
                mValue = std::move(value);
        }
        return *mValue;
    }

private:
    std::optional<T> mValue;
    Clock::time_point mRead;
};

// Joins the parts of the desktop, each of which has its own task, and hands them what the X server
// tells.
class XDesktop : public Desktop {
public:
    XDesktop(Display* display, ::Window leader, std::unique_ptr<XClipboard> clipboard,
        std::unique_ptr<XDrops> drops)
        : mDisplay(display)
        , mLeader(leader)
        , mClipboard(std::move(clipboard))
        , mDrops(std::move(drops))
        , mWaker(eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC))
    {
    }

    Surface Create(SurfaceOptions const& options) override;
    void Destroy(Surface surface) override;
    void Show(Surface surface, bool activate) override;
    void Hide(Surface surface) override { Get(surface).Hide(); }
    void Place(Surface surface, RECT const& bounds) override { Get(surface).Place(bounds); }
    void Fill(Surface surface, RECT const& screens) override;
    Placement GetPlacement(Surface surface) const override
    {
        return mWindows.at(surface)->GetPlacement();
    }
    bool LetDrag(Surface surface, int hitCode, POINT pressed) override;
    void SetLimits(Surface surface, SIZE smallest, SIZE largest) override
    {
        Get(surface).SetLimits(smallest, largest);
    }
    void Raise(Surface surface) override { mFocus.Raise(Get(surface)); }
    void SetOwner(Surface surface, Surface owner) override
    {
        Get(surface).SetOwner(owner ? &Get(owner) : nullptr);
    }
    void SetModal(Surface surface, bool modal) override { Get(surface).SetModal(modal); }
    void SetTopmost(Surface surface, bool topmost) override { Get(surface).SetTopmost(topmost); }
    void SetTitle(Surface surface, std::wstring const& title) override
    {
        Get(surface).SetTitle(title);
    }
    void SetOpacity(Surface surface, float opacity) override { Get(surface).SetOpacity(opacity); }
    void SetClickThrough(Surface surface, bool clickThrough) override
    {
        Get(surface).SetClickThrough(clickThrough);
    }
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
    bool HasTouchScreen() const override { return mFingers.HaveScreen(); }
    Clipboard& GetClipboard() override { return *mClipboard; }
    DragOut* GetDragOut() override;
    void AnswerDrag(bool takes) override { mDrops->Answer(takes); }
    bool PlaySoundFile(std::wstring const& path) override;
    void Beep() override;
    bool OpenAddress(std::wstring const& address) override
    {
        return OpenAddressByDesktop(ToUtf8(address));
    }

    DWORD Ticks() const override { return GetTicks(); }
    long long Counter() const override;

    void Wait(int milliseconds) override;
    void Wake() override;
    bool Poll(Event& event) override;
    bool HasEnded() const override { return !HasServer(); }

private:
    XWindow& Get(Surface surface) { return *mWindows.at(surface); }
    XWindow* Find(::Window id) const; // null for that of another program

    bool HasNews(); // from the X server, that has yet to be told
    void Listen();
    void Settle();
    void Translate(XEvent const& event);
    void TranslateWord(XClientMessageEvent const& word);
    void ReportDrops();

    Display* const mDisplay;
    ::Window const mLeader; // hidden, and stands for the whole program
    std::unique_ptr<XClipboard> const mClipboard;
    std::unique_ptr<XDrops> const mDrops;
    std::unique_ptr<XDragOut> mDragOut; // from the first one on
    int const mWaker;
    Reports mReports;
    WindowStates const mStates{mDisplay};
    XStartup mStartup{mDisplay};
    std::map<Surface, std::unique_ptr<XWindow>> mWindows;
    std::deque<XEvent> mNews;
    XFocus mFocus{mDisplay, mStates, mReports};
    XFingers mFingers{mDisplay, mReports};
    XPointer mPointer{mDisplay, mLeader, mFingers, mReports};
    Surface mDragged = 0; // by the window manager
    bool mIsPressElsewhere = false;
    XKeys mKeys{mDisplay, mReports};
    bool mIsAhead = false; // of the program, which has yet to take a press
    ReaderWatch mReaders{[this] { Wake(); }};
    Sound* mSound = nullptr; // from the first one on
    ScreenSaver mScreenSaver{mDisplay};
    XScreens const mScreens{mDisplay};
    mutable Kept<std::vector<Screen>> mKeptScreens;
    mutable Kept<UINT> mDoubleClickTime;
};

Desktop::Surface XDesktop::Create(SurfaceOptions const& options)
{
    auto window = std::make_unique<XWindow>(mDisplay, mLeader, mStates, mReports, options);
    mDrops->AllowDrops(window->GetId());
    mFingers.Follow(window->GetId());
    mPointer.AddWindow(window->GetId());
    auto const surface = window->GetSurface();
    mWindows[surface] = std::move(window);
    if (options.owner)
        SetOwner(surface, options.owner);
    return surface;
}

void XDesktop::Destroy(Surface surface)
{
    auto const& window = Get(surface);
    for (auto const& [id, other] : mWindows) {
        if (other->GetOwner() == &window)
            other->SetOwner(nullptr);
    }
    mFocus.Forget(window);
    mPointer.RemoveWindow(window.GetId());
    mWindows.erase(surface);
}

void XDesktop::Show(Surface surface, bool activate)
{
    auto& window = Get(surface);
    mFocus.Forget(window); // what it had before it was hidden
    if (window.IsManaged())
        mStartup.Mark(window.GetId());
    window.Show(activate);
    if (window.IsManaged())
        mStartup.End(window.GetId());
}

void XDesktop::Fill(Surface surface, RECT const& screens)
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

// The window manager takes the pointer for that long, which it can't from a program that holds it,
// nor a finger from the window that it has touched.
bool XDesktop::LetDrag(Surface surface, int hitCode, POINT pressed)
{
    auto& window = Get(surface);
    if (!window.IsManaged() || mFingers.AreDown() || !mStates.IsSupported("_NET_WM_MOVERESIZE"))
        return false;
    mPointer.Grab(false);
    window.LetDrag(hitCode, pressed);
    mDragged = surface;
    return true;
}

void XDesktop::GrabPointer(bool grab)
{
    // The button may have come up before the window manager heard of the drag.
    if (auto const dragged = mWindows.find(std::exchange(mDragged, 0)); dragged != mWindows.end())
        dragged->second->EndDrag();
    mPointer.Grab(grab);
}

XWindow* XDesktop::Find(::Window id) const
{
    auto const found = mWindows.find(static_cast<Surface>(id));
    return found == mWindows.end() ? nullptr : found->second.get();
}

bool XDesktop::IsOverSurface(POINT position) const
{
    return FindWindowAt(mDisplay, position.x, position.y, [this](::Window window) {
        return Find(window) != nullptr;
    }) != None;
}

DragOut* XDesktop::GetDragOut()
{
    if (!mDragOut)
        mDragOut = OpenXDragOut(DisplayString(mDisplay));
    return mDragOut.get();
}

bool XDesktop::PlaySoundFile(std::wstring const& path)
{
    if (!mSound && !path.empty()) {
        static PartFunction<decltype(OpenSound)> open{"libplatform_sound.so", "OpenSound"};
        mSound = open ? open() : nullptr;
    }
    if (!mSound)
        return path.empty();
    if (path.empty()) {
        mSound->Stop();
        return true;
    }
    mReports.Stir(); // its end is looked for
    return mSound->Play(path);
}

void XDesktop::Beep()
{
    XBell(mDisplay, 0);
    XFlush(mDisplay);
}

long long XDesktop::Counter() const
{
    return std::chrono::nanoseconds(Clock::now().time_since_epoch()).count();
}

// What keys and fingers did is settled at once, long before its turn may come.
bool XDesktop::HasNews()
{
    while (XPending(mDisplay)) {
        XEvent event;
        XNextEvent(mDisplay, &event);
        mKeys.Note(event);
        mFingers.Note(event);
        mNews.push_back(event);
    }
    return !mNews.empty();
}

void XDesktop::Wait(int milliseconds)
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

void XDesktop::Wake()
{
    std::uint64_t const one = 1;
    [[maybe_unused]] auto const size = write(mWaker, &one, sizeof one);
}

bool XDesktop::Poll(Event& event)
{
    if (mReports.IsEmpty() && !mIsAhead)
        Listen();
    if (mReports.IsEmpty())
        return false;
    event = mReports.Pop();
    mIsAhead = event.IsPress() && HasInputMethod();
    return true;
}

void XDesktop::Listen()
{
    mClipboard->Serve();
    if (mDragOut)
        mDragOut->Serve();
    mReaders.Serve();
    auto const isInStep = [this] {
        return !HasInputMethod() || !(mReports.HasPress() || mKeys.GetMethod().IsAnswering());
    };
    while (HasNews() && isInStep()) {
        auto const event = mNews.front();
        mNews.pop_front();
        mReports.Stir();
        // All of keys, buttons and the pointer have it in the same place.
        mReports.SetTime(event.type <= LeaveNotify ? event.xkey.time : CurrentTime);
        Translate(event);
    }
    mReports.SetTime(CurrentTime);
    if (!HasNews()) {
        if (mReports.Settles())
            Settle();
        mPointer.CatchUp(mKeys.GetMap());
        mFingers.CatchUp();
    }
    mKeys.GetMethod().Listen();
    ReportDrops();
    bool hasFilm = false, hasPopup = false;
    for (auto const& [surface, window] : mWindows) {
        window->ReportState();
        hasFilm |= window->FillsMonitors();
        hasPopup |= window->IsOpenPopup();
    }
    mPointer.HearAllPresses(hasPopup);
    mScreenSaver.KeepOff(hasFilm);
    mFocus.NoteMinimised();
    if (mFocus.MayDiffer())
        mFocus.Report(Find(mFocus.Ask()));
    if (mReports.IsEmpty()) // or the program may let go of it at once
        mPointer.KeepGrab();
}

void XDesktop::Settle()
{
    for (auto const& [surface, window] : mWindows)
        window->Settle();
    if (std::exchange(mIsPressElsewhere, false))
        mReports.Push(Event::Type::PressedElsewhere);
    if (mSound && !mSound->Ends())
        mReports.Stir();
}

void XDesktop::Translate(XEvent const& event)
{
    auto* const window = Find(event.xany.window); // null: it has gone meanwhile
    switch (event.type) {
    case ButtonPress:
        mIsPressElsewhere = false;
        if (window) {
            window->NoteUse(event.xbutton.time);
            mFocus.NotePress(*window);
        }
        [[fallthrough]];
    case ButtonRelease:
    case MotionNotify:
        mReports.modifiers =
            mKeys.GetMap().GetModifiers(event.xkey.state); // at the same place in all
        [[fallthrough]];
    case EnterNotify:
    case LeaveNotify:
        mPointer.Handle(event);
        break;
    case KeyPress:
        if (window)
            window->NoteUse(event.xkey.time);
        [[fallthrough]];
    case KeyRelease:
        if (!mReaders.HandleKey(event.xkey, mKeys.GetSymbol(event.xkey)))
            mKeys.Handle(event.xkey);
        break;
    case FocusIn:
        if (!window)
            break;
        if (event.xfocus.detail != NotifyInferior && event.xfocus.detail != NotifyPointer)
            mFocus.Enter(*window);
        mKeys.CatchUp();
        break;
    case FocusOut:
        if (event.xfocus.mode == NotifyGrab) // for a shortcut of the desktop's
            break;
        mFocus.Leave();
        mKeys.Leave();
        break;
    case Expose:
        if (window)
            mReports.Push(Event::Type::Exposed, window->GetSurface());
        break;
    case MapNotify:
    case UnmapNotify:
    case ReparentNotify:
    case ConfigureNotify:
    case PropertyNotify: // the place, size or state of a window
        if (window && mStates.MayChangeBy(event))
            window->NoteChange();
        break;
    case DestroyNotify: // by another program, as of one that hangs
        if (window)
            mReports.Push(Event::Type::CloseWished, window->GetSurface());
        break;
    case ClientMessage:
        TranslateWord(event.xclient);
        break;
    case GenericEvent:
        if (!mFingers.IsTouch(event)) {
            mIsPressElsewhere = true; // unless it comes here next
        } else if (auto const press = mFingers.Handle(event)) {
            mIsPressElsewhere = false;
            if (auto* const touched = Find(press->window))
                touched->NoteUse(press->time);
        }
        break;
    }
}

void XDesktop::TranslateWord(XClientMessageEvent const& word)
{
    auto const [toWindows, close, answer] =
        GetAtoms<3>(mDisplay, {"WM_PROTOCOLS", "WM_DELETE_WINDOW", "_NET_WM_PING"});
    auto const wish = static_cast<Atom>(word.data.l[0]);
    if (word.message_type != toWindows) {
        mDrops->Handle(word);
    } else if (wish == close) {
        if (auto const* const window = Find(word.window))
            mReports.Push(Event::Type::CloseWished, window->GetSurface());
    } else if (wish == answer) { // or the desktop asks people whether to end the program
        auto const root = DefaultRootWindow(mDisplay);
        XEvent same = {};
        same.xclient = word;
        same.xclient.window = root;
        XSendEvent(mDisplay, root, /*propagate=*/False,
            SubstructureNotifyMask | SubstructureRedirectMask, &same);
        XFlush(mDisplay);
    }
}

void XDesktop::ReportDrops()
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

::Window MakeLeader(Display* display)
{
    XSetWindowAttributes look = {};
    look.override_redirect = True;
    return XCreateWindow(display, DefaultRootWindow(display), -1, -1, 1, 1, /*border=*/0,
        /*depth=*/0, InputOnly, CopyFromParent, CWOverrideRedirect, &look);
}

} // namespace

Desktop* OpenXDesktop()
{
    auto* const display = OpenDisplay(nullptr);
    if (!display)
        return nullptr;
    auto clipboard = OpenXClipboard(DisplayString(display));
    auto drops = OpenXDrops(display);
    if (!clipboard || !drops)
        return nullptr;
    return new XDesktop(display, MakeLeader(display), std::move(clipboard), std::move(drops));
}

} // namespace platform
