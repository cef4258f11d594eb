#include "IsInTextEdit.h"
#include "KnownRow.h"
#include "ui/FindTyped.h"
#include "ui/FocusKeeper.h"
#include "ui/KeysInRow.h"
#include "ui/MenuKey.h"
#include "ui/TabOrder.h"
#include "ui/TypedCharacter.h"
#include "zylcore/objects/ScAtEnd.h"
#include "zylui/lists/CellView.h"
#include "zylui/lists/IterateOpenedRows.h"
#include "zylui/lists/UI_MultiColumnTree.h"
#include "zylui/lists/UI_MultiColumnTreeInnerView.h"
#include "zylui/ui/KeyboardEvent.h"

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;

namespace {

constexpr Flags<unsigned char> kNoModifiers;
constexpr Flags<unsigned char> kShift(ui::kModKeyShift);
constexpr auto kLetterA = ui::KeyboardCode::CreateFromKeyboardChar(L'A', /*keypad=*/false);

// With Shift or without
bool IsKey(ui::KeyboardEvent const& event, ui::KeyboardCodeValue key)
{
    ui::KeyboardCode const code(key);
    return event.CompareShortcut(code, kNoModifiers) || event.CompareShortcut(code, kShift);
}

bool IsEnter(ui::KeyboardEvent const& event)
{
    return IsKey(event, ui::kKeyCodeEnter) || IsKey(event, ui::kKeyCodeNumEnter);
}

bool HasTabStop(ui::UI_Node& node) // in it, or is one
{
    bool found = ui::IsTabStop(node);
    for (std::size_t i = 0; i < node.ChildSize() && !found; ++i)
        found = HasTabStop(*node.ChildGet(i));
    return found;
}

} // namespace

bool UI_MultiColumnTree::UI_GainKeyboardFocus(ui::FocusChangeReason reason)
{
    if (reason == ui::kFocusLost)
        return false;
    auto const keepAlive = HoldIfCounted(this);
    mPlaces->leaving = {}; // the key may have led here
    bool const gained = UI_SubView::UI_GainKeyboardFocus(reason);
    if (gained && reason == ui::kFocusAdvance && mSupportUserSelectableCells) {
        if (!IsAnyRowSelected())
            SelectRow(mOpenedRows.FindSelectable(0, 1), /*exclusive=*/true, /*silent=*/false,
                /*clearCellSelection=*/false);
        if (GetSelectedCellOfSelectedRow() < 0)
            SelectCell(0, /*silent=*/false, nullptr);
    }
    return gained;
}

// After the tree itself, or readers would stay at that, also when people come back from a dialog.
void UI_MultiColumnTree::UI_FocusChanged(ui::FocusChangeReason reason)
{
    auto const keepAlive = HoldIfCounted(this);
    UI_SubView::UI_FocusChanged(reason);
    if (!UI_HasKeyboardFocus(/*leafOnly=*/true) || !IsAnyRowSelected())
        return;
    TreeRowP const& row = mSelection.GetRows().front();
    auto const cell = row->FindCellView_(static_cast<ULong32>(GetSelectedCellOfSelectedRow()));
    accessibility::AccessibleObject& chosen = cell ? *cell : static_cast<AccessibleObject&>(*row);
    chosen.Acc_GetAccessibilityHandler().NotifyAccessibleEvent(accessibility::kAccEventFocus);
    row->Acc_GetAccessibilityHandler().NotifyAccessibleEvent(accessibility::kAccEventSelection);
}

