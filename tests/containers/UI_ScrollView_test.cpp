/*
 * Drives a scroll view through simulated input and compares the visible part of its content with
 * numbers worked out by hand. Layout decides which bars show and what space is left; OffsetScroll,
 * ScrollIntoView, the bars, the wheel, pans and the Tab key then move the position within the
 * content's extent. People's moves are reported as begin, continue and finish or cancel, and
 * animated content goes on by timers after the input ends. Several tests resize, replace or
 * destroy views from within these calls. desk.Advance lets time pass, which also ends a wheel
 * gesture before the next case.
 */
#include "zylui/containers/UI_ScrollView.h"

#include "support/SliderTest.h"
#include "zylcore/errors/Error.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/resources/OS_ResourceManager.h"
#include "zylui/sliders/UI_ScrollBar.h"
#include "zylui/ui/UI_SubWindowView.h"
#include "zylui/ui/UI_ToolTipManager.h"

namespace zylui::controls {

using ::testing::ElementsAre;
using ::testing::IsEmpty;
using Value = std::pair<float, float>;

namespace {

// A bar is 13 thick, so a view of this size shows 187 x 100, 200 x 87 or 187 x 87 beside its bars.
// With a content of 500 x 400 the farthest scroll is 500 - 187 = 313 and 400 - 87 = 313.
constexpr RectT<float> kFrame(10, 10, 200, 100);

class UI_ScrollViewTest : public SliderTest {
protected:
    boost::intrusive_ptr<UI_ScrollView> ShowView(PointT<float> const& contentSize, ULong32 options)
    {
        auto const shown = Show(new UI_ScrollView(Flags<ULong32>(options)), kFrame);
        SetContentSize(*shown, contentSize);
        return shown;
    }
    static void SetContentSize(UI_ScrollView& view, PointT<float> const& size)
    {
        view.SetContentRectF({{0, 0}, size});
        view.Update();
    }
    static PointT<float> GetScroll(UI_ScrollView const& view)
    {
        // The origin of the visible part in the content's own units, so it stays comparable when
        // the view is scaled.
        return view.GetViewedContentRectF().GetOrigin();
    }
    static void Scroll(UI_ScrollView& view, PointT<float> const& distance)
    {
        // OffsetScroll moves the content, so the sign is turned here: a positive distance brings
        // what is further right or below into sight.
        view.OffsetScroll(-distance, nullptr, nullptr, /*updateNow=*/false);
    }

    void ListenToMouse(ui::UI_Node& node)
    {
        node.UI_AddCustomMouseEventFunction(
            Callback([this](ui::UI_Node*, ui::MouseEvent const& event, bool&) {
                if (event.IsAction(ui::PointerEvent::kActionDown))
                    heard.push_back("press");
                if (event.IsAction(ui::PointerEvent::kActionWheel))
                    heard.push_back("wheel");
                return false;
            }));
    }

