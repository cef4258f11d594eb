/*
 * Tests of a single tab in a well: what it reports, which of its buttons show, how wide it is and
 * how it is drawn. A tab does not act on a press but calls the owner's function; the fixture
 * collects these calls as short texts in heard and their rectangle in place. PopHeard hands out
 * the texts and empties the list, so a check sees what came since the one before. Tests that need
 * the lock or the close box bring the tab to the front first, and drawings are compared as a
 * written record of the painting steps.
 */
#include "zylui/containers/UI_TabItem.h"

#include "support/PainterTest.h"
#include "support/TabWellTest.h"
#include "zylui/containers/DrawTabItemParameters.h"
#include "zylui/containers/UI_SingleTab.h"
#include "zylui/containers/UI_TablessDragger.h"
#include "zylui/ui/OS_DataObject.h"
#include "zylui/ui/OS_DropTarget.h"

namespace zylui::controls {

using ::testing::ElementsAre;
using ::testing::IsEmpty;

namespace {

// The values are passed to ChildGet, so they have to follow the order in which a tab holds its
// children.
enum Part : std::size_t { // the children of a tab
    kGripper = 0,
    kClosebox = 1,
    kLock = 2,
    kLabel = 3,
};

class UI_TabItemTest : public TabWellTest {
protected:
    UI_TabItemTest()
    {
        AddTabs({L"Rushes", L"Effects", L"Sound"});
        // Drops what was reported while the tabs were added, so that a test starts with an empty
        // list.
        PopHeard();
    }

