/*
 * Drives the edit control behind OS_EditText with the keys, clicks, wheel turns and clipboard of a
 * test desk. Create puts an edit into the window and turns its reports into words in the heard
 * list, Focus clicks the edit and empties that list, and PopHeard hands over what has come in.
 * Checks of reports therefore depend on when the list was last emptied. The fixture's field and
 * edit point at the edit created last, so a test that still needs an earlier one has to keep its
 * own pointer.
 */
#include "support/ControlTest.h"
#include "zylui/controls/OS_EditTextT.h"
#include "zylui/ui/MouseEvent.h"

namespace zylui::controls {

namespace {

using ::testing::ElementsAre;
using ::testing::IsEmpty;
using Selection = std::pair<std::size_t, std::size_t>;

// An initializer_list does not own its elements, but here their array lives as long as the
// program, so copies in the case table stay valid.
constexpr std::initializer_list<int> kControl = {VK_CONTROL};

// A text field makes its edit while it is being made itself.
class Field : public ui::UI_SubView {
public:
    Field(ULong32 flags, EditTextAlignment alignment)
    {
        // Fills adapter and edit by reference. Both members are initialized before this body runs,
        // so their null defaults cannot overwrite the result.
        ui::UI_NodeManager::Get()->CreateEditText(
            Flags<ULong32>(flags), alignment, this, adapter, edit);
    }

    boost::intrusive_ptr<ui::UI_Node> adapter;
    // Keeps nothing alive; the reference is held by adapter.
    OS_EditText* edit = nullptr;
};

class EditTextTest : public ControlTest {
protected:
    // An edit at (20, 20), whose reports are heard
    OS_EditText& Create(ULong32 flags = 0)
    {
        field = Show(new Field(flags, kEditTextAlignment_Left), {20, 20, 200, 100});
        edit = field->edit;
        // Field does no layout of its own, so the adapter is shown and stretched over the 200 by
        // 100 field by hand.
        field->adapter->UI_Show(true);
        field->adapter->UI_SetLocalRectF({0, 0, 200, 100});
        edit->NotifyWhenChanged(Callback([this](TextEditAction action, OS_EditText*) {
            // Indexed by the action itself, so the order of the words has to follow the values of
            // TextEditAction from 0 on.
            char const* const names[] = {"begin", "changed", "lost", "enter", "escape"};
            heard.push_back(names[action]);
        }));
        return *edit;
    }
    void Focus()
    {
        Click(*edit->GetNode());
        // Drops the "begin" that the click has just caused, so that tests start from an empty
        // list.
        heard.clear();
    }

