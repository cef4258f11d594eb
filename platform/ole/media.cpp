// Storage media and the objects that hold data between two programs.

#include "platform/base/text.h"
#include "platform/gdiplus/picture_files.h"
#include "platform/ole/objects_internal.h"
#include "zylui/platform/gdi/gdi.h"
#include "zylui/platform/kernel/kernel.h"

#include <algorithm>
#include <cstring>

namespace platform {
namespace {

// Equal where receivers look: the number, the aspect and one common medium.
bool Matches(FORMATETC const& a, FORMATETC const& b)
{
    return a.cfFormat == b.cfFormat && a.dwAspect == b.dwAspect && (a.tymed & b.tymed);
}

class Formats : public Counted<IEnumFORMATETC, IID_IEnumFORMATETC> {
public:
    explicit Formats(std::vector<FORMATETC> formats, std::size_t place = 0)
        : mFormats(std::move(formats))
        , mPlace(place)
    {
    }

    HRESULT Next(ULONG count, FORMATETC* formats, ULONG* fetched) override
    {
        auto const found = std::min<std::size_t>(count, mFormats.size() - mPlace);
        std::copy_n(mFormats.begin() + static_cast<std::ptrdiff_t>(mPlace), found, formats);
        mPlace += found;
        if (fetched)
            *fetched = static_cast<ULONG>(found);
        return found == count ? S_OK : S_FALSE;
    }
    HRESULT Skip(ULONG count) override
    {
        auto const left = mFormats.size() - mPlace;
        mPlace += std::min<std::size_t>(count, left);
        return count <= left ? S_OK : S_FALSE;
    }
    HRESULT Reset() override
    {
        mPlace = 0;
        return S_OK;
    }
    HRESULT Clone(IEnumFORMATETC** copy) override
    {
        *copy = new Formats(mFormats, mPlace);
        return S_OK;
    }

private:
    std::vector<FORMATETC> mFormats;
    std::size_t mPlace;
};

// Reads and writes a memory block in place; its size stays.
class BlockStream : public Counted<IStream, IID_IStream> {
public:
    BlockStream(HGLOBAL block, bool owned)
        : mBlock(block)
        , mOwned(owned)
    {
    }
    ~BlockStream() override
    {
        if (mOwned)
            GlobalFree(mBlock);
    }

    HRESULT Read(void* buffer, ULONG count, ULONG* read) override
    {
        auto const size = std::min<SIZE_T>(count, GetRest());
        if (size)
            std::memcpy(buffer, GetBytes() + mPlace, size);
        mPlace += size;
        if (read)
            *read = static_cast<ULONG>(size);
        return size == count ? S_OK : S_FALSE;
    }
    HRESULT Write(void const* buffer, ULONG count, ULONG* written) override
    {
        auto const size = std::min<SIZE_T>(count, GetRest());
        if (size)
            std::memcpy(GetBytes() + mPlace, buffer, size);
        mPlace += size;
        if (written)
            *written = static_cast<ULONG>(size);
        return size == count ? S_OK : STG_E_MEDIUMFULL;
    }
    HRESULT Seek(LARGE_INTEGER offset, DWORD origin, ULARGE_INTEGER* position) override
    {
        auto const start = origin == STREAM_SEEK_SET ? 0
            : origin == STREAM_SEEK_CUR              ? mPlace
                                                     : GlobalSize(mBlock);
        auto const place = static_cast<LONGLONG>(start) + offset.QuadPart;
        if (place < 0)
            return E_INVALIDARG;
        mPlace = static_cast<SIZE_T>(place);
        if (position)
            position->QuadPart = mPlace;
        return S_OK;
    }
    HRESULT Stat(STATSTG* stat, DWORD) override
    {
        *stat = {};
        stat->cbSize.QuadPart = GlobalSize(mBlock);
        return S_OK;
    }
    HRESULT Commit(DWORD) override { return S_OK; }
    HRESULT SetSize(ULARGE_INTEGER) override { return E_NOTIMPL; }
    HRESULT CopyTo(IStream*, ULARGE_INTEGER, ULARGE_INTEGER*, ULARGE_INTEGER*) override
    {
        return E_NOTIMPL;
    }
    HRESULT Revert() override { return E_NOTIMPL; }
    HRESULT LockRegion(ULARGE_INTEGER, ULARGE_INTEGER, DWORD) override { return E_NOTIMPL; }
    HRESULT UnlockRegion(ULARGE_INTEGER, ULARGE_INTEGER, DWORD) override { return E_NOTIMPL; }
    HRESULT Clone(IStream**) override { return E_NOTIMPL; }

private:
    BYTE* GetBytes() const { return static_cast<BYTE*>(GlobalLock(mBlock)); }
    SIZE_T GetRest() const
    {
        auto const size = GlobalSize(mBlock);
        return size - std::min(size, mPlace);
    }

