// Messages: posted from any thread, made from the user's input, or made when nothing else waits.

#include "platform/desktop/keymap.h"
#include "platform/user/window_internal.h"
#include "zylui/platform/kernel/kernel.h"

#include <algorithm>
#include <atomic>
#include <deque>
#include <mutex>
#include <optional>
#include <utility>

namespace platform {
namespace {

struct Posted {
    std::mutex mutex;
    std::deque<MSG> messages;
};

Posted& GetPosted()
{
    static auto& posted = *new Posted;
    return posted;
}

std::deque<Desktop::Event>& GetInput()
{
    static auto& input = *new std::deque<Desktop::Event>;
    return input;
}

Desktop::Event lastInput;

std::atomic<DWORD> interfaceThread{0}; // none while there is no window

struct Quit {
    DWORD thread;
    int exitCode;
};
std::optional<Quit> quit; // a waiting WM_QUIT, which ends no loop of another thread
DWORD lastTime = 0;
unsigned turns = 0;
std::optional<DWORD> movedSince; // the pointer, while windows and timers had no turn
ULONG_PTR lastExtraInfo = 0;

MSG MakeMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam)
{
    return {window, message, wParam, lParam, Desktop::Get().Ticks(), {}};
}

bool FindPosted(MessageFilter const& filter, bool remove, MSG& message)
{
    auto& posted = GetPosted();
    std::lock_guard const lock(posted.mutex);
    auto& messages = posted.messages;
    auto const found = std::find_if(messages.begin(), messages.end(),
        [&](MSG const& waiting) { return filter.Accepts(waiting); });
    if (found == messages.end())
        return false;
    message = *found;
    if (remove) {
        messages.erase(found);
        lastExtraInfo = 0;
    }
    return true;
}

bool IsOfPointer(Desktop::Event const& event)
{
    using Type = Desktop::Event::Type;
    return event.type == Type::PointerMove || event.type == Type::PointerLeft
        || event.type == Type::Button || event.type == Type::Wheel;
}

bool IsOfKeyboard(Desktop::Event const& event)
{
    using Type = Desktop::Event::Type;
    return event.type == Type::Key || event.type == Type::Text || event.type == Type::Draft;
}

MSG FindReceiver(Desktop::Event const& event)
{
    if (IsOfPointer(event))
        return AddressPointer(event);
    return IsOfKeyboard(event) ? AddressKey(event) : MSG{};
}

// With all that an event entails. False when nothing is left for a window procedure to read.
bool Deliver(Desktop::Event const& event, MSG& message)
{
    lastTime = event.time; // also for what windows hear before the message itself
    NoteTakenInput(event);
    if (IsOfPointer(event))
        return DeliverPointer(event, message);
    if (!IsOfKeyboard(event))
        HandleDesktopEvent(event);
    return message.hwnd;
}

// They stay in their places, since somebody may be looking through the input.
void EndRepeats(Desktop::Event const& release)
{
    for (auto& event : GetInput()) {
        if (event.repeat && event.keyId == release.keyId
            && IsRepeatedInVain(event.time, release.time))
            event.type = Desktop::Event::Type::Nothing;
    }
}

// Input that is taken out has its effect here, with all that it entails, such as a whole drag of a
// frame.
bool FindInput(MessageFilter const& filter, bool remove, MSG& message)
{
    auto& input = GetInput();
    for (std::size_t place = 0; place < input.size();) {
        auto const event = input[place];
        message = FindReceiver(event);
        // What goes to nobody yet may go to whoever takes the mouse by the input before it. What
        // the frame takes keeps nobody waiting who only looks whether there is a message.
        bool const isLeft = message.hwnd
            ? !filter.Accepts(message) || (!remove && !filter.first && IsOverFrame(message))
            : place > 0 && (IsOfPointer(event) || IsOfKeyboard(event));
        if (isLeft) {
            ++place;
            continue;
        }
        if (message.hwnd && !remove)
            return true;
        input.erase(input.begin() + static_cast<std::ptrdiff_t>(place));
        if (event.type == Desktop::Event::Type::PointerMove && !movedSince)
            movedSince = Desktop::Get().Ticks();
        if (Deliver(event, message)) {
            lastInput = event;
            lastExtraInfo = event.extraInfo;
            return true;
        }
        place = 0; // windows were told, and may have taken input themselves
    }
    return false;
}

bool FindQuit(bool remove, MSG& message)
{
    if (!quit || quit->thread != GetCurrentThreadId())
        return false;
    message = MakeMessage(nullptr, WM_QUIT, static_cast<WPARAM>(quit->exitCode), 0);
    if (remove)
        quit.reset();
    return true;
}

// As often as eyes need it
constexpr DWORD kPictureTime = 40;

// Windows that paint themselves anew all the time leave the timers their turn.
bool FindPaintOrTick(MessageFilter const& filter, bool remove, MSG& message)
{
    static bool painted = false;
    if (painted && FindTick(filter, remove, message)) {
        painted = !remove;
        return true;
    }
    bool const paints = FindPaint(filter, message);
    if (remove) {
        painted = paints;
        movedSince.reset();
    }
    return paints || FindTick(filter, remove, message);
}

// Moves that take long to handle never end while people move the mouse. Whatever else they do comes
// first all the same.
bool AreOthersHeldUp()
{
    auto const& input = GetInput();
    return movedSince && Desktop::Get().Ticks() - *movedSince >= kPictureTime && input.size() == 1
        && input.front().type == Desktop::Event::Type::PointerMove;
}

bool FindMade(MessageFilter const& filter, bool remove, MSG& message)
{
    bool const takesAll = !filter.window && !filter.first && !filter.last;
    FetchInput(takesAll);
    return (AreOthersHeldUp() && FindPaintOrTick(filter, remove, message))
        || FindInput(filter, remove, message);
}

// The picture is complete when nothing waits. Some programs always have something to do.
bool IsPictureDue(bool isBusy)
{
    static DWORD last = 0;
    if (!isBusy)
        return true;
    auto const now = Desktop::Get().Ticks();
    if (now - last < kPictureTime)
        return false;
    last = now;
    return true;
}

bool FindMessage(MessageFilter const& filter, bool remove, MSG& message)
{
    // Input may end in a posted message rather than in one of its own.
    bool const found = FindPosted(filter, remove, message) || FindMade(filter, remove, message)
        || FindPosted(filter, remove, message) || FindQuit(remove, message)
        || FindPaintOrTick(filter, remove, message);
    if (IsPictureDue(found)) {
        if (GetInput().empty() && (LeadPeopleOn() || NoticeNewTarget()) && !found)
            return FindMessage(filter, remove, message);
        TellLimits();
        Present();
    }
    if (found && remove)
        lastTime = message.time;
    return found;
}

} // namespace

