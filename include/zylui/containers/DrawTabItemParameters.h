#pragma once

#include "zylui/controls/DrawParameters.h"

namespace zylui::controls {

class UI_TabItemBase;

// A record made from a tab shows one in the background; whoever draws it says if it is in front.
class ZYLUI_API DrawTabItemParameters : public DrawParameters {
public:
    DrawTabItemParameters() = default;
    explicit DrawTabItemParameters(UI_TabItemBase const* tab);

    void SetDefaults() { mTab = {}; }

    bool GetFrontmost() const { return mTab.frontmost; }
    void SetFrontmost(bool frontmost) { mTab.frontmost = frontmost; }
    bool GetRollover() const { return mTab.rollover; }
    void SetRollover(bool rollover) { mTab.rollover = rollover; }
    bool GetFocused() const { return mTab.focused; } // the focus is in the well's owner
    void SetFocused(bool focused) { mTab.focused = focused; }
    bool GetDialog() const { return mTab.dialog; }
    void SetDialog(bool dialog) { mTab.dialog = dialog; }
    drawbot::ColorRGBA const* GetTintColor() const { return mTab.tintColor; } // the caller's
    void SetTintColor(drawbot::ColorRGBA const* color) { mTab.tintColor = color; }
    bool GetDarkUI() const { return mTab.darkUI; }
    void SetDarkUI(bool dark) { mTab.darkUI = dark; }
    bool GetIsVertical() const { return mTab.isVertical; }
    void SetIsVertical(bool vertical) { mTab.isVertical = vertical; }

private:
    struct Tab_ {
        bool frontmost = false;
        bool rollover = false;
        bool focused = false;
        bool dialog = false;
        drawbot::ColorRGBA const* tintColor = nullptr;
        bool darkUI = false;
        bool isVertical = false;
    };

    Tab_ mTab;
};

} // namespace zylui::controls