// Only rows in view have their controls. Those beside this one get theirs before Tab looks there.
// There may be headings between, and panels that are higher than the view.
void UI_MultiColumnTree::UI_PrepareForKeyboardFocusFromAdvance(ui::UI_Node* candidate)
{
    constexpr int kNear = 50; // rows without controls, behind which only panels lead on to others

    auto const keepAlive = HoldIfCounted(this);
    UI_SubView::UI_PrepareForKeyboardFocusFromAdvance(candidate);
    TreeRowList rows = GetVisibleRows();
    TreeRowP const row = FindRowAround_(*candidate);
    std::size_t const place = mOpenedRows.Find(row.get());
    if (place == OpenedRows::kNone) // its parent was closed since the last paint
        return;
    KnowPaintedRows_(); // whoever hears of what people have typed may fill the tree anew

    auto const staysInRow = [&](FocusDirection direction) {
        ui::UI_Container* const around = candidate->UI_GetParentContainer(); // unless it has gone
        auto const next = around
            ? ui::FindInTabOrder(direction, candidate->UI_GetIndex(), *around,
                [&](ui::UI_Node& node) { return ui::IsTabStop(node) || !row->IsAround_(node); })
            : nullptr;
        return next && row->IsAround_(*next);
    };
    auto const hasTabStop = [](auto const& part) { return part && HasTabStop(*part); };
    for (FocusDirection const direction : {kFocusBackward, kFocusForward}) {
        if (staysInRow(direction))
            continue;
        auto const step = static_cast<std::size_t>(direction);
        std::size_t next = place;
        for (int i = 0; i <= kNear; ++i) {
            if (i < kNear) {
                next += step;
            } else { // past all that are closed, whose steps don't count here
                float const below = mOpenedRows.GetTop(next + 1, /*step=*/0);
                float const above = mOpenedRows.GetTop(next, /*step=*/0) - kTreeLine;
                next = mOpenedRows.FindAt(step == 1 ? below : above, /*step=*/0);
            }
            TreeRowP const beside = mOpenedRows.GetRow(next);
            if (!beside)
                break;
            if (std::find(rows.begin(), rows.end(), beside) == rows.end())
                rows.push_back(beside);
            IterateOpenedRows(mInnerView, rows);
            if (hasTabStop(beside->mSpinner) || hasTabStop(beside->mCustomChild)
                || std::any_of(beside->mCellViews.begin(), beside->mCellViews.end(), hasTabStop))
                break;
        }
    }
}

void UI_MultiColumnTree::SetSupportUserSelectableCells(bool support)
{
    mSupportUserSelectableCells = support;
    ui::UI_NodeManager* const manager = ui::UI_NodeManager::Get();
    mKeyboardFilter.Reset(nullptr); // or the new one would go with it
    if (support && manager)
        mKeyboardFilter.Reset(new KeyboardFilter_(manager, this));
}

// A dialog that is made after the tree would be asked first, and end by the key that leads on.
void UI_MultiColumnTree::UI_NodeChanged(NodeChange change)
{
    UI_SubView::UI_NodeChanged(change);
    if (change == kNodeChangeParent && mSupportUserSelectableCells)
        SetSupportUserSelectableCells(true);
}

// A field in a cell would use up the key that ends its editing and leads to the next cell.
bool UI_MultiColumnTree::UI_DoPreKeyboardEvent(UI_Node* target, ui::KeyboardEvent const& event)
{
    bool const isTab = IsKey(event, ui::kKeyCodeTab) && IsAnyRowSelected();
    if (!event.IsActionKeyDown() || !(isTab || IsEnter(event)) || !IsInTextEdit(target)
        || !target->UI_IsChildOf(*this) || IsInPanel_(target))
        return false;
    auto const field =
        HoldIfCounted(ui::FindParentNodeOfType<UI_TextEdit>(target, /*allowNull=*/false));
    if (field->GetFlags().IsSet(isTab ? kEditTextFlag_AcceptsTab : kEditTextFlag_Multiline))
        return false; // the key types something there
    auto const keepAlive = HoldIfCounted(this);
    zylcore::utility::ScAtEnd const left([this] { mPlaces->edited = {}; });
    SetOutFrom_(*field);
    field->CommitChangeTransaction(kCommitChangeReason_Commit);
    if (field->UI_HasKeyboardFocus(false)) // its owner wants another text
        return true;
    // A control that has opened the field over itself would keep the keys.
    UI_Node* const focused = UI_GetKeyboardFocusLeafNode();
    if (focused && focused->UI_IsChildOf(*this) && field->UI_IsChildOf(*focused))
        focused->UI_LoseKeyboardFocus();
    UI_DoKeyboardEvent(target, event);
    return true;
}

// Keys lead on from the cell in which people are, whichever is chosen.
void UI_MultiColumnTree::SetOutFrom_(UI_Node const& control)
{
    auto const cell = ui::FindParentNodeOfType<CellView const>(&control, /*allowNull=*/true);
    TreeRowP const row = cell ? cell->GetTreeRow() : nullptr;
    if (!row || !mOpenedRows.Contains(row.get()))
        return;
    mPlaces->edited = KnowWithNeighbours_(row);
    mPlaces->editedCell = static_cast<Long32>(row->GetCellViewIndex(*cell));
}

