#pragma once

#include "zylui/controls/DrawParameters.h"

namespace zylui::controls {

class UI_TabItemBase;

// A record made from a tab shows one in the background; whoever draws it says if it is in front.
class ZYLUI_API DrawTabItemParameters : public DrawParameters {
public:
    DrawTabItemParameters() = default;
    explicit DrawTabItemParameters(UI_TabItemBase const* tab);

    void SetDefaults() { *this = DrawTabItemParameters(); }

    bool GetFrontmost() const { return mFrontmost; }
    void SetFrontmost(bool frontmost) { mFrontmost = frontmost; }
    bool GetRollover() const { return mRollover; }
    void SetRollover(bool rollover) { mRollover = rollover; }
    bool GetFocused() const { return mFocused; } // the focus is in the well's owner
    void SetFocused(bool focused) { mFocused = focused; }
    bool GetDialog() const { return mDialog; }
    void SetDialog(bool dialog) { mDialog = dialog; }
    drawbot::ColorRGBA const* GetTintColor() const { return mTintColor; } // the caller's
    void SetTintColor(drawbot::ColorRGBA const* color) { mTintColor = color; }
    bool GetDarkUI() const { return mDarkUI; }
    void SetDarkUI(bool dark) { mDarkUI = dark; }
    bool GetIsVertical() const { return mIsVertical; }
    void SetIsVertical(bool vertical) { mIsVertical = vertical; }

private:
    bool mFrontmost = false;
    bool mRollover = false;
    bool mFocused = false;
    bool mDialog = false;
    drawbot::ColorRGBA const* mTintColor = nullptr;
    bool mDarkUI = false;
    bool mIsVertical = false;
};

} // namespace zylui::controls
