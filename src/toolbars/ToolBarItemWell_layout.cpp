#include "zylcore/errors/ErrorManager.h"
#include "zylui/popups/UI_PicturePopup.h"
#include "zylui/toolbars/ToolBarItemWell.h"

#include <algorithm>
#include <cmath>

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;

namespace {

constexpr float kSpaceWidth = 8;
constexpr float kNoWidth = 1; // of a tool for which nothing is left; records take no 0

} // namespace

// Settings

void ToolBarItemWell::SetMaxRows(ULong32 rows)
{
    if (std::exchange(mMaxRows, rows) != rows)
        UpdatedToolBarItems();
}

void ToolBarItemWell::ShowMaxRows(bool show)
{
    mShowsMaxRows = show;
    UpdateRowProperties();
}

void ToolBarItemWell::SetGridSize(float height, float width)
{
    mGridHeight = height;
    mGridWidth = width;
    UpdatedToolBarItems();
}

void ToolBarItemWell::SetReservedRightSpaceInFirstRow(float width, ULong32 toolID)
{
    mReservedSpaceToolID = toolID;
    if (std::exchange(mReservedRightSpace, width) != width)
        UpdatedToolBarItems();
}

void ToolBarItemWell::SetInactiveEdges(float top, float bottom, float left, float right)
{
    InactiveEdges const edges{
        std::max(top, 0.f), std::max(bottom, 0.f), std::max(left, 0.f), std::max(right, 0.f)};
    if (std::exchange(mInactiveEdges, edges) != edges)
        RepositionToolBarItems();
}

// Rows

float ToolBarItemWell::GetRowHeight(ULong32 row, bool withGap) const
{
    return row < GetNumRows() ? mRows[row].height + (withGap ? mMargin : 0) : 0;
}

float ToolBarItemWell::GetWellHeight() const
{
    float height = mMargin;
    for (Row_ const& row : mRows)
        height += row.height + mMargin;
    return height;
}

// The second row follows the first one without a gap.
float ToolBarItemWell::GetRowTop(ULong32 row) const
{
    float top = mMargin;
    for (ULong32 i = 0; i < row; ++i)
        top += GetRowHeight(i, /*withGap=*/i > 0);
    return top;
}

ULong32 ToolBarItemWell::GetRow_(ToolBarItemInfo const& tool) const
{
    return tool.GetRow() < mMaxRows ? tool.GetRow() : 0;
}

// A tool from a row that there is no longer stands behind those of row 0, or before them when it is
// on the left side.
ToolBarItemsInfo ToolBarItemWell::GetShownTools_() const
{
    auto const getPlace = [this](Tool_ const& tool) {
        long long const detour = tool->GetRow() - GetRow_(*tool);
        Long32 const column = tool->GetColumn();
        return std::tuple(GetRow_(*tool), column < 0 ? -detour : detour, column);
    };
    ToolBarItemsInfo tools;
    std::copy_if(mItemsInfo->begin(), mItemsInfo->end(), std::back_inserter(tools),
        [this](Tool_ const& tool) { return tool->IsActiveControl() && mMaxRows > 0; });
    auto const isBefore = [&](Tool_ const& a, Tool_ const& b) { return getPlace(a) < getPlace(b); };
    if (!std::is_sorted(tools.begin(), tools.end(), isBefore))
        std::stable_sort(tools.begin(), tools.end(), isBefore);
    return tools;
}

ToolBarItemsInfo ToolBarItemWell::GetShownTools_(ULong32 row) const
{
    ToolBarItemsInfo tools = GetShownTools_();
    tools.erase(std::remove_if(tools.begin(), tools.end(),
                    [&](Tool_ const& tool) { return GetRow_(*tool) != row; }),
        tools.end());
    return tools;
}

