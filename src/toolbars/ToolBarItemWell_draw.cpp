#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/toolbars/ToolBarItemWell.h"

#include <algorithm>

namespace zylui::controls {

void ToolBarItemWell::UI_Draw(drawbot::Drawbot* drawbot) const
{
    UI_SubView::UI_Draw(drawbot);
    if (mDrawPictureButtonsPlain)
        DrawSeparators_(drawbot);
    if (mEditingMode)
        utils::DrawOutline(drawbot, InsetRect(UI_GetLocalRectF(false), 1.f),
            GetThemeColor(ui::kColorPanelFocus), /*radius=*/0, utils::kAllEdges, /*width=*/1);
}

// Lines between the rows and around the tools, clear of the edges and of the frame. A last tool
// that takes up the rest of its row needs none behind it.
void ToolBarItemWell::DrawSeparators_(drawbot::Drawbot* drawbot) const
{
    auto const& color = GetThemeColor(ui::kColorItemLineBelow);
    RectT<float> const well = UI_GetLocalRectF(false);
    RectT<float> inner = well;
    if (mEditingMode)
        inner.InsetByEdges(1, 1, 2, 2);
    else
        inner.InsetByEdges(0, 0, 1, 1);
    auto const draw = [&](float left, float top, float right, float bottom) {
        RectT<float> line;
        line.SetEdges(left, top, right, bottom);
        if (line.Intersect(inner).IsEmpty())
            return;
        auto [sharp, unit] = utils::FitToPixels(drawbot->GetSurface(), line);
        line.Width() > line.Height() ? sharp.SetHeight(unit) : sharp.SetWidth(unit);
        drawbot->GetSurface()->PaintRect(color, sharp);
    };

    float top = well.Top();
    for (ULong32 row = 0; row < GetNumRows(); ++row) {
        float const bottom = top + GetRowHeight(row, /*withGap=*/false);
        draw(well.Left(), bottom, well.Right(), bottom + 1);

        View_ previous;
        for (View_ const& view : mViews) {
            if (GetRow_(*view->GetToolInfo()) != row || !view->UI_IsShown())
                continue;
            RectT<float> const bounds = view->UI_GetLocalRectF(true);
            if (bounds.Bottom() < bottom)
                draw(bounds.Left(), bounds.Bottom() - 1, bounds.Right(), bounds.Bottom());
            if (previous)
                draw(bounds.Left(), top, bounds.Left() + 1,
                    std::max(bounds.Bottom(), previous->UI_GetLocalRectF(true).Bottom()));
            previous = view;
        }
        bool const fillsRow = !mEditingMode && previous
            && previous->GetToolInfo()->GetIsVariableWidth()
            && !(row == 0 && mReservedRightSpace > 0);
        if (previous && !fillsRow) {
            RectT<float> const bounds = previous->UI_GetLocalRectF(true);
            draw(bounds.Right(), top, bounds.Right() + 1, bounds.Bottom());
        }
        top = bottom;
    }
}

} // namespace zylui::controls
