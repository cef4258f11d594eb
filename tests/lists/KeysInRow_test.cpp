#include "examples/shared/Host.h"
#include "support/TreeTest.h"
#include "zylcore/text/Convert.h"
#include "zylcore/threads/Threads.h"
#include "zylui/containers/UI_ScrollView.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/sliders/UI_Slider.h"

#include <algorithm>

namespace zylui::controls {

class KeysInRowTest : public TreeTest {
protected:
    KeysInRowTest()
    {
        tree->SetWantsKeyboardFocus(true);
        tree->SetAccessibleCellDataFunction(Callback([this](TreeRowP const& row, ULong32) {
            return zylcore::utility::UTF8to16(names[row.get()]);
        }));
        tree->SetRowVisibilityChangedCallback(Callback([this](TreeRowP const& row) {
            if (auto const cell = row->GetCellView(1); cell && cell->ChildSize() == 0)
                addPart(*cell, names[row.get()]);
        }));
        for (char letter = 'A'; letter <= 'Z'; ++letter)
            rows.emplace_back(1, letter);
    }

    void Fill()
    {
        tree->RemoveAllRows(/*silent=*/true);
        for (std::string const& row : rows)
            Append(row);
        tree->LayoutAfterInsertRow(nullptr, /*noSort=*/true);
    }
    void ShowFields()
    {
        addPart = [this](ui::UI_Container& cell, std::string const& name) {
            auto& field = host::Place<UI_TextEdit>(cell, {0, 0, 60, 18});
            field.NotifyWhenChanged(Callback([this, name, &field] {
                typed += name + zylcore::utility::UTF16to8(field.GetValue());
            }));
        };
        Fill();
        Paint();
    }
    void ClickRow(int row, float x) { Click(*tree, {x, 19.f * float(row) + 10}); }

    std::vector<std::string> rows;
    std::function<void(ui::UI_Container& cell, std::string const& name)> addPart;
    std::string typed;
};

TEST_F(KeysInRowTest, PeopleTypeOnThoughTheirRowHasGoneOutOfView)
{
    ShowFields();
    ClickRow(5, 80);
    zylcore::threads::AsyncCallFromMainThread([this] {
        std::reverse(rows.begin(), rows.end());
        Fill();
    });
    desk.Run();
    desk.Type(L"abc");
    desk.Press(VK_RETURN);
    EXPECT_EQ(typed, "Fabc");
}

TEST_F(KeysInRowTest, TabLeadsToTheNextRowThoughPeopleHaveTurnedTheWheel)
{
    for (bool const hasEnded : {false, true}) {
        for (int const wheel : {0, -1, -4}) {
            SCOPED_TRACE(wheel);
            typed.clear();
            ShowFields();
            tree->ScrollToTop();
            ClickRow(1, 80);
            desk.Type(L"1");
            if (hasEnded)
                desk.Press(VK_RETURN);
            desk.Wheel(wheel);
            desk.Run();
            desk.Press(VK_TAB);
            desk.Type(L"2");
            desk.Press(VK_RETURN);
            EXPECT_EQ(typed, "B1C2");
        }
    }
}

// By the name of another row
TEST_F(KeysInRowTest, PeopleLeaveAControlWhenTheyChooseAnotherRow)
{
    std::map<std::string, UI_Slider*> sliders;
    addPart = [&](ui::UI_Container& cell, std::string const& name) {
        auto& slider = host::Place<UI_Slider>(cell, {0, 0, 60, 18}, kSliderPointsUp);
        slider.SetWantsKeyboardFocus(true);
        slider.SetExtent({0, 100});
        sliders[name] = &slider;
    };
    Fill();
    Paint();
    ClickRow(1, 100);
    double const value = sliders["B"]->GetValue();
    EXPECT_GT(value, 0);
    ClickRow(3, 10);
    desk.Press(VK_DOWN);
    EXPECT_EQ(GetSelected(), "E");
    EXPECT_EQ(sliders["B"]->GetValue(), value);
}

// To choose it takes its mark away.
TEST_F(KeysInRowTest, TheFirstDoubleClickOpensAnUnreadMail)
{
    addPart = [](auto&&...) {};
    std::string opened;
    rows = {"* A", "* B", "* C"};
    tree->SetRowsSelectionChangedCallback(Callback([this] {
        std::size_t const chosen = tree->GetRowIndex(tree->GetLastSelectedRow());
        if (rows[chosen].size() == 1)
            return;
        rows[chosen].erase(0, 2);
        Fill();
        tree->SelectRow(tree->GetRow(ULong32(chosen)), true, /*silent=*/true, true);
    }));
    tree->SetRowDoubleClickedCallback(
        Callback([&](TreeRowP const& row, auto const&...) { opened += names[row.get()]; }));
    Fill();
    Paint();
    desk.Click(OnScreen(*tree, {10, 29}), /*times=*/2);
    EXPECT_EQ(opened, "B");
}

} // namespace zylui::controls
