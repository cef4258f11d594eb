#pragma once

#include "zylui/controls/DrawButtonParameters.h"
#include "zylui/controls/DrawTextControlBaseParameters.h"

namespace zylui::controls {

class UI_RadioButton;

class ZYLUI_API DrawRadioButtonParams : public DrawButtonParameters,
                                        public DrawTextControlBaseParameters {
public:
    DrawRadioButtonParams() = default;
    explicit DrawRadioButtonParams(UI_RadioButton const* button);

    // DrawButtonParameters
    void SetDefaults() override { mRadio = {}; }

    RadioValue GetRadioValue() const { return mRadio.value; }
    void SetRadioValue(RadioValue value) { mRadio.value = value; }
    UTF16String const& GetString() const { return mRadio.text; }
    void SetString(UTF16String const& text) { mRadio.text = text; }
    float GetButtonSize() const { return mRadio.size; }
    void SetButtonSize(float size) { mRadio.size = size; }
    bool GetVerticalAlign() const { return mRadio.verticalAlign; }
    void SetVerticalAlign(bool align) { mRadio.verticalAlign = align; }

private:
    struct {
        RadioValue value = kRadioOff;
        UTF16String text;
        float size = 0;
        bool verticalAlign = false;
    } mRadio;
};

} // namespace zylui::controls
