#pragma once

#include "zylui/Types.h"

namespace zylui::arrange {

// What stands between two neighbours in a group.
class ISeparator {
public:
    // A horizontal one lies in the gap between two things that are stacked.
    virtual void Place(bool horizontal, RectT<float> const& gap) = 0;
    virtual ~ISeparator() = default;
};

} // namespace zylui::arrange