void ToolBarItemWell::UpdateRowProperties()
{
    constexpr Long32 kColumnLimit = 100; // what lies beyond is no column that anyone counts

    auto const keepAlive = HoldIfCounted(this);
    unsigned const pass = mPass;
    ToolBarItemsInfo const tools = GetShownTools_();
    ULong32 const usedRows = tools.empty() ? 1 : GetRow_(*tools.back()) + 1;
    std::vector<Row_> rows(mShowsMaxRows ? mMaxRows : std::min(usedRows, mMaxRows));
    if (!rows.empty())
        rows[0].neededWidth = mReservedRightSpace;
    for (Tool_ const& tool : tools) {
        if (GetRow_(*tool) >= rows.size())
            break;
        Row_& row = rows[GetRow_(*tool)];
        if (tool->GetColumn() < kColumnLimit)
            row.maxColumn = std::max(row.maxColumn, tool->GetColumn());
        PointT<float> const size = GetToolSize_(*tool, /*useCalculated=*/false);
        float neededWidth = size.x;
        if (tool->GetIsVariableWidth()) {
            row.hasVariableWidth = true;
            float const least = GetLeastWidth_(*tool);
            neededWidth = least > 0 ? least : GetDefaultToolSize_().x;
        }
        bool const isAsked = mGetControlHeightFunction && *mGetControlHeightFunction;
        if (tool->GetIsVariableHeight() && (isAsked || mGridHeight > 0)) {
            float height = size.y;
            zylcore::config::ErrorManager::Get().Run(
                [&] { CallFunction(mGetControlHeightFunction, tool->GetToolID(), height); });
            tool->SetCalculatedHeight(height);
        }
        row.neededWidth += neededWidth;
        // While people edit the bar, a button as high as the record says stands for a control.
        row.height = std::max(
            {row.height, GetToolSize_(*tool, /*useCalculated=*/true).y, mEditingMode ? size.y : 0});
    }
    for (Row_& row : rows) {
        if (row.height <= 0)
            row.height = GetDefaultToolSize_().y;
    }
    if (pass == mPass)
        mRows = rows;
}

// Sizes

// A hair's breadth beside a line of the grid is on it.
float ToolBarItemWell::GetNextHorizontalGridPosition(float x, bool roundUp) const
{
    constexpr float kTolerance = 0.0001f;

    if (mGridWidth <= 0)
        return x;
    float const base = std::floor(x / mGridWidth + kTolerance) * mGridWidth;
    return roundUp && x - base >= kTolerance ? base + mGridWidth : base;
}

PointT<float> ToolBarItemWell::GetDefaultToolSize_() const
{
    PointT<float> const usual = ToolBarItemInfo::kUsualSize;
    return {mGridWidth > 0 ? mGridWidth : usual.x, mGridHeight > 0 ? mGridHeight : usual.y};
}

PointT<float> ToolBarItemWell::GetToolSize_(ToolBarItemInfo const& tool, bool useCalculated) const
{
    PointT<float> const usual = GetDefaultToolSize_();
    if (tool.GetToolbarItemType() == ToolBarItemInfo::kSpacer)
        return {kSpaceWidth, usual.y};
    PointT<float> const size = tool.GetControlSize(useCalculated).GetSize();
    bool const isFreeWidth = useCalculated && tool.GetIsVariableWidth();
    bool const isFreeHeight = useCalculated && tool.GetIsVariableHeight();
    float const width =
        isFreeWidth ? size.x : GetNextHorizontalGridPosition(size.x, /*roundUp=*/true);
    float const height = mGridHeight > 0 && !isFreeHeight ? mGridHeight : size.y;
    return {width > 0 ? width : usual.x, height > 0 ? height : usual.y};
}

float ToolBarItemWell::GetLeastWidth_(ToolBarItemInfo const& tool) const
{
    return GetNextHorizontalGridPosition(tool.GetMinimumVisibleWidth(), /*roundUp=*/true);
}

