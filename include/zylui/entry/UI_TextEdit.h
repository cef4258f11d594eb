#pragma once

#include "zylui/controls/OS_EditText.h"
#include "zylui/controls/UI_InteractiveControlView.h"
#include "zylui/controls/UI_TextControlBase.h"
#include "zylui/themes/Theme.h"

#include <optional>

namespace zylui::controls {

class DrawTextEditParameters;

// How people ended the editing of a field.
enum TextEditSessionEnd : int {
    kTextEditSessionEnd_Committed = 0, // with Enter
    kTextEditSessionEnd_Cancelled = 1, // with Escape
    kTextEditSessionEnd_FocusLost = 2, // by going elsewhere
};

// A field to type in, of one line or of many. An interactive change lasts from the moment that it
// gets the focus until Enter, Escape or another control ends it. NotifyWhenChangedInteractively()
// follows the typing. NotifyWhenChanged() gets the result: one UI_ControlChangedMessage at the end,
// and only for a new text. Owners also hear it before people choose something elsewhere, in
// whichever window of the program, while the editing goes on. A command that ends the editing of
// the present field, such as Save, lets people go on, too:
//
//     utility::KeyFocusLock const goesOn; // of ui/KeyboardFocus.h
//     if (ui::UI_Node* const focused = ui::UI_Node::UI_GetKeyboardFocusLeafNode())
//         focused->UI_LoseKeyboardFocus();
//
// Setters set, also while people type. Only a timer or another thread that sets the text from
// before they typed takes nothing from them (Draft.h). When an owner corrects a step, such as to
// capitals, the caret stays where it is. With GoOnFromHere() he knows the present text, so that a
// Revert command replaces what is half typed, and a late answer clears it.
//
// An owner who refuses the result calls ui::UI_RestoreFocus() in NotifyWhenChanged(), and people
// type on at the caret. When they leave it as it is, the last one is back, as by Escape: he tells
// them once, and they can go. What he sets meanwhile, such as the next record, ends that. A dialog
// stays open however often they press OK, and of a text that they give up by Cancel he hears
// nothing. Who accepts it and only keeps people there after Enter calls SetFinishesOnEnter(false).
//
// While the value is unknown a text such as "?" shows, which is gone when the editing begins.
class ZYLUI_API UI_TextEdit : public UI_InteractiveControlView, public UI_TextControlBase {
public:
    using EditEndCallback =
        boost::shared_ptr<boost::function<void(TextEditSessionEnd end, UI_TextEdit* edit)>>;

    explicit UI_TextEdit(Flags<ULong32> editFlags = Flags<ULong32>(), // EditTextFlag
        EditTextAlignment alignment = kEditTextAlignment_Left, bool isCustomControl = false);

    // The owner's own texts are not told as changes, and leave an unknown value unknown. Escape
    // goes back to the last one that is no correction. In notes people go on where they read or
    // write if more than half of the text stays, such as where a number changes. Any other text
    // begins at its top. What is appended stays in any case, and who reads at the end sees it.
    // Lines end in CR LF, which are two characters of a selection, too.
    UTF16String GetValue() const;
    void SetValue(UTF16String const& text);
    void AppendText(UTF16String const& text);

    UTF16String GetUnknownStateText() const { return mUnknownStateText; }
    void SetUnknownStateText(UTF16String const& text);

    std::pair<std::size_t, std::size_t> GetSelection() { return mTextEdit->GetSelection(); }
    void SetSelection(std::pair<std::size_t, std::size_t> selection) // start, end
    {
        mTextEdit->SetSelection(selection);
    }
    void SelectAll() { mTextEdit->SelectAll(); }
    void ScrollToEnd() { mTextEdit->ScrollToEnd(); }
    void ScrollToBegin() { mTextEdit->ScrollToBegin(); }
    void ScrollToSelection() { mTextEdit->ScrollToSelection(); }

    // What people could do as well, and is told like that
    void ReplaceSelection(wchar_t const* text); // null deletes it
    bool CanUndo() const { return mTextEdit->CanUndo(); }
    void Undo() { Run(&OS_EditText::Undo); }
    bool CanRedo() const { return mTextEdit->CanRedo(); }
    void Redo() { Run(&OS_EditText::Redo); }
    bool CanPaste() const { return mTextEdit->CanPaste(); }
    void Paste() { Run(&OS_EditText::Paste); }
    bool CanCopy() const { return mTextEdit->CanCopy(); }
    void Copy() { mTextEdit->Copy(); }
    bool CanCut() const { return mTextEdit->CanCut(); }
    void Cut() { Run(&OS_EditText::Cut); }
    bool CanDelete() const { return mTextEdit->CanDelete(); }
    void Delete() { Run(&OS_EditText::Delete); }

