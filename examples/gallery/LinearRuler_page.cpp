/*
 * Fills a page with linear, logarithmic and decibel rulers, each flat and upright, and two sliders
 * that change all of them at once. AddRuler makes a ruler and wraps it in a RulerView, which
 * paints it. One update function reads both sliders and hands the range and the length to each
 * view. It runs on every interactive change and once at the end, so that the rulers agree with the
 * sliders from the start.
 */
#include "Gallery.h"
#include "zylui/numbers/UI_SliderHotTextNumber.h"
#include "zylui/sliders/DecibelRuler.h"
#include "zylui/sliders/LogRuler.h"
#include "zylui/themes/DefaultTheme.h"

namespace gallery {

using namespace zylui;
using namespace zylui::controls;
using utility::RulerBase;

namespace {

// The row of the upright rulers has this height too, so a ruler at 100 percent just fills it.
constexpr float kUprightLength = 200;

// Draws a ruler along the whole of its length.
class RulerView : public ui::UI_SubView {
public:
    explicit RulerView(boost::intrusive_ptr<RulerBase> ruler)
        : mRuler(ruler)
    {
    }

    // Changes only the side that runs along the ruler. At 50 percent an upright ruler is 100 units
    // high and a flat one 195 wide.
    void SetLength(float percent)
    {
        RectT<float> frame = UI_GetLocalRectF(true);
        UI_SetLocalRectF(mRuler->IsVertical() ? frame.SetHeight(kUprightLength * percent / 100)
                                              : frame.SetWidth(3.9f * percent));
        UI_InvalidateAll();
    }
    RulerBase& GetRuler() const { return *mRuler; }

    void UI_Draw(drawbot::Drawbot* drawbot) const override
    {
        constexpr int kBackground = 304;

        // The background, the pixel range and the ruler all use this one rounded rectangle, so
        // they agree on where the view ends.
        RectT<Long32> const rect =
            RectToWholePixels(UI_GetLocalRectF(false), zylcore::geom::PixelRounding::kNearest);
        drawbot->GetSurface()->PaintRect(ui::GetColor(kBackground), RectT<float>(rect));
        int const length = mRuler->IsVertical() ? rect.Height() : rect.Width();
        int const half = mRuler->IsVertical() ? 7 : 16; // of the numbers at the ends
        // The scale begins and ends a little inside the view, which leaves room for the numbers at
        // its ends. In a flat view 390 pixels wide it runs from 16 to 374.
        mRuler->SetPixelRange(half, length - half);
        mRuler->Draw(drawbot, rect);
    }

private:
    boost::intrusive_ptr<RulerBase> mRuler;
};

// For a range up to 1000, decibels go up to 0.
void SetRange(RulerBase& ruler, double range)
{
    // A range of 10000 becomes 0 to 10 here. A logarithmic ruler starts at 1, as 0 has no
    // logarithm, and a linear one at 0.
    if (dynamic_cast<utility::DecibelRuler*>(&ruler))
        ruler.SetValueRange(0, range / 1000);
    else
        ruler.SetValueRange(dynamic_cast<utility::LogRuler*>(&ruler) ? 1 : 0, range);
}

template <class Ruler> RulerView* AddRuler(Rows& rows, bool isVertical)
{
    boost::intrusive_ptr<Ruler> const ruler(new Ruler);
    ruler->SetVertical(isVertical);
    ruler->HideTruncatedStrings(true);
    // A flat ruler starts without a width and gets one from SetLength, so there is nothing to see
    // of it until the first update.
    PointT<float> const size = isVertical
        ? PointT<float>(RulerBase::kRecommendedVerticalRulerWidth, kUprightLength)
        : PointT<float>(0, RulerBase::kRecommendedHorizontalRulerHeight);
    return &rows.Add<RulerView>(size, ruler);
}

UI_SliderHotTextNumber& AddSlider(
    Rows& rows, wchar_t const* name, std::pair<double, double> extent, double value)
{
    constexpr PointT<float> kSize(390, 18);

    rows.StartRow(name, kSize.y);
    auto& slider = rows.Add<UI_SliderHotTextNumber>(kSize);
    slider.Init();
    slider.SetExtent(extent);
    slider.SetValue(value);
    return slider;
}

} // namespace

void FillRulerPage(ui::UI_SubView& page)
{
    Rows rows(page);
    rows.StartGroup(L"Flat and upright");
    std::vector<RulerView*> rulers;
    rows.StartRow(L"Linear", RulerBase::kRecommendedHorizontalRulerHeight);
    rulers.push_back(AddRuler<utility::LinearRuler>(rows, /*isVertical=*/false));
    rows.StartRow(L"Logarithmic", RulerBase::kRecommendedHorizontalRulerHeight);
    rulers.push_back(AddRuler<utility::LogRuler>(rows, /*isVertical=*/false));
    rows.StartRow(L"In decibels", RulerBase::kRecommendedHorizontalRulerHeight);
    rulers.push_back(AddRuler<utility::DecibelRuler>(rows, /*isVertical=*/false));
    rows.StartRow(L"", kUprightLength);
    rulers.push_back(AddRuler<utility::LinearRuler>(rows, /*isVertical=*/true));
    rulers.push_back(AddRuler<utility::LogRuler>(rows, /*isVertical=*/true));
    rulers.push_back(AddRuler<utility::DecibelRuler>(rows, /*isVertical=*/true));

    rows.StartGroup(L"All of them");
    auto& length = AddSlider(rows, L"Length", {20, 100}, 100);
    length.SetHotTextLabel(L" %");
    auto& range = AddSlider(rows, L"Range", {10, 10000}, 1000);
    // On an even scale the values up to 100 would take up less than a hundredth of the way from 10
    // to 10000.
    range.SetLogarithmicScaler(true);
    // The vector is copied because it ends with this function, while the callback stays with the
    // sliders. The references lead to the sliders themselves, not to local variables.
    auto const update = [rulers, &length, &range] {
        for (RulerView* const ruler : rulers) {
            SetRange(ruler->GetRuler(), range.GetValue());
            ruler->SetLength(static_cast<float>(length.GetValue()));
        }
    };
    for (auto* const slider : {&length, &range})
        slider->NotifyWhenChangedInteractively(Callback(update));
    update();
}

} // namespace gallery
