#include "zylui/ui/PointerCapture.h"

#include "zylcore/errors/ErrorManager.h"
#include "zylui/ui/GestureCapture.h"
#include "zylui/ui/InputCapture.h"
#include "zylui/ui/OS_ViewContainer.h"
#include "zylui/ui/UI_NodeManager.h"
#include "zylui/ui/UI_ToolTipManager.h"

namespace zylui::ui {

PointerCapture::PointerCapture(boost::intrusive_ptr<UI_Node> node)
    : mNode(std::move(node))
{
}

PointerCapture::~PointerCapture()
{
    ReleaseNode_();
}

UI_Node* PointerCapture::GetView() const
{
    UI_Node* view = mNode.get();
    while (view && !dynamic_cast<OS_ViewContainer*>(view) && view->UI_GetParentNode())
        view = view->UI_GetParentNode();
    return view;
}

bool PointerCapture::Start_()
{
    mSuspendedToolTips.Reset(new UI_SuspendToolTips);
    mBegun = true;
    Begin();
    return mBegun;
}

void PointerCapture::InvokeBegin()
{
    if (Start_() && mNode) {
        mNodeCaptured = true;
        mNode->UI_SetCapture();
        mWindow = GetCapture();
    }
}

void PointerCapture::InvokeEnd(bool cancelled)
{
    mSuspendedToolTips.Reset(nullptr);
    ReleaseNode_();
    // What has begun ends in any case, and as cancelled.
    if (cancelled && !zylcore::config::ErrorManager::Get().Run([this] { Cancel(); }))
        mCancelled = true;
    if (std::exchange(mBegun, false))
        End();
}

void PointerCapture::ReleaseNode_()
{
    HWND const window = std::exchange(mWindow, nullptr);
    if (!std::exchange(mNodeCaptured, false))
        return;

    // A drag and a gesture share the system's capture: the last one gives it back.
    UI_NodeManager const* const manager = UI_NodeManager::GetConst();
    auto const hasIt = [&](PointerCapture const* other) {
        return other && window && other->mWindow == window;
    };
    if (manager
        && (hasIt(manager->GetInputCapture().get()) || hasIt(manager->GetGestureCapture().get())))
        return;
    mNode->UI_ReleaseCapture();
    if (window && GetCapture() == window) // the node may be in another window by now, or in none
        ReleaseCapture();
}

} // namespace zylui::ui
