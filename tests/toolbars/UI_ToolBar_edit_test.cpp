/*
 * Drives the editor of a toolbar as a person would, with drags between the bar, the palette and
 * the space outside, and with hosts that interfere meanwhile. The fixture fills the bar from a
 * short text, in which a letter is a tool, _ a space and | a new row, and the tests compare the
 * text read back. ShowButtonEditor toggles, so a second call closes the editor; some ways of
 * closing take a moment, hence the pauses. Steps inside a drag are queued with desk.Later before
 * it starts, because a drag keeps control until it ends.
 */
#include "support/ToolBarTest.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/ui/OS_SendData.h"

#include <cwchar>

namespace zylui::controls {

using ::testing::ElementsAre;

namespace {

// The palette offers D to F, and a space.
class ToolBarEditTest : public ToolBarTest {
protected:
    // Tools in the text go on the bar; what is left of D to F is added as inactive, so it stands
    // in the palette alone. If the editor is missing, the assertion leaves just this method and
    // the test goes on.
    void FillAndOpen(std::string const& text)
    {
        ToolBarItemsInfo tools = MakeAll(text);
        for (char const name : {'D', 'E', 'F'}) {
            if (text.find(name) == std::string::npos)
                tools.push_back(Make(name, 0, 0, /*isActive=*/false));
        }
        tools.push_back(ToolBarItemInfo::CreatePaletteSpacer(0, 7));
        bar->AddToolBarItems(tools, /*replace=*/true);
        OpenEditor();
        ASSERT_TRUE(FindEditor());
    }
    POINT GetMiddle(ui::UI_Node const& node)
    {
        return OnScreen(node, node.UI_GetLocalRectF(false).GetCenter());
    }
};

} // namespace

TEST_F(ToolBarEditTest, ToolsGoWhereTheyAreDropped)
{
    constexpr POINT kOutside{200, 400};
    // These make functions, not points: the table is built before FillAndOpen has made the views,
    // and their places differ from case to case.
    auto const onTool = [this](char name) { return [=] { return GetMiddle(GetView(name)); }; };
    // Points count from the corner of the well, which is 300 wide: x = 295 lies behind the last
    // tool, x = 3 before the first, and y = 40 in the second row.
    auto const inWell = [this](float x, float y) {
        return [=] { return OnScreen(GetWell(*bar), {x, y}); };
    };
    auto const outside = [=] { return kOutside; };
    struct {
        char const* name;
        char const* before;
        char tool;
        bool isFromPalette;
        std::function<POINT()> to;
        // A drop on a tool puts the dragged one before it. Taking A out of "ABC" leaves BC, and
        // dropping it on C gives "BAC".
        char const* after;
    } const cases[] = {
        {"to the right", "ABC", 'A', false, onTool('C'), "BAC"},
        {"to the left", "ABC", 'C', false, onTool('A'), "CAB"},
        {"onto itself", "ABC", 'B', false, onTool('B'), "ABC"},
        {"behind all", "ABC", 'A', false, inWell(295, 10), "BCA"},
        {"before all", "ABC", 'C', false, inWell(3, 10), "CAB"},
        {"into another row", "ABC|F", 'B', false, onTool('F'), "AC|BF"},
        {"into an empty row", "ABC", 'B', false, inWell(100, 40), "AC|B"},
        {"off the bar", "ABC", 'B', false, outside, "AC"},
        {"a space off the bar", "A_C", '_', false, outside, "AC"},
        {"beside the tools on the bar", "ABC", 'B', false,
            [this] {
                return OnScreen(*bar, {5, 5});
            },
            "ABC"},
        {"from the palette", "AB", 'E', true, onTool('B'), "AEB"},
        {"a space from the palette", "ABC", '_', true, onTool('B'), "A_BC"},
        {"a space farther to the right", "ABC", '_', true, onTool('C'), "AB_C"},
        {"moved by its icon in the palette", "ABC", 'C', true, onTool('A'), "CAB"},
        {"back onto the palette", "ABC", 'B', true, [this] { return GetMiddle(GetInPalette('C')); },
            "ABC"},
        {"from the bar onto the palette", "ABC", 'B', false,
            [this] { return GetMiddle(GetInPalette('C')); }, "AC"},
    };
    bar->SetMaxRows(2);
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        FillAndOpen(c.before);
        desk.Advance(1000);
        // C may be on the bar and in the palette at once, so the case says which of the two is
        // dragged. The goal is worked out here, with the views of this round.
        desk.Drag(GetMiddle(c.isFromPalette ? GetInPalette(c.tool) : GetView(c.tool)), c.to());
        desk.Run();
        // Compared twice: the drop shows at once, and OK must keep just that.
        EXPECT_EQ(GetShown(), c.after);
        CloseEditor(L"OK");
        EXPECT_EQ(GetShown(), c.after);
        EXPECT_FALSE(FindEditor());
    }
}

