/*
 * Shows picture buttons, choices made by pictures, and links and images, in plain, switched and
 * disabled forms. Where a picture has to be chosen, the control is given a supply function from
 * host::GetPicture. Two connections tie controls together: the radio buttons are children of one
 * group, and the first hot text writes an answer into the text beside it.
 */
#include "Gallery.h"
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

void FillButtons(Rows& rows)
{
    // The return type is written out because a deduced one would drop the reference, and settings
    // chained to the call would then go to a copy.
    auto const add = [&](char const* icon, wchar_t const* name) -> UI_PictureButton& {
        auto& button = rows.Add<UI_PictureButton>({28, 28});
        button.SetImageSupplyFunction(host::GetPicture(icon));
        button.UI_SetToolTip(name); // which screen readers read, too
        return button;
    };
    rows.StartGroup(L"Picture buttons");
    rows.StartRow(L"Plain, framed, down", 28);
    add("SP_Play_Xs_N", L"Play");
    add("SP_Pause_Xs_N", L"Pause").SetDisplayBorderAlways(true);
    auto& toggle = add("SP_Add_Sm_N", L"Add");
    // Without spring loading the button can stay down, which the value set next relies on.
    toggle.SetSpringLoaded(false);
    toggle.SetValue(kButtonOn);
    rows.StartRow(L"Disabled, faint, large", 28);
    add("SP_Add_Sm_N", L"Add").SetDisabled(true);
    add("SP_Add_Sm_N", L"Add").SetAlpha(0.3f);
    add("SP_Add_Sm_N", L"Add").SetScale({2, 2});
    rows.StartRow(L"Locks and links");
    // The values form the outer loop, so the row reads lock, link, lock, link: first both off,
    // then both on.
    for (ButtonValue const value : {kButtonOff, kButtonOn}) {
        auto& lock = rows.Add<UI_LockButton>({24, 24});
        lock.SetValue(value);
        lock.UI_SetToolTip(L"Lock");
        auto& link = rows.Add<UI_LinkButton>({24, 24});
        link.SetValue(value);
        link.UI_SetToolTip(L"Link");
    }

    auto const addWithText = [&](wchar_t const* text) -> UI_PictureTextButton& {
        auto& button = rows.Add<UI_PictureTextButton>({90, 24});
        button.SetText(text);
        button.SetImageSupplyFunction(host::GetPicture("SP_Add_Sm_N"));
        return button;
    };
    rows.StartRow(L"With a label");
    addWithText(L"Track");
    addWithText(L"Framed").SetDisplayBorderAlways(true);
    auto& behind = addWithText(L"Behind");
    behind.SetDisplayBorderAlways(true);
    behind.SetStyle(Flags<ULong32>(UI_PictureTextButton::kStyleTextFirst));
    auto& disabled = addWithText(L"Disabled");
    disabled.SetDisplayBorderAlways(true);
    disabled.SetDisabled(true);
}

void FillChoices(Rows& rows)
{
    rows.StartGroup(L"Pictures to choose from");
    rows.StartRow(L"One of three", 28);
    auto& group = rows.Add<UI_RadioGroup>({96, 28}, /*drawBorder=*/false);
    float x = 0;
    for (auto const& [icon, name] : {std::pair("SP_Play_Xs_N", L"Play"),
             {"SP_Pause_Xs_N", L"Pause"}, {"SP_Add_Sm_N", L"Add"}}) {
        // Placed in the group and not in the row, so the buttons need positions of their own: 0,
        // 32 and 64. The last one ends at 92, inside the 96 of the group.
        auto& tool = Place<UI_ImageRadioButton>(group, {x, 0, 28, 28});
        tool.UI_SetToolTip(name);
        tool.SetFitImageSize(false);
        tool.SetImageSupplyFunction(host::GetPicture(icon));
        tool.SetDrawsLikeAButton(true);
        x += 32;
    }
    // Counts from 0 and so picks Pause. It comes after the loop because an empty group has nothing
    // to pick.
    group.SetIndex(1);

    rows.StartRow(L"On and off", 18);
    for (CheckboxValue const value : {kCheckboxOn, kCheckboxOff, kCheckboxOn}) {
        auto& box = rows.Add<UI_ImageCheckbox>({90, 18});
        box.SetImageSupplyFunction(host::GetPicture("SP_LockAll_Xs_N"));
        box.SetFitImageSize(false);
        box.SetText(value == kCheckboxOn ? L"Locked" : L"Not locked");
        box.SetValue(value);
        // Two of the boxes are on, and the left edge tells them apart: an on box is disabled where
        // it begins beyond 300.
        if (value == kCheckboxOn && box.UI_GetLocalRectF(true).Left() > 300)
            box.SetDisabled(true);
    }

    rows.StartRow(L"Sections", 20);
    for (wchar_t const* text : {L"Transform", L"Effects", L"Disabled"}) {
        auto& triangle = rows.Add<UI_DisclosureTriangleButton>({90, 20});
        triangle.SetText(text);
        triangle.SetImageAndTextAlignment(drawbot::kTextLeft);
        // The first letter decides the state here and in the next line: Effects is on, Disabled is
        // disabled, Transform is neither. Another section starting with E or D would be caught as
        // well.
        triangle.SetValue(text[0] == L'E' ? kButtonOn : kButtonOff);
        triangle.SetDisabled(text[0] == L'D');
    }
}

void FillLinksAndImages(Rows& rows)
{
    rows.StartGroup(L"Links and images");
    rows.StartRow(L"Hot texts", 20);
    std::vector<UI_HotTextButton*> links;
    for (bool const disabled : {false, true}) {
        auto& link = rows.Add<UI_HotTextButton>({90, 20});
        link.SetText(disabled ? L"Not available" : L"What is new?");
        link.SetDisabled(disabled);
        links.push_back(&link);
    }
    auto& answer = rows.Add<UI_StaticText>({200, 16});
    // The loop begins with disabled = false, so links[0] is the one that can be pressed. The
    // callback refers to answer, which has to outlive the link.
    links[0]->NotifyWhenChanged(Callback([&answer] { answer.SetValue(L"Links can be pressed."); }));

    rows.StartRow(L"Images", 32);
    for (char const* icon : {"SP_Info_Xl_N", "SP_Alert_Xl_N", "SP_Error_Xl_N"})
        rows.Add<UI_StaticImage>({32, 32}).SetImageSupplyFunction(host::GetPicture(icon));
    // The error picture once more, disabled, to compare with the one before it.
    auto& disabled = rows.Add<UI_StaticImage>({32, 32});
    disabled.SetImageSupplyFunction(host::GetPicture("SP_Error_Xl_N"));
    disabled.SetDisabled(true);
}

} // namespace

void FillPicturePage(ui::UI_SubView& page)
{
    Rows rows(page);
    FillButtons(rows);
    FillChoices(rows);
    FillLinksAndImages(rows);
}

} // namespace gallery
