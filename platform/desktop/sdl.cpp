#include "platform/desktop/sdl.h"

#include "platform/base/parts.h"
#include "platform/base/rects.h"
#include "platform/base/text.h"
#include "platform/browser/file_browser.h"
#include "platform/desktop/clipboard.h"
#include "platform/desktop/drag_out.h"
#include "platform/desktop/drops.h"
#include "platform/desktop/input_method.h"
#include "platform/desktop/keymap.h"
#include "platform/desktop/reader_watch.h"
#include "platform/desktop/screens.h"
#include "platform/desktop/x11.h"
#include "platform/user/constants.h"

#include <SDL.h>
#include <SDL_syswm.h>

#include <X11/XKBlib.h>
#include <X11/Xatom.h>
#include <X11/Xutil.h>
#include <X11/extensions/Xfixes.h>
#include <X11/extensions/shapeconst.h>
#include <poll.h>
#include <sys/eventfd.h>
#include <unistd.h>

#include <algorithm>
#include <bitset>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <deque>
#include <map>
#include <optional>
#include <utility>

namespace platform {
namespace {

using Clock = std::chrono::steady_clock;

// SDL holds changes of the focus back for a while, and no event of X tells when it lets go of them.
// A window manager needs a moment, too, until a window stands where it shall stay.
constexpr int kSettlingTime = 250;
constexpr DWORD kScreensKept = 1000;
constexpr float kWheelStep = 120;

constexpr UINT kProcessedKey = 0xE5; // an input method took the key for itself
constexpr Keymap::Place kLeftCtrl = {0x1D, false};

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

bool HasCompositor(Display* display)
{
    auto const name = "_NET_WM_CM_S" + std::to_string(DefaultScreen(display));
    return XGetSelectionOwner(display, XInternAtom(display, name.c_str(), False)) != None;
}

// Cuts a window to what of its picture can be seen. The rest would be black without a compositor.
void CutOut(Display* display, ::Window window, Desktop::Pixels const& pixels)
{
    constexpr std::uint32_t kHalf = 0x80000000; // of the alpha

    std::vector<XRectangle> runs;
    for (int y = 0; y < pixels.height; ++y) {
        auto const* const row = reinterpret_cast<std::uint32_t const*>(
            static_cast<char const*>(pixels.bytes) + y * pixels.stride);
        for (int x = 0; x < pixels.width; ++x) {
            if (row[x] < kHalf)
                continue;
            if (x == 0 || row[x - 1] < kHalf)
                runs.push_back({static_cast<short>(x), static_cast<short>(y), 0, 1});
            ++runs.back().width;
        }
    }
    auto const shape = XFixesCreateRegion(display, runs.data(), static_cast<int>(runs.size()));
    XFixesSetWindowShapeRegion(display, window, ShapeBounding, 0, 0, shape);
    XFixesDestroyRegion(display, shape);
}

struct DeleteCursor {
    void operator()(SDL_Cursor* cursor) const { SDL_FreeCursor(cursor); }
};

struct Sheet {
    SDL_Window* window;
    ::Window xWindow;
    GC context;
    int depth;
    bool activate;
    RECT bounds; // as the layer knows it; empty when that is up to the window manager
    DWORD placed; // when
    bool maximised = false; // likewise
    SIZE smallest = {0, 0}, largest = {0, 0}; // for the user
    SIZE toldSmallest = {0, 0}, toldLargest = {0, 0}; // to the window manager
};

// None for the wheel, whose turns X tells as buttons
unsigned GetButtonMask(unsigned button)
{
    return button <= Button3 ? Button1Mask << (button - Button1) : 0;
}

int ReportError(Display* display, XErrorEvent* error)
{
    char text[200];
    XGetErrorText(display, error->error_code, text, sizeof text);
    std::fprintf(stderr, "X request %d: %s\n", error->request_code, text);
    return 0;
}

class SdlDesktop : public Desktop {
public:
    SdlDesktop(
        Display* display, std::unique_ptr<XClipboard> clipboard, std::unique_ptr<XDrops> drops)
        : mDisplay(display)
        , mClipboard(std::move(clipboard))
        , mDrops(std::move(drops))
        , mWaker(eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC))
        , mInputMethod(display)
    {
        // A window may vanish while a request for it is on the way.
        XSetErrorHandler(ReportError);
        mKeymap.Read(display);
    }

    Surface Create(SurfaceOptions const& options) override;
    void Destroy(Surface surface) override;
    void Show(Surface surface, bool show) override;
    void Place(Surface surface, RECT const& bounds) override;
    void SetLimits(Surface surface, SIZE smallest, SIZE largest) override;
    void Raise(Surface surface) override;
    void SetOwner(Surface surface, Surface owner) override;
    void SetTopmost(Surface surface, bool topmost) override;
    void SetTitle(Surface surface, std::wstring const& title) override;
    void SetOpacity(Surface surface, float opacity) override;
    void Minimise(Surface surface) override;
    void Restore(Surface surface) override;
    void Maximise(Surface surface, bool maximise) override;
    void Focus(Surface surface) override;
    void Present(Surface, Pixels const&, RECT const* changed, std::size_t count) override;

