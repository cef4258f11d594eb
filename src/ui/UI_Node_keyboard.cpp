#include "AnsweringPeople.h"
#include "CaptureKeeper.h"
#include "FocusKeeper.h"
#include "InputHooks.h"
#include "PendingCharacter.h"
#include "Routing.h"
#include "zylui/controls/UI_HotText.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/popups/UI_Popup.h"
#include "zylui/ui/GestureCapture.h"
#include "zylui/ui/InputCapture.h"
#include "zylui/ui/KeyboardEvent.h"
#include "zylui/ui/UI_ModKeyNotifier.h"
#include "zylui/ui/UI_NodeManager.h"
#include "zylui/ui/WeakNode.h"

#include <set>
#include <utility>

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

// The last key of a letter, if somebody has used it in place of the node with the focus, such as
// for a shortcut. Its letter is for him and those around him: a list below would go to a row by it.
// But a text gets all that people type, unless its own field has used the key, such as to refuse a
// letter or to count by it.
struct UsedKey {
    bool isUsed = false;
    WeakNode<UI_Node> user = nullptr; // none for a capture or a filter
};
UsedKey lastKey;

// Also of the control that has opened the field over its own text
bool IsOfFocusedText(UI_Node const* node)
{
    UI_Node* const leaf = UI_Node::UI_GetKeyboardFocusLeafNode();
    auto const* const field =
        leaf ? FindParentNodeOfType<controls::UI_TextEdit>(leaf, /*allowNull=*/true) : nullptr;
    UI_Node const* const parent = field ? field->UI_GetParentNode() : nullptr;
    bool const isInPlace = dynamic_cast<controls::UI_HotText const*>(parent)
        || dynamic_cast<controls::UI_Popup const*>(parent);
    return field && Concerns(node, isInPlace ? parent : field, /*includeDescendants=*/true);
}

void NoteUse(KeyboardEvent const& event, UI_Node const* focusBefore, UI_Node* user)
{
    bool const types = event.GetCode().IsPrintable() || event.CompareCode(kKeyCodeSpace);
    if (event.GetOSEvent().GetMsg() != WM_KEYDOWN || !types)
        return;
    bool const isCommand = event.GetModKey().IsSet(kModKeyControl);
    if (isCommand || UI_Node::UI_GetKeyboardFocusLeafNode() != focusBefore)
        DiscardPendingCharacter(); // else it is typed where the key has led people
    else if (!UI_Node::UI_TextEditControlHasFocus() || IsOfFocusedText(user))
        lastKey = {true, user};
}

// Who saw a key go down before a drag began waits for its release. The others hear nothing of it.
bool IsOfCapture(KeyboardEvent const& event, bool isCaptured)
{
    static std::set<short> heldKeys; // that went down during a drag
    if (event.IsActionKeyUp())
        return heldKeys.erase(event.GetOSCode()) > 0;
    if (event.IsActionKeyDown() && isCaptured)
        heldKeys.insert(event.GetOSCode());
    else if (event.IsActionKeyDown())
        heldKeys.erase(event.GetOSCode());
    return isCaptured;
}

} // namespace

bool UI_Node::UI_DispatchKeyboardEvent(UI_Node* target, KeyboardEvent const& event)
{
    auto const keepTargetAlive = HoldIfCounted(target);
    if (inputHooks.watcher)
        inputHooks.watcher->RecordKey(target, event);
    UsedKey const usedKey = std::exchange(lastKey, {});
    UI_Node const* const focus = UI_GetKeyboardFocusLeafNode();
    UI_NodeManager* const manager = UI_NodeManager::Get();
    bool isCaptured = false;
    if (manager) {
        UI_ModKeyNotifier::Get().DispatchModKeyEvent(event.GetModKey());
        isCaptured = UI_DispatchCapturedKeyboardEvent(target, event);
        if (IsOfCapture(event, isCaptured)
            || (!isCaptured && manager->DispatchPreKeyboardEvent(target, event))) {
            NoteUse(event, focus, /*user=*/nullptr);
            return true;
        }
    }

    bool const isUsed = usedKey.isUsed && event.IsActionKeyChar();
    auto keepAlive = keepTargetAlive;
    for (UI_Node* node = isUsed ? usedKey.user.Get() : target; node;
         node = node->UI_GetParentNode()) {
        keepAlive = HoldIfCounted(node);
        if (node->UI_IsEnabled() && UI_DispatchKeyboardEventToNode(node, target, event)) {
            if (node != target)
                NoteUse(event, focus, node);
            return true;
        }
        if (event.IsActionKeyChar() && !node->UI_DispatchKeyboardCharEventToParent())
            return false;
    }
    return isCaptured || isUsed;
}

bool UI_Node::UI_DispatchCustomKeyboardEventToNode(
    UI_Node* target, boost::intrusive_ptr<UI_Node> node, KeyboardEvent const& event, bool& stop)
{
    return CallEventFunctions(node->mKeyboardFunctions, target, event, stop);
}

bool UI_Node::UI_DispatchCustomPreKeyboardEventToNode(
    UI_Node* target, boost::intrusive_ptr<UI_Node> node, KeyboardEvent const& event, bool& stop)
{
    return CallEventFunctions(node->mPreKeyboardFunctions, target, event, stop);
}

bool UI_Node::UI_DispatchKeyboardEventToNode(
    UI_Node* node, UI_Node* target, KeyboardEvent const& event)
{
    // The functions of the node with the focus see the event at each step of its way up.
    auto const answer = CallEventFunctions(target->mKeyboardFunctions, node, event);
    if (answer)
        return *answer;
    ScAnswering const itself(node);
    return node->UI_DoKeyboardEvent(target, event);
}

bool UI_Node::UI_DispatchCapturedKeyboardEvent(UI_Node*, KeyboardEvent const& event)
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
