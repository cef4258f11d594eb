#include "platform/user/update_region.h"

namespace platform {
namespace {

// A region lies in rows, and each of its pieces cuts those beside it. Pieces here and there would
// become ever more of them, so they share rows.
void FitIntoRows(std::vector<RECT>& pieces)
{
    constexpr int kHeight = 8;

    int end = 0;
    for (auto const& piece : pieces)
        end = std::max(end, piece.bottom);
    for (auto& piece : pieces) {
        piece.top = piece.top / kHeight * kHeight;
        piece.bottom = std::min((piece.bottom + kHeight - 1) / kHeight * kHeight, end);
    }
}

} // namespace

Region const& UpdateRegion::Get()
{
    constexpr std::size_t kFewPieces = 16;

    if (mAdded.empty())
        return mRegion;
    if (mAdded.size() > kFewPieces)
        FitIntoRows(mAdded);
    mRegion.Add(Region(mAdded));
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
