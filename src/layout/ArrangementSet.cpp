/*
 * Keeps the candidate ways to arrange an item and picks the one that suits a given room. Adding a
 * candidate drops those that it makes pointless, so none left is beaten by another in both minimum
 * width and minimum height. Arrange selects for the size of the rectangle and lets the chosen
 * candidate place itself, while BestSize knows no room and goes by proportions alone.
 */
#include "zylui/layout/ArrangementSet.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace zylui::arrange {
namespace impl {

// A corner that sticks out both ways counts twice: a minimum of 10 by 10 in a room of 8 by 8 gives
// 2 * 10 + 2 * 10 = 40.
float IArrangement::OverflowArea(PointT<float> const& size)
{
    return std::max(MinWidth() - size.x, 0.0f) * MinHeight()
        + std::max(MinHeight() - size.y, 0.0f) * MinWidth();
}

float IArrangement::UnusedArea(PointT<float> const& size)
{
    return size.x * size.y - ExpandedWidth(size.x) * ExpandedHeight(size.y);
}

} // namespace impl

namespace {

using impl::IArrangement;

constexpr float kGoldenRatio = 1.618034f;

bool IsNoLarger(IArrangement& a, IArrangement& b)
{
    return a.MinWidth() <= b.MinWidth() && a.MinHeight() <= b.MinHeight();
}

bool Fits(IArrangement& arrangement, PointT<float> const& size)
{
    return size.x >= arrangement.MinWidth() && size.y >= arrangement.MinHeight();
}

float GetMinArea(IArrangement& arrangement)
{
    return arrangement.MinWidth() * arrangement.MinHeight();
}

// How far the proportions are from the golden ratio; without a height, farther than any others.
float GetGoldenDistance(IArrangement& arrangement)
{
    float const distance =
        std::abs(arrangement.PreferredWidth() / arrangement.PreferredHeight() - kGoldenRatio);
    // 0 / 0 gives NaN, which compares false both ways and would upset the ordering that
    // min_element relies on.
    return std::isnan(distance) ? INFINITY : distance;
}

// One that fits goes before one that does not. If neither fits, the smaller overflow decides; if
// both do, less unused area, then the smaller minimum, then the proportions. Full equality gives
// false, so Select keeps the candidate added earlier.
bool IsBetter(IArrangement& a, IArrangement& b, PointT<float> const& size)
{
    bool const fits = Fits(a, size);
    if (fits != Fits(b, size))
        return fits;
    if (!fits)
        return a.OverflowArea(size) < b.OverflowArea(size);

    float const unused = a.UnusedArea(size);
    float const unusedByB = b.UnusedArea(size);
    if (unused != unusedByB)
        return unused < unusedByB;
    if (GetMinArea(a) != GetMinArea(b))
        return GetMinArea(a) < GetMinArea(b);
    return GetGoldenDistance(a) < GetGoldenDistance(b);
}

} // namespace

void ArrangementSet::AddArrangement(Candidate_ candidate)
{
    if (!candidate)
        return;

    // Equal minimum sizes count as beaten but not as beating, so of two equals the newcomer
    // replaces the old one.
    auto const beaten = [&](Candidate_ const& other) { return IsNoLarger(*candidate, *other); };
    auto const beats = [&](Candidate_ const& other) {
        return IsNoLarger(*other, *candidate) && !beaten(other);
    };
    if (std::any_of(mCandidates.begin(), mCandidates.end(), beats))
        return;
    mCandidates.erase(
        std::remove_if(mCandidates.begin(), mCandidates.end(), beaten), mCandidates.end());
    mCandidates.push_back(std::move(candidate));
}

void ArrangementSet::PrepareAll()
{
    for (Candidate_ const& candidate : mCandidates)
        candidate->Prepare();
}

ArrangementSet::Candidate_ ArrangementSet::Select(PointT<float> const& size) const
{
    Candidate_ best;
    for (Candidate_ const& candidate : mCandidates) {
        if (!best || IsBetter(*candidate, *best, size))
            best = candidate;
    }
    return best;
}

PointT<float> ArrangementSet::Arrange(RectT<float> const& rect) const
{
    Candidate_ const chosen = Select(rect.GetSize()); // held: placing it may rebuild the set
    return chosen ? chosen->Arrange(rect) : PointT<float>();
}

PointT<float> ArrangementSet::BestSize() const
{
    auto const best = std::min_element(
        mCandidates.begin(), mCandidates.end(), [](Candidate_ const& a, Candidate_ const& b) {
            return GetGoldenDistance(*a) < GetGoldenDistance(*b);
        });
    if (best == mCandidates.end())
        return {};
    return {(*best)->MinWidth(), (*best)->MinHeight()};
}

} // namespace zylui::arrange
