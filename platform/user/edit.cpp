// The text entry control: what it shows, and what keys, pointer and messages do to it.

#include "platform/ole/objects_internal.h"
#include "platform/user/edit_lines.h"
#include "platform/user/edit_text.h"
#include "platform/user/scroll_bar.h"
#include "platform/user/window_internal.h"
#include "zylui/platform/base/translation.h"

#include <cmath>
#include <optional>

namespace platform {
namespace {

constexpr std::size_t kMostText = 0x7FFFFFFE;
constexpr int kWheelLines = 3;
constexpr UINT_PTR kBlink = 1, kDragOn = 2;
constexpr UINT kBlinkTime = 530, kDragOnTime = 50;

// Commands are the characters of their keys.
constexpr wchar_t kSelectAll = 1, kCopy = 3, kDelete = L'\b', kPaste = 22, kCut = 24, kUndo = 26,
                  kDeleteWord = 127;

constexpr Colour kSelection = 0x2F7BD1;
constexpr Colour kSelectionBehind = 0xC9CFD6; // without the focus
constexpr Colour kSelectedText = 0xFFFFFF;

class Edit {
public:
    explicit Edit(Window& window)
        : mWindow(window)
    {
        BreakLines();
    }

    LRESULT Take(UINT message, WPARAM wParam, LPARAM lParam);
    void HideCaret(int times);
    std::optional<POINT> GetWritingPlace() const;

private:
    bool IsMultiLine() const { return mWindow.Is(ES_MULTILINE); }
    bool IsWrapped() const { return IsMultiLine() && !mWindow.Is(ES_AUTOHSCROLL); }
    bool HasFocus() const { return GetFocus() == mWindow.handle; }

    void BreakLines();
    void Redraw() const { InvalidateRect(mWindow.handle, nullptr, FALSE); }
    void RedrawCaret() const;
    RECT GetTextArea() const;
    int GetPageSize() const; // in lines
    int GetLeft(int line) const;
    Gap GetCaret() const;
    POINT GetPosition(Gap const& gap) const;
    Gap FindGap(POINT point) const;
    ScrollBar GetScrollBar(bool isVertical) const;
    int GetFirstLine() const;
    bool BeginsAtRight() const;
    int GetLongestScroll() const;
    int GetScrolledX() const;
    void ScrollTo(int line, int x);
    void Scroll(ScrollBar const& bar, int by); // from where the bar stands
    void ScrollToCaret();
    void SettleLines();

    void SetText(wchar_t const* text);
    void Replace(std::wstring_view text, bool mayUndo = true);
    void Type(std::wstring_view text);
    void Delete(std::size_t from, std::size_t to);
    void Undo();
    void Copy() const;
    void Cut();
    void Paste();
    void ShowChange(EditText::Replaced const& change);
    LRESULT Notify(UINT code) const;

    void MoveCaret(Gap const& gap, bool extend);
    void MoveCaret(std::size_t place, bool extend) { MoveCaret(mLines.GetGap(place), extend); }
    void MoveByLines(int count, bool extend);
    void MoveSideways(bool right, bool byWords, bool extend);
    std::size_t GetEndOfSelection(bool right) const;
    void TakeKey(WPARAM key);
    void TakeCharacter(wchar_t character);
    Piece FindUnit(Gap const& gap) const;
    void SelectUnits(Gap const& gap);
    void TakePress(POINT point, int count);
    void TakeMove(POINT point);
    void DragOn();
    void OpenMenu(POINT screenPoint, bool byKey);
    LRESULT TakeEditMessage(UINT message, WPARAM wParam, LPARAM lParam);

    void Paint();
    int PaintDraft(cairo_t* cairo, Colour const& ground, Colour const& colour) const;
    void PaintRun(
        cairo_t* cairo, EditLines::Run const& run, POINT origin, Colour const& colour) const;

    Window& mWindow;
    EditText mText;
    EditLines mLines{mText};
    int mLeftMargin = 0, mRightMargin = 0;
    std::size_t mLimit = kMostText;
    bool mIsPassword = false;
    int mFirstLine = 0; // as last scrolled to: the text may have become shorter
    int mScrolledX = 0; // from where the text begins
    std::optional<int> mColumn; // that the caret keeps to on its way up and down
    std::optional<Gap::Side> mCaretSide; // where it matters and is known
    bool mIsBlank = false; // the caret, as it blinks
    int mCaretHidden = 0;
    POINT mCaretPlace = {0, 0}; // as last painted

