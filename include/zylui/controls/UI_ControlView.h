#pragma once

#include "zylcore/objects/ScopedPtr.h"
#include "zylcore/objects/SharedFunctions.h"
#include "zylui/controls/ControlTypes.h"
#include "zylui/ui/KeyboardCode.h"
#include "zylui/ui/MessageT.h"
#include "zylui/ui/UI_NodeManager.h"
#include "zylui/ui/UI_SubView.h"

namespace zylui::drawbot {
class ImageInterface;
}

namespace zylui::controls {

class UI_ControlChangedMessage;
class UI_ControlMessage;

// How setters store what shows: a new value repaints the whole control. Answers whether it is new.
template <class T> bool SetAndInvalidateIfChanged(ui::UI_Node& view, T const& value, T& member)
{
    if (value == member)
        return false;
    member = value;
    view.UI_InvalidateAll();
    return true;
}

// The base of every control. Owners hear of changes through callbacks, which run at once and in the
// order of their installation; each of them may remove the control.
//
// NotifyWhenChanged() gets a UI_ControlChangedMessage for each new value that people give, and none
// for what the owner sets. Controls that do otherwise say so.
//
// The value of a new control is unknown, which controls show as a mixed state.
class ZYLUI_API UI_ControlView : public ui::UI_SubView {
public:
    using UnknownStateNotifier = boost::shared_ptr<boost::function<void(UI_ControlView*)>>;

    UI_ControlView();

    static std::size_t DefaultTextSizeId() { return 0; } // a font size of the theme
    static float DefaultTextSize();

    bool IsDisabled() const { return UI_IsDisabled(); }
    void SetDisabled(bool disabled) { UI_SetDisabled(disabled); }
    bool IsEnabled() const { return !IsDisabled(); }
    void SetEnabled() { SetDisabled(false); }

    bool IsValueUnknown() const { return mValueUnknown; }
    bool IsValueKnown() const { return !mValueUnknown; }
    bool GetDownState() const { return mDown; }
    void ToggleDownState() { SetDownState(!mDown); }
    bool GetWantsKeyboardFocus() const { return mWantsKeyboardFocus; }
    bool GetSuppressFocusDrawing() const { return mSuppressFocusDrawing; }

    // ControlState. For drawing, a capture of another control keeps the mouse from showing here.
    Flags<ULong32> GetControlState(bool forDrawing) const;

    void NotifyWhenChanged(ui::MessageCallback callback) { mChangedCallbacks.Add(callback); }
    void NotifyHover(ui::MessageCallback callback) { mHoverCallbacks.Add(callback); }
    void NotifyWhenUnknownStateChanged(UnknownStateNotifier notifier); // in place of the last one

    // Mnemonics: the letter of the label that, with Alt, presses the control or gives it the focus.
    // Texts show as they are set, also an "&" in them, so hosts take it out first. The label may be
    // another control's:
    //
    //     UTF16String text;
    //     field->UI_ProcessStringAndSetMnemonic(L"&Name:", text);
    //     label->SetValue(text);
    //     label->RegisterMnemonicForDisplay(field->GetMnemonicLocation());
    bool AllowMnemonics() const { return ui::UI_NodeManager::GetConst()->IsMnemonicEnabled(); }
    bool DoesPlatformAllowMnemonics() const { return true; }
    bool GetDisplayMnemonic() const { return mDisplayMnemonic; }
    std::size_t GetMnemonicLocation() const { return mMnemonicLocation; } // in the displayed label
    void SetMnemonicLocation(std::size_t location) { mMnemonicLocation = location; }

    // UI_Node
    bool UI_DoPreKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event) override;
    bool UI_InvalidateOnKeyboardFocusChange(bool) const override { return true; }
    bool UI_WantsKeyboardFocus() const override { return mWantsKeyboardFocus && !IsDisabled(); }
    bool UI_WantsKeyboardFocusFromAdvance() const override { return true; }
    bool UI_GainKeyboardFocus(ui::FocusChangeReason reason) override;
    // In forms a control asks for the size that it was given, unless its class knows better.
    void measure(orrivan::extents_t& extents) override;
    void place(orrivan::place_data_t const& placement) override;

    // AccessibleObject
    bool Acc_IsAccessible() const override { return true; }
    bool Acc_GetName(UTF16String& name) const override; // that of the control of which it is a part
    bool Acc_GetKeyboardShortcut(UTF16String& shortcut) const override;
    bool Acc_GetRole(accessibility::Role& role) const override;

    virtual ui::KeyboardCode GetMnemonicKeyCode() const { return mMnemonicKeyCode; }
    virtual void SetValueUnknown();
    virtual void SetDownState(bool down) { SetLook_(down, mDown); }
    virtual void SetWantsKeyboardFocus(bool wants) { SetLook_(wants, mWantsKeyboardFocus); }
    virtual void SetSuppressFocusDrawing(bool on) { SetLook_(on, mSuppressFocusDrawing); }
    virtual bool DoDrawRollover(boost::intrusive_ptr<ui::InputCapture> capture) const;

