/*
 * Checks containers that bring a native window of their own into a tree of nodes: where that
 * window lies, when it is visible, what it paints and what input it passes on. A test builds its
 * tree below the fixture's window or below a top-level container, then drives it through the desk,
 * the manager or plain Win32 messages. Results are read back as global rectangles, pixels of a
 * screenshot, focus or captures. The fixture leaves its window unshown, so a test that depends on
 * visibility has to call UI_Show first.
 */
#include "support/NodeTest.h"
#include "zylui/drawbot/BasicSurfaceReferenceInterface.h"
#include "zylui/drawbot/Drawbot.h"
#include "zylui/drawbot/SurfaceInterface.h"
#include "zylui/ui/InputCapture.h"
#include "zylui/ui/OS_TopLevelViewContainer.h"

namespace zylui::ui {

using drawbot::ColorRGBA;

namespace {

// Fills its whole area with one color, so that a single pixel tells which view painted there last.
class PaintedView : public UI_SubView {
public:
    explicit PaintedView(ColorRGBA const& color)
        : mColor(color)
    {
    }
    void UI_Draw(drawbot::Drawbot* drawbot) const override
    {
        drawbot->GetSurface()->PaintRect(mColor, UI_GetLocalRectF(false));
    }

private:
    ColorRGBA mColor;
};

// Counts the turns of the wheel and uses none.
class WheelView : public UI_SubView {
public:
    // Returning false leaves the event unused and open to further offers, so the count shows how
    // often this view was asked about one message.
    bool UI_DoMouseEvent(UI_Node*, MouseEvent const& event) override
    {
        turns += event.IsAction(PointerEvent::kActionWheel);
        return false;
    }
    int turns = 0;
};

class ViewContainerTest : public NodeTest {
protected:
    using Container = boost::intrusive_ptr<OS_ViewContainer>;

    static Container AddContainer(UI_Container& parent, RectT<float> const& frame)
    {
        return Add<OS_ViewContainer>(parent, frame, /*doubleBuffered=*/false);
    }

