/*
 * Checks that showing a view of the library that draws with OpenGL leaves the host's own context
 * current. Each test makes a context and makes it current, by EGL or by GLX, then has ShowFilm add
 * the view to the window and wait until it is drawn, and compares what is current afterwards. The
 * order matters, as what is current belongs to the calling thread, and the checks ask about just
 * that state.
 */
#include "RealControlTest.h"
#include "zylui/ui/OS_OpenGLView.h"

#define EGL_NO_X11
#include <EGL/egl.h>
#include <EGL/eglext.h>
#include <GL/glx.h>
#include <dlfcn.h>

namespace {

class Film : public zylui::ui::OS_OpenGLView {
public:
    void DrawOpenGL() const override { isCurrent = wglGetCurrentContext() != nullptr; }

    // Empty until the first drawing, which ShowFilm waits for; mutable because DrawOpenGL is
    // const.
    mutable std::optional<bool> isCurrent; // when it was drawn last
};

// A host that also draws without the library, and takes for granted that its context stays current
class OwnOpenGLTest : public RealControlTest {
protected:
    OwnOpenGLTest()
    {
        // The check for leaks must know whose memory it finds, after the host has ended OpenGL.
        for (char const* const driver : {"libEGL_mesa.so.0", "libGLX_mesa.so.0"})
            dlopen(driver, RTLD_LAZY | RTLD_NODELETE);
    }

    void ShowFilm()
    {
        boost::intrusive_ptr<Film> const film(new Film);
        film->UI_SetLocalRectF({0, 0, 100, 80});
        film->UI_Show(true);
        window.ChildPushBack(film);
        EXPECT_TRUE(Await([&] { return film->isCurrent.has_value(); }));
        EXPECT_TRUE(*film->isCurrent);
    }
};

TEST_F(OwnOpenGLTest, GoesOnByEgl)
{
    auto* const display =
        eglGetPlatformDisplay(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
    eglInitialize(display, nullptr, nullptr);
    // The surfaceless platform has no windows, so the config has to allow pbuffers.
    EGLint const wished[] = {EGL_SURFACE_TYPE, EGL_PBUFFER_BIT, EGL_NONE};
    EGLConfig config = nullptr;
    EGLint found = 0;
    ASSERT_TRUE(eglChooseConfig(display, wished, &config, 1, &found));
    // A context is created for the API bound at that time, so this comes before eglCreateContext.
    eglBindAPI(EGL_OPENGL_ES_API);
    auto* const buffer = eglCreatePbufferSurface(display, config, nullptr);
    EGLint const version[] = {EGL_CONTEXT_CLIENT_VERSION, 2, EGL_NONE}; // newer drivers lack 1
    auto* const context = eglCreateContext(display, config, EGL_NO_CONTEXT, version);
    ASSERT_TRUE(eglMakeCurrent(display, buffer, buffer, context));
    ShowFilm();
    EXPECT_EQ(eglQueryAPI(), EGLenum{EGL_OPENGL_ES_API});
    EXPECT_EQ(eglGetCurrentContext(), context);
    EXPECT_EQ(eglGetCurrentSurface(EGL_DRAW), buffer);
    eglMakeCurrent(display, nullptr, nullptr, nullptr);
    eglDestroyContext(display, context);
    eglDestroySurface(display, buffer);
}

TEST_F(OwnOpenGLTest, GoesOnByGlx)
{
    auto* const display = XOpenDisplay(nullptr);
    int wished[] = {GLX_RGBA, None};
    auto* const visual = glXChooseVisual(display, DefaultScreen(display), wished);
    ASSERT_TRUE(visual);
    XSetWindowAttributes look = {};
    auto const root = DefaultRootWindow(display);
    // A window whose visual may differ from its parent's needs a colormap and a border pixel of
    // its own, else X answers BadMatch.
    look.colormap = XCreateColormap(display, root, visual->visual, AllocNone);
    auto const drawn = XCreateWindow(display, root, 0, 0, 10, 10, 0, visual->depth, InputOutput,
        visual->visual, CWColormap | CWBorderPixel, &look);
    auto* const context = glXCreateContext(display, visual, nullptr, True);
    ASSERT_TRUE(glXMakeCurrent(display, drawn, context));
    ShowFilm();
    EXPECT_EQ(glXGetCurrentContext(), context);
    EXPECT_EQ(glXGetCurrentDrawable(), drawn);
    glXMakeCurrent(display, None, nullptr);
    glXDestroyContext(display, context);
    XFree(visual);
    // Closing the connection also frees the window and the colormap.
    XCloseDisplay(display);
}

} // namespace