bool UI_MultiColumnTree::UI_DoKeyboardEvent(UI_Node* target, ui::KeyboardEvent const& event)
{
    if (LeaveByTab_(target, event))
        return true;
    if (IsInTextEdit(target))
        return event.IsActionKeyDown() && LeadToCell_(target, event);
    if (UI_IsDisabled())
        return false;
    RecallSelection_();
    if (ui::IsMenuKey(event))
        return AskForRowMenu_();
    if (mRows.empty())
        return false;
    if (!mSupportUserSelectableRows)
        return false;
    auto const control = HoldIfCounted(target); // the owner may make all rows anew
    TreeRowP const row = target ? FindRowAround_(*target) : nullptr;
    if (LeadOn_(target, event)) {
        if (row)
            LeaveControl_(*control, *row);
        if (UI_WantsKeyboardFocus() && UI_HasKeyboardFocus(/*leafOnly=*/true))
            ui::FocusKeeper::Get().Stay(/*isPressed=*/true); // Tab goes on behind the tree
        return true;
    }
    return event.IsActionKeyDown()
        && (HandleKeysToSelectAllRows(event) || HandleKeysToClearSelection(event));
}

bool UI_MultiColumnTree::LeadOn_(UI_Node* target, ui::KeyboardEvent const& event)
{
    if (event.IsActionKeyChar())
        return mSupportNonArrowKeysToSelectRow && HandleNonArrowKeysToSelectRow(event);
    return event.IsActionKeyDown()
        && (HandleArrowKeysToSelectRow(event) || LeadToCell_(target, event));
}

bool UI_MultiColumnTree::LeadToCell_(UI_Node* target, ui::KeyboardEvent const& event)
{
    if (IsInPanel_(target))
        return false;
    if (target && UI_WantsKeyboardFocus())
        SetOutFrom_(*target);
    else if (target && IsKey(event, ui::kKeyCodeTab) && ui::IsTabStop(*target)
        && !IsInTextEdit(target))
        return false; // or this control would keep the keys for ever
    return HandleKeysToSelectCell(event);
}

// Below the cells of a row, where Tab goes from control to control
bool UI_MultiColumnTree::IsInPanel_(UI_Node const* node) const
{
    TreeRowP const row = node ? FindRowAround_(*node) : nullptr;
    return row && row->mCustomChild && node->UI_IsChildOf(*row->mCustomChild);
}

TreeRowP UI_MultiColumnTree::FindRowAround_(UI_Node const& control) const
{
    auto const found = std::find_if(mVisibleRows.begin(), mVisibleRows.end(),
        [&control](TreeRowP const& row) { return row->IsAround_(control); });
    return found == mVisibleRows.end() ? nullptr : *found;
}

// A control in a row would change by the next keys, though people see that they are elsewhere.
void UI_MultiColumnTree::LeaveControl_(UI_Node const& control, UI_MultiColumnTreeRow const& row)
{
    bool const keepsKeys = control.UI_HasKeyboardFocus(/*leafOnly=*/false)
        || ui::KeysInRow::Get().AreIn(control); // also when its owner has made all rows anew
    if (!UI_WantsKeyboardFocus() || !keepsKeys)
        return; // or the owner has led people on
    auto const chosen = row.FindCellView_(static_cast<ULong32>(GetSelectedCellOfSelectedRow()));
    bool const isInChosen = !mSupportUserSelectableCells || IsInPanel_(&control)
        || (chosen && control.UI_IsChildOf(*chosen));
    if (GetLastSelectedRow() != &row || !isInChosen)
        UI_GainKeyboardFocus(ui::kFocusRestored);
}

// What a right click on the row does
bool UI_MultiColumnTree::AskForRowMenu_()
{
    TreeRowP const row = GetRowForKeys_();
    Long32 const column = std::max(GetSelectedCellOfSelectedRow(), 0);
    PointT<float> place(0, 0);
    if (row) {
        ScrollRowIntoView(row, /*alignTop=*/false, column);
        RectT<float> const cell = row->GetCellRect(ULong32(column));
        place = UI_GlobalToLocalF(
            mInnerView->UI_LocalToGlobalF(PointT<float>(cell.Left(), cell.GetCenter().y)));
    }
    return NotifyOfRowContextMenu(row, place, *this, ULong32(column));
}

