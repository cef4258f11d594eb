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
    return std::max(GetHeight(GetTextArea()) / mLines.GetLineHeight(), 1);
}

int EditView::GetFirstLine() const
{
    return std::max(std::min(mFirstLine, mLines.GetCount() - GetPageSize()), 0);
}

// Each line begins at the side where its first letter does.
int EditView::GetLeft(int line) const
{
    auto const area = GetTextArea();
    bool const isCentred = mWindow.Is(ES_CENTER);
    bool const beginsAtRight = !mLines.RunsRight(mLines.GetRange(line).first);
    if (!beginsAtRight && !isCentred && !mWindow.Is(ES_RIGHT))
        return area.left - GetScrolledX();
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
    return {IsWrapped() ? std::clamp(x, area.left, std::max(area.left, area.right - 1)) : x,
        (line - GetFirstLine()) * mLines.GetLineHeight()};
}

Gap EditView::FindGap(POINT point) const
{
    int const row = static_cast<int>(std::floor(double(point.y) / mLines.GetLineHeight()));
    int const line = std::max(std::min(GetFirstLine() + row, mLines.GetCount() - 1), 0);
    return mLines.FindGap(line, point.x - GetLeft(line));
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
        bar.place = {0, area.bottom, area.right + mRightMargin, client.bottom};
        bar.total = mLines.GetWidth() + 1;
        bar.shown = GetWidth(area);
        bar.position = GetScrolledX();
    }
    return bar;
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

// For who asks for their numbers. What shows stays.
void EditView::RefineLines()
{
    auto const first = mLines.GetRange(GetFirstLine()).first;
    mLines.Refine();
    mFirstLine = mLines.Find(first);
}

// That may move what lies below. The first line stays, or the end if that showed.
void EditView::RefineShown(int pagesBeyond)
{
    int const page = GetPageSize(), beyond = page * pagesBeyond;
    bool const showsEnd = mFirstLine > 0 && mFirstLine >= mLines.GetCount() - page;
    int line = GetFirstLine();
    auto first = mLines.GetRange(line).first;
    while (mLines.Refine(std::max(line - beyond, 0), line + page + beyond)) {
        mFirstLine = showsEnd ? mLines.GetCount() : mLines.Find(first);
        mFirstLine = line = GetFirstLine();
        first = mLines.GetRange(line).first;
    }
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
    if (BeginsAtRight())
        return std::max(GetLongestScroll() - mScrolledX, 0);
    return IsWrapped() || !mScrolledX ? 0 : std::clamp(mScrolledX, 0, GetLongestScroll());
}

void EditView::ScrollTo(int line, int x)
{
    mFirstLine = line;
    mScrolledX = BeginsAtRight() ? std::max(GetLongestScroll() - x, 0) : x;
    mFirstLine = GetFirstLine();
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
        ScrollTo(mFirstLine, to);
}

void EditView::ScrollTo(Gap const& caret)
{
    int const line = mLines.Find(caret);
    int left = GetScrolledX();
    if (!IsWrapped()) {
        int const x = GetLeft(line) + left - GetTextArea().left + mLines.GetX(caret);
        left = std::min(std::max(left, x + 1 - GetWidth(GetTextArea())), x);
    }
    ScrollTo(std::max(std::min(GetFirstLine(), line), line - GetPageSize() + 1), left);
    int const row = mLines.Find(caret) - GetFirstLine();
    if (row < 0 || row >= GetPageSize())
        ScrollTo(caret); // lines above it were broken only now
}

} // namespace platform
