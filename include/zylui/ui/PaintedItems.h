#pragma once

#include "zylui/Export.h"
#include "zylui/Types.h"

namespace zylui::ui {

// A node that paints its items, rather than have a child for each. A press may end typing
// elsewhere, whose owner shows more items. Who pressed the empty space has pressed none of these.
class ZYLUI_API PaintedItems {
public:
    void PreparePress(PointT<float> const& position) { mIsPressedBeside = !HasItemAt(position); }

protected:
    ~PaintedItems() = default;

    bool IsPressedBeside() const { return mIsPressedBeside; } // when it is the target itself

private:
    virtual bool HasItemAt(PointT<float> const& position) = 0;

    bool mIsPressedBeside = false;
};

} // namespace zylui::ui