    void ListenTo(UI_ScrollView& view)
    {
        view.NotifyWhenChanged(OnMessage("changed"));
        view.NotifyWhenChangedInteractively(
            Callback([this](UI_InteractiveControlChangedMessage* message) {
                // Indexed by the value of the message: 0 begin, 1 continue, 2 finish, 3 cancel.
                // The tests that loop over a phase use the same numbers.
                char const* const names[] = {"begin", "continue", "finish", "cancel"};
                heard.push_back(names[message->GetChangeMessage()]);
            }));
    }
};

} // namespace

TEST_F(UI_ScrollViewTest, ScrollBarsShowWhereTheContentDoesNotFit)
{
    constexpr RectT<float> kNone;
    // One bar can call for the other: 300 x 90 needs a horizontal bar, which leaves 87 of the
    // height, too little for 90, so the vertical one shows as well. A content 180 wide still fits
    // beside a vertical bar, since 187 are left. Where both bars show, they are 188 and 88 long,
    // one unit more than the visible part.
    struct {
        char const* name;
        PointT<float> content;
        ULong32 options;
        RectT<float> barX;
        RectT<float> barY;
        PointT<float> visible;
    } const cases[] = {
        {"fits", {200, 100}, 0, kNone, kNone, {200, 100}},
        {"wide", {300, 80}, 0, {0, 87, 200, 13}, kNone, {200, 87}},
        {"high", {180, 300}, 0, kNone, {187, 0, 13, 100}, {187, 100}},
        {"wide, and too high beside the bar", {300, 90}, 0, {0, 87, 188, 13}, {187, 0, 13, 88},
            {187, 87}},
        {"always", {20, 20}, kScrollViewAlwaysShowScrollBars, {0, 87, 188, 13}, {187, 0, 13, 88},
            {187, 87}},
        {"no vertical bar", {300, 300}, kScrollViewNoVerticalScrollBar, {0, 87, 200, 13}, kNone,
            {200, 87}},
        {"no horizontal bar", {300, 300}, kScrollViewNoHorizontalScrollBar, kNone,
            {187, 0, 13, 100}, {187, 100}},
        {"panned instead", {300, 300}, kScrollViewPanWithLeftButton, kNone, kNone, {200, 100}},
        {"passive", {300, 300}, kScrollViewPassive, kNone, kNone, {200, 100}},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        auto const view = ShowView(c.content, c.options);
        auto const getFrame = [](UI_ScrollBar const& bar) {
            // A hidden bar may still have a frame from before, so it is compared as an empty one.
            return bar.UI_IsShown() ? bar.UI_GetLocalRectF(true) : RectT<float>();
        };
        EXPECT_EQ(getFrame(*view->GetScrollBarX()), c.barX);
        EXPECT_EQ(getFrame(*view->GetScrollBarY()), c.barY);
        EXPECT_EQ(view->GetViewableRectF(), RectT<float>({0, 0}, c.visible));
    }
}

TEST_F(UI_ScrollViewTest, AHostMayPutItsOwnBarInPlaceOfAChild)
{
    auto const view = ShowView({180, 100}, 0);
    // Child 2 is the vertical bar. The view must find its bar by this position and listen to the
    // new one, or the drag below would move nothing.
    view->ChildRemove(view->ChildGet(2));
    boost::intrusive_ptr<UI_ScrollBar> const bar(
        new UI_ScrollBar(Flags<ULong32>(kScrollBarVertical | kScrollBarNoArrows)));
    view->ChildInsert(2, bar);
    SetContentSize(*view, {180, 300});
    EXPECT_EQ(bar->UI_GetLocalRectF(true), RectT<float>(187, 0, 13, 100));
    desk.Drag(OnScreen(*bar, {6, 10}), OnScreen(*bar, {6, 90}));
    EXPECT_EQ(view->GetViewedContentRectF().Bottom(), 300);
}

TEST_F(UI_ScrollViewTest, TheBarsOfATinyViewStayInIt)
{
    auto const view = ShowView({500, 500}, 0);
    view->UI_SetLocalRectF({10, 10, 6, 4});
    RectT<float> const all = view->UI_GetLocalRectF(false);
    // A rectangle that equals its intersection with the bounds lies inside them. The view is 6 x
    // 4, less than the 13 of a bar in both directions.
    EXPECT_EQ(all.Intersection(view->GetScrollBarX()->UI_GetLocalRectF(true)),
        view->GetScrollBarX()->UI_GetLocalRectF(true));
    EXPECT_EQ(all.Intersection(view->GetScrollBarY()->UI_GetLocalRectF(true)),
        view->GetScrollBarY()->UI_GetLocalRectF(true));
}

TEST_F(UI_ScrollViewTest, ABarMakesRoomForItsInlineView)
{
    auto const view = ShowView({100, 50}, 0);
    boost::intrusive_ptr<ui::UI_SubView> inlineView;
    for (int i = 0; i < 2; ++i) { // the second takes the place of the first
        inlineView = new ui::UI_SubView;
        inlineView->UI_SetLocalRectF({5, 5, 40, 13});
        inlineView->UI_Show(true);
        view->SetHorizInlineView(inlineView);
    }
    EXPECT_EQ(view->ChildSize(), 4u);
    EXPECT_EQ(inlineView->UI_GetLocalRectF(true), RectT<float>(0, 87, 40, 13));
    // The content of 100 x 50 fits, but the inline view brings the bar along, which starts behind
    // its 40 units and keeps 160 of 200.
    EXPECT_EQ(view->GetScrollBarX()->UI_GetLocalRectF(true), RectT<float>(40, 87, 160, 13));
    EXPECT_TRUE(view->GetScrollBarX()->UI_IsShown());
    view->SetHorizInlineView(nullptr);
    EXPECT_TRUE(view->GetScrollBarX()->UI_IsHidden());

    view->SetHorizInlineView(inlineView);
    view->SetHorizInlineView(inlineView); // by a host that shows its present one again
    EXPECT_EQ(view->GetScrollBarX()->UI_GetLocalRectF(true).Left(), 40);
    content->ChildPushBack(inlineView);
    // The view has to notice that the inline view got another parent, drop its bar and leave the
    // frame alone in later layouts.
    EXPECT_TRUE(view->GetScrollBarX()->UI_IsHidden());
    inlineView->UI_SetLocalRectF({5, 5, 40, 13});
    view->UI_SetLocalRectF({0, 0, 90, 90});
    EXPECT_EQ(inlineView->UI_GetLocalRectF(true), RectT<float>(5, 5, 40, 13)) << "where it went";
}

TEST_F(UI_ScrollViewTest, AnInlineViewMayResizeAllAroundWhenItHearsOfItsPlace)
{
    struct Tools : ui::UI_SubView {
        void UI_NodeChanged(NodeChange change) override
        {
            UI_SubView::UI_NodeChanged(change);
            // std::exchange clears the callback before it runs, so the geometry changes that it
            // causes do not call it again without end.
            if (change == kNodeChangeGeometry && resize)
                std::exchange(resize, nullptr)();
        }
        std::function<void()> resize;
    };
    auto const view = ShowView({500, 500}, 0);
    boost::intrusive_ptr<Tools> const below(new Tools);
    boost::intrusive_ptr<ui::UI_SubView> const beside(new ui::UI_SubView);
    for (ui::UI_SubView* const each : {static_cast<ui::UI_SubView*>(below.get()), beside.get()}) {
        each->UI_SetLocalRectF({0, 0, 13, 13});
        each->UI_Show(true);
    }
    view->SetVertInlineView(beside);
    below->resize = [&] { view->UI_SetLocalRectF({0, 0, 100, 100}); };
    view->SetHorizInlineView(below);
    // Expected for 100 x 100, the size set from within: 100 - 13 = 87. If the outer layout went on
    // with its numbers for a width of 200, the view at the right would end up at 187.
    EXPECT_EQ(below->UI_GetLocalRectF(true).GetOrigin(), PointT<float>(0, 87));
    EXPECT_EQ(beside->UI_GetLocalRectF(true).GetOrigin(), PointT<float>(87, 0));
}

// Such as a text that wraps
TEST_F(UI_ScrollViewTest, TheContentMayHaveAnotherExtentInANewPlace)
{
    struct Text : ui::UI_SubView {
        void UI_NodeChanged(NodeChange change) override
        {
            UI_SubView::UI_NodeChanged(change);
            if (change == kNodeChangeGeometry && wrap)
                std::exchange(wrap, nullptr)();
        }
        std::function<void()> wrap;
    };
    boost::intrusive_ptr<Text> const text(new Text);
    auto const view = Show(new UI_ScrollView(Flags<ULong32>(), text), {0, 0, 200, 100});
    SetContentSize(*view, {100, 500});
    // Runs inside the layout that the next line starts. The content shrinks from 500 to 50 high,
    // so a bar chosen before the call has to go and the text has to get the full 210 x 110.
    text->wrap = [&] { SetContentSize(*view, {100, 50}); };
    view->UI_SetLocalRectF({0, 0, 210, 110});
    EXPECT_TRUE(view->GetScrollBarY()->UI_IsHidden());
    EXPECT_EQ(text->UI_GetLocalRectF(true), RectT<float>(0, 0, 210, 110));
}

// Beside a scroll bar it is lower, and may fit.
TEST_F(UI_ScrollViewTest, ShowsAPictureThatIsAsWideAsItsPlaceAtAnySize)
{
    struct Picture : ui::UI_SubView {
        void UI_SizeChanged(RectT<float> const& bounds) override
        {
            UI_SubView::UI_SizeChanged(bounds);
            // A new width sets the content's height to half of it, so the layout changes the very
            // number that it was based on. The content width of 0 keeps a horizontal bar out of
            // it.
            if (view)
                SetContentSize(*view, {0, bounds.Width() / 2});
        }
        UI_ScrollView* view = nullptr;
    };
    boost::intrusive_ptr<Picture> const picture(new Picture);
    auto const view = Show(new UI_ScrollView(Flags<ULong32>(), picture), {0, 0, 150, 100});
    picture->view = view.get();
    // At 206 the picture is 103 high and needs a bar, but 193 wide beside the bar it is 96.5 high
    // and would fit. The bar must stay then, or the layout would swing between the two states. At
    // 199 it is 99.5 high and fits without one, although the case before had a bar.
    struct {
        float width;
        bool hasBar;
        float pictureWidth;
    } const cases[] = {{190, false, 190}, {206, true, 193}, {250, true, 237}, {199, false, 199}};
    for (auto const& c : cases) {
        SCOPED_TRACE(c.width);
        view->UI_SetLocalRectF({0, 0, c.width, 100});
        EXPECT_EQ(view->GetScrollBarY()->UI_IsShown(), c.hasBar);
        EXPECT_FALSE(view->GetScrollBarX()->UI_IsShown());
        EXPECT_EQ(picture->UI_GetLocalRectF(true).Width(), c.pictureWidth);
    }
}

TEST_F(UI_ScrollViewTest, ThePositionOutlastsALayoutAsFarAsTheContentReaches)
{
    auto const view = ShowView({500, 400}, 0);
    Scroll(*view, {1000, 120});
    EXPECT_EQ(GetScroll(*view), PointT<float>(313, 120));

    view->SetDisabled(true);
    view->Update();
    view->SetDisabled(false);
    EXPECT_EQ(GetScroll(*view), PointT<float>(313, 120));

    SetContentSize(*view, {400, 400});
    // 400 - 187 = 213 is the farthest scroll now; the vertical position still has room and stays.
    EXPECT_EQ(GetScroll(*view), PointT<float>(213, 120)) << "the ends meet";
    SetContentSize(*view, {50, 400});
    EXPECT_EQ(GetScroll(*view), PointT<float>(0, 120));
    EXPECT_EQ(view->GetScrollBarX()->GetExtent(), Value(0, 50));
    EXPECT_EQ(view->GetScrollBarX()->GetValue(), Value(0, 187));

    view->SetContentRectF({-100, 0, 500, 400});
    for (int i = 0; i < 3; ++i)
        view->Update();
    Scroll(*view, {-1000, 0});
    EXPECT_EQ(GetScroll(*view), PointT<float>(-100, 120)) << "content before the origin";
}

TEST_F(UI_ScrollViewTest, ShowsTheFieldAgainThatPeopleGoOnTypingInto)
{
    auto const view = ShowView({100, 1000}, 0);
    boost::intrusive_ptr<UI_TextEdit> const field(
        new UI_TextEdit(Flags<ULong32>(kEditTextFlag_Multiline)));
    field->UI_SetLocalRectF({10, 200, 80, 150}); // higher than the view
    field->UI_Show(true);
    view->GetContentView()->ChildPushBack(field);
    struct {
        char const* name;
        float scroll;
        float scrollAfterTyping;
    } const cases[] = {{"above", 500, 200}, {"below", 20, 200}, {"its end shows", 300, 300}};
    // The view shows 100 units of height and the field covers 200 to 350. From 500 or 20 nothing
    // of it is in sight, and as it is higher than the view its top is brought to the edge. At 300
    // its last 50 units show, and the view stays.
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        // Puts the field's top at the edge first, so that the click lands on it.
        Scroll(*view, PointT<float>(0, 200) - GetScroll(*view));
        Click(*field);
        Scroll(*view, PointT<float>(0, c.scroll) - GetScroll(*view));
        desk.Type(L"a");
        EXPECT_EQ(GetScroll(*view), PointT<float>(0, c.scrollAfterTyping));
    }
    EXPECT_EQ(field->GetValue(), L"aaa");
}

