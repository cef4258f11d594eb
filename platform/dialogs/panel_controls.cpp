/*
 * Draws the panel's controls and turns pointer, key and edit events into changes of their state. A
 * handler changes the members and asks for a redraw; Draw and Speak later read the same members,
 * so picture and speech agree. What people do ends in a callback, run once the new state can be
 * read, while the setters for the program stay silent. Buttons, choices and lists are painted
 * here, but a field lays a system EDIT window over its frame and keeps a copy of the text. A list
 * holds only row numbers and fetches the rows through getRow.
 */
#include "platform/accessibility/oleacc.h"
#include "platform/dialogs/panel.h"
#include "platform/kernel/kernel.h"
#include "platform/user/scroll_bar.h"

#include <algorithm>
#include <numeric>

namespace platform {
namespace {

constexpr int kFieldMargin = 5; // in units, beside the text

void StrokeInside(cairo_t* cairo, RECT const& rect, Colour const& colour, int width)
{
    // A stroke lies half on each side of its path, so the path is moved in by half the width. With
    // width 2 in a square from 0 to 10 it runs from 1 to 9 and inks 0 to 2 and 8 to 10.
    SetColour(cairo, colour);
    cairo_set_line_width(cairo, width);
    cairo_rectangle(cairo, rect.left + width / 2.0, rect.top + width / 2.0, GetWidth(rect) - width,
        GetHeight(rect) - width);
    cairo_stroke(cairo);
}

// In the middle of its height
void DrawInRow(cairo_t* cairo, std::wstring const& text, RECT const& row, Colour const& colour)
{
    if (IsEmpty(row))
        return;
    auto const label = MakeLabel(text);
    label->Shorten(GetWidth(row));
    // Text that is too wide is shortened before its height is measured. In a row of 20, a text 14
    // high starts 3 below the top.
    label->Draw(cairo, {row.left, row.top + (GetHeight(row) - label->GetSize().cy) / 2}, colour);
}

void DrawOutline(cairo_t* cairo, Panel const& panel, PanelControl const& control)
{
    bool const hasFocus = panel.HasFocus(control);
    auto const& look = panel.GetLook();
    StrokeInside(cairo, control.GetPlace(), hasFocus ? look.focus : look.outline,
        GetLineWidth() * (hasFocus ? 2 : 1));
}

// What type-ahead compares
std::wstring FoldCase(std::wstring text)
{
    // One character becomes one character, so the length stays the same. FindTyped depends on that
    // when it cuts a row's text to the length of what was typed.
    std::transform(text.begin(), text.end(), text.begin(),
        [](wchar_t each) { return static_cast<wchar_t>(ToUpper(static_cast<UINT>(each))); });
    return text;
}

// Whoever asks the window with the focus is to hear of the field around it.
LRESULT FieldProcedure(HWND handle, UINT message, WPARAM wParam, LPARAM lParam)
{
    auto const window = FindWindow(handle);
    // Open stored the control's number as the child id, which is kept in menu. Sent on as the
    // object id, it makes the panel be asked for that control instead of for a bare EDIT.
    if (message == WM_GETOBJECT && lParam == OBJID_CLIENT && window)
        return SendMessageW(
            GetParent(handle), message, wParam, reinterpret_cast<LPARAM>(window->menu));
    return EditProcedure(handle, message, wParam, lParam);
}

} // namespace

// Texts

void PanelText::SetText(std::wstring text)
{
    mText = std::move(text);
    Redraw();
}

void PanelText::Draw(HDC, cairo_t* cairo) const
{
    DrawInRow(cairo, mText, GetPlace(), mPanel.GetLook().text);
}

PanelSpeech PanelText::Speak() const
{
    // Without text the role is 0, and the panel's Speaker then reports the control as invisible.
    return {mText.empty() ? 0 : ROLE_SYSTEM_STATICTEXT, mText};
}

// Buttons

PanelButton::PanelButton(Panel& panel, std::wstring text, std::function<void()> action)
    : PanelControl(panel)
    , mText(std::move(text))
    , mAction(std::move(action))
{
}

void PanelButton::SetText(std::wstring text)
{
    if (mText == text)
        return;
    mText = std::move(text);
    Redraw();
}

int PanelButton::GetWidth() const
{
    // Draw keeps only 12 units free, so at this width the text is never shortened: a text of 60 at
    // scale 1 gives 88, of which Draw offers it 76.
    return MakeLabel(mText)->GetSize().cx + ToPixels(28);
}

void PanelButton::DrawFace(cairo_t* cairo) const
{
    auto const& look = mPanel.GetLook();
    // Both must hold: mIsDown follows whether the pointer is over the button, and the panel knows
    // whether the press still belongs to it. A pressed face goes before a hot one.
    auto const& face = mIsDown && mPanel.IsPressed(*this) ? look.pressedFace
        : mPanel.IsHot(*this)                             ? look.hotFace
                                                          : look.face;
    auto const& place = GetPlace();
    // The gradient runs in the panel's coordinates, so it must span this button's own top and
    // bottom. cairo takes its own reference to the pattern as the source, and ours is dropped at
    // the end of the method.
    std::unique_ptr<cairo_pattern_t, Releaser<cairo_pattern_destroy>> const shade(
        cairo_pattern_create_linear(0, place.top, 0, place.bottom));
    cairo_pattern_add_color_stop_rgb(
        shade.get(), 0, face.high.red, face.high.green, face.high.blue);
    cairo_pattern_add_color_stop_rgb(shade.get(), 1, face.low.red, face.low.green, face.low.blue);
    cairo_set_source(cairo, shade.get());
    // The namespace has to be named, because the button's own GetWidth hides the function for
    // rectangles.
    cairo_rectangle(cairo, place.left, place.top, platform::GetWidth(place), GetHeight(place));
    cairo_fill(cairo);
    // The default button is marked by a double outline until it has the focus; then the focus
    // outline, just as wide, takes over.
    if (isDefault && !mPanel.HasFocus(*this))
        StrokeInside(cairo, place, look.outline, 2 * GetLineWidth());
    else
        DrawOutline(cairo, mPanel, *this);
}

void PanelButton::Draw(HDC, cairo_t* cairo) const
{
    DrawFace(cairo);
    auto const& place = GetPlace();
    // DrawInRow starts at the left edge, so the text is centred by giving it a row of just its
    // width. On a button from 0 to 100, a text of 40 gets 30 to 70. A longer one gets all the room
    // and is shortened there.
    int const room = platform::GetWidth(place) - ToPixels(12);
    int const width = std::min<int>(MakeLabel(mText)->GetSize().cx, room);
    int const left = (place.left + place.right - width) / 2;
    DrawInRow(cairo, mText, {left, place.top, left + width, place.bottom}, mPanel.GetLook().text);
}

void PanelButton::Press(POINT, bool)
{
    // Only marks the button. The action waits for Release, so people can still slide off it and
    // let go without effect.
    mIsDown = true;
    Redraw();
}

void PanelButton::Drag(POINT point)
{
    bool const isDown = Contains(GetPlace(), point);
    // Stores the new state and compares it with the old one, so only crossing the edge redraws.
    if (std::exchange(mIsDown, isDown) != isDown)
        Redraw();
}

void PanelButton::Release(POINT point)
{
    // Cleared before the action runs, since that may end the dialog or take long.
    mIsDown = false;
    if (Contains(GetPlace(), point))
        mAction();
}

bool PanelButton::TakeKey(WPARAM key)
{
    // False leaves the key to the panel. The two keys act at once, without a pressed state.
    if (key != VK_SPACE && key != VK_RETURN)
        return false;
    mAction();
    return true;
}

PanelSpeech PanelButton::Speak() const
{
    return {ROLE_SYSTEM_PUSHBUTTON, mText};
}

// Choices

PanelChoice::PanelChoice(Panel& panel, std::function<void()> changed)
    : PanelButton(panel, {}, std::move(changed))
{
}

void PanelChoice::SetItems(std::vector<std::wstring> items)
{
    mItems = std::move(items);
    Set(0);
}

void PanelChoice::Set(std::size_t item)
{
    // An item past the end is kept as it is and shows no text, which is also what an empty list of
    // items gives.
    mChosen = item;
    SetText(item < mItems.size() ? mItems[item] : L"");
}

void PanelChoice::Draw(HDC, cairo_t* cairo) const
{
    DrawFace(cairo);
    auto const& place = GetPlace();
    auto const& colour = mPanel.GetLook().text;
    // The arrow points down, 8 units wide and 4 high, with its middle 12 units from the right
    // edge. It thus begins 16 units from that edge, and the text ends at 22.
    double const half = ToPixels(4);
    double const x = place.right - ToPixels(12), y = (place.top + place.bottom) / 2.0;
    SetColour(cairo, colour);
    cairo_move_to(cairo, x - half, y - half / 2);
    cairo_line_to(cairo, x + half, y - half / 2);
    cairo_line_to(cairo, x, y + half / 2);
    cairo_fill(cairo);
    DrawInRow(cairo, mText,
        {place.left + ToPixels(8), place.top, place.right - ToPixels(22), place.bottom}, colour);
}

void PanelChoice::Press(POINT, bool)
{
    OpenMenu();
}

bool PanelChoice::TakeKey(WPARAM key)
{
    if (key == VK_UP || key == VK_DOWN) {
        // Up from item 0 wraps to the largest number and fails the test below, as does Down from
        // the last item. The choice stops at both ends, yet the key counts as taken.
        auto const next = key == VK_UP ? mChosen - 1 : mChosen + 1;
        if (next < mItems.size())
            Choose(next);
    } else if (key == VK_SPACE || key == VK_RETURN) {
        OpenMenu();
    } else {
        return false;
    }
    return true;
}

PanelSpeech PanelChoice::Speak() const
{
    // The chosen text is the value here, so the name has to come from spokenName.
    return {ROLE_SYSTEM_COMBOBOX, spokenName, mText, STATE_SYSTEM_HASPOPUP};
}

void PanelChoice::OpenMenu()
{
    auto* const menu = CreatePopupMenu();
    for (std::size_t i = 0; i < mItems.size(); ++i) {
        std::wstring text;
        // Menus take a single ampersand as the mark of an access key, so "A & B" goes in as "A &&
        // B".
        for (auto const each : mItems[i])
            text += each == L'&' ? L"&&" : std::wstring(1, each);
        MENUITEMINFOW info = {};
        info.cbSize = sizeof info;
        info.fMask = MIIM_TYPE | MIIM_ID;
        // Ids count from 1, because TrackPopupMenuEx returns 0 when people dismiss the menu.
        info.wID = static_cast<UINT>(i + 1);
        info.dwTypeData = text.data();
        InsertMenuItemW(menu, static_cast<UINT>(i), TRUE, &info);
    }
    // Positions count from 0, unlike the ids. The test also keeps size() - 1 from wrapping when
    // there are no items.
    if (mChosen < mItems.size())
        CheckMenuRadioItem(menu, 0, static_cast<UINT>(mItems.size() - 1),
            static_cast<UINT>(mChosen), MF_BYPOSITION);
    auto const& place = GetPlace();
    POINT corner = {place.left, place.bottom};
    ClientToScreen(mPanel.GetWindow(), &corner);
    // The menu opens at the lower left corner and must not cover the choice: if it doesn't fit
    // below, it goes above. For a choice from 100 to 124 on the screen, the corner is at 124 and
    // the rows from 100 to 124 are kept free.
    TPMPARAMS beside = {sizeof beside,
        MakeRect(
            corner - POINT{0, GetHeight(place)}, {platform::GetWidth(place), GetHeight(place)})};
    // Returns only when the menu is closed, with the chosen id as its result instead of a
    // WM_COMMAND to the panel.
    auto const chosen = TrackPopupMenuEx(menu, TPM_RETURNCMD | TPM_NONOTIFY | TPM_VERTICAL,
        corner.x, corner.y, mPanel.GetWindow(), &beside);
    DestroyMenu(menu);
    if (chosen)
        Choose(static_cast<std::size_t>(chosen - 1));
}

void PanelChoice::Choose(std::size_t item)
{
    // Picking the same item again is no change, so nobody is told. Otherwise the item is set
    // first, and the callback already finds it through Get.
    if (item == mChosen)
        return;
    Set(item);
    mAction();
}

// Fields

PanelField::PanelField(Panel& panel, std::function<void()> edited)
    : PanelControl(panel)
    , mEdited(std::move(edited))
{
}

void PanelField::Open()
{
    // Made without a size, which Placed gives it. The control's number becomes the child id that
    // FieldProcedure reads.
    mEdit = CreateWindowExW(0, L"EDIT", nullptr, WS_CHILD | WS_VISIBLE | ES_AUTOHSCROLL, 0, 0, 0, 0,
        mPanel.GetWindow(), reinterpret_cast<HMENU>(mPanel.GetNumber(*this)), nullptr, nullptr);
    if (auto const window = FindWindow(mEdit))
        window->procedure = FieldProcedure;
    // Brings in text that was set before there was a window, without reporting it as an edit.
    SetText(mText);
}

void PanelField::Placed()
{
    // The EDIT is only as high as a line and is centred in the frame: in a place from 10 to 34, a
    // line of 16 starts at 14. Too narrow a place gives it width 0, not a negative one.
    int const height = MakeLabel(L"X")->GetSize().cy;
    int const margin = ToPixels(kFieldMargin);
    auto const& place = GetPlace();
    MoveWindow(mEdit, place.left + margin, (place.top + place.bottom - height) / 2,
        std::max(GetWidth(place) - 2 * margin, 0), height, TRUE);
    SendMessageW(mEdit, WM_SETFONT, 0, FALSE); // the system's, at the scale of the moment
}

void PanelField::SetText(std::wstring const& text)
{
    // SetWindowTextW makes the EDIT send EN_CHANGE before it returns, and TakeCommand must not
    // take that for typing. The former value is put back instead of false, so a nested call
    // doesn't end the outer one's silence.
    bool const before = std::exchange(mIsSetting, true);
    mText = text;
    SetWindowTextW(mEdit, text.c_str());
    mIsSetting = before;
}

void PanelField::SelectAll() const
{
    SendMessageW(mEdit, EM_SETSEL, 0, -1);
}

void PanelField::Draw(HDC, cairo_t* cairo) const
{
    FillRect(cairo, GetPlace(), mPanel.GetLook().paper);
    DrawOutline(cairo, mPanel, *this);
}

void PanelField::FocusChanged(bool hasFocus)
{
    Redraw();
    // The EDIT answers SetFocus with EN_SETFOCUS, which TakeCommand turns into one more call of
    // Focus for this control. When the field loses the focus, the panel's window takes it, as the
    // painted controls have no window to receive keys.
    SetFocus(hasFocus ? mEdit : mPanel.GetWindow());
    if (auto const& tell = hasFocus ? focused : left)
        tell();
}

bool PanelField::TakeCommand(HWND from, UINT code)
{
    if (from != mEdit)
        return false;
    // A click into the EDIT moves the system's focus without asking the panel, which learns of it
    // here.
    if (code == EN_SETFOCUS) {
        mPanel.Focus(*this);
    } else if (code == EN_CHANGE && !mIsSetting) {
        // The length leaves out the closing null, but WM_GETTEXT counts it: for "abc" the string
        // holds 3 and the call is given 4, the last landing on the string's own terminator.
        std::wstring text(static_cast<std::size_t>(SendMessageW(mEdit, WM_GETTEXTLENGTH, 0, 0)), 0);
        SendMessageW(mEdit, WM_GETTEXT, text.size() + 1, reinterpret_cast<LPARAM>(text.data()));
        mText = std::move(text);
        mEdited();
    }
    return true;
}

PanelSpeech PanelField::Speak() const
{
    return {ROLE_SYSTEM_TEXT, spokenName, mText};
}

// Lists

int PanelList::GetRowHeight()
{
    return ToPixels(20);
}

void PanelList::SetCount(std::size_t count)
{
    mCount = count;
    // Every stored row number refers to the former rows, so all of them are dropped together.
    mFirst = mAnchor = 0;
    mCurrent = kNone;
    mSelected.clear();
    Redraw();
}

void PanelList::Select(std::vector<std::size_t> rows)
{
    // The rows must come in ascending order, since Draw, SpeakRow and SelectByUser use binary
    // searches on them.
    mSelected = std::move(rows);
    if (!mSelected.empty()) {
        mCurrent = mAnchor = mSelected.front();
        // At least 1, for a list too low for a whole row. A row out of view is brought to about
        // the middle: with 10 shown, row 50 makes 45 the first, and row 3 makes it 0.
        auto const shown = std::max<std::size_t>(GetShownCount(), 1);
        if (mCurrent < GetFirst() || mCurrent >= GetFirst() + shown)
            ScrollTo(mCurrent - std::min(mCurrent, shown / 2));
    }
    Redraw();
}

std::size_t PanelList::GetShownCount() const
{
    return static_cast<std::size_t>(std::max(GetHeight(GetPlace()) / GetRowHeight(), 0));
}

std::size_t PanelList::GetFirst() const
{
    // Limited at each reading, because the list may have grown taller since mFirst was stored.
    // With 100 rows and 10 shown the first is at most 90; with 5 rows it is 0, as the inner
    // minimum keeps the difference from wrapping.
    return std::min(mFirst, mCount - std::min(mCount, GetShownCount()));
}

void PanelList::ScrollTo(std::size_t first)
{
    // GetFirst reads mFirst, so the wish is stored first and then replaced by its limited value.
    // Callers may therefore ask for a row past the end.
    mFirst = first;
    mFirst = GetFirst();
    Redraw();
}

ScrollBar PanelList::GetScrollBar() const
{
    // Built from the current state for each use, so drawing and pressing see the same bar. It gets
    // a place only if some rows don't fit.
    ScrollBar bar;
    bar.total = static_cast<int>(mCount);
    bar.shown = static_cast<int>(GetShownCount());
    bar.position = static_cast<int>(GetFirst());
    auto const inside = Shrink(GetPlace(), ToPixels(1));
    if (bar.total > bar.shown)
        bar.place = {
            inside.right - ScrollBar::GetThickness(), inside.top, inside.right, inside.bottom};
    return bar;
}

void PanelList::Draw(HDC dc, cairo_t* cairo) const
{
    auto const& look = mPanel.GetLook();
    auto const inside = Shrink(GetPlace(), ToPixels(1));
    auto const bar = GetScrollBar();
    int const right = IsEmpty(bar.place) ? inside.right : bar.place.left;
    int const height = GetRowHeight(), iconSize = ToPixels(16), margin = ToPixels(6);
    FillRect(cairo, GetPlace(), look.paper);
    if (mCount == 0) {
        auto const label = MakeLabel(emptyText);
        label->SetWidth(GetWidth(inside) - 4 * margin);
        label->Draw(cairo, {inside.left + 2 * margin, inside.top + height + margin}, look.dimText);
    }

    // The last row may be cut off, so the rows are clipped to the space inside the border and left
    // of the scroll bar. The bar and the outline come after the clip is lifted.
    cairo_save(cairo);
    cairo_rectangle(cairo, inside.left, inside.top, right - inside.left, GetHeight(inside));
    cairo_clip(cairo);
    int top = inside.top;
    for (auto row = GetFirst(); row < mCount && top < inside.bottom; ++row, top += height) {
        RECT place = {inside.left, top, right, top + height};
        bool const isSelected = std::binary_search(mSelected.begin(), mSelected.end(), row);
        if (isSelected)
            FillRect(cairo, place, look.chosen);
        FillRect(cairo, {place.left, place.bottom - 1, place.right, place.bottom}, look.line);
        // Shows where the keys are, unless the row is the only one selected and its colour already
        // says so.
        if (row == mCurrent && mPanel.HasFocus(*this) && !(isSelected && mSelected.size() == 1))
            StrokeInside(cairo, place, look.outline, 1);
        auto const [text, icon] = getRow(row);
        place.left += margin;
        // The icon is drawn through dc and not through cairo, so it doesn't count on the clip: it
        // appears only if it fits whole. In a row of 20, an icon of 16 ends 18 below the row's
        // top.
        if (icon && place.top + (height + iconSize) / 2 <= inside.bottom) {
            DrawIconEx(dc, place.left, place.top + (height - iconSize) / 2, icon, iconSize,
                iconSize, 0, nullptr, 0);
        }
        place.left += icon ? iconSize + margin : 0;
        place.right -= margin;
        DrawInRow(cairo, text, place, look.text);
    }
    cairo_restore(cairo);
    bar.Draw(cairo, look.text);
    DrawOutline(cairo, mPanel, *this);
}

PanelSpeech PanelList::Speak() const
{
    return {ROLE_SYSTEM_LIST, spokenName, {}, takesSeveral ? STATE_SYSTEM_MULTISELECTABLE : 0};
}

PanelSpeech PanelList::SpeakRow(std::size_t number) const
{
    auto const row = number - 1;
    PanelSpeech speech = {ROLE_SYSTEM_LISTITEM, getRow(row).text, {}, STATE_SYSTEM_SELECTABLE};
    if (std::binary_search(mSelected.begin(), mSelected.end(), row))
        speech.state |= STATE_SYSTEM_SELECTED;
    if (row == mCurrent && mPanel.HasFocus(*this))
        speech.state |= STATE_SYSTEM_FOCUSED;
    speech.place = GetPlace();
    // Signed, as the row may lie above the first one shown. Rows out of view keep the place of the
    // whole list and are marked as offscreen.
    auto const below = static_cast<std::ptrdiff_t>(row) - static_cast<std::ptrdiff_t>(GetFirst());
    if (below < 0 || below >= static_cast<std::ptrdiff_t>(GetShownCount())) {
        speech.state |= STATE_SYSTEM_OFFSCREEN;
    } else {
        speech.place.top += ToPixels(1) + static_cast<int>(below) * GetRowHeight();
        speech.place.bottom = speech.place.top + GetRowHeight();
    }
    return speech;
}

void PanelList::Press(POINT point, bool isDouble)
{
    auto const bar = GetScrollBar();
    // Forgets an earlier press on the thumb; otherwise Drag would scroll after a press on a row.
    mThumbPress = {-1, -1};
    if (Contains(bar.place, point)) {
        auto const thumb = bar.GetThumb();
        if (Contains(thumb, point)) {
            mThumbPress = point;
            mPressedFirst = GetFirst();
        } else {
            // Turn counts towards the top, so a press above the thumb goes back by a page and one
            // below goes on by a page.
            Turn(point.y < thumb.top ? bar.shown : -bar.shown);
        }
        return;
    }
    // A press on the border counts for the first row shown. With rows of 20, a point 45 below the
    // border hits the third one.
    int const y = std::max(point.y - GetPlace().top - ToPixels(1), 0);
    auto const row = GetFirst() + static_cast<std::size_t>(y / GetRowHeight());
    if (row >= mCount)
        return;
    // A double press must not toggle or extend again. It leaves just this row selected, whatever
    // the first press did, so opened finds one row.
    if (!isDouble)
        SelectByUser(row, GetKeyState(VK_SHIFT) < 0, GetKeyState(VK_CONTROL) < 0);
    else if (mSelected != std::vector<std::size_t>{row})
        SelectByUser(row, /*extends=*/false, /*toggles=*/false);
    if (isDouble && opened)
        opened();
}

void PanelList::Drag(POINT point)
{
    if (mThumbPress.y < 0)
        return;
    auto bar = GetScrollBar();
    // Reckoned from where the thumb was pressed, not from the last move, so roundings don't add up
    // and moving the pointer back brings the old rows back.
    bar.position = static_cast<int>(mPressedFirst);
    int const first = bar.position + bar.GetDragged(point.y - mThumbPress.y);
    ScrollTo(static_cast<std::size_t>(std::max(first, 0)));
}

void PanelList::Turn(int lines)
{
    auto const first = static_cast<std::ptrdiff_t>(GetFirst()) - lines;
    ScrollTo(static_cast<std::size_t>(std::max<std::ptrdiff_t>(first, 0)));
}

void PanelList::SelectByUser(std::size_t row, bool extends, bool toggles)
{
    extends = extends && takesSeveral;
    // A range goes before toggling, and a list that takes one row ignores both.
    toggles = toggles && takesSeveral && !extends;
    // The anchor stays while a range is extended, so each further step with Shift measures from
    // the same row.
    if (!extends)
        mAnchor = row;
    std::vector<std::size_t> rows = {row};
    if (extends) {
        auto const [first, last] = std::minmax(row, std::min(mAnchor, mCount - 1));
        rows.resize(last - first + 1);
        // Filled from the lower end whichever way the range was drawn: anchor 5 and row 2 give 2,
        // 3, 4, 5. The order has to hold for later searches.
        std::iota(rows.begin(), rows.end(), first);
    } else if (toggles) {
        rows = mSelected;
        // Finds the row or the place where it belongs. Toggling 5 in 2, 7 gives 2, 5, 7; once more
        // gives 2, 7. The selection may become empty this way.
        auto const place = std::lower_bound(rows.begin(), rows.end(), row);
        if (place != rows.end() && *place == row)
            rows.erase(place);
        else
            rows.insert(place, row);
    }
    mSelected = std::move(rows);
    GoTo(row);
    if (selected)
        selected();
}

void PanelList::GoTo(std::size_t row)
{
    mCurrent = row;
    auto const shown = std::max<std::size_t>(GetShownCount(), 1);
    // Scrolls no further than needed. With 10 shown, row 12 from first 0 makes 3 the first; row 2
    // from first 5 makes it 2; row 7 from first 5 changes nothing.
    ScrollTo(std::max(std::min(GetFirst(), row), row + 1 - std::min(row + 1, shown)));
    mPanel.TellScreenReader(EVENT_OBJECT_FOCUS, *this);
}

bool PanelList::TakeKey(WPARAM key)
{
    // Comes before the test for rows, so people can also go back from an empty list.
    if (key == VK_BACK && goBack) {
        goBack();
        return true;
    }
    if (mCount == 0)
        return false;
    auto const last = mCount - 1;
    // One row of the old view stays in sight: 10 shown give a step of 9. The step is at least 1,
    // even if no whole row fits.
    auto const page = std::max<std::size_t>(GetShownCount(), 2) - 1;
    auto const current = mCurrent == kNone ? 0 : mCurrent;
    std::size_t row = current;
    bool const staysSelected = takesSeveral && GetKeyState(VK_CONTROL) < 0;
    switch (key) {
    case VK_UP:
        row -= row > 0;
        break;
    case VK_DOWN:
        // With no current row, Down goes to the first one instead of past it.
        row = mCurrent == kNone ? 0 : std::min(row + 1, last);
        break;
    case VK_PRIOR:
        row -= std::min(row, page);
        break;
    case VK_NEXT:
        row = std::min(row + page, last);
        break;
    case VK_HOME:
        row = 0;
        break;
    case VK_END:
        row = last;
        break;
    case VK_RETURN:
        // With none or several rows selected, Return is left to the panel.
        if (mSelected.size() != 1 || !opened)
            return false;
        opened();
        return true;
    case VK_SPACE:
        // A plain blank is not taken here, since it may belong to a text that Type searches for.
        if (!staysSelected)
            return false;
        SelectByUser(row, /*extends=*/false, /*toggles=*/true);
        return true;
    default:
        return false;
    }
    // With Ctrl only the current row moves, and Ctrl and Space then toggle it. This way rows that
    // are apart can be selected with the keys.
    if (staysSelected)
        GoTo(row);
    else
        SelectByUser(row, GetKeyState(VK_SHIFT) < 0, /*toggles=*/false);
    return true;
}

std::size_t PanelList::FindTyped(std::wstring const& start, std::size_t from) const
{
    for (std::size_t i = 0; i < mCount; ++i) {
        // Goes once around, so the rows before the start come last: 5 rows from 3 are tried as 3,
        // 4, 0, 1, 2. The start text must already be folded.
        auto const row = (from + i) % mCount;
        if (FoldCase(getRow(row).text.substr(0, start.size())) == start)
            return row;
    }
    return kNone;
}

// Goes to the row that begins with what was typed without a pause. One letter again and again goes
// through all that begin with it.
void PanelList::Type(wchar_t character)
{
    constexpr DWORD kPause = 1000;
    constexpr wchar_t kControlA = 1;
    // Ctrl and A arrive as character 1. Extending from anchor 0 to the last row selects all, and
    // the last becomes the current one.
    if (character == kControlA && takesSeveral && mCount > 0) {
        mAnchor = 0;
        return SelectByUser(mCount - 1, /*extends=*/true, /*toggles=*/false);
    }
    if (character < L' ' || mCount == 0)
        return;
    // The pause is measured from the last character, not the first. The unsigned difference also
    // holds when the tick count starts over.
    if (GetTickCount() - std::exchange(mLastTyped, GetTickCount()) > kPause)
        mTyped.clear();
    mTyped += FoldCase({character});
    auto const next = mCurrent + 1; // the first one, if there is no current
    // A single letter looks beyond the current row, while a longer text starts at it: if "b" led
    // to row 5, "be" tries row 5 again before moving on. With no current row, next is 0 and
    // nothing is taken off.
    auto row = FindTyped(mTyped, next - (mTyped.size() > 1 && next > 0));
    // Rows that really begin with "bb" were tried first; only then does a repeated letter mean the
    // next row with "b". If nothing fits, the selection stays.
    if (row == kNone && mTyped.find_first_not_of(mTyped[0]) == std::wstring::npos)
        row = FindTyped(mTyped.substr(0, 1), next);
    if (row != kNone)
        SelectByUser(row, /*extends=*/false, /*toggles=*/false);
}

} // namespace platform