    void GrabPointer(Surface surface) override;
    void MovePointer(POINT position) override;
    POINT GetPointer() const override;
    bool IsOverSurface(POINT position) const override;
    void SetCursor(Pixels const& picture, POINT hotSpot) override;
    void SetStockCursor(UINT identifier) override;
    UINT GetCharacter(UINT virtualKey, bool shift, bool altGr) const override;
    bool IsToggled(UINT virtualKey) const override;
    void Toggle(UINT virtualKey) override;
    UINT GetVirtualKey(UINT scanCode) const override;
    void DropDraft() override { mInputMethod.BeginAnew(); }
    void PlaceDraft(POINT end) override { mInputMethod.PlaceDraft(end); }

    std::vector<Screen> GetScreens() const override;
    int GetResolution() const override { return ReadResolution(mDisplay); }
    bool HasTouchScreen() const override;
    Clipboard& GetClipboard() override { return *mClipboard; }
    DragOut* GetDragOut() override;
    void AnswerDrag(bool takes) override { mDrops->Answer(takes); }
    bool PlaySoundFile(std::wstring const& path) override;
    void Beep() override;
    bool OpenAddress(std::wstring const& address) override;

    DWORD Ticks() const override;
    long long Counter() const override;

    void Wait(int milliseconds) override;
    void Wake() override;
    bool Poll(Event& event) override;

private:
    Atom GetAtom(char const* name) const { return XInternAtom(mDisplay, name, False); }
    bool IsSettling(DWORD since) const { return Ticks() - since < DWORD{kSettlingTime}; }
    bool Map(::Window window);
    POINT ToScreen(SDL_Window* window, int x, int y) const;
    ::Window GetFocusedWindow() const;
    Surface FindSurface(::Window window) const;
    Event& Push(Event::Type type, Surface surface);

    void Translate(SDL_Event const& event);
    void TranslateWindowEvent(SDL_WindowEvent const& event);
    void TranslateRaw(XEvent const& event);
    void ReportButtons(unsigned held);
    void ReportKeys();
    void ReportPress(InputMethod::Key const& key);
    void PushKey(UINT keycode, bool down, UINT virtualKey = 0);
    void PushText(std::wstring const& text);
    void CatchUpWithKeys();
    void TranslateTouch(SDL_TouchFingerEvent const& event, Event::TouchPhase phase);
    void TellLimits(Sheet& sheet);
    void ListenForPointer(Surface surface, bool enters);
    void KeepGrab();
    void Stir();
    void Settle();
    void ReportDraft();
    void ReportDrops();
    void ReportFocus();
    void ReportPlace(Surface surface, Sheet& sheet);