    struct Scrolling {
        ScrollBar bar;
        POINT start;
    };
    std::optional<Scrolling> mScrolling; // while a thumb is dragged

    int mPresses = 0; // in a row: a drag then selects characters, words or lines
    LONG mLastPressTime = 0;
    POINT mLastPress = {0, 0};
    Piece mFirstUnit = {0, 0}; // which stays selected
};

RECT Edit::GetTextArea() const
{
    auto area = GetClientArea(mWindow);
    area.left += mLeftMargin;
    area.right -= mRightMargin + (mWindow.Is(WS_VSCROLL) ? ScrollBar::GetThickness() : 0);
    area.bottom -= mWindow.Is(WS_HSCROLL) ? ScrollBar::GetThickness() : 0;
    return area;
}

int Edit::GetPageSize() const
{
    return std::max(GetHeight(GetTextArea()) / mLines.GetLineHeight(), 1);
}

void Edit::BreakLines()
{
    using Breaks = EditLines::Breaks;
    auto const breaks = IsWrapped() ? Breaks::AtWords
        : IsMultiLine()             ? Breaks::AtEnds
                                    : Breaks::None;
    mLines.SetBreaks(breaks, GetWidth(GetTextArea()));
    Redraw();
}

int Edit::GetLeft(int line) const
{
    auto const area = GetTextArea();
    int const room = GetWidth(area) - mLines.GetWidth(line) - 1; // the caret needs some
    bool const beginsLeft = mLines.FindRunOfLine(line)->direction.LineRunsRight();
    if (IsWrapped() && !beginsLeft && !mWindow.Is(ES_CENTER))
        return area.left + room; // blanks at its end go beyond the field
    int const indent = mWindow.Is(ES_CENTER) ? room / 2 : mWindow.Is(ES_RIGHT) ? room : 0;
    return area.left + std::max(indent, 0) - GetScrolledX();
}

Gap Edit::GetCaret() const
{
    auto const place = mText.GetCaret();
    return mCaretSide ? Gap{place, *mCaretSide} : mLines.GetGap(place);
}

POINT Edit::GetPosition(Gap const& gap) const
{
    int const line = mLines.Find(gap);
    int const x = GetLeft(line) + mLines.GetX(gap);
    auto const area = GetTextArea(); // beyond which blanks go
    return {IsWrapped() ? std::clamp(x, area.left, std::max(area.left, area.right - 1)) : x,
        (line - GetFirstLine()) * mLines.GetLineHeight()};
}

Gap Edit::FindGap(POINT point) const
{
    int const row = static_cast<int>(std::floor(double(point.y) / mLines.GetLineHeight()));
    int const line = std::max(std::min(GetFirstLine() + row, mLines.GetCount() - 1), 0);
    return mLines.FindGap(line, point.x - GetLeft(line));
}

void Edit::RedrawCaret() const
{
    if (!GetDraft().empty())
        return Redraw(); // it stands behind that
    auto const place = MakeRect(GetPosition(GetCaret()), {1, mLines.GetLineHeight()});
    InvalidateRect(mWindow.handle, &place, FALSE);
}

ScrollBar Edit::GetScrollBar(bool isVertical) const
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

int Edit::GetFirstLine() const
{
    return std::max(std::min(mFirstLine, mLines.GetCount() - GetPageSize()), 0);
}

// Else a long text would show its end first.
bool Edit::BeginsAtRight() const
{
    return !IsMultiLine() && !mLines.RunsRight(0);
}

int Edit::GetLongestScroll() const
{
    int const width = mLines.GetWidth() + 1; // the caret stands behind the text
    return std::max(width - GetWidth(GetTextArea()), 0);
}

int Edit::GetScrolledX() const
{
    if (BeginsAtRight())
        return std::max(GetLongestScroll() - mScrolledX, 0);
    return IsWrapped() || !mScrolledX ? 0 : std::clamp(mScrolledX, 0, GetLongestScroll());
}

void Edit::ScrollTo(int line, int x)
{
    mFirstLine = line;
    mScrolledX = BeginsAtRight() ? std::max(GetLongestScroll() - x, 0) : x;
    mFirstLine = GetFirstLine();
    if (!BeginsAtRight())
        mScrolledX = GetScrolledX();
    mLines.Settle(mFirstLine, mFirstLine + GetPageSize());
    Redraw();
}

// For who asks for their numbers. What shows stays.
void Edit::SettleLines()
{
    auto const first = mLines.GetRange(GetFirstLine()).first;
    mLines.Settle();
    mFirstLine = mLines.Find(first);
}

void Edit::Scroll(ScrollBar const& bar, int by)
{
    if (bar.isVertical)
        ScrollTo(bar.position + by, GetScrolledX());
    else
        ScrollTo(mFirstLine, bar.position + by);
}

void Edit::ScrollToCaret()
{
    auto const caret = GetCaret();
    int const line = mLines.Find(caret);
    int left = GetScrolledX();
    if (!IsWrapped()) {
        int const width = GetWidth(GetTextArea());
        int const start = GetLeft(line) + left - GetTextArea().left;
        int const last = start + mLines.GetX(caret);
        auto const written = mLines.GetWrittenFrom(caret);
        int const first = written.place == caret.place ? last : start + mLines.GetX(written);
        for (int const x : {first, last})
            left = std::min(std::max(left, x + 1 - width), x);
    }
    ScrollTo(std::max(std::min(GetFirstLine(), line), line - GetPageSize() + 1), left);
    if (mLines.Find(GetCaret()) != line)
        ScrollToCaret(); // lines above it were broken only now
}

void Edit::SetText(wchar_t const* text)
{
    mText.Set(text ? text : L"");
    mCaretSide.reset();
    mLines.LayOutAnew();
    mFirstLine = mScrolledX = 0;
    Redraw();
    if (!IsMultiLine())
        Notify(EN_CHANGE);
}

void Edit::Replace(std::wstring_view text, bool mayUndo)
{
    if (!IsMultiLine())
        text = text.substr(0, text.find_first_of(L"\r\n"));
    ShowChange(mText.Replace(text, mLimit, mayUndo));
}

// What the user puts in place of the selection.
void Edit::Type(std::wstring_view text)
{
    if (!mWindow.Is(ES_READONLY))
        Replace(text);
}

void Edit::Delete(std::size_t from, std::size_t to)
{
    if (!mText.HasSelection() && !mWindow.Is(ES_READONLY))
        mText.Select(from, to);
    if (mText.HasSelection())
        Type({});
}

void Edit::Undo()
{
    if (mWindow.Is(ES_READONLY) || !mText.CanUndo())
        return;
    ShowChange(mText.Undo());
}

void Edit::ShowChange(EditText::Replaced const& change)
{
    mColumn.reset();
    mIsBlank = false;
    mLines.NoteChange(change);
    mCaretSide = mLines.GetTypedGap(mText.GetCaret()).side;
    ScrollToCaret();
    if (change.removed || change.added)
        Notify(EN_CHANGE); // which may be the end of this window
}

LRESULT Edit::Notify(UINT code) const
{
    auto const identifier = reinterpret_cast<UINT_PTR>(mWindow.menu);
    return Send(*mWindow.parent, WM_COMMAND, MAKEWPARAM(identifier, code),
        reinterpret_cast<LPARAM>(mWindow.handle));
}

void Edit::Copy() const
{
    if (mText.HasSelection() && !mIsPassword)
        SetClipboardText(mText.GetSelected());
}

void Edit::Cut()
{
    if (!mText.HasSelection() || mIsPassword)
        return;
    Copy();
    Type({});
}

void Edit::Paste()
{
    auto const text = GetClipboardText();
    if (!text.empty())
        Type(text);
}

void Edit::MoveCaret(Gap const& gap, bool extend)
{
    mColumn.reset();
    mIsBlank = false;
    mText.MoveCaret(gap.place, extend);
    mCaretSide = gap.side;
    ScrollToCaret();
}

void Edit::MoveByLines(int count, bool extend)
{
    auto const position = GetPosition(GetCaret());
    int const column = mColumn.value_or(position.x + GetScrolledX());
    MoveCaret(
        FindGap({column - GetScrolledX(), position.y + count * mLines.GetLineHeight()}), extend);
    mColumn = column;
}

void Edit::MoveSideways(bool right, bool byWords, bool extend)
{
    auto const caret = mText.GetCaret();
    if (byWords)
        MoveCaret(right == mLines.RunsRight(caret) ? mText.GetNextWord(caret)
                                                   : mText.GetPreviousWord(caret),
            extend);
    else if (mText.HasSelection() && !extend)
        MoveCaret(GetEndOfSelection(right), false);
    else
        MoveCaret(mLines.GetBeside(GetCaret(), right), extend);
}

// The one that people see on that side
std::size_t Edit::GetEndOfSelection(bool right) const
{
    auto const start = mLines.GetGap(mText.GetStart()), end = mLines.GetGap(mText.GetEnd());
    bool const runsRight = mLines.Find(start) == mLines.Find(end)
        ? mLines.GetX(start) <= mLines.GetX(end)
        : mLines.RunsRight(start.place);
    return right == runsRight ? end.place : start.place;
}

void Edit::TakeKey(WPARAM key)
{
    bool const shift = GetKeyState(VK_SHIFT) < 0;
    bool const ctrl = GetKeyState(VK_CONTROL) < 0;
    auto const caret = mText.GetCaret();
    auto const line = mLines.Find(GetCaret());
    switch (key) {
    case VK_LEFT:
    case VK_RIGHT:
        return MoveSideways(key == VK_RIGHT, ctrl, shift);
    case VK_UP:
        return MoveByLines(-1, shift);
    case VK_DOWN:
        return MoveByLines(1, shift);
    case VK_PRIOR:
        return MoveByLines(-GetPageSize(), shift);
    case VK_NEXT:
        return MoveByLines(GetPageSize(), shift);
    case VK_HOME:
        return MoveCaret(ctrl ? 0 : mLines.GetRange(line).first, shift);
    case VK_END:
        return MoveCaret(ctrl ? mLines.GetGap(mText.Get().size()) : mLines.GetEnd(line), shift);
    case VK_INSERT:
        if (ctrl)
            Copy();
        else if (shift)
            Paste();
        return;
    case VK_DELETE:
        if (shift)
            return Cut();
        Delete(caret, ctrl ? mText.GetNextWord(caret) : mText.GetNext(caret));
        return;
    }
}

void Edit::TakeCharacter(wchar_t character)
{
    auto const caret = mText.GetCaret();
    switch (character) {
    case kSelectAll:
        mText.Select(0, mText.Get().size());
        mCaretSide.reset();
        return Redraw();
    case kCopy:
        return Copy();
    case kCut:
        return Cut();
    case kPaste:
        return Paste();
    case kUndo:
        return Undo();
    case kDelete:
        return Delete(mText.GetLastSign(caret), caret);
    case kDeleteWord:
        return Delete(mText.GetPreviousWord(caret), caret);
    case L'\r':
        return IsMultiLine() ? Type(L"\r\n") : void();
    default:
        if (character >= L' ' || (character == L'\t' && IsMultiLine()))
            Type({&character, 1});
    }
}

// What the presses before it select there. A double click means the character under the pointer.
Piece Edit::FindUnit(Gap const& gap) const
{
    if (mPresses < 2)
        return {gap.place, gap.place};
    if (mPresses == 2)
        return mText.FindWord(gap.place - (gap.side == Gap::BehindLast && gap.place > 0));
    auto const [start, end] = mLines.GetRange(mLines.Find(gap));
    return {start, end};
}

void Edit::SelectUnits(Gap const& gap)
{
    if (mPresses < 2)
        return MoveCaret(gap, true);
    auto const unit = FindUnit(gap);
    bool const isBefore = unit.start < mFirstUnit.start;
    mText.MoveCaret(isBefore ? mFirstUnit.end : mFirstUnit.start, false);
    MoveCaret(isBefore ? mLines.GetGap(unit.start)
                       : mLines.GetTypedGap(std::max(unit.end, mFirstUnit.end)),
        true);
}

void Edit::TakePress(POINT point, int count)
{
    constexpr int kMostPresses = 3;
    auto const time = GetMessageTime();
    auto const miss = point - mLastPress;
    bool const isThird = mPresses == 2 && time - mLastPressTime <= LONG(GetDoubleClickTime())
        && std::max(std::abs(miss.x), std::abs(miss.y)) <= GetSystemMetrics(SM_CXDOUBLECLK) / 2;
    mPresses = isThird ? kMostPresses : count;
    mLastPressTime = time;
    mLastPress = point;

    SetFocus(mWindow.handle);
    if (!mWindow.handle || GetFocus() != mWindow.handle)
        return; // whoever heard of the focus has removed or hidden it
    mScrolling.reset();
    if (GetButtons() & MK_LBUTTON) // else it came up over a dialog that they opened
        SetCapture(mWindow.handle);
    for (bool const isVertical : {true, false}) {
        auto const bar = GetScrollBar(isVertical);
        if (!Contains(bar.place, point))
            continue;
        auto const thumb = bar.GetThumb();
        if (Contains(thumb, point))
            mScrolling = Scrolling{bar, point};
        else // a page towards the pointer
            Scroll(bar, point.x < thumb.left || point.y < thumb.top ? -bar.shown : bar.shown);
        return;
    }
    auto const gap = FindGap(point);
    mFirstUnit = FindUnit(gap);
    if (mPresses > 1)
        SelectUnits(gap);
    else
        MoveCaret(gap, GetKeyState(VK_SHIFT) < 0);
    if (GetCapture() == mWindow.handle)
        SetTimer(mWindow.handle, kDragOn, kDragOnTime, nullptr);
}

void Edit::TakeMove(POINT point)
{
    if (GetCapture() != mWindow.handle)
        return;
    if (!mScrolling)
        return SelectUnits(FindGap(point));
    auto const& [bar, start] = *mScrolling;
    Scroll(bar, bar.GetDragged(bar.isVertical ? point.y - start.y : point.x - start.x));
}

// A selection grows also while the pointer rests beside the text.
void Edit::DragOn()
{
    auto const area = GetTextArea();
    auto point = Desktop::Get().GetPointer() - GetClientOrigin(mWindow);
    if (Contains(area, point))
        return;
    int const widest = mLines.GetLineHeight(); // that a character is
    point.x += point.x < area.left ? -widest : point.x >= area.right ? widest : 0;
    TakeMove(point);
}

void Edit::OpenMenu(POINT screenPoint, bool byKey)
{
    if (byKey)
        screenPoint =
            GetClientOrigin(mWindow) + GetPosition(GetCaret()) + POINT{0, mLines.GetLineHeight()};
    SetFocus(mWindow.handle);
    bool const isEditable = !mWindow.Is(ES_READONLY);
    bool const isSelected = mText.HasSelection();
    struct {
        std::wstring text;
        UINT command;
        bool isEnabled;
    } items[] = {
        {GetText("$$$/platform/menus/Undo=Undo") + L"\tCtrl+Z", EM_UNDO,
            isEditable && mText.CanUndo()},
        {},
        {GetText("$$$/platform/menus/Cut=Cut") + L"\tCtrl+X", WM_CUT,
            isEditable && isSelected && !mIsPassword},
        {GetText("$$$/platform/menus/Copy=Copy") + L"\tCtrl+C", WM_COPY,
            isSelected && !mIsPassword},
        {GetText("$$$/platform/menus/Paste=Paste") + L"\tCtrl+V", WM_PASTE,
            isEditable && IsClipboardFormatAvailable(CF_UNICODETEXT)},
        {GetText("$$$/platform/menus/Delete=Delete") + L"\tDel", WM_CLEAR,
            isEditable && isSelected},
        {},
        {GetText("$$$/platform/menus/SelectAll=Select All") + L"\tCtrl+A", EM_SETSEL,
            !mText.Get().empty()},
    };
    auto* const menu = CreatePopupMenu();
    for (auto& item : items) {
        auto const index = static_cast<UINT>(&item - items);
        MENUITEMINFOW info = {};
        info.cbSize = sizeof info;
        info.fMask = MIIM_TYPE | MIIM_ID;
        info.fType = item.command ? 0 : MFT_SEPARATOR;
        info.wID = item.command;
        info.dwTypeData = item.text.data();
        InsertMenuItemW(menu, index, TRUE, &info);
        EnableMenuItem(menu, index, MF_BYPOSITION | (item.isEnabled ? MF_ENABLED : MF_GRAYED));
    }
    auto const command = TrackPopupMenu(menu, TPM_RETURNCMD | TPM_NONOTIFY | TPM_RIGHTBUTTON,
        screenPoint.x, screenPoint.y, 0, mWindow.handle, nullptr);
    DestroyMenu(menu);
    constexpr LPARAM kToEnd = -1;
    // Its window may have gone meanwhile. Else its owner sees the command, too.
    if (command && IsWindowVisible(mWindow.handle) && IsWindowEnabled(mWindow.handle))
        SendMessageW(mWindow.handle, static_cast<UINT>(command), 0, kToEnd);
}

void Edit::Paint()
{
    PAINTSTRUCT paint;
    auto* const dc = BeginPaint(mWindow.handle, &paint);
    bool const isStatic = mWindow.style & (ES_READONLY | WS_DISABLED);
    auto const answer = Send(*mWindow.parent, isStatic ? WM_CTLCOLORSTATIC : WM_CTLCOLOREDIT,
        reinterpret_cast<WPARAM>(dc), reinterpret_cast<LPARAM>(mWindow.handle));
    auto const brush = Find<BrushObject>(reinterpret_cast<void*>(answer));
    auto const colour = ToRgb(Find<DeviceContext>(dc)->state.textColor);

    auto const cairo = OpenCairo(dc);
    Colour const ground = brush && brush->color ? ToRgb(*brush->color) : Colour(0xFFFFFF);
    FillRect(cairo.get(), GetClientArea(mWindow), ground);
    for (bool const isVertical : {true, false})
        GetScrollBar(isVertical).Draw(cairo.get(), colour);

    auto const area = GetTextArea();
    cairo_rectangle(cairo.get(), area.left, area.top, GetWidth(area), GetHeight(area));
    cairo_clip(cairo.get());
    int const lineHeight = mLines.GetLineHeight();
    mLines.Settle(GetFirstLine(), GetFirstLine() + GetPageSize());
    int const last = std::min(mLines.GetCount(), GetFirstLine() + GetHeight(area) / lineHeight + 1);
    int top = area.top;
    for (int line = GetFirstLine(); line < last; ++line) {
        int const left = GetLeft(line);
        for (auto const* run = mLines.FindRunOfLine(line); run; run = mLines.FindNext(run)) {
            int const x = left + run->x;
            if (x < area.right && x + run->width > area.left)
                PaintRun(cairo.get(), *run, {x, top}, colour);
        }
        top += lineHeight;
    }
    if (HasFocus()) {
        int const drafted = isStatic ? 0 : PaintDraft(cairo.get(), ground, colour);
        mCaretPlace = GetPosition(GetCaret());
        auto const caret = mCaretPlace + POINT{drafted, 0};
        if (!mIsBlank && !mCaretHidden)
            FillRect(cairo.get(), MakeRect(caret, {1, lineHeight}), colour);
    }
    EndPaint(mWindow.handle, &paint);
}

// What an input method has under construction stands at the caret, over the text behind it. The
// answer is how far the caret is from its place then.
int Edit::PaintDraft(cairo_t* cairo, Colour const& ground, Colour const& colour) const
{
    if (GetDraft().empty())
        return 0;
    auto const label = mLines.MakeLabel(GetDraft());
    auto const caret = GetPosition(GetCaret());
    auto const area = GetTextArea();
    int const width = label->GetSize().cx;
    int const left = std::max(std::min(caret.x, area.right - width - 1), area.left);
    auto const place = MakeRect({left, caret.y}, {width, mLines.GetLineHeight()});
    FillRect(cairo, place, ground);
    label->Draw(cairo, {left, caret.y}, colour);
    FillRect(cairo, {place.left, place.bottom - 1, place.right, place.bottom}, colour);
    return place.right - caret.x;
}

void Edit::PaintRun(
    cairo_t* cairo, EditLines::Run const& run, POINT origin, Colour const& colour) const
{
    auto const label = mLines.MakeLabel(run);
    label->Draw(cairo, origin, colour);

    auto const start = std::max(mText.GetStart(), run.start);
    auto const end = std::min(mText.GetEnd(), run.end);
    if (start >= end || (!HasFocus() && !mWindow.Is(ES_NOHIDESEL)))
        return;
    cairo_save(cairo);
    for (auto const& [left, right] : label->GetReach(start - run.start, end - run.start))
        cairo_rectangle(cairo, origin.x + left, origin.y, right - left, mLines.GetLineHeight());
    cairo_clip(cairo);
    SetColour(cairo, HasFocus() ? kSelection : kSelectionBehind);
    cairo_paint(cairo);
    label->Draw(cairo, origin, HasFocus() ? kSelectedText : colour);
    cairo_restore(cairo);
}

void Edit::HideCaret(int times)
{
    mCaretHidden += times;
    RedrawCaret();
}

LRESULT Edit::TakeEditMessage(UINT message, WPARAM wParam, LPARAM lParam)
{
    auto const last = mText.Get().size();
    switch (message) {
    case EM_GETSEL:
        if (wParam)
            *reinterpret_cast<DWORD*>(wParam) = static_cast<DWORD>(mText.GetStart());
        if (lParam)
            *reinterpret_cast<DWORD*>(lParam) = static_cast<DWORD>(mText.GetEnd());
        return MAKELONG(mText.GetStart(), mText.GetEnd());
    case EM_SETSEL: // -1 as the start takes the selection away, as the end it means that of the
                    // text
        if (static_cast<int>(wParam) == -1)
            mText.Select(mText.GetCaret(), mText.GetCaret());
        else
            mText.Select(
                wParam, static_cast<int>(lParam) == -1 ? last : static_cast<std::size_t>(lParam));
        mCaretSide.reset();
        Redraw();
        return 0;
    case EM_GETRECT:
        *reinterpret_cast<RECT*>(lParam) = GetTextArea();
        return 0;
    case EM_LINESCROLL:
        ScrollTo(GetFirstLine() + static_cast<int>(lParam), GetScrolledX());
        return IsMultiLine();
    case EM_GETLINECOUNT:
        SettleLines();
        return mLines.GetCount();
    case EM_REPLACESEL:
        Replace(reinterpret_cast<wchar_t const*>(lParam), wParam);
        return 0;
    case EM_LIMITTEXT:
        mLimit = wParam ? wParam : kMostText;
        return 0;
    case EM_GETLIMITTEXT:
        return static_cast<LRESULT>(mLimit);
    case EM_CANUNDO:
        return mText.CanUndo();
    case EM_UNDO:
        Undo();
        return TRUE;
    case EM_EMPTYUNDOBUFFER:
        mText.ForgetUndo();
        return 0;
    case EM_LINEFROMCHAR:
        SettleLines();
        return mLines.Find(static_cast<int>(wParam) == -1 ? mText.GetStart() : wParam);
    case EM_SETPASSWORDCHAR:
        mIsPassword = wParam;
        mText.HideWords(mIsPassword);
        mLines.SetMask(static_cast<wchar_t>(wParam));
        Redraw();
        return 0;
    case EM_GETFIRSTVISIBLELINE:
        SettleLines();
        return GetFirstLine();
    case EM_SETREADONLY:
        mWindow.style = wParam ? mWindow.style | ES_READONLY : mWindow.style & ~ES_READONLY;
        Redraw();
        return TRUE;
    case EM_SETMARGINS:
        if (wParam & EC_LEFTMARGIN)
            mLeftMargin = LOWORD(lParam);
        if (wParam & EC_RIGHTMARGIN)
            mRightMargin = HIWORD(lParam);
        BreakLines();
        return 0;
    case EM_POSFROMCHAR: {
        auto const point =
            GetPosition({std::min<std::size_t>(wParam, mText.Get().size()), Gap::BeforeNext});
        return MAKELONG(point.x, point.y);
    }
    case EM_CHARFROMPOS: {
        auto const gap = FindGap({GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)});
        return MAKELONG(gap.place, mLines.Find(gap));
    }
    default:
        return 0;
    }
}

LRESULT Edit::Take(UINT message, WPARAM wParam, LPARAM lParam)
{
    POINT const point = {GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)};
    switch (message) {
    case WM_SETTEXT:
        SetText(reinterpret_cast<wchar_t const*>(lParam));
        return TRUE;
    case WM_GETTEXTLENGTH:
        return static_cast<LRESULT>(mText.Get().size());
    case WM_GETTEXT: {
        if (!wParam)
            return 0;
        auto* const buffer = reinterpret_cast<wchar_t*>(lParam);
        auto const length = mText.Get().copy(buffer, wParam - 1);
        buffer[length] = 0;
        return static_cast<LRESULT>(length);
    }
    case WM_SETFONT:
        mLines.SetFont(reinterpret_cast<HFONT>(wParam));
        Redraw();
        return 0;
    case WM_SIZE:
        BreakLines();
        return 0;
    case WM_CUT:
        Cut();
        return 0;
    case WM_CLEAR:
        Delete(mText.GetCaret(), mText.GetCaret());
        return 0;
    case WM_COPY:
        Copy();
        return 0;
    case WM_PASTE:
        Paste();
        return 0;

    case WM_SETFOCUS:
        mIsBlank = false;
        SetTimer(mWindow.handle, kBlink, kBlinkTime, nullptr);
        Redraw();
        Notify(EN_SETFOCUS);
        return 0;
    case WM_KILLFOCUS:
        KillTimer(mWindow.handle, kBlink);
        Redraw();
        Notify(EN_KILLFOCUS);
        return 0;
    case WM_TIMER:
        if (wParam == kDragOn) {
            DragOn();
            return 0;
        }
        mIsBlank = !mIsBlank;
        RedrawCaret();
        return 0;
    case WM_KEYDOWN:
        TakeKey(wParam);
        return 0;
    case WM_IME_COMPOSITION:
        Redraw();
        return 0;
    case WM_CHAR:
        TakeCharacter(static_cast<wchar_t>(wParam));
        return 0;

    case WM_LBUTTONDOWN:
        TakePress(point, 1);
        return 0;
    case WM_LBUTTONDBLCLK:
        TakePress(point, 2);
        return 0;
    case WM_MOUSEMOVE:
        TakeMove(point);
        return 0;
    case WM_LBUTTONUP:
        ReleaseCapture();
        return 0;
    case WM_CONTEXTMENU:
        OpenMenu(point, /*byKey=*/lParam == -1);
        return 0;
    case WM_CAPTURECHANGED:
        mScrolling.reset();
        KillTimer(mWindow.handle, kDragOn);
        return 0;
    case WM_MOUSEWHEEL:
        if (!IsMultiLine())
            return DefWindowProcW(mWindow.handle, message, wParam, lParam);
        ScrollTo(
            GetFirstLine() - GET_WHEEL_DELTA_WPARAM(wParam) * kWheelLines / 120, GetScrolledX());
        return 0;

    case WM_ERASEBKGND:
        return TRUE;
    case WM_PAINT:
        Paint();
        return 0;
    default:
        return message >= EM_GETSEL && message <= EM_CHARFROMPOS
            ? TakeEditMessage(message, wParam, lParam)
            : DefWindowProcW(mWindow.handle, message, wParam, lParam);
    }
}