// Over a tool, over another one and outside
TEST_F(ToolBarEditTest, EscapeGivesADragUp)
{
    FillAndOpen("ABC");
    POINT const goals[] = {GetMiddle(GetView('B')), GetMiddle(GetView('C')), {200, 400}};
    for (POINT const goal : goals) {
        desk.Advance(1000);
        desk.MoveTo(GetMiddle(GetView('B')));
        // Both steps must be queued before the button goes down, since they run while the drag has
        // control.
        desk.Later([&] { desk.MoveTo(goal); });
        desk.Later([&] { desk.Press(VK_ESCAPE); });
        desk.Hold(VK_LBUTTON);
        // The button is still down after Escape. If the drag went on, letting go at the last goal
        // would take B off the bar and leave "AC".
        desk.MoveTo(goal);
        desk.Release(VK_LBUTTON);
        EXPECT_EQ(GetShown(), "ABC");
    }
}

TEST_F(ToolBarEditTest, OnlyTheLeftButtonDrags)
{
    FillAndOpen("ABC");
    desk.MoveTo(GetMiddle(GetView('A')));
    desk.Hold(VK_RBUTTON);
    desk.MoveTo({200, 400});
    desk.Release(VK_RBUTTON);
    EXPECT_EQ(GetShown(), "ABC");
    EXPECT_THAT(PopHeard(), ElementsAre()) << "Nothing acts while it is edited.";
}

// The tools make room, and go back when the drag turns elsewhere. What is saved meanwhile is what
// there was.
TEST_F(ToolBarEditTest, AGapShowsWhereAToolWillGo)
{
    FillAndOpen("AB");
    UTF8String before;
    bar->SerializeOutToString(before);
    float const place = GetView('B').UI_GetLocalRectF(true).Left();
    // Kept from before the drag: B moves away as the gap opens, and its middle would then be
    // somewhere else.
    POINT const goal = GetMiddle(GetView('B'));
    desk.MoveTo(GetMiddle(GetInPalette('E')));
    desk.Later([&] { desk.MoveTo({goal.x - 1, goal.y}); });
    desk.Later([&] { desk.MoveTo(goal); });
    desk.Later([&] {
        // B goes from 172 to 216 in the well, by the 44 of the tool that wants to come in.
        EXPECT_EQ(GetView('B').UI_GetLocalRectF(true).Left(), place + 44);
        UTF8String saved;
        bar->SerializeOutToString(saved);
        EXPECT_EQ(saved, before);
        desk.MoveTo({200, 400});
    });
    desk.Later([&] {
        EXPECT_EQ(GetView('B').UI_GetLocalRectF(true).Left(), place);
        desk.Release(VK_LBUTTON);
    });
    desk.Hold(VK_LBUTTON);
    desk.MoveTo({GetMiddle(GetInPalette('E')).x + 1, GetMiddle(GetInPalette('E')).y});
    EXPECT_EQ(GetShown(), "AB");
}

