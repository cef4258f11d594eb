#pragma once

#include "zylui/ui/OS_OpenGLViewBase.h"

namespace zylui::ui {

// Brings its own context for the view's window. Hosts derive from it and render in DrawOpenGL(). It
// lies in a page or panel as any node does, and has UI_GetLocalRect(false) for its size in pixels.
// Only windows are seen above it: what lies over a film, such as its bar, goes into an
// OS_ViewContainer that is placed behind it in the same parent, and paints its own background.
class ZYLUI_API OS_OpenGLView : public OS_OpenGLViewBase {
public:
    // OS_OpenGLViewBase
    void InitOpenGL() override;
    void EndOpenGL() override;
    void PreDrawOpenGL() const override;
    void PostDrawOpenGL() const override;

    // A context of the host's, which this view never deletes
    void SetContext(HDC deviceContext, HGLRC renderingContext);
    HDC GetHDC() const { return mDeviceContext; }
    HGLRC GetHGLRC() const { return mRenderingContext; }

protected:
    // UI_Node
    void UI_GetOSControlClipRects(ClipRects* rects) const override;

private:
    void ReleaseOwnContext_();

    HWND mNativeWindow = nullptr;
    HDC mDeviceContext = nullptr;
    HGLRC mRenderingContext = nullptr;
    bool mOwnsContext = false;
    mutable HDC mSavedDeviceContext = nullptr; // current before this view drew
    mutable HGLRC mSavedRenderingContext = nullptr;
};

} // namespace zylui::ui
