/*
 * Drives a tree whose cells hold fields, sliders, boxes or buttons, while its owner throws the
 * rows away and builds them anew during or between key presses and clicks. A rebuild replaces the
 * row objects and the parts in them, so the tests ask whether focus, selection, unfinished text
 * and a held button find the row that stands for the same thing, or nothing if it has gone. In the
 * first fixture the name tells rows apart; in the second a clip also has a number, since names may
 * repeat there.
 */
#include "examples/shared/Host.h"
#include "support/TreeTest.h"
#include "zylcore/text/Convert.h"
#include "zylcore/threads/Threads.h"
#include "zylui/containers/UI_ScrollView.h"
#include "zylui/controls/UI_Checkbox.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/sliders/UI_Slider.h"
#include "zylui/ui/WeakNode.h"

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
        // Runs when a row comes into view or leaves it. The cell view may be null, and the child
        // count keeps a cell from getting its part twice. addPart must be set before rows are
        // shown, as calling an empty std::function throws.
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
    // Chooses the row of the same name after the rebuild. One must be chosen beforehand: without a
    // match the index would be rows.size(), past the last row. The selection is silent, so a
    // selection callback can call this without setting itself off again.
    void FillAgain()
    {
        std::string const selected = GetSelected();
        Fill();
        auto const row = std::find(rows.begin(), rows.end(), selected);
        tree->SelectRow(tree->GetRow(ULong32(row - rows.begin())), true, /*silent=*/true, true);
    }
    void ShowFields()
    {
        // Logs the text behind the name of its row, so that "B1C2" means 1 typed in row B and 2 in
        // row C.
        addPart = [this](ui::UI_Container& cell, std::string const& name) {
            auto& field = host::Place<UI_TextEdit>(cell, {0, 0, 60, 18});
            field.NotifyWhenChanged(Callback([this, name, &field] {
                typed += name + zylcore::utility::UTF16to8(field.GetValue());
            }));
        };
        Fill();
        Paint();
    }
    // Aims at the middle of a row, counted from the top of the view: row 5 is at y 105. The number
    // fits the row only while the tree is scrolled to its top.
    void ClickRow(int row, float x) { Click(*tree, {x, 19.f * float(row) + 10}); }

    std::vector<std::string> rows;
    std::function<void(ui::UI_Container& cell, std::string const& name)> addPart;
    std::string typed;
};

// As one who reads his rows again whenever people come to the tree
TEST_F(KeysInRowTest, AKeyComesToAnEndThoughTheOwnerShowsAllAnewWhereverItGoes)
{
    ShowFields();
    int filled = 0;
    ui::UI_Node::FocusChangedFunction const hear =
        Callback([&](ui::UI_Node*, ui::FocusChangeReason) {
            // Fill may move the focus and so bring this callback about again. The bound of 100
            // ends a loop that would not end by itself, and the check below allows fewer than 20
            // rounds.
            if (++filled < 100)
                Fill();
        });
    tree->InstallFocusChangedFunction(hear);
    ClickRow(5, 80);
    desk.Type(L"a");
    EXPECT_LT(filled, 20);
    // The callback refers to the local variable filled, while the tree lives on after this
    // function.
    hear->clear();
}

TEST_F(KeysInRowTest, TheChosenCellIsMarkedAgainAsSoonAsItIsBack)
{
    tree->SetSupportUserSelectableCells(true);
    addPart = [](auto&&...) {};
    Fill();
    Paint();
    ClickRow(2, 80);
    FillAgain();
    Paint();
    desk.Press(VK_F5);
    EXPECT_EQ(tree->GetSelectedCellOfSelectedRow(), 1);
    EXPECT_TRUE(IsUpToDate());
}

