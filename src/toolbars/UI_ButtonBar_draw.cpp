/*
 * Paints a bar of joined buttons as one piece. UI_Draw() lays down a common background,
 * DrawButton_() paints the shown buttons over it without outlines, and DrawSeparators_() comes
 * last, so that no button covers the lines. Positions come from the buttons in mButtons, colours
 * pass through the bar's own change map.
 */
#include "zylui/controls/DrawTextButtonParameters.h"
#include "zylui/controls/LikeAButtonDrawer.h"
#include "zylui/controls/UI_PictureButton.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/toolbars/UI_ButtonBar.h"

namespace zylui::controls {

void UI_ButtonBar::UI_Draw(drawbot::Drawbot* drawbot) const
{
    if (mButtons.empty())
        return;
    // Gives the surface its former state back on leaving the method, so the clipping set next does
    // not reach what is drawn later.
    drawbot::ScSaveSurfaceState const saved(drawbot->GetSurface());
    UI_ClipToSelf(drawbot); // there may be less room than the buttons need
    DrawButtonParameters background;
    background.SetControlState(GetControlState(true));
    background.SetStrokeSize(0);
    background.SetRectF(UI_GetLocalRectF(false));
    background.SetColorChangeMap(&GetColorChangeMap());
    background.SetTheme(UI_GetCurrentTheme());
    UI_Button::Draw(background, drawbot);
    for (Entry_ const& entry : mButtons) {
        if (entry.button->UI_IsShown())
            DrawButton_(entry, drawbot);
    }
    DrawSeparators_(drawbot);
}

// Without its frame, whose place is left to the separators.
void UI_ButtonBar::DrawButton_(Entry_ const& entry, drawbot::Drawbot* drawbot) const
{
    constexpr float kFrameWidth = 2;

    auto const draw = [&](auto params, auto paint) {
        // Which button looks pressed follows from the bar's value, and while that is unknown none
        // does.
        params.SetControlState(
            params.GetControlState()
                .Set(kControlStateDown, IsValueKnown() && entry.button == mSelectedButton)
                .Clear(kControlStateFocused));
        RectT<float> rect = entry.button->UI_GetLocalRectF(true);
        // Adds 2 on either side, where the frame would be: a button from x = 10 to 50 is painted
        // from 8 to 52.
        rect.Inset(-kFrameWidth, 0).SetHeight(UI_GetLocalRectF(false).Height());
        params.SetRectF(rect);
        params.SetDrawContainer(true);
        params.SetDrawOutline(false);
        params.SetStrokeSize(0);
        params.SetColorChangeMap(&GetColorChangeMap());
        params.SetAllowMnemonics(false);
        paint(params);
    };
    if (auto const* const text = dynamic_cast<UI_TextButton const*>(entry.button.get())) {
        draw(DrawTextButtonParameters(text),
            [&](auto const& params) { UI_TextButton::Draw(params, drawbot); });
    } else if (auto const* const picture =
                   dynamic_cast<UI_PictureButton const*>(entry.button.get())) {
        draw(DrawButtonParameters(picture), [&](auto& params) {
            // Has to outlive the Draw() call, since params gets only its address.
            LikeAButtonDrawer<UI_PictureButton> const face(picture);
            // The origin is that of the widened rectangle, which draw has set before it calls
            // this.
            params.SetOffset(params.GetRectF().GetOrigin());
            params.SetDrawButtonFace(&face);
            UI_Button::Draw(params, drawbot);
        });
    }
}

void UI_ButtonBar::DrawSeparators_(drawbot::Drawbot* drawbot) const
{
    bool const down = GetDownState();
    ui::UI_Color const color = IsDisabled()
        ? (down ? ui::kColorButtonOutlineDisabledDown : ui::kColorButtonOutlineDisabled)
        : UI_IsMouseOver(/*leafOnly=*/false)
        ? (down ? ui::kColorButtonOutlineRolloverDown : ui::kColorButtonOutlineRollover)
        : (down ? ui::kColorButtonOutlineDown : ui::kColorButtonOutline);
    // From the second button on, so three buttons get two lines and a single one gets none. With a
    // left edge at 40 in a bar 20 high, the line starts at x = 39 and runs from y = 1 to 19.
    for (std::size_t i = 1; i < mButtons.size(); ++i) {
        float const x = mButtons[i].button->UI_GetLocalRectF(true).Left() - 1;
        auto [line, unit] = utils::FitToPixels(
            drawbot->GetSurface(), RectT<float>(x, 1, 1, UI_GetLocalRectF(false).Height() - 2));
        line.SetWidth(unit);
        drawbot->GetSurface()->PaintRect(
            UI_GetCurrentTheme()->GetColor(UI_GetColorFromChangeMap(color, &GetColorChangeMap())),
            line);
    }
}

} // namespace zylui::controls
