#pragma once

#include "zylui/controls/ButtonInputCapture.h"
#include "zylui/controls/ModKeyChoiceT.h"
#include "zylui/controls/UI_ColorChangeSupport.h"
#include "zylui/controls/UI_InteractiveControlView.h"

#include <optional>

namespace zylui::drawbot {
class Drawbot;
}

namespace zylui::controls {

class DrawButtonFace;
class DrawButtonParameters;

// The base of everything that is pressed. A click, an activating key, the mnemonic and assistive
// programs all end in PerformAction(), which tells the owners; subclasses say what a press changes
// and paint. Tab reaches a button only after SetWantsKeyboardFocus(true), also in dialogs.
//
// NotifyWhenChanged() gets a UI_ButtonChangedMessage for each press. While the button is held,
// NotifyWhenChangedInteractively() gets one kContinueChange after the other.
//
// A spring-loaded button comes up again by itself, so its value is always off. Any other one stays
// down until the next press.
class ZYLUI_API UI_Button : public UI_InteractiveControlView, public UI_ColorChangeSupport {
public:
    enum DropAction : int {
        kDropEnter = 0,
        kDropOver = 1,
        kDropLeave = 2,
        kDropDrop = 3,
    };
    struct DropSupportData {
        datatransfer::OS_ReceiveData* data;
        Long32* effect; // null when the drag leaves
    };
    using DragSupportFunction =
        boost::shared_ptr<boost::function<bool(DropAction, DropSupportData*)>>;

    UI_Button();

    static double GetDefaultButtonRepeatDelay() { return 0.25; } // seconds
    static float GetDefaultButtonRepeatInterval() { return 0.05f; }
    static float GetDefaultCornerRadius() { return 0; }

    ButtonValue GetValue() const { return mValue; }
    void SetValue(ButtonValue value);
    bool IsSpringLoaded() const { return mSpringLoaded; }
    void SetSpringLoaded(bool springLoaded) { SetLook_(springLoaded, mSpringLoaded); }

    // Act on the press itself instead of following the mouse to the release, or on a release that
    // no press on this button came before.
    bool GetNotificationOnMouseDown() const { return mNotificationOnMouseDown; }
    void SetNotificationOnMouseDown(bool notify) { mNotificationOnMouseDown = notify; }
    bool GetNotificationOnMouseUp() const { return mNotificationOnMouseUp; }
    void SetNotificationOnMouseUp(bool notify) { mNotificationOnMouseUp = notify; }

    bool GetChangeFocusOnClick() const { return mChangeFocusOnClick; }
    void SetChangeFocusOnClick(bool change) { mChangeFocusOnClick = change; }

    // Enter presses the button too while it has the focus, as it does those with a text or picture.
    bool GetSupportLegacyWindowsKeyboardActivation() const { return mActivateOnEnter; }
    void SetSupportLegacyWindowsKeyboardActivation(bool support) { mActivateOnEnter = support; }

    // The look, for the painters
    bool GetDefaultAppearance() const { return mDefaultAppearance; }
    void SetDefaultAppearance(bool isDefault) { SetLook_(isDefault, mDefaultAppearance); }
    float GetCornerRadius() const { return mCornerRadius; }
    void SetCornerRadius(float radius) { SetLook_(radius, mCornerRadius); }
    std::pair<float, float> GetStrokeSizes() const { return mStrokeSizes; } // second: when default
    void SetStrokeSizes(std::pair<float, float> sizes) { SetLook_(sizes, mStrokeSizes); }
    PointT<float> GetDownOffset() const { return mDownOffset; } // of the content, while down
    void SetDownOffset(PointT<float> const& offset) { SetLook_(offset, mDownOffset); }
    PointT<float> GetContentOffset() const { return mContentOffset; }
    void SetContentOffset(PointT<float> const& offset) { SetLook_(offset, mContentOffset); }

