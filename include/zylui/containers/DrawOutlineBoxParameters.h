#pragma once

#include "zylui/controls/DrawParameters.h"

namespace zylui::controls {

class UI_OutlineBox;

class ZYLUI_API DrawOutlineBoxParameters : public DrawParameters {
public:
    DrawOutlineBoxParameters() = default;
    explicit DrawOutlineBoxParameters(UI_OutlineBox const* box);

    void SetDefaults() { mFrame = {}; }

    // How far the frame lies within the rect
    float GetLeftInset() const { return mFrame.leftInset; }
    void SetLeftInset(float inset) { mFrame.leftInset = inset; }
    float GetTopInset() const { return mFrame.topInset; }
    void SetTopInset(float inset) { mFrame.topInset = inset; }
    float GetRightInset() const { return mFrame.rightInset; }
    void SetRightInset(float inset) { mFrame.rightInset = inset; }
    float GetBottomInset() const { return mFrame.bottomInset; }
    void SetBottomInset(float inset) { mFrame.bottomInset = inset; }

    RectT<float> const& GetClipRect() const { return mFrame.clipRect; } // the frame leaves it out
    void SetClipRect(RectT<float> const& rect) { mFrame.clipRect = rect; }
    float GetCornerRadius() const { return mFrame.cornerRadius; }
    void SetCornerRadius(float radius) { mFrame.cornerRadius = radius; }

private:
    struct Frame_ {
        float leftInset = 0;
        float topInset = 0;
        float rightInset = 0;
        float bottomInset = 0;
        RectT<float> clipRect;
        float cornerRadius = 0;
    };

    Frame_ mFrame;
};

} // namespace zylui::controls
