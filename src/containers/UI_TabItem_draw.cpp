#include "zylui/containers/DrawTabItemParameters.h"
#include "zylui/containers/UI_TabItem.h"
#include "zylui/containers/UI_TabWell.h"
#include "zylui/drawbot/DrawingUtils.h"

namespace zylui::controls {

using namespace drawbot;

DrawTabItemParameters::DrawTabItemParameters(UI_TabItemBase const* tab)
    : DrawParameters(tab)
{
    mTab.rollover = IsRollover();
    mTab.darkUI = true;
    if (UI_TabWell const* const well = tab ? tab->FindTabWell_() : nullptr) {
        mTab.focused = well->IsFrontmostFocused();
        mTab.dialog = well->IsChildOfDialog();
    }
}

void UI_TabItem::UI_Draw(Drawbot* drawbot) const
{
    DrawTabItemParameters params(this);
    params.SetFrontmost(mFrontmost);
    params.SetTintColor(&mTabColor);
    ScSaveSurfaceState const saved(drawbot->GetSurface());
    utils::ClipToRect(
        utils::FitToPixels(drawbot->GetSurface(), UI_GetLocalRectF(false)).rect, drawbot);
    Draw(params, drawbot);
    if (params.IsFocused()) {
        constexpr float kDistance = 3; // from the edges
        utils::DrawOutline(drawbot, UI_GetLocalRectF(false).Inset(kDistance, kDistance),
            params.GetColor(ui::kColorFocusRing), 0, utils::kAllEdges, /*width=*/1);
    }
    UI_Node::UI_Draw(drawbot);
}

namespace {

void Shade(Drawbot* drawbot, RectT<float> const& rect, PointT<float> const& end,
    ColorRGBA const& first, ColorRGBA const& last)
{
    PathP path(drawbot->GetSupplier());
    utils::FormRect(path, rect);
    utils::HandleGradient(drawbot, path, rect.GetOrigin(), end, first, last);
}

void DrawFace(DrawTabItemParameters const& params, RectT<float> const& face, Drawbot* drawbot)
{
    constexpr float kRolloverLight = 1.3f;

    bool const inFront = params.GetFrontmost();
    ui::UI_Color const color = inFront ? ui::kColorTab : ui::kColorBackTab;
    ColorRGBA first = params.GetColor(color);
    ColorRGBA const& last = params.GetColor(color + 1); // as the content, for the front
    if (params.GetRollover())
        first.ScaleRGB(kRolloverLight);
    if (drawbot->GetSupplier()->SupportsLinearShader())
        Shade(drawbot, face, params.GetIsVertical() ? face.GetTopRight() : face.GetBottomLeft(),
            first, last);
    else
        drawbot->GetSurface()->PaintRect(last, face);
}

ui::UI_Color GetEdgeColor(DrawTabItemParameters const& params)
{
    if (params.GetDialog())
        return ui::kColorPanelEdge;
    if (!params.GetFrontmost())
        return ui::kColorBackTabEdge;
    return params.GetFocused() ? ui::kColorPanelFocus : ui::kColorPanelEdge;
}

// A tab is open towards its content. All but the front tab have a line there.
void DrawEdges(DrawTabItemParameters const& params, RectT<float> const& face, float unit,
    float lineToEnd, Drawbot* drawbot)
{
    auto const paint = [&](ui::UI_Color color, RectT<float> const& rect) {
        drawbot->GetSurface()->PaintRect(params.GetColor(color), rect);
    };
    RectT<float> const left(face.Left(), face.Top(), unit, face.Height());
    RectT<float> const top(face.Left(), face.Top(), face.Width(), unit);
    auto const atRight = [&](float distance) {
        return RectT<float>(left).Offset(face.Width() - distance, 0);
    };
    auto const atBottom = [&](float distance) {
        return RectT<float>(top).Offset(0, face.Height() - distance);
    };

    bool const vertical = params.GetIsVertical();
    ui::UI_Color const edge = GetEdgeColor(params);
    paint(edge, left);
    paint(edge, top);
    paint(edge, vertical ? atBottom(unit) : atRight(unit));
    if (!params.GetFrontmost())
        paint(ui::kColorTabWellFoot, vertical ? atRight(lineToEnd) : atBottom(lineToEnd));
}

// A small square with a line beside it. Below it the front tab ends in the colour of its content.
void DrawTint(DrawTabItemParameters const& params, Drawbot* drawbot)
{
    constexpr float kFade = 5;
    constexpr ColorRGBA kShade(0, 1);
    constexpr ColorRGBA kLight(1, 1);

    if (params.GetFrontmost() && drawbot->GetSupplier()->SupportsLinearShader()) {
        RectT<float> foot = params.GetRectF();
        foot.SetTop(foot.Bottom() - kFade);
        foot.Inset(1, 0);
        ColorRGBA const& last = params.GetColor(ui::kColorTab + 1);
        ColorRGBA first = last;
        first.SetAlpha(0);
        Shade(drawbot, foot, foot.GetBottomLeft(), first, last);
    }

    SurfaceInterface* const surface = drawbot->GetSurface();
    auto const [swatch, unit] =
        utils::FitToPixels(surface, RectT<float>(UI_TabItem::GetTabColorRect()));
    surface->PaintRect(*params.GetTintColor(), swatch);
    RectT<float> line(swatch.Left(), swatch.Top() - unit, swatch.Width(), unit);
    if (params.GetDarkUI())
        surface->PaintRect(kShade, line);
    else
        surface->PaintRect(kLight, line.Offset(0, swatch.Height() + unit));
}

} // namespace

void UI_TabItem::Draw(DrawTabItemParameters const& params, Drawbot* drawbot)
{
    SurfaceInterface* const surface = drawbot->GetSurface();
    ScSaveSurfaceState const saved(surface);
    surface->SetAntiAliasPolicy(kAntiAliasNormal);

    // The well shows above its tabs and, when it has the focus, at the foot of the others.
    auto [face, unit] = utils::FitToPixels(surface, params.GetRectF());
    float const foot = !params.GetFrontmost() && params.GetFocused() ? unit : 0;
    if (params.GetIsVertical())
        face.InsetByEdges(unit, 0, foot, 0);
    else
        face.InsetByEdges(0, unit, 0, foot);
    if (face.IsEmpty())
        return;
    DrawFace(params, face, drawbot);
    DrawEdges(params, face, unit, 2 * unit - foot, drawbot);

    ColorRGBA const* const tint = params.GetTintColor();
    if (!params.GetDialog() && tint && tint->GetAlpha() > 0)
        DrawTint(params, drawbot);
}

} // namespace zylui::controls
