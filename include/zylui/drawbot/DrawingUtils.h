#pragma once

#include "zylui/drawbot/Drawbot.h"

#include <cstddef>
#include <initializer_list>

namespace zylui::ui {
class Theme;
}

// Common shapes and texts, each drawn with one call. Angles are in degrees, clockwise from the
// positive x axis.
namespace zylui::utils {

template <class T> struct FourEdgeTupleT {
    T left, top, right, bottom;
};

// A corner is rounded when both of its edges are true.
constexpr FourEdgeTupleT<bool> kAllEdges{true, true, true, true};

// No letter is underlined.
constexpr std::size_t kNoMnemonic = UTF16String::npos;

// Paths, to which these add a closed shape
ZYLUI_API void FormPolygon(
    drawbot::PathP& path, std::initializer_list<PointT<float>> const& corners);
ZYLUI_API void FormRect(drawbot::PathP& path, RectT<float> const& rect);
ZYLUI_API void FormRoundedRect(drawbot::PathP& path, RectT<float> const& rect, float radius,
    FourEdgeTupleT<bool> const& corners = kAllEdges);

// Where a rect falls on whole pixels, and how wide a unit is in those. Shapes in each other that
// keep to both have sharp edges at every scale of the interface.
struct PixelFit {
    RectT<float> rect;
    float unit;
};
ZYLUI_API PixelFit FitToPixels(drawbot::SurfaceInterface const* surface, RectT<float> const& rect);

// Plain colours. An outline lies inside its rect; a line runs through the middle of it, from left
// to right and as wide as it is high.
ZYLUI_API void FillPath(
    drawbot::Drawbot* drawbot, drawbot::PathP const& path, drawbot::ColorRGBA const& color);
ZYLUI_API void StrokePath(drawbot::Drawbot* drawbot, drawbot::PathP const& path,
    drawbot::ColorRGBA const& color, float width);
ZYLUI_API void DrawRect(
    drawbot::Drawbot* drawbot, RectT<float> const& rect, drawbot::ColorRGBA const& color);
ZYLUI_API void DrawRoundedFill(drawbot::Drawbot* drawbot, RectT<float> const& rect,
    drawbot::ColorRGBA const& color, float radius, FourEdgeTupleT<bool> const& corners);
ZYLUI_API void DrawOutline(drawbot::Drawbot* drawbot, RectT<float> const& rect,
    drawbot::ColorRGBA const& color, float radius = 0,
    FourEdgeTupleT<bool> const& corners = kAllEdges, float width = 1);
ZYLUI_API void DrawLineRect(
    drawbot::Drawbot* drawbot, RectT<float> const& rect, drawbot::ColorRGBA const& color);
ZYLUI_API void ClipToRect(RectT<float> const& rect, drawbot::Drawbot* drawbot);

// Gradients. Where gradients are switched off, one colour between the first and the last takes
// their place, chosen by the brightness of the theme.
ZYLUI_API void HandleGradient(drawbot::Drawbot* drawbot, drawbot::PathP const& path,
    PointT<float> const& start, PointT<float> const& end, drawbot::ColorRGBA const& first,
    drawbot::ColorRGBA const& second);
ZYLUI_API void HandleGradient(drawbot::Drawbot* drawbot, drawbot::PathP const& path,
    PointT<float> const& start, PointT<float> const& end, drawbot::ColorRGBA const* colors,
    float const* positions, int count);

// These have the even mix of both colours at the middle position. The angles are 0 (left to right),
// 180, 90 (from the bottom up) and -90 or 270.
ZYLUI_API void FillPathWithGradient(drawbot::Drawbot* drawbot, RectT<float> const& rect,
    drawbot::PathP const& path, drawbot::ColorRGBA const& first, drawbot::ColorRGBA const& second,
    float middle, int angle);
ZYLUI_API void DrawGradient(drawbot::Drawbot* drawbot, RectT<float> const& rect,
    drawbot::ColorRGBA const& first, drawbot::ColorRGBA const& second, float middle, int angle);
ZYLUI_API void DrawRoundedGradient(drawbot::Drawbot* drawbot, RectT<float> const& rect,
    float radius, drawbot::ColorRGBA const& first, drawbot::ColorRGBA const& second, float middle,
    int angle, FourEdgeTupleT<bool> const& corners = kAllEdges);

// One line of text in a rect. Note that the two functions take their mnemonic flags in opposite
// order. The letter at the location is underlined when mnemonics are both allowed and displayed.
ZYLUI_API void DrawString(drawbot::Drawbot* drawbot, UTF16String const& fontName,
    drawbot::ColorRGBA const& color, wchar_t const* text, RectT<float> const& rect, float fontSize,
    drawbot::TextAlignment alignment, drawbot::TextTruncation truncation, bool displayMnemonics,
    bool allowMnemonics, std::size_t mnemonicLocation, wchar_t const* fontStyle);
ZYLUI_API void DrawTextWithShadow(drawbot::Drawbot* drawbot, UTF16String const& fontName,
    drawbot::ColorRGBA const& color, drawbot::ColorRGBA const& shadowColor, wchar_t const* text,
    RectT<float> const& rect, float fontSize, float shadowOffset, drawbot::TextAlignment alignment,
    drawbot::TextTruncation truncation, bool allowMnemonics, bool displayMnemonics,
    std::size_t mnemonicLocation, wchar_t const* fontStyle);
ZYLUI_API void DrawStringWithOptionalUnderline(drawbot::Drawbot* drawbot,
    drawbot::BrushInterface const& brush, drawbot::FontInterface const& font,
    drawbot::PenInterface const& pen, wchar_t const* text, PointT<float> const& point,
    drawbot::TextAlignment alignment, drawbot::TextTruncation truncation, float width,
    bool displayMnemonics, std::size_t mnemonicLocation);

// A strip with one rounded side, twice the radius wide. It runs down from the origin, or to the
// left of it when turned.
ZYLUI_API void FillRoundedBar(drawbot::Drawbot* drawbot, PointT<float> const& origin, float radius,
    float length, bool unrotated, bool mirrored, drawbot::ColorRGBA const& color);

// A small arrow that points down or, when flipped, up; to the right or left when not vertical. Its
// transform stays on the surface: who draws on puts a ScSaveSurfaceState around the call.
ZYLUI_API void DrawArrowGlyph(bool alternateLook, bool vertical, bool flipped,
    RectT<float> const& rect, drawbot::Drawbot* drawbot,
    boost::intrusive_ptr<ui::Theme> const& theme);

} // namespace zylui::utils
