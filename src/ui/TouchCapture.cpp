#include "zylui/ui/TouchCapture.h"

#include "zylui/resources/OS_ResourceManager.h"
#include "zylui/ui/UI_Node.h"
#include "zylui/ui/UI_ToolTipManager.h"

namespace zylui::ui {

using utility::OS_ResourceManager;

TouchCapture::TouchCapture(
    boost::intrusive_ptr<UI_Node> node, MultiTouchEvent const& initial, int touchID)
    : PointerCapture(std::move(node))
    , mInitialEvent(initial)
    , mPreviousEvent(initial)
    , mTouchID(touchID)
{
}

TouchCapture::~TouchCapture()
{
    ShowCursor_();
}

void TouchCapture::InvokeBegin()
{
    if (Start_()) {
        mCursorHidden = true;
        OS_ResourceManager::ShowPlatformCursor(false);
    }
}

void TouchCapture::InvokeEnd(bool cancelled)
{
    ShowCursor_();
    PointerCapture::InvokeEnd(cancelled);
}

void TouchCapture::ShowCursor_()
{
    if (std::exchange(mCursorHidden, false))
        OS_ResourceManager::ShowPlatformCursor(true);
}

} // namespace zylui::ui
