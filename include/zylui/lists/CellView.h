#pragma once

#include "zylui/lists/UI_MultiColumnTreeRow.h"

namespace zylui::controls {

// One cell of a row in view, for the controls that a host puts into it. The tree paints what is
// below them.
class ZYLUI_API CellView : public ui::UI_SubView {
public:
    explicit CellView(UI_MultiColumnTreeRow* row);

    TreeRowP GetTreeRow() const { return mTreeRow; } // null once the row is out of view
    void SetTreeRow(TreeRowP const& row) { mTreeRow = row.get(); }

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;

    // AccessibleObject
    bool Acc_IsAccessible() const override { return true; }
    bool Acc_ProvidesNameForSelf() const override { return true; } // an empty cell has none
    bool Acc_GetParent(AccessibleObject** parent) override;
    bool Acc_GetName(UTF16String& name) const override;

private:
    UI_MultiColumnTreeRow* mTreeRow;
};

} // namespace zylui::controls
