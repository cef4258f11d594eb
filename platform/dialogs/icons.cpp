/*
 * Makes icon handles from pictures that are built into the program. One function chooses between
 * the folder and the document picture, the other takes the identifier it is given. Both rely on
 * MakeIcon, which finds the picture, decodes it and builds the icon, and both report failure when
 * it returns null.
 */
#include "zylui/platform/dialogs/icons.h"

#include "platform/gdi/dc_internal.h"
#include "platform/gdiplus/picture_files.h"
#include "zylui/platform/desktop/settings.h"

#include <algorithm>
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

HICON MakeIcon(int identifier, bool small)
{
    // Identifier and size must both match; no other size is scaled to fit.
    auto const file = std::find_if(std::begin(iconFiles), std::end(iconFiles),
        [=](auto const& f) { return f.identifier == identifier && f.size == (small ? 16 : 32); });
    if (file == std::end(iconFiles))
        return nullptr;

    auto picture =
        Gdiplus::DecodePicture({reinterpret_cast<char const*>(file->bytes), file->length});
    if (!picture)
        return nullptr;
    for (int y = 0; y < file->size; ++y) { // icons are not premultiplied
        auto* const row = platform::GetRow(picture.get(), y);
        std::transform(row, row + file->size, row, Gdiplus::Unpremultiply);
    }
    auto const colours = std::make_shared<platform::BitmapObject>(std::move(picture), WORD{32});
    ICONINFO icon = {TRUE, 0, 0, CreateBitmap(file->size, file->size, 1, 1, nullptr),
        platform::MakeHandle<HBITMAP>(colours)};
    auto* const result = CreateIconIndirect(&icon);
    // CreateIconIndirect does not take over the bitmaps, so they are deleted here even when it
    // fails.
    DeleteObject(icon.hbmMask);
    DeleteObject(icon.hbmColor);
    return result;
}

} // namespace

DWORD_PTR SHGetFileInfoW(LPCWSTR path, DWORD attributes, SHFILEINFOW* info, UINT, UINT flags)
{
    bool isFolder = (attributes & FILE_ATTRIBUTE_DIRECTORY) != 0;
    // With this flag the given attributes count and the path need not exist.
    if (!(flags & SHGFI_USEFILEATTRIBUTES)) {
        auto const found = GetFileAttributesW(path);
        if (found == INVALID_FILE_ATTRIBUTES)
            return 0;
        isFolder = (found & FILE_ATTRIBUTE_DIRECTORY) != 0;
    }
    // An icon laid down in the settings serves one call, whatever the path is, and is taken out by
    // it.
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
