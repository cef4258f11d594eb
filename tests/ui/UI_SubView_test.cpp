/*
 * Checks the geometry of a view: what it repaints, how its children follow a new size, which
 * frames it accepts and how its coordinates map to the screen. Many tests use a parent without a
 * window, since layout and repaint requests work there too. Panel writes down the calls it gets
 * before passing them on, so the list shows their order. A child's repaint request arrives at its
 * parent, in the parent's coordinates, which is why the recording view is often the outer one.
 */
#include "support/NodeTest.h"
#include "support/RaisedCode.h"

#include <gmock/gmock.h>

#include <cmath>
#include <sstream>

namespace zylui::ui {

using ::testing::ElementsAre;
using ::testing::IsEmpty;

namespace {

// Writes down what it would repaint and what happens to it.
class Panel : public UI_SubView {
public:
    explicit Panel(std::vector<std::string>& heard)
        : mHeard(heard)
    {
    }

    void UI_Invalidate(RectT<Long32> const* rect, Flags<ULong32> flags) override
    {
        std::ostringstream text;
        text << "repaint";
        if (rect)
            text << ' ' << rect->Left() << ',' << rect->Top() << ' ' << rect->Width() << 'x'
                 << rect->Height();
        mHeard.push_back(text.str());
        UI_SubView::UI_Invalidate(rect, flags);
    }

protected:
    void UI_SizeChanged(RectT<float> const& bounds) override
    {
        mHeard.push_back("size");
        UI_SubView::UI_SizeChanged(bounds);
    }
    void UI_NodeChanged(NodeChange change) override
    {
        mHeard.push_back("change " + std::to_string(change));
        UI_SubView::UI_NodeChanged(change);
    }

private:
    std::vector<std::string>& mHeard;
};

} // namespace

using UI_SubViewTest = NodeTest;

TEST_F(UI_SubViewTest, RepaintsWhereItWasAndWhereItIs)
{
    // Nothing holds the parent after this line, so the panel goes on without one.
    auto const panel = Add<Panel>(*boost::intrusive_ptr<UI_SubView>(new UI_SubView), {}, heard);
    panel->UI_SetLocalRectF({0, 0, 500, 500});
    auto const view = Add(*panel, {10, 10, 20, 20});
    PopHeard();
    // Repaint areas are widened to whole pixels: 30.5 to 50.5 becomes 30 to 51, which is 21 wide.
    view->UI_SetLocalRectF({30.5f, 10, 20, 20});
    EXPECT_THAT(PopHeard(), ElementsAre("repaint 10,10 20x20", "repaint 30,10 21x20"));
    view->UI_SetLocalRectF({30.5f, 10, 20, 20});
    EXPECT_THAT(PopHeard(), IsEmpty());

    view->UI_Show(false);
    EXPECT_THAT(PopHeard(), ElementsAre("repaint 30,10 21x20"));
    view->UI_InvalidateAll();
    EXPECT_THAT(PopHeard(), IsEmpty());
    // Both repaints come without a rectangle, meaning the whole panel, and ahead of the news of
    // the size.
    panel->UI_SetLocalRectF({0, 0, 400, 500});
    EXPECT_THAT(PopHeard(), ElementsAre("repaint", "repaint", "size", "change 1"));
}

TEST_F(UI_SubViewTest, IsHiddenWithoutASize)
{
    UI_SubView view;
    EXPECT_FALSE(view.UI_IsShown());
    // Asking for it does not help while the frame is empty.
    view.UI_Show(true);
    EXPECT_FALSE(view.UI_IsShown());
    view.UI_SetLocalRectF({0, 0, 1, 1});
    EXPECT_TRUE(view.UI_IsShown());
}

TEST_F(UI_SubViewTest, ChildrenFollowTheEdgesThatTheyAreBoundTo)
{
    // The panel grows by 5 and 7. A bound edge moves along with the parent's, so left and right
    // together move the view, and left alone makes it 5 narrower. Centring rounds down: (105 - 20)
    // / 2 = 42.5 gives 42.
    struct {
        char const* name;
        int binding;
        RectT<float> frame;
    } const cases[] = {
        {"free", 0, {10, 10, 20, 20}},
        {"moves", UI_SubView::kBindLeftEdge | UI_SubView::kBindRightEdge, {15, 10, 20, 20}},
        {"grows", UI_SubView::kBindRightEdge | UI_SubView::kBindBottomEdge, {10, 10, 25, 27}},
        {"shrinks from the left", UI_SubView::kBindLeftEdge, {15, 10, 15, 20}},
        {"centred", UI_SubView::kCenterHorizontal | UI_SubView::kCenterVertical, {42, 43, 20, 20}},
    };
    for (auto const& c : cases) {
        boost::intrusive_ptr<UI_SubView> const panel(new UI_SubView);
        panel->UI_SetLayoutsChildren(true);
        auto const view = Add(*panel, {10, 10, 20, 20});
        view->UI_SetLayoutBinding(Flags<unsigned char>(static_cast<unsigned char>(c.binding)));
        panel->UI_SetLocalRectF({0, 0, 100, 100}); // what the children were made for
        // The step from an empty frame to the first size leaves the children as they are, centred
        // ones included.
        EXPECT_EQ(view->UI_GetLocalRectF(true), RectT<float>(10, 10, 20, 20)) << c.name;
        panel->UI_SetLocalRectF({0, 0, 105, 107});
        EXPECT_EQ(view->UI_GetLocalRectF(true), c.frame) << c.name;
    }
}

// Such as a view with a frame, which has less room for what is in it
TEST_F(UI_SubViewTest, AViewHearsTheBoundsThatItAnswersAndLaysOutWithinThem)
{
    struct Framed : UI_SubView {
        RectT<float> UI_GetLocalRectF(bool inParent) const override
        {
            RectT<float> const rect = UI_SubView::UI_GetLocalRectF(inParent);
            return inParent ? rect : RectT<float>(0, 0, rect.Width() - 20, rect.Height() - 20);
        }
        void UI_SizeChanged(RectT<float> const& bounds) override { heard = bounds; }
        void UI_LayoutChildren(PointT<float> oldSize, PointT<float> newSize) override
        {
            // The border comes off both sizes, so a frame of 120 lays out in 100 and the view is
            // centred at (100 - 20) / 2 = 40. With the full size it would be 50.
            PointT<float> const border(20, 20);
            UI_SubView::UI_LayoutChildren(oldSize - border, newSize - border);
        }
        RectT<float> heard;
    };
    TestWindow window;
    auto const framed = Add<Framed>(window, {0, 0, 100, 100});
    // The bounds heard are the ones the view itself answers, 100 - 20 = 80, not the frame's size.
    EXPECT_EQ(framed->heard.GetSize(), PointT<float>(80, 80));
    framed->UI_SetLayoutsChildren(true);
    auto const view = Add(*framed, {0, 0, 20, 20});
    view->UI_SetLayoutBinding(
        Flags<unsigned char>(UI_SubView::kCenterHorizontal | UI_SubView::kCenterVertical));
    framed->UI_SetLocalRectF({0, 0, 120, 120});
    EXPECT_EQ(view->UI_GetLocalRectF(true).GetOrigin(), PointT<float>(40, 40));
}

TEST_F(UI_SubViewTest, ChildrenFollowASizeThatAListenerCorrects)
{
    auto const panel = Add(*boost::intrusive_ptr<UI_SubView>(new UI_SubView), {});
    auto const centred = Add(*panel, {90, 0, 20, 20});
    centred->UI_SetLayoutBinding(Flags<unsigned char>(UI_SubView::kCenterHorizontal));
    auto const wide = Add(*panel, {0, 20, 200, 20});
    wide->UI_SetLayoutBinding(Flags<unsigned char>(UI_SubView::kBindRightEdge));
    panel->UI_SetLayoutsChildren(true);
    // Corrects the size from within the notification, so one resize runs inside another. The
    // children must end up laid out for 100, not for the 60 or 50 first asked for.
    panel->UI_InstallSizeChangedNotifyFunction(Callback([&] {
        if (panel->UI_GetLocalRectF(true).Width() < 100)
            panel->UI_SetLocalRectF({0, 0, 100, 200});
    }));
    // The first width is what the children were made for. Bound edges follow the difference
    // between sizes, so a step counted wrongly would show in later ones: wide goes 200, 180, 100,
    // 200, 100.
    for (float const width : {200, 180, 60, 200, 50}) {
        panel->UI_SetLocalRectF({0, 0, width, 200});
        float const corrected = std::max<float>(width, 100);
        EXPECT_EQ(panel->UI_GetLocalRectF(true).Width(), corrected);
        EXPECT_EQ(centred->UI_GetLocalRectF(true).Left(), (corrected - 20) / 2) << width;
        EXPECT_EQ(wide->UI_GetLocalRectF(true).Width(), corrected) << width;
    }
}

TEST_F(UI_SubViewTest, RefusesAFrameThatIsNoNumber)
{
    boost::intrusive_ptr<UI_SubView> const view(new UI_SubView);
    view->UI_SetLocalRectF({1, 2, 3, 4});
    for (float const bad : {std::nanf(""), INFINITY}) {
        EXPECT_NE(RaisedCode([&] { view->UI_SetLocalRectF({0, 0, bad, 10}); }), 0);
        EXPECT_NE(RaisedCode([&] { view->UI_SetLocalRectF({0, bad, 10, 10}); }), 0);
    }
    // A refused frame changes nothing, not even in part.
    EXPECT_EQ(view->UI_GetLocalRectF(true), RectT<float>(1, 2, 3, 4));
}

TEST_F(UI_SubViewTest, ALayoutIsRepaintedOnceAlsoAfterAPaintInTheMiddle)
{
    Panel around(heard);
    around.UI_SetLocalRectF({0, 0, 500, 500});
    auto const panel = Add(around, {0, 0, 100, 100});
    panel->UI_SetLayoutsChildren(true);
    for (int i = 0; i < 3; ++i)
        Add(*panel, {0, 0, 100, 50})
            ->UI_SetLayoutBinding(Flags<unsigned char>(UI_SubView::kBindRightEdge));
    panel->UI_SetLocalRectF({0, 0, 110, 100});
    // Stands for a paint in the middle of the layout: it empties the list, as a paint uses up the
    // areas marked so far. The line that is left was thus written afterwards, and it has to cover
    // the whole panel, because the paint may have shown children not yet laid out.
    panel->ChildGet(1)->UI_InstallSizeChangedNotifyFunction(Callback([&] { PopHeard(); }));

    panel->UI_SetLocalRectF({0, 0, 120, 100});

    EXPECT_THAT(PopHeard(), ElementsAre("repaint 0,0 120x100"));
}

TEST_F(UI_SubViewTest, ConvertsBetweenItsOwnCoordinatesAndTheScreens)
{
    TestWindow window; // at 100, 100
    auto const panel = Add(window, {10, 20, 100, 100});
    auto const view = Add(*panel, {5, 5, 10, 10});
    EXPECT_EQ(view->UI_LocalToGlobalF(PointT<float>(1, 1)), PointT<float>(116, 126));
    EXPECT_EQ(view->UI_GlobalToLocalF(PointT<float>(116, 126)), PointT<float>(1, 1));

    // The matrix spares the panel's own coordinates, so its point stays at 111,121, while the
    // view's origin lands at 110 + 2 * 5 = 120 and 120 + 2 * 5 = 130.
    panel->UI_SetMatrixOnlyForChildren(true);
    panel->UI_SetMatrix({{0, 0}, {2, 2}});
    EXPECT_EQ(panel->UI_LocalToGlobalF(PointT<float>(1, 1)), PointT<float>(111, 121));
    EXPECT_EQ(view->UI_LocalToGlobal(RectT<Long32>(0, 0, 10, 10)), RectT<Long32>(120, 130, 20, 20));
    // One pixel to the right is half a unit, which is rounded up to 1.
    EXPECT_EQ(view->UI_GlobalToLocal(PointT<Long32>(121, 130)), PointT<Long32>(1, 0));
    EXPECT_EQ(view->GetViewScaleFactor(), 2);
}

} // namespace zylui::ui
