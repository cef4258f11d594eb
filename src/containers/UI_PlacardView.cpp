#include "zylui/containers/UI_PlacardView.h"

#include "zylui/drawbot/Drawbot.h"

namespace zylui::controls {

UI_PlacardView::UI_PlacardView(
    PlacardOrientation orientation, float gap, ui::UI_Color backgroundColor, float thickness)
    : mThickness(thickness)
    , mGap(gap)
    , mBackgroundColor(backgroundColor)
    , mOrientation(orientation)
{
    UI_SetNodeID("UI_PlacardView");
    bool const horizontal = orientation == kPlacardHorizontal;
    UI_SetLocalRectF({0, 0, horizontal ? 0 : thickness, horizontal ? thickness : 0});
    if (gap > 0)
        AddGapToPlacard(gap);
}

void UI_PlacardView::AddChildToPlacard(boost::intrusive_ptr<ui::UI_Node> child, float length)
{
    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    PointT<float> const end = UI_GetLocalRectF(true).GetSize();
    child->UI_SetLocalRectF(mOrientation == kPlacardHorizontal
            ? RectT<float>(end.x, 0, length, mThickness)
            : RectT<float>(0, end.y, mThickness, length));
    ChildPushBack(child);
    child->UI_Show(true);
    AddGapToPlacard(mGap > 0 ? length + mGap : length);
}

void UI_PlacardView::AddGapToPlacard(float gap)
{
    RectT<float> frame = UI_GetLocalRectF(true);
    if (mOrientation == kPlacardHorizontal)
        frame.SetWidth(frame.Width() + gap);
    else
        frame.SetHeight(frame.Height() + gap);
    UI_SetLocalRectF(frame);
}

void UI_PlacardView::UI_Draw(drawbot::Drawbot* drawbot) const
{
    if (mBackgroundColor != kNoBackground)
        drawbot->GetSurface()->PaintRect(GetThemeColor(mBackgroundColor), UI_GetLocalRectF(false));
    UI_SubView::UI_Draw(drawbot);
}

} // namespace zylui::controls