// Shares out what the other tools leave: beyond the default widths in proportion to these, else
// beyond the smallest ones to the first tools first. On a grid the last tool of the row takes the
// rest.
void ToolBarItemWell::ResizeVariableWidthItems(ULong32 row)
{
    ToolBarItemsInfo const tools = GetShownTools_(row);
    bool const isReserved = row == 0 && mReservedRightSpace > 0;
    // Except in the plain look on a grid a tool has to end before the edge.
    float available = UI_GetLocalRectF(false).Width()
        - (mGridWidth <= 0 || !mDrawPictureButtonsPlain ? 1.f : 0.f)
        - (isReserved ? mReservedRightSpace : 0);
    auto const getUsualWidth = [this](ToolBarItemInfo const& tool) {
        return GetNextHorizontalGridPosition(
            std::max(tool.GetDefaultButtonWidth(), tool.GetMinimumVisibleWidth()),
            /*roundUp=*/true);
    };
    float leastSum = 0;
    float defaultSum = 0;
    ToolBarItemsInfo variable;
    for (Tool_ const& tool : tools) {
        if (!tool->GetIsVariableWidth()) {
            available -= GetToolSize_(*tool, /*useCalculated=*/false).x;
            continue;
        }
        variable.push_back(tool);
        leastSum += std::max(GetLeastWidth_(*tool), kNoWidth);
        defaultSum += getUsualWidth(*tool);
    }

    bool const hasDefaultRoom = available >= defaultSum;
    float const spare = available - defaultSum;
    float remaining = std::max(available - (hasDefaultRoom ? defaultSum : leastSum), 0.f);
    for (Tool_ const& tool : variable) {
        float const least = GetLeastWidth_(*tool);
        float const usual = getUsualWidth(*tool);
        float const share = defaultSum > 0 ? usual / defaultSum : 1.f / float(variable.size());
        bool const takesRest = mGridWidth > 0 && tool == tools.back() && !isReserved;
        float extra = hasDefaultRoom
            ? GetNextHorizontalGridPosition(spare * share, /*roundUp=*/true)
            : usual - least;
        if (extra > remaining || (hasDefaultRoom && takesRest))
            extra =
                takesRest ? remaining : GetNextHorizontalGridPosition(remaining, /*roundUp=*/false);
        remaining -= extra;
        tool->SetCalculatedWidth(std::max((hasDefaultRoom ? usual : least) + extra, kNoWidth));
    }
}

// Places

std::vector<ToolBarItemWell::Place_> ToolBarItemWell::GetPlaces_(
    std::optional<Place_> const& gap) const
{
    std::vector<Place_> places;
    for (Tool_ const& tool : GetShownTools_())
        places.push_back({tool, GetRow_(*tool), tool->GetColumn(),
            {{0, 0}, GetToolSize_(*tool, /*useCalculated=*/!mEditingMode)}});
    auto const arrange = [&] {
        Place_* const end = places.data() + places.size();
        for (Place_* first = places.data(); first != end;) {
            Place_* const last = std::find_if(
                first, end, [first](Place_ const& place) { return place.row != first->row; });
            ArrangeRow_(first, last);
            first = last;
        }
    };
    arrange();
    if (gap) {
        // It pushes away what stands there, to the left on the left side of a centred row.
        bool const pushesLeft = gap->column < 0 && IsCentred_(gap->row);
        auto const isBefore = [&](Place_ const& place) {
            if (place.row != gap->row)
                return place.row < gap->row;
            return pushesLeft ? place.column <= gap->column : place.column < gap->column;
        };
        places.insert(std::partition_point(places.begin(), places.end(), isBefore), *gap);
        arrange();
    }
    return places;
}

// In a centred row the tool of column 0 lies in the middle, or the nearest one behind it, and those
// of the columns below 0 to its left. Any other row goes from the left end to the right. What fills
// it does so exactly: the widths of all add up, but for their rounding.
void ToolBarItemWell::ArrangeRow_(Place_* first, Place_* last) const
{
    auto const round = [](float x) { return std::floor(x + 0.5f); };

    Place_* const middle = std::find_if(
        first, last, [this](Place_ const& place) { return mLeftJustify || place.column >= 0; });
    float x = 0;
    if (IsCentred_(first->row)) {
        float const width = (middle != last ? middle : last - 1)->bounds.Width();
        x = round(round(UI_GetLocalRectF(false).Width() / 2) - width / 2);
        for (Place_* place = middle; place != first;)
            x -= (--place)->bounds.Width();
    }
    for (Place_* place = first; place != last; ++place) {
        place->column = static_cast<Long32>(place - middle); // side by side
        place->bounds = {{x, GetRowTop(place->row)}, place->bounds.GetSize()};
        x += place->bounds.Width();
    }
}

