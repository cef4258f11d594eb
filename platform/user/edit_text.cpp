#include "platform/user/edit_text.h"

#include "zylui/platform/user/user.h"

#include <utility>

namespace platform {
namespace {

constexpr std::size_t kLongestCharacter = 100; // more than is looked at of any
constexpr std::size_t kLongestSlip = 10; // letters until people look up

} // namespace

void EditText::Set(std::wstring text)
{
    mText = GapText(std::move(text));
    mAnchor = mCaret = 0;
    mChange = {};
}

void EditText::Select(std::size_t anchor, std::size_t caret)
{
    mAnchor = std::min(anchor, mText.size());
    mCaret = std::min(caret, mText.size());
}

bool EditText::IsBehindLineEnd(std::size_t place) const
{
    return place > 1 && mText.GetPart(place - 2, 2) == L"\r\n";
}

std::size_t EditText::GetNext(std::size_t place) const
{
    if (mText.GetPart(place, 2) == L"\r\n")
        return place + 2;
    std::wstring const near(mText.GetPart(place, kLongestCharacter));
    return place + static_cast<std::size_t>(CharNextW(near.c_str()) - near.c_str());
}

std::size_t EditText::GetPrevious(std::size_t place) const
{
    if (IsBehindLineEnd(place))
        return place - 2;
    auto const length = std::min(place, kLongestCharacter);
    auto const* const near = mText.GetPart(place - length, length).data();
    return place - static_cast<std::size_t>(near + length - CharPrevW(near, near + length));
}

Piece EditText::GetCharacter(std::size_t place) const
{
    auto const end = GetNext(place);
    return {end > place ? GetPrevious(end) : place, end};
}

std::size_t EditText::GetLastSign(std::size_t place) const
{
    auto const length = std::min(place, kLongestCharacter);
    return IsBehindLineEnd(place)
        ? place - 2
        : place - length + FindLastSign(mText.GetPart(place - length, length));
}

std::size_t EditText::GetNextWord(std::size_t place) const
{
    return mHidesWords ? mText.size() : GetCharacters().FindNextWord(mText.GetAll(), place);
}

std::size_t EditText::GetPreviousWord(std::size_t place) const
{
    return mHidesWords ? 0 : GetCharacters().FindPreviousWord(mText.GetAll(), place);
}

Piece EditText::FindWord(std::size_t place) const
{
    if (mHidesWords)
        return {0, mText.size()};
    auto const here = GetCharacters().FindWord(mText.GetAll(), place);
    if (here.isWord)
        return here;
    auto const before = GetCharacters().FindWord(mText.GetAll(), place ? place - 1 : 0);
    return {before.isWord ? before.start : place, place};
}

EditText::Replaced EditText::Replace(std::wstring_view text, std::size_t limit, bool mayUndo)
{
    auto const start = GetStart();
    auto const removed = GetSelected();
    auto const left = mText.size() - removed.size();
    std::size_t length = std::min(text.size(), limit > left ? limit - left : 0);
    if (length < text.size()) { // not inside a character
        auto const* const cut = CharPrevW(text.data(), text.data() + length + 1);
        length = static_cast<std::size_t>(cut - text.data());
    }
    if (length > 0 && text.substr(length - 1, 2) == L"\r\n")
        --length;
    text = text.substr(0, length);
    if (removed.empty() && text.empty())
        return {start, 0, 0};
    mText.Replace(start, removed.size(), text);
    Select(start + text.size(), start + text.size());

    if (mayUndo)
        Remember(start, removed, text.size());
    else if (CanUndo())
        MoveChange(start, removed.size(), text);
    return {start, removed.size(), text.size()};
}

// What a program changes elsewhere leaves people their step, and so do lines that it adds. What it
// corrects there, such as to capitals, or adds to it, such as a unit, is a part of that.
void EditText::MoveChange(std::size_t start, std::size_t removed, std::wstring_view text)
{
    auto const end = start + removed, lastEnd = mChange.start + mChange.length;
    bool const addsLines = !removed && (EndsLine(text.front()) || EndsLine(text.back()));
    if (end < mChange.start || (addsLines && end == mChange.start))
        mChange.start += text.size() - removed;
    else if (start > lastEnd || (addsLines && start == lastEnd))
        return;
    else if (start >= mChange.start && end <= lastEnd)
        mChange.length += text.size() - removed;
    else
        mChange = {};
}

// What is typed in one go counts as one change. So does all that people do at a place where a text
// has just given way to nothing, or to a few letters: they may not have meant to, and get that text
// back. One that they have taken back themselves comes back only after a few letters, and not in
// place of the next.
void EditText::Remember(std::size_t start, std::wstring const& removed, std::size_t added)
{
    auto& last = mChange;
    auto const end = start + removed.size(), lastEnd = last.start + last.length;
    bool const isThere = start <= lastEnd && end >= last.start;
    auto const longestSlip = std::min(last.before.size() / 2, kLongestSlip);
    if (last.state == kTakenBack && start >= last.start && end <= lastEnd) {
        last.length += added - removed.size();
        if (last.length > longestSlip)
            last = {last.start, last.length, {}, kOpen};
        return;
    }
    bool const isSlip = last.length <= longestSlip;
    bool const goesOn =
        last.state == kOpen ? removed.empty() || isSlip : last.state == kOver && !last.length;
    if (!isThere || !goesOn) {
        last = {start, added, removed, kOpen};
        return;
    }
    auto const left = last.start - std::min(start, last.start);
    auto const right = std::max(end, lastEnd) - lastEnd;
    last.before.insert(0, removed, 0, left);
    last.before.append(removed, removed.size() - right, right);
    last = {last.start - left, left + last.length + right - removed.size() + added,
        std::move(last.before), kOpen};
}

EditText::Replaced EditText::Undo()
{
    std::wstring const now(mText.GetPart(mChange.start, mChange.length));
    mText.Replace(mChange.start, now.size(), mChange.before);
    Select(mChange.start, mChange.start + mChange.before.size());
    mChange = {
        mChange.start, mChange.before.size(), now, mChange.before.empty() ? kTakenBack : kOver};
    return {mChange.start, now.size(), mChange.length};
}

EditText::Replaced EditText::PutDraft(std::wstring const& draft)
{
    mCovered = {GetSelected(), mAnchor, mCaret};
    auto const start = GetStart();
    mText.Replace(start, mCovered.text.size(), draft);
    mAnchor = mCaret = start + draft.size();
    return {start, mCovered.text.size(), draft.size()};
}

EditText::Replaced EditText::RemoveDraft()
{
    auto const end = mCaret;
    mAnchor = mCovered.anchor;
    mCaret = mCovered.caret;
    auto const start = GetStart();
    mText.Replace(start, end - start, mCovered.text);
    return {start, end - start, mCovered.text.size()};
}

} // namespace platform
