#pragma once

#include "zylui/layout/LayoutAlgorithms.h"
#include "zylui/layout/SmartLayout.h"

#include <boost/function.hpp>

namespace zylui::layout {

// Tells which rect it was given before it places its layout there.
class ZYLUI_API LayoutNotifier : public LayoutDecorator {
public:
    using Callback_ = boost::function<void(RectT<float> const& rect)>;

    LayoutNotifier(Callback_ callback, boost::intrusive_ptr<SmartLayout> decorated)
        : LayoutDecorator({0, 0}, std::move(decorated))
        , mCallback(std::move(callback))
    {
    }

    void SetLocation(RectT<float> const& rect) override;

private:
    Callback_ mCallback;
};

// Shares extra space evenly among the decorators that hold it, from the outermost inwards. Each of
// them is counted with AddRef() once, and the group's notifier goes around them all.
class ZYLUI_API SharedExtraSpace : public ExtraSpace_Pass {
public:
    void AddRef() { ++mParticipants; }
    boost::intrusive_ptr<LayoutDecorator> CreateNotifierLayout(); // begins each placing

protected:
    // The outer part takes its share of the gap, the other one the rest.
    void Share_(RectT<float>& first, RectT<float>& second, bool vertically);

private:
    ULong32 mParticipants = 0;
    ULong32 mAdjustments = 0; // since the placing began
};

class ZYLUI_API SharedExtraSpace_Horizontal : public SharedExtraSpace {
public:
    void AdjustRectsHorizontally(RectT<float>& first, RectT<float>& second) override
    {
        Share_(first, second, /*vertically=*/false);
    }
};

class ZYLUI_API SharedExtraSpace_Vertical : public SharedExtraSpace {
public:
    void AdjustRectsVertically(RectT<float>& first, RectT<float>& second) override
    {
        Share_(first, second, /*vertically=*/true);
    }
};

} // namespace zylui::layout