    Display* mDisplay;
    std::unique_ptr<XClipboard> mClipboard;
    std::unique_ptr<XDrops> mDrops;
    std::unique_ptr<XDragOut> mDragOut; // from the first one on
    int mWaker;
    Keymap mKeymap;
    InputMethod mInputMethod;
    ReaderWatch mReaders{[this] { Wake(); }};
    std::bitset<256> mHeldKeys; // by the numbers of X, as told
    unsigned mHeldButtons = 0; // by the masks of X, as told
    std::map<Surface, Sheet> mSheets; // by SDL's window numbers
    std::deque<Event> mEvents;
    mutable std::vector<Screen> mScreens;
    mutable DWORD mScreensRead = 0; // when
    std::unique_ptr<SDL_Cursor, DeleteCursor> mCursor;
    POINT mPointer = {};
    Surface mGrab = 0;
    unsigned long mRequestAfterGrab = 0;
    SDL_AudioDeviceID mSound = 0; // while one plays
    Surface mFocus = 0;
    Surface mFocusHolder = 0; // whose keys are those of a popup, which the desktop gives no focus
    DWORD mFocusWished = 0; // when
    bool mSettling = false;
    DWORD mStirred = 0; // when
};

Desktop::Surface SdlDesktop::Create(SurfaceOptions const& options)
{
    Uint32 flags = SDL_WINDOW_HIDDEN | SDL_WINDOW_BORDERLESS | SDL_WINDOW_RESIZABLE;
    if (options.kind == Kind::Popup)
        flags |= SDL_WINDOW_POPUP_MENU;
    if (options.kind == Kind::Tip)
        flags |= SDL_WINDOW_TOOLTIP;
    if (options.owner)
        flags |= SDL_WINDOW_SKIP_TASKBAR;

    XVisualInfo visual;
    int const depth = options.perPixelAlpha ? 32 : 24;
    if (XMatchVisualInfo(mDisplay, DefaultScreen(mDisplay), depth, TrueColor, &visual))
        SDL_SetHint(SDL_HINT_VIDEO_X11_WINDOW_VISUALID, std::to_string(visual.visualid).c_str());
    auto const& bounds = options.bounds;
    auto* const window = SDL_CreateWindow(ToUtf8(options.title).c_str(), bounds.left, bounds.top,
        std::max(GetWidth(bounds), 1), std::max(GetHeight(bounds), 1), flags);
    SDL_SysWMinfo info;
    SDL_VERSION(&info.version);
    if (!window || !SDL_GetWindowWMInfo(window, &info)) {
        std::fprintf(stderr, "No window: %s\n", SDL_GetError());
        return 0;
    }

    auto const xWindow = info.info.x11.window;
    mDrops->Invite(xWindow);
    if (options.kind == Kind::Tip) {
        auto const nowhere = XFixesCreateRegion(mDisplay, nullptr, 0);
        XFixesSetWindowShapeRegion(mDisplay, xWindow, ShapeInput, 0, 0, nowhere);
        XFixesDestroyRegion(mDisplay, nowhere);
    }
    auto const surface = SDL_GetWindowID(window);
    auto* const context = XCreateGC(mDisplay, xWindow, 0, nullptr);
    mSheets[surface] = {window, xWindow, context, depth, options.activate, bounds, 0};
    if (options.owner)
        SetOwner(surface, options.owner);
    return surface;
}

void SdlDesktop::Destroy(Surface surface)
{
    auto const& sheet = mSheets.at(surface);
    mInputMethod.Leave(sheet.xWindow);
    XFreeGC(mDisplay, sheet.context);
    SDL_DestroyWindow(sheet.window);
    mSheets.erase(surface);
    if (mGrab == surface)
        mGrab = 0;
    if (mFocus == surface)
        mFocus = 0;
}

// SDL would wait for ever for a window manager that shows nothing.
bool SdlDesktop::Map(::Window window)
{
    constexpr std::chrono::seconds kPatience(1);
    auto const tells = [](Display*, XEvent* event, XPointer wanted) -> Bool {
        return event->type == MapNotify
            && event->xmap.window == *reinterpret_cast<::Window*>(wanted);
    };
    XMapRaised(mDisplay, window);
    auto const end = Clock::now() + kPatience;
    XEvent event;
    while (!XCheckIfEvent(mDisplay, &event, tells, reinterpret_cast<XPointer>(&window))) {
        if (!AwaitEvents(mDisplay, end))
            return false;
    }
    return true;
}

void SdlDesktop::Show(Surface surface, bool show)
{
    auto& sheet = mSheets.at(surface);
    if (!show)
        return SDL_HideWindow(sheet.window);

    if (!sheet.activate) {
        constexpr unsigned long kNever = 0;
        SetProperty(mDisplay, sheet.xWindow, GetAtom("_NET_WM_USER_TIME"), XA_CARDINAL,
            std::vector{kNever});
    }
    bool const isShown = SDL_GetWindowFlags(sheet.window) & SDL_WINDOW_SHOWN;
    if (!isShown && Map(sheet.xWindow))
        SDL_ShowWindow(sheet.window);
    if (sheet.maximised)
        Maximise(surface, true); // the window manager may have been late to forget it before
    else
        Place(surface, sheet.bounds);

    // Without a window manager SDL gives the focus to every window that it shows.
    if (!sheet.activate && GetFocusedWindow() == sheet.xWindow && mFocus)
        XSetInputFocus(mDisplay, mSheets.at(mFocus).xWindow, RevertToParent, CurrentTime);
}

// SDL's own calls wait for the window manager's answer, too long for each step of a drag.
void SdlDesktop::Place(Surface surface, RECT const& bounds)
{
    auto& sheet = mSheets.at(surface);
    bool const isSized = !AreSame(GetSize(sheet.bounds), GetSize(bounds));
    sheet.bounds = bounds;
    sheet.placed = Ticks();
    Stir();
    if (isSized)
        TellLimits(sheet);
    XMoveResizeWindow(mDisplay, sheet.xWindow, bounds.left, bounds.top,
        static_cast<unsigned>(std::max(GetWidth(bounds), 1)),
        static_cast<unsigned>(std::max(GetHeight(bounds), 1)));
    XFlush(mDisplay);
}

void SdlDesktop::SetLimits(Surface surface, SIZE smallest, SIZE largest)
{
    auto& sheet = mSheets.at(surface);
    sheet.smallest = smallest;
    sheet.largest = largest;
    TellLimits(sheet);
}

// They are for the user: what the program itself wants is always among them.
void SdlDesktop::TellLimits(Sheet& sheet)
{
    auto const size = GetSize(sheet.bounds);
    bool const isSizable = sheet.largest.cx > 0 && sheet.largest.cy > 0;
    SIZE const smallest = {isSizable ? std::min(sheet.smallest.cx, size.cx) : size.cx,
        isSizable ? std::min(sheet.smallest.cy, size.cy) : size.cy};
    SIZE const largest = {std::max(sheet.largest.cx, size.cx), std::max(sheet.largest.cy, size.cy)};
    if (AreSame(smallest, sheet.toldSmallest) && AreSame(largest, sheet.toldLargest))
        return;
    sheet.toldSmallest = smallest;
    sheet.toldLargest = largest;

    XSizeHints hints = {};
    long unused;
    XGetWMNormalHints(mDisplay, sheet.xWindow, &hints, &unused);
    hints.flags |= PMinSize | PMaxSize;
    hints.min_width = smallest.cx;
    hints.min_height = smallest.cy;
    hints.max_width = largest.cx;
    hints.max_height = largest.cy;
    XSetWMNormalHints(mDisplay, sheet.xWindow, &hints);
}

void SdlDesktop::Raise(Surface surface)
{
    auto const& sheet = mSheets.at(surface);
    bool const isManaged =
        !(SDL_GetWindowFlags(sheet.window) & (SDL_WINDOW_POPUP_MENU | SDL_WINDOW_TOOLTIP));
    if (isManaged && mFocus && mFocus != surface) {
        // Some window managers give the focus to whoever wants to the very top.
        XWindowChanges changes = {};
        changes.sibling = mSheets.at(mFocus).xWindow;
        changes.stack_mode = Above;
        XReconfigureWMWindow(
            mDisplay, sheet.xWindow, DefaultScreen(mDisplay), CWSibling | CWStackMode, &changes);
    } else {
        XRaiseWindow(mDisplay, sheet.xWindow);
    }
    XFlush(mDisplay);
}

void SdlDesktop::SetOwner(Surface surface, Surface owner)
{
    if (owner)
        SDL_SetWindowModalFor(mSheets.at(surface).window, mSheets.at(owner).window);
}

void SdlDesktop::SetTopmost(Surface surface, bool topmost)
{
    SDL_SetWindowAlwaysOnTop(mSheets.at(surface).window, topmost ? SDL_TRUE : SDL_FALSE);
}

void SdlDesktop::SetTitle(Surface surface, std::wstring const& title)
{
    SDL_SetWindowTitle(mSheets.at(surface).window, ToUtf8(title).c_str());
}

void SdlDesktop::SetOpacity(Surface surface, float opacity)
{
    SDL_SetWindowOpacity(mSheets.at(surface).window, opacity);
}

void SdlDesktop::Minimise(Surface surface)
{
    SDL_MinimizeWindow(mSheets.at(surface).window);
}

void SdlDesktop::Restore(Surface surface)
{
    XMapWindow(mDisplay, mSheets.at(surface).xWindow);
    XFlush(mDisplay);
}

// What the window manager makes of it, if there is one, the layer hears once it has settled.
void SdlDesktop::Maximise(Surface surface, bool maximise)
{
    auto& sheet = mSheets.at(surface);
    sheet.bounds = {};
    sheet.maximised = maximise;
    sheet.placed = Ticks();
    Stir();

    auto const name = GetAtom("_NET_WM_STATE");
    auto const across = GetAtom("_NET_WM_STATE_MAXIMIZED_HORZ");
    auto const upright = GetAtom("_NET_WM_STATE_MAXIMIZED_VERT");
    if (SDL_GetWindowFlags(sheet.window) & SDL_WINDOW_SHOWN) {
        constexpr long kByProgram = 1;
        Tell(mDisplay, sheet.xWindow, name,
            {maximise, static_cast<long>(across), static_cast<long>(upright), kByProgram},
            DefaultRootWindow(mDisplay));
        return;
    }
    // The window manager reads it when the window comes.
    auto states = ReadNumbers(ReadProperty(mDisplay, sheet.xWindow, name).bytes);
    states.erase(std::remove_if(states.begin(), states.end(),
                     [&](Atom state) { return state == across || state == upright; }),
        states.end());
    if (maximise)
        states.insert(states.end(), {across, upright});
    SetProperty(mDisplay, sheet.xWindow, name, XA_ATOM, states);
}

// SDL holds changes back for a while.
::Window SdlDesktop::GetFocusedWindow() const
{
    ::Window focused;
    int revert;
    XGetInputFocus(mDisplay, &focused, &revert);
    return focused;
}

void SdlDesktop::Focus(Surface surface)
{
    auto* const holder = SDL_GetKeyboardFocus();
    bool const isPopup = SDL_GetWindowFlags(mSheets.at(surface).window) & SDL_WINDOW_POPUP_MENU;
    mFocusHolder = isPopup && holder ? SDL_GetWindowID(holder) : 0;
    bool const isOtherWished = mFocus != surface && IsSettling(mFocusWished);
    mFocus = surface;
    mFocusWished = Ticks();
    Stir();
    // Some window managers give the focus without raising the window, and some give it to whoever
    // raises itself.
    auto const& sheet = mSheets.at(surface);
    if (isOtherWished || GetFocusedWindow() != sheet.xWindow)
        SDL_RaiseWindow(sheet.window);
}

void SdlDesktop::Present(
    Surface surface, Pixels const& pixels, RECT const* changed, std::size_t count)
{
    auto const& sheet = mSheets.at(surface);
    if (sheet.depth == 32 && !HasCompositor(mDisplay))
        CutOut(mDisplay, sheet.xWindow, pixels);
    XImage image = {};
    image.width = pixels.width;
    image.height = pixels.height;
    image.format = ZPixmap;
    image.data = static_cast<char*>(const_cast<void*>(pixels.bytes));
    image.byte_order = SDL_BYTEORDER == SDL_LIL_ENDIAN ? LSBFirst : MSBFirst;
    image.bitmap_bit_order = image.byte_order;
    image.bitmap_unit = image.bitmap_pad = image.bits_per_pixel = 32;
    image.depth = sheet.depth;
    image.bytes_per_line = pixels.stride;
    XInitImage(&image);

    RECT const whole = {0, 0, pixels.width, pixels.height};
    for (auto const* rect = changed; rect != changed + count; ++rect) {
        auto const part = Intersect(*rect, whole);
        if (!IsEmpty(part))
            XPutImage(mDisplay, sheet.xWindow, sheet.context, &image, part.left, part.top,
                part.left, part.top, static_cast<unsigned>(GetWidth(part)),
                static_cast<unsigned>(GetHeight(part)));
    }
    XFlush(mDisplay);
}

void SdlDesktop::GrabPointer(Surface surface)
{
    if (mGrab)
        ListenForPointer(mGrab, /*enters=*/true);
    mGrab = surface;
    if (surface)
        ListenForPointer(surface, /*enters=*/false);
    else
        XUngrabPointer(mDisplay, CurrentTime);
    KeepGrab();
    XFlush(mDisplay);
}

// When SDL hears that the pointer enters a window, it ends the grab. But a window that grabs the
// pointer is entered by that alone, and the two would never come to rest.
void SdlDesktop::ListenForPointer(Surface surface, bool enters)
{
    auto const window = mSheets.at(surface).xWindow;
    XWindowAttributes attributes;
    XGetWindowAttributes(mDisplay, window, &attributes);
    auto const others = attributes.your_event_mask & ~EnterWindowMask;
    XSelectInput(mDisplay, window, enters ? others | EnterWindowMask : others);
}

// SDL's own grab ends with the button, and SDL ends this one on many occasions. So it is renewed
// after whatever was asked of the X server, and tried again while another program has the pointer.
void SdlDesktop::KeepGrab()
{
    if (!mGrab || NextRequest(mDisplay) == mRequestAfterGrab)
        return;
    bool const holds = XGrabPointer(mDisplay, mSheets.at(mGrab).xWindow, /*owner_events=*/False,
                           ButtonPressMask | ButtonReleaseMask | PointerMotionMask, GrabModeAsync,
                           GrabModeAsync, /*confine_to=*/0, /*cursor=*/0, CurrentTime)
        == GrabSuccess;
    mRequestAfterGrab = holds ? NextRequest(mDisplay) : 0;
    if (!holds)
        Stir();
}

void SdlDesktop::MovePointer(POINT position)
{
    SDL_WarpMouseGlobal(position.x, position.y);
    mPointer = position;
}

POINT SdlDesktop::GetPointer() const
{
    if (SDL_GetMouseFocus())
        return mPointer;
    POINT position = {};
    ::Window unused;
    int x, y;
    unsigned buttons;
    XQueryPointer(mDisplay, DefaultRootWindow(mDisplay), &unused, &unused, &position.x, &position.y,
        &x, &y, &buttons);
    return position;
}

Desktop::Surface SdlDesktop::FindSurface(::Window window) const
{
    auto const found = std::find_if(mSheets.begin(), mSheets.end(),
        [=](auto const& each) { return each.second.xWindow == window; });
    return found == mSheets.end() ? 0 : found->first;
}

bool SdlDesktop::IsOverSurface(POINT position) const
{
    return FindWindowAt(mDisplay, position.x, position.y, [this](::Window window) {
        return FindSurface(window) != 0;
    }) != None;
}

void SdlDesktop::SetCursor(Pixels const& picture, POINT hotSpot)
{
    SDL_ShowCursor(picture.bytes ? SDL_ENABLE : SDL_DISABLE);
    if (!picture.bytes)
        return;
    auto* const copy = SDL_CreateRGBSurfaceWithFormatFrom(const_cast<void*>(picture.bytes),
        picture.width, picture.height, 32, picture.stride, SDL_PIXELFORMAT_ARGB8888);
    auto* const cursor = SDL_CreateColorCursor(copy, hotSpot.x, hotSpot.y);
    SDL_FreeSurface(copy);
    SDL_SetCursor(cursor);
    mCursor.reset(cursor);
}

void SdlDesktop::SetStockCursor(UINT identifier)
{
    SDL_ShowCursor(SDL_ENABLE);
    auto* const cursor = SDL_CreateSystemCursor(GetSystemCursor(identifier));
    SDL_SetCursor(cursor);
    mCursor.reset(cursor);
}

UINT SdlDesktop::GetCharacter(UINT virtualKey, bool shift, bool altGr) const
{
    return mKeymap.GetCharacter(virtualKey, shift, altGr);
}

int GetLock(UINT virtualKey)
{
    return virtualKey == VK_CAPITAL ? KMOD_CAPS : virtualKey == VK_NUMLOCK ? KMOD_NUM : KMOD_NONE;
}

bool SdlDesktop::IsToggled(UINT virtualKey) const
{
    return SDL_GetModState() & GetLock(virtualKey);
}

void SdlDesktop::Toggle(UINT virtualKey)
{
    SDL_SetModState(static_cast<SDL_Keymod>(SDL_GetModState() ^ GetLock(virtualKey)));
}

UINT SdlDesktop::GetVirtualKey(UINT scanCode) const
{
    return mKeymap.GetVirtualKey(scanCode, /*extended=*/false);
}

// The answer takes some questions to the X server, and callers ask for it at every turn.
std::vector<Desktop::Screen> SdlDesktop::GetScreens() const
{
    if (!mScreens.empty() && Ticks() - mScreensRead < kScreensKept)
        return mScreens;
    mScreensRead = Ticks();
    return mScreens = ReadScreens(mDisplay);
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
        SDL_CloseAudioDevice(std::exchange(mSound, 0));
        return true;
    }
    SDL_AudioSpec format;
    Uint8* samples;
    Uint32 size;
    if (mSound || SDL_InitSubSystem(SDL_INIT_AUDIO)
        || !SDL_LoadWAV(ToUtf8(path).c_str(), &format, &samples, &size))
        return false;
    mSound = SDL_OpenAudioDevice(nullptr, 0, &format, nullptr, 0);
    SDL_QueueAudio(mSound, samples, size);
    SDL_FreeWAV(samples);
    // The last of the sound is on its way when this is all that is left.
    std::vector<Uint8> const silence(
        format.samples * format.channels * SDL_AUDIO_BITSIZE(format.format) / 8, format.silence);
    SDL_QueueAudio(mSound, silence.data(), static_cast<Uint32>(silence.size()));
    SDL_PauseAudioDevice(mSound, 0);
    Stir();
    return mSound;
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
    static auto* const show =
        LoadFunction<decltype(ShowInFileBrowser)>("libplatform_browser.so", "ShowInFileBrowser");
    if (show)
        show(text);
    return show;
}

