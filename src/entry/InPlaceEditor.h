#pragma once

#include "ui/FocusKeeper.h"
#include "ui/SecondPress.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/controls/OS_EditTextItem_WIN.h"
#include "zylui/controls/OS_EditText_WIN.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/ui/MouseEvent.h"
#include "zylui/ui/WeakNode.h"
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

    // Like its selection, but backwards when people have selected it so
    static std::pair<std::size_t, std::size_t> GetAnchorAndCaret(UI_TextEdit& editor)
    {
        auto const* const text = dynamic_cast<OS_EditTextItem_WIN*>(&editor.GetCaretNode());
        return text ? text->GetAnchorAndCaret() : editor.GetSelection();
    }

    void Open(boost::intrusive_ptr<UI_TextEdit> const& editor, Hear const& hear,
        ui::FocusChangeReason reason)
    {
        mEditor = editor;
        mHeard.Clear();
        editor->NotifyWhenChangedInteractively(mHeard.Add(hear));
        mPress.isElsewhere = true;
        if (reason == ui::kFocusMouse)
            mPress = {utility::OS_Time::GetLastMessageTime(), {}, /*opened=*/true};
        editor->UI_AddCustomMouseEventFunction(mHeard.Add(
            [this, &edit = *editor](ui::UI_Node*, ui::MouseEvent const& event, bool& stop) {
                return stop = event.IsAction(ui::PointerEvent::kActionDown)
                    && CompleteDoubleClick(edit, event);
            }));
        editor->UI_Show(true);
        editor->UI_GainKeyboardFocus(reason);
        if (editor->UI_IsShown() && !editor->UI_HasKeyboardFocus(false))
            Close(*editor); // it cannot have the focus, or who heard of the last has moved it on
    }
    // People go on in one that is out of use for a moment.
    void Close(UI_TextEdit& editor)
    {
        Place const left(editor);
        auto const isDone = [this, control = ui::WeakNode<ui::UI_Node>(&mControl), &editor] {
            return !control || Get(/*allowNull=*/true) != &editor || !editor.UI_IsShown()
                || editor.IsEditing();
        };
        ui::FocusKeeper::Get().CallWhenLeft(editor, isDone, [=, &editor] { Hide(editor, left); });
    }
    void Remove(Detach const& detach) // with which the typing ends
    {
        boost::intrusive_ptr<UI_TextEdit> const editor = mEditor;
        if (IsOpen() && !editor->IsEditing()) // it is out of use, and the control leaves its place
            Hide(*editor, Place(*editor));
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
    struct Place {
        explicit Place(UI_TextEdit& editor)
            : text(editor.GetValue())
            , selection(editor.GetSelection())
        {
        }
        UTF16String text;
        std::pair<std::size_t, std::size_t> selection;
    };

    // Where the system knows nothing of the first press, since another editor had it, or the
    // control itself. That has opened the editor, in which the second one selects all.
    bool CompleteDoubleClick(UI_TextEdit& editor, ui::MouseEvent const& press)
    {
        bool const isInTime = ui::ComesSoonAfter(mPress.time);
        if (isInTime && mPress.opened) {
            editor.SelectAll();
            return true;
        }
        auto const place = PointToWholePixels(press.GetPosition());
        bool const isSecond = isInTime && mPress.isElsewhere && press.IsButton(ui::kLeftButton)
            && ui::AreNear(place, mPress.place);
        mPress = {isSecond ? utility::OS_Time() : utility::OS_Time::GetLastMessageTime(), place};
        auto* const text = isSecond
            ? ui::FindParentNodeOfType<OS_EditText_WIN>(&editor.GetCaretNode(), /*allowNull=*/true)
            : nullptr;
        if (!text)
            return false;
        ui::OS_Event const& first = press.GetOSEvent();
        ui::OS_Event const second(
            first.GetHWnd(), WM_LBUTTONDBLCLK, first.GetWParam(), first.GetLParam());
        return text->DoMouseEventBeside({press.GetAction(), press.GetButton(), /*clickCount=*/2,
            press.GetPosition(), press.GetModKey(), second, {0, 0}, press.GetSubType()});
    }

    void Hide(UI_TextEdit& editor, Place const& left)
    {
        constexpr float kSecondsToRemoval = 1;

        auto const keepAlive = zylcore::utility::HoldIfCounted(&mControl);
        ui::FocusKeeper::Get().RememberClosed(
            editor, mControl, [=] { OpenAgain(left.text, left.selection); });
        editor.UI_Show(false);
        if (editor.UI_GetParentNode() == &mControl) // else a listener has opened another one
            mControl.UI_InstallTimer(kSecondsToRemoval, mRemovalTimerID);
        mControl.UI_InvalidateAll();
    }

    // For people who are sent back: the caret is where they left it in the text.
    void OpenAgain(UTF16String const& text, std::pair<std::size_t, std::size_t> const& selection)
    {
        auto const keepAlive = zylcore::utility::HoldIfCounted(&mControl);
        auto const placeCaret = [&] {
            if (text.empty())
                return mEditor->SelectAll(); // what has come since gives way to the next key
            auto const before = ui::FocusKeeper::Get().FindRewritten(*mEditor);
            if (before && before->text == mEditor->GetValue())
                return mEditor->SetSelection(before->selection);
            std::size_t const now = mEditor->GetValue().size();
            auto const move = [&](std::size_t place) { // with a correction in front of it
                return place == 0 ? 0 : now - std::min(now, text.size() - place);
            };
            mEditor->SetSelection({move(selection.first), move(selection.second)});
        };
        if (!Get(/*allowNull=*/true)) {
            mOpen();
            if (IsOpen())
                placeCaret();
            return;
        }
        if (!IsOpen()) {
            mControl.UI_RemoveTimer(mRemovalTimerID, true);
            mShowValue();
            placeCaret();
            mEditor->UI_Show(true);
        }
        mEditor->GoOnAtCaret();
    }

    ui::UI_Node& mControl;
    std::function<void()> const mOpen;
    std::function<void()> const mShowValue;
    boost::intrusive_ptr<UI_TextEdit> mEditor;
    Connections mHeard; // the editor may live longer
    struct {
        utility::OS_Time time;
        PointT<Long32> place;
        bool opened = false; // the editor
        bool isElsewhere = false; // in the one before
    } mPress;
    Long32 const mRemovalTimerID = ui::UI_NodeManager::Get()->GetUniqueTimerID();
};

} // namespace zylui::controls
