#include "platform/user/edit.h"

#include "platform/ole/objects_internal.h"
#include "zylui/platform/base/translation.h"

#include <algorithm>
#include <vector>

namespace platform {
namespace {

constexpr UINT kDragOnTime = 50;

// Commands are the characters of their keys.
constexpr wchar_t kSelectAll = 1, kCopy = 3, kDelete = L'\b', kPaste = 22, kCut = 24, kUndo = 26,
                  kDeleteWord = 127;

EditText::Replaced FindDifference(std::wstring_view before, std::wstring_view now)
{
    auto const shorter = static_cast<std::ptrdiff_t>(std::min(before.size(), now.size()));
    auto const start =
        std::mismatch(now.begin(), now.begin() + shorter, before.begin()).first - now.begin();
    auto const same =
        std::mismatch(now.rbegin(), now.rbegin() + (shorter - start), before.rbegin()).first
        - now.rbegin();
    auto const kept = static_cast<std::size_t>(start + same);
    return {static_cast<std::size_t>(start), before.size() - kept, now.size() - kept};
}

// Where the new text begins in the old one, by the longest part that it begins with there
std::size_t FindStart(std::wstring_view before, std::wstring_view now)
{
    std::size_t start = 0, wanted = 20; // letters, since other texts have some by chance
    while (wanted <= now.size()) {
        auto const place = before.find(now.substr(0, wanted), start);
        if (place == before.npos)
            break;
        start = place;
        auto const end = std::mismatch(now.begin(), now.end(),
            before.begin() + static_cast<std::ptrdiff_t>(start), before.end())
                             .first;
        wanted = static_cast<std::size_t>(end - now.begin()) + 1;
    }
    return start;
}

// What has changed, by places in the new text, or nothing if that is another one. It is the same if
// less than half of the old one has gone. What a log has dropped before the line that it begins
// with now doesn't count. And there may be a number above what people read and one below it: then
// the first line that they see is there again, as near as possible to where it was.
std::vector<EditText::Replaced> FindChanges(std::wstring_view before, std::wstring_view now,
    std::pair<std::size_t, std::size_t> const& firstLine)
{
    auto const all = FindDifference(before, now);
    if (2 * all.removed < before.size())
        return {all};
    auto const dropped = FindStart(before, now);
    auto const left = FindDifference(before.substr(dropped), now);
    if (2 * left.removed < before.size() - dropped)
        return {{0, dropped, 0}, left};

    auto const start = firstLine.first;
    auto const line = before.substr(start, firstLine.second - start);
    auto const above = now.rfind(line, start), below = now.find(line, start);
    auto const found = above != now.npos && start - above < below - start ? above : below;
    if (!start || found == now.npos)
        return {};
    auto const first = FindDifference(before.substr(0, start), now.substr(0, found));
    auto second = FindDifference(before.substr(start), now.substr(found));
    second.place += found;
    if (2 * (first.removed + second.removed) < before.size())
        return {first, second};
    return {};
}

} // namespace

// Who sets all of a text anew may have changed a part of it: people stay where they are, and can
// take back what they could. Another text begins at its top.
void Edit::SetText(wchar_t const* text)
{
    std::wstring now = text ? text : L"";
    std::vector<EditText::Replaced> changes;
    if (mView.IsMultiLine() && mLines.HasLayout()) {
        std::pair<std::size_t, std::size_t> firstLine; // unless it is that of the text
        if (int const line = mView.GetFirstLine(); line > 0)
            firstLine = mLines.GetRange(line);
        changes = FindChanges(mText.Get().GetAll(), now, firstLine);
    }
    auto caret = mText.GetCaret();
    auto anchor = caret == mText.GetStart() ? mText.GetEnd() : mText.GetStart();
    for (auto const& change : changes) {
        mText.Select(change.place, change.place + change.removed);
        auto const part = std::wstring_view(now).substr(change.place, change.added);
        Change(part, kMostText, By::Program);
        caret = change.Follow(caret);
        anchor = change.Follow(anchor);
    }
    if (changes.empty()) {
        mText.Set(std::move(now));
        mLines.DiscardLayout();
        mView.ScrollToStart();
        caret = anchor = 0;
    }
    Select(anchor, caret);
    if (!mView.IsMultiLine())
        Notify(EN_CHANGE);
}

void Edit::Replace(std::wstring_view text, By by)
{
    if (!mView.IsMultiLine()) {
        auto const* const end = std::find_if(text.begin(), text.end(), EndsLine);
        text = text.substr(0, static_cast<std::size_t>(end - text.begin()));
    }
    Tell(Change(text, mLimit, by));
}

// People can take back what they do, and see it. What the program does leaves them where they are.
EditText::Replaced Edit::Change(std::wstring_view text, std::size_t limit, By by)
{
    bool const isByPeople = by == By::People;
    if (isByPeople)
        mView.HoldFirstLine();
    else
        mView.HoldWhatIsRead(
            /*isAppended=*/!text.empty() && mLines.Find(mText.GetEnd()) + 1 == mLines.GetCount());
    auto const change = mText.Replace(text, limit, /*mayUndo=*/isByPeople);
    ShowChange(change, by);
    return change;
}

void Edit::Tell(EditText::Replaced const& change) const
{
    if (change.removed || change.added)
        Notify(EN_CHANGE);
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
    mView.HoldFirstLine();
    auto const change = mText.Undo();
    ShowChange(change, By::People);
    Tell(change);
}

void Edit::ShowChange(EditText::Replaced const& change, By by)
{
    mColumn.reset();
    mIsBlank = false;
    mLines.Update(change);
    mView.Follow(change);
    mCaretSide = mLines.GetTypedGap(mText.GetCaret()).side;
    if (by == By::People) {
        ShowWriting();
        mView.KeepCaret(GetTheirCaret());
    } else {
        mView.Redraw();
    }
}

// With the letter before it, which may stand on either side. A press leaves the view alone, or the
// second one of a double click would meet another word.
void Edit::ShowWriting()
{
    auto const caret = GetCaret();
    if (caret.side == Gap::BehindLast && caret.place > 0)
        mView.ScrollTo({mText.GetPrevious(caret.place), Gap::BeforeNext});
    mView.ScrollTo(caret);
}

// Who reads a log has one there only while selecting something with the mouse. At the end of the
// text people go on behind what comes there.
std::optional<Gap> Edit::GetTheirCaret() const
{
    bool const isSelecting = GetCapture() == mWindow.handle && mText.HasSelection();
    if (!HasFocus() || (mWindow.Is(ES_READONLY) && !isSelecting))
        return std::nullopt;
    auto caret = GetCaret();
    if (caret.place == mText.Get().size() && !mText.HasSelection())
        caret.place = EditView::kEnd;
    return caret;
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
    auto text = GetClipboardText();
    if (!mView.IsMultiLine()) { // a line may come with the end of the one before it
        text.erase(text.begin(), std::find_if_not(text.begin(), text.end(), EndsLine));
        text.erase(std::find_if_not(text.rbegin(), text.rend(), EndsLine).base(), text.end());
        auto const areEnds = [](wchar_t a, wchar_t b) { return EndsLine(a) && EndsLine(b); };
        text.erase(std::unique(text.begin(), text.end(), areEnds), text.end());
        std::replace_if(text.begin(), text.end(), EndsLine, L' ');
    }
    if (text.empty())
        return;
    mText.EndStep();
    Type(text);
}

Gap Edit::GetCaret() const
{
    auto const place = mText.GetCaret();
    return mCaretSide ? Gap{place, *mCaretSide} : mLines.GetGap(place);
}

void Edit::Select(std::size_t anchor, std::size_t caret)
{
    mText.Select(anchor, caret);
    mCaretSide = mView.GetWritingSide(caret);
    mColumn.reset();
    mView.Redraw();
}

void Edit::PutCaret(Gap const& gap, bool extend)
{
    mColumn.reset();
    mIsBlank = false;
    mText.EndStep();
    mText.MoveCaret(gap.place, extend);
    mCaretSide = gap.side;
    mView.KeepCaret(std::nullopt); // but this one once it is seen
    mView.Redraw();
}

void Edit::MoveCaret(Gap const& gap, bool extend)
{
    PutCaret(gap, extend);
    mView.ScrollTo(GetCaret());
}

// Who reads goes on from the lines in view, but a selection from where it ends.
void Edit::MoveByLines(int count, bool extend)
{
    mView.RefineShown(/*pagesBeyond=*/1);
    auto const caret = GetCaret();
    int const column = mColumn.value_or(mView.GetPosition(caret).x + mView.GetScrolledX());
    int const line = mLines.Find(caret), first = mView.GetFirstLine();
    int const last =
        first + std::max(GetHeight(mView.GetTextArea()) - 1, 0) / mLines.GetLineHeight();
    int const from = mWindow.Is(ES_READONLY) && !extend ? std::clamp(line, first, last) : line;
    int const to = std::clamp(from + count, 0, mLines.GetCount() - 1);
    POINT const goal = {column - mView.GetScrolledX(), (to - first) * mLines.GetLineHeight()};
    // Another place in a line may look the same.
    MoveCaret(to == line ? caret : mView.FindGap(goal), extend);
    mColumn = column;
}

void Edit::TurnPage(bool down, bool extend)
{
    MoveByLines(0, extend); // the caret is in view then
    mView.RefineShown(/*pagesBeyond=*/1);
    int const by = down ? mView.GetPageSize() : -mView.GetPageSize();
    int const first = mView.GetFirstLine();
    MoveByLines(by, extend);
    mView.ScrollTo(first + by, mView.GetScrolledX());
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

void Edit::HandleKey(WPARAM key)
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
    case VK_NEXT:
        return TurnPage(key == VK_NEXT, shift);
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

void Edit::HandleCharacter(wchar_t character)
{
    auto const caret = mText.GetCaret();
    switch (character) {
    case kSelectAll:
        mText.EndStep();
        return Select(0, mText.Get().size());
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
        return mView.IsMultiLine() ? Type(L"\r\n") : void();
    default:
        if (character >= L' ' || (character == L'\t' && mView.IsMultiLine()))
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
        return PutCaret(gap, true);
    auto const unit = FindUnit(gap);
    bool const isBefore = unit.start < mFirstUnit.start;
    mText.MoveCaret(isBefore ? mFirstUnit.end : mFirstUnit.start, false);
    PutCaret(isBefore ? mLines.GetGap(unit.start)
                      : mLines.GetTypedGap(std::max(unit.end, mFirstUnit.end)),
        true);
}

void Edit::HandlePress(POINT point, int count)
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
        auto const bar = mView.GetScrollBar(isVertical);
        if (!Contains(bar.place, point))
            continue;
        auto const thumb = bar.GetThumb();
        if (Contains(thumb, point))
            mScrolling = Scrolling{bar, point};
        else // a page towards the pointer
            mView.Scroll(bar, point.x < thumb.left || point.y < thumb.top ? -bar.shown : bar.shown);
        return;
    }
    auto const gap = mView.FindGap(mView.GetNearest(point));
    mFirstUnit = FindUnit(gap);
    if (mPresses > 1)
        SelectUnits(gap);
    else
        PutCaret(gap, GetKeyState(VK_SHIFT) < 0);
    if (GetCapture() == mWindow.handle)
        SetTimer(mWindow.handle, kDragOn, kDragOnTime, nullptr);
}

void Edit::HandleMove(POINT point)
{
    if (GetCapture() != mWindow.handle)
        return;
    if (!mScrolling)
        return SelectUnits(mView.FindGap(mView.GetNearest(point)));
    auto const& [bar, start] = *mScrolling;
    mView.Scroll(bar, bar.GetDragged(bar.isVertical ? point.y - start.y : point.x - start.x));
}

void Edit::EndDrag()
{
    if (!mScrolling && mPresses < 2)
        mView.ScrollSideways(GetCaret());
    mScrolling.reset();
    KillTimer(mWindow.handle, kDragOn);
    mView.KeepCaret(GetTheirCaret()); // which readers have no more
}

// In the text people select what they see, also in a row that the view cuts through. Only a pointer
// that they have moved beside it turns the view, also while it rests.
void Edit::DragOn()
{
    if (!(GetButtons() & MK_LBUTTON))
        return EndDrag();
    auto const point = Desktop::Get().GetPointer() - GetClientOrigin(mWindow);
    auto const way = point - mLastPress, beyond = point - mView.GetNearest(point);
    bool const isClick =
        std::max(std::abs(way.x), std::abs(way.y)) <= GetSystemMetrics(SM_CXDOUBLECLK);
    if (isClick || AreSame(beyond, {0, 0}) || GetCapture() != mWindow.handle)
        return;
    int const height = mLines.GetLineHeight();
    auto const getStep = [=](int by) { return by > 0 ? by + height : by < 0 ? by - height : 0; };
    mView.ScrollTo(mView.GetFirstLine() + getStep(beyond.y) / height,
        mView.GetScrolledX() + getStep(beyond.x));
    HandleMove(point);
}

// Some wheels turn by less than a line at a time.
void Edit::TurnWheel(int turn, bool isVertical)
{
    constexpr int kStep = 120, kLines = 3;
    if ((turn > 0) != (mTurned > 0))
        mTurned = 0;
    mTurned += turn * kLines;
    int const lines = mTurned / kStep;
    mTurned %= kStep;
    if (isVertical)
        mView.ScrollTo(mView.GetFirstLine() + lines, mView.GetScrolledX());
    else
        mView.ScrollTo(mView.GetFirstLine(), mView.GetScrolledX() + lines * mLines.GetLineHeight());
}

void Edit::OpenMenu(POINT screenPoint, bool byKey)
{
    if (byKey)
        screenPoint = GetClientOrigin(mWindow) + mView.GetPosition(GetCaret())
            + POINT{0, mLines.GetLineHeight()};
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

} // namespace platform
