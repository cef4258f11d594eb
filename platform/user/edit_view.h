#pragma once

#include "platform/user/edit_lines.h"
#include "platform/user/scroll_bar.h"
#include "platform/user/window_internal.h"

#include <optional>

namespace platform {

// What the window of an edit control shows of its lines, and where: aligned, scrolled, and beside
// its scroll bars. Points are those of the window. The view holds on to a letter, not to the number
// of a line, and so shows the same text when lines come and go above it or break elsewhere. Where
// people write stays in view, too.
class EditView {
public:
    static constexpr std::size_t kEnd = std::wstring::npos; // of the text, wherever that is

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
    POINT GetNearest(POINT point) const; // within the text area
    ScrollBar GetScrollBar(bool isVertical) const;
    bool MayScroll(bool isVertical) const; // as people ask for, with or without a bar

    void ScrollToStart();
    void ScrollTo(int line, int x);
    void ScrollTo(Gap const& caret); // no further than it takes
    void ScrollSideways(Gap const& caret);
    void Scroll(ScrollBar const& bar, int by); // from where the bar stands

    // Around each change of the text. The end stays in view only if people read there.
    void HoldFirstLine();
    void HoldWhatIsRead(bool isAppended);
    void Follow(EditText::Replaced const& change);
    std::optional<Gap::Side> GetWritingSide(std::size_t place) const; // if people write there
    void KeepCaret(std::optional<Gap> const& caret); // in view, from now on and if it is there

private:
    bool ReadsEnd() const;
    bool IsInView(Gap const& caret) const;
    bool IsWrapped() const { return IsMultiLine() && !mWindow.Is(ES_AUTOHSCROLL); }
    bool BeginsAtRight() const;
    int GetLongestScroll() const;

    Window& mWindow;
    EditLines& mLines;
    int mLeftMargin = 0, mRightMargin = 0;
    // Places in the text that move with it, or kEnd
    std::size_t mFirst = 0; // in the first line
    std::optional<Gap> mWriting; // where people saw their caret last, unless they scrolled since
    int mScrolledX = 0; // from where the text begins
};

} // namespace platform