    // The middle one is in front, and may be locked.
    void UseSecond()
    {
        well->SetLockable(1, true);
        well->SetFrontmost(1);
        PopHeard();
    }
    ui::UI_Node const& GetPart(unsigned long long tab, Part part) const
    {
        return *well->GetTabItem(tab)->ChildGet(part);
    }
    RectT<Long32> OnScreenWhole(ui::UI_Node const& node) const
    {
        // With false the rectangle starts at the node's own origin, which is what the conversion
        // to the screen expects.
        return node.UI_LocalToGlobal(node.UI_GetLocalRect(false));
    }
};

} // namespace

TEST_F(UI_TabItemTest, TellsTheOwnerWhatIsPressed)
{
    UseSecond();
    struct {
        char const* name;
        unsigned long long tab;
        Part part;
        int button;
        std::vector<std::string> heard;
    } const cases[] = {
        {"label", 2, kLabel, VK_LBUTTON, {"select 2"}},
        {"label of the front tab", 1, kLabel, VK_LBUTTON, {"select 1"}},
        {"with the right button", 2, kLabel, VK_RBUTTON, {"ask about 2"}},
        {"with the middle button", 2, kLabel, VK_MBUTTON, {}},
        {"close box", 1, kClosebox, VK_LBUTTON, {"close 1"}},
        {"close box with the right button", 1, kClosebox, VK_RBUTTON, {"ask about 1"}},
        {"lock", 1, kLock, VK_LBUTTON, {"lock 1"}},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        ui::UI_Node const& part = GetPart(c.tab, c.part);
        // This point lies in the small close box of 7 by 9 as well as in the lock and the label.
        POINT const point = OnScreen(part, {4, 4});
        desk.Click(point, 1, c.button);
        EXPECT_EQ(PopHeard(), c.heard);
        // A press on the label is reported with its point on the screen and no size, whichever
        // button reports it.
        if (c.part == kLabel && !c.heard.empty()) {
            EXPECT_EQ(place, RectT<Long32>(point.x, point.y, 0, 0));
        }
    }
    // The list included "select 2" and "lock 1", and still nothing has changed: the tab tells the
    // owner, who does nothing here.
    EXPECT_EQ(well->GetFrontmost(), 1);
    EXPECT_FALSE(well->GetLocked(1));

    well->GetTabItem(2)->SetDisabled(true);
    Click(GetPart(2, kLabel));
    EXPECT_THAT(PopHeard(), IsEmpty());
}

TEST_F(UI_TabItemTest, OfSeveralViewsItsLabelOpensAMenuInFront)
{
    // While it is behind, such a tab is selected like any other. Once in front, its label asks for
    // the menu instead and passes its whole rectangle rather than the point of the press.
    well->SetMultitab(1, true);
    Click(GetPart(1, kLabel));
    EXPECT_THAT(PopHeard(), ElementsAre("select 1"));

    UseSecond();
    Click(GetPart(1, kLabel));
    EXPECT_THAT(PopHeard(), ElementsAre("choose view of 1"));
    EXPECT_EQ(place, OnScreenWhole(GetPart(1, kLabel)));

    desk.Press(VK_LBUTTON); // the click that closed the menu
    EXPECT_THAT(PopHeard(), IsEmpty());
    // Shortly after the menu a press is swallowed, or the click that closes it would open it
    // again. At 101 on the clock that time is over.
    desk.Advance(101);
    desk.Press(VK_LBUTTON);
    EXPECT_THAT(PopHeard(), ElementsAre("choose view of 1"));

    desk.Wheel(1); // is not for the label
    EXPECT_THAT(PopHeard(), ElementsAre("wheel to 2"));
}

TEST_F(UI_TabItemTest, ItsButtonsAreThoseOfTheFrontTab)
{
    auto const getShown = [&](unsigned long long tab) {
        std::string shown;
        for (auto const& [part, name] :
            {std::pair{kGripper, "gripper "}, {kLock, "lock "}, {kClosebox, "close "}}) {
            if (GetPart(tab, part).UI_IsShown())
                shown += name;
        }
        return shown;
    };
    EXPECT_EQ(getShown(2), "gripper close "); // until it has been in front
    well->SetLockable(2, true);
    well->SetFrontmost(2);
    EXPECT_EQ(getShown(2), "gripper lock close ");
    well->SetCanClose(2, false);
    EXPECT_EQ(getShown(2), "gripper lock ");
    well->SetFrontmost(0);
    EXPECT_EQ(getShown(2), "");
    // The permission is remembered while the tab is behind but shows nothing there; the box comes
    // back when the tab is in front.
    well->SetCanClose(2, true);
    EXPECT_EQ(getShown(2), "");
    well->SetFrontmost(2);
    EXPECT_EQ(getShown(2), "gripper lock close ");

    // Added without a close box, so the later permission has to give it one that also reports its
    // presses.
    auto const late = well->AddTab(3, L"Late", /*canClose=*/false, false, false);
    EXPECT_FALSE(GetPart(3, kClosebox).UI_IsShown());
    well->SetCanClose(3, true);
    well->SetFrontmost(3);
    PopHeard();
    Click(GetPart(3, kClosebox), {4, 4});
    EXPECT_THAT(PopHeard(), ElementsAre("close 3"));
}

TEST_F(UI_TabItemTest, IsAsWideAsItsLabelAndWhatItHas)
{
    // Measured before there is a window
    boost::intrusive_ptr<UI_TabWell> const fresh(new UI_TabWell(nullptr, false));
    auto const tab = fresh->AddTab(0, L"Rushes", true, true, false);
    // The text width is 2 more than what the widths below build on.
    float const plain = tab->GetTextWidth() - 2;
    EXPECT_GT(plain, 20);
    // extra is what the tab needs beside its text, and label is where the label starts. The lock
    // and the colour take 15 each and push the label from 10 to 25, or to 40 together. Several
    // views add 33 to the plain 25 but leave the start at 10.
    struct {
        char const* name;
        bool lockable, colored, multitab;
        float extra, label;
    } const cases[] = {
        {"plain", false, false, false, 25, 10},
        {"lockable", true, false, false, 40, 25},
        {"with a colour", false, true, false, 40, 25},
        {"with both", true, true, false, 55, 40},
        {"of several views", false, false, true, 58, 10},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        fresh->SetLockable(0, c.lockable);
        // An alpha of 0 means no colour, so no room is kept for one.
        fresh->UpdateTabColor(0, {1, 0, 0, c.colored ? 1.f : 0.f});
        fresh->SetMultitab(0, c.multitab);
        // Rounded up to a whole unit, so that a fraction of the text width is not lost.
        EXPECT_EQ(tab->UI_GetLocalRectF(true), RectT<float>(0, 0, std::ceil(plain + c.extra), 21));
        RectT<float> const label = tab->ChildGet(kLabel)->UI_GetLocalRectF(true);
        RectT<float> const closebox = tab->ChildGet(kClosebox)->UI_GetLocalRectF(true);
        EXPECT_EQ(label.Left(), c.label);
        EXPECT_EQ(closebox, RectT<float>(label.Right() + 3, 6, 7, 9));
        // The colour has its place ahead of the lock and moves it from 10 to 25.
        EXPECT_EQ(tab->ChildGet(kLock)->UI_GetLocalRectF(true),
            RectT<float>(c.colored ? 25 : 10, 3, 15, 15));
    }

    // The last case still applies, so the extra is 58. The left edge comes to 12, but the right
    // one is worked out from 12.4 and then rounded up, so the tab does not get too narrow.
    RectT<float> const moved = tab->UpdateRect(12.4f);
    EXPECT_EQ(moved.Left(), 12);
    EXPECT_EQ(moved.Right(), std::ceil(12.4f + plain + 58));
    fresh->UpdateTabName(0, L"Rushes of the second day");
    EXPECT_GT(tab->GetTextWidth(), 2 * plain);
}

TEST_F(UI_TabItemTest, AssistiveProgramsHearItsPresentName)
{
    // Renamed first, so that a name kept from when the tab was added would be noticed.
    well->UpdateTabName(0, L"Dailies");
    UTF16String name;
    accessibility::Role role{};
    EXPECT_TRUE(well->GetTabItem(0)->Acc_GetName(name));
    EXPECT_TRUE(well->GetTabItem(0)->Acc_GetRole(role));
    EXPECT_EQ(name, L"Dailies");
    EXPECT_EQ(role, accessibility::kRolePageTab);
}

TEST_F(UI_TabItemTest, TellsAgainAndAgainOfADragThatRestsOnIt)
{
    datatransfer::OwnedInterface<datatransfer::OS_DataObject> const data(
        new datatransfer::OS_DataObject);
    datatransfer::OS_DropTarget target;
    ASSERT_TRUE(target.RegisterWithWindow(&window));
    // The effect goes in as a copy and has to come back as none: a tab notices the drag but takes
    // no drop.
    auto const dragTo = [&](unsigned long long tab) {
        POINT const point = OnScreen(*well->GetTabItem(tab), {15, 10});
        DWORD effect = DROPEFFECT_COPY;
        target.DragOver(MK_LBUTTON, {point.x, point.y}, &effect);
        EXPECT_EQ(effect, DWORD(DROPEFFECT_NONE));
    };
    DWORD effect = DROPEFFECT_COPY;
    target.DragEnter(data.get(), MK_LBUTTON, {399, 299}, &effect);

    dragTo(1);
    desk.Advance(700);
    EXPECT_THAT(PopHeard(), IsEmpty());
    // Nothing came in the first 700, and two reports have come by 1700 without another move, so
    // the tab repeats them by itself while the drag rests.
    desk.Advance(1000);
    EXPECT_THAT(PopHeard(), ElementsAre("hover over 1", "hover over 1"));
    // Another tab starts its own wait and ends the reports of the first, so 900 gives a single
    // one.
    dragTo(2);
    desk.Advance(900);
    EXPECT_THAT(PopHeard(), ElementsAre("hover over 2"));
    target.DragLeave();
    desk.Advance(2000);
    EXPECT_THAT(PopHeard(), IsEmpty());

    well->GetTabItem(0)->SetWantsComeToFrontOnDrag(false);
    target.DragEnter(data.get(), MK_LBUTTON, {399, 299}, &effect);
    dragTo(0);
    desk.Advance(2000);
    EXPECT_THAT(PopHeard(), IsEmpty());
    target.DragLeave();
}

TEST_F(UI_TabItemTest, AListenerMayRemoveTheTabOrTheWell)
{
    // Each of these runs from within the report of a press, for three parts and with one view or
    // several, which makes 18 rounds. What follows the report has to manage without the tab, the
    // well or the content of the window.
    struct {
        char const* name;
        std::function<void(int tab)> remove;
    } const cases[] = {
        {"the tab", [&](int tab) { well->RemoveTab(static_cast<unsigned long long>(tab)); }},
        {"the well",
            [&](int) {
                content->ChildRemove(well);
                well = nullptr;
            }},
        {"all there is",
            [&](int) {
                window.DeleteChildren();
                well = nullptr;
            }},
    };
    for (auto const& c : cases) {
        for (Part const part : {kClosebox, kLock, kLabel}) {
            for (bool const multitab : {false, true}) {
                SCOPED_TRACE(testing::Message() << c.name << ' ' << part << multitab);
                onAction = nullptr;
                // An earlier round may have emptied the window or taken the well out, so both
                // content and well are put in place again.
                window.DeleteChildren();
                window.ChildPushBack(content);
                well = Show(new TestWell(WriteActions(), true), {0, 0, 400, 21});
                AddTabs({L"Rushes", L"Effects"});
                // Lock and close box are there to press once the tab is in front. This also
                // empties heard, so what is found later comes from the click.
                UseSecond();
                well->SetMultitab(1, multitab);
                onAction = [&](TabItemAction, int tab) {
                    onAction = nullptr;
                    c.remove(tab);
                };
                Click(GetPart(1, part), {4, 4});
                EXPECT_FALSE(heard.empty());
                // The capture that goes with a press has to end even when the part that was
                // pressed is gone.
                EXPECT_FALSE(manager.HasInputCapture());
            }
        }
    }
}

// The pieces without labels

TEST_F(UI_TabItemTest, ADraggerTellsOfAPressWithItsOwnPlace)
{
    auto const dragger = Show(new UI_TablessDragger(WriteActions()), {0, 50, 20, 31});
    EXPECT_EQ(dragger->ChildGet(0)->UI_GetLocalRectF(true), RectT<float>(5, 6, 2, 20));
    POINT const point = OnScreen(*dragger, {8, 9});
    // Two clicks in quick succession make one report, not two.
    desk.Click(point, 2);
    EXPECT_THAT(PopHeard(), ElementsAre("select 1"));
    EXPECT_EQ(place, RectT<Long32>(point.x, point.y, 0, 0));
    dragger->SetTabItemActionFunction(nullptr);
    // Time enough for the next click not to count as part of the double click, so its silence is
    // due to the missing function.
    desk.Advance(1000);
    desk.Click(point);
    EXPECT_THAT(PopHeard(), IsEmpty());
}

// The look

namespace {

class UI_TabItemDrawTest : public PainterTest { };

} // namespace

TEST_F(UI_TabItemDrawTest, IsOpenTowardsItsContentInFrontAndClosedBehind)
{
    // Handed over by its address, so it is declared ahead of the parameters and outlives them.
    drawbot::ColorRGBA const tint(1, 0, 0, 1);
    // Applies the given setters in their order to the parameters of a tab of 60 by 21.
    auto const make = [&](auto... setters) {
        DrawTabItemParameters params;
        params.SetTheme(theme);
        params.SetRectF({0, 0, 60, 21});
        (setters(params), ...);
        return params;
    };
    auto const front = [](auto& params) { params.SetFrontmost(true); };
    auto const focused = [](auto& params) { params.SetFocused(true); };
    auto const dialog = [](auto& params) { params.SetDialog(true); };
    auto const vertical = [](auto& params) { params.SetIsVertical(true); };
    auto const colored = [&](auto& params) { params.SetTintColor(&tint); };
    // A painted piece is written as its left, top and size. Behind, a tab has lines on the left,
    // top and right and one more at 19 over all 60, which closes it; in front that one is missing.
    // In a vertical strip the right side is open instead, and the lower line is at 20, the last of
    // 21 rows.
    struct {
        char const* name;
        DrawTabItemParameters params;
        char const* drawing;
    } const cases[] = {
        {"behind", make(),
            "shade 0,1 to 0,21 0:288 1:289"
            " | paint 287 0,1 1x20 | paint 287 0,1 60x1 | paint 287 59,1 1x20"
            " | paint 291 0,19 60x1"},
        {"behind with the focus", make(focused),
            "shade 0,1 to 0,20 0:288 1:289"
            " | paint 287 0,1 1x19 | paint 287 0,1 60x1 | paint 287 59,1 1x19"
            " | paint 291 0,19 60x1"},
        {"in front with the focus", make(front, focused),
            "shade 0,1 to 0,21 0:285 1:286"
            " | paint 290 0,1 1x20 | paint 290 0,1 60x1 | paint 290 59,1 1x20"},
        {"in front in a dialog", make(front, focused, dialog, colored),
            "shade 0,1 to 0,21 0:285 1:286"
            " | paint 284 0,1 1x20 | paint 284 0,1 60x1 | paint 284 59,1 1x20"},
        {"in front on the left", make(front, vertical),
            "shade 1,0 to 60,0 0:285 1:286"
            " | paint 284 1,0 1x21 | paint 284 1,0 59x1 | paint 284 1,20 59x1"},
        {"in front with a colour", make(front, colored),
            "shade 0,1 to 0,21 0:285 1:286"
            " | paint 284 0,1 1x20 | paint 284 0,1 60x1 | paint 284 59,1 1x20"
            " | shade 1,16 to 1,21 0:286 1:286 | paint 65280 12,6 10x10 | paint 65535 12,16 10x1"},
    };
    // In front, the focus changes the lines, and a colour adds a box of 10 by 10 with a row
    // beneath it. The dialog case sets both and must show neither.
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        UI_TabItem::Draw(c.params, &drawbot);
        EXPECT_EQ(PopDrawing(), c.drawing);
    }
}

} // namespace zylui::controls
