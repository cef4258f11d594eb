#include "platform/user/update_region.h"

#include <algorithm>
#include <utility>

namespace platform {
namespace {

// One way through a window
struct Axis {
    int RECT::*start;
    int RECT::*end;
};
constexpr Axis kAcross{&RECT::left, &RECT::right};
constexpr Axis kDown{&RECT::top, &RECT::bottom};

// How many pieces begin beside another one. Bands would cut them, but for those of one place.
std::size_t CountCut(std::vector<RECT> const& pieces, Axis axis)
{
    std::vector<std::pair<int, int>> spans;
    spans.reserve(pieces.size());
    for (auto const& piece : pieces)
        spans.emplace_back(piece.*axis.start, piece.*axis.end);
    std::sort(spans.begin(), spans.end());
    spans.erase(std::unique(spans.begin(), spans.end()), spans.end());

    std::size_t count = 0;
    auto reached = spans.front().first;
    for (auto const& [start, end] : spans) {
        count += start < reached;
        reached = std::max(reached, end);
    }
    return count;
}

void FitIntoBands(std::vector<RECT>& pieces, Axis axis)
{
    constexpr int kSize = 8;

    int last = 0;
    for (auto const& piece : pieces)
        last = std::max(last, piece.*axis.end);
    for (auto& piece : pieces) {
        piece.*axis.start = piece.*axis.start / kSize * kSize;
        piece.*axis.end = std::min((piece.*axis.end + kSize - 1) / kSize * kSize, last);
    }
}

// Pieces here and there would cut each other into ever more of them. Where they do so both ways,
// they share bands.
Region Join(std::vector<RECT>& pieces)
{
    constexpr std::size_t kFew = 16;

    if (pieces.size() <= kFew)
        return Region(pieces);
    auto const inColumns = CountCut(pieces, kAcross), inRows = CountCut(pieces, kDown);
    if (std::min(inColumns, inRows) > kFew)
        FitIntoBands(pieces, inColumns < inRows ? kAcross : kDown);
    return Region(pieces, inColumns < inRows ? Region::kColumns : Region::kRows);
}

} // namespace

Region const& UpdateRegion::Get()
{
    if (mAdded.empty())
        return mRegion;
    mRegion.Add(Join(mAdded));
    mAdded.clear();
    return mRegion;
}

void UpdateRegion::Add(RECT const& area)
{
    constexpr std::size_t kMostAdded = 1000;

    if (!mAdded.empty() && AreSame(Intersect(area, mAdded.back()), area))
        return; // as when one thing changes several times
    if (mAdded.size() >= kMostAdded)
        Get();
    mAdded.push_back(area);
}

void UpdateRegion::Subtract(Region const& painted)
{
    Get();
    mRegion.Subtract(painted);
    mMayGrow = false;
}

} // namespace platform