    // Its corner at 100,100 is what the global coordinates below start from: a child at 20,20 lies
    // at 120,120 on the screen.
    boost::intrusive_ptr<TestWindow> const window{new TestWindow({100, 100, 400, 300})};
};

} // namespace

TEST_F(ViewContainerTest, NativeWindowMovesIntoTheWindowAroundIt)
{
    window->UI_Show(true);
    Container const container = AddContainer(*window, {10.5f, 20, 50, 60});
    HWND const native = container->GetPlatformWindow();
    EXPECT_EQ(GetParent(native), window->GetPlatformWindow());
    // The frame spans 10.5 to 60.5 across. The native window needs whole pixels that cover it,
    // from 10 to 61, hence a width of 51 and a left edge at 100 + 10.
    EXPECT_EQ(container->UI_GetGlobalStructureRect(), RectT<Long32>(110, 120, 51, 60));

    // The test still holds the container, so its native window is only hidden here. The same
    // handle has to show up again in the other window.
    window->ChildRemove(container);
    EXPECT_FALSE(IsWindowVisible(native));

    boost::intrusive_ptr<TestWindow> const other(new TestWindow({500, 500, 400, 300}));
    other->UI_Show(true);
    other->ChildPushBack(container);
    EXPECT_TRUE(IsWindowVisible(native));
    EXPECT_EQ(container->UI_GetGlobalStructureRect(), RectT<Long32>(510, 520, 51, 60));
}

TEST_F(ViewContainerTest, IsNeverAWindowOfItsOwnWhenItComesBack)
{
    class Watched : public OS_ViewContainer {
    public:
        Watched()
            : OS_ViewContainer(/*doubleBuffered=*/false)
        {
        }
        void UI_NodeChanged(NodeChange change) override
        {
            HWND const native = GetPlatformWindow();
            // Looks before the base class handles the change. A visible window whose parent is the
            // desktop would flash up as a loose window, and the |= keeps even one such moment on
            // record.
            wasAlone |= IsWindowVisible(native) && GetParent(native) == GetDesktopWindow();
            OS_ViewContainer::UI_NodeChanged(change);
        }
        bool wasAlone = false;
    };
    window->UI_Show(true);
    auto const page = Add(*window, {0, 0, 200, 200});
    boost::intrusive_ptr<Watched> const container(new Watched);
    page->ChildPushBack(container);
    container->UI_Show(true);
    // The container goes from the page into the window and then back into the page. Its present
    // parent is asked for in each round because it has changed since the last.
    for (UI_Container* const next :
        {static_cast<UI_Container*>(window.get()), static_cast<UI_Container*>(page.get())}) {
        container->UI_GetParentContainer()->ChildRemove(container);
        next->ChildPushBack(container);
        EXPECT_TRUE(IsWindowVisible(container->GetPlatformWindow()));
        EXPECT_FALSE(container->wasAlone);
    }
}

TEST_F(ViewContainerTest, NonePaintsOverThoseAboveIt)
{
    window->UI_Show(true);
    auto const page = Add(*window, {0, 0, 200, 200});
    auto const part = Add(*page, {0, 0, 200, 200});
    // This one sits a level deeper than the other, but its branch comes earlier in the page, so it
    // belongs underneath. They share the columns from 20 to 50, and the pixel at 30,10 shows which
    // one is on top.
    Container const below = AddContainer(*part, {0, 0, 50, 50});
    Container const above = AddContainer(*page, {20, 0, 50, 50});
    Add<PaintedView>(*below, {0, 0, 50, 50}, ColorRGBA(1, 0, 0, 1));
    Add<PaintedView>(*above, {0, 0, 50, 50}, ColorRGBA(0, 0, 1, 1));
    auto const getColor = [&] {
        desk.Run();
        return desk.GetScreenshot(window->GetPlatformWindow()).At(30, 10);
    };
    EXPECT_EQ(getColor(), 0xFF0000FFu);
    below->UI_InvalidateAll();
    EXPECT_EQ(getColor(), 0xFF0000FFu);
    // Hiding the part takes the lower native window off the screen as well. Showing it again must
    // put that window back in its old place and not in front.
    part->UI_Show(false);
    part->UI_Show(true);
    EXPECT_EQ(getColor(), 0xFF0000FFu);
}

TEST_F(ViewContainerTest, HidingEndsOnlyTheCapturesOverIt)
{
    window->UI_Show(true);
    Container const first = AddContainer(*window, {0, 0, 50, 50});
    Container second = AddContainer(*window, {50, 0, 50, 50});
    auto const view = Add(*second, {0, 0, 50, 50});
    boost::intrusive_ptr<InputCapture> drag(new InputCapture(view, MakePress()));
    manager.BeginInputCapture(drag);
    // The capture was begun for a plain view, yet the manager names the container around it, which
    // owns the native window.
    EXPECT_EQ(manager.GetCaptureView(), second.get());

    first->UI_Show(false);
    EXPECT_TRUE(manager.HasCapture());
    second->UI_Show(false);
    EXPECT_TRUE(drag->HasBeenCancelled());
    EXPECT_FALSE(manager.HasCapture());

    // So does the end of a container.
    second->UI_Show(true);
    drag = new InputCapture(view, MakePress());
    manager.BeginInputCapture(drag);
    window->ChildRemove(second);
    // Drops the test's own reference after the window has dropped its one. The view and the drag
    // are still held here, so the cancelling can be observed afterwards.
    second.reset();
    EXPECT_TRUE(drag->HasBeenCancelled());
}

TEST_F(ViewContainerTest, ViewsHaveTheScaleOfTheInterface)
{
    Container const container = AddContainer(*window, {0, 0, 100, 100});
    auto const old = Add(*container, {0, 0, 10, 10});
    auto const scaling = Add(*container, {0, 0, 10, 10});
    scaling->UI_SetMatrixOnlyForChildren(true);
    // This matrix counts for the children alone: the view itself keeps the scale 2 of the
    // interface, while inner gets 2 * 3 = 6.
    scaling->UI_SetMatrix({{0, 0}, {3, 3}});
    auto const inner = Add(*scaling, {0, 0, 10, 10});
    auto const zoomed = Add(*container, {0, 0, 10, 10}); // by the host
    // A matrix that the host has set stays as it is, so the result is 4 and not 2 * 4 = 8.
    zoomed->UI_SetMatrix({{0, 0}, {4, 4}});
    manager.SetScaleMatrix({{0, 0}, {2, 2}});
    auto const added = Add(*container, {0, 0, 10, 10});
    // A view added while the scale is ignored gets 1, and it keeps that after the container heeds
    // the scale again.
    container->SetIgnoreScale(true);
    auto const plain = Add(*container, {0, 0, 10, 10});
    container->SetIgnoreScale(false);
    auto const moved = Add(*container, {0, 0, 10, 10});
    // The view had scale 2 as a child of the container and now gets it from its new parent.
    // Counting both would make 4.
    old->ChildPushBack(moved);

    struct {
        UI_Node const& view;
        float scale;
    } const cases[] = {
        {*old, 2}, {*scaling, 2}, {*inner, 6}, {*zoomed, 4}, {*added, 2}, {*plain, 1}, {*moved, 2}};
    // The views begin at the container's corner, 100 on the screen, so the local 10 lands at 100 +
    // 10 * scale: 120 for old, 160 for inner.
    for (auto const& c : cases)
        EXPECT_EQ(c.view.UI_LocalToGlobalF({10, 10}).x, 100 + 10 * c.scale);

    // The view around this container is already scaled, so the views inside must end up with 2 and
    // not with 2 * 2.
    Container const inAView = AddContainer(*old, {0, 0, 10, 10});
    EXPECT_EQ(Add(*inAView, {0, 0, 10, 10})->GetViewScaleFactor(), 2);
}

// Such as a plug-in's
TEST_F(ViewContainerTest, ThePanelInAWindowOfTheHostsOwnFollowsTheScaleToo)
{
    HWND const around = CreateWindowExW(
        0, L"EDIT", L"", WS_POPUP | WS_VISIBLE, 0, 0, 400, 300, nullptr, nullptr, nullptr, nullptr);
    OS_Window panel;
    panel.UI_CreateWindow(L"", around, {0, 0, 400, 200}, WS_CHILD | WS_VISIBLE, 0);
    Container const container = AddContainer(panel, {0, 0, 100, 100});
    auto const view = Add(*container, {0, 0, 10, 10});
    manager.SetScaleMatrix({{0, 0}, {2, 2}});
    EXPECT_EQ(view->GetViewScaleFactor(), 2);
    // The children go first, while the panel's native window still exists. DestroyWindow on the
    // outer window takes its child windows along.
    panel.DeleteChildren();
    DestroyWindow(around);
}

TEST_F(ViewContainerTest, ViewsThatScaleTheirChildrenAloneMoveWithTheScaleToo)
{
    boost::intrusive_ptr<OS_ViewContainer> const container(new OS_TopLevelViewContainer(false));
    container->UI_SetLocalRect({100, 100, 100, 100});
    auto const view = Add<PaintedView>(*container, {10, 10, 20, 20}, ColorRGBA(1, 0, 0, 1));
    view->UI_SetMatrixOnlyForChildren(true);
    container->UI_Show(true);
    desk.Run();

    manager.SetScaleMatrix({{0, 0}, {2, 2}});

    // Scaled by 2, the view covers 20 to 60 instead of 10 to 30. The pixel at 55 is red only if
    // the view's own area has moved too, though its matrix is for children.
    EXPECT_EQ(desk.GetScreenshot(container->GetPlatformWindow()).At(55, 55), 0xFFFF0000u);
}

// Such as a film in what people zoom and pan
TEST_F(ViewContainerTest, KnowsItsPlaceInAViewThatMovesItsChildrenAlone)
{
    auto const page = Add(*window, {20, 20, 200, 200});
    page->UI_SetMatrixOnlyForChildren(true);
    page->UI_SetMatrix({{-10, -30}, {2, 2}});
    Container const container = AddContainer(*page, {10, 20, 50, 50});
    // The corner 10,20 becomes 10 * 2 - 10 = 10 and 20 * 2 - 30 = 10. The page adds 20 and the
    // window 100, which makes 130,130, and the size doubles to 100.
    EXPECT_EQ(container->UI_GetGlobalStructureRect(), RectT<Long32>(130, 130, 100, 100));
    EXPECT_EQ(container->UI_LocalToGlobal(PointT<Long32>(0, 0)), PointT<Long32>(130, 130));
}

TEST_F(ViewContainerTest, DrawsWithTheManagersSupplierUnlessTheWindowHasOne)
{
    Container const container(new OS_ViewContainer(false));
    // Without a parent there is no window to ask, so the manager has to answer.
    EXPECT_EQ(container->UI_GetDrawSupplier(), manager.GetOSDrawSupplier());
    window->ChildPushBack(container);
    EXPECT_EQ(container->UI_GetDrawSupplier(), manager.GetOSDrawSupplier());
}

TEST_F(ViewContainerTest, ShowsTheSameWithAndWithoutABuffer)
{
    for (bool const doubleBuffered : {false, true}) {
        SCOPED_TRACE(doubleBuffered);
        boost::intrusive_ptr<OS_ViewContainer> const container(
            new OS_TopLevelViewContainer(doubleBuffered));
        container->UI_SetLocalRect({100, 100, 40, 20});
        Add<PaintedView>(*container, {0, 0, 20, 20}, ColorRGBA(1, 0, 0, 1));
        Add<PaintedView>(*container, {20, 0, 20, 20}, ColorRGBA(0, 0, 1, 1));
        container->UI_Show(true);
        desk.Run();

        auto const shown = desk.GetScreenshot(container->GetPlatformWindow());
        // Pixels are read with alpha in the highest byte, then red, green and blue, so
        // ColorRGBA(1, 0, 0, 1) comes back as 0xFFFF0000.
        EXPECT_EQ(shown.At(10, 10), 0xFFFF0000u);
        EXPECT_EQ(shown.At(30, 10), 0xFF0000FFu);

        container->UI_Invalidate(nullptr, Flags<ULong32>());
        desk.Run();
        // Nothing has changed between the two shots, so painting again has to give the same
        // picture, from a buffer or straight to the window.
        EXPECT_EQ(desk.GetScreenshot(container->GetPlatformWindow()).pixels, shown.pixels);
    }
}

// As a host does that changes single calls, such as those of texts
TEST_F(ViewContainerTest, DrawsOnASurfaceOfTheHostsThatHandsOnEachCall)
{
    struct Content : OS_TopLevelViewContainer {
        using OS_TopLevelViewContainer::OS_TopLevelViewContainer;
        void UI_Draw(drawbot::Drawbot* drawbot) const override
        {
            // Wraps the surface that the container was given and draws through the wrapper with
            // the same supplier. Both objects live only for this call, and the two branches must
            // bring the view's red through it.
            drawbot::BasicSurfaceReferenceInterface surface(
                drawbot->GetSupplier(), drawbot->GetSurface(), false, nullptr);
            drawbot::Drawbot through(drawbot->GetSupplier(), &surface);
            if (fromRoot)
                UI_DispatchDrawFromRoot({0, 1}, &through, /*throughIntermediateSurface=*/true);
            else
                OS_TopLevelViewContainer::UI_Draw(&through);
        }
        bool fromRoot = false;
    };
    for (bool const fromRoot : {false, true}) {
        SCOPED_TRACE(fromRoot);
        boost::intrusive_ptr<Content> const container(new Content(/*doubleBuffered=*/true));
        container->fromRoot = fromRoot;
        container->UI_SetLocalRect({100, 100, 40, 20});
        Add<PaintedView>(*container, {0, 0, 40, 20}, ColorRGBA(1, 0, 0, 1));
        container->UI_Show(true);
        EXPECT_EQ(desk.GetScreenshot(container->GetPlatformWindow()).At(10, 10), 0xFFFF0000u);
    }
}

TEST_F(ViewContainerTest, AnUnusedTurnOfTheWheelIsOfferedOnce)
{
    window->UI_Show(true);
    Container const container = AddContainer(*window, {0, 0, 100, 100});
    auto const view = Add<WheelView>(*container, {0, 0, 100, 100});
    // The position of a wheel message is in screen coordinates: 110,110 is 10,10 in the container.
    // Windows hands an unused wheel message on to the parent window, which could offer this turn
    // to the view a second time.
    SendMessageW(
        container->GetPlatformWindow(), WM_MOUSEWHEEL, MAKEWPARAM(0, 120), MAKELPARAM(110, 110));
    EXPECT_EQ(view->turns, 1);
}

TEST_F(ViewContainerTest, ADockedTopLevelContainerIsHiddenWithItsPage)
{
    window->UI_Show(true);
    auto const page = Add(*window, {0, 0, 200, 200});
    // Though made to stand alone, it is a child of the page here, and the views in it must take
    // the page's visibility into account.
    auto const docked = Add<OS_TopLevelViewContainer>(*page, {0, 0, 50, 50}, false);
    auto const view = Add(*docked, {0, 0, 50, 50});
    EXPECT_TRUE(view->UI_AreAllParentsVisible());
    page->UI_Show(false);
    EXPECT_FALSE(view->UI_AreAllParentsVisible());
}

TEST_F(ViewContainerTest, TabMovesTheFocusInATopLevelContainer)
{
    boost::intrusive_ptr<OS_TopLevelViewContainer> const container(
        new OS_TopLevelViewContainer(false));
    container->UI_SetLocalRect({100, 100, 200, 100});
    container->UI_Show(true);
    container->UI_Activate();
    auto const first = Add(*container, {0, 0, 50, 50});
    auto const second = Add(*container, {50, 0, 50, 50});
    for (auto const& field : {first, second}) {
        field->UI_SetWantsKeyboardFocus(true);
        field->UI_SetWantsKeyboardFocusFromAdvance(true);
    }
    first->UI_GainKeyboardFocus(kFocusMouse);

    // Tab goes from first to second and then wraps around to first. Shift and Tab go backwards
    // from first, which wraps to second.
    desk.Press(VK_TAB);
    EXPECT_TRUE(second->UI_HasKeyboardFocus(true));
    desk.Press(VK_TAB);
    EXPECT_TRUE(first->UI_HasKeyboardFocus(true));
    desk.Press(VK_TAB, {VK_SHIFT});
    EXPECT_TRUE(second->UI_HasKeyboardFocus(true));
}

} // namespace zylui::ui
