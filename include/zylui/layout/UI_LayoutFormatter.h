#pragma once

#include "zylui/Export.h"
#include "zylui/Types.h"

namespace zylui::drawbot {
class SupplierInterface;
}
namespace zylui::ui {
class UI_GridView;
}

namespace zylui::layout {

// Sizes the rows and columns of a grid view, places its cells and makes the view large enough. Rows
// and columns only grow.
class ZYLUI_API UI_LayoutFormatter {
public:
    virtual ~UI_LayoutFormatter() = default;

    // Makes the view large enough for the cells with nodes.
    virtual void RecalcLayout(drawbot::SupplierInterface const* supplier, ui::UI_GridView& view);

protected:
    // Enclosing grid views are laid out again.
    virtual void ResizeGridView(drawbot::SupplierInterface const* supplier,
        RectT<float> const& contentRect, ui::UI_GridView& view);
    virtual void CalculateCellSizes(
        drawbot::SupplierInterface const* supplier, ui::UI_GridView& view);

    void SetFormatterProgressState(bool inProgress) { mInProgress = inProgress; }
    bool IsFormatterInProgress() const { return mInProgress; }

private:
    bool mInProgress = false; // the view's new size is no reason for another layout
};

// Row by row
class ZYLUI_API UI_SimpleLayoutFormatter : public UI_LayoutFormatter {
public:
    void RecalcLayout(drawbot::SupplierInterface const* supplier, ui::UI_GridView& view) override;
};

// Leaves the cells where they are.
class ZYLUI_API UI_FlowLayoutFormatter : public UI_LayoutFormatter {
public:
    void RecalcLayout(drawbot::SupplierInterface const*, ui::UI_GridView&) override { }
};

} // namespace zylui::layout
