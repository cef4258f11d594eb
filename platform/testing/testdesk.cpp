#include "zylui/platform/testing/testdesk.h"

#include "platform/desktop/headless.h"
#include "platform/desktop/keymap.h"
#include "platform/user/window_internal.h"

#include <cstdio>
#include <cstdlib>

namespace platform {
namespace {

using Event = Desktop::Event;
using SteadyClock = std::chrono::steady_clock;

constexpr auto kPatience = std::chrono::seconds(20);

HeadlessDesktop& GetHeadlessDesktop()
{
    UseHeadlessDesktop();
    return dynamic_cast<HeadlessDesktop&>(Desktop::Get());
}

} // namespace

bool Screenshot::SavePng(std::string const& path) const
{
    auto* const bytes = reinterpret_cast<unsigned char*>(const_cast<std::uint32_t*>(pixels.data()));
    platform::Pixels const picture(
        cairo_image_surface_create_for_data(bytes, CAIRO_FORMAT_ARGB32, width, height, width * 4));
    return cairo_surface_write_to_png(picture.get(), path.c_str()) == CAIRO_STATUS_SUCCESS;
}

TestDesk::TestDesk()
    : mDesktop(GetHeadlessDesktop())
    , mLastRun(SteadyClock::now())
{
    settings = {};
    mDesktop.HoldClock();
    mDesktop.scene = {};
    mDesktop.scene.beforeWaiting = [this] { return RunStep(); };
    // An earlier desk may have had another program in front, keys locked and something under its
    // pointer.
    SwitchBack();
    Event rest;
    rest.type = Event::Type::PointerMove;
    rest.modifiers = 0;
    Push(rest);
    rest.type = Event::Type::PointerLeft;
    Push(rest);
    ForgetPress();
}

TestDesk::~TestDesk()
{
    while (!mHeldKeys.empty())
        Release(*mHeldKeys.begin());
    settings = {};
    mDesktop.scene.beforeWaiting = nullptr;
}

void TestDesk::SetScreens(std::vector<Desktop::Screen> screens)
{
    mDesktop.scene.screens = std::move(screens);
}

void TestDesk::SetTouchScreen(bool touchScreen)
{
    mDesktop.scene.touchScreen = touchScreen;
}

void TestDesk::Advance(int milliseconds)
{
    if (mInStep)
        return mDesktop.AdvanceClock(milliseconds);
    for (int i = 0; i < milliseconds; ++i) {
        mDesktop.AdvanceClock(1);
        Run();
    }
}

void TestDesk::Run()
{
    if (mInStep)
        return; // the loop that waits takes it
    mLastRun = SteadyClock::now();
    MSG message;
    while (PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE)) {
        if (message.message == WM_QUIT)
            return PostQuitMessage(int(message.wParam)); // for whoever asks for it
        TranslateMessage(&message);
        DispatchMessageW(&message);
    }
}

void TestDesk::Later(std::function<void()> step)
{
    mSteps.push_back(std::move(step));
}

// A loop of the program has nothing to do.
bool TestDesk::RunStep()
{
    if (mSteps.empty()) {
        if (SteadyClock::now() - mLastRun < kPatience)
            return false;
        std::fputs("The program waits for input, and the test has no step left to give.\n", stderr);
        std::abort();
    }
    auto const step = std::move(mSteps.front());
    mSteps.pop_front();
    mLastRun = SteadyClock::now();
    mInStep = true;
    step();
    mInStep = false;
    return true;
}

// The program may answer any of the steps with a loop of its own, which then takes the others.
void TestDesk::Perform(std::vector<std::function<void()>> steps)
{
    if (mInStep) {
        for (auto const& step : steps)
            step();
        return;
    }
    auto const left = mSteps.size();
    mSteps.insert(mSteps.begin(), steps.begin(), steps.end());
    while (mSteps.size() > left) {
        RunStep();
        Run();
    }
}

void TestDesk::Push(Event event)
{
    event.time = mDesktop.Ticks();
    if (event.type != Event::Type::Touch)
        event.position = mDesktop.scene.pointer;
    mDesktop.scene.input.push_back(std::move(event));
    Run();
}

void TestDesk::MoveTo(POINT position)
{
    mDesktop.MovePointer(position);
    Run();
}

