// What owners do item by item, as everybody does, until people see it. QtOneByOne_benchmark.cpp has
// the same, for comparison:
//     build/check/bin/benchmarks --benchmark_filter=OneByOne

#include "StepTexts.h"
#include "ViewWindow.h"
#include "zylcore/objects/Callback.h"
#include "zylui/lists/UI_ListBox.h"
#include "zylui/lists/UI_MultiColumnTree.h"
#include "zylui/lists/UI_MultiColumnTreeHeaderRow.h"

#include <benchmark/benchmark.h>

namespace {

using namespace zylui;
using namespace zylui::controls;
using namespace benchmarks;
using zylcore::utility::Callback;

// A window filled by one list box. Refill brings it back to the same items, so that rounds which
// take items out begin alike.
class List : public Window {
public:
    explicit List(benchmark::State const& state)
        : mCount(static_cast<int>(state.range(0)))
    {
        list->Init();
    }

    // Clears first, so the count is right whatever the last round left. The items go in as one
    // set, and Run works off what that leaves pending, so that it doesn't fall into the timed
    // part.
    void Refill()
    {
        list->ClearItems();
        UI_ListBox::ItemSet items;
        for (int i = 0; i < mCount; ++i)
            items.push_back(list->CreateItem(GetClipName(i)));
        list->AppendItemSet(items);
        desk.Run();
    }

    // Built before the constructor's body, which can therefore call Init on it.
    boost::intrusive_ptr<UI_ListBox> const list = Fill(new UI_ListBox(false, false, true, false));

private:
    int const mCount;
};

void OneByOneTakeOutByText(benchmark::State& state)
{
    List window(state);
    UI_ListBox& list = *window.list;
    for ([[maybe_unused]] auto _ : state) {
        state.PauseTiming();
        window.Refill();
        state.ResumeTiming();
        // Goes from the back, so a removal shifts just items that have been looked at. The test
        // comes before the decrement: with 3 items i is 2, 1, 0, and an empty list ends at once.
        for (auto i = list.CountItems(); i-- > 0;) {
            // Odd character codes go: a label that ends in 3 has the code 51 and is removed, one
            // that ends in 4 has 52 and stays. back() needs a label that isn't empty.
            if (list.GetItem(i)->GetItemLabel()->GetValue().back() % 2)
                list.RemoveItem(i);
        }
        window.desk.Run();
    }
}
BENCHMARK(OneByOneTakeOutByText)->Arg(5000)->Arg(10000)->Unit(benchmark::kMillisecond);

void OneByOneRemove(benchmark::State& state)
{
    List window(state);
    for ([[maybe_unused]] auto _ : state) {
        state.PauseTiming();
        window.Refill();
        state.ResumeTiming();
        // Removes each second item from the end. With 6 items places 5, 3 and 1 go. The condition
        // i > 1 also keeps the unsigned count from wrapping below zero.
        for (auto i = window.list->CountItems(); i > 1; i -= 2)
            window.list->RemoveItem(i - 1);
        window.desk.Run();
    }
}
BENCHMARK(OneByOneRemove)->Arg(100000)->Arg(200000)->Unit(benchmark::kMillisecond);

// As a queue does, which shows what is worked on
void OneByOneSelectAndRemoveFirst(benchmark::State& state)
{
    List window(state);
    for ([[maybe_unused]] auto _ : state) {
        state.PauseTiming();
        window.Refill();
        state.ResumeTiming();
        // Each removal moves the next item to place 0, so the same index serves until the list is
        // empty. The item removed is the one just selected.
        while (window.list->CountItems() > 0) {
            window.list->SelectItem(0ull, /*replace=*/true, /*select=*/true);
            window.list->RemoveItem(0);
        }
        window.desk.Run();
    }
}
BENCHMARK(OneByOneSelectAndRemoveFirst)->Arg(5000)->Arg(10000)->Unit(benchmark::kMillisecond);

void OneByOneResizeItems(benchmark::State& state)
{
    List window(state);
    window.Refill();
    float least = 15;
    for ([[maybe_unused]] auto _ : state) {
        // Switches between 16 and 15, so each item changes its height in each round: item 7 goes
        // to 16 + 2 = 18, then to 17.
        least = 31 - least;
        for (unsigned i = 0; i < window.list->CountItems(); ++i)
            window.list->GetItem(i)->UI_SetLocalRectF({0, 0, 500, least + float(i % 5)});
        window.desk.Run();
    }
}
BENCHMARK(OneByOneResizeItems)->Arg(2500)->Arg(5000)->Unit(benchmark::kMillisecond);

void OneByOneInsertInOrder(benchmark::State& state)
{
    List window(state);
    UI_ListBox& list = *window.list;
    for ([[maybe_unused]] auto _ : state) {
        state.PauseTiming();
        list.ClearItems();
        state.ResumeTiming();
        for (int i = 0; i < state.range(0); ++i) {
            std::wstring const text = GetClipName(i);
            unsigned long long first = 0;
            // A binary search for the first item whose label is not less than the text. Items
            // before first are less, items from end on are not. Of 5 items it asks number 2: if
            // that is less, first becomes 3, otherwise end becomes 2. An equal text would go in
            // front of its like.
            for (auto end = list.CountItems(); first < end;) {
                auto const middle = first + (end - first) / 2;
                bool const isBehind = list.GetItem(middle)->GetItemLabel()->GetValue() < text;
                (isBehind ? first : end) = middle + isBehind;
            }
            list.InsertItem(first, text);
        }
        window.desk.Run();
    }
}
BENCHMARK(OneByOneInsertInOrder)->Arg(2500)->Arg(5000)->Unit(benchmark::kMillisecond);

// As when people drag the edge of the window
void OneByOneStepsOfSize(benchmark::State& state)
{
    List window(state);
    window.Refill();
    float width = 600;
    for ([[maybe_unused]] auto _ : state) {
        // 600 becomes 590 and then 600 again, so each round is a real change of width. The items
        // stay as filled before the loop.
        window.list->UI_SetLocalRectF({0, 0, width = 1190 - width, 600});
        window.desk.Run();
    }
}
BENCHMARK(OneByOneStepsOfSize)->Arg(100000)->Arg(200000)->Unit(benchmark::kMicrosecond);

// A window filled by a tree of four columns. Cells are drawn by a callback that gives each the
// same text, so the cost of a cell doesn't depend on its row.
class Tree : public Window {
public:
    Tree()
    {
        tree->Init({});
        tree->SetAutoResizableColumns({0});
        // The callback holds this, so it must not run after the window is gone.
        tree->SetDrawCellOfRowCallback(
            Callback([this](drawbot::Drawbot* drawbot, TreeRowP, ULong32, RectT<float> cell) {
                UI_MultiColumnTree::DrawCellString(
                    drawbot, tree->UI_GetCurrentTheme(), cell, L"Clip", ui::kColorListText, L"");
            }));
    }

