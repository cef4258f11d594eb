#include "zylui/drawbot/SupplierInterface.h"

#include "zylui/drawbot/DrawingErrors.h"

namespace zylui::drawbot {

LinearShaderInterface* SupplierInterface::NewLinearShader(PointT<float> const& start,
    PointT<float> const& end, ColorRGBA const& first, ColorRGBA const& second) const
{
    ColorRGBA const colors[] = {first, second};
    float const positions[] = {0, 1};
    return NewLinearShader(start, end, colors, positions, 2);
}

LinearShaderInterface* SupplierInterface::NewLinearShader(PointT<float> const& start,
    PointT<float> const& end, std::vector<std::pair<float, ColorRGBA>> const& stops) const
{
    if (stops.empty())
        ThrowDrawingError(kUnspecifiedError);

    std::vector<ColorRGBA> colors;
    std::vector<float> positions;
    colors.reserve(stops.size() + 2);
    positions.reserve(stops.size() + 2);
    auto const add = [&](float position, ColorRGBA const& color) {
        positions.push_back(position);
        colors.push_back(color);
    };

    if (stops.front().first != 0)
        add(0, stops.front().second);
    for (auto const& [position, color] : stops)
        add(position, color);
    if (stops.back().first != 1)
        add(1, stops.back().second);
    return NewLinearShader(
        start, end, colors.data(), positions.data(), static_cast<int>(colors.size()));
}

} // namespace zylui::drawbot
