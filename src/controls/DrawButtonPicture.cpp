#include "DrawButtonPicture.h"

#include "zylui/controls/ControlTypes.h"
#include "zylui/themes/DefaultTheme.h"

#include <cmath>

namespace zylui::controls {

using namespace drawbot;

bool TransformToPicture(SurfaceInterface* surface, PointT<float> const& leftMiddle, float height,
    PointT<float> const& scale)
{
    constexpr float kSmallestScale = 0.01f;
    if (std::abs(scale.x) <= kSmallestScale || std::abs(scale.y) <= kSmallestScale)
        return false;

    MatrixT<float> matrix(true);
    matrix.Scale(scale.x, scale.y, 0, 0);
    matrix.Translate(std::floor(leftMiddle.x), std::floor(leftMiddle.y - scale.y * height / 2));
    surface->SetInterpolationPolicy(kInterpolationLow);
    surface->Transform(matrix);
    return true;
}

void DrawButtonPicture::Draw(Flags<ULong32> state, RectT<float> const& rect,
    PointT<float> const& offset, Drawbot* drawbot, boost::intrusive_ptr<ui::Theme> theme,
    ColorChangeMap const*) const
{
    if (!mImage)
        return;
    PointT<float> leftMiddle(offset.x, offset.y + rect.GetCenter().y);
    if (mPlace == kInTheMiddle)
        leftMiddle.x += rect.GetCenter().x - mScale.x * static_cast<float>(mImage->GetWidth()) / 2;

    SurfaceInterface* const surface = drawbot->GetSurface();
    ScSaveSurfaceState const saved(surface);
    if (!TransformToPicture(surface, leftMiddle, static_cast<float>(mImage->GetHeight()), mScale))
        return;
    float const dimming = state.IsSet(kControlStateDisabled)
        ? ui::ThemeOrDefault(theme).GetColor(ui::kColorDisabledOpacity).GetAlpha()
        : 1;
    surface->DrawImage(*mImage, {0, 0}, mAlpha * dimming);
}

} // namespace zylui::controls
