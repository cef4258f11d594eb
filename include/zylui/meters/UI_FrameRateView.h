#pragma once

#include "zylui/ui/UI_SubView.h"
#include "zylui/utility/OS_Time.h"

#include <array>

namespace zylui::controls {

// Shows how often it is painted: the average of the last 25 times, a few times a second. Whoever
// measures calls Redraw() after each frame.
class ZYLUI_API UI_FrameRateView : public ui::UI_SubView {
public:
    UI_FrameRateView();

    void Redraw(); // the whole window around

    static void DrawFrameRate(UTF16String const& text, drawbot::Drawbot* drawbot);

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    bool UI_UseDrawbotCache(drawbot::Drawbot*) const override { return false; }

protected:
    float UpdateFrameRate() const; // counts a frame

private:
    mutable UTF16String mText;
    mutable utility::OS_Time mLastFrameTime;
    mutable utility::OS_Time mLastTextTime;
    mutable std::array<float, 25> mSamples{}; // frames per second, the oldest replaced first
    mutable std::size_t mFrameCount = 0;
};

} // namespace zylui::controls
