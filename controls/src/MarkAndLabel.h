#pragma once

#include "zylui/Types.h"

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

} // namespace zylui::controls
