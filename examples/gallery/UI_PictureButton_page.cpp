#include "Gallery.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/controls/UI_DisclosureTriangleButton.h"
#include "zylui/controls/UI_HotTextButton.h"
#include "zylui/controls/UI_ImageCheckbox.h"
#include "zylui/controls/UI_ImageRadioButton.h"
#include "zylui/controls/UI_LinkButton.h"
#include "zylui/controls/UI_LockButton.h"
#include "zylui/controls/UI_RadioGroup.h"
#include "zylui/controls/UI_StaticImage.h"
#include "zylui/controls/UI_StaticText.h"

namespace gallery {

using namespace zylui;
using namespace zylui::controls;

namespace {

void FillPictureButtons(ui::UI_SubView& page)
{
    PlaceCaption(page, 16, L"Picture buttons");
    float x = 24;
    auto const place = [&](char const* icon) -> UI_PictureButton& {
        auto& button = Place<UI_PictureButton>(page, {x, 48, 28, 28});
        button.SetImageSupplyFunction(Icon(icon));
        button.SetWantsKeyboardFocus(true);
        x += 40;
        return button;
    };
    place("SP_Play_Xs_N");
    place("SP_Pause_Xs_N").SetDisplayBorderAlways(true);
    auto& toggle = place("SP_Add_Sm_N");
    toggle.SetSpringLoaded(false);
    toggle.SetValue(kButtonOn);
    place("SP_Add_Sm_N").SetDisabled(true);
    place("SP_Add_Sm_N").SetAlpha(0.5f);
    place("SP_Add_Sm_N").SetScale({2, 2});

    for (bool const on : {false, true}) {
        auto& lock = Place<UI_LockButton>(page, {x + 40, 50, 24, 24});
        lock.SetValue(on ? kButtonOn : kButtonOff);
        auto& link = Place<UI_LinkButton>(page, {x + 120, 50, 24, 24});
        link.SetValue(on ? kButtonOn : kButtonOff);
        x += 40;
    }
}

void FillPictureTextButtons(ui::UI_SubView& page)
{
    PlaceCaption(page, 96, L"Pictures beside a label");
    float x = 24;
    auto const place = [&](wchar_t const* text) -> UI_PictureTextButton& {
        auto& button = Place<UI_PictureTextButton>(page, {x, 130, 100, 24});
        button.SetText(text);
        button.SetImageSupplyFunction(Icon("SP_Add_Sm_N"));
        button.SetWantsKeyboardFocus(true);
        x += 110;
        return button;
    };
    place(L"Add track");
    place(L"Framed").SetDisplayBorderAlways(true);
    auto& behind = place(L"Behind");
    behind.SetDisplayBorderAlways(true);
    behind.SetStyle(Flags<ULong32>(UI_PictureTextButton::kStyleTextFirst));
    auto& disabled = place(L"Disabled");
    disabled.SetDisplayBorderAlways(true);
    disabled.SetDisabled(true);
}

void FillChoices(ui::UI_SubView& page)
{
    PlaceCaption(page, 176, L"Pictures to choose from");
    auto& group = Place<UI_RadioGroup>(page, {24, 208, 120, 32}, /*drawBorder=*/false);
    float x = 0;
    for (char const* icon : {"SP_Play_Xs_N", "SP_Pause_Xs_N", "SP_Add_Sm_N"}) {
        auto& tool = Place<UI_ImageRadioButton>(group, {x, 0, 28, 28});
        tool.SetImageSupplyFunction(Icon(icon));
        tool.SetDrawsLikeAButton(true);
        tool.SetWantsKeyboardFocus(true);
        x += 32;
    }
    group.SetIndex(1);

    x = 160;
    for (CheckboxValue const value : {kCheckboxOff, kCheckboxOn}) {
        auto& box = Place<UI_ImageCheckbox>(page, {x, 212, 110, 18});
        box.SetImageSupplyFunction(Icon("SP_LockAll_Xs_N"));
        box.SetFitImageSize(false);
        box.SetText(value == kCheckboxOn ? L"Locked" : L"Not locked");
        box.SetValue(value);
        box.SetWantsKeyboardFocus(true);
        x += 120;
    }
}

void FillTriangles(ui::UI_SubView& page)
{
    PlaceCaption(page, 258, L"Disclosure triangles");
    float x = 24;
    for (wchar_t const* text : {L"Transform", L"Effects", L"Disabled"}) {
        auto& triangle = Place<UI_DisclosureTriangleButton>(page, {x, 290, 90, 20});
        triangle.SetText(text);
        triangle.SetImageAndTextAlignment(drawbot::kTextLeft);
        triangle.SetWantsKeyboardFocus(true);
        triangle.SetValue(text[0] == L'E' ? kButtonOn : kButtonOff);
        triangle.SetDisabled(text[0] == L'D');
        x += 110;
    }
}

void FillLinksAndImages(ui::UI_SubView& page)
{
    PlaceCaption(page, 332, L"Hot texts");
    auto& answer = Place<UI_StaticText>(page, {244, 368, 200, 16});
    float x = 24;
    for (bool const disabled : {false, true}) {
        auto& link = Place<UI_HotTextButton>(page, {x, 366, 100, 20});
        link.SetText(disabled ? L"Not available" : L"What is new?");
        link.SetWantsKeyboardFocus(true);
        link.SetDisabled(disabled);
        link.NotifyWhenChanged(MakeMessageHandler<UI_ButtonChangedMessage>(
            [&answer](auto*) { answer.SetValue(L"Links can be pressed."); }));
        x += 110;
    }

    PlaceCaption(page, 408, L"Static images");
    x = 24;
    for (char const* icon : {"SP_Info_Xl_N", "SP_Alert_Xl_N", "SP_Error_Xl_N", "SP_Error_Xl_N"}) {
        auto& image = Place<UI_StaticImage>(page, {x, 440, 48, 48});
        image.SetImageSupplyFunction(Icon(icon));
        image.SetDisabled(x > 180);
        x += 60;
    }
}

} // namespace

void FillPicturePage(ui::UI_SubView& page)
{
    FillPictureButtons(page);
    FillPictureTextButtons(page);
    FillChoices(page);
    FillTriangles(page);
    FillLinksAndImages(page);
}

} // namespace gallery
