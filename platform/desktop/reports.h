#pragma once

#include "zylui/platform/desktop/desktop.h"

#include <algorithm>
#include <chrono>
#include <deque>
#include <optional>
#include <string>

namespace platform {

using Clock = std::chrono::steady_clock;

// So long a window manager may need until a window stands where it shall stay, or until the focus
// that one window of a program has left is at the next.
constexpr std::chrono::milliseconds kSettlingTime(250);

inline bool IsSettling(Clock::time_point since)
{
    return Clock::now() - since < kSettlingTime;
}

inline DWORD GetTicks()
{
    using Milliseconds = std::chrono::milliseconds;
    auto const time = Clock::now().time_since_epoch();
    return static_cast<DWORD>(std::chrono::duration_cast<Milliseconds>(time).count());
}

// Tells by our clock when the X server made an event. On one machine both go by the same clock.
// That of another machine runs apart, and may stand still while this one goes on.
class ServerClock {
public:
    // No event has come until now that wasn't read.
    void NoteRest(DWORD now) { mRested = now; }

    DWORD ToOurs(DWORD made, DWORD now)
    {
        constexpr DWORD kOnTheWay = 1000; // at most

        auto const age = now - made - mAhead;
        auto const sinceRest = now - mRested;
        if (static_cast<int>(age) < 0)
            mAhead += age; // nothing is read before it was made
        else if (age > sinceRest + kOnTheWay)
            mAhead += age - sinceRest;
        return made + mAhead;
    }

private:
    DWORD mAhead = 0; // by how much ours is
    DWORD mRested = GetTicks();
};

// What the parts of the desktop tell the layer, in its order.
class Reports {
public:
    using Event = Desktop::Event;

    Event& Push(Event::Type type, Desktop::Surface surface = 0)
    {
        Event event;
        event.type = type;
        event.surface = surface;
        event.modifiers = modifiers;
        return Push(std::move(event));
    }
    Event& Push(Event event)
    {
        event.time = mTime.value_or(GetTicks());
        event.position = pointer;
        return mEvents.emplace_back(std::move(event));
    }
    void PushText(std::wstring const& text)
    {
        for (auto const character : text)
            Push(Event::Type::Text).text = character;
    }
    bool IsEmpty() const { return mEvents.empty(); }
    bool HasPress() const
    {
        return std::any_of(
            mEvents.begin(), mEvents.end(), [](Event const& event) { return event.IsPress(); });
    }
    Event Pop()
    {
        auto event = std::move(mEvents.front());
        mEvents.pop_front();
        return event;
    }

    // When people did what is pushed from now on, by the clock of the X server. 0: just now
    void SetTime(unsigned long made)
    {
        mTime = made ? std::optional(mServerClock.ToOurs(static_cast<DWORD>(made), GetTicks()))
                     : std::nullopt;
    }
    void NoteRest() { mServerClock.NoteRest(GetTicks()); }

    // More may come of what has just happened than an event tells.
    void Stir() { mStirred = Clock::now(); }
    void LookAgain() // before long, whatever happens until then
    {
        if (!mStirred)
            Stir();
    }
    bool IsStirred() const { return mStirred.has_value(); }
    bool Settles() // true once, when nothing has happened for a while
    {
        if (!mStirred || IsSettling(*mStirred))
            return false;
        mStirred.reset();
        return true;
    }

    POINT pointer = {}; // on the screen, as of the last event
    unsigned modifiers = 0; // as of that, too

private:
    std::deque<Event> mEvents;
    ServerClock mServerClock;
    std::optional<DWORD> mTime;
    std::optional<Clock::time_point> mStirred;
};

} // namespace platform