DWORD SdlDesktop::Ticks() const
{
    return static_cast<DWORD>(Counter() / 1'000'000);
}

long long SdlDesktop::Counter() const
{
    return std::chrono::nanoseconds(Clock::now().time_since_epoch()).count();
}

void SdlDesktop::Wait(int milliseconds)
{
    if (!mEvents.empty() || XPending(mDisplay) > 0 || mInputMethod.Listen())
        return;
    for (int const limit : {mSettling ? kSettlingTime : -1, mDrops->GetWait()}) {
        if (limit >= 0 && (milliseconds < 0 || milliseconds > limit))
            milliseconds = limit;
    }
    constexpr int kNone = -1;
    pollfd sources[] = {{ConnectionNumber(mDisplay), POLLIN, 0}, {mWaker, POLLIN, 0},
        {mClipboard->GetConnection(), POLLIN, 0}, {mDrops->GetConnection(), POLLIN, 0},
        {mDragOut ? mDragOut->GetConnection() : kNone, POLLIN, 0},
        {mInputMethod.GetConnection(), POLLIN, 0}};
    mReaders.Wait(sources, std::size(sources), milliseconds);
    if (sources[1].revents) {
        std::uint64_t count;
        [[maybe_unused]] auto const size = read(mWaker, &count, sizeof count);
    }
}

