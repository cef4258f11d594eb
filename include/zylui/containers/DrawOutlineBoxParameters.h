#pragma once

#include "zylui/controls/DrawParameters.h"

namespace zylui::controls {

class UI_OutlineBox;

class ZYLUI_API DrawOutlineBoxParameters : public DrawParameters {
public:
    DrawOutlineBoxParameters() = default;
    explicit DrawOutlineBoxParameters(UI_OutlineBox const* box);

    void SetDefaults() { *this = DrawOutlineBoxParameters(); }

    // How far the frame lies within the rect
    float GetLeftInset() const { return mLeftInset; }
    void SetLeftInset(float inset) { mLeftInset = inset; }
    float GetTopInset() const { return mTopInset; }
    void SetTopInset(float inset) { mTopInset = inset; }
    float GetRightInset() const { return mRightInset; }
    void SetRightInset(float inset) { mRightInset = inset; }
    float GetBottomInset() const { return mBottomInset; }
    void SetBottomInset(float inset) { mBottomInset = inset; }

    RectT<float> const& GetClipRect() const { return mClipRect; } // the frame leaves it out
    void SetClipRect(RectT<float> const& rect) { mClipRect = rect; }
    float GetCornerRadius() const { return mCornerRadius; }
    void SetCornerRadius(float radius) { mCornerRadius = radius; }

private:
    float mLeftInset = 0;
    float mTopInset = 0;
    float mRightInset = 0;
    float mBottomInset = 0;
    RectT<float> mClipRect;
    float mCornerRadius = 0;
};

} // namespace zylui::controls