    Flags<ULong32> GetFlags() const { return mTextEdit->GetEditTextFlags(); }
    bool IsMultiline() const { return GetFlags().IsSet(kEditTextFlag_Multiline); }
    void SetMaximumCharacters(ULong32 count) const { mTextEdit->SetMaximumCharacters(count); }

    // Without it the editing goes on after Enter, as in a search bar. Then only a function of
    // InstallCommitChangedNotifyFunction() hears of Enter, and the result comes when people leave.
    bool GetFinishesOnEnter() const { return mTextEdit->GetFinishesOnEnter(); }
    void SetFinishesOnEnter(bool finishes) { mTextEdit->SetFinishesOnEnter(finishes); }

    // Whether a press anywhere else ends the editing, also where no control takes the focus
    void SetLoseFocusOnPreMouse(bool loses) { mLoseFocusOnPreMouse = loses; }

    void TellResultSoFar_(); // to the owner, while people type on
    void RefuseResult_(); // which he has just heard, and people are here again
    void TakeBackResult_(); // which he refuses though nobody can come back here
    void TypeOn_(); // people press a key here while an owner who hears of the end takes his time

    // Whether people edit here. They still do while they look at another window, such as a dialog.
    bool IsEditing() const { return mPhase == kEditing_ || mPhase == kGoingOn_; }

    // Whether the owner has heard that they begin, and not yet of an end
    bool IsChangeOpen_() const { return IsEditing() && IsChanging_(); }

    // Whether people have typed what is there, and neither they nor the owner have set it since
    bool HasTyped_() const { return GetDraft_().IsTyped(); }

    // Whether the editing gave a new value, which the owner hears of after its end
    bool HasNewValue_() const { return GetDraft_().IsResult(GetFieldValue_()); }

    // Whether Escape would bring back another one, of which the owner may have heard before
    bool CanTakeBack_() const { return !(GetFieldValue_() == GetDraft_().GetFallback()); }

    // Whether people go on typing while all hear of the end, or someone has sent them back
    bool BeginsAgain_() const;

    // Also where people have only looked. A result is refused in NotifyWhenChanged(): by now all
    // have it.
    void NotifyWhenEditEnds(EditEndCallback callback) { mEditEndCallbacks.Add(callback); }
    void InstallCommitChangedNotifyFunction(CommitChangedFunction function); // Enter and Escape

    // The frame
    bool ShouldDisplayBorder() const { return mDisplayBorder; }
    void SetDisplayBorder(bool display) { SetLook_(display, mDisplayBorder); }
    float GetCornerRadius() const { return mCornerRadius; }
    void SetCornerRadius(float radius) { SetLook_(radius, mCornerRadius); }
    bool GetErrorState() const { return mErrorState; }
    void SetErrorState(bool error) { SetLook_(error, mErrorState); }

    // Room between the text and the frame: pixels on its sides, and two choices of insets, which
    // count from the next layout on.
    void SetMargins(Long32 left, Long32 top, Long32 right, Long32 bottom)
    {
        mTextEdit->SetMargins(left, top, right, bottom);
    }
    void SetMargins(Long32 left, Long32 right) { SetMargins(left, 0, right, 0); }
    void SetUseAddonViewInset(bool use) { mUseAddonViewInset = use; }
    void SetUseLeanViewInset(bool use) { mUseLeanViewInset = use; }

    // Up to two views beside the text, each as wide as it comes, such as an icon or a button. They
    // hide where the field is too narrow for them.
    void SetupAddonViews(boost::intrusive_ptr<ui::UI_SubView> const& addon, bool addonIsToLeft,
        boost::intrusive_ptr<ui::UI_SubView> const& secondary);
    void UpdateAddonViews() { UI_SizeChanged(UI_GetLocalRectF(false)); }
    void RemoveAddonViews();

    // The text's font, of the theme until it is set
    void SetFont(wchar_t const* name, float size, UTF16String const* style = nullptr);
    void GetFont(UTF16String& name, UTF16String& style, float& size) const;
    void SetCustomTextColor(drawbot::ColorRGBA const& color, bool whileDisabled);
    void ClearCustomTextColor(bool whileDisabled);

