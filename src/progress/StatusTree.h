#pragma once

#include "zylui/drawbot/FontP.h"
#include "zylui/lists/UI_MultiColumnTree.h"
#include "zylui/themes/Theme.h"

#include <algorithm>

// What the trees of jobs and of categories have in common
namespace zylui::utility {

constexpr ULong32 kTitleColumn = 0;
constexpr ULong32 kStatusColumn = 1;

template <class DrawCell, class GetCellText, class RowVisibilityChanged>
void SetUpStatusTree(controls::UI_MultiColumnTree& tree, Connections& heard, DrawCell drawCell,
    GetCellText getCellText, RowVisibilityChanged rowVisibilityChanged)
{
    tree.SetSupportUserSelectableRows(false);
    tree.SetIndicateFocus(false);
    tree.SetDrawGridLines(/*rows=*/true, /*columns=*/true);
    tree.Init(Flags<ULong32>());
    tree.SetAutoResizableColumns({kStatusColumn}); // takes the rest
    tree.SetDrawCellOfRowCallback(heard.Add(drawCell));
    tree.SetAccessibleCellDataFunction(heard.Add(getCellText));
    tree.SetRowVisibilityChangedCallback(heard.Add(rowVisibilityChanged));
}

// Keeps the column of the titles as wide as they need, up to half of the tree, until people drag
// it.
class TitleColumn {
public:
    TitleColumn(controls::UI_MultiColumnTree& tree, drawbot::SupplierInterface const* supplier)
        : mTree(tree)
        , mSupplier(supplier)
    {
        Fit();
    }

    void Add(UTF16String const& title)
    {
        drawbot::FontP const font(mSupplier, mTree.UI_GetCurrentTheme()->GetFontName(0).c_str(),
            nullptr, controls::UI_MultiColumnTree::GetCellTextFontSize());
        float const width = font->MeasureStringWidth(title.c_str(), -1);
        if (width <= mWidestTitle)
            return;
        mWidestTitle = width;
        Fit();
    }

    void Fit() // when the tree has another size
    {
        constexpr float kBesideTitle = 30; // the indent and a margin

        if (mTree.GetColumnWidth(kTitleColumn) != mWidth)
            return;
        mTree.SetColumnWidth(kTitleColumn,
            std::min(mWidestTitle + kBesideTitle, mTree.UI_GetLocalRectF(false).Width() / 2));
        mWidth = mTree.GetColumnWidth(kTitleColumn);
    }

private:
    controls::UI_MultiColumnTree& mTree;
    drawbot::SupplierInterface const* mSupplier;
    float mWidestTitle = 60; // or more
    float mWidth = mTree.GetColumnWidth(kTitleColumn); // as it was set here
};

} // namespace zylui::utility
