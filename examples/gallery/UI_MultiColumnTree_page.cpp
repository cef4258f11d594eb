/*
 * Shows four trees: files under a header, a table of selectable cells, rows that open into
 * controls, and a hundred thousand rows whose texts are computed. TextTree keeps its texts in a
 * map beside the rows, and the callbacks it installs for drawing, sorting and accessibility look
 * them up through GetCell. Rows are added without a layout, so FillFiles and FillLevels lay out
 * once after the last row and select afterwards. FrameTree stores no cells and replaces the
 * drawing and accessibility that would read them.
 */
#include "Gallery.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/drawbot/FontP.h"
#include "zylui/lists/UI_MultiColumnTree.h"
#include "zylui/lists/UI_MultiColumnTreeHeaderRow.h"
#include "zylui/sliders/UI_Slider.h"
#include "zylui/themes/DefaultTheme.h"
#include "zylui/ui/UI_NodeManager.h"

#include <map>
#include <string>

namespace gallery {

using namespace zylui;
using namespace zylui::controls;

namespace {

struct Cell {
    // Not explicit, so that a plain literal can stand for a cell in the lists below and GetCell
    // can return an empty one from L"". Without a second text, the shown one also serves for
    // sorting.
    Cell(wchar_t const* shown, wchar_t const* order = nullptr)
        : text(shown)
        , sortText(order ? order : shown)
    {
    }

    std::wstring text;
    std::wstring sortText; // by which "48 MB" comes before "1.2 GB"
};

// A tree with what its host keeps beside it: the cells of the rows.
class TextTree : public UI_MultiColumnTree {
public:
    explicit TextTree(std::vector<float> const& widths)
        : UI_MultiColumnTree(static_cast<ULong32>(widths.size()))
    {
        for (ULong32 column = 0; column < widths.size(); ++column)
            SetColumnWidth(column, widths[column]);
        SetWantsKeyboardFocus(true);
        Init(Flags<ULong32>());
        SetDrawCellOfRowCallback(Callback([this](drawbot::Drawbot* drawbot, TreeRowP row,
                                              ULong32 column, RectT<float> cell) {
            auto const header = GetHeaderRow();
            // Comparing IDs instead of positions lets the alignment follow a column that is moved.
            // Trees that never call SetNumbers keep the invalid ID and draw their texts at the
            // left.
            bool const isNumber = header && header->GetColumnAt(column) == mNumbers;
            if (isNumber) // as far from the edge as a text at the left
                cell.InsetByEdges(0, 0, GetCellTextLeftInset(), 0);
            DrawCellString(drawbot, cell, GetText(row, column), GetThemeColor(ui::kColorListText),
                GetCellTextFontSize(), GetCellTextLeftInset(), ui::GetFontName(0),
                /*fontStyle=*/L"", isNumber ? drawbot::kTextRight : drawbot::kTextLeft,
                drawbot::kTruncateEndEllipsis);
        }));
        SetCellSortDataFunction(Callback(
            [this](TreeRowP row, ULong32 column) { return GetCell(row, column).sortText; }));
        SetAccessibleCellDataFunction(
            Callback([this](TreeRowP row, ULong32 column) { return GetText(row, column); }));
    }

    TreeRowP Add(
        std::vector<Cell> const& cells, TreeRowP const& parent = nullptr, bool isOpen = false)
    {
        // The row has to exist before its cells can be filed under it. A layout that sorts at this
        // point would find no text for the new row, hence noLayout.
        TreeRowP const row = CreateAndAppendRow(parent, /*noLayout=*/true, isOpen);
        mCells[row] = cells;
        return row;
    }

    std::wstring GetText(TreeRowP const& row, ULong32 column) const
    {
        return GetCell(row, column).text;
    }

    // Uses the font name and size of the cell drawing above, as another font would give widths
    // that do not fit. If there is no text at all, the two insets remain.
    float MeasureTexts(ULong32 column) const // in the opened rows
    {
        drawbot::FontP const font(ui::UI_NodeManager::GetConst()->GetOSDrawSupplier(),
            ui::GetFontName(0).c_str(), /*styleName=*/nullptr, GetCellTextFontSize());
        float width = 0;
        for (TreeRowP const& row : GetOpenedRows())
            width = std::max(width, font->MeasureStringWidth(GetText(row, column).c_str(), -1));
        return width + 2 * GetCellTextLeftInset();
    }

