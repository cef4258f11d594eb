#pragma once

#include "zylui/ui/UI_RowsView.h"
#include "zylui/ui/WeakNode.h"

#include <array>
#include <memory>
#include <optional>

namespace zylui::ui {

// The row of a list or tree at which people are, wherever that lies once its owner has made all
// rows anew.
class RowInUse {
public:
    RowInUse() = default; // none
    // The innermost one at that place around the node: a list may lie in a row of a tree.
    RowInUse(boost::intrusive_ptr<UI_Node> node, PointT<float> const& onScreen);

    // Those that the program follows, as long as the process lasts
    enum Use { kPressed, kHasKeys };
    static RowInUse& Get(Use use) { return GetAll()[use]; }

    // Each time that rows are painted: once several things have changed, none is known again.
    static void FindAllAgain(UI_Node const& rows);

    static void HearTyped(UTF16String const& text); // by people, who may have named such a row
    static void ForgetDead(); // with the views of hosts that lie in them

    UI_Node* GetRows() const { return mRows.Get(); } // in which it lies; null for none
    bool Has(UI_Node const& part) const { return GetRows() && mRow->Has(part); }
    bool HasGone() const; // since the last answer, though it may have come again
    bool IsElsewhere() const; // than at the last answer, since it has gone or moved
    // How far it has gone on the screen since the last answer, if it is there
    std::optional<PointT<float>> Follow(bool bringsIntoView);

private:
    static std::array<RowInUse, 2>& GetAll();
    void FindAgain();

    WeakNode<UI_Node> mRows;
    std::shared_ptr<UI_RowsView::Row_> mRow; // owners who are asked may lead people on
    PointT<float> mOrigin; // on the screen
    bool mIsAnother = false; // than at the last answer
};

} // namespace zylui::ui
