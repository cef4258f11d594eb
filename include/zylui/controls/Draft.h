#pragma once

#include <optional>
#include <utility>

namespace zylui::controls {

// Who sets a value: people, the owner, or the owner in answer to what people did.
enum class SetBy { kPeople, kOwner, kAnswer };

// What people type in place of a value that the owner of the control knows. One rule holds for
// texts, numbers and choices, wherever people type them:
//
// - What people type is theirs, and the owner hears of each step, such as a letter. The value that
//   he knows stays the one from before the first step, and Escape brings it back.
// - What he sets while he hears of a step is an answer, which corrects them: it shows, and the
//   value that comes back stays what it was.
// - What he sets at any other time is news. It takes the place of what is typed, and from then on
//   it is the value that he knows.
// - But the value that he knows already is no news, nor is the one that shows, which he may give
//   back late. With these he takes nothing from people. An older step that he gives back is news.
// - An empty text clears the field also if he knows it already, but only in answer to what people
//   do just now, such as to a key or the press of a button. A timer that shows it again takes
//   nothing.
// - What people choose in place of typing, such as with an arrow key, shows at once and gives way
//   to the next letter. Escape takes it back, too, unless the owner has heard of it as a result.
template <class Value> class Draft {
public:
    Value const& GetKnown() const { return mKnown; }
    bool IsTyped() const { return mState == kTyped; } // and neither known, set nor chosen
    bool IsUntouched() const { return mState == kUntouched; }

    // People begin, or the owner knows what is there now.
    void Begin(Value known)
    {
        SetKnown(std::move(known));
        mState = kUntouched;
    }
    void Type() { mState = kTyped; }
    void Withdraw() { mState = kUntouched; } // people are where they began
    void Choose() { mState = kReplaced; } // something else takes the place of what was typed

    // Answers whether the value shows. The control says by whom: it knows what it is telling the
    // owner, and what he heard last, and whether he clears it.
    bool Set(Value const& value, SetBy by, bool clears = false)
    {
        if (by == SetBy::kPeople)
            Choose();
        if (by != SetBy::kOwner)
            return true;
        if (value == mKnown && !clears)
            return false;
        Begin(value);
        return true;
    }

    // The owner knows another value, and people keep what they have typed.
    void SetKnown(Value known)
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

    // Enter where the editing goes on after it: Escape goes back no further than to this value,
    // which is a result then.
    void Accept(Value value) { mAccepted = std::move(value); }
    Value const& GetFallback() const { return mAccepted ? *mAccepted : mKnown; }

private:
    Value mKnown{};
    std::optional<Value> mAccepted;
    enum : unsigned char { kUntouched, kReplaced, kTyped } mState = kUntouched;
};

} // namespace zylui::controls