TEST_F(ToolBarEditTest, CancelAndResetTakeBackTheLayoutButNoState)
{
    FillAndOpen("ABC");
    CloseEditor(L"OK");
    bar->AddDefaultToolBarItems(MakeAll("CBA"));
    bar->SetSpringLoaded('A', false);
    bar->EnableTool('B', false);
    // Both rounds start from "ABC" and drag C before A, which gives "CAB". Cancel goes back to
    // "ABC", Reset Layout to the default "CBA".
    for (wchar_t const* const way : {L"Cancel", L"Reset Layout"}) {
        OpenEditor();
        desk.Drag(GetMiddle(GetView('C')), GetMiddle(GetView('A')));
        EXPECT_EQ(GetShown(), "CAB");
        // State that changes while the editor is open belongs to the host and not to the layout,
        // so neither way may undo it.
        bar->SetDownState('A', true);
        bar->EnableTool('B', true);
        bar->EnableTool('C', false);
        CloseEditor(way);
        // Reset Layout leaves the editor open and OK then accepts the result; after Cancel nothing
        // is left to close.
        if (FindEditor())
            CloseEditor(L"OK");

        EXPECT_EQ(GetShown(), way[0] == 'C' ? "ABC" : "CBA");
        EXPECT_TRUE(bar->GetDownState('A'));
        EXPECT_TRUE(bar->IsToolEnabled('B'));
        EXPECT_FALSE(bar->IsToolEnabled('C'));
        // The click also brings A up again, so that the next round has a change to make when it
        // sets it down.
        Click(GetView('A'));
        EXPECT_FALSE(bar->GetDownState('A')) << "a toggle still";
    }
}

TEST_F(ToolBarEditTest, CancelLeavesWhatTheHostDid)
{
    FillAndOpen("ABC");
    desk.Drag(GetMiddle(GetView('C')), GetMiddle(GetView('A')));
    // The host changes the bar on top of the drag: "CAB" loses B and gains G. Cancel undoes just
    // the move of C, so A is first again, B stays away and G stays.
    bar->DeleteToolBarItem('B');
    bar->AddToolBarItems({Make('G', 0, 5)}, /*replace=*/false);
    EXPECT_EQ(GetShown(), "CAG");
    CloseEditor(L"Cancel");
    EXPECT_EQ(GetShown(), "ACG");
}

TEST_F(ToolBarEditTest, ResetAndCancelLoseNoRow)
{
    bar->SetMaxRows(2);
    bar->AddDefaultToolBarItems(MakeAll("BA|C"));
    FillAndOpen("A|BC");
    CloseEditor(L"OK");
    bar->SetMaxRows(1);
    OpenEditor();
    EXPECT_EQ(GetShown(), "ABC");
    desk.Drag(GetMiddle(GetView('C')), GetMiddle(GetView('A')));
    EXPECT_EQ(GetShown(), "CAB");
    // The default "BA|C" shows as "BAC" in one row. Cancel must still know the layout from before
    // the reset, with its two rows.
    CloseEditor(L"Reset Layout");
    EXPECT_EQ(GetShown(), "BAC");
    CloseEditor(L"Cancel");
    EXPECT_EQ(GetShown(), "ABC");
    bar->SetMaxRows(2);
    EXPECT_EQ(GetShown(), "A|BC") << "as before";
}

// Hosts have fewer rows while the bar is narrow.
TEST_F(ToolBarEditTest, AMereLookAtTheEditorChangesNoLayout)
{
    bar->SetMaxRows(2);
    FillAndOpen("A|BC");
    CloseEditor(L"OK");
    bar->SetMaxRows(1);
    OpenEditor();
    // OK without a drag. Storing the single row that is shown would lose the break between A and
    // BC.
    CloseEditor(L"OK");
    bar->SetMaxRows(2);
    EXPECT_EQ(GetShown(), "A|BC");
}

// Such a row goes from the left to the right, whatever the columns are.
TEST_F(ToolBarEditTest, ToolsCanBeDroppedBeforeTheFirstOneOfAFullRow)
{
    // The field stretches over what A and B leave, so the row has no empty place at its left end
    // to drop into. B must still get before A, whose column is -1 already.
    auto const field = ToolBarItemInfo::CreateCustomControl('F', 0, 0, 0, 5, true, L"", L"",
        L"Find", /*enabled=*/true, {0, 0, 100, 22}, 50, /*variableWidth=*/true, 100, false);
    bar->AddToolBarItems({Make('A', 0, -1), field, Make('B', 0, 1)}, /*replace=*/true);
    OpenEditor();
    desk.Drag(GetMiddle(GetView('B')), GetMiddle(GetView('A')));
    EXPECT_EQ(GetShown(), "BAF");
}

TEST_F(ToolBarEditTest, ADoubleClickOpensTheEditorToo)
{
    // The child at index 2 is the button for the editor. The second click must not close what the
    // first one opened, as a second ShowButtonEditor would.
    desk.Click(OnScreen(*bar->ChildGet(2), {5, 5}), /*times=*/2);
    EXPECT_TRUE(FindEditor());
}

