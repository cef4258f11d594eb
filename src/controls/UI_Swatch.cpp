#include "zylui/controls/UI_Swatch.h"

#include "ColorDigits.h"
#include "ui/Cursor.h"
#include "zylcore/localization/Localizer.h"
#include "zylui/drawbot/ColorManagement.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/ui/KeyboardEvent.h"
#include "zylui/ui/MouseEvent.h"

#include <utility>

namespace zylui::controls {

using ui::PointerEvent;
using zylcore::geom::PixelRounding;

void UI_Swatch::UI_Draw(drawbot::Drawbot* drawbot) const
{
    drawbot::ScSaveSurfaceState const saved(drawbot->GetSurface());
    RectT<float> rect(RectToWholePixels(UI_GetLocalRectF(false), PixelRounding::kOutward));
    bool const isFocused = GetControlState(/*forDrawing=*/true).IsSet(kControlStateFocused);
    bool const drawsBorder = mDisplayBorder || isFocused;
    if (drawsBorder)
        rect.InsetUniform(1);
    auto const [fitted, unit] = utils::FitToPixels(drawbot->GetSurface(), rect);
    if (mValue)
        DrawValue_(fitted, drawbot);
    if (!drawsBorder)
        return;

    utils::DrawOutline(drawbot, fitted,
        GetThemeColor(UI_GetColorFromChangeMap(isFocused || mBorderState == kBorderHighlighted
                ? ui::kColorFocusRing
                : ui::kColorStrongOutline,
            &GetColorChangeMap())));
    if (mDisplayInset)
        utils::DrawOutline(drawbot, InsetRect(fitted, unit), drawbot::ColorRGBA(1, 1, 1, 1));
}

void UI_Swatch::DrawValue_(RectT<float> const& rect, drawbot::Drawbot* drawbot) const
{
    SwatchColor color = mValue;
    if (IsDisabled()) {
        drawbot::ColorRGBA const own = color->Convert(drawbot::ColorDestinationProfile());
        color = new drawbot::UnManagedRGBA({own.GetRed(), own.GetGreen(), own.GetBlue(), 0.5f});
    }
    drawbot::PaintColorManagedRect(
        *drawbot, rect, PointToWholePixels(UI_LocalToGlobalF(rect.GetOrigin())), color);
}

bool UI_Swatch::UI_DoMouseEvent(ui::UI_Node*, ui::MouseEvent const& event)
{
    if (IsDisabled())
        return false;

    SendHover(event);
    if (!event.IsButton(ui::kLeftButton))
        return false;
    if (event.IsAction(PointerEvent::kActionDown)) {
        mPress.emplace(ui::UI_NodeManager::Get(), this);
        UI_GainKeyboardFocus(ui::kFocusMouse);
        return true;
    }
    if (!event.IsAction(PointerEvent::kActionUp) || !mPress)
        return false;
    mPress.reset();
    SendValueChangedMessage();
    return true;
}

// People may slip off and come back, unless they let go elsewhere.
bool UI_Swatch::UI_DoPreMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event)
{
    if (target != this
        && (event.IsAction(PointerEvent::kActionDown) || event.IsAction(PointerEvent::kActionUp)))
        mPress.reset();
    return false;
}

bool UI_Swatch::UI_DoCursor(ui::UI_Node* target, PointT<float> const&, Flags<unsigned char>)
{
    if (mCursor == kNoCursor || IsDisabled() || target != this)
        return false;
    return ui::DisplayCursor(mCursor);
}

// The keyboard

bool UI_Swatch::UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event)
{
    if (IsDisabled() || !ui::UI_NodeManager::GetConst()->CompareControlActivateShortcut(event))
        return UI_InteractiveControlView::UI_DoKeyboardEvent(target, event);
    if (event.IsActionKeyDown())
        return mIsKeyPressed = true;
    if (!std::exchange(mIsKeyPressed, false))
        return false;
    SendValueChangedMessage();
    return true;
}

void UI_Swatch::UI_FocusChanged(ui::FocusChangeReason reason)
{
    mIsKeyPressed = false; // the release goes elsewhere
    UI_InteractiveControlView::UI_FocusChanged(reason);
}

// Accessibility

bool UI_Swatch::Acc_GetValue(UTF16String& value) const
{
    value.clear();
    if (!mValue)
        return true;
    drawbot::ColorRGBA const color = mValue->Convert(drawbot::ColorDestinationProfile());
    value = GetColorDigits(color.GetRed(), color.GetGreen(), color.GetBlue());
    return true;
}

bool UI_Swatch::Acc_GetDefaultActionDescription(UTF16String& description) const
{
    description = zylcore::config::Localizer::Get().Localize(
        "$$$/zylui/accessibility/defaultActionForButton/Press=Press");
    return true;
}

bool UI_Swatch::Acc_DoDefaultAction()
{
    if (IsDisabled() || !UI_AreAllParentsVisible())
        return false;
    SendValueChangedMessage();
    return true;
}

} // namespace zylui::controls
