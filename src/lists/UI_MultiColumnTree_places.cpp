#include "KnownRow.h"
#include "ui/RowInUse.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylcore/threads/Threads.h"
#include "zylui/lists/UI_MultiColumnTreeInnerView.h"

#include <boost/functional/hash.hpp>

#include <functional>

// Owners are asked what rows say while they know them: when people have pressed or chosen one, and
// when it is painted. When rows go, it may be too late.
namespace zylui::controls {

using zylcore::utility::HoldIfCounted;

namespace {

constexpr std::size_t kNear = 50; // rows, of whose texts owners are asked at each layout
constexpr std::size_t kMany = 10000; // to ask for all of them would hold a press up

} // namespace

// 0 when it says nothing, or the owner fails
std::size_t UI_MultiColumnTree::GetTextMark_(TreeRowP const& row)
{
    UTF16String text;
    zylcore::config::ErrorManager::Get().Run([&] {
        text = GetAccessibleCellData(row, mDrawSpinnerBeforeColumn);
        if (text.empty())
            text = GetCellSortData(row, 0);
    });
    return KnownPlace::GetMark(text);
}

// With those of the groups around it
std::size_t UI_MultiColumnTree::GetPathMark_(TreeRowP const& row)
{
    TreeRowP group = row->GetParentRow(); // owners who are asked may take the row out
    std::size_t path = GetTextMark_(row);
    for (; path != 0 && group; group = group->GetParentRow())
        boost::hash_combine(path, GetTextMark_(group));
    return path;
}

UI_MultiColumnTree::KnownRow_ UI_MultiColumnTree::Know_(TreeRowP const& row)
{
    KnownRow_ known;
    Keep_(known, row);
    return known;
}

UI_MultiColumnTree::KnownRow_ UI_MultiColumnTree::KnowWithNeighbours_(TreeRowP const& row)
{
    KnownRow_ known = Know_(row);
    if (row)
        known.KnowNeighbours([this](std::size_t place) { return GetTextMarkAt_(place); });
    return known;
}

std::size_t UI_MultiColumnTree::GetTextMarkAt_(std::size_t place)
{
    TreeRowP const row = mOpenedRows.GetRow(place);
    return row ? GetTextMark_(row) : 0;
}

void UI_MultiColumnTree::Keep_(KnownRow_& known, TreeRowP row)
{
    if (known.row != row)
        known = {{row ? GetPathMark_(row) : 0}, row};
    known.place = mOpenedRows.Find(row.get());
    known.count = mOpenedRows.size();
}

TreeRowP UI_MultiColumnTree::Find_(KnownRow_ const& known)
{
    return Find_(known, kNear);
}

TreeRowP UI_MultiColumnTree::Find_(KnownRow_ const& known, std::size_t reach)
{
    if (!known.row || IsInTree_(known.row))
        return known.row;
    // A group may say how many rows it has, so what is in it would not be known by that.
    auto const getMark = known.around.empty() ? &UI_MultiColumnTree::GetPathMark_
                                              : &UI_MultiColumnTree::GetTextMark_;
    return mOpenedRows.GetRow(
        known.KnownPlace::Find(mOpenedRows.size(), reach, [&](std::size_t place) {
            TreeRowP const row = mOpenedRows.GetRow(place);
            return row ? (this->*getMark)(row) : 0;
        }));
}

std::vector<UI_MultiColumnTree::KnownRow_> UI_MultiColumnTree::KnowSelection_()
{
    TreeRowList const rows = mSelection.GetRows(); // whose owner may select others meanwhile
    std::vector<KnownRow_> known;
    for (TreeRowP const& row : rows)
        known.push_back(rows.size() > kMany ? KnownRow_{{}, row} : Know_(row));
    return known;
}

TreeRowList UI_MultiColumnTree::Find_(std::vector<KnownRow_> const& known)
{
    TreeRowList rows;
    for (KnownRow_ const& each : known) {
        if (TreeRowP const row = Find_(each))
            rows.push_back(row);
    }
    return rows;
}

bool UI_MultiColumnTree::IsSame_(KnownRow_ const& known, TreeRowP const& row)
{
    return row ? Find_(known) == row : !known.row;
}

// The selection. Owners hear of it, fill the tree anew and select the same rows, maybe in another
// order.

void UI_MultiColumnTree::KeepSelection_()
{
    mPlaces->selected = mSelection.GetRows().size();
    Keep_(mPlaces->current, IsAnyRowSelected() ? mSelection.GetRows().back() : nullptr);
    Keep_(mPlaces->anchor, mSelection.GetAnchor());
    mPlaces->cell = GetSelectedCellOfSelectedRow();
}

bool UI_MultiColumnTree::RecallSelection_()
{
    std::size_t const count = mSelection.GetRows().size();
    TreeRowP const last = count > 0 ? mSelection.GetRows().back() : nullptr;
    bool const isInPlace = count == 1 && mPlaces->current.count == mOpenedRows.size()
        && mPlaces->current.place == mOpenedRows.Find(last.get()); // it may have another name
    TreeRowP const current = isInPlace ? last : Find_(mPlaces->current, kMany);
    bool const isSame =
        count > 0 ? count <= mPlaces->selected && IsRowSelected(current) : mPlaces->selected == 0;
    if (!isSame)
        return false;
    if (count > 1 && mSelection.GetRows().front() == current)
        mSelection.Reverse(); // a range that was selected upwards
    mSelection.SetLast(current.get());
    if (!IsInTree_(mSelection.GetAnchor()))
        mSelection.SetAnchor(Find_(mPlaces->anchor, kMany));
    if (count == 1 && GetSelectedCellOfSelectedRow() < 0
        && mColumns.Select(mPlaces->cell) != mPlaces->cell)
        mInnerView->UI_InvalidateAll();
    KeepSelection_();
    return true;
}

// A row that people press, or where they have the keys

class UI_MultiColumnTree::PeoplesRow_ : public ui::UI_RowsView::Row_ {
public:
    PeoplesRow_(UI_MultiColumnTree& tree, TreeRowP const& row)
        : mTree(tree)
        , mKnown(tree.KnowWithNeighbours_(row))
    {
    }

