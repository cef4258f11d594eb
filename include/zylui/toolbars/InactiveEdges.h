#pragma once

#include "zylui/Types.h"

namespace zylui::controls {

// Bands along the edges of a tool that take no presses, since something else lies there
struct InactiveEdges {
    float top = 0;
    float bottom = 0;
    float left = 0;
    float right = 0;

    bool IsAny() const { return top > 0 || bottom > 0 || left > 0 || right > 0; }
    RectT<float> GetInner(RectT<float> rect) const
    {
        return rect.InsetByEdges(left, top, right, bottom);
    }

    friend bool operator==(InactiveEdges const& a, InactiveEdges const& b)
    {
        return a.top == b.top && a.bottom == b.bottom && a.left == b.left && a.right == b.right;
    }
    friend bool operator!=(InactiveEdges const& a, InactiveEdges const& b) { return !(a == b); }
};

} // namespace zylui::controls
