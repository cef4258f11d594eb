#pragma once

#include "zylui/layout/SmartLayout.h"

#include <vector>

namespace zylui::layout {

// A table of layouts at their initial sizes, each column as wide as its widest cell and each row as
// high as its highest. Cells that do not fit into the rect given are not shown.
class ZYLUI_API GridLayout : public SmartLayout {
public:
    GridLayout(ULong32 rows, ULong32 columns, float rowSpacing, float columnSpacing);

    void SetRowSpacing(float spacing) { mRowSpacing = spacing; }
    void SetColumnSpacing(float spacing) { mColumnSpacing = spacing; }
    void SetCellLayout(ULong32 row, ULong32 column, boost::intrusive_ptr<SmartLayout> layout);

    void SetLocation(RectT<float> const& bounds) override;
    PointT<float> GetInitialSize() override;

private:
    float mRowSpacing;
    float mColumnSpacing;
    std::vector<float> mRowHeights; // as last asked for
    std::vector<float> mColumnWidths;
    std::vector<boost::intrusive_ptr<SmartLayout>> mCells; // row by row, some empty
};

} // namespace zylui::layout