    static void Draw(DrawTextEditParameters const& params, drawbot::Drawbot* drawbot);

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    bool UI_DoPreMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;
    bool UI_InvalidateOnMouseOverChange(bool) const override { return !IsDisabled(); }
    // A subclass that answers true to the key of a letter has used it, and it types nothing. To
    // keep letters from shortcuts around the field, have those ask UI_TextEditControlHasFocus().
    bool UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event) override;
    bool UI_GainKeyboardFocus(ui::FocusChangeReason reason) override; // hands it to the text
    void UI_SetToolTip(UTF16String const& text, Long32 width = 400) override;
    PointT<float> UI_GetRecommendedSize(drawbot::Drawbot* drawbot) const override;
    void CommitChangeTransaction(CommitChangeReason reason) override;
    void measure(orrivan::extents_t& extents) override;

    // ThemeClient
    void SetCustomFontSize(unsigned long long id, float size) override;
    void UI_ThemeUpdated(Flags<ULong32> flags) override;

    // UI_ControlView
    void SetValueUnknown() override;
    bool UI_AllowsSingleKeyMnemonic() const override { return false; }
    using UI_InteractiveControlView::SetValueKnown; // leaves the text as it is

    // UI_TextControlBase
    void SetLabelText(UTF16String const& text) override { SetValue(text); }
    UTF16String GetLabelText() const override { return GetValue(); }
    RectT<float> GetLabelTextRect() const override { return UI_GetLocalRectF(false); }
    float GetFontSize() const override { return GetThemeFontSize(GetFontSizeId()); }
    void SetFontSizeId(std::size_t id) override;
    void SetFontName(UTF16String const& name) override { SetFont(name.c_str(), GetFontSize()); }
    UTF16String GetFontName() const override { return mFontName; }
    void SetFontStyleName(UTF16String const& style) override;
    UTF16String GetFontStyleName() const override { return mFontStyleName; }
    void TextControlPropertyChanged() override { UI_InvalidateAll(); }

    // AccessibleObject
    bool Acc_GetName(UTF16String& name) const override;
    bool Acc_GetValue(UTF16String& value) const override;
    bool Acc_GetRole(accessibility::Role& role) const override;
    bool Acc_GetState(Flags<ULong32>& state) const override;
    bool Acc_PutValue(UTF16String const& value) override; // as if people had typed it
    bool Acc_GetPlatformWindow(HWND& window) const override;

    virtual void SetValueOverride(UTF16String const&) { } // for subclasses: SetValue changed it
    virtual void SetCustomFontSize(float size) { SetFont(mFontName.c_str(), size); }

    // While people edit: the owner knows what is there, which Escape brings back from now on.
    virtual void GoOnFromHere() { KeepValue_(); }

protected:
    friend class DrawTextEditParameters;

    OS_EditText* GetTextEdit() { return mTextEdit; }
    OS_EditText const* GetTextEdit() const { return mTextEdit; }
    boost::intrusive_ptr<ui::UI_Node> GetTextEditContainer() { return mTextEditContainer; }
    boost::intrusive_ptr<ui::UI_Node const> GetTextEditContainer() const
    {
        return mTextEditContainer;
    }

    // For subclasses that fill the places beside the text themselves. The primary one is on the
    // right unless it is told otherwise, the other one opposite. Widths count from the next layout.
    boost::intrusive_ptr<ui::UI_SubView> GetAddonSubView() const { return mAddon; }
    boost::intrusive_ptr<ui::UI_SubView> GetSecondaryAddonSubView() const { return mSecondary; }
    void SetAddonSubviewWidth(float width) { mAddonWidth = width; }
    void SetSecondaryAddonSubviewWidth(float width) { mSecondaryWidth = width; }
    bool GetAddonSubViewIsToLeft() const { return mAddonIsToLeft; }
    void SetAddonSubViewIsToLeft(bool isToLeft) { mAddonIsToLeft = isToLeft; }

    // What a subclass has in front of the text and over it. Counts from the next layout.
    void SetTextInset_(PointT<float> const& inset) { mTextInset = inset; }

    void UpdateFont() { SetFont(mFontName.c_str(), GetFontSize()); }
    void UpdateColors(bool = false);

    // The editing. It begins before the "begin" message and is over before the one that tells its
    // end, whatever listeners do in between: open a dialog, move the focus, or begin anew. Each has
    // one beginning and one end.
    void BeginNextChange_(); // with what people do after a result, while they edit
    void ChangeInOneStep_(SetNewValue_ const& set, UI_InteractiveControlChangedMessage& step);
    void TypeAtOnce_(SetNewValue_ const& type); // what people say, read out or choose
    void GoOnEditing_();
    void KeepValue_() { GetDraft_().Begin(GetFieldValue_()); } // the owner knows it now

    // For what the owner sets, which ends the refusal of a result. But while he still hears of
    // that, such as with his message open, a timer brings the value from before in vain.
    bool IsSetInVain_(FieldValue const& value);
    Draft<FieldValue>& GetDraft_() { return mTextEdit->mDraft; }
    Draft<FieldValue> const& GetDraft_() const { return mTextEdit->mDraft; }

