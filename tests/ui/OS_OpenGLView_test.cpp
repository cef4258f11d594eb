/*
 * Puts native OpenGL views into windows on a test desktop and judges them by what comes out:
 * pixels in a screenshot, the number of drawings, and the context that is current afterwards. One
 * fixture nests a film in a part of a page to check scaling, clipping and visibility. The other
 * puts views straight into a window to check the picture, the handling of contexts and the use of
 * memory. Changes take effect on screen through desk.Run(), so the tests call it before they look.
 */
#include "support/NodeTest.h"
#include "zylui/ui/OS_OpenGLView.h"
#include "zylui/ui/OS_TopLevelViewContainer.h"

#define GL_GLEXT_PROTOTYPES
#include <GL/gl.h>

#include <unistd.h>

#include <fstream>
#include <functional>
#include <stdexcept>

namespace zylui::ui {

namespace {

// Paints its lower left quarter, as OpenGL counts, in one colour.
class QuarterView : public OS_OpenGLView {
public:
    // glClear obeys the scissor box, so only that quarter gets the colour. OpenGL counts from the
    // bottom: a view of 100 by 80 at (50, 40) turns orange from x 50 to 99 and y 80 to 119 of a
    // screenshot, whose rows count from the top.
    void DrawOpenGL() const override
    {
        ++drawn;
        RectT<Long32> const rect = UI_GetLocalRect(false);
        glEnable(GL_SCISSOR_TEST);
        glScissor(0, 0, rect.Width() / 2, rect.Height() / 2);
        glClearColor(1, 0.5F, 0, 1);
        glClear(GL_COLOR_BUFFER_BIT);
        glDisable(GL_SCISSOR_TEST);
        // The hook comes last, when the picture is complete and counted, so a test can throw,
        // rebind buffers or remove the view here and still know what was drawn.
        if (whileDrawing)
            whileDrawing();
    }

    mutable int drawn = 0;
    std::function<void()> whileDrawing;
};

class OpenGLViewTest : public NodeTest {
protected:
    OpenGLViewTest() { window.UI_Show(true); }

    std::uint32_t GetPixel(int x, int y)
    {
        // The mask drops the top byte, leaving red, green and blue to compare.
        return desk.GetScreenshot(window.GetPlatformWindow()).At(x, y) & 0xFFFFFF;
    }

    TestWindow window;
};

// What glClearColor(1, 0.5F, 0, 1) leaves in eight bits a channel: 0.5 * 255 is 127.5, rounded up
// to 0x80.
constexpr std::uint32_t kOrange = 0xFF8000;

// Clears without a scissor box, so each visible pixel of it is orange and the bounds of the orange
// are the bounds of what is seen.
class OrangeFilm : public OS_OpenGLView {
public:
    void DrawOpenGL() const override
    {
        ++drawn;
        glClearColor(1, 0.5F, 0, 1);
        glClear(GL_COLOR_BUFFER_BIT);
    }
    mutable int drawn = 0;
};

// At (10, 10) in a part, at (4, 6), of a page, at (60, 50), of a window that paints its ground
class FilmInAPageTest : public NodeTest {
protected:
    using Rect = RectT<Long32>;

    struct Host : OS_TopLevelViewContainer {
        Host()
            : OS_TopLevelViewContainer(/*doubleBuffered=*/false)
        {
        }
        void UI_Draw(drawbot::Drawbot* drawbot) const override
        {
            // A blue ground, which GetSeen() cannot take for the film.
            UI_DispatchDrawFromRoot({0, 0, 1, 1}, drawbot, false);
        }
    };

    FilmInAPageTest()
    {
        window->UI_SetLocalRect({100, 100, 500, 400});
        window->UI_Show(true);
    }

    // Where people see the film, in the window
    Rect GetSeen()
    {
        desk.Run();
        auto const shot = desk.GetScreenshot(window->GetPlatformWindow());
        // Starts empty, and Union has to ignore an empty rectangle: if (0, 0) counted as a point,
        // a film at (74, 66) would seem to begin in the window's corner.
        Rect seen(0, 0, 0, 0);
        for (int y = 0; y < 400; ++y) {
            for (int x = 0; x < 500; ++x) {
                if ((shot.At(x, y) & 0xFFFFFF) == kOrange)
                    seen.Union({x, y, 1, 1});
            }
        }
        return seen;
    }
    bool IsPainted() // like the next picture of a film
    {
        // Works off what is still pending before the count is reset, so that only the invalidation
        // below can raise it.
        desk.Run();
        film->drawn = 0;
        film->UI_InvalidateAll();
        desk.Run();
        return film->drawn > 0;
    }

