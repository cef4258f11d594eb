#include "zylui/containers/UI_PlacardView.h"

#include "utility/Axis.h"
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
    utility::Axis const axis(orientation == kPlacardVertical);
    UI_SetLocalRectF({{0, 0}, axis.GetPoint(0.f, thickness)});
    if (gap > 0)
        AddGapToPlacard(gap);
}

void UI_PlacardView::AddChildToPlacard(boost::intrusive_ptr<ui::UI_Node> child, float length)
{
    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    utility::Axis const axis(mOrientation == kPlacardVertical);
    float const end = axis.GetLength(UI_GetLocalRectF(true));
    child->UI_SetLocalRectF({axis.GetPoint(end, 0.f), axis.GetPoint(length, mThickness)});
    ChildPushBack(child);
    child->UI_Show(true);
    AddGapToPlacard(mGap > 0 ? length + mGap : length);
}

void UI_PlacardView::AddGapToPlacard(float gap)
{
    RectT<float> const frame = UI_GetLocalRectF(true);
    utility::Axis const axis(mOrientation == kPlacardVertical);
    UI_SetLocalRectF({frame.GetOrigin(), frame.GetSize() + axis.GetPoint(gap, 0.f)});
}

void UI_PlacardView::UI_Draw(drawbot::Drawbot* drawbot) const
{
    if (mBackgroundColor != kNoBackground)
        drawbot->GetSurface()->PaintRect(GetThemeColor(mBackgroundColor), UI_GetLocalRectF(false));
    UI_SubView::UI_Draw(drawbot);
}

} // namespace zylui::controls
