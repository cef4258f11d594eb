#pragma once

#include "zylui/controls/UI_TextControlBase.h"

namespace zylui::controls {

// The text side of paint records, which add it to their main base.
class ZYLUI_API DrawTextControlBaseParameters {
public:
    DrawTextControlBaseParameters() = default;
    explicit DrawTextControlBaseParameters(UI_TextControlBase const* control);
    virtual ~DrawTextControlBaseParameters() = default;

    virtual void SetDefaults(); // leaves the font style
    virtual void SetFontSize(float size);
    virtual float GetFontSize() const;
    virtual void SetTextAlignment(drawbot::TextAlignment alignment);
    virtual drawbot::TextAlignment GetTextAlignment() const;
    virtual void SetTextTruncation(drawbot::TextTruncation truncation);
    virtual drawbot::TextTruncation GetTextTruncation() const;
    virtual void SetFontName(UTF16String const& name);
    virtual UTF16String const& GetFontName() const;
    virtual void SetFontStyleName(UTF16String const& style);
    virtual UTF16String const& GetFontStyleName() const;

private:
    float mFontSize = UI_ControlView::DefaultTextSize();
    drawbot::TextAlignment mTextAlignment = drawbot::kTextLeft;
    drawbot::TextTruncation mTextTruncation = drawbot::kTruncateNone;
    UTF16String mFontName;
    UTF16String mFontStyleName;
};

} // namespace zylui::controls
