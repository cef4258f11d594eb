#pragma once

#include "../shared/Host.h"
#include "zylui/ui/MessageT.h"
#include "zylui/ui/UI_SubView.h"

#include <cmath>
#include <initializer_list>
#include <string>
#include <utility>
#include <vector>

namespace zylui::controls {
class UI_ScrollView;
class UI_ListBox;
class UI_TextButton;
} // namespace zylui::controls

namespace gallery {

using host::Place;
using zylui::Callback;
using zylui::RectT;

// A page for each family of controls, 600 x 520 units large. Each is built anew when it is opened.
// In a larger window it grows, and what is bound to its edges follows.
void FillButtonPage(zylui::ui::UI_SubView& page);
void FillChoicePage(zylui::ui::UI_SubView& page);
void FillTextPage(zylui::ui::UI_SubView& page);
void FillPicturePage(zylui::ui::UI_SubView& page);

void FillFieldPage(zylui::ui::UI_SubView& page);
void FillNumberPage(zylui::ui::UI_SubView& page);
void FillUnitPage(zylui::ui::UI_SubView& page);
void FillSliderPage(zylui::ui::UI_SubView& page);
void FillNumberSliderPage(zylui::ui::UI_SubView& page);
void FillRulerPage(zylui::ui::UI_SubView& page);
void FillRampPage(zylui::ui::UI_SubView& page);
void FillColorPage(zylui::ui::UI_SubView& page);
void FillPickerPage(zylui::ui::UI_SubView& page);

void FillPopupPage(zylui::ui::UI_SubView& page);
void FillMenuPage(zylui::ui::UI_SubView& page);
void FillListPage(zylui::ui::UI_SubView& page);
void FillGridPage(zylui::ui::UI_SubView& page);
void FillTreePage(zylui::ui::UI_SubView& page);
void FillPathPage(zylui::ui::UI_SubView& page);

void FillScrollPage(zylui::ui::UI_SubView& page);
void FillPanelPage(zylui::ui::UI_SubView& page);
void FillTabPage(zylui::ui::UI_SubView& page);
void FillLayoutPage(zylui::ui::UI_SubView& page);
void FillArrangementPage(zylui::ui::UI_SubView& page);
void FillArchivePage(zylui::ui::UI_SubView& page);

void FillToolBoxPage(zylui::ui::UI_SubView& page);
void FillToolBarPage(zylui::ui::UI_SubView& page);
void FillDialogPage(zylui::ui::UI_SubView& page);
void FillFilePage(zylui::ui::UI_SubView& page);

void FillMeterPage(zylui::ui::UI_SubView& page);
void FillProgressPage(zylui::ui::UI_SubView& page);
void FillCrawlPage(zylui::ui::UI_SubView& page);

void FillConsolePage(zylui::ui::UI_SubView& page);
void FillAutomationPage(zylui::ui::UI_SubView& page);

// The rows of the list. Those without a page are headings.
constexpr struct {
    wchar_t const* name;
    void (*fill)(zylui::ui::UI_SubView& page) = nullptr;
    zylui::PointT<float> pictureClick{}; // before the picture is taken, in units of the gallery
    std::initializer_list<wchar_t const*> dialogs{}; // buttons that open one for another picture
} kPages[] = {
    {L"Basics"},
    {L"Buttons", FillButtonPage},
    {L"Choices", FillChoicePage},
    {L"Texts", FillTextPage},
    {L"Pictures", FillPicturePage},
    {L"Values"},
    {L"Text fields", FillFieldPage},
    {L"Numbers", FillNumberPage},
    {L"Units", FillUnitPage},
    {L"Sliders", FillSliderPage, {574, 286}},
    {L"Sliders with numbers", FillNumberSliderPage},
    {L"Rulers", FillRulerPage},
    {L"Colour ramps", FillRampPage},
    {L"Colours", FillColorPage},
    {L"Pickers", FillPickerPage},
    {L"Lists and menus"},
    {L"Popups", FillPopupPage, {349, 376}},
    {L"Menus", FillMenuPage, {557, 92}},
    {L"Lists", FillListPage},
    {L"Grid", FillGridPage},
    {L"Trees", FillTreePage},
    {L"Paths and links", FillPathPage},
    {L"Containers"},
    {L"Scroll views", FillScrollPage},
    {L"Panels", FillPanelPage},
    {L"Tabs", FillTabPage, {400, 59}},
    {L"Layouts", FillLayoutPage},
    {L"Arrangements", FillArrangementPage},
    {L"Archives", FillArchivePage},
    {L"Tools and windows"},
    {L"Tool boxes", FillToolBoxPage, {409, 61}},
    {L"Tool bars", FillToolBarPage, {697, 357}},
    {L"Dialogs", FillDialogPage, {},
        {L"Close", L"Check box", L"Name", L"Export", L"Preferences", L"Tab stops", L"Palette",
            L"About box", L"Documents", L"Tiles", L"Rows"}},
    {L"Files and colours", FillFilePage},
    {L"Displays"},
    {L"Meters", FillMeterPage, {650, 500}}, // the frame rate shows after a while
    {L"Progress", FillProgressPage},
    {L"Text crawl", FillCrawlPage},
    {L"Development"},
    {L"Console", FillConsolePage},
    {L"Automation", FillAutomationPage},
};

// The list of pages with the open one beside it
class Gallery : public zylui::ui::UI_SubView {
public:
    static constexpr RectT<float> kDesignFrame{0, 0, 744, 522};

    Gallery();

    void OpenPage(std::size_t index);

private:
    void ShowPage(std::size_t index);

    boost::intrusive_ptr<zylui::controls::UI_ListBox> mList;
    boost::intrusive_ptr<zylui::controls::UI_ScrollView> mPage;
};

// A line over a group of controls
void PlaceCaption(zylui::ui::UI_Container& parent, float y, wchar_t const* text);

// Controls ask for their picture at each paint. This one comes from the icons of the library, but
// any image will do that stays alive for the paint.
zylui::ui::ConstMessageCallback Icon(std::string name);

class Rows;

// Calls the function with itself.
zylui::controls::UI_TextButton& AddButton(Rows& rows, wchar_t const* text,
    boost::function<void(zylui::ui::UI_Node&)> const& press,
    zylui::PointT<float> const& size = {92, 24});

// Groups of rows down a page. Each row has a name and controls beside it, on one middle line.
class Rows {
public:
    explicit Rows(zylui::ui::UI_Container& page)
        : mPage(page)
    {
    }

    void StartGroup(wchar_t const* caption);
    void StartRow(wchar_t const* name, float height = 24);

    template <class Control, class... Arguments>
    Control& Add(zylui::PointT<float> const& size, Arguments&&... arguments)
    {
        RectT<float> const frame(mX, mY + std::floor((mHeight - size.y) / 2), size.x, size.y);
        mX += size.x + kGap;
        return Place<Control>(mPage, frame, std::forward<Arguments>(arguments)...);
    }

private:
    static constexpr float kGap = 12;

    zylui::ui::UI_Container& mPage;
    float mX = 0;
    float mY = 16;
    float mHeight = 0;
};

} // namespace gallery
