#pragma once

#include "zylui/controls/ControlMessages.h"
#include "zylui/controls/UI_Button.h"
#include "zylui/ui/OS_ViewContainer.h"

#include <map>

namespace zylui::ui {

// The content of a dialog. It decides what Tab, Return and Escape do there, whichever control has
// the focus, and keeps the response. Only buttons and texts of several lines take Return before.
// Closing is left to the dialog.
class ZYLUI_API UI_DialogViewContainer : public OS_ViewContainer {
public:
    enum Response : int {
        kResponseNone = -1,
        kResponseCancel = 0,
        kResponseOK = 1,
    };
    // Answers true when it keeps the dialog open, or has closed it by itself.
    using PostCloseCallback = boost::shared_ptr<boost::function<bool(Response)>>;

    explicit UI_DialogViewContainer(bool noBackground = false, bool doubleBuffered = true);

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    bool UI_DoPreKeyboardEvent(UI_Node* target, KeyboardEvent const& event) override;
    bool UI_DoKeyboardEvent(UI_Node* target, KeyboardEvent const& event) override;
    PressWhileTyping UI_DoPressWhileTyping(UI_Node* target) override;
    bool UI_WantsKeyboardFocus() const override { return true; }

    // Return presses the first button with the default look that people could press, else the OK
    // button; Escape presses the Cancel button. Connected buttons set the response.
    void SetOkButton(boost::intrusive_ptr<controls::UI_Button> button, bool connect);
    void SetCancelButton(boost::intrusive_ptr<controls::UI_Button> button, bool connect);
    void SetButtons(boost::intrusive_ptr<controls::UI_Button> ok,
        boost::intrusive_ptr<controls::UI_Button> cancel);
    controls::UI_Button* GetOkButton() const { return mOkButton.get(); }
    controls::UI_Button* GetCancelButton() const { return mCancelButton.get(); }
    void SetOkButtonOnFocus() { mOkButton->UI_GainKeyboardFocus(kFocusRestored); }
    void SetCancelButtonOnFocus() { mCancelButton->UI_GainKeyboardFocus(kFocusRestored); }

    // Sets the response and asks the post-close callback
    void DefaultCloseOk() { Ask_(kResponseOK); }
    void DefaultCloseCancel() { Ask_(kResponseCancel); }
    bool IsDefaultCloseOkHandled() const { return mHandled[kResponseOK]; }
    bool IsDefaultCloseCancelHandled() const { return mHandled[kResponseCancel]; }
    Response GetResponse() const { return mResponse; }
    void SetResponse(Response response) { mResponse = response; }

    void SetPostCloseCallback(PostCloseCallback const& callback) { mPostClose = callback; }
    void SetDialogVisibilityChangedCallback(NotifyFunction const& callback)
    {
        mVisibilityChanged = callback;
    }
    // In place of closing, when there is no button to press. What people type is theirs to end.
    void SetOnReturnKeyCallBack(NotifyFunction const& callback) { mReturnKey = callback; }
    void SetOnEscapeKeyCallBack(NotifyFunction const& callback) { mEscapeKey = callback; }

    bool GetTextEditReturnClosesDialog() const { return mTextEditReturnCloses; }
    void SetTextEditReturnClosesDialog(bool closes) { mTextEditReturnCloses = closes; }
    void AllowUnmodifiedEnterAndReturnKeys(bool allow) { mReturnWithAnyModifier = allow; }
    void PreventHandlingPreKeyboardEvents(bool prevent) { mPreventPreKeyboard = prevent; }
    void SetDrawBorder(bool draw) { mDrawBorder = draw; }

protected:
    // UI_Node
    void UI_NodeChanged(NodeChange change) override;
    void UI_SizeChanged(RectT<float> const& bounds) override;

private:
    friend class OS_Dialog;
    friend class UI_Dialog;

    // A press on the button calls this, in place of what it called for the same answer before.
    void SetButton_(Response answer, boost::intrusive_ptr<controls::UI_Button> const& button,
        MessageCallback const& pressed);
    // The first control for Tab, unless that is a button; then the one that Return presses. Null
    // without one.
    UI_Node* FindInitialFocus_();
    bool Ask_(Response response); // whether the dialog may close
    bool IsOwnerAnswering_(Response response) const;
    // When the dialog ends after an Escape, what people were typing is taken back. If a question
    // stays, they go on, and nothing is lost.
    void NoteEscape_() { mLastKey = kResponseCancel; }
    void DialogEnds_();
    void TakeBackInPalette_(); // which stays after a Cancel

    bool IsForTextEdit_(UI_Node* target, KeyboardEvent const& event) const;
    bool Answer_(Response answer, UI_Node* focused, KeyboardEvent const& event);
    void Press_(Response answer, Flags<unsigned char> modifiers);
    controls::UI_Button* FindOkButton_(); // for Return
    static controls::UI_Button* FindDefaultButton(UI_Container* container);

    bool mNoBackground;
    bool mHandled[2] = {}; // by response
    bool mTextEditReturnCloses = true;
    bool mReturnWithAnyModifier = false;
    bool mDrawBorder = false;
    bool mPreventPreKeyboard = false;
    Flags<unsigned char> mAsked; // the responses that the owner is answering
    boost::intrusive_ptr<controls::UI_Button> mOkButton;
    boost::intrusive_ptr<controls::UI_Button> mCancelButton;
    Response mResponse = kResponseNone;
    Response mLastKey = kResponseNone; // what people answered by it, unless the dialog ended
    PostCloseCallback mPostClose;
    NotifyFunction mVisibilityChanged;
    NotifyFunction mReturnKey;
    NotifyFunction mEscapeKey;
    UI_NodeManager::AddAndRemoveKeyboardEventFilterNode mKeyboardFilter;
    std::map<std::pair<controls::UI_Button const*, Response>, Connections> mPresses;
};

} // namespace zylui::ui