    // The order of these members matters: each node is added to the one declared before it, and
    // the constructor's body then places and shows the finished tree. The film's origin in the
    // window is the sum of the offsets, 60 + 4 + 10 = 74 and 50 + 6 + 10 = 66.
    boost::intrusive_ptr<Host> const window{new Host};
    boost::intrusive_ptr<UI_SubView> const page = Add(*window, {60, 50, 200, 100});
    boost::intrusive_ptr<UI_SubView> const part = Add(*page, {4, 6, 150, 80});
    boost::intrusive_ptr<OrangeFilm> const film = Add<OrangeFilm>(*part, {10, 10, 80, 40});
};

} // namespace

TEST_F(FilmInAPageTest, LiesWhereItsFrameSaysAtEachScale)
{
    // The last case repeats the first, so what was rounded at 1.25 must not stick when the scale
    // goes back.
    struct {
        float scale;
        Rect seen;
    } const cases[] = {
        {1, {74, 66, 80, 40}},
        {1.25f, {93, 83, 100, 50}}, // from 92.5 and 82.5
        {2, {148, 132, 160, 80}},
        {1, {74, 66, 80, 40}},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.scale);
        manager.SetScaleMatrix({{0, 0}, {c.scale, c.scale}});
        EXPECT_EQ(GetSeen(), c.seen);
        // With true the rectangle comes in units before scaling, which no scale may change; with
        // false, below, it comes in pixels.
        EXPECT_EQ(film->UI_GetLocalRectF(true), RectT<float>(10, 10, 80, 40));

        // What people do there is told in the pixels in which it paints.
        EXPECT_EQ(film->UI_GetLocalRect(false).GetSize(), c.seen.GetSize());
        EXPECT_EQ(film->UI_LocalToGlobal(PointT<Long32>(0, 0)),
            c.seen.GetOrigin() + window->UI_GetGlobalStructureRect().GetOrigin());
    }
}

TEST_F(FilmInAPageTest, MovesWithItsPageAndEndsWhereThatDoes)
{
    // Sums along x for a part at -54: the film runs from 60 - 54 + 10 = 16 to 96, and the page
    // begins at 60, which leaves 36. At y 70 it starts at 130 and the page ends at 150, which
    // leaves 20. A part of 50 by 30 cuts it to 40 by 20 itself.
    struct {
        RectT<float> part;
        Rect seen;
    } const cases[] = {
        {{14, 6, 150, 80}, {84, 66, 80, 40}},
        {{-54, 6, 150, 80}, {60, 66, 36, 40}},
        {{-54, 70, 150, 80}, {60, 130, 36, 20}},
        {{4, 6, 50, 30}, {74, 66, 40, 20}},
        {{-154, 6, 150, 80}, {0, 0, 0, 0}},
        {{4, 6, 150, 80}, {74, 66, 80, 40}},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.part.Left());
        part->UI_SetLocalRectF(c.part);
        EXPECT_EQ(GetSeen(), c.seen);
        // A film that is clipped away entirely must not be asked to draw, even when it is
        // invalidated.
        EXPECT_EQ(IsPainted(), !c.seen.IsEmpty());
    }

    part->UI_SetLocalRectF({-54, 6, 150, 80});
    // Asks the system which window is hit, so the native window itself has to be clipped and not
    // just its picture. The window lies at (100, 100), so the film is seen from x 160 on;
    // unclipped it would begin at 116 and also catch the point at 155.
    auto const findAt = [](POINT screen) { return WindowFromPoint(screen); };
    EXPECT_EQ(findAt({165, 170}), film->GetPlatformWindow());
    EXPECT_EQ(findAt({155, 170}), window->GetPlatformWindow());
}

