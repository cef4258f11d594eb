/*
 * Checks which nodes hear of a key, in which order, and who can end its way. The fixture nests
 * field in panel in root in a window and gives field the focus, so an event starts at field and
 * climbs. Each view writes what it hears into one shared list, which PopHeard returns and empties,
 * so a test compares just what happened since the last call. The same list serves the last test,
 * which follows the question for the cursor up the same nodes.
 */
#include "support/NodeTest.h"
#include "zylui/controls/OS_Menu.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/ui/InputCapture.h"
#include "zylui/ui/KeyboardEvent.h"
#include "zylui/ui/KeyboardFocus.h"
#include "zylui/ui/NativeMenus.h"

#include <gmock/gmock.h>

namespace zylui::ui {

using ::testing::ElementsAre;
using ::testing::IsEmpty;

namespace {

// Writes down each key event it is offered, with its own name first and then that of the target,
// so that a climbing event reads "panel for field down". The two flags let a test choose where
// keys and characters stop.
class KeyView : public HeardView {
public:
    KeyView(UTF8String const& name, std::vector<std::string>& heard)
        : HeardView(name, heard)
    {
        UI_SetWantsKeyboardFocus(true);
    }

    bool UI_DoPreKeyboardEvent(UI_Node* target, KeyboardEvent const& event) override
    {
        // The answer is false, so hearing an event early does not use it up and the later handlers
        // still get their turn.
        Tell(" first for ", target, event);
        return false;
    }
    bool UI_DoKeyboardEvent(UI_Node* target, KeyboardEvent const& event) override
    {
        Tell(" for ", target, event);
        // True ends the climb at this node; its parents then hear nothing of the event.
        return takesKeys;
    }

    bool takesKeys = false;
    bool keepsCharacters = false;

protected:
    // Concerns characters alone: with keepsCharacters set, key down and key up still climb past
    // this node.
    bool UI_DispatchKeyboardCharEventToParent() override { return !keepsCharacters; }

private:
    void Tell(char const* what, UI_Node const* target, KeyboardEvent const& event)
    {
        // Whatever is neither a key down nor a character counts as up.
        char const* const kind = event.IsActionKeyDown() ? " down"
            : event.IsActionKeyChar()                    ? " char"
                                                         : " up";
        Write(UI_GetNodeID() + what + target->UI_GetNodeID() + kind);
    }
};

class UI_NodeKeyboardTest : public NodeTest {
protected:
    // The members below are complete by the time this body runs, so field is already in the window
    // when it takes the focus.
    UI_NodeKeyboardTest()
    {
        window.UI_Show(true);
        window.UI_Activate();
        field->UI_GainKeyboardFocus(kFocusRestored);
    }

