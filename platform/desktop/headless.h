#pragma once

#include "zylui/platform/desktop/desktop.h"

#include <algorithm>
#include <atomic>
#include <condition_variable>
#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <mutex>

namespace platform {

// What was copied last, be it here or, as a test has it, in another program.
class HeadlessClipboard : public Clipboard {
public:
    using Clipboard::Offer;
    void Offer(std::vector<Form> const& forms, Source source) override
    {
        mForms = forms;
        mSource = std::move(source);
        mIsOurs = true;
    }
    void MoveOutside() { mIsOurs = false; } // as if another program had copied it

    bool IsOurs() override { return mIsOurs; }
    bool Has(Form form) override { return std::count(mForms.begin(), mForms.end(), form) > 0; }
    std::optional<std::string> Get(Form form) override
    {
        return Has(form) ? std::optional(mSource(form)) : std::nullopt;
    }

private:
    std::vector<Form> mForms;
    Source mSource;
    bool mIsOurs = false;
};

// A desktop in plain memory. A program without a display server lives on it in real time; a test
// lays it out, moves its clock and makes its input through TestDesk.
class HeadlessDesktop : public Desktop {
public:
    struct Sheet {
        RECT bounds = {}; // on the screen
        bool opaque = true;
        int width = 0, height = 0;
        std::vector<std::uint32_t> pixels; // as presented
    };

    std::map<Surface, Sheet> sheets;

    struct Scene {
        std::vector<Screen> screens = {
            {{0, 0, 1920, 1080}, {0, 0, 1920, 1040}, /*primary=*/true, L"DISPLAY1"}};
        int resolution = kOrdinaryResolution;
        bool touchScreen = false;
        std::deque<Event> input;
        POINT pointer = {};
        HeadlessClipboard clipboard;
        int beeps = 0;
        std::vector<std::wstring> sounds;
        std::vector<std::wstring> openedAddresses;
        bool hasInputMethod = false;
        std::optional<POINT> writingPlace; // as an input method hears of it
        // Asked whenever the program would wait; true when there is something to do by now.
        std::function<bool()> beforeWaiting;
    } scene;

    // Stops the clock. From here on it only moves when told to, but for a microsecond at each look
    // at it, since some callers wait for it in a loop.
    void HoldClock();
    void AdvanceClock(int milliseconds);

    Surface Create(SurfaceOptions const& options) override;
    void Destroy(Surface surface) override;
    void Show(Surface, bool) override { }
    void Hide(Surface) override { }
    void Place(Surface surface, RECT const& bounds) override { sheets.at(surface).bounds = bounds; }
    void Fill(Surface surface, RECT const& screens) override { Place(surface, screens); }
    Placement GetPlacement(Surface surface) const override
    {
        auto const& bounds = sheets.at(surface).bounds;
        return {bounds, bounds, /*maximised=*/false};
    }
    bool LetDrag(Surface, int, POINT) override { return false; }
    void SetLimits(Surface, SIZE, SIZE) override { }
    void Raise(Surface) override { }
    void SetOwner(Surface, Surface) override { }
    void SetModal(Surface, bool) override { }
    void SetTopmost(Surface, bool) override { }
    void SetTitle(Surface, std::wstring const&) override { }
    void SetOpacity(Surface, float) override { }
    void SetClickThrough(Surface, bool) override { }
    void Minimise(Surface) override { }
    void Restore(Surface) override { }
    void Maximise(Surface, bool) override { }
    void Focus(Surface) override { }
    void ExpectFocus(Surface) override { }
    bool HasFocus(Surface) const override { return true; }
    void Present(Surface, Pixels const&, RECT const* changed, std::size_t count) override;

    void GrabPointer(bool) override { }
    void MovePointer(POINT position) override;
    POINT GetPointer() const override { return scene.pointer; }
    bool IsOverSurface(POINT) const override { return true; }
    void SetCursor(Pixels const&, POINT) override { }
    void SetStockCursor(UINT) override { }
    Keymap& GetKeymap() override;
    bool HasInputMethod() const override { return scene.hasInputMethod; }
    void DiscardDraft() override { }
    void SetWritingPlace(std::optional<POINT> place) override { scene.writingPlace = place; }

    std::vector<Screen> GetScreens() const override { return scene.screens; }
    int GetResolution() const override { return scene.resolution; }
    UINT GetDoubleClickTime() const override { return kOrdinaryDoubleClickTime; }
    bool HasTouchScreen() const override { return scene.touchScreen; }
    Clipboard& GetClipboard() override { return scene.clipboard; }
    DragOut* GetDragOut() override { return nullptr; }
    void AnswerDrag(bool) override { }
    bool PlaySoundFile(std::wstring const& path) override;
    void Beep() override { ++scene.beeps; }
    bool OpenAddress(std::wstring const& address) override;

    DWORD Ticks() const override;
    long long Counter() const override;
    void Sleep(DWORD milliseconds) override;

    void Wait(int milliseconds) override;
    void Wake() override;
    bool Poll(Event& event) override;

private:
    Surface mLastSurface = 0;
    mutable std::atomic<long long> mHeldTime{0}; // nanoseconds; 0 while the clock runs
    std::mutex mMutex;
    std::condition_variable mWaker;
    bool mWoken = false;
};

} // namespace platform
