#include "platform/user/edit_lines.h"

#include <algorithm>
#include <glib.h>
#include <iterator>

namespace platform {
namespace {

constexpr std::size_t kLongestRun = 256;
constexpr std::size_t kRunsAtFirst = 10000; // which take no time that people notice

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

// Behind a blank if there is one near, and never between a letter and its accents.
std::size_t FindGap(std::wstring const& text, std::size_t start, std::size_t end)
{
    auto const blank = text.rfind(L' ', end - 1);
    if (blank != text.npos && blank > start + (end - start) / 2)
        return blank + 1;
    while (end > start + 1 && g_unichar_iszerowidth(static_cast<gunichar>(text[end])))
        --end;
    return end;
}

} // namespace

void EditLines::SetFont(HFONT font)
{
    mFont = font;
    mLineHeight = 0;
    LayOutAnew();
}

void EditLines::SetMask(wchar_t mask)
{
    mMask = mask;
    LayOutAnew();
}

void EditLines::SetBreaks(Breaks breaks, int width)
{
    width = breaks == Breaks::AtWords ? std::max(width, 1) : 0;
    if (breaks == mBreaks && width == mBreakWidth)
        return;
    mBreaks = breaks;
    mBreakWidth = width;
    LayOutAnew();
}

void EditLines::LayOutAnew()
{
    mRuns.clear();
    mWidest.reset();
}

void EditLines::NoteChange(std::size_t place, std::size_t removed, std::size_t added)
{
    if (mRuns.empty())
        return;
    auto first = static_cast<std::size_t>(FindRun(place) - mRuns.begin());
    auto const next = static_cast<std::size_t>(FindRun(place + removed) - mRuns.begin()) + 1;
    // A word may move up, and both halves of a line's end may meet.
    if (first > 0) {
        auto const end = mRuns[first - 1].end;
        if (end == mRuns[first].start || GetNextStart(end) != mRuns[first].start)
            --first;
    }
    for (auto i = next; i < mRuns.size(); ++i) {
        mRuns[i].start += added - removed;
        mRuns[i].end += added - removed;
    }
    LayOut(first, next);
}

void EditLines::Settle(int firstLine, int lastLine) const
{
    auto const& runs = GetRuns();
    auto i = static_cast<std::size_t>(FindRunOfLine(firstLine) - runs.data());
    for (; i < runs.size() && runs[i].line <= lastLine; ++i) {
        if (runs[i].isRough)
            LayOut(i, i + 1);
    }
}

void EditLines::Settle() const
{
    auto const& runs = GetRuns();
    auto const isRough = [](Run const& run) { return run.isRough; };
    auto const first = std::find_if(runs.begin(), runs.end(), isRough);
    if (first != runs.end())
        LayOut(static_cast<std::size_t>(first - runs.begin()), runs.size());
}

int EditLines::GetLineHeight() const
{
    if (!mLineHeight)
        mLineHeight = platform::MakeLabel(L"X", mFont)->GetSize().cy;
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
    auto const* run = FindRunOfLine(line);
    while (auto const* const next = FindNext(run))
        run = next;
    return GetReach(*run);
}

std::pair<std::size_t, std::size_t> EditLines::GetRange(int line) const
{
    auto const* run = FindRunOfLine(line);
    auto const start = run->start;
    while (auto const* const next = FindNext(run))
        run = next;
    return {start, run->end};
}

int EditLines::GetX(std::size_t place) const
{
    auto const& run = *FindRun(place);
    return run.x + MakeLabel(run)->GetX(std::min(place, run.end) - run.start);
}

std::size_t EditLines::FindPlace(int line, int x) const
{
    auto const* run = FindRunOfLine(line);
    for (auto const* next = run; next && next->x <= x; next = FindNext(next))
        run = next;
    return run->start + MakeLabel(*run)->FindPlace(x - run->x);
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
    if (mRuns.empty())
        LayOut(0, 0);
    return mRuns;
}

EditLines::Runs::const_iterator EditLines::FindRun(std::size_t place) const
{
    auto const& runs = GetRuns();
    auto const isBefore = [](std::size_t wanted, Run const& run) { return wanted < run.start; };
    return std::prev(std::upper_bound(runs.begin(), runs.end(), place, isBefore));
}

std::unique_ptr<Label> EditLines::MakeLabel(std::wstring text) const
{
    if (mMask)
        return platform::MakeLabel(std::wstring(text.size(), mMask), mFont);
    // A field of one line shows them as blanks.
    std::replace_if(
        text.begin(), text.end(), [](wchar_t c) { return c == L'\r' || c == L'\n'; }, L' ');
    return platform::MakeLabel(text, mFont);
}

bool EditLines::IsLineEnd(std::size_t place) const
{
    return mBreaks != Breaks::None && place < mText.size()
        && (mText[place] == L'\r' || mText[place] == L'\n');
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
    return end + (mText.compare(end, 2, L"\r\n") == 0 ? 2 : 1);
}

// The next run, or several. It ends where wanted if it may be that long.
EditLines::Runs EditLines::Measure(std::size_t start, std::size_t wantedEnd) const
{
    if (mBreaks == Breaks::AtWords)
        return BreakAtWords(start);
    auto end = FindLineEnd(start, std::min(wantedEnd, start + kLongestRun + 1));
    if (end - start > kLongestRun)
        end = FindGap(mText, start, start + kLongestRun / 2);
    return {{start, end, 0, 0, static_cast<int>(MakeLabel(start, end)->GetSize().cx)}};
}

// To be broken when somebody gets there
EditLines::Runs EditLines::GetRoughLine(std::size_t start) const
{
    return {{start, FindLineEnd(start, mText.size()), 0, 0, 0, true}};
}

EditLines::Runs EditLines::BreakAtWords(std::size_t start) const
{
    for (auto length = kLongestRun;; length *= 2) {
        auto const end = FindLineEnd(start, std::min(start + length, mText.size()));
        auto const label = MakeLabel(start, end);
        label->SetWidth(mBreakWidth);
        Runs runs;
        for (auto const& line : label->GetLines())
            runs.push_back({start + line.start, start + line.end, 0, 0, line.width});
        if (end == mText.size() || IsLineEnd(end))
            return runs;
        runs.pop_back(); // more may fit in there
        if (!runs.empty())
            return runs;
    }
}

// Replaces the runs from the first to before the next, and further ones until the old and the new
// begin at the same place again, or to no avail. What is left between them then is rough.
void EditLines::LayOut(std::size_t first, std::size_t next) const
{
    Runs fresh;
    auto start = mRuns.empty() ? 0 : mRuns[first].start;
    bool isDone = false;
    auto const firstKnown = next;
    while (!isDone) {
        auto const wantedEnd = next < mRuns.size() ? mRuns[next].start : mText.size();
        bool const isFarOff =
            mRuns.empty() && mBreaks == Breaks::AtWords && fresh.size() > kRunsAtFirst;
        for (auto run : isFarOff ? GetRoughLine(start) : Measure(start, wantedEnd)) {
            if (!fresh.empty() || first > 0)
                Place(run, fresh.empty() ? mRuns[first - 1] : fresh.back());
            fresh.push_back(run);
            start = GetNextStart(run.end);
            while (next < mRuns.size() && mRuns[next].start < start)
                ++next;
            isDone = next < mRuns.size() ? mRuns[next].start == start : run.end == mText.size();
            if (isDone)
                break;
        }
        if (!isDone && next > firstKnown && next < mRuns.size()) {
            Run rest = {start, mRuns[next].start, 0, 0, 0, true};
            Place(rest, fresh.back());
            fresh.push_back(rest);
            isDone = true;
        }
    }

    // The rest of the last line moves sideways, all behind it up or down.
    auto const endsLine = [&](Run const& run) { return run.line != mRuns[next].line; };
    auto const rest = mRuns.begin() + static_cast<std::ptrdiff_t>(next);
    auto const restEnd = std::find_if(rest, mRuns.end(), endsLine);
    auto const replaced = mRuns.begin() + static_cast<std::ptrdiff_t>(first);
    if (mWidest && FindWidest(replaced, restEnd) == *mWidest)
        mWidest.reset(); // another line may be the widest now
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

    auto const kept = std::min(fresh.size(), next - first);
    auto const place = std::copy_n(fresh.begin(), kept, replaced);
    mRuns.erase(place, rest);
    mRuns.insert(place, fresh.begin() + static_cast<std::ptrdiff_t>(kept), fresh.end());
}

// Behind another run, in the same line unless that has ended.
void EditLines::Place(Run& run, Run const& before) const
{
    bool const goesOn = run.start == before.end && mBreaks != Breaks::AtWords;
    run.line = goesOn ? before.line : before.line + 1;
    run.x = goesOn ? GetReach(before) : 0;
}

} // namespace platform
