/*
 * Exercises a search field with a popup list of recent and saved terms. Typing filters the recent
 * terms and opens the list, arrow keys and clicks put a row into the field, and finishing an edit
 * adds the term to the history. The box works on the same two containers that the fixture holds,
 * so the tests read its changes from them and also refill them directly. Messages are compared in
 * order, and PopHeard is often called just to discard those of the preparation.
 */
#include "zylui/entry/UI_SearchBox.h"

#include "support/FieldTest.h"

namespace zylui::controls {

class UI_SearchBoxTest : public FieldTest {
protected:
    using Heard = std::vector<std::string>;
    using Terms = std::vector<UTF16String>;

    UI_SearchBoxTest()
    {
        Listen(*box);
        box->SetSearchHistory(recent);
        box->SetSavedSearch(saved);
    }

    UI_ListBox& GetList() const { return *box->GetPopup()->GetPopupList(); }
    Terms GetRows() const
    {
        Terms rows;
        for (unsigned long long i = 0; i < GetList().CountItems(); ++i) {
            // A row without a label is the divider and is written as "-"; it takes up an index
            // like the others, and so does a bracketed hint.
            auto const label = GetList().GetItem(i)->GetItemLabel();
            rows.push_back(label ? label->GetValue() : L"-");
        }
        return rows;
    }
    Terms GetRecent() const { return {recent->begin(), recent->end()}; }
    Terms GetSaved() const { return {saved->begin(), saved->end()}; }
    void ClickRow(unsigned long long row, int heldKey = 0)
    {
        if (heldKey != 0)
            desk.Hold(heldKey);
        Click(*GetList().GetItem(row));
        if (heldKey != 0)
            desk.Release(heldKey);
    }

