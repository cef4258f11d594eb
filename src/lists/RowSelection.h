#pragma once

#include "zylui/lists/OpenedRows.h"

#include <functional>
#include <map>

namespace zylui::controls {

// The selected rows of a tree, in the order in which they were selected. A row that was selected
// twice is there twice. Among ten thousand, each comes and goes as quickly as among ten.
class ZYLUI_API RowSelection {
public:
    TreeRowList const& GetRows() const { return mNow.rows; }
    bool Contains(UI_MultiColumnTreeRow const* row) const { return mNow.places.count(row) > 0; }

    void Add(TreeRowP const& row);
    bool Remove(UI_MultiColumnTreeRow const* row); // once; false when it is not there
    void RemoveIf(std::function<bool(TreeRowP const&)> const& goes);
    void Clear();

    // Shift and a click on a selected row take away what lies behind that one, as seen from the row
    // that was selected first.
    void ShrinkTo(UI_MultiColumnTreeRow const* clicked, OpenedRows const& opened);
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
    void ForgetPrevious();

    // From where Shift selects: the row that was last chosen by itself
    TreeRowP const& GetAnchor() const { return mAnchor; }
    void SetAnchor(TreeRowP const& row) { mAnchor = row; }

    // Rows that were picked one by one make no range.
    bool IsPicked() const { return mIsPicked; }
    void SetPicked(bool picked) { mIsPicked = picked; }

private:
    struct Place {
        TreeRowList::iterator row;
        unsigned long long number; // in the order of coming
    };
    struct Rows {
        TreeRowList rows;
        std::multimap<UI_MultiColumnTreeRow const*, Place> places; // in the list
        unsigned long long nextNumber = 0;

        void Add(TreeRowP const& row);
        void Remove(UI_MultiColumnTreeRow const* row); // where it was first selected
        void Clear();
    };
    struct Change {
        TreeRowP row; // null for all
        bool isAdded;
    };

    void PrepareChange();

    Rows mNow;
    Rows mTold; // its list may be with the owners
    std::vector<Change> mChanges; // since then
    bool mIsTelling = false;
    bool mHasUntold = false;

    unsigned long long mPreviousEnd = 0; // the number that came next
    std::vector<std::pair<unsigned long long, TreeRowP>> mGoneSincePrevious;

    TreeRowP mAnchor;
    bool mIsPicked = false;
};

} // namespace zylui::controls