TEST_F(UI_ScrollViewTest, ScrollingIntoViewGoesAsFarAsNeeded)
{
    auto const view = ShowView({500, 400}, 0); // 187 x 87 of it are visible
    // At scale 1 the cases start from a visible part of 100 to 287 by 100 to 187. Behind it, the
    // far edge decides: 300 + 20 - 187 = 133 and 200 + 20 - 87 = 133. A rectangle larger than the
    // view gets its origin to the edge. At scale 2 the view shows 93.5 x 43.5 units, hence 220 -
    // 93.5 = 126.5 and 120 - 43.5 = 76.5.
    struct {
        char const* name;
        float scale;
        RectT<float> rect;
        PointT<float> scroll;
    } const cases[] = {
        {"visible", 1, {110, 110, 20, 20}, {100, 100}},
        {"before", 1, {50, 60, 20, 20}, {50, 60}},
        {"behind", 1, {300, 200, 20, 20}, {133, 133}},
        {"larger than the view", 1, {150, 150, 300, 200}, {150, 150}},
        {"scaled", 2, {200, 100, 20, 20}, {126.5f, 76.5f}},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        view->SetScale({c.scale, c.scale});
        Scroll(*view, {-5000, -5000});
        Scroll(*view, PointT<float>(100, 100));
        view->ScrollIntoView(c.rect, /*updateNow=*/false);
        EXPECT_EQ(GetScroll(*view), c.scroll);
    }

    view->SetDisabled(true); // for the user, not for its owner
    view->SetScale({1, 1});
    view->ScrollIntoView({0, 0, 20, 20}, /*updateNow=*/false);
    EXPECT_EQ(GetScroll(*view), PointT<float>(0, 0));
    view->ScrollIntoView({300, 200, 20, 20}, /*updateNow=*/false);
    EXPECT_EQ(GetScroll(*view), PointT<float>(133, 133));
}

TEST_F(UI_ScrollViewTest, APartOfAContentThatScalesItselfComesIntoView)
{
    auto const view = ShowView({500, 400}, 0);
    view->GetContentView()->UI_SetMatrix(ScaleMatrixT<float>({0, 0}, {2, 2}));
    view->Update();
    // The view's own scale stays 1 and the content view carries the factor of 2, yet the result
    // has to equal the scaled case of ScrollingIntoViewGoesAsFarAsNeeded.
    view->ScrollIntoView({200, 100, 20, 20}, /*updateNow=*/false);
    EXPECT_EQ(GetScroll(*view), PointT<float>(126.5f, 76.5f));
}

TEST_F(UI_ScrollViewTest, ADragOfABarIsAChangeOfTheView)
{
    auto const view = ShowView({500, 400}, 0);
    ListenTo(*view);
    Click(*view->GetScrollBarY(), {5, 70}); // a page down
    EXPECT_THAT(PopHeard(), ElementsAre("begin", "continue", "finish"));
    EXPECT_EQ(GetScroll(*view), PointT<float>(0, 87));
}

TEST_F(UI_ScrollViewTest, ADragOfABarEndsForOwnersWhoMakeTheirPanelAnew)
{
    for (int phase = 0; phase < 2; ++phase) {
        auto view = ShowView({500, 400}, 0);
        ListenTo(*view);
        view->NotifyWhenChangedInteractively(
            Callback([this, phase](UI_InteractiveControlChangedMessage* message) {
                if (message->GetChangeMessage() == phase)
                    content->DeleteChildren();
            }));
        POINT const thumb = OnScreen(*view->GetScrollBarY(), {5, 20});
        // Gives up the test's own reference, so that DeleteChildren can really destroy the view in
        // the middle of a drag. The position of the thumb is read before that.
        view = nullptr;
        desk.Drag(thumb, {thumb.x, thumb.y + 20});
        std::vector<std::string> const told = PopHeard();
        // Phase 0 destroys the view at begin and phase 1 at continue. Listeners must hear an end
        // in both, whichever of the two kinds it is.
        EXPECT_EQ(told.front(), "begin");
        EXPECT_THAT(told.back(), testing::AnyOf("finish", "cancel"));
    }
}

TEST_F(UI_ScrollViewTest, EachTurnOfTheWheelScrolls)
{
    auto const view = ShowView({500, 4000}, 0);
    float const oneTurn =
        std::round(3 * view->GetScrollBarY()->GetEffectiveLineSize()); // whole units
    MoveTo(*view, {50, 50});
    desk.Wheel(-1);
    EXPECT_EQ(GetScroll(*view).y, oneTurn);
    desk.Advance(200);
    desk.Wheel(-1);
    EXPECT_EQ(GetScroll(*view).y, 2 * oneTurn);
    desk.settings.wheelScrollLines = ~0u; // pages
    desk.Wheel(-1);
    EXPECT_EQ(GetScroll(*view).y, 2 * oneTurn + 87);

    // More than the half second of rest that ends a gesture and with it the input capture.
    desk.Advance(600);
    EXPECT_FALSE(manager.HasInputCapture());
    desk.Wheel(-1);
    EXPECT_EQ(GetScroll(*view).y, 2 * oneTurn + 2 * 87) << "a new gesture";
    // y 150 is below the view's height of 100; leaving ends the capture at once, without the wait.
    MoveTo(*view, {50, 150});
    EXPECT_FALSE(manager.HasInputCapture()) << "the mouse has left";
}

