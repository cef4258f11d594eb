#include "Gallery.h"
#include "Layouts.h"
#include "zylui/controls/UI_Checkbox.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/drawbot/Drawbot.h"
#include "zylui/drawbot/SurfaceP.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/layout/ControlLayouts.h"
#include "zylui/layout/SmartLayoutBuilder.h"
#include "zylui/layout/UI_Composite.h"
#include "zylui/layout/UI_GridView.h"
#include "zylui/ui/UI_LayoutView.h"
#include "zylui/ui/UI_NodeManager.h"

namespace gallery {

using namespace zylui::controls;
using zylui::PointT;
using zylui::layout::SmartLayoutBuilder;
using zylui::ui::UI_SubView;

namespace {

// Rows of a label and a field. Colons and baselines line up, and the fields take the room that the
// labels leave.
class Form : public zylui::ui::UI_Composite {
public:
    Form()
        : UI_Composite(orrivan::placeable_attributes_t::placement_column)
    {
    }

    // The answer is for set_visible.
    orrivan::forest_iterator AddField(wchar_t const* name, wchar_t const* value)
    {
        auto const row = AddRow(/*spacing=*/6);
        auto& label = Place<UI_StaticText>(*this, {});
        label.SetValue(name);
        label.UI_SetEmitLabelGuide(true);
        AddToRow(row, &label);
        auto& field = Place<UI_TextEdit>(*this, {0, 0, 60, 20});
        field.SetValue(value);
        AddToRow(row, &field, orrivan::align_lead_fill);
        return row;
    }