// Rows

bool UI_MultiColumnTree::HandleArrowKeysToSelectRow(ui::KeyboardEvent const& event)
{
    bool const extend = mSupportMultipleSelections && event.GetModKey().IsSet(ui::kModKeyShift);
    if (extend)
        KeepAnchor_();
    TreeRowP const row = GetRowForKeys_();
    bool const canOpen = row && row->CanUserOpen_();
    if (IsKey(event, ui::kKeyCodeUpArrow))
        MoveSelection_(-1, extend);
    else if (IsKey(event, ui::kKeyCodeDownArrow))
        MoveSelection_(1, extend);
    else if (IsKey(event, ui::kKeyCodeLeftArrow))
        canOpen && row->IsOpen() ? CloseRow(row) : MoveSelection_(-1, extend);
    else if (IsKey(event, ui::kKeyCodeRightArrow))
        canOpen && !row->IsOpen() ? OpenRow(row) : MoveSelection_(1, extend);
    else if (IsKey(event, ui::kKeyCodeHome))
        SelectToEnd_(-1, extend);
    else if (IsKey(event, ui::kKeyCodeEnd))
        SelectToEnd_(1, extend);
    else if (IsKey(event, ui::kKeyCodePageUp))
        SelectByPage_(-1, extend);
    else if (IsKey(event, ui::kKeyCodePageDown))
        SelectByPage_(1, extend);
    else
        return false;
    mSelection.SetPicked(false);
    RecallSelection_(); // the owner may have filled the tree anew
    ScrollRowIntoView(GetRowForKeys_(), /*alignTop=*/false, 0); // also where no key leads further
    return true;
}

TreeRowP UI_MultiColumnTree::GetRowForKeys_()
{
    TreeRowP row = GetLastSelectedRow();
    while (row && !mOpenedRows.Contains(row.get()))
        row = row->GetParentRow();
    return row;
}

void UI_MultiColumnTree::SelectByKey_(TreeRowP const& row)
{
    if (!row)
        return;
    mSelection.SetAnchor(row);
    SelectRow(row, /*exclusive=*/true, /*silent=*/false, /*clearCellSelection=*/true);
    ScrollRowIntoView(GetRowForKeys_(), /*alignTop=*/false, 0);
}

// Beside the row that people let go of, or that has gone, and else the first one
TreeRowP UI_MultiColumnTree::FindRowToBegin_(int step) const
{
    std::size_t const anchor = mOpenedRows.Find(mSelection.GetAnchor().get());
    TreeRowP const above = mOpenedRows.FindSelectable(anchor, -1);
    TreeRowP const below = mOpenedRows.FindSelectable(anchor + 1, 1); // 0 without one
    return below && (step > 0 || !above) ? below : above;
}

void UI_MultiColumnTree::MoveSelection_(int step, bool extend)
{
    TreeRowP row = GetRowForKeys_();
    if (!row) {
        SelectByKey_(FindRowToBegin_(step));
        return;
    }
    // Rows that were picked one by one make no range.
    if (extend && mSelection.IsPicked() && !IsSingleRowSelected()) {
        SelectByKey_(row);
        RecallSelection_();
        row = GetRowForKeys_();
    }
    TreeRowP const next = step < 0 ? GetPreviousOpenedRow(row) : GetNextOpenedRow(row);
    if (!next)
        return;
    if (!extend) {
        SelectByKey_(next);
        return;
    }
    if (!IsRowSelected(next)) {
        SelectRow(next, /*exclusive=*/false, /*silent=*/false, /*clearCellSelection=*/true);
        return;
    }
    mSelection.SetLast(next.get()); // from there keys go on
    DeselectRow(row, /*all=*/false, /*silent=*/false);
    LeadReadersTo_(next);
}

// Where the program has selected others, Shift goes on from these.
void UI_MultiColumnTree::KeepAnchor_()
{
    TreeRowP const& anchor = mSelection.GetAnchor();
    bool const isThere = IsRowSelected(anchor) && mOpenedRows.Contains(anchor.get());
    if (IsAnyRowSelected() && !isThere)
        mSelection.SetAnchor(GetRowForKeys_());
}

