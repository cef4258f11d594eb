#pragma once

#include "zylui/Types.h"
#include "zylui/drawbot/Drawbot.h"
#include "zylui/drawbot/FontP.h"
#include "zylui/drawbot/ShapeHelpers.h"
#include "zylui/ui/UI_Node.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace zylui::controls {

// The layout of check boxes and radio buttons: a square mark with one line of text beside it.
constexpr float kMarkLabelGap = 3;

inline std::pair<RectT<float>, RectT<float>> GetMarkAndLabelRects(
    float markSize, RectT<float> rect, bool verticalAlign)
{
    if (verticalAlign)
        rect.Inset(0, (rect.Height() - markSize) / 2);
    RectT<float> mark = rect;
    RectT<float> label = rect;
    if (markSize <= rect.Width()) {
        mark.SetWidth(markSize);
        label.SetLeft(mark.Right());
    } else {
        label.SetWidth(0);
    }
    mark.SetHeight(markSize);
    label.SetLeft(label.Left() + kMarkLabelGap);
    return {mark, label};
}

// Moves both down when the letters are so much higher than the mark that they would be cut, as far
// as the control has room.
inline void MakeRoomForLabel(RectT<float>& mark, RectT<float>& label, RectT<float> const& control,
    drawbot::FontP const& font)
{
    float const missing = control.Top() + font->GetAscent() - GetFontBaseline(font, mark);
    float const room = control.Bottom() - mark.Bottom();
    float const shift = std::max(0.f, std::min(std::ceil(missing), std::floor(room)));
    mark.Offset(0, shift);
    label.Offset(0, shift);
}

// Presses count up to the end of the text, not in the free space behind it.
template <class Control>
bool IsBeforeEndOfLabel(Control const& control, UTF16String const& text, PointT<float> const& point)
{
    drawbot::SupplierInterface const* const supplier = control.UI_GetDrawSupplier();
    if (!supplier || control.GetFontSize() == 0)
        return true;
    drawbot::FontP const font(
        supplier, control.GetThemeFontName(0).c_str(), nullptr, control.GetFontSize());
    return point.x < control.GetLabelTextRect().Left() + font->MeasureStringWidth(text.c_str(), -1);
}

template <class Control>
float MeasureLabel(Control const& control, UTF16String const& text, drawbot::Drawbot* drawbot)
{
    drawbot::FontP const font(drawbot->GetSupplier(), control.GetThemeFontName(0).c_str(), nullptr,
        control.GetFontSize());
    return drawbot->GetSurface()->MeasureStringWidth(font, text.c_str(), -1);
}

// For measure(): mark and label fit, and the label's baseline lines up with others.
template <class Control>
void RaiseToMarkAndLabel(orrivan::extents_t& extents, Control const& control, float markSize,
    bool verticalAlign, UTF16String const& text, drawbot::SupplierInterface const* supplier)
{
    auto const raise = [](Long32& length, float needed) {
        length = std::max(length, zylcore::geom::RoundToInt(needed, zylcore::geom::Rounding::kUp));
    };
    raise(extents.width(), markSize);
    raise(extents.height(), markSize);
    if (text.empty() || control.GetFontSize() == 0)
        return;
    drawbot::FontP const font(
        supplier, control.GetThemeFontName(0).c_str(), nullptr, control.GetFontSize());
    raise(extents.width(), markSize + kMarkLabelGap + font->MeasureStringWidth(text.c_str(), -1));
    raise(extents.height(), font->GetAscent() + font->GetDescent());

    RectT<float> const frame(RectT<Long32>(0, 0, extents.width(), extents.height()));
    auto [mark, label] = GetMarkAndLabelRects(markSize, frame, verticalAlign);
    MakeRoomForLabel(mark, label, frame, font);
    extents.vertical_slice().guide_set = {
        zylcore::geom::RoundToInt(GetFontBaseline(font, mark))}; // the label is as high as the mark
}

} // namespace zylui::controls
