#pragma once

#include "ui/AnsweringPeople.h"
#include "ui/TypingKeeper.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/ui/MouseEvent.h"
#include "zylui/utility/OS_Time.h"

#include <algorithm>
#include <functional>
#include <stdexcept>
#include <utility>

namespace zylui::controls {

// The editor that a control opens over its text, as a child. When it has closed, which happens
// within a message of its own, it is hidden first and removed soon after. Whoever sends people back
// to it sends them to the control, which opens it again.
class InPlaceEditor {
public:
    using Hear = std::function<void(UI_InteractiveControlChangedMessage* message)>;
    using Detach = std::function<void(boost::intrusive_ptr<UI_TextEdit> const& editor)>;
    using CloseEditor = std::function<void(UI_TextEdit& editor)>;

    // The control opens it with the value that is there now, and shows that in one that is closed.
    InPlaceEditor(ui::UI_Node& control, std::function<void()> open, std::function<void()> showValue)
        : mControl(control)
        , mOpen(std::move(open))
        , mShowValue(std::move(showValue))
    {
    }

    // Owners may have taken it out. Without one the answer is null if that is allowed, else an
    // error.
    UI_TextEdit* Get(bool allowNull) const
    {
        bool const isThere = mEditor && mEditor->UI_GetParentNode() == &mControl;
        if (!isThere && !allowNull)
            throw std::runtime_error("Failed to get inline text edit number!");
        return isThere ? mEditor.get() : nullptr;
    }
    bool IsOpen() const { return Get(true) && mEditor->UI_IsShown(); }

    // It shows what its owner has set. When he answers to people who have left it for another
    // window, such as with the next record, they come back to the control, not to the editor.
    void HandleSetByOwner()
    {
        mEnded.HandleSet();
        if (IsOpen() && mEditor->IsEditing() && !mEditor->UI_HasKeyboardFocus(false)
            && ui::IsAnsweringPeople())
            ui::TypingKeeper::Get().End(mEditor.get());
    }

    // It closes when its editing ends, unless an owner has sent people back.
    void Follow(boost::intrusive_ptr<UI_TextEdit> const& editor, CloseEditor const& close)
    {
        mHeard.Clear();
        mEditor = editor;
        editor->NotifyWhenEditEnds(mHeard.Add([close](TextEditSessionEnd, UI_TextEdit* ended) {
            if (!ended->BeginsAgain_())
                close(*ended);
        }));
    }
    bool IsFollowing(UI_TextEdit const& editor) const { return mEditor == &editor; }

    // The second press of a double click meets it as the first one, and selects all that is there.
    void Open(boost::intrusive_ptr<UI_TextEdit> const& editor, Hear const& hear,
        CloseEditor const& close, ui::FocusChangeReason reason)
    {
        Follow(editor, close);
        editor->NotifyWhenChangedInteractively(mHeard.Add(hear));
        if (reason == ui::kFocusMouse)
            editor->UI_AddCustomMouseEventFunction(
                Callback([&edit = *editor, opened = utility::OS_Time::GetLastMessageTime()](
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
        if (editor->UI_IsShown() && !editor->UI_HasKeyboardFocus(false))
            Close(*editor); // it cannot have the focus, or who heard of the last has moved it on
    }
    void ShowAgain(UI_TextEdit& editor) // before it is removed
    {
        mControl.UI_RemoveTimer(mRemovalTimerID, true);
        editor.UI_Show(true);
    }
    void Adopt(boost::intrusive_ptr<UI_TextEdit> const& editor) // which a host has put in himself
    {
        if (editor && std::exchange(mEditor, editor) != editor)
            mHeard.Clear();
    }
    void Close(UI_TextEdit& editor)
    {
        constexpr float kSecondsToRemoval = 1;

        // The focus is with the control, also for the next Tab.
        ui::UI_NodeManager::Get()->ReplaceInAllCachedNodes(
            &editor, &mControl, /*includeDescendants=*/true);
        mEnded = editor.GetDraft_();
        ui::TypingKeeper::Get().RememberClosed(
            editor, mControl, [this, left = editor.GetLeftText_()] { OpenAgain(left); });
        editor.UI_Show(false);
        if (editor.UI_GetParentNode() == &mControl) { // else a listener has opened another one
            Adopt(&editor);
            mControl.UI_InstallTimer(kSecondsToRemoval, mRemovalTimerID);
        }
        mControl.UI_InvalidateAll();
    }
    void Remove(Detach const& detach) // with which the typing ends
    {
        boost::intrusive_ptr<UI_TextEdit> const editor = mEditor;
        if (editor)
            detach(editor);
        if (mEditor == editor) { // else a listener has opened the next one
            mHeard.Clear();
            mEditor = nullptr;
        }
        mControl.UI_RemoveTimer(mRemovalTimerID, true);
    }
    bool DoTimer(Long32 id, std::function<void()> const& remove) const
    {
        if (id == mRemovalTimerID)
            remove();
        return id == mRemovalTimerID;
    }

private:
    // For people who are sent back: the caret is where they left it in the text.
    void OpenAgain(UI_TextEdit::LeftText_ const& left)
    {
        auto const keepAlive = zylcore::utility::HoldIfCounted(&mControl);
        if (!Get(/*allowNull=*/true)) {
            mOpen();
            if (!IsOpen())
                return;
            boost::intrusive_ptr<UI_TextEdit> const editor = mEditor;
            editor->mLeft = left;
            editor->GetDraft_().GoOnAfter(mEnded);
            editor->GoOnWithLeftText_();
            return;
        }
        if (!IsOpen()) {
            mShowValue();
            mEditor->GetDraft_().GoOnAfter(mEnded);
            ShowAgain(*mEditor);
        }
        boost::intrusive_ptr<UI_TextEdit>(mEditor)->GoOnAtCaret_(); // who hears of it may remove it
    }

    ui::UI_Node& mControl;
    std::function<void()> const mOpen;
    std::function<void()> const mShowValue;
    boost::intrusive_ptr<UI_TextEdit> mEditor;
    Connections mHeard; // the editor may live longer
    Draft<FieldValue> mEnded; // when it closed last
    Long32 const mRemovalTimerID = ui::UI_NodeManager::Get()->GetUniqueTimerID();
};

} // namespace zylui::controls
