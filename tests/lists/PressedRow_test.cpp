/*
 * Drives a list box and a tree showing the same names with simulated input, while the rows in use
 * are thrown away and built again. In many tests a control's callback updates data kept outside
 * the rows, and Fill then rebuilds both views from it, at once or a little later. The checks ask
 * whether focus, a click, a drag or the selection still reached the row that people meant. addPart
 * decides which control a row gets, so it must be set before Fill.
 */
#include "support/TreeTest.h"
#include "zylcore/text/Convert.h"
#include "zylcore/threads/Threads.h"
#include "zylui/containers/UI_ScrollView.h"
#include "zylui/controls/UI_Checkbox.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/entry/UI_HotTextEdit.h"
#include "zylui/lists/UI_ListBox.h"
#include "zylui/numbers/UI_HotTextNumber.h"
#include "zylui/popups/UI_Popup.h"
#include "zylui/sliders/UI_Slider.h"

#include <algorithm>
#include <array>
#include <map>

namespace zylui::controls {

// People type or check a box, and go on to another row. The owner makes all rows anew as he hears
// of it.
class PressedRowTest : public TreeTest {
protected:
    using Names = std::vector<std::string>;

    PressedRowTest()
    {
        list->Init();
        // Tests use one y for both views: 19 * row + 10 is about the middle of a row, so row 3 is
        // at 67.
        list->SetRowHeight(19);
        tree->SetAccessibleCellDataFunction(Callback([this](TreeRowP const& row, ULong32) {
            return zylcore::utility::UTF8to16(names[row.get()]);
        }));
        // Tree rows get their control here, once there is a view for cell 1, and not in Fill as
        // list rows do.
        tree->SetRowVisibilityChangedCallback(Callback([this](TreeRowP const& row) {
            if (auto const cell = row->GetCellView(1); cell && addPart)
                addPart(*cell, /*left=*/0, names[row.get()]);
        }));
    }

    // Rebuilds both views, whichever one is being used, and often runs inside the callback of a
    // control whose row it removes. Callers therefore store the new value first, as the new
    // controls are made from it.
    void Fill(Names const& rows)
    {
        tree->RemoveAllRows(/*silent=*/true);
        list->ClearItems();
        for (std::string const& row : rows) {
            Append(row);
            list->AppendItem(zylcore::utility::UTF8to16(row));
            // The 70 puts the control under clicks at x = 80, and tells a list row from a tree
            // row, which gets 0.
            if (addPart)
                addPart(*list->GetItem(list->CountItems() - 1), /*left=*/70, row);
        }
        tree->LayoutAfterInsertRow(nullptr, /*noSort=*/true);
    }
    void AddField(ui::UI_Container& row, float left, std::string const& name)
    {
        auto const field = Add<UI_TextEdit>(row, {left, 0, 40, 18});
        field->SetValue(zylcore::utility::UTF8to16(name));
        // Installed after SetValue, so that the first text is not heard as a change. The callback
        // keeps the name the row was built with, by which handlers find the old entry.
        field->NotifyWhenChanged(Callback([this, name, field = field.get()] {
            renamed = field;
            onRenamed(name, zylcore::utility::UTF16to8(field->GetValue()));
        }));
    }

    // Ctrl+A selects the old text, so typing replaces it. The keys go to whatever has focus, so a
    // click or Tab must come first.
    void TypeOver(std::wstring const& text)
    {
        desk.Press('A', {VK_CONTROL});
        desk.Type(text);
    }

    // The point is in the first row and within the list's control, 70 to 110. The hit is used
    // unchecked, so something must be there.
    static ui::UI_Node* FindFirstBox(ui::UI_Node& view)
    {
        PointT<float> point(75, 10);
        return view.GetChildHit(/*recursive=*/true, /*skipNativeChildren=*/false, &point)
            .second->get();
    }
    // Joins the selections of both views, so a match with one name also shows that the other view
    // has none.
    std::string GetChosen() const
    {
        std::string chosen = GetSelected();
        for (auto const place : list->GetSelectedItems())
            chosen += zylcore::utility::UTF16to8(list->GetItem(place)->GetItemLabel()->GetValue());
        return chosen;
    }

