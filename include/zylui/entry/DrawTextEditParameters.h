#pragma once

#include "zylui/controls/DrawParameters.h"
#include "zylui/controls/DrawTextControlBaseParameters.h"

namespace zylui::controls {

class UI_TextEdit;

// The frame of a text field. What stands in it draws itself.
class ZYLUI_API DrawTextEditParameters : public DrawParameters,
                                         public DrawTextControlBaseParameters {
public:
    DrawTextEditParameters() = default;
    explicit DrawTextEditParameters(UI_TextEdit const* edit);

    // DrawTextControlBaseParameters. Leaves what the bases hold.
    void SetDefaults() override { mFrame = Frame_(); }

    bool GetErrorState() const { return mFrame.errorState; }
    void SetErrorState(bool error) { mFrame.errorState = error; }
    float GetCornerRadius() const { return mFrame.cornerRadius; }
    void SetCornerRadius(float radius) { mFrame.cornerRadius = radius; }
    bool GetDisplayBorder() const { return mFrame.displayBorder; }
    void SetDisplayBorder(bool display) { mFrame.displayBorder = display; }
    bool GetIsCustomControl() const { return mFrame.isCustomControl; } // has colours of its own
    void SetIsCustomControl(bool isCustom) { mFrame.isCustomControl = isCustom; }

    // Kept for hosts
    float GetAddonSubviewWidth() const { return mFrame.addonWidth; }
    void SetAddonSubviewWidth(float width) { mFrame.addonWidth = width; }
    float GetSecondaryAddonSubviewWidth() const { return mFrame.secondaryAddonWidth; }
    void SetSecondaryAddonSubviewWidth(float width) { mFrame.secondaryAddonWidth = width; }

private:
    struct Frame_ {
        bool errorState = false;
        float addonWidth = 0;
        float secondaryAddonWidth = 0;
        float cornerRadius = 0;
        bool displayBorder = true;
        bool isCustomControl = false;
    };
    Frame_ mFrame;
};

} // namespace zylui::controls
