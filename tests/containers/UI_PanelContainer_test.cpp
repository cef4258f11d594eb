/*
 * Exercises a container that pairs a list of names with the pages they stand for: child 0 is the
 * list, child 1 the place of the pages. Rows and pages have to stay in step whichever side
 * changes, by a click, a key, DisplayTab, a repeated AddTab or a page that moves to another
 * parent. The fixture adds A and then B, and GetShown tells which of the two is visible.
 */
#include "zylui/containers/UI_PanelContainer.h"

#include "LeavingPage.h"
#include "support/ControlTest.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/entry/UI_TextEdit.h"

namespace zylui::controls {

namespace {

class UI_PanelContainerTest : public ControlTest {
protected:
    boost::intrusive_ptr<UI_TabView> AddPage(wchar_t const* name, PointT<float> size)
    {
        boost::intrusive_ptr<UI_TabView> const page(new UI_TabView);
        page->SetName(name);
        page->UI_SetLocalRectF({{0, 0}, size});
        panel->AddTab(page);
        return page;
    }
    std::string GetShown() const
    {
        return std::string(a->UI_IsShown() ? "A" : "") + (b->UI_IsShown() ? "B" : "");
    }

    boost::intrusive_ptr<UI_PanelContainer> const panel = Show(new UI_PanelContainer, {9, 9, 0, 0});
    boost::intrusive_ptr<UI_TabView> const a = AddPage(L"Appearance", {200, 100});
    boost::intrusive_ptr<UI_TabView> const b = AddPage(L"B", {150, 160});
};

} // namespace

TEST_F(UI_PanelContainerTest, GrowsWithItsLargestPage)
{
    // The list is 150 wide and the pages need 200 x 160, the largest width and the largest height,
    // so 350 x 160 in all. Page A is stretched from a height of 100 to fill its place.
    EXPECT_EQ(panel->UI_GetLocalRectF(true), RectT<float>(0, 0, 350, 160));
    EXPECT_EQ(b->UI_GetParentNode()->UI_GetLocalRectF(true), RectT<float>(150, 0, 200, 160));
    EXPECT_EQ(a->UI_GetLocalRectF(true), RectT<float>(0, 0, 200, 160));
    EXPECT_GT(panel->GetRecommendedSelectionControlSize().x, 50); // for the longest name
    EXPECT_LT(panel->GetRecommendedSelectionControlSize().x, 100);
}

TEST_F(UI_PanelContainerTest, StaysWithinItsBounds)
{
    panel->UI_SetLocalRectF({10, 10, 60, 60}); // narrower than its list
    auto const picture = desk.GetScreenshot(window.GetPlatformWindow());
    // The panel ends at x 70, yet its list would reach 160 at full width, so these points would
    // show anything painted beyond the edge.
    for (LONG const x : {70, 100, 140})
        EXPECT_EQ(picture.At(x, 40), picture.At(390, 290));
    panel->UI_SetLocalRectF({0, 0, 350, 160});
    EXPECT_EQ(b->UI_GetParentNode()->UI_GetLocalRectF(true), RectT<float>(150, 0, 200, 160));
}

TEST_F(UI_PanelContainerTest, ShowsThePageOfTheRowChosen)
{
    // The page added last is the one shown.
    EXPECT_EQ(GetShown(), "B");
    Click(*panel, {20, 8});
    EXPECT_EQ(GetShown(), "A");
    desk.Press(VK_DOWN);
    EXPECT_EQ(GetShown(), "B");
    panel->DisplayTab(0);
    EXPECT_EQ(GetShown(), "A");
    EXPECT_EQ(panel->GetSelectedListItemIndex(), 0);
    Click(*panel, {20, 150}); // on no row
    EXPECT_EQ(GetShown(), "A");

    auto const unnamed = AddPage(L"", {10, 10});
    EXPECT_TRUE(unnamed->UI_IsShown());
    EXPECT_EQ(GetShown(), "");
}

TEST_F(UI_PanelContainerTest, APageThatLeavesTakesItsRowAlong)
{
    auto const c = AddPage(L"C", {10, 10});
    panel->DisplayTab(1);
    // The page leaves without a call to the panel, which must still drop the row and show C.
    content->ChildInsert(0, b); // such as into a window of its own
    EXPECT_TRUE(c->UI_IsShown()) << "the next one";
    panel->DisplayTab(0);
    EXPECT_TRUE(a->UI_IsShown());
    Click(*panel, {20, 24}); // the second row
    EXPECT_TRUE(c->UI_IsShown());
}

TEST_F(UI_PanelContainerTest, APageThatIsAddedAgainMovesWithItsRow)
{
    auto const& list = *panel->ChildGetAs<UI_ListBox>(0, /*plain=*/false);
    // A page that is already there changes its place, so there are still two rows, now B and A.
    panel->AddTab(b, 0);
    EXPECT_EQ(list.CountItems(), 2u);
    EXPECT_EQ(GetShown(), "B");
    panel->DisplayTab(1);
    EXPECT_EQ(GetShown(), "A");

    auto const c = AddPage(L"C", {10, 10});
    c->UI_GetParentContainer()->ChildSwapOrder(0, 2); // C, A, B
    // The selection goes with the page that is shown, from row 2 to row 0.
    EXPECT_EQ(panel->GetSelectedListItemIndex(), 0);
    EXPECT_TRUE(c->UI_IsShown());
    panel->DisplayTab(2);
    EXPECT_EQ(GetShown(), "B");
    content->ChildPushBack(b);
    EXPECT_EQ(list.CountItems(), 2u);
    EXPECT_EQ(GetShown(), "AB") << "the next one, and the one that left";
}

TEST_F(UI_PanelContainerTest, APageMayLeaveAsSoonAsItComes)
{
    boost::intrusive_ptr<LeavingPage> const page(new LeavingPage(content.get()));
    // The page ends up in content during AddTab, so its row must not outlast it: the two of the
    // fixture remain.
    panel->AddTab(page, 0);
    EXPECT_EQ(panel->ChildGetAs<UI_ListBox>(0, /*plain=*/false)->CountItems(), 2u);
    EXPECT_EQ(page->UI_GetParentNode(), content);
}

TEST_F(UI_PanelContainerTest, KeysGoToNothingOnAHiddenPage)
{
    auto const button = Add<UI_TextButton>(*b, {5, 5, 60, 20});
    button->SetWantsKeyboardFocus(true);
    button->UI_GainKeyboardFocus(ui::kFocusRestored);
    button->NotifyWhenChanged(OnMessage("pressed"));
    panel->DisplayTab(0);
    desk.Press(VK_SPACE);
    EXPECT_TRUE(heard.empty());
    EXPECT_TRUE(panel->UI_HasKeyboardFocus(false));
}

TEST_F(UI_PanelContainerTest, AFieldMayCallItsPageBack)
{
    auto const field = Add<UI_TextEdit>(*b, {5, 5, 100, 20});
    desk.Run();
    Click(*field);
    desk.Type(L"wrong");
    field->NotifyWhenChanged(Callback([&] { panel->DisplayTab(1); }));
    // Hiding the page makes the field report its text, and its callback asks for page 1 while this
    // call is still running; the later request wins.
    panel->DisplayTab(0);
    EXPECT_EQ(GetShown(), "B");
    EXPECT_EQ(panel->GetSelectedListItemIndex(), 1);
}

TEST_F(UI_PanelContainerTest, AHostMayPutInAListOfItsOwn)
{
    auto const other = Show(new UI_PanelContainer, {});
    boost::intrusive_ptr<UI_ListBox> const own(new UI_ListBox(false, false, true, false));
    own->Init();
    own->UI_Show(true);
    other->ChildRemove(other->ChildGet(0));
    other->ChildInsert(0, own);
    other->AddTab(a);
    EXPECT_EQ(own->CountItems(), 1u);
    // Page A was stretched to 160 in the first panel, which gives the list its height here.
    EXPECT_EQ(own->UI_GetLocalRectF(true), RectT<float>(0, 0, 150, 160));
    other->AddTab(b);
    Click(*own, {20, 5});
    EXPECT_EQ(GetShown(), "A");
}

// Such as one that paints behind the pages
TEST_F(UI_PanelContainerTest, AHostMayPutInAPlaceOfItsOwnForThePages)
{
    auto const other = Show(new UI_PanelContainer, {});
    boost::intrusive_ptr<UI_TabViewContainer> const own(new UI_TabViewContainer);
    own->UI_Show(true);
    other->ChildRemove(other->ChildGet(1));
    other->ChildInsert(1, own);
    other->AddTab(a);
    other->AddTab(b);
    EXPECT_EQ(GetShown(), "B");
    other->DisplayTab(0);
    EXPECT_EQ(GetShown(), "A");
    // Taken from the host's own view, so the panel has to watch a child that it did not create.
    own->ChildRemove(a);
    EXPECT_EQ(other->ChildGetAs<UI_ListBox>(0, /*plain=*/false)->CountItems(), 1u);
    EXPECT_TRUE(b->UI_IsShown());
}

} // namespace zylui::controls