TEST_F(UI_ScrollViewTest, ATurnThatItCannotUseIsForTheViewAroundIt)
{
    auto const outer = ShowView({180, 4000}, 0);
    auto const inner = Add<UI_ScrollView>(*outer->GetContentView(), {0, 0, 150, 90});
    // A content that scrolls only to the side still uses a turn up or down, so the outer view must
    // stay where it is.
    struct {
        char const* name;
        PointT<float> contentSize;
        bool innerScrolls, outerScrolls;
    } const cases[] = {
        {"a content that fits", {50, 50}, false, true},
        {"one that does not", {50, 500}, true, false},
        {"one that only scrolls to the side", {500, 50}, true, false},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        SetContentSize(*inner, c.contentSize);
        Scroll(*outer, {0, -4000});
        MoveTo(*inner, {20, 20});
        desk.Wheel(-1);
        EXPECT_EQ(GetScroll(*inner) != PointT<float>(), c.innerScrolls);
        EXPECT_EQ(GetScroll(*outer) != PointT<float>(), c.outerScrolls);
        // Ends the gesture, or the view that scrolled could still hold the mouse when the next
        // case begins.
        desk.Advance(600);
    }
}

// Such as over the ruler of a time line
TEST_F(UI_ScrollViewTest, AHostMayHandOnTheWheelFromBesideIt)
{
    struct Ruler : ui::UI_SubView {
        bool UI_DoMouseEvent(UI_Node*, ui::MouseEvent const& event) override
        {
            ui::MouseEvent there = event;
            // The ruler lies right below the view, so (20, 10) becomes (20, 110) there, outside
            // its height of 100. The second turn shows that such a position does not end the
            // gesture that the first one began.
            there.SetPosition(view->UI_GlobalToLocalF(UI_LocalToGlobalF(event.GetPosition())));
            return view->UI_DoMouseEvent(view.get(), there);
        }
        boost::intrusive_ptr<UI_ScrollView> view;
    };
    auto const ruler = Show(new Ruler, {10, 110, 200, 20});
    ruler->view = ShowView({180, 4000}, 0);
    MoveTo(*ruler, {20, 10});
    desk.Wheel(-1);
    float const once = GetScroll(*ruler->view).y;
    EXPECT_GT(once, 0);
    desk.Wheel(-1);
    EXPECT_EQ(GetScroll(*ruler->view).y, 2 * once);
}

// Half a second passes until the wheel counts as resting.
TEST_F(UI_ScrollViewTest, TheWheelLeavesAllOtherInputAlone)
{
    auto const view = ShowView({500, 4000}, 0);
    auto const inside = Add<UI_TextButton>(*view->GetContentView(), {0, 0, 150, 90});
    auto const button = Show(new UI_TextButton, {250, 10, 80, 20});
    button->SetWantsKeyboardFocus(true);
    button->UI_GainKeyboardFocus(ui::kFocusMouse);
    button->NotifyWhenChanged(OnMessage("pressed"));
    auto const isHot = [](UI_TextButton const& hovered) {
        return hovered.GetControlState(/*forDrawing=*/true).IsSet(kControlStateRollover);
    };

    // The space bar goes down, the wheel turns and the space bar comes up: the press of the
    // focused button must survive the gesture that begins in between.
    MoveTo(*view, {190, 50});
    desk.Hold(VK_SPACE);
    desk.Wheel(-1);
    desk.Release(VK_SPACE);
    EXPECT_THAT(PopHeard(), ElementsAre("pressed"));

    MoveTo(*view, {20, 20});
    EXPECT_TRUE(isHot(*inside));
    // The end of the gesture releases the capture, which must not take the highlight from what is
    // under the mouse.
    desk.Advance(600);
    EXPECT_TRUE(isHot(*inside)) << "also when the wheel rests";
    desk.Wheel(-1);
    button->UI_SetToolTip(L"a tip", 0);
    // Straight from a gesture that is not over to another control, which must get both the
    // highlight and, after its delay, the tool tip.
    MoveTo(*button, {5, 5});
    EXPECT_TRUE(isHot(*button));
    desk.Advance(1500);
    EXPECT_TRUE(isHot(*button));
    EXPECT_TRUE(manager.GetToolTipManager()->OwnerOfDisplayedTip(button.get()));
}

// As in a time line
TEST_F(UI_ScrollViewTest, PeopleMayZoomTheContentAsSoonAsTheyHaveScrolled)
{
    auto const view = ShowView({500, 4000}, 0);
    int zoomed = 0;
    view->GetContentView()->UI_AddCustomMouseEventFunction(
        Callback([&](ui::UI_Node*, ui::MouseEvent const& event, bool& stop) {
            stop = event.IsAction(ui::PointerEvent::kActionWheel)
                && event.GetModKey().IsSet(ui::kModKeyControl);
            zoomed += stop;
            return stop;
        }));
    MoveTo(*view, {50, 50});
    for (int i = 0; i < 2; ++i) {
        desk.Wheel(-1);
        auto const scroll = GetScroll(*view);
        // The scroll before it has begun a gesture that holds the mouse; the turns with Control
        // have to get through to the content all the same. Two in each of two rounds make 4.
        desk.Hold(VK_CONTROL);
        desk.Wheel(1);
        desk.Wheel(1);
        desk.Release(VK_CONTROL);
        EXPECT_EQ(GetScroll(*view), scroll);
    }
    EXPECT_EQ(zoomed, 4);
    EXPECT_GT(GetScroll(*view).y, 0);
}

TEST_F(UI_ScrollViewTest, TabBringsIntoSightWhatItReaches)
{
    auto const outer = ShowView({180, 4000}, 0);
    auto const inner = Add<UI_ScrollView>(*outer->GetContentView(), {0, 500, 150, 90});
    SetContentSize(*inner, {100, 1000});
    auto const add = [](ui::UI_SubView& parent, float y) {
        auto const button = Add<UI_TextButton>(parent, {0, y, 80, 20});
        button->SetWantsKeyboardFocus(true);
        return button;
    };
    auto const first = add(*outer->GetContentView(), 0);
    // The inner view was added first, so this puts the button ahead of it and Tab goes from there
    // into the inner view.
    outer->GetContentView()->ChildMove(1, 0);
    Add<UI_StaticText>(*inner->GetContentView(), {0, 900, 80, 20}); // nothing to stop at
    add(*inner->GetContentView(), 950)->UI_Show(false);
    auto const second = add(*inner->GetContentView(), 300);

    first->UI_GainKeyboardFocus(ui::kFocusMouse);
    desk.Press(VK_TAB);
    EXPECT_TRUE(second->UI_HasKeyboardFocus(true));
    // The button covers 300 to 320, and the inner view scrolls just far enough for its lower edge.
    EXPECT_FLOAT_EQ(inner->GetViewedContentRectF().Bottom(), 320);
    // Both views have to scroll: the outer one must show all of the inner one, from 500 to 590.
    RectT<float> const seen = outer->GetViewedContentRectF();
    EXPECT_TRUE(seen.Top() <= 500 && seen.Bottom() >= 590) << seen.Top();
    desk.Press(VK_TAB);
    EXPECT_EQ(GetScroll(*outer).y, 0);
}