    TestWindow window{{0, 0, 400, 300}};
    // Each view is added to the one before it, so the order of these declarations matters: members
    // are initialized in it.
    boost::intrusive_ptr<KeyView> root = Add<KeyView>(window, {0, 0, 100, 100}, "root", heard);
    boost::intrusive_ptr<KeyView> panel = Add<KeyView>(*root, {0, 0, 100, 100}, "panel", heard);
    boost::intrusive_ptr<KeyView> field = Add<KeyView>(*panel, {0, 0, 50, 50}, "field", heard);
};

} // namespace

TEST_F(UI_NodeKeyboardTest, KeysRiseFromTheFocusUntilSomeoneTakesThem)
{
    // F4 makes no character, so the list has a down and an up for each node and nothing between.
    desk.Press(VK_F4);
    EXPECT_THAT(PopHeard(),
        ElementsAre("field for field down", "panel for field down", "root for field down",
            "field for field up", "panel for field up", "root for field up"));
    // Panel still hears the key itself, and taking it applies to the up as well as to the down.
    // Root hears neither.
    panel->takesKeys = true;
    desk.Press(VK_F4);
    EXPECT_THAT(PopHeard(),
        ElementsAre("field for field down", "panel for field down", "field for field up",
            "panel for field up"));
}

// Or a table with a shortcut around it would go to the row that begins with that.
TEST_F(UI_NodeKeyboardTest, TheLetterOfAKeyIsForWhoeverUsedTheKey)
{
    // Root takes the down of F, so the character skips field and panel and goes straight to root,
    // while its target is still field. The up climbs from field again.
    root->takesKeys = true;
    desk.Hold('F');
    desk.Release('F');
    EXPECT_THAT(PopHeard(),
        ElementsAre("field for field down", "panel for field down", "root for field down",
            "root for field char", "field for field up", "panel for field up",
            "root for field up"));
    root->takesKeys = false;
    // Taking the key down does not cost the focus its own character.
    field->takesKeys = true; // by itself, it may want both
    desk.Press('F');
    EXPECT_THAT(PopHeard(), testing::Contains("field for field char"));
}

// Such as a panel in which I marks the beginning of a clip
TEST_F(UI_NodeKeyboardTest, PeopleTypeLettersThatAreShortcutsAroundTheirField)
{
    // Takes the key down of I, as a shortcut would, and lets all else pass.
    struct Clip : UI_SubView {
        bool UI_DoKeyboardEvent(UI_Node*, KeyboardEvent const& event) override
        {
            return event.IsActionKeyDown() && event.GetCode().GetCharacter() == L'I';
        }
    };
    auto const clip = Add<Clip>(window, {0, 100, 100, 100});
    auto const text = Add<controls::UI_TextEdit>(*clip, {0, 0, 100, 20});
    text->UI_GainKeyboardFocus(kFocusMouse);
    for (int const key : {'I', 'R', 'I', 'S'})
        desk.Press(key);
    EXPECT_EQ(text->GetValue(), L"iris");
}

TEST_F(UI_NodeKeyboardTest, AKeyThatLeadsPeopleOnTypesNothingThere)
{
    auto const next = Add<KeyView>(window, {0, 100, 50, 50}, "next", heard);
    next->UI_SetWantsKeyboardFocusFromAdvance(true);
    // Runs before the field's own handler. On the key down it stops the event and moves the focus
    // on from root to next; for other events stop becomes false and they go their usual way.
    field->UI_AddCustomKeyboardEventFunction(
        Callback([&](UI_Node*, KeyboardEvent const& event, bool& stop) {
            stop = event.IsActionKeyDown();
            return stop && UI_AdvanceFocus(true, root->UI_GetIndex(), &window);
        }));
    desk.Press(VK_RETURN);
    // The focus has moved by the time the character of Return is due, and next must not get it.
    // The release does go to next, as the focus of that moment. Field hears nothing, since the
    // function stopped the down.
    EXPECT_THAT(PopHeard(), ElementsAre("next for next up"));
}

// Such as the angle, while people turn something
TEST_F(UI_NodeKeyboardTest, WhatPeopleTypeDuringADragIsForThat)
{
    struct Turn : InputCapture {
        using InputCapture::InputCapture;
        // Answering true to each event keeps the ups and downs from the focus too, though
        // characters alone are collected.
        bool DoKeyboardEvent(KeyboardEvent const& event) override
        {
            if (event.IsActionKeyChar())
                typed += event.GetCharacter(0);
            return true;
        }
        std::wstring typed;
    };
    boost::intrusive_ptr<Turn> const turn(new Turn(field, MakePress()));
    manager.BeginInputCapture(turn);
    desk.Press('4');
    desk.Press('5');
    EXPECT_EQ(turn->typed, L"45");
    EXPECT_THAT(PopHeard(), IsEmpty()) << "nobody else sees the keys come up";
}

TEST_F(UI_NodeKeyboardTest, CharactersStopWhereTheyAreKept)
{
    panel->keepsCharacters = true;
    // Held rather than pressed, so that no ups are in the list. The down reaches root, but the
    // character ends at panel.
    desk.Hold('A');
    EXPECT_THAT(PopHeard(),
        ElementsAre("field for field down", "panel for field down", "root for field down",
            "field for field char", "panel for field char"));
    // Lets go of the key so that it is not still down after the test.
    desk.Release('A');
}

TEST_F(UI_NodeKeyboardTest, ACharacterHasTheCodeOfItsKey)
{
    // One code stands for the key with and without Shift, so it must match both "a" and "A" below.
    auto const keyOfA = KeyboardCode::CreateFromKeyboardChar(L'A', /*keypad=*/false);
    std::wstring typed;
    field->UI_AddCustomKeyboardEventFunction(
        Callback([&](UI_Node*, KeyboardEvent const& event, bool& stop) {
            // The function also gets downs, ups and the events of Shift itself; without the check
            // for a character they would reach GetCharacter.
            if (event.IsActionKeyChar() && event.CompareCode(keyOfA))
                typed += event.GetCharacter(0);
            return stop = true;
        }));
    desk.Press('A');
    desk.Hold(VK_SHIFT);
    desk.Press('A');
    desk.Release(VK_SHIFT);
    EXPECT_EQ(typed, L"aA");
}

TEST_F(UI_NodeKeyboardTest, WhatIsNoCharacterMakesNoEvent)
{
    // Unicode ends at 0x10FFFF, so this value is the first that is no code point.
    SendMessageW(GetFocus(), WM_CHAR, 0x110000, 0);
    EXPECT_THAT(PopHeard(), IsEmpty());
}

TEST_F(UI_NodeKeyboardTest, RegisteredFiltersComeFirstAndFunctionsMayStopTheEvent)
{
    // Root is a filter for as long as this object lives, which includes the release at the end.
    UI_NodeManager::AddAndRemoveKeyboardEventFilterNode const filter(&manager, root.get());
    int calls = 0;
    field->UI_AddCustomKeyboardEventFunction(
        Callback([&](UI_Node*, KeyboardEvent const&, bool& stop) {
            ++calls;
            return stop = true;
        }));
    desk.Hold(VK_F4);
    // The filter hears the key before the function at field does. The function then stops it, so
    // "field for field down" is absent.
    EXPECT_THAT(PopHeard(), ElementsAre("root first for field down"));
    EXPECT_EQ(calls, 1);
    desk.Release(VK_F4);
}

TEST_F(UI_NodeKeyboardTest, FunctionsOfTheFocusAccompanyTheKey)
{
    field->UI_GainKeyboardFocus(kFocusRestored);
    // Added to field alone, yet called for each node on the way up, just before that node's own
    // handler. The node it gets is the one whose turn it is.
    field->UI_AddCustomKeyboardEventFunction(
        Callback([&](UI_Node* node, KeyboardEvent const&, bool&) {
            heard.push_back("now " + node->UI_GetNodeID());
            return true; // counts for nothing, since it does not stop
        }));
    // Ends the climb at root, so the list ends there too.
    root->takesKeys = true;
    desk.Hold(VK_F4);
    EXPECT_THAT(PopHeard(),
        ElementsAre("now field", "field for field down", "now panel", "panel for field down",
            "now root", "root for field down"));
    desk.Release(VK_F4);
}

TEST_F(UI_NodeKeyboardTest, TheCursorIsAskedFromTheDeepestNodeUp)
{
    // Makes a function that writes its name and the modifiers and then gives a fixed answer. With
    // stop set the answer counts: false passes the question to the parent, true settles it.
    auto const heardCursor = [&](char const* name, bool answer) {
        return Callback(
            [=](UI_Node*, PointT<float> const&, Flags<unsigned char> modifiers, bool& stop) {
                heard.push_back(name + std::to_string(modifiers.GetValue()));
                stop = true;
                return answer;
            });
    };
    field->UI_SetCustomDoCursorFunction(heardCursor("field ", false));
    panel->UI_SetCustomDoCursorFunction(heardCursor("panel ", true));
    root->UI_SetCustomDoCursorFunction(heardCursor("root ", true));
    desk.MoveTo({20, 20});
    // Field declines and panel accepts, so root is not asked.
    EXPECT_THAT(PopHeard(), ElementsAre("field 0", "panel 0"));
    desk.Hold(VK_CONTROL); // the cursor follows the modifiers without the mouse
    // Control shows up as 4. The check allows for further entries, since the cursor may be asked
    // for more than once.
    EXPECT_THAT(PopHeard(), ::testing::IsSupersetOf({"field 4", "panel 4"}));
    desk.Release(VK_CONTROL);

    auto const menu = utility::CreateOSMenu();
    menu->AppendItem(L"Cut", 7, nullptr);
    auto const askForCursor = [&] { SendMessageW(window.GetPlatformWindow(), WM_SETCURSOR, 0, 0); };
    PopHeard();
    // Has to be queued before the menu opens: UI_DoContextMenu returns after the menu has closed,
    // and it is the Escape in here that closes it.
    desk.Later([&] {
        askForCursor();
        EXPECT_THAT(PopHeard(), IsEmpty()) << "an open menu has its own cursor";
        desk.Press(VK_ESCAPE);
    });
    UI_DoContextMenu(*menu, *field, {100, 100});
    // Drops what was heard while the menu closed, so that the next check sees the answer to one
    // question.
    PopHeard();
    askForCursor();
    EXPECT_THAT(PopHeard(), ElementsAre("field 0", "panel 0"));
}

} // namespace zylui::ui