// More may come of this than an event tells.
void SdlDesktop::Stir()
{
    mSettling = true;
    mStirred = Ticks();
}

void SdlDesktop::Settle()
{
    mSettling = false;
    SDL_PumpEvents();
    for (auto& [surface, sheet] : mSheets)
        ReportPlace(surface, sheet);
    ReportFocus();
    mInputMethod.Rest();
    // An open device keeps a thread busy.
    if (mSound && SDL_GetQueuedAudioSize(mSound) == 0)
        SDL_CloseAudioDevice(std::exchange(mSound, 0));
    if (mSound)
        Stir();
}

void SdlDesktop::Wake()
{
    std::uint64_t const one = 1;
    [[maybe_unused]] auto const size = write(mWaker, &one, sizeof one);
}

bool SdlDesktop::Poll(Event& event)
{
    if (mEvents.empty()) {
        mClipboard->Serve();
        if (mDragOut)
            mDragOut->Serve();
        mReaders.Serve();
        if (mSettling && !IsSettling(mStirred))
            Settle();
        SDL_Event raw;
        while (SDL_PollEvent(&raw)) {
            Stir();
            Translate(raw);
        }
        mInputMethod.Listen();
        ReportKeys();
        ReportDrops();
        ReportDraft();
        ReportFocus();
        KeepGrab();
    }
    if (mEvents.empty())
        return false;
    event = std::move(mEvents.front());
    mEvents.pop_front();
    return true;
}

