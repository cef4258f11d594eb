#pragma once

#include "ShotList.h"
#include "zylui/lists/UI_MultiColumnTree.h"

#include <map>

namespace shotlist {

using namespace zylui;
using namespace zylui::controls;

// The list as rows. People drag them, rename them and sort them by a click on a title. All of that
// changes the list, and the rows follow it.
class ShotTree : public UI_MultiColumnTree {
public:
    explicit ShotTree(ShotList& list);

    std::function<void()> chosen; // another row, or none

    int GetChosen() const; // the ID, or 0
    void Choose(int id); // and bring it into view
    void Update(int changedID); // after a change of the list
    void Rename(); // lets people type a name in the chosen row

private:
    Item const& GetItem(TreeRowP const& row) const { return *mList.Find(mIDs.at(row)); }
    TreeRowP FindRow(int id) const;
    void MakeRows();
    void PrepareDrag();
    bool TakeDrop(DropSupportData& data);
    void Sort(ULong32 column);

    // UI_MultiColumnTree
    void DoRequestDrawCellOfRow(drawbot::Drawbot* drawbot, UI_MultiColumnTreeRow* row,
        ULong32 column, RectT<float> cell) const override;
    bool IsDropValid(
        DropSupportData const& data, std::vector<UI_MultiColumnTreeRow*> const& rows) override;
    void LayoutRows() override;

    ShotList& mList;
    std::map<TreeRowP, int> mIDs;
    std::vector<int> mOrder; // of the rows, by their IDs
    // The column that people sorted by, and from A to Z or not. 0 while the header is being made.
    std::pair<ULong32, bool> mTitle;
};

} // namespace shotlist
