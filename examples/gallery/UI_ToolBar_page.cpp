/*
 * Builds a page with two tool bars made from the same set of tools: one in a plain look, and one
 * whose width follows a slider and whose layout can be saved and restored as a string. Clicks on
 * either bar show in a common line of text. States such as disabled or pressed are set apart from
 * the tools, once the bar has them and again after a layout is read back.
 */
#include "Gallery.h"
#include "zylcore/text/Convert.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/entry/UI_SearchBox.h"
#include "zylui/sliders/UI_Slider.h"
#include "zylui/toolbars/UI_ToolBar.h"

namespace gallery {

using namespace zylui::controls;
using zylui::ULong32;

namespace {

// Counts from 1, so that id - 1 in MakeTools gives the picture buttons the places 0 to 7 in the
// first row of the palette. The search stands last because it is not made that way; a picture tool
// put in before it takes the next place.
enum ToolID : ULong32 { kPlay = 1, kPause, kLock, kUnlock, kInfo, kAlert, kGoTo, kAdd, kSearch };

class SearchTool : public UI_CustomControlWrapper {
public:
    SearchTool()
    {
        mBox.UI_SetNodeID("Search");
        mBox.UI_SetToolTip(L"Search");
    }

private:
    // Keeps a margin of 2 at either side: a tool 120 wide holds a box of 116, and one 60 wide a
    // box of 56.
    void PlaceControls() override
    {
        mBox.UI_SetLocalRectF({2, 3, UI_GetLocalRectF(false).Width() - 4, 20});
    }