Desktop::Event& SdlDesktop::Push(Event::Type type, Surface surface)
{
    auto& event = mEvents.emplace_back();
    event.type = type;
    event.surface = surface;
    event.time = Ticks();
    event.position = mPointer;
    return event;
}

POINT SdlDesktop::ToScreen(SDL_Window* window, int x, int y) const
{
    POINT origin = {};
    SDL_GetWindowPosition(window, &origin.x, &origin.y);
    return origin + POINT{x, y};
}

void SdlDesktop::Translate(SDL_Event const& event)
{
    switch (event.type) {
    case SDL_MOUSEMOTION:
        if (!event.motion.state && !mGrab) {
            mPointer = ToScreen(
                SDL_GetWindowFromID(event.motion.windowID), event.motion.x, event.motion.y);
            Push(Event::Type::PointerMove, event.motion.windowID);
        }
        break;
    case SDL_SYSWMEVENT:
        TranslateRaw(event.syswm.msg->msg.x11.event);
        break;
    case SDL_MOUSEWHEEL: {
        auto& made = Push(Event::Type::Wheel, event.wheel.windowID);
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
    case SDL_KEYMAPCHANGED:
        mKeymap.Read(mDisplay);
        break;
    case SDL_WINDOWEVENT:
        TranslateWindowEvent(event.window);
        break;
    }
}

void SdlDesktop::TranslateWindowEvent(SDL_WindowEvent const& event)
{
    auto const found = mSheets.find(event.windowID);
    if (found == mSheets.end())
        return;
    auto& [surface, sheet] = *found;
    switch (event.event) {
    case SDL_WINDOWEVENT_EXPOSED:
    case SDL_WINDOWEVENT_SIZE_CHANGED:
        Push(Event::Type::Exposed, surface);
        break;
    case SDL_WINDOWEVENT_CLOSE:
        Push(Event::Type::CloseWished, surface);
        break;
    case SDL_WINDOWEVENT_LEAVE:
        if (!mGrab)
            Push(Event::Type::PointerLeft, surface);
        break;
    case SDL_WINDOWEVENT_MINIMIZED:
        Push(Event::Type::Minimised, surface);
        break;
    case SDL_WINDOWEVENT_RESTORED:
        Push(Event::Type::Restored, surface);
        break;
    }
    ReportPlace(surface, sheet);
}

void SdlDesktop::TranslateRaw(XEvent const& event)
{
    switch (event.type) {
    case MotionNotify:
        // While a button is down the window itself may follow the pointer. SDL then leaves out
        // moves that change nothing in the window.
        mPointer = {event.xmotion.x_root, event.xmotion.y_root};
        ReportButtons(mHeldButtons & event.xmotion.state);
        Push(Event::Type::PointerMove, 0);
        break;
    case ButtonPress:
        if (!mFocus)
            CatchUpWithKeys();
        mPointer = {event.xbutton.x_root, event.xbutton.y_root};
        ReportButtons(mHeldButtons & event.xbutton.state);
        ReportButtons(mHeldButtons | GetButtonMask(event.xbutton.button));
        break;
    case ButtonRelease:
        mPointer = {event.xbutton.x_root, event.xbutton.y_root};
        ReportButtons(mHeldButtons & ~GetButtonMask(event.xbutton.button));
        break;
    case KeyPress:
    case KeyRelease:
        if (mReaders.TakeKey(event.xkey))
            break;
        mInputMethod.Take(event.xkey);
        ReportKeys();
        break;
    case FocusIn:
        if (FindSurface(event.xfocus.window)) // or it has gone meanwhile
            mInputMethod.Enter(event.xfocus.window);
        CatchUpWithKeys();
        break;
    case FocusOut:
        if (event.xfocus.mode == NotifyGrab) // the window manager has the keys for a moment
            break;
        ReportDraft();
        Push(Event::Type::DraftEnd, 0);
        mInputMethod.Leave(event.xfocus.window);
        break;
    }
}

// SDL ends the grab of a held button when the pointer comes back into the window. Buttons that are
// let go outside after that show only in what X tells next.
void SdlDesktop::ReportButtons(unsigned held)
{
    constexpr unsigned kMasks[] = {Button1Mask, Button3Mask, Button2Mask}; // as events count them
    unsigned const changed = std::exchange(mHeldButtons, held) ^ held;
    for (int button = 0; button < 3; ++button) {
        if (!(changed & kMasks[button]))
            continue;
        auto& event = Push(Event::Type::Button, 0);
        event.button = button;
        event.down = (held & kMasks[button]) != 0;
    }
}

void SdlDesktop::ReportKeys()
{
    while (auto const key = mInputMethod.GiveBack()) {
        if (key->event.type != KeyRelease)
            ReportPress(*key);
        else if (mHeldKeys[key->event.keycode])
            PushKey(key->event.keycode, /*down=*/false);
    }
}

// The layer itself makes a key's characters. Any other text comes from an input method or a dead
// key before, which then had the key for itself.
void SdlDesktop::ReportPress(InputMethod::Key const& key)
{
    auto const& [event, text] = key;
    if (!event.keycode) {
        PushText(text);
        return;
    }
    mKeymap.UseLayout(mDisplay, XkbGroupForCoreState(event.state));
    auto const place = mKeymap.GetPlace(event.keycode);
    bool const isCommand = event.state & (ControlMask | Mod1Mask | Mod4Mask);
    bool const altGr = mKeymap.HasAltGr() && (event.state & Mod5Mask);
    bool const isOther = !text.empty() && !isCommand
        && !mKeymap.Gives(mKeymap.GetVirtualKey(place.scanCode, place.extended), altGr, text);
    PushKey(event.keycode, /*down=*/true, isOther ? kProcessedKey : 0);
    if (isOther)
        PushText(text);
}

void SdlDesktop::PushText(std::wstring const& text)
{
    for (auto const character : text)
        Push(Event::Type::Text, 0).text = character;
}

void SdlDesktop::PushKey(UINT keycode, bool down, UINT virtualKey)
{
    bool const repeat = down && mHeldKeys[keycode];
    mHeldKeys[keycode] = down;
    auto const push = [&](UINT key, Keymap::Place place) {
        auto& made = Push(Event::Type::Key, 0);
        made.virtualKey = key;
        made.scanCode = place.scanCode;
        made.extended = place.extended;
        made.down = down;
        made.repeat = repeat;
    };
    auto const place = mKeymap.GetPlace(keycode);
    auto const key = mKeymap.GetVirtualKey(place.scanCode, place.extended);
    if (key == VK_MENU && place.extended && mKeymap.HasAltGr())
        push(VK_CONTROL, kLeftCtrl); // AltGr is Ctrl and the right Alt together
    push(virtualKey ? virtualKey : key, place);
}

// Keys may have been pressed or let go while another program had the keyboard. Of those only the
// ones count that change the meaning of a click.
void SdlDesktop::CatchUpWithKeys()
{
    char bits[32];
    XQueryKeymap(mDisplay, bits);
    for (UINT keycode = 0; keycode < mHeldKeys.size(); ++keycode) {
        bool const isDown = bits[keycode / 8] >> keycode % 8 & 1;
        auto const [scanCode, extended] = mKeymap.GetPlace(keycode);
        auto const key = mKeymap.GetVirtualKey(scanCode, extended);
        if (isDown != mHeldKeys[keycode] && (!isDown || key == VK_SHIFT || key == VK_CONTROL))
            PushKey(keycode, isDown);
    }
}

void SdlDesktop::TranslateTouch(SDL_TouchFingerEvent const& event, Event::TouchPhase phase)
{
    auto const found = mSheets.find(event.windowID);
    if (found == mSheets.end())
        return;
    int width, height;
    SDL_GetWindowSize(found->second.window, &width, &height);
    auto& made = Push(Event::Type::Touch, event.windowID);
    made.position = ToScreen(found->second.window, static_cast<int>(event.x * float(width)),
        static_cast<int>(event.y * float(height)));
    made.touchId = static_cast<DWORD>(event.fingerId);
    made.phase = phase;
}

void SdlDesktop::ReportDraft()
{
    if (auto const draft = mInputMethod.TakeDraft())
        Push(Event::Type::Draft, 0).text = *draft;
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
        auto& made = Push(type, /*surface=*/0);
        made.position = step->position;
        made.text = step->data;
    }
}

