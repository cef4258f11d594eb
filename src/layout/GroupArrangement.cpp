#include "zylui/layout/GroupArrangement.h"

#include "zylui/layout/ISeparator.h"

#include <algorithm>
#include <cmath>

namespace zylui::arrange::impl {
namespace {

constexpr float kTolerance = 0.0001f;

bool IsNear(float a, float b)
{
    return std::abs(a - b) < kTolerance;
}

float GetMin(IArrangement const& child, bool width)
{
    return width ? child.MinWidth() : child.MinHeight();
}

float GetPreferred(IArrangement const& child, bool width)
{
    return width ? child.PreferredWidth() : child.PreferredHeight();
}

float GetExpanded(IArrangement const& child, float offered, bool width)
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

PointT<float> Align(AbstractArrangeableGroup const& group, PointT<float> const& room)
{
    return {GetAlignmentOffset(group.HorizontalAlignment(), room.x),
        GetAlignmentOffset(group.VerticalAlignment(), room.y)};
}

} // namespace

GroupArrangement::GroupArrangement(AbstractArrangeableGroup& group,
    AbstractArrangeableGroup::Combination const& children,
    AbstractArrangeableGroup::Separators const& separators, bool outermost, bool row)
    : mRow(row)
    , mOutermost(outermost)
    , mSpacing(row ? group.HorizontalSpacing() : group.VerticalSpacing())
    , mChildren(children)
    , mSeparators(separators)
    , mBuild(group.GetBuild())
{
    if (outermost) {
        mTopLeft = {group.LeftMargin(), group.TopMargin()};
        mMargins = mTopLeft + PointT<float>(group.RightMargin(), group.BottomMargin());
    }
    float along = TotalSpacing();
    float across = 0;
    for (auto const& child : mChildren) {
        along += GetMin(*child, mRow);
        across = std::max(across, GetMin(*child, !mRow));
    }
    mMinSize = MakeSize(along, across) + mMargins;
}

PointT<float> GroupArrangement::MakeSize(float along, float across) const
{
    return mRow ? PointT<float>(along, across) : PointT<float>(across, along);
}

float GroupArrangement::TotalSpacing() const
{
    return mChildren.empty() ? 0 : mSpacing * static_cast<float>(mChildren.size() - 1);
}

// Combinations share their children, so most are prepared already.
void GroupArrangement::Prepare()
{
    if (std::exchange(mPrepared, true))
        return;

    float along = TotalSpacing();
    float across = 0;
    for (auto const& child : mChildren) {
        child->Prepare();
        along += GetPreferred(*child, mRow);
        across = std::max(across, GetPreferred(*child, !mRow));
        mHorizontallyExpandable |= child->HorizontallyExpandable();
        mVerticallyExpandable |= child->VerticallyExpandable();
    }
    mPreferredSize = MakeSize(along, across) + mMargins;
    mCells.resize(mChildren.size());
}

float GroupArrangement::Expanded(float offered, bool along) const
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
    return (along ? std::min(used + TotalSpacing(), available) : used) + margins;
}

float GroupArrangement::OverflowArea(PointT<float> const& size)
{
    PointT<float> const inner = size - mMargins;
    float area = 0;
    float end = 0;
    for (std::size_t i = 0; i < mChildren.size(); ++i) {
        float const along = GetMin(*mChildren[i], mRow);
        float const across = GetMin(*mChildren[i], !mRow);
        if (end + along > Along(inner))
            area += (along - std::max(Along(inner) - end, 0.0f)) * across;
        area += std::max(across - Across(inner), 0.0f) * along;
        end += along + SpacingBefore(i);
    }
    return area;
}

float GroupArrangement::UnusedArea(PointT<float> const& size)
{
    PointT<float> const inner = size - mMargins;
    Distribute(inner);
    float area = mMargins.x * size.y + mMargins.y * size.x;
    float used = 0;
    for (std::size_t i = 0; i < mChildren.size(); ++i) {
        float const along = Along(mCells[i].size);
        area += mChildren[i]->UnusedArea(MakeSize(along, Across(inner)))
            + SpacingBefore(i) * Across(inner);
        used += along + SpacingBefore(i);
    }
    return area + (Along(inner) - used) * Across(inner);
}