TEST_F(UI_ScrollViewTest, TabLeavesPeopleWhereTheyAreInALongCanvas)
{
    auto const view = ShowView({5000, 900}, 0); // 187 x 87 of it are visible
    auto const field = Show(new UI_TextEdit, {10, 200, 100, 20});
    auto const canvas = Add<UI_TextButton>(*view->GetContentView(), {1000, 100, 3000, 40});
    canvas->SetWantsKeyboardFocus(true);
    // The canvas covers x 1000 to 4000 and y 100 to 140, far wider than the 187 in view. A
    // direction is left alone where the canvas fills the view or shows whole. Otherwise the nearer
    // end comes to the edge: from 500 to 1000, and from 3900, where 87 units of margin show, back
    // to 4000 - 187 = 3813.
    struct {
        char const* name;
        PointT<float> before, after;
    } const cases[] = {
        {"in the middle", {2000, 90}, {2000, 90}},
        {"below it", {2000, 300}, {2000, 100}},
        {"before it", {500, 90}, {1000, 90}},
        {"at its end, with a margin behind it", {3900, 90}, {3813, 90}},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        Scroll(*view, {-5000, -5000});
        Scroll(*view, c.before);
        // Gives the focus to the field, so that Tab moves from it to the canvas in each case.
        Click(*field);
        desk.Press(VK_TAB);
        EXPECT_TRUE(canvas->UI_HasKeyboardFocus(true));
        EXPECT_EQ(GetScroll(*view), c.after);
    }
}

TEST_F(UI_ScrollViewTest, TheWheelScrollsOneWay)
{
    struct {
        char const* name;
        ULong32 options;
        int key; // held, or 0
        int up;
        int right;
        PointT<int> way; // where the visible part goes
    } const cases[] = {
        {"up", 0, 0, 1, 0, {0, -1}},
        {"down", 0, 0, -1, 0, {0, 1}},
        {"down with Shift", 0, VK_SHIFT, -1, 0, {1, 0}},
        {"down without a vertical bar", kScrollViewNoVerticalScrollBar, 0, -1, 0, {1, 0}},
        {"right", 0, 0, 0, 1, {1, 0}},
        {"right, turned round", kScrollViewHorizontalWheelWithSlider, 0, 0, 1, {-1, 0}},
        {"right without a bar", kScrollViewNoHorizontalScrollBar, 0, 0, 1, {0, 0}},
        {"without Control", kScrollViewWheelNeedsControl, 0, -1, 0, {0, 0}},
        {"with Control", kScrollViewWheelNeedsControl, VK_CONTROL, -1, 0, {0, 1}},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        auto const view = ShowView({5000, 5000}, c.options);
        Scroll(*view, {1000, 1000});
        PointT<float> const before = GetScroll(*view);
        MoveTo(*view, {50, 50});
        if (c.key)
            desk.Hold(c.key);
        desk.Wheel(c.up, c.right);
        desk.Wheel(c.up, c.right);
        if (c.key)
            desk.Release(c.key);
        PointT<float> const moved = GetScroll(*view) - before;
        EXPECT_EQ((moved.x > 0) - (moved.x < 0), c.way.x);
        EXPECT_EQ((moved.y > 0) - (moved.y < 0), c.way.y);
        desk.Advance(600);
    }
}

TEST_F(UI_ScrollViewTest, APressAfterATurnOfTheWheelReachesWhatIsUnderTheMouse)
{
    auto const view = ShowView({500, 400}, 0);
    MoveTo(*view, {50, 50});
    desk.Wheel(-1);
    // Listens from here on, so the turn before is not recorded. The press must go through the
    // gesture's capture to the content.
    ListenToMouse(*view->GetContentView());
    desk.Click(OnScreen(*view, {50, 50}));
    EXPECT_THAT(PopHeard(), ElementsAre("press"));
}

TEST_F(UI_ScrollViewTest, AWheelThatNeedsControlIsTheContentsWithoutIt)
{
    auto const view = ShowView({500, 400}, kScrollViewWheelNeedsControl);
    ListenToMouse(*view->GetContentView());
    MoveTo(*view, {50, 50});
    desk.Wheel(-1);
    desk.Wheel(-1);
    EXPECT_THAT(PopHeard(), ElementsAre("wheel", "wheel"));
    desk.Hold(VK_CONTROL);
    desk.Wheel(-1);
    desk.Release(VK_CONTROL);
    EXPECT_THAT(PopHeard(), IsEmpty());
}

TEST_F(UI_ScrollViewTest, TheWheelZoomsAroundTheMouse)
{
    auto const view = ShowView({500, 400}, kScrollViewWheelZoom);
    Scroll(*view, {100, 100});
    PointT<float> const mouse(50, 40);
    MoveTo(*view, mouse);
    PointT<float> const onScreen = view->UI_LocalToGlobalF(mouse);
    // The content point under the mouse, which must come out the same after the zoom, so the
    // scroll position has to change with the scale.
    PointT<float> const before = view->GetContentView()->UI_GlobalToLocalF(onScreen);
    desk.Hold(VK_CONTROL);
    desk.Wheel(1);
    desk.Wheel(4);
    // Five notches add 0.1 each to the scale of 1.
    EXPECT_FLOAT_EQ(view->GetScale().x, 1.5f);
    PointT<float> const after = view->GetContentView()->UI_GlobalToLocalF(onScreen);
    EXPECT_NEAR(after.x, before.x, 0.01f);
    EXPECT_NEAR(after.y, before.y, 0.01f);
    // Forty notches down would lead below 0, so the scale stops at 0.1.
    desk.Wheel(-40);
    EXPECT_FLOAT_EQ(view->GetScale().x, 0.1f);
    desk.Release(VK_CONTROL);
}

TEST_F(UI_ScrollViewTest, TheContentFollowsAPan)
{
    auto const view = ShowView({500, 400}, kScrollViewPanWithLeftButton);
    Scroll(*view, {100, 100});
    ListenTo(*view);
    desk.Press(VK_CAPITAL); // no modifier that is held
    HoldAt(*view, {50, 50});
    MoveTo(*view, {30, 90});
    EXPECT_EQ(GetScroll(*view), PointT<float>(120, 60));
    MoveTo(*view, {500, 50}); // far past the start
    EXPECT_EQ(GetScroll(*view), PointT<float>(0, 100));
    // The distance counts from where the button went down, not from the stop at 0, so the old
    // position comes back exactly.
    MoveTo(*view, {50, 50});
    EXPECT_EQ(GetScroll(*view), PointT<float>(100, 100));
    desk.Release(VK_LBUTTON);
    EXPECT_THAT(
        PopHeard(), ElementsAre("begin", "continue", "continue", "continue", "finish", "changed"));

    desk.Advance(1000); // no double click
    HoldAt(*view, {50, 50});
    MoveTo(*view, {30, 30});
    // Goes back to where the pan began, which is told as a continue before the cancel; no changed
    // follows.
    manager.EndInputCapture(/*cancel=*/true);
    EXPECT_EQ(GetScroll(*view), PointT<float>(100, 100));
    EXPECT_THAT(PopHeard(), ElementsAre("begin", "continue", "continue", "cancel"));
    desk.Release(VK_LBUTTON);
}

