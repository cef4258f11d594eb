#include "zylui/controls/DrawButtonPicture.h"

#include "SuppliedPicture.h"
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

namespace {

void DrawPicture(ImageInterface const& image, PointT<float> const& leftMiddle,
    PointT<float> const& scale, float alpha, Flags<ULong32> state, Drawbot* drawbot,
    boost::intrusive_ptr<ui::Theme> const& theme)
{
    SurfaceInterface* const surface = drawbot->GetSurface();
    ScSaveSurfaceState const saved(surface);
    if (!TransformToPicture(surface, leftMiddle, static_cast<float>(image.GetHeight()), scale))
        return;
    float const dimming = state.IsSet(kControlStateDisabled)
        ? ui::ThemeOrDefault(theme).GetColor(ui::kColorDisabledOpacity).GetAlpha()
        : 1;
    surface->DrawImage(image, {0, 0}, alpha * dimming);
}

} // namespace

void DrawButtonPicture::Draw(Flags<ULong32> state, RectT<float> const& rect,
    PointT<float> const& offset, Drawbot* drawbot, boost::intrusive_ptr<ui::Theme> theme,
    ColorChangeMap const*) const
{
    if (!mImage)
        return;
    PointT<float> const toLeft(mScale.x * static_cast<float>(mImage->GetWidth()) / 2, 0);
    DrawPicture(*mImage, rect.GetCenter() + offset - toLeft, mScale, mAlpha, state, drawbot, theme);
}

void DrawPTButtonPicture::Draw(Flags<ULong32> state, RectT<float> const& rect,
    PointT<float> const& offset, Drawbot* drawbot, boost::intrusive_ptr<ui::Theme> theme,
    ColorChangeMap const*) const
{
    if (mImage)
        DrawPicture(*mImage, {offset.x, offset.y + rect.GetCenter().y}, mScale, /*alpha=*/1, state,
            drawbot, theme);
}

} // namespace zylui::controls