    // Ones stand below ones, and the title above them.
    void SetNumbers(ULong32 columnID)
    {
        mNumbers = columnID;
        // Needs the header row to be there already, which is why FillFiles creates it before
        // calling this.
        GetHeaderRow()->SetColumnAlignment(columnID, drawbot::kTextRight);
    }

private:
    // Columns are counted as they are shown, but the cells stay in the order of the IDs.
    Cell GetCell(TreeRowP const& row, ULong32 column) const
    {
        // Column IDs start at 1 and the cells at 0. If the third column is moved to the front,
        // position 0 gives ID 3 and so cell 2, the date. Without a header the position is used as
        // it is.
        if (auto const header = GetHeaderRow())
            column = header->GetColumnAt(column) - 1;
        auto const found = mCells.find(row);
        // A row without an entry, or one with fewer cells than columns, reads as empty text.
        return found == mCells.end() || column >= found->second.size() ? L""
                                                                       : found->second[column];
    }

    std::map<TreeRowP, std::vector<Cell>> mCells;
    ULong32 mNumbers = UI_MultiColumnTreeHeaderRow::kInvalidColumnID;
};

void FillFiles(TextTree& files)
{
    auto* const header = new UI_MultiColumnTreeHeaderRow(&files); // which the tree keeps
    header->SetColumnName(header->GetColumnAt(0), L"Name");
    header->SetColumnName(header->GetColumnAt(1), L"Size");
    header->SetColumnName(header->GetColumnAt(2), L"Date");
    files.SetNumbers(header->GetColumnAt(1));
    header->SetColumnBestFitWidthCallback( // for a double click behind a title
        Callback([&files, header](ULong32 columnID) {
            // The header passes a column ID while MeasureTexts expects a position. Looking the
            // position up on each call keeps it right after columns have been moved.
            return files.MeasureTexts(static_cast<ULong32>(header->GetIndexOfColumn(columnID)));
        }));

    // Month before day, with leading zeros, puts the sort texts in order as plain strings: 0402,
    // 0512, 0513. The sizes below do the same in megabytes, with 0048 before 1200.
    Cell const april(L"2 April", L"0402"), may12(L"12 May", L"0512"), may13(L"13 May", L"0513");
    auto const addFile = [&files](std::vector<Cell> const& cells, TreeRowP const& folder) {
        TreeRowP const row = files.Add(cells, folder);
        row->SetCanHaveChildren(false);
        return row;
    };
    TreeRowP const footage = files.Add({L"Footage", L"", may12}, nullptr, /*isOpen=*/true);
    TreeRowP const day = files.Add({L"Day 1", L"", may12}, footage, /*isOpen=*/true);
    TreeRowP const take = addFile({L"Harbour, take 1.mov", {L"1.2 GB", L"1200"}, may12}, day);
    addFile({L"Harbour, take 2.mov", {L"1.4 GB", L"1400"}, may12}, day);
    TreeRowP const second = files.Add({L"Day 2", L"", may13}, footage);
    addFile({L"Market.mov", {L"3.1 GB", L"3100"}, may13}, second);
    addFile({L"Music.wav", {L"48 MB", L"0048"}, april}, nullptr);
    files.LayoutAfterInsertRow(nullptr, /*noSort=*/false);
    // Selected by its row and not by an index, so it is found wherever the sort has put it.
    files.SelectRow(take, /*exclusive=*/true, /*silent=*/true, /*clearCellSelection=*/true);
}

// Both functions leave it to the tree to move its rows.
void LetDragRows(TextTree& tree)
{
    tree.SetSupportMultipleSelections(true);
    tree.SetSupportDragOverRow(true);
    tree.SetSelectedRowsBeingDraggedCallback(Callback([](auto const&) { return false; }));
    tree.SetDropSupportCallback(Callback([](auto, auto*) { return false; }));
}

// Shows what the owner of a tree hears.
void ShowMessages(TextTree& tree, UI_StaticText& line)
{
    // The callbacks copy this local function, but the copies still refer to the same line of text,
    // which has to live as long as the tree can call them.
    auto const show = [&line](std::wstring const& text) { line.SetValue(L"Last heard: " + text); };
    show(L"nothing yet");
    tree.SetRowsSelectionChangedCallback(Callback([&tree, show](TreeRowList const&) {
        TreeRowP const row = tree.GetLastSelectedRow();
        show(row ? tree.GetText(row, 0) + L" is selected" : L"nothing is selected");
    }));
    tree.SetRowDoubleClickedCallback(
        Callback([&tree, show](TreeRowP row, auto const&, auto, ULong32 column) {
            show(L"a double click on " + (row ? tree.GetText(row, column) : L"empty space"));
        }));
    tree.SetRowOpenStateChangedCallback(Callback([&tree, show](TreeRowP row, bool open) {
        show(tree.GetText(row, 0) + (open ? L" is open" : L" is closed"));
    }));
}

// The cells of a table, in colours of its own
void FillLevels(TextTree& levels)
{
    levels.SetAllowChildren(false);
    levels.SetSupportUserSelectableCells(true);
    levels.SetDrawGridLines(/*rows=*/true, /*columns=*/true);
    levels.SetGridLineColors({0.4f, 0.6f, 0.4f, 0.6f}, {0.4f, 0.6f, 0.4f, 0.6f});
    levels.Add({L"Dialogue", L"-3.0", L"0"});
    TreeRowP const music = levels.Add({L"Music", L"-12.5", L"L 20"});
    levels.Add({L"Effects", L"-6.0", L"R 15"})->SetBackgroundColor({0.3f, 0.7f, 0.4f, 0.35f});
    levels.Add({L"Ambience", L"-18.0", L"0"});
    levels.LayoutAfterInsertRow(nullptr, /*noSort=*/false);
    levels.SelectRow(music, /*exclusive=*/true, /*silent=*/true, /*clearCellSelection=*/true);
    // Must follow SelectRow, which is told to clear the cell selection and would undo this one.
    levels.SelectCell(1, /*silent=*/true, nullptr);
}

// Rows that open into controls. These are there as long as their row is in view.
void FillEffects(TextTree& effects)
{
    effects.SetRowVisibilityChangedCallback(Callback([&effects](TreeRowP row) {
        auto const view = row->GetCustomChild();
        if (!effects.IsRowVisible(row) || !view)
            return;
        Place<UI_StaticText>(*view, {24, 4, 60, 18}).SetValue(L"Amount");
        auto& slider =
            Place<UI_Slider>(*view, {84, 3, 130, 18}, kSliderPointsUp, /*hasBorder=*/false);
        slider.SetExtent({0, 100});
        // Starts at 40 each time the controls are made, since nothing outside the slider keeps its
        // value.
        slider.SetValue(40);
    }));
    for (wchar_t const* const name : {L"Blur", L"Glow", L"Sharpen"}) {
        TreeRowP const row = effects.Add({name});
        effects.SetRowHasCustomChild(row, true, 26);
        // The count already includes the new row, so it runs 1, 2, 3 and leaves the second one,
        // Glow, closed.
        if (effects.CountRows(false) != 2)
            effects.OpenRow(row);
    }
}

// The texts are made when they are painted.
class FrameTree : public TextTree {
public:
    FrameTree()
        : TextTree({120, 120, 120})
    {
        for (int i = 0; i < 100000; ++i)
            CreateAndAppendRow(nullptr, /*noLayout=*/true, /*isOpen=*/false);
        // Creation order is frame order, so no sort is wanted; the sort function of TextTree would
        // find no cells for these rows anyway.
        LayoutAfterInsertRow(nullptr, /*noSort=*/true);
        // GetText of the base class is not virtual, so the callback set there would go on
        // returning empty texts. This one binds to the GetText below, as does the drawing
        // override.
        SetAccessibleCellDataFunction(
            Callback([this](TreeRowP const& row, ULong32 column) { return GetText(row, column); }));
    }

protected:
    void DoRequestDrawCellOfRow(drawbot::Drawbot* drawbot, UI_MultiColumnTreeRow* row,
        ULong32 column, RectT<float> cell) const override
    {
        DrawCellString(drawbot, UI_GetCurrentTheme(), cell, GetText(row, column),
            ui::kColorListText, /*fontStyle=*/L"");
    }

private:
    UTF16String GetText(TreeRowP const& row, ULong32 column) const
    {
        static constexpr wchar_t const* kNames[] = {L"Frame ", L"Second ", L"Minute "};
        static constexpr Long32 kFrames[] = {1, 25, 1500};
        // The index counts from 0 and the division drops the remainder, at 25 frames a second: row
        // 3000 reads Frame 3000, Second 120, Minute 2. Both arrays have three entries, matching
        // the three widths given to the constructor, so column must stay below 3.
        return kNames[column] + std::to_wstring(GetOpenedRowIndex(row) / kFrames[column]);
    }
};

} // namespace

void FillTreePage(ui::UI_SubView& page)
{
    constexpr auto kRight = ui::UI_SubView::kBindRightEdge;
    constexpr auto kBottom = ui::UI_SubView::kBindBottomEdge;

    PlaceCaption(page, 12, L"Files");
    auto& files = Place<TextTree>(page, {24, 44, 552, 136}, std::vector<float>{300, 100, 120});
    files.UI_SetLayoutBinding(Flags<unsigned char>(kRight));
    FillFiles(files);
    LetDragRows(files);
    ShowMessages(files, Place<UI_StaticText>(page, {24, 184, 552, 16}));

    PlaceCaption(page, 212, L"Cells to choose, and rows that open into controls");
    FillLevels(Place<TextTree>(page, {24, 244, 269, 118}, std::vector<float>{120, 70, 70}));
    FillEffects(Place<TextTree>(page, {306, 244, 270, 118}, std::vector<float>{240}));

    PlaceCaption(page, 374, L"A hundred thousand rows");
    Place<FrameTree>(page, {24, 406, 552, 98})
        .UI_SetLayoutBinding(Flags<unsigned char>(kRight | kBottom));
}

} // namespace gallery
