// The loops of OneByOne_benchmark.cpp by a toolkit that has grown for decades. Left out where Qt is
// not installed.

#include "QtApplication.h"
#include "StepTexts.h"

#include <QListWidget>
#include <QTreeWidget>
#include <benchmark/benchmark.h>

namespace {

using namespace benchmarks;

// Holds one widget as a window of its own, shown and painted once before a benchmark starts its
// loop. Qt puts off layout and painting until events are handled, so that work is counted where
// Paint is called.
template <class Widget> class QtView {
public:
    QtView()
    {
        view.resize(800, 600);
        view.show();
        Paint();
    }
    static void Paint() { QApplication::processEvents(); }

    QApplication& application = GetQtApplication(); // comes before the view
    Widget view;
};

class QtList : public QtView<QListWidget> {
public:
    // Ends with Paint so that the work put off by filling is done here, while the callers have
    // their timing paused, and does not run into the timed part.
    void Refill(long long count)
    {
        view.clear();
        for (int i = 0; i < count; ++i)
            view.addItem(QString::fromStdWString(GetClipName(i)));
        Paint();
    }
};

void QtOneByOneTakeOutByText(benchmark::State& state)
{
    QtList window;
    for ([[maybe_unused]] auto _ : state) {
        state.PauseTiming();
        window.Refill(state.range(0));
        state.ResumeTiming();
        // Goes from the last row to the first, since taking out row i moves the rows behind it,
        // which have been seen by then. Codes of odd digits are odd: row 1, "Clip 107919", ends in
        // '9' (57) and goes, while row 0, "Clip 100000", stays.
        for (int i = window.view.count(); i-- > 0;) {
            if (window.view.item(i)->text().back().unicode() % 2)
                delete window.view.takeItem(i);
        }
        window.Paint();
    }
}
BENCHMARK(QtOneByOneTakeOutByText)->Arg(5000)->Arg(10000)->Unit(benchmark::kMillisecond);

void QtOneByOneRemove(benchmark::State& state)
{
    QtList window;
    for ([[maybe_unused]] auto _ : state) {
        state.PauseTiming();
        window.Refill(state.range(0));
        state.ResumeTiming();
        // Takes out each second row from the end: of 100000 rows, 99999, 99997 and so on down to
        // 1, which leaves 50000. takeItem hands the item over to the caller, hence the delete.
        for (int i = window.view.count(); i > 1; i -= 2)
            delete window.view.takeItem(i - 1);
        window.Paint();
    }
}
BENCHMARK(QtOneByOneRemove)->Arg(100000)->Arg(200000)->Unit(benchmark::kMillisecond);

void QtOneByOneSelectAndRemoveFirst(benchmark::State& state)
{
    QtList window;
    for ([[maybe_unused]] auto _ : state) {
        state.PauseTiming();
        window.Refill(state.range(0));
        state.ResumeTiming();
        while (window.view.count() > 0) {
            // Makes the row current just before it goes, so each removal also makes the list give
            // up its current item.
            window.view.setCurrentRow(0);
            delete window.view.takeItem(0);
        }
        window.Paint();
    }
}
BENCHMARK(QtOneByOneSelectAndRemoveFirst)->Arg(5000)->Arg(10000)->Unit(benchmark::kMillisecond);

void QtOneByOneResizeItems(benchmark::State& state)
{
    QtList window;
    window.Refill(state.range(0));
    int least = 15;
    for ([[maybe_unused]] auto _ : state) {
        // Swaps between 16 and 15, so the heights go from 16 to 20 in one pass and from 15 to 19
        // in the next. Each item thus gets a hint that differs from its last one.
        least = 31 - least;
        for (int i = 0; i < window.view.count(); ++i)
            window.view.item(i)->setSizeHint({500, least + i % 5});
        window.Paint();
    }
}
BENCHMARK(QtOneByOneResizeItems)->Arg(2500)->Arg(5000)->Unit(benchmark::kMillisecond);

void QtOneByOneInsertInOrder(benchmark::State& state)
{
    QtList window;
    for ([[maybe_unused]] auto _ : state) {
        state.PauseTiming();
        window.view.clear();
        state.ResumeTiming();
        for (int i = 0; i < state.range(0); ++i) {
            QString const text = QString::fromStdWString(GetClipName(i));
            int first = 0;
            // Halves the range from first to end until it is empty. A smaller text at middle moves
            // first to middle + 1, otherwise end becomes middle, so first ends as the number of
            // smaller texts. The names have six digits each, so their order as texts is that of
            // their numbers.
            for (int end = window.view.count(); first < end;) {
                int const middle = first + (end - first) / 2;
                bool const isBehind = window.view.item(middle)->text() < text;
                (isBehind ? first : end) = middle + isBehind;
            }
            window.view.insertItem(first, text);
        }
        window.Paint();
    }
}
BENCHMARK(QtOneByOneInsertInOrder)->Arg(2500)->Arg(5000)->Unit(benchmark::kMillisecond);

void QtOneByOneStepsOfSize(benchmark::State& state)
{
    QtList window;
    window.Refill(state.range(0));
    int width = 600;
    for ([[maybe_unused]] auto _ : state) {
        // Goes back and forth between 590 and 600, so that each step is a real change of size.
        window.view.resize(width = 1190 - width, 600);
        window.Paint();
    }
}
BENCHMARK(QtOneByOneStepsOfSize)->Arg(100000)->Arg(200000)->Unit(benchmark::kMicrosecond);

class QtTree : public QtView<QTreeWidget> {
public:
    QtTree() { view.setColumnCount(4); }

    void Append(long long count)
    {
        // Gives texts for three of the four columns. The tree owns the added items and deletes
        // them in clear.
        for (int i = 0; i < count; ++i)
            view.addTopLevelItem(
                new QTreeWidgetItem({QString::fromStdWString(GetClipName(i)), "Clip", "Clip"}));
    }
};

void QtOneByOneAppendRows(benchmark::State& state)
{
    QtTree window;
    for ([[maybe_unused]] auto _ : state) {
        state.PauseTiming();
        window.view.clear();
        // Paints the emptied tree while timing is paused, so the timed part starts with nothing
        // left over.
        window.Paint();
        state.ResumeTiming();
        window.Append(state.range(0));
        window.view.scrollToBottom();
        window.Paint();
    }
}
BENCHMARK(QtOneByOneAppendRows)->Arg(5000)->Arg(10000)->Unit(benchmark::kMillisecond);

void QtOneByOneSortAndRefill(benchmark::State& state)
{
    QtTree window;
    window.Append(state.range(0));
    bool isAscending = true;
    for ([[maybe_unused]] auto _ : state) {
        // The first pass sorts downwards, and each later pass turns round the order that the last
        // one left.
        isAscending = !isAscending;
        auto const order = isAscending ? Qt::AscendingOrder : Qt::DescendingOrder;
        window.view.sortItems(0, order);
        window.Paint();
        window.view.clear();
        window.Append(state.range(0));
        // The tree does not keep itself sorted while rows are added, so the refilled rows need a
        // sort of their own.
        window.view.sortItems(0, order);
        window.Paint();
    }
}
BENCHMARK(QtOneByOneSortAndRefill)->Arg(100000)->Arg(200000)->Unit(benchmark::kMillisecond);

} // namespace
