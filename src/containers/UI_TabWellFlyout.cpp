#include "zylui/containers/UI_TabWellFlyout.h"

#include "TabActions.h"
#include "controls/SuppliedPicture.h"
#include "ui/AddShown.h"
#include "zylui/containers/DrawTabItemParameters.h"
#include "zylui/containers/UI_TabItem.h"
#include "zylui/containers/UI_TabWell.h"
#include "zylui/containers/UI_TabWellFlyoutButton.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/controls/UI_StaticImage.h"
#include "zylui/drawbot/DrawingUtils.h"

#include <cmath>

namespace zylui::controls {

namespace {

constexpr float kButtonWidth = 23;

} // namespace

UI_TabWellFlyout::UI_TabWellFlyout(TabItemActionFunction actionFunction)
    : mActionFunction(actionFunction)
{
    UI_SetNodeID("UI_TabWellFlyout");
    ui::AddShown(*this, new UI_TabWellFlyoutButton);
    ui::AddShown(*this, new UI_StaticImage)
        ->SetImageSupplyFunction(Callback(&UI_TabWellFlyout::GetGripperImage));
}

UI_TabWellFlyout::~UI_TabWellFlyout() = default;

// Its well opens the menu, also for a button that a host puts in place of ours.
void UI_TabWellFlyout::ChildAdded(boost::intrusive_ptr<ui::UI_Node> child)
{
    UI_SubView::ChildAdded(child);
    if (auto* const button = dynamic_cast<UI_TabWellFlyoutButton*>(child.get()))
        button->NotifyWhenChanged(mHeard[button].Add([this](UI_ControlChangedMessage* message) {
            if (auto* const well = dynamic_cast<UI_TabWell*>(UI_GetParentNode()))
                well->DoFlyoutMenu(message);
        }));
}

void UI_TabWellFlyout::ChildRemoved(boost::intrusive_ptr<ui::UI_Node> child)
{
    mHeard.erase(child.get());
    UI_SubView::ChildRemoved(child);
}

void UI_TabWellFlyout::GetGripperImage(UI_PictureSupplyMessage* message)
{
    message->SetImage(GetIcon(*message, "SP_Gripper_3x10_N"));
}

UI_TabWell const* UI_TabWellFlyout::GetTabWell() const
{
    return zylcore::utility::CheckedDynamicCast<UI_TabWell>(UI_GetParentNode());
}

UI_TabWellFlyoutButton const* UI_TabWellFlyout::GetTabWellFlyoutButton() const
{
    return ChildGetAs<UI_TabWellFlyoutButton>(0, /*plain=*/false);
}

UI_StaticImage const* UI_TabWellFlyout::GetTabWellGripper() const
{
    return ChildGetAs<UI_StaticImage>(1, /*plain=*/false);
}

RectT<Long32> UI_TabWellFlyout::GetGlobalGripperRect() const
{
    return GetTabWellGripper()->UI_LocalToGlobal(GetTabWellGripper()->GetImageRect());
}

bool UI_TabWellFlyout::UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event)
{
    bool const isOnButton = target == GetTabWellFlyoutButton(); // which is disabled
    if (!event.IsLeftButtonSingleDown() || isOnButton || UI_IsDisabled())
        return false;
    SendTabItemAction(
        mActionFunction, kTabItemAction_GripperPress, /*index=*/0, GetGlobalPointer(*this, event));
    return true;
}

void UI_TabWellFlyout::UI_SizeChanged(RectT<float> const& bounds)
{
    Layout(bounds);
    UI_SubView::UI_SizeChanged(bounds);
}

void UI_TabWellFlyout::Layout(RectT<float> const& bounds)
{
    constexpr float kButtonHeight = 14;

    GetTabWellGripper()->UI_SetLocalRectF({32, 5, 5, 6});
    GetTabWellFlyoutButton()->UI_SetLocalRectF({2,
        std::floor(bounds.Height() / 2 - kButtonHeight / 2 - 0.5f), kButtonWidth, kButtonHeight});
}

// Two blank tabs, of which the first goes on in the free space beside the flyout.

void UI_TabWellFlyout::UI_Draw(drawbot::Drawbot* drawbot) const
{
    UI_TabWell const& well = *GetTabWell();
    Flags<ULong32> flags;
    flags.Set(kTabWellDraw_Dialog, well.IsChildOfDialog());
    flags.Set(kTabWellDraw_Focused, well.IsFrontmostFocused());
    flags.Set(kTabWellDraw_FlyoutJoinsSpace, well.DoesFlyoutEdgeJoinsEmptySpace());
    Draw(UI_GetLocalRectF(false), flags, drawbot, UI_GetCurrentTheme());
    UI_SubView::UI_Draw(drawbot);
}

void UI_TabWellFlyout::Draw(RectT<float> const& rect, Flags<ULong32> flags,
    drawbot::Drawbot* drawbot, boost::intrusive_ptr<ui::Theme> theme)
{
    float const gap = UI_TabItem::GetTabSpacing();
    float const firstWidth = kButtonWidth + 4 * UI_TabWell::GetStrokeSize();

    drawbot::ScSaveSurfaceState const saved(drawbot->GetSurface());
    auto const [area, unit] = utils::FitToPixels(drawbot->GetSurface(), rect);
    utils::ClipToRect(
        InsetRectByEdges(area, {flags.IsSet(kTabWellDraw_FlyoutJoinsSpace) ? unit : 0, 0, 0, unit}),
        drawbot);
    UI_TabWell::DrawBackground(rect, flags, drawbot, theme, /*isVertical=*/false);

    DrawTabItemParameters params;
    params.SetFocused(flags.IsSet(kTabWellDraw_Focused) && flags.IsClear(kTabWellDraw_Dialog));
    params.SetDialog(flags.IsSet(kTabWellDraw_Dialog));
    params.SetTheme(theme);
    RectT<float> face = rect;
    face.SetWidth(firstWidth);
    params.SetRectF(face);
    UI_TabItem::Draw(params, drawbot);
    face.SetEdges(face.Right() + gap, rect.Top(), rect.Right(), rect.Bottom());
    params.SetRectF(face);
    UI_TabItem::Draw(params, drawbot);
}

} // namespace zylui::controls
