/*
 * Lays out children in one line, a row or a column, and rates how well that line suits a room. The
 * constructor adds up minimum sizes, Prepare gathers the preferred ones, and Distribute gives each
 * child a cell for a certain inner size. UnusedArea and Arrange both build on those cells, so a
 * line that was rated for a room can be placed in it without sharing it out again. Lengths are
 * handled as along and across the line, which lets the same code serve both directions.
 */
#include "zylui/layout/GroupArrangement.h"

#include "zylui/layout/ISeparator.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace zylui::arrange::impl {
namespace {

constexpr float kTolerance = 0.0001f;

bool IsNear(float a, float b)
{
    return std::abs(a - b) < kTolerance;
}

float GetMin(IArrangement& child, bool width)
{
    return width ? child.MinWidth() : child.MinHeight();
}

float GetPreferred(IArrangement& child, bool width)
{
    return width ? child.PreferredWidth() : child.PreferredHeight();
}

float GetExpanded(IArrangement& child, float offered, bool width)
{
    return width ? child.ExpandedWidth(offered) : child.ExpandedHeight(offered);
}

// Alignments of both axes have the same numbers.
float GetAlignmentOffset(int alignment, float room)
{
    return alignment == kAlignmentHorizontalCenter ? room / 2
        : alignment == kAlignmentRight             ? room
                                                   : 0;
}

// The room is what the content leaves over. It is negative when the content is larger, and a
// centred one then sticks out on both sides.
PointT<float> Align(AbstractArrangeableGroup const& group, PointT<float> const& room)
{
    return {GetAlignmentOffset(group.HorizontalAlignment(), room.x),
        GetAlignmentOffset(group.VerticalAlignment(), room.y)};
}

} // namespace

GroupArrangement::GroupArrangement(AbstractArrangeableGroup& group,
    AbstractArrangeableGroup::Combination const& children,
    AbstractArrangeableGroup::Separators_ const& separators, bool outermost, bool row)
    : mRow(row)
    , mOutermost(outermost)
    , mChildren(children)
    , mSeparators(separators)
    , mBuild(group.GetBuild_())
{
    // The spacing must be known before TotalSpacing_ is used. A row of 30 by 10 and 20 by 15 with
    // a spacing of 5 gets a minimum of 55 by 15, plus margins.
    ReadSpaces_(group);
    float along = TotalSpacing_();
    float across = 0;
    for (auto const& child : mChildren) {
        along += GetMin(*child, mRow);
        across = std::max(across, GetMin(*child, !mRow));
    }
    mMinSize = MakeSize_(along, across) + mMargins;
}

void GroupArrangement::ReadSpaces_(AbstractArrangeableGroup const& group)
{
    float const spacing = mRow ? group.HorizontalSpacing() : group.VerticalSpacing();
    if (std::exchange(mSpacing, spacing) != spacing)
        mDistributedFor = {}; // with another one
    // Only the outermost line reads the group's margins; lines nested in it would otherwise add
    // them again.
    if (!mOutermost)
        return;
    mTopLeft = {group.LeftMargin(), group.TopMargin()};
    mMargins = mTopLeft + PointT<float>(group.RightMargin(), group.BottomMargin());
}

PointT<float> GroupArrangement::MakeSize_(float along, float across) const
{
    return mRow ? PointT<float>(along, across) : PointT<float>(across, along);
}

float GroupArrangement::TotalSpacing_() const
{
    return mChildren.empty() ? 0 : mSpacing * static_cast<float>(mChildren.size() - 1);
}

// Combinations share their children, so most are prepared already.
void GroupArrangement::Prepare()
{
    if (std::exchange(mPrepared, true))
        return;

    // Children go first, because the expandable flags and preferred sizes below are read from
    // them. The line can expand in a direction as soon as one child can.
    for (auto const& child : mChildren) {
        child->Prepare();
        mHorizontallyExpandable |= child->HorizontallyExpandable();
        mVerticallyExpandable |= child->VerticallyExpandable();
    }
    ComputePreferredWidth();
    ComputePreferredHeight();
    // Distribute writes to these cells by index, which is why it calls Prepare before anything
    // else.
    mCells.resize(mChildren.size());
}

