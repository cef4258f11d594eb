#include "Pages.h"
#include "zylui/controls/UI_Checkbox.h"
#include "zylui/controls/UI_RadioGroup.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/controls/UI_TextButton.h"

namespace gallery {

using namespace zylui::controls;

void FillButtonPage(zylui::ui::UI_SubView& page)
{
    auto& heading = Place<UI_StaticText>(page, {30, 24, 300, 20});
    heading.SetFontStyleName(L"Bold");
    heading.SetCustomFontSize(15);
    heading.SetValue(L"Buttons");

    float x = 30;
    for (wchar_t const* text : {L"Open", L"Save as", L"Default", L"Disabled"}) {
        auto& button = Place<UI_TextButton>(page, {x, 60, 90, 24});
        button.SetText(text);
        button.SetWantsKeyboardFocus(true);
        button.SetDefaultAppearance(text[0] == L'D' && text[1] == L'e');
        button.SetDisabled(text[0] == L'D' && text[1] == L'i');
        x += 100;
    }

    float y = 110;
    for (CheckboxValue value : {kCheckboxOff, kCheckboxOn, kCheckboxMixed}) {
        auto& box = Place<UI_Checkbox>(page, {30, y, 200, 16});
        box.SetText(L"Snap to the grid");
        box.SetValue(value);
        box.SetWantsKeyboardFocus(true);
        y += 22;
    }

    auto& group = Place<UI_RadioGroup>(page, {250, 104, 200, 80}, /*drawBorder=*/true);
    y = 8;
    for (wchar_t const* text : {L"Lines", L"Curves", L"Steps"}) {
        auto& button = Place<UI_RadioButton>(group, {12, y, 150, 16});
        button.SetText(text);
        button.SetWantsKeyboardFocus(true);
        y += 22;
    }
    group.SetIndex(1);
}

} // namespace gallery