    // Take the mnemonic out of a label and answer whether it has one. With mnemonics switched off
    // the label stays as it is.
    virtual bool UI_ProcessStringAndSetMnemonic(UTF16String const& label, UTF16String& displayed);
    // The letter after a single "&", else that of an ending such as "(S)", else the first one. An
    // index from 0 up chooses a letter itself.
    virtual bool UI_ProcessStringAndSetMnemonicInMultiFormat(
        UTF16String const& label, UTF16String& displayed, wchar_t& mnemonic, int index);

    // Whether the control with the focus leaves plain letters to the mnemonics of others
    virtual bool UI_CanGainSingleKeyMnemonicFocus() const;
    virtual bool UI_AllowsSingleKeyMnemonic() const { return true; }
    virtual void UI_TurnOnMnemonicDisplay();
    virtual void UI_TurnOffMnemonicDisplay() { SetLook_(false, mDisplayMnemonic); }

protected:
    friend class UI_TestingSupport;

    using MessageCallbacks_ = zylcore::utility::SharedFunctions<ui::MessageCallback>;

    virtual void SetValueKnown();
    virtual void KnownValueStateChanged();
    virtual void SendValueChangedMessage();
    virtual void SendHover(ui::MouseEvent const& event); // tells the hover callbacks of moves
    // For controls that only show something: the change callbacks hear of presses, too. Answers
    // whether one did.
    bool SendHoverOrPress_(ui::MouseEvent const& event);

    // SetAndInvalidateIfChanged() for this control
    template <class T> bool SetLook_(T const& value, T& member)
    {
        return SetAndInvalidateIfChanged(*this, value, member);
    }

    // For a value that may be unknown: also makes it known. Answers whether anything changed.
    template <class T> bool SetKnownValue_(T const& value, T& member)
    {
        bool const wasUnknown = mValueUnknown;
        if (wasUnknown)
            SetValueKnown();
        return SetLook_(value, member) || wasUnknown;
    }

    MessageCallbacks_ const& GetChangedCallbacks_() const { return mChangedCallbacks; }

    // The subject of the message stays alive until all have heard it. Whoever uses `this` after a
    // message holds a reference of its own.
    static void SendControlMessage(
        ui::MessageCallback const& callback, ui::MessageT<ui::UI_Node>* message);
    static void SendControlMessage(
        ui::ConstMessageCallback const& callback, ui::MessageT<ui::UI_Node const>* message);
    template <class Callback, class Node>
    static void SendControlMessages(
        zylcore::utility::SharedFunctions<Callback> const& callbacks, ui::MessageT<Node>* message)
    {
        auto const keepAlive = zylcore::utility::HoldIfCounted(message->GetSubject());
        callbacks.Call(message);
    }

    // The picture that the owner gives for the present state, asked for with a
    // UI_PictureSupplyMessage. Null without one.
    drawbot::ImageInterface const* GetSuppliedImage_(ui::ConstMessageCallback const& supply) const;

    // Passes on a child's message as this control's own.
    void ForwardControlMessageFromChild(UI_ControlChangedMessage* message);

    // The letter comes back as a capital. 0 clears the mnemonic and answers false.
    bool SetMnemonicKeyCodeAndLocation(wchar_t& letter, std::size_t location);

    // Hosts may measure controls before they show them in a window.
    drawbot::SupplierInterface const* GetMeasuringSupplier_() const;

    PointT<float> GetOwnSize_() const; // that anyone but a layout gave it last

    // For constructors: what assistive programs take the control for
    void SetAccessibleRole(accessibility::Role role) { mRole = role; }

    // From now on the control sees every key first, in UI_DoPreKeyboardEvent.
    void FilterKeyboardEvents_();

    // While it has the focus, the control gets the mnemonics of others like all other keys.
    void SetCatchesMnemonics_(bool catches) { mCatchesMnemonics = catches; }

private:
    using KeyboardFilter_ = ui::UI_NodeManager::AddAndRemoveKeyboardEventFilterNode;

    bool MatchesMnemonic_(ui::KeyboardEvent const& event) const;

    UnknownStateNotifier mUnknownStateNotifier;
    MessageCallbacks_ mHoverCallbacks;
    MessageCallbacks_ mChangedCallbacks;
    zylcore::utility::ScopedPtr<KeyboardFilter_> mKeyboardFilter;
    bool mValueUnknown = true;
    bool mDown = false;
    bool mWantsKeyboardFocus = false;
    bool mSuppressFocusDrawing = false;
    bool mDisplayMnemonic = false;
    bool mCatchesMnemonics = false;
    accessibility::Role mRole = accessibility::kRoleClient;
    ui::KeyboardCode mMnemonicKeyCode;
    std::size_t mMnemonicLocation = UTF16String::npos;
    PointT<float> mOwnSize; // while it has the size that a layout gave it
    PointT<float> mPlacedSize;
};

} // namespace zylui::controls