void ToolBarItemWell::UI_SizeChanged(RectT<float> const& bounds)
{
    RepositionToolBarItems();
    UI_SubView::UI_SizeChanged(bounds);
}

void ToolBarItemWell::RepositionToolBarItems()
{
    auto const keepAlive = HoldIfCounted(this);
    unsigned const pass = ++mPass;
    UpdateRowProperties();
    for (ULong32 row = 0; row < GetNumRows(); ++row) {
        if (mRows[row].hasVariableWidth)
            ResizeVariableWidthItems(row);
    }
    RectT<float> visible = UI_GetLocalRectF(false);
    if (mDrawPictureButtonsPlain)
        visible.InsetByEdges(0, 0, -0.1f, -0.1f);
    auto const isInside = [this, &visible](Place_ const& place) {
        RectT<float> const& bounds = place.bounds;
        float const right = visible.Right() - (place.row == 0 ? mReservedRightSpace : 0);
        return !visible.IsEmpty() && bounds.Width() > kNoWidth && bounds.Left() >= visible.Left()
            && bounds.Top() >= visible.Top() && bounds.Right() < right
            && bounds.Bottom() < visible.Bottom();
    };

    std::vector<View_> const views = mViews; // in the order of the places, unless records changed
    auto next = views.begin();
    std::vector<View_> withoutRoom;
    for (Place_ const& place : GetPlaces_(mGap)) {
        if (pass != mPass)
            return; // a control that was placed changed something
        auto const shows = [&](View_ const& view) { return view->GetToolInfo() == place.tool; };
        auto found = std::find_if(next, views.end(), shows);
        if (found == views.end())
            found = std::find_if(views.begin(), views.end(), shows);
        if (found == views.end())
            continue;
        View_ const& view = *found;
        next = found + 1;
        if (isInside(place)) {
            PlaceView_(*view, place.bounds);
            continue;
        }
        view->UI_Show(false);
        if (place.tool->GetToolbarItemType() != ToolBarItemInfo::kSpacer)
            withoutRoom.push_back(view);
    }
    if (pass != mPass)
        return;
    if (mDrawPictureButtonsPlain)
        UI_InvalidateAll(); // the lines beside the tools
    mViewsWithoutRoom.swap(withoutRoom); // a view that goes with these may call the host
    mChevronPopup->UI_Show(mAllowChevronButton && !mViewsWithoutRoom.empty());
}

void ToolBarItemWell::PlaceView_(ToolBarItem& view, RectT<float> const& bounds)
{
    auto const overlap = [](float edge, float distance) {
        return edge > 0 ? std::max(edge - distance, 0.f) : 0;
    };

    RectT<float> const well = UI_GetLocalRectF(false);
    view.SetInactiveEdges(overlap(mInactiveEdges.top, bounds.Top()),
        overlap(mInactiveEdges.bottom, well.Bottom() - bounds.Bottom()),
        overlap(mInactiveEdges.left, bounds.Left()),
        overlap(mInactiveEdges.right, well.Right() - bounds.Right()));
    view.UI_Show(mEditingMode || GetLeastWidth_(*view.GetToolInfo()) <= bounds.Width());
    view.UI_SetLocalRectF(bounds);
}

void ToolBarItemWell::FillChevronMenu_()
{
    auto const keepAlive = HoldIfCounted(this);
    ChevronMenuMap map;
    std::vector<PopupItemDescriptor> items;
    for (View_ const& view : std::vector(mViewsWithoutRoom)) { // tips may change the bar
        map.emplace(static_cast<Long32>(items.size()), view->GetToolID());
        items.emplace_back(view->GetToolTip());
    }
    for (auto const& [index, toolID] : map) {
        mChevronPopup->DisableItem(index, mEditingMode || !IsToolEnabled(toolID));
        mChevronPopup->SetItemIncrementable(index, false); // people choose where they see the tools
    }
    *mChevronMenuMap = map;
    mChevronPopup->SetItems(items);
}

void ToolBarItemWell::EmptyChevronMenu_()
{
    mChevronMenuMap->clear();
    mChevronPopup->DeleteAllItems();
}

} // namespace zylui::controls
