#pragma once

#include "zylui/controls/DrawParameters.h"
#include "zylui/controls/DrawTextControlBaseParameters.h"

namespace zylui::controls {

class UI_StaticText;

class ZYLUI_API DrawStaticTextParameters : public DrawParameters,
                                           public DrawTextControlBaseParameters {
public:
    DrawStaticTextParameters() = default;
    explicit DrawStaticTextParameters(UI_StaticText const* label);

    // DrawTextControlBaseParameters. Leaves what the bases hold.
    void SetDefaults() override { mLabel = {}; }

    UTF16String const& GetTextString() const { return mLabel.text; }
    void SetTextString(UTF16String const& text) { mLabel.text = text; }
    drawbot::ColorRGBA const& GetTextColor() const { return mLabel.color; }
    void SetTextColor(drawbot::ColorRGBA const& color) { mLabel.color = color; }
    bool GetHasShadow() const { return mLabel.hasShadow; }
    void SetHasShadow(bool hasShadow) { mLabel.hasShadow = hasShadow; }
    drawbot::ColorRGBA const& GetTextShadowColor() const { return mLabel.shadowColor; }
    void SetTextShadowColor(drawbot::ColorRGBA const& color) { mLabel.shadowColor = color; }
    bool GetIsMultiline() const { return mLabel.multiline; }
    void SetIsMultiline(bool multiline) { mLabel.multiline = multiline; }
    ControlAlignment GetControlAlignment() const { return mLabel.alignment; }
    void SetControlAlignment(ControlAlignment alignment) { mLabel.alignment = alignment; }

private:
    struct {
        UTF16String text;
        drawbot::ColorRGBA color{0, 1};
        bool hasShadow = false;
        drawbot::ColorRGBA shadowColor{0, 1};
        bool multiline = false;
        ControlAlignment alignment = kAlignStart;
    } mLabel;
};

} // namespace zylui::controls
