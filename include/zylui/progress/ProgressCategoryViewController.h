#pragma once

#include "zylui/lists/UI_MultiColumnTree.h"
#include "zylui/progress/ProgressCategory.h"
#include "zylui/progress/ProgressItemViewController.h"

#include <map>

namespace zylui::utility {

class StatusTree;

// What people see of one category: a tree with a row for each job, and a line that sums up those
// that run. Hold it by a shared_ptr before anything is attached.
class ZYLUI_API ProgressCategoryViewController
    : public boost::enable_shared_from_this<ProgressCategoryViewController> {
public:
    explicit ProgressCategoryViewController(drawbot::SupplierInterface const* supplier);
    ~ProgressCategoryViewController();

    // Into a new place, from that before
    void AttachProgressItemTree(boost::intrusive_ptr<ui::UI_SubView> const& parent,
        boost::intrusive_ptr<ProgressCategory> const& category);
    void AttachProgressStatusControls(boost::intrusive_ptr<ui::UI_SubView> const& parent);

    void UpdateSize(RectT<float> const& rect); // of the tree's parent

    // What happens in the category, on the main thread
    void OnProgressItemAdded(boost::intrusive_ptr<ProgressItem> const& item);
    void OnProgressItemRemoved(boost::intrusive_ptr<ProgressItem> const& item);

    // What people ask for in a row
    void OnProgressItemCanceled(boost::shared_ptr<ProgressItemViewController> const& controller);
    void OnProgressItemPausedOrResumed(
        boost::shared_ptr<ProgressItemViewController> const& controller,
        ProgressItem::ProgressState& state);

protected:
    // Of the tree
    void OnDrawCellOfRow(drawbot::Drawbot* drawbot,
        boost::intrusive_ptr<controls::UI_MultiColumnTreeRow> row, ULong32 column,
        RectT<float> cellRect);
    void OnRowVisibilityChanged(boost::intrusive_ptr<controls::UI_MultiColumnTreeRow> row);
    void OnColumnResized(ULong32 column, float width);

private:
    struct ItemRowEntry {
        boost::intrusive_ptr<controls::UI_MultiColumnTreeRow> row;
        boost::intrusive_ptr<ProgressItem> item;
        boost::shared_ptr<ProgressItemViewController> controller; // null until it is in view
        bool canCancel = false, canPause = false; // as its controls show
        Connections heard;
    };

    // Null: none
    ItemRowEntry* FindEntry_(boost::intrusive_ptr<controls::UI_MultiColumnTreeRow> const& row);
    ItemRowEntry* FindEntry_(boost::shared_ptr<ProgressItemViewController> const& controller);
    void AttachProgressItem(boost::intrusive_ptr<ProgressItem> const& item);
    UTF16String GetCellText_(
        boost::intrusive_ptr<controls::UI_MultiColumnTreeRow> const& row, ULong32 column);
    void SetTreeSize_(PointT<float> const& parentSize);
    void RemoveRow(boost::intrusive_ptr<controls::UI_MultiColumnTreeRow> const& row);

    void AttachProgressItemControls(ItemRowEntry& entry);
    void OnProgressValueChanged(ItemRowEntry& entry, UTF16String const& statusMessage);
    void FocusNeighbourOf_(boost::shared_ptr<ProgressItemViewController> const& controller);

    // The summary
    void PlaceStatusControls_();
    bool GetCurrentProgressStatus(OS_Time const& now, ULong32& secondsLeft, float& percent) const;
    void UpdateControls();

    Connections mHeard;
    boost::intrusive_ptr<ProgressCategory> mCategory; // null until its tree is attached
    std::map<boost::intrusive_ptr<ProgressItem>, ItemRowEntry> mItemEntries;
    std::map<boost::intrusive_ptr<controls::UI_MultiColumnTreeRow>, ItemRowEntry*> mEntriesByRow;
    boost::intrusive_ptr<StatusTree> mTree;
    boost::intrusive_ptr<PacedProgressBar> mProgressBar;
    boost::intrusive_ptr<controls::UI_StaticText> mTimeText;
    boost::intrusive_ptr<controls::UI_StaticText> mPercentText;
    drawbot::SupplierInterface const* mSupplier;
};

} // namespace zylui::utility
