#include "Gallery.h"
#include "zylui/containers/UI_ScrollView.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/controls/UI_TextButton.h"

#include <string>

namespace gallery {

using namespace zylui::controls;

namespace {

constexpr zylui::PointT<float> kCell(84, 28);

// Buttons in a grid, as many as are asked for each way
UI_ScrollView& PlaceScrollView(zylui::ui::UI_Container& parent, RectT<float> const& frame,
    ScrollViewOption option, int columns, int rows)
{
    auto& view = Place<UI_ScrollView>(parent, frame, zylui::Flags<zylui::ULong32>(option));
    for (int row = 0; row < rows; ++row) {
        for (int column = 0; column < columns; ++column) {
            auto& button = Place<UI_TextButton>(*view.GetContentView(),
                {4 + column * kCell.x, 4 + row * kCell.y, kCell.x - 8, kCell.y - 6});
            button.SetText(std::to_wstring(row + 1) + L" / " + std::to_wstring(column + 1));
        }
    }
    view.SetContentRectF({0, 0, columns * kCell.x, rows * kCell.y});
    view.Update();
    return view;
}

} // namespace

void FillScrollPage(zylui::ui::UI_SubView& page)
{
    PlaceCaption(page, 16, L"Larger than the view");
    PlaceScrollView(page, {24, 50, 260, 170}, kScrollViewWheelZoom, 8, 20)
        .OffsetScroll({-120, -70}, nullptr, nullptr, /*updateNow=*/false);
    PlaceScrollView(page, {310, 50, 266, 170}, kScrollViewWheelZoom, 3, 20);

    PlaceCaption(page, 246, L"Always with scroll bars, and dragged instead");
    PlaceScrollView(page, {24, 280, 260, 170}, kScrollViewAlwaysShowScrollBars, 2, 3);
    auto& dragged = PlaceScrollView(page, {310, 280, 266, 170}, kScrollViewPanWithLeftButton, 0, 0);
    auto& text = Place<UI_StaticText>(*dragged.GetContentView(), {8, 8, 500, 300});
    text.SetIsMultiline(true);
    text.SetCustomFontSize(28);
    text.SetValue(L"Hold the left button and move this text, which goes on when it is let go.");
    dragged.SetContentRectF({0, 0, 516, 316});
    dragged.SetAnimationEnabled(true);
    dragged.Update();
}

} // namespace gallery
