#pragma once

#include "zylui/controls/UI_StaticText.h"
#include "zylui/drawbot/FontP.h"
#include "zylui/ui/UI_SubView.h"
#include "zylui/utility/StringUtils.h"

#include <algorithm>

// What the cells with the state of a job and of a category have in common
namespace zylui::utility {

constexpr float kStatusMargin = 4;
constexpr float kStatusBarHeight = 12;

// That of the texts in the cell
inline drawbot::FontP GetStatusFont(
    drawbot::SupplierInterface const* supplier, ui::UI_SubView const& cell)
{
    return {supplier, cell.GetThemeFontName(controls::UI_StaticText::GetDefaultFontName()).c_str(),
        nullptr, cell.GetThemeFontSize(controls::UI_ControlView::DefaultTextSizeId())};
}

// From 0 to 100, whatever a host reports
inline float GetPercent(float value, float maximum)
{
    double const percent = 100. * value / maximum;
    return maximum > 0 && percent > 0 ? static_cast<float>(std::min(percent, 100.)) : 0;
}

} // namespace zylui::utility
