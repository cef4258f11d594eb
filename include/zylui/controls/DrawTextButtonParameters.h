#pragma once

#include "zylui/controls/DrawButtonParameters.h"
#include "zylui/controls/DrawTextControlBaseParameters.h"

namespace zylui::controls {

class UI_TextButton;

class ZYLUI_API DrawTextButtonParameters : public DrawButtonParameters,
                                           public DrawTextControlBaseParameters {
public:
    DrawTextButtonParameters() = default;
    explicit DrawTextButtonParameters(UI_TextButton const* button);

    // DrawButtonParameters
    void SetDefaults() override { mLabel = {}; }

    UTF16String const& GetString() const { return mLabel.text; }
    void SetString(UTF16String const& text) { mLabel.text = text; }
    float GetTextIndent() const { return mLabel.indent; }
    void SetTextIndent(float indent) { mLabel.indent = indent; }

private:
    struct {
        UTF16String text;
        float indent = 2;
    } mLabel;
};

} // namespace zylui::controls
