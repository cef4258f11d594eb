#pragma once

#include "zylui/entry/UI_HotEditControlBaseT.h"
#include "zylui/numbers/UI_NumberEdit.h"
#include "zylui/sliders/UI_SegmentSupport.h"

#include <tuple>

namespace zylui::controls {

template <class Editor> class HotTextNumberCapture;
extern template class UI_HotEditControlBaseT<UI_NumberEdit>;

// A number as hot text. People drag over it, step it with the arrow keys and the wheel, or click it
// and type. With segments, a drag follows them as if the number lay on a slider. Owners hear of new
// values as of those of a slider.
//
// The decimal places are the most that show: by itself the format drops zeros at the end.
//
// Subclasses make the editor, which has a copy of the number. With one that is no UI_NumberEdit,
// they also carry the value there and back.
template <class Editor>
class ZYLUI_API UI_HotTextNumberT : public UI_HotEditControlBaseT<Editor>,
                                    public UI_SegmentSupport<double>,
                                    public UI_NumberSupport {
public:
    // The format of the data becomes that of hot text.
    explicit UI_HotTextNumberT(UI_NumberData const& data = UI_NumberData());

    void SetIsDropPrecisionOnIncrement(bool drop) { mNumber.SetIsDropPercisionOnIncrement(drop); }
    double GetScalarModifier(Flags<unsigned char> modifiers) const;

    // Changes the count of each step, such as for a value that grows faster the larger it is
    using TranslateFunction = boost::shared_ptr<boost::function<double(double count)>>;
    void SetTranslateIncrementAmountFunction(TranslateFunction function) { mTranslate = function; }
    void ClearTranslateIncrementAmountFunction() { mTranslate.reset(); }

    // Also for what people type, as in UI_NumberEdit
    void SetValueAndText_(double value)
    {
        this->SetByPeople_([&] { SetValue(value); });
    }
    void GoOnFromHere();

    // Whether the arrow keys and the wheel step the value
    bool GetAllowIncAdjustments() const { return mAllowIncAdjustments; }
    void SetAllowIncAdjustments(bool allow) { mAllowIncAdjustments = allow; }

    // Steps for each unit of a drag to the right and up. The second counts for the wheel, too.
    float GetHorizontalIncrementScalar() const { return mHorizontalIncrementScalar; }
    void SetHorizontalIncrementScalar(float scalar) { mHorizontalIncrementScalar = scalar; }
    float GetVerticalIncrementScalar() const { return mVerticalIncrementScalar; }
    void SetVerticalIncrementScalar(float scalar) { mVerticalIncrementScalar = scalar; }

    bool IsShowNegativeInfinity() const { return mNumber.IsShowNegativeInfinity(); }
    void ShowNegativeInfinity(bool show) { mNumber.ShowNegativeInfinity(show); }

    // Of the next editor: its decimal places, whether it has a frame, and whether it takes only
    // the characters of numbers and sums
    Long32 GetInPlaceEditDecimalPlaces() const { return mInPlaceEditDecimalPlaces; }
    void SetInPlaceEditDecimalPlaces(Long32 places) { mInPlaceEditDecimalPlaces = places; }
    bool GetInPlaceEditShowFocus() const { return mInPlaceEditShowFocus; }
    void SetInPlaceEditShowFocus(bool show) { mInPlaceEditShowFocus = show; }
    bool GetNumericInput() const { return mNumericInput; }
    void SetNumericInput(bool numeric) { mNumericInput = numeric; }

    // A custom setting: whether the editor of an unknown value opens without the last number
    static bool ShowBlankFieldOnValueUnknown();

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;
    bool UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event) override;

    // UI_HotText
    UTF16String GetText() const { return IsAsMade_() ? GetShownText_() : UI_HotText::GetText(); }

    // UI_HotEditControlBaseT
    RectT<float> GetEditControlRectF() override;
    void UpdateEditFromValue() override;
    void UpdateValueFromEdit() override;

