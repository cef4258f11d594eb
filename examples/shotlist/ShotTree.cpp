#include "ShotTree.h"

#include "../shared/Host.h"
#include "zylcore/text/Text.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/lists/UI_MultiColumnTreeHeaderRow.h"
#include "zylui/ui/DataTypes.h"
#include "zylui/utility/WinConversions.h"

#include <set>

namespace shotlist {

using host::Callback;

namespace {

enum Column : ULong32 { kName, kCamera, kLength, kState };

constexpr struct {
    wchar_t const* title;
    float width;
} kColumns[] = {{L"Name", 260}, {L"Camera", 80}, {L"Length", 70}, {L"State", 80}};

std::wstring GetText(Item const& item, ULong32 column)
{
    switch (column) {
    case kName:
        return item.name;
    case kCamera:
        return item.camera;
    case kLength:
        return ToText(GetSeconds(item));
    default:
        return item.isScene ? L"" : kStateNames[item.state];
    }
}

// Small and capital letters are alike, and numbers count as such: 2 comes before 10.
std::wstring ToSortable(std::wstring const& text)
{
    constexpr std::size_t kDigits = 8;

    std::wstring sortable;
    std::size_t end = 0;
    for (std::size_t i = 0; i < text.size(); i = end) {
        end = std::min(text.find_first_not_of(L"0123456789", i), text.size());
        if (end > i && end - i < kDigits)
            sortable.append(kDigits - (end - i), L'0');
        end = std::max(end, i + 1);
        sortable.append(text, i, end - i);
    }
    return zylcore::utility::FoldCase(sortable);
}

} // namespace

ShotTree::ShotTree(ShotList& list)
    : UI_MultiColumnTree(ULong32(std::size(kColumns)), /*rowHeight=*/22)
    , mList(list)
{
    Init(Flags<ULong32>());
    SetWantsKeyboardFocus(true);
    auto* const header = new UI_MultiColumnTreeHeaderRow(this); // which the tree keeps
    for (ULong32 i = 0; i < std::size(kColumns); ++i) {
        header->SetColumnName(header->GetColumnAt(i), kColumns[i].title);
        SetColumnWidth(i, kColumns[i].width);
    }
    header->SetAllowUserColumnMove(false);
    SetAutoResizableColumns({kName});
    header->SetColumnAllowedMinimumWidth(header->GetColumnAt(kName), 120);
    SetSpinnerAlignment(kSpinnerAlignCenter);

    // The order is that of the list.
    SetRowSortingFunction(nullptr);
    header->ShowSortIndicator(false);
    mTitle = {header->GetSortColumn(), header->IsSortDirectionAscending()};

    auto const getText = [this](TreeRowP row, ULong32 column) {
        return GetText(GetItem(row), column);
    };
    SetCellSortDataFunction(Callback(getText)); // to find rows by typing
    SetAccessibleCellDataFunction(Callback(getText));
    SetRowsSelectionChangedCallback(Callback([this] { chosen(); }));
    SetRowDoubleClickedCallback(Callback([this](TreeRowP const& row, auto const&...) {
        if (row) // rather than the room below them
            Rename();
    }));

    SetAllowRowDragging(true);
    SetSupportDragOverRow(true);
    SetSelectedRowsBeingDraggedCallback(Callback([this] {
        PrepareDrag();
        return false; // the tree goes on with it
    }));
    SetDropSupportCallback(Callback([this](DropAction action, DropSupportData* data) {
        return action == Drop && TakeDrop(*data);
    }));
}

int ShotTree::GetChosen() const
{
    auto const found = mIDs.find(GetLastSelectedRow());
    return found == mIDs.end() ? 0 : found->second;
}

TreeRowP ShotTree::FindRow(int id) const
{
    auto const found = std::find_if(
        mIDs.begin(), mIDs.end(), [id](auto const& entry) { return entry.second == id; });
    return found == mIDs.end() ? nullptr : found->first;
}

void ShotTree::Choose(int id)
{
    TreeRowP const row = FindRow(id);
    if (!row)
        return;
    if (row->GetParentRow())
        OpenRow(row->GetParentRow());
    SelectRow(row, /*exclusive=*/true, /*silent=*/false, /*clearCellSelection=*/true);
    ScrollRowIntoView(row, /*alignTop=*/false, kName);
}

void ShotTree::Update(int changedID)
{
    std::vector<int> order;
    for (Item const& scene : mList.GetScenes()) {
        order.push_back(-scene.id); // unlike a shot
        for (Item const& shot : scene.shots)
            order.push_back(shot.id);
    }
    if (std::exchange(mOrder, order) != order)
        MakeRows();
    UI_InvalidateAll();
    Choose(changedID);
}

// Anew, but people find the same ones open, chosen and in view.
void ShotTree::MakeRows()
{
    int const chosenID = GetChosen();
    Long32 const place = GetOpenedRowIndex(GetLastSelectedRow());
    Long32 const top = GetFirstVisibleOpenedRowIndex();
    std::set<int> closed;
    for (auto const& [row, id] : mIDs) {
        if (!row->IsOpen())
            closed.insert(id);
    }

    RemoveAllRows(/*silent=*/true);
    mIDs.clear();
    for (Item const& scene : mList.GetScenes()) {
        TreeRowP const row =
            CreateAndAppendRow(nullptr, /*noLayout=*/true, !closed.count(scene.id));
        mIDs[row] = scene.id;
        for (Item const& shot : scene.shots)
            mIDs[CreateAndAppendRow(row, /*noLayout=*/true, /*isOpen=*/false)] = shot.id;
    }
    LayoutAfterInsertRow(nullptr, /*noSort=*/true);

    auto const getRow = [this](Long32 index) { // or the nearest
        return GetOpenedRow(ULong32(std::clamp(index, 0, Long32(GetOpenedRows().size()) - 1)));
    };
    if (mIDs.empty())
        return;
    TreeRowP const chosenRow = FindRow(chosenID);
    SelectRow(chosenRow ? chosenRow : getRow(place), true, /*silent=*/true, true);
    ScrollRowIntoView(getRow(top), /*alignTop=*/true, kName);
}

void ShotTree::DoRequestDrawCellOfRow(
    drawbot::Drawbot* drawbot, UI_MultiColumnTreeRow* row, ULong32 column, RectT<float> cell) const
{
    constexpr unsigned long long kTextColor = 241;
    constexpr float kLabelSize = 10;

    Item const& item = GetItem(row);
    if (column == kName) {
        float const top = cell.Top() + (cell.Height() - kLabelSize) / 2;
        utils::DrawRoundedFill(drawbot, {cell.Left() + 4, top, kLabelSize, kLabelSize},
            utility::WINtoZYL(item.color), /*radius=*/2, utils::kAllEdges);
        cell.SetLeft(cell.Left() + kLabelSize + 6);
    }
    DrawCellString(drawbot, UI_GetCurrentTheme(), cell, GetText(item, column), kTextColor,
        item.isScene ? L"Bold" : L"");
}

// Renaming

void ShotTree::Rename()
{
    int const id = GetChosen();
    Choose(id);
    UI_UpdateNow(Flags<ULong32>(kUpdateWindowNow)); // only rows in view have views, once painted
    auto const cell = GetLastSelectedRow() ? GetLastSelectedRow()->GetCellView(kName) : nullptr;
    if (!cell)
        return;
    auto& field = host::Place<UI_TextEdit>(*cell, cell->UI_GetLocalRectF(false));
    field.SetValue(mList.Find(id)->name);
    field.NotifyWhenEditEnds(Callback([this, id](TextEditSessionEnd end, UI_TextEdit* edit) {
        std::wstring const name = edit->GetValue();
        edit->UI_GetParentNode()->ChildRemove(edit);
        if (end != kTextEditSessionEnd_Cancelled)
            mList.Change(L"Rename", id, [&](Item& item) { item.name = name; });
    }));
    field.UI_GainKeyboardFocus(ui::kFocusRestored);
    field.SelectAll();
}

// Dragging

// Only scenes take shots, and nothing takes a scene.
void ShotTree::PrepareDrag()
{
    bool const isShot = !GetItem(GetLastSelectedRow()).isScene;
    for (auto const& [row, id] : mIDs)
        row->SetCanHaveChildren(isShot && !row->GetParentRow());
}

bool ShotTree::IsDropValid(
    DropSupportData const& data, std::vector<UI_MultiColumnTreeRow*> const& rows)
{
    if (!UI_MultiColumnTree::IsDropValid(data, rows) || rows.empty())
        return false;
    // Scenes go between scenes.
    TreeRowP const next = GetOpenedRow(ULong32(data.betweenRowIndex + 1));
    return rows.front()->GetParentRow() || !next || !next->GetParentRow();
}

// Onto a scene means to its end, as does the place below a closed one.
bool ShotTree::TakeDrop(DropSupportData& data)
{
    TreeRowP const dragged = GetLastSelectedRow();
    if (!dragged || !IsDropValid(data, {dragged.get()}))
        return false;
    TreeRowP const row = data.overRow ? data.overRow : GetOpenedRow(ULong32(data.betweenRowIndex));
    int after = 0;
    if (row)
        after = row->IsOpen() && !data.overRow ? mIDs.at(row) : GetLastID(GetItem(row));
    data.accepted = true;
    *data.dropEffect = datatransfer::kDropEffectMove;
    mList.Move(mIDs.at(dragged), after);
    return true;
}

// Sorting

// Where the tree has heard of a click on a title. It keeps the order of its rows itself.
void ShotTree::LayoutRows()
{
    UI_MultiColumnTree::LayoutRows();
    auto const header = GetHeaderRow();
    if (!header || mTitle.first == 0)
        return;
    std::pair const title(header->GetSortColumn(), header->IsSortDirectionAscending());
    if (std::exchange(mTitle, title) != title)
        Sort(ULong32(header->GetIndexOfColumn(title.first)));
}

// Once more by the same column: the other way round
void ShotTree::Sort(ULong32 column)
{
    auto const isLess = [column](Item const& a, Item const& b) {
        return column == kLength ? GetSeconds(a) < GetSeconds(b)
            : column == kState   ? a.state < b.state
                                 : ToSortable(GetText(a, column)) < ToSortable(GetText(b, column));
    };
    std::wstring const change = L"Sort by " + std::wstring(kColumns[column].title);
    if (!mList.Sort(change, isLess))
        mList.Sort(change, [isLess](Item const& a, Item const& b) { return isLess(b, a); });
}

} // namespace shotlist
