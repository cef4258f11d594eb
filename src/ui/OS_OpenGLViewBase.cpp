/*
 * Ties OpenGL to a native view: the context ends before the parent changes and is set up again if
 * there is a new one. Each drawing runs between PreDrawOpenGL and PostDrawOpenGL, even when it
 * throws.
 */
#include "zylui/ui/OS_OpenGLViewBase.h"

#include "zylui/drawbot/Drawbot.h"

#include <cstring>

namespace zylui::ui {

OS_OpenGLViewBase::OS_OpenGLViewBase()
    : OS_ViewContainer(/*doubleBuffered=*/false)
{
    UI_SetNodeID("OS_OpenGLView");
}

void OS_OpenGLViewBase::UI_SetParent(UI_Container* parent)
{
    EndOpenGL();
    OS_ViewContainer::UI_SetParent(parent);
    if (parent)
        InitOpenGL();
}

void OS_OpenGLViewBase::UI_Draw(drawbot::Drawbot* drawbot) const
{
    mLastDrawnScale = drawbot->GetSurface()->GetTransformToScreenScale();
    PreDrawOpenGL();
    try {
        DrawOpenGL();
    } catch (...) {
        PostDrawOpenGL(); // brings back the context that others were drawing with
        throw;
    }
    PostDrawOpenGL();
}

void OS_OpenGLViewBase::SetViewMatrix(MatrixT<float> const& matrix)
{
    // Compares bits, so 0 and -0 count as different, which costs no more than a redraw.
    if (std::memcmp(&matrix, &mViewMatrix, sizeof(matrix)) == 0)
        return;
    mViewMatrix = matrix;
    UI_InvalidateAll();
}

} // namespace zylui::ui