void GroupArrangement::ComputePreferredWidth()
{
    mPreferredSize.x = GetPreferredLength_(/*width=*/true) + mMargins.x;
}

void GroupArrangement::ComputePreferredHeight()
{
    mPreferredSize.y = GetPreferredLength_(/*width=*/false) + mMargins.y;
}

// Lengths add up, with spacing, if the wanted direction is that of the line; otherwise the largest
// child decides.
float GroupArrangement::GetPreferredLength_(bool width) const
{
    bool const along = width == mRow;
    float length = along ? TotalSpacing_() : 0;
    for (auto const& child : mChildren) {
        float const own = GetPreferred(*child, width);
        length = along ? length + own : std::max(length, own);
    }
    return length;
}

// Along the line each child is offered what the ones before it left. Spacing comes on top and the
// sum is cut to what is available: if 100 are offered without margins and two children take 40 and
// 60, a spacing of 10 makes 110, and the answer is 100.
float GroupArrangement::Expanded_(float offered, bool along)
{
    bool const width = along == mRow;
    float const margins = width ? mMargins.x : mMargins.y;
    float const available = offered - margins;
    float used = 0;
    for (auto const& child : mChildren) {
        if (used >= available)
            break;
        if (along)
            used += GetExpanded(*child, available - used, width);
        else
            used = std::max(used, GetExpanded(*child, available, width));
    }
    return (along ? std::min(used + TotalSpacing_(), available) : used) + margins;
}

// Adds up what sticks out child by child. With an inner room of 50 by 20, no spacing and a row of
// 30 by 10 and 40 by 25, the second child has 20 of its 40 left: 20 * 25 for its length and 5 * 40
// for its height make 700.
float GroupArrangement::OverflowArea(PointT<float> const& size)
{
    PointT<float> const inner = size - mMargins;
    float area = 0;
    float end = 0;
    for (std::size_t i = 0; i < mChildren.size(); ++i) {
        float const along = GetMin(*mChildren[i], mRow);
        float const across = GetMin(*mChildren[i], !mRow);
        if (end + along > Along_(inner))
            area += (along - std::max(Along_(inner) - end, 0.0f)) * across;
        area += std::max(across - Across_(inner), 0.0f) * along;
        end += along + SpacingBefore_(i);
    }
    return area;
}

float GroupArrangement::UnusedArea(PointT<float> const& size)
{
    PointT<float> const inner = size - mMargins;
    // Fills mCells for this room; the lengths read below are stale without it.
    Distribute(inner);
    float area = mMargins.x * size.y + mMargins.y * size.x;
    float used = 0;
    for (std::size_t i = 0; i < mChildren.size(); ++i) {
        float const along = Along_(mCells[i].size);
        // Each child is rated in a cell as deep as the whole line, so room beside a shallow child
        // counts as unused too.
        area += mChildren[i]->UnusedArea(MakeSize_(along, Across_(inner)))
            + SpacingBefore_(i) * Across_(inner);
        used += along + SpacingBefore_(i);
    }
    return area + (Along_(inner) - used) * Across_(inner);
}

void GroupArrangement::Distribute(PointT<float> const& inner)
{
    Prepare();
    // The same room is often asked for twice, first to rate the line and then to place it.
    // ReadSpaces_ resets mDistributedFor when the spacing changes, as the cells depend on that
    // too.
    if (IsNear(inner.x, mDistributedFor.x) && IsNear(inner.y, mDistributedFor.y))
        return;
    mDistributedFor = inner;

    // Negative if the preferred lengths need more than there is; the cells then have to shrink.
    float spare = Along_(inner) - TotalSpacing_();
    float across = 0;
    for (std::size_t i = 0; i < mChildren.size(); ++i) {
        IArrangement& child = *mChildren[i];
        ChildCell& cell = mCells[i];
        cell.size = MakeSize_(
            GetPreferred(child, mRow), GetExpanded(child, Across_(inner), /*width=*/!mRow));
        cell.growable = mRow ? child.HorizontallyExpandable() : child.VerticallyExpandable();
        spare -= Along_(cell.size);
        across = std::max(across, Across_(cell.size));
    }
    ShareOut_(spare);

    float along = TotalSpacing_();
    for (ChildCell const& cell : mCells)
        along += Along_(cell.size);
    mDistributedSize = MakeSize_(along, across);
}

