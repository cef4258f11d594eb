/*
 * Times a list box, a multi-column tree and a grid in a test window, while items are added,
 * removed, selected, sorted, scrolled and painted. List and Tree are windows that build their
 * control with as many items as the benchmark argument says, before the timed loop starts. The
 * loops then call the control directly or send input through the window's desk, and several let
 * the desk run so that painting is part of the time. Most loops go back and forth between two
 * states, so that an iteration has a real change to handle and the control does not drift or grow.
 * Loops that do let it grow have a fixed number of iterations.
 */
#include "ViewWindow.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/lists/UI_GridControl.h"
#include "zylui/lists/UI_ListBox.h"
#include "zylui/lists/UI_MultiColumnTree.h"
#include "zylui/lists/UI_MultiColumnTreeHeaderRow.h"

#include <benchmark/benchmark.h>

#include <random>

// How much lists and trees cost by the number of their items and rows, as a user works them in a
// window.
namespace {

using namespace zylui;
using namespace zylui::controls;

using benchmarks::Window;

class List : public Window {
public:
    explicit List(benchmark::State const& state)
        : mCount(static_cast<int>(state.range(0)))
    {
        list->Init();
    }

    // Makes new items on each call, so a benchmark that calls this in its loop also times their
    // creation.
    UI_ListBox::ItemSet MakeItems() const
    {
        UI_ListBox::ItemSet items;
        for (int i = 0; i < mCount; ++i) {
            items.push_back(new UI_ListBoxItem(/*hasCheckbox=*/false));
            items.back()->UI_SetLocalRectF({0, 0, 200, 15});
            items.back()->Init(L"Layer " + std::to_wstring(i));
        }
        return items;
    }

    // For benchmarks that need a filled list. The desk runs here so that work left by the filling
    // does not fall into the first timed iteration.
    void ShowItems()
    {
        list->AppendItemSet(MakeItems());
        desk.Run();
    }

