/*
 * Puts random input from mouse, keyboard and resizing into a tree for up to 500 rounds, while its
 * callbacks change the tree again from within or throw. Act does one thing that a person might do;
 * the callbacks lead to Answer, which now and then runs one of the changes in Change, and these
 * can set off further callbacks. Check then stops the answers through mIsCalm, lets the tree
 * settle, and compares what it shows, selects and has told with the rows that it really holds.
 */
#include "support/DropArea.h"
#include "support/RandomSeed.h"
#include "support/TreeTest.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylcore/objects/ScIncDec.h"
#include "zylui/lists/UI_MultiColumnTreeHeaderRow.h"

#include <random>
#include <set>
#include <stdexcept>

namespace zylui::controls {

namespace {

// People click, drag and type at random in a tree. Its owner answers much of what he hears with
// another change, or fails.
class RestlessTreeTest : public TreeTest {
protected:
    // The first rows are made before the callbacks are set, so no owner answers during this first
    // filling.
    RestlessTreeTest()
    {
        tree->SetWantsKeyboardFocus(true);
        tree->SetSupportMultipleSelections(true);
        tree->SetSupportUserSelectableCells(true);
        tree->SetSupportDragOverRow(true);
        Fill(40);

        // Generic, so that one lambda fits callbacks with different parameters.
        auto const answer = [this](auto&&...) { Answer(); };
        auto const answerAndLeave = [this](auto&&...) {
            Answer();
            return false; // the rest to the tree
        };
        // mTold is read before Answer, which may throw or change the selection. A further change
        // that is told comes back here and overwrites mTold, so it ends up with what was told
        // last.
        tree->SetRowsSelectionChangedCallback(Callback([this](TreeRowList const&) {
            tree->GetSelectedRows(mTold);
            Answer();
        }));
        tree->SetCellSelectionChangedCallback(Callback(answer));
        tree->SetColumnMovedCallback(Callback(answer));
        tree->SetColumnResizedCallback(Callback(answer));
        tree->SetRowSingleClickDownCallback(Callback(answer));
        tree->SetRowSingleClickUpCallback(Callback(answer));
        tree->SetRowDoubleClickedCallback(Callback(answer));
        tree->SetRowVisibilityAboutToChangeCallback(Callback(answer));
        tree->SetRowVisibilityChangedCallback(Callback(answer));
        tree->SetRowOpenStateChangedCallback(Callback(answer));
        tree->SetConstrainHitDetectAreaOfCellCallback(Callback(answer));
        tree->SetSelectedRowsBeingDraggedCallback(Callback(answerAndLeave));
        tree->SetDropSupportCallback(Callback(answerAndLeave));
        tree->SetCellSortDataFunction(Callback([this](TreeRowP, ULong32) {
            Answer();
            return std::to_wstring(Choose(100)); // another order each time
        }));
        Paint();
    }

    // An empty choice gives 0 instead of a division by zero. As 0 is no valid index then, callers
    // have to ask for emptiness themselves, as ChooseRow does.
    std::size_t Choose(std::size_t count) { return count ? mRandom() % count : 0; }
    bool Toss() { return Choose(2) == 0; }
    // Draws from the opened rows, so rows inside a closed one are not hit directly. An empty tree
    // gives null, which the changes pass on as it is.
    TreeRowP ChooseRow()
    {
        OpenedRows const& rows = tree->GetOpenedRows();
        return rows.empty() ? nullptr : rows[Choose(rows.size())];
    }
    ULong32 ChooseColumn()
    {
        return header->GetColumnAt(ULong32(Choose(header->GetCountOfColumns())));
    }
    POINT ChoosePoint(ui::UI_Node const& view)
    {
        PointT<float> const size = view.UI_GetLocalRectF(false).GetSize();
        return OnScreen(view, {float(Choose(size_t(size.x))), float(Choose(size_t(size.y)))});
    }
    void Fill(int count)
    {
        // Rows come without a layout of their own; the call at the end lays them out together.
        for (int i = 0; i < count; ++i)
            tree->CreateAndAppendRow(Toss() ? ChooseRow() : nullptr, /*noLayout=*/true, Toss());
        tree->LayoutAfterInsertRow(nullptr, Toss());
    }

    void Change()
    {
        // One of twenty changes is picked with equal chances, so the last one, which throws, comes
        // up about once in twenty.
        std::function<void()> const changes[] = {
            [&] { tree->RemoveRow(ChooseRow(), Toss(), /*noLayout=*/Toss()); },
            [&] {
                // Both may be the same row, or null.
                tree->RemoveRows({ChooseRow(), ChooseRow()}, Toss());
            },
            [&] { tree->RemoveChildRows(ChooseRow(), /*silent=*/false); },
            [&] {
                // Filled again at once, or later rounds would have hardly a row to work on.
                tree->RemoveAllRows(/*silent=*/false);
                Fill(40);
            },
            [&] { Fill(5); },
            [&] { tree->SelectRow(ChooseRow(), Toss(), /*silent=*/false, Toss()); },
            [&] { tree->SelectRows(mTold, true, false, Toss()); }, // what he heard
            [&] { tree->SelectAllRows(/*silent=*/false); },
            [&] { tree->SelectCell(ULong32(Choose(4)), /*silent=*/false, nullptr); },
            [&] { tree->SortTree(); },
            [&] { tree->OpenRow(ChooseRow()); },
            [&] { tree->CloseRow(ChooseRow()); },
            [&] { tree->SetRowHasCustomChild(ChooseRow(), Toss(), 30); },
            [&] { tree->ScrollRowIntoView(ChooseRow(), Toss(), 0); },
            [&] { tree->SetAutoResizableColumns({ULong32(Choose(4))}); },
            [&] { header->SetColumnWidth(ChooseColumn(), float(Choose(100))); },
            [&] { header->MoveColumn(ChooseColumn(), Long32(Choose(4)), Toss()); },
            [&] { header->InsertColumn(L"new", ChooseColumn(), 0); },
            [&] {
                // Leaves at least two columns, so that ChooseColumn has one to find.
                if (header->GetCountOfColumns() > 2)
                    header->RemoveColumn(ChooseColumn());
            },
            [&] { throw std::runtime_error("the owner fails"); },
        };
        changes[Choose(std::size(changes))]();
    }
    void Answer()
    {
        // Calm comes first, so a check draws no random numbers here. An answer passes with
        // mAnswering at 0, 1 or 2, which nests changes three deep at most, and then in one case of
        // eight.
        if (mIsCalm || mAnswering > 2 || Choose(8) > 0)
            return;
        // An object does the counting, since Change may throw and a plain decrement behind it
        // would be skipped.
        zylcore::utility::ScIncDec<int> const answering(&mAnswering);
        Change();
    }

