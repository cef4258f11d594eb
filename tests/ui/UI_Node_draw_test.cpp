/*
 * Checks which views draw themselves, in what order and onto what. Each test calls Draw(), which
 * sends the window's tree to a recording surface and returns the names that the views wrote as
 * they were drawn; the surface keeps the painted lines, the clip and the depth of saved states. On
 * this basis the tests cover errors, visibility, custom functions, caches, views moved by their
 * parent and native controls that must be left out. The views are A, with A1 inside it, and B to
 * the right of A.
 */
#include "support/NodeTest.h"
#include "support/RecordingSurface.h"
#include "support/TraceRecorder.h"
#include "zylui/drawbot/ScSaveSurfaceState.h"
#include "zylui/themes/Theme.h"

#include <gmock/gmock.h>

namespace zylui::ui {

using drawbot::ColorRGBA;
using drawbot::Drawbot;
using ::testing::ElementsAre;
using ::testing::IsEmpty;

namespace {

// Writes its name only when its own drawing is really called, so a view that is clipped away,
// replaced by a function or taken from a cache leaves no trace.
class DrawnView : public HeardView {
public:
    using HeardView::HeardView;

    void UI_Draw(Drawbot* drawbot) const override
    {
        Write(UI_GetNodeID());
        UI_SubView::UI_Draw(drawbot);
    }
};

class Canvas : public TestWindow {
public:
    void Draw(Drawbot* drawbot) const { UI_DispatchDrawFromRoot({0, 0, 1, 1}, drawbot, false); }
};

class UI_NodeDrawTest : public NodeTest {
protected:
    UI_NodeDrawTest() { window.UI_Show(true); }

    boost::intrusive_ptr<DrawnView> AddView(
        UI_Container& parent, RectT<float> const& frame, char const* name)
    {
        return Add<DrawnView>(parent, frame, name, heard);
    }

    // The names of the views that draw themselves
    std::vector<std::string> Draw()
    {
        // Drops what was heard and painted since the last picture, so that only the new one is
        // compared.
        heard.clear();
        surface.lines.clear();
        Drawbot drawbot(&supplier, &surface);
        window.Draw(&drawbot);
        return PopHeard();
    }