    // Always, never, or as the state asks for it. False only ends the mode of the same name.
    bool ShouldDisplayBorderNever() const { return mBorderMode == kDisplayNever_; }
    void SetDisplayBorderNever(bool never) { SetMode_(mBorderMode, kDisplayNever_, never); }
    bool ShouldDisplayBorderAlways() const { return mBorderMode == kDisplayAlways_; }
    void SetDisplayBorderAlways(bool always) { SetMode_(mBorderMode, kDisplayAlways_, always); }
    bool ShouldDisplayContainerNever() const { return mContainerMode == kDisplayNever_; }
    void SetDisplayContainerNever(bool never) { SetMode_(mContainerMode, kDisplayNever_, never); }
    bool ShouldDisplayContainerAlways() const { return mContainerMode == kDisplayAlways_; }
    void SetDisplayContainerAlways(bool always)
    {
        SetMode_(mContainerMode, kDisplayAlways_, always);
    }

    bool ShouldDisplayChromelessNormalState() const { return mChromelessNormalState; }
    void SetDisplayChromelessNormalState(bool chromeless) { mChromelessNormalState = chromeless; }
    bool ShouldDrawInnerBevelOutline() const { return mDrawInnerBevelOutline; }
    void SetDrawInnerBevelOutline(bool draw) { mDrawInnerBevelOutline = draw; }
    bool ShouldDrawOuterBevelOutline() const { return mDrawOuterBevelOutline; }
    void SetDrawOuterBevelOutline(bool draw) { mDrawOuterBevelOutline = draw; }
    bool ShouldDrawInnerGradient() const { return mDrawInnerGradient; }
    void SetDrawInnerGradient(bool draw) { mDrawInnerGradient = draw; }
    bool ShouldInsetUndrawnSpace() const { return mInsetUndrawnSpace; }
    void SetInsetUndrawnSpace(bool inset) { mInsetUndrawnSpace = inset; }

    static void Draw(DrawButtonParameters const& params, drawbot::Drawbot* drawbot);

    bool IsButtonCaptured() const; // held by the mouse

    // A tool tip for while these modifier keys are held; it shows from their next change on.
    void InsertModifiedToolTip(Flags<unsigned char> modifiers, UTF16String const& text);

    // UI_ControlView
    void SetDownState(bool down) override;

    // UI_Node
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;
    bool UI_InvalidateOnMouseOverChange(bool) const override { return !IsDisabled(); }
    bool UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event) override;
    bool UI_GainKeyboardFocus(ui::FocusChangeReason reason) override;
    void UI_SetToolTip(UTF16String const& text, Long32 width = 400) override;
    void UI_Draw(drawbot::Drawbot* drawbot) const override = 0;

    // AccessibleObject
    bool Acc_ProvidesNameForSelf() const override { return true; }
    bool Acc_GetName(UTF16String& name) const override; // label, tool tip or node ID
    bool Acc_GetState(Flags<ULong32>& state) const override;
    bool Acc_GetDefaultActionDescription(UTF16String& description) const override;
    bool Acc_DoDefaultAction() override;

    // UI_DragDropHandler. The button looks pressed while it would take what is dragged over it.
    bool UI_WantsDragDropEvents() const override;
    bool UI_HandleDragEnter(
        PointT<float> point, datatransfer::OS_ReceiveData& data, Long32& effect) override;
    bool UI_HandleDragOver(
        PointT<float> point, datatransfer::OS_ReceiveData& data, Long32& effect) override;
    void UI_HandleDragLeave(datatransfer::OS_ReceiveData& data) override;
    bool UI_HandleDrop(
        PointT<float> point, datatransfer::OS_ReceiveData& data, Long32& effect) override;

    // Presses the button. Interactive listeners hear of it only when interactive.
    virtual void PerformAction(bool value, Flags<unsigned char> modifiers, bool interactive);
    virtual void SetWantsDragDropEvents(bool wants) { mWantsDragDropEvents = wants; }
    virtual void SetDragSupportFxn(DragSupportFunction const& function) { mDragSupport = function; }

protected:
    // The press or release of an activating key. Answers whether it was used.
    virtual bool HandleControlActivateViaKeyboard(ui::KeyboardEvent const& event);
    virtual void SendButtonChangedMessage(Flags<unsigned char> modifiers);
    virtual void ModKeyChanged(Flags<unsigned char> modifiers); // once enabled

