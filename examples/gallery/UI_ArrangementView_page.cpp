/*
 * Places the same few buttons in views that arrange them in different ways, and below them a row
 * with separators, a nested column and a button that can be hidden. Each outer view sits alone in
 * a Panel and follows its size. The page collects the panels as it places them and at last hands
 * them to one slider, which narrows them and so makes the views rearrange their buttons.
 */
#include "Gallery.h"
#include "Layouts.h"
#include "zylui/controls/UI_Checkbox.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/layout/UI_ArrangementView.h"

#include <cwchar>

namespace gallery {

using namespace zylui::controls;
using zylui::arrange::GroupArrangementType;
using zylui::ui::UI_ArrangementView;
using zylui::ui::UI_SubView;

namespace {

UI_TextButton& AddButton(UI_ArrangementView& view, wchar_t const* name)
{
    // Estimates the width from the number of letters: "In" gets 34 units and "Extract" 69.
    float const width = 20 + 7 * static_cast<float>(std::wcslen(name));
    auto& button = Place<UI_TextButton>(view, {0, 0, width, 22});
    button.SetText(name);
    return button;
}

UI_ArrangementView& PlaceArrangement(
    zylui::ui::UI_Container& parent, RectT<float> const& frame, GroupArrangementType type)
{
    auto& view = Place<UI_ArrangementView>(parent, frame);
    view.SetArrangementType(type, nullptr);
    view.SetHorizontalSpacing(6);
    view.SetVerticalSpacing(6);
    return view;
}

} // namespace

void FillArrangementPage(UI_SubView& page)
{
    constexpr struct {
        wchar_t const* name;
        GroupArrangementType type;
    } kTypes[] = {
        {L"A row", GroupArrangementType::Row},
        {L"A column", GroupArrangementType::Column},
        {L"A row or a column", GroupArrangementType::Flipping},
        {L"Rows", GroupArrangementType::HorizontalWrapping},
        {L"Columns", GroupArrangementType::VerticalWrapping},
        {L"Whatever fits best", GroupArrangementType::AutoLayout},
    };
    std::vector<Panel*> panels;
    // Returns a reference, since a plain auto would try to copy the view. The view keeps a margin
    // of 6 on each side, so a panel of 176 x 120 holds one of 164 x 108.
    auto const addPanel = [&](RectT<float> const& frame, GroupArrangementType type) -> auto&
    {
        panels.push_back(&Place<Panel>(page, frame));
        // Alone in its panel, the view follows its size.
        return PlaceArrangement(
            *panels.back(), {6, 6, frame.Width() - 12, frame.Height() - 12}, type);
    };

    PlaceCaption(page, 16, L"The same buttons in each kind of group");
    for (std::size_t i = 0; i < std::size(kTypes); ++i) {
        // Three panels stand side by side. The fifth, with i = 4, is in the second column and
        // second row, at x = 212 and y = 196.
        float const x = 24 + 188 * static_cast<float>(i % 3);
        float const y = 46 + 150 * static_cast<float>(i / 3);
        Place<UI_StaticText>(page, {x, y, 170, 16}).SetValue(kTypes[i].name);
        auto& view = addPanel({x, y + 20, 176, 120}, kTypes[i].type);
        for (wchar_t const* const name : {L"In", L"Out", L"Lift"})
            AddButton(view, name);
        // Must come after the buttons are added, as the best size depends on them. The 12 stands
        // for both margins.
        if (kTypes[i].type == GroupArrangementType::Row) // which has no room for more
            panels.back()->leastWidth = view.BestSize().x + 12;
        else
            AddButton(view, L"Extract");
    }

    PlaceCaption(page, 360, L"Separators, a view in a view, and one that takes the rest");
    auto& view = addPanel({24, 394, 552, 76}, GroupArrangementType::Row);
    view.SetHorizontalSpacing(13);
    view.SetVerticalAlignment(zylui::arrange::kAlignmentVerticalCenter);
    view.EnableSeparators(true);
    // The frame is left empty because the outer row gives the column its place.
    auto& column = PlaceArrangement(view, {}, GroupArrangementType::Column);
    AddButton(column, L"Play");
    AddButton(column, L"Stop");
    AddButton(view, L"Takes the rest")
        .UI_SetLayoutBinding(zylui::Flags<unsigned char>(UI_SubView::kBindRightEdge));
    auto& marker = AddButton(view, L"Marker");
    auto& shown = Place<UI_Checkbox>(view, {0, 0, 66, 18});
    shown.SetText(L"Marker");
    shown.SetValue(kCheckboxOn);
    // Arranges the row again after the button is shown or hidden, so that the others close or open
    // the gap. The references lead to controls, not to local variables.
    shown.NotifyWhenChanged(Callback([&view, &marker, &shown] {
        marker.UI_Show(shown.GetValue() == kCheckboxOn);
        view.Rearrange();
    }));
    view.Invalidate();
    panels.back()->leastWidth = view.BestSize().x + 12;
    // A panel of 176 shrinks to about 81 units, which leaves about 69 between the margins, the
    // width of "Extract".
    PlaceWidthSlider(page, panels, 0.46f); // down to the longest button
}

} // namespace gallery
