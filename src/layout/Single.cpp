#include "zylui/layout/Single.h"

#include "zylui/layout/IArrangement.h"

namespace zylui::arrange {
namespace {

// What a single item answered when its set was built. Groups share it, and may still hold it when
// the item has died.
class SingleArrangement : public impl::MeasuredArrangement {
public:
    explicit SingleArrangement(Single& item)
        : mItem(&item)
    {
        mHorizontallyExpandable = item.HorizontallyExpandable();
        mVerticallyExpandable = item.VerticallyExpandable();
        mTopLeft = {item.LeftMargin(), item.TopMargin()};
        mMargins = mTopLeft + PointT<float>(item.RightMargin(), item.BottomMargin());
        mMinSize = PointT<float>(item.MinWidth(), item.MinHeight()) + mMargins;
        mPreferredSize = PointT<float>(item.PreferredWidth(), item.PreferredHeight()) + mMargins;
    }

    void ForgetItem() { mItem = nullptr; }

    PointT<float> Arrange(RectT<float> const& rect) override
    {
        if (!mItem)
            return {};
        return mItem->ArrangeSelf({rect.GetOrigin() + mTopLeft, rect.GetSize() - mMargins});
    }

    float ExpandedWidth(float offered) override
    {
        return mItem ? mItem->ExpandedWidth(offered - mMargins.x) + mMargins.x : mMinSize.x;
    }
    float ExpandedHeight(float offered) override
    {
        return mItem ? mItem->ExpandedHeight(offered - mMargins.y) + mMargins.y : mMinSize.y;
    }

private:
    Single* mItem;
};

} // namespace

Single::Single(IArrangeable* parent)
    : IArrangeable(parent)
{
}

void Single::ClearArrangements_()
{
    for (std::size_t i = 0; i < mArrangements.Size(); ++i) {
        if (auto* const own = dynamic_cast<SingleArrangement*>(mArrangements.At(i).get()))
            own->ForgetItem(); // a host may have added others
    }
    mArrangements.Clear();
}

void Single::RebuildSelf()
{
    ClearArrangements_();
    mArrangements.AddArrangement(new SingleArrangement(*this));
}

} // namespace zylui::arrange