// Such as to where a film is
TEST_F(UI_ScrollViewTest, WhatPeopleScrolledStaysThoughTheOwnerScrollsMeanwhile)
{
    auto const view = ShowView({5000, 50}, 0);
    Scroll(*view, {1000, 0});
    MoveTo(*view, {50, 50});
    desk.Hold(VK_MBUTTON);
    MoveTo(*view, {30, 50});
    // During a pan the owner's call has no effect, neither at once nor when the button is
    // released: 1000 + 20 stays.
    Scroll(*view, {-500, 0});
    EXPECT_EQ(GetScroll(*view).x, 1020);
    desk.Release(VK_MBUTTON);
    EXPECT_EQ(GetScroll(*view).x, 1020);

    UI_ScrollBar const& bar = *view->GetScrollBarX();
    HoldAt(bar, {195, 5}); // the arrow
    // A held arrow goes on scrolling, and is a move by people just as the pan, so the owner's 500
    // are ignored again.
    desk.Advance(1000);
    float const reached = bar.GetValue().first;
    EXPECT_GT(reached, 1020);
    Scroll(*view, {-500, 0});
    desk.Release(VK_LBUTTON);
    EXPECT_EQ(bar.GetValue().first, reached);
    EXPECT_EQ(GetScroll(*view).x, reached);
}

TEST_F(UI_ScrollViewTest, PeopleTypeIntoAFieldOnContentThatTheyPan)
{
    auto const view = ShowView({500, 400}, kScrollViewPanWithLeftButton);
    auto const field =
        Add<UI_TextEdit>(*view->GetContentView(), {20, 20, 80, 20}, Flags<ULong32>());
    Click(*field, {40, 10});
    desk.Type(L"ab");
    EXPECT_EQ(field->GetValue(), L"ab");
}

TEST_F(UI_ScrollViewTest, PeoplePanAFilm)
{
    auto const view = ShowView({500, 400}, kScrollViewPanWithLeftButton);
    // This child covers the whole content, so the drag begins on it and must reach the view all
    // the same.
    Add<ui::UI_SubWindowView>(*view->GetContentView(), {0, 0, 500, 400});
    desk.Drag(OnScreen(*view, {100, 80}), OnScreen(*view, {60, 50}));
    EXPECT_EQ(GetScroll(*view), PointT<float>(40, 30));
}

TEST_F(UI_ScrollViewTest, ADragGoesOnWhenTheViewGetsAnotherSize)
{
    for (ULong32 const options : {ULong32(0), ULong32(kScrollViewPanWithLeftButton)}) {
        for (float const height : {50.f, 350.f}) {
            SCOPED_TRACE(testing::Message() << options << ", " << height);
            auto const view = ShowView({50, 400}, options);
            Scroll(*view, {0, 200});
            bool const isPan = options != 0;
            ui::UI_Node& held = isPan ? static_cast<ui::UI_Node&>(*view) : *view->GetScrollBarY();
            HoldAt(held, {5, 60});
            view->UI_SetLocalRectF({kFrame.GetOrigin(), {kFrame.Width(), height}});
            // The visible part follows a bar but goes against a pan, so the signs differ; both
            // lead to the content's end.
            MoveTo(held, {5, isPan ? -900.f : 900.f});
            EXPECT_EQ(view->GetViewedContentRectF().Bottom(), 400);
            EXPECT_EQ(view->GetViewedContentRectF().Height(), height);
            manager.EndInputCapture(/*cancel=*/true);
            // Cancel leads back to 200, unless the new size does not allow it: a height of 350
            // leaves 400 - 350 = 50.
            EXPECT_EQ(GetScroll(*view).y, std::min(200.f, 400 - height));
            desk.Release(VK_LBUTTON);
        }
    }
}

TEST_F(UI_ScrollViewTest, APassiveOrDisabledViewLeavesTheMouseToOthers)
{
    for (ULong32 const options : {ULong32(kScrollViewPassive), ULong32(0)}) {
        auto const view = ShowView({500, 400}, options);
        view->SetDisabled(options == 0);
        ListenTo(*view);
        MoveTo(*view, {50, 50});
        desk.Wheel(-1);
        desk.Wheel(-1);
        desk.Click(OnScreen(*view, {50, 50}), 1, VK_MBUTTON);
        EXPECT_THAT(PopHeard(), IsEmpty());
        EXPECT_EQ(GetScroll(*view), PointT<float>(0, 0));
    }
}

TEST_F(UI_ScrollViewTest, AnimatedContentGoesOnAfterADragAndStops)
{
    boost::intrusive_ptr<UI_ScrollView> const view(
        new UI_ScrollView(Flags<ULong32>(kScrollViewPanWithLeftButton)));
    view->SetAnimationEnabled(true); // before it is in a window
    view->UI_SetLocalRectF(kFrame);
    view->UI_Show(true);
    content->ChildPushBack(view);
    SetContentSize(*view, {200, 100000});
    HoldAt(*view, {50, 90});
    // 80 units in steps of 10, 10 milliseconds apart, so the mouse is still fast when the button
    // is released.
    for (float y = 80; y >= 10; y -= 10) {
        desk.Advance(10);
        MoveTo(*view, {50, y});
    }
    desk.Release(VK_LBUTTON);
    float const atRelease = GetScroll(*view).y;
    EXPECT_EQ(atRelease, 80);
    desk.Advance(100);
    float const later = GetScroll(*view).y;
    EXPECT_GT(later, atRelease);
    desk.Advance(3000);
    float const atRest = GetScroll(*view).y;
    desk.Advance(1000);
    EXPECT_EQ(GetScroll(*view).y, atRest);
}

TEST_F(UI_ScrollViewTest, AnimatedContentStaysWherePeopleHaveHeldIt)
{
    auto const view = ShowView({20000, 50}, 0);
    view->SetAnimationEnabled(true);
    auto const drag = [&](ui::UI_Node& node, int button, float from, float step) {
        MoveTo(node, {from, 5});
        desk.Hold(button);
        for (int i = 1; i <= 3; ++i) {
            desk.Advance(10);
            MoveTo(node, {from + i * step, 5});
        }
        // A rest before the release, so the speed of the drag is spent and nothing may go on.
        desk.Advance(200);
        float const held = GetScroll(*view).x;
        EXPECT_GT(held, 0);
        desk.Release(button);
        desk.Advance(3000);
        EXPECT_EQ(GetScroll(*view).x, held);
    };
    // A pan moves against the mouse and a thumb with it, hence the opposite steps; both scroll to
    // the right.
    drag(*view, VK_MBUTTON, 60, -10);
    UI_ScrollBar& bar = *view->GetScrollBarX();
    drag(bar, VK_LBUTTON, bar.GetScrollThumbRect().GetCenter().x, 10);
}

