#include "platform/user/edit_text.h"

#include "platform/base/parts.h"
#include "zylui/platform/user/user.h"

#include <glib.h>
#include <utility>

namespace platform {
namespace {

// Thai, Chinese and others behind it write words without blanks between them.
constexpr wchar_t kFirstWithoutBlanks = 0xE00;

GUnicodeType GetType(wchar_t character)
{
    return g_unichar_type(static_cast<gunichar>(character));
}

bool IsOfWord(wchar_t character)
{
    if (character <= 0x7F)
        return character == L'_' || g_ascii_isalnum(static_cast<char>(character));
    auto const type = GetType(character);
    return type < G_UNICODE_CONNECT_PUNCTUATION
        || (type > G_UNICODE_OPEN_PUNCTUATION && type < G_UNICODE_LINE_SEPARATOR);
}

} // namespace

// A number is one with its fraction, and so is "don't".
bool EditText::IsInWord(std::size_t place) const
{
    constexpr std::wstring_view kInNumbers = L".,", kInWords = L"'\u2019\u00B7";

    auto const isDigit = [&](std::size_t i) { return mText[i] >= L'0' && mText[i] <= L'9'; };
    auto const isLetter = [&](std::size_t i) {
        auto const type = GetType(mText[i]);
        return type >= G_UNICODE_LOWERCASE_LETTER && type <= G_UNICODE_NON_SPACING_MARK;
    };
    auto const joins = [&](std::wstring_view marks, auto const& isPart) {
        return marks.find(mText[place]) != marks.npos && place > 0 && place + 1 < mText.size()
            && isPart(place - 1) && isPart(place + 1);
    };
    return mHidesWords || IsOfWord(mText[place]) || joins(kInNumbers, isDigit)
        || joins(kInWords, isLetter);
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

// Of the character there, which is in one
WordEnds EditText::FindWord(std::size_t place) const
{
    auto start = place, end = place + 1;
    while (start > 0 && IsInWord(start - 1))
        --start;
    while (end < mText.size() && IsInWord(end))
        ++end;
    auto const* const text = mText.data();
    auto const mayGoOn = [](wchar_t c) { return c >= kFirstWithoutBlanks; };
    if (mHidesWords || std::none_of(text + start, text + end, mayGoOn))
        return {start, end};
    static auto* const find =
        LoadFunction<decltype(platform::FindWord)>("libplatform_characters.so", "FindWord");
    if (!find)
        return {start, end};
    auto const word = find(text + start, end - start, place - start);
    return {start + word.start, start + word.end};
}

WordEnds EditText::GetWord(std::size_t place, Side side) const
{
    bool const isBefore = place > 0 && IsInWord(place - 1);
    bool const isBehind = place < mText.size() && IsInWord(place);
    if (isBefore && (side == Side::Before || !isBehind))
        return FindWord(place - 1);
    return isBehind ? FindWord(place) : WordEnds{place, place};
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
    if (place < mText.size() && IsInWord(place))
        place = FindWord(place).end;
    while (place < mText.size() && !IsInWord(place))
        ++place;
    return place;
}

std::size_t EditText::GetPreviousWord(std::size_t place) const
{
    while (place > 0 && !IsInWord(place - 1))
        --place;
    return place > 0 ? FindWord(place - 1).start : 0;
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