// The palette shows the new records, or nothing could be dragged from it.
TEST_F(ToolBarEditTest, SpacesCanBeAddedAfterAReset)
{
    ToolBarItemsInfo defaults = MakeAll("AB");
    defaults.push_back(ToolBarItemInfo::CreatePaletteSpacer(0, 7));
    bar->AddDefaultToolBarItems(defaults);
    FillAndOpen("BA");
    CloseEditor(L"Reset Layout");
    desk.Drag(GetMiddle(GetInPalette('_')), GetMiddle(GetView('B')));
    EXPECT_EQ(GetShown(), "A_B");
}

TEST_F(ToolBarEditTest, TheRestOfTheWindowWaits)
{
    auto const other = Show(new UI_TextButton, {0, 0, 50, 20});
    auto const disabled = Show(new UI_TextButton, {60, 0, 50, 20});
    disabled->SetDisabled(true);
    auto const getState = [&] { return std::pair(other->IsEnabled(), disabled->IsEnabled()); };
    std::function<void()> const ends[] = {
        [&] { CloseEditor(L"OK"); },
        [&] {
            desk.Press(VK_ESCAPE);
            desk.Advance(150);
        },
        [&] {
            desk.Drag(GetMiddle(GetView('A')), GetMiddle(GetView('B')));
            desk.Press(VK_ESCAPE);
            desk.Advance(150);
        },
        [&] {
            SendMessageW(FindEditor()->GetPlatformWindow(), WM_CLOSE, 0, 0);
            desk.Advance(150);
        },
        [&] {
            desk.Press(VK_TAB); // to the first button
            desk.Press(VK_RETURN);
            desk.Advance(150);
        },
        [&] { OpenEditor(); },
        [&] { content->ChildRemove(bar); },
        [&] { bar->UI_Show(false); },
    };
    for (auto const& end : ends) {
        FillAndOpen("ABC");
        EXPECT_EQ(getState(), std::pair(false, false));
        end();
        // That the bar is hidden or gone is acted on when messages run, so the checks have to come
        // after this.
        desk.Run();
        EXPECT_EQ(getState(), std::pair(true, false));
        EXPECT_FALSE(FindEditor());
        bar->UI_Show(true);
        content->ChildPushBack(bar);
    }
}

TEST_F(ToolBarEditTest, TheEditorStaysThoughItsBarIsGoneForAMoment)
{
    FillAndOpen("ABC");
    // The bar is hidden, filled and taken out, but back before desk.Run. The editor must go by
    // where the bar is then, not by the changes in between.
    bar->UI_Show(false);
    Fill("ABC");
    bar->UI_Show(true);
    content->ChildRemove(bar);
    content->ChildPushBack(bar);
    desk.Run();
    ASSERT_TRUE(FindEditor());
    desk.Drag(GetMiddle(GetView('C')), GetMiddle(GetView('A')));
    EXPECT_EQ(GetShown(), "CAB");
}

// Such as a form that the host shows in the place of the bar
TEST_F(ToolBarEditTest, TheEditorOfABarThatGoesTakesNoKeysFromAnotherWindow)
{
    Click(*Show(new UI_TextEdit, {0, 0, 50, 20}));
    OpenEditor();
    bar->UI_Show(false);
    ui::TestWindow form;
    boost::intrusive_ptr<UI_TextEdit> const field(new UI_TextEdit);
    field->UI_Show(true);
    field->UI_SetLocalRectF({0, 0, 100, 20});
    form.ChildPushBack(field);
    form.UI_Show(true);
    form.UI_Activate();
    // The form gets the focus while the editor is still waiting to close, which happens in
    // desk.Run. Giving the focus back there to the field clicked first would take the typed 1 away
    // from this one.
    field->UI_GainKeyboardFocus(ui::kFocusMouse);
    desk.Run();
    EXPECT_FALSE(FindEditor());
    desk.Type(L"1");
    EXPECT_EQ(field->GetLabelText(), L"1");
}

TEST_F(ToolBarEditTest, WhatTheHostBuildsForTheEditorWaitsToo)
{
    // The host answers the change of the bar with a button that was not there before, and it has
    // to wait as well. Opening must call the notifier, or built is still null below.
    boost::intrusive_ptr<UI_TextButton> built;
    bar->SetResizeNotifier(Callback([&] { built = Show(new UI_TextButton, {0, 0, 50, 20}); }));
    OpenEditor();
    EXPECT_FALSE(built->IsEnabled());
    CloseEditor(L"OK");
    EXPECT_TRUE(built->IsEnabled());
}

