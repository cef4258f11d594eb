#pragma once

#include "zylui/layout/LayoutAlgorithms.h"
#include "zylui/layout/SmartLayout.h"

namespace zylui::layout {

// A part of its own beside the decorated layout
class ZYLUI_API StrategicLayoutDecorator : public LayoutDecorator {
public:
    StrategicLayoutDecorator(PointT<float> const& ownSize,
        boost::intrusive_ptr<SmartLayout> decorated,
        boost::intrusive_ptr<LayoutPlacementAlgorithm> placement,
        boost::intrusive_ptr<ExtraSpaceAlgorithm> extraSpace);

    void SetLocation(RectT<float> const& bounds) override;
    PointT<float> GetInitialSize() override;

    virtual boost::intrusive_ptr<LayoutPlacementAlgorithm> GetLayoutPlacementAlgorithm()
    {
        return mPlacement;
    }
    virtual void SetLayoutPlacementAlgorithm(
        boost::intrusive_ptr<LayoutPlacementAlgorithm> placement);
    virtual boost::intrusive_ptr<ExtraSpaceAlgorithm> GetExtraSpaceAlgorithm()
    {
        return mExtraSpace;
    }
    virtual void SetExtraSpaceAlgorithm(boost::intrusive_ptr<ExtraSpaceAlgorithm> extraSpace);

private:
    boost::intrusive_ptr<LayoutPlacementAlgorithm> mPlacement;
    boost::intrusive_ptr<ExtraSpaceAlgorithm> mExtraSpace;
};

// A gap. One that keeps extra space grows with the room, else the decorated layout does.
template <LayoutSide kSide> class SpacerT : public StrategicLayoutDecorator {
public:
    SpacerT(boost::intrusive_ptr<SmartLayout> decorated, float gap, bool keep)
        : StrategicLayoutDecorator(MakeSize(kSide, gap), std::move(decorated),
            LayoutPlacementT<kSide>::GetSharedPtr(),
            keep ? ExtraSpace_Keep::GetSharedPtr() : ExtraSpace_Pass::GetSharedPtr())
    {
    }
};

using SpacerOnTheLeft = SpacerT<LayoutSide::kLeft>;
using SpacerOnTheRight = SpacerT<LayoutSide::kRight>;
using SpacerOnTheTop = SpacerT<LayoutSide::kAbove>;
using SpacerOnTheBottom = SpacerT<LayoutSide::kBelow>;

class ZYLUI_API SpacerOnAllSides : public SpacerOnTheLeft {
public:
    SpacerOnAllSides(boost::intrusive_ptr<SmartLayout> decorated, float gap);
};

// Two layouts side by side
class ZYLUI_API LayoutJoiner : public StrategicLayoutDecorator {
public:
    LayoutJoiner(boost::intrusive_ptr<SmartLayout> first, boost::intrusive_ptr<SmartLayout> second,
        boost::intrusive_ptr<LayoutPlacementAlgorithm> placement,
        boost::intrusive_ptr<ExtraSpaceAlgorithm> extraSpace);

    // Goes by the size that the first layout wanted when the initial size was asked for.
    void SetLocation(RectT<float> const& bounds) override;
    PointT<float> GetInitialSize() override;

private:
    boost::intrusive_ptr<SmartLayout> mFirst;
};

} // namespace zylui::layout
