#pragma once

#include "zylui/controls/UI_ControlView.h"
#include "zylui/drawbot/DrawbotTypes.h"

namespace zylui::drawbot {
class SupplierInterface;
}

namespace zylui::controls {

// The text side of a control that shows text. Each control overrides the settings that it keeps;
// the others answer what the theme says and ignore their setters.
class ZYLUI_API UI_TextControlBase {
public:
    explicit UI_TextControlBase(Flags<unsigned char> textControlFlags)
        : mTextControlFlags(textControlFlags)
    {
    }
    virtual ~UI_TextControlBase() = default;

    virtual void SetLabelText(UTF16String const&) { }
    virtual UTF16String GetLabelText() const = 0;
    virtual RectT<float> GetLabelTextRect() const = 0;
    virtual float GetTextBaseline(drawbot::SupplierInterface const* supplier) const;
    virtual float GetFontSize() const;
    virtual void SetFontSizeId(std::size_t id);
    virtual std::size_t GetFontSizeId() const { return mFontSizeId; }
    virtual void SetFontName(UTF16String const&) { }
    virtual UTF16String GetFontName() const;
    virtual void SetFontStyleName(UTF16String const&) { }
    virtual UTF16String GetFontStyleName() const { return {}; }
    virtual void SetTextTruncation(drawbot::TextTruncation) { }
    virtual drawbot::TextTruncation GetTextTruncation() const { return drawbot::kTruncateNone; }
    virtual void SetTextAlignment(drawbot::TextAlignment) { }
    virtual drawbot::TextAlignment GetTextAlignment() const { return drawbot::kTextLeft; }
    virtual void TextControlPropertyChanged() { } // repaint

    // Kept for hosts
    Flags<unsigned char> GetTextControlFlags() const { return mTextControlFlags; }
    void SetTextControlFlags(Flags<unsigned char> flags) { mTextControlFlags = flags; }
    int GetMeasureCharacters() const { return mMeasureCharacters; }
    void SetMeasureCharacters(int count) { mMeasureCharacters = count; }

private:
    int mMeasureCharacters = 10; // a width to measure by
    Flags<unsigned char> mTextControlFlags;
    std::size_t mFontSizeId = UI_ControlView::DefaultTextSizeId();
};

} // namespace zylui::controls
