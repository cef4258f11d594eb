#pragma once

#include "zylui/ui/OS_ViewContainer.h"

namespace zylui::ui {

// A view that a host fills with OpenGL instead of drawing nodes.
class ZYLUI_API OS_OpenGLViewBase : public OS_ViewContainer {
public:
    OS_OpenGLViewBase();

    // UI_Node
    void UI_SetParent(UI_Container* parent) override; // makes the context anew
    void UI_Draw(drawbot::Drawbot* drawbot) const override;

    virtual void InitOpenGL() = 0;
    virtual void EndOpenGL() = 0;
    virtual void PreDrawOpenGL() const = 0;
    virtual void DrawOpenGL() const = 0;
    virtual void PostDrawOpenGL() const = 0;
    virtual void EnableHiDPIBackBuffer() { }

    // Hooks that make and end the context themselves when they answer true
    void SetInitOpenGLFunction(boost::function<bool()> function) { mInitFunction = function; }
    void SetEndOpenGLFunction(boost::function<bool()> function) { mEndFunction = function; }
    bool CallInitOpenGLFunction() const { return CallFunction(mInitFunction); }
    bool CallEndOpenGLFunction() const { return CallFunction(mEndFunction); }

    MatrixT<float> const& GetViewMatrix() const { return mViewMatrix; }
    void SetViewMatrix(MatrixT<float> const& matrix);
    PointT<float> GetLastDrawnTransformToScreenScale() const { return mLastDrawnScale; }

private:
    mutable PointT<float> mLastDrawnScale{1, 1};
    MatrixT<float> mViewMatrix{true};
    mutable boost::function<bool()> mInitFunction;
    mutable boost::function<bool()> mEndFunction;
};

} // namespace zylui::ui