// A timer has saved the document, say.
TEST_F(ToolBarEditTest, WhatTheHostDisablesMeanwhileStaysDisabled)
{
    auto const save = Show(new UI_TextButton, {0, 0, 50, 20});
    auto const undo = Show(new UI_TextButton, {60, 0, 50, 20});
    undo->SetDisabled(true);
    OpenEditor();
    // The two change places while they wait: save could be used and is disabled, undo the reverse.
    // At the end the host's last word counts, not the state from before the editor.
    save->SetDisabled(true);
    undo->SetDisabled(false);
    EXPECT_FALSE(undo->IsEnabled()) << "It waits with the others.";
    CloseEditor(L"OK");
    EXPECT_FALSE(save->IsEnabled());
    EXPECT_TRUE(undo->IsEnabled());
}

TEST_F(ToolBarEditTest, NothingActsForScreenReaders)
{
    Fill("AB");
    bar->SetSpringLoaded('B', false);
    OpenEditor();
    // This reaches the button without the mouse, past whatever holds back clicks. B is a toggle,
    // so an action would leave it down as well as heard.
    static_cast<PictureToolBarItem&>(GetView('B')).GetPictureButton()->Acc_DoDefaultAction();
    CloseEditor(L"OK");
    EXPECT_THAT(PopHeard(), ElementsAre());
    EXPECT_FALSE(bar->GetDownState('B'));
}

TEST_F(ToolBarEditTest, FaultsOfTheHostStopNothing)
{
    auto const other = Show(new UI_TextButton, {0, 0, 50, 20});
    auto const fail = [](auto&&...) { throw std::runtime_error("A fault of the host"); };
    bar->SetResizeNotifier(Callback(fail));
    bar->SetGetTooltipFunction(Callback(fail));
    bar->SetButtonEditorClosedNotifier(Callback([this] { heard.push_back("closed"); }));
    FillAndOpen("ABCGHIJKL"); // some of them in the menu of the chevron
    EXPECT_FALSE(other->IsEnabled());
    CloseEditor(L"OK");
    EXPECT_TRUE(other->IsEnabled());
    EXPECT_THAT(PopHeard(), ElementsAre("closed"));
}

TEST_F(ToolBarEditTest, TheEditorGoesWithTheWindow)
{
    FillAndOpen("ABC");
    DestroyWindow(window.GetPlatformWindow());
    EXPECT_FALSE(FindEditor());
}

// Some hosts build their panel anew when a text loses the focus.
TEST_F(ToolBarEditTest, AnEditorThatClosesAsItOpensLeavesNothingBehind)
{
    FillAndOpen("ABC");
    CloseEditor(L"OK");
    auto const field = Show(new UI_TextEdit, {0, 0, 50, 20});
    Connections ears;
    // ShowButtonEditor takes the focus from the field, the field reports that, and this closes the
    // editor in the middle of its opening. Afterwards the window must not stay disabled, nor the
    // tools without effect.
    manager.InstallTextEditFocusChangedFunction(
        ears.Add([this](bool focused) { focused ? void() : bar->ClosePopupWindow(); }));
    Click(*field);
    desk.Type(L"1");
    bar->ShowButtonEditor();
    EXPECT_FALSE(FindEditor());
    EXPECT_TRUE(field->IsEnabled());
    Click(GetView('A'));
    EXPECT_THAT(PopHeard(), ElementsAre("A"));
}

TEST_F(ToolBarEditTest, TheFocusComesBack)
{
    auto const field = Show(new UI_TextButton, {0, 0, 50, 20});
    field->SetWantsKeyboardFocus(true);
    field->UI_GainKeyboardFocus(ui::kFocusMouse);
    ASSERT_TRUE(field->UI_HasKeyboardFocus(true));
    Fill("ABC");
    for (bool const drags : {false, true}) {
        // Return and Escape, first without a drag and then with A dropped on C. Return turns "ABC"
        // into "BAC", and Escape afterwards leaves that.
        for (auto const key : {VK_RETURN, VK_ESCAPE}) {
            bar->ShowButtonEditor();
            EXPECT_FALSE(field->UI_HasKeyboardFocus(true));
            if (drags)
                desk.Drag(GetMiddle(GetView('A')), GetMiddle(GetView('C')));
            desk.Press(key);
            desk.Advance(150);
            EXPECT_FALSE(FindEditor());
            EXPECT_TRUE(field->UI_HasKeyboardFocus(true)) << drags;
        }
    }
    EXPECT_EQ(GetShown(), "BAC") << "Return took one of the drags.";
}

