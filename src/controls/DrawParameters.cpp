#include "zylui/controls/DrawParameters.h"

#include "zylui/controls/UI_ControlView.h"
#include "zylui/themes/DefaultTheme.h"

namespace zylui::controls {

DrawParameters::DrawParameters()
    : mTheme(ui::Theme::GetTheme(ui::GetDefaultThemeName()))
{
}

DrawParameters::DrawParameters(UI_ControlView const* control)
    : DrawParameters(control, dynamic_cast<UI_ColorChangeSupport const*>(control))
{
}

DrawParameters::DrawParameters(UI_ControlView const* control, UI_ColorChangeSupport const* colors)
{
    if (!control) {
        *this = DrawParameters();
        return;
    }
    mControlState = control->GetControlState(true);
    mRect = control->UI_GetLocalRectF(false);
    if (colors)
        mColorChangeMap = &colors->GetColorChangeMap();
    mTheme = control->UI_GetCurrentTheme();
    mAllowMnemonics = control->AllowMnemonics();
    mDisplayMnemonics = control->GetDisplayMnemonic();
    mMnemonicLocation = control->GetMnemonicLocation();
    mValueUnknown = control->IsValueUnknown();
}

} // namespace zylui::controls