    boost::intrusive_ptr<UI_ListBox> list = Fill(new UI_ListBox(false, false, true, false));

private:
    int mCount;
};

// Clears the list in each iteration, so each set goes into an empty list. Creating and clearing
// the items count towards the time.
void AppendItemSet(benchmark::State& state)
{
    List window(state);
    for ([[maybe_unused]] auto _ : state) {
        window.list->AppendItemSet(window.MakeItems());
        window.list->ClearItems();
    }
}
BENCHMARK(AppendItemSet)->Arg(10)->Arg(10000)->Unit(benchmark::kMillisecond);

// Does the same work as AppendItemSet but with one call per item, so the difference between the
// two is the price of separate additions. The set from MakeItems is a temporary that lives until
// the inner loop ends.
void AppendItemsOneByOne(benchmark::State& state)
{
    List window(state);
    for ([[maybe_unused]] auto _ : state) {
        for (auto const& item : window.MakeItems())
            window.list->AppendItem(item);
        window.list->ClearItems();
    }
}
BENCHMARK(AppendItemsOneByOne)->Arg(10)->Arg(10000)->Unit(benchmark::kMillisecond);

void SetRowHeight(benchmark::State& state)
{
    List window(state);
    window.ShowItems();
    float height = 16;
    // Alternates between 21 and 16, as 37 - 16 = 21 and 37 - 21 = 16.
    for ([[maybe_unused]] auto _ : state)
        window.list->SetRowHeight(height = 37 - height);
}
BENCHMARK(SetRowHeight)->Arg(10)->Arg(10000)->Unit(benchmark::kMillisecond);

void PressDownInList(benchmark::State& state)
{
    List window(state);
    window.ShowItems();
    // The keys below go to whatever has the focus, so the list needs it first.
    window.list->UI_GainKeyboardFocus(ui::kFocusRestored);
    // Walks down until the item at index 9 is selected and then jumps home. The walk stays within
    // the first ten items, so it is the same for both sizes, and with 10 items it never presses
    // down at the end of the list.
    for ([[maybe_unused]] auto _ : state)
        window.desk.Press(window.list->GetSelectedItems().count(9) ? VK_HOME : VK_DOWN);
}
BENCHMARK(PressDownInList)->Arg(10)->Arg(10000)->Unit(benchmark::kMicrosecond);

void PressInList(benchmark::State& state)
{
    List window(state);
    window.ShowItems();
    LONG y = 5;
    // Clicks at 100 and 5 in turn, as 105 - 5 = 100, so no click repeats the place of the one
    // before.
    for ([[maybe_unused]] auto _ : state)
        window.desk.Click({50, y = 105 - y});
}
BENCHMARK(PressInList)->Arg(10)->Arg(10000)->Unit(benchmark::kMicrosecond);

void MoveOverList(benchmark::State& state)
{
    List window(state);
    window.ShowItems();
    LONG y = 5;
    for ([[maybe_unused]] auto _ : state)
        window.desk.MoveTo({50, y = 105 - y});
}
BENCHMARK(MoveOverList)->Arg(10)->Arg(10000)->Unit(benchmark::kMicrosecond);

void ScrollList(benchmark::State& state)
{
    List window(state);
    window.ShowItems();
    // The wheel acts where the pointer is, so it has to be over the list before the loop.
    window.desk.MoveTo({50, 50});
    int turn = 1;
    // Turns by -1 first and then by 1, so two iterations end where they began and the list never
    // runs out of room to scroll.
    for ([[maybe_unused]] auto _ : state)
        window.desk.Wheel(turn = -turn);
}
BENCHMARK(ScrollList)->Arg(100)->Arg(10000)->Unit(benchmark::kMicrosecond);

// The first page of a long list, and the last one
void PaintList(benchmark::State& state)
{
    List window(state);
    window.ShowItems();
    auto const view = window.list->GetScrollView();
    // Chooses the place to show: with 0 the rectangle below starts at y = 0, with 1 it is the last
    // unit of the content.
    float const end = state.range(1) ? view->GetContentRectF().Bottom() : 1;
    view->ScrollIntoView({0, end - 1, 1, 1}, /*updateNow=*/true);
    for ([[maybe_unused]] auto _ : state) {
        window.list->UI_InvalidateAll();
        window.desk.Run();
    }
}
// Runs four cases, both sizes at both ends. The fixed count spares the trial runs with which the
// library finds its own number of iterations; each of them would build the million items again.
BENCHMARK(PaintList)
    ->ArgNames({"items", "atEnd"})
    ->ArgsProduct({{100, 1'000'000}, {0, 1}})
    ->Iterations(2000)
    ->Unit(benchmark::kMicrosecond);

// A tree with as many top-level rows as the argument says, and ten more under the middle one. With
// 1000 that makes 1010 rows, which benchmarks that index into the opened rows have to allow for.
class Tree : public Window {
public:
    explicit Tree(benchmark::State const& state)
    {
        tree->Init(Flags<ULong32>());
        // The callback keeps a pointer to this window, so a Tree must stay where it was built.
        // Cell texts are made anew at each drawing, and that is part of the painting times.
        tree->SetDrawCellOfRowCallback(
            boost::make_shared<UI_MultiColumnTree::DrawCellOfRowCallback::element_type>(
                [this](drawbot::Drawbot* drawbot, TreeRowP, ULong32 column, RectT<float> cell) {
                    UI_MultiColumnTree::DrawCellString(drawbot, tree->UI_GetCurrentTheme(), cell,
                        L"Cell " + std::to_wstring(column), ui::kColorListText, L"");
                }));
        // Rows go in without a layout, and one call after the last row does it for the whole tree.
        // A layout per row would make the setup of 100000 rows far longer.
        for (int i = 0; i < state.range(0); ++i)
            tree->CreateAndAppendRow(nullptr, /*noLayout=*/true, /*isOpen=*/true);
        middle = tree->GetRow(static_cast<ULong32>(state.range(0) / 2));
        for (int i = 0; i < 10; ++i)
            tree->CreateAndAppendRow(middle, /*noLayout=*/true, /*isOpen=*/true);
        tree->LayoutAfterInsertRow(middle, /*noSort=*/true);
    }

    // The sort key is made from the address of the row. It differs between living rows and needs
    // no stored name, but the order follows the memory and not the order of insertion. The column
    // is ignored, so sorting by another one would give the same order.
    UI_MultiColumnTreeHeaderRow* SortByName()
    {
        tree->SetCellSortDataFunction(
            boost::make_shared<UI_MultiColumnTree::CellDataFunction::element_type>(
                [](TreeRowP const& row, ULong32) {
                    return L"Layer " + std::to_wstring(reinterpret_cast<std::uintptr_t>(row.get()));
                }));
        auto* const header = new UI_MultiColumnTreeHeaderRow(tree.get());
        header->SetSortColumn(1);
        return header;
    }

