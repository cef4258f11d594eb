#include "zylui/automation/ActionListener.h"

#include "HoldNode.h"
#include "ui/InputHooks.h"
#include "zylui/ui/GestureEvent.h"
#include "zylui/ui/MultiTouchEvent.h"
#include "zylui/ui/OS_Window.h"

namespace zylui::automateui {

using boost::intrusive_ptr;

ActionListener& ActionListener::GetInstance()
{
    static ActionListener instance;
    return instance;
}

void ActionListener::StartListening(Callback_ callback)
{
    mCallback = callback;
    if (!IsListening())
        return;
    ui::inputHooks.gesture = [](ui::UI_Node& node, ui::GestureEvent const& event) {
        GetInstance().ListenGestureAction(HoldNode(node), event);
    };
    ui::inputHooks.touch = [](ui::UI_Node* node, ui::MultiTouchEvent const& event) {
        GetInstance().ListenTouchAction(node ? HoldNode(*node) : nullptr, event);
    };
}

void ActionListener::StopListening()
{
    mCallback = nullptr;
    if (IsListening())
        return;
    ui::inputHooks.gesture = nullptr;
    ui::inputHooks.touch = nullptr;
}

void ActionListener::ListenGestureAction(
    intrusive_ptr<ui::UI_Node> node, ui::GestureEvent const& event)
{
    ui::GestureEvent copy(event); // the host may change it
    if (mCallback && node)
        mCallback(node, kGestureAction, reinterpret_cast<OpaqueMenu*>(&copy));
}

void ActionListener::ListenTouchAction(
    intrusive_ptr<ui::UI_Node> node, ui::MultiTouchEvent const& event)
{
    ui::MultiTouchEvent copy(event);
    if (mCallback)
        mCallback(node, kTouchAction, reinterpret_cast<OpaqueMenu*>(&copy));
}

void ActionListener::PlayGestureAction(intrusive_ptr<ui::UI_Node> node, ui::GestureEvent& event)
{
    StopListening();
    if (node)
        node->UI_DispatchPointerEvent(event, /*skipNativeChildren=*/true);
}

void ActionListener::PlayTouchAction(intrusive_ptr<ui::UI_Node> node, ui::MultiTouchEvent& event)
{
    StopListening();
    ui::OS_Window::DispatchTouchEventToNode(event, node);
}

} // namespace zylui::automateui
