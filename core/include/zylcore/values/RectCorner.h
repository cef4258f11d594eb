#pragma once

namespace zylcore::geom {

enum RectCorner {
    kTopLeft,
    kTopRight,
    kBottomRight,
    kBottomLeft,
};

} // namespace zylcore::geom
