#pragma once

#include "zylcore/objects/SharedFunctions.h"
#include "zylui/controls/Draft.h"
#include "zylui/drawbot/ColorRGBA.h"
#include "zylui/ui/UI_Node.h"

#include <cstddef>
#include <functional>
#include <optional>
#include <utility>

namespace zylui::ui {

class TypingKeeper;

} // namespace zylui::ui

namespace zylui::controls {

class UI_TextEdit;

enum EditTextFlag : ULong32 {
    kEditTextFlag_Multiline = 0x01,
    kEditTextFlag_HorizontalScrollBar = 0x02, // multi-line only, like the vertical one
    kEditTextFlag_VerticalScrollBar = 0x04,
    kEditTextFlag_AcceptsTab = 0x08, // Tab types a tab
    kEditTextFlag_TabToParent = 0x10, // Tab is the parent's to handle
    kEditTextFlag_Password = 0x20,
    kEditTextFlag_ReadOnly = 0x40,
    kEditTextFlag_KeepSelection = 0x80, // shown without the focus too
};

enum EditTextAlignment : int {
    kEditTextAlignment_Left = 0,
    kEditTextAlignment_Center = 1,
    kEditTextAlignment_Right = 2,
};

enum TextEditAction : int {
    kTextEditAction_Begin = 0, // gained the focus, but not after a look at another window
    kTextEditAction_Changed = 1,
    kTextEditAction_FocusLost = 2,
    kTextEditAction_Enter = 3,
    kTextEditAction_Escape = 4, // the text from before the edit is back
};

// What a field says. Numbers may look the same and differ, and an unknown value has no other.
struct FieldValue {
    UTF16String text;
    bool isUnknown = false;
    std::optional<double> number{}; // of fields for numbers, with the digits that do not show
    Long32 special = -1; // a named value in place of the number

    bool operator==(FieldValue const& other) const;
};

// The system's edit control, as the text fields see it. UI_NodeManager::CreateEditText makes one.
class ZYLUI_API OS_EditText {
public:
    using ChangeCallback =
        boost::shared_ptr<boost::function<void(TextEditAction action, OS_EditText* edit)>>;

    explicit OS_EditText(Flags<ULong32> editFlags); // EditTextFlag
    virtual ~OS_EditText() = default;
    OS_EditText(OS_EditText const&) = delete;
    OS_EditText& operator=(OS_EditText const&) = delete;

    virtual UTF16String GetText() const = 0;
    virtual void SetText(UTF16String const& text) = 0; // not reported as a change
    virtual void AppendText(UTF16String const& text) = 0; // nor is this
    virtual void SetFont(wchar_t const* name, float size, UTF16String const* style) = 0;

    virtual bool CanUndo() const = 0;
    virtual void Undo() = 0;
    virtual bool CanRedo() const = 0;
    virtual void Redo() = 0;
    virtual bool CanPaste() const = 0;
    virtual void Paste() = 0;
    virtual bool CanCopy() const = 0;
    virtual void Copy() = 0;
    virtual bool CanCut() const = 0;
    virtual void Cut() = 0;
    virtual bool CanDelete() const = 0;
    virtual void Delete() = 0; // the selection

    virtual void SelectAll() = 0;
    virtual void ReplaceSelection(wchar_t const* text); // null deletes it
    virtual void SetSelection(std::pair<std::size_t, std::size_t> selection) = 0; // start, end
    virtual std::pair<std::size_t, std::size_t> GetSelection() = 0;

    virtual void SetColors(drawbot::ColorRGBA const& text, drawbot::ColorRGBA const& background);
    virtual void GetColors(drawbot::ColorRGBA& text, drawbot::ColorRGBA& background) const;

    virtual void ScrollToEnd() = 0;
    virtual void ScrollToBegin() = 0;
    virtual void ScrollToSelection() { }