// All from the anchor on
void UI_MultiColumnTree::SelectRange_(std::size_t to)
{
    std::size_t const anchor = mOpenedRows.Find(mSelection.GetAnchor().get());
    std::size_t const from = anchor == OpenedRows::kNone ? to : anchor;
    TreeRowList const rows = mOpenedRows.GetSelectable(from, to);
    if (rows.empty())
        return;
    ReplaceSelection_(rows);
    LeadReadersTo_(rows.back());
}

void UI_MultiColumnTree::SelectToEnd_(int step, bool extend)
{
    std::size_t const end = step < 0 ? 0 : mOpenedRows.size() - 1;
    if (extend && IsAnyRowSelected())
        SelectRange_(end);
    else
        SelectByKey_(mOpenedRows.FindSelectable(end, -step));
    if (step < 0)
        ScrollToTop();
    else
        ScrollToBottom();
}

// The last row on the way up or down whose cells the edge of a view does not cut
std::size_t UI_MultiColumnTree::FindRowAtEdge_(float edge, int step) const
{
    if (step > 0)
        return mOpenedRows.FindAt(edge - mRowHeight, GetRowStep_());
    std::size_t const place = mOpenedRows.FindAt(edge, GetRowStep_());
    bool const isCut = mOpenedRows.GetTop(place, GetRowStep_()) < edge;
    return isCut ? std::min(place + 1, mOpenedRows.size() - 1) : place;
}

// First to the edge of the view, then a page further each time
void UI_MultiColumnTree::SelectByPage_(int step, bool extend)
{
    if (mOpenedRows.empty())
        return;
    TreeRowP const start = GetRowForKeys_();
    if (start && !IsRowVisible(start))
        ScrollRowIntoView(start, /*alignTop=*/false, 0);

    RectT<float> const viewed = mScrollView->GetViewedContentRectF();
    std::size_t place = FindRowAtEdge_(step < 0 ? viewed.Top() : viewed.Bottom(), step);
    std::size_t const current = mOpenedRows.Find(start.get());
    bool const goesOn = current != OpenedRows::kNone && (extend || IsSingleRowSelected());
    // The last one before that place, but beyond where people are: there may be headings between.
    auto const findTarget = [&] {
        TreeRowP const row = mOpenedRows.FindSelectable(place, -step);
        std::size_t const found = mOpenedRows.Find(row.get());
        return goesOn && row && (step < 0 ? found >= current : found <= current) ? nullptr : row;
    };
    TreeRowP target = findTarget();
    if (!target && goesOn) {
        float const top = mOpenedRows.GetTop(step < 0 ? current : current + 1, GetRowStep_());
        place = FindRowAtEdge_(top + static_cast<float>(step) * viewed.Height(), step);
        target = findTarget();
    }
    if (!target && goesOn)
        place = step < 0 ? std::min(place, current - 1) : std::max(place, current + 1);
    if (!target)
        target = mOpenedRows.FindSelectable(place, step);
    if (!target)
        return;
    if (extend && IsAnyRowSelected())
        SelectRange_(mOpenedRows.Find(target.get()));
    else
        SelectByKey_(target);
}

bool UI_MultiColumnTree::HandleKeysToSelectAllRows(ui::KeyboardEvent const& event)
{
    if (!mSupportMultipleSelections
        || !event.CompareShortcut(kLetterA, Flags<unsigned char>(ui::kModKeyControl)))
        return false;
    SelectAllRows(/*silent=*/false);
    return true;
}

bool UI_MultiColumnTree::HandleKeysToClearSelection(ui::KeyboardEvent const& event)
{
    if (!event.CompareShortcut(
            kLetterA, Flags<unsigned char>(ui::kModKeyControl | ui::kModKeyShift)))
        return false;
    if (mSupportNoneSelected)
        DeselectAllRows(/*silent=*/false);
    return true;
}

// Each press goes on to the next row that begins with the letter.
bool UI_MultiColumnTree::HandleNonArrowKeysToSelectRow(ui::KeyboardEvent const& event)
{
    wchar_t const letter = ui::GetTypedCharacter(event);
    if (letter <= L' ')
        return false;
    TreeRowP const selected = IsAnyRowSelected() ? mSelection.GetRows().front() : nullptr;
    std::size_t const first = mOpenedRows.Find(selected.get()) + 1; // 0 without one
    TreeRowP row;
    auto const getText = [&](std::size_t place) { // whose owner may remove rows meanwhile
        row = place < mOpenedRows.size() ? mOpenedRows[place] : nullptr;
        return row && row->IsUserSelectable() ? GetCellSortData(row, 0) : UTF16String();
    };
    if (!ui::FindTyped({letter}, first, mOpenedRows.size(), getText))
        return false;
    SelectByKey_(row);
    return true;
}

