#include "Gallery.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/drawbot/ColorRGBA.h"

namespace gallery {

using namespace zylui::controls;

void FillTextPage(zylui::ui::UI_SubView& page)
{
    PlaceCaption(page, 16, L"One line");
    struct {
        wchar_t const* text;
        ControlAlignment alignment;
    } const lines[] = {
        {L"To the left", kAlignStart},
        {L"In the middle", kAlignCenter},
        {L"To the right", kAlignEnd},
        {L"Whatever does not fit into its frame ends with three dots, so nothing overlaps what"
         L" comes after it",
            kAlignStart},
    };
    float y = 48;
    for (auto const& line : lines) {
        auto& text = Place<UI_StaticText>(page, {24, y, 400, 16});
        text.SetValue(line.text);
        text.SetAlignment(line.alignment);
        y += 22;
    }

    PlaceCaption(page, 150, L"Looks");
    auto& heading = Place<UI_StaticText>(page, {24, 182, 150, 24});
    heading.SetCustomFontSize(18);
    heading.SetValue(L"Large");
    auto& bold = Place<UI_StaticText>(page, {134, 186, 100, 16});
    bold.SetFontStyleName(L"Bold");
    bold.SetValue(L"Bold");
    auto& coloured = Place<UI_StaticText>(page, {224, 186, 100, 16});
    coloured.SetCustomTextColor({0.85f, 0.3f, 0.15f, 1}, /*whileDisabled=*/false);
    coloured.SetValue(L"Coloured");
    auto& shadowed = Place<UI_StaticText>(page, {324, 186, 100, 16});
    shadowed.SetTextHasShadow(true);
    shadowed.SetValue(L"Etched");
    auto& disabled = Place<UI_StaticText>(page, {424, 186, 100, 16});
    disabled.SetValue(L"Disabled");
    disabled.SetDisabled(true);

    PlaceCaption(page, 230, L"Many lines");
    auto& paragraph = Place<UI_StaticText>(page, {24, 262, 400, 120});
    paragraph.SetIsMultiline(true);
    paragraph.SetValue(
        L"Longer texts wrap at the edge of their frame. They keep the line breaks that they have,"
        L" such as the one before the next sentence.\nThis is the next sentence.");
}

} // namespace gallery