    // Initialised after the base class and before the constructor's body, so the box can be placed
    // into this object and the body can use it. Its frame is empty until PlaceControls sets it.
    UI_SearchBox& mBox = Place<UI_SearchBox>(*this, {}, /*isDropDown=*/false, /*hasHistory=*/false);
};

ToolBarItemsInfo MakeTools()
{
    // Row and column matter for the active tools. The two inactive ones pass 0, 0, which is also
    // the place of Play.
    auto const make = [](ToolID id, int row, int column, char const* icon, wchar_t const* tip,
                          bool isActive = true) {
        auto const name = zylcore::utility::UTF8to16(icon);
        return ToolBarItemInfo::CreatePictureButton(id, row, column, /*paletteRow=*/0, id - 1,
            isActive, name, name, tip, /*springLoaded=*/true, /*enabled=*/true,
            /*controlSize=*/{});
    };
    return {
        make(kPlay, 0, 0, "SP_Play_Xs_N", L"Play"),
        make(kPause, 0, 1, "SP_Pause_Xs_N", L"Pause"),
        ToolBarItemInfo::CreateToolBarSpacer(0, 2),
        make(kLock, 0, 3, "SP_LockAll_Xs_N", L"Lock"),
        make(kUnlock, 0, 4, "SP_UnlockAll_Xs_N", L"Unlock"),
        ToolBarItemInfo::CreateCustomControl(kSearch, 0, 5, 1, 0, true, L"SP_GoTo_Md_N",
            L"SP_GoTo_Md_N", L"Search", /*enabled=*/true, /*controlSize=*/{0, 0, 120, 25},
            /*minimumVisibleWidth=*/60, /*variableWidth=*/true, /*defaultButtonWidth=*/120,
            /*variableHeight=*/false),
        make(kInfo, 1, 0, "SP_Info_Sm_N", L"Information"),
        make(kAlert, 1, 1, "SP_Alert_Sm_N", L"Not available"),
        make(kGoTo, 0, 0, "SP_GoTo_Md_N", L"Go to", /*isActive=*/false),
        make(kAdd, 0, 0, "SP_Add_Sm_N", L"Add", /*isActive=*/false),
        ToolBarItemInfo::CreatePaletteSpacer(1, 1),
    };
}

// A whole tool bar of a host
UI_ToolBar& PlaceToolBar(zylui::ui::UI_SubView& page, float y, UI_StaticText& line)
{
    auto& bar = Place<UI_ToolBar>(page, {24, y, 552, 56}, L"Gallery");
    // Tools carry the names of their pictures as UTF-16. Each request turns the name back into
    // UTF-8, gets the supplier for it and hands the message on.
    bar.SetGetImageFunction(
        Callback([](UI_PictureSupplyMessage* message, zylui::UTF16String const& name) {
            (*host::GetPicture(zylcore::utility::UTF16to8(name)))(message);
        }));
    // The id is ignored because the search is the only custom control among the tools; a second
    // one would need a choice by id here.
    bar.SetCreateCustomControlFunction(Callback([](ULong32) { return new SearchTool; }));
    // The item is used without a test, so the id has to belong to a tool of this bar.
    bar.SetButtonClickNotifier(Callback([&bar, &line](ULong32 id) {
        line.SetValue(L"Used: " + bar.GetToolBarItem(id)->GetToolTip());
    }));
    bar.SetLeftJustify(true);
    bar.SetMaxRows(2);
    bar.AddDefaultToolBarItems(MakeTools());
    // The same set goes in twice, as the defaults and as the tools of now, so a change in
    // MakeTools reaches both.
    bar.AddToolBarItems(MakeTools(), /*replace=*/true);
    return bar;
}

// What no layout knows of the tools. The locks stay down until they are pressed again.
void SetStates(UI_ToolBar& bar)
{
    bar.EnableTool(kAlert, false);
    for (ULong32 const id : {kLock, kUnlock})
        bar.SetSpringLoaded(id, false);
    // Follows the loop, which first makes the lock a tool that stays down.
    bar.SetDownState(kLock, true);
}

} // namespace

void FillToolBarPage(zylui::ui::UI_SubView& page)
{
    auto& line = Place<UI_StaticText>(page, {24, 492, 552, 16});
    line.SetValue(L"What a tool bar tells its owner shows here.");

    Rows rows(page);
    rows.StartGroup(L"In the plain look");
    auto& plain = PlaceToolBar(page, 44, line);
    plain.SetDrawPictureButtonsPlain(true);
    plain.SetGridSize(26, 44);
    SetStates(plain);

    PlaceCaption(page, 290, L"Press the plus, and drag tools on and off the bar");
    auto& bar = PlaceToolBar(page, 314, line);
    SetStates(bar);

    auto& width = Place<UI_Slider>(page, {24, 390, 200, 18}, kSliderPointsUp, /*hasBorder=*/false);
    // The upper end and the first value equal the width PlaceToolBar gives the bar, so slider and
    // bar agree from the start.
    width.SetExtent({150, 552});
    width.SetValue(552);
    width.UI_SetToolTip(L"Width of the bar");
    width.NotifyWhenChangedInteractively(Callback([&bar, &width] {
        // Only the width varies; the other numbers must match the place and height the bar was
        // given above.
        bar.UI_SetLocalRectF({24, 314, static_cast<float>(width.GetValue()), 56});
    }));

    // A host keeps this text among its settings.
    auto const saved = boost::make_shared<zylui::UTF8String>();
    // Saved once at the start, so that Restore has a layout to read even if Save was never
    // pressed. Both listeners hold the string by shared pointer, which keeps it alive after this
    // function returns.
    bar.SerializeOutToString(*saved);
    auto const addButton = [&](float x, wchar_t const* text, boost::function<void()> press) {
        auto& button = Place<UI_TextButton>(page, {x, 388, 110, 22});
        button.SetText(text);
        button.NotifyWhenChanged(Callback(press));
    };
    addButton(250, L"Save layout", [&bar, saved] { bar.SerializeOutToString(*saved); });
    addButton(370, L"Restore it", [&bar, saved] {
        bar.SerializeInFromString(*saved, /*replace=*/true);
        // The restored tools replace those that had the states, so the states are set anew.
        SetStates(bar);
    });
}

} // namespace gallery
