#include "DrawTabWellBaseline.h"
#include "zylui/containers/DrawTabItemParameters.h"
#include "zylui/containers/UI_TabItem.h"
#include "zylui/containers/UI_TabWell.h"
#include "zylui/containers/UI_TabWellFlyout.h"
#include "zylui/drawbot/DrawingUtils.h"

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
    SurfaceInterface* const surface = drawbot->GetSurface();
    if (RectT<float>(surface->GetClipBounds()).Intersection(rect).IsEmpty())
        return;
    ScSaveSurfaceState const saved(surface);
    utils::ClipToRect(rect, drawbot);

    bool const inDialog = flags.IsSet(kTabWellDraw_Dialog);
    ColorRGBA const& high = theme->GetColor(inDialog ? 277 : 292);
    ColorRGBA const& low = theme->GetColor(inDialog ? 277 : 291);
    if (drawbot->GetSupplier()->SupportsLinearShader() && high != low)
        ShadeWell(rect, high, low, drawbot);
    else
        surface->PaintRect(high, rect);
    DrawTabWellBaseline(
        rect, flags.IsSet(kTabWellDraw_Focused) && !inDialog, 2 * GetStrokeSize(), drawbot, theme);
}

void DrawTabWellBaseline(RectT<float> const& rect, bool focused, float width, Drawbot* drawbot,
    boost::intrusive_ptr<ui::Theme> theme)
{
    auto const [area, unit] = utils::FitToPixels(drawbot->GetSurface(), rect);
    drawbot->GetSurface()->PaintRect(theme->GetColor(focused ? 290 : 284),
        {area.Left(), area.Bottom() - unit * width / 2, area.Width(), unit * width});
}

namespace {

// The well's area in the units of its children, which alone are scaled
RectT<float> GetAreaForChildren(UI_TabWell const& well)
{
    ScaleMatrixT<float> toChildren = well.UI_GetMatrix();
    toChildren.Invert(/*raiseIfSingular=*/false);
    RectT<float> area = well.UI_GetLocalRectF(false);
    toChildren.Transform(area);
    return area;
}

// Between the last tab and the flyout
RectT<float> GetFreeArea(UI_TabWell const& well)
{
    RectT<float> area = GetAreaForChildren(well);
    area.SetRight(well.GetFlyout()->UI_GetLocalRectF(true).Left());
    area.SetLeft(well.GetLastTabRect().Right() + UI_TabItem::GetTabSpacing());
    return area;
}

// A blank tab that goes on under the flyout
void DrawFreeArea(UI_TabWell const& well, Drawbot* drawbot)
{
    RectT<float> area = GetFreeArea(well);
    if (area.IsEmpty())
        return;
    ScSaveSurfaceState const saved(drawbot->GetSurface());
    auto [visible, unit] = utils::FitToPixels(drawbot->GetSurface(), area);
    visible.InsetByEdges(0, 0, -2 * UI_TabItem::GetTabSpacing(), unit);
    utils::ClipToRect(visible, drawbot);

    DrawTabItemParameters params;
    params.SetFocused(well.IsFrontmostFocused());
    params.SetRectF(area.InsetByEdges(0, 0, -4 * UI_TabItem::GetTabSpacing(), 0));
    params.SetTheme(well.UI_GetCurrentTheme());
    UI_TabItem::Draw(params, drawbot);
}

} // namespace

bool UI_TabWell::DoesFlyoutEdgeJoinsEmptySpace() const
{
    return !GetFreeArea(*this).IsEmpty();
}

void UI_TabWell::UI_Draw(Drawbot* drawbot) const
{
    bool const inDialog = IsChildOfDialog();
    Flags<ULong32> flags;
    flags.Set(kTabWellDraw_Dialog, inDialog);
    flags.Set(kTabWellDraw_Focused, IsFrontmostFocused());
    {
        ScSaveSurfaceState const saved(drawbot->GetSurface());
        PointT<float> const scale = UI_GetMatrix().GetScale();
        drawbot->GetSurface()->Transform(MatrixT<float>(true).Scale(scale.x, scale.y, 0, 0));
        DrawBackground(
            GetAreaForChildren(*this), flags, drawbot, UI_GetCurrentTheme(), mIsVertical);
        if (!inDialog)
            DrawFreeArea(*this, drawbot);
    }
    UI_Node::UI_Draw(drawbot);
}

} // namespace zylui::controls
