#pragma once

#include "zylui/controls/DrawButtonParameters.h"
#include "zylui/controls/DrawTextControlBaseParameters.h"

namespace zylui::controls {

class UI_Checkbox;

class ZYLUI_API DrawCheckBoxParams : public DrawButtonParameters,
                                     public DrawTextControlBaseParameters {
public:
    DrawCheckBoxParams() = default;
    explicit DrawCheckBoxParams(UI_Checkbox const* checkbox);

    // DrawButtonParameters
    void SetDefaults() override { mBox = {}; }

    CheckboxValue GetCheckboxValue() const { return mBox.value; }
    void SetCheckboxValue(CheckboxValue value) { mBox.value = value; }
    UTF16String const& GetString() const { return mBox.text; }
    void SetString(UTF16String const& text) { mBox.text = text; }
    float GetCheckSize() const { return mBox.size; }
    void SetCheckSize(float size) { mBox.size = size; }
    bool GetVerticalAlign() const { return mBox.verticalAlign; }
    void SetVerticalAlign(bool align) { mBox.verticalAlign = align; }

private:
    struct {
        CheckboxValue value = kCheckboxOff;
        UTF16String text;
        float size = 0;
        bool verticalAlign = false;
    } mBox;
};

} // namespace zylui::controls