    // Remembers where the row was appended. Sorting moves rows but leaves the number, which is
    // what the sort key is made from.
    struct ClipRow : UI_MultiColumnTreeRow {
        ClipRow(UI_MultiColumnTree* owner, int place)
            : UI_MultiColumnTreeRow(/*isOpen=*/true, owner)
            , number(place)
        {
        }
        int const number;
    };

    // Rows go to the top level, without a parent. With noLayout the caller has to call
    // LayoutAfterInsertRow once at the end, as OneByOneSortAndRefill does.
    void Append(int count, bool noLayout)
    {
        for (int i = 0; i < count; ++i)
            tree->AppendRow(new ClipRow(tree.get(), i), nullptr, noLayout);
    }

    boost::intrusive_ptr<UI_MultiColumnTree> const tree = Fill(new UI_MultiColumnTree(4));
};

void OneByOneAppendRows(benchmark::State& state)
{
    Tree window;
    for ([[maybe_unused]] auto _ : state) {
        state.PauseTiming();
        // Emptying and the work that follows from it are kept out of the time, so it covers the
        // appending and the last Run alone.
        window.tree->RemoveAllRows(/*silent=*/true);
        window.desk.Run();
        state.ResumeTiming();
        window.Append(static_cast<int>(state.range(0)), /*noLayout=*/false);
        window.desk.Run();
    }
}
BENCHMARK(OneByOneAppendRows)->Arg(5000)->Arg(10000)->Unit(benchmark::kMillisecond);

// By a title, from one order to the other, and then filled again as by a timer
void OneByOneSortAndRefill(benchmark::State& state)
{
    Tree window;
    int const count = static_cast<int>(state.range(0));
    // The cast holds because Append puts nothing but ClipRow into this tree. The column is
    // ignored, so each column would sort alike.
    window.tree->SetCellSortDataFunction(Callback([](TreeRowP const& row, ULong32) {
        return GetClipName(static_cast<Tree::ClipRow const&>(*row).number);
    }));
    boost::intrusive_ptr<UI_MultiColumnTreeHeaderRow> const header(
        new UI_MultiColumnTreeHeaderRow(window.tree.get()));
    window.Append(count, /*noLayout=*/true);
    window.tree->LayoutAfterInsertRow(nullptr, /*noSort=*/false);
    for ([[maybe_unused]] auto _ : state) {
        // Reverses the order that the last round left, so each round has a real sort to do. The
        // refill then appends in order of number and is sorted by the layout call, in the
        // direction just set.
        header->SetSortDirection(!header->IsSortDirectionAscending());
        window.desk.Run();
        window.tree->RemoveAllRows(/*silent=*/true);
        window.Append(count, /*noLayout=*/true);
        window.tree->LayoutAfterInsertRow(nullptr, /*noSort=*/false);
        window.desk.Run();
    }
}
BENCHMARK(OneByOneSortAndRefill)->Arg(100000)->Arg(200000)->Unit(benchmark::kMillisecond);

} // namespace
