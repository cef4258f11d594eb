#pragma once

#include "zylui/layout/LineGroup.h"

#include <boost/shared_ptr.hpp>

namespace zylui::arrange {

// A group whose type can change. It does not arrange anything itself: the group that it hosts does,
// and asks it for all it has to know.
class ZYLUI_API DynamicGroup : private boost::noncopyable {
public:
    DynamicGroup(IArrangeable* parent, GroupArrangementType type);
    virtual ~DynamicGroup() { LeaveHostedGroup_(); }

    // The children in their order, until the visitor answers false
    virtual bool VisitChildren(boost::function<bool(IArrangeable const&)> visitor) const = 0;
    virtual bool VisitChildren(boost::function<bool(IArrangeable&)> visitor) = 0;

    virtual float HorizontalSpacing() const { return 0; }
    virtual float VerticalSpacing() const { return 0; }
    virtual AlignmentHorizontal HorizontalAlignment() { return kAlignmentLeft; }
    virtual AlignmentVertical VerticalAlignment() { return kAlignmentTop; }
    virtual float LeftMargin() const { return 0; }
    virtual float RightMargin() const { return 0; }
    virtual float TopMargin() const { return 0; }
    virtual float BottomMargin() const { return 0; }
    virtual ISeparator* BuildSeparator() { return nullptr; }
    virtual void ClearSeparators() { }
    virtual void Position(PointT<float> const&) { }
    virtual void SetDimensions(PointT<float> const&) { }

    GroupArrangementType ArrangementType() const { return mType; }
    // Without a parent the group keeps its own. A new type switches arranging on.
    void SetArrangementType(GroupArrangementType type, IArrangeable* parent);

    void Invalidate() { GetHostedGroup_()->Invalidate(); }
    void InvalidateAll() { GetHostedGroup_()->InvalidateAll(); }
    void Rearrange() { GetHostedGroup_()->Rearrange(); }
    PointT<float> BestSize() { return GetHostedGroup_()->BestSize(); }
    void EnableArrangement(bool enable) { GetHostedGroup_()->EnableArrangement(enable); }
    bool ArrangementEnabled() const { return mHostedGroup->ArrangementEnabled(); }

protected:
    // Where it is arranged without a parent: in the same rect as last time, or one of its own
    virtual RectT<float> Room_(RectT<float> const& last) const { return last; }

    virtual void BeginPlacing_(PointT<float> const& /*topLeft*/) { } // after Position()

    void MarkOutdated_(); // without arranging anything yet

    // For destructors, after which there are no children to ask for.
    void LeaveHostedGroup_();

    // Held by whoever calls it, since what is placed may change the type.
    boost::shared_ptr<impl::AbstractArrangeableGroup> GetHostedGroup_() const
    {
        return mHostedGroup;
    }

private:
    class HostedGroup;

    boost::shared_ptr<impl::AbstractArrangeableGroup> mHostedGroup;
    GroupArrangementType mType;
};

// A group that keeps its properties.
template <class Base> class DefaultGroup : public Base {
public:
    explicit DefaultGroup(IArrangeable* parent = nullptr)
        : Base(parent, GroupArrangementType::AutoLayout)
    {
    }

    float LeftMargin() const override { return mLeftMargin; }
    float RightMargin() const override { return mRightMargin; }
    float TopMargin() const override { return mTopMargin; }
    float BottomMargin() const override { return mBottomMargin; }
    float HorizontalSpacing() const override { return mHorizontalSpacing; }
    float VerticalSpacing() const override { return mVerticalSpacing; }
    AlignmentHorizontal HorizontalAlignment() override { return mHorizontalAlignment; }
    AlignmentVertical VerticalAlignment() override { return mVerticalAlignment; }

    void SetLeftMargin(float margin) { Set_(mLeftMargin, margin); }
    void SetRightMargin(float margin) { Set_(mRightMargin, margin); }
    void SetTopMargin(float margin) { Set_(mTopMargin, margin); }
    void SetBottomMargin(float margin) { Set_(mBottomMargin, margin); }
    void SetHorizontalSpacing(float spacing) { Set_(mHorizontalSpacing, spacing); }
    void SetVerticalSpacing(float spacing) { Set_(mVerticalSpacing, spacing); }
    void SetHorizontalAlignment(AlignmentHorizontal value) { Set_(mHorizontalAlignment, value); }
    void SetVerticalAlignment(AlignmentVertical value) { Set_(mVerticalAlignment, value); }

private:
    template <class Value> void Set_(Value& property, Value value)
    {
        if (std::exchange(property, value) != value)
            this->Invalidate();
    }

    float mLeftMargin = 0;
    float mRightMargin = 0;
    float mTopMargin = 0;
    float mBottomMargin = 0;
    float mHorizontalSpacing = 0;
    float mVerticalSpacing = 0;
    AlignmentHorizontal mHorizontalAlignment = kAlignmentLeft;
    AlignmentVertical mVerticalAlignment = kAlignmentTop;
};

} // namespace zylui::arrange
