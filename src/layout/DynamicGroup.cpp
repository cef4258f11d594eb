/*
 * Lets a group change its arrangement type while it is in use. The work is done by an inner line
 * group made for one type, which asks its host for children, spacing, alignment, margins and
 * separators. A change of type makes a new inner group, hands the state of the old one over and
 * cuts the old one off from the host, after which it answers with neutral values.
 */
#include "zylui/layout/DynamicGroup.h"

#include <boost/make_shared.hpp>

namespace zylui::arrange {

// May outlive its host, for an enclosing arrangement holds it too, and lose it whenever it asks it
// for something. Then it is empty.
class DynamicGroup::HostedGroup : public impl::LineGroup {
public:
    HostedGroup(DynamicGroup* host, IArrangeable* parent, GroupArrangementType type)
        : IArrangeable(parent)
        , LineGroup(parent, type)
        , mHost(host)
    {
    }

    // What it may be placing just now is out of date.
    void ForgetHost()
    {
        mHost = nullptr;
        ForgetSeparators_();
    }
    using IArrangeable::InheritFrom_;
    using IArrangeable::MarkOutdated_;

    bool VisitChildren(boost::function<bool(IArrangeable const&)> visitor) const override
    {
        // True means that no visitor stopped the walk, so a group without a host does not count as
        // leaving a child out.
        return !mHost || std::as_const(*mHost).VisitChildren(visitor);
    }
    bool VisitChildren(boost::function<bool(IArrangeable&)> visitor) override
    {
        return !mHost || mHost->VisitChildren(visitor);
    }
    float HorizontalSpacing() const override { return mHost ? mHost->HorizontalSpacing() : 0; }
    float VerticalSpacing() const override { return mHost ? mHost->VerticalSpacing() : 0; }
    AlignmentHorizontal HorizontalAlignment() const override
    {
        return mHost ? mHost->HorizontalAlignment() : kAlignmentLeft;
    }
    AlignmentVertical VerticalAlignment() const override
    {
        return mHost ? mHost->VerticalAlignment() : kAlignmentTop;
    }
    float LeftMargin() const override { return mHost ? mHost->LeftMargin() : 0; }
    float RightMargin() const override { return mHost ? mHost->RightMargin() : 0; }
    float TopMargin() const override { return mHost ? mHost->TopMargin() : 0; }
    float BottomMargin() const override { return mHost ? mHost->BottomMargin() : 0; }
    ISeparator* BuildSeparator() override { return mHost ? mHost->BuildSeparator() : nullptr; }
    void ClearSeparators() override
    {
        if (mHost)
            mHost->ClearSeparators();
    }
    void Position(PointT<float> const& topLeft) override
    {
        if (!mHost)
            return;
        // Position may lead to a change of type, which drops the host's reference to this very
        // object, or may release the host. Both are held until the end, because mHost is read
        // again after the call.
        auto const keepAlive = mHost->GetHostedGroup_();
        auto const keepHost = HoldHost();
        mHost->Position(topLeft);
        if (mHost)
            mHost->BeginPlacing_(topLeft);
    }
    void SetDimensions(PointT<float> const& size) override
    {
        auto const keepHost = HoldHost();
        if (mHost)
            mHost->SetDimensions(size);
    }

private:
    // It may be a view that leaves its panel when it hears its place.
    boost::intrusive_ptr<zylcore::utility::RefCountedObject> HoldHost() const
    {
        using zylcore::utility::RefCountedObject;
        // The cast gives null for a host that is not reference counted; such a host is not held
        // here.
        return zylcore::utility::HoldIfCounted(dynamic_cast<RefCountedObject*>(mHost));
    }

    RectT<float> Room_() const override
    {
        return mHost ? mHost->Room_(LineGroup::Room_()) : RectT<float>();
    }

    DynamicGroup* mHost;
};

DynamicGroup::DynamicGroup(IArrangeable* parent, GroupArrangementType type)
    : mHostedGroup(boost::make_shared<HostedGroup>(this, parent, type))
    , mType(type)
{
}

void DynamicGroup::MarkOutdated_()
{
    // The cast holds because the constructor and SetArrangementType put nothing but a HostedGroup
    // into mHostedGroup.
    static_cast<HostedGroup&>(*mHostedGroup).MarkOutdated_();
}

void DynamicGroup::LeaveHostedGroup_()
{
    static_cast<HostedGroup&>(*mHostedGroup).ForgetHost();
}

void DynamicGroup::SetArrangementType(GroupArrangementType type, IArrangeable* parent)
{
    // An unknown type is still stored in mType, but the present group stays in place.
    if (std::exchange(mType, type) == type || !impl::LineGroup::IsKnownType(type))
        return;

    auto const group =
        boost::make_shared<HostedGroup>(this, parent ? parent : mHostedGroup->Parent(), type);
    // The order matters. The new group takes over state, children and a running pass first;
    // LeaveHostedGroup_ reaches the old group through mHostedGroup, so it has to come before the
    // assignment. Invalidate comes last, since it may place everything at once and needs the new
    // group installed.
    group->InheritFrom_(mHostedGroup);
    ClearSeparators(); // it builds its own
    LeaveHostedGroup_();
    mHostedGroup = group;
    group->Invalidate();
}

} // namespace zylui::arrange
