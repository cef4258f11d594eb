#pragma once

#include <optional>
#include <utility>

namespace zylui::controls {

// Who sets a value: people, the owner, or the owner in answer to what people did.
enum class SetBy { kPeople, kOwner, kAnswer };

// What people type in place of a value that the owner of the control knows. One rule holds for
// texts, numbers and choices, wherever people type them:
//
// - What people type is theirs. When they give up with Escape, the value comes back that the owner
//   knows.
// - He hears of each step, such as a letter. What he sets while he hears of it is an answer, which
//   corrects them: it shows, and the value that comes back stays what it was. So does what he gives
//   back later as he heard it.
// - What he sets at any other time is news. It takes the place of what is typed, and from then on
//   it is the value that comes back.
// - But the value that he knows already is no news. Who shows it again takes nothing from people.
// - What people choose in place of typing, such as with an arrow key, shows at once and gives way
//   to the next letter.
template <class Value> class Draft {
public:
    Value const& GetKnown() const { return mKnown; }
    bool IsTyped() const { return mState == kTyped; } // and neither known, set nor chosen
    bool IsUntouched() const { return mState == kUntouched; }

    // People begin, or the owner knows what is there now.
    void Begin(Value known)
    {
        Learn(std::move(known));
        mState = kUntouched;
    }
    void Type() { mState = kTyped; }
    void TakeBack() { mState = kUntouched; } // people are where they began
    void Choose() { mState = kReplaced; } // something else takes the place of what was typed

    // Answers whether the value shows.
    bool Set(Value const& value, SetBy by)
    {
        if (by == SetBy::kPeople)
            Choose();
        if (by != SetBy::kOwner)
            return true;
        if (value == mKnown)
            return false;
        Begin(value);
        return true;
    }

    // The owner knows another value, and people keep what they have typed.
    void Learn(Value known)
    {
        mKnown = std::move(known);
        mAccepted.reset();
    }

    // The owner adds something, such as a line to a log.
    template <class Change> void Amend(Change const& change)
    {
        change(mKnown);
        if (mAccepted)
            change(*mAccepted);
    }

    // People accept a value and go on from there, also when they give up later.
    void Accept(Value value) { mAccepted = std::move(value); }
    Value const& GiveUp() const { return mAccepted ? *mAccepted : mKnown; }

private:
    Value mKnown{};
    std::optional<Value> mAccepted;
    enum : unsigned char { kUntouched, kReplaced, kTyped } mState = kUntouched;
};

} // namespace zylui::controls
