/*
 * Uses a bar as hosts and people do: lays tools out in rows, clicks them, opens the menu of the
 * chevron for those that do not fit, and changes the bar in the middle of its own callbacks.
 * Results are read as text, as frames in the well, as pixels or as the calls that PopHeard takes
 * from a list. The numbers share one geometry: a bar of 400 has a well of 300 with 50 at either
 * side, a plain tool is 44 wide and a space 8. An open menu keeps control, so its keys are queued
 * before the click.
 */
#include "support/PaintAgain.h"
#include "support/ToolBarTest.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/popups/UI_PicturePopup.h"
#include "zylui/resources/DrawbotImageResourceCache.h"
#include "zylui/toolbars/ToolBarCustomPopupWindow.h"

#include <set>

namespace zylui::controls {

using ::testing::ElementsAre;

namespace {

class ToolBarUseTest : public ToolBarTest {
protected:
    RectT<float> GetFrame(char name) const { return GetView(name).UI_GetLocalRectF(true); }

    UI_PicturePopup& GetChevron() const
    {
        // Of the bar's children, 0 is the chevron and 2 the button for the editor.
        return *bar->ChildGetAs<UI_PicturePopup>(0, /*plain=*/false);
    }
    void ChooseFromChevron(int index, bool isEnabled = true)
    {
        desk.Advance(1000);
        // The menu opens with nothing chosen, so index 1 needs Down twice before Return. The keys
        // are queued first, as the click returns when the menu has closed.
        desk.Later([this, index] {
            for (int i = 0; i <= index; ++i)
                desk.Press(VK_DOWN);
            desk.Press(VK_RETURN);
        });
        // Return on a disabled entry does not close the menu; without Escape the click would not
        // come back.
        if (!isEnabled)
            desk.Later([this] { desk.Press(VK_ESCAPE); }); // the menu is still open
        Click(GetChevron());
    }

    static Tool MakeField(Long32 column, char name = 'F', float minimumVisibleWidth = 50)
    {
        return ToolBarItemInfo::CreateCustomControl(ULong32(name), 0, column, 0, 5, true, L"", L"",
            L"Find", /*enabled=*/true, {0, 0, 100, 22}, minimumVisibleWidth, /*variableWidth=*/true,
            /*defaultButtonWidth=*/100, /*variableHeight=*/false);
    }
    // A control with a text field that fills it. The fixture keeps the last one made, so tests can
    // see whether the bar still has the same object or asked for a new one.
    class Field : public UI_CustomControlWrapper {
    public:
        // mEdit exists by now though it is declared below, as members are initialised before the
        // body runs.
        Field()
        {
            mEdit->UI_Show(true);
            ChildPushBack(mEdit);
        }
        void PlaceControls() override { mEdit->UI_SetLocalRectF(UI_GetLocalRectF(false)); }

        boost::intrusive_ptr<UI_TextEdit> mEdit{new UI_TextEdit};
    };
    CustomToolBarItem::CreateFunction MakeFields()
    {
        return Callback([this](ULong32 const&) { return field = new Field; });
    }