    virtual void SetMargins(long left, long top, long right, long bottom) = 0;
    virtual ui::UI_Node* GetNode() = 0;
    virtual ui::UI_Node const* GetNode() const = 0;
    virtual void SetMaximumCharacters(ULong32 count) const = 0;

    Flags<ULong32> GetEditTextFlags() const { return mEditFlags; }
    static wchar_t const* GetDefaultFontName();

    void NotifyWhenChanged(ChangeCallback callback) { mChangeCallbacks.Add(callback); }
    // For changes that the system's control does not report, such as a text that was set
    void SendChangeNotification();

    // Every mouse event goes straight to the system's control.
    bool GetStopDispatchOnMouseEvent() const { return mStopDispatchOnMouseEvent; }
    void SetStopDispatchOnMouseEvent(bool stop) { mStopDispatchOnMouseEvent = stop; }

    // A press with Control is the parent's, with another modifier it selects all.
    bool GetUsesModifiedScrubbing() const { return mUsesModifiedScrubbing; }
    void SetUsesModifiedScrubbing(bool uses) { mUsesModifiedScrubbing = uses; }

    // Without it Enter reports nothing, but Escape goes back no further than to the last Enter.
    bool GetFinishesOnEnter() const { return mFinishesOnEnter; }
    void SetFinishesOnEnter(bool finishes) { mFinishesOnEnter = finishes; }
    bool IsTakingBack_() const { return mIsTakingBack; }

protected:
    // Like SetText(), but the caret stays. So does all else where it corrects what people do.
    virtual void CorrectText_(UTF16String const& text, SetBy by);
    virtual bool DoKeyboardEvent(
        ui::UI_Node* node, ui::UI_Node* target, ui::KeyboardEvent const& event);
    virtual void SendTextEditAction(TextEditAction action);
    virtual void CommitChangeTransaction(ui::UI_Node::CommitChangeReason reason);
    virtual void DeleteBeside_(bool forward); // the caret, or the selection
    void TakeBack_(); // what people have typed, as by Escape
    // Like SetText(), but for people, who can take it back
    virtual void ReplaceText_(UTF16String const& text) { SetText(text); }
    // Whether it reports each change, so that nobody has to compare long texts
    virtual bool ReportsChanges_() const { return false; }

    struct Difference_ {
        std::size_t start, end; // of what gives way
        UTF16String text; // to this
    };
    Difference_ FindDifference_(
        UTF16String const& text) const; // from what is there to another text

    int mReportGuard = 0; // above 0 nothing is reported

private:
    friend class UI_TextEdit;
    friend class ui::TypingKeeper;

    // For an edit whose window people have left, and to which they can't come back
    void ReportFocusLost_() { Report_(kTextEditAction_FocusLost); }

    bool IsReadOnly_() const { return mEditFlags.IsSet(kEditTextFlag_ReadOnly); }
    void Report_(TextEditAction action);
    using Command_ = std::function<void(OS_EditText& edit)>;
    void Run_(Command_ const& command); // and reports the change if the edit does not
    void ChangeBy_(void (OS_EditText::*command)()); // likewise, and tells of it once more
    void DoReturn_();
    void DoTab_();
    void EndByKey_(ui::UI_Node::CommitChangeReason reason);
    bool RestoreText_(); // from before the editing

    Flags<ULong32> const mEditFlags;
    drawbot::ColorRGBA mTextColor{0, 0, 0, 1};
    drawbot::ColorRGBA mBackgroundColor{1, 1, 1, 1};
    zylcore::utility::SharedFunctions<ChangeCallback> mChangeCallbacks;
    Draft<FieldValue> mDraft; // which Escape ends
    unsigned mReports = 0; // of changes so far
    bool mIsTakingBack = false;
    bool mUsesModifiedScrubbing = false;
    bool mFinishesOnEnter = true;
    bool mStopDispatchOnMouseEvent = false;
};

} // namespace zylui::controls