TEST_F(UI_ScrollViewTest, AScrollBarThrowsAnimatedContentNoFurtherThanAPage)
{
    auto const view = ShowView({20000, 50}, 0);
    view->SetAnimationEnabled(true);
    UI_ScrollBar const& bar = *view->GetScrollBarX();
    PointT<float> const thumb = bar.GetScrollThumbRect().GetCenter();
    HoldAt(bar, thumb);
    // On a bar of 200 for a content of 20000, two quick steps move the content by far more units
    // than the mouse. Momentum from that speed would throw it a long way, so it is limited to the
    // size of a page.
    for (float const way : {5.f, 10.f}) {
        desk.Advance(10);
        MoveTo(bar, {thumb.x + way, thumb.y});
    }
    float const atRelease = GetScroll(*view).x;
    desk.Release(VK_LBUTTON);
    desk.Advance(5000);
    EXPECT_GT(GetScroll(*view).x, atRelease);
    EXPECT_LE(GetScroll(*view).x, atRelease + bar.GetEffectivePageSize());
}

TEST_F(UI_ScrollViewTest, AScrollBarMovesAnimatedContentByPagesAndLinesAsPlainContent)
{
    for (float const x : {180.f, 195.f}) { // the track and the arrow
        float reached[2];
        for (bool const animated : {false, true}) {
            auto const view = ShowView({20000, 50}, 0);
            view->SetAnimationEnabled(animated);
            for (int i = 0; i < 4; ++i) {
                HoldAt(*view->GetScrollBarX(), {x, 5});
                desk.Advance(20);
                desk.Release(VK_LBUTTON);
                // The next press comes while animated content may still be moving, so steps have
                // to add to the goal and not to the place reached so far.
                desk.Advance(200);
            }
            desk.Advance(3000);
            reached[animated] = GetScroll(*view).x;
            content->ChildRemove(view);
        }
        EXPECT_GT(reached[0], 0);
        EXPECT_EQ(reached[1], reached[0]) << x;
    }
}

TEST_F(UI_ScrollViewTest, AHeldArrowMovesAnimatedContentAsPlainContent)
{
    for (bool const animated : {false, true}) {
        auto const view = ShowView({5000, 50}, 0);
        view->SetAnimationEnabled(animated);
        HoldAt(*view->GetScrollBarX(), {195, 5});
        float scrolled = 0;
        for (int i = 0; i < 20; ++i) {
            desk.Advance(50);
            EXPECT_GE(GetScroll(*view).x, scrolled);
            scrolled = GetScroll(*view).x;
        }
        // About 320 units in a second of holding, 20 times 50 milliseconds, with or without
        // animation.
        EXPECT_NEAR(scrolled, 320, 30);
        desk.Release(VK_LBUTTON);
        content->ChildRemove(view);
    }
}

TEST_F(UI_ScrollViewTest, AnimatedContentGoesAsFarWithTheWheelAsPlainContent)
{
    struct {
        char const* name;
        std::vector<int> turns;
        int pause; // after each, in milliseconds
    } const cases[] = {
        {"one turn", {-1}, 400},
        {"slowly", {-1, -1, -1}, 400},
        {"quickly", {-1, -1, -1, -1, -1}, 20},
        {"there and back", {-1, -1, -1, 1}, 400},
    };

    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        std::vector<float> places;
        for (bool const animated : {false, true}) {
            auto const view = ShowView({100, 10000}, 0);
            view->SetAnimationEnabled(animated);
            MoveTo(*view, {50, 50});
            // One turn ahead of those in the table, so even the case of one turn follows a gesture
            // already begun.
            desk.Wheel(-1);
            for (int const turn : c.turns) {
                desk.Wheel(turn);
                desk.Advance(c.pause);
            }
            desk.Advance(1000);
            places.push_back(GetScroll(*view).y);
            content->ChildRemove(view);
        }
        EXPECT_GT(places[0], 0);
        // The animation may take its time but has to end at exactly the place plain content
        // reaches, also when the last turn goes back.
        EXPECT_EQ(places[1], places[0]);
    }
}

TEST_F(UI_ScrollViewTest, ARulerFollowsWhateverPeopleMove)
{
    auto const view = ShowView({300, 10000}, kScrollViewWheelZoom);
    view->SetAnimationEnabled(true);
    for (float const y : {0.f, 5000.f})
        Add<UI_TextButton>(*view->GetContentView(), {10, y, 80, 20})->SetWantsKeyboardFocus(true);
    RectT<float> ruler;
    // Takes the visible part at each message. If anything moved after the last one, such as by a
    // late timer, the copy would differ from the view at the end.
    view->NotifyWhenChangedInteractively(Callback([&] { ruler = view->GetViewedContentRectF(); }));
    std::pair<char const*, std::function<void()>> const moves[] = {
        {"the wheel", [&] { desk.Wheel(-2); }},
        {"the wheel that zooms",
            [&] {
                desk.Hold(VK_CONTROL);
                desk.Wheel(2);
                desk.Release(VK_CONTROL);
            }},
        {"a drag that goes on",
            [&] {
                desk.Hold(VK_MBUTTON);
                for (float const y : {60.f, 30.f}) {
                    desk.Advance(10);
                    MoveTo(*view, {50, y});
                }
                desk.Release(VK_MBUTTON);
            }},
        {"the Tab key", [&] { desk.Press(VK_TAB, {VK_SHIFT}); }},
    };
    for (auto const& [name, move] : moves) {
        SCOPED_TRACE(name);
        MoveTo(*view, {50, 80});
        RectT<float> const before = view->GetViewedContentRectF();
        move();
        desk.Advance(3000);
        EXPECT_NE(view->GetViewedContentRectF(), before);
        EXPECT_EQ(view->GetViewedContentRectF(), ruler);
    }
}

// Owners lay it out again at each refresh.
TEST_F(UI_ScrollViewTest, ALayoutStopsNothingThatPeopleHaveSetInMotion)
{
    for (bool const animated : {false, true}) {
        auto const view = ShowView({100, 1000}, 0);
        view->SetAnimationEnabled(animated);
        MoveTo(*view, {50, 50});
        desk.Wheel(-5);
        desk.Advance(100);
        // In animated content this falls into the movement, which must go on to the 150 of five
        // turns, 30 each, instead of stopping where it is.
        view->Update();
        desk.Advance(2000);
        EXPECT_EQ(GetScroll(*view).y, 150);
        content->ChildRemove(view);
    }
}

