#include "CaptureKeeper.h"
#include "InputHooks.h"
#include "PendingCharacter.h"
#include "Routing.h"
#include "zylui/ui/GestureCapture.h"
#include "zylui/ui/InputCapture.h"
#include "zylui/ui/KeyboardEvent.h"
#include "zylui/ui/UI_ModKeyNotifier.h"
#include "zylui/ui/UI_NodeManager.h"

namespace zylui::ui {

using zylcore::utility::HoldIfCounted;

namespace {

bool IsPlainEscape(KeyboardEvent const& event)
{
    return event.IsActionKeyDown() && event.CompareShortcut(kKeyCodeEsc, Flags<unsigned char>());
}

// A capture uses up all keys. Esc, when it has no use for that, ends it.
template <class End>
bool DispatchToCapture(PointerCapture& capture, KeyboardEvent const& event, End end)
{
    if (!capture.GetNode())
        return true;
    bool const handled = capture.DoKeyboardEvent(event);
    if (capture.HasBeenCancelled())
        return handled;
    if (!handled && IsPlainEscape(event))
        end();
    return true;
}

// Whoever uses the key of a letter in place of the node with the focus, such as for a shortcut, has
// used the letter, too.
bool UseUp(KeyboardEvent const& event)
{
    if (event.GetOSEvent().GetMsg() == WM_KEYDOWN && event.GetCode().IsPrintable())
        DiscardPendingCharacter();
    return true;
}

} // namespace

bool UI_Node::UI_DispatchKeyboardEvent(UI_Node* target, KeyboardEvent const& event)
{
    auto const keepTargetAlive = HoldIfCounted(target);
    if (inputHooks.watcher)
        inputHooks.watcher->RecordKey(target, event);
    UI_NodeManager* const manager = UI_NodeManager::Get();
    bool isCaptured = false;
    if (manager) {
        UI_ModKeyNotifier::Get().DispatchModKeyEvent(event.GetModKey());
        isCaptured = UI_DispatchCapturedKeyboardEvent(event);
        // Who saw the key go down before a drag began waits for its release.
        if (isCaptured ? !event.IsActionKeyUp() : manager->DispatchPreKeyboardEvent(target, event))
            return UseUp(event);
    }

    auto keepAlive = keepTargetAlive;
    for (UI_Node* node = target; node; node = node->UI_GetParentNode()) {
        keepAlive = HoldIfCounted(node);
        if (node->UI_IsEnabled() && UI_DispatchKeyboardEventToNode(node, target, event))
            return node == target || UseUp(event);
        if (event.IsActionKeyChar() && !node->UI_DispatchKeyboardCharEventToParent())
            return false;
    }
    return isCaptured;
}

bool UI_Node::UI_DispatchKeyboardEventToNode(
    UI_Node* node, UI_Node* target, KeyboardEvent const& event)
{
    // The functions of the node with the focus see the event at each step of its way up.
    auto const answer = CallEventFunctions(target->mKeyboardFunctions, node, event);
    return answer ? *answer : node->UI_DoKeyboardEvent(target, event);
}

bool UI_Node::UI_DispatchCapturedKeyboardEvent(KeyboardEvent const& event)
{
    UI_NodeManager* const manager = UI_NodeManager::Get();
    CaptureKeeper::Get().EndStale();
    auto const input = manager->GetActiveInputCapture(nullptr);
    bool const isOfWheel = input && input->IsMouseWheelCapture();
    if (isOfWheel && !input->ShouldIgnoreKeyboardEvents() && input->DoKeyboardEvent(event))
        return true;
    if (input && !isOfWheel && !input->ShouldIgnoreKeyboardEvents()) {
        if (UI_Node* const node = input->GetNode().get())
            node->UI_DispatchCapturedCursor(input->mPreviousEvent.GetPosition(), event.GetModKey());
        return DispatchToCapture(*input, event, [&] {
            if (manager->GetInputCapture() == input)
                manager->EndInputCapture(true);
        });
    }

    auto const gesture = manager->GetGestureCapture();
    if (gesture && !gesture->ShouldIgnoreKeyboardEvents()) {
        return DispatchToCapture(*gesture, event, [&] {
            if (manager->GetGestureCapture() == gesture)
                manager->EndGestureCapture(true);
        });
    }
    return false;
}

void UI_Node::UI_AddCustomKeyboardEventFunction(EventFunction<KeyboardEvent> function)
{
    mKeyboardFunctions.Add(function);
}

void UI_Node::UI_AddCustomPreKeyboardEventFunction(EventFunction<KeyboardEvent> function)
{
    mPreKeyboardFunctions.Add(function);
}

} // namespace zylui::ui
