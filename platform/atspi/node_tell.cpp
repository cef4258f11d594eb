// Tells readers what is different, by signals that the bridge hears

#include "platform/atspi/node.h"
#include "platform/base/text.h"

#include <algorithm>

namespace platform {
namespace {

// What lies between the same beginning and the same end
struct Change {
    // start is the first index that differs, removed counts from there in the old list and added
    // in the new one.
    std::size_t start, removed, added;
};

template <class List> Change FindChange(List const& before, List const& after)
{
    auto const both = std::min(before.size(), after.size());
    std::size_t start = 0, end = 0;
    while (start < both && before[start] == after[start])
        ++start;
    // The common end may not reach into the common beginning. From "aa" to "aaa" the start is 2
    // and nothing is left to compare, which gives one added at 2. Without the limit the removed
    // count would fall below zero and wrap around.
    while (end < both - start && before[before.size() - end - 1] == after[after.size() - end - 1])
        ++end;
    return {start, before.size() - end - start, after.size() - end - start};
}

} // namespace

// Those who are told ask at once.
void Node::Tell()
{
    // Taken out before the first signal, because handlers run inside the call that emits it.
    // Without old facts there is nothing to compare.
    auto const before = std::move(mTold);
    if (!before)
        return;
    mUsed = Clock::now();
    // A dead object is told of once and then let go, without signals for its other facts. Dropping
    // mSelf comes last, as it may release the node.
    if (mFacts->states[ATK_STATE_DEFUNCT]) {
        atk_object_notify_state_change(mAtk, ATK_STATE_DEFUNCT, TRUE);
        Unregister();
        mSelf.reset();
        return;
    }
    if (before->name != mFacts->name)
        g_object_notify(G_OBJECT(mAtk), "accessible-name");
    if (before->description != mFacts->description)
        g_object_notify(G_OBJECT(mAtk), "accessible-description");
    TellStates(*before);
    TellText(*before);
    TellChildren(*before);
}

void Node::TellStates(Facts const& before)
{
    auto const now = mFacts->states;
    // Only bits that differ remain, and now is a copy that stays the same while handlers run.
    auto const changed = before.states ^ now;
    for (std::size_t state = 0; changed.any() && state < changed.size(); ++state)
        if (changed[state])
            atk_object_notify_state_change(mAtk, state, now[state]);
}

void Node::TellText(Facts const& before)
{
    auto const& now = mFacts->text;
    auto const change = FindChange(before.text, now);
    if (ATK_IS_VALUE(mAtk) && before.text != now)
        g_object_notify(G_OBJECT(mAtk), "accessible-value");
    if (!ATK_IS_TEXT(mAtk))
        return;
    auto const tell = [&](char const* signal, std::wstring const& text, std::size_t length) {
        if (length)
            g_signal_emit_by_name(mAtk, signal, static_cast<int>(change.start),
                static_cast<int>(length), ToUtf8(text.substr(change.start, length)).c_str());
    };
    // The removal goes first, since the insertion counts in the text that it leaves. From "cat" to
    // "cut", "a" goes at 1 and then "u" comes at 1.
    tell("text-remove", before.text, change.removed);
    tell("text-insert", now, change.added);
    if (before.start == mFacts->start && before.end == mFacts->end && before.caret == mFacts->caret)
        return;
    g_signal_emit_by_name(mAtk, "text-caret-moved", static_cast<int>(mFacts->caret));
    // A caret that moves with nothing selected before or after is no change of selection.
    if (before.start != before.end || mFacts->start != mFacts->end)
        g_signal_emit_by_name(mAtk, "text-selection-changed");
}

void Node::TellChildren(Facts const& before)
{
    if (!before.children)
        return;
    // ReadFacts fills this list whenever the old facts had one.
    auto const& now = *mFacts->children;
    auto const change = FindChange(*before.children, now);
    auto const tell = [&](char const* signal, Ref<Node> const& child, std::size_t index) {
        g_signal_emit_by_name(mAtk, signal, static_cast<guint>(index), child->mAtk, nullptr);
    };
    // Goes from back to front, so each index still holds when it is told. Three removed at 2 are
    // told as 4, 3, 2.
    for (auto i = change.start + change.removed; i-- > change.start;)
        tell("children-changed::remove", (*before.children)[i], i);
    for (auto i = change.start; i < change.start + change.added; ++i)
        tell("children-changed::add", now[i], i);
}

void Node::TellSelection()
{
    // For a row its parent tells, and without a parent the node tells for itself.
    auto const parent = IsRow() ? GetParent() : nullptr;
    auto* const list = parent ? parent->mAtk : mAtk;
    if (ATK_IS_SELECTION(list))
        g_signal_emit_by_name(list, "selection-changed");
}

} // namespace platform
