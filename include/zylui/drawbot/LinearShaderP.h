#pragma once

#include "zylui/drawbot/ShaderInterface.h"
#include "zylui/drawbot/SharedPImpl.h"
#include "zylui/drawbot/SupplierInterface.h"

namespace zylui::drawbot {

// A gradient between two points, through two colours or through stops at positions from 0 to 1.
class LinearShaderP : public utility::SharedPImpl<LinearShaderInterface> {
public:
    using Stops_ = std::vector<std::pair<float, ColorRGBA>>;

    LinearShaderP() = default;
    LinearShaderP(SupplierInterface const* supplier, PointT<float> const& start,
        PointT<float> const& end, ColorRGBA const& first, ColorRGBA const& second)
    {
        Init(supplier, start, end, first, second);
    }
    LinearShaderP(SupplierInterface const* supplier, PointT<float> const& start,
        PointT<float> const& end, ColorRGBA const* colors, float const* positions, int count)
    {
        Init(supplier, start, end, colors, positions, count);
    }
    LinearShaderP(SupplierInterface const* supplier, PointT<float> const& start,
        PointT<float> const& end, Stops_ const& stops)
    {
        Init(supplier, start, end, stops);
    }

    // The arguments are those of the constructors; without a supplier nothing happens.
    template <class... Colors>
    void Init(SupplierInterface const* supplier, PointT<float> const& start,
        PointT<float> const& end, Colors const&... colors)
    {
        if (supplier)
            SetImpl(supplier->NewLinearShader(start, end, colors...));
    }
};

} // namespace zylui::drawbot
