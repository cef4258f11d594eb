#include "ShotTree.h"

#include "../shared/Host.h"
#include "Files.h"
#include "zylcore/text/Text.h"
#include "zylcore/threads/Threads.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/lists/UI_MultiColumnTreeHeaderRow.h"
#include "zylui/ui/MouseEvent.h"
#include "zylui/ui/OS_ReceiveData.h"
#include "zylui/ui/OS_SendData.h"
#include "zylui/utility/WinConversions.h"

#include <sstream>

namespace shotlist {

using zylcore::threads::AsyncCallFromMainThread;
using zylcore::utility::FoldCase;
using zylui::Callback;

namespace {

constexpr ULong32 kName = 0;

struct Column {
    wchar_t const* title;
    float width;
    std::wstring (*getText)(Item const& item);
};
Column const kColumns[] = {
    {L"Name", 260, [](Item const& item) { return item.name; }},
    {L"Length", 70, [](Item const& item) { return ToText(GetSeconds(item)); }},
    {L"State", 80,
        [](Item const& item) {
            return std::wstring(item.isScene ? L"" : kStateNames[item.state]);
        }},
};

// A row for each item, as tables take it
std::wstring GetText(Item const& item)
{
    std::wstring text;
    for (Column const& column : kColumns)
        text += (&column == kColumns ? L"" : L"\t") + column.getText(item);
    for (Item const& shot : item.shots)
        text += L"\r\n" + GetText(shot);
    return text;
}

// One for each file or line
std::vector<Item> ReadShots(datatransfer::OS_ReceiveData& data)
{
    std::vector<Item> shots;
    std::list<zylcore::filesupport::File> files;
    std::list<zylcore::filesupport::Dir> folders;
    std::wstring text;
    if (data.GetAsFiles(files, folders)) {
        for (auto const& file : files) {
            Item& shot = shots.emplace_back();
            std::wstring const name = GetFileName(file.FullPath());
            std::size_t const dot = std::min(name.rfind(L'.'), name.size());
            shot.name = name.substr(0, dot);
            if (FoldCase(name.substr(dot)) == FoldCase(L".wav"))
                shot.sound = file.FullPath();
        }
    } else if (data.GetAsText(text)) {
        std::wistringstream lines(text);
        for (std::wstring line; std::getline(lines, line);) {
            line.resize(std::min(line.find_first_of(L"\t\r"), line.size()));
            if (!line.empty())
                shots.emplace_back().name = line;
        }
    }
    return shots;
}

} // namespace

ShotTree::ShotTree(ShotList& list)
    : UI_MultiColumnTree(ULong32(std::size(kColumns)), /*rowHeight=*/22)
    , mList(list)
{
    Init(Flags<ULong32>());
    SetWantsKeyboardFocus(true);
    SetSpinnerAlignment(kSpinnerAlignCenter);
    auto* const header = new UI_MultiColumnTreeHeaderRow(this); // which the tree keeps
    for (ULong32 i = 0; i < std::size(kColumns); ++i) {
        header->SetColumnName(header->GetColumnAt(i), kColumns[i].title);
        SetColumnWidth(i, kColumns[i].width);
    }
    SetAutoResizableColumns({kName});
    header->SetColumnAllowedMinimumWidth(header->GetColumnAt(kName), 120);
    header->SetAllowUserColumnMove(false);
    header->ShowSortIndicator(false); // The order is that of the list.
    SetRowSortingFunction(Callback([this](UI_MultiColumnTreeRow* a, UI_MultiColumnTreeRow* b) {
        return &GetItem(a) < &GetItem(b);
    }));

    auto const getText = [this](TreeRowP const& row, ULong32 column) {
        return kColumns[column].getText(GetItem(row));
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
    SetAllowDropOverRows(false);
    SetSelectedRowsBeingDraggedCallback(Callback([this](ui::MouseEvent const& event) {
        DragRow(event);
        return true;
    }));
    SetDropSupportCallback(Callback([this](DropAction action, DropSupportData* data) {
        return action != DragLeave && HandleDrop(action, *data);
    }));
}

int ShotTree::GetChosen()
{
    auto const found = mItems.find(GetLastSelectedRow());
    return found == mItems.end() ? 0 : found->second->id;
}

void ShotTree::Choose(TreeRowP const& row)
{
    OpenRow(row->GetParentRow()); // if it is in one
    SelectRow(row, /*exclusive=*/true, /*silent=*/false, /*clearCellSelection=*/true);
    ScrollRowIntoView(row, /*alignTop=*/false, kName);
}

void ShotTree::Update(int changedID)
{
    Long32 const place = GetOpenedRowIndex(GetLastSelectedRow());
    mItems.clear();
    for (Item const& scene : mList.GetScenes()) {
        TreeRowP const row = PlaceRow(scene, nullptr);
        for (Item const& shot : scene.shots)
            PlaceRow(shot, row);
    }
    for (auto const& [id, row] : std::map(mRows)) {
        if (mItems.count(row) == 0) {
            RemoveRow(row, /*topLevelOnly=*/false, /*noLayout=*/true);
            mRows.erase(id);
        }
    }
    SortTree();

    auto const changed = mRows.find(changedID);
    if (changed != mRows.end())
        Choose(changed->second);
    else if (!IsAnyRowSelected() && !mRows.empty()) // the chosen one has gone
        Choose(GetOpenedRow(ULong32(std::clamp(place, 0, Long32(GetOpenedRows().size()) - 1))));
}

// Items keep their rows, and with them what people have opened and chosen.
TreeRowP ShotTree::PlaceRow(Item const& item, TreeRowP const& parent)
{
    TreeRowP& row = mRows[item.id];
    if (!row)
        row = new UI_MultiColumnTreeRow(/*isOpen=*/true, this);
    mItems[row] = &item;
    row->SetCanHaveChildren(item.isScene); // by dropping them there
    if (row->GetParentRow() != parent)
        RemoveRow(row, /*topLevelOnly=*/false, /*noLayout=*/true);
    AppendRow(row, parent, /*noLayout=*/true); // unless it is there
    return row;
}

void ShotTree::DoRequestDrawCellOfRow(
    drawbot::Drawbot* drawbot, UI_MultiColumnTreeRow* row, ULong32 column, RectT<float> cell) const
{
    constexpr float kLabelSize = 10;

    Item const& item = GetItem(row);
    if (column == kName) {
        float const top = cell.Top() + (cell.Height() - kLabelSize) / 2;
        utils::DrawRoundedFill(drawbot, {cell.Left() + 4, top, kLabelSize, kLabelSize},
            utility::WINtoZYL(item.color), /*radius=*/2, utils::kAllEdges);
        cell.SetLeft(cell.Left() + kLabelSize + 6);
    }
    DrawCellString(drawbot, UI_GetCurrentTheme(), cell, kColumns[column].getText(item),
        UI_IsDisabled() ? zylui::ui::kColorTextDisabled : zylui::ui::kColorListText,
        item.isScene ? L"Bold" : L"");
}

void ShotTree::Rename()
{
    TreeRowP const row = GetLastSelectedRow();
    Choose(row); // only rows in view have cells
    auto const cell = row->GetCellView(kName);
    if (!cell)
        return;
    auto& field = host::Place<UI_TextEdit>(*cell, cell->UI_GetLocalRectF(false));
    field.UI_SetLayoutBinding(Flags<unsigned char>(kBindRightEdge)); // as wide as the column
    cell->UI_SetLayoutsChildren(true);
    field.SetValue(GetItem(row).name);
    field.NotifyWhenEditEnds(Callback([this, id = GetChosen()](auto end, UI_TextEdit* edit) {
        // Not at once, since the Save command sends people back. It may open a dialog then.
        AsyncCallFromMainThread([field = boost::intrusive_ptr<UI_TextEdit>(edit)] {
            if (!field->IsEditing() && field->UI_GetParentNode())
                field->UI_GetParentNode()->ChildRemove(field);
        });
        if (end != kTextEditSessionEnd_Cancelled)
            mList.Change(id, [&](Item& item) { item.name = edit->GetValue(); });
    }));
    field.UI_GainKeyboardFocus(ui::kFocusRestored);
    field.SelectAll();
}

// Scenes go between scenes.
bool ShotTree::IsDropValid(
    DropSupportData const& data, std::vector<UI_MultiColumnTreeRow*> const& rows)
{
    TreeRowP const next = GetOpenedRow(ULong32(data.betweenRowIndex + 1));
    return UI_MultiColumnTree::IsDropValid(data, rows) && !rows.empty()
        && (!GetItem(rows.front()).isScene || !next || !next->GetParentRow());
}

// As the tree does it by itself, and with a text.
void ShotTree::DragRow(ui::MouseEvent const& event)
{
    using namespace datatransfer;

    TreeRowP const row = GetLastSelectedRow();
    auto const address = reinterpret_cast<unsigned long long>(row.get());
    OS_SendData data(event.GetOSEvent());
    data.PutAsBytes(
        GetRowsDraggedDataType(), reinterpret_cast<unsigned char const*>(&address), sizeof address);
    data.PutText(GetText(GetItem(row)));
    SetAllowDropOverRows(!GetItem(row).isScene); // nothing takes a scene
    Long32 effect = kDropEffectNone;
    data.DoDragAndDrop(kDropEffectCopy | kDropEffectMove, &effect);
    SetAllowDropOverRows(false);
}

// Onto a scene means to its end, as does the place below a closed one.
int ShotTree::GetPlace(DropSupportData const& data) const
{
    TreeRowP const row = data.overRow ? data.overRow : GetOpenedRow(ULong32(data.betweenRowIndex));
    if (!row)
        return 0;
    return row->IsOpen() && !data.overRow ? GetItem(row).id : GetLastID(GetItem(row));
}

bool ShotTree::HandleDrop(DropAction action, DropSupportData& data)
{
    auto& received = *data.receiveData;
    if (received.DataAvailable(GetRowsDraggedDataType())) {
        TreeRowP const dragged = GetLastSelectedRow();
        if (action != Drop || !dragged || !IsDropValid(data, {dragged.get()}))
            return false; // the tree knows what to do
        *data.dropEffect = datatransfer::kDropEffectMove;
        mList.Move(GetItem(dragged).id, GetPlace(data));
    } else {
        if (mList.GetScenes().empty()
            || !(received.DataAvailable(L"ZYLUI/FileDrop")
                || received.DataAvailable(L"ZYLUI/UnicodeText")))
            return false;
        *data.dropEffect = datatransfer::kDropEffectCopy;
        ShowDragFeedback(action != Drop);
        auto const shots = action == Drop ? ReadShots(received) : std::vector<Item>();
        if (!shots.empty())
            dropped(shots, GetPlace(data));
    }
    data.accepted = true;
    return true;
}

// The header tells of no clicks, but the tree is laid out after each. Once more on the same title
// means the other way round.
void ShotTree::LayoutRows()
{
    UI_MultiColumnTree::LayoutRows();
    auto const header = GetHeaderRow();
    if (!header || header->GetSortColumn() == UI_MultiColumnTreeHeaderRow::kInvalidColumnID)
        return; // it is still being made
    std::pair const title(header->GetSortColumn(), header->IsSortDirectionAscending());
    if (std::exchange(mTitle, title) == title)
        return;
    auto const getText = kColumns[header->GetIndexOfColumn(title.first)].getText;
    auto const isLess = [getText](Item const& a, Item const& b) {
        return FoldCase(getText(a)) < FoldCase(getText(b)); // small and capital letters are alike
    };
    if (!mList.Sort(isLess))
        mList.Sort([isLess](Item const& a, Item const& b) { return isLess(b, a); });
}

} // namespace shotlist