    void LayOut(PointT<float> const& size)
    {
        orrivan::extents_t extents;
        measure(extents);
        orrivan::place_data_t data;
        data.horizontal_slice().position = data.vertical_slice().position = 10;
        data.horizontal_slice().length = static_cast<int>(size.x) - 20;
        data.vertical_slice().length = extents.height();
        place(data);
    }
};

// A question with its buttons at the lower right, as in a dialog
boost::intrusive_ptr<zylui::layout::SmartLayout> BuildQuestion(UI_SubView& view)
{
    auto const* const supplier = zylui::ui::UI_NodeManager::Get()->GetOSDrawSupplier();
    auto& text = Place<UI_StaticText>(view, {});
    text.SetValue(L"The sequence has changed since it was exported. Export it again?");

    SmartLayoutBuilder buttons;
    for (wchar_t const* const name : {L"Export", L"Export all", L"Cancel"}) {
        auto& button = Place<UI_TextButton>(view, {});
        button.SetText(name);
        buttons.AddSpacer_Right(8, /*shared=*/false);
        buttons.AddLayout_Right(new zylui::layout::UI_TextButtonLayout(&button, {60, 22}, supplier),
            false, SmartLayoutBuilder::kLayoutSpacingCenter);
    }
    SmartLayoutBuilder dialog(new zylui::layout::UI_TextLayout(&text, {232, 20}, supplier));
    dialog.AddSpacer_Bottom(10, false);
    dialog.AddLayout_Bottom(buttons.GetLayout(), false, SmartLayoutBuilder::kLayoutSpacingFill);
    dialog.AddSpacer_AllSides(10);
    return dialog.GetLayout();
}

// One label at each side of a column, with the room between them shared
boost::intrusive_ptr<zylui::layout::SmartLayout> BuildShared(UI_SubView& view)
{
    SmartLayoutBuilder row;
    for (auto const& [name, spacing] :
        {std::pair(L"Start", SmartLayoutBuilder::kLayoutSpacingStart),
            std::pair(L"Centre", SmartLayoutBuilder::kLayoutSpacingCenter),
            std::pair(L"End", SmartLayoutBuilder::kLayoutSpacingEnd),
            std::pair(L"Fill", SmartLayoutBuilder::kLayoutSpacingFill)}) {
        auto& button = Place<UI_TextButton>(view, {});
        button.SetText(name);
        row.AddSpacer_Right(0, /*shared=*/true);
        row.AddUINode_Right(&button, {52, 22}, false, spacing);
    }
    row.AddSpacer_Right(0, true);
    return row.GetLayout();
}

void PlaceGrid(UI_SubView& panel)
{
    zylui::ui::UI_GridView::SetDrawCellBordersState(true);
    auto& grid = Place<zylui::ui::UI_GridView>(panel, {4, 4, 256, 112}, PointT<float>(256, 112));
    grid.GetGrid().SetGridSize(3, 3);
    grid.SetColumnWidthsFromString(L"80,80,80");
    grid.RecalcLayout(nullptr);
    wchar_t const* const names[] = {L"Left", L"Centre", L"Right"};
    for (int i = 0; i < 3; ++i) {
        auto const corner = 36 * static_cast<float>(i);
        auto& button =
            Place<UI_TextButton>(grid, {8 + corner * 80 / 36, 8 + corner * 32 / 36, 60, 22});
        button.SetText(names[i]);
    }
    grid.UpdateGrid(zylui::ui::UI_NodeManager::Get()->GetOSDrawSupplier());
}

// Buttons of one size that made room for their texts, in a row and in a column
void PlaceFitted(UI_SubView& panel)
{
    auto const* const supplier = zylui::ui::UI_NodeManager::Get()->GetOSDrawSupplier();
    zylui::drawbot::SurfaceP surface(supplier, 1, 1, true); // to measure with
    zylui::drawbot::Drawbot drawbot(supplier, surface.GetMutableImpl());

    auto const place = [&](RectT<float> const& frame, PointT<float> const& step) -> auto&
    {
        auto& view = Place<zylui::ui::UI_LayoutView>(panel, frame);
        PointT<float> corner;
        for (wchar_t const* const name : {L"Cut", L"Copy", L"Paste in place"}) {
            Place<UI_TextButton>(view, {corner, {40, 22}}).SetText(name);
            corner += step;
        }
        return view;
    };
    place({10, 10, 130, 22}, {45, 0}).AutoLayout(&drawbot);
    auto& column = place({10, 42, 40, 72}, {0, 25});
    column.SetLayoutMode(1);
    column.SetScaleChildren(true); // all as wide as the widest
    column.AutoLayout(&drawbot);
}

} // namespace

void FillLayoutPage(UI_SubView& page)
{
    PlaceCaption(page, 16, L"A form, and a dialog built item by item");
    auto& formPanel = Place<Panel>(page, {24, 50, 268, 150});
    auto& form = Place<Form>(formPanel, {});
    form.AddField(L"Title:", L"Night train");
    auto const artist = form.AddField(L"Camera and sound:", L"Second unit");
    form.AddField(L"Reel:", L"7");
    formPanel.layOut = [&form](PointT<float> const& size) { form.LayOut(size); };
    formPanel.layOut({268, 150});

    auto& all = Place<UI_Checkbox>(formPanel, {10, 122, 100, 18});
    all.SetText(L"All rows");
    all.SetValue(kCheckboxOn);
    all.NotifyWhenChanged(Callback([&form, &formPanel, &all, artist] {
        form.set_visible(artist, all.GetValue() == kCheckboxOn);
        form.LayOut(formPanel.UI_GetLocalRectF(false).GetSize());
    }));

    std::vector<Panel*> panels{&formPanel};
    auto const addPanel = [&](RectT<float> const& frame, auto build) {
        auto& panel = Place<Panel>(page, frame);
        auto const layout = build(panel);
        panel.layOut = [layout](PointT<float> const& size) {
            layout->GetInitialSize();
            layout->SetLocation({{0, 0}, size});
        };
        panel.layOut(frame.GetSize());
        panels.push_back(&panel);
    };
    addPanel({308, 50, 268, 90}, BuildQuestion);
    addPanel({308, 150, 268, 50}, BuildShared);

    PlaceCaption(page, 222, L"A grid, and views that fit their content");
    PlaceGrid(Place<Panel>(page, {24, 256, 268, 124}));
    PlaceFitted(Place<Panel>(page, {308, 256, 268, 124}));
    PlaceWidthSlider(page, panels, 0.7f);
}

} // namespace gallery