    // The owner's own changes are not told.
    virtual void SetValue(double value);
    virtual double GetValue() const { return mNumber.GetValue(); }
    virtual void SetMinValue(double minimum)
    {
        ChangeNumber_([&] { mNumber.SetMinValue(minimum); });
    }
    virtual double GetMinValue() const { return mNumber.GetMinValue(); }
    virtual void SetMaxValue(double maximum)
    {
        ChangeNumber_([&] { mNumber.SetMaxValue(maximum); });
    }
    virtual double GetMaxValue() const { return mNumber.GetMaxValue(); }
    virtual void IncrementValue(
        double count, Flags<unsigned char> modifiers, bool raiseDecimalPlaces);
    virtual void SetCustomSignStrings(UTF16String const& positive, UTF16String const& negative)
    {
        mNumber.SetCustomSignStrings(positive, negative);
    }
    virtual int GetMarginBetweenTextEditAndLabel() const { return 4; } // and what is on the left

protected:
    // UI_Node
    void UI_NodeChanged(ui::UI_Node::NodeChange change) override;

    // UI_HotEditControlBaseT
    RectT<float> GetFrameForNewEditor_() override;
    void UpdateStringFromValue() override;

    // UI_NumberSupport
    void ShowValue_() override { UpdateStringFromValue(); }

    // UI_SegmentSupport
    std::pair<double, double> GetExtent() const override { return {GetMinValue(), GetMaxValue()}; }

    // A press begins and ends
    virtual void StartScrubbing() { }
    virtual void FinishScrubbing() { }

    // For subclasses whose text is more than a number, or in another unit than the value
    virtual UTF16String GetShownText_() const;
    virtual bool WriteText_() // whether it is another one
    {
        UTF16String const old = UI_HotText::GetText();
        this->SetText(GetShownText_().c_str(), /*makeValueKnown=*/true);
        return UI_HotText::GetText() != old;
    }
    virtual double GetNumberFor_(double value) const { return value; }

    // What an editor that leaves the label has room for: by itself, the numbers at the limits
    virtual float GetEditedTextWidth_() const;
    float MeasureText_(UTF16String const& text) const;

    // For BeginInPlaceEdit(): shows the value in a new editor, where people go on with the text
    // that they began.
    void EditIn_(boost::intrusive_ptr<Editor> const& editor, bool beginChange,
        ui::FocusChangeReason reason, UTF16String const& initialText);

    // The value as it is kept, a named one, and whether it is known
    using State_ = std::tuple<double, Long32, bool>;
    State_ GetState_() const { return {GetKept_(), GetValueAsSpecial(), this->IsValueKnown()}; }
    void SetState_(State_ const& state);

    double GetValueAtStart_() const { return GetKept_(); }

    // By people: a change of its own, or a part of the one that is under way
    void StepBy_(double count, Flags<unsigned char> modifiers, bool raiseDecimalPlaces);

private:
    friend class HotTextNumberCapture<Editor>;

    RectT<float> GetRoomForEditor_() const;
    float GetGapBeforeLabel_() const
    {
        return static_cast<float>(GetMarginBetweenTextEditAndLabel())
            - this->GetTextDrawableRect().Left();
    }

    // A word that its owner shows in place of the number stays until that changes.
    template <class Change> void ChangeNumber_(Change const& change)
    {
        State_ const old = GetState_();
        change();
        if (GetState_() != old)
            UpdateStringFromValue();
    }
    bool IsAsMade_() const; // the text is from before there was a subclass to say what shows

    void StepByWheel_(ui::MouseEvent const& event);
    UI_NumberEdit* FindOpenEditor_() const; // null for none, and for one that is not for numbers
    void DrawLabelBesideEditor_(drawbot::Drawbot* drawbot) const;

    bool mAllowIncAdjustments = true;
    float mHorizontalIncrementScalar = 1;
    float mVerticalIncrementScalar = 1;
    Long32 mInPlaceEditDecimalPlaces = 4;
    bool mInPlaceEditShowFocus = true;
    TranslateFunction mTranslate;
    bool mNumericInput = false;
    bool mIsNew = true; // had no parent yet
    bool mIsPlacing = false; // the editor, also while it is open
};

// Instances for other editors stand here and at the end of the source, or with their editor.
extern template class UI_HotTextNumberT<UI_TextEdit>;
extern template class UI_HotTextNumberT<UI_NumberEdit>;

} // namespace zylui::controls