TEST_F(ToolBarEditTest, AFieldOfTheBarGetsTheFocusBack)
{
    boost::intrusive_ptr<UI_TextButton> const button(new UI_TextButton);
    button->SetWantsKeyboardFocus(true);
    button->UI_Show(true);
    button->UI_SetLocalRectF({0, 0, 50, 20});
    bar->SetCreateCustomControlFunction(Callback([&](ULong32 const&) {
        boost::intrusive_ptr<UI_CustomControlWrapper> const control(new UI_CustomControlWrapper);
        control->ChildPushBack(button);
        return control;
    }));
    bar->ShowButtonEditor(); // the field comes while it is open
    bar->AddToolBarItems({ToolBarItemInfo::CreateCustomControl('F', 0, 0, 0, 5, true, L"", L"",
                             L"Find", /*enabled=*/true, {0, 0, 100, 22}, 50, true, 100, false)},
        /*replace=*/true);
    // The calls from here on close, open and close. The button gets the focus before the second
    // one, so the third has to return it to something inside a control of the bar.
    bar->ShowButtonEditor();
    button->UI_GainKeyboardFocus(ui::kFocusMouse);
    bar->ShowButtonEditor();
    EXPECT_FALSE(button->UI_HasKeyboardFocus(true));
    bar->ShowButtonEditor();
    EXPECT_TRUE(button->UI_HasKeyboardFocus(true));
}

// Hosts set up their tools when the program starts, wherever people left them.
TEST_F(ToolBarEditTest, AToolFromThePaletteIsAsTheHostSetIt)
{
    FillAndOpen("ABC");
    CloseEditor(L"OK");
    bar->SetSpringLoaded('E', false);
    bar->EnableTool('F', false);
    for (char const name : {'E', 'F'}) {
        OpenEditor();
        desk.Drag(GetMiddle(GetInPalette(name)), GetMiddle(GetView('A')));
        CloseEditor(L"OK");
        Click(GetView(name));
    }
    EXPECT_THAT(PopHeard(), ElementsAre("E"));
    EXPECT_TRUE(bar->GetDownState('E'));
}

TEST_F(ToolBarEditTest, AnEditorThatOpensAnewStaysOpen)
{
    FillAndOpen("ABC");
    bar->PopupWindowClosing(); // which takes a moment
    // An editor on its way out still counts as open, so this call ends it and the next opens a new
    // one. The old one's pending close must not hit that.
    bar->ShowButtonEditor();
    bar->ShowButtonEditor();
    desk.Advance(1000);
    EXPECT_TRUE(FindEditor());
}

TEST_F(ToolBarEditTest, EveryToolCanBeReachedAtAnyScale)
{
    ToolBarItemsInfo tools;
    for (char name = 'A'; name <= 'Z'; ++name)
        tools.push_back(Make(name, 0, 0, /*isActive=*/false)); // in one row of the palette
    bar->AddToolBarItems(tools, /*replace=*/true);
    for (float const scale : {1.f, 1.25f}) {
        SCOPED_TRACE(scale);
        SetScale(*bar, scale);
        bar->ShowButtonEditor();
        RectT<float> const panel = FindEditor()->UI_GetLocalRectF(false);
        for (std::size_t i = 0; i < FindEditor()->ChildGet(0)->ChildSize(); ++i) {
            auto const& part = *FindEditor()->ChildGet(0)->ChildGet(i);
            PointT<float> const corner = FindEditor()->UI_GlobalToLocalF(
                part.UI_LocalToGlobalF(part.UI_GetLocalRectF(false).GetBottomRight()));
            EXPECT_TRUE(panel.Contains(corner)) << i;
        }
        // Z is the last of 26 tools, so it is the one to be cut off if the palette is too small.
        auto const& last = GetInPalette('Z');
        EXPECT_TRUE(panel.Contains(FindEditor()->UI_GlobalToLocalF(
            last.UI_LocalToGlobalF(last.UI_GetLocalRectF(false).GetBottomRight()))));
        bar->ShowButtonEditor();
    }
}

