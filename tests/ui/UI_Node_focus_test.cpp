/*
 * Checks where the keyboard focus goes and who hears of it. Views write "+name" or "-name"
 * whenever their part in the focus changes, and the tests compare that list, the name of the leaf
 * that holds the focus, or the names that repeated Tab presses pass through. They cover moves
 * between nodes, the Tab order, nodes that are hidden, disabled or removed, and the return of the
 * focus after another window, program or scope had it. The last ones let handlers throw, delete
 * nodes or move the focus on in the middle of a change, after which exactly one place may have it.
 */
#include "support/NodeTest.h"
#include "zylui/ui/KeyboardEvent.h"
#include "zylui/ui/KeyboardFocus.h"

#include <gmock/gmock.h>

#include <functional>
#include <sstream>
#include <stdexcept>

namespace zylui::ui {

using ::testing::ElementsAre;

namespace {

// Takes the focus unless its name is in lower case.
class FocusView : public HeardView {
public:
    FocusView(UTF8String const& name, std::vector<std::string>& heard)
        : HeardView(name, heard)
    {
        // Capital letters and digits both sort before 'a', so "A" and "1" take the focus while
        // "panel" does not.
        bool const takesFocus = name[0] < 'a';
        UI_SetWantsKeyboardFocus(takesFocus);
        UI_SetWantsKeyboardFocusFromAdvance(takesFocus);
    }

    std::function<void()> onChange;

protected:
    void UI_FocusChanged(FocusChangeReason reason) override
    {
        // Asks for the whole path and not just the leaf, so a parent whose child has the focus
        // also writes "+".
        Write((UI_HasKeyboardFocus(false) ? "+" : "-") + UI_GetNodeID());
        UI_SubView::UI_FocusChanged(reason);
        // Runs after the change was written down, so a handler that throws or moves the focus does
        // not hide it from the list.
        if (onChange)
            onChange();
    }
};

class UI_NodeFocusTest : public NodeTest {
protected:
    UI_NodeFocusTest()
    {
        window.UI_Show(true);
        window.UI_Activate();
        // Lets waiting messages pass before a test begins.
        desk.Run();
    }

    boost::intrusive_ptr<FocusView> AddView(UI_Container& parent, char const* name)
    {
        // All views have the same place and size, so the Tab order can come only from the tree and
        // the weights.
        return Add<FocusView>(parent, {0, 0, 10, 10}, name, heard);
    }

    static UTF8String FocusName()
    {
        // Looks at the leaf only: a parent on the path to it is not named.
        UI_Node const* const leaf = UI_Node::UI_GetKeyboardFocusLeafNode();
        return leaf ? leaf->UI_GetNodeID() : "none";
    }

    // The names of the nodes that Tab goes through
    std::string PressTab(int times, std::initializer_list<int> heldKeys = {})
    {
        // The names are joined without a gap, so "EFAE" means four stops.
        std::string names;
        for (int i = 0; i < times; ++i) {
            desk.Press(VK_TAB, heldKeys);
            names += FocusName();
        }
        return names;
    }

