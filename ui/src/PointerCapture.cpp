/*
 * Runs a pointer capture from beginning to end. InvokeBegin suspends tool tips, calls Begin and
 * then takes the system's capture for the node; InvokeEnd gives these back before it calls Cancel
 * and End. The handlers here decline their events.
 */
#include "zylui/ui/PointerCapture.h"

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
    ReleaseNode();
}

// Climbs to the nearest view container, or to the root if there is none. Null without a node.
UI_Node* PointerCapture::GetView() const
{
    UI_Node* view = mNode.get();
    while (view && !dynamic_cast<OS_ViewContainer*>(view) && view->UI_GetParentNode())
        view = view->UI_GetParentNode();
    return view;
}

bool PointerCapture::DoKeyboardEvent(KeyboardEvent const&)
{
    return false;
}

bool PointerCapture::DoCursor(PointT<float> const&, Flags<unsigned char>)
{
    return false;
}

bool PointerCapture::DoTimerNotify(Long32)
{
    return false;
}

void PointerCapture::InvokeBegin()
{
    mSuspendedToolTips.Reset(new UI_SuspendToolTips);
    // Set before Begin, so that an InvokeEnd from within it clears the flag and no capture is
    // taken afterwards.
    mBegun = true;
    Begin();
    if (mBegun && mNode) { // Begin() may have ended it
        mNodeCaptured = true;
        mNode->UI_SetCapture();
    }
}

void PointerCapture::InvokeEnd(bool cancelled)
{
    mSuspendedToolTips.Reset(nullptr);
    ReleaseNode();
    if (cancelled)
        Cancel();
    // Clears the flag first, so End runs at most once for each beginning, even if it calls back.
    if (std::exchange(mBegun, false))
        End();
}

void PointerCapture::ReleaseNode()
{
    // A drag and a gesture share the system's capture: the last one gives it back.
    UI_NodeManager const* const manager = UI_NodeManager::GetConst();
    bool const isShared = manager && (manager->HasInputCapture() || manager->HasGestureCapture());
    // The exchange stands on the left so that the flag is cleared even when the capture is shared.
    // The destructor then releases nothing twice.
    if (std::exchange(mNodeCaptured, false) && !isShared)
        mNode->UI_ReleaseCapture();
}

} // namespace zylui::ui