// What the desktop makes of a wish shows once it has settled.
void SdlDesktop::ReportFocus()
{
    auto* const window = SDL_GetKeyboardFocus();
    auto const surface = window ? SDL_GetWindowID(window) : 0;
    if (surface == mFocus || (surface && surface == mFocusHolder) || IsSettling(mFocusWished))
        return;
    mFocus = surface;
    mFocusHolder = 0;
    if (!surface)
        mHeldKeys.reset(); // others hear when they are let go
    Push(surface ? Event::Type::FocusGained : Event::Type::FocusLost, surface);
}

void SdlDesktop::ReportPlace(Surface surface, Sheet& sheet)
{
    auto const flags = SDL_GetWindowFlags(sheet.window);
    if (!(flags & SDL_WINDOW_SHOWN) || (flags & SDL_WINDOW_MINIMIZED) || IsSettling(sheet.placed))
        return;
    SIZE size;
    SDL_GetWindowSize(sheet.window, &size.cx, &size.cy);
    auto const bounds = MakeRect(ToScreen(sheet.window, 0, 0), size);
    bool const maximised = flags & SDL_WINDOW_MAXIMIZED;
    if (AreSame(bounds, sheet.bounds) && maximised == sheet.maximised)
        return;
    sheet.bounds = bounds;
    sheet.maximised = maximised;
    auto& made = Push(Event::Type::Moved, surface);
    made.bounds = bounds;
    made.maximised = maximised;
}

