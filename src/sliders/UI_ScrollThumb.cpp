#include "zylui/sliders/UI_ScrollThumb.h"
#include "zylui/themes/DefaultTheme.h"

#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/sliders/UI_ScrollBar.h"
#include "zylui/ui/InputCapture.h"

namespace zylui::controls {

using namespace drawbot;

UI_ScrollThumb::UI_ScrollThumb(bool isVertical, bool)
    : mIsVertical(isVertical)
{
    UI_SetNodeID("UI_ScrollThumb");
    SetAccessibleRole(accessibility::kRoleIndicator);
}

bool UI_ScrollThumb::UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event)
{
    if (target == this)
        SendHover(event);
    return false;
}

RectT<Long32> UI_ScrollThumb::GetPaintedRect_() const
{
    RectT<Long32> thumb = UI_Button::GetPaintedRect_();
    return thumb.IsEmpty() ? thumb : thumb.InsetByEdges(0, 0, -!mIsVertical, -mIsVertical);
}

void UI_ScrollThumb::UI_Draw(Drawbot* drawbot) const
{
    auto const* const bar = ui::FindParentNodeOfType<UI_ScrollBar const>(this, /*allowNull=*/false);
    Flags<ULong32> state = GetControlState(true);
    if (bar->IsSliderThumbCaptured(ui::UI_NodeManager::GetConst()->GetInputCapture()))
        state.Set(kControlStateDown);
    RectT<float> track = bar->GetSlideableRect(); // over whose end no shadow falls
    track.Offset(-UI_GetLocalRectF(true).GetOrigin());
    ScSaveSurfaceState const saved(drawbot->GetSurface());
    utils::ClipToRect(utils::FitToPixels(drawbot->GetSurface(), track).rect, drawbot);
    Draw(state, GetDefaultAppearance(), GetStrokeSizes().first, GetCornerRadius(),
        UI_GetLocalRectF(false), GetContentOffset(), mIsVertical, DrawScrollThumbButton(),
        &GetColorChangeMap(), drawbot, UI_GetCurrentTheme(), bar->GetScrollButtonsTogether());
}

void UI_ScrollThumb::Draw(Flags<ULong32> state, bool, float, float, RectT<float> const& rect,
    PointT<float> const& contentOffset, bool isVertical, DrawButtonFace const& face,
    ColorChangeMap const*, Drawbot* drawbot, boost::intrusive_ptr<ui::Theme> theme, bool)
{
    ui::Theme const& look = ui::ThemeOrDefault(theme);
    int const place = state.IsSet(kControlStateDown) ? 2
        : state.IsSet(kControlStateRollover)         ? 1
                                                     : 0;
    ui::UI_Color outline = ui::kColorScrollThumbOutline + place;
    ui::UI_Color rimBottom = ui::kColorScrollThumbRim + 2 * place;
    ui::UI_Color rimTop = rimBottom + 1;
    ui::UI_Color inside = ui::kColorScrollThumbFace + place;
    if (state.IsSet(kControlStateDisabled)) { // as the track of an enabled bar
        outline = ui::kColorScrollEdge;
        rimBottom = rimTop = inside = ui::kColorScrollTrack;
    }

    ScSaveSurfaceState const saved(drawbot->GetSurface());
    drawbot->GetSurface()->SetAntiAliasPolicy(kAntiAliasNormal);
    RectT<float> const shadow = isVertical
        ? RectT<float>(rect.Left() + 1.5f, rect.Bottom(), rect.Width() - 3, 1)
        : RectT<float>(rect.Right(), rect.Top() + 1.5f, 1, rect.Height() - 3);
    drawbot->GetSurface()->PaintRect(look.GetColor(ui::kColorScrollTrackLeft), shadow);
    drawbot->GetSurface()->PaintRect(look.GetColor(outline), rect);
    utils::DrawGradient(
        drawbot, InsetRect(rect, 1.f), look.GetColor(rimBottom), look.GetColor(rimTop), 0.39f, 90);
    drawbot->GetSurface()->PaintRect(look.GetColor(inside), InsetRect(rect, 2.f));
    face.Draw(state, rect, contentOffset, drawbot, theme, nullptr);
}

} // namespace zylui::controls
