/*
 * Provides an OpenGL context for a view and makes it current around each drawing. InitOpenGL
 * creates one unless the init function reports that it has done the work; SetContext takes handles
 * from outside instead. mOwnsContext tells which handles have to be released here. PreDrawOpenGL
 * and PostDrawOpenGL belong in pairs, since the first saves the context that the second restores.
 */
#include "zylui/ui/OS_OpenGLView.h"

#include "zylcore/system/System.h"

#include <GL/gl.h>

#include <utility>

namespace zylui::ui {
namespace {

// Few programs draw with OpenGL, and it takes long to load.
template <class Function> Function* FindOpenGLFunction(char const* name)
{
    static HMODULE const library = LoadLibraryW(L"opengl32.dll");
    return reinterpret_cast<Function*>(
        zylcore::utility::GetFunctionPointerFromModule(library, name));
}

} // namespace

void OS_OpenGLView::InitOpenGL()
{
    if (CallInitOpenGLFunction())
        return;
    mNativeWindow = GetPlatformWindow(false);
    if (!mNativeWindow)
        return;
    mDeviceContext = GetDC(mNativeWindow);

    PIXELFORMATDESCRIPTOR format = {};
    format.nSize = sizeof(format);
    format.nVersion = 1;
    format.dwFlags = PFD_DRAW_TO_WINDOW | PFD_SUPPORT_OPENGL | PFD_DOUBLEBUFFER;
    format.iPixelType = PFD_TYPE_RGBA;
    format.cColorBits = 24;
    format.cDepthBits = 16;
    format.iLayerType = PFD_MAIN_PLANE;
    // Has to come before wglCreateContext, which needs a device context with a pixel format.
    SetPixelFormat(mDeviceContext, ChoosePixelFormat(mDeviceContext, &format), &format);

    mRenderingContext = wglCreateContext(mDeviceContext);
    mOwnsContext = true;
}

void OS_OpenGLView::EndOpenGL()
{
    if (!CallEndOpenGLFunction())
        ReleaseOwnContext_();
}

void OS_OpenGLView::ReleaseOwnContext_()
{
    // Handles from SetContext belong to the caller and are not deleted. A second call also ends
    // here.
    if (!mOwnsContext)
        return;
    wglDeleteContext(mRenderingContext);
    ReleaseDC(mNativeWindow, mDeviceContext);
    mNativeWindow = nullptr;
    mDeviceContext = nullptr;
    mRenderingContext = nullptr;
    mOwnsContext = false;
}

void OS_OpenGLView::SetContext(HDC deviceContext, HGLRC renderingContext)
{
    // Comes first, as the assignments below would overwrite the only handles to the view's own
    // context. Afterwards mOwnsContext is false, so the new handles stay the caller's.
    ReleaseOwnContext_();
    mDeviceContext = deviceContext;
    mRenderingContext = renderingContext;
}

void OS_OpenGLView::PreDrawOpenGL() const
{
    if (!mDeviceContext)
        return;
    // Saved before the switch, for PostDrawOpenGL. Both are null if no context was current.
    mSavedDeviceContext = wglGetCurrentDC();
    mSavedRenderingContext = wglGetCurrentContext();
    wglMakeCurrent(mDeviceContext, mRenderingContext);
    if (!wglGetCurrentContext())
        return; // there may be no OpenGL here at all
    // Looked up once, and only after a context has become current.
    static auto* const setClearColor = FindOpenGLFunction<decltype(glClearColor)>("glClearColor");
    static auto* const clear = FindOpenGLFunction<decltype(glClear)>("glClear");
    setClearColor(0, 0, 0, 0);
    clear(GL_COLOR_BUFFER_BIT);
}

void OS_OpenGLView::PostDrawOpenGL() const
{
    // The finished frame is shown before the context changes back. Without a device context there
    // is nothing to show, and a switch is needed only if a context was saved.
    if (mDeviceContext)
        SwapBuffers(mDeviceContext);
    else if (!mSavedRenderingContext)
        return;
    // Also when the view lost its own context while it drew, since it was removed.
    wglMakeCurrent(std::exchange(mSavedDeviceContext, nullptr),
        std::exchange(mSavedRenderingContext, nullptr));
}

void OS_OpenGLView::UI_GetOSControlClipRects(ClipRects* rects) const
{
    UI_GetEntireOSControlClipRect(*rects);
}

} // namespace zylui::ui