    bool IsThere() const override { return mTree.mOpenedRows.Contains(mKnown.row.get()); }

    void FindAgain() override
    {
        TreeRowP const row = mTree.Find_(mKnown, kMany);
        std::size_t const place = mTree.mOpenedRows.Find(row.get());
        auto const getText = [this](std::size_t each) { return mTree.GetTextMarkAt_(each); };
        if (!row)
            mKnown.ForgetNeighbours();
        else if (row != mKnown.row || !mKnown.IsUnchanged(place, mTree.mOpenedRows.size(), getText))
            mKnown = mTree.KnowWithNeighbours_(row);
    }

    bool Has(ui::UI_Node const& part) const override { return mKnown.row->HasPart_(part); }

    void HearTyped(UTF16String const& text) override { mKnown.typed = KnownPlace::GetMark(text); }

    PointT<float> GetOrigin() const override
    {
        return mTree.mInnerView->UI_LocalToGlobalF(*mTree.GetOrigin_(mKnown.row));
    }

    void BringIntoView() override // with its panel, as far as there is room
    {
        float const top = mTree.mOpenedRows.GetTop(mKnown.place, mTree.GetRowStep_());
        float const bottom = mTree.mOpenedRows.GetTop(mKnown.place + 1, mTree.GetRowStep_());
        mTree.ScrollTo_({0, top, 0, bottom - top}, /*horizontal=*/false, /*alignTop=*/false);
        mTree.ScrollRowIntoView(mKnown.row, /*alignTop=*/false, 0);
    }

private:
    UI_MultiColumnTree& mTree;
    KnownRow_ mKnown;
};

std::unique_ptr<ui::UI_RowsView::Row_> UI_MultiColumnTree::KnowRow_(PointT<float> const& point)
{
    if (!mScrollView)
        return nullptr;
    PointT<float> const place = mInnerView->UI_GlobalToLocalF(UI_LocalToGlobalF(point));
    bool const isInView = mScrollView->GetViewedContentRectF().Contains(place);
    bool const isInRow = isInView && place.y < GetRowsEnd_(); // its panel included
    TreeRowP const row =
        isInRow ? mOpenedRows.GetRow(mOpenedRows.FindAt(place.y, GetRowStep_())) : nullptr;
    return row ? std::make_unique<PeoplesRow_>(*this, row) : nullptr;
}

// Dragging

void UI_MultiColumnTree::KeepDropPlace_()
{
    Keep_(mPlaces->drop, mDrop.row ? mDrop.row : mDrop.above);
}

void UI_MultiColumnTree::RecallDropPlace_()
{
    TreeRowP& row = mDrop.row ? mDrop.row : mDrop.above;
    if (!row || IsInTree_(row))
        return;
    if (TreeRowP const found = Find_(mPlaces->drop)) {
        row = found;
    } else if (!mDrop.row) { // the gap is now behind the one before that
        std::size_t const place = std::min(mPlaces->drop.place, mOpenedRows.size());
        mDrop.SetGap({static_cast<Long32>(place) - 1, mDrop.gap.level}, mOpenedRows);
        KeepDropPlace_();
    }
}

// Scrolling

// As the tree is painted
void UI_MultiColumnTree::KnowPaintedRows_()
{
    ui::RowInUse::FindAllAgain(*this);
    bool const haveChanged = !mPlaces->seen.empty();
    if (mOpenedRows.empty() || !LeaveScrolledPlace_())
        return;
    if (haveChanged)
        FollowSelection_();
    RectT<float> const view = mScrollView->GetViewedContentRectF();
    auto& [first, below] = mPlaces->edges;
    if (view.GetOrigin() == PointT<float>()) {
        mPlaces->edges = {}; // it stays there
    } else {
        std::size_t const end = mOpenedRows.FindAt(view.Bottom() - kTreeLine, GetRowStep_()) + 1;
        Keep_(first.known, mOpenedRows.GetRow(mOpenedRows.FindAt(view.Top(), GetRowStep_())));
        Keep_(below.known, mOpenedRows.GetRow(std::min(end, mOpenedRows.size() - 1)));
    }
}

// Before people open or close groups above these
void UI_MultiColumnTree::FollowSelection_()
{
    for (KnownRow_* const known : {&mPlaces->current, &mPlaces->anchor}) {
        if (TreeRowP const row = Find_(*known)) {
            known->row = row;
            Keep_(*known, row);
        }
    }
}

void UI_MultiColumnTree::KeepScrolledPlace_()
{
    if (mScrollView)
        mScrolledPlace.Keep(*mScrollView, [this] { return KeepSeenRows_(); });
}

std::optional<PointT<float>> UI_MultiColumnTree::KeepSeenRows_()
{
    Places_& places = *mPlaces;
    places.seen.clear();
    if (mOpenedRows.empty())
        return std::nullopt;
    RectT<float> const view = mScrollView->GetViewedContentRectF();
    std::size_t const first = mOpenedRows.FindAt(view.Top(), GetRowStep_());
    std::size_t const last = mOpenedRows.FindAt(view.Bottom() - kTreeLine, GetRowStep_());
    for (std::size_t place = first; place <= last; ++place) {
        TreeRowP const& row = mOpenedRows[place];
        places.seen.push_back({row, GetTopInView_(row)});
    }
    places.isAtEnd = view.Bottom() >= GetRowsEnd_();
    for (auto& [known, top] : places.edges) {
        if (mTellingOfSelection == 0) // whoever hears of that shows the same again
            known.ExpectAnswer(*this);
        if (auto const origin = GetOrigin_(known.row)) // others may have come into view since
            top = origin->y - view.Top();
        else
            known = {};
    }
    places.isOneByOne = true;
    return PointT<float>(0, view.Top());
}

bool UI_MultiColumnTree::LeaveScrolledPlace_()
{
    if (!mScrolledPlace.Leave(*mScrollView))
        return false;
    mPlaces->seen.clear(); // or rows that have gone would live on
    return true;
}

void UI_MultiColumnTree::StayAt_(TreeRowP const& row)
{
    KeepScrolledPlace_();
    mPlaces->isAtEnd = false;
    auto& seen = mPlaces->seen;
    auto const found = std::find_if(
        seen.begin(), seen.end(), [&](Places_::Seen const& each) { return each.row == row; });
    if (found != seen.end())
        seen.erase(seen.begin(), found);
}

// All that people saw has gone, and they have not seen what comes instead.
bool UI_MultiColumnTree::IsRefilled_() const
{
    auto const& seen = mPlaces->seen;
    return !seen.empty()
        && std::none_of(seen.begin(), seen.end(),
            [this](Places_::Seen const& each) { return mOpenedRows.Contains(each.row.get()); });
}

// Answers where the view begins when people see the same rows.
std::optional<PointT<float>> UI_MultiColumnTree::FindFirstRow_()
{
    Places_& places = *mPlaces;
    if (mOpenedRows.empty())
        return std::nullopt;
    auto const getStart = [this](TreeRowP const& row, float top) {
        return PointT<float>(0, GetOrigin_(row)->y - top);
    };
    for (auto const& [row, top] : places.seen) {
        if (mOpenedRows.Contains(row.get()))
            return getStart(row, top);
    }
    Places_::KnownSeen const& first = places.edges.front();
    for (auto& [known, top] : places.edges) {
        TreeRowP const row = Find_(known);
        std::size_t const place = mOpenedRows.Find(row.get());
        if (place == OpenedRows::kNone)
            continue;
        known.row = row;
        // When all that people saw has gone, the next rows take its place.
        return getStart(row, place > first.known.place ? top : first.top);
    }
    if (mOpenedRows.size() > places.edges.back().known.place + kNear)
        places.edges = {}; // the owner shows something else
    return std::nullopt;
}

float UI_MultiColumnTree::GetTopInView_(TreeRowP const& row) const
{
    PointT<float> const origin =
        GetOrigin_(row).value_or(PointT<float>()); // owners may take it out
    return origin.y - mScrollView->GetViewedContentRectF().Top();
}

std::optional<PointT<float>> UI_MultiColumnTree::GetOrigin_(TreeRowP const& row) const
{
    auto const top = row ? mOpenedRows.GetTop(*row, GetRowStep_()) : std::nullopt;
    return top ? std::optional(PointT<float>(0, *top)) : std::nullopt;
}

} // namespace zylui::controls