// Of the raw events of X only those of keys, pointer and focus are of use.
int IsWanted(void*, SDL_Event* event)
{
    return event->type != SDL_SYSWMEVENT || event->syswm.msg->msg.x11.event.type <= FocusOut;
}

// SDL would open an input method of its own, and two of them take the keys from each other.
bool InitWithoutInputMethod()
{
    constexpr char const* kVariable = "XMODIFIERS";
    auto const* const value = std::getenv(kVariable);
    std::string const before = value ? value : "";
    setenv(kVariable, "@im=nobody", /*overwrite=*/true);
    bool const succeeded = SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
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
        {SDL_HINT_MOUSE_AUTO_CAPTURE, "0"},
        {SDL_HINT_TOUCH_MOUSE_EVENTS, "0"},
    };
    for (auto const& hint : hints)
        SDL_SetHintWithPriority(hint.name, hint.value, SDL_HINT_OVERRIDE); // users set some, too
    SDL_SetMainReady();
    if (!InitWithoutInputMethod())
        return nullptr;

    // Never shown; keeps the connection
    auto* const keeper = SDL_CreateWindow("", 0, 0, 1, 1, SDL_WINDOW_HIDDEN);
    SDL_SysWMinfo info;
    SDL_VERSION(&info.version);
    if (!keeper || !SDL_GetWindowWMInfo(keeper, &info))
        return nullptr;
    auto* const display = info.info.x11.display;
    auto clipboard = OpenXClipboard(DisplayString(display));
    auto drops = OpenXDrops(display);
    if (!clipboard || !drops)
        return nullptr;
    SDL_EventState(SDL_SYSWMEVENT, SDL_ENABLE);
    for (auto const type : {SDL_KEYDOWN, SDL_KEYUP, SDL_TEXTINPUT, SDL_TEXTEDITING,
             SDL_MOUSEBUTTONDOWN, SDL_MOUSEBUTTONUP})
        SDL_EventState(type, SDL_IGNORE); // keys and buttons are taken from X
    SDL_SetEventFilter(IsWanted, nullptr);
    return new SdlDesktop(display, std::move(clipboard), std::move(drops));
}

} // namespace platform