    TestWindow window;
};

} // namespace

TEST_F(UI_NodeFocusTest, TellsTheLosingNodesFirstAndEachPathFromItsRoot)
{
    auto const a = AddView(window, "A");
    auto const a1 = AddView(*a, "A1");
    auto const b = AddView(window, "B");
    auto const b1 = AddView(*b, "B1");

    EXPECT_TRUE(a1->UI_GainKeyboardFocus(kFocusMouse));
    EXPECT_THAT(PopHeard(), ElementsAre("+A", "+A1"));
    b1->UI_GainKeyboardFocus(kFocusMouse);
    EXPECT_THAT(PopHeard(), ElementsAre("-A", "-A1", "+B", "+B1"));
    // B was on the path before and is now its end. It is told again because its role has changed,
    // although it never lost the focus.
    b->UI_GainKeyboardFocus(kFocusMouse);
    EXPECT_THAT(PopHeard(), ElementsAre("-B1", "+B"));
    b1->UI_GainKeyboardFocus(kFocusMouse);
    EXPECT_THAT(PopHeard(), ElementsAre("+B", "+B1"));
    // Giving the focus up hands it to the nearest parent that wants it, here B.
    b1->UI_LoseKeyboardFocus();
    EXPECT_THAT(PopHeard(), ElementsAre("-B1", "+B"));
}

TEST_F(UI_NodeFocusTest, AParentTakesWhatItsChildDoesNotWant)
{
    auto const a = AddView(window, "A");
    auto const plain = AddView(*a, "plain");
    // False says that the view itself did not get the focus, even though its parent took it in its
    // place.
    EXPECT_FALSE(plain->UI_GainKeyboardFocus(kFocusMouse));
    EXPECT_EQ(FocusName(), "A");
}

// Hosts say so for a button that they are about to hide, while people type beside it.
TEST_F(UI_NodeFocusTest, StaysWhereItIsWhenAnotherNodeGivesItUp)
{
    auto const page = AddView(window, "Page");
    auto const field = AddView(*page, "Field");
    auto const button = AddView(*page, "Button");
    field->UI_GainKeyboardFocus(kFocusMouse);
    // The button never had the focus, so giving it up must not take it from the field.
    button->UI_LoseKeyboardFocus();
    EXPECT_EQ(FocusName(), "Field");
}

TEST_F(UI_NodeFocusTest, TabSkipsWhatCannotBeUsed)
{
    auto const a = AddView(window, "A");
    auto const b = AddView(*a, "B");
    auto const panel = AddView(window, "panel");
    AddView(*panel, "C")->UI_Show(false);
    AddView(*panel, "D")->UI_SetDisabled(true);
    AddView(*panel, "E");
    AddView(window, "F");
    a->UI_GainKeyboardFocus(kFocusRestored);
    EXPECT_EQ(PressTab(4), "EFAE"); // on from behind A, past the views in it
    // Backwards from E, the disabled D and the hidden C are skipped, and so is B, which lies
    // inside A. After A it wraps round to F and then to E.
    EXPECT_EQ(PressTab(3, {VK_SHIFT}), "AFE");
    // Tab with Control held is no request to move, so E keeps the focus.
    EXPECT_EQ(PressTab(1, {VK_CONTROL}), "E");
    b->UI_GainKeyboardFocus(kFocusRestored);
    EXPECT_EQ(PressTab(1), "E");
    // Caps Lock is switched on, not held down, and must not count as a modifier like Control.
    desk.Press(VK_CAPITAL);
    EXPECT_EQ(PressTab(1), "F") << "with Caps Lock on";
}

TEST_F(UI_NodeFocusTest, TabEntersAWindowAtItsNearEnd)
{
    AddView(window, "A");
    auto const panel = AddView(window, "panel");
    AddView(*panel, "B");
    AddView(window, "C");
    EXPECT_EQ(PressTab(1), "A");
    // Takes the focus away, so that the next Tab enters from outside again. With Shift it starts
    // at the last view, C.
    window.UI_UpdateKeyboardFocusStateDueToLoss();
    EXPECT_EQ(PressTab(1, {VK_SHIFT}), "C");
}

TEST_F(UI_NodeFocusTest, TabGoesOnInsideWhatItPassesOver)
{
    AddView(window, "A");
    auto const page = AddView(window, "page");
    AddView(*page, "B");
    AddView(window, "C");
    // The page can now have the focus, but Tab does not stop at it. Tab therefore goes on to B
    // inside it, unlike with a view that is a stop itself and whose children are passed over.
    page->UI_SetWantsKeyboardFocus(true);
    page->UI_GainKeyboardFocus(kFocusRestored);
    EXPECT_EQ(PressTab(4), "BCAB");
    page->UI_GainKeyboardFocus(kFocusRestored);
    EXPECT_EQ(PressTab(1, {VK_SHIFT}), "A");
}

TEST_F(UI_NodeFocusTest, TabPassesAnyNumberOfNodes)
{
    AddView(window, "A")->UI_GainKeyboardFocus(kFocusRestored);
    auto const panel = AddView(window, "panel");
    // A search that went one call deeper for each node passed could run out of stack here.
    for (int i = 0; i < 100000; ++i)
        panel->ChildPushBack(new UI_SubView);
    AddView(window, "B");
    EXPECT_EQ(PressTab(1), "B");
}

TEST_F(UI_NodeFocusTest, WeightsChangeTheTabOrder)
{
    AddView(window, "A")->UI_SetTabOrderWeight(2);
    auto const b = AddView(window, "B");
    AddView(window, "C")->UI_SetTabOrderWeight(1);
    // B has no weight of its own and comes first, then C with 1 and A with 2. Starting from B,
    // that gives C, A and B again.
    b->UI_GainKeyboardFocus(kFocusRestored);
    EXPECT_EQ(PressTab(4), "CABC");
}

TEST_F(UI_NodeFocusTest, TabStaysInsideWhereItMayNotLeave)
{
    struct Fence : UI_SubView {
        // The focus may not advance out of a child of the fence. The panel is such a child, so Tab
        // circles between A and B and reaches neither C, which is in the fence too, nor D.
        bool AllowFocusToAdvanceFromChildren() const override { return false; }
    };
    auto const fence = Add<Fence>(window, {0, 0, 10, 10});
    auto const panel = AddView(*fence, "panel");
    AddView(*panel, "A")->UI_GainKeyboardFocus(kFocusRestored);
    AddView(*panel, "B");
    AddView(*fence, "C");
    AddView(window, "D");
    EXPECT_EQ(PressTab(3), "BAB");
}

TEST_F(UI_NodeFocusTest, TabTakesOnlyItsOwnCharacterOutOfTheQueue)
{
    auto const a = AddView(window, "A");
    AddView(window, "B");
    a->UI_GainKeyboardFocus(kFocusRestored);
    for (wchar_t const character : {L'\t', L'x'})
        PostMessageW(window.GetPlatformWindow(), WM_CHAR, character, 0);
    // The first call takes the tab character out of the queue. The second finds the x in front and
    // must leave it there.
    for (int i = 0; i < 2; ++i)
        EXPECT_TRUE(UI_AdvanceFocus(true, a->UI_GetIndex(), &window));
    MSG message;
    ASSERT_TRUE(PeekMessageW(&message, nullptr, WM_KEYFIRST, WM_KEYLAST, PM_REMOVE));
    EXPECT_EQ(message.wParam, WPARAM{'x'});
}

TEST_F(UI_NodeFocusTest, LeavesNodesThatAreHiddenDisabledOrRemoved)
{
    auto const page = AddView(window, "page");
    AddView(*page, "P")->UI_GainKeyboardFocus(kFocusRestored);
    auto const next = AddView(window, "N");
    page->UI_Show(false);
    EXPECT_EQ(FocusName(), "N");
    // Nothing else takes the focus now, so it falls to the window, though the window did not ask
    // for it.
    next->UI_Show(false);
    EXPECT_EQ(UI_Node::UI_GetKeyboardFocusLeafNode(), &window) << "nobody else wants it";

    auto const panel = AddView(window, "panel");
    auto const a = AddView(*panel, "A");
    auto const b = AddView(*panel, "B");
    a->UI_GainKeyboardFocus(kFocusRestored);
    a->UI_SetDisabled(true);
    EXPECT_EQ(FocusName(), "B");

    PopHeard();
    AddView(*panel, "R");
    panel->ChildRemove(b); // no one above wants it; Tab goes on from there
    // The panel only marks the place: its name is in lower case, it does not want the focus, and
    // no "+panel" is heard.
    EXPECT_EQ(FocusName(), "panel");
    EXPECT_THAT(PopHeard(), ElementsAre("-B"));
    EXPECT_EQ(PressTab(1), "R");

    auto const c = AddView(window, "C");
    AddView(*c, "D")->UI_GainKeyboardFocus(kFocusRestored);
    // This time the parent wants the focus, so it gets it when its child goes.
    c->DeleteChildren();
    EXPECT_EQ(FocusName(), "C");
}

TEST_F(UI_NodeFocusTest, TabGoesOnFromWhereARowWasDeleted)
{
    // Removing a row sends the focus to the window or merely leaves it near the gap. Tab must find
    // its place in both cases.
    for (bool const windowTakesIt : {false, true}) {
        window.UI_SetWantsKeyboardFocus(windowTakesIt);
        AddView(window, "A");
        auto const panel = AddView(window, "panel");
        for (char const* const name : {"1", "2", "3", "4", "5"})
            AddView(*panel, name);
        AddView(window, "B");

        auto const removeWithFocus = [&](std::size_t row) {
            panel->ChildGet(row)->UI_GainKeyboardFocus(kFocusRestored);
            panel->ChildRemove(panel->ChildGet(row));
        };
        // Removes row 3, after which row 4 stands at index 2. Tab has to stop at 4 and not step
        // over it.
        removeWithFocus(2);
        EXPECT_EQ(PressTab(1), "4");
        // Now row 4 goes, leaving 1, 2 and 5. Backwards from the gap comes 2.
        removeWithFocus(2);
        EXPECT_EQ(PressTab(1, {VK_SHIFT}), "2");
        removeWithFocus(2); // the last
        EXPECT_EQ(PressTab(1), "B");

        // A list that is filled anew
        panel->ChildGet(1)->UI_GainKeyboardFocus(kFocusRestored);
        // The focus was on the second row, and only one new row follows. Its index 0 lies before
        // the old place, yet Tab has to enter the list and not leave it.
        panel->DeleteChildren();
        AddView(*panel, "6");
        EXPECT_EQ(PressTab(1), "6");
        window.DeleteChildren();
    }
}

TEST_F(UI_NodeFocusTest, TabGoesOnFromWhatPeoplePressed)
{
    auto const list = AddView(window, "List");
    auto const row = AddView(*list, "Row");
    AddView(*list, "Row below");
    AddView(window, "Behind");
    row->UI_GainKeyboardFocus(kFocusMouse);
    // Moves the focus from the row to the list around it. Tab goes on from the list as a whole, so
    // "Row below" is passed over.
    list->UI_GainKeyboardFocus(kFocusMouse);
    EXPECT_EQ(PressTab(1), "Behind");

    row->UI_GainKeyboardFocus(kFocusMouse);
    // The gap left by the row would be a place to go on from, but the list is given the focus
    // explicitly afterwards, and that counts more.
    list->ChildRemove(row);
    list->UI_GainKeyboardFocus(kFocusMouse);
    EXPECT_EQ(PressTab(1), "Behind");
}

// Hosts name the place from which the focus goes on.
TEST_F(UI_NodeFocusTest, GoesOnFromAPlaceWhereNothingIsAnyMore)
{
    auto const panel = AddView(window, "panel");
    auto const first = AddView(*panel, "First");
    auto const behind = AddView(window, "Behind");
    // The panel has one child, at index 0, so index 1 is just behind it. Forwards that leads out
    // of the panel, backwards to First.
    EXPECT_TRUE(UI_AdvanceFocus(true, /*index=*/1, panel.get()));
    EXPECT_EQ(FocusName(), "Behind");
    EXPECT_TRUE(UI_AdvanceFocus(false, /*index=*/1, panel.get()));
    EXPECT_EQ(FocusName(), "First");
    panel->ChildRemove(first);
    // The panel is empty by now, and index 0 names nothing in it either.
    EXPECT_TRUE(UI_AdvanceFocus(true, /*index=*/0, panel.get()));
    EXPECT_EQ(FocusName(), "Behind");
}

TEST_F(UI_NodeFocusTest, LeavesADisabledNodeForTheNextOneAndReturnsUnlessPeopleAreGivenIt)
{
    auto const list = AddView(window, "List");
    auto const first = AddView(*list, "First");
    auto const second = AddView(*list, "Second");
    first->UI_GainKeyboardFocus(kFocusMouse);
    first->UI_SetDisabled(true);
    EXPECT_FALSE(first->UI_HasKeyboardFocus(/*leafOnly=*/true)); // whoever is asked first
    EXPECT_EQ(FocusName(), "Second");
    // Second has the focus only as a substitute, so First gets it back as soon as it can be used.
    first->UI_SetDisabled(false);
    EXPECT_EQ(FocusName(), "First");

    first->UI_SetDisabled(true);
    EXPECT_EQ(FocusName(), "Second");
    // Second already has the focus, but now it has been given it on purpose. That ends the claim
    // of First, which stays without it when it is enabled again.
    second->UI_GainKeyboardFocus(kFocusRestored);
    first->UI_SetDisabled(false);
    EXPECT_EQ(FocusName(), "Second");
}

TEST_F(UI_NodeFocusTest, IsStillThereForWhoHearsThatItWillGo)
{
    auto const a = AddView(window, "A");
    auto const b = AddView(window, "B");
    a->UI_GainKeyboardFocus(kFocusMouse);
    a->UI_SetNotifyBeforeChangingFocusWithOS(Callback([&](bool, FocusChangeReason) {
        // Asked from inside the handler: the old node must still be on the path when it is told
        // that the change is coming.
        heard.push_back(a->UI_HasKeyboardFocus(/*leafOnly=*/false) ? "still there" : "gone");
    }));
    PopHeard();
    b->UI_GainKeyboardFocus(kFocusMouse);
    EXPECT_THAT(PopHeard(), ElementsAre("still there", "-A", "+B"));
}

// Such as a view over a film, which its host paints and feeds by himself
TEST_F(UI_NodeFocusTest, IsInViewsThatLieInNoWindow)
{
    boost::intrusive_ptr<UI_SubView> const overlay(new UI_SubView);
    overlay->UI_SetLocalRectF({0, 0, 200, 100});
    overlay->UI_Show(true);
    auto const a = AddView(*overlay, "A");
    auto const b = AddView(*overlay, "B");
    a->UI_GainKeyboardFocus(kFocusMouse);
    {
        // The end of the lock returns the focus to whoever had it at the start, which must work
        // without a window too.
        utility::KeyFocusLock const lock;
        b->UI_GainKeyboardFocus(kFocusRestored);
    }
    EXPECT_EQ(FocusName(), "A");
    a->UI_SetDisabled(true);
    EXPECT_NE(FocusName(), "A");
}

// Such as a note that was closed meanwhile
TEST_F(UI_NodeFocusTest, WhoIsGivenItBackMayRefuse)
{
    struct Note : UI_SubView {
        bool UI_GainKeyboardFocus(FocusChangeReason reason) override
        {
            // Once closed it refuses, and the end of the lock below has to leave the focus with
            // the node that holds it.
            return !isClosed && UI_SubView::UI_GainKeyboardFocus(reason);
        }
        bool isClosed = false;
    };
    auto const note = Add<Note>(window, {0, 0, 10, 10});
    note->UI_SetWantsKeyboardFocus(true);
    auto const other = AddView(window, "Other");
    note->UI_GainKeyboardFocus(kFocusMouse);
    {
        utility::KeyFocusLock const lock;
        other->UI_GainKeyboardFocus(kFocusRestored);
        note->isClosed = true;
    }
    EXPECT_EQ(FocusName(), "Other");
}

TEST_F(UI_NodeFocusTest, ReturnsWithTheWindow)
{
    auto const a = AddView(window, "A");
    a->UI_GainKeyboardFocus(kFocusRestored);
    desk.SwitchAway();
    // While another program is in front no node has the focus, not even the one that will get it
    // back.
    EXPECT_FALSE(a->UI_HasKeyboardFocus(false));
    desk.SwitchBack();
    EXPECT_EQ(FocusName(), "A");
    // The system's own focus has to return as well, or the node would receive no keys.
    EXPECT_EQ(GetFocus(), window.GetPlatformWindow());
}

// Which may be a browser, say
TEST_F(UI_NodeFocusTest, ReturnsToAControlOfTheHostsOwn)
{
    auto const a = AddView(window, "A");
    // A control of the system inside the library's window. It is no node, so only its handle can
    // tell where the focus was.
    HWND const control = CreateWindowExW(0, L"EDIT", L"", WS_CHILD | WS_VISIBLE, 0, 50, 100, 20,
        window.GetPlatformWindow(), nullptr, nullptr, nullptr);
    TestWindow dialog({600, 100, 100, 100});
    dialog.UI_Show(true);
    std::function<void()> const ways[] = {
        [&] {
            desk.SwitchAway();
            desk.SwitchBack();
        },
        [&] {
            window.UI_SetSuspended(true); // as behind a dialog
            dialog.UI_Activate();
            window.UI_SetSuspended(false);
            window.UI_Activate();
        },
    };
    for (auto const& lookElsewhere : ways) {
        a->UI_GainKeyboardFocus(kFocusMouse);
        SetFocus(control);
        lookElsewhere();
        EXPECT_EQ(GetFocus(), control);
        // Leaves the control on purpose. The library must not send the focus straight back into
        // it.
        SetFocus(window.GetPlatformWindow()); // as Escape does in there
        EXPECT_NE(GetFocus(), control);
    }
    // A node has taken the focus since the control last had it, so the return must lead to the
    // node and not to the control remembered earlier.
    a->UI_GainKeyboardFocus(kFocusMouse);
    ways[0]();
    EXPECT_EQ(FocusName(), "A");
    EXPECT_EQ(GetFocus(), window.GetPlatformWindow());
    DestroyWindow(control);
}

// Such as a plug-in, whose window the system does not activate
TEST_F(UI_NodeFocusTest, ComesAndGoesWithThePanelToWhichTheProgramAroundItGivesTheKeys)
{
    HWND const around = CreateWindowExW(0, L"EDIT", L"", WS_POPUP | WS_VISIBLE, 500, 0, 400, 300,
        nullptr, nullptr, nullptr, nullptr);
    OS_Window panel;
    // A child window of a window that does not belong to the library. The nodes in it follow the
    // system's focus as that moves between the two.
    panel.UI_CreateWindow(L"", around, {0, 0, 400, 200}, WS_CHILD | WS_VISIBLE, 0);
    AddView(panel, "A")->UI_GainKeyboardFocus(kFocusMouse);
    SetFocus(around);
    EXPECT_EQ(FocusName(), "none");
    SetFocus(panel.GetPlatformWindow());
    EXPECT_EQ(FocusName(), "A");
    // Disabling the panel and enabling it again must leave the focus where it was, whether in the
    // panel or around it. It may not be drawn in from outside.
    for (HWND const place : {panel.GetPlatformWindow(), around}) {
        SetFocus(place);
        panel.UI_SetDisabled(true); // while it is busy
        desk.Run();
        panel.UI_SetDisabled(false);
        EXPECT_EQ(GetFocus(), place);
        EXPECT_EQ(FocusName(), place == around ? "none" : "A");
    }
    SetFocus(panel.GetPlatformWindow());
    // Destroys the panel's window too, as its child, while a node in it has the focus. The nodes
    // must then report none, although the panel object is still alive.
    DestroyWindow(around);
    EXPECT_EQ(GetActiveWindow(), window.GetPlatformWindow());
    EXPECT_EQ(FocusName(), "none") << "or the window hears of no key";
    panel.DeleteChildren();
}

// Or people type into a field that they cannot see, and Enter presses an invisible button.
TEST_F(UI_NodeFocusTest, ReturnsToTheNextWhenItsNodeWasHiddenMeanwhile)
{
    auto const panel = AddView(window, "panel");
    auto const a = AddView(*panel, "A");
    AddView(window, "B");
    TestWindow other({600, 100, 100, 100});
    other.UI_Show(true);
    // Each case calls this while the focus is elsewhere or held back by a scope, so A can no
    // longer be shown when its turn to get the focus back comes. B is the next that can take it.
    auto const hide = [&] { panel->UI_Show(false); };
    struct {
        char const* name;
        std::function<void()> hideMeanwhile;
    } const cases[] = {
        {"another program",
            [&] {
                desk.SwitchAway();
                hide();
                desk.SwitchBack();
            }},
        {"another window",
            [&] {
                other.UI_Activate();
                hide();
                window.UI_Activate();
            }},
        {"a modal window",
            [&] {
                // The scope ends after the panel was hidden, and it is that end which has to look
                // for B.
                UI_NodeManager::SetModalWindow const modal(&manager, &other);
                other.UI_Activate();
                hide();
            }},
        {"a lock",
            [&] {
                utility::KeyFocusLock const lock;
                hide();
            }},
        {"a group",
            [&] {
                UI_NodeManager::GroupingFocusChanges const grouping(&manager, true);
                hide();
            }},
    };
    for (auto const& c : cases) {
        // Undoes the previous case, so that A can start with the focus again.
        panel->UI_Show(true);
        a->UI_GainKeyboardFocus(kFocusRestored);
        c.hideMeanwhile();
        EXPECT_EQ(FocusName(), "B") << c.name;
    }
}

TEST_F(UI_NodeFocusTest, EachWindowRemembersItsOwn)
{
    TestWindow other({600, 100, 100, 100});
    other.UI_Show(true);
    auto const panel = AddView(window, "panel");
    auto const a = AddView(*panel, "A");
    auto const b = AddView(other, "B");
    a->UI_GainKeyboardFocus(kFocusRestored);
    b->UI_GainKeyboardFocus(kFocusRestored); // which activates its window
    EXPECT_EQ(GetActiveWindow(), other.GetPlatformWindow());

    window.UI_Activate();
    EXPECT_EQ(FocusName(), "A");
    other.UI_Activate();
    EXPECT_EQ(FocusName(), "B");

    desk.SwitchAway();
    // The program is not in front at this moment, so the activation has to be kept in mind until
    // it is.
    window.UI_Activate(); // comes to the front with the program
    desk.SwitchBack();
    EXPECT_EQ(GetActiveWindow(), window.GetPlatformWindow());
    EXPECT_EQ(FocusName(), "A");

    other.UI_Activate();
    // The test still holds A through its own reference. That it is alive does not suffice: it must
    // also still be in the window to get the focus back.
    window.ChildRemove(panel);
    window.UI_Activate();
    EXPECT_FALSE(a->UI_HasKeyboardFocus(false)) << "it has gone";
}

TEST_F(UI_NodeFocusTest, ScopesGiveItBackToNodesStillInATree)
{
    auto const a = AddView(window, "A");
    auto const b = AddView(window, "B");
    a->UI_GainKeyboardFocus(kFocusRestored);
    {
        utility::KeyFocusLock const lock;
        b->UI_GainKeyboardFocus(kFocusRestored);
    }
    EXPECT_EQ(FocusName(), "A");
    PopHeard();
    {
        // Views hear only the difference between the start and the end of the scope, so the moves
        // to B, A and B again come out as a single one from A to B.
        UI_NodeManager::GroupingFocusChanges const grouping(&manager, false);
        b->UI_GainKeyboardFocus(kFocusRestored);
        a->UI_GainKeyboardFocus(kFocusRestored);
        b->UI_GainKeyboardFocus(kFocusRestored);
    }
    EXPECT_THAT(PopHeard(), ElementsAre("-A", "+B"));
    {
        utility::KeyFocusLock const lock;
        a->UI_GainKeyboardFocus(kFocusRestored);
        // The node to which the lock would return the focus has left the tree, so A keeps it.
        window.ChildRemove(b);
    }
    EXPECT_EQ(FocusName(), "A");
}

TEST_F(UI_NodeFocusTest, ScopesEndWhateverListenersThrow)
{
    auto const a = AddView(window, "A");
    auto const b = AddView(window, "B");
    auto const fail = [] { throw std::runtime_error("no focus wanted"); };
    {
        UI_NodeManager::GroupingFocusChanges const grouping(&manager, false);
        a->UI_GainKeyboardFocus(kFocusRestored);
        // Set after the focus has moved, and still in time: the group tells its listeners only
        // when the scope ends, so the handler throws inside a destructor.
        a->onChange = fail;
    }
    a->onChange = nullptr;
    b->UI_GainKeyboardFocus(kFocusRestored);
    {
        utility::KeyFocusLock const lock;
        a->UI_GainKeyboardFocus(kFocusRestored);
        // The lock gives the focus back to B as it ends, which makes B throw in there.
        b->onChange = fail;
    }
    b->onChange = nullptr;
    a->UI_GainKeyboardFocus(kFocusRestored);
    EXPECT_EQ(FocusName(), "A");
    // Shows that the exceptions left no change of focus half open.
    EXPECT_FALSE(manager.IsUpdatingFocus());
}

TEST_F(UI_NodeFocusTest, OneNodeHasItWhateverHandlersThrow)
{
    auto const panel = AddView(window, "P");
    auto const a = AddView(*panel, "A");
    auto const b = AddView(window, "B");
    a->UI_GainKeyboardFocus(kFocusRestored);
    // One handler throws before the change and another one after it. The rest of the path and the
    // new node must still be told, so the list below is complete.
    panel->UI_SetNotifyBeforeChangingFocusWithOS(
        Callback([](bool, FocusChangeReason) { throw std::runtime_error("before"); }));
    a->onChange = [] { throw std::runtime_error("after"); };
    PopHeard();
    b->UI_GainKeyboardFocus(kFocusRestored);
    EXPECT_THAT(PopHeard(), ElementsAre("-P", "-A", "+B"));
}

TEST_F(UI_NodeFocusTest, TabSurvivesWhoClosesThePanelWhereItBegan)
{
    struct Closer : UI_SubView {
        void UI_PrepareForKeyboardFocusFromAdvance(UI_Node*) override
        {
            // Clears its pointer before it removes the panel, so that it does so only once, even
            // when it is asked again.
            if (auto const panel = std::exchange(closes, nullptr))
                panel->UI_GetParentContainer()->ChildRemove(panel);
        }
        UI_Node* closes = nullptr;
    };
    // A plain pointer, so that the tree alone holds the panel. It can die while the search for the
    // next stop, which began inside it, is still running.
    UI_Node* const panel = AddView(window, "panel").get();
    AddView(*panel, "A")->UI_GainKeyboardFocus(kFocusRestored);
    Add<Closer>(window, {0, 0, 10, 10})->closes = panel;
    AddView(window, "plain");
    AddView(window, "B");
    EXPECT_EQ(PressTab(1), "B");
}

TEST_F(UI_NodeFocusTest, HandlersMayMoveItOn)
{
    auto const a = AddView(window, "A");
    auto const b = AddView(window, "B");
    auto const c = AddView(window, "C");
    a->UI_GainKeyboardFocus(kFocusRestored);
    // Runs when A hears that it has lost the focus, in the middle of the move to B. The later
    // request wins, and the move that was interrupted must not put B on the path afterwards.
    a->onChange = [&] { c->UI_GainKeyboardFocus(kFocusRestored); };
    b->UI_GainKeyboardFocus(kFocusRestored);
    EXPECT_EQ(FocusName(), "C");
    EXPECT_FALSE(a->UI_HasKeyboardFocus(false));
    EXPECT_FALSE(b->UI_HasKeyboardFocus(false));
    EXPECT_TRUE(c->UI_HasKeyboardFocus(false));
}

TEST_F(UI_NodeFocusTest, TheSystemFollowsWhoMovesItOn)
{
    TestWindow other;
    other.UI_Show(true);
    auto const b = AddView(other, "B");
    auto const a = AddView(window, "A");
    auto const a1 = AddView(*a, "A1");
    a1->UI_GainKeyboardFocus(kFocusRestored);
    a1->UI_SetNotifyBeforeChangingFocusWithOS(Callback([&](bool gaining, FocusChangeReason) {
        // Acts only when A1 is about to lose the focus, not when it gets it. B lies in the other
        // window, so that window must end up with the system's focus too, and the move to A must
        // not complete.
        if (!gaining)
            b->UI_GainKeyboardFocus(kFocusRestored);
    }));
    a->UI_GainKeyboardFocus(kFocusRestored);
    EXPECT_EQ(FocusName(), "B");
    EXPECT_EQ(GetFocus(), other.GetPlatformWindow());
    EXPECT_FALSE(a->UI_HasKeyboardFocus(false));
}

} // namespace zylui::ui