TEST_F(FilmInAPageTest, ShowsWithItsPage)
{
    Rect const nowhere(0, 0, 0, 0);

    page->UI_Show(false);
    EXPECT_EQ(GetSeen(), nowhere);
    EXPECT_FALSE(IsPainted());
    EXPECT_TRUE(film->UI_IsShown()) << "by itself, like any node in a hidden page";
    page->UI_Show(true);
    EXPECT_EQ(GetSeen(), Rect(74, 66, 80, 40));

    // The film stays in its part and leaves together with the page, so it has to notice the
    // removal of a node two levels above it.
    window->ChildRemove(page);
    EXPECT_EQ(GetSeen(), nowhere);
    EXPECT_FALSE(IsWindowVisible(film->GetPlatformWindow()));

    // A page that is made before it comes into a window, and gets its size last
    boost::intrusive_ptr<UI_SubView> const other(new UI_SubView);
    other->UI_Show(true);
    part->ChildRemove(film);
    EXPECT_EQ(film->UI_GetLocalRectF(true), RectT<float>(10, 10, 80, 40));
    other->ChildPushBack(film);
    window->ChildPushBack(other);
    EXPECT_EQ(GetSeen(), nowhere);
    // Until now the page had no area and clipped everything. The film now lies at (110, 210), and
    // the page's right edge at 150 cuts its width from 80 to 40.
    other->UI_SetLocalRectF({100, 200, 50, 100});
    EXPECT_EQ(GetSeen(), Rect(110, 210, 40, 40));

    other->ChildRemove(film);
    window->ChildPushBack(film);
    EXPECT_EQ(GetSeen(), Rect(10, 10, 80, 40));
}

TEST_F(OpenGLViewTest, ShowsWhatTheHostRenders)
{
    auto const view = Add<QuarterView>(window, {50, 40, 100, 80});
    desk.Run();
    EXPECT_EQ(GetPixel(60, 110), kOrange);
    EXPECT_EQ(GetPixel(60, 50), 0u);
    EXPECT_EQ(GetPixel(140, 110), 0u);
    // Drawing must not leave the view's context current on the thread.
    EXPECT_EQ(wglGetCurrentContext(), nullptr);

    // The buffer follows the view.
    view->UI_SetLocalRectF({50, 40, 200, 160});
    desk.Run();
    // The quarter's corner has moved to (150, 120), and the three points lie just around it, so a
    // buffer of the old size would show.
    EXPECT_EQ(GetPixel(145, 125), kOrange);
    EXPECT_EQ(GetPixel(145, 115), 0u);
    EXPECT_EQ(GetPixel(155, 195), 0u);
}

// As hosts do that render elsewhere or read frames back.
TEST_F(OpenGLViewTest, ShowsItsOwnPictureWhateverBuffersTheHostLeavesBound)
{
    auto const view = Add<QuarterView>(window, {50, 40, 100, 80});
    // Each of these states would misdirect a later glReadPixels: to read from the new, empty
    // framebuffer, to write into the buffer object instead of memory, or to start 30 rows further
    // on.
    view->whileDrawing = [] {
        GLuint buffer = 0;
        glGenFramebuffers(1, &buffer);
        glBindFramebuffer(GL_FRAMEBUFFER, buffer);
        glGenBuffers(1, &buffer);
        glBindBuffer(GL_PIXEL_PACK_BUFFER, buffer);
        glPixelStorei(GL_PACK_SKIP_ROWS, 30);
    };
    desk.Run();
    EXPECT_EQ(GetPixel(60, 110), kOrange);
}

TEST_F(OpenGLViewTest, GivesTheContextBackWhenRenderingFails)
{
    auto const view = Add<QuarterView>(window, {0, 0, 100, 80});
    view->whileDrawing = [] { throw std::runtime_error("cannot render"); };
    // The exception must not get out of here, and the failed drawing is not tried again.
    desk.Run();
    EXPECT_EQ(view->drawn, 1);
    EXPECT_EQ(wglGetCurrentContext(), nullptr);
}

TEST_F(OpenGLViewTest, GivesTheHostsContextBackWhenItIsRemovedMeanwhile)
{
    auto const host = Add<QuarterView>(window, {200, 0, 100, 80});
    desk.Run();
    auto const view = Add<QuarterView>(window, {0, 0, 100, 80});
    // The local pointer keeps the view alive while its own drawing takes it out of the window.
    view->whileDrawing = [&] { window.ChildRemove(view); };
    // Plays a host that has its own context current when the view is drawn, and expects to find it
    // again.
    wglMakeCurrent(host->GetHDC(), host->GetHGLRC());
    desk.Run();
    EXPECT_FALSE(view->UI_IsChildOf(window));
    EXPECT_EQ(wglGetCurrentContext(), host->GetHGLRC());
    // The current context belongs to the thread and would otherwise still be there for the next
    // test.
    wglMakeCurrent(nullptr, nullptr);
}

