#include "zylui/platform/opengl/wgl.h"

#include "platform/base/parts.h"
#include "platform/gdi/drawing.h"
#include "platform/opengl/context.h"
#include "platform/user/window_internal.h"

namespace platform {
namespace {

constexpr char kPart[] = "libplatform_opengl.so";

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
    static PartFunction<decltype(HasOpenGl)> hasOpenGl{kPart, "HasOpenGl"};
    return FindWindowOf(dc) && hasOpenGl && hasOpenGl() ? 1 : 0;
}

BOOL SetPixelFormat(HDC dc, int format, PIXELFORMATDESCRIPTOR const*)
{
    return format == 1 && FindWindowOf(dc);
}

HGLRC wglCreateContext(HDC dc)
{
    static PartFunction<decltype(MakeOpenGlContext)> make{kPart, "MakeOpenGlContext"};
    std::shared_ptr<OpenGlContext> context(FindWindowOf(dc) && make ? make() : nullptr);
    return context ? MakeHandle<HGLRC>(std::move(context)) : nullptr;
}

BOOL wglDeleteContext(HGLRC context)
{
    if (!Find<OpenGlContext>(context))
        return FALSE;
    if (context == current.context)
        wglMakeCurrent(nullptr, nullptr);
    RemoveHandle(context);
    return TRUE;
}

BOOL wglMakeCurrent(HDC dc, HGLRC handle)
{
    auto const context = Find<OpenGlContext>(handle);
    auto const window = FindWindowOf(dc);
    if (context && window && context->MakeCurrent(GetSize(window->client))) {
        current = {dc, handle};
        return TRUE;
    }
    auto const former = Find<OpenGlContext>(current.context);
    if (auto const& left = former ? former : context)
        left->Leave();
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
    auto const context = Find<OpenGlContext>(current.context);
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
