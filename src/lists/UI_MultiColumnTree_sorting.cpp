#include "KnownRow.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylcore/objects/ScIncDec.h"
#include "zylcore/threads/Threads.h"
#include "zylui/lists/UI_MultiColumnTree.h"
#include "zylui/lists/UI_MultiColumnTreeHeaderRow.h"
#include "zylui/ui/WeakNode.h"

namespace zylui::controls {

using zylcore::config::ErrorManager;
using zylcore::utility::HoldIfCounted;

namespace {

// What is in order already stays together, so little is compared when little has changed. The
// function is the owner's: lists bear it when its answers contradict each other.
template <class IsLess> TreeRows Sort(TreeRows const& rows, IsLess const& isLess)
{
    std::vector<TreeRowList> runs(1);
    for (auto const& row : rows) {
        if (!runs.back().empty() && isLess(row, runs.back().back()))
            runs.emplace_back();
        runs.back().push_back(row);
    }
    for (std::size_t step = 1; step < runs.size(); step *= 2) {
        for (std::size_t i = 0; i + step < runs.size(); i += 2 * step)
            runs[i].merge(runs[i + step], isLess);
    }
    return {runs.front().begin(), runs.front().end()};
}

} // namespace

void UI_MultiColumnTree::SortTree()
{
    auto const keepAlive = HoldIfCounted(this);
    SortTreeOnly();
    LayoutAndTell_();
}

bool UI_MultiColumnTree::SortTreeOnly()
{
    auto const isLess = mHooks->isRowLess;
    if (!isLess || !*isLess)
        return false;
    auto const keepAlive = HoldIfCounted(this);
    mOrder = {/*isSorted=*/true, /*newRow=*/nullptr};
    if (!SortAsFarAsPossible_([this] { SortRows_(nullptr); }))
        mOrder.isSorted = false;
    return true;
}

void UI_MultiColumnTree::SortOpenedRows(TreeRowP row)
{
    if (row->IsOpen())
        SortAsFarAsPossible_([&] { SortRows_(row); });
}

// The owner may fail. Meanwhile each text is asked for once.
bool UI_MultiColumnTree::SortAsFarAsPossible_(std::function<void()> const& sort)
{
    bool isDone = false;
    {
        zylcore::utility::ScIncDec<int> const sorting(&mSorting);
        isDone = ErrorManager::Get().Run(std::cref(sort));
    }
    if (mSorting == 0)
        mSortTexts.clear();
    // The view follows no rows that are in another order.
    std::vector<std::size_t> places;
    for (auto const& each : mPlaces->seen) {
        if (mOpenedRows.Contains(each.row.get()))
            places.push_back(mOpenedRows.Find(each.row.get()));
    }
    if (!std::is_sorted(places.begin(), places.end()))
        mScrolledPlace.Forget();
    return isDone;
}

void UI_MultiColumnTree::SortRows_(TreeRowP const& outermost)
{
    for (TreeRows parents{outermost}; !parents.empty();) {
        TreeRowP const parent = parents.back();
        parents.pop_back();
        if (parent != outermost && !(parent->IsOpen() && parent->HasChild()))
            continue;
        auto const hook = mHooks->isRowLess;
        if (!hook || !*hook) // the owner may end its calls
            return;
        auto const isLess = [function = *hook](TreeRowP const& a, TreeRowP const& b) {
            return function(a.get(), b.get());
        };
        SiblingRows& siblings = GetRowsIn_(parent);
        TreeRows rows = siblings;
        TreeRows sorted;
        if (mHeaderRow && hook == mHeaderRow->mIsRowLess)
            mHeaderRow->SortByTexts_(sorted = rows);
        else
            sorted = Sort(rows, isLess);
        if (!std::equal(siblings.begin(), siblings.end(), rows.begin(), rows.end())) {
            mOrder.isSorted = false; // the owner has changed them
        } else if (sorted != rows) {
            rows = std::move(sorted);
            siblings.Reorder(rows);
        }
        parents.insert(parents.end(), rows.rbegin(), rows.rend()); // the first one comes next
    }
}

// Among many, a row that came alone or has another text finds its place by itself. Few are all
// sorted: the owner may have changed other texts, too, or sort by something else by now.
void UI_MultiColumnTree::SortAfterInsertRow_(TreeRowP row)
{
    constexpr std::size_t kMany = 1000;

    bool const isNamed = row != nullptr;
    if (!isNamed)
        row = mOrder.newRow;
    bool const isAlone = mOrder.isSorted && (!mOrder.newRow || mOrder.newRow == row);
    if (isAlone && mOpenedRows.size() > kMany && IsInTree_(row)) {
        bool isDone = false;
        if (!SortAsFarAsPossible_([&] { isDone = PutInOrder_(row); }) || isDone) {
            if (!isNamed)
                SortLater_();
            return;
        }
    }
    SortTreeOnly();
}

// Once, when the program rests: it may have changed others, too.
void UI_MultiColumnTree::SortLater_()
{
    if (std::exchange(mOrder.isToCheck, true))
        return;
    zylcore::threads::AsyncCallFromMainThread([weak = ui::WeakNode<UI_MultiColumnTree>(this)] {
        auto const tree = HoldIfCounted(weak.Get());
        if (tree && tree->mOrder.isToCheck)
            tree->SortTree();
    });
}

// Among its equals it stays where it is, as when all are sorted. False when the others turn out to
// be in another order.
bool UI_MultiColumnTree::PutInOrder_(TreeRowP const& row)
{
    if (!mLayoutOnOpenClose) // all are sorted when that ends
        return true;
    auto const isLess = [this](TreeRowP const& a, TreeRowP const& b) {
        return CallFunction(mHooks->isRowLess, a.get(), b.get());
    };
    TreeRowP const parent = row->GetParentRow();
    for (TreeRowP above = parent; above; above = above->GetParentRow()) {
        if (!above->IsOpen()) { // which sorts what is in it
            mOrder.newRow = nullptr;
            return true;
        }
    }

    SiblingRows& rows = GetRowsIn_(parent);
    std::size_t const count = rows.size();
    std::size_t const place = rows.Find(row.get());
    auto const getOther = [&](std::size_t i) { return rows[i < place ? i : i + 1]; };
    std::size_t first = 0;
    for (std::size_t end = count - 1; first < end;) {
        std::size_t const middle = first + (end - first) / 2;
        TreeRowP const other = getOther(middle);
        TreeRowP const previous = middle > 0 ? getOther(middle - 1) : nullptr;
        bool const isBehind = isLess(other, row) || (middle < place && !isLess(row, other));
        if ((previous && isLess(other, previous)) || rows.size() != count || rows[place] != row)
            return false;
        if (isBehind)
            first = middle + 1;
        else
            end = middle;
    }
    if (first != place) {
        TreeRowP const after = first > 0 ? getOther(first - 1) : nullptr;
        SiblingRows::Erase(*row);
        rows.Insert(row, after);
    }
    mOrder.newRow = nullptr;
    if (row->IsOpen())
        SortRows_(row);
    return true;
}

} // namespace zylui::controls