    drawbot::RecordingSupplier supplier;
    drawbot::RecordingSurface surface{&supplier, {0, 0, 400, 300}};
    // Must stand before the views, which are put into it as the members are initialized in this
    // order.
    Canvas window;
    boost::intrusive_ptr<DrawnView> a = AddView(window, {0, 0, 100, 100}, "A");
    boost::intrusive_ptr<DrawnView> a1 = AddView(*a, {50, 50, 10, 10}, "A1");
    boost::intrusive_ptr<DrawnView> b = AddView(window, {100, 0, 100, 100}, "B");
};

} // namespace

TEST_F(UI_NodeDrawTest, AnErrorInOneNodeIsReportedAndItsSiblingsStillDraw)
{
    TraceRecorder errors;
    a1->UI_SetCustomDrawFunction(Callback([](UI_Node const*, Drawbot* drawbot) -> bool {
        // The exception leaves this scope with a saved state open. Its destructor has to restore
        // that state, which the depth of 0 below confirms.
        drawbot::ScSaveSurfaceState const saved(drawbot->GetSurface());
        throw std::runtime_error("a bad node");
    }));
    auto const a2 = AddView(*a, {70, 50, 10, 10}, "A2");
    EXPECT_THAT(Draw(), ElementsAre("A", "A2", "B"));
    EXPECT_EQ(surface.depth, 0);
    EXPECT_NE(errors.PopText().find("a bad node"), std::string::npos);
}

TEST_F(UI_NodeDrawTest, DrawsTheBackgroundAndThenWhatCanBeSeen)
{
    EXPECT_THAT(Draw(), ElementsAre("A", "A1", "B"));
    EXPECT_THAT(surface.lines, ElementsAre("paint #0000FFFF 0,0 400x300"));
    EXPECT_EQ(surface.depth, 0);

    // A1 starts at 50,50, just where this clip ends, so it only touches the clip and is left out.
    // B starts at 100.
    surface.clip = {0, 0, 50, 50};
    EXPECT_THAT(Draw(), ElementsAre("A"));
    surface.clip = {0, 0, 400, 300};
    // Shifts by 100 and mirrors, so x becomes 100 - x: A still covers 0 to 100, and A1 moves from
    // 50..60 to 40..50. B is scaled to a width of 0 and has nothing to show.
    a->UI_SetMatrix({{100, 0}, {-1, 1}});
    b->UI_SetMatrix({{0, 0}, {0, 1}});
    EXPECT_THAT(Draw(), ElementsAre("A", "A1")); // mirrored, and scaled to nothing
    a->UI_Show(false);
    EXPECT_THAT(Draw(), IsEmpty());
}

TEST_F(UI_NodeDrawTest, AFunctionMayDrawInstead)
{
    bool draws = true;
    // True says that the function has drawn the view, and A1 inside it is left out as well. False
    // lets both draw as usual.
    a->UI_SetCustomDrawFunction(Callback([&](UI_Node const*, Drawbot*) { return draws; }));
    EXPECT_THAT(Draw(), ElementsAre("B"));
    draws = false;
    EXPECT_THAT(Draw(), ElementsAre("A", "A1", "B"));
}

TEST_F(UI_NodeDrawTest, AFunctionKeepsWhatItRemembersFromPictureToPicture)
{
    int shown = 0;
    // The counter lives inside the function object. If each picture called a fresh copy, it would
    // show 1 both times instead of 2.
    a->UI_SetCustomDrawFunction(
        Callback([&, frame = 0](UI_Node const*, Drawbot*) mutable { return shown = ++frame; }));
    Draw();
    Draw();
    EXPECT_EQ(shown, 2);
}

TEST_F(UI_NodeDrawTest, ACacheIsDrawnUntilSomethingInItChanges)
{
    a->UI_SetDrawCachePolicy(UI_Node::kDrawCacheAlways);
    EXPECT_THAT(Draw(), ElementsAre("A", "A1", "B"));
    EXPECT_THAT(Draw(), ElementsAre("B"));
    // B lies outside A, so the cache of A stays good.
    b->UI_InvalidateAll();
    EXPECT_THAT(Draw(), ElementsAre("B"));

    a1->UI_InvalidateAll();
    EXPECT_THAT(Draw(), ElementsAre("A", "A1", "B"));
    a->UI_InvalidateDrawbotCache(true); // only those around it
    EXPECT_THAT(Draw(), ElementsAre("B"));
    // The first call spares A's own cache. It must not make the full invalidation that follows
    // believe that everything has been done already.
    a->UI_InvalidateDrawbotCache(true);
    a->UI_InvalidateAll();
    EXPECT_THAT(Draw(), ElementsAre("A", "A1", "B"));
    a1->UI_Show(false);
    EXPECT_THAT(Draw(), ElementsAre("A", "B"));
    a1->UI_Show(true);
    // Fills the cache again, so that the change of theme has something to discard.
    Draw();
    Theme::Get().NotifyThemeChanged();
    EXPECT_THAT(Draw(), ElementsAre("A", "A1", "B"));
    a1->UI_Invalidate(nullptr, Flags<ULong32>(UI_Node::kInvalidateKeepCaches));
    a->UI_SetDrawCachePolicy(UI_Node::kDrawCacheNever);
    EXPECT_THAT(Draw(), ElementsAre("A", "A1", "B"));
    EXPECT_THAT(Draw(), ElementsAre("A", "A1", "B"));
}

TEST_F(UI_NodeDrawTest, ACacheOfWhatChangesWhileItIsPaintedIsNotDrawnAgain)
{
    a->UI_SetDrawCachePolicy(UI_Node::kDrawCacheAlways);
    a1->UI_InvalidateAll();
    // A1 changes while the first and the second picture are painted, which spoils the cache just
    // made. The third painting is undisturbed, so only the fourth picture comes from the cache.
    int changes = 2;
    a1->UI_SetCustomDrawFunction(Callback([&](UI_Node const*, Drawbot*) {
        if (changes-- > 0)
            a1->UI_InvalidateAll();
        return false;
    }));
    for (int i = 0; i < 3; ++i)
        EXPECT_THAT(Draw(), ElementsAre("A", "A1", "B"));
    EXPECT_THAT(Draw(), ElementsAre("B"));
}

// Such as credits that roll
TEST_F(UI_NodeDrawTest, ViewsShowAndAreHitWhereTheirPanelMovesThemHoweverManyThereAre)
{
    struct Roll : UI_SubView {
        float offset = 0;
    };
    struct Line : DrawnView {
        using DrawnView::DrawnView;
        ScaleMatrixT<float> UI_GetSelfToParentMatrix() const override
        {
            // Expects a Roll as parent. The offset is read each time the matrix is asked for, so
            // the lines move without getting new frames.
            float const offset = dynamic_cast<Roll const&>(*UI_GetParentNode()).offset;
            ScaleMatrixT<float> matrix = DrawnView::UI_GetSelfToParentMatrix();
            return matrix.Concat({{0, -offset}, {1, 1}});
        }
    };
    window.DeleteChildren();
    auto const roll = Add<Roll>(window, {0, 0, 400, 40});
    for (int i = 0; i < 100; ++i)
        Add<Line>(*roll, {0, 20.f * static_cast<float>(i), 400, 20}, std::to_string(i), heard);
    surface.clip = {0, 0, 400, 40};
    EXPECT_THAT(Draw(), ElementsAre("0", "1"));

    roll->offset = 1600;
    roll->UI_InvalidateAll();
    EXPECT_THAT(Draw(), ElementsAre("80", "81"));
    PointT<float> point(10, 30);
    EXPECT_EQ((*roll->GetChildHit(false, false, &point).second)->UI_GetNodeID(), "81");
}

// Such as the part that lies on this page
TEST_F(UI_NodeDrawTest, ASurfaceOfAHostSaysWhatLiesOnIt)
{
    struct Page : drawbot::RecordingSurface {
        using RecordingSurface::RecordingSurface;
        bool IsWithinClipBounds(RectT<Long32> const& rect) const override
        {
            // A starts at 0 and is refused, B starts at 100 and is accepted. The surface alone
            // decides here.
            return rect.Left() > 0;
        }
    };
    Page page(&supplier);
    Drawbot drawbot(&supplier, &page);
    UI_Node::UI_DispatchDrawToChild(a.get(), &drawbot);
    UI_Node::UI_DispatchDrawToChild(b.get(), &drawbot);
    EXPECT_THAT(PopHeard(), ElementsAre("B"));
}

struct NativeControl : UI_SubView {
    void UI_GetOSControlClipRects(ClipRects* rects) const override
    {
        // Reports its whole area as a hole, which the drawing around it must not touch.
        rects->emplace_back(this, UI_GetLocalRectF(false));
    }
};

TEST_F(UI_NodeDrawTest, LeavesNativeControlsToThemselves)
{
    Add<NativeControl>(*a, {20, 30, 40, 10});
    Draw();
    // With the even-odd rule a point inside both rectangles counts as outside, so the control is
    // cut out of the window's area.
    EXPECT_THAT(surface.lines,
        ElementsAre("clip even-odd R0,0 400x300 R20,30 40x10", "paint #0000FFFF 0,0 400x300"));

    // The system leaves out only windows.
    SetWindowLongW(window.GetPlatformWindow(), GWL_STYLE,
        GetWindowLongW(window.GetPlatformWindow(), GWL_STYLE) | static_cast<LONG>(WS_CLIPCHILDREN));
    Draw();
    EXPECT_EQ(surface.lines.front(), "clip even-odd R0,0 400x300 R20,30 40x10");
}

TEST_F(UI_NodeDrawTest, AsksOnlyTheRowsInSightForNativeControls)
{
    struct Rows : UI_SubView {
        Rows() { SetChildrenAreStacked_(); }
    };
    // A row at top t appears at t - 990 in B. Those at 950, 1000 and 1050 appear at -40, 10 and 60
    // and are in sight; the one at 1100 would start at 110, below the edge.
    auto const rows = Add<Rows>(*b, {0, -990, 100, 2000}); // scrolled, in a view of 100 x 100
    for (float top = 0; top < 2000; top += 50)
        Add<NativeControl>(*rows, {0, top, 20, 50});
    // The last row breaks the stacking: 1020 - 990 puts it at 30, and 50 inside B is 150 in the
    // window. A search that trusts the order of the rows alone would miss it.
    rows->ChildGet(39)->UI_SetLocalRectF({50, 1020, 20, 20}); // lies over the others
    Draw();
    EXPECT_EQ(surface.lines.front(),
        "clip even-odd R0,0 400x300 R100,-40 20x50 R100,10 20x50 R100,60 20x50 R150,30 20x20");
}

} // namespace zylui::ui
