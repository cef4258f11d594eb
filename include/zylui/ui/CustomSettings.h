#pragma once

#include "zylcore/text/ImmutableString.h"
#include "zylui/Export.h"

// The keys of the custom settings with the type and default of each.
namespace zylui::ui {

using SettingKey = zylcore::utility::ImmutableString const;

// Dialogs
extern ZYLUI_API SettingKey SHOW_CLOSEBOX_ON_MODAL_DIALOGS; // bool, true
extern ZYLUI_API SettingKey SHOW_MAXIMIZEBOX_ON_MODAL_DIALOGS; // bool, false
extern ZYLUI_API SettingKey HIDE_DIALOGS_ON_DEACTIVATE_APP; // for hosts

// Focus and keys
extern ZYLUI_API SettingKey LOSE_FOCUS_FROM_TEXTEDIT_ON_PREMOUSE; // bool, true
extern ZYLUI_API SettingKey LOSE_FOCUS_FROM_BUTTON_ON_ESC; // bool, true
extern ZYLUI_API SettingKey
    WINDOWS_LEGACY_ACTIVATION_FROM_PICTUREBUTTON_ON_RETURN_OR_ENTER; // bool, true
extern ZYLUI_API SettingKey ALLOW_KEYBOARD_TYPEAHEAD_FOR_NONEDITABLE_POPUPS; // bool, false
extern ZYLUI_API SettingKey MNEMONICS_ALWAYS_ON; // bool, from the system

// Numbers, sliders and scroll bars
extern ZYLUI_API SettingKey
    SHOW_BLANK_EDIT_FIELDS_FOR_HOTNUMBER_CONTROLS_WITH_UNKNOWN_STATE; // bool, false
extern ZYLUI_API SettingKey SHOW_NOGAP_BETWEEN_SLIDER_AND_LABEL; // bool, false
extern ZYLUI_API SettingKey SCROLLBAR_ARROW_TOGETHER; // bool, false; from the system if it knows
extern ZYLUI_API SettingKey SET_CENTERTICK_SIZE; // for hosts
extern ZYLUI_API SettingKey SET_CENTERTICK_SIZE_TICK_HEIGHT; // int, 12
extern ZYLUI_API SettingKey SET_CENTERTICK_SIZE_TICK_GAP; // int, 0
extern ZYLUI_API SettingKey SET_GRAY_COLOR_FOR_CENTERTICK; // bool, false
extern ZYLUI_API SettingKey SET_CENTERTICK_COMPLETE; // for hosts

// Drawing
extern ZYLUI_API SettingKey LEGACY_FONT_DEPENDENT_BASELINE_CALCULATION; // bool, false
extern ZYLUI_API SettingKey USE_DEVICE_COLOR_PROFILE; // for hosts
extern ZYLUI_API SettingKey HIGHLIGHT_SCALED_IMAGE_DRAWING; // bool, false
extern ZYLUI_API SettingKey LOAD_2X_IMAGES; // bool, false
extern ZYLUI_API SettingKey LOAD_3TO2X_IMAGES; // bool, false

} // namespace zylui::ui
