/*
 * Times the node tree under load: mouse dispatch, hit testing, invalidation, drawing, layout,
 * attaching, accessibility, listeners and focus. Each benchmark builds its own Scene, so no tree
 * is carried over from one to the next. Add, Nest and AddOthers fill the window with plain views,
 * and what stands before the state loop is not timed. The point (50, 50) ties the helpers
 * together: nested views cover it, while the grid of others keeps clear of it.
 */
#include "zylui/drawbot/Drawbot.h"
#include "zylui/platform/desktop/desktop.h"
#include "zylui/ui/KeyboardFocus.h"
#include "zylui/ui/MouseEvent.h"
#include "zylui/ui/OS_NodeManager.h"
#include "zylui/ui/OS_Window.h"
#include "zylui/ui/UI_SubView.h"
#include "zylui/utility/StartupShutdownGdiPlus.h"

#include <benchmark/benchmark.h>

namespace {

using namespace zylui;
using namespace zylui::ui;
using View = boost::intrusive_ptr<UI_SubView>;

class Manager : public OS_NodeManager {
public:
    Manager() = default;
    ~Manager() override = default;
};

class Window : public OS_Window {
public:
    Window()
    {
        UI_Initialize(nullptr);
        UI_CreateWindow(L"", nullptr, {0, 0, 1920, 1080}, WS_POPUP | WS_VISIBLE, 0);
    }

