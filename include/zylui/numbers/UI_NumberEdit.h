#pragma once

#include "zylui/controls/ControlMessages.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/numbers/UI_NumberSupport.h"

namespace zylui::controls {

// A field for one number, which shows no decimals until SetDecimalPlaces(). People type it or a sum
// such as "2*3+1", step it with the arrow keys and the wheel, or drag it with the Control key held,
// after SetModifiedScrubbing(true). Owners hear of it as of any UI_TextEdit. Steps come as a
// UI_InteractiveNumberEditControlChangedMessage, which tells their kind.
//
// While people type, the value is what the text says. An owner who corrects it leaves the text to
// them: at the end they hear once more what it says, and the corrected value shows. Text that
// nobody changed leaves the value as it is, with the digits that do not show. An unknown value
// stays so until people give a number.
class ZYLUI_API UI_NumberEdit : public UI_TextEdit, public UI_NumberSupport {
public:
    using NumberMessage = UI_InteractiveNumberEditControlChangedMessage;

    explicit UI_NumberEdit(Flags<ULong32> editFlags = Flags<ULong32>(), // EditTextFlag
        bool isCustomControl = false);
    explicit UI_NumberEdit(UI_NumberData const& data, Flags<ULong32> editFlags = Flags<ULong32>(),
        bool isCustomControl = false);

    void SetIntValue(int value) { SetValue(value); }
    int GetIntValue() const { return zylcore::geom::RoundToInt(GetValue()); }

    // Owners hear of a new value, and with sendTextChange of its text, too.
    void IncrementValue(double steps, Flags<unsigned char> modifiers, bool raiseDecimalPlaces,
        bool sendTextChange, NumberMessage::ChangeType type);

    bool GetIsDropPercisionOnIncrement() const { return mNumber.GetIsDropPercisionOnIncrement(); }
    void SetIsDropPercisionOnIncrement(bool drop) { mNumber.SetIsDropPercisionOnIncrement(drop); }

    // The text
    bool GetAlwaysShowSign() const { return mAlwaysShowSign; }
    void SetAlwaysShowSign(bool show);
    UTF16String GetInlineUnit() const { return mInlineUnit; }
    void SetInlineUnit(UTF16String const& unit, bool unitFirst); // beside a space; may be left out

    // Whether an emptied field stays empty, as not-a-number. It is 0 otherwise.
    bool GetAllowEmptyNumberField() const { return mAllowEmptyNumberField; }
    void SetAllowEmptyNumberField(bool allow);

    // Whether the field looks wrong while the number is outside the limits, and beeps at the end.
    // Without it SetErrorState() is the owner's own.
    bool GetUseErrorState() const { return mUseErrorState; }
    void SetUseErrorState(bool use) { mUseErrorState = use; }

    // Whether only the characters of numbers and sums can be typed
    bool GetNumericInput() const { return mNumericInput; }
    void SetNumericInput(bool numeric) { mNumericInput = numeric; }

    // Whether the value follows each key, not only the end
    bool GetWantsInPlaceLiveUpdate() const { return mWantsInPlaceLiveUpdate; }
    void SetWantsInPlaceLiveUpdate(bool wants) { mWantsInPlaceLiveUpdate = wants; }

    // Dragging with Control, which is off in a new field. The factors are steps for each unit of
    // the way to the right and up.
    void SetModifiedScrubbing(bool scrubbing);
    void SetHorizontalScrubbyFactor(double factor) { mHorizontalScrubbyFactor = factor; }
    void SetVerticalScrubbyFactor(double factor) { mVerticalScrubbyFactor = factor; }

    // What people choose beside the field while they type, such as with a slider, shows at once and
    // gives way to what they type next.
    void SetValueAndText_(double value)
    {
        SetByPeople_([&] { SetValue(value); });
    }
    void StepBy_(double steps, Flags<unsigned char> modifiers, bool raiseDecimalPlaces,
        NumberMessage::ChangeType type = NumberMessage::kChangeStepped);

    void UpdateValueFromEdit(); // whoever has written there
    void BeginInteractiveChangeWithText(UTF16String const& text); // as if people had typed it

    // UI_Node
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;
    bool UI_DoCursor(
        ui::UI_Node* target, PointT<float> const& point, Flags<unsigned char> modifiers) override;
    bool UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event) override;

    // UI_TextEdit. What people have typed stays theirs.
    void GoOnFromHere() override;

    // UI_TextControlBase
    void SetLabelText(UTF16String const& text) override;
    UTF16String GetLabelText() const override
    {
        return IsAsMade_() ? GetShownText_() : UI_TextEdit::GetLabelText();
    }