void GroupArrangement::Distribute(PointT<float> const& inner)
{
    Prepare();
    if (IsNear(inner.x, mDistributedFor.x) && IsNear(inner.y, mDistributedFor.y))
        return;
    mDistributedFor = inner;

    float spare = Along(inner) - TotalSpacing();
    float across = 0;
    for (std::size_t i = 0; i < mChildren.size(); ++i) {
        IArrangement const& child = *mChildren[i];
        ChildCell& cell = mCells[i];
        cell.size =
            MakeSize(GetPreferred(child, mRow), GetExpanded(child, Across(inner), /*width=*/!mRow));
        cell.growable = mRow ? child.HorizontallyExpandable() : child.VerticallyExpandable();
        spare -= Along(cell.size);
        across = std::max(across, Across(cell.size));
    }
    ShareOut(spare);

    float along = TotalSpacing();
    for (ChildCell const& cell : mCells)
        along += Along(cell.size);
    mDistributedSize = MakeSize(along, across);
}

// Each cell that can grow, or shrink, takes its part in proportion to its length. One that comes to
// its limit leaves the rest to the others, so there is another round for them.
void GroupArrangement::ShareOut(float spare)
{
    for (bool again = true; again && std::abs(spare) >= kTolerance;) {
        again = false;
        float base = 0; // the length of those who have yet to take their part
        for (ChildCell const& cell : mCells)
            base += cell.growable ? Along(cell.size) : 0;

        for (std::size_t i = 0; i < mCells.size(); ++i) {
            ChildCell& cell = mCells[i];
            float& length = Along(cell.size);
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
            spare -= length - before;
            base -= before;
        }
    }
}

PointT<float> GroupArrangement::Arrange(RectT<float> const& rect)
{
    // Whatever is placed may rebuild or destroy the group: then this arrangement is out of date.
    boost::intrusive_ptr<AbstractArrangeableGroup::Build> const build = mBuild;
    if (!build->group)
        return {};

    PointT<float> const inner = rect.GetSize() - mMargins;
    Distribute(inner);
    PointT<float> const origin = rect.GetOrigin() + mTopLeft;
    PointT<float> const content = origin + Align(*build->group, inner - mDistributedSize);
    if (mOutermost)
        build->group->Position(content);

    float end = Along(content);
    float widest = 0; // across the line
    PointT<float> previous; // the last child's place and room across the line
    for (std::size_t i = 0; i < mChildren.size(); ++i) {
        if (!build->group)
            return {};
        IArrangement& child = *mChildren[i];
        PointT<float> const cell = mCells[i].size;
        float const side = Across(origin + Align(*build->group, inner - cell));
        float const gap = SpacingBefore(i);
        end += gap;
        PointT<float> const used = child.Arrange({MakeSize(end, side), cell}) + child.Margins();
        if (!build->group)
            return {};

        // The separator runs along the shorter neighbour.
        if (i > 0 && i <= mSeparators.size() && mSeparators[i - 1]) {
            bool const alongPrevious = Across(used) > previous.y;
            mSeparators[i - 1]->Place(/*horizontal=*/!mRow,
                {MakeSize(end - gap, alongPrevious ? previous.x : side),
                    MakeSize(gap, std::min(Across(used), previous.y))});
        }
        end += Along(used);
        widest = std::max(widest, Across(used));
        previous = {side, Across(used)};
    }

    PointT<float> const size =
        MakeSize(std::max(end - Along(origin), Along(inner)), std::max(widest, Across(inner)));
    if (mOutermost && build->group)
        build->group->SetDimensions(size - (content - origin));
    return size;
}

} // namespace zylui::arrange::impl