    // Changes the text and nothing else, such as for a value that follows the typing. While people
    // edit, the caret stays where it is. Answers whether it was another text.
    bool ShowText_(UTF16String const& text);

    void ShowUnknown_(); // likewise

    // A subclass that rewrites the text at the end, such as "12." to "12", does so in here. Who
    // goes on there types on in the text from before, unless the owner has set another value.
    template <class Rewrite> void RewriteAtEnd_(Rewrite const& rewrite)
    {
        bool const isTyped = HasTyped_();
        LeftText_ left{GetValue(), GetSelection(), {}};
        rewrite();
        left.shown = GetValue();
        if (isTyped)
            mLeft = left;
    }

    // What the text stands for. Subclasses may know more of it.
    virtual FieldValue GetFieldValue_() const;

    // For texts that people choose in place of typing them, such as with a button. The owner is
    // told at once, and editing that is under way goes on from there.
    void SetValueByUser_(UTF16String const& text);

    // Whether the value is the text, and an unknown one becomes known with any that people type.
    // Who has another value overrides SetLabelText(), too, which then is what SetValue() does.
    virtual bool AcceptsAnyText_() const { return true; }

    void TextMessageNotify(TextEditAction action, OS_EditText* edit);
    void SendTextEditSessionEnd(TextEditSessionEnd end);

    // UI_Node
    void UI_SizeChanged(RectT<float> const& bounds) override;
    void UI_DisabledStateChanged() override;
    void UI_NodeChanged(NodeChange change) override;
    void UI_FocusChanged(ui::FocusChangeReason reason) override;

private:
    friend class InPlaceEditor;
    friend class ui::TypingKeeper;

    struct LeftText_ { // where people were as the editing ended, and may go on
        UTF16String text;
        std::pair<std::size_t, std::size_t> selection;
        UTF16String shown; // in its place
    };
    enum Phase_ : unsigned char {
        kNotEditing_,
        kEditing_,
        kGoingOn_, // people type on after a result: listeners hear that the next change begins
        kEnding_, // listeners hear of the end
        kEndingToBeginAgain_, // and the text has got the focus back meanwhile
    };

    UTF16String WithLineEndings_(UTF16String text) const; // as the edit control keeps it
    bool ShowsUnknownStateText_() const;
    float GetNativeFontSize_() const;
    void ThemeChanged();
    void LayOut_(RectT<float> const& bounds);
    void Run(std::function<void(OS_EditText& edit)> const& command);
    bool BeginEditing_();
    void EndEditing_(TextEditSessionEnd end);
    bool TellEnd_(bool hasAsked, std::function<void()> const& tell); // true if one sends them back
    bool TakeBackRefused_();
    void TellResult_(Draft<FieldValue> const& draft);
    void GoOnAtCaret_(); // also for who hears of the end
    LeftText_ GetLeftText_(); // or where they are, when the owner has set another one
    void GoOnWithLeftText_();
    ui::UI_Node& GetCaretNode_(); // has the focus while people type
    void GiveUpFocus_(TextEditSessionEnd end);

    float mNativeFontSize = 0; // in pixels of the window
    bool mDisplayBorder = true;
    bool mErrorState = false;
    UTF16String mFontName{OS_EditText::GetDefaultFontName()};
    UTF16String mFontStyleName;
    std::optional<LeftText_> mLeft;
    std::optional<ui::UI_NodeManager::AddAndRemoveMouseEventFilterNode>
        mPresses; // elsewhere end the editing
    boost::intrusive_ptr<ui::UI_SubView> mAddon{new ui::UI_SubView};
    float mAddonWidth = 0;
    boost::intrusive_ptr<ui::UI_SubView> mSecondary{new ui::UI_SubView};
    float mSecondaryWidth = 0;
    bool mAddonIsToLeft = false;
    PointT<float> mTextInset;
    float mCornerRadius = 0;
    bool mUseLeanViewInset = false;
    bool mUseAddonViewInset = true;

    Phase_ mPhase = kNotEditing_;

    UTF16String mUnknownStateText{L"?"};
    zylcore::utility::SharedFunctions<EditEndCallback> mEditEndCallbacks;
    Connections mHeard;
    boost::intrusive_ptr<ui::UI_Node> mTextEditContainer;
    OS_EditText* mTextEdit = nullptr; // in the container
    bool mLoseFocusOnPreMouse = true;
    bool mIsAskingText = false; // to take the focus
    bool const mIsCustomControl;
};

} // namespace zylui::controls
