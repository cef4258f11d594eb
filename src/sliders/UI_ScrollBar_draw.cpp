#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/sliders/UI_ScrollBar.h"
#include "zylui/themes/DefaultTheme.h"
#include "zylui/themes/Theme.h"

namespace zylui::controls {

using namespace drawbot;

void UI_ScrollBar::UI_Draw(Drawbot* drawbot) const
{
    constexpr RectT<float> kNoArrow; // they draw themselves
    Draw(GetControlState(true), mFlags, IsValueUnknown(), kNoArrow, kNoArrow,
        UI_GetLocalRectF(false), drawbot, UI_GetCurrentTheme(), mScrollButtonsTogether);
    UI_Node::UI_Draw(drawbot);
}

void UI_ScrollBar::Draw(Flags<ULong32> state, Flags<ULong32> flags, bool valueUnknown,
    RectT<float> const&, RectT<float> const&, RectT<float> const& bounds, Drawbot* drawbot,
    boost::intrusive_ptr<ui::Theme> theme, bool)
{
    ScSaveSurfaceState const saved(drawbot->GetSurface());
    drawbot->GetSurface()->SetAntiAliasPolicy(kAntiAliasNormal);

    bool const dimmed = valueUnknown || state.IsSet(kControlStateDisabled);
    RectT<float> const trough = InsetRect(bounds, 1.f);
    auto const fill = [&](RectT<float> const& rect, ui::UI_Color color) {
        drawbot->GetSurface()->PaintRect(ui::ThemeOrDefault(theme).GetColor(color), rect);
    };
    fill(bounds, dimmed ? ui::kColorScrollEdgeDimmed : ui::kColorScrollEdge);
    if (trough.IsEmpty())
        return;
    fill(trough, dimmed ? ui::kColorScrollTrackDimmed : ui::kColorScrollTrack);
    fill({trough.Right() - 1, trough.Top(), 1, trough.Height()}, ui::kColorScrollTrackRight);
    fill({trough.Left(), trough.Top(), 1, trough.Height()}, ui::kColorScrollTrackLeft);
    if (!dimmed || flags.IsSet(kScrollBarHorizontal)) {
        fill({trough.Left(), trough.Bottom() - 1, trough.Width(), 1}, ui::kColorScrollTrackBottom);
        fill({trough.Left(), trough.Top(), trough.Width(), 1}, ui::kColorScrollTrackTop);
    }
}

} // namespace zylui::controls