    // Shared with the box through SetSearchHistory, newest term first. The tests rely on this
    // order for row numbers.
    UI_SearchBox::SearchHistory recent = boost::make_shared<std::list<UTF16String>>(
        std::list<UTF16String>{L"Amber", L"Blue", L"Light blue"});
    // A set, so the saved terms are listed in sorted order and not in the order they were saved.
    UI_SearchBox::SavedSearches saved =
        boost::make_shared<std::set<UTF16String>>(std::set<UTF16String>{L"Red", L"White"});
    boost::intrusive_ptr<UI_SearchBox> box =
        Show(new UI_SearchBox(/*isDropDown=*/true, /*hasHistory=*/true), {100, 50, 160, 19});
};

TEST_F(UI_SearchBoxTest, ListsWhatMatchesWhileOneTypes)
{
    ClickText(*box);
    EXPECT_FALSE(box->GetPopup()->IsPopupUp());
    desk.Press('B');
    EXPECT_TRUE(box->GetPopup()->IsPopupUp());
    // A match may lie anywhere in the term and ignores case: "b" finds "Amber", while "bl" drops
    // it. Saved terms are not filtered, so "Red" and "White" stay.
    EXPECT_EQ(GetRows(), (Terms{L"Amber", L"Blue", L"Light blue", L"-", L"Red", L"White"}));
    desk.Press('L');
    EXPECT_EQ(GetRows(), (Terms{L"Blue", L"Light blue", L"-", L"Red", L"White"}));
    desk.Press('X');
    EXPECT_EQ(GetRows(), (Terms{L"[No Recent Terms Matched]", L"-", L"Red", L"White"}));
    EXPECT_EQ(PopHeard(), (Heard{"begin", "continue b", "continue bl", "continue blx"}));
    desk.Advance(4000);
    EXPECT_FALSE(box->GetPopup()->IsPopupUp());

    // Copying changes no text, so it must not bring the list back.
    desk.Press('C', {VK_CONTROL});
    EXPECT_FALSE(box->GetPopup()->IsPopupUp());
    desk.Press('Y');
    desk.Press(VK_RETURN);
    EXPECT_FALSE(box->GetPopup()->IsPopupUp());
    EXPECT_EQ(GetRecent(), (Terms{L"blxy", L"Amber", L"Blue", L"Light blue"}));
    EXPECT_EQ(PopHeard(), (Heard{"continue blxy", "finish blxy", "changed blxy"}));
}

TEST_F(UI_SearchBoxTest, KeepsEachTermOnceAndTheNewestFirst)
{
    struct {
        wchar_t const* typed;
        Terms recent;
    } const cases[] = {
        {L"BLUE", {L"BLUE", L"Amber", L"Light blue"}},
        {L"  ", {L"BLUE", L"Amber", L"Light blue"}},
        {L" Grey\t", {L"Grey", L"BLUE", L"Amber"}},
    };
    // With room for three terms, "BLUE" replaces "Blue" despite the case and moves to the front,
    // blanks are not kept, and " Grey\t" is stored without its white space and pushes out "Light
    // blue".
    box->SetSearchHistoryMaxSize(3);
    for (auto const& c : cases) {
        box->SetValue(c.typed);
        ClickText(*box);
        desk.Press(VK_RETURN);
        EXPECT_EQ(GetRecent(), c.recent);
    }
    // A negative size leaves no recent terms; a size of one leaves the first saved term in sorted
    // order.
    box->SetSearchHistoryMaxSize(-1);
    box->SetSavedSearchMaxSize(1);
    EXPECT_EQ(GetRecent(), Terms());
    EXPECT_EQ(GetSaved(), Terms{L"Red"});
}

TEST_F(UI_SearchBoxTest, ATermIsNewOnceItIsTypedToTheEnd)
{
    ClickText(*box);
    desk.Type(L"Gr");
    box->UI_SetDisabled(true); // while the owner searches
    box->UI_SetDisabled(false);
    desk.Type(L"ey");
    desk.Press(VK_RETURN);
    EXPECT_EQ(GetRecent(), (Terms{L"Grey", L"Amber", L"Blue", L"Light blue"}));
}

TEST_F(UI_SearchBoxTest, ATermIsKeptWhenTheBoxHidesForGood)
{
    ClickText(*box);
    desk.Type(L"Grey");
    box->UI_Show(false); // by a key of the host's
    desk.Run();
    EXPECT_EQ(GetRecent().front(), L"Grey");
}

TEST_F(UI_SearchBoxTest, PeopleMayPickTheNextTermWhileTheOwnerSearches)
{
    box->NotifyWhenChanged(Callback([this] {
        // Presses Down again from within the message about "Blue", so the next pick starts before
        // the last has returned. The messages must still come in order.
        if (box->GetValue() == L"Blue")
            desk.Press(VK_DOWN);
    }));
    ClickText(*box);
    desk.Press(VK_DOWN);
    desk.Press(VK_DOWN);
    EXPECT_EQ(PopHeard(), (Heard{"begin", "changed Amber", "changed Blue", "changed Light blue"}));
    // Ten is the length of "Light blue": the caret stands at its end with nothing selected.
    EXPECT_EQ(box->GetSelection(), (std::pair<std::size_t, std::size_t>(10, 10)));
}

TEST_F(UI_SearchBoxTest, ArrowsGoOnThoughItWasDisabledForTheSearch)
{
    ClickText(*box);
    desk.Press(VK_DOWN);
    // Must not lose the place in the list, or the next Down would pick "Amber" again.
    box->UI_SetDisabled(true);
    box->UI_SetDisabled(false);
    desk.Press(VK_DOWN);
    EXPECT_EQ(box->GetValue(), L"Blue");
}

TEST_F(UI_SearchBoxTest, PicksATermWithOneMessage)
{
    // Rows 0 to 2 are the recent terms, 3 is the divider, 4 and 5 are "Red" and "White". Up from
    // no selection starts at the last row, and the divider is stepped over.
    struct {
        char const* name;
        std::function<void()> act;
        Heard heard;
        bool staysOpen;
    } const cases[] = {
        {"a click", [&] { ClickRow(1); }, {"changed Blue"}, false},
        {"a click on a saved one", [&] { ClickRow(5); }, {"changed White"}, false},
        {"a key", [&] { desk.Press(VK_DOWN); }, {"changed Amber"}, true},
        {"past the divider",
            [&] {
                desk.Press(VK_UP);
                desk.Press(VK_UP);
                desk.Press(VK_UP);
            },
            {"changed White", "changed Red", "changed Light blue"}, true},
        {"past the end",
            [&] {
                desk.Press(VK_UP);
                desk.Press(VK_DOWN);
            },
            {"changed White"}, true},
        {"a key, then a click",
            [&] {
                desk.Press(VK_DOWN);
                ClickRow(1);
            },
            {"changed Amber", "changed Blue"}, false},
        {"the divider", [&] { ClickRow(3); }, {}, true},
        {"with Control", [&] { ClickRow(1, VK_CONTROL); }, {}, true},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        *recent = {L"Amber", L"Blue", L"Light blue"};
        box->SetValue(L"");
        ClickText(*box);
        // Typing and deleting a letter opens the list with an empty text, so it is not filtered
        // and the row numbers hold.
        desk.Press('L');
        desk.Press(VK_BACK);
        EXPECT_TRUE(box->GetPopup()->IsPopupUp());
        PopHeard();
        c.act();
        EXPECT_EQ(PopHeard(), c.heard);
        EXPECT_EQ(box->GetPopup()->IsPopupUp(), c.staysOpen);
        EXPECT_TRUE(box->UI_HasKeyboardFocus(false));
        desk.Press(VK_ESCAPE);
        // "changed" has seven letters, so substr(7) leaves the space and the term: "changed Blue"
        // leads to "cancel Blue". A picked term therefore stays after Escape.
        EXPECT_EQ(
            PopHeard(), Heard{c.heard.empty() ? "cancel" : "cancel" + c.heard.back().substr(7)})
            << "and does not bring back what was there before";
        EXPECT_FALSE(box->GetPopup()->IsPopupUp());
    }
}

TEST_F(UI_SearchBoxTest, SavesAndForgetsTerms)
{
    box->SetAllowDeleteSearches(true);
    ClickText(*box);
    desk.Press('B');
    desk.Press(VK_BACK);
    PopHeard();
    // Shift saves the clicked term, which sorts before "Red". That moves "Red" from row 4 to row
    // 5, where Alt then removes it.
    ClickRow(1, VK_SHIFT);
    EXPECT_EQ(GetSaved(), (Terms{L"Blue", L"Red", L"White"}));
    EXPECT_EQ(GetRows(),
        (Terms{L"Amber", L"Blue", L"Light blue", L"-", L"Blue", L"Red", L"White",
            L"[Alt-Click to Remove a Term]"}));
    ClickRow(5, VK_MENU);
    EXPECT_EQ(GetSaved(), (Terms{L"Blue", L"White"}));
    // Shift and Delete act on the row under the pointer, here "Light blue".
    MoveTo(*GetList().GetItem(2), {5, 5});
    desk.Press(VK_DELETE, {VK_SHIFT});
    EXPECT_EQ(GetRecent(), (Terms{L"Amber", L"Blue"}));
    EXPECT_TRUE(box->GetPopup()->IsPopupUp());

    desk.Press('B');
    MoveTo(*GetList().GetItem(0), {5, 5});
    desk.Press(VK_BACK);
    EXPECT_EQ(GetRecent(), (Terms{L"Amber", L"Blue"})) << "a plain key is for the text";
    EXPECT_EQ(PopHeard(), (Heard{"continue b", "continue"}));
}

TEST_F(UI_SearchBoxTest, TellsHowToSaveWhereNothingIsListed)
{
    struct {
        char const* name;
        Terms recent, saved;
        bool hasSaved, showsInfo;
        Terms rows;
    } const cases[] = {
        {"nothing at all", {}, {}, false, false, {}},
        {"no saved ones", {L"A"}, {}, true, false, {L"A", L"-", L"[Shift-Click to Save a Term]"}},
        {"no recent ones", {}, {L"B"}, true, false, {L"[No Recent Terms]", L"-", L"B"}},
        {"always", {L"A"}, {L"B"}, true, true, {L"A", L"-", L"B", L"[Shift-Click to Save a Term]"}},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        recent->assign(c.recent.begin(), c.recent.end());
        *saved = {c.saved.begin(), c.saved.end()};
        // Without a set of saved terms the list has no divider and no hint, so it may have no
        // rows; then typing must not open it.
        box->SetSavedSearch(c.hasSaved ? saved : nullptr);
        box->SetShowAddDeleteInfoAlways(c.showsInfo);
        box->SetSearchHistoryDisplayMaxSize(6);
        EXPECT_EQ(GetRows(), c.rows);
        ClickText(*box);
        desk.Press(VK_LEFT, {VK_SHIFT});
        desk.Press('A');
        EXPECT_EQ(box->GetPopup()->IsPopupUp(), !c.rows.empty());
        desk.Press(VK_ESCAPE);
    }
}

// The list is another one each time, and people choose its first row.
TEST_F(UI_SearchBoxTest, TellsOfEachSuggestionOfTheProgram)
{
    box = Show(new UI_SearchBox(/*isDropDown=*/true, /*hasHistory=*/false), {100, 100, 160, 19});
    // Plays the program that suggests terms: each change refills the list from the typed text, so
    // "a" gives "apple" and "arown".
    box->NotifyWhenChangedInteractively(Callback([this] {
        GetList().ClearItems();
        GetList().AppendItem(box->GetValue() + L"pple");
        GetList().AppendItem(box->GetValue() + L"rown");
    }));
    Terms chosen;
    auto const pick = [this](int key, int way) { // by a click, or by keys, maybe after a while
        if (way == 0)
            return ClickRow(0);
        if (way == 2)
            desk.Advance(6000); // the list has gone
        desk.Press(VK_DOWN);
        desk.Press(key);
    };
    box->GetPopup()->NotifyWhenChanged(
        Callback([&] { chosen.push_back(GetRows().at(*GetList().GetSelectedItems().begin())); }));
    for (int const way : {0, 1, 2}) {
        SCOPED_TRACE(way);
        for (auto const* const letter : {L"a", L"b", L"b"}) { // also of the same
            ClickText(*box);
            desk.Press('A', {VK_CONTROL});
            desk.Type(letter);
            pick(VK_RETURN, way);
            desk.Advance(1000);
        }
        // Choosing "bpple" twice in a row has to be told twice. The exchange also empties chosen
        // for the check of Escape below.
        EXPECT_EQ(std::exchange(chosen, {}), (Terms{L"apple", L"bpple", L"bpple"}));
        ClickText(*box);
        desk.Type(L"c");
        // Escape has no counterpart by mouse, so way 0 uses the keys here. Moving to a row without
        // Return is not a choice.
        pick(VK_ESCAPE, std::max(way, 1));
        EXPECT_EQ(chosen, Terms());
    }
}

TEST_F(UI_SearchBoxTest, HasRoomForItsPictures)
{
    EXPECT_EQ(box->GetPopup()->UI_GetLocalRectF(true), RectT<float>(1, 0, 32, 19));
    auto const& clearButton = *box->ChildGet(1)->ChildGet(0);
    EXPECT_EQ(clearButton.UI_GetLocalRectF(true), RectT<float>(0, 1, 15, 15));
}

TEST_F(UI_SearchBoxTest, ItsLettersAreAsHighAsInAnyField)
{
    auto const field = Show(new UI_TextEdit, {100, 100, 160, 19});
    EXPECT_EQ(box->ChildGet(0)->UI_GetLocalRectF(true).Height(),
        field->ChildGet(0)->UI_GetLocalRectF(true).Height());
}

TEST_F(UI_SearchBoxTest, ItsButtonOpensTheListAndKeepsTheTyping)
{
    Show(new UI_TextEdit, {100, 80, 160, 19});
    ClickText(*box);
    desk.Press('L');
    PopHeard();
    Click(*box->GetPopup());
    EXPECT_FALSE(box->GetPopup()->IsPopupUp()) << "it was open for the typing";
    desk.Advance(200);
    Click(*box->GetPopup());
    EXPECT_TRUE(box->GetPopup()->IsPopupUp());
    // A list opened by its button stays, unlike one opened by typing, which goes away after a
    // while.
    desk.Advance(10000);
    EXPECT_TRUE(box->GetPopup()->IsPopupUp());
    EXPECT_EQ(PopHeard(), Heard());
    desk.Press(VK_TAB);
    EXPECT_FALSE(box->GetPopup()->IsPopupUp());
    EXPECT_EQ(PopHeard(), (Heard{"finish l", "changed l"}));
}

TEST_F(UI_SearchBoxTest, IsAPlainFieldWithoutItsList)
{
    auto const plain = Show(new UI_SearchBox(false, false), {100, 80, 160, 19});
    Listen(*plain);
    ClickText(*plain);
    desk.Type(L"ab");
    desk.Press(VK_DOWN);
    desk.Press(VK_RETURN);
    EXPECT_FALSE(plain->GetPopup()->IsPopupUp());
    EXPECT_EQ(PopHeard(), (Heard{"begin", "continue a", "continue ab", "finish ab", "changed ab"}));
}

TEST_F(UI_SearchBoxTest, ListsWhatMatchesInAnyScript)
{
    *recent = {L"Blue", L"赤い部屋", L"אדום"};
    for (auto const& [typed, match] :
        {std::pair(L"赤い", L"赤い部屋"), std::pair(L"אד", L"אדום")}) {
        ClickText(*box);
        desk.Type(typed);
        EXPECT_TRUE(box->GetPopup()->IsPopupUp());
        EXPECT_EQ(GetRows().front(), match);
        desk.Press(VK_DOWN);
        EXPECT_EQ(box->GetValue(), match);
        desk.Press(VK_ESCAPE);
        // Escape keeps the picked term, so the field is emptied for the next script.
        box->SetValue(L"");
    }
}

// What it throws is reported, and the next selection is the program's own.
TEST_F(UI_SearchBoxTest, AListenerMayFail)
{
    bool fails = false;
    box->NotifyWhenChanged(Callback([&] {
        // The flag falls before the throw, so the listener fails once and the test can see that it
        // was called.
        if (std::exchange(fails, false))
            throw std::runtime_error("expected");
    }));
    for (bool const byMouse : {false, true}) {
        ClickText(*box);
        desk.Press('B');
        fails = true;
        if (byMouse)
            ClickRow(1);
        else
            desk.Press(VK_DOWN);
        EXPECT_FALSE(fails);
        PopHeard();
        // Selecting from code must stay silent; a mark left over from the pick that failed would
        // make it look like a choice by people.
        GetList().DeselectAllItems();
        GetList().SelectItem(0, /*replace=*/true, /*select=*/true);
        EXPECT_EQ(PopHeard(), Heard());
        desk.Press(VK_ESCAPE);
        box->SetValue(L"");
    }
}

TEST_F(UI_SearchBoxTest, OwnersMayRemoveItsButton)
{
    ClickText(*box);
    box->ChildRemove(box->GetPopup());
    testing::internal::CaptureStderr();
    desk.Press('B');
    // Down still picks a term after the popup has left the box, and nothing may be reported to
    // stderr.
    desk.Press(VK_DOWN);
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "");
    EXPECT_EQ(PopHeard(), (Heard{"begin", "continue b", "changed Amber"}));
}

