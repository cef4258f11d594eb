#include "platform/desktop/headless.h"

#include "platform/base/rects.h"
#include "platform/desktop/keymap.h"

#include <algorithm>
#include <chrono>
#include <cstdio>

namespace platform {
namespace {

using Clock = std::chrono::steady_clock;

constexpr long long kMicrosecond = 1000;
constexpr long long kMillisecond = 1000 * kMicrosecond;
constexpr auto kGlance = std::chrono::milliseconds(1);

} // namespace

void HeadlessDesktop::HoldClock()
{
    if (!mHeldTime)
        mHeldTime = 3'600'000 * kMillisecond; // callers subtract from it without a second thought
    // How often it was looked at before makes no difference from here on.
    mHeldTime = (mHeldTime / kMillisecond + 1) * kMillisecond;
}

void HeadlessDesktop::AdvanceClock(int milliseconds)
{
    mHeldTime += milliseconds * kMillisecond;
}

Desktop::Surface HeadlessDesktop::Create(SurfaceOptions const& options)
{
    if (!mHeldTime && !mLastSurface)
        std::fputs("There is no display. Windows only exist in memory.\n", stderr);
    auto& sheet = sheets[++mLastSurface];
    sheet.bounds = options.bounds;
    sheet.opaque = !options.perPixelAlpha;
    return mLastSurface;
}

void HeadlessDesktop::Destroy(Surface surface)
{
    sheets.erase(surface);
}

void HeadlessDesktop::Present(
    Surface surface, Pixels const& pixels, RECT const* changed, std::size_t count)
{
    auto& sheet = sheets.at(surface);
    RECT const whole = {0, 0, pixels.width, pixels.height};
    if (sheet.width != pixels.width || sheet.height != pixels.height) {
        sheet.width = pixels.width;
        sheet.height = pixels.height;
        sheet.pixels.assign(std::size_t(pixels.width) * std::size_t(pixels.height), 0);
        changed = &whole;
        count = 1;
    }
    for (auto const* rect = changed; rect != changed + count; ++rect) {
        auto const part = Intersect(*rect, whole);
        if (IsEmpty(part))
            continue;
        for (int y = part.top; y < part.bottom; ++y) {
            auto const* const row = reinterpret_cast<std::uint32_t const*>(
                static_cast<char const*>(pixels.bytes) + std::ptrdiff_t(y) * pixels.stride);
            std::copy(row + part.left, row + part.right,
                sheet.pixels.begin() + std::ptrdiff_t(y) * pixels.width + part.left);
        }
    }
}

void HeadlessDesktop::MovePointer(POINT position)
{
    Event event;
    event.type = Event::Type::PointerMove;
    event.time = Ticks();
    event.position = scene.pointer = position;
    scene.input.push_back(event);
}

Keymap& HeadlessDesktop::GetKeymap()
{
    static Keymap keymap;
    if (keymap.GetKeys().empty()) // that takes its time, and many programs see no key
        keymap.Use(/*keymap=*/nullptr, /*layout=*/0);
    return keymap;
}

bool HeadlessDesktop::PlaySoundFile(std::wstring const& path)
{
    scene.sounds.push_back(path);
    return true;
}

bool HeadlessDesktop::OpenAddress(std::wstring const& address)
{
    scene.openedAddresses.push_back(address);
    return true;
}

long long HeadlessDesktop::Counter() const
{
    if (mHeldTime)
        return mHeldTime += kMicrosecond;
    return std::chrono::nanoseconds(Clock::now().time_since_epoch()).count();
}

DWORD HeadlessDesktop::Ticks() const
{
    return DWORD(Counter() / kMillisecond);
}

void HeadlessDesktop::Sleep(DWORD milliseconds)
{
    if (mHeldTime)
        AdvanceClock(static_cast<int>(milliseconds));
    else
        Desktop::Sleep(milliseconds);
}

void HeadlessDesktop::Wait(int milliseconds)
{
    if (!scene.input.empty() || (scene.beforeWaiting && scene.beforeWaiting()))
        return;

    std::unique_lock lock(mMutex);
    auto const woken = [this] { return mWoken; };
    if (mHeldTime) {
        // Other threads get a moment to answer; then the time is over at once.
        if (!mWaker.wait_for(lock, kGlance, woken) && milliseconds > 0)
            AdvanceClock(milliseconds);
    } else if (milliseconds < 0) {
        mWaker.wait(lock, woken);
    } else {
        mWaker.wait_for(lock, std::chrono::milliseconds(milliseconds), woken);
    }
    mWoken = false;
}

void HeadlessDesktop::Wake()
{
    std::lock_guard const lock(mMutex);
    mWoken = true;
    mWaker.notify_one();
}

bool HeadlessDesktop::Poll(Event& event)
{
    if (scene.input.empty())
        return false;
    event = std::move(scene.input.front());
    scene.input.pop_front();
    return true;
}

} // namespace platform