    virtual bool IsPressedByEnter_() const { return mActivateOnEnter; }

    bool IsInWindow_() const { return UI_GetTimerManager(false) != nullptr; }

    bool GetModifierKeyCallbackEnabled() const { return mModifierKeyCallbackEnabled; }
    void SetModifierKeyCallbackEnabled(bool enabled);

    // Draw() with what a painter has for the face
    static void DrawWithFace_(
        DrawButtonParameters const& params, DrawButtonFace const& face, drawbot::Drawbot* drawbot);

    // In a dialog the button with the focus looks like the default button.
    void ShowFocusInDialog_(DrawButtonParameters& params) const;

    // Lets go of an activating key when the focus has gone.
    void ButtonFocusChangedHandler(UI_Node* node, ui::FocusChangeReason reason);

    // For Acc_DoDefaultAction()
    bool PressForReader_(bool value, bool interactive);

    // For buttons that show a press before they take it as their value and tell of it
    bool TellsLater_() const { return mTellsLater; }
    void SetTellsLater_(bool later) { mTellsLater = later; }

    // UI_Node
    void UI_FocusChanged(ui::FocusChangeReason reason) override;
    void UI_NodeChanged(NodeChange change) override;

private:
    friend class ButtonInputCapture;

    enum DisplayMode_ : int {
        kDisplayByState_ = 0,
        kDisplayAlways_ = 1,
        kDisplayNever_ = 2,
    };

    void SetMode_(DisplayMode_& member, DisplayMode_ mode, bool on);
    bool Press_(ui::MouseEvent const& event);
    bool Release_(ui::MouseEvent const& event);
    void UndoKeyboardPress_();
    bool ShowsPress_() const
    {
        return mKeyboardPress || mTellsLater || mDownBeforeDrag || IsButtonCaptured();
    }
    // Acts on a press that shows this value
    void ActOnPress_(bool value, Flags<unsigned char> modifiers);
    bool HasDragSupport_() const { return mDragSupport && *mDragSupport; }
    bool CallDragSupport_(
        DropAction action, datatransfer::OS_ReceiveData& data, Long32* effect) const;
    void RestoreDownStateAfterDrag_();

    Flags<unsigned char> mModifiers; // as last heard
    ModKeyChoiceT<UTF16String> mToolTips;
    bool mWantsDragDropEvents = false;
    DragSupportFunction mDragSupport;
    Connections mModifierKeyFunctions;
    bool mModifierKeyCallbackEnabled = false;
    ButtonValue mValue = kButtonOff;
    bool mSpringLoaded = true;
    bool mNotificationOnMouseDown = false;
    bool mNotificationOnMouseUp = false;
    bool mDefaultAppearance = false;
    bool mChangeFocusOnClick = true;
    bool mActivateOnEnter = false;
    float mCornerRadius = GetDefaultCornerRadius();
    std::pair<float, float> mStrokeSizes{1.f, 2.f};
    PointT<float> mDownOffset;
    PointT<float> mContentOffset;
    bool mKeyboardPress = false; // an activating key is held
    bool mTellsLater = false;
    bool mIsActionDue = false; // nobody has said yet how a press leaves the button
    DisplayMode_ mBorderMode = kDisplayByState_;
    DisplayMode_ mContainerMode = kDisplayByState_;
    bool mChromelessNormalState = false;
    bool mDrawInnerBevelOutline = true;
    bool mDrawOuterBevelOutline = true;
    bool mDrawInnerGradient = true;
    bool mInsetUndrawnSpace = true;
    std::optional<bool> mDownBeforeDrag; // while a drag that it takes is over it
};

} // namespace zylui::controls