// Cells, from row to row and around

bool UI_MultiColumnTree::HandleKeysToSelectCell(ui::KeyboardEvent const& event)
{
    TreeRowP const row = Find_(std::exchange(mPlaces->edited, {}));
    if (mOpenedRows.Contains(row.get()))
        return SelectCellBeside_(row, mPlaces->editedCell, event);
    RecallSelection_();
    return SelectCellBeside_(GetRowForKeys_(), GetSelectedCellOfSelectedRow(), event);
}

bool UI_MultiColumnTree::SelectCellBeside_(
    TreeRowP row, Long32 cell, ui::KeyboardEvent const& event)
{
    bool const isTab = IsKey(event, ui::kKeyCodeTab);
    bool const isEnter = IsEnter(event);
    auto const count = static_cast<Long32>(GetNumberOfColumns());
    if (!mSupportUserSelectableCells || !IsAnyRowSelected() || count == 0 || (!isTab && !isEnter))
        return false;

    bool const back = event.GetModKey().IsSet(ui::kModKeyShift);
    bool changesRow = isEnter && cell >= 0;
    if (isTab) {
        cell = back ? cell - 1 : cell + 1;
        changesRow = cell < 0 || cell >= count;
        if (changesRow)
            cell = back ? count - 1 : 0;
    }
    if (changesRow) {
        int const step = back ? -1 : 1;
        std::size_t const beside = mOpenedRows.Find(row.get()) + static_cast<std::size_t>(step);
        TreeRowP next = back ? GetPreviousOpenedRow(row) : GetNextOpenedRow(row);
        if (!mOpenedRows.FindSelectable(beside, step))
            next = mOpenedRows.FindSelectable(back ? mOpenedRows.size() - 1 : 0, step);
        if (next) // or a subclass lets nobody go on
            row = next;
    }
    if (changesRow || row != GetRowForKeys_())
        SelectRow(row, /*exclusive=*/true, /*silent=*/false, /*clearCellSelection=*/false);
    SelectCell(static_cast<ULong32>(std::max<Long32>(cell, 0)), /*silent=*/false, nullptr);
    return true;
}

// Control and Tab lead out of the tree, since Tab may stay among the cells. Those around may have
// another use for that, such as to show the next page, so this waits until Tab is let go of. By
// then a quick hand has let go of Control.
bool UI_MultiColumnTree::LeaveByTab_(ui::UI_Node* target, ui::KeyboardEvent const& event)
{
    bool const isTab = event.CompareCode(ui::KeyboardCode(ui::kKeyCodeTab));
    Flags<unsigned char> const modifiers = event.GetModKey();
    if (event.IsActionKeyDown())
        mPlaces->leaving = isTab && modifiers.IsSet(ui::kModKeyControl) ? target : nullptr;
    if (!event.IsActionKeyUp() || !isTab || std::exchange(mPlaces->leaving, {}).Get() != target)
        return false;
    return HandleKeysToAdvanceFocus(ui::KeyboardEvent(ui::KeyboardEvent::kActionKeyUp, L'\0',
        event.GetOSCode(), Flags<unsigned char>(modifiers).Set(ui::kModKeyControl),
        event.IsRepeat(), event.GetOSEvent()));
}

bool UI_MultiColumnTree::HandleKeysToAdvanceFocus(ui::KeyboardEvent const& event)
{
    Flags<unsigned char> const rest = event.GetModKey().Clear(ui::kModKeyControl);
    if (event.GetModKey().IsClear(ui::kModKeyControl)
        || !event.CompareCode(ui::KeyboardCode(ui::kKeyCodeTab)))
        return false;
    ui::KeyboardEvent const tab(ui::KeyboardEvent::kActionKeyDown, L'\0', event.GetOSCode(), rest,
        event.IsRepeat(), event.GetOSEvent());
    return UI_DoAdvanceKeyboardFocus(this, tab);
}

} // namespace zylui::controls
