/*
 * Fills a page with one-line, styled and wrapped texts. The lambda starts a row, places a text in
 * it and returns that text, so the calls below add what is special to their row.
 */
#include "Gallery.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/drawbot/ColorRGBA.h"

namespace gallery {

using namespace zylui::controls;

void FillTextPage(zylui::ui::UI_SubView& page)
{
    Rows rows(page);
    // The return type is written as auto& because plain auto would ask for a copy, while the
    // settings made on the result have to reach the text on the page.
    auto const add = [&](wchar_t const* name, wchar_t const* value, float height) -> auto&
    {
        rows.StartRow(name, height);
        auto& text = rows.Add<UI_StaticText>({410, height});
        text.SetValue(value);
        text.UI_SetLayoutBinding(zylui::Flags<unsigned char>(text.kBindRightEdge));
        return text;
    };
    rows.StartGroup(L"One line");
    add(L"Left", L"The first take", 16);
    add(L"Centred", L"The second take", 16).SetAlignment(kAlignCenter);
    add(L"Right", L"The third take", 16).SetAlignment(kAlignEnd);
    add(L"Too long",
        L"Whatever does not fit into its frame ends with three dots, so nothing overlaps what comes"
        L" after it",
        16);

    rows.StartGroup(L"Looks");
    add(L"Large", L"Opening titles", 24).SetCustomFontSize(18);
    add(L"Bold", L"Opening titles", 16).SetFontStyleName(L"Bold");
    add(L"Coloured", L"Opening titles", 16)
        .SetCustomTextColor({0.85f, 0.3f, 0.15f, 1}, /*whileDisabled=*/false);
    add(L"Etched", L"Opening titles", 16).SetTextHasShadow(true);
    add(L"Disabled", L"Opening titles", 16).SetDisabled(true);

    rows.StartGroup(L"Many lines");
    // The row is 80 high instead of 16 to leave room for the wrapped lines and the one after the
    // line break.
    add(L"Wrapped",
        L"Longer texts wrap at the edge of their frame. They keep the line breaks that they have,"
        L" such as the one before the next sentence.\nThis is the next sentence.",
        80)
        .SetIsMultiline(true);
}

} // namespace gallery
