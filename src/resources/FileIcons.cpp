#include "zylui/resources/FileIcons.h"

#include "zylui/drawbot/GdiOwners.h"
#include "zylui/utility/ScSelectObject.h"

#include <algorithm>
#include <cstdlib>

namespace zylui::utility {

using drawbot::BufferImageP;
using drawbot::SupplierInterface;

namespace {

using ScOwnedIcon = drawbot::ScOwnedHandle<HICON, DestroyIcon>;
using ScOwnedBitmap = drawbot::ScOwnedGdiObject<HBITMAP>;

constexpr DWORD kOpaque = 0xFF000000;

bool IsNearerToSmall(int width, int height)
{
    return std::abs(width - 16) + std::abs(height - 16)
        < std::abs(width - 32) + std::abs(height - 32);
}

BITMAPINFO MakeHeader(int width, int height)
{
    BITMAPINFO info = {};
    info.bmiHeader.biSize = sizeof info.bmiHeader;
    info.bmiHeader.biWidth = width;
    info.bmiHeader.biHeight = -height; // the first row is the upper one
    info.bmiHeader.biPlanes = 1;
    info.bmiHeader.biBitCount = 32;
    return info;
}

// Old icons have no alpha: what their mask leaves out is transparent, the rest opaque.
bool ApplyMask(HDC dc, HICON icon, int width, int height, DWORD* pixels)
{
    ICONINFO parts = {};
    if (!GetIconInfo(icon, &parts))
        return false;
    ScOwnedBitmap const mask(parts.hbmMask);
    ScOwnedBitmap const color(parts.hbmColor);
    BITMAP size = {};
    if (!GetObjectW(mask.Get(), sizeof size, &size))
        return false;
    std::vector<DWORD> masked(static_cast<std::size_t>(size.bmWidth) * size.bmHeight);
    BITMAPINFO info = MakeHeader(size.bmWidth, size.bmHeight);
    if (GetDIBits(dc, mask.Get(), 0, size.bmHeight, masked.data(), &info, DIB_RGB_COLORS)
        < size.bmHeight)
        return false;
    for (int y = 0; y < height; ++y) {
        auto const* const row = &masked[size.bmWidth * (y * size.bmHeight / height)];
        for (int x = 0; x < width; ++x, ++pixels) {
            bool const isOut = (row[x * size.bmWidth / width] & ~kOpaque) != 0;
            *pixels = isOut ? 0 : *pixels | kOpaque;
        }
    }
    return true;
}

bool DrawIcon(HDC dc, HBITMAP bitmap, HICON icon, int width, int height, DWORD* pixels)
{
    constexpr UINT kPictureAndMask = 3;
    ScSelectObject const selected(dc, bitmap);
    if (!selected.HasSelected()
        || !DrawIconEx(dc, 0, 0, icon, width, height, 0, nullptr, kPictureAndMask))
        return false;
    bool const hasAlpha = std::any_of(
        pixels, pixels + width * height, [](DWORD pixel) { return (pixel & kOpaque) != 0; });
    return hasAlpha || ApplyMask(dc, icon, width, height, pixels);
}

BufferImageP MakeImage(SupplierInterface const* supplier, HICON icon, int width, int height)
{
    drawbot::ScOwnedHDC const dc(CreateCompatibleDC(nullptr));
    if (!dc.Get())
        return {};
    BITMAPINFO const info = MakeHeader(width, height);
    void* pixels = nullptr;
    auto* const bitmap = CreateDIBSection(dc.Get(), &info, DIB_RGB_COLORS, &pixels, nullptr, 0);
    boost::intrusive_ptr<drawbot::DataDeleter> const keeper(new drawbot::DataDeleter(
        bitmap, [](void* object) { DeleteObject(static_cast<HBITMAP>(object)); }));
    if (!bitmap || !DrawIcon(dc.Get(), bitmap, icon, width, height, static_cast<DWORD*>(pixels)))
        return {};
    return {supplier, width, height, 4 * width, drawbot::kPixelBGRAPremultiplied, pixels, keeper};
}

BufferImageP GetPathIcon(SupplierInterface const* supplier, UTF16String const& path,
    DWORD attributes, int width, int height)
{
    if (!supplier || width <= 0 || height <= 0)
        return {};
    UINT const flags =
        SHGFI_ICON | (IsNearerToSmall(width, height) ? SHGFI_SMALLICON : SHGFI_SHELLICONSIZE);
    SHFILEINFOW info = {};
    if (!SHGetFileInfoW(path.c_str(), 0, &info, sizeof info, flags)
        && !SHGetFileInfoW(
            path.c_str(), attributes, &info, sizeof info, flags | SHGFI_USEFILEATTRIBUTES))
        return {};
    ScOwnedIcon const icon(info.hIcon);
    return icon.Get() ? MakeImage(supplier, icon.Get(), width, height) : BufferImageP();
}

BufferImageP GetStockIcon(
    SupplierInterface const* supplier, SHSTOCKICONID identifier, int width, int height)
{
    if (!supplier || width <= 0 || height <= 0)
        return {};
    // Systems before version 6 lack the function.
    static decltype(&SHGetStockIconInfo) getInfo = nullptr;
    if (!getInfo)
        getInfo = reinterpret_cast<decltype(getInfo)>(reinterpret_cast<void*>(
            GetProcAddress(GetModuleHandleW(L"shell32.dll"), "SHGetStockIconInfo")));
    SHSTOCKICONINFO info = {};
    info.cbSize = sizeof info;
    UINT const flags =
        SHGSI_ICON | (IsNearerToSmall(width, height) ? SHGSI_SMALLICON : SHGSI_SHELLICONSIZE);
    if (!getInfo || getInfo(identifier, flags, &info) != S_OK)
        return {};
    ScOwnedIcon const icon(info.hIcon);
    return MakeImage(supplier, icon.Get(), width, height);
}

} // namespace

BufferImageP GetFilesystemIcon(SupplierInterface const* supplier,
    zylcore::filesupport::File const& file, int width, int height)
{
    return GetPathIcon(supplier, file.FullPath(), FILE_ATTRIBUTE_NORMAL, width, height);
}

BufferImageP GetFilesystemIcon(
    SupplierInterface const* supplier, zylcore::filesupport::Dir const& dir, int width, int height)
{
    return GetPathIcon(supplier, dir.FullPath(), FILE_ATTRIBUTE_DIRECTORY, width, height);
}

BufferImageP GetGenericFileIcon(SupplierInterface const* supplier, int width, int height)
{
    return GetStockIcon(supplier, SIID_DOCNOASSOC, width, height);
}

BufferImageP GetGenericFolderIcon(SupplierInterface const* supplier, int width, int height)
{
    return GetStockIcon(supplier, SIID_FOLDER, width, height);
}

BufferImageP GetGenericDriveIcon(
    SupplierInterface const* supplier, DriveIconType type, int width, int height)
{
    static constexpr SHSTOCKICONID identifiers[] = {SIID_DRIVEFIXED, SIID_DRIVE35, SIID_DRIVECD,
        SIID_DRIVEREMOVE, SIID_DRIVENET, SIID_DRIVERAM};
    bool const isKnown = type >= kFixedDrive && type <= kMemoryDrive;
    return GetStockIcon(supplier, isKnown ? identifiers[type] : SIID_DRIVEFIXED, width, height);
}

} // namespace zylui::utility