    boost::intrusive_ptr<Field> field;
    OS_EditText* edit = nullptr;
};

} // namespace

TEST_F(EditTextTest, StaysWhenOthersCloseItsWindows)
{
    Create();
    Focus();
    HWND const item = GetFocus();
    HWND const around = content->GetPlatformWindow();
    // If both were the same window, the loop below would run zero times and nothing would be
    // closed.
    ASSERT_NE(item, around);
    // Closes the focused window and each one between it and the content. By default WM_CLOSE
    // destroys a window, and the step to the parent is taken after the message, so it needs the
    // window to be still there.
    for (HWND native = item; native && native != around; native = GetParent(native))
        SendMessageW(native, WM_CLOSE, 0, 0);
    EXPECT_TRUE(IsWindow(item));
    EXPECT_EQ(edit->GetText(), L"");
}

TEST_F(EditTextTest, ComesFromTheHostThatInstalledItsOwn)
{
    using Creation = ui::UI_NodeManager::EditTextCreationFunction::element_type;
    auto const own = CreateOSEditText(Flags<ULong32>(), kEditTextAlignment_Left);
    auto const creation = boost::make_shared<Creation>(
        [&](auto const&, auto const&, auto const&, boost::intrusive_ptr<ui::UI_Node>& node,
            OS_EditText*& made) {
            // Both results have to be set: the node, which the field keeps, and the plain pointer
            // to the edit inside it.
            node = own;
            made = own.get();
        });
    manager.InstallEditTextCreationFunction(creation);
    EXPECT_EQ(Show(new Field(0, kEditTextAlignment_Left), {0, 0, 10, 10})->adapter, own);

    // Empties the function itself, not the pointer to it. A field made now must still get an edit
    // although the installed function can no longer be called.
    creation->clear();
    EXPECT_NE(Show(new Field(0, kEditTextAlignment_Left), {0, 0, 10, 10})->edit, nullptr);
}

TEST_F(EditTextTest, TypedTextIsReportedAndEscapeBringsTheOldBack)
{
    Create().SetText(L"old");
    edit->AppendText(L"er");
    // Text that is set or appended by code is not reported.
    EXPECT_THAT(PopHeard(), IsEmpty());

    Click(*edit->GetNode());
    EXPECT_THAT(PopHeard(), ElementsAre("begin"));
    EXPECT_TRUE(ui::UI_Node::UI_TextEditControlHasFocus());

    edit->SelectAll();
    // The a replaces the selected text and the b is added to it, which makes two reports.
    desk.Type(L"ab");
    EXPECT_EQ(edit->GetText(), L"ab");
    EXPECT_THAT(PopHeard(), ElementsAre("changed", "changed"));

    desk.Press(VK_ESCAPE);
    // Escape brings back the text from when the focus came, "older" and not the earlier "old", and
    // selects all 5 characters.
    EXPECT_EQ(edit->GetText(), L"older");
    EXPECT_EQ(edit->GetSelection(), Selection(0, 5));
    EXPECT_THAT(PopHeard(), ElementsAre("changed", "escape"));
    // There is nothing left to bring back, so this time no change is reported, just the key.
    desk.Press(VK_ESCAPE);
    EXPECT_THAT(PopHeard(), ElementsAre("escape"));

    // The first undo takes back the Escape and gives "ab", the second takes back both typed
    // letters in one step and gives "older".
    for (auto const* text : {L"ab", L"older"}) {
        desk.Press('Z', kControl);
        EXPECT_EQ(edit->GetText(), text);
        // Leaves open how many reports one undo makes, as long as each is a change.
        EXPECT_THAT(PopHeard(), testing::Each("changed"));
    }

    edit->GetNode()->UI_LoseKeyboardFocus();
    EXPECT_THAT(PopHeard(), ElementsAre("lost"));
    EXPECT_FALSE(ui::UI_Node::UI_TextEditControlHasFocus());
}

TEST_F(EditTextTest, EnterCommits)
{
    Create();
    Focus();
    desk.Type(L"a");
    heard.clear();
    desk.Press(VK_RETURN);
    EXPECT_THAT(PopHeard(), ElementsAre("enter"));

    edit->SetFinishesOnEnter(false);
    desk.Press(VK_RETURN);
    EXPECT_THAT(PopHeard(), IsEmpty());
    desk.Type(L"b");
    desk.Press(VK_ESCAPE);
    // Enter has made "a" the text to go back to, so Escape takes off just the b and does not empty
    // the edit.
    EXPECT_EQ(edit->GetText(), L"a");
}

TEST_F(EditTextTest, BackspaceTakesASignAndDeleteTheWholeSyllable)
{
    // One Thai syllable written twice, each time a consonant, a vowel sign and a tone mark, so
    // three code units per syllable.
    Create().SetText(L"\u0E17\u0E35\u0E48\u0E17\u0E35\u0E48");
    Focus();
    // Position 3 lies between the syllables. Delete removes all three units after it, Backspace
    // then no more than the tone mark before it.
    edit->SetSelection({3, 3});
    heard.clear();
    desk.Press(VK_DELETE);
    EXPECT_EQ(edit->GetText(), L"\u0E17\u0E35\u0E48");
    desk.Press(VK_BACK);
    EXPECT_EQ(edit->GetText(), L"\u0E17\u0E35");
    EXPECT_THAT(PopHeard(), ElementsAre("changed", "changed"));
}

TEST_F(EditTextTest, KeysEdit)
{
    struct {
        char const* name;
        ULong32 flags;
        // Offsets count the line ending as two characters: in "ab\r\ncd" the b is at 1, the c at 4
        // and the end at 6. The selection {1, 5} thus covers b, the line ending and c and leaves
        // "ad" when deleted.
        Selection selection;
        int key;
        std::initializer_list<int> held;
        wchar_t const* text; // made of "ab\r\ncd"
    } const cases[] = {
        {"backspace", kEditTextFlag_Multiline, {2, 2}, VK_BACK, {}, L"a\r\ncd"},
        {"backspace after a line ending", kEditTextFlag_Multiline, {4, 4}, VK_BACK, {}, L"abcd"},
        {"backspace at the start", kEditTextFlag_Multiline, {0, 0}, VK_BACK, {}, L"ab\r\ncd"},
        {"delete before a line ending", kEditTextFlag_Multiline, {2, 2}, VK_DELETE, {}, L"abcd"},
        {"delete at the end", kEditTextFlag_Multiline, {6, 6}, VK_DELETE, {}, L"ab\r\ncd"},
        {"delete a selection", kEditTextFlag_Multiline, {1, 5}, VK_DELETE, {}, L"ad"},
        {"return", kEditTextFlag_Multiline, {1, 5}, VK_RETURN, {}, L"a\r\nd"},
        {"tab", kEditTextFlag_Multiline | kEditTextFlag_AcceptsTab, {1, 5}, VK_TAB, {}, L"a\td"},
        {"cut", kEditTextFlag_Multiline, {1, 5}, 'X', kControl, L"ad"},
        {"paste", kEditTextFlag_Multiline, {1, 5}, 'V', kControl, L"apasted"},
    };
    for (auto const& c : cases) {
        // Runs each case a second time on a read-only edit, where the same key must leave the text
        // alone.
        for (bool const readOnly : {false, true}) {
            SCOPED_TRACE(std::string(c.name) + (readOnly ? ", read-only" : ""));
            Create(c.flags | (readOnly ? ULong32(kEditTextFlag_ReadOnly) : 0)).SetText(L"ab\r\ncd");
            Focus();
            edit->SetSelection(c.selection);
            // Set anew for each run, because the cut case puts its own text on the clipboard
            // before the paste case needs this one.
            desk.SetClipboardText(L"paste");
            desk.Press(c.key, c.held);
            EXPECT_EQ(edit->GetText(), readOnly ? L"ab\r\ncd" : c.text);
            // Create uses the same place each time, so the old edit has to go before the next one
            // is clicked.
            content->ChildRemove(field);
        }
    }
}

TEST_F(EditTextTest, ClipboardAndUndoKeys)
{
    Create().SetText(L"text");
    Focus();
    desk.Press('A', kControl);
    desk.Press('C', kControl);
    EXPECT_EQ(desk.GetClipboardText(), L"text");
    // Selecting and copying change no text and so report nothing.
    EXPECT_THAT(PopHeard(), IsEmpty());

    desk.Press('X', kControl);
    EXPECT_EQ(edit->GetText(), L"");
    desk.Press('Z', kControl);
    EXPECT_EQ(edit->GetText(), L"text");
    // Redoes the cut that the undo has just taken back.
    desk.Press('Z', {VK_CONTROL, VK_SHIFT});
    EXPECT_EQ(edit->GetText(), L"");
}

TEST_F(EditTextTest, TabMovesTheFocusAndSelectsTheText)
{
    Create().SetText(L"first");
    // The second Create makes edit point at the new one, so the first is remembered here.
    OS_EditText* const first = edit;
    Focus();
    Create().SetText(L"second");
    desk.Press(VK_TAB);
    EXPECT_TRUE(edit->GetNode()->UI_HasKeyboardFocus(false));
    // Arriving by Tab selects the whole text, and "second" has 6 characters.
    EXPECT_EQ(edit->GetSelection(), Selection(0, 6));
    desk.Press(VK_TAB, {VK_SHIFT});
    EXPECT_TRUE(first->GetNode()->UI_HasKeyboardFocus(false));

    // Here edit is the second one, which has just lost the focus. Disabled, it refuses the focus
    // even when code asks for it.
    edit->GetNode()->UI_SetDisabled(true);
    EXPECT_FALSE(edit->GetNode()->UI_GainKeyboardFocus(ui::kFocusRestored));
}

// To which Tab leads back also from itself, where there is nothing else.
TEST_F(EditTextTest, PeopleWriteOnAtTheCaretOfANote)
{
    // Where the note is the only edit, a single Tab leads back to it. Otherwise Tab goes to
    // another edit and Shift+Tab returns.
    for (bool const isOnly : {true, false}) {
        Create();
        if (isOnly)
            content->ChildRemove(field);
        Create(kEditTextFlag_Multiline);
        Focus();
        desk.Type(L"one");
        desk.Press(VK_TAB);
        if (!isOnly)
            desk.Press(VK_TAB, {VK_SHIFT});
        desk.Type(L" two");
        // The caret must still be at the end when the focus returns. Had Tab selected the text of
        // the note, " two" would have replaced "one".
        EXPECT_EQ(edit->GetText(), L"one two");
    }
}

TEST_F(EditTextTest, TypingGoesOnAfterALookAtAnotherWindow)
{
    Create();
    Focus();
    ui::TestWindow other({500, 0, 100, 100});
    other.UI_Show(true);
    desk.Type(L"a");
    other.UI_Activate();
    // Typed while the other window is active, so it must not reach the edit. Afterwards b must
    // arrive without another click.
    desk.Type(L"-");
    window.UI_Activate();
    desk.Type(L"b");
    EXPECT_EQ(edit->GetText(), L"ab");
}

TEST_F(EditTextTest, AppendingRaisesTheLimit)
{
    Create().SetMaximumCharacters(3);
    Focus();
    desk.Type(L"abcd");
    EXPECT_EQ(edit->GetText(), L"abc");
    // The limit of 3 stopped the typed d, but appended text is taken whole: 3 + 5 = 8 characters.
    edit->AppendText(L"defgh");
    EXPECT_EQ(edit->GetText(), L"abcdefgh");
}

TEST_F(EditTextTest, ParentSeesThePressesThatTheEditLeaves)
{
    // The parent sees a plain press but not one with a modifier, unless scrubbing is on and the
    // modifier is Ctrl. With stops set, the edit keeps even the plain press to itself.
    struct {
        char const* name;
        bool scrubs, stops;
        int held; // key
        int clicks;
        std::size_t seen;
        bool selectsAll;
    } const cases[] = {
        {"plain", false, false, 0, 1, 1, false},
        {"modified", false, false, VK_CONTROL, 1, 0, false},
        {"modified triple click", false, false, VK_SHIFT, 3, 0, true},
        {"scrubbing", true, false, VK_CONTROL, 1, 1, false},
        {"scrubbing, another modifier", true, false, VK_SHIFT, 1, 0, true},
        {"everything for the edit", false, true, 0, 1, 0, false},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        Create().SetText(L"two words");
        edit->SetUsesModifiedScrubbing(c.scrubs);
        edit->SetStopDispatchOnMouseEvent(c.stops);
        std::size_t seen = 0;
        field->UI_AddCustomMouseEventFunction(
            Callback([&](ui::UI_Node*, ui::MouseEvent const& event, bool&) {
                // Adds 1 for a press and 0 for other mouse events, such as the release.
                seen += event.IsAction(ui::PointerEvent::kActionDown);
                return false;
            }));
        if (c.held)
            desk.Hold(c.held);
        desk.Click(OnScreen(*edit->GetNode(), {150, 5}), c.clicks);
        // Released before the checks, so that the key does not carry over into the next case.
        if (c.held)
            desk.Release(c.held);
        EXPECT_EQ(seen, c.seen);
        EXPECT_EQ(edit->GetSelection() == Selection(0, 9), c.selectsAll);
        content->ChildRemove(field);
        // Clicks at the same spot in quick succession would count as double or triple clicks, so a
        // second goes by between the cases.
        desk.Advance(1000);
    }
}

TEST_F(EditTextTest, ParentSeesTheWheelThatTheEditLeaves)
{
    struct {
        char const* name;
        int up, right;
        bool stops;
        std::vector<std::string> seen;
    } const cases[] = {
        {"up and down is for the many lines", 1, 0, false, {}},
        {"sideways", 0, 1, false, {"wheel"}},
        {"sideways, everything for the edit", 0, 1, true, {"wheel"}},
    };
    // A hundred line breaks are far more than fit into a height of 100, so there is something to
    // scroll.
    Create(kEditTextFlag_Multiline).SetText(UTF16String(100, L'\n'));
    MoveTo(*field, {50, 5});
    field->UI_AddCustomMouseEventFunction(
        Callback([&](ui::UI_Node*, ui::MouseEvent const& event, bool&) {
            if (event.IsAction(ui::PointerEvent::kActionWheel))
                heard.push_back("wheel");
            return false;
        }));
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        // The flag that keeps presses from the parent does not hold back a sideways wheel.
        edit->SetStopDispatchOnMouseEvent(c.stops);
        desk.Wheel(c.up, c.right);
        EXPECT_EQ(PopHeard(), c.seen);
    }
    // One line leaves nothing to scroll, so now even a turn up goes to the parent, although the
    // flag from the last case is still set.
    edit->SetText(L"all in view");
    desk.Wheel(1);
    EXPECT_EQ(PopHeard(), std::vector<std::string>{"wheel"});
}