TEST_F(ToolBarEditTest, AnythingMayChangeDuringADrag)
{
    struct {
        char const* name;
        std::function<void()> change;
        // The pointer goes outside after the change and lets go there. When the host has filled in
        // "CBA", A is still being dragged, so the release takes it off and "CB" is left.
        char const* after;
    } const cases[] = {
        {"the editor closes", [&] { bar->ClosePopupWindow(); }, "ABC"},
        {"the tool goes", [&] { bar->DeleteToolBarItem('A'); }, "BC"},
        {"the host fills the bar anew", [&] { Fill("CBA"); }, "CB"},
        {"the bar goes", [&] { content->ChildRemove(bar); }, "ABC"},
        {"all goes", [&] { bar->PrepareForDeletion(); }, ""},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        FillAndOpen("ABC");
        POINT const start = GetMiddle(GetView('A'));
        POINT const goal = GetMiddle(GetView('C'));
        desk.Later([&] { desk.MoveTo({goal.x - 1, goal.y}); });
        desk.Later([&] { desk.MoveTo(goal); });
        desk.Later(c.change);
        desk.Later([&] { desk.MoveTo({200, 400}); });
        desk.Later([&] { desk.Release(VK_LBUTTON); });
        desk.MoveTo(start);
        desk.Hold(VK_LBUTTON);
        desk.MoveTo({start.x + 1, start.y});
        desk.Run();
        EXPECT_EQ(GetShown(), c.after);
        bar->ClosePopupWindow();
        content->ChildPushBack(bar);
    }
}

TEST_F(ToolBarEditTest, DragsOfOthersChangeNothing)
{
    using namespace datatransfer;
    constexpr wchar_t const* kType = L"ZYL/PictureToolBarItem";

    struct {
        // The form is an ID, a colon and the name of the bar. 69 is the code of E, so "69:Main"
        // drops E on B, even from a foreign drag. 4294967365 is 2^32 + 69 and would become 69 if
        // cut to 32 bits, so it must be refused.
        wchar_t const* text;
        char const* after;
    } const cases[] = {
        {L"69:Main", "AEB"},
        {L"69:Other", "AB"},
        {L"69:Main bar", "AB"},
        {L"69", "AB"},
        {L"", "AB"},
        {L":Main", "AB"},
        {L"-69:Main", "AB"},
        {L"4294967365:Main", "AB"},
        {L"99999999999999999999999:Main", "AB"},
        {L"70000:Main", "AB"},
    };
    RegisterCustomDataType(kType);
    for (auto const& c : cases) {
        SCOPED_TRACE(UTF8String(c.text, c.text + std::wcslen(c.text)));
        FillAndOpen("AB");
        POINT const goal = GetMiddle(GetView('B'));
        desk.MoveTo({200, 400});
        // The press is outside the bar and drags no tool; the bar sees just the data made below.
        desk.Hold(VK_LBUTTON);
        desk.Later([&] { desk.MoveTo(goal); });
        desk.Later([&] { desk.Release(VK_LBUTTON); });
        OS_SendData data{ui::OS_Event()};
        data.PutAsString(kType, c.text);
        data.DoDragAndDrop(kDropEffectCopy | kDropEffectMove, nullptr);
        EXPECT_EQ(GetShown(), c.after);
        CloseEditor(L"OK");
    }
}

TEST_F(ToolBarEditTest, AnyNameOfABarWillDo)
{
    // The dragged text puts a colon between the ID and the bar, so a name that is empty or has
    // colons itself must still be matched as a whole.
    for (wchar_t const* const name : {L"", L"a:b", L":"}) {
        content->ChildRemove(bar);
        auto const other = Show(new UI_ToolBar(name), {0, 240, 400, 56});
        other->AddToolBarItems(MakeAll("ABC"), /*replace=*/true);
        other->ShowButtonEditor();
        auto const& well = GetWell(*other);
        desk.Drag(GetMiddle(*well.FindToolByID('A')), GetMiddle(*well.FindToolByID('C')));
        EXPECT_EQ(GetShown(*other), "BAC");
        content->ChildRemove(other);
    }
}

} // namespace zylui::controls
