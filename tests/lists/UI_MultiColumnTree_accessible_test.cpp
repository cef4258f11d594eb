/*
 * Asks a tree, its rows and its cells what a screen reader would ask, and checks names, states,
 * places and selection. Texts come from the callback for accessible cell data, and children are
 * reached by index from the tree to a row and on to a cell. Tests lay out and paint before they
 * ask about places or use cell views.
 */
#include "support/TreeTest.h"
#include "zylui/controls/UI_Checkbox.h"
#include "zylui/ui/AccessibleObject.h"

namespace zylui::controls {

TEST_F(TreeTest, AssistiveProgramsSeeRows)
{
    using namespace accessibility;

    Append("A");
    TreeRowP const b = Append("B");
    Append("C", b);
    Append("D", b);
    Append("E");
    tree->SetSupportMultipleSelections(true);
    tree->SetColumnWidth(0, 40); // no scroll bar below
    tree->LayoutAfterInsertRow(nullptr, true);
    Paint();
    tree->SetAccessibleCellDataFunction(Callback([this](TreeRowP row, ULong32 column) {
        return UTF16String(1, static_cast<wchar_t>(names[row.get()][0])) + std::to_wstring(column);
    }));
    ULong32 count = 0;
    tree->Acc_GetChildCount(count);
    EXPECT_EQ(count, 5u + 2u);
    AccessibleObject* row = nullptr;
    ASSERT_TRUE(tree->Acc_GetChildFromIndex(1, &row));
    UTF16String name, value, description;
    row->Acc_GetName(name);
    row->Acc_GetValue(value);
    row->Acc_GetDescription(description);
    // The name of a row is the text of its first cell, and the description joins the texts of the
    // others.
    EXPECT_EQ(name + L"/" + value + L"/" + description, L"B0/0/B1, B2");
    row->Acc_GetChildCount(count);
    EXPECT_EQ(count, 4u); // with the triangle
    ULong32 index = 0;
    EXPECT_TRUE(tree->Acc_GetIndexOfChild(row, index));
    EXPECT_EQ(index, 1u);
    AccessibleObject* cell = nullptr;
    // The cells come first among the children, so index 2 is the third cell and the triangle does
    // not shift them.
    ASSERT_TRUE(row->Acc_GetChildFromIndex(2, &cell));
    cell->Acc_GetName(name);
    EXPECT_EQ(name, L"B2");

    EXPECT_TRUE(row->Acc_Select(Flags<ULong32>(kAccSelectTakeSelection)));
    // The default action closes the open row B, which hides C and D.
    row->Acc_DoDefaultAction();
    EXPECT_EQ(GetOpened(), "A B E");
    Flags<ULong32> state;
    row->Acc_GetState(state);
    EXPECT_EQ(state.GetValue(),
        kAccStateSelectable | kAccStateMultiSelectable | kAccStateCollapsed | kAccStateSelected);
    tree->GetOpenedRow(0)->SetUserSelectable(false);
    EXPECT_FALSE(tree->GetOpenedRow(0)->Acc_Select(Flags<ULong32>(kAccSelectTakeSelection)));
    EXPECT_EQ(GetSelected(), "B");
    RectT<Long32> rect;
    EXPECT_TRUE(row->Acc_GetGlobalLocation(rect));
    // Row B begins below the tree's top at 10, its border of 1 and row A, which takes 18 and a
    // line of 1.
    EXPECT_EQ(rect, RectT<Long32>(10, 10 + 1 + 19, 200, 18));
}

TEST_F(TreeTest, AssistiveProgramsSelectRows)
{
    using namespace accessibility;

    // A is selected before each case and B is then asked. Removing B, which is not selected, or
    // passing no flag succeeds and changes nothing. With a single selection, taking the focus
    // selects as well, while adding is refused and leaves A.
    struct {
        char const* name;
        bool multiple;
        ULong32 flags;
        bool answer;
        char const* selected;
    } const cases[] = {
        {"take", true, kAccSelectTakeSelection, true, "B"},
        {"add", true, kAccSelectAddSelection, true, "A B"},
        {"remove", true, kAccSelectRemoveSelection, true, "A"},
        {"nothing", true, 0, true, "A"},
        {"take the only one", false, kAccSelectTakeSelection, true, "B"},
        {"go to another one", false, kAccSelectTakeFocus, true, "B"},
        {"add to the only one", false, kAccSelectAddSelection, false, "A"},
    };
    TreeRowP const a = Append("A");
    TreeRowP const b = Append("B");
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        tree->SetSupportMultipleSelections(c.multiple);
        tree->SelectRow(a, true, true, true);
        EXPECT_EQ(b->Acc_Select(Flags<ULong32>(c.flags)), c.answer);
        EXPECT_EQ(GetSelected(), c.selected);
    }
}

// Rather than by the name of their class
TEST_F(TreeTest, EmptyCellsHaveNoName)
{
    TreeRowP const row = Append("A");
    tree->LayoutAfterInsertRow(nullptr, true);
    Paint();
    UTF16String name;
    accessibility::FindNameForAccessibleObject(row->GetCellView(1).get(), name);
    EXPECT_EQ(name, L"");
}

// Else people hear of many check boxes, and not whose they are.
TEST_F(TreeTest, AControlAloneInACellHasTheNameOfItsRow)
{
    // Only the first column has a text. The box goes into the second one, whose own text is empty,
    // so its name has to come from elsewhere in the row.
    tree->SetAccessibleCellDataFunction(
        Callback([](TreeRowP, ULong32 column) { return column == 0 ? L"Take 1" : L""; }));
    TreeRowP const row = Append("A");
    tree->LayoutAfterInsertRow(nullptr, true);
    Paint();
    auto const box = Add<UI_Checkbox>(*row->GetCellView(1), {0, 0, 18, 18});
    UTF16String name;
    accessibility::FindNameForAccessibleObject(box.get(), name);
    EXPECT_EQ(name, L"Take 1");
}

} // namespace zylui::controls