// No other program is to see a password.
std::optional<POINT> Edit::GetWritingPlace() const
{
    if (mWindow.style & ES_READONLY || mIsPassword)
        return std::nullopt;
    return GetClientOrigin(mWindow) + mCaretPlace + POINT{0, mLines.GetLineHeight()};
}

std::shared_ptr<Edit> FindEdit(HWND handle)
{
    auto const window = FindWindow(handle);
    bool const isEdit = window && window->type && window->type->procedure == EditProcedure;
    return isEdit ? std::static_pointer_cast<Edit>(window->control) : nullptr;
}

// Counted: it shows again after as many calls as hid it.
BOOL CountCaret(HWND handle, int hidden)
{
    auto const edit = FindEdit(handle);
    if (edit)
        edit->HideCaret(hidden);
    return edit != nullptr;
}

} // namespace

std::optional<POINT> FindWritingPlace()
{
    auto* const focus = GetFocus();
    auto* const holder = GetCapture(); // such as a menu, which takes the keys
    if (!Desktop::Get().HasInputMethod() || (holder && holder != focus))
        return std::nullopt;
    if (auto const edit = FindEdit(focus))
        return edit->GetWritingPlace();
    IMECHARPOSITION place = {};
    place.dwSize = sizeof place;
    if (!SendMessageW(
            focus, WM_IME_REQUEST, IMR_QUERYCHARPOSITION, reinterpret_cast<LPARAM>(&place)))
        return std::nullopt;
    return place.pt + POINT{0, static_cast<LONG>(place.cLineHeight)};
}

LRESULT EditProcedure(HWND handle, UINT message, WPARAM wParam, LPARAM lParam)
{
    auto const window = FindWindow(handle);
    if (!window)
        return 0; // a subclass ended it in its part of the message
    if (message == WM_NCCREATE)
        window->control = std::make_shared<Edit>(*window);
    auto const edit = std::static_pointer_cast<Edit>(window->control);
    return edit->Take(message, wParam, lParam);
}

} // namespace platform

using namespace platform;

BOOL HideCaret(HWND handle)
{
    return CountCaret(handle, 1);
}

BOOL ShowCaret(HWND handle)
{
    return CountCaret(handle, -1);
}
