#include "zylui/layout/DynamicGroup.h"

#include <boost/make_shared.hpp>

namespace zylui::arrange {

// May outlive its host, for an enclosing arrangement holds it too. Then it is empty, and asked for
// nothing but its children, its room and to show nothing.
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
        ForgetSeparators();
    }
    using IArrangeable::MarkOutdated;
    using IArrangeable::TakeOverFrom;

    bool VisitChildren(boost::function<bool(IArrangeable const&)> visitor) const override
    {
        return !mHost || std::as_const(*mHost).VisitChildren(visitor);
    }
    bool VisitChildren(boost::function<bool(IArrangeable&)> visitor) override
    {
        return !mHost || mHost->VisitChildren(visitor);
    }
    float HorizontalSpacing() const override { return mHost->HorizontalSpacing(); }
    float VerticalSpacing() const override { return mHost->VerticalSpacing(); }
    AlignmentHorizontal HorizontalAlignment() const override
    {
        return mHost->HorizontalAlignment();
    }
    AlignmentVertical VerticalAlignment() const override { return mHost->VerticalAlignment(); }
    float LeftMargin() const override { return mHost->LeftMargin(); }
    float RightMargin() const override { return mHost->RightMargin(); }
    float TopMargin() const override { return mHost->TopMargin(); }
    float BottomMargin() const override { return mHost->BottomMargin(); }
    ISeparator* BuildSeparator() override { return mHost->BuildSeparator(); }
    void ClearSeparators() override { mHost->ClearSeparators(); }
    void Position(PointT<float> const& topLeft) override { mHost->Position(topLeft); }
    void SetDimensions(PointT<float> const& size) override
    {
        if (mHost)
            mHost->SetDimensions(size);
    }

private:
    RectT<float> Room() const override
    {
        return mHost ? mHost->Room(LineGroup::Room()) : RectT<float>();
    }

    DynamicGroup* mHost;
};

DynamicGroup::DynamicGroup(IArrangeable* parent, GroupArrangementType type)
    : mHostedGroup(boost::make_shared<HostedGroup>(this, parent, type))
    , mType(type)
{
}

void DynamicGroup::MarkOutdated()
{
    static_cast<HostedGroup&>(*mHostedGroup).MarkOutdated();
}

void DynamicGroup::LeaveHostedGroup()
{
    static_cast<HostedGroup&>(*mHostedGroup).ForgetHost();
}

void DynamicGroup::SetArrangementType(GroupArrangementType type, IArrangeable* parent)
{
    if (std::exchange(mType, type) == type || !impl::LineGroup::IsKnownType(type))
        return;

    auto const group =
        boost::make_shared<HostedGroup>(this, parent ? parent : mHostedGroup->Parent(), type);
    group->TakeOverFrom(*mHostedGroup);
    ClearSeparators(); // it builds its own
    LeaveHostedGroup();
    mHostedGroup = group;
    group->Invalidate();
}

} // namespace zylui::arrange
