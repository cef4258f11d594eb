/*
 * Declares the functions that fill the gallery's pages and lists them in a table, in order and
 * under headings. Each function gets the view that it fills. The table ties a name to such a
 * function and adds what is needed to take pictures of the page. A new page needs both a
 * declaration and a row.
 */
#pragma once

#include "Gallery.h"

#include <initializer_list>

namespace gallery {

// A page for each family of controls, 600 x 520 units large. Each is built anew when it is opened.
// In a larger window it grows, and what is bound to its edges follows.
void FillButtonPage(zylui::ui::UI_SubView& page);
void FillChoicePage(zylui::ui::UI_SubView& page);
void FillTextPage(zylui::ui::UI_SubView& page);
void FillPicturePage(zylui::ui::UI_SubView& page);

// The blank lines between the declarations match the headings of the table, and the order within
// each group is the same. Keep the two in step, so that a page is easy to find in both.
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
// The dialogs of this page are modal, so the handler of a button waits until its dialog has
// closed.
void FillFilePage(zylui::ui::UI_SubView& page);

void FillMeterPage(zylui::ui::UI_SubView& page);
// Jobs started here run on threads of their own, and their items are kept in a container that
// outlives the page.
void FillProgressPage(zylui::ui::UI_SubView& page);
void FillCrawlPage(zylui::ui::UI_SubView& page);

void FillConsolePage(zylui::ui::UI_SubView& page);
void FillAutomationPage(zylui::ui::UI_SubView& page);

// The rows of the list. Those without a page are headings.
constexpr struct {
    // Also names the headings, so a name alone does not mean that there is a page to open.
    wchar_t const* name;
    // Null for a heading. Whoever goes through the table must test this before calling it.
    void (*fill)(zylui::ui::UI_SubView& page) = nullptr;
    // Stays at 0, 0 in rows that name no point. The points are fixed numbers, so they have to be
    // adjusted when the controls under them move, as with 574, 286 for the sliders.
    zylui::PointT<float> pictureClick{}; // before the picture is taken, in units of the gallery
    // Empty unless a row lists some, as the one for dialogs does. That row passes empty braces for
    // the point, since the members are filled in order.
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

} // namespace gallery
