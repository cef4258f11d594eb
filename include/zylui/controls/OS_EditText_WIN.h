#pragma once

#include "zylui/controls/OS_EditTextItem_WIN.h"
#include "zylui/controls/OS_EditTextT.h"

namespace zylui::controls {

// A window around the system's edit control, which is its only child. The control asks it for its
// colours and tells it of changes.
class ZYLUI_API OS_EditText_WIN : public OS_EditTextT<ui::OS_Window> {
public:
    OS_EditText_WIN(Flags<ULong32> editFlags, EditTextAlignment alignment);
    ~OS_EditText_WIN() override;

    // UI_Node
    void UI_SetLocalRect(RectT<Long32> const& frame) override;
    void UI_SetLocalRectF(RectT<float> const& frame) override;
    bool UI_WantsKeyboardFocusFromAdvance() const override { return true; }
    bool UI_GainKeyboardFocus(ui::FocusChangeReason reason) override; // and selects the text
    void UI_SetToolTip(UTF16String const& text, Long32 width = 400) override
    {
        GetItem()->UI_SetToolTip(text, width);
    }
    void UI_HandleOSEvent(ui::OS_Event* event) override;

    // OS_Window
    void UI_SynchronizeParent() override;

    // OS_EditText
    UTF16String GetText() const override { return GetItem()->GetText(); }
    void SetText(UTF16String const& text) override;
    void AppendText(UTF16String const& text) override;
    void SetFont(wchar_t const* name, float size, UTF16String const* style) override
    {
        GetItem()->SetFont(name, size, style);
    }
    bool CanUndo() const override { return GetItem()->CanUndo(); }
    void Undo() override { GetItem()->Undo(); }
    bool CanRedo() const override { return GetItem()->CanRedo(); }
    void Redo() override { GetItem()->Redo(); }
    bool CanPaste() const override { return GetItem()->CanPaste(); }
    void Paste() override { GetItem()->Paste(); }
    bool CanCopy() const override { return GetItem()->CanCopy(); }
    void Copy() override { GetItem()->Copy(); }
    bool CanCut() const override { return GetItem()->CanCut(); }
    void Cut() override { GetItem()->Cut(); }
    bool CanDelete() const override { return GetItem()->CanDelete(); }
    void Delete() override { GetItem()->Delete(); }
    void SelectAll() override { GetItem()->SelectAll(); }
    void ReplaceSelection(wchar_t const* text) override;
    void SetSelection(std::pair<std::size_t, std::size_t> selection) override
    {
        GetItem()->SetSelection(selection);
    }
    std::pair<std::size_t, std::size_t> GetSelection() override
    {
        return GetItem()->GetSelection();
    }
    void SetColors(drawbot::ColorRGBA const& text, drawbot::ColorRGBA const& background) override;
    void ScrollToEnd() override { GetItem()->ScrollToLine(GetMostLines_()); }
    void ScrollToBegin() override { GetItem()->ScrollToLine(-GetMostLines_()); }
    void ScrollToSelection() override;
    void SetMargins(long left, long top, long right, long bottom) override
    {
        GetItem()->SetMargins(left, top, right, bottom);
    }
    void SetMaximumCharacters(ULong32 count) const override
    {
        GetItem()->SetMaximumCharacters(count);
    }
    void SendTextEditAction(TextEditAction action) override
    {
        OS_EditText::SendTextEditAction(action);
    }

    // A button in the frame around the text is meant for the nearest place of the text.
    bool DoMouseEventBeside_(ui::MouseEvent const& event);

protected:
    // OS_EditText
    void CorrectText_(UTF16String const& text, SetBy by) override;
    void DeleteBeside_(bool forward) override;
    void ReplaceText_(UTF16String const& text) override;
    bool ReportsChanges_() const override { return true; }

    // UI_Node
    void UI_SizeChanged(RectT<float> const& bounds) override;
    void UI_GetOSControlClipRects(ClipRects* rects) const override
    {
        UI_GetEntireOSControlClipRect(*rects);
    }

    OS_EditTextItem_WIN* GetItem();
    OS_EditTextItem_WIN const* GetItem() const;

private:
    // That a text of this length can have. To count them, the control breaks all of a long one.
    long GetMostLines_() const { return static_cast<long>(GetItem()->Send_(WM_GETTEXTLENGTH)) + 1; }

    RectT<float> mLocalRect{0, 0, 0, 0}; // as last asked for
    drawbot::ScOwnedGdiObject<HBRUSH> mBackgroundBrush;
    std::size_t mAppendedAt = 0; // what the owner has added last
};

} // namespace zylui::controls