TEST_F(UI_ScrollViewTest, OnlyMovingContentHoldsTimersAndToolTips)
{
    struct View : UI_ScrollView {
        using UI_ScrollView::UI_ScrollView;
        bool UI_DoTimerNotify(Long32 id) override
        {
            ++ticks;
            return UI_ScrollView::UI_DoTimerNotify(id);
        }
        int ticks = 0;
    };
    // Five ways for a movement to end. For the view that is removed, the test's pointer keeps it
    // alive, so its ticks can still be read.
    struct {
        char const* name;
        std::function<void(View&)> stop;
    } const cases[] = {
        {"friction", [this](View&) { desk.Advance(2000); }},
        {"switched off", [](View& view) { view.SetAnimationEnabled(false); }},
        {"hidden", [](View& view) { view.UI_Show(false); }},
        {"hidden with its panel", [](View& view) { view.UI_GetParentNode()->UI_Show(false); }},
        {"removed", [](View& view) { view.UI_GetParentNode()->ChildRemove(&view); }},
    };

    auto const& tips = *manager.GetToolTipManager();
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        auto const panel = Show(new ui::UI_SubView, {0, 0, 300, 200});
        boost::intrusive_ptr<View> const view(
            new View(Flags<ULong32>(kScrollViewPanWithLeftButton)));
        view->UI_SetLocalRectF(kFrame);
        view->UI_Show(true);
        panel->ChildPushBack(view);
        SetContentSize(*view, {200, 100000});
        view->SetAnimationEnabled(true);
        desk.Advance(1000);
        EXPECT_EQ(view->ticks, 0);

        HoldAt(*view, {50, 90});
        for (float const y : {60.f, 30.f}) {
            desk.Advance(10);
            MoveTo(*view, {50, y});
        }
        desk.Release(VK_LBUTTON);
        desk.Advance(40);
        EXPECT_GT(view->ticks, 0);
        // Tool tips are off while content moves; whatever ends the movement has to switch them on
        // again, or they would stay off for other controls too.
        EXPECT_FALSE(tips.GetTipsEnabled());

        c.stop(*view);
        EXPECT_TRUE(tips.GetTipsEnabled());
        view->ticks = 0;
        desk.Advance(1000);
        EXPECT_EQ(view->ticks, 0);
        content->ChildRemove(panel);
    }
}

TEST_F(UI_ScrollViewTest, ContentCanBeSeenAndClickedWhereverItBegins)
{
    // The start lies at the content's origin if that is before 0, and at 0 if the content then
    // shows whole. Otherwise it is as far as the content's end needs: 60 + 80 - 100 = 40 for the
    // fourth, 1000 + 150 - 200 = 950 for the last.
    struct {
        char const* name;
        RectT<float> content;
        PointT<float> scroll;
    } const cases[] = {
        {"before the origin, larger than the view", {-100, -50, 500, 400}, {-100, -50}},
        {"before the origin, smaller", {-100, -50, 150, 80}, {-100, -50}},
        {"behind a margin", {10, 10, 150, 80}, {0, 0}},
        {"so far behind it that not all would show", {100, 60, 150, 80}, {50, 40}},
        {"out of view", {1000, 500, 150, 80}, {950, 480}},
    };

    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        auto const view = ShowView({}, 0);
        view->SetContentRectF(c.content);
        view->Update();
        Scroll(*view, {-1000, -1000});
        EXPECT_EQ(GetScroll(*view), c.scroll);

        boost::intrusive_ptr<UI_TextButton> const button(new UI_TextButton);
        // Stands 10 units inside the content's corner, so the click lands where the content is
        // drawn and has to reach it there as well.
        button->UI_SetLocalRectF({c.content.GetOrigin() + PointT<float>(10, 10), {60, 20}});
        button->UI_Show(true);
        button->NotifyWhenChanged(OnMessage("pressed"));
        view->GetContentView()->ChildPushBack(button);
        Click(*button);
        EXPECT_THAT(std::exchange(heard, {}), ElementsAre("pressed"));
        content->ChildRemove(view);
    }
}

TEST_F(UI_ScrollViewTest, AScaleWithoutAWayBackIsRefused)
{
    auto const view = ShowView({500, 400}, 0);
    // A factor of 0 has no inverse to lead from the view back to the content. The call throws and
    // leaves the old scale.
    EXPECT_THROW(view->SetScale({0, 1}), zylcore::config::Error);
    EXPECT_EQ(view->GetScale(), PointT<float>(1, 1));
}

TEST_F(UI_ScrollViewTest, ContentStandsOnWholePixels)
{
    manager.SetScaleMatrix({{0, 0}, {1.5f, 1.5f}});
    auto const view = ShowView({100, 1000}, 0);
    Scroll(*view, {0, 10.5f});
    // 10.5 units are 15.75 pixels at 1.5 pixels a unit; the position is rounded to 16, which is
    // about 10.67 units.
    float const pixels = GetScroll(*view).y * 1.5f;
    EXPECT_EQ(pixels, 16);
    SetScale(*view, 1); // whose pixels are elsewhere
    EXPECT_EQ(view->GetScrollBarY()->GetExtent(), Value(0, 1000));
}

TEST_F(UI_ScrollViewTest, AnyListenerMayDestroyTheWindow)
{
    using Step = std::function<void(UI_ScrollView&)>;
    struct {
        char const* name;
        Step step;
    } const cases[] = {
        {"pan",
            [this](UI_ScrollView& view) {
                HoldAt(view, {50, 50});
                // From here on the view may be gone, so the mouse is moved without a reference to
                // it.
                desk.MoveTo({20, 20});
                desk.Release(VK_LBUTTON);
            }},
        {"wheel",
            [this](UI_ScrollView& view) {
                MoveTo(view, {50, 50});
                desk.Wheel(-1);
                desk.Wheel(-1);
                desk.Advance(1000);
            }},
    };
    for (auto const& c : cases) {
        for (int phase = 0; phase < 3; ++phase) {
            SCOPED_TRACE(c.name + std::to_string(phase));
            boost::intrusive_ptr<ui::TestWindow> host(new ui::TestWindow({0, 0, 300, 200}));
            UI_ScrollView& view =
                *Add<UI_ScrollView>(*host, kFrame, Flags<ULong32>(kScrollViewPanWithLeftButton));
            SetContentSize(view, {500, 400});
            host->UI_Show(true);
            view.NotifyWhenChangedInteractively(
                Callback([this, phase, &host](UI_InteractiveControlChangedMessage* message) {
                    if (message->GetChangeMessage() != phase || !host)
                        return;
                    heard.push_back("destroyed");
                    // host is cleared before the window goes, so messages sent on the way out
                    // return early, and last keeps the object alive until DestroyWindow is done.
                    auto const last = std::exchange(host, nullptr);
                    DestroyWindow(last->GetPlatformWindow());
                }));
            desk.Advance(1000); // no double click
            c.step(view);
            EXPECT_THAT(PopHeard(), ElementsAre("destroyed"));
        }
    }
}

TEST_F(UI_ScrollViewTest, AHostMayPutItsOwnWindowOntoTheContent)
{
    auto const view = ShowView({100, 500}, 0);
    boost::intrusive_ptr<ui::UI_Node> const inside(view->GetContentView());
    boost::intrusive_ptr<UI_ScrollTransformView> const own(new UI_ScrollTransformView);
    own->ChildPushBack(inside);
    view->ChildRemove(view->ChildGet(0));
    // Child 0 is what the view moves its content by, so it must work with what stands there now
    // and not with the view it had at first.
    view->ChildInsert(0, own);
    view->Update();
    Scroll(*view, {0, 50});
    EXPECT_EQ(own->UI_GetLocalRectF(true), RectT<float>(0, 0, 187, 100));
    EXPECT_EQ(GetScroll(*view), PointT<float>(0, 50));
}

} // namespace zylui::controls
