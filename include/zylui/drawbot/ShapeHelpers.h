#pragma once

#include "zylui/drawbot/Drawbot.h"

namespace zylui::ui {
class Theme;
}

namespace zylui {

// These put a new path into the handle.
ZYLUI_API void GetEllipsePath(
    drawbot::SupplierInterface const* supplier, RectT<float> const& rect, drawbot::PathP* path);
ZYLUI_API void GetRoundedRectPath(drawbot::SupplierInterface const* supplier,
    RectT<float> const& rect, float radius, drawbot::PathP* path);

// Where one line of text has its baseline when it stands in the middle of the rect.
ZYLUI_API float GetFontBaseline(drawbot::FontP const& font, RectT<float> const& rect);

// A sharp outline.
ZYLUI_API void StrokeRect(drawbot::Drawbot* drawbot, RectT<Long32> const& rect,
    drawbot::ColorRGBA const& color, float width);

// List boxes have no shadow; hosts still call for it.
inline void DrawListBoxShadow(RectT<float> const& /*rect*/, drawbot::Drawbot* /*drawbot*/) { }

// A label in the middle of the rect on a rounded background of its own size, in the colours and the
// font of the theme. Nothing is drawn where no text would fit.
ZYLUI_API void DrawTextWithRoundedRect(drawbot::Drawbot& drawbot, RectT<float> const& rect,
    UTF16String const& text, float inset, bool highlighted);

} // namespace zylui

namespace zylui::controls {

// The etched frame of a group box, which leaves out the rect of its label. Always true.
ZYLUI_API bool DrawOutlineBoxFrame(RectT<float> const& rect, float leftInset, float topInset,
    float rightInset, float bottomInset, RectT<float> const& labelRect, float radius,
    drawbot::Drawbot* drawbot, boost::intrusive_ptr<ui::Theme> const& theme);

} // namespace zylui::controls
