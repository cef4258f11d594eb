#include "platform/opengl/wgl.h"

#include "platform/gdi/drawing.h"
#include "platform/user/window_internal.h"

#define EGL_NO_X11
#include <EGL/egl.h>
#include <EGL/eglext.h>
#include <GL/gl.h>

#include <algorithm>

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

// The record behind an HGLRC
class Context : public HandleObject {
public:
    explicit Context(EGLContext context)
        : mContext(context)
    {
    }
    ~Context() override
    {
        DestroyBuffer();
        eglDestroyContext(GetDriver().display, mContext);
    }

    // With a buffer of that size
    bool MakeCurrent(SIZE size)
    {
        auto const& driver = GetDriver();
        if (!mBuffer || size.cx != mSize.cx || size.cy != mSize.cy) {
            DestroyBuffer();
            EGLint const description[] = {
                EGL_WIDTH, std::max(size.cx, 1), EGL_HEIGHT, std::max(size.cy, 1), EGL_NONE};
            mBuffer = eglCreatePbufferSurface(driver.display, driver.config, description);
            mSize = size;
        }
        // Which of its interfaces EGL speaks of is a matter of each thread.
        eglBindAPI(EGL_OPENGL_API);
        return eglMakeCurrent(driver.display, mBuffer, mBuffer, mContext);
    }

    // What the buffer holds. This context is the current one.
    Pixels Read() const
    {
        Pixels upsideDown(cairo_image_surface_create(CAIRO_FORMAT_RGB24, mSize.cx, mSize.cy));
        glPushClientAttrib(GL_CLIENT_PIXEL_STORE_BIT);
        glPixelStorei(GL_PACK_ALIGNMENT, 4);
        glPixelStorei(GL_PACK_ROW_LENGTH, 0);
        glReadPixels(0, 0, mSize.cx, mSize.cy, GL_BGRA, GL_UNSIGNED_INT_8_8_8_8_REV,
            cairo_image_surface_get_data(upsideDown.get()));
        glPopClientAttrib();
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

struct Current {
    HDC dc = nullptr;
    HGLRC context = nullptr;
};
thread_local Current current;

std::shared_ptr<Window> FindWindowOf(HDC handle)
{
    auto const dc = Find<DeviceContext>(handle);
    return dc ? FindWindow(dc->window) : nullptr;
}

} // namespace
} // namespace platform

using namespace platform;

int ChoosePixelFormat(HDC dc, PIXELFORMATDESCRIPTOR const*)
{
    return FindWindowOf(dc) && GetDriver().config ? 1 : 0;
}

BOOL SetPixelFormat(HDC dc, int format, PIXELFORMATDESCRIPTOR const*)
{
    return format == 1 && FindWindowOf(dc);
}

HGLRC wglCreateContext(HDC dc)
{
    auto const& driver = GetDriver();
    if (!FindWindowOf(dc) || !driver.config)
        return nullptr;
    eglBindAPI(EGL_OPENGL_API);
    auto const context = eglCreateContext(driver.display, driver.config, EGL_NO_CONTEXT, nullptr);
    return context ? MakeHandle<HGLRC>(std::make_shared<Context>(context)) : nullptr;
}

BOOL wglDeleteContext(HGLRC context)
{
    if (!Find<Context>(context))
        return FALSE;
    if (context == current.context)
        wglMakeCurrent(nullptr, nullptr);
    RemoveHandle(context);
    return TRUE;
}

BOOL wglMakeCurrent(HDC dc, HGLRC handle)
{
    auto const context = Find<Context>(handle);
    auto const window = FindWindowOf(dc);
    if (context && window && context->MakeCurrent(GetSize(window->client))) {
        current = {dc, handle};
        return TRUE;
    }
    if (current.context)
        eglMakeCurrent(GetDriver().display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
    current = {};
    return !handle;
}

HDC wglGetCurrentDC()
{
    return current.dc;
}

HGLRC wglGetCurrentContext()
{
    return current.context;
}

BOOL SwapBuffers(HDC dc)
{
    auto const context = Find<Context>(current.context);
    auto const window = FindWindowOf(dc);
    if (!context || !window || dc != current.dc)
        return FALSE;

    // The window may have moved since it lent the DC.
    HDC const target = GetDC(window->handle);
    auto const upsideDown = context->Read();
    auto const cairo = OpenCairo(target);
    cairo_scale(cairo.get(), 1, -1);
    cairo_set_source_surface(
        cairo.get(), upsideDown.get(), 0, -cairo_image_surface_get_height(upsideDown.get()));
    cairo_paint(cairo.get());
    ReleaseDC(window->handle, target);
    return TRUE;
}
