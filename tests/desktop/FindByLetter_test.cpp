/*
 * Presses real keys under several keyboard layouts and checks that a list box, a popup and a tree
 * go to the row whose text begins with what was typed. The fixture fills the three controls with
 * the same texts in the same order, so one row number serves for them all. ExpectToFind gives them
 * the focus in turn and calls the press it was handed, which is an xdotool command in the first
 * test and the playback of a recorded script in the second. A layout set by setxkbmap holds for
 * the whole display until the next one is set.
 */
#include "Hand.h"
#include "RealControlTest.h"
#include "zylui/automation/ActionRecorder.h"
#include "zylui/automation/ActionSerializer.h"
#include "zylui/lists/UI_ListBox.h"
#include "zylui/lists/UI_MultiColumnTree.h"
#include "zylui/popups/UI_Popup.h"

#include <map>

namespace zylui::controls {

class FindByLetterTest : public RealControlTest {
protected:
    FindByLetterTest()
    {
        std::vector<UTF16String> const texts = {
            L"Plan", L"24 images", L"Łódź", L"შენახვა", L"Última", L"Scenes"};
        list->Init();
        popup->SetWantsKeyboardFocus(true);
        popup->SetKeyboardSearchableWhenNotEditable(true);
        popup->SetItems({texts.begin(), texts.end()});
        tree->SetWantsKeyboardFocus(true);
        tree->Init(Flags<ULong32>());
        // The tree gets its texts from mRows through this callback, so a row can only be found
        // once the map knows it.
        tree->SetCellSortDataFunction(
            Callback([this](TreeRowP row, ULong32) { return mRows[row]; }));
        for (auto const& text : texts) {
            list->AppendItem(text);
            mRows[tree->CreateAndAppendRow(nullptr, /*noLayout=*/true, false)] = text;
        }
        tree->LayoutAfterAppendRow(nullptr);
    }

    // In each of them, whatever the call presses there
    void ExpectToFind(std::size_t row, std::function<void()> const& press)
    {
        list->UI_GainKeyboardFocus(ui::kFocusMouse);
        press();
        EXPECT_TRUE(Await([&] { return list->GetSelectedItems().count(row); })) << "in a list";
        popup->UI_GainKeyboardFocus(ui::kFocusMouse);
        press();
        EXPECT_TRUE(Await([&] { return popup->GetValue() == static_cast<long long>(row); }))
            << "in a popup";
        tree->UI_GainKeyboardFocus(ui::kFocusMouse);
        press();
        EXPECT_TRUE(Await([&] { return tree->IsRowSelected(tree->GetRow(row)); })) << "in a tree";
    }

    boost::intrusive_ptr<UI_ListBox> const list =
        Show(new UI_ListBox(false, false, false, false), {10, 10, 150, 200});
    boost::intrusive_ptr<UI_Popup> const popup = Show(new UI_Popup, {170, 10, 120, 22});
    boost::intrusive_ptr<UI_MultiColumnTree> const tree =
        Show(new UI_MultiColumnTree, {300, 10, 150, 200});

private:
    std::map<TreeRowP, UTF16String> mRows;
};

// The French type digits with Shift, and many people type some of their letters so or with AltGr.
TEST_F(FindByLetterTest, GoesByWhatTheKeyTypes)
{
    // Rows count from 0: on the Polish layout key 46 with AltGr types ł, and the text that begins
    // with Ł is row 2.
    struct {
        char const* layout;
        char const* keys; // by X's numbers
        std::size_t row;
    } const cases[] = {
        {"fr", "keydown 50 key 11 keyup 50", 1}, // Shift+é
        {"pl", "keydown 108 key 46 keyup 108", 2}, // AltGr+L
        {"ge", "keydown 50 key 39 keyup 50", 3}, // Shift+S
        {"es", "key 48 key 30", 4}, // an accent before its letter
        {"us", "key 33", 0}, // and as it was for who comes next
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.layout);
        Run("setxkbmap " + std::string(c.layout));
        ExpectToFind(c.row, [&] { Run("xdotool " + std::string(c.keys)); });
    }
}

// A colleague in another country plays what was recorded here.
TEST_F(FindByLetterTest, IsTheSameInAScriptOnEachKeyboard)
{
    Hand hand;
    TemporaryFolder const folder;
    UTF16String const script = folder / L"script.xml";
    struct {
        unsigned key; // by X's number
        std::size_t row;
    } const cases[] = {{39, 5}, {11, 1}}; // S and 2
    for (auto const& c : cases) {
        SCOPED_TRACE(c.row);
        automateui::ActionRecorder::GetInstance().StartRecording(script);
        list->UI_GainKeyboardFocus(ui::kFocusMouse);
        hand.Type(c.key);
        EXPECT_TRUE(Await([&] { return list->GetSelectedItems().count(c.row); }));
        automateui::ActionRecorder::GetInstance().EndRecording(/*discard=*/false);
        // Neither case looks for row 0, so after this the list passes only if the playback itself
        // moves the selection.
        list->SelectItem(0, /*replace=*/true, /*select=*/true);

        automateui::ActionSerializer::Actions actions;
        automateui::ActionSerializer().Deserialize(script, actions);
        Run("setxkbmap fr,ru");
        // The comparison gives the group's number: S (row 5) is played under group 1, Russian,
        // which has no S, and 2 (row 1) under group 0, French, where that key needs Shift.
        hand.SwitchLayout(c.row == 5);
        ExpectToFind(c.row, [&] {
            for (auto const& action : actions)
                action->Play();
        });
        // The next recording counts on key 11 typing 2 without Shift.
        Run("setxkbmap us");
    }
}

} // namespace zylui::controls
