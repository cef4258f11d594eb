#pragma once

#include "ShotList.h"
#include "zylui/lists/UI_MultiColumnTree.h"

#include <map>

namespace shotlist {

using namespace zylui;
using namespace zylui::controls;

// The list as rows. People drag them, rename them and sort them by a click on a title. All of that
// changes the list, and the rows follow it. Other programs take a row as a text, and files and
// texts of theirs become shots.
class ShotTree : public UI_MultiColumnTree {
public:
    explicit ShotTree(ShotList& list);

    std::function<void()> chosen; // another row, or none
    std::function<void(std::vector<Item> const& shots, int after)> dropped; // from other programs

    int GetChosen(); // the ID, or 0
    void Update(int changedID); // after a change of the list
    void Rename(); // lets people type a name in the chosen row

private:
    Item const& GetItem(TreeRowP const& row) const { return *mItems.at(row); }
    TreeRowP PlaceRow(Item const& item, TreeRowP const& parent);
    void Choose(TreeRowP const& row);
    void DragRow(ui::MouseEvent const& event);
    bool HandleDrop(DropAction action, DropSupportData& data);
    int GetPlace(DropSupportData const& data) const; // the ID of the item before it, or 0

    // UI_MultiColumnTree
    void DoRequestDrawCellOfRow(drawbot::Drawbot* drawbot, UI_MultiColumnTreeRow* row,
        ULong32 column, RectT<float> cell) const override;
    bool IsDropValid(
        DropSupportData const& data, std::vector<UI_MultiColumnTreeRow*> const& rows) override;
    void LayoutRows() override;

    ShotList& mList;
    std::map<int, TreeRowP> mRows; // by the ID of their item
    std::map<TreeRowP, Item const*> mItems; // of the list as it is now
    std::pair<ULong32, bool> mTitle{1, true}; // that people clicked last: its column, and A to Z
};

} // namespace shotlist
