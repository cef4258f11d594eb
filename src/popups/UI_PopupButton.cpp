#include "zylui/popups/UI_PopupButton.h"

#include "zylui/popups/DrawPopup.h"
#include "zylui/popups/DrawPopupParameters.h"

namespace zylui::controls {

UI_PopupButton::UI_PopupButton()
{
    bool const verticalSeparator = false;
    SetIconMenuParameter(kPopupIconMenuParameter_VerticalSeparator, &verticalSeparator);
    SetShouldUseCustomDrawnMenu(true);
    SetAllowMouseScroll(false);
}

// No command is the current one, so the last one can be given again.
void UI_PopupButton::DoPopupMenu(Flags<unsigned char> modifiers)
{
    SetValueUnknown();
    UI_Popup::DoPopupMenu(modifiers);
}

bool UI_PopupButton::ShouldDrawLikeButton() const
{
    return mDrawStyle == kPopupButtonStyle_Always
        || (mDrawStyle == kPopupButtonStyle_OnRollover
            && GetControlState(true).IsSet(kControlStateRollover));
}

// Drawing

void DrawButtonDownArrow::Draw(Flags<ULong32> state, RectT<float> const& rect, PointT<float> const&,
    drawbot::Drawbot* drawbot, boost::intrusive_ptr<ui::Theme> theme,
    ColorChangeMap const* colorChangeMap) const
{
    DrawPopup::DrawPopupArrow(rect, state, drawbot, theme, colorChangeMap, /*pointsRight=*/false,
        /*isCustomControl=*/false);
}

void UI_PopupButton::UI_Draw(drawbot::Drawbot* drawbot) const
{
    DrawPopupParameters params(this, /*image=*/nullptr);
    bool const isFramed = ShouldDrawLikeButton();
    params.SetDrawContainer(isFramed);
    params.SetDrawOutline(isFramed);
    if (params.IsDown())
        params.SetOffset(params.GetOffset() + GetDownOffset());
    Draw(params, drawbot);
}

void UI_PopupButton::Draw(DrawPopupParameters const& params, drawbot::Drawbot* drawbot)
{
    DrawWithFace_(params, DrawButtonDownArrow(), drawbot);
}

} // namespace zylui::controls
