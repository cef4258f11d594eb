#pragma once

#include "zylcore/text/ImmutableString.h"

// The keys of the custom settings with the type and default of each.
namespace zylui::ui {

using SettingKey = zylcore::utility::ImmutableString const;
constexpr auto MakeSettingKey = &zylcore::utility::ImmutableString::CreateStatic;

// Dialogs
inline SettingKey SHOW_CLOSEBOX_ON_MODAL_DIALOGS =
    MakeSettingKey("zylui.ui.windows.ShowCloseBoxOnModalDialogs"); // bool, true
inline SettingKey SHOW_MAXIMIZEBOX_ON_MODAL_DIALOGS =
    MakeSettingKey("zylui.ui.windows.ShowMaximizeBoxOnModalDialogs"); // bool, false
inline SettingKey HIDE_DIALOGS_ON_DEACTIVATE_APP =
    MakeSettingKey("zylui.ui.dialogs.HideDialogsOnDeactiateApp"); // for hosts

// Focus and keys
inline SettingKey LOSE_FOCUS_FROM_TEXTEDIT_ON_PREMOUSE =
    MakeSettingKey("zylui.controls.UI_TextEdit.LoseFocusOnPreMouse"); // bool, true
inline SettingKey LOSE_FOCUS_FROM_BUTTON_ON_ESC =
    MakeSettingKey("zylui.controls.UI_Button.LoseFocusOnESC"); // bool, true
inline SettingKey WINDOWS_LEGACY_ACTIVATION_FROM_PICTUREBUTTON_ON_RETURN_OR_ENTER =
    MakeSettingKey("zylui.controls.UI_PictureButton.ActivateOnReturnEnter"); // bool, true
inline SettingKey ALLOW_KEYBOARD_TYPEAHEAD_FOR_NONEDITABLE_POPUPS =
    MakeSettingKey("zylui.controls.UI_Popup.KeyboardSearchableWhenNotEditable"); // bool, false
inline SettingKey MNEMONICS_ALWAYS_ON =
    MakeSettingKey("windows.MnemonicsAlwaysOn"); // bool, from the system

// Numbers, sliders and scroll bars
// bool, false
inline SettingKey SHOW_BLANK_EDIT_FIELDS_FOR_HOTNUMBER_CONTROLS_WITH_UNKNOWN_STATE = MakeSettingKey(
    "zylui.controls.UI_HotTextNumber.ShowBlankEditFieldsForHotNumbersWithunknownState");
inline SettingKey SHOW_NOGAP_BETWEEN_SLIDER_AND_LABEL =
    MakeSettingKey("zylui.controls.UI_SliderGap"); // bool, false
inline SettingKey SCROLLBAR_ARROW_TOGETHER =
    MakeSettingKey("apple.scrollbar.ArrowTogether"); // bool, false; from the system if it knows
inline SettingKey SET_CENTERTICK_SIZE =
    MakeSettingKey("zylui.controls.UI_SliderCenterTick"); // for hosts
inline SettingKey SET_CENTERTICK_SIZE_TICK_HEIGHT =
    MakeSettingKey("zylui.controls.UI_SliderCenterTick_Height"); // int, 12
inline SettingKey SET_CENTERTICK_SIZE_TICK_GAP =
    MakeSettingKey("zylui.controls.UI_SliderCenterTick_Gap"); // int, 0
inline SettingKey SET_GRAY_COLOR_FOR_CENTERTICK =
    MakeSettingKey("zylui.controls.UI_SliderCenterTick_Color"); // bool, false
inline SettingKey SET_CENTERTICK_COMPLETE =
    MakeSettingKey("zylui.controls.UI_SliderCenterTick_Complete"); // for hosts

// Drawing
inline SettingKey LEGACY_FONT_DEPENDENT_BASELINE_CALCULATION =
    MakeSettingKey("zylui.utils.FontDependentBaselines"); // bool, false
inline SettingKey USE_DEVICE_COLOR_PROFILE =
    MakeSettingKey("zylui.colorprofile.device"); // for hosts
inline SettingKey HIGHLIGHT_SCALED_IMAGE_DRAWING =
    MakeSettingKey("zylui.drawbot.SurfaceInterface.HighlightScaledImageDrawing"); // bool, false
inline SettingKey LOAD_2X_IMAGES =
    MakeSettingKey("zylui.utility.DrawbotImageResourceCache.Load2xImages"); // bool, false
inline SettingKey LOAD_3TO2X_IMAGES =
    MakeSettingKey("zylui.utility.DrawbotImageResourceCache.Load3to2xImages"); // bool, false

} // namespace zylui::ui
