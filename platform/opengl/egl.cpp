#include "platform/opengl/context.h"

#define EGL_NO_X11
#include <EGL/egl.h>
#include <EGL/eglext.h>
#define GL_GLEXT_PROTOTYPES
#include <GL/gl.h>
#include <GL/glx.h>

#include <algorithm>
#include <optional>
#include <utility>

namespace platform {
namespace {

// The part of EGL that needs no window system
struct Driver {
    EGLDisplay display =
        eglGetPlatformDisplay(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
    EGLConfig config = nullptr; // null: no OpenGL here

    Driver()
    {
        constexpr EGLint kWished[] = {EGL_SURFACE_TYPE, EGL_PBUFFER_BIT, EGL_RENDERABLE_TYPE,
            EGL_OPENGL_BIT, EGL_RED_SIZE, 8, EGL_GREEN_SIZE, 8, EGL_BLUE_SIZE, 8, EGL_ALPHA_SIZE, 8,
            EGL_DEPTH_SIZE, 16, EGL_NONE};
        EGLint found = 0;
        if (eglInitialize(display, nullptr, nullptr))
            eglChooseConfig(display, kWished, &config, 1, &found);
    }
};

Driver const& GetDriver()
{
    static Driver const driver;
    return driver;
}

// What a host draws with without this layer. A thread has one current context, whoever made it.
struct ForeignContext {
    EGLenum interface = eglQueryAPI();
    EGLContext egl = eglGetCurrentContext();
    EGLDisplay eglDisplay = eglGetCurrentDisplay();
    EGLSurface eglDrawn = eglGetCurrentSurface(EGL_DRAW);
    EGLSurface eglRead = eglGetCurrentSurface(EGL_READ);
    GLXContext glx = glXGetCurrentContext();
    Display* glxDisplay = glXGetCurrentDisplay();
    GLXDrawable glxDrawn = glXGetCurrentDrawable();
    GLXDrawable glxRead = glXGetCurrentReadDrawable();

    void Interrupt() const
    {
        if (glx) // EGL does it only to its own
            glXMakeCurrent(glxDisplay, None, nullptr);
    }
    void GoOn() const
    {
        eglBindAPI(interface);
        if (egl)
            eglMakeCurrent(eglDisplay, eglDrawn, eglRead, egl);
        if (glx)
            glXMakeContextCurrent(glxDisplay, glxDrawn, glxRead, glx);
    }
};
thread_local std::optional<ForeignContext> interrupted; // while one of this layer is current

class EglContext : public OpenGlContext {
public:
    explicit EglContext(EGLContext context)
        : mContext(context)
    {
    }
    ~EglContext() override
    {
        DestroyBuffer();
        eglDestroyContext(GetDriver().display, mContext);
    }

    bool MakeCurrent(SIZE size) override
    {
        auto const& driver = GetDriver();
        if (!interrupted)
            interrupted.emplace().Interrupt();
        EGLSurface outgrown = nullptr;
        if (!mBuffer || !AreSame(size, mSize)) {
            EGLint const description[] = {
                EGL_WIDTH, std::max(size.cx, 1), EGL_HEIGHT, std::max(size.cy, 1), EGL_NONE};
            outgrown = std::exchange(
                mBuffer, eglCreatePbufferSurface(driver.display, driver.config, description));
            mSize = size;
        }
        // Of which interface EGL speaks is a matter of each thread.
        eglBindAPI(EGL_OPENGL_API);
        bool const isCurrent = eglMakeCurrent(driver.display, mBuffer, mBuffer, mContext);
        // Only now: Mesa never frees what is destroyed while no context is current.
        if (outgrown)
            eglDestroySurface(driver.display, outgrown);
        return isCurrent;
    }

    void Leave() override
    {
        eglMakeCurrent(GetDriver().display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
        if (interrupted)
            interrupted->GoOn();
        interrupted.reset();
    }

    Pixels Read() const override
    {
        Pixels upsideDown(cairo_image_surface_create(CAIRO_FORMAT_RGB24, mSize.cx, mSize.cy));

        // The host may have left anything bound or set.
        GLint bound = 0;
        glGetIntegerv(GL_READ_FRAMEBUFFER_BINDING, &bound);
        glBindFramebuffer(GL_READ_FRAMEBUFFER, 0);
        glPushClientAttrib(GL_CLIENT_PIXEL_STORE_BIT);
        glBindBuffer(GL_PIXEL_PACK_BUFFER, 0);
        glPixelStorei(GL_PACK_ALIGNMENT, 4);
        for (GLenum const setting :
            {GL_PACK_ROW_LENGTH, GL_PACK_SKIP_ROWS, GL_PACK_SKIP_PIXELS, GL_PACK_SWAP_BYTES})
            glPixelStorei(setting, 0);
        glReadPixels(0, 0, mSize.cx, mSize.cy, GL_BGRA, GL_UNSIGNED_INT_8_8_8_8_REV,
            cairo_image_surface_get_data(upsideDown.get()));
        glPopClientAttrib();
        glBindFramebuffer(GL_READ_FRAMEBUFFER, GLuint(bound));
        cairo_surface_mark_dirty(upsideDown.get());
        return upsideDown;
    }

private:
    void DestroyBuffer()
    {
        if (mBuffer)
            eglDestroySurface(GetDriver().display, mBuffer);
        mBuffer = nullptr;
    }

    EGLContext mContext;
    EGLSurface mBuffer = nullptr;
    SIZE mSize = {};
};

} // namespace

bool HasOpenGl()
{
    return GetDriver().config != nullptr;
}

OpenGlContext* MakeOpenGlContext()
{
    if (!HasOpenGl())
        return nullptr;
    auto const& driver = GetDriver();
    auto const before = eglQueryAPI();
    eglBindAPI(EGL_OPENGL_API);
    auto const context = eglCreateContext(driver.display, driver.config, EGL_NO_CONTEXT, nullptr);
    eglBindAPI(before);
    return context ? new EglContext(context) : nullptr;
}

} // namespace platform
