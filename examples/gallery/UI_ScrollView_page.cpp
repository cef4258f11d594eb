#include "Gallery.h"
#include "zylui/containers/UI_ScrollView.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/themes/DefaultTheme.h"

#include <string>

namespace gallery {

using namespace zylui::controls;

namespace {

constexpr float kHeight = 92;

// A line around what is put into it
class Frame : public zylui::ui::UI_SubView {
public:
    Frame()
    {
        UI_SetLayoutsChildren(true);
        UI_SetLayoutBinding(zylui::Flags<unsigned char>(kBindRightEdge));
    }

    void UI_Draw(zylui::drawbot::Drawbot* drawbot) const override
    {
        constexpr unsigned long long kListBorder = 232;

        zylui::utils::DrawOutline(drawbot, UI_GetLocalRectF(false),
            zylui::ui::GetColor(kListBorder), 0, zylui::utils::kAllEdges, 1);
        UI_SubView::UI_Draw(drawbot);
    }
};

UI_ScrollView& AddScrollView(Rows& rows, wchar_t const* name, ScrollViewOption option)
{
    rows.StartRow(name, kHeight);
    auto& frame = rows.Add<Frame>({410, kHeight});
    auto& view =
        Place<UI_ScrollView>(frame, {1, 1, 408, kHeight - 2}, zylui::Flags<zylui::ULong32>(option));
    view.UI_SetLayoutBinding(
        zylui::Flags<unsigned char>(view.kBindRightEdge | view.kBindBottomEdge));
    return view;
}

// Buttons in a grid, as many as are asked for each way
void FillWithButtons(UI_ScrollView& view, int columns, int rows)
{
    constexpr zylui::PointT<float> kCell(84, 28);

    for (int row = 0; row < rows; ++row) {
        for (int column = 0; column < columns; ++column) {
            auto& button = Place<UI_TextButton>(*view.GetContentView(),
                {6 + column * kCell.x, 6 + row * kCell.y, kCell.x - 6, kCell.y - 6});
            button.SetText(std::to_wstring(row + 1) + L" / " + std::to_wstring(column + 1));
        }
    }
    view.SetContentRectF({0, 0, 6 + columns * kCell.x, 6 + rows * kCell.y});
    view.Update();
}

} // namespace

void FillScrollPage(zylui::ui::UI_SubView& page)
{
    Rows rows(page);
    rows.StartGroup(L"Larger than the view");
    auto& wide = AddScrollView(rows, L"Both ways", kScrollViewWheelZoom);
    FillWithButtons(wide, 16, 20);
    wide.OffsetScroll({-120, -70}, nullptr, nullptr, /*updateNow=*/false);
    FillWithButtons(AddScrollView(rows, L"Longer", kScrollViewWheelZoom), 4, 20);

    rows.StartGroup(L"Other ways to scroll");
    FillWithButtons(
        AddScrollView(rows, L"Always with bars", kScrollViewAlwaysShowScrollBars), 3, 2);
    auto& dragged = AddScrollView(rows, L"Dragged", kScrollViewPanWithLeftButton);
    auto& text = Place<UI_StaticText>(*dragged.GetContentView(), {8, 8, 700, 200});
    text.SetIsMultiline(true);
    text.SetCustomFontSize(28);
    text.SetValue(L"Hold the left button and move this text, which goes on when it is let go.");
    dragged.SetContentRectF({0, 0, 716, 216});
    dragged.SetAnimationEnabled(true);
    dragged.Update();
}

} // namespace gallery
