#pragma once

#include "zylui/controls/OS_EditTextT.h"
#include "zylui/ui/UI_SubView.h"

namespace zylui::controls {

// Stands for the edit control that a host's factory did not make: an empty text that stays empty.
class NoEditText : public OS_EditTextT<ui::UI_SubView> {
public:
    using OS_EditTextT::OS_EditTextT;

    // UI_Node
    bool UI_WantsKeyboardFocus() const override { return false; }

    // OS_EditText
    UTF16String GetText() const override { return {}; }
    void SetText(UTF16String const&) override { }
    void AppendText(UTF16String const&) override { }
    void SetFont(wchar_t const*, float, UTF16String const*) override { }
    bool CanUndo() const override { return false; }
    void Undo() override { }
    bool CanRedo() const override { return false; }
    void Redo() override { }
    bool CanPaste() const override { return false; }
    void Paste() override { }
    bool CanCopy() const override { return false; }
    void Copy() override { }
    bool CanCut() const override { return false; }
    void Cut() override { }
    bool CanDelete() const override { return false; }
    void Delete() override { }
    void SelectAll() override { }
    void SetSelection(std::pair<std::size_t, std::size_t>) override { }
    std::pair<std::size_t, std::size_t> GetSelection() override { return {0, 0}; }
    void ScrollToEnd() override { }
    void ScrollToBegin() override { }
    void SetMargins(long, long, long, long) override { }
    void SetMaximumCharacters(ULong32) const override { }

protected:
    void SendTextEditAction(TextEditAction) override { }
};

} // namespace zylui::controls
