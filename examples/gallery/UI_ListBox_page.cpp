/*
 * Places list boxes at fixed spots on a page to show selection, check boxes, dividers, horizontal
 * and wrapped layouts, and a long list. PlaceList creates and fills a box and returns it, so that
 * selection, check marks and the disabled state are set when the items they refer to exist.
 */
#include "Gallery.h"
#include "zylui/lists/UI_ListBox.h"

#include <string>

namespace gallery {

using namespace zylui::controls;

namespace {

// Has no constructor, so a call can give the first fields in braces and leave the rest at their
// defaults; {} stands for a vertical list without check boxes.
struct ListLook {
    bool horizontal = false;
    bool showCheckbox = false;
    bool wrap = false;
    float itemWidth = 0; // as wide as the list
};

UI_ListBox& PlaceList(zylui::ui::UI_Container& parent, RectT<float> const& frame,
    ListLook const& look, std::initializer_list<wchar_t const*> texts)
{
    auto& list = Place<UI_ListBox>(
        parent, frame, look.horizontal, look.showCheckbox, /*trackHighlight=*/false, look.wrap);
    list.Init();
    for (wchar_t const* const text : texts)
        list.AppendItem(text);
    // A width of 0 leaves the items as the list made them. The loop runs over what has been
    // appended, so it has to come after that.
    if (look.itemWidth > 0) {
        for (unsigned long long i = 0; i < list.CountItems(); ++i)
            list.GetItem(i)->UI_SetLocalRectF({0, 0, look.itemWidth, 15});
    }
    return list;
}

} // namespace

void FillListPage(zylui::ui::UI_SubView& page)
{
    PlaceCaption(page, 16, L"One item, several items, check boxes and dividers");
    PlaceList(page, {24, 50, 128, 150}, {},
        {L"Bars", L"Black video", L"Colour matte", L"Counting leader", L"Clip", L"Sequence",
            L"Title", L"Transparent video", L"Voice-over", L"Waveform"})
        .SelectItem(2, /*replace=*/true, /*select=*/true);

    auto& several =
        PlaceList(page, {165, 50, 128, 150}, {}, {L"Ambience", L"Dialogue", L"Effects", L"Music"});
    several.SetSupportMultipleSelections(true);
    several.SelectItem(1, /*replace=*/true, /*select=*/true);
    // Adds Music to Dialogue, as replace is false; multiple selection has to be switched on before
    // this.
    several.SelectItem(3, /*replace=*/false, /*select=*/true);

    auto& boxes =
        PlaceList(page, {306, 50, 128, 150}, {/*horizontal=*/false, /*showCheckbox=*/true},
            {L"Levels", L"Markers", L"Thumbnails", L"Waveforms"});
    boxes.SetRowHeight(18);
    boxes.SetCheckboxState(1, kCheckboxOn);
    boxes.SetCheckboxState(3, kCheckboxMixed);

    auto& groups = PlaceList(
        page, {447, 50, 128, 150}, {}, {L"Cut", L"Dissolve", L"", L"Slide", L"Wipe", L"", L"Zoom"});
    groups.SetDisplaysDivider(false);
    // The empty texts count as items, so index 4 is Wipe.
    groups.SelectItem(4, /*replace=*/true, /*select=*/true);

    PlaceCaption(page, 216, L"Side by side, and in columns");
    PlaceList(page, {24, 250, 269, 36}, {/*horizontal=*/true, false, false, /*itemWidth=*/78},
        {L"Monday", L"Tuesday", L"Wednesday", L"Thursday", L"Friday"})
        .SelectItem(1, /*replace=*/true, /*select=*/true);
    // Three items of 88 make 264 and fit side by side into the 269 of the list.
    PlaceList(page, {306, 250, 269, 64}, {false, false, /*wrap=*/true, /*itemWidth=*/88},
        {L"Black", L"Blue", L"Cyan", L"Green", L"Grey", L"Magenta", L"Red", L"White", L"Yellow"})
        .SelectItem(4, /*replace=*/true, /*select=*/true);

    PlaceCaption(page, 330, L"Disabled, empty, and with 10,000 items");
    auto& disabled = PlaceList(page, {24, 364, 175, 130}, {}, {L"Left", L"Right", L"Centre"});
    disabled.SelectItem(0, /*replace=*/true, /*select=*/true);
    disabled.SetDisabled(true);
    PlaceList(page, {212, 364, 175, 130}, {}, {});

    // The items are made outside the list and handed over in one call instead of ten thousand.
    // Counting from 1 makes the last text Frame 10000.
    UI_ListBox::ItemSet frames;
    for (int i = 1; i <= 10000; ++i) {
        frames.push_back(new UI_ListBoxItem(/*hasCheckbox=*/false));
        frames.back()->UI_SetLocalRectF({0, 0, 175, 15});
        frames.back()->Init(L"Frame " + std::to_wstring(i));
    }
    PlaceList(page, {400, 364, 175, 130}, {}, {}).AppendItemSet(frames);
}

} // namespace gallery
