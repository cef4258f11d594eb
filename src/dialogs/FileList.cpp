/*
 * Shows a flat list whose rows hold no data: names and icons are fetched by place through mGetRow
 * when they are drawn, searched or read aloud. Besides the selection there is mCurrent, a row that
 * keys have reached without selecting it, and a change of selection clears it. What people do goes
 * through selections that are not silent, so NotifyOfSelectionChanged tells the owner, while
 * Select is silent. Keys are offered to typing first, then to Backspace, to the moves from
 * mCurrent, to the Control keys and last to the tree.
 */
#include "dialogs/FileList.h"

#include "ui/FindTyped.h"
#include "ui/TypedCharacter.h"
#include "zylui/drawbot/Drawbot.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/themes/DefaultTheme.h"
#include "zylui/ui/KeyboardEvent.h"

#include <algorithm>

namespace zylui::dialogs {

using controls::TreeRowList;
using controls::TreeRowP;
using controls::UI_MultiColumnTree;
using controls::UI_MultiColumnTreeRow;

namespace {

// Drawing centres the icon with it: (19 - 16) / 2 leaves 1.5 above and below.
constexpr float kRowHeight = 19;

} // namespace

FileList::FileList(UTF16String const& name, std::function<Row(std::size_t)> getRow)
    : Named(name, /*numColumns=*/1, kRowHeight)
    , mGetRow(std::move(getRow))
{
    SetAllowChildren(false);
    SetWantsKeyboardFocus(true);
    SetAccessibleCellDataFunction(Callback([this](TreeRowP const& row, ULong32) {
        auto const place = GetPlace(row); // readers may ask for one of the folder before
        // A list that was disowned, or a row that is no longer in it, gives an empty name.
        return mGetRow && place < GetCount() ? mGetRow(place).name : UTF16String();
    }));
}

void FileList::Disown()
{
    mGetRow = nullptr;
    selected = nullptr;
    opened = nullptr;
    goBack = nullptr;
}

// Rows

void FileList::SetCount(std::size_t count)
{
    // A place among the former rows means nothing among the new ones.
    mCurrent.reset();
    RemoveAllRows(/*silent=*/true);
    for (std::size_t i = 0; i < count; ++i)
        CreateAndAppendRow(nullptr, /*noLayout=*/true, /*isOpen=*/false);
    LayoutAfterInsertRow(nullptr, /*noSort=*/true);
    ScrollToTop();
}

std::size_t FileList::GetPlace(TreeRowP const& row) const
{
    // Rows have no children here, so the place among the opened rows is also the number that
    // mGetRow expects.
    return GetOpenedRows().Find(row.get());
}

FileList::Rows FileList::GetSelected() const
{
    TreeRowList chosen;
    GetSelectedRows(chosen);
    Rows rows;
    for (auto const& row : chosen)
        rows.push_back(GetPlace(row));
    // Owners get the places in the order of the list, whatever the order of the selection.
    std::sort(rows.begin(), rows.end());
    return rows;
}

void FileList::Select(std::size_t row)
{
    SelectRow(GetOpenedRows()[row], /*exclusive=*/true, /*silent=*/true,
        /*clearCellSelection=*/true);
    ScrollRowIntoView(GetOpenedRows()[row], /*alignTop=*/false, 0);
}

void FileList::NotifyOfSelectionChanged(TreeRowList before)
{
    UI_MultiColumnTree::NotifyOfSelectionChanged(std::move(before));
    // Cleared before the owner is told, for the owner may set it anew with GoOnFrom from within
    // the callback.
    mCurrent.reset();
    if (selected)
        selected(GetSelected());
}

bool FileList::OpenSelected()
{
    // Nothing or several rows selected gives false, so that the caller can do something else with
    // the key.
    if (!opened || !IsSingleRowSelected())
        return false;
    opened(GetPlace(GetLastSelectedRow()));
    return true;
}

void FileList::NotifyOfRowDoubleClicked(
    TreeRowP row, PointT<float> const&, Flags<unsigned char>, ULong32)
{
    if (!row)
        return;
    // The owner hears of the selection before it hears of the opening.
    SelectRow(row, /*exclusive=*/true, /*silent=*/false, /*clearCellSelection=*/true);
    OpenSelected();
}

// Keys

bool FileList::UI_DoKeyboardEvent(UI_Node* target, ui::KeyboardEvent const& event)
{
    if (GoOnTyping(ui::GetTypedCharacter(event)))
        return true;
    if (event.IsActionKeyDown() && event.CompareShortcut(ui::kKeyCodeBackspace, {}) && goBack) {
        goBack();
        return true;
    }
    return GoOnByKey(event) || GoByKey(event)
        || UI_MultiColumnTree::UI_DoKeyboardEvent(target, event);
}

void FileList::Choose(std::size_t row)
{
    // Scrolling comes first, so no row is touched here after the owner has been told and may have
    // replaced them.
    ScrollRowIntoView(GetOpenedRows()[row], /*alignTop=*/false, 0);
    SelectRow(GetOpenedRows()[row], /*exclusive=*/true, /*silent=*/false,
        /*clearCellSelection=*/true);
}

// From a row that is not selected
bool FileList::GoOnByKey(ui::KeyboardEvent const& event)
{
    bool const isUp = event.CompareShortcut(ui::kKeyCodeUpArrow, {});
    bool const isDown = event.CompareShortcut(ui::kKeyCodeDownArrow, {});
    if (!mCurrent || !event.IsActionKeyDown() || !(isUp || isDown))
        return false;
    // Stays within the list: Up from 0 gives 0, and in a list of 10, Down from 9 gives 10, which
    // is cut to 9.
    std::size_t const next = isUp ? *mCurrent - (*mCurrent > 0) : *mCurrent + 1;
    Choose(std::min<std::size_t>(next, GetCount() - 1));
    return true;
}

bool FileList::GoByKey(ui::KeyboardEvent const& event)
{
    auto const isPressed = [&](ui::KeyboardCodeValue key) {
        return event.CompareShortcut(key, Flags<unsigned char>(ui::kModKeyControl));
    };
    // Wraps round for an empty list, which returns below before this is used.
    auto const last = static_cast<std::size_t>(GetCount() - 1);
    if (!event.IsActionKeyDown() || !GetSupportMultipleSelections() || GetCount() == 0)
        return false;
    // Without mCurrent, the keys start from the last selected row, or from the top.
    auto row = mCurrent.value_or(IsAnyRowSelected() ? GetPlace(GetLastSelectedRow()) : 0);
    if (isPressed(ui::kKeyCodeSpace)) {
        auto const& chosen = GetOpenedRows()[row];
        if (IsRowSelected(chosen))
            DeselectRow(chosen, /*all=*/false, /*silent=*/false);
        else
            SelectRow(chosen, /*exclusive=*/false, /*silent=*/false, /*clearCellSelection=*/true);
    } else if (isPressed(ui::kKeyCodeUpArrow)) {
        row -= row > 0;
    } else if (isPressed(ui::kKeyCodeDownArrow)) {
        row = std::min(row + 1, last);
    } else if (isPressed(ui::kKeyCodeHome)) {
        row = 0;
    } else if (isPressed(ui::kKeyCodeEnd)) {
        row = last;
    } else {
        return false;
    }
    // Set after Space has changed the selection, since that change clears it.
    mCurrent = row;
    auto const& current = GetOpenedRows()[row];
    ScrollRowIntoView(current, /*alignTop=*/false, 0);
    // The selection may be the same as before, so screen readers are told of the move separately.
    current->Acc_GetAccessibilityHandler().NotifyAccessibleEvent(accessibility::kAccEventFocus);
    UI_InvalidateAll();
    return true;
}

// Goes to the row that begins with what was typed without a pause. One letter again and again goes
// through all that begin with it.
bool FileList::GoOnTyping(wchar_t character)
{
    constexpr DWORD kPause = 1000;
    // A space belongs to the typing only when something was typed before; otherwise it is left for
    // the other keys.
    if (character <= L' ' && (character < L' ' || mTyped.empty()))
        return false;
    auto const now = static_cast<DWORD>(GetMessageTime());
    // Unsigned subtraction stays right when the clock wraps: from 0xFFFFFF00 to 0x100 it gives
    // 512, which is no pause.
    if (now - std::exchange(mLastTyped, now) > kPause)
        mTyped.clear();
    mTyped += ui::FoldTyped({character});
    auto const next = IsAnyRowSelected() ? GetPlace(GetLastSelectedRow()) + 1 : 0;
    auto const find = [&](UTF16String const& typed, std::size_t first) {
        return ui::FindTyped(
            typed, first, GetCount(), [this](std::size_t row) { return mGetRow(row).name; });
    };
    // One letter looks beyond the selected row, several look from that row on, as it may still
    // match. With row 4 selected, "a" starts at 5 and "ab" at 4.
    auto row = find(mTyped, next - (mTyped.size() > 1 && next > 0));
    if (!row && mTyped.find_first_not_of(mTyped[0]) == UTF16String::npos)
        row = find(mTyped.substr(0, 1), next);
    if (row)
        Choose(*row);
    // Typing that finds nothing is used up too, so it does not reach the tree.
    return true;
}

// Drawing

void FileList::DoRequestDrawCellOfRow(
    drawbot::Drawbot* drawbot, UI_MultiColumnTreeRow* row, ULong32, RectT<float> cell) const
{
    constexpr float kMargin = 5;

    auto const place = GetPlace(row);
    auto [name, icon] = mGetRow(place);
    std::replace_if( // some names have several lines
        name.begin(), name.end(), [](wchar_t each) { return each < L' '; }, L' ');
    if (place == mCurrent && UI_HasKeyboardFocus(false))
        utils::DrawOutline(drawbot, cell, GetThemeColor(ui::kColorTreeFocusRing), /*radius=*/0,
            utils::kAllEdges, /*width=*/1);
    if (icon)
        drawbot->GetSurface()->DrawImage(*drawbot->GetSupplier(), *icon,
            {cell.Left() + kMargin, cell.Top() + (kRowHeight - kIconSize) / 2, kIconSize,
                kIconSize},
            nullptr, /*opacity=*/1);
    // The name starts 5 + 16 = 21 from the left even without an icon, so that names line up.
    DrawCellString(drawbot, UI_GetCurrentTheme(),
        cell.InsetByEdges(kMargin + kIconSize, 0, kMargin, 0), name,
        UI_IsDisabled() ? ui::kColorTextDisabled : ui::kColorText, L"");
}

} // namespace zylui::dialogs
