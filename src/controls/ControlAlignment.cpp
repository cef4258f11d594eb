#include "zylui/controls/ControlAlignment.h"

namespace zylui::controls {

namespace {

// Where a length begins that is aligned within another. Equal lengths keep the place as it is, free
// of rounding.
template <class T> void Align(ControlAlignment alignment, T wanted, T& position, T& length)
{
    if (zylcore::geom::NearlyEqual<T>(length, wanted, T(1e-12)))
        return;
    switch (alignment) {
    case kAlignStart:
        break;
    case kAlignCenter:
        position += (length - wanted) / 2;
        break;
    case kAlignEnd:
        position += length - wanted;
        break;
    default:
        return;
    }
    length = wanted;
}

template <class T>
RectT<T> AlignRect(ControlAlignment alignment, RectT<T> const& bounds, T width, T height)
{
    PointT<T> origin = bounds.GetOrigin();
    PointT<T> size = bounds.GetSize();
    Align(alignment, width, origin.x, size.x);
    Align(alignment, height, origin.y, size.y);
    return {origin, size};
}

} // namespace

RectT<float> AlignRectInBounds(
    ControlAlignment alignment, RectT<float> const& bounds, float width, float height)
{
    return AlignRect(alignment, bounds, width, height);
}

RectT<double> AlignRectInBounds(
    ControlAlignment alignment, RectT<double> const& bounds, double width, double height)
{
    return AlignRect(alignment, bounds, width, height);
}

drawbot::TextAlignment UI_GetDrawbotTextAlignment(
    ControlAlignment alignment, RectT<float> const& rect, PointT<float>* anchor)
{
    switch (alignment) {
    case kAlignCenter:
        *anchor = rect.GetCenter();
        return drawbot::kTextCenter;
    case kAlignEnd:
        *anchor = rect.GetBottomRight();
        return drawbot::kTextRight;
    default:
        *anchor = rect.GetOrigin();
        return drawbot::kTextLeft;
    }
}

} // namespace zylui::controls
