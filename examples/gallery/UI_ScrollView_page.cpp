/*
 * Fills a page with scroll views that are moved by bars, by dragging or by buttons, and one whose
 * controls can be rearranged. AddFramed puts a view into an outlined frame in the current row,
 * then a fill function adds the content, sets the content rect and updates the view. The content
 * rect says how much there is to scroll, so code that scrolls a view comes after the fill.
 */
#include "Gallery.h"
#include "zylui/containers/ControlsLayout.h"
#include "zylui/containers/UI_ControlsContainer.h"
#include "zylui/containers/UI_ManualScrollView.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/themes/DefaultTheme.h"

#include <functional>
#include <string>

namespace gallery {

using namespace zylui::controls;

namespace {

constexpr float kHeight = 86;
constexpr float kHalfWidth = 199;

// A line around what is put into it
class Frame : public zylui::ui::UI_SubView {
public:
    void UI_Draw(zylui::drawbot::Drawbot* drawbot) const override
    {
        zylui::utils::DrawOutline(drawbot, UI_GetLocalRectF(false),
            zylui::ui::GetColor(zylui::ui::kColorFrame), 0, zylui::utils::kAllEdges, 1);
        UI_SubView::UI_Draw(drawbot);
    }
};

template <class View, class... Options> View& AddFramed(Rows& rows, Options... options)
{
    auto& frame = rows.Add<Frame>({kHalfWidth, kHeight});
    // Leaves 1 free on all sides for the outline: a frame of 199 by 86 holds a view of 197 by 84.
    return Place<View>(frame, {1, 1, kHalfWidth - 2, kHeight - 2}, options...);
}

UI_ScrollView& AddScrollView(Rows& rows, ScrollViewOption option)
{
    return AddFramed<UI_ScrollView>(rows, zylui::Flags<zylui::ULong32>(option));
}

// Buttons in a grid, as many as are asked for each way
void FillWithButtons(UI_ScrollView& view, int columns, int rows)
{
    // The step from one button to the next. Buttons are 6 smaller both ways, 78 by 22, which
    // leaves the gap between them.
    constexpr zylui::PointT<float> kCell(84, 28);

    for (int row = 0; row < rows; ++row) {
        for (int column = 0; column < columns; ++column) {
            auto& button = Place<UI_TextButton>(*view.GetContentView(),
                {6 + column * kCell.x, 6 + row * kCell.y, kCell.x - 6, kCell.y - 6});
            button.SetText(std::to_wstring(row + 1) + L" / " + std::to_wstring(column + 1));
        }
    }
    // Ends one gap after the last button. 16 columns and 20 rows give 1350 by 566, which exceeds a
    // view of 197 by 84 both ways; 2 by 2 gives 174 by 62, which fits.
    view.SetContentRectF({0, 0, 6 + columns * kCell.x, 6 + rows * kCell.y});
    view.Update();
}

void FillWithText(UI_ScrollView& view, wchar_t const* words)
{
    auto& text = Place<UI_StaticText>(*view.GetContentView(), {8, 8, 400, 104});
    text.SetIsMultiline(true);
    text.SetCustomFontSize(28);
    text.SetValue(words);
    view.SetContentRectF({0, 0, 416, 120});
    view.Update();
}

// A button in the column beside a view
void PlaceButton(
    zylui::ui::UI_SubView& column, float y, wchar_t const* name, std::function<void()> action)
{
    auto& button = Place<UI_TextButton>(column, {0, y, 80, 20});
    button.SetText(name);
    button.NotifyWhenChanged(Callback(std::move(action)));
}

void AddManualView(Rows& rows)
{
    rows.StartRow(L"By buttons", kHeight);
    auto& view = AddFramed<UI_ManualScrollView>(rows);
    FillWithText(view, L"The buttons at the right move this text as far as people like.");
    auto& column = rows.Add<zylui::ui::UI_SubView>({80, kHeight});
    struct {
        wchar_t const* name;
        zylui::PointT<float> way;
    } const steps[] = {
        {L"Left", {-20, 0}}, {L"Right", {20, 0}}, {L"Up", {0, -20}}, {L"Down", {0, 20}}};
    float y = 0;
    for (auto const& step : steps) {
        // The step is copied because the array is gone when a button is pressed. The view is
        // captured by reference and has to live as long as the button.
        PlaceButton(column, y, step.name, [&view, way = step.way] {
            view.OffsetScroll(way, nullptr, nullptr, /*updateNow=*/false);
        });
        // Buttons are 20 high, so the four start at 0, 22, 44 and 66 and the last ends at 86,
        // exactly kHeight. Another button would need a higher row.
        y += 22;
    }
}

void AddArrangement(Rows& rows)
{
    rows.StartRow(L"By the user", kHeight);
    auto& view = AddFramed<UI_ControlsContainer>(rows);
    FillWithButtons(view, 2, 2);
    // Both buttons share this list, and their callbacks keep it alive after the function returns.
    // Saving once right away gives Restore a layout to go back to before Save is pressed.
    auto const saved = boost::make_shared<zylcore::proplist::PropList>();
    SaveControlsLayout(view, *saved);
    auto& column = rows.Add<zylui::ui::UI_SubView>({80, kHeight});
    PlaceButton(column, 0, L"Save", [&view, saved] { SaveControlsLayout(view, *saved); });
    PlaceButton(column, 28, L"Restore", [&view, saved] { RestoreControlsLayout(*saved, view); });
    auto& hint = rows.Add<UI_StaticText>({107, kHeight});
    hint.SetIsMultiline(true);
    hint.SetValue(L"Hold Control and drag a button with the middle mouse button.");
}

} // namespace

void FillScrollPage(zylui::ui::UI_SubView& page)
{
    Rows rows(page);
    rows.StartGroup(L"Larger than the view");
    rows.StartRow(L"Both ways, or longer", kHeight);
    auto& wide = AddScrollView(rows, kScrollViewWheelZoom);
    FillWithButtons(wide, 16, 20);
    wide.OffsetScroll({-120, -70}, nullptr, nullptr, /*updateNow=*/false);
    FillWithButtons(AddScrollView(rows, kScrollViewWheelZoom), 2, 20);

    rows.StartGroup(L"Other ways to scroll");
    rows.StartRow(L"With bars, or dragged", kHeight);
    FillWithButtons(AddScrollView(rows, kScrollViewAlwaysShowScrollBars), 2, 2);
    auto& dragged = AddScrollView(rows, kScrollViewPanWithLeftButton);
    FillWithText(
        dragged, L"Hold the left button and move this text, which goes on when it is let go.");
    dragged.SetAnimationEnabled(true);

    rows.StartGroup(L"Moved without bars");
    AddManualView(rows);
    AddArrangement(rows);
}

} // namespace gallery