    boost::intrusive_ptr<Field> field; // the last one made
};

} // namespace

TEST_F(ToolBarUseTest, ToolsActOnThePress)
{
    Fill("ABC");
    MoveTo(GetView('B'), {5, 5});
    desk.Hold(VK_LBUTTON);
    EXPECT_THAT(PopHeard(), ElementsAre("B"));
    desk.Release(VK_LBUTTON);
    EXPECT_THAT(PopHeard(), ElementsAre());

    bar->DisableAllTools(true);
    Click(GetView('B'));
    EXPECT_THAT(PopHeard(), ElementsAre());
    // New tools arrive while the bar as a whole is disabled; they must wait too, until
    // DisableAllTools(false).
    Fill("ABC"); // from another layout, say
    Click(GetView('B'));
    EXPECT_THAT(PopHeard(), ElementsAre());
    bar->DisableAllTools(false);
    Click(GetView('B'));
    EXPECT_THAT(PopHeard(), ElementsAre("B"));
}

TEST_F(ToolBarUseTest, ColumnZeroIsInTheMiddleOrAtTheLeft)
{
    struct {
        char const* name;
        bool isLeft;
        std::vector<std::pair<char, Long32>> tools; // with their columns
        // Column 0 is centred at (300 - 44) / 2 = 128, and the next tool follows 44 later. Gaps
        // between columns take no room, so column 5 comes at 172. Without a column 0 the first
        // tool gets the middle: W is 100 wide and starts at 100.
        std::vector<float> places; // in a well 300 wide
    } const cases[] = {
        {"centred", false, {{'A', 0}, {'B', 1}, {'C', 2}}, {128, 172, 216}},
        {"to both sides", false, {{'A', -2}, {'B', -1}, {'C', 0}}, {40, 84, 128}},
        {"with gaps", false, {{'A', 0}, {'B', 5}}, {128, 172}},
        {"without column 0", false, {{'W', 1}, {'A', 2}}, {100, 200}},
        {"from the left", true, {{'A', 0}, {'B', 1}, {'W', 3}}, {0, 44, 88}},
        {"from the left, those of a centred bar", true, {{'A', -2}, {'B', -1}, {'C', 0}},
            {0, 44, 88}},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        ToolBarItemsInfo tools;
        for (auto const& [name, column] : c.tools) {
            tools.push_back(Make(name, 0, column));
            if (name == 'W')
                tools.back()->SetControlSize({0, 0, 100, 25});
        }
        bar->SetLeftJustify(c.isLeft);
        bar->AddToolBarItems(tools, /*replace=*/true);
        std::vector<float> places;
        for (auto const& tool : c.tools)
            places.push_back(GetFrame(tool.first).Left());
        EXPECT_EQ(places, c.places);
    }
}

TEST_F(ToolBarUseTest, AMarkThatHostsPutOnAToolStaysAsItIs)
{
    Fill("AB");
    RectT<float> const place(30, 2, 10, 8);
    boost::intrusive_ptr<UI_StaticText> const mark(new UI_StaticText);
    mark->UI_SetLocalRectF(place);
    GetView('B').ChildPushBack(mark);
    // The tool grows to the new height, but a child that the host put into it is not laid out by
    // the bar.
    bar->SetGridSize(30, 0);
    EXPECT_EQ(GetFrame('B').Height(), 30);
    EXPECT_EQ(mark->UI_GetLocalRectF(true), place);
}

TEST_F(ToolBarUseTest, AControlStretchesAndKeepsWhatIsInIt)
{
    bar->SetLeftJustify(true);
    bar->SetCreateCustomControlFunction(MakeFields());
    bar->AddToolBarItems({Make('A', 0, 0), MakeField(1)}, /*replace=*/true);
    auto const first = field;
    first->mEdit->SetValue(L"typed");
    // The field gets what A leaves, less one unit: 300 - 44 - 1 = 255.
    for (auto const& [width, expected] :
        {std::pair(300.f, 255.f), {150.f, 105.f}, {120.f, 75.f}, {500.f, 455.f}}) {
        bar->UI_SetLocalRectF({0, 240, width + 100, 56}); // 50 beside the tools
        EXPECT_EQ(GetFrame('F').Width(), expected);
        EXPECT_EQ(field->mEdit->UI_GetLocalRectF(true).Width(), expected);
    }
    // The well is now 90 wide, which leaves 45 for the field, below its minimum of 50.
    bar->UI_SetLocalRectF({0, 240, 190, 56});
    EXPECT_EQ(GetShown(), "A") << "It has no room.";
    bar->UI_SetLocalRectF({0, 240, 400, 56});

    for (bool const isShown : {false, true}) {
        // The editor hides the control while it is open. Closing must bring back what the host had
        // chosen, shown or not.
        field->UI_Show(isShown); // by the host, which has it
        bar->ShowButtonEditor();
        bar->ShowButtonEditor();
        EXPECT_EQ(field->UI_IsShown(), isShown);
    }
    field->SetDisabled(true);
    bar->DeleteToolBarItem('A');
    bar->ShowButtonEditor();
    EXPECT_FALSE(field->UI_IsShown());
    bar->ShowButtonEditor();
    EXPECT_TRUE(field->UI_IsShown());
    EXPECT_EQ(GetFrame('F').Width(), 299) << "as before";
    EXPECT_EQ(field, first);
    EXPECT_EQ(field->mEdit->GetValue(), L"typed");
    // The host disabled the control itself, so lifting the general ban does not enable it;
    // EnableTool does.
    bar->DisableAllTools(true);
    bar->DisableAllTools(false);
    EXPECT_FALSE(bar->IsToolEnabled('F'));
    bar->EnableTool('F', true);
    EXPECT_TRUE(bar->IsToolEnabled('F'));
}

// They place it anew as they make a control, or when people leave a field.
TEST_F(ToolBarUseTest, HostsMayTurnToTheBarWhileItsToolsChange)
{
    bar->SetLeftJustify(true);
    bar->SetCreateCustomControlFunction(Callback([this](ULong32 const&) {
        // The bar is resized while it is still making its tools, so the layout is entered again
        // from within. A, F and B must come out once.
        bar->UI_SetLocalRectF({0, 240, 390, 56});
        return field = new Field;
    }));
    auto const tool = MakeField(1);
    bar->AddToolBarItems({Make('A', 0, 0), tool, Make('B', 0, 2)}, /*replace=*/true);
    EXPECT_EQ(GetShown(), "AFB");

    Click(*field->mEdit);
    desk.Type(L"typed");
    Connections ears;
    manager.InstallTextEditFocusChangedFunction(
        ears.Add([this](bool) { bar->UpdatedToolBarItems(); }));
    // Disabling the field that has the focus makes it report the loss, and the handler turns to
    // the bar during its update. The text shows that the control was not made anew.
    tool->SetEnabled(false);
    bar->UpdatedToolBarItems();
    EXPECT_EQ(GetShown(), "AFB");
    EXPECT_EQ(field->mEdit->GetValue(), L"typed");
}

TEST_F(ToolBarUseTest, HostsMayChangeToolsAsTheyMakeTheirControls)
{
    int made = 0;
    auto const tool = MakeField(1);
    bar->SetCreateCustomControlFunction(Callback([&](ULong32 const&) {
        // Counts the requests. The update that follows runs before this control has been handed
        // over, and must not ask for another one.
        ++made;
        tool->SetMinimumVisibleWidth(20);
        bar->UpdatedToolBarItems();
        return field = new Field;
    }));
    bar->AddToolBarItems({Make('A', 0, 0), tool, Make('B', 0, 2)}, /*replace=*/true);
    EXPECT_EQ(GetShown(), "AFB");
    EXPECT_EQ(made, 1);
}

TEST_F(ToolBarUseTest, ControlsMayTurnToTheBarAsTheyGo)
{
    struct Leaving : UI_CustomControlWrapper {
        explicit Leaving(UI_ToolBar& toolBar)
            : mBar(toolBar)
        {
        }
        // Runs while the bar is dropping its tools, so the bar is entered again with some of them
        // gone. mBar is a plain reference, and the bar has to outlive the control.
        ~Leaving() override { mBar.UpdatedToolBarItems(); }
        UI_ToolBar& mBar;
    };
    bar->SetCreateCustomControlFunction(Callback([this](ULong32 const&) {
        return boost::intrusive_ptr<UI_CustomControlWrapper>(new Leaving(*bar));
    }));
    bar->UI_SetLocalRectF({0, 240, 120, 56}); // all are in the menu
    bar->AddToolBarItems({MakeField(0, 'F'), MakeField(1, 'G'), MakeField(2, 'H')}, true);
    bar->AddToolBarItems({}, /*replace=*/true);
    EXPECT_EQ(GetWell(*bar).ChildSize(), 0u);
}

TEST_F(ToolBarUseTest, AStretchedRowFitsTheBar)
{
    bar->SetCreateCustomControlFunction(MakeFields());
    for (Long32 const column : {-2, 0, 2}) {
        // Two tools of 44 and one spare unit leave 211 for the field, wherever it stands.
        bar->AddToolBarItems(
            {Make('A', 0, -1), Make('B', 0, 1), MakeField(column)}, /*replace=*/true);
        EXPECT_EQ(GetShown(), column < 0 ? "FAB" : column > 0 ? "ABF" : "AFB");
        EXPECT_EQ(GetFrame('F').Width(), 211); // of 300
    }

    auto const small = MakeField(-3, 'F');
    // Shares of 67 to 100 to 100 give fractions at many widths. Their sum must not exceed the well
    // after rounding, or H would drop out.
    small->SetDefaultButtonWidth(67); // for widths that are no whole numbers
    bar->AddToolBarItems({small, MakeField(-2, 'G'), MakeField(-1, 'H')}, /*replace=*/true);
    for (float width = 400; width < 420; ++width) {
        bar->UI_SetLocalRectF({0, 240, width, 56});
        EXPECT_EQ(GetShown(), "FGH") << width;
    }
}

TEST_F(ToolBarUseTest, AControlForWhichNothingIsLeftIsInTheMenu)
{
    bar->AddToolBarItems(
        {Make('A', 0, 0), MakeField(1, 'F', 0), MakeField(2, 'G', 0), Make('B', 0, 3)},
        /*replace=*/true);
    EXPECT_EQ(GetShown(), "AFGB");
    // F takes the 91, and G, with a minimum of 0, would stand there without a width; it goes to
    // the menu instead.
    bar->UI_SetLocalRectF({0, 240, 280, 56}); // 91 units for both
    EXPECT_EQ(GetShown(), "AFB");
    EXPECT_TRUE(GetChevron().UI_IsShown());
}

TEST_F(ToolBarUseTest, RowsAreAsHighAsTheGridAndAsWideAsTheyMustBe)
{
    bar->AddToolBarItems({Make('A', 0, 0), ToolBarItemInfo::CreateToolBarSpacer(0, 1),
                             ToolBarItemInfo::CreateCustomControl('F', 0, 2, 0, 5, true, L"", L"",
                                 L"Find", /*enabled=*/true, {0, 0, 200, 20},
                                 /*minimumVisibleWidth=*/0, /*variableWidth=*/true,
                                 /*defaultButtonWidth=*/100, /*variableHeight=*/false)},
        /*replace=*/true);
    // The field counts as 44 here, not as its 200 or its default of 100.
    EXPECT_EQ(bar->GetMinNeededWidth(), 44 + 8 + 44);
    bar->SetGridSize(20, 0);
    EXPECT_EQ(bar->GetRowHeight(0, /*withGap=*/false), 20);
}

// Whichever comes first, the tools or the rows
TEST_F(ToolBarUseTest, EveryToolHasARow)
{
    bar->UI_SetLocalRectF({0, 240, 400, 100});
    bar->SetLeftJustify(true);
    Fill("AB|CD|E");
    // A row beyond the limit joins the first one: with two rows E ends up behind B, while C and D
    // keep theirs. Filling the bar anew lets the next limit start from three rows again.
    for (auto const& [rows, shown] :
        {std::pair(1u, "ABCDE"), {2u, "ABE|CD"}, {3u, "AB|CD|E"}, {1u, "ABCDE"}}) {
        bar->SetMaxRows(rows);
        EXPECT_EQ(GetShown(), shown);
        Fill("AB|CD|E");
        EXPECT_EQ(GetShown(), shown);
    }
}

TEST_F(ToolBarUseTest, ToolsThatComeLaterFollowTheGrid)
{
    Fill("A");
    for (PointT<float> const size : {PointT<float>(50, 30), {46, 20}}) {
        // The height comes first, then the width. A tool that was there and one that comes later
        // must agree.
        bar->SetGridSize(size.y, size.x);
        EXPECT_EQ(GetFrame('A').GetSize(), size);
        Fill("A");
        EXPECT_EQ(GetFrame('A').GetSize(), size);
    }
}

// One pixel wide, all of one colour, and nowhere else after a change
TEST_F(ToolBarUseTest, LinesOfThePlainLookAreSharp)
{
    for (float const scale : {1.f, 1.25f, 1.5f, 1.75f}) {
        SCOPED_TRACE(scale);
        SetScale(*bar, scale);
        bar->UI_SetLocalRectF({0, 0, 190, 60});
        bar->SetLeftJustify(true);
        bar->SetDrawPictureButtonsPlain(true);
        bar->SetGridSize(20, 22);
        bar->SetMaxRows(2);
        ToolBarItemsInfo const tools = MakeAll("ABC|DE");
        for (auto const& tool : tools)
            tool->SetControlSize({0, 0, 22, 20});
        bar->AddToolBarItems(tools, /*replace=*/true);

        auto const shown = desk.GetScreenshot(window.GetPlatformWindow());
        std::set<std::uint32_t> colors;
        // The three tools cover 50 to 116, so the scan runs from inside A to just beyond C,
        // halfway down the row. A line that falls between pixels would be smeared and add a third
        // colour.
        for (int x = int(52 * scale); x < int(125 * scale); ++x)
            colors.insert(shown.At(x, int(10 * scale)));
        EXPECT_EQ(colors.size(), 2u); // with the background

        bar->SetMaxRows(1);
        EXPECT_TRUE(ShowsEveryChange(desk, window.GetPlatformWindow()));
        bar->SetGridSize(24, 30);
        EXPECT_TRUE(ShowsEveryChange(desk, window.GetPlatformWindow()));
    }
}

TEST_F(ToolBarUseTest, ToolsKeepTheirStateWhenTheBarChanges)
{
    Fill("ABC");
    bar->SetSpringLoaded('B', false);
    Click(GetView('B'));
    std::function<void()> const changes[] = {
        [&] { bar->UpdatedToolBarItems(); },
        [&] { bar->SetGridSize(30, 50); },
        [&] { bar->SetDrawPictureButtonsPlain(true); },
        [&] { bar->SetDrawPictureButtonsPlain(false); },
        [&] { bar->SetMaxRows(3); },
        [&] { bar->DeleteToolBarItem('A'); },
    };
    for (auto const& change : changes) {
        change();
        bar->UpdatedToolBarItems();
        EXPECT_TRUE(bar->GetDownState('B'));
    }
    Click(GetView('B'));
    EXPECT_FALSE(bar->GetDownState('B')) << "a toggle still";
}

TEST_F(ToolBarUseTest, ASmallBarKeepsItsButtonsWithin)
{
    for (PointT<float> const size : {PointT<float>(400, 20), {30, 56}}) {
        // The first bar is lower than a tool. The second is narrower than the 100 kept beside the
        // tools, so nothing is left for the well.
        bar->UI_SetLocalRectF({{100, 200}, size});
        for (char const* const tools : {"ABCDEFGHI", "A"}) { // with the chevron and without
            Fill(tools);
            auto const shown = GetPicture();
            content->UI_InvalidateAll();
            EXPECT_EQ(GetPicture(), shown) << size.x;
        }
        for (std::size_t const button : {0, 2})
            EXPECT_GE(bar->ChildGet(button)->UI_GetLocalRectF(true).Top(), 0);
    }
}

TEST_F(ToolBarUseTest, ScreenReadersNameItsOwnButtonsByTheirTips)
{
    boost::intrusive_ptr<UI_StaticText> const label(new UI_StaticText);
    label->SetValue(L"Columns"); // which stands beside the chevron, but does not belong to it
    label->UI_SetLocalRectF({290, 268, 60, 14});
    label->UI_Show(true);
    // Stands before the bar in the order of children, where a label for the next control would be.
    content->ChildInsert(0, label);
    UTF16String name;
    EXPECT_TRUE(accessibility::FindNameForAccessibleObject(&GetChevron(), name));
    EXPECT_EQ(name, L"More Buttons");
    EXPECT_TRUE(accessibility::FindNameForAccessibleObject(bar->ChildGet(2).get(), name));
    EXPECT_EQ(name, L"Button Editor");
}

TEST_F(ToolBarUseTest, WhatDoesNotFitIsInTheMenuOfTheChevron)
{
    bar->SetLeftJustify(true);
    Fill("ABCDE_FGH");
    EXPECT_EQ(GetShown(), "ABCDE_F"); // 272 of 300
    EXPECT_TRUE(GetChevron().UI_IsShown());
    // G and H are entries 0 and 1 of the menu: with G the tools would need 272 + 44 = 316.
    ChooseFromChevron(1);
    EXPECT_THAT(PopHeard(), ElementsAre("H"));
    ChooseFromChevron(0);
    EXPECT_THAT(PopHeard(), ElementsAre("G"));

    bar->SetSpringLoaded('H', false);
    ChooseFromChevron(1);
    EXPECT_THAT(PopHeard(), ElementsAre("H"));
    EXPECT_TRUE(bar->GetDownState('H')) << "as after a click";

    bar->EnableTool('H', false);
    bar->EnableTool('G', false);
    ChooseFromChevron(0, /*isEnabled=*/false);
    EXPECT_THAT(PopHeard(), ElementsAre());

    bar->EnableTool('G', true);
    // While the bar is edited the entry does nothing, though G itself is enabled.
    bar->ShowButtonEditor();
    ChooseFromChevron(0, /*isEnabled=*/false);
    EXPECT_THAT(PopHeard(), ElementsAre());
    bar->ShowButtonEditor();

    bar->UI_SetLocalRectF({0, 240, 500, 56});
    EXPECT_EQ(GetShown(), "ABCDE_FGH");
    EXPECT_FALSE(GetChevron().UI_IsShown());
    // Eight tools and a space take 360 of the 400. With 60 reserved, 340 are left, which is enough
    // for the 316 up to G but not for H.
    bar->SetReservedRightSpaceInFirstRow(60, 'R'); // for something of the host's
    EXPECT_EQ(GetShown(), "ABCDE_FG");
    EXPECT_TRUE(GetChevron().UI_IsShown());
}

TEST_F(ToolBarUseTest, TheMenuOfTheChevronIsMadeWhenItOpens)
{
    bar->SetGetTooltipFunction(Callback([this](ULong32 tool, UTF16String& text) {
        heard.push_back(std::string("tip of ") + char(tool));
        text = UTF16String(1, wchar_t(tool));
    }));
    bar->SetLeftJustify(true);
    Fill("ABCDEFGH");
    bar->UI_SetLocalRectF({0, 240, 300, 56});
    EXPECT_EQ(GetShown(), "ABCD");
    EXPECT_THAT(PopHeard(), ElementsAre());

    MoveTo(GetChevron(), {5, 5});
    // A closed chevron must neither ask for tips nor choose a tool when the wheel turns over it.
    desk.Wheel(-1);
    EXPECT_THAT(PopHeard(), ElementsAre()) << "Nobody has seen the tools.";

    bar->UI_SetLocalRectF({0, 240, 400, 56});
    ChooseFromChevron(1);
    // A to F fit into the 300, and the tips of G and H are asked for when the menu opens.
    EXPECT_THAT(PopHeard(), ElementsAre("tip of G", "tip of H", "H"));

    desk.Advance(1000);
    desk.Later([this] { desk.Press(VK_ESCAPE); });
    Click(GetChevron());
    desk.Press(VK_LBUTTON); // so soon that it belongs to the end of the menu
    // Drops the tips that this opening asked for, so that just the wheel is judged.
    PopHeard();
    desk.Wheel(-1);
    EXPECT_THAT(PopHeard(), ElementsAre()) << "Nobody sees the tools any more.";

    // The host notices that a tool is of no use when it is asked for its tip.
    bar->SetGetTooltipFunction(Callback([this](ULong32 tool, UTF16String& text) {
        // Changes the tool while the menu is being built; the entry must show it in that same
        // menu.
        bar->EnableTool(tool, false);
        text = L"No such device";
    }));
    bar->UpdatedToolBarItems();
    desk.Advance(1000);
    desk.Later([this] {
        EXPECT_TRUE(GetChevron().IsItemDisabled(0));
        desk.Press(VK_ESCAPE);
    });
    Click(GetChevron());
}

TEST_F(ToolBarUseTest, InactiveEdgesCountFromTheEndsOfTheBar)
{
    bar->SetLeftJustify(true);
    bar->SetInactiveEdges(0, 0, 54, 0); // 4 of them over the first tool
    Fill("AB");
    // x = 3 in the tool is 53 on the bar, inside the 54 dead units; x = 4 is just outside them.
    Click(GetView('A'), {3, 5});
    EXPECT_THAT(PopHeard(), ElementsAre());
    Click(GetView('A'), {4, 5});
    Click(GetView('B'), {1, 5});
    EXPECT_THAT(PopHeard(), ElementsAre("A", "B"));
    bar->SetInactiveEdges(0, 0, 0, 0);
    Click(GetView('A'), {3, 5});
    EXPECT_THAT(PopHeard(), ElementsAre("A"));

    bar->SetInactiveEdges(25, 0, 0, 0);
    // The well is 60 wide, so B is off the bar while the edges are taken back. It must not return
    // with the old ones.
    bar->UI_SetLocalRectF({0, 240, 160, 56}); // with room for A
    bar->SetInactiveEdges(0, 0, 0, 0);
    bar->UI_SetLocalRectF({0, 240, 400, 56});
    Click(GetView('B'));
    EXPECT_THAT(PopHeard(), ElementsAre("B"));
}

TEST_F(ToolBarUseTest, ToolsThatComeWhileAllAreDisabledWaitWithThem)
{
    Fill("AB");
    bar->DisableAllTools(true);
    ToolBarItemsInfo const tools = MakeAll("ABC");
    // A comes disabled by its own record. EnableTool reaches C even during the general ban, which
    // gives "--C"; when the ban ends, B works and A still does not.
    tools[0]->SetEnabled(false);
    bar->AddToolBarItems(tools, /*replace=*/true);
    bar->EnableTool('C', true); // this one can be used
    auto const getEnabled = [this] {
        std::string names;
        for (char const name : {'A', 'B', 'C'})
            names += bar->IsToolEnabled(ULong32(name)) ? name : '-';
        return names;
    };
    EXPECT_EQ(getEnabled(), "--C");
    bar->DisableAllTools(false);
    EXPECT_EQ(getEnabled(), "-BC");
}

TEST_F(ToolBarUseTest, AToolOffTheBarHasAStateToo)
{
    for (int i = 0; i < 2; ++i) { // the second time from another layout, say
        auto const tool = Make('E', 0, 0, /*isActive=*/false);
        tool->AddCycleIcons(L"Second", L"Second");
        bar->AddToolBarItems({tool}, /*replace=*/true);
        bar->SetCycleIndex('E', 1);
        // Turns the state over, so it ends up down in both rounds just because the new record
        // starts up.
        bar->ToggleDownState('E');
        EXPECT_EQ(bar->GetToolBarItem('E')->GetCycleIndex(), 1u);
        EXPECT_TRUE(bar->GetToolBarItem('E')->IsDown());
    }
}

TEST_F(ToolBarUseTest, OnlyToolsThatChangeArePaintedAnew)
{
    Fill("ABC");
    desk.Run();
    for (char const name : {'A', 'B', 'C'}) {
        bar->EnableTool(ULong32(name), true);
        bar->SetDownState(ULong32(name), false);
        bar->SetCycleIndex(ULong32(name), 0);
        bar->SetSpringLoaded(ULong32(name), true);
    }
    // Setting a value that is there already must cause no painting. Disabling B then repaints its
    // own 172 to 216, moved by the 50 beside the tools.
    EXPECT_TRUE(PopRepainted().IsEmpty());
    bar->EnableTool('B', false);
    auto const repainted = PopRepainted();
    EXPECT_EQ(repainted.Left(), 50 + 172);
    EXPECT_EQ(repainted.Right(), 50 + 216);
}

TEST_F(ToolBarUseTest, IconsSuitTheTheme)
{
    utility::DrawbotImageResourceCache images;
    bar->SetResourceManagerImageCache(manager.GetResourceManager(), &images);
    bar->AddToolBarItems({ToolBarItemInfo::CreatePictureButton('A', 0, 0, 0, 0, true,
                             L"SP_Play_Xs_N", L"SP_Play_Xs_N_D", L"Play", true, true, {})},
        /*replace=*/true);
    // Looks into the cache without loading, so it tells which pictures the painting has asked for.
    auto const isLoaded = [&](char const* name) {
        return images.FindImage(manager.GetOSDrawSupplier(), name, drawbot::kImageFilePNG)
            != nullptr;
    };
    desk.Run();
    EXPECT_TRUE(isLoaded("SP_Play_Xs_N"));
    EXPECT_FALSE(isLoaded("SP_Play_Xs_N_D"));

    ui::Theme::Get().SetColor(ui::kColorText, {1, 1}); // light text makes a dark theme
    window.UI_InvalidateAll();
    desk.Run();
    EXPECT_TRUE(isLoaded("SP_Play_Xs_N_D"));

    // The theme is still dark, but the dark picture named here does not exist; the normal one
    // stands in.
    bar->AddToolBarItems({ToolBarItemInfo::CreatePictureButton('B', 0, 0, 0, 0, true,
                             L"SP_Add_Sm_N", L"No picture", L"Add", true, true, {})},
        /*replace=*/true);
    desk.Run();
    EXPECT_TRUE(isLoaded("SP_Add_Sm_N"));
}

TEST_F(ToolBarUseTest, AnyoneWhoHearsOfAPressMayRemoveTheBar)
{
    struct {
        char const* name;
        std::function<void()> change;
        char const* shown; // afterwards
    } const cases[] = {
        {"its tool goes", [&] { bar->DeleteToolBarItem('B'); }, "AC"},
        {"all tools go", [&] { bar->PrepareForDeletion(); }, ""},
        {"the tools are laid out", [&] { bar->UpdatedToolBarItems(); }, "ABC"},
        {"the bar goes", [&] { content->ChildRemove(bar); }, "ABC"},
        {"the bar is edited", [&] { bar->ShowButtonEditor(); }, "ABC"},
        {"the host fails", [&] { throw std::runtime_error("A fault of the host"); }, "ABC"},
    };
    auto const hear = [this](std::function<void()> change) {
        bar->SetButtonClickNotifier(Callback([=](ULong32 tool) {
            // Noted before the change, which may throw.
            heard.emplace_back(1, char(tool));
            change();
        }));
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        Fill("ABC");
        hear(c.change);
        Click(GetView('B'));
        EXPECT_THAT(PopHeard(), ElementsAre("B"));
        EXPECT_EQ(GetShown(), c.shown);
        // A press captures the mouse. It must be given back even when the tool or the bar goes
        // during the press.
        EXPECT_FALSE(manager.HasInputCapture());

        // Undoes what the case did: closes the editor if one was opened and puts the bar back for
        // the check that follows.
        bar->ClosePopupWindow();
        content->ChildPushBack(bar);
        Fill("AC");
        hear([] {});
        Click(GetView('C'));
        EXPECT_THAT(PopHeard(), ElementsAre("C")) << "It works as before.";
    }
}

// Opens up the closing and the name of the bar to the tests; the panel belongs to tool A.
class Panel : public ToolBarCustomPopupWindow {
public:
    explicit Panel(UI_ToolBar* owner)
        : ToolBarCustomPopupWindow(owner->GetToolBarID(), owner->UI_GetDrawSupplier(), owner, 'A')
    {
    }
    using ToolBarCustomPopupWindow::CloseWindow;
    using ToolBarCustomPopupWindow::GetToolBarID;
};

TEST_F(ToolBarUseTest, ADoubleClickOpensAToolsSettingsToo)
{
    boost::intrusive_ptr<Panel> const panel(new Panel(bar.get()));
    int clicks = 0;
    bar->SetButtonClickNotifier(Callback([&](ULong32 id) {
        ++clicks;
        if (id == 'A')
            bar->ShowToolSettingsDialog(panel);
    }));
    Fill("AB");
    POINT const tool = OnScreen(GetView('A'), {5, 5});
    // The first click opens the panel, and the second is not passed on, or it would close it. That
    // makes one call from A and two from B.
    desk.Click(tool, /*times=*/2);
    EXPECT_TRUE(panel->UI_IsShown());
    desk.Advance(1000);
    desk.Click(OnScreen(GetView('B'), {5, 5}), /*times=*/2);
    EXPECT_EQ(clicks, 3) << "Other tools hear of each click.";
    // A single click while the panel is shown closes it, since showing the same panel again
    // toggles it.
    desk.Click(tool);
    EXPECT_FALSE(panel->UI_IsShown());
}

// Panels may be made with what the bar answers, and may outlive it.
TEST_F(ToolBarUseTest, ASettingsPanelClosesItself)
{
    boost::intrusive_ptr<Panel> const first(new Panel(bar.get()));
    boost::intrusive_ptr<Panel> const second(new Panel(bar.get()));
    bar->ShowToolSettingsDialog(first);
    bar->ShowToolSettingsDialog(second);
    EXPECT_FALSE(first->UI_IsShown());
    EXPECT_TRUE(second->UI_IsShown());
    second->CloseWindow();
    desk.Advance(150);
    EXPECT_FALSE(second->UI_IsShown());

    auto const button = Show(new UI_TextButton, {0, 0, 50, 20});
    bar->ShowToolSettingsDialog(first);
    EXPECT_FALSE(button->IsEnabled());
    // The same panel is closed and shown again, and the window must work after either close.
    for (int i = 0; i < 2; ++i) { // hosts keep their panels
        desk.Press(VK_F4, {VK_MENU});
        desk.Advance(150);
        EXPECT_FALSE(first->UI_IsShown());
        EXPECT_TRUE(button->IsEnabled());
        bar->ShowToolSettingsDialog(first);
        EXPECT_TRUE(first->UI_IsShown());
    }
    first->CloseWindow(); // which takes a moment
    // The first panel is still closing. Its late end must not take the second one with it.
    bar->ShowToolSettingsDialog(second);
    desk.Advance(1000);
    EXPECT_TRUE(second->UI_IsShown());
    second->CloseWindow();
    desk.Advance(150);
    EXPECT_TRUE(button->IsEnabled());

    boost::intrusive_ptr<UI_ToolBar> other(new UI_ToolBar(L"Other"));
    content->ChildPushBack(other);
    boost::intrusive_ptr<Panel> const third(new Panel(other.get()));
    content->ChildRemove(other);
    // The panel outlives its bar here, so closing must not need the owner, and the name has to be
    // kept by the panel.
    other.reset();
    third->CloseWindow();
    EXPECT_EQ(third->GetToolBarID(), L"Other");
}

} // namespace zylui::controls
