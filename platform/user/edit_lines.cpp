#include "platform/user/edit_lines.h"

#include "platform/base/parts.h"

#include <glib.h>

#include <algorithm>
#include <cstdlib>
#include <cwctype>
#include <iterator>
#include <tuple>

namespace platform {
namespace {

constexpr std::size_t kLongestRun = 128; // of a line that isn't broken
constexpr std::size_t kBrokenAtOnce = 256;
constexpr std::size_t kMostJoined = 1000; // letters whose places go by each other
constexpr std::size_t kMostDrawnAsOne = 8; // letters, such as f and i
constexpr std::size_t kLongestReach = 100; // of a letter on the ends of lines, as in Thai
constexpr std::size_t kLongParagraph = 3000; // which takes a moment to break
constexpr std::size_t kLongestRemark = 300; // in brackets, which run as what is between them

// Between two of them a line ends behind a blank, or where a word is too long for it.
constexpr bool IsLetter(wchar_t c)
{
    return (c >= L'a' && c <= L'z') || (c >= L'A' && c <= L'Z')
        || (c >= 0xC0 && c < 0x250 && c != 0xD7 && c != 0xF7);
}

// Whether its neighbours don't matter for where it may end a line. In Thai they decide which
// letters are a word.
bool StandsAlone(wchar_t c)
{
    auto const sign = static_cast<gunichar>(c);
    return IsLetter(c) || (g_unichar_iswide(sign) && g_unichar_isalpha(sign)); // such as Chinese
}

int GetReach(EditLines::Run const& run)
{
    return run.x + run.width;
}

template <class Iterator> int FindWidest(Iterator begin, Iterator end)
{
    int widest = 0;
    for (auto run = begin; run != end; ++run)
        widest = std::max(widest, GetReach(*run));
    return widest;
}

// How many letters may fit in a line if they are as wide as those
std::size_t GuessLength(std::vector<EditLines::Run> const& measured, int lineWidth)
{
    constexpr double kLeast = 20;
    double letters = 0, width = 1;
    for (auto const& run : measured) {
        letters += double(run.end - run.start);
        width += run.width;
    }
    return static_cast<std::size_t>(std::max(letters / width * lineWidth, kLeast));
}

// The last place between two others where a text may be cut, but not near the first: behind a tab,
// or a blank, and never within a character. Where there is none, it answers the first.
template <class Check>
std::size_t FindCut(EditText const& text, std::size_t start, std::size_t end, Check const& mayCut)
{
    auto const half = start + (end - start) / 2;
    auto const part = text.Get().GetPart(half, end - half);
    for (wchar_t const sign : {L'\t', L' '}) {
        for (auto found = part.rfind(sign); found != part.npos && found > 0;
             found = part.rfind(sign, found - 1)) {
            if (mayCut(half + found + 1))
                return half + found + 1;
        }
    }
    auto const cut = text.GetCharacter(end).start;
    return cut > start && mayCut(cut) ? cut : start;
}

} // namespace

void EditLines::SetFont(HFONT font)
{
    mFont = font;
    mLineHeight = 0;
    DiscardLayout();
}

void EditLines::SetMask(wchar_t mask)
{
    mMask = mask;
    DiscardLayout();
}

void EditLines::SetBreaks(Breaks breaks, int width)
{
    width = breaks == Breaks::AtWords ? std::max(width, 1) : 0;
    if (breaks == mBreaks && width == mBreakWidth)
        return;
    bool const staysBroken = breaks == mBreaks && !mRuns.empty() && mText.size() > kLettersAtOnce;
    mBreaks = breaks;
    mBreakWidth = width;
    if (staysBroken)
        MarkRough();
    else
        DiscardLayout();
}

// Lines that still hold what they should stay, the others until somebody gets there.
void EditLines::MarkRough()
{
    mWidest.reset();
    mLabels = {};
    for (std::size_t i = 0; i < mRuns.size(); ++i) {
        auto& run = mRuns[i];
        run.isRough |=
            GoesOn(i) || (i + 1 < mRuns.size() && GoesOn(i + 1)) || run.width > mBreakWidth;
        run.row = 0;
    }
}

void EditLines::DiscardLayout()
{
    mRuns.clear();
    mWidest.reset();
    mLabels = {};
}

void EditLines::Update(EditText::Replaced const& change)
{
    if (mRuns.empty())
        return;
    auto const fresh = mText.GetPart(change.place, change.added);
    if (!mMayRunLeft && !mMask && std::any_of(fresh.begin(), fresh.end(), MayRunLeft))
        return DiscardLayout();
    if (GrowLine(change))
        return;
    auto const [first, next] = FindChanged(change);
    for (auto i = next; i < mRuns.size(); ++i) {
        mRuns[i].start += change.added - change.removed;
        mRuns[i].end += change.added - change.removed;
    }
    LayOut(first, next);
}

// As long as the line of what is typed has room for it, all lines end where they did: what stands
// behind it had none there before.
bool EditLines::GrowLine(EditText::Replaced const& change)
{
    auto const [place, removed, added] = change;
    auto const index = static_cast<std::size_t>(FindRun(place) - mRuns.begin());
    if (mBreaks != Breaks::AtWords || mMask || removed || !KeepsEnds(index, {place, place + added}))
        return false;
    auto& run = mRuns[index];
    auto shown = GetShown({run.start, run.end + added});
    auto const getWidth = [&] { return int(KeepLabel(shown, run.runsRight).GetSize().cx); };
    int const width = getWidth();
    shown.erase(place - run.start, added);
    int const growth = width - getWidth();
    if (width > mBreakWidth || growth < 0 || shown.find(L'\t') != shown.npos)
        return false;

    run.width += growth;
    run.end += added;
    std::for_each(mRuns.begin() + static_cast<std::ptrdiff_t>(index) + 1, mRuns.end(),
        [added = added](Run& each) { each.start += added, each.end += added; });
    if (mWidest)
        mWidest = std::max(*mWidest, GetReach(run));
    return true;
}

// Whether letters and blanks came in between others, and so that neither the start of their line
// nor its end may be elsewhere. Its end still counts without them.
bool EditLines::KeepsEnds(std::size_t run, Piece const& added) const
{
    auto const isPlain = [](wchar_t c) { return IsLetter(c) || c == L' '; };
    auto const [start, end] = added;
    if (start == 0 || start == end)
        return false;
    auto const typed = mText.GetPart(start - 1, end + 1 - start); // and the letter before
    if (!std::all_of(typed.begin(), typed.end(), isPlain)
        || !(end == mText.size() || IsLineEnd(end) || isPlain(mText[end])))
        return false;

    auto const* const next = run + 1 < mRuns.size() ? &mRuns[run + 1] : nullptr;
    auto const& line = mRuns[run];
    if (line.isRough || line.row > 0 || (next && next->row > 0))
        return false;
    bool const isInWord = std::all_of(typed.begin(), typed.end(), IsLetter);
    if (isInWord) // which only becomes longer
        return !GoesOn(run) || mText[line.start - 1] == L' '
            || start - line.start > kMostDrawnAsOne;
    // Else it may be the first letter, which turns its paragraph, or part a word that fills the
    // line.
    bool const endsInWord =
        next && next->start == line.end && mText[line.end + end - start - 1] != L' ';
    return !mMayRunLeft && !endsInWord && BeginsAsBefore(run, start);
}

// Whether the line above, if there is one, has no more room than before for the first word of this
bool EditLines::BeginsAsBefore(std::size_t run, std::size_t change) const
{
    if (!GoesOn(run))
        return true;
    auto const start = mRuns[run].start;
    auto const part = mText.GetPart(start, std::max(change, start) - start);
    for (std::size_t i = 2; mBreaks == Breaks::AtWords && i < part.size(); ++i) {
        if (IsLetter(part[i - 2]) && part[i - 1] == L' ' && IsLetter(part[i]))
            return true;
    }
    return false;
}

// Whether lines from there on end where they do whatever stands before it
bool EditLines::BeginsAnew(std::size_t place) const
{
    if (mBreaks != Breaks::AtWords || place == 0 || place >= mText.size())
        return true;
    auto const last = mText[place - 1], next = mText[place];
    return EndsLine(last) || (last == L' ' && g_unichar_isalpha(static_cast<gunichar>(next)))
        || (StandsAlone(last) && StandsAlone(next));
}

// The runs, from one to before another, that hold something else now or may end elsewhere
std::pair<std::size_t, std::size_t> EditLines::FindChanged(EditText::Replaced const& change) const
{
    auto const [place, removed, added] = change;
    // What stands before it may have ended a line only because the word went on.
    auto const before = place && !IsLineEnd(place - 1) ? place - 1 : place;
    auto first = static_cast<std::size_t>(FindRun(before) - mRuns.begin());
    auto next = static_cast<std::size_t>(FindRun(place + removed) - mRuns.begin()) + 1;
    // A word may move up, and both halves of a line's end may meet.
    if (first > 0 && GetNextStart(mRuns[first - 1].end) != mRuns[first].start)
        --first;
    if (!BeginsAsBefore(first, place))
        --first;
    // A tab counts from the one before it.
    bool const hasTab = mBreaks != Breaks::AtWords
        && mText.GetPart(place, added).find(L'\t') != std::wstring_view::npos;
    while (hasTab && GoesOn(first) && mText[mRuns[first].start - 1] != L'\t'
        && place - mRuns[first].start < kMostJoined)
        --first;
    if (mMayRunLeft)
        first =
            std::min(first, static_cast<std::size_t>(FindRun(FindTurning(place)) - mRuns.begin()));
    while (mRuns[first].row > 0)
        --first;
    while (next < mRuns.size() && mRuns[next].row > 0)
        ++next;
    if (!mMayRunLeft)
        return {first, next};

    // A paragraph that begins with another letter, or is joined or parted, may run otherwise.
    auto paragraph = first;
    while (GoesOn(paragraph))
        --paragraph;
    bool runsRight = FindDirection(mRuns[paragraph].start);
    if (mRuns[first].runsRight != runsRight)
        first = paragraph;
    auto last = place + added; // where the one begins that goes on behind the change
    while (last > mRuns[first].start && !IsLineEnd(last - 1))
        --last;
    if (last > mRuns[first].start)
        runsRight = FindDirection(last);
    while (next < mRuns.size() && GoesOn(next) && mRuns[next].runsRight != runsRight)
        ++next;
    return {first, next};
}

// The first sign that may turn when something else comes behind it: any after the last letter, or a
// bracket that is still open at that.
std::size_t EditLines::FindTurning(std::size_t place) const
{
    auto const start = place - std::min(place, 2 * kLongestRemark);
    auto const text = mText.GetPart(start, place - start);
    auto turning = place;
    bool isBehindLetter = false;
    std::wstring closed; // brackets
    for (auto i = text.size(); i-- > 0 && !IsLineEnd(start + i);) {
        auto const sign = static_cast<gunichar>(text[i]);
        auto const type = g_unichar_type(sign);
        isBehindLetter |= g_unichar_isalpha(sign) != 0;
        bool turns = !isBehindLetter;
        if (type == G_UNICODE_CLOSE_PUNCTUATION && isBehindLetter) {
            closed.push_back(text[i]);
        } else if (type == G_UNICODE_OPEN_PUNCTUATION) {
            gunichar other = 0;
            g_unichar_get_mirror_char(sign, &other);
            auto const found = closed.rfind(static_cast<wchar_t>(other));
            turns |= found == closed.npos;
            closed.erase(std::min(found, closed.size()));
        }
        if (turns)
            turning = start + i;
    }
    return turning;
}

// A line begins where the one before it ends, so this begins with the paragraph, unless it is long.
bool EditLines::Refine(int firstLine, int lastLine)
{
    if (mIncompleteLabels != CountIncompleteLabels() && HasFileHandle()) {
        mIncompleteLabels = CountIncompleteLabels();
        DiscardLayout();
        mLineHeight = 0;
        return true;
    }
    auto i = static_cast<std::size_t>(FindLine(firstLine).first - mRuns.data());
    auto const start = mRuns[i].start;
    while (GoesOn(i) && (mRuns[i].row > 0 || start - mRuns[i - 1].start < kLongParagraph))
        --i;
    bool wasRough = false;
    for (; i < mRuns.size() && mRuns[i].line <= lastLine; ++i) {
        auto next = i;
        while (next < mRuns.size() && mRuns[next].isRough && mRuns[next].line <= lastLine)
            ++next;
        if (next == i)
            continue;
        LayOut(i, next);
        wasRough = true;
    }
    return wasRough;
}

void EditLines::Refine()
{
    auto const& runs = GetRuns();
    auto const isRough = [](Run const& run) { return run.isRough; };
    auto const first = std::find_if(runs.begin(), runs.end(), isRough);
    if (first != runs.end())
        LayOut(static_cast<std::size_t>(first - runs.begin()), runs.size(), std::wstring::npos);
}

int EditLines::GetLineHeight() const
{
    if (!mLineHeight)
        mLineHeight = std::max<int>(platform::MakeLabel(L"X", mFont)->GetSize().cy, 1);
    return mLineHeight;
}

int EditLines::GetWidth() const
{
    auto const& runs = GetRuns();
    if (!mWidest)
        mWidest = FindWidest(runs.begin(), runs.end());
    return *mWidest;
}

int EditLines::GetWidth(int line) const
{
    return GetReach(FindLine(line).next[-1]);
}

std::pair<std::size_t, std::size_t> EditLines::GetRange(int line) const
{
    auto const [first, next] = FindLine(line);
    return {first->start, next[-1].end};
}

int EditLines::GetX(Gap const& gap) const
{
    auto const& run = *FindRun(gap);
    auto const shown = GetLabel(run);
    return shown.x + shown.label.GetX({run.FindPlace(gap.place), gap.side});
}

Gap EditLines::FindGap(int line, int x) const
{
    auto const end = GetEnd(line);
    auto const start = GetRange(line).first;
    if (x < 0 || x >= GetWidth(line))
        return (x >= 0) == RunsRight(start) ? end : GetGap(start);

    auto const& run = *FindPart(line, x, x + 1).first;
    auto const shown = GetLabel(run);
    auto const found = run.start + shown.label.FindCharacter(x - shown.x);
    auto const character = mEditText.GetCharacter(std::min(found, run.end));
    Gap const before = {std::max(character.start, run.start), Gap::BeforeNext};
    Gap const behind = {std::min(character.end, run.end), Gap::BehindLast};
    auto const getX = [&](Gap const& gap) {
        return shown.x + shown.label.GetX({run.FindPlace(gap.place), gap.side});
    };
    int const from = getX(before), to = getX(behind);
    bool const isInRightHalf = 2 * x >= from + to;
    auto const& nearest = isInRightHalf == (from < to) ? behind : before;
    return nearest.place > end.place ? end : nearest;
}

Gap EditLines::GetGap(std::size_t place) const
{
    auto const run = FindRun(place);
    if (place == run->start)
        return {place, Gap::AtStart};
    if (!mMayRunLeft)
        return {place, Gap::BehindLast};
    return {place, GetLabel(*run).label.GetGap(run->FindPlace(place)).side};
}

Gap EditLines::GetTypedGap(std::size_t place) const
{
    Gap const gap = {place, Gap::BehindLast};
    auto const last = FindRun(gap);
    bool const isFirst = last->start == place;
    bool const isBroken = last->line != Find(place) && std::iswspace(std::wint_t(mText[place - 1]));
    return isFirst || isBroken ? GetGap(place) : gap;
}

// Behind the last character of a broken line, but before the blank at which it breaks: that may lie
// beyond the field.
Gap EditLines::GetEnd(int line) const
{
    auto const end = GetRange(line).second;
    if (Find(end) == line)
        return GetGap(end);
    return std::iswspace(std::wint_t(mText[end - 1])) ? GetGap(mEditText.GetPrevious(end))
                                                      : Gap{end, Gap::BehindLast};
}

// Goes on by what people see.
std::size_t EditLines::GetBeside(Gap const& gap, bool right) const
{
    auto const& run = *FindRun(gap);
    bool const isForward = right == run.runsRight;
    auto place = gap.place;
    if (mMayRunLeft) {
        auto const& label = GetLabel(run).label;
        auto beside = std::optional(run.FindPlace(place));
        // There a label may lead on to its other edge. It has places also within some characters.
        bool const isAtEdge =
            label.GetX({*beside, gap.side}) == (right ? int(label.GetSize().cx) : 0);
        for (auto most = isAtEdge ? 0 : run.end - run.start; most > 0; --most) {
            beside = label.FindBeside(*beside, right);
            if (!beside)
                break;
            auto const found = std::min(run.start + *beside, run.end);
            if (mEditText.GetCharacter(found).start == found)
                return found;
        }
        place = isForward ? run.end : run.start;
    }
    return isForward ? mEditText.GetNext(place) : mEditText.GetPrevious(place);
}

EditLines::Part EditLines::FindLine(int line) const
{
    struct ByLine {
        bool operator()(Run const& run, int wanted) const { return run.line < wanted; }
        bool operator()(int wanted, Run const& run) const { return wanted < run.line; }
    };
    auto const& runs = GetRuns();
    auto const [first, next] =
        std::equal_range(runs.data(), runs.data() + runs.size(), line, ByLine());
    return {first, next};
}

EditLines::Part EditLines::FindPart(int line, int left, int right) const
{
    auto const [first, next] = FindLine(line);
    if (!first->runsRight) {
        int const width = GetReach(next[-1]);
        std::tie(left, right) = std::pair(width - right, width - left);
    }
    auto const isBefore = [=](Run const& run) { return GetReach(run) <= left; };
    auto const isInside = [=](Run const& run) { return run.x < right; };
    auto const* const start = std::partition_point(first, next - 1, isBefore);
    return {start, std::partition_point(start, next, isInside)};
}

EditLines::Runs const& EditLines::GetRuns() const
{
    if (mRuns.empty()) {
        auto const text = mText.GetAll();
        mMayRunLeft = !mMask && std::any_of(text.begin(), text.end(), MayRunLeft);
        mRuns = MeasureAnew({0, FindDirection(0)}, 0, kLettersAtOnce).runs;
        Place(mRuns, nullptr);
    }
    return mRuns;
}

EditLines::Runs::const_iterator EditLines::FindRun(std::size_t place) const
{
    auto const& runs = GetRuns();
    auto const isBefore = [](std::size_t wanted, Run const& run) { return wanted < run.start; };
    return std::prev(std::upper_bound(runs.begin(), runs.end(), place, isBefore));
}

// The run in which its character is
EditLines::Runs::const_iterator EditLines::FindRun(Gap const& gap) const
{
    auto const run = FindRun(gap.place);
    bool const isBefore = gap.side == Gap::BehindLast && gap.place == run->start
        && run != mRuns.begin() && std::prev(run)->end == gap.place;
    return isBefore ? std::prev(run) : run;
}

EditLines::PlacedLabel EditLines::GetLabel(Run const& run) const
{
    auto const [first, next] = FindSharing(run);
    auto const* const last = next - 1;
    bool const isOneLine = first == last;
    // Lines may break otherwise where the text ends, such as before a word whose blank has no room.
    bool const goesOn = !isOneLine && last != &mRuns.back() && next->start == last->end;
    auto& label = KeepLabel(
        GetShown({first->start, last[goesOn].end}), run.runsRight, /*isBroken=*/!isOneLine);
    if (!isOneLine)
        label.Choose(static_cast<std::size_t>(run.row));
    // Blanks at the end of a broken line go beyond it.
    return {label, run.runsRight ? run.x : GetWidth(run.line) - run.x - int(label.GetSize().cx)};
}

void EditLines::Describe(Run const& run, std::wstring& look) const
{
    auto const [first, next] = FindSharing(run);
    auto const length = next[-1].end - first->start;
    for (auto const number : {int(length), run.row, run.x, run.runsRight ? -1 : GetWidth(run.line),
             int(mIncompleteLabels)})
        look.push_back(static_cast<wchar_t>(number));
    if (!mMask)
        look += mText.GetPart(first->start, length);
}

EditLines::Part EditLines::FindSharing(Run const& run) const
{
    auto const* next = &run + 1;
    while (next != mRuns.data() + mRuns.size() && next->row > 0)
        ++next;
    return {&run - run.row, next};
}

Label& EditLines::KeepLabel(
    std::wstring key, bool runsRight, bool isBroken, std::unique_ptr<Label> measured) const
{
    constexpr std::size_t kLeastWeight = 50;

    key.push_back(static_cast<wchar_t>(runsRight * 2 + isBroken));
    auto& kept = mLabels[key];
    if (!kept.label) {
        key.pop_back();
        kept.label = measured ? std::move(measured) : MakeLabel(key, runsRight);
        if (isBroken)
            kept.label->SetWidth(mBreakWidth);
        mLabels.AddWeight(kept, kLeastWeight + key.size());
    }
    return *kept.label;
}

std::unique_ptr<Label> EditLines::MakeLabel(std::wstring_view text, bool runsRight) const
{
    return platform::MakeLabel(text, mFont, runsRight ? Writing::FromLeft : Writing::FromRight);
}

std::wstring EditLines::GetShown(Piece const& part) const
{
    auto const length = part.end - part.start;
    if (mMask)
        return std::wstring(length, mMask);
    std::wstring text(mText.GetPart(part.start, length));
    // A field of one line shows them as blanks.
    std::replace_if(text.begin(), text.end(), EndsLine, L' ');
    return text;
}

bool EditLines::GoesOn(std::size_t run) const
{
    return run > 0 && mRuns[run - 1].end == mRuns[run].start;
}

bool EditLines::IsLineEnd(std::size_t place) const
{
    return mBreaks != Breaks::None && place < mText.size() && EndsLine(mText[place]);
}

std::size_t EditLines::FindLineEnd(std::size_t start, std::size_t limit) const
{
    if (mBreaks == Breaks::None || limit <= start)
        return std::max(start, limit);
    auto const part = mText.GetPart(start, limit - start);
    return start
        + static_cast<std::size_t>(std::find_if(part.begin(), part.end(), EndsLine) - part.begin());
}

std::size_t EditLines::GetNextStart(std::size_t end) const
{
    if (!IsLineEnd(end))
        return end;
    return end + (mText[end] == L'\r' && mText[end + 1] == L'\n' ? 2 : 1);
}

bool EditLines::FindDirection(std::size_t paragraph) const
{
    return !mMayRunLeft || GetCharacters().RunsRight(GetNear(paragraph, kMostJoined));
}

// Whether what begins at one place can be laid out without what follows the other, and that without
// it. Tabs count from the start of a line or a tab.
bool EditLines::IsSeam(Start const& start, std::size_t end) const
{
    auto const text = mText.GetPart(start.place, end - start.place);
    if (mMayRunLeft
        && !GetCharacters().MayPart(text, GetNear(end, kLongestRemark), start.runsRight))
        return false;
    bool const countsTabs = mBreaks != Breaks::AtWords && text.back() != L'\t';
    return !countsTabs || GetNear(end, kMostJoined).find(L'\t') == text.npos;
}

// What follows in the same line, as far as it matters
std::wstring_view EditLines::GetNear(std::size_t place, std::size_t length) const
{
    auto const end = FindLineEnd(place, std::min(place + length, mText.size()));
    return mText.GetPart(place, end - place);
}

// The next run, or several. It ends where wanted if it may.
EditLines::Runs EditLines::Measure(Start const& start, std::size_t wantedEnd) const
{
    if (mBreaks == Breaks::AtWords)
        return BreakAtWords(start, wantedEnd);
    auto const end = FindRunEnd(start, wantedEnd);
    int const width = KeepLabel(GetShown({start.place, end}), start.runsRight).GetSize().cx;
    return {{start.place, end, start.runsRight, 0, 0, width}};
}

std::size_t EditLines::FindRunEnd(Start const& start, std::size_t wantedEnd) const
{
    auto const place = start.place;
    auto const isEnd = [&](std::size_t end) { return end == mText.size() || IsLineEnd(end); };
    auto const isSeam = [&](std::size_t end) { return IsSeam(start, end); };
    auto const end = FindLineEnd(place, std::min(wantedEnd, place + kLongestRun + 1));
    if (end - place <= kLongestRun && (isEnd(end) || isSeam(end)))
        return end;
    for (auto length = kLongestRun / 2;; length *= 2) {
        auto const last = FindLineEnd(place, std::min(place + length, mText.size()));
        if (isEnd(last))
            return last;
        auto const cut = FindCut(mEditText, place, last, isSeam);
        if (cut > place)
            return cut;
        if (length > kMostJoined) // somewhere, but so that what follows may stay
            return wantedEnd < place + 2 * length ? FindLineEnd(place, wantedEnd) : last;
    }
}

// To be broken when somebody gets there
EditLines::Run EditLines::GetRoughLine(Start const& start, std::size_t length) const
{
    auto const [place, runsRight] = start;
    auto end = FindLineEnd(place, std::min(place + length + 1, mText.size()));
    if (end - place > length) {
        auto const cut = FindCut(mEditText, place, place + length, [](auto) { return true; });
        end = cut > place ? cut : place + length;
    }
    return {place, end, runsRight, 0, 0, 0, /*isRough=*/true};
}

// Lines whose order goes by each other share a label.
EditLines::Runs EditLines::BreakAtWords(Start const& start, std::size_t wantedEnd) const
{
    auto const [place, runsRight] = start;
    for (auto length = kBrokenAtOnce;; length *= 2) {
        auto end = FindLineEnd(place, std::min(place + length, mText.size()));
        // Pango makes room for a blank where the text ends, and finds words only as a whole.
        while (end < mText.size() && !IsLineEnd(end) && end - place < length + kLongestReach
            && (mText[end - 1] == L' ' || (mText[end] != L' ' && !BeginsAnew(end))))
            ++end;
        auto label = MakeLabel(GetShown({place, end}), runsRight);
        label->SetWidth(mBreakWidth);
        Runs runs;
        for (auto const& line : label->GetLines()) {
            auto const lineStart = place + line.start;
            int const row = runs.empty() || IsSeam(start, lineStart) ? 0 : runs.back().row + 1;
            runs.push_back(
                {lineStart, place + line.end, runsRight, 0, 0, line.width, /*isRough=*/false, row});
        }
        if (end == mText.size() || IsLineEnd(end)) {
            bool const isOnlyChange = GetNextStart(end) == wantedEnd;
            bool const fits = runs.size() == 1 && runs.front().width <= mBreakWidth;
            if (fits && runsRight && isOnlyChange) // it is about to be painted
                KeepLabel(GetShown({place, end}), runsRight, /*isBroken=*/false, std::move(label));
            return runs;
        }
        runs.pop_back(); // more may fit in there
        auto const mayGoOn = [&, end = end](std::size_t lineEnd) {
            return (length >= kMostJoined || IsSeam(start, lineEnd))
                && (end - lineEnd > kLongestReach || BeginsAnew(lineEnd));
        };
        while (!runs.empty() && !mayGoOn(runs.back().end))
            runs.pop_back();
        if (!runs.empty())
            return runs;
    }
}

// Measures anew what the runs from the first to before the next hold, and what behind them begins
// elsewhere now.
void EditLines::LayOut(std::size_t first, std::size_t next, std::size_t lettersAtOnce)
{
    auto const changed = mRuns[first].start;
    while (mRuns[first].row > 0
        || (!BeginsAnew(mRuns[first].start) && changed - mRuns[first].start < kLongestReach))
        --first;
    auto const start = mRuns[first].start;
    bool const runsRight = GoesOn(first) ? mRuns[first - 1].runsRight : FindDirection(start);
    auto fresh = MeasureAnew({start, runsRight}, next, lettersAtOnce);
    Splice(first, fresh.next, std::move(fresh.runs));
}

// Goes on until the fresh runs meet the old ones, from the next one on. Where broken lines pass one
// of these without that, as in a long paragraph without blanks, what is left before the one behind
// it stays rough. So do all lines behind the letters that are measured at once.
EditLines::Fresh EditLines::MeasureAnew(
    Start start, std::size_t next, std::size_t lettersAtOnce) const
{
    Runs fresh;
    std::size_t letters = 0; // measured so far, also in vain, where a line may not end yet
    std::size_t guessedLength = 0; // of the lines that stay rough
    auto const reach = (next < mRuns.size() ? mRuns[next].start : mText.size()) + kLongestReach;
    for (auto old = next;;) {
        bool const isBroken = mBreaks == Breaks::AtWords;
        if (isBroken && letters > lettersAtOnce && !guessedLength)
            guessedLength = GuessLength(fresh, mBreakWidth);
        auto const oldStart = old < mRuns.size() ? mRuns[old].start : mText.size();
        auto const more =
            guessedLength ? Runs{GetRoughLine(start, guessedLength)} : Measure(start, oldStart);
        auto const end = more.back().end;
        letters += std::max(end - start.place, IsLineEnd(end) ? 0 : kBrokenAtOnce);

        auto const meeting = FindMeeting(more, old, reach);
        fresh.insert(
            fresh.end(), more.begin(), more.begin() + static_cast<std::ptrdiff_t>(meeting.count));
        old = meeting.old;
        if (meeting.isThere)
            return {std::move(fresh), old};
        start.place = GetNextStart(end);
        if (start.place > end)
            start.runsRight = FindDirection(start.place);
        if (isBroken && old > next && old < mRuns.size()) {
            fresh.push_back({start.place, FindLineEnd(start.place, mRuns[old].start),
                start.runsRight, 0, 0, 0, /*isRough=*/true});
            return {std::move(fresh), old};
        }
    }
}

// Where runs of both begin anew at the same place, or end the text; of lines with one label, the
// first ones. If there is none, it answers what is behind all of the fresh runs.
EditLines::Meeting EditLines::FindMeeting(
    Runs const& fresh, std::size_t old, std::size_t reach) const
{
    for (std::size_t count = 1;; ++count) {
        bool const isLast = count == fresh.size();
        if (!isLast && fresh[count].row > 0)
            continue;
        auto const end = fresh[count - 1].end, start = GetNextStart(end);
        auto const least = start > reach || BeginsAnew(start) ? start : start + 1;
        while (old < mRuns.size() && (mRuns[old].start < least || mRuns[old].row > 0))
            ++old;
        bool const isThere = old < mRuns.size() ? mRuns[old].start == start : end == mText.size();
        if (isThere || isLast)
            return {count, old, isThere};
    }
}

// Puts fresh runs in place of those from the first to before the next. Behind them, the rest of the
// last line moves sideways, and all other lines up or down.
void EditLines::Splice(std::size_t first, std::size_t next, Runs fresh)
{
    auto const replaced = mRuns.begin() + static_cast<std::ptrdiff_t>(first);
    auto const rest = mRuns.begin() + static_cast<std::ptrdiff_t>(next);
    auto const restEnd =
        std::find_if(rest, mRuns.end(), [&](Run const& run) { return run.line != rest->line; });
    if (mWidest && FindWidest(replaced, restEnd) == *mWidest)
        mWidest.reset(); // another line may be the widest now

    Place(fresh, first > 0 ? &mRuns[first - 1] : nullptr);
    if (rest != mRuns.end()) {
        auto moved = *rest;
        Place(moved, fresh.back());
        int const right = moved.x - rest->x, down = moved.line - rest->line;
        std::for_each(rest, restEnd, [=](Run& run) { run.x += right; });
        if (down)
            std::for_each(rest, mRuns.end(), [=](Run& run) { run.line += down; });
    }
    if (mWidest)
        mWidest =
            std::max({*mWidest, FindWidest(rest, restEnd), FindWidest(fresh.begin(), fresh.end())});

    // Mostly as many come as go, and those behind them stay where they are in memory.
    auto const kept = std::min(fresh.size(), next - first);
    auto const place = std::copy_n(fresh.begin(), kept, replaced);
    mRuns.erase(place, rest);
    mRuns.insert(place, fresh.begin() + static_cast<std::ptrdiff_t>(kept), fresh.end());
}

// One behind the other, the first behind another run if there is one
void EditLines::Place(Runs& runs, Run const* before) const
{
    for (auto& run : runs) {
        if (before)
            Place(run, *before);
        before = &run;
    }
}

// In the same line, unless that has ended
void EditLines::Place(Run& run, Run const& before) const
{
    bool const goesOn = run.start == before.end && mBreaks != Breaks::AtWords;
    run.line = goesOn ? before.line : before.line + 1;
    run.x = goesOn ? GetReach(before) : 0;
}

} // namespace platform
