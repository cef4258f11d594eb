#include "InPlaceEditor.h"

#include "zylui/ui/MouseEvent.h"
#include "zylui/utility/OS_Time.h"

namespace zylui::controls {

UI_TextEdit* InPlaceEditor::Find() const
{
    return mEditor && mEditor->UI_GetParentNode() == &mControl ? mEditor.get() : nullptr;
}

// The second press of a double click meets the editor as the first one, and selects all that is
// there.
void InPlaceEditor::Open(
    boost::intrusive_ptr<UI_TextEdit> const& editor, Hear const& hear, ui::FocusChangeReason reason)
{
    using Function = ui::UI_Node::EventFunction<ui::MouseEvent>::element_type;

    mEditor = editor;
    mHeard.Clear();
    editor->NotifyWhenChangedInteractively(mHeard.Add(hear));
    if (reason == ui::kFocusMouse)
        editor->UI_AddCustomMouseEventFunction(boost::make_shared<Function>(
            [&edit = *editor, opened = utility::OS_Time::GetLastMessageTime()](
                ui::UI_Node*, ui::MouseEvent const& event, bool& stop) {
                stop = event.IsAction(ui::PointerEvent::kActionDown)
                    && utility::OS_Time::GetLastMessageTime() - opened
                        < GetDoubleClickTime() * 0.001;
                if (stop)
                    edit.SelectAll();
                return stop;
            }));
    editor->UI_Show(true);
    editor->UI_GainKeyboardFocus(reason);
}

void InPlaceEditor::StayOpen()
{
    if (mControl.UI_RemoveTimer(mRemovalTimerID, true))
        mEditor->UI_Show(true);
}

void InPlaceEditor::Close(UI_TextEdit& editor)
{
    constexpr float kSecondsToRemoval = 1;

    editor.UI_Show(false);
    if (editor.UI_GetParentNode() == &mControl) // else a listener has opened another one
        mControl.UI_InstallTimer(kSecondsToRemoval, mRemovalTimerID);
    mControl.UI_InvalidateAll();
}

void InPlaceEditor::Remove(TakeOut const& takeOut)
{
    auto const keepAlive = zylcore::utility::HoldIfCounted(&mControl);
    boost::intrusive_ptr<UI_TextEdit> const editor = mEditor;
    if (editor)
        takeOut(editor);
    if (mEditor == editor) { // else a listener has opened the next one
        mHeard.Clear();
        mEditor = nullptr;
    }
    mControl.UI_RemoveTimer(mRemovalTimerID, true);
}

} // namespace zylui::controls