// Each cell that can grow, or shrink, takes its part in proportion to its length. One that comes to
// its limit leaves the rest to the others, so there is another round for them.
void GroupArrangement::ShareOut_(float spare)
{
    // Cells of 20 and 60 with 40 to spare want 30 and 90. If the second stops at 70, 20 are left
    // and the first gets them in the next round, ending at 50. A further round needs a cell that
    // has just reached its limit and dropped out, so the loop ends.
    for (bool again = true; again && std::abs(spare) >= kTolerance;) {
        again = false;
        float base = 0; // the length of those who have yet to take their part
        for (ChildCell const& cell : mCells)
            base += cell.growable ? Along_(cell.size) : 0;

        for (std::size_t i = 0; i < mCells.size(); ++i) {
            ChildCell& cell = mCells[i];
            float& length = Along_(cell.size);
            // A cell without length has no share in proportion to it, and a base of zero must not
            // be divided by.
            if (!cell.growable || length <= 0 || base <= 0)
                continue;
            float const before = length;
            float const wanted = before + spare * (before / base);
            length =
                std::max(GetExpanded(*mChildren[i], wanted, mRow), GetMin(*mChildren[i], mRow));
            if (!IsNear(length, wanted)) {
                cell.growable = false;
                again = true;
            }
            // Taking off what was really used, and the length it was based on, keeps the shares
            // right for the cells that follow.
            spare -= length - before;
            base -= before;
        }
    }
}

PointT<float> GroupArrangement::Arrange(RectT<float> const& rect)
{
    // Whatever is placed may rebuild or destroy the group: then this arrangement is out of date.
    boost::intrusive_ptr<AbstractArrangeableGroup::Build_> const build = mBuild;
    if (!build->group)
        return {};

    ReadSpaces_(*build->group); // which may depend on the room that there is
    PointT<float> const inner = rect.GetSize() - mMargins;
    Distribute(inner);
    PointT<float> const origin = rect.GetOrigin() + mTopLeft;
    PointT<float> const content = origin + Align(*build->group, inner - mDistributedSize);
    // The group hears where its content begins before any child is placed, and its size only after
    // the last one.
    if (mOutermost)
        build->group->Position(content);

    float end = Along_(content);
    float widest = 0; // across the line
    PointT<float> previous; // the last child's place and room across the line
    for (std::size_t i = 0; i < mChildren.size(); ++i) {
        if (!build->group)
            return {};
        IArrangement& child = *mChildren[i];
        PointT<float> const cell = mCells[i].size;
        // Each child is aligned across the line by its own cell, not by the widest.
        float const side = Across_(origin + Align(*build->group, inner - cell));
        float const gap = SpacingBefore_(i);
        end += gap;
        // What the child really used counts, not its cell: one that turns out larger pushes the
        // following ones along.
        PointT<float> const used = child.Arrange({MakeSize_(end, side), cell}) + child.Margins_();
        if (!build->group)
            return {};

        // The separator runs along the shorter neighbour.
        if (i > 0 && i <= mSeparators.size() && mSeparators[i - 1]) {
            // If the previous child is 20 across and this one 30, the separator starts at the side
            // of the previous one and is 20 long.
            bool const alongPrevious = Across_(used) > previous.y;
            mSeparators[i - 1]->Place(/*horizontal=*/!mRow,
                {MakeSize_(end - gap, alongPrevious ? previous.x : side),
                    MakeSize_(gap, std::min(Across_(used), previous.y))});
        }
        end += Along_(used);
        widest = std::max(widest, Across_(used));
        previous = {side, Across_(used)};
    }

    // At least the inner room, even if the children fill less of it, and more if they ran over.
    PointT<float> const size =
        MakeSize_(std::max(end - Along_(origin), Along_(inner)), std::max(widest, Across_(inner)));
    // Measured from where the content begins, to match the point passed to Position. The group may
    // have gone while the last child was placed, hence the second look.
    if (mOutermost && build->group)
        build->group->SetDimensions(size - (content - origin));
    return size;
}

} // namespace zylui::arrange::impl
