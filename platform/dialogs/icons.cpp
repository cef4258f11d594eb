#include "platform/dialogs/icons.h"

#include "platform/desktop/settings.h"
#include "platform/gdi/gdi.h"

#include <algorithm>
#include <gdk-pixbuf/gdk-pixbuf.h>
#include <iterator>
#include <memory>
#include <utility>

namespace {

struct IconFile {
    int identifier;
    int size;
    unsigned char const* bytes;
    std::size_t length;
};

#include "icon_files.inc"

using Picture = std::unique_ptr<GdkPixbuf, decltype(&g_object_unref)>;

Picture Decode(IconFile const& file)
{
    std::unique_ptr<GdkPixbufLoader, decltype(&g_object_unref)> const loader(
        gdk_pixbuf_loader_new(), g_object_unref);
    gdk_pixbuf_loader_write(loader.get(), file.bytes, file.length, nullptr);
    gdk_pixbuf_loader_close(loader.get(), nullptr);
    return {GDK_PIXBUF(g_object_ref(gdk_pixbuf_loader_get_pixbuf(loader.get()))), g_object_unref};
}

HICON MakeIcon(int identifier, bool small)
{
    auto const file = std::find_if(std::begin(iconFiles), std::end(iconFiles),
        [=](auto const& f) { return f.identifier == identifier && f.size == (small ? 16 : 32); });
    if (file == std::end(iconFiles))
        return nullptr;

    BITMAPINFO header = {};
    header.bmiHeader.biSize = sizeof header.bmiHeader;
    header.bmiHeader.biWidth = file->size;
    header.bmiHeader.biHeight = -file->size;
    header.bmiHeader.biPlanes = 1;
    header.bmiHeader.biBitCount = 32;
    void* bits = nullptr;
    ICONINFO icon = {TRUE, 0, 0, CreateBitmap(file->size, file->size, 1, 1, nullptr),
        CreateDIBSection(nullptr, &header, DIB_RGB_COLORS, &bits, nullptr, 0)};
    auto const picture = Decode(*file);
    auto* pixel = static_cast<DWORD*>(bits);
    for (int y = 0; y < file->size; ++y) {
        auto const* rgba = gdk_pixbuf_read_pixels(picture.get())
            + static_cast<std::ptrdiff_t>(y) * gdk_pixbuf_get_rowstride(picture.get());
        for (int x = 0; x < file->size; ++x, rgba += 4)
            *pixel++ = DWORD{rgba[3]} << 24 | DWORD{rgba[0]} << 16 | DWORD{rgba[1]} << 8 | rgba[2];
    }
    auto* const result = CreateIconIndirect(&icon);
    DeleteObject(icon.hbmMask);
    DeleteObject(icon.hbmColor);
    return result;
}

} // namespace

DWORD_PTR SHGetFileInfoW(LPCWSTR path, DWORD attributes, SHFILEINFOW* info, UINT, UINT flags)
{
    bool isFolder = (attributes & FILE_ATTRIBUTE_DIRECTORY) != 0;
    if (!(flags & SHGFI_USEFILEATTRIBUTES)) {
        auto const found = GetFileAttributesW(path);
        if (found == INVALID_FILE_ATTRIBUTES)
            return 0;
        isFolder = (found & FILE_ATTRIBUTE_DIRECTORY) != 0;
    }
    info->hIcon = std::exchange(platform::GetSystemSettings().fileIcon, nullptr);
    if (!info->hIcon)
        info->hIcon =
            MakeIcon(isFolder ? SIID_FOLDER : SIID_DOCNOASSOC, (flags & SHGFI_SMALLICON) != 0);
    return info->hIcon != nullptr;
}

HRESULT SHGetStockIconInfo(SHSTOCKICONID identifier, UINT flags, SHSTOCKICONINFO* info)
{
    info->hIcon = MakeIcon(identifier, (flags & SHGSI_SMALLICON) != 0);
    return info->hIcon ? S_OK : E_INVALIDARG;
}
