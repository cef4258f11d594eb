#include "zylui/drawbot/ColorManagement.h"

#include "zylui/drawbot/DrawingErrors.h"
#include "zylui/ui/OS_MonitorInfo.h"

#include <stdexcept>

namespace zylui::drawbot {

using zylcore::geom::PixelRounding;

namespace {

ColorManagementCallback colorManagementCallback = nullptr;

} // namespace

void SetColorManagementCallback(ColorManagementCallback callback)
{
    colorManagementCallback = callback;
}

void AbstractVisual::Manage(
    ColorDestinationProfile const& profile, OpaqueApplicationData const& data, void* output) const
{
    if (!IsManaged() || !colorManagementCallback)
        ThrowDrawingError(kNoColorManagementCallback);
    colorManagementCallback(profile, data, output);
}

std::vector<std::pair<RectT<Long32>, void const*>> SubdivideByMonitor(RectT<Long32> const& rect)
{
    utility::OS_MonitorInfo const monitors(/*useFullMonitorArea=*/true);
    std::vector<std::pair<RectT<Long32>, void const*>> pieces;
    ULong32 const count = monitors.GetMonitorCount();
    for (ULong32 i = 0; i < count; ++i) {
        RectT<Long32> monitor;
        if (!monitors.GetMonitorRect(i, monitor))
            throw std::runtime_error("Bug in MonitorInfo");
        RectT<Long32> const piece = rect.Intersection(monitor);
        if (!piece.IsEmpty())
            pieces.emplace_back(piece, monitors.GetMonitorIDFromRect(piece));
    }
    return pieces;
}

void PaintColorManagedRect(Drawbot& drawbot, RectT<float> const& rect,
    PointT<Long32> const& screenOrigin, boost::intrusive_ptr<AbstractColor> const& color)
{
    PointT<float> const scale = drawbot.GetSurface()->GetTransformToScreenScale();
    RectT<Long32> const onScreen =
        RectToWholePixels(RectT<float>(0, 0, rect.Width() * scale.x, rect.Height() * scale.y),
            PixelRounding::kOutward);
    ColorDestinationProfile profile;
    for (auto [piece, displayID] :
        SubdivideByMonitor(RectT<Long32>(onScreen).Offset(screenOrigin))) {
        piece.Offset(-screenOrigin);
        profile.SetDisplayID(displayID);
        drawbot.GetSurface()->PaintRect(color->Convert(profile),
            {rect.Left() + piece.Left() / scale.x, rect.Top() + piece.Top() / scale.y,
                piece.Width() / scale.x, piece.Height() / scale.y});
    }
}

// Images are made in the pixels of the version that suits the screen, and drawn at their logical
// size.
void PaintColorManagedImage(Drawbot& drawbot, RectT<float> const& rect,
    PointT<Long32> const& screenOrigin, boost::intrusive_ptr<AbstractImage> const& image)
{
    PointT<float> const screenScale = drawbot.GetSurface()->GetTransformToScreenScale();
    auto const ratio =
        utility::GetImageScaleRatioFromScreenScale(std::max(screenScale.x, screenScale.y));
    auto const scale = boost::rational_cast<float>(ratio);
    RectT<Long32> const bounds =
        RectToWholePixels(RectT<float>(rect.Left() * scale, rect.Top() * scale,
                              rect.Width() * scale, rect.Height() * scale),
            PixelRounding::kOutward);

    PointT<Long32> const toScreen = screenOrigin - bounds.GetOrigin();
    for (auto [piece, displayID] : SubdivideByMonitor(RectT<Long32>(bounds).Offset(toScreen))) {
        piece.Offset(-toScreen);
        ImageDestinationProfile profile;
        profile.SetDisplayID(displayID);
        profile.SetBounds(bounds);
        profile.SetSubregion(piece);

        std::size_t const count = static_cast<std::size_t>(piece.Width()) * piece.Height();
        auto* const pixels = new unsigned char[4 * count]();
        boost::intrusive_ptr<DataDeleter> const deleter(new DataDeleter(
            pixels, [](void* data) { delete[] static_cast<unsigned char*>(data); }));
        image->Convert(profile, pixels);
        inplace_swizzle<kPixelARGB, kPixelBGRA>(pixels, count);

        BufferImageP part(drawbot.GetSupplier(), piece.Width(), piece.Height(), 4 * piece.Width(),
            kPixelBGRA, pixels, deleter);
        part->SetScaleRatio(ratio);
        PointT<float> corner(piece.GetOrigin());
        corner *= 1 / scale;
        drawbot.GetSurface()->DrawImage(part, corner, 1);
    }
}

} // namespace zylui::drawbot
