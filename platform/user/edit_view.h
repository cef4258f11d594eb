#pragma once

#include "platform/user/edit_lines.h"
#include "platform/user/scroll_bar.h"
#include "platform/user/window_internal.h"

namespace platform {

// What the window of an edit control shows of its lines, and where: aligned, scrolled, and beside
// its scroll bars. Points are those of the window.
class EditView {
public:
    EditView(Window& window, EditLines& lines) // borrowed
        : mWindow(window)
        , mLines(lines)
    {
        BreakLines();
    }

    bool IsMultiLine() const { return mWindow.Is(ES_MULTILINE); }
    void SetLeftMargin(int margin) { mLeftMargin = margin; }
    void SetRightMargin(int margin) { mRightMargin = margin; }
    void BreakLines(); // as wide as they may be now
    void RefineLines();
    void RefineShown(int pagesBeyond = 0); // and what keys come to from there
    void Redraw() const { AskToPaint(mWindow); } // what looks otherwise now
    void RedrawAll() const { InvalidateRect(mWindow.handle, nullptr, FALSE); }

    RECT GetTextArea() const;
    int GetPageSize() const; // in lines
    int GetFirstLine() const;
    int GetScrolledX() const;
    int GetLeft(int line) const;
    POINT GetPosition(Gap const& gap) const;
    Gap FindGap(POINT point) const;
    ScrollBar GetScrollBar(bool isVertical) const;

    void ScrollToStart() { mFirstLine = mScrolledX = 0; }
    void ScrollTo(int line, int x);
    void ScrollTo(Gap const& caret); // no further than it takes
    void Scroll(ScrollBar const& bar, int by); // from where the bar stands

private:
    bool IsWrapped() const { return IsMultiLine() && !mWindow.Is(ES_AUTOHSCROLL); }
    bool BeginsAtRight() const;
    int GetLongestScroll() const;

    Window& mWindow;
    EditLines& mLines;
    int mLeftMargin = 0, mRightMargin = 0;
    int mFirstLine = 0; // as last scrolled to: the text may have become shorter
    int mScrolledX = 0; // from where the text begins
};

} // namespace platform