bool MessageFilter::Accepts(MSG const& message) const
{
    if ((first || last) && (message.message < first || message.message > last))
        return false;
    if (!window)
        return true;
    auto const target = FindWindow(message.hwnd);
    return target && IsInside(*target, *window);
}

unsigned CountTurns()
{
    return turns;
}

DWORD GetInterfaceThread()
{
    return interfaceThread;
}

bool MayMakeWindows()
{
    auto const thread = GetCurrentThreadId();
    DWORD first = 0;
    return interfaceThread.compare_exchange_strong(first, thread) || first == thread;
}

void LeaveInterfaceThread()
{
    interfaceThread = 0;
}

LRESULT Send(Window& window, UINT message, WPARAM wParam, LPARAM lParam)
{
    auto const keepAlive = window.shared_from_this();
    return window.procedure(window.handle, message, wParam, lParam);
}

void ForgetMessages(HWND window)
{
    auto& posted = GetPosted();
    std::lock_guard const lock(posted.mutex);
    auto& messages = posted.messages;
    messages.erase(std::remove_if(messages.begin(), messages.end(),
                       [&](MSG const& message) { return message.hwnd == window; }),
        messages.end());
}

void FetchInput(bool inStep)
{
    auto const isPressWaiting = [] {
        auto const& input = GetInput();
        return std::any_of(
            input.begin(), input.end(), [](auto const& each) { return each.IsPress(); });
    };
    if (Desktop::Get().HasEnded())
        LeaveDesktop();
    Desktop::Event event;
    for (;;) {
        if (!inStep || !isPressWaiting()) // which may lead people elsewhere
            Desktop::Get().SetWritingPlace(FindWritingPlace());
        if (!Desktop::Get().Poll(event))
            break;
        if (event.type == Desktop::Event::Type::Key && !event.down)
            EndRepeats(event);
        PushInput(std::move(event));
    }
}

