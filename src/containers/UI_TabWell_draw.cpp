#include "zylui/containers/DrawTabItemParameters.h"
#include "zylui/containers/UI_TabItem.h"
#include "zylui/containers/UI_TabWell.h"
#include "zylui/containers/UI_TabWellFlyout.h"
#include "zylui/containers/UI_TabsContainer.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/themes/DefaultTheme.h"

namespace zylui::controls {

using namespace drawbot;

namespace {

// Down the well, and brighter towards both ends
void ShadeWell(
    RectT<float> const& well, ColorRGBA const& high, ColorRGBA const& low, Drawbot* drawbot)
{
    auto const shade = [&](RectT<float> const& rect, PointT<float> const& start,
                           PointT<float> const& end, ColorRGBA const& last) {
        PathP path(drawbot->GetSupplier());
        utils::FormRect(path, rect);
        utils::HandleGradient(drawbot, path, start, end, high, last);
    };
    shade(well, well.GetOrigin(), well.GetBottomLeft(), low);

    ColorRGBA clear = high;
    clear.SetAlpha(0);
    RectT<float> const left(well.GetOrigin(), {well.Height(), well.Height()});
    shade(left, left.GetOrigin(), left.GetBottomRight(), clear);
    shade(left, left.GetOrigin(), left.GetTopRight(), clear);
    RectT<float> const right = RectT<float>(left).Offset(well.Width() - well.Height(), 0);
    shade(right, right.GetTopRight(), right.GetBottomLeft(), clear);
    shade(right, right.GetTopRight(), right.GetOrigin(), clear);
}

} // namespace

void UI_TabWell::DrawBackground(RectT<float> const& rect, Flags<ULong32> flags, Drawbot* drawbot,
    boost::intrusive_ptr<ui::Theme> theme, bool)
{
    ui::Theme const& look = ui::ThemeOrDefault(theme);
    SurfaceInterface* const surface = drawbot->GetSurface();
    if (RectT<float>(surface->GetClipBounds()).Intersection(rect).IsEmpty())
        return;
    ScSaveSurfaceState const saved(surface);
    RectT<float> const well = utils::FitToPixels(surface, rect).rect;
    utils::ClipToRect(well, drawbot);

    bool const inDialog = flags.IsSet(kTabWellDraw_Dialog);
    ColorRGBA const& high = look.GetColor(inDialog ? ui::kColorWindow : ui::kColorTabWellTop);
    ColorRGBA const& low = look.GetColor(inDialog ? ui::kColorWindow : ui::kColorTabWellFoot);
    if (drawbot->GetSupplier()->SupportsLinearShader() && high != low)
        ShadeWell(well, high, low, drawbot);
    else
        surface->PaintRect(high, well);
    DrawBaseline_(rect, flags.IsSet(kTabWellDraw_Focused) && !inDialog, drawbot, theme);
}

void UI_TabWell::DrawBaseline_(
    RectT<float> const& rect, bool focused, Drawbot* drawbot, boost::intrusive_ptr<ui::Theme> theme)
{
    auto const [area, unit] = utils::FitToPixels(drawbot->GetSurface(), rect);
    drawbot->GetSurface()->PaintRect(
        ui::ThemeOrDefault(theme).GetColor(focused ? ui::kColorPanelFocus : ui::kColorPanelEdge),
        {area.Left(), area.Bottom() - unit, area.Width(), unit});
}

namespace {

// What the tabs leave free up to that corner of the well, in its children's units
RectT<float> GetFreeArea(UI_TabWell const& well, PointT<float> const& corner)
{
    PointT<float> start = well.GetTabsContainer()->UI_GetLocalRectF(true).GetOrigin();
    start.x += well.GetLastTabRect().Right() + UI_TabItem::GetTabSpacing();
    return {start, corner - start};
}

// A blank tab. It goes on under the flyout, or ends with the well.
void DrawFreeArea(UI_TabWell const& well, RectT<float> const& bounds, Drawbot* drawbot)
{
    constexpr float kOverlap = 2;

    UI_TabWellFlyout const& flyout = *well.GetFlyout();
    bool const hasFlyout = flyout.UI_IsShown();
    RectT<float> area = GetFreeArea(
        well, hasFlyout ? flyout.UI_GetLocalRectF(true).GetBottomLeft() : bounds.GetBottomRight());
    if (area.IsEmpty())
        return;
    SurfaceInterface* const surface = drawbot->GetSurface();
    ScSaveSurfaceState const saved(surface);
    auto [visible, unit] = utils::FitToPixels(surface, area);
    visible.InsetByEdges(0, 0, hasFlyout ? -kOverlap : 0, unit); // above the baseline
    utils::ClipToRect(visible, drawbot);
    if (hasFlyout)
        area.SetRight(area.Right() + 2 * kOverlap); // its right edge does not show

    DrawTabItemParameters params;
    params.SetFocused(well.IsFrontmostFocused());
    params.SetRectF(area);
    params.SetTheme(well.UI_GetCurrentTheme());
    UI_TabItem::Draw(params, drawbot);
}

} // namespace

bool UI_TabWell::DoesFlyoutEdgeJoinsEmptySpace() const
{
    return !GetFreeArea(*this, GetFlyout()->UI_GetLocalRectF(true).GetBottomLeft()).IsEmpty();
}

void UI_TabWell::PrepareToDraw_() const
{
    LayOutWhilePainting_([this] { CatchUp_(); });
}

void UI_TabWell::UI_Draw(Drawbot* drawbot) const
{
    Flags<ULong32> flags;
    flags.Set(kTabWellDraw_Dialog, IsChildOfDialog());
    flags.Set(kTabWellDraw_Focused, IsFrontmostFocused());

    ScSaveSurfaceState const saved(drawbot->GetSurface());
    UI_ClipToSelf(drawbot);
    {
        ScSaveSurfaceState const unscaled(drawbot->GetSurface());
        PointT<float> const scale = UI_GetMatrix().GetScale(); // of the children only
        drawbot->GetSurface()->Transform(MatrixT<float>(true).Scale(scale.x, scale.y, 0, 0));
        RectT<float> const bounds = GetChildBounds_();
        DrawBackground(bounds, flags, drawbot, UI_GetCurrentTheme(), mIsVertical);
        if (flags.IsClear(kTabWellDraw_Dialog))
            DrawFreeArea(*this, bounds, drawbot);
    }
    UI_Node::UI_Draw(drawbot);
}

} // namespace zylui::controls
