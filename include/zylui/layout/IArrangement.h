#pragma once

#include "zylcore/objects/RefCountedObject.h"
#include "zylui/Export.h"
#include "zylui/Types.h"

namespace zylui::arrange::impl {

// One way to arrange an item: what it needs, how it grows, what it costs at a given size. All
// lengths include the item's margins.
class ZYLUI_API IArrangement : public zylcore::utility::RefCountedObject {
public:
    // Places the item into the rect and answers the size that it uses there, without its margins.
    virtual PointT<float> Arrange(RectT<float> const& rect) = 0;

    virtual bool HorizontallyExpandable() = 0;
    virtual bool VerticallyExpandable() = 0;
    virtual float MinWidth() = 0;
    virtual float MinHeight() = 0;
    virtual float PreferredWidth() = 0;
    virtual float PreferredHeight() = 0;
    virtual float ExpandedWidth(float offered) = 0;
    virtual float ExpandedHeight(float offered) = 0;

    virtual float OverflowArea(PointT<float> const& size); // the cost where it does not fit
    virtual float UnusedArea(PointT<float> const& size); // the cost where it does

    virtual void Prepare() { } // once, after it was added to a set
    virtual bool IsOutermost() { return true; } // it arranges its whole group
    virtual PointT<float> Margins_() const { return {}; } // left and right, top and bottom
};

// One that was measured when it was made.
class ZYLUI_API MeasuredArrangement : public IArrangement {
public:
    bool HorizontallyExpandable() override { return mHorizontallyExpandable; }
    bool VerticallyExpandable() override { return mVerticallyExpandable; }
    float MinWidth() override { return mMinSize.x; }
    float MinHeight() override { return mMinSize.y; }
    float PreferredWidth() override { return mPreferredSize.x; }
    float PreferredHeight() override { return mPreferredSize.y; }
    PointT<float> Margins_() const override { return mMargins; }

protected:
    bool mHorizontallyExpandable = false;
    bool mVerticallyExpandable = false;
    PointT<float> mTopLeft; // the margins there
    PointT<float> mMargins;
    PointT<float> mMinSize;
    PointT<float> mPreferredSize;
};

} // namespace zylui::arrange::impl
