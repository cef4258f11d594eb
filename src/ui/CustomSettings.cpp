#include "zylui/ui/CustomSettings.h"

namespace zylui::ui {

namespace {

SettingKey Key(char const* name)
{
    return zylcore::utility::ImmutableString::CreateStatic(name);
}

} // namespace

SettingKey SHOW_CLOSEBOX_ON_MODAL_DIALOGS = Key("zylui.ui.windows.ShowCloseBoxOnModalDialogs");
SettingKey SHOW_MAXIMIZEBOX_ON_MODAL_DIALOGS =
    Key("zylui.ui.windows.ShowMaximizeBoxOnModalDialogs");
SettingKey HIDE_DIALOGS_ON_DEACTIVATE_APP = Key("zylui.ui.dialogs.HideDialogsOnDeactiateApp");

SettingKey LOSE_FOCUS_FROM_TEXTEDIT_ON_PREMOUSE =
    Key("zylui.controls.UI_TextEdit.LoseFocusOnPreMouse");
SettingKey LOSE_FOCUS_FROM_BUTTON_ON_ESC = Key("zylui.controls.UI_Button.LoseFocusOnESC");
SettingKey WINDOWS_LEGACY_ACTIVATION_FROM_PICTUREBUTTON_ON_RETURN_OR_ENTER =
    Key("zylui.controls.UI_PictureButton.ActivateOnReturnEnter");
SettingKey ALLOW_KEYBOARD_TYPEAHEAD_FOR_NONEDITABLE_POPUPS =
    Key("zylui.controls.UI_Popup.KeyboardSearchableWhenNotEditable");
SettingKey MNEMONICS_ALWAYS_ON = Key("windows.MnemonicsAlwaysOn");

SettingKey SHOW_BLANK_EDIT_FIELDS_FOR_HOTNUMBER_CONTROLS_WITH_UNKNOWN_STATE =
    Key("zylui.controls.UI_HotTextNumber.ShowBlankEditFieldsForHotNumbersWithunknownState");
SettingKey SHOW_NOGAP_BETWEEN_SLIDER_AND_LABEL = Key("zylui.controls.UI_SliderGap");
SettingKey SCROLLBAR_ARROW_TOGETHER = Key("apple.scrollbar.ArrowTogether");
SettingKey SET_CENTERTICK_SIZE = Key("zylui.controls.UI_SliderCenterTick");
SettingKey SET_CENTERTICK_SIZE_TICK_HEIGHT = Key("zylui.controls.UI_SliderCenterTick_Height");
SettingKey SET_CENTERTICK_SIZE_TICK_GAP = Key("zylui.controls.UI_SliderCenterTick_Gap");
SettingKey SET_GRAY_COLOR_FOR_CENTERTICK = Key("zylui.controls.UI_SliderCenterTick_Color");
SettingKey SET_CENTERTICK_COMPLETE = Key("zylui.controls.UI_SliderCenterTick_Complete");

SettingKey LEGACY_FONT_DEPENDENT_BASELINE_CALCULATION = Key("zylui.utils.FontDependentBaselines");
SettingKey USE_DEVICE_COLOR_PROFILE = Key("zylui.colorprofile.device");
SettingKey HIGHLIGHT_SCALED_IMAGE_DRAWING =
    Key("zylui.drawbot.SurfaceInterface.HighlightScaledImageDrawing");
SettingKey LOAD_2X_IMAGES = Key("zylui.utility.DrawbotImageResourceCache.Load2xImages");
SettingKey LOAD_3TO2X_IMAGES = Key("zylui.utility.DrawbotImageResourceCache.Load3to2xImages");

} // namespace zylui::ui
