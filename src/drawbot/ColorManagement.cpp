#include "zylui/drawbot/ColorManagement.h"

#include "Surroundings.h"
#include "zylui/drawbot/DrawingErrors.h"

#include <utility>

namespace zylui::drawbot {

using zylcore::geom::PixelRounding;
using zylcore::geom::RoundToInt;

namespace {

ColorManagementCallback colorManagementCallback = nullptr;

// What a whole leaves around one of its parts, in up to four rects
void AddSurroundings(
    RectT<Long32> const& whole, RectT<Long32> const& part, std::vector<RectT<Long32>>& rects)
{
    for (RectT<Long32> const& rect : std::initializer_list<RectT<Long32>>{
             {whole.Left(), whole.Top(), whole.Width(), part.Top() - whole.Top()},
             {whole.Left(), part.Bottom(), whole.Width(), whole.Bottom() - part.Bottom()},
             {whole.Left(), part.Top(), part.Left() - whole.Left(), part.Height()},
             {part.Right(), part.Top(), whole.Right() - part.Right(), part.Height()}}) {
        if (!rect.IsEmpty())
            rects.push_back(rect);
    }
}

// In the pixels of the screen
PointT<Long32> GetScreenSize(RectT<float> const& rect, PointT<float> const& scale)
{
    return RectToWholePixels(RectT<float>(0, 0, rect.Width() * scale.x, rect.Height() * scale.y),
        PixelRounding::kOutward)
        .GetSize();
}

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

// What lies on no monitor belongs to the nearest one: windows keep their pictures when they are
// moved.
std::vector<std::pair<RectT<Long32>, void const*>> SubdivideByMonitor(RectT<Long32> const& rect)
{
    std::vector<std::pair<RectT<Long32>, void const*>> pieces;
    std::vector<RectT<Long32>> rest;
    if (!rect.IsEmpty())
        rest.push_back(rect);
    Surroundings const& surroundings = Surroundings::Get();
    for (auto const& [monitor, id] : surroundings.GetMonitors()) {
        for (RectT<Long32> const& part : std::exchange(rest, {})) {
            RectT<Long32> const piece = part.Intersection(monitor);
            if (piece.IsEmpty()) {
                rest.push_back(part);
                continue;
            }
            pieces.emplace_back(piece, id);
            AddSurroundings(part, piece, rest);
        }
    }
    for (RectT<Long32> const& part : rest)
        pieces.emplace_back(part, surroundings.GetNearestMonitor(part));
    return pieces;
}

void PaintColorManagedRect(Drawbot& drawbot, RectT<float> const& rect,
    PointT<Long32> const& screenOrigin, boost::intrusive_ptr<AbstractColor> const& color)
{
    PointT<float> const scale = drawbot.GetSurface()->GetTransformToScreenScale();
    ColorDestinationProfile profile;
    for (auto [piece, displayID] : SubdivideByMonitor({screenOrigin, GetScreenSize(rect, scale)})) {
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

    PointT<Long32> const screenSize = GetScreenSize(rect, screenScale);
    auto const getColumn = [&](Long32 x) {
        return bounds.Left() + RoundToInt(double(x) * bounds.Width() / screenSize.x);
    };
    auto const getRow = [&](Long32 y) {
        return bounds.Top() + RoundToInt(double(y) * bounds.Height() / screenSize.y);
    };
    for (auto [piece, displayID] : SubdivideByMonitor({screenOrigin, screenSize})) {
        piece.Offset(-screenOrigin);
        piece.SetEdges(getColumn(piece.Left()), getRow(piece.Top()), getColumn(piece.Right()),
            getRow(piece.Bottom()));
        if (piece.IsEmpty())
            continue;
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
