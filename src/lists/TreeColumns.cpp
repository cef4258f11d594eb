#include "zylui/lists/TreeColumns.h"

#include "MoveElement.h"

#include <cmath>
#include <numeric>

namespace zylui::controls {

namespace {

constexpr float kNewWidth = 70;

} // namespace

// Coming, moving and going

void TreeColumns::SetCount(ULong32 count)
{
    auto const goes = [&](ULong32 column) { return count <= column && column < GetCount(); };
    mStretching.erase(
        std::remove_if(mStretching.begin(), mStretching.end(), goes), mStretching.end());
    if (mSelected != kNone && goes(static_cast<ULong32>(mSelected)))
        mSelected = kNone;
    mWidths.resize(count, kNewWidth);
}

void TreeColumns::Insert(ULong32 place)
{
    Renumber([place](ULong32 column) { return column < place ? column : column + 1; });
    auto const next = mWidths.begin() + static_cast<std::ptrdiff_t>(std::min(place, GetCount()));
    mWidths.insert(next, kNewWidth);
}

void TreeColumns::Move(ULong32 from, ULong32 to)
{
    Renumber([from, end = std::min(to, GetCount())](ULong32 column) {
        return static_cast<ULong32>(FindAfterMove(column, from, end));
    });
    MoveElement(mWidths, from, to);
}

void TreeColumns::Renumber(std::function<ULong32(ULong32)> const& getPlace)
{
    for (ULong32& column : mStretching) {
        if (column < GetCount()) // or it has yet to come
            column = getPlace(column);
    }
    if (mSelected != kNone)
        mSelected = static_cast<Long32>(getPlace(static_cast<ULong32>(mSelected)));
}

// Widths

float TreeColumns::GetLeft(ULong32 column) const
{
    auto const end = mWidths.begin() + static_cast<std::ptrdiff_t>(std::min(column, GetCount()));
    return std::accumulate(mWidths.begin(), end, kTreeLine * static_cast<float>(column + 1));
}

// A column that has come to its least width leaves the rest to the others.
std::vector<float> TreeColumns::FitInto(float room, std::vector<float> widths,
    std::function<float(ULong32)> const& getMinimum, ULong32 resized) const
{
    constexpr float kTolerance = 0.01f;

    float excess = std::accumulate(
        widths.begin(), widths.end(), kTreeLine * static_cast<float>(widths.size()) - room);
    if (std::abs(excess) < kTolerance)
        return widths;
    std::vector<ULong32> columns = mStretching;
    bool const isStretching = resized < widths.size()
        && std::find(columns.begin(), columns.end(), resized) != columns.end();
    auto const isMissing = [&](ULong32 column) {
        return column >= widths.size() || column == resized;
    };
    columns.erase(std::remove_if(columns.begin(), columns.end(), isMissing), columns.end());
    if (isStretching && columns.empty() && resized + 1 < widths.size())
        columns = {resized + 1}; // or its line would not follow the mouse
    for (std::size_t count = 0; count != columns.size();) {
        count = columns.size();
        float const share = excess / static_cast<float>(count);
        auto const resize = [&](ULong32 column) {
            float const wanted = widths[column] - share;
            float const width = std::max(wanted, getMinimum(column));
            excess -= widths[column] - width;
            widths[column] = width;
            return width != wanted;
        };
        columns.erase(std::remove_if(columns.begin(), columns.end(), resize), columns.end());
    }
    return isStretching ? FitInto(room, widths, getMinimum) : widths;
}

} // namespace zylui::controls
