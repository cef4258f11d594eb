#pragma once

#include "zylui/controls/ControlMessages.h"
#include "zylui/controls/UI_Button.h"
#include "zylui/ui/OS_ViewContainer.h"

namespace zylui::ui {

// The content of a dialog. It decides what Tab, Return and Escape do there, for which it sees all
// keys before the node with the focus, and keeps the response. Closing is left to the dialog.
class ZYLUI_API UI_DialogViewContainer : public OS_ViewContainer {
public:
    enum Response : int {
        kResponseNone = -1,
        kResponseCancel = 0,
        kResponseOK = 1,
    };
    // Answers whether it has closed the dialog, or keeps it open.
    using PostCloseCallback = boost::shared_ptr<boost::function<bool(Response)>>;

    explicit UI_DialogViewContainer(bool noBackground = false, bool doubleBuffered = true);
    ~UI_DialogViewContainer() override;

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    bool UI_DoPreKeyboardEvent(UI_Node* target, KeyboardEvent const& event) override;
    bool UI_DoKeyboardEvent(UI_Node* target, KeyboardEvent const& event) override;
    bool UI_WantsKeyboardFocus() const override;

    // Return presses the first enabled button with the default look, else the OK button; Escape
    // presses the Cancel button. Connected buttons set the response.
    void SetOkButton(boost::intrusive_ptr<controls::UI_Button> button, bool connect);
    void SetCancelButton(boost::intrusive_ptr<controls::UI_Button> button, bool connect);
    void SetButtons(boost::intrusive_ptr<controls::UI_Button> ok,
        boost::intrusive_ptr<controls::UI_Button> cancel);
    controls::UI_Button* GetOkButton() const { return mOkButton.get(); }
    controls::UI_Button* GetCancelButton() const { return mCancelButton.get(); }
    // The first control for Tab, unless Return would mean something else there; then the button
    // that Return presses. Null without one.
    UI_Node* FindInitialFocus();
    void SetOkButtonOnFocus() { mOkButton->UI_GainKeyboardFocus(kFocusRestored); }
    void SetCancelButtonOnFocus() { mCancelButton->UI_GainKeyboardFocus(kFocusRestored); }

    void DefaultCloseOk();
    void DefaultCloseCancel();
    bool IsDefaultCloseOkHandled() const { return mCloseOkHandled; }
    bool IsDefaultCloseCancelHandled() const { return mCloseCancelHandled; }
    Response GetResponse() const { return mResponse; }
    void SetResponse(Response response) { mResponse = response; }

    void SetPostCloseCallback(PostCloseCallback const& callback) { mPostClose = callback; }
    void SetDialogVisibilityChangedCallback(NotifyFunction const& callback)
    {
        mVisibilityChanged = callback;
    }
    // In place of closing, when there is no button to press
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
    bool IsForTextEdit(UI_Node* target, KeyboardEvent const& event) const;
    bool HandleReturnKey(KeyboardEvent const& event);
    bool HandleEscapeKey(KeyboardEvent const& event);
    void OnReturnKey();
    void OnEscapeKey();
    void OkButtonChanged(controls::UI_ControlChangedMessage* message);
    void CancelButtonChanged(controls::UI_ControlChangedMessage* message);
    void Connect(controls::UI_Button& button,
        void (UI_DialogViewContainer::*handler)(controls::UI_ControlChangedMessage*));
    static controls::UI_Button* FindDefaultButton(UI_Container* container);

    bool mNoBackground;
    bool mCloseOkHandled = false;
    bool mCloseCancelHandled = false;
    bool mTextEditReturnCloses = true;
    bool mReturnWithAnyModifier = false;
    bool mDrawBorder = false;
    bool mPreventPreKeyboard = false;
    boost::intrusive_ptr<controls::UI_Button> mOkButton;
    boost::intrusive_ptr<controls::UI_Button> mCancelButton;
    Response mResponse = kResponseNone;
    PostCloseCallback mPostClose;
    NotifyFunction mVisibilityChanged;
    NotifyFunction mReturnKey;
    NotifyFunction mEscapeKey;
    UI_NodeManager::AddAndRemoveKeyboardEventFilterNode mKeyboardFilter;
    Connections mHeard;
};

} // namespace zylui::ui