    void Draw(drawbot::Drawbot* drawbot) const
    {
        UI_DispatchDrawFromRoot({0, 0, 0, 0}, drawbot, false);
    }
};

// A base class and not a member, because bases are built before members: the headless desktop is
// in place before Scene makes its manager and window.
struct Desk {
    Desk() { platform::UseHeadlessDesktop(); }
};

// The order of the members counts. GDI+ starts first, then the manager, then the window;
// destruction runs the other way, so the window goes while both are still there.
struct Scene : Desk {
    utility::StartupShutdownGdiPlus const gdiplus;
    Manager manager;
    Window window;
};

// The parent keeps a reference of its own, so callers may drop the result, as AddOthers does. The
// frame is x, y, width and height within the parent.
View Add(UI_Container& parent, RectT<float> const& frame)
{
    View view(new UI_SubView);
    view->UI_SetLocalRectF(frame);
    view->UI_Show(true);
    parent.ChildPushBack(view);
    return view;
}

// One view in the other, all of them under the point (50, 50); the innermost is the answer.
View Nest(UI_Container& parent, int depth)
{
    // The first view is made outside the loop, so a depth of 0 gives one view just as 1 does.
    // Depth 3 adds one here and two in the loop.
    View view = Add(parent, {0, 0, 1000, 1000});
    for (int i = 1; i < depth; ++i)
        view = Add(*view, {0, 0, 1000, 1000});
    return view;
}

// Lays out rows of 100 views, 10 apart and 9 wide. For i = 250 the column is 50 and the row 2, so
// the view is at x = 100 + 500 = 600, y = 20. As x starts at 100, none of them covers the point
// (50, 50).
void AddOthers(UI_Container& parent, int count)
{
    for (int i = 0; i < count; ++i)
        Add(parent,
            {static_cast<float>(100 + i % 100 * 10), static_cast<float>(i / 100 * 10), 9, 9});
}

void MoveThroughNestedNodes(benchmark::State& state)
{
    Scene scene;
    Nest(scene.window, static_cast<int>(state.range(0)));
    MouseEvent const move(PointerEvent::kActionMove, 0, 0, {50, 50}, Flags<unsigned char>(), {},
        {0, 0}, PointerEvent::kSubTypeMouse);
    for (auto _ : state)
        benchmark::DoNotOptimize(scene.window.UI_DispatchPointerEvent(move, true));
}
BENCHMARK(MoveThroughNestedNodes)->Arg(8)->Arg(32);

// range(0) is the number of levels and range(1) the number of other views on each. With 5 and 10
// the tree has 5 * 11 = 55 views, with 20 and 1000 it has 20,020.
void HitTest(benchmark::State& state)
{
    Scene scene;
    UI_SubView* view = nullptr;
    for (int i = 0; i < state.range(0); ++i) {
        // The first level hangs on the window, each further one on the view before. The cast gives
        // both branches the same type.
        UI_Container& parent = view ? static_cast<UI_Container&>(*view) : scene.window;
        // The raw pointer outlives the temporary View because the parent holds a reference.
        view = Add(parent, {0, 0, 1000, 1000}).get();
        AddOthers(parent, static_cast<int>(state.range(1)));
    }
    for (auto _ : state) {
        // The point is passed by address, so each round gets a fresh one and can't depend on the
        // round before.
        PointT<float> point(50, 50);
        benchmark::DoNotOptimize(scene.window.GetChildHit(true, false, &point));
    }
}
BENCHMARK(HitTest)->ArgsProduct({{5, 20}, {10, 1000}});

void InvalidateLeaf(benchmark::State& state)
{
    Scene scene;
    // Nest returns the innermost view, so the invalidation starts with range(0) - 1 views between
    // it and the window.
    View const leaf = Nest(scene.window, static_cast<int>(state.range(0)));
    for (auto _ : state) {
        scene.manager.IncrementDrawbotCacheSeed(); // a cache was drawn: all above may be stale
        leaf->UI_InvalidateAll();
    }
}
BENCHMARK(InvalidateLeaf)->Arg(5)->Arg(50);

// 10,000 views, of which the clip shows a hundredth or all.
void DrawManyNodes(benchmark::State& state)
{
    Scene scene;
    View const panel = Add(scene.window, {0, 0, 2000, 2000});
    AddOthers(*panel, 10000);
    HDC const dc = CreateCompatibleDC(nullptr);
    HBITMAP const bitmap = CreateCompatibleBitmap(dc, 1920, 1080);
    // Kept to be selected again at the end, as GDI doesn't delete a bitmap that is still selected
    // into a device context.
    HGDIOBJ const previous = SelectObject(dc, bitmap);
    // A height of 10 takes in y = 0 to 9, the first row of 100 views. 1080 takes in all 100 rows,
    // the last of which starts at y = 990.
    HRGN const clip = CreateRectRgn(0, 0, 1920, static_cast<int>(state.range(0)));
    {
        // The block ends the drawbot and the surface before the device context and the region they
        // were made from are deleted.
        auto* const supplier = scene.manager.GetOSDrawSupplier();
        boost::intrusive_ptr<drawbot::SurfaceInterface> const surface(
            supplier->NewWindowSurface(dc, clip, true));
        drawbot::Drawbot drawbot(supplier, surface.get());
        for (auto _ : state)
            scene.window.Draw(&drawbot);
    }
    SelectObject(dc, previous);
    DeleteObject(clip);
    DeleteObject(bitmap);
    DeleteDC(dc);
}
BENCHMARK(DrawManyNodes)->ArgName("visibleHeight")->Arg(10)->Arg(1080);

// Each level adds ten children bound to the right edge and goes on in the first of them, so a
// depth of 10 makes 100 views below root, and 40 makes 400.
void ResizeNestedPanels(benchmark::State& state)
{
    Scene scene;
    View const root = Add(scene.window, {0, 0, 500, 500});
    View panel = root;
    for (int i = 0; i < state.range(0); ++i) {
        panel->UI_SetLayoutsChildren(true);
        for (int child = 0; child < 10; ++child)
            Add(*panel, {0, 0, 500, 500})
                ->UI_SetLayoutBinding(Flags<unsigned char>(UI_SubView::kBindRightEdge));
        panel = boost::static_pointer_cast<UI_SubView>(panel->ChildGet(0));
    }
    float width = 500;
    for (auto _ : state) {
        // Switches between 501 and 500, so that no round sets the size that root already has.
        width = width == 500 ? 501 : 500;
        root->UI_SetLocalRectF({0, 0, width, 500});
    }
}
BENCHMARK(ResizeNestedPanels)->ArgName("depth")->Arg(10)->Arg(40);

void AttachAndRemove(benchmark::State& state)
{
    Scene scene;
    View const panel = Add(scene.window, {0, 0, 1000, 1000});
    std::vector<View> views(static_cast<std::size_t>(state.range(0)));
    // The vector holds the views throughout, so the rounds time attaching and removing and not the
    // making or destroying of views.
    for (View& view : views)
        view = new UI_SubView;
    for (auto _ : state) {
        for (View const& view : views)
            panel->ChildPushBack(view);
        for (auto view = views.rbegin(); view != views.rend(); ++view)
            panel->ChildRemove(*view);
    }
}
BENCHMARK(AttachAndRemove)->Arg(1000)->Arg(10000);

// As an assistive program reads a long list: each item and its place
void ListAccessibleChildren(benchmark::State& state)
{
    struct Item : UI_SubView {
        bool Acc_IsAccessible() const override { return true; }
    };
    Scene scene;
    View const panel = Add(scene.window, {0, 0, 1000, 1000});
    for (int i = 0; i < state.range(0); ++i)
        panel->ChildPushBack(new Item);
    for (auto _ : state) {
        accessibility::AccessibleObject* child = nullptr;
        ULong32 place = 0;
        // Ends when the window has no child at that index. Each child found is looked up again for
        // its place, so a search from the start in either call would make the whole walk
        // quadratic.
        for (ULong32 i = 0; scene.window.Acc_GetChildFromIndex(i, &child); ++i)
            scene.window.Acc_GetIndexOfChild(child, place);
    }
}
BENCHMARK(ListAccessibleChildren)->Arg(1000)->Arg(10000);

void InstallListeners(benchmark::State& state)
{
    Scene scene;
    auto const listener = boost::make_shared<boost::function<void()>>([] {});
    for (auto _ : state) {
        // A new view each round starts without listeners. Its destruction with all of them is
        // timed as well.
        View const view(new UI_SubView);
        for (int i = 0; i < state.range(0); ++i)
            view->UI_InstallSizeChangedNotifyFunction(listener);
    }
}
BENCHMARK(InstallListeners)->Arg(1000)->Arg(10000);

// As many labels with a letter for their field
void AddAndRemoveKeyboardFilters(benchmark::State& state)
{
    Scene scene;
    for (auto _ : state) {
        View const panel = Add(scene.window, {0, 0, 100, 100});
        // The manager gets raw pointers; the panel's references keep the views alive until
        // DeleteChildren.
        for (int i = 0; i < state.range(0); ++i)
            scene.manager.AddKeyboardEventFilterNode(Add(*panel, {0, 0, 10, 10}).get());
        panel->DeleteChildren();
        scene.window.ChildRemove(panel);
    }
}
BENCHMARK(AddAndRemoveKeyboardFilters)->Arg(1000)->Arg(10000);

void TabPastNodesWithoutFocus(benchmark::State& state)
{
    Scene scene;
    AddOthers(*Add(scene.window, {0, 0, 1000, 1000}), static_cast<int>(state.range(0)));
    for (auto _ : state)
        benchmark::DoNotOptimize(UI_AdvanceFocus(true, -1, &scene.window));
}
BENCHMARK(TabPastNodesWithoutFocus)->Arg(100)->Arg(10000);

// From the queue to a node 10 deep and back
void PostMoveToNestedNode(benchmark::State& state)
{
    Scene scene;
    Nest(scene.window, 10);
    for (auto _ : state) {
        // WM_MOUSEMOVE carries client coordinates, x in the low word and y in the high one. The
        // loop below empties the queue, so nothing is left over for the next round.
        PostMessageW(scene.window.GetPlatformWindow(), WM_MOUSEMOVE, 0, MAKELPARAM(50, 50));
        MSG message;
        while (PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE))
            DispatchMessageW(&message);
    }
}
BENCHMARK(PostMoveToNestedNode);

} // namespace
