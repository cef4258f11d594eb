/*
 * Shows check boxes with two and three states, and radio groups, each also disabled. A small
 * helper adds a box with its text and value and returns it, so that the caller can change it
 * further.
 */
#include "Gallery.h"
#include "zylui/controls/UI_Checkbox.h"
#include "zylui/controls/UI_RadioGroup.h"

namespace gallery {

using namespace zylui::controls;

void FillChoicePage(zylui::ui::UI_SubView& page)
{
    Rows rows(page);
    auto const addBox = [&](wchar_t const* text, CheckboxValue value) -> UI_Checkbox& {
        auto& box = rows.Add<UI_Checkbox>({120, 14});
        box.SetText(text);
        box.SetValue(value);
        return box;
    };
    rows.StartGroup(L"Check boxes");
    rows.StartRow(L"Two states", 16);
    addBox(L"Snap to the grid", kCheckboxOn);
    addBox(L"Show rulers", kCheckboxOff);
    rows.StartRow(L"Three states", 16);
    addBox(L"All layers", kCheckboxMixed).SetTriState(true);
    rows.StartRow(L"Disabled", 16);
    addBox(L"Use the cache", kCheckboxOn).SetDisabled(true);
    addBox(L"Share it", kCheckboxOff).SetDisabled(true);
    addBox(L"All cameras", kCheckboxMixed).SetDisabled(true);

    rows.StartGroup(L"Radio buttons");
    for (bool const disabled : {false, true}) {
        rows.StartRow(disabled ? L"Disabled" : L"One of three", 88);
        auto& group = rows.Add<UI_RadioGroup>({190, 88}, /*drawBorder=*/true);
        // The buttons stand at 12, 36 and 60. The last one ends at 76, which leaves 12 units below
        // it in a group 88 high.
        float y = 12;
        for (wchar_t const* text : {L"Lines", L"Curves", L"Steps"}) {
            Place<UI_RadioButton>(group, {14, y, 150, 16}, text, kRadioOff);
            y += 24;
        }
        // Chosen only once the buttons are in the group, as there is nothing to choose from
        // before.
        group.SetIndex(1);
        group.SetDisabled(disabled);
    }
}

} // namespace gallery
