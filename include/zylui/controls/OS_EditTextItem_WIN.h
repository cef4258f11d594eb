#pragma once

#include "zylui/controls/OS_EditText.h"
#include "zylui/drawbot/GdiOwners.h"
#include "zylui/ui/OS_Window.h"

namespace zylui::controls {

class OS_EditText_WIN;

// The system's edit control as a node. Its messages go through the tree first; what no node uses
// reaches the control.
class ZYLUI_API OS_EditTextItem_WIN : public ui::OS_Window {
public:
    OS_EditTextItem_WIN(
        ui::OS_Window* container, Flags<ULong32> editFlags, EditTextAlignment alignment);
    ~OS_EditTextItem_WIN() override;

    UTF16String GetText() const;
    void SetText(UTF16String const& text);
    void AppendText(UTF16String const& text); // raises the limit of characters when it must
    void SetFont(wchar_t const* name, float size, UTF16String const* style);

    // The control knows one step, and undoing twice restores it.
    bool CanUndo() const { return Send_(EM_CANUNDO) != 0; }
    void Undo() { Send_(EM_UNDO); }
    bool CanRedo() const { return CanUndo(); }
    void Redo() { Undo(); }

    bool CanPaste() const;
    void Paste() { Send_(WM_PASTE); }
    bool CanCopy() const { return HasSelection_(); }
    void Copy() { Send_(WM_COPY); }
    bool CanCut() const { return HasSelection_(); }
    void Cut() { Send_(WM_CUT); }
    bool CanDelete() const { return Send_(WM_GETTEXTLENGTH) > 0; }
    void Delete() { Send_(WM_CLEAR); }
    void DeleteBeside_(bool forward); // as by its key: the control knows what a character is

    void SelectAll() { Send_(EM_SETSEL, 0, -1); }
    void ReplaceSelection(wchar_t const* text);
    void SetSelection(std::pair<std::size_t, std::size_t> selection);
    std::pair<std::size_t, std::size_t> GetSelection() const;
    std::pair<std::size_t, std::size_t> GetAnchorAndCaret_() const;

    void SetMargins(long left, long top, long right, long bottom); // only those at the sides
    void SetMaximumCharacters(ULong32 count) const { Send_(EM_LIMITTEXT, count); }

    virtual long GetLineCount() const { return static_cast<long>(Send_(EM_GETLINECOUNT)); }
    virtual long GetLineFromChar(std::size_t position) const;
    virtual long GetFirstVisibleLine() const;
    virtual long GetLastVisibleLine() const;
    // Down from the present one, up when negative
    virtual void ScrollToLine(long lines) { Send_(EM_LINESCROLL, 0, lines); }
    virtual void SetPasswordMode(bool on, wchar_t character);
    virtual void SetReadOnlyMode(bool on) { Send_(EM_SETREADONLY, on); }

    UI_TextEdit* GetParentEditNode(); // the text field around it, or null

    // AccessibleObject. The text field around it stands for it.
    bool Acc_IsAccessible() const override { return false; }

    // UI_Node
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;
    bool UI_DoCursor(
        ui::UI_Node* target, PointT<float> const& point, Flags<unsigned char> modifiers) override;
    bool UI_WantsKeyboardFocus() const override { return true; }
    bool UI_WantsKeyboardFocusFromAdvance() const override { return true; }
    void CommitChangeTransaction(CommitChangeReason reason) override;
    void UI_HandleOSEvent(ui::OS_Event* event) override;

protected:
    // UI_Node
    void UI_DisabledStateChanged() override { } // the control would show colours of its own
    bool UI_DispatchKeyboardCharEventToParent() override { return true; }
    void UI_FocusChanged(ui::FocusChangeReason reason) override;
    void UI_ClearKeyboardFocusWithOS() override;

    OS_EditText_WIN* GetEditParent();
    void AttachWindow(HWND window); // an edit control of the system
    void SetOSFont(wchar_t const* name, int pixelSize, UTF16String const* style); // null: regular
    void UpdateMargins(); // a new font resets them

private:
    friend class OS_EditText_WIN;

    bool HasSelection_() const;
    void Select_(std::pair<std::size_t, std::size_t> anchorAndCaret) const;
    void CorrectSelection_(wchar_t const* text); // for the owner: the view stays where people are
    void ForgetUndo_() { Send_(EM_EMPTYUNDOBUFFER); }
    LRESULT Send_(UINT message, WPARAM wParam = 0, LPARAM lParam = 0) const;
    // In its lowest 16 bits
    WORD GetLineAt_(LPARAM point) const { return HIWORD(Send_(EM_CHARFROMPOS, 0, point)); }
    void HandleEvent_(ui::OS_Event* event);
    bool AnswerAsTextEdit_(ui::OS_Event* event);
    LRESULT CallNativeProcedure_(ui::OS_Event const& event) const;

    WNDPROC mNativeProcedure = nullptr;
    drawbot::ScOwnedGdiObject<HFONT> mFont;
    int mLeftMargin = 1;
    int mRightMargin = 0;
};

} // namespace zylui::controls
