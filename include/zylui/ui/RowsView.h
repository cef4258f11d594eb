#pragma once

#include "zylui/Export.h"
#include "zylui/Types.h"

#include <optional>

namespace zylui::ui {

// A list or tree, whose owner may make all rows anew while people press one.
class ZYLUI_API RowsView {
public:
    // Before anybody hears of the press. False where no row is.
    virtual bool KnowPressedRow(PointT<float> const& point) = 0;
    virtual bool HasPressedRowGone() const = 0; // though it may have come again since
    // How far it has gone since then, or since the last answer. None when it is no longer there.
    virtual std::optional<PointT<float>> FollowPressedRow(bool bringsIntoView) = 0;

protected:
    ~RowsView() = default;
};

} // namespace zylui::ui
