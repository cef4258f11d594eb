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
    virtual void SetFontSize(float size) { mFontSize = size; }
    virtual float GetFontSize() const { return mFontSize; }
    virtual void SetTextAlignment(drawbot::TextAlignment alignment) { mTextAlignment = alignment; }
    virtual drawbot::TextAlignment GetTextAlignment() const { return mTextAlignment; }
    virtual void SetTextTruncation(drawbot::TextTruncation mode) { mTextTruncation = mode; }
    virtual drawbot::TextTruncation GetTextTruncation() const { return mTextTruncation; }
    virtual void SetFontName(UTF16String const& name) { mFontName = name; }
    virtual UTF16String const& GetFontName() const { return mFontName; }
    virtual void SetFontStyleName(UTF16String const& style) { mFontStyleName = style; }
    virtual UTF16String const& GetFontStyleName() const { return mFontStyleName; }

private:
    float mFontSize = UI_ControlView::DefaultTextSize();
    drawbot::TextAlignment mTextAlignment = drawbot::kTextLeft;
    drawbot::TextTruncation mTextTruncation = drawbot::kTruncateNone;
    UTF16String mFontName;
    UTF16String mFontStyleName;
};

} // namespace zylui::controls
