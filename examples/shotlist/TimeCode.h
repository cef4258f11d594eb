#pragma once

#include "zylui/numbers/UI_NumberEdit.h"

#include <cmath>

namespace shotlist {

constexpr int kFramesPerSecond = 24;

std::wstring ToTimeCode(double seconds); // minutes, seconds and frames: "1:04:12"

// A length in frames, shown and typed as a time code. What is typed may begin with the seconds or
// the frames.
class TimeCodeEdit : public zylui::controls::UI_NumberEdit {
public:
    TimeCodeEdit();

    double GetSeconds() const { return GetValue() / kFramesPerSecond; }
    void SetSeconds(double seconds) { SetValue(std::round(seconds * kFramesPerSecond)); }

private:
    std::wstring GetShownText() const override { return ToTimeCode(GetSeconds()); }
    bool TakeTypedText(std::wstring const& text, bool atEnd) override;
};

} // namespace shotlist