TEST_F(UI_SearchBoxTest, OwnersMayRemoveItWithEachMessage)
{
    for (char const* const step : {"begin", "continue", "changed Blue", "finish", "cancel"}) {
        SCOPED_TRACE(step);
        *recent = {L"Amber", L"Blue"};
        auto const list = box->GetPopup()->GetPopupList(); // outlives it
        auto const removeAt = [&, step] {
            // heard.back() is the message being told now, which the listener from Listen recorded
            // beforehand; rfind from position 0 tests whether it starts with step.
            if (box && heard.back().rfind(step, 0) == 0) {
                content->ChildRemove(box);
                box = nullptr;
            }
        };
        box->NotifyWhenChangedInteractively(Callback(removeAt));
        box->NotifyWhenChanged(Callback(removeAt));
        ClickText(*box);
        desk.Press('B');
        // The text "b" leaves "Amber" and "Blue", so row 1 is "Blue". An earlier step may have
        // removed the box already.
        if (box && step == std::string("changed Blue"))
            ClickRow(1);
        desk.Press(step == std::string("cancel") ? VK_ESCAPE : VK_RETURN);
        EXPECT_EQ(box, nullptr);
        // The list is still held here, and a selection in it must not reach the box that is gone.
        list->SelectItem(0, true, true);

        box = Show(new UI_SearchBox(true, true), {100, 50, 160, 19});
        box->SetSearchHistory(recent);
        Listen(*box);
    }
}

} // namespace zylui::controls