    // UI_ControlView
    void SetValueUnknown() override;

    // AccessibleObject
    bool Acc_PutValue(UTF16String const& value) override;

    // The owner's own changes are not told, but a value that new limits move is.
    virtual void SetValue(double value);
    virtual double GetValue() const { return mNumber.GetValue(); }
    virtual void SetMinValue(double minimum);
    virtual double GetMinValue() const { return mNumber.GetMinValue(); }
    virtual void SetMaxValue(double maximum);
    virtual double GetMaxValue() const { return mNumber.GetMaxValue(); }
    virtual void SetMinMaxValue(double minimum, double maximum, double value);

    // Each step with keys, the wheel, drags and buttons
    virtual void IncrementValue(
        double steps, Flags<unsigned char> modifiers, bool raiseDecimalPlaces);

protected:
    // UI_NumberSupport
    void ShowValue_() override { Show_(/*sendTextChange=*/false, /*force=*/false); }

    // UI_TextEdit
    bool AcceptsAnyText_() const override { return false; }
    FieldValue GetFieldValue_() const override;

    // UI_InteractiveControlView
    bool AcceptStep_(UI_InteractiveControlChangedMessage& step) override;

    // Hears each message of an interactive change before the owners do.
    virtual void TextEditChanged(UI_InteractiveControlChangedMessage* message);

    // Writes the text, for which a subclass may call UI_TextEdit::SetValue(). What people have
    // typed stays, unless it is forced.
    virtual void UpdateStringFromValue(bool sendTextChange, bool force);

    // For subclasses whose text is more than a number. The second answers whether the text is
    // right, or may become so.
    virtual UTF16String GetShownText_() const;
    virtual bool WriteText_() { return ShowText_(GetShownText_()); } // whether it is another one
    virtual bool AcceptTypedText(UTF16String const& text, bool atEnd);

    // UI_Node
    void UI_NodeChanged(NodeChange change) override;

    // The one that the owner knows while people edit, else the present value
    double GetValueAtStart_() const
    {
        return IsChangePending() ? GetDraft_().GetKnown().number.value_or(0) : GetKept_();
    }
    void RestoreStart_();

    FieldValue GetState_() const // without its text, which is slow to get
    {
        return {{}, IsValueUnknown(), GetKept_(), GetValueAsSpecial()};
    }
    void SetState_(FieldValue const& value);
    void ShowChoice_(bool sendTextChange = false);

    // For changes after which the texts, also the one that Escape brings back, would say something
    // else.
    void RewriteTexts_();

    // For all that sets the value: while people edit, the owner's changes follow the rule of Draft.
    void ChangeByOwner_(std::function<void()> const& change);

    // In place of typing. Answers whether the value is a new one.
    bool AcceptWholeText_(UTF16String const& text, bool& isAccepted);

private:
    friend class NumberEditCapture;
    template <class Base> friend class UI_UnitNumberBaseT;

    void MarkWrong_(bool isWrong)
    {
        if (mUseErrorState)
            SetErrorState(isWrong);
    }
    bool IsReadOnly_() const { return GetFlags().IsSet(kEditTextFlag_ReadOnly); }
    bool IsStill_(FieldValue const& value) const { return GetState_() == value; }
    bool IsNearly_(FieldValue const& value) const; // but for digits that a float does not keep
    bool HasBegun_() const; // people do not only look
    void Show_(bool sendTextChange, bool force);
    bool IsAsMade_() const; // the text is from before there was a subclass to say what shows

    double Read_(UTF16String const& text, bool* isEmpty = nullptr) const;
    bool AcceptText_(bool atEnd);
    void FinishEdit_();

    template <class Change> void ChangeLimits_(Change change);
    bool Step_(
        double steps, Flags<unsigned char> modifiers, bool raiseDecimalPlaces, bool sendTextChange);
    void SendStep_(Flags<unsigned char> modifiers, NumberMessage::ChangeType type);
    void StepByWheel_(double notches, Flags<unsigned char> modifiers);
    bool IsRefused_(ui::KeyboardEvent const& event) const;

    bool mWantsInPlaceLiveUpdate = true;
    bool mAlwaysShowSign = false;
    bool mAllowEmptyNumberField = false;
    bool mUseErrorState = false;
    bool mInlineUnitFirst = false;
    UTF16String mInlineUnit;
    bool mIsNew = true; // had no parent yet
    int mShowing = 0; // above 0 while the text is written
    double mHorizontalScrubbyFactor = 1;
    double mVerticalScrubbyFactor = 0;
    bool mModifiedScrubbing = false;
    bool mNumericInput = false;
};

} // namespace zylui::controls
