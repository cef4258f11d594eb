#pragma once

#include "drawbot/Surroundings.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/drawbot/FontP.h"
#include "zylui/lists/UI_MultiColumnTree.h"
#include "zylui/themes/Theme.h"
#include "zylui/utility/StringUtils.h"

#include <algorithm>

namespace zylui::utility {

constexpr ULong32 kTitleColumn = 0;
constexpr ULong32 kStatusColumn = 1;

// The cells with the state of a job or of a category

constexpr float kStatusMargin = 4;
constexpr float kStatusBarHeight = 12;

// That of the texts in the cell
inline drawbot::FontP GetStatusFont(
    drawbot::SupplierInterface const* supplier, ui::UI_SubView const& cell)
{
    return {GivenOrOwn(supplier),
        cell.GetThemeFontName(controls::UI_StaticText::GetDefaultFontName()).c_str(), nullptr,
        cell.GetThemeFontSize(controls::UI_ControlView::DefaultTextSizeId())};
}

// From 0 to 100, whatever a host reports
inline float GetPercent(float value, float maximum)
{
    double const percent = 100. * value / maximum;
    return maximum > 0 && percent > 0 ? static_cast<float>(std::min(percent, 100.)) : 0;
}

// What the trees of jobs and of categories have in common. The column of the titles is as wide as
// they need, up to half of the tree, until people drag it.
class StatusTree : public controls::UI_MultiColumnTree {
public:
    StatusTree(float rowHeight, float titleWidth, drawbot::SupplierInterface const* supplier)
        : UI_MultiColumnTree(2, rowHeight)
        , mSupplier(supplier)
        , mNeededWidth(titleWidth)
    {
        SetSupportUserSelectableRows(false);
        SetIndicateFocus(false);
        SetSpinnerAlignment(kSpinnerAlignCenter);
        SetDrawGridLines(/*rows=*/true, /*columns=*/true);
        UI_MultiColumnTree::Init(Flags<ULong32>());
        SetAutoResizableColumns({kStatusColumn}); // takes the rest
        FitTitles();
    }

    void MakeRoomForTitle(UTF16String const& title)
    {
        drawbot::FontP const font(GivenOrOwn(mSupplier),
            UI_GetCurrentTheme()->GetFontName(0).c_str(), nullptr, GetCellTextFontSize());
        constexpr float kBesideTitle = 30; // the indent and a margin
        float const width = font->MeasureStringWidth(title.c_str(), -1) + kBesideTitle;
        if (width <= mNeededWidth)
            return;
        mNeededWidth = width;
        FitTitles();
    }

    void FitTitles() // when the tree has another size
    {
        if (GetColumnWidth(kTitleColumn) != mTitleWidth)
            return;
        SetColumnWidth(kTitleColumn, std::min(mNeededWidth, UI_GetLocalRectF(false).Width() / 2));
        mTitleWidth = GetColumnWidth(kTitleColumn);
    }

    void DrawText(
        drawbot::Drawbot* drawbot, RectT<float> const& cell, UTF16String const& text) const
    {
        DrawCellString(drawbot, UI_GetCurrentTheme(), cell, text, ui::kColorProgressRowText,
            /*fontStyle=*/L"");
    }

private:
    drawbot::SupplierInterface const* mSupplier;
    float mNeededWidth; // for the widest title, or more
    float mTitleWidth = GetColumnWidth(kTitleColumn); // as it was set here
};

} // namespace zylui::utility
