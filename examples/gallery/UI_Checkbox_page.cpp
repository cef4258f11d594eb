#include "Gallery.h"
#include "zylui/controls/UI_Checkbox.h"
#include "zylui/controls/UI_RadioGroup.h"

namespace gallery {

using namespace zylui::controls;

void FillChoicePage(zylui::ui::UI_SubView& page)
{
    PlaceCaption(page, 16, L"Check boxes");
    struct {
        wchar_t const* text;
        CheckboxValue value;
        bool triState, disabled;
    } const boxes[] = {
        {L"Snap to the grid", kCheckboxOn, false, false},
        {L"Show rulers", kCheckboxOff, false, false},
        {L"Apply to all layers", kCheckboxMixed, true, false},
        {L"Use the cache", kCheckboxOn, false, true},
        {L"Share with others", kCheckboxOff, false, true},
    };
    float y = 50;
    for (auto const& b : boxes) {
        auto& box = Place<UI_Checkbox>(page, {24, y, 250, 16});
        box.SetText(b.text);
        box.SetTriState(b.triState);
        box.SetValue(b.value);
        box.SetWantsKeyboardFocus(true);
        box.SetDisabled(b.disabled);
        y += 24;
    }

    PlaceCaption(page, 190, L"Radio buttons");
    float x = 24;
    for (bool const disabled : {false, true}) {
        auto& group = Place<UI_RadioGroup>(page, {x, 224, 200, 90}, /*drawBorder=*/true);
        y = 14;
        for (wchar_t const* text : {L"Lines", L"Curves", L"Steps"}) {
            auto& button = Place<UI_RadioButton>(group, {16, y, 150, 16}, text, kRadioOff);
            button.SetWantsKeyboardFocus(true);
            y += 24;
        }
        group.SetIndex(1);
        group.SetDisabled(disabled);
        x += 220;
    }
}

} // namespace gallery