TEST_F(KeysInRowTest, PeopleTypeOnThoughTheirRowHasGoneOutOfView)
{
    ShowFields();
    ClickRow(5, 80);
    zylcore::threads::AsyncCallFromMainThread([this] {
        // Row F moves from index 5 to index 20, out of view, and what is typed must still reach
        // its field.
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

TEST_F(KeysInRowTest, TabLeadsThroughAllRowsThoughTheirOwnerShowsThemAnewEachTime)
{
    addPart = [this](ui::UI_Container& cell, std::string const& name) {
        auto& field = host::Place<UI_TextEdit>(cell, {0, 0, 60, 18});
        field.NotifyWhenChanged(Callback([this, name] {
            typed += name;
            Fill();
        }));
    };
    Fill();
    Paint();
    ClickRow(0, 80);
    for (std::size_t i = 0; i < rows.size(); ++i) {
        EXPECT_TRUE(ui::UI_Node::UI_TextEditControlHasFocus()) << rows[i];
        desk.Type(L"1");
        desk.Press(VK_TAB);
    }
    EXPECT_EQ(typed, "ABCDEFGHIJKLMNOPQRSTUVWXYZ");
}

// By the name of another row
TEST_F(KeysInRowTest, PeopleLeaveAControlWhenTheyChooseAnotherRow)
{
    std::map<std::string, UI_Slider*> sliders;
    addPart = [&](ui::UI_Container& cell, std::string const& name) {
        auto& slider = host::Place<UI_Slider>(cell, {0, 0, 60, 18}, kSliderPointsUp);
        slider.SetWantsKeyboardFocus(true);
        slider.SetExtent({0, 100});
        // Overwritten when the rows are rebuilt, so the map leads to the latest slider of a name
        // and not to one that has gone.
        sliders[name] = &slider;
    };
    for (int const refills : {0, 1, 2}) {
        Fill();
        Paint();
        ClickRow(1, 100);
        double value = sliders["B"]->GetValue();
        EXPECT_GT(value, 0);
        for (int i = 0; i < refills; ++i) { // as by undo or by a timer
            zylcore::threads::AsyncCallFromMainThread([this] { Fill(); });
            desk.Run();
            // The slider made by the rebuild starts at 0, not at the value that the click had set.
            value = 0;
        }
        ClickRow(3, 10);
        desk.Press(VK_DOWN);
        EXPECT_EQ(GetSelected(), "E");
        EXPECT_EQ(sliders["B"]->GetValue(), value) << refills;
    }
}

TEST_F(KeysInRowTest, PeopleLeaveTheBoxInACellThoughTheirOwnerShowsAllAnewByThat)
{
    std::map<std::string, bool> isChecked;
    addPart = [&](ui::UI_Container& cell, std::string const& name) {
        auto& box = host::Place<UI_Checkbox>(cell, {0, 0, 60, 18});
        box.SetValue(isChecked[name] ? kCheckboxOn : kCheckboxOff);
        box.NotifyWhenChanged(Callback(
            [&isChecked, &box, name] { isChecked[name] = box.GetValue() == kCheckboxOn; }));
    };
    tree->SetSupportUserSelectableCells(true);
    // Choosing row B rebuilds the rows in the midst of the click on its box, and that click must
    // still check the box.
    tree->SetRowsSelectionChangedCallback(Callback([this] { FillAgain(); }));
    for (int const key : {VK_DOWN, VK_TAB, VK_RETURN}) {
        isChecked.clear();
        Fill();
        Paint();
        ClickRow(5, 10);
        ClickRow(1, 80);
        EXPECT_TRUE(isChecked["B"]);
        desk.Press(key);
        desk.Press(VK_SPACE);
        EXPECT_TRUE(isChecked["B"]) << key;
    }
}

TEST_F(KeysInRowTest, EnterGoesOnFromTheRowWherePeopleHaveTypedThoughAllAreShownAnewByThat)
{
    addPart = [this](ui::UI_Container& cell, std::string const&) {
        host::Place<UI_TextEdit>(cell, {0, 0, 60, 18}).NotifyWhenChanged(Callback([this] {
            FillAgain();
        }));
    };
    tree->SetSupportUserSelectableCells(true);
    Fill();
    Paint();
    // Chooses F first, so that going on from the old choice would give G, while going on from the
    // edited row B gives C.
    ClickRow(5, 10);
    ClickRow(1, 80);
    desk.Type(L"1");
    desk.Press(VK_RETURN);
    EXPECT_EQ(GetSelected(), "C");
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
    // y 29 lies in row 1. The first click turns "* B" into "B" and replaces the row object, and
    // the second must still count as part of a double click on the same row.
    desk.Click(OnScreen(*tree, {10, 29}), /*times=*/2);
    EXPECT_EQ(opened, "B");
}

// A table whose rows may have the same name, with fields for that and for a note, and a cross. The
// program keeps what it hears, and shows all anew.
class ClipTableTest : public TreeTest {
protected:
    struct Clip {
        int number;
        std::string name, note = {};
    };
    // The values serve as child indices in the cell, so their order must match the order in which
    // AddParts places the parts.
    enum Part { kName, kNote, kCross };
    // When the rows are rebuilt after an edit: inside the field's callback, in a later call on the
    // main thread, or not by HearChange at all, in which case the test does it.
    enum Refresh { kAtOnce, kLater, kByItself };

    ClipTableTest()
    {
        tree->SetWantsKeyboardFocus(true);
        tree->SetAccessibleCellDataFunction(Callback([this](TreeRowP const& row, ULong32) {
            return zylcore::utility::UTF8to16(names[row.get()]);
        }));
        tree->SetRowVisibilityChangedCallback(Callback([this](TreeRowP const& row) {
            if (auto const cell = row->GetCellView(0); cell && cell->ChildSize() == 0)
                AddParts(*cell, numbers[row.get()]);
        }));
        tree->SetColumnWidth(0, 200);
    }

    void Show(std::vector<std::string> const& all)
    {
        clips.clear();
        for (std::string const& name : all)
            clips.push_back({int(clips.size()), name});
        Fill();
        Paint();
        desk.Advance(1000); // the next click is no double click
    }
    void Fill()
    {
        tree->RemoveAllRows(/*silent=*/true);
        // The number must be known before the layout below brings rows into view, because AddParts
        // looks it up. If a new row gets the address of an old one, its entry is overwritten.
        for (Clip const& clip : clips)
            numbers[Append(clip.name).get()] = clip.number;
        tree->LayoutAfterInsertRow(nullptr, /*noSort=*/true);
    }
    POINT Find(ULong32 row, Part part) const // where people click
    {
        return OnScreen(*tree->GetRow(row)->GetCellView(0)->ChildGet(part), {5, 9});
    }
    void Click(ULong32 row, Part part) { desk.Click(Find(row, part)); }
    void TypeOver(std::wstring const& text)
    {
        desk.Press('A', {VK_CONTROL});
        desk.Type(text);
    }

    std::vector<Clip> clips;
    Refresh refresh = kAtOnce;
    bool isSorted = false;
    std::string removed;

private:
    // Callers use the result without a check, so the number must belong to a clip that still
    // exists.
    std::vector<Clip>::iterator Find(int number)
    {
        return std::find_if(
            clips.begin(), clips.end(), [=](Clip const& clip) { return clip.number == number; });
    }
    void AddParts(ui::UI_Container& cell, int number)
    {
        float left = 0;
        for (auto const text : {&Clip::name, &Clip::note}) {
            auto& field = host::Place<UI_TextEdit>(cell, {left, 0, 55, 18});
            field.SetValue(zylcore::utility::UTF8to16((*Find(number)).*text));
            // The callbacks keep the number and not a row or an iterator, which a rebuild or a
            // sort would make useless. The text is stored before HearChange, which may take out
            // this very field.
            field.NotifyWhenChanged(Callback([this, text, number, &field] {
                (*Find(number)).*text = zylcore::utility::UTF16to8(field.GetValue());
                HearChange();
            }));
            left += 60;
        }
        auto& cross = host::Place<UI_TextButton>(cell, {left, 0, 20, 18});
        cross.NotifyWhenChanged(
            Callback([this, number] { removed += Find(number)->name + std::to_string(number); }));
    }
    void HearChange()
    {
        auto const show = [this] {
            if (isSorted)
                std::stable_sort(clips.begin(), clips.end(),
                    [](Clip const& a, Clip const& b) { return a.name < b.name; });
            Fill();
        };
        if (refresh == kAtOnce)
            show();
        else if (refresh == kLater)
            zylcore::threads::AsyncCallFromMainThread(show);
    }

    std::map<UI_MultiColumnTreeRow const*, int> numbers;
};

// Which others have the same name, or which is sorted elsewhere by that
TEST_F(ClipTableTest, PeopleGoOnInTheRowThatTheyHaveNamed)
{
    for (bool const sorts : {false, true}) {
        for (Refresh const when : {kAtOnce, kLater}) {
            for (bool const byTab : {false, true}) {
                SCOPED_TRACE(testing::Message() << sorts << when << byTab);
                isSorted = sorts;
                refresh = when;
                Show(sorts ? std::vector<std::string>{"Ant", "Cat", "Dog", "Fox"}
                           : std::vector<std::string>(4, "Clip"));
                Click(1, kName);
                TypeOver(L"Zoo");
                // The click aims at the note of the row being renamed. Leaving the name field
                // makes it Zoo, and with sorting it moves to index 3 while Dog takes its old
                // place; the note must follow clip number 1.
                byTab ? desk.Press(VK_TAB) : Click(1, kNote);
                Paint();
                TypeOver(L"wide");
                desk.Press(VK_RETURN);
                Paint();
                auto const& named = clips[sorts ? 3 : 1];
                EXPECT_EQ(named.name + std::to_string(named.number) + named.note, "Zoo1wide");
            }
        }
    }
}

TEST_F(ClipTableTest, PeopleFinishAWordThoughATimerShowsAllAnew)
{
    refresh = kByItself;
    Show({"Ant", "Cat", "Dog"});
    Click(1, kName);
    TypeOver(L"Har");
    // Rebuilds from clips, where the name is still Cat, so the unfinished "Har" has to be carried
    // over into the new field.
    zylcore::threads::AsyncCallFromMainThread([this] { Fill(); });
    Paint();
    desk.Type(L"bour");
    desk.Press(VK_RETURN);
    EXPECT_EQ(clips[1].name, "Harbour");
}

// What they type in an inspector takes the row out on which they click next.
TEST_F(ClipTableTest, NobodyGetsWhatPeopleTypeForARowThatHasGone)
{
    refresh = kByItself;
    Show({"Ant", "Cat", "Dog"});
    auto const reel = ControlTest::Show(new UI_TextEdit, {220, 10, 100, 20});
    reel->NotifyWhenChanged(Callback([this] {
        clips.erase(clips.begin() + 1);
        Fill();
    }));
    ControlTest::Click(*reel);
    desk.Type(L"2");
    // This click ends the edit in reel, which takes out Cat and brings Dog under the pointer.
    // "wide" was meant for Cat and must not end up in Dog's note.
    Click(1, kNote);
    desk.Type(L"wide");
    desk.Press(VK_RETURN);
    EXPECT_EQ(clips[1].note, "");
}

TEST_F(ClipTableTest, ACrossRemovesNoneOfTheSameNameInPlaceOfOneThatHasGone)
{
    Show({"Reel", "Reel", "Titles"});
    desk.MoveTo(Find(0, kCross));
    desk.Hold(VK_LBUTTON);
    zylcore::threads::AsyncCallFromMainThread([this] {
        // The second Reel moves under the held button. It has the same name but the number 1, so
        // letting go must do nothing.
        clips.erase(clips.begin());
        Fill();
    });
    Paint();
    desk.Release(VK_LBUTTON);
    EXPECT_EQ(removed, "");
}

// Its owner takes them out and puts them back in pieces, and people see each.
TEST_F(ClipTableTest, APressWaitsForItsRow)
{
    Show({"Ant", "Cat", "Dog"});
    desk.MoveTo(Find(2, kCross));
    desk.Hold(VK_LBUTTON);
    auto const all = clips;
    // First Ant alone, then all three: Dog is missing for one paint, and the press must still
    // count when it is back.
    for (std::size_t const count : {1, 3}) {
        zylcore::threads::AsyncCallFromMainThread([&, count] {
            clips.assign(all.begin(), all.begin() + std::ptrdiff_t(count));
            Fill();
        });
        Paint();
    }
    desk.Release(VK_LBUTTON);
    EXPECT_EQ(removed, "Dog2");
}

TEST_F(ClipTableTest, WhatIsInAPressedRowGoesWithItsTree)
{
    Show({"Ant"});
    Click(0, kCross);
    // A weak reference shows whether anything, such as a remembered press, still holds the cell
    // once the tree has gone. The check that follows makes sure that the cell was there to begin
    // with.
    ui::WeakNode<ui::UI_Node> const cell(tree->GetRow(0)->GetCellView(0).get());
    EXPECT_TRUE(cell);
    content->ChildRemove(tree);
    tree = nullptr;
    Paint();
    EXPECT_FALSE(cell);
}

} // namespace zylui::controls
