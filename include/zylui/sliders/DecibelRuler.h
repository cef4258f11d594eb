#pragma once

#include "zylcore/scales/FaderTranslator.h"
#include "zylui/sliders/RulerBase.h"

namespace zylui::utility {

// Numbers in decibels along an axis that is even in amplitudes, or in the positions of a fader.
// They stand 3 dB apart and closer where there is room, and on both sides of silence if the axis
// has two.
class ZYLUI_API DecibelRuler : public RulerBase {
public:
    using FaderTranslator = zylcore::utility::FaderTranslator<double>;

    enum Style_ : ULong32 {
        kFaderPositions = 1,
    };

    DecibelRuler();

    Flags<ULong32> GetStyle() const { return mStyle; }
    void SetStyle(Flags<ULong32> style) { mStyle = style; }
    boost::intrusive_ptr<FaderTranslator> GetTranslator() const { return mTranslator; }
    void SetTranslator(boost::intrusive_ptr<FaderTranslator> translator);

    void Draw(drawbot::Drawbot* drawbot, RectT<Long32> const& rect) override;

protected:
    void GetRulerNumber(UTF16String& text, double value, int precision) const override;

private:
    struct Scale_;

    bool IsFader_() const { return mStyle.IsSet(kFaderPositions); }
    double GetValueFromDecibels_(double decibels) const;
    double GetDecibelsFromValue_(double value) const;

    Flags<ULong32> mStyle;
    boost::intrusive_ptr<FaderTranslator> mTranslator;
};

} // namespace zylui::utility
