#pragma once

#include <optional>
#include <utility>

namespace zylui::controls {

// Who sets a value: people, the owner, or the owner in answer to a step of theirs. A call to the
// main thread that he makes as he hears of the step answers it, too, a moment later.
enum class SetBy { kPeople, kOwner, kAnswer };

// What people type in place of a value that the owner of the control knows. One rule holds for
// texts, numbers and choices, wherever people type them:
//
// - The owner hears of each step, such as a letter, and may correct it. Escape brings back what he
//   knew before.
// - What he sets otherwise shows, and is the value that he knows from then on.
// - Only what comes by itself, such as from a timer, and says nothing new takes nothing from
//   people.
// - What people have typed since the last result is one at the end, whatever he has made of it.
// - What people choose in place of typing, such as with an arrow key, gives way to the next letter.
template <class Value> class Draft {
public:
    Value const& GetKnown() const { return mKnown; }
    bool IsTyped() const { return mState == kTyped; } // and neither known, set nor chosen
    bool IsUntouched() const { return mState == kUntouched; }
    bool IsResult(Value const& value) const // of which the owner has to hear at the end
    {
        return mState != kUntouched
            && !(value == mKnown && value == GetLastResult() && value == GetFallback());
    }
    Value const& GetLastResult() const { return mLastResult ? *mLastResult : mKnown; }

    // People begin, or the owner knows what is there now.
    void Begin(Value known)
    {
        SetKnown(std::move(known));
        mState = kUntouched;
    }
    void Type() { mState = kTyped; }

    // An owner who reports what he has just set himself, such as a subclass that puts in a date,
    // makes it a result.
    bool MayTellSet() const { return mBeforeSet && IsUntouched(); }
    void TellSet()
    {
        SetKnown(Value(*mBeforeSet));
        Type();
    }

    void Withdraw() // people are where they began
    {
        mState = mLastResult ? kReplaced : kUntouched;
    }
    void Choose() { mState = kReplaced; } // something else takes the place of what was typed

    // Answers whether the value shows. The control says by whom, since it knows what it is telling
    // the owner, and whether he answers to what people do just now, in whichever control.
    bool Set(Value const& value, SetBy by, bool answersPeople)
    {
        if (by == SetBy::kPeople)
            Choose();
        if (by != SetBy::kOwner)
            return true;
        if ((value == mKnown || value == GetFallback()) && !answersPeople)
            return false;
        if (answersPeople || mState == kUntouched || mState == kRefused) {
            Value before = std::move(mKnown);
            Begin(value);
            mBeforeSet = std::move(before);
            return true;
        }
        mLastResult = GetLastResult();
        mKnown = value;
        if (mAccepted)
            mAccepted = value;
        Choose();
        return true;
    }

    // The owner knows another value, and people keep what they have typed.
    void SetKnown(Value known)
    {
        mKnown = std::move(known);
        mAccepted.reset();
        mLastResult.reset();
        mBeforeSet.reset();
    }

    // At its end the owner hears of the value, and may refuse it: he knows again what he knew
    // before. Who is sent back may open another field, which then takes part in that.
    void Tell(Value const& value)
    {
        if (IsResult(value))
            mBeforeResult = GetLastResult();
    }
    void HandleSet() { mBeforeResult.reset(); } // something of his own, which he does not refuse
    bool MayRefuse() const { return mBeforeResult.has_value(); }
    bool IsBeforeResult(Value const& value) const { return mBeforeResult == value; }
    void GoOnAfter(Draft const& other) { mBeforeResult = other.mBeforeResult; }
    bool Refuse() // false if he has heard of none
    {
        if (!mBeforeResult)
            return false;
        SetKnown(*std::exchange(mBeforeResult, std::nullopt));
        mState = kRefused;
        return true;
    }
    bool IsRefused() const { return mState == kRefused; } // and people have left it as it is

    // The owner adds something, such as a line to a log.
    template <class Change> void Amend(Change const& change)
    {
        change(mKnown);
        for (std::optional<Value>* const other : {&mAccepted, &mLastResult}) {
            if (*other)
                change(**other);
        }
    }

    // Enter where the editing goes on after it: Escape goes back no further than to this value,
    // which is a result then.
    void Accept(Value value) { mAccepted = std::move(value); }
    bool HasAcceptedResult() const { return mAccepted && IsResult(*mAccepted); }
    Value const& GetFallback() const { return mAccepted ? *mAccepted : mKnown; }

private:
    Value mKnown{};
    std::optional<Value> mAccepted;
    std::optional<Value> mLastResult; // until the next, if the owner has set another value since
    std::optional<Value> mBeforeSet; // the last time that the owner set another one
    std::optional<Value> mBeforeResult; // that the owner has heard
    enum : unsigned char { kUntouched, kReplaced, kRefused, kTyped } mState = kUntouched;
};

} // namespace zylui::controls
