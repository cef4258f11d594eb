#include "platform/user/edit_lines.h"

#include "platform/base/parts.h"

#include <algorithm>
#include <cstdlib>
#include <cwctype>
#include <iterator>

namespace platform {
namespace {

constexpr std::size_t kLongestRun = 256;
constexpr std::size_t kLongParagraph = 3000; // which takes a moment to break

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

// Behind a tab if there is one near, so that the next ones count from there, or behind a blank, and
// never within a character.
std::size_t FindCut(EditText const& text, std::size_t start, std::size_t end)
{
    auto const half = start + (end - start) / 2;
    auto const part = std::wstring_view(text.Get()).substr(half, end - half);
    for (wchar_t const sign : {L'\t', L' '}) {
        if (auto const found = part.rfind(sign); found != part.npos && found > 0)
            return half + found + 1;
    }
    auto const cut = text.GetCharacter(end).start;
    return cut > start ? cut : end;
}

// Puts the runs of the lines from one run to another where people see them.
void Order(std::vector<EditLines::Run>& runs, std::size_t first, std::size_t last)
{
    while (first > 0 && runs[first - 1].line == runs[first].line)
        --first;
    std::vector<unsigned char> levels;
    std::vector<int> fromLeft;
    for (auto end = first; first <= last && first < runs.size(); first = end) {
        levels.clear();
        for (; end < runs.size() && runs[end].line == runs[first].line; ++end)
            levels.push_back(runs[end].direction.level);
        fromLeft.resize(levels.size());
        GetCharacters().Order(levels.data(), levels.size(), fromLeft.data());
        int x = 0, order = 0;
        for (int const each : fromLeft) {
            auto& run = runs[first + static_cast<std::size_t>(each)];
            run.order = order++;
            run.x = x;
            x += run.width;
        }
    }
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
    for (auto run = mRuns.begin(); run != mRuns.end(); ++run) {
        bool const begins = run == mRuns.begin() || std::prev(run)->end != run->start;
        bool const ends = std::next(run) == mRuns.end() || std::next(run)->start != run->end;
        run->isRough |= !begins || !ends || run->width > mBreakWidth;
    }
}

void EditLines::DiscardLayout()
{
    mRuns.clear();
    mWidest.reset();
}

void EditLines::Update(EditText::Replaced change)
{
    if (mRuns.empty())
        return;
    auto const added = mText.begin() + static_cast<std::ptrdiff_t>(change.place);
    if (!mDirections.empty())
        change = UpdateDirections(change);
    else if (!mMask
        && std::any_of(added, added + static_cast<std::ptrdiff_t>(change.added), MayRunLeft))
        return DiscardLayout();
    LayOutChange(change.place, change.removed, change.added);
}

void EditLines::LayOutChange(std::size_t place, std::size_t removed, std::size_t added)
{
    // What stands before it may have ended a line only because the word went on.
    auto const before = place && !IsLineEnd(place - 1) ? place - 1 : place;
    auto first = static_cast<std::size_t>(FindRun(before) - mRuns.begin());
    auto next = static_cast<std::size_t>(FindRun(place + removed) - mRuns.begin()) + 1;
    auto const goToLine = [&] {
        while (mRuns[first].goesOn)
            --first;
    };
    goToLine();
    // A word may move up, and both halves of a line's end may meet.
    if (first > 0) {
        auto const end = mRuns[first - 1].end;
        if (end == mRuns[first].start || GetNextStart(end) != mRuns[first].start)
            --first;
    }
    goToLine();
    while (next < mRuns.size() && mRuns[next].goesOn)
        ++next;
    for (auto i = next; i < mRuns.size(); ++i) {
        mRuns[i].start += added - removed;
        mRuns[i].end += added - removed;
    }
    LayOut(first, next);
}

// A line begins where the one before it ends, so this begins with the paragraph, unless it is long.
bool EditLines::Refine(int firstLine, int lastLine)
{
    if (mIncompleteLabels != CountIncompleteLabels() && HasFileHandle()) {
        mIncompleteLabels = CountIncompleteLabels();
        mRuns.clear();
        mWidest.reset();
        mLineHeight = 0;
        return true;
    }
    auto i = static_cast<std::size_t>(FindRunOfLine(firstLine) - mRuns.data());
    auto const start = mRuns[i].start;
    auto const isNear = [&](Run const& run) { return start - run.start < kLongParagraph; };
    while (
        i > 0 && (mRuns[i].goesOn || (mRuns[i - 1].end == mRuns[i].start && isNear(mRuns[i - 1]))))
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
    int width = 0;
    for (auto const* run = FindRunOfLine(line); run; run = FindNext(run))
        width = std::max(width, GetReach(*run));
    return width;
}

std::pair<std::size_t, std::size_t> EditLines::GetRange(int line) const
{
    auto const* run = FindRunOfLine(line);
    auto const start = run->start;
    while (auto const* const next = FindNext(run))
        run = next;
    return {start, run->end};
}

// The edge of a line is beside whatever runs like the line, even if nothing there does.
bool EditLines::StandsOutside(Gap const& gap, Run const& run) const
{
    return !run.direction.IsOfLine()
        && gap.place == (gap.side == Gap::BehindLast ? run.start : run.end);
}

int EditLines::GetX(Gap const& gap) const
{
    auto const& run = *FindRun(gap);
    if (StandsOutside(gap, run))
        return (gap.side == Gap::BeforeNext) == run.direction.LineRunsRight() ? GetWidth(run.line)
                                                                              : 0;
    return run.x + MakeLabel(run)->GetX(std::min(gap.place, run.end) - run.start);
}

// A Hebrew word in an English line goes on before those of its letters that are there.
Gap EditLines::GetWrittenFrom(Gap const& gap) const
{
    auto const& run = *FindRun(gap);
    bool const isOther = !run.direction.IsOfLine() && !StandsOutside(gap, run);
    return isOther ? Gap{run.start, Gap::BeforeNext} : gap;
}

Gap EditLines::FindGap(int line, int x) const
{
    auto const* run = FindRunOfLine(line);
    auto const end = GetEnd(line);
    if (x < 0 || x >= GetWidth(line))
        return (x >= 0) == run->direction.LineRunsRight() ? end : GetGap(run->start);
    for (auto const* next = run; next; next = FindNext(next)) {
        if (run->x > x ? next->x < run->x : next->x <= x && next->x >= run->x)
            run = next;
    }

    auto const label = MakeLabel(*run);
    auto place = run->start + label->FindPlace(x - run->x);
    if (place > end.place)
        return end;
    // Keys have a place at both ends of a character, however many signs it has. Labels know others.
    if (auto const character = mEditText.GetCharacter(place); character.end - character.start > 1) {
        auto const start = std::max(character.start, run->start);
        auto const next = std::min(character.end, run->end);
        auto const getDistance = [&](std::size_t each) {
            return std::abs(x - run->x - label->GetX(each - run->start));
        };
        place = getDistance(start) < getDistance(next) ? start : next;
    }
    auto const inRun = place - run->start;
    bool const isLeft = x - run->x < label->GetX(inRun);
    bool const isBehind = place == run->end || isLeft == run->direction.RunsRight();
    return {place, inRun && isBehind ? Gap::BehindLast : Gap::BeforeNext};
}

Gap EditLines::GetGap(std::size_t place) const
{
    auto const next = FindRun(place);
    bool isBehind = place > next->start && (place < next->end || next->direction.IsOfLine());
    if (place == next->start && next != mRuns.begin() && std::prev(next)->end == place) {
        auto const last = std::prev(next);
        isBehind =
            last->line == next->line && last->direction.IsOfLine() && !next->direction.IsOfLine();
    } else if (place == next->start) {
        isBehind = !next->direction.IsOfLine();
    }
    return {place, isBehind ? Gap::BehindLast : Gap::BeforeNext};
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

EditLines::Run const* EditLines::FindNeighbour(Run const& run, bool right) const
{
    int const wanted = run.order + (right ? 1 : -1);
    for (auto const* each = FindRunOfLine(run.line); each; each = FindNext(each)) {
        if (each->order == wanted)
            return each;
    }
    return nullptr;
}

// Goes on by what people see. Where runs of both directions meet are two gaps, and the one is taken
// that belongs to the run which runs like the line.
std::size_t EditLines::GetBeside(Gap const& gap, bool right) const
{
    bool const isForward = right == RunsRight(gap.place);
    auto const leave = [&](std::size_t place) {
        return isForward ? mEditText.GetNext(place) : mEditText.GetPrevious(place);
    };
    if (mDirections.empty())
        return leave(gap.place);

    auto const* run = &*FindRun(gap);
    auto const [start, end] = GetRange(run->line);
    auto place = gap.place;
    if (StandsOutside(gap, *run)) {
        if (isForward == (gap.side == Gap::BeforeNext))
            return leave(place);
        while (auto const* const outer = FindNeighbour(*run, !right))
            run = outer;
        place = run->GetEdge(!right);
    } else if (place == run->GetEdge(right)) {
        run = FindNeighbour(*run, right);
        if (!run)
            return leave(isForward ? end : start);
        place = run->GetEdge(!right);
    }

    bool const goesUp = right == run->direction.RunsRight();
    auto const edge = run->GetEdge(right);
    place = goesUp ? mEditText.GetNext(place) : mEditText.GetPrevious(place);
    if (goesUp ? place < edge : place > edge)
        return place;
    auto const* const next = FindNeighbour(*run, right);
    if (run->direction.IsOfLine() || (next && !next->direction.IsOfLine()))
        return edge;
    return next ? next->GetEdge(!right) : isForward ? end : start;
}

EditLines::Run const* EditLines::FindRunOfLine(int line) const
{
    auto const& runs = GetRuns();
    auto const isBefore = [](Run const& run, int wanted) { return run.line < wanted; };
    return &*std::lower_bound(runs.begin(), runs.end(), line, isBefore);
}

EditLines::Run const* EditLines::FindNext(Run const* run) const
{
    return run != &mRuns.back() && run[1].line == run->line ? run + 1 : nullptr;
}

EditLines::Runs const& EditLines::GetRuns() const
{
    if (mRuns.empty()) {
        bool const runsLeft = !mMask && std::any_of(mText.begin(), mText.end(), MayRunLeft);
        mDirections = runsLeft ? FindDirections(0, mText.size()) : std::vector<Direction>();
        mRuns = MeasureAnew(0, 0, kLettersAtOnce).runs;
        Place(mRuns, nullptr);
        if (runsLeft)
            Order(mRuns, 0, mRuns.size());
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

std::unique_ptr<Label> EditLines::MakeLabel(Run const& run) const
{
    auto const writing = mDirections.empty() ? Writing::ByFirstLetter
        : run.direction.RunsRight()          ? Writing::FromLeft
                                             : Writing::FromRight;
    return MakeLabel(mText.substr(run.start, run.end - run.start), writing);
}

std::unique_ptr<Label> EditLines::MakeLabel(std::wstring text, Writing writing) const
{
    if (mMask)
        return platform::MakeLabel(std::wstring(text.size(), mMask), mFont);
    // A field of one line shows them as blanks.
    std::replace_if(text.begin(), text.end(), EndsLine, L' ');
    return platform::MakeLabel(text, mFont, writing);
}

bool EditLines::IsLineEnd(std::size_t place) const
{
    return mBreaks != Breaks::None && place < mText.size() && EndsLine(mText[place]);
}

std::size_t EditLines::FindLineEnd(std::size_t start, std::size_t limit) const
{
    while (start < limit && !IsLineEnd(start))
        ++start;
    return start;
}

std::size_t EditLines::GetNextStart(std::size_t end) const
{
    if (!IsLineEnd(end))
        return end;
    return end + (mText[end] == L'\r' && mText[end + 1] == L'\n' ? 2 : 1);
}

EditLines::Run EditLines::MeasureRun(std::size_t start, std::size_t end) const
{
    Run run = {start, end, 0, 0, 0};
    if (start < end && !mDirections.empty())
        run.direction = mDirections[start];
    run.width = MakeLabel(run)->GetSize().cx;
    return run;
}

// The next run, or several. It ends where wanted if it may be that long.
EditLines::Runs EditLines::Measure(std::size_t start, std::size_t wantedEnd) const
{
    if (mBreaks == Breaks::AtWords)
        return BreakAtWords(start);
    auto end = FindTurn(start, FindLineEnd(start, std::min(wantedEnd, start + kLongestRun + 1)));
    if (end - start > kLongestRun)
        end = FindCut(mEditText, start, start + kLongestRun / 2);
    return {MeasureRun(start, end)};
}

// To be broken when somebody gets there
EditLines::Run EditLines::GetRoughLine(std::size_t start, std::size_t length) const
{
    auto const end = FindLineEnd(start, std::min(start + length + 1, mText.size()));
    return {start, end - start > length ? FindCut(mEditText, start, start + length) : end, 0, 0, 0,
        true};
}

EditLines::Runs EditLines::BreakAtWords(std::size_t start) const
{
    // Others than the first line may begin with letters that run otherwise.
    auto writing = Writing::ByFirstLetter;
    if (!mDirections.empty() && start < mText.size())
        writing =
            mDirections[start].LineRunsRight() ? Writing::BeginsAtLeft : Writing::BeginsAtRight;
    for (auto length = kLongestRun;; length *= 2) {
        auto const end = FindLineEnd(start, std::min(start + length, mText.size()));
        auto const label = MakeLabel(mText.substr(start, end - start), writing);
        label->SetWidth(mBreakWidth);
        auto lines = label->GetLines();
        bool const isWhole = end == mText.size() || IsLineEnd(end);
        if (!isWhole)
            lines.pop_back(); // more may fit in there
        Runs runs;
        for (auto const& line : lines) {
            if (mDirections.empty())
                runs.push_back({start + line.start, start + line.end, 0, 0, line.width});
            else
                AddBrokenLine(start + line.start, start + line.end, runs);
        }
        if (!runs.empty())
            return runs;
    }
}

// Blanks at its end stand at the end for the eye, too.
void EditLines::AddBrokenLine(std::size_t start, std::size_t end, Runs& runs) const
{
    auto lastLetter = end;
    while (lastLetter > start && std::iswspace(std::wint_t(mText[lastLetter - 1])))
        --lastLetter;
    auto const findEnd = [&](std::size_t place) {
        auto const turn = FindTurn(place, lastLetter);
        bool const isOfLine = mDirections[place].level == mDirections[place].ofLine;
        return turn == lastLetter && isOfLine ? end : turn; // a tab leads on from the letters
    };
    auto place = start;
    do {
        bool const isBlank = place == lastLetter;
        auto run = MeasureRun(place, isBlank ? end : findEnd(place));
        if (isBlank)
            run.direction.level = run.direction.ofLine;
        run.goesOn = place > start;
        runs.push_back(run);
        place = run.end;
    } while (place < end);
}

// Measures anew what the runs from the first to before the next hold, and what behind them begins
// elsewhere now.
void EditLines::LayOut(std::size_t first, std::size_t next, std::size_t lettersAtOnce)
{
    auto fresh = MeasureAnew(mRuns[first].start, next, lettersAtOnce);
    Splice(first, fresh.next, std::move(fresh.runs));
}

// Goes on until the fresh runs meet the old ones, from the next one on. Where they pass one of
// these without that, as in a long paragraph without blanks, what is left before the one behind it
// stays rough. So do all lines behind the letters that are measured at once.
EditLines::Fresh EditLines::MeasureAnew(
    std::size_t start, std::size_t next, std::size_t lettersAtOnce) const
{
    Runs fresh;
    std::size_t letters = 0; // measured so far, also in vain, where a line may not end yet
    std::size_t guessedLength = 0; // of the lines that stay rough
    for (auto old = next;;) {
        if (mBreaks == Breaks::AtWords && letters > lettersAtOnce && !guessedLength)
            guessedLength = GuessLength(fresh, mBreakWidth);
        auto const oldStart = old < mRuns.size() ? mRuns[old].start : mText.size();
        auto const more =
            guessedLength ? Runs{GetRoughLine(start, guessedLength)} : Measure(start, oldStart);
        auto const end = more.back().end;
        letters += IsLineEnd(end) ? end - start : kLongestRun;

        auto const meeting = FindMeeting(more, old);
        fresh.insert(
            fresh.end(), more.begin(), more.begin() + static_cast<std::ptrdiff_t>(meeting.count));
        old = meeting.old;
        if (meeting.isThere)
            return {std::move(fresh), old};
        start = GetNextStart(end);
        if (old > next && old < mRuns.size()) {
            fresh.push_back({start, mRuns[old].start, 0, 0, 0, /*isRough=*/true});
            return {std::move(fresh), old};
        }
    }
}

// Where runs of both begin at the same place, or end the text; of a broken line, the first ones. If
// there is none, it answers what is behind all of the fresh runs.
EditLines::Meeting EditLines::FindMeeting(Runs const& fresh, std::size_t old) const
{
    for (std::size_t count = 1;; ++count) {
        bool const isLast = count == fresh.size();
        if (!isLast && fresh[count].goesOn)
            continue;
        auto const end = fresh[count - 1].end, start = GetNextStart(end);
        while (old < mRuns.size() && (mRuns[old].start < start || mRuns[old].goesOn))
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
    if (!mDirections.empty()) {
        Order(mRuns, first, first + fresh.size());
        mWidest.reset();
    }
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
    bool const goesOn = run.goesOn || (run.start == before.end && mBreaks != Breaks::AtWords);
    run.line = goesOn ? before.line : before.line + 1;
    run.x = goesOn ? GetReach(before) : 0;
}

// Of the characters from one to before another
std::vector<EditLines::Direction> EditLines::FindDirections(
    std::size_t start, std::size_t end) const
{
    std::vector<Direction> directions;
    directions.reserve(end - start);
    std::vector<unsigned char> levels;
    while (start < end) {
        auto const lineEnd = FindLineEnd(start, end);
        levels.resize(lineEnd - start);
        auto const ofLine = GetCharacters().FindLevels(
            std::wstring_view(mText).substr(start, levels.size()), levels.data());
        for (auto const level : levels)
            directions.push_back({level, ofLine});
        if (lineEnd < end)
            directions.emplace_back();
        start = lineEnd + 1;
    }
    return directions;
}

// Where the direction next changes
std::size_t EditLines::FindTurn(std::size_t start, std::size_t end) const
{
    while (!mDirections.empty() && start + 1 < end && mDirections[start + 1] == mDirections[start])
        ++start;
    return mDirections.empty() || start == end ? end : start + 1;
}

// A letter may turn what is written beside it, unless it follows one that runs like it. The answer
// has all that is changed by it.
EditText::Replaced EditLines::UpdateDirections(EditText::Replaced const& change)
{
    auto const added = mText.begin() + static_cast<std::ptrdiff_t>(change.place);
    auto const runsOn = [&](wchar_t c) { return GetCharacters().RunAlike(added[-1], c); };
    if (change.place > 0 && !change.removed
        && std::all_of(added, added + static_cast<std::ptrdiff_t>(change.added), runsOn)) {
        auto const direction = mDirections[change.place - 1];
        mDirections.insert(mDirections.begin() + static_cast<std::ptrdiff_t>(change.place),
            change.added, direction);
        return change;
    }

    auto start = change.place;
    while (start > 0 && !IsLineEnd(start - 1))
        --start;
    auto const end = FindLineEnd(change.place + change.added, mText.size());
    auto const fresh = FindDirections(start, end);
    auto const oldEnd = end + change.removed - change.added;
    auto const old = mDirections.begin() + static_cast<std::ptrdiff_t>(start);
    auto const oldLast = mDirections.begin() + static_cast<std::ptrdiff_t>(oldEnd);

    auto const before = static_cast<std::ptrdiff_t>(change.place - start);
    auto const behind = static_cast<std::ptrdiff_t>(end - change.place - change.added);
    auto const first = std::mismatch(fresh.begin(), fresh.begin() + before, old).first;
    auto const last =
        std::mismatch(fresh.rbegin(), fresh.rbegin() + behind, std::make_reverse_iterator(oldLast))
            .first.base();
    EditText::Replaced turned;
    turned.place = start + static_cast<std::size_t>(first - fresh.begin());
    turned.added = static_cast<std::size_t>(last - first);
    turned.removed = turned.added + change.removed - change.added;
    mDirections.insert(mDirections.erase(old, oldLast), fresh.begin(), fresh.end());
    return turned;
}

} // namespace platform