TEST_F(EditTextTest, ShowsItsColors)
{
    drawbot::ColorRGBA const background(0, 0, 1, 1);
    for (ULong32 const flags : {ULong32(0), ULong32(kEditTextFlag_ReadOnly)}) {
        Create(flags).SetColors({1, 1, 0, 1}, background);
        edit->SetText(L"Text");
        desk.Run();
        auto const picture = desk.GetScreenshot(window.GetPlatformWindow());
        // The edit covers 20 to 220 across and 20 to 120 down. This point lies inside it, to the
        // right of the short text, where just the background shows.
        EXPECT_EQ(picture.At(200, 30), ui::ToPixel(background));
        content->ChildRemove(field);
    }
}

TEST_F(EditTextTest, ListenerMayRemoveTheEdit)
{
    Create().SetText(L"old");
    Focus();
    desk.Type(L"a");
    // Takes the place of the listener from Create and releases the edit in the middle of its own
    // report. The edit has to get through the rest of the key press, and edit must not be used
    // after it.
    edit->NotifyWhenChanged(Callback([this](TextEditAction, OS_EditText*) {
        content->ChildRemove(field);
        field.reset();
    }));
    desk.Press(VK_ESCAPE);
    EXPECT_EQ(content->ChildSize(), 0u);
}

TEST_F(EditTextTest, IsTheUsualOneWhereTheHostMakesNone)
{
    ui::UI_Node* asked = nullptr;
    // Notes the parent but sets neither the node nor the edit, which is how a host declines. The
    // field must then get the usual edit.
    manager.InstallEditTextCreationFunction(
        Callback([&](Flags<ULong32>, EditTextAlignment, ui::UI_Node* parent,
                     boost::intrusive_ptr<ui::UI_Node>&, OS_EditText*&) { asked = parent; }));
    boost::intrusive_ptr<Field> const made(new Field(0, kEditTextAlignment_Left));
    EXPECT_EQ(asked, made.get());
    EXPECT_NE(made->edit, nullptr);
}

} // namespace zylui::controls
