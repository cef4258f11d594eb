#pragma once

#include "ShotList.h"
#include "zylui/lists/UI_MultiColumnTree.h"

#include <map>
#include <set>

namespace shotlist {

// The list as rows. People drag and rename them, and sort them by a click on a title; all of that
// changes the list, and the rows follow it.
class ShotTree : public zylui::controls::UI_MultiColumnTree {
public:
    explicit ShotTree(ShotList& list);

    std::function<void()> chosen; // another row, or none

    int GetChosen() const; // the ID, or 0
    void Choose(int id);
    void Update(); // after a change of the list
    void Rename(); // lets people type a name in the chosen row

private:
    using TreeRowP = zylui::controls::TreeRowP;

    // UI_MultiColumnTree
    void DoRequestDrawCellOfRow(zylui::drawbot::Drawbot* drawbot,
        zylui::controls::UI_MultiColumnTreeRow* row, zylui::ULong32 column,
        zylui::RectT<float> cell) const override;
    bool IsDropValid(DropSupportData const& data,
        std::vector<zylui::controls::UI_MultiColumnTreeRow*> const& rows) override;
    void LayoutRows() override;

    TreeRowP AddRow(Item const& item, TreeRowP const& scene);
    void PrepareDrag();
    bool TakeDrop(DropSupportData& data);
    int GetGoal(DropSupportData const& data) const;
    void Sort(zylui::ULong32 column);

    ShotList& mList;
    std::map<TreeRowP, Item const*> mItems;
    std::set<int> mClosed;
    std::pair<zylui::ULong32, bool> mSortedBy; // by which column, and whether from A to Z
};

} // namespace shotlist
