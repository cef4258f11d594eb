#include "zylui/containers/UI_OutlineBox.h"

#include "zylui/containers/DrawOutlineBoxParameters.h"
#include "zylui/drawbot/ShapeHelpers.h"
#include "zylui/ui/MouseEvent.h"

namespace zylui::controls {

// The look

void UI_OutlineBox::SetInset(
    float const& left, float const& top, float const& right, float const& bottom)
{
    mLeftInset = left;
    mTopInset = top;
    mRightInset = right;
    mBottomInset = bottom;
}

void UI_OutlineBox::SetInset(float const& horizontal, float const& vertical)
{
    SetInset(horizontal, vertical, horizontal, vertical);
}

DrawOutlineBoxParameters::DrawOutlineBoxParameters(UI_OutlineBox const* box)
    : DrawParameters(box)
{
    if (!box)
        return;
    mFrame = {box->mLeftInset, box->mTopInset, box->mRightInset, box->mBottomInset, box->mClipRect,
        box->mCornerRadius};
}

void UI_OutlineBox::UI_Draw(drawbot::Drawbot* drawbot) const
{
    Draw(DrawOutlineBoxParameters(this), drawbot);
    UI_ControlView::UI_Draw(drawbot);
}

void UI_OutlineBox::Draw(DrawOutlineBoxParameters const& params, drawbot::Drawbot* drawbot)
{
    DrawOutlineBoxFrame(params.GetRectF(), params.GetLeftInset(), params.GetTopInset(),
        params.GetRightInset(), params.GetBottomInset(), params.GetClipRect(),
        params.GetCornerRadius(), drawbot, params.GetTheme());
}

// The header

void UI_OutlineBox::SetClipRect(RectT<float> rect)
{
    ScaleMatrixT<float> fromParent = UI_GetSelfToParentMatrix();
    fromParent.Invert(/*raiseIfSingular=*/true);
    fromParent.Transform(rect);
    SetLocalClipRect(rect);
}

RectT<float> UI_OutlineBox::GetClipRect() const
{
    RectT<float> rect = mClipRect;
    UI_GetSelfToParentMatrix().Transform(rect);
    return rect;
}

bool UI_OutlineBox::SetClipRectForHeaderView(boost::intrusive_ptr<ui::UI_SubView> header)
{
    constexpr float kMargin = 3;

    auto const* const parent = header ? header->UI_GetParentContainer() : nullptr;
    if (!parent || (parent != this && parent != UI_GetParentContainer()))
        return false;
    RectT<float> room =
        UI_GlobalToLocalF(header->UI_LocalToGlobalF(header->UI_GetLocalRectF(false)))
            .Intersection(UI_GetLocalRectF(false));
    if (room.IsEmpty())
        return false;
    SetLocalClipRect(room.Inset(-kMargin, 0));
    return true;
}

void UI_OutlineBox::SetHeaderViewForMouseEvents(boost::intrusive_ptr<ui::UI_SubView> header)
{
    mHeaderForMouse = header;
}

// Where the header lies below the box, the mouse goes through to it.
bool UI_OutlineBox::UI_HitTest(PointT<float> const& point) const
{
    if (!UI_ControlView::UI_HitTest(point))
        return false;
    ui::UI_SubView const* const header = mHeaderForMouse.get();
    return !header || header->UI_IsChildOf(*this) || !header->UI_AreAllParentsVisible()
        || header->UI_GetParentEventRecipientNode() != UI_GetParentEventRecipientNode()
        || !header->UI_HitTest(header->UI_GlobalToLocalF(UI_LocalToGlobalF(point)));
}

// For subclasses that take the mouse there all the same
bool UI_OutlineBox::UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event)
{
    boost::intrusive_ptr<ui::UI_SubView> const header = mHeaderForMouse;
    if (!header || (target && target != this) || !header->UI_AreAllParentsVisible())
        return false;
    ui::MouseEvent forHeader = event;
    forHeader.SetPosition(header->UI_GlobalToLocalF(UI_LocalToGlobalF(event.GetPosition())));
    return header->UI_GetLocalRectF(false).Contains(forHeader.GetPosition())
        && header->UI_DoMouseEvent(header.get(), forHeader);
}

// Accessibility

bool UI_OutlineBox::Acc_GetName(UTF16String& name) const
{
    name.clear();
    return true;
}

} // namespace zylui::controls
