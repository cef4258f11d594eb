#pragma once

#include "zylui/layout/AbstractArrangeableGroup.h"

namespace zylui::arrange::impl {

// Children in a line, in which room to spare goes to those that can grow. The outermost one of a
// group keeps its margins free and tells it where it lies.
class ZYLUI_API GroupArrangement : public MeasuredArrangement {
public:
    float ExpandedWidth(float offered) override { return Expanded_(offered, mRow); }
    float ExpandedHeight(float offered) override { return Expanded_(offered, !mRow); }
    PointT<float> Arrange(RectT<float> const& rect) override;
    float OverflowArea(PointT<float> const& size) override;
    float UnusedArea(PointT<float> const& size) override;
    void Prepare() override;
    bool IsOutermost() override { return mOutermost; }

    // When it is prepared; the children are by then. They set the preferred size.
    virtual void ComputePreferredWidth();
    virtual void ComputePreferredHeight();

protected:
    GroupArrangement(AbstractArrangeableGroup& group,
        AbstractArrangeableGroup::Combination const& children,
        AbstractArrangeableGroup::Separators_ const& separators, bool outermost, bool row);

private:
    struct ChildCell {
        PointT<float> size;
        bool growable = false;
    };

    // A length along the line and one across it, as a size, and back
    PointT<float> MakeSize_(float along, float across) const;
    float Along_(PointT<float> const& size) const { return mRow ? size.x : size.y; }
    float Across_(PointT<float> const& size) const { return mRow ? size.y : size.x; }
    float& Along_(PointT<float>& size) const { return mRow ? size.x : size.y; }
    float SpacingBefore_(std::size_t child) const { return child == 0 ? 0 : mSpacing; }
    float TotalSpacing_() const;
    float GetPreferredLength_(bool width) const;

    float Expanded_(float offered, bool along);
    void ReadSpaces_(AbstractArrangeableGroup const& group);
    void Distribute(PointT<float> const& inner);
    void ShareOut_(float spare);

    bool mRow;
    bool mOutermost;
    bool mPrepared = false;
    float mSpacing = 0;
    AbstractArrangeableGroup::Combination mChildren;
    AbstractArrangeableGroup::Separators_ mSeparators;
    boost::intrusive_ptr<AbstractArrangeableGroup::Build_> mBuild;

    std::vector<ChildCell> mCells; // the last distribution
    PointT<float> mDistributedSize;
    PointT<float> mDistributedFor;
};

class ZYLUI_API RowArrangement : public GroupArrangement {
public:
    RowArrangement(AbstractArrangeableGroup& group,
        AbstractArrangeableGroup::Combination const& children,
        AbstractArrangeableGroup::Separators_ const& separators, bool outermost)
        : GroupArrangement(group, children, separators, outermost, /*row=*/true)
    {
    }
};

class ZYLUI_API ColumnArrangement : public GroupArrangement {
public:
    ColumnArrangement(AbstractArrangeableGroup& group,
        AbstractArrangeableGroup::Combination const& children,
        AbstractArrangeableGroup::Separators_ const& separators, bool outermost)
        : GroupArrangement(group, children, separators, outermost, /*row=*/false)
    {
    }
};

} // namespace zylui::arrange::impl