void TestDesk::Click(POINT position, int times, int button)
{
    // Two calls are two clicks, however little the test lets happen in between.
    if (mDesktop.Ticks() - mLastClick <= GetDoubleClickTime())
        Advance(int(GetDoubleClickTime()) + 1);
    MoveTo(position);
    for (int i = 0; i < times; ++i)
        Press(button);
    mLastClick = mDesktop.Ticks();
}

void TestDesk::Drag(POINT from, POINT to)
{
    MoveTo(from);
    Perform({
        [=] { Hold(VK_LBUTTON); },
        [=] {
            MoveTo({(from.x + to.x) / 2, (from.y + to.y) / 2});
        },
        [=] { MoveTo(to); },
        [=] { Release(VK_LBUTTON); },
    });
}

void TestDesk::Wheel(int up, int right)
{
    Event event;
    event.type = Event::Type::Wheel;
    event.wheelX = right * 120;
    event.wheelY = up * 120;
    Push(event);
}

void TestDesk::Touch(Event::TouchPhase phase, POINT position, DWORD finger)
{
    Event event;
    event.type = Event::Type::Touch;
    event.phase = phase;
    event.position = position;
    event.touchId = finger;
    Push(event);
}

void TestDesk::Gesture(HWND window, GESTUREINFO const& gesture)
{
    PostGesture(window, gesture);
    Run();
}

void TestDesk::Hold(int key)
{
    mHeldKeys.insert(key);
    Turn(key, /*down=*/true);
}

void TestDesk::Release(int key)
{
    mHeldKeys.erase(key);
    Turn(key, /*down=*/false);
}

void TestDesk::Turn(int key, bool down)
{
    Event event;
    event.type = key <= VK_MBUTTON ? Event::Type::Button : Event::Type::Key;
    event.down = down;
    event.keyId = UINT(key);
    event.extended = key == VK_RMENU;
    event.virtualKey = UINT(event.extended ? VK_MENU : key);
    mDesktop.GetKeymap().CompleteFromProgram(event); // where it lies, on which Num Lock may act
    Push(std::move(event));
}

void TestDesk::Press(int key, std::initializer_list<int> heldKeys)
{
    for (int const held : heldKeys)
        Hold(held);
    Perform({[=] { Hold(key); }, [=] { Release(key); }});
    for (int const held : heldKeys)
        Release(held);
}

void TestDesk::Type(std::wstring const& text)
{
    for (auto const character : text) {
        SHORT const key = VkKeyScanW(character);
        if (key == -1) {
            Event event;
            event.type = Event::Type::Text;
            event.text = character;
            Push(event);
        } else if (HIBYTE(key)) {
            Press(LOBYTE(key), {VK_SHIFT});
        } else {
            Press(LOBYTE(key));
        }
    }
}

void TestDesk::SwitchAway()
{
    Event event;
    event.type = Event::Type::FocusLost;
    Push(event);
}

void TestDesk::SwitchBack()
{
    Event event;
    event.type = Event::Type::FocusGained;
    Push(event);
}

void TestDesk::SetClipboardText(std::optional<std::wstring> const& text)
{
    auto& clipboard = mDesktop.scene.clipboard;
    clipboard.Offer(text ? [=] { return *text; } : Clipboard::TextSource());
    clipboard.MoveOutside();
}

std::wstring TestDesk::GetClipboardText() const
{
    return mDesktop.scene.clipboard.GetText().value_or(L"");
}

Screenshot TestDesk::GetScreenshot(HWND window)
{
    Run();
    auto const record = FindWindow(window);
    auto const found = mDesktop.sheets.find(record ? record->surface : 0);
    if (found == mDesktop.sheets.end())
        return {};
    auto const& sheet = found->second;
    Screenshot shot = {sheet.width, sheet.height, sheet.pixels};
    if (sheet.opaque)
        for (auto& pixel : shot.pixels)
            pixel |= 0xFF000000;
    return shot;
}

int TestDesk::GetBeeps() const
{
    return mDesktop.scene.beeps;
}

std::vector<std::wstring> const& TestDesk::GetSounds() const
{
    return mDesktop.scene.sounds;
}

} // namespace platform