void PushInput(Desktop::Event event)
{
    using Type = Desktop::Event::Type;
    auto& input = GetInput();
    // Whoever follows the pointer hears where a button comes up, though the last move was lost.
    static POINT pointer = {};
    if (IsOfPointer(event)) {
        bool const hasMoved = !AreSame(std::exchange(pointer, event.position), event.position);
        if (hasMoved && event.type == Type::Button) {
            auto move = event;
            move.type = Type::PointerMove;
            move.down = false;
            PushInput(move);
        }
    }
    if (!NoteInput(event))
        return;
    if (event.type == Type::PointerMove && !input.empty() && input.back().type == Type::PointerMove)
        input.back() = std::move(event);
    else
        input.push_back(std::move(event));
}

POINT GetPointerTaken()
{
    auto const& input = GetInput();
    return std::any_of(input.begin(), input.end(), IsOfPointer) ? lastInput.position
                                                                : Desktop::Get().GetPointer();
}

int CountFocusChanges()
{
    using Type = Desktop::Event::Type;
    auto const& input = GetInput();
    return static_cast<int>(std::count_if(input.begin(), input.end(), [](auto const& event) {
        return event.type == Type::FocusGained || event.type == Type::FocusLost;
    }));
}

void PutInputBack()
{
    ForgetPress(); // or it would be the second of a double click
    GetInput().push_front(lastInput);
}

bool RunLoop(std::function<bool()> const& goesOn, std::function<bool(MSG const&)> const& handles)
{
    MSG message;
    while (goesOn()) {
        if (!GetMessageW(&message, nullptr, 0, 0)) {
            PostQuitMessage(static_cast<int>(message.wParam));
            return false;
        }
        if (!handles(message)) {
            TranslateMessage(&message);
            DispatchMessageW(&message);
        }
    }
    PostMessageW(nullptr, WM_NULL, 0, 0); // what a loop around waits for may have come meanwhile
    return true;
}

} // namespace platform

using namespace platform;

BOOL GetMessageW(MSG* message, HWND window, UINT first, UINT last)
{
    if (window && !IsWindow(window))
        return -1;
    ++turns;
    MessageFilter const filter = {FindWindow(window), first, last};
    while (!FindMessage(filter, true, *message))
        Desktop::Get().Wait(GetTimerWait(filter));
    return message->message != WM_QUIT;
}

BOOL PeekMessageW(MSG* message, HWND window, UINT first, UINT last, UINT remove)
{
    if (window && !IsWindow(window))
        return FALSE;
    ++turns;
    return FindMessage({FindWindow(window), first, last}, remove & PM_REMOVE, *message);
}

LRESULT DispatchMessageW(MSG const* message)
{
    return SendMessageW(message->hwnd, message->message, message->wParam, message->lParam);
}

LRESULT SendMessageW(HWND handle, UINT message, WPARAM wParam, LPARAM lParam)
{
    auto const window = FindWindow(handle);
    return window ? window->procedure(handle, message, wParam, lParam) : 0;
}

BOOL PostMessageW(HWND window, UINT message, WPARAM wParam, LPARAM lParam)
{
    // Without a window it goes to the loop of the calling thread.
    bool const onInterfaceThread = GetCurrentThreadId() == GetInterfaceThread();
    auto const entry = MakeMessage(window, message, wParam, lParam);
    auto& posted = GetPosted();
    {
        // A window that is gone takes its waiting messages along; none may come in behind them.
        std::lock_guard const lock(posted.mutex);
        if (window ? !IsWindow(window) : !onInterfaceThread)
            return FALSE;
        posted.messages.push_back(entry);
    }
    if (!onInterfaceThread)
        Desktop::Get().Wake();
    return TRUE;
}

void PostQuitMessage(int code)
{
    quit = {GetCurrentThreadId(), code};
}

LONG GetMessageTime()
{
    return static_cast<LONG>(lastTime);
}

LPARAM GetMessageExtraInfo()
{
    return static_cast<LPARAM>(lastExtraInfo);
}