TEST_F(OpenGLViewTest, ItsWindowPaintsAroundIt)
{
    struct RedWindow : TestWindow {
        bool UI_SupportsDrawbot() const override { return true; }
        void UI_Draw(drawbot::Drawbot* drawbot) const override
        {
            UI_DispatchDrawFromRoot({1, 0, 0, 1}, drawbot, false);
        }
    };
    RedWindow red;
    red.UI_Show(true);
    auto const view = Add<QuarterView>(red, {50, 40, 100, 80});
    desk.Run();
    red.UI_InvalidateAll();
    PAINTSTRUCT paint;
    BeginPaint(view->GetPlatformWindow(), &paint); // leaves the work to the window around it
    EndPaint(view->GetPlatformWindow(), &paint);
    auto const shot = desk.GetScreenshot(red.GetPlatformWindow());
    // Only desk.Run() has drawn it; the BeginPaint above must not count as another picture.
    EXPECT_EQ(view->drawn, 1);
    EXPECT_EQ(shot.At(60, 110) & 0xFFFFFF, kOrange);
    EXPECT_EQ(shot.At(45, 110) & 0xFFFFFF, 0xFF0000u);
}

TEST_F(OpenGLViewTest, MakesItsContextAnewInEachParent)
{
    auto const view = Add<QuarterView>(window, {0, 0, 100, 80});
    HGLRC const first = view->GetHGLRC();
    ASSERT_TRUE(first);
    window.ChildRemove(view);
    EXPECT_EQ(view->GetHGLRC(), nullptr);
    // Deleting fails for a handle that is no longer valid, which proves that the removal deleted
    // the context.
    EXPECT_FALSE(wglDeleteContext(first)) << "it is gone";
    window.ChildPushBack(view);
    EXPECT_TRUE(view->GetHGLRC());
}

TEST_F(OpenGLViewTest, LeavesAContextOfTheHostAlone)
{
    auto const lender = Add<QuarterView>(window, {0, 0, 10, 10});
    boost::intrusive_ptr<QuarterView> const view(new QuarterView);
    // Has to be set before the view enters the window, since that is when it is called. The view
    // then uses a borrowed context and may not delete it on removal, which the wglMakeCurrent
    // below would reveal.
    view->SetInitOpenGLFunction([&] {
        view->SetContext(lender->GetHDC(), lender->GetHGLRC());
        return true;
    });
    window.ChildPushBack(view);
    EXPECT_EQ(view->GetHGLRC(), lender->GetHGLRC());
    window.ChildRemove(view);
    EXPECT_TRUE(wglMakeCurrent(lender->GetHDC(), lender->GetHGLRC()));
    wglMakeCurrent(nullptr, nullptr);
}

// As the two monitors of an editor do, each with another size
TEST_F(OpenGLViewTest, TwoViewsOfOneContextTakeNoMoreMemoryWithEachPicture)
{
    constexpr int kPictures = 100;
    // At four bytes a pixel, one picture of both views takes (800 * 600 + 1000 * 800) * 4 = 5.12
    // million bytes. Keeping one buffer of each per round would add some 488 megabytes in 100
    // rounds.
    constexpr long kMostMegabytes = 400; // of 800, and more than the sanitizers hold back

    auto const getMegabytes = [] {
        long all = 0, resident = 0;
        // The second number in statm counts resident pages: 25600 pages of 4096 bytes make 100
        // megabytes.
        std::ifstream("/proc/self/statm") >> all >> resident;
        return resident * sysconf(_SC_PAGESIZE) >> 20;
    };
    window.UI_SetGlobalStructureRect({0, 0, 1900, 1000});
    auto const source = Add<QuarterView>(window, {0, 0, 800, 600});
    auto const film = Add<QuarterView>(window, {810, 0, 1000, 800});
    HDC const filmsWindow = GetDC(film->GetPlatformWindow());
    film->SetContext(filmsWindow, source->GetHGLRC());
    // The first pictures come before the measurement, so what is allocated just once does not
    // count.
    desk.Run();
    long const before = getMegabytes();
    for (int i = 0; i < kPictures; ++i) {
        source->UI_InvalidateAll();
        film->UI_InvalidateAll();
        desk.Run();
    }
    EXPECT_LT(getMegabytes() - before, kMostMegabytes);
    ReleaseDC(film->GetPlatformWindow(), filmsWindow);
}

TEST_F(OpenGLViewTest, DrawsAgainForANewMatrixOnly)
{
    auto const view = Add<QuarterView>(window, {0, 0, 100, 80});
    desk.Run();
    MatrixT<float> matrix(true);
    matrix.Translate(3, 4);
    // The same matrix is set twice: the first time it is new and costs one drawing, the second
    // time it changes nothing.
    for (int const expected : {1, 0}) {
        view->drawn = 0;
        view->SetViewMatrix(matrix);
        desk.Run();
        EXPECT_EQ(view->drawn, expected);
    }
}

} // namespace zylui::ui