    HGLOBAL mBlock;
    bool mOwned;
    SIZE_T mPlace = 0;
};

} // namespace

FORMATETC MakeFormat(UINT format, DWORD tymed)
{
    return {static_cast<WORD>(format), nullptr, DVASPECT_CONTENT, -1, tymed};
}

bool HasData(IDataObject& data, UINT format)
{
    auto wanted = MakeFormat(format, TYMED_HGLOBAL);
    return data.QueryGetData(&wanted) == S_OK;
}

HGLOBAL MakeBlock(void const* bytes, std::size_t size)
{
    auto* const block = GlobalAlloc(GMEM_MOVEABLE, size);
    if (auto* const target = GlobalLock(block))
        std::memcpy(target, bytes, size);
    return block;
}

std::string ReadBlock(HGLOBAL block)
{
    return {static_cast<char const*>(GlobalLock(block)), GlobalSize(block)};
}

HGLOBAL MakeTextBlock(std::wstring const& text)
{
    auto const units = ToUtf16(text);
    return MakeBlock(units.c_str(), (units.size() + 1) * sizeof(char16_t));
}

std::wstring ReadTextBlock(HGLOBAL block)
{
    std::u16string_view const units(
        static_cast<char16_t const*>(GlobalLock(block)), GlobalSize(block) / sizeof(char16_t));
    return FromUtf16(units.substr(0, units.find(u'\0')));
}

HGLOBAL MakeFileBlock(std::wstring const& paths)
{
    constexpr DROPFILES kHeader = {sizeof(DROPFILES), {0, 0}, FALSE, TRUE};
    auto const units = ToUtf16(paths);
    std::vector<BYTE> block(sizeof kHeader + (units.size() + 1) * sizeof(char16_t));
    std::memcpy(block.data(), &kHeader, sizeof kHeader);
    std::memcpy(block.data() + sizeof kHeader, units.data(), units.size() * sizeof(char16_t));
    return MakeBlock(block.data(), block.size());
}

// An empty path ends them.
std::wstring ReadFileBlock(HGLOBAL block)
{
    auto const* const bytes = static_cast<char const*>(GlobalLock(block));
    auto const size = GlobalSize(block);
    DROPFILES header;
    if (size < sizeof header)
        return {};
    std::memcpy(&header, bytes, sizeof header);
    if (!header.fWide || header.pFiles > size)
        return {};
    std::u16string units((size - header.pFiles) / sizeof(char16_t), u'\0');
    std::memcpy(units.data(), bytes + header.pFiles, units.size() * sizeof(char16_t));
    auto const end = units.find(std::u16string_view(u"\0\0", 2));
    return FromUtf16(units.substr(0, end == std::u16string::npos ? end : end + 1));
}

// Its rows begin with the last one. What can be seen through lies on white, since the format has no
// alpha that others would look at.
HGLOBAL MakePictureBlock(std::string_view file)
{
    auto const picture = Gdiplus::DecodePicture(file);
    if (!picture || cairo_surface_status(picture.get()) != CAIRO_STATUS_SUCCESS)
        return nullptr;
    BITMAPINFOHEADER header = {};
    header.biSize = sizeof header;
    header.biWidth = cairo_image_surface_get_width(picture.get());
    header.biHeight = cairo_image_surface_get_height(picture.get());
    header.biPlanes = 1;
    header.biBitCount = 32;
    int const row = header.biWidth * 4;
    auto const lastRow = sizeof header + std::size_t(header.biHeight - 1) * std::size_t(row);
    auto* const block = GlobalAlloc(GMEM_MOVEABLE, lastRow + std::size_t(row));
    auto* const bytes = static_cast<BYTE*>(GlobalLock(block));
    if (!bytes)
        return nullptr;
    std::memcpy(bytes, &header, sizeof header);
    Gdiplus::SurfacePtr const copy(cairo_image_surface_create_for_data(
        bytes + lastRow, CAIRO_FORMAT_ARGB32, header.biWidth, header.biHeight, -row));
    Gdiplus::ContextPtr const context(cairo_create(copy.get()));
    cairo_set_source_rgb(context.get(), 1, 1, 1);
    cairo_paint(context.get());
    cairo_set_source_surface(context.get(), picture.get(), 0, 0);
    cairo_paint(context.get());
    return block;
}

// Before it stand the size of the file and the place of the pixels, which is behind the colours or,
// for some, the three masks of the channels.
std::string ReadPictureBlock(HGLOBAL block)
{
    auto const picture = ReadBlock(block);
    BITMAPINFOHEADER header;
    if (picture.size() < sizeof header)
        return {};
    std::memcpy(&header, picture.data(), sizeof header);
    bool const hasMasks = header.biCompression == BI_BITFIELDS && header.biSize == sizeof header;
    DWORD const allColors = header.biBitCount <= 8 ? 1u << header.biBitCount : 0;
    DWORD const colors = (hasMasks ? 3 : 0) + (header.biClrUsed ? header.biClrUsed : allColors);
    constexpr DWORD kFileHeader = 14;
    DWORD const numbers[] = {kFileHeader + static_cast<DWORD>(picture.size()), 0,
        kFileHeader + header.biSize + colors * DWORD{sizeof(RGBQUAD)}};
    return "BM" + std::string(reinterpret_cast<char const*>(numbers), sizeof numbers) + picture;
}

DataStore::~DataStore()
{
    for (auto& medium : mMedia)
        ReleaseStgMedium(&medium);
}

void DataStore::Add(FORMATETC const& format, STGMEDIUM const& medium)
{
    mFormats.push_back(format);
    mFormats.back().tymed = medium.tymed;
    mMedia.push_back(medium);
}

STGMEDIUM const* DataStore::Find(FORMATETC const& wanted) const
{
    auto const found = std::find_if(mFormats.begin(), mFormats.end(),
        [&](FORMATETC const& format) { return Matches(format, wanted); });
    return found == mFormats.end() ? nullptr
                                   : &mMedia[static_cast<std::size_t>(found - mFormats.begin())];
}

HRESULT DataStore::GetData(FORMATETC* format, STGMEDIUM* medium)
{
    auto const* const found = Find(*format);
    if (!found)
        return DV_E_FORMATETC;
    auto* const copy = OleDuplicateData(found->hGlobal, format->cfFormat, 0);
    *medium = {found->tymed, {copy}, nullptr};
    return copy ? S_OK : E_OUTOFMEMORY;
}

HRESULT DataStore::QueryGetData(FORMATETC* format)
{
    return Find(*format) ? S_OK : DV_E_FORMATETC;
}

HRESULT DataStore::EnumFormatEtc(DWORD direction, IEnumFORMATETC** formats)
{
    if (direction != DATADIR_GET)
        return E_NOTIMPL;
    *formats = new Formats(mFormats);
    return S_OK;
}

} // namespace platform

using namespace platform;

void ReleaseStgMedium(STGMEDIUM* medium)
{
    if (medium->pUnkForRelease)
        medium->pUnkForRelease->Release();
    else if (medium->tymed == TYMED_HGLOBAL)
        GlobalFree(medium->hGlobal);
    else if (medium->tymed == TYMED_ENHMF)
        DeleteEnhMetaFile(medium->hEnhMetaFile);
    else if (medium->tymed == TYMED_ISTREAM)
        medium->pstm->Release();
    *medium = {};
}

HANDLE OleDuplicateData(HANDLE source, WORD format, UINT)
{
    if (format == CF_ENHMETAFILE)
        return CopyEnhMetaFileW(static_cast<HENHMETAFILE>(source), nullptr);
    return MakeBlock(GlobalLock(source), GlobalSize(source));
}

HRESULT CreateStreamOnHGlobal(HGLOBAL memory, BOOL freeWithStream, IStream** stream)
{
    *stream = new BlockStream(memory, freeWithStream);
    return S_OK;
}

HRESULT SHCreateStdEnumFmtEtc(UINT count, FORMATETC const* formats, IEnumFORMATETC** enumerator)
{
    *enumerator = new Formats({formats, formats + count});
    return S_OK;
}
