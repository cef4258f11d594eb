/*
 * Turns places in the text into pixels of the window and back, and decides which lines are shown.
 * What is scrolled is kept as a place in the text and as a distance from the side where the text
 * begins; line numbers are worked out from these on each call, since breaks may shift. Around a
 * change, a Hold method fixes the first line while the old lines still stand, Follow moves the
 * kept places along with the text, and KeepCaret then settles what stays in view.
 */
#include "platform/user/edit_view.h"

#include <algorithm>
#include <cmath>

namespace platform {

RECT EditView::GetTextArea() const
{
    auto area = GetClientArea(mWindow);
    area.left += mLeftMargin;
    area.right -= mRightMargin + (mWindow.Is(WS_VSCROLL) ? ScrollBar::GetThickness() : 0);
    area.bottom -= mWindow.Is(WS_HSCROLL) ? ScrollBar::GetThickness() : 0;
    return area;
}

int EditView::GetPageSize() const
{
    // A line that fits only in part does not count: 50 pixels with lines of 16 make 3. At least 1,
    // even in a field lower than a line, so that paging still moves.
    return std::max(GetHeight(GetTextArea()) / mLines.GetLineHeight(), 1);
}

int EditView::GetFirstLine() const
{
    if (mFirst == 0)
        return 0; // whatever the text, which need not be laid out yet
    return std::max(std::min(mLines.Find(mFirst), mLines.GetCount() - GetPageSize()), 0);
}

// Each line begins at the side where its first letter does.
int EditView::GetLeft(int line) const
{
    auto const area = GetTextArea();
    bool const isCentred = mWindow.Is(ES_CENTER);
    bool const beginsAtRight = !mLines.RunsRight(mLines.GetRange(line).first);
    if (!beginsAtRight && !isCentred && !mWindow.Is(ES_RIGHT))
        return area.left - GetScrolledX();
    // Unwrapped lines are aligned within the widest one, not the field. In a field of 200 with a
    // longest line of 299, this is 300; a line of 99 at the right then starts at 200, or at 100
    // when scrolled by 100.
    int const width = GetWidth(area) + (IsWrapped() ? 0 : GetLongestScroll());
    int const room = width - mLines.GetWidth(line) - 1; // the caret needs some
    if (isCentred)
        return area.left + std::max(room / 2, 0) - GetScrolledX();
    // Blanks at the end of a broken line go beyond the field.
    return area.left + (beginsAtRight ? room : std::max(room, 0)) - GetScrolledX();
}

POINT EditView::GetPosition(Gap const& gap) const
{
    int const line = mLines.Find(gap);
    int const x = GetLeft(line) + mLines.GetX(gap);
    auto const area = GetTextArea(); // beyond which blanks go
    // The inner maximum keeps the bounds in order for a field without width, as std::clamp
    // requires.
    return {IsWrapped() ? std::clamp(x, area.left, std::max(area.left, area.right - 1)) : x,
        (line - GetFirstLine()) * mLines.GetLineHeight()};
}

Gap EditView::FindGap(POINT point) const
{
    // Rounds down, since a plain division would put a point just above the field into row 0
    // instead of -1.
    int const row = static_cast<int>(std::floor(double(point.y) / mLines.GetLineHeight()));
    int const line = std::max(std::min(GetFirstLine() + row, mLines.GetCount() - 1), 0);
    return mLines.FindGap(line, point.x - GetLeft(line));
}

POINT EditView::GetNearest(POINT point) const
{
    auto const area = GetTextArea();
    return {std::max(std::min(point.x, area.right - 1), area.left),
        std::max(std::min(point.y, area.bottom - 1), area.top)};
}

ScrollBar EditView::GetScrollBar(bool isVertical) const
{
    auto const area = GetTextArea();
    auto const client = GetClientArea(mWindow);
    ScrollBar bar;
    bar.isVertical = isVertical;
    if (isVertical && mWindow.Is(WS_VSCROLL)) {
        bar.place = {client.right - ScrollBar::GetThickness(), 0, client.right, area.bottom};
        bar.total = mLines.GetCount();
        bar.shown = GetPageSize();
        bar.position = GetFirstLine();
    } else if (!isVertical && mWindow.Is(WS_HSCROLL)) {
        // Ends where a vertical bar begins, so the corner between the two stays free.
        bar.place = {0, area.bottom, area.right + mRightMargin, client.bottom};
        bar.total = mLines.GetWidth() + 1;
        bar.shown = GetWidth(area);
        bar.position = GetScrolledX();
    }
    return bar;
}

bool EditView::MayScroll(bool isVertical) const
{
    return IsMultiLine()
        && (isVertical ? mLines.GetCount() > GetPageSize()
                       : !IsWrapped() && GetLongestScroll() > 0);
}

void EditView::BreakLines()
{
    using Breaks = EditLines::Breaks;
    auto const breaks = IsWrapped() ? Breaks::AtWords
        : IsMultiLine()             ? Breaks::AtEnds
                                    : Breaks::None;
    mLines.SetBreaks(breaks, GetWidth(GetTextArea()));
    RedrawAll();
}

void EditView::RefineShown(int pagesBeyond)
{
    int const page = GetPageSize(), beyond = page * pagesBeyond;
    int line = GetFirstLine();
    while (mLines.Refine(std::max(line - beyond, 0), line + page + beyond))
        line = GetFirstLine();
}

// Else a long text would show its end first.
bool EditView::BeginsAtRight() const
{
    return !IsWrapped() && !mLines.RunsRight(0);
}

int EditView::GetLongestScroll() const
{
    int const width = mLines.GetWidth() + 1; // the caret stands behind the text
    return std::max(width - GetWidth(GetTextArea()), 0);
}

int EditView::GetScrolledX() const
{
    // Here the distance counts from the right: with a longest scroll of 100, a stored 0 gives 100,
    // which shows the beginning.
    if (BeginsAtRight())
        return std::max(GetLongestScroll() - mScrolledX, 0);
    return IsWrapped() || !mScrolledX ? 0 : std::clamp(mScrolledX, 0, GetLongestScroll());
}

void EditView::ScrollToStart()
{
    mFirst = 0;
    mScrolledX = 0;
    mWriting.reset();
}

void EditView::ScrollTo(int line, int x)
{
    bool const isEnd = line > 0 && line >= mLines.GetCount() - GetPageSize();
    mFirst = isEnd ? kEnd : mLines.GetRange(std::max(line, 0)).first;
    mWriting.reset();
    mScrolledX = BeginsAtRight() ? std::max(GetLongestScroll() - x, 0) : x;
    if (!BeginsAtRight())
        mScrolledX = GetScrolledX();
    RefineShown();
    Redraw();
}

void EditView::Scroll(ScrollBar const& bar, int by)
{
    int const to = bar.position + by;
    if (bar.isVertical) // there may be more lines by now than when the bar was taken hold of
        ScrollTo(to < bar.total - bar.shown ? to : mLines.GetCount(), GetScrolledX());
    else
        ScrollTo(GetFirstLine(), to);
}

void EditView::ScrollSideways(Gap const& caret)
{
    if (IsWrapped())
        return;
    int const line = mLines.Find(caret), left = GetScrolledX();
    // GetLeft has the scrolling taken off already; adding it again gives a distance that does not
    // depend on it.
    int const x = GetLeft(line) + left - GetTextArea().left + mLines.GetX(caret);
    // In a field of 200, a caret at 250 scrolls from 0 to 51, just enough to show it, and one at
    // 30 scrolls from 100 back to 30.
    ScrollTo(GetFirstLine(), std::min(std::max(left, x + 1 - GetWidth(GetTextArea())), x));
}

void EditView::ScrollTo(Gap const& caret)
{
    ScrollSideways(caret);
    int const line = mLines.Find(caret);
    ScrollTo(std::max(std::min(GetFirstLine(), line), line - GetPageSize() + 1), GetScrolledX());
    int const row = mLines.Find(caret) - GetFirstLine();
    if (row < 0 || row >= GetPageSize())
        return ScrollTo(caret); // lines above it were broken only now
}

// What is typed there pushes others away, and does not move itself.
void EditView::HoldFirstLine()
{
    mFirst = mLines.GetRange(GetFirstLine()).first;
}

// Who sees a short text as a whole goes on reading at its end only if more is added there.
void EditView::HoldWhatIsRead(bool isAppended)
{
    if (ReadsEnd() && (isAppended || GetFirstLine() > 0))
        mFirst = kEnd;
    else
        HoldFirstLine();
}

bool EditView::ReadsEnd() const
{
    bool const isInView = GetFirstLine() + GetPageSize() >= mLines.GetCount();
    return isInView && (!mWriting || mWriting->place == kEnd);
}

void EditView::Follow(EditText::Replaced const& change)
{
    // kEnd must not be moved like a place: 3 units replaced by 5 would make it wrap around to 1.
    if (mFirst != kEnd)
        mFirst = change.Follow(mFirst);
    if (mWriting && mWriting->place != kEnd)
        mWriting->place = change.Follow(mWriting->place);
}

bool EditView::IsInView(Gap const& caret) const
{
    auto const area = GetTextArea();
    int const row = mLines.Find(caret) - GetFirstLine();
    int const x = GetPosition(caret).x;
    return row >= 0 && row < GetPageSize() && x >= area.left && x < area.right;
}

void EditView::KeepCaret(std::optional<Gap> const& caret)
{
    if (mWriting && caret && mWriting->place == caret->place)
        mWriting = caret; // a line may end there now, which has two sides
    if (mWriting && !IsInView(*mWriting))
        ScrollTo(*mWriting);
    // Only a caret that is in view by now is held on to; one elsewhere must not pull the view to
    // it at the next change.
    mWriting.reset();
    if (caret && IsInView(*caret))
        mWriting = caret;
    if (ReadsEnd() && GetFirstLine() > 0)
        mFirst = kEnd;
}

std::optional<Gap::Side> EditView::GetWritingSide(std::size_t place) const
{
    return mWriting && mWriting->place == place ? std::optional(mWriting->side) : std::nullopt;
}

} // namespace platform
