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
    RectT<float> GetTextDrawableRect() const override;

    // UI_HotEditControlBaseT
    void BeginInPlaceEdit(
        bool beginChange, ui::FocusChangeReason reason, UTF16String const& initialText) override;

    // UI_UnitNumberBaseT
    void SetSnapToInteger(bool) override { } // there is no slider

protected:
    // UI_Node
    void UI_SizeChanged(RectT<float> const& bounds) override;

    // UI_HotEditControlBaseT
    ULong32 GetInlineEditControlIndex() const override { return mEditorIndex; }
    RectT<float> GetFrameForNewEditor_() override;
    void UpdateStringFromValue() override;

    // UI_HotTextNumberT
    double GetNumberFor_(double ownersValue) const override
    {
        return GetValueInDisplayUnits(ownersValue);
    }
    float GetEditedTextWidth_() const override;
    void StartScrubbing() override;
    void FinishScrubbing() override;

    // UI_UnitNumberBaseT
    void AcceptChosenText_(UTF16String const& text) override;
    void DisplayUnitsChanged() override;

private:
    boost::intrusive_ptr<UI_UnitNumberEdit> MakeEditor_() const;

    Long32 mMaxDigitsForEdit = 10;
    ULong32 mEditorIndex = 0; // behind the other children
};

} // namespace zylui::controls