    using AddPart = std::function<void(ui::UI_Container& row, float left, std::string const& name)>;
    AddPart const addField = [this](
                                 auto& row, float left, auto& name) { AddField(row, left, name); };
    AddPart addPart;
    // Must be set before a field reports, as calling an empty std::function throws.
    std::function<void(std::string const& name, std::string const& next)> onRenamed;
    UI_TextEdit* renamed = nullptr; // its field
    boost::intrusive_ptr<UI_ListBox> const list =
        Show(new UI_ListBox(false, false, false, false), {220, 10, 170, 191});
    // Declared after list, which it reads. The drag test indexes its own arrays in this order,
    // list and then tree.
    std::array<ui::UI_Node*, 2> const views{list.get(), tree.get()};
};

// As with names in a table, which stay in their order
TEST_F(PressedRowTest, PeopleGoFromOneFieldToTheNext)
{
    addPart = addField;
    for (ui::UI_Node* const view : views) {
        for (bool const sorts : {false, true}) {
            SCOPED_TRACE(testing::Message() << view->UI_GetNodeID() << sorts);
            Names rows{"B", "C", "D", "E"};
            onRenamed = [&](std::string const& name, std::string const& next) {
                *std::find(rows.begin(), rows.end(), name) = next;
                if (sorts)
                    std::sort(rows.begin(), rows.end());
                Fill(rows);
            };
            Fill(rows);
            Paint();
            // The click on row 1 takes focus from the field in row 3, whose report rebuilds the
            // rows while that click is under way.
            for (auto const& [row, letter] : {std::pair(3, L"A"), {1, L"Z"}}) {
                Click(*view, {80, 19.f * float(row) + 10});
                TypeOver(letter);
            }
            desk.Press(VK_RETURN);
            // With sorting, E turned to A gives A, B, C, D, and C moves from row 1 to row 2. The
            // click was meant for C, so C becomes Z; going by place would change B and give A, C,
            // D, Z.
            EXPECT_EQ(rows, sorts ? Names({"A", "B", "D", "Z"}) : Names({"B", "Z", "D", "A"}));
        }
    }
}

// Makes the same drag twice, and the second time puts a row above C halfway. C then moves down by
// a row, away from the pointer, yet its value must end as in the undisturbed drag.
TEST_F(PressedRowTest, AValueIsDraggedAsFarAsTheHandGoesThoughItsRowMoves)
{
    std::array<UI_HotTextNumber*, 2> values{}; // of C, as in `views`
    addPart = [&](ui::UI_Container& row, float left, std::string const& name) {
        auto const value = Add<UI_HotTextNumber>(row, {left, 0, 40, 18});
        value->SetMaxValue(1000);
        value->SetValue(500);
        if (name == "C")
            values[left > 0 ? 0 : 1] = value.get();
    };
    std::function<void()> const comeAbove[] = {
        [this] { list->InsertItem(0, L"A"); },
        [this] {
            tree->CreateAndInsertRow(nullptr, nullptr, /*noLayout=*/false, /*noSort=*/true, true);
        },
    };
    for (std::size_t i = 0; i < views.size(); ++i) {
        SCOPED_TRACE(views[i]->UI_GetNodeID());
        double dragged[2];
        for (bool const moves : {false, true}) {
            Fill({"B", "C", "D"});
            Paint();
            auto const* const value = values[i];
            desk.MoveTo(OnScreen(*views[i], {80, 29}));
            desk.Hold(VK_LBUTTON);
            // A first step before the row comes in, so that the drag is already under way by then.
            desk.MoveTo(OnScreen(*views[i], {85, 24}));
            if (moves)
                comeAbove[i]();
            Paint();
            desk.MoveTo(OnScreen(*views[i], {90, 19}));
            desk.Release(VK_LBUTTON);
            dragged[moves] = value->GetValue();
        }
        // Without this, two drags that did nothing would both give 500 and pass.
        EXPECT_NE(dragged[0], 500);
        EXPECT_EQ(dragged[1], dragged[0]);
    }
}

// The chosen one comes first, which is out of view.
TEST_F(PressedRowTest, ADoubleClickPressesNothingElseThoughItsRowLeavesTheView)
{
    // The tree shows five rows and starts at y 100, right under the button. With D at the top, the
    // click at y 30 hits E. Selecting E sorts it to first place, three rows or 57 above the top if
    // the scroll position stays, which is about y 53 on the button. A second click that went after
    // the row would press it.
    tree->UI_SetLocalRectF({10, 100, 200, 96});
    Show(new UI_TextButton, {10, 10, 200, 90})->NotifyWhenChanged(OnMessage("pressed"));
    Fill({"A", "B", "C", "D", "E", "F", "G", "H", "I", "J"});
    tree->SetRowSortingFunction(Callback(
        [this](auto* a, auto* b) { return tree->IsRowSelected(a) && !tree->IsRowSelected(b); }));
    tree->SetRowsSelectionChangedCallback(Callback([this] { tree->SortTree(); }));
    tree->SetRowSingleClickUpCallback(
        Callback([this](TreeRowP const&, auto const&, auto, ULong32) { heard.push_back("up"); }));
    tree->ScrollRowIntoView(tree->GetRow(3), /*alignTop=*/true, 0);
    Paint();
    desk.Click(OnScreen(*tree, {60, 30}), /*times=*/2);
    EXPECT_THAT(PopHeard(), testing::ElementsAre("up", "up"));
}

TEST_F(PressedRowTest, KeysLeadFromRowToRow)
{
    Names rows;
    std::map<std::string, bool> isChecked;
    std::function<void()> onChecked;
    tree->SetWantsKeyboardFocus(true);
    onRenamed = [&](std::string const& name, std::string const& next) {
        *std::find(rows.begin(), rows.end(), name) = next;
        Fill(rows);
    };
    AddPart const addBox = [&](ui::UI_Container& row, float left, std::string const& name) {
        auto const box = Add<UI_Checkbox>(row, {left, 0, 40, 18});
        box->SetWantsKeyboardFocus(true);
        // The state is kept by name outside the box, since a rebuild gives the row a new one.
        box->SetChecked(isChecked[name]);
        box->NotifyWhenChanged(Callback([&, name, box = box.get()] {
            // Stored before Fill, whose new boxes read it. onChecked runs after Fill and so acts
            // on the new rows.
            isChecked[name] = box->IsChecked();
            Fill(rows);
            if (onChecked)
                onChecked();
        }));
    };
    for (ui::UI_Node* const view : views) {
        SCOPED_TRACE(view->UI_GetNodeID());
        rows = {"B", "C", "D", "E"};
        addPart = addField;
        Fill(rows);
        Paint();
        Click(*view, {80, 10});
        for (auto const* const name : {L"X", L"Y", L"Z"}) {
            TypeOver(name);
            // Leaving the field reports its text and rebuilds the rows, yet focus must land in the
            // next row's new field.
            desk.Press(VK_TAB);
        }
        EXPECT_EQ(rows, Names({"X", "Y", "Z", "E"}));

        addPart = addBox;
        isChecked.clear();
        Fill(rows);
        Paint();
        Click(*view, {80, 10});
        // The click has checked X already, so two rounds are enough for Y and Z.
        for (int i = 0; i < 2; ++i) {
            desk.Press(VK_TAB);
            desk.Press(VK_SPACE);
        }
        EXPECT_TRUE(isChecked["X"] && isChecked["Y"] && isChecked["Z"] && !isChecked["E"]);

        // The owner moves focus to the view itself after the rebuild, and a return to the box must
        // not undo that.
        onChecked = [&] { view->UI_GainKeyboardFocus(ui::kFocusRestored); };
        desk.Press(VK_SPACE);
        EXPECT_TRUE(view->UI_HasKeyboardFocus(/*leafOnly=*/true));

        FindFirstBox(*view)->UI_GainKeyboardFocus(ui::kFocusAdvance);
        auto const field = Show(new UI_TextEdit, {10, 220, 100, 20}); // of the next page
        // Here the view goes away with the focused box in it, and Tab must still find the field
        // that is left.
        onChecked = [&] { content->ChildRemove(view); };
        desk.Press(VK_SPACE);
        desk.Press(VK_TAB);
        desk.Type(L"a");
        EXPECT_EQ(field->GetValue(), L"a");
        content->ChildRemove(field);
        // The handler refers to this round's view, so it must not live on into the next round.
        onChecked = nullptr;
    }
}

TEST_F(PressedRowTest, WhoChangesARowByTheMouseGoesOnThereByKeys)
{
    Names const rows{"B", "C", "D"};
    std::map<std::string, int> values;
    // Keeps each control's value by name over a rebuild. The value goes in before the callback, so
    // that setting it does not start another Fill.
    auto const follow = [&](auto const& control, std::string const& name) {
        control->SetWantsKeyboardFocus(true);
        control->SetValue(values[name]);
        control->NotifyWhenChanged(Callback([&, name, control = control.get()] {
            values[name] = static_cast<int>(control->GetValue());
            Fill(rows);
        }));
    };
    for (ui::UI_Node* const view : views) {
        SCOPED_TRACE(view->UI_GetNodeID());
        addPart = [&](ui::UI_Container& row, float left, std::string const& name) {
            auto const slider = Add<UI_Slider>(row, {left, 0, 100, 18}, kSliderPointsUp, false);
            slider->SetExtent({0, 100});
            follow(slider, name);
        };
        values.clear();
        Fill(rows);
        Paint();
        // In the list, x 120 is 50 into the slider, about the middle, so Right has room to raise
        // the value.
        Click(*view, {120, 29});
        int const clicked = values["C"];
        EXPECT_GT(clicked, 0);
        desk.Press(VK_RIGHT);
        EXPECT_GT(values["C"], clicked);

        addPart = [&](ui::UI_Container& row, float left, std::string const& name) {
            auto const popup = Add<UI_Popup>(row, {left, 0, 60, 18});
            popup->SetItems({L"Cut", L"Wipe", L"Fade"});
            follow(popup, name);
        };
        // Otherwise C would start from the slider's value, which fits no place among three items.
        values.clear();
        Fill(rows);
        Paint();
        for (int i = 0; i < 2; ++i) {
            // The keys are queued before the popup opens, and choose while it is open. Each round
            // goes one item down: the click takes C from 0 to 1, and Space takes it to 2, which
            // needs focus on the rebuilt popup.
            desk.Later([this] { desk.Press(VK_DOWN); });
            desk.Later([this] { desk.Press(VK_RETURN); });
            i == 0 ? Click(*view, {80, 29}) : desk.Press(VK_SPACE);
        }
        EXPECT_EQ(values["C"], 2);
    }
}

TEST_F(PressedRowTest, KeysLeadFromRowToRowWhoseOwnerShowsAllAnewAMomentLater)
{
    addPart = addField;
    // Tab hands in the text and moves on, Return leaves the move to a Tab after it, and VK_LBUTTON
    // stands for a click on the next row.
    for (int const key : {VK_TAB, VK_RETURN, VK_LBUTTON}) {
        for (ui::UI_Node* const view : views) {
            SCOPED_TRACE(testing::Message() << view->UI_GetNodeID() << key);
            Names rows{"B", "C", "D", "E"};
            onRenamed = [&](std::string const& name, std::string const& next) {
                *std::find(rows.begin(), rows.end(), name) = next;
                // Posted and not called, so the callback returns with the old rows still in place.
                // As rows has the new name by then, an old field must not report twice: find would
                // no longer meet its name.
                zylcore::threads::AsyncCallFromMainThread([&] { Fill(rows); });
            };
            Fill(rows);
            Paint();
            desk.Advance(1000);
            Click(*view, {80, 10});
            float y = 10;
            for (auto const* const name : {L"X", L"Y", L"Z"}) {
                TypeOver(name);
                if (key == VK_LBUTTON) {
                    desk.Advance(1000);
                    Click(*view, {80, y += 19});
                    continue;
                }
                desk.Press(key);
                if (key == VK_RETURN)
                    desk.Press(VK_TAB);
            }
            EXPECT_EQ(rows, Names({"X", "Y", "Z", "E"}));
        }
    }
}

TEST_F(PressedRowTest, OwnersMayMakeAllRowsAnewAsTheyHearWhereTheKeysAre)
{
    // If going back to a field after a rebuild were heard as a new change of focus, each Fill
    // could ask for the next. The 50th call posts nothing, so the test still ends, and its check
    // fails.
    constexpr int kEndless = 50;
    int fills = 0;
    addPart = [&](ui::UI_Container& row, float left, std::string const& name) {
        AddField(row, left, name);
        row.ChildGet(row.ChildSize() - 1)->InstallFocusChangedFunction(Callback([&] {
            if (++fills < kEndless)
                zylcore::threads::AsyncCallFromMainThread([&] { Fill({"B", "C"}); });
        }));
    };
    Fill({"B", "C"});
    Paint();
    Click(*list, {80, 10});
    desk.Run();
    EXPECT_LT(fills, kEndless);
}

TEST_F(PressedRowTest, PeopleTurnTheWheelAndGoOnByKeys)
{
    // Fourteen rows are 266 high, more than the list's 191, so the wheel has somewhere to go.
    Names const rows{"A", "B", "C", "D", "E", "F", "G", "H", "I", "J", "K", "L", "M", "N"};
    int checked = 0;
    addPart = [&](ui::UI_Container& row, float left, std::string const&) {
        auto const box = Add<UI_Checkbox>(row, {left, 0, 40, 18});
        box->SetWantsKeyboardFocus(true);
        box->NotifyWhenChanged(Callback([&] {
            ++checked;
            Fill(rows);
        }));
    };
    Fill(rows);
    Paint();
    for (ui::UI_Node* const view : views) {
        checked = 0;
        Click(*view, {80, 19 * 5 + 10});
        desk.Wheel(-1);
        for (int i = 0; i < 2; ++i)
            desk.Press(VK_SPACE);
        // One from the click and two from Space; fewer would mean that the wheel or a rebuild lost
        // the focus.
        EXPECT_EQ(checked, 3) << view->UI_GetNodeID();
    }
}

TEST_F(PressedRowTest, TabGoesOnFromWherePeoplePressedEnter)
{
    Names rows;
    std::string typed;
    bool isName = false; // of the row, or a remark
    auto const hear = [&](std::string const& name, std::string const& next) {
        typed += name + next;
        if (isName)
            *std::find(rows.begin(), rows.end(), name) = next;
        Fill(rows);
    };
    onRenamed = hear;
    AddPart const addHotText = [&](ui::UI_Container& row, float left, std::string const& name) {
        auto const text = Add<UI_HotTextEdit>(row, {left, 0, 40, 18});
        text->SetWantsKeyboardFocus(true);
        text->SetText(L"remark", /*makeValueKnown=*/true);
        text->NotifyWhenChanged(Callback(
            [=, text = text.get()] { hear(name, zylcore::utility::UTF16to8(text->GetText())); }));
    };
    for (ui::UI_Node* const view : views) {
        // Rounds 0 and 1 use plain fields, 2 and 3 hot text. Odd rounds rename the row, even ones
        // leave the names alone.
        for (int i = 0; i < 4; ++i) {
            SCOPED_TRACE(testing::Message() << view->UI_GetNodeID() << i);
            isName = i % 2 == 1;
            addPart = i < 2 ? addField : addHotText;
            rows = {"B", "C", "D", "E"};
            Fill(rows);
            Paint();
            Click(*view, {80, 10});
            for (auto const* const text : {L"x", L"y", L"z"}) {
                TypeOver(text);
                desk.Press(VK_RETURN);
                desk.Press(VK_TAB);
            }
            // Return has rebuilt the rows before Tab comes, so Tab must go on from the row that
            // was left. Each pair is a row and its text, and a second report at Tab would show up
            // here too.
            EXPECT_EQ(std::exchange(typed, ""), "BxCyDz");
        }
    }
}

// The first row that they see
TEST_F(PressedRowTest, PeopleRenameAGroupAndChooseARowInIt)
{
    Names groups{"Film", "Sound", "Bin", "Stills", "Titles"};
    int const clips = 5; // in each
    auto const fill = [&] {
        tree->RemoveAllRows(/*silent=*/true);
        // Runs on over the groups, so clip names are unique and the same after each fill: Bin has
        // 10 to 14.
        int next = 0;
        for (std::string const& name : groups) {
            TreeRowP const group = Append(name);
            for (int clip = 0; clip < clips; ++clip)
                Append("Clip " + std::to_string(next++), group);
        }
        tree->LayoutAfterInsertRow(nullptr, /*noSort=*/true);
    };
    fill();
    Paint();
    TreeRowP const group = tree->GetRow(2);
    tree->ScrollRowIntoView(group, /*alignTop=*/true, 0);
    Paint();
    auto const field = Add<UI_TextEdit>(*group->GetCellView(0), {0, 0, 60, 18});
    field->NotifyWhenChanged(Callback([&, field = field.get()] {
        groups[2] = zylcore::utility::UTF16to8(field->GetValue());
        fill();
    }));
    field->UI_GainKeyboardFocus(ui::kFocusRestored);
    desk.Type(L"Music");
    // Takes focus from the field, which renames the top row and rebuilds the tree during the
    // click. Clip 10 was at y 30, so it must be chosen; a tree back at its start would have Clip 0
    // there.
    Click(*tree, {50, 30});
    EXPECT_EQ(GetSelected(), ".Clip 10");
    EXPECT_EQ(names[tree->GetVisibleRows().front().get()], "Music");
}

// It is sorted by name, and moves.
TEST_F(PressedRowTest, PeopleRenameAGroupAndChooseARowOfAnotherThatHasTheSame)
{
    Names groups{"Scene 1", "Scene 2", "Scene 3", "Scene 4"};
    auto const fill = [&] {
        tree->RemoveAllRows(/*silent=*/true);
        std::sort(groups.begin(), groups.end());
        for (std::string const& name : groups) {
            TreeRowP const group = Append(name);
            for (char const* const take : {"Take 1", "Take 2"})
                Append(take, group);
        }
        tree->LayoutAfterInsertRow(nullptr, /*noSort=*/true);
    };
    fill();
    Paint();
    auto const field = Show(new UI_TextEdit, {220, 10, 60, 18});
    field->NotifyWhenChanged(Callback([&] {
        // The first entry is Scene 1 until fill sorts, and Scene 2 after that, so this serves for
        // one rename.
        groups.front() = zylcore::utility::UTF16to8(field->GetValue());
        fill();
    }));
    field->UI_GainKeyboardFocus(ui::kFocusRestored);
    desk.Type(L"Scene 9");
    // Row 4 is Take 1 of Scene 2, as a scene takes three rows. Scene 1 becomes Scene 9 and goes
    // last, which leaves Take 1 of Scene 3 in row 4. Neither place nor label tells which was
    // meant, but the parent's name does.
    Click(*tree, {50, 4 * 19 + 10});
    TreeRowList rows;
    tree->GetSelectedRows(rows);
    // Stops here if nothing was chosen, as front() below needs a row.
    ASSERT_EQ(GetSelected(), ".Take 1");
    EXPECT_EQ(names[rows.front()->GetParentRow().get()], "Scene 2");
}

// As when people take the selection back
TEST_F(PressedRowTest, NobodyAsksOwnersWhatNoRowSays)
{
    bool isAsked = false;
    tree->SetSupportMultipleSelections(true);
    tree->SetAccessibleCellDataFunction(Callback([&](TreeRowP const& row, ULong32) {
        // Stays true once a call has come without a row, whatever calls follow.
        isAsked = isAsked || !row;
        return UTF16String(L"Row");
    }));
    Append("A");
    tree->LayoutAfterInsertRow(nullptr, /*noSort=*/true);
    Click(*tree, {50, 10});
    desk.Hold(VK_CONTROL);
    Click(*tree, {50, 10});
    desk.Release(VK_CONTROL);
    EXPECT_EQ(GetSelected(), "");
    EXPECT_FALSE(isAsked);
}

TEST_F(PressedRowTest, PeopleStayInAFieldWhoseTextIsRefused)
{
    addPart = addField;
    std::string accepted;
    onRenamed = [&](std::string const& name, std::string const& next) {
        // Gives focus back during the click that was to leave the field. This handler does not
        // call Fill, so renamed is not replaced.
        if (next == "?")
            renamed->UI_GainKeyboardFocus(ui::kFocusRestored);
        else
            accepted = name + " is " + next;
    };
    Fill({"B", "C"});
    Paint();
    Click(*list, {80, 10});
    TypeOver(L"?");
    Click(*list, {80, 29});
    TypeOver(L"A");
    desk.Press(VK_RETURN);
    // Had focus gone on to row 1, the A would have been typed there, giving "C is A".
    EXPECT_EQ(accepted, "B is A");
}

TEST_F(PressedRowTest, PeopleChooseWhatIsLeftByAFilter)
{
    constexpr int kRows = 2000;
    auto const field = Show(new UI_TextEdit, {10, 220, 100, 20});
    auto const fill = [&] {
        Names rows;
        for (int i = 0; i < kRows; ++i) {
            std::string const row = "Clip " + std::to_string(i);
            if (row.find(zylcore::utility::UTF16to8(field->GetValue())) != std::string::npos)
                rows.push_back(row);
        }
        Fill(rows);
    };
    field->NotifyWhenChanged(Callback(fill));
    std::pair<ui::UI_Node*, boost::intrusive_ptr<UI_ScrollView>> const both[] = {
        {list.get(), list->GetScrollView()}, {tree.get(), tree->GetScrollView()}};
    for (auto const& [view, scrolled] : both) {
        for (auto const* const filter : {L"1495", L"5"}) {
            SCOPED_TRACE(testing::Message() << view->UI_GetNodeID() << filter);
            field->SetValue(L"");
            fill();
            Paint();
            // Brings rows 1490 to 1499 into view at once, since the click below works out its y
            // from what is in view: 28415 less a top of 28310 is 105.
            scrolled->ScrollIntoView({0, 19 * 1490, 1, 190}, /*updateNow=*/true);
            Click(*field);
            desk.Type(filter);
            // Leaving the field applies the filter between aiming and choosing. With 1495 one row
            // is left; with 5 there are 542, and Clip 1495 goes from place 1495 to 365. It must be
            // chosen although its place has changed.
            Click(*view, {50, 19 * 1495 + 10 - scrolled->GetViewedContentRectF().Top()});
            EXPECT_EQ(GetChosen(), "Clip 1495");
        }
    }
}

} // namespace zylui::controls
