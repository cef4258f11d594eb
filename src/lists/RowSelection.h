#pragma once

#include "zylui/lists/OpenedRows.h"

#include <functional>
#include <map>
#include <optional>

namespace zylui::controls {

// The selected rows of a tree, in the order in which they were selected. A row that was selected
// twice is there twice. Among ten thousand, each comes and goes as quickly as among ten.
class ZYLUI_API RowSelection {
public:
    TreeRowList const& GetRows() const { return mRows; }
    bool Contains(UI_MultiColumnTreeRow const* row) const { return mPlaces.count(row) > 0; }

    void Add(TreeRowP const& row);
    bool Remove(UI_MultiColumnTreeRow const* row); // once; false when it is not there
    void RemoveIf(std::function<bool(TreeRowP const&)> const& goes);
    void Clear();

    // Shift and a click on a selected row take away what lies behind that one, as seen from the row
    // that was selected first.
    void ShrinkTo(UI_MultiColumnTreeRow const* clicked, OpenedRows const& opened);

    // Rows that leave the tree, with all that is in them. Of as many as go at a time, owners hear
    // once: what was selected before the first one went waits in TakeUntold() until then.
    enum class Telling { kLater, kNever };
    void RemoveBranch(UI_MultiColumnTreeRow const& row, Telling telling);
    std::optional<TreeRowList> TakeUntold() { return std::exchange(mUntold, std::nullopt); }

    // The selection before owners last heard of rows that were added to it
    TreeRowList const& GetPrevious() const { return mPrevious; }
    void RememberPrevious() { mPrevious = mRows; }
    void ForgetPrevious() { mPrevious.clear(); }

    // From where Shift selects: the row that was last chosen by itself
    TreeRowP const& GetAnchor() const { return mAnchor; }
    void SetAnchor(TreeRowP const& row) { mAnchor = row; }

    // Rows that were picked one by one make no range.
    bool IsPicked() const { return mIsPicked; }
    void SetPicked(bool picked) { mIsPicked = picked; }

private:
    TreeRowList mRows;
    std::multimap<UI_MultiColumnTreeRow const*, TreeRowList::iterator> mPlaces; // in mRows
    TreeRowList mPrevious;
    std::optional<TreeRowList> mUntold;
    TreeRowP mAnchor;
    bool mIsPicked = false;
};

} // namespace zylui::controls
