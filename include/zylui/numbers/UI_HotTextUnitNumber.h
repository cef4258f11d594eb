#pragma once

#include "zylui/numbers/UI_HotTextNumberT.h"
#include "zylui/numbers/UI_UnitNumberEdit.h"

namespace zylui::controls {

extern template class UI_HotEditControlBaseT<UI_UnitNumberEdit>;
extern template class UI_HotTextNumberT<UI_UnitNumberEdit>;
extern template class UI_UnitNumberBaseT<UI_HotTextNumberT<UI_UnitNumberEdit>>;

// Hot text for a number with a unit, edited in a field that takes what those take. It may have a
// stepper on its left and a list of values on its right.
class ZYLUI_API UI_HotTextUnitNumber
    : public UI_UnitNumberBaseT<UI_HotTextNumberT<UI_UnitNumberEdit>> {
public:
    explicit UI_HotTextUnitNumber(Flags<ULong32> children = Flags<ULong32>()); // UnitNumberChild

    // How many digits an editor has room for that leaves the label
    Long32 GetMaxDigitsForEdit() const { return mMaxDigitsForEdit; }
    void SetMaxDigitsForEdit(Long32 digits) { mMaxDigitsForEdit = digits; }

    // UI_Node
    bool UI_HitTest(PointT<float> const& point) const override;

    // UI_HotText
    using UI_HotText::SetText;
    RectT<float> GetTextDrawableRect() const override;

    // UI_HotEditControlBaseT
    void BeginInPlaceEdit(
        bool beginChange, ui::FocusChangeReason reason, UTF16String const& initialText) override;
    void UpdateEditFromValue() override;

    // UI_HotTextNumberT
    int GetMarginBetweenTextEditAndLabel() const override;

    // UI_UnitNumberBaseT
    void SetSnapToInteger(bool) override { } // there is no slider
    UTF16String GetText() override; // as the host's formatter reads it
    using UI_HotTextNumberT::GetText;

protected:
    // UI_Node
    void UI_SizeChanged(RectT<float> const& bounds) override;

    // UI_HotEditControlBaseT
    ULong32 GetInlineEditControlIndex() const override { return mEditorIndex; }
    RectT<float> GetFrameForNewEditor_() override;
    void UpdateStringFromValue() override;

    // UI_HotTextNumberT
    double GetNumberFor_(double value) const override { return GetValueInDisplayUnits(value); }
    float GetEditedTextWidth_() const override;
    void StartScrubbing() override;
    void FinishScrubbing() override;

    // UI_UnitNumberBaseT
    void DisplayUnitsChanged() override;

private:
    bool SetText(UTF16String const& text) override;

    Long32 mMaxDigitsForEdit = 10;
    ULong32 mEditorIndex = 0; // behind the other children
};

} // namespace zylui::controls
