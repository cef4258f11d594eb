#pragma once

#include "zylui/controls/UI_HotText.h"
#include "zylui/entry/UI_TextEdit.h"

#include <memory>

namespace zylui::controls {

class InPlaceEditor;

// In place of a first text: the editor opens on the present value.
constexpr wchar_t const* kNoInitialText = L"???";

// Hot text that can be edited in its place. An editor lies over the text, as a child, until Enter,
// Escape or a click elsewhere hides it, and is removed soon after. It stays for people who only
// look at another window. Owners hear of its changes as those of the hot text.
//
// Subclasses make the editor, and carry the value between it, themselves and the text. What is set
// here of its looks and ways counts for the next editor.
template <class Editor> class ZYLUI_API UI_HotEditControlBaseT : public UI_HotText {
public:
    UI_HotEditControlBaseT();
    ~UI_HotEditControlBaseT() override;

    void SetEditTextFlags(Flags<ULong32> flags) { mEditTextFlags = flags; } // EditTextFlag

    // Whether the editor covers the label too
    bool GetOverwritePostLabel() const { return mOverwritePostLabel; }
    void SetOverwritePostLabel(bool overwrite) { mOverwritePostLabel = overwrite; }

    // Whether the value follows each key, not only the end
    bool GetWantsInPlaceLiveUpdate() const { return mWantsInPlaceLiveUpdate; }
    void SetWantsInPlaceLiveUpdate(bool wants) { mWantsInPlaceLiveUpdate = wants; }

    bool GetAllowEmptyNumberField() const { return mAllowEmptyNumberField; }
    void SetAllowEmptyNumberField(bool allow) { mAllowEmptyNumberField = allow; }

    // Shown while the value is unknown
    UTF16String GetUnknownStateText() const { return mUnknownStateText; }
    void SetUnknownStateText(UTF16String const& text);
    bool GetWasStateUnknownBeforeEdit() const { return mWasUnknownBeforeEdit; }

    // UI_Node
    bool UI_HitTest(PointT<float> const& point) const override;
    bool UI_GainKeyboardFocus(ui::FocusChangeReason reason) override; // Tab opens the editor
    bool UI_DoTimerNotify(Long32 id) override;

    // UI_ControlView
    void SetValueUnknown() override; // in the editor, too

    // AccessibleObject
    bool Acc_GetValue(UTF16String& value) const override; // none while it is unknown
    bool Acc_PutValue(UTF16String const& value) override; // as if people had typed it

    // Opens the editor, with the first text as if people had typed it. It begins a change of the
    // hot text unless one is under way.
    virtual void BeginInPlaceEdit(
        bool beginChange, ui::FocusChangeReason reason, UTF16String const& initialText) = 0;
    virtual bool IsEditingInPlace() const;
    virtual RectT<float> GetEditControlRectF() = 0; // of an editor that leaves the label
    virtual void SetCornerRadius(float radius) { this->SetLook_(radius, mCornerRadius); }
    virtual float GetCornerRadius() const { return mCornerRadius; }
    virtual void EditControlChanged(UI_InteractiveControlChangedMessage* message, bool beginChange);

protected:
    virtual boost::intrusive_ptr<Editor> GetInlineEditControl(bool allowNull);
    virtual ULong32 GetInlineEditControlIndex() const { return 0; } // among the children
    virtual RectT<float> GetFrameForNewEditor_();
    virtual void UpdateEditFromValue() = 0;
    virtual void UpdateValueFromEdit() = 0;
    virtual void UpdateStringFromValue() = 0;

    // UI_ControlView
    void KnownValueStateChanged() override;

    // UI_Node
    void UI_SizeChanged(RectT<float> const& bounds) override;

    Flags<ULong32> GetEditTextFlags_() const { return mEditTextFlags; }
    Editor* FindEditor_() const // null when there is none
    {
        return const_cast<UI_HotEditControlBaseT*>(this)->GetInlineEditControl(true).get();
    }

    // Takes over what the editor says. What UpdateValueFromEdit() sets meanwhile leaves that alone.
    void TakeFromEditor_();
    bool IsTakingFromEditor_() const { return mTaking > 0; }

    // For setters: the editor shows the new value, unless people have typed over it.
    void HandleSet_();

    // For BeginInPlaceEdit(), which removes the last editor, makes a new one and opens that: it
    // becomes a child, is listened to and gets the focus.
    void RemoveInPlaceEditControl(bool removeTimer);
    void OpenEditor_(
        boost::intrusive_ptr<Editor> const& editor, bool beginChange, ui::FocusChangeReason reason);

private:
    Flags<ULong32> mEditTextFlags;
    bool mOverwritePostLabel = true;
    bool mWantsInPlaceLiveUpdate = true;
    float mCornerRadius = 0;
    UTF16String mUnknownStateText;
    bool mWasUnknownBeforeEdit = false;
    UTF16String mTextBeforeEdit; // in the editor
    bool mAllowEmptyNumberField = false;
    int mTaking = 0;
    std::unique_ptr<InPlaceEditor> const mEditor;
};

// Instances for other editors stand in the headers that use them, and at the end of the source.
extern template class UI_HotEditControlBaseT<UI_TextEdit>;

} // namespace zylui::controls
