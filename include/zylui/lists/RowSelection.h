#pragma once

#include "zylui/lists/UI_MultiColumnTreeRow.h"

#include <functional>
#include <map>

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

    void SetLast(UI_MultiColumnTreeRow const* row); // from which keys go on
    void Reverse() { mRows.reverse(); }

    // Shift and a click on a selected row take away what lies behind that one, as seen from the row
    // that was selected first. Answers whether any did.
    bool ShrinkTo(UI_MultiColumnTreeRow const* clicked, OpenedRows const& opened);
    void RemoveBranch(UI_MultiColumnTreeRow const& row); // which leaves the tree with all in it

    // What owners know. They are told what was selected when they last heard, and give that back:
    // it follows the changes, so that nothing is copied for each row. Of rows that leave the tree,
    // they hear later, and once for as many as go at a time.
    TreeRowList BeginTelling();
    void EndTelling(TreeRowList&& told);
    void TellLater() { mHasUntold = true; }
    bool HasUntold() const { return mHasUntold; }
    void KeepSilent(); // of the changes until now

    // The selection before owners last heard of rows that were added to it
    TreeRowList GetPrevious() const;
    void RememberPrevious();
    void ForgetPrevious()
    {
        RememberPrevious();
        mPreviousEnd = 0;
    }

    // From where Shift selects: the row that was last chosen by itself
    TreeRowP const& GetAnchor() const { return mAnchor; }
    void SetAnchor(TreeRowP const& row) { mAnchor = row; }

    // Rows that were picked one by one make no range.
    bool IsPicked() const { return mIsPicked; }
    void SetPicked(bool picked) { mIsPicked = picked; }

private:
    using Number = unsigned long long; // of each row that was ever added
    struct Place {
        TreeRowList::iterator now; // in mRows
        TreeRowList::iterator told; // in mTold, below mToldEnd
        Number number;
    };
    using Places = std::multimap<UI_MultiColumnTreeRow const*, Place>;

    void Forget(Place const& place); // as it goes
    void PrepareChange();
    void CatchUp(); // with what owners know

    TreeRowList mRows;
    Places mPlaces;
    Number mNextNumber = 0;

    // What owners know, and what has changed since then. The list may be with them.
    TreeRowList mTold;
    std::vector<TreeRowList::iterator> mGone; // from there
    std::vector<Places::iterator> mNew; // by number, from mToldEnd on; end() for one that has gone
    Number mToldEnd = 0;
    TreeRowList::iterator mFirstTold; // by which we know the list again
    std::size_t mToldCount = 0;
    bool mIsTelling = false;
    bool mHasUntold = false;

    Number mPreviousEnd = 0;
    std::vector<std::pair<Number, TreeRowP>> mGoneSincePrevious;

    TreeRowP mAnchor;
    bool mIsPicked = false;
};

} // namespace zylui::controls
