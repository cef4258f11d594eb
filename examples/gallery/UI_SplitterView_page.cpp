/*
 * Fills a page with splitters, a paged panel, folding sections, outline boxes and a placard strip.
 * Panes, pages and box headers are made first, held by a counted pointer and then handed to the
 * view that takes them in. Sections fit their height when they open or close, through a callback
 * that lives on after the page is filled. The headers of outline boxes become children of the page
 * and not of their box, so they are placed by hand.
 */
#include "Gallery.h"
#include "Layouts.h"
#include "zylui/containers/UI_OutlineBox.h"
#include "zylui/containers/UI_PanelContainer.h"
#include "zylui/containers/UI_PlacardView.h"
#include "zylui/containers/UI_SectionView.h"
#include "zylui/containers/UI_SplitterView.h"
#include "zylui/controls/UI_Checkbox.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/controls/UI_TextButton.h"

#include <algorithm>

namespace gallery {

using namespace zylui::controls;
using zylui::ui::UI_SubView;

namespace {

// The counted pointer owns the pane until a splitter takes it, so a pane that is not used is
// freed.
boost::intrusive_ptr<UI_SubView> MakePane(wchar_t const* name)
{
    boost::intrusive_ptr<UI_StaticText> const pane(new UI_StaticText);
    pane->SetValue(name);
    pane->SetAlignment(kAlignCenter);
    return pane;
}

UI_SplitterView& AddSplitter(Rows& rows, wchar_t const* name, float height, float split)
{
    rows.StartRow(name, height);
    auto& frame = rows.Add<Panel>({410, height});
    auto& splitter = Place<UI_SplitterView>(
        frame, {1, 1, 408, height - 2}, UI_SplitterView::kSplitVertical, split);
    splitter.SetBarWantsKeyboardFocus(true);
    return splitter;
}

void AddSplitters(Rows& rows)
{
    auto& nested = AddSplitter(rows, L"Nested", 58, 0.35f);
    // This splitter is a pane of the other one and gets no frame here. It does not pass through
    // AddSplitter either, so keyboard focus has to be turned on again.
    boost::intrusive_ptr<UI_SplitterView> const right(new UI_SplitterView);
    right->SetTopLeftView(MakePane(L"Preview"));
    right->SetBottomRightView(MakePane(L"Timeline"));
    right->SetBarWantsKeyboardFocus(true);
    nested.SetTopLeftView(MakePane(L"Project"));
    nested.SetBottomRightView(right);

    auto& limited = AddSplitter(rows, L"Not below a quarter", 32, 0.5f);
    limited.SetTopLeftView(MakePane(L"Bins"));
    limited.SetBottomRightView(MakePane(L"Clips"));
    // Takes the wanted split and returns the one to use: 0.1 becomes 0.25, 0.9 becomes 0.75 and
    // 0.5 stays. The limit holds for both panes.
    limited.SetSplitValidationFunction(
        Callback([](float split) { return std::clamp(split, 0.25f, 0.75f); }));
}

void AddChoice(UI_SubView& content, RectT<float> const& frame, wchar_t const* name)
{
    auto& choice = Place<UI_Checkbox>(content, frame);
    choice.SetText(name);
    choice.SetValue(kCheckboxOn);
}

// As high as what it shows
UI_SectionView& AddSection(Rows& rows, wchar_t const* name, bool opened)
{
    constexpr float kWidth = 126;
    constexpr zylui::PointT<float> kContent(kWidth - 2, 32);

    // An open section gets the height that goes with a content of 124 by 32, a closed one that of
    // its header. kContent is copied in because the callback outlives this function.
    auto const getHeight = [kContent](UI_SectionView const& section) {
        return section.GetOpened() ? section.GetSizeFromContentSize(kContent).y
                                   : section.GetHeaderHeight();
    };
    auto& section = rows.Add<UI_SectionView>({kWidth, 51}, name, opened);
    auto const fit = [getHeight](boost::intrusive_ptr<UI_SectionView> const& changed) {
        RectT<float> frame = changed->UI_GetLocalRectF(true);
        changed->UI_SetLocalRectF(frame.SetHeight(getHeight(*changed)));
    };
    // The height of 51 given to Rows is provisional. The callback runs when the state changes, so
    // without this first call a closed section would keep the full 51.
    fit(&section);
    section.AddOpenedStateChangedCallback(Callback(fit));
    section.SetDisclosureTriangleWantsFocus(true);
    zylui::ui::UI_SubView& content = *section.GetContentView();
    AddChoice(content, {8, 6, 110, 18}, L"Opacity");
    return section;
}

void AddPanelContainer(Rows& rows)
{
    rows.StartRow(L"Pages from a list", 66);
    auto& panel = Place<UI_PanelContainer>(rows.Add<UI_SubView>({410, 66}), {});
    for (wchar_t const* const name : {L"General", L"Appearance", L"Audio", L"Media Cache"}) {
        boost::intrusive_ptr<UI_TabView> const page(new UI_TabView);
        page->UI_SetLocalRectF({0, 0, 260, 66});
        page->SetName(name);
        AddChoice(*page, {16, 8, 220, 18}, name);
        panel.AddTab(page);
    }
    panel.DisplayTab(0);
}

void AddOutlineBox(
    Rows& rows, UI_SubView& page, boost::intrusive_ptr<UI_SubView> const& header, float headerWidth)
{
    auto& box = rows.Add<UI_OutlineBox>({199, 44});
    box.SetInset(0, 8, 0, 0);
    box.SetCornerRadius(3);
    RectT<float> const frame = box.UI_GetLocalRectF(true);
    // The header goes into the page, so its place is worked out from the frame that the box has
    // there: a box at 100, 400 gets its header at 112, 400.
    header->UI_SetLocalRectF({frame.Left() + 12, frame.Top(), headerWidth, 18});
    header->UI_Show(true);
    page.ChildPushBack(header);
    // By now the header has its frame and its parent. Keep this call after both.
    box.SetClipRectForHeaderView(header);
}

} // namespace

void FillPanelPage(UI_SubView& page)
{
    Rows rows(page);
    rows.StartGroup(L"Panes and pages");
    AddSplitters(rows);

    AddPanelContainer(rows);

    rows.StartGroup(L"Sections that fold");
    rows.StartRow(L"With a border", 51);
    AddSection(rows, L"Motion", true);
    AddSection(rows, L"A longer title that is cut", true);
    AddSection(rows, L"Closed", false);
    rows.StartRow(L"Other headers", 51);
    AddSection(rows, L"Plain", true).SetShowBorder(false);
    AddSection(rows, L"Gradient", true).SetDrawGradientHeader(true);
    AddSection(rows, L"Always open", true).SetUserOpenable(false);

    rows.StartGroup(L"Groups");
    rows.StartRow(L"Outline boxes", 44);
    boost::intrusive_ptr<UI_StaticText> const title(new UI_StaticText);
    title->SetValue(L"Frame rate");
    AddOutlineBox(rows, page, title, 60);
    boost::intrusive_ptr<UI_Checkbox> const choice(new UI_Checkbox);
    choice->SetText(L"Use a proxy");
    choice->SetValue(kCheckboxOn);
    choice->SetWantsKeyboardFocus(true);
    AddOutlineBox(rows, page, choice, 80);

    rows.StartRow(L"Placard");
    auto& strip = rows.Add<UI_PlacardView>({4, 24}, UI_PlacardView::kPlacardHorizontal, 4.f,
        /*backgroundColor=*/301ull, 24.f);
    for (wchar_t const* const name : {L"Home", L"Projects", L"Rushes"}) {
        boost::intrusive_ptr<UI_TextButton> const step(new UI_TextButton);
        step->SetText(name);
        step->SetWantsKeyboardFocus(true);
        strip.AddChildToPlacard(step, 70);
    }
}

} // namespace gallery
