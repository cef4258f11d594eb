#pragma once

#include "zylui/controls/DrawParameters.h"
#include "zylui/controls/DrawTextControlBaseParameters.h"

#include <optional>

namespace zylui::controls {

class UI_HotText;

class ZYLUI_API DrawHotTextParameters : public DrawParameters,
                                        public DrawTextControlBaseParameters {
public:
    DrawHotTextParameters() = default;
    explicit DrawHotTextParameters(UI_HotText const* control);

    // DrawTextControlBaseParameters. Leaves what the bases hold, and the colours.
    void SetDefaults() override { mHotText = {}; }

    UTF16String const& GetTextString() const { return mHotText.text; }
    void SetTextString(UTF16String const& text) { mHotText.text = text; }
    UTF16String const& GetLabelString() const { return mHotText.label; }
    void SetLabelString(UTF16String const& label) { mHotText.label = label; }
    float GetLabelSpacing() const { return mHotText.labelSpacing; }
    void SetLabelSpacing(float spacing) { mHotText.labelSpacing = spacing; }
    ControlAlignment GetControlAlignment() const { return mHotText.alignment; }
    void SetControlAlignment(ControlAlignment alignment) { mHotText.alignment = alignment; }
    bool GetDrawDownStateColor() const { return mHotText.drawDownStateColor; } // for hosts
    void SetDrawDownStateColor(bool draw) { mHotText.drawDownStateColor = draw; }

    // The colours of the record's theme for its state, unless a node gave its own
    void InitializeColors(ui::UI_Node const* node);
    drawbot::ColorRGBA GetTextColor() const;
    drawbot::ColorRGBA GetTextUnderlineColor() const;
    drawbot::ColorRGBA GetLabelTextColor() const;

private:
    struct {
        UTF16String text;
        UTF16String label;
        float labelSpacing = 0;
        ControlAlignment alignment = kAlignStart;
        bool drawDownStateColor = false;
    } mHotText;

    struct Colors_ {
        drawbot::ColorRGBA text, underline, label;
    };
    std::optional<Colors_> mColors;
};

} // namespace zylui::controls