    boost::intrusive_ptr<UI_MultiColumnTree> tree = Fill(new UI_MultiColumnTree(5));
    TreeRowP middle;
};

void PaintTree(benchmark::State& state)
{
    Tree window(state);
    for ([[maybe_unused]] auto _ : state) {
        window.tree->UI_InvalidateAll();
        window.desk.Run();
    }
}
BENCHMARK(PaintTree)->Arg(1000)->Arg(100000)->Unit(benchmark::kMicrosecond);

void MoveOverTree(benchmark::State& state)
{
    Tree window(state);
    LONG y = 5;
    // Moves to 300 and 5 in turn, as 305 - 5 = 300.
    for ([[maybe_unused]] auto _ : state)
        window.desk.MoveTo({50, y = 305 - y});
}
BENCHMARK(MoveOverTree)->Arg(1000)->Arg(100000)->Unit(benchmark::kMicrosecond);

void ScrollTree(benchmark::State& state)
{
    Tree window(state);
    window.desk.MoveTo({50, 50});
    int turn = 1;
    for ([[maybe_unused]] auto _ : state)
        window.desk.Wheel(turn = -turn);
}
BENCHMARK(ScrollTree)->Arg(1000)->Arg(100000)->Unit(benchmark::kMicrosecond);

void PressInTree(benchmark::State& state)
{
    Tree window(state);
    LONG y = 5;
    for ([[maybe_unused]] auto _ : state)
        window.desk.Click({50, y = 305 - y});
}
BENCHMARK(PressInTree)->Arg(1000)->Arg(10000)->Unit(benchmark::kMicrosecond);

void PressDownInTree(benchmark::State& state)
{
    Tree window(state);
    window.tree->SetWantsKeyboardFocus(true);
    // Puts the tree to work at its top row before the keys arrive. That is why the first key below
    // has to be down.
    window.desk.Click({50, 5});
    int key = VK_UP;
    // Subtracting from the sum swaps the two keys: it starts from VK_UP, so the first press is
    // VK_DOWN and the next is VK_UP.
    for ([[maybe_unused]] auto _ : state)
        window.desk.Press(key = VK_UP + VK_DOWN - key);
}
BENCHMARK(PressDownInTree)->Arg(1000)->Arg(10000)->Unit(benchmark::kMicrosecond);

void ResizeTreeColumn(benchmark::State& state)
{
    Tree window(state);
    float width = 70;
    for ([[maybe_unused]] auto _ : state) {
        // Alternates between 71 and 70, so the column has a new width each time but the picture
        // hardly changes.
        window.tree->SetColumnWidth(1, width = 141 - width);
        window.desk.Run();
    }
}
BENCHMARK(ResizeTreeColumn)->Arg(1000)->Arg(100000)->Unit(benchmark::kMicrosecond);

void SelectNextRow(benchmark::State& state)
{
    Tree window(state);
    TreeRowP row = window.middle;
    for ([[maybe_unused]] auto _ : state) {
        // Goes to the opened row after the middle one and back, so each iteration selects a row
        // that was not selected just before.
        row = row == window.middle ? window.tree->GetNextOpenedRow(row) : window.middle;
        window.tree->SelectRow(row, true, false, true);
        window.tree->ScrollRowIntoView(row, false, 0);
        window.desk.Run();
    }
}
BENCHMARK(SelectNextRow)->Arg(1000)->Arg(100000)->Unit(benchmark::kMicrosecond);

void OpenAndCloseRow(benchmark::State& state)
{
    Tree window(state);
    for ([[maybe_unused]] auto _ : state) {
        // Closing and opening come before a single run of the desk, so what is painted is the open
        // state again. The ten rows under the middle one go and return, and the rows below them
        // have to move.
        window.tree->CloseRow(window.middle);
        window.tree->OpenRow(window.middle);
        window.desk.Run();
    }
}
BENCHMARK(OpenAndCloseRow)->Arg(1000)->Arg(100000)->Unit(benchmark::kMicrosecond);

// By a header, from one order to the other
void SortTree(benchmark::State& state)
{
    Tree window(state);
    // The direction is read back from the header and reversed, so each iteration starts with rows
    // sorted the opposite way.
    auto* const header = window.SortByName();
    for ([[maybe_unused]] auto _ : state)
        header->SetSortDirection(!header->IsSortDirectionAscending());
}
BENCHMARK(SortTree)->Arg(1000)->Arg(100000)->Unit(benchmark::kMillisecond);

void RemoveRows(benchmark::State& state)
{
    Tree window(state);
    window.tree->SetSupportMultipleSelections(true);
    for ([[maybe_unused]] auto _ : state) {
        // Has to be a copy made before the removal, as the tree's own list changes with it. It
        // also keeps hold of the rows so that they can be appended again.
        TreeRowList rows(window.tree->GetOpenedRows().begin(), window.tree->GetOpenedRows().end());
        window.tree->SelectAllRows(false);
        window.tree->RemoveRows(rows, false);
        for (auto const& row : rows)
            window.tree->AppendRow(row, nullptr, /*noLayout=*/true);
    }
}
BENCHMARK(RemoveRows)->Arg(1000)->Arg(100000)->Unit(benchmark::kMillisecond);

// One of ten stays, and the others come back, each by itself, as when people type in a search field
void FilterRows(benchmark::State& state)
{
    Tree window(state);
    TreeRows const rows = window.tree->GetOpenedRows();
    for ([[maybe_unused]] auto _ : state) {
        // Starts at 1 because the second loop needs rows[i - 1] as the row to insert after. Row 0
        // stays, and so do 10, 20 and so on.
        for (std::size_t i = 1; i < rows.size(); ++i) {
            if (i % 10 != 0)
                window.tree->RemoveRow(rows[i], /*topLevelOnly=*/true, /*noLayout=*/true);
        }
        // The order must be ascending: by the time row i goes in, row i - 1 has either stayed or
        // just come back. Row 1 goes after row 0, row 2 after row 1, and row 11 after row 10.
        for (std::size_t i = 1; i < rows.size(); ++i) {
            if (i % 10 != 0)
                window.tree->InsertRow(
                    rows[i], nullptr, rows[i - 1], /*noLayout=*/true, /*noSort=*/true);
        }
        window.tree->LayoutAfterInsertRow(nullptr, /*noSort=*/true);
    }
    state.SetItemsProcessed(state.iterations() * state.range(0));
}
BENCHMARK(FilterRows)->Arg(1000)->Arg(100000)->Unit(benchmark::kMillisecond);

// With a layout each, in any order
void InsertAndRemoveRow(benchmark::State& state)
{
    Tree window(state);
    // A fixed seed gives the same series of positions in each run, so that results can be
    // compared.
    std::mt19937 random(1);
    for ([[maybe_unused]] auto _ : state) {
        // The remainder stays below the number of top-level rows, and the row inserted here is
        // removed in the same iteration, so the index remains valid.
        TreeRowP const after = window.tree->GetRow(ULong32(random() % std::size_t(state.range(0))));
        TreeRowP const row = window.tree->CreateAndInsertRow(
            nullptr, after, /*noLayout=*/false, /*noSort=*/true, /*isOpen=*/false);
        window.tree->RemoveRow(row, /*topLevelOnly=*/false, /*noLayout=*/false);
    }
}
BENCHMARK(InsertAndRemoveRow)->Arg(1000)->Arg(100000)->Unit(benchmark::kMicrosecond);

// With a header, which sorts it in. People stay at what they see, since the row is not named.
void InsertSortedRow(benchmark::State& state)
{
    Tree window(state);
    window.SortByName();
    for ([[maybe_unused]] auto _ : state) {
        TreeRowP const row = window.tree->CreateAndInsertRow(
            nullptr, nullptr, /*noLayout=*/true, /*noSort=*/false, /*isOpen=*/false);
        window.tree->LayoutAfterInsertRow(nullptr, /*noSort=*/false);
        // Brings the tree back to its size, but leaves the layout to the next iteration's
        // LayoutAfterInsertRow.
        window.tree->RemoveRow(row, /*topLevelOnly=*/false, /*noLayout=*/true);
    }
}
BENCHMARK(InsertSortedRow)->Arg(1000)->Arg(100000)->Unit(benchmark::kMicrosecond);

// And out of the selection, one by one; the time is that of a thousand rows
void SelectRowByRow(benchmark::State& state)
{
    Tree window(state);
    TreeRows const rows = window.tree->GetOpenedRows();
    // Needs at least 1000 opened rows. With the argument 1000 there are 1010, so this list holds
    // the ten last ones; with 100000 it holds 99010.
    TreeRowList const others(rows.begin() + 1000, rows.end());
    window.tree->SelectRows(others, /*exclusive=*/true, /*silent=*/true, true);
    for ([[maybe_unused]] auto _ : state) {
        for (std::size_t i = 0; i < 1000; ++i)
            window.tree->SelectRow(rows[i], /*exclusive=*/false, /*silent=*/false, true);
        for (std::size_t i = 0; i < 1000; ++i)
            window.tree->DeselectRow(rows[i], /*all=*/false, /*silent=*/false);
    }
}
BENCHMARK(SelectRowByRow)->Arg(1000)->Arg(100000)->Unit(benchmark::kMillisecond);

void AppendRow(benchmark::State& state)
{
    Tree window(state);
    for ([[maybe_unused]] auto _ : state)
        window.tree->CreateAndAppendRow(window.middle, /*noLayout=*/false, /*isOpen=*/false);
}
// Appended rows stay, so the count is fixed to limit the growth: the middle row goes from 10
// children to 510.
BENCHMARK(AppendRow)->Arg(1000)->Arg(100000)->Iterations(500)->Unit(benchmark::kMicrosecond);

void AppendRowWithoutLayout(benchmark::State& state)
{
    Tree window(state);
    for ([[maybe_unused]] auto _ : state)
        window.tree->CreateAndAppendRow(nullptr, /*noLayout=*/true, /*isOpen=*/false);
}
// Here the growth is 20000 rows, so the smaller tree ends at about twenty times its first size.
BENCHMARK(AppendRowWithoutLayout)->Arg(1000)->Arg(100000)->Iterations(20000);

class Grid : public UI_GridControl {
public:
    Grid()
        : UI_GridControl(/*cellWidth=*/50, /*cellHeight=*/40, /*dragReorder=*/true)
    {
    }

private:
    // Paints from the position alone and never looks at the item, which is why other benchmarks
    // here can add null items. The shade repeats every ten cells: position 13 gives 0.3.
    void DrawCell(drawbot::Drawbot* drawbot, RectT<float> cell, int position) const override
    {
        utils::DrawRect(drawbot, InsetRect(cell, 2.f), {static_cast<float>(position % 10) / 10, 1});
    }
};

void PaintGrid(benchmark::State& state)
{
    Window window;
    auto const grid = window.Fill(new Grid);
    for (int i = 0; i < state.range(0); ++i)
        grid->AddItem(nullptr);
    grid->MakeCellVisible(grid->GetNumItems());
    for ([[maybe_unused]] auto _ : state) {
        grid->UI_InvalidateAll();
        window.desk.Run();
    }
}
BENCHMARK(PaintGrid)->Arg(1000)->Arg(100000)->Unit(benchmark::kMicrosecond);

void AddGridItem(benchmark::State& state)
{
    Window window;
    auto const grid = window.Fill(new Grid);
    for (int i = 0; i < state.range(0); ++i)
        grid->AddItem(nullptr);
    for ([[maybe_unused]] auto _ : state)
        grid->AddItem(nullptr);
}
// Nothing is removed, so the fixed count bounds the growth: the smaller grid goes from 1000 items
// to 2000.
BENCHMARK(AddGridItem)->Arg(1000)->Arg(100000)->Iterations(1000)->Unit(benchmark::kMicrosecond);

void ShowAnotherFolderInGrid(benchmark::State& state)
{
    Window window;
    auto const grid = window.Fill(new Grid);
    // Twice as many addresses as the grid shows, so that each filling uses the half that the one
    // before did not. The chars serve as identities and their values are never read here. The
    // vector must not be resized while the grid has the pointers.
    std::vector<char> items(static_cast<std::size_t>(2 * state.range(0)));
    auto item = items.begin();
    for ([[maybe_unused]] auto _ : state) {
        grid->RemoveAllItems();
        for (int i = 0; i < state.range(0); ++i)
            grid->AddItem(&*item++);
        // Checked after a whole half, so the iterator can reach the end here but is not
        // dereferenced there.
        if (item == items.end())
            item = items.begin();
        grid->MakeCellVisible(grid->GetNumItems() / 2); // where people have scrolled it
        window.desk.Run();
    }
}
BENCHMARK(ShowAnotherFolderInGrid)->Arg(1000)->Arg(20000)->Unit(benchmark::kMillisecond);

} // namespace
