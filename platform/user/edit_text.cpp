#include "platform/user/edit_text.h"

#include "zylui/platform/user/user.h"

#include <cwctype>
#include <utility>

namespace platform {

// A number is one with its fraction.
bool EditText::IsInWord(std::size_t place) const
{
    wchar_t const character = mText[place];
    auto const isDigit = [&](std::size_t i) { return mText[i] >= L'0' && mText[i] <= L'9'; };
    bool const isInNumber = (character == L'.' || character == L',') && place > 0
        && isDigit(place - 1) && isDigit(place + 1);
    return mHidesWords || character == L'_' || character > 0x7F || isInNumber
        || std::iswalnum(static_cast<wint_t>(character));
}

void EditText::Set(std::wstring text)
{
    mText = std::move(text);
    mAnchor = mCaret = 0;
    mChange = {};
}

void EditText::Select(std::size_t anchor, std::size_t caret)
{
    mAnchor = std::min(anchor, mText.size());
    mCaret = std::min(caret, mText.size());
}

void EditText::SelectWord(std::size_t place)
{
    auto start = place, end = place;
    while (start > 0 && IsInWord(start - 1))
        --start;
    while (end < mText.size() && IsInWord(end))
        ++end;
    Select(start, end);
}

std::size_t EditText::GetNext(std::size_t place) const
{
    bool const isLineEnd = mText.compare(place, 2, L"\r\n") == 0;
    auto const* const text = mText.c_str();
    return isLineEnd ? place + 2 : static_cast<std::size_t>(CharNextW(text + place) - text);
}

std::size_t EditText::GetPrevious(std::size_t place) const
{
    bool const isLineEnd = place > 1 && mText.compare(place - 2, 2, L"\r\n") == 0;
    auto const* const text = mText.c_str();
    return isLineEnd ? place - 2 : static_cast<std::size_t>(CharPrevW(text, text + place) - text);
}

std::size_t EditText::GetNextWord(std::size_t place) const
{
    while (place < mText.size() && IsInWord(place))
        ++place;
    while (place < mText.size() && !IsInWord(place))
        ++place;
    return place;
}

std::size_t EditText::GetPreviousWord(std::size_t place) const
{
    while (place > 0 && !IsInWord(place - 1))
        --place;
    while (place > 0 && IsInWord(place - 1))
        --place;
    return place;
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
    mText.replace(start, removed.size(), text);
    Select(start + text.size(), start + text.size());

    if (mayUndo)
        Remember(start, removed, text.size());
    else
        mChange = {};
    return {start, removed.size(), text.size()};
}

// What is typed, or deleted, in one go counts as one change.
void EditText::Remember(std::size_t start, std::wstring const& removed, std::size_t added)
{
    auto& last = mChange;
    bool const typesOn =
        last.isOpen && last.length && removed.empty() && start == last.start + last.length;
    bool const deletesOn = last.isOpen && !added && !last.length;
    if (typesOn)
        last.length += added;
    else if (deletesOn && start == last.start)
        last.before += removed;
    else if (deletesOn && start + removed.size() == last.start)
        last = {start, 0, removed + last.before, true};
    else
        last = {start, added, removed, true};
}

EditText::Replaced EditText::Undo()
{
    auto const now = mText.substr(mChange.start, mChange.length);
    mText.replace(mChange.start, now.size(), mChange.before);
    Select(mChange.start, mChange.start + mChange.before.size());
    mChange = {mChange.start, mChange.before.size(), now, false};
    return {mChange.start, now.size(), mChange.length};
}

} // namespace platform