    void Act()
    {
        constexpr int kKeys[] = {VK_UP, VK_DOWN, VK_LEFT, VK_RIGHT, VK_HOME, VK_END, VK_NEXT,
            VK_PRIOR, VK_TAB, VK_RETURN, 'A', '1'};
        constexpr int kHeld[] = {VK_SHIFT, VK_CONTROL, VK_MENU};

        std::function<void()> const actions[] = {
            [&] { desk.Press(kKeys[Choose(std::size(kKeys))]); },
            [&] { desk.Click(ChoosePoint(*tree), int(1 + Choose(2))); },
            [&] { desk.Drag(ChoosePoint(*tree), ChoosePoint(*tree)); },
            [&] { desk.Drag(ChoosePoint(*header), ChoosePoint(*header)); },
            [&] { desk.Wheel(Toss() ? 1 : -1); },
            [&] {
                tree->UI_SetLocalRectF({10, 10, float(100 + Choose(200)), 191});
            },
        };
        int const held = Toss() ? kHeld[Choose(std::size(kHeld))] : 0;
        if (held)
            desk.Hold(held);
        // What an owner throws can come up through the action. The key below is let go only if Run
        // does not pass that on.
        zylcore::config::ErrorManager::Get().Run(actions[Choose(std::size(actions))]);
        if (held)
            desk.Release(held);
        // In half of the rounds time goes by; in the others the next action follows at once.
        desk.Advance(Toss() ? 700 : 0);
    }

    // Once nothing changes any more
    void Check()
    {
        mIsCalm = true;
        // Many changes ran without a layout, so it is made up for before anything is compared.
        tree->LayoutAfterRemoveRow();
        Paint();
        TreeRows opened;
        std::set<TreeRowP> all;
        std::function<void(TreeRowP const&, bool)> const collect = [&](auto const& row,
                                                                       bool shows) {
            // Rows in closed ones go into all, but not into opened: shows stays true only while
            // each row above shows its children.
            all.insert(row);
            if (shows)
                opened.push_back(row);
            for (auto const& child : row->GetChildRows())
                collect(child, shows && row->ShowsChildRows_());
        };
        for (ULong32 i = 0; i < tree->CountRows(false); ++i)
            collect(tree->GetRow(i), true);
        OpenedRows const& shown = tree->GetOpenedRows();
        EXPECT_TRUE(std::equal(opened.begin(), opened.end(), shown.begin(), shown.end()));

        TreeRowList selected;
        tree->GetSelectedRows(selected);
        // Keys go on from the last one, which may be another by now.
        using Rows = std::multiset<TreeRowP>;
        // Compared without regard to order, but with the number of times that a row is in the
        // list.
        EXPECT_EQ(Rows(selected.begin(), selected.end()), Rows(mTold.begin(), mTold.end()));
        for (auto const& row : selected)
            EXPECT_EQ(all.count(row), 1u);
        EXPECT_EQ(header->GetCountOfColumns(), tree->GetNumberOfColumns());
        for (auto const& row : tree->GetVisibleRows()) {
            for (ULong32 i = 0; i < tree->GetNumberOfColumns(); ++i) {
                // A failure leaves Check here with mIsCalm still set, which is no matter as the
                // test then ends its rounds.
                ASSERT_TRUE(row->GetCellView(i));
                EXPECT_EQ(row->GetCellView(i)->UI_GetLocalRectF(true), row->GetCellRect(i));
            }
        }
        mIsCalm = false;
    }

    DropArea const dropArea{window};
    UI_MultiColumnTreeHeaderRow* const header =
        new UI_MultiColumnTreeHeaderRow(tree.get()); // which the tree keeps
    std::mt19937 mRandom{GetRandomSeed()};
    int mAnswering = 0;
    bool mIsCalm = false;
    TreeRowList mTold;
};

} // namespace

TEST_F(RestlessTreeTest, OwnersMayAnswerWhateverTheyHear)
{
    for (int round = 0; round < 500 && !HasFailure(); ++round) {
        SCOPED_TRACE(round);
        Act();
        Check();
    }
    // Calm again, or an answer could fill the tree anew while it is emptied.
    mIsCalm = true;
    tree->RemoveAllRows(/*silent=*/true);
    Paint();
    EXPECT_EQ(tree->GetContentView()->ChildSize(), 0u);
}

} // namespace zylui::controls
