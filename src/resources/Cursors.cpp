#include "zylui/resources/Cursors.h"

#include "drawbot/Surroundings.h"
#include "zylcore/errors/Error.h"
#include "zylcore/proplist/Utils.h"
#include "zylui/drawbot/DataDeleter.h"
#include "zylui/drawbot/GdiOwners.h"
#include "zylui/drawbot/OSSupplier.h"
#include "zylui/drawbot/SurfaceP.h"
#include "zylui/resources/OS_ResourceManager.h"

#include <boost/numeric/conversion/cast.hpp>

#include <algorithm>
#include <cmath>

namespace zylui::utility {

using drawbot::ImageInterface;
using zylcore::config::ErrorLevel;
using zylcore::config::ThrowError;

namespace {

ImageInterface::Ratio_ GetScreenRatio()
{
    PointT<float> const scale = drawbot::Surroundings::Get().GetScale();
    return GetImageScaleRatioFromScreenScale(std::max(scale.x, scale.y));
}

// With straight alpha, which is what cursors are made of
HBITMAP MakeColorBitmap(int width, int height, void*& pixels)
{
    BITMAPV5HEADER header = {};
    header.bV5Size = sizeof header;
    header.bV5Width = width;
    header.bV5Height = -height; // the first row is the upper one
    header.bV5Planes = 1;
    header.bV5BitCount = 32;
    header.bV5Compression = BI_BITFIELDS;
    header.bV5RedMask = 0x00FF0000;
    header.bV5GreenMask = 0x0000FF00;
    header.bV5BlueMask = 0x000000FF;
    header.bV5AlphaMask = 0xFF000000;
    header.bV5CSType = LCS_sRGB;
    header.bV5Intent = LCS_GM_ABS_COLORIMETRIC;
    return CreateDIBSection(
        nullptr, reinterpret_cast<BITMAPINFO const*>(&header), DIB_RGB_COLORS, &pixels, nullptr, 0);
}

HBITMAP MakeWhiteMask(int width, int height)
{
    std::vector<unsigned char> const rows((width + 15) / 16 * 2 * height, 0xFF);
    return CreateBitmap(width, height, 1, 1, rows.data());
}

void DrawScaled(ImageInterface const& image, float scale, int width, int height, void* pixels)
{
    boost::intrusive_ptr<drawbot::SupplierInterface> const supplier(drawbot::NewOSSupplier());
    drawbot::SurfaceP surface;
    surface.SetImpl(
        supplier->NewBufferSurface(width, height, 4 * width, drawbot::kPixelBGRA, pixels, nullptr));
    MatrixT<float> matrix(true);
    matrix.Scale(scale, scale, 0, 0);
    surface->Transform(matrix);
    surface->DrawImage(image, {0, 0}, 1);
    surface->Flush();
}

} // namespace

void GetCursorResourceNames(int cursorID, UTF16String& pngName, UTF16String& dataName)
{
    pngName = L"CursorID-" + std::to_wstring(cursorID);
    dataName = L"CursorDataID-" + std::to_wstring(cursorID);
}

std::pair<short, short> LoadCursorHotSpot(
    UTF16String const& dataName, ResourceManager const& resources)
{
    if (!resources.HasBinary(dataName, L"xml"))
        return {};
    std::vector<char> bytes;
    resources.GetBinary(dataName, L"xml", &bytes);
    zylcore::proplist::PropList data;
    zylcore::proplist::utils::ReadPropList(UTF8String(bytes.begin(), bytes.end()), data);

    UTF8String version;
    if (!data.GetValue("ZYL_CursorData", version))
        ThrowError(ErrorLevel::kError,
            "$$$/zylui/ui/Error/InvalidCursorDataFile=Not a valid cursor data definition.", 103, 0,
            true);
    if (version != "1.0")
        ThrowError(ErrorLevel::kError,
            "$$$/zylui/ui/Error/IncompatibleCursorDataFileVersion="
            "Unable to load cursor data file. Incompatible version.",
            103, 0, true);
    PointT<Long32> hotSpot(0, 0);
    zylcore::proplist::utils::ReadPoint32("kHotSpot", data, hotSpot);
    return {boost::numeric_cast<short>(hotSpot.x), boost::numeric_cast<short>(hotSpot.y)};
}

HCURSOR GetCursorFromImage(
    boost::intrusive_ptr<ImageInterface> image, short hotSpotX, short hotSpotY)
{
    if (!image)
        return nullptr;
    // As dense as the best version there is, which need not be that of the screen.
    float const scale =
        boost::rational_cast<float>(image->FindVariant_(GetScreenRatio(), true)->GetScaleRatio());
    auto const toPixels = [=](int length) {
        return static_cast<int>(std::ceil(static_cast<float>(length) * scale));
    };
    int const width = toPixels(image->GetWidth());
    int const height = toPixels(image->GetHeight());

    void* pixels = nullptr;
    drawbot::ScOwnedGdiObject<HBITMAP> const color(MakeColorBitmap(width, height, pixels));
    drawbot::ScOwnedGdiObject<HBITMAP> const mask(MakeWhiteMask(width, height));
    if (!color.Get() || !mask.Get())
        return nullptr;
    DrawScaled(*image, scale, width, height, pixels);

    ICONINFO info = {};
    info.xHotspot = toPixels(hotSpotX == -1 ? image->GetWidth() / 2 : hotSpotX);
    info.yHotspot = toPixels(hotSpotY == -1 ? image->GetHeight() / 2 : hotSpotY);
    info.hbmMask = mask.Get();
    info.hbmColor = color.Get();
    return CreateIconIndirect(&info);
}

void DisposeCursor(HCURSOR cursor)
{
    if (cursor)
        DestroyCursor(cursor);
}

void DisplayCursor(HCURSOR cursor)
{
    if (cursor)
        SetCursor(cursor);
}

void DisplayCursorFromImage(
    boost::intrusive_ptr<ImageInterface> image, short hotSpotX, short hotSpotY)
{
    static HCURSOR shown = nullptr;
    static bool isHidden = false;

    // The old cursor goes only once another has taken its place on the screen.
    if (auto* const cursor = GetCursorFromImage(image, hotSpotX, hotSpotY)) {
        DisplayCursor(cursor);
        DisposeCursor(std::exchange(shown, cursor));
    }
    if (isHidden == !image)
        return;
    isHidden = !image;
    OS_ResourceManager::ShowPlatformCursor(!isHidden);
}

} // namespace zylui::utility
