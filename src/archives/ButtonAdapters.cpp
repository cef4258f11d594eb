#include "zylui/archives/ButtonAdapters.h"

#include "zylui/archives/ViewAdapters.h"

namespace zylui::ui {

using namespace controls;

namespace {

constexpr auto kSetButtonText = [](auto& button, UTF16String const& text) {
    button.SetText(text.c_str());
};

// What shows its border always also wins over what never does.
void SetDisplayBorderNever(UI_PictureButton& button, bool never)
{
    button.SetDisplayBorderNever(never && !button.ShouldDisplayBorderAlways());
}

Long32 GetPictureSide(UI_PictureTextButton& button)
{
    return button.GetStyle().IsSet(UI_PictureTextButton::kStyleTextFirst) ? 1 : 0;
}

void SetPictureSide(UI_PictureTextButton& button, Long32 side)
{
    button.SetStyle(Flags<ULong32>().Set(UI_PictureTextButton::kStyleTextFirst, side == 1));
}

} // namespace

UI_ButtonAdapter const* GetUI_ButtonAdapter()
{
    static UI_ButtonAdapter const adapter(L"zylui::controls::UI_Button",
        GetUI_InteractiveControlViewAdapter(), false, false, {80, 19},
        PropertyTable<UI_Button>()
            .Optional("springLoaded", &UI_Button::IsSpringLoaded, &UI_Button::SetSpringLoaded)
            .Optional("defaultAppearance", &UI_Button::GetDefaultAppearance,
                &UI_Button::SetDefaultAppearance)
            .OptionalPair("strokeSize1", "strokeSize2", &UI_Button::GetStrokeSizes,
                &UI_Button::SetStrokeSizes)
            .Optional("changeFocusOnClick", &UI_Button::GetChangeFocusOnClick,
                &UI_Button::SetChangeFocusOnClick)
            .Optional("cornerRadius", &UI_Button::GetCornerRadius, &UI_Button::SetCornerRadius)
            .OptionalPair(
                "downOffsetX", "downOffsetY", &UI_Button::GetDownOffset, &UI_Button::SetDownOffset)
            .OptionalPair("contentOffsetX", "contentOffsetY", &UI_Button::GetContentOffset,
                &UI_Button::SetContentOffset)
            .Optional("notificationOnMouseDown", &UI_Button::GetNotificationOnMouseDown,
                &UI_Button::SetNotificationOnMouseDown));
    return &adapter;
}

UI_TextButtonAdapter const* GetUI_TextButtonAdapter()
{
    static UI_TextButtonAdapter const adapter(L"zylui::controls::UI_TextButton",
        GetUI_ButtonAdapter(), true, false, {80, 19},
        PropertyTable<UI_TextButton>()
            .Text("text", &UI_TextButton::GetText, kSetButtonText)
            .Optional("textIndent", &UI_TextButton::GetTextIndent, &UI_TextButton::SetTextIndent)
            .Choice("textAlignment", {"Left", "Center", "Right"}, &UI_TextButton::GetTextAlignment,
                &UI_TextButton::SetTextAlignment));
    return &adapter;
}

UI_PictureButtonAdapter const* GetUI_PictureButtonAdapter()
{
    static UI_PictureButtonAdapter const adapter(L"zylui::controls::UI_PictureButton",
        GetUI_ButtonAdapter(), true, false, {80, 19},
        PropertyTable<UI_PictureButton>()
            .Value("displayBorderAlways", &UI_PictureButton::ShouldDisplayBorderAlways,
                &UI_PictureButton::SetDisplayBorderAlways, false)
            .Value("displayBorderNever", &UI_PictureButton::ShouldDisplayBorderNever,
                SetDisplayBorderNever, false)
            .Value("imageName", &UI_PictureButton::GetImageBaseName,
                &UI_PictureButton::SetImageBaseName, UTF8String()));
    return &adapter;
}

UI_PictureTextButtonAdapter const* GetUI_PictureTextButtonAdapter()
{
    static UI_PictureTextButtonAdapter const adapter(L"zylui::controls::UI_PictureTextButton",
        GetUI_ButtonAdapter(), true, false, {80, 19},
        PropertyTable<UI_PictureTextButton>()
            .Text("text", &UI_PictureTextButton::GetText, kSetButtonText)
            .Optional("textIndent", &UI_PictureTextButton::GetTextIndent,
                &UI_PictureTextButton::SetTextIndent)
            .Value("imageName", &UI_PictureTextButton::GetImageBaseName,
                &UI_PictureTextButton::SetImageBaseName, UTF8String())
            .Choice(
                "relationship", {"PictureAtLeft", "PictureAtRight"}, GetPictureSide, SetPictureSide)
            .Optional("spacing", &UI_PictureTextButton::GetSpacingBetweenPictureAndText,
                &UI_PictureTextButton::SetSpacingBetweenPictureAndText)
            .Optional("pictureVerticalOffset", &UI_PictureTextButton::GetPictureVerticalOffset,
                &UI_PictureTextButton::SetPictureVerticalOffset)
            .OptionalPair("pictureScaleX", "pictureScaleY", &UI_PictureTextButton::GetScale,
                &UI_PictureTextButton::SetScale));
    return &adapter;
}

UI_OwnerDrawButtonAdapter const* GetUI_OwnerDrawButtonAdapter()
{
    static UI_OwnerDrawButtonAdapter const adapter(
        L"zylui::controls::UI_OwnerDrawButton", GetUI_ButtonAdapter(), true, false);
    return &adapter;
}

UI_DisclosureTriangleButtonAdapter const* GetUI_DisclosureTriangleButtonAdapter()
{
    static UI_DisclosureTriangleButtonAdapter const adapter(
        L"zylui::controls::UI_DisclosureTriangleButton", GetUI_PictureTextButtonAdapter(), true,
        false);
    return &adapter;
}

UI_CheckboxAdapter const* GetUI_CheckboxAdapter()
{
    static UI_CheckboxAdapter const adapter(L"zylui::controls::UI_Checkbox", GetUI_ButtonAdapter(),
        true, false, {80, UI_Checkbox::GetDefaultCheckSize()},
        PropertyTable<UI_Checkbox>()
            .Value("checked", &UI_Checkbox::IsChecked, &UI_Checkbox::SetChecked, false)
            .Value("checkSize", &UI_Checkbox::GetCheckSize, &UI_Checkbox::SetCheckSize,
                UI_Checkbox::GetDefaultCheckSize())
            .Text("text", &UI_Checkbox::GetText, kSetButtonText)
            .FontSize());
    return &adapter;
}

UI_RadioButtonAdapter const* GetUI_RadioButtonAdapter()
{
    static UI_RadioButtonAdapter const adapter(L"zylui::controls::UI_RadioButton",
        GetUI_ButtonAdapter(), true, false, {100, 14},
        PropertyTable<UI_RadioButton>()
            .Text("text", &UI_RadioButton::GetText, kSetButtonText)
            .FontSize());
    return &adapter;
}

UI_LockButtonAdapter const* GetUI_LockButtonAdapter()
{
    static UI_LockButtonAdapter const adapter(
        L"zylui::controls::UI_LockButton", GetUI_PictureButtonAdapter(), true, false, {16, 16});
    return &adapter;
}

UI_LinkButtonAdapter const* GetUI_LinkButtonAdapter()
{
    static UI_LinkButtonAdapter const adapter(
        L"zylui::controls::UI_LinkButton", GetUI_PictureButtonAdapter(), true, false, {16, 16});
    return &adapter;
}

UI_PickWhipButtonAdapter const* GetUI_PickWhipButtonAdapter()
{
    static UI_PickWhipButtonAdapter const adapter(
        L"zylui::controls::UI_PickWhipButton", GetUI_PictureButtonAdapter(), true, false, {16, 16});
    return &adapter;
}

} // namespace zylui::ui
