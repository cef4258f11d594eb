/*
 * Holds the data of a clipboard or drag transfer and hands out copies of it through the COM
 * methods of a data object. Ready data comes in through Put or SetData and ends in Store_, while
 * PutPromise only records a function, which GetData runs when no stored entry matches. What
 * GetData returns belongs to its caller; the stored media stay owned here until they are replaced
 * or the object is destroyed. Between these steps a tymed of zero means failure.
 */
#include "zylui/ui/OS_DataObject.h"

#include "DataTransfer.h"
#include "zylcore/errors/ErrorManager.h"

#include <algorithm>
#include <cstring>

namespace zylui::datatransfer {
namespace {

// The tymed fields are masks, so one shared bit is enough: a stored TYMED_HGLOBAL (1) answers a
// request for 1 | 4, since 1 & 5 is 1. The fields lindex and ptd are not compared.
bool Matches(FORMATETC const& a, FORMATETC const& b)
{
    return a.cfFormat == b.cfFormat && a.dwAspect == b.dwAspect && (a.tymed & b.tymed);
}

// Functions that make a medium answer one without a kind when they fail.

STGMEDIUM MakeBlock(void const* bytes, std::size_t size)
{
    STGMEDIUM medium{};
    medium.hGlobal = GlobalAlloc(GMEM_MOVEABLE, size);
    if (!medium.hGlobal)
        return {};
    medium.tymed = TYMED_HGLOBAL;
    if (size)
        std::memcpy(ScLockedBlock(medium.hGlobal).GetBytes(), bytes, size);
    return medium;
}

// Takes over the handle. A null one, from a metafile call that failed, becomes TYMED_NULL, which
// is zero.
STGMEDIUM MakeMetafileMedium(HENHMETAFILE metafile)
{
    STGMEDIUM medium{};
    medium.hEnhMetaFile = metafile;
    medium.tymed = metafile ? TYMED_ENHMF : TYMED_NULL;
    return medium;
}

STGMEDIUM MakeMedium(DWORD kind, void const* bytes, std::size_t size)
{
    return kind == TYMED_ENHMF ? MakeMetafileMedium(
               SetEnhMetaFileBits(static_cast<UINT>(size), static_cast<BYTE const*>(bytes)))
                               : MakeBlock(bytes, size);
}

// Measures the stream by seeking to its end, then rewinds to read it whole, so the position of the
// source moves.
STGMEDIUM CopyStream(IStream& stream)
{
    ULARGE_INTEGER size{};
    if (FAILED(stream.Seek({}, STREAM_SEEK_END, &size))
        || FAILED(stream.Seek({}, STREAM_SEEK_SET, nullptr)))
        return {};
    // The system may round the block up, and the new stream takes its size from the block. Zeroing
    // keeps stray memory out of that tail.
    HGLOBAL const block = GlobalAlloc(GMEM_MOVEABLE | GMEM_ZEROINIT, size.QuadPart);
    if (!block)
        return {};
    STGMEDIUM medium{};
    if (FAILED(stream.Read(
            ScLockedBlock(block).GetBytes(), static_cast<ULONG>(size.QuadPart), nullptr))
        || FAILED(CreateStreamOnHGlobal(block, TRUE, &medium.pstm))) {
        // Only a successful CreateStreamOnHGlobal, called with TRUE, gives the block to the
        // stream; here it is still ours.
        GlobalFree(block);
        return {};
    }
    medium.tymed = TYMED_ISTREAM;
    return medium;
}

STGMEDIUM CopyMedium(STGMEDIUM const& medium)
{
    switch (medium.tymed) {
    case TYMED_HGLOBAL: {
        ScLockedBlock const block(medium.hGlobal);
        return MakeBlock(block.GetBytes(), block.GetSize());
    }
    case TYMED_ENHMF:
        return MakeMetafileMedium(CopyEnhMetaFileW(medium.hEnhMetaFile, nullptr));
    case TYMED_ISTREAM:
        return CopyStream(*medium.pstm);
    default:
        return {};
    }
}

} // namespace

OS_DataObject::~OS_DataObject()
{
    for (auto& entry : mEntries)
        ReleaseStgMedium(&entry.medium);
}

// On failure an earlier entry for the format stays as it was.
bool OS_DataObject::Put(unsigned int format, DWORD kind, void const* bytes, std::size_t size)
{
    auto const medium = MakeMedium(kind, bytes, size);
    if (!medium.tymed)
        return false;
    Store_(DescribeFormat(format, kind), medium);
    return true;
}

void OS_DataObject::PutPromise(
    unsigned int format, UTF16String const& type, OS_SendDataBase::PromiseFunction const& function)
{
    mPromises[format] = {type, DescribeFormat(format, GetMedium(format)), function};
}

OS_DataObject::Entry_* OS_DataObject::Find_(FORMATETC const& format)
{
    auto const found = std::find_if(mEntries.begin(), mEntries.end(),
        [&](Entry_ const& entry) { return Matches(entry.format, format); });
    return found == mEntries.end() ? nullptr : &*found;
}

// Takes ownership of the medium. The same clipboard format with another aspect, or with no kind in
// common, becomes an entry of its own.
void OS_DataObject::Store_(FORMATETC const& format, STGMEDIUM const& medium)
{
    if (auto* const entry = Find_(format)) {
        ReleaseStgMedium(&entry->medium);
        *entry = {format, medium};
    } else {
        mEntries.push_back({format, medium});
    }
}

// Runs the function on each request, as the result is not stored. An error inside it leaves kept
// false, and empty output counts as failure too.
STGMEDIUM OS_DataObject::Fulfil_(Promise_ const& promise)
{
    std::vector<unsigned char> bytes;
    bool kept = false;
    zylcore::config::ErrorManager::Get().Run(
        [&] { kept = (*promise.function)(promise.type, bytes); });
    return kept && !bytes.empty() ? MakeMedium(promise.format.tymed, bytes.data(), bytes.size())
                                  : STGMEDIUM{};
}

HRESULT OS_DataObject::GetData(FORMATETC* format, STGMEDIUM* medium)
{
    *medium = {};
    if (auto const* const entry = Find_(*format)) {
        *medium = CopyMedium(entry->medium);
    } else {
        auto const found = mPromises.find(format->cfFormat);
        if (found != mPromises.end() && Matches(found->second.format, *format))
            *medium = Fulfil_(found->second);
    }
    return medium->tymed ? S_OK : DV_E_FORMATETC;
}

HRESULT OS_DataObject::GetDataHere(FORMATETC*, STGMEDIUM*)
{
    return DV_E_FORMATETC;
}

HRESULT OS_DataObject::QueryGetData(FORMATETC* format)
{
    return format && (Find_(*format) || mPromises.count(format->cfFormat)) ? S_OK : DV_E_FORMATETC;
}

HRESULT OS_DataObject::GetCanonicalFormatEtc(FORMATETC*, FORMATETC* out)
{
    out->ptd = nullptr;
    return E_NOTIMPL;
}

// The shell keeps here what it needs to show the picture of a drag.
HRESULT OS_DataObject::SetData(FORMATETC* format, STGMEDIUM* medium, BOOL release)
{
    if (!release)
        return E_NOTIMPL;
    auto const copy = CopyMedium(*medium);
    if (!copy.tymed)
        return DV_E_FORMATETC;
    auto stored = *format;
    stored.ptd = nullptr; // stays the caller's
    // The caller may have named several kinds, but the entry holds just the one that was copied.
    stored.tymed = copy.tymed;
    Store_(stored, copy);
    // Ownership passes only on success; the early returns leave the medium with the caller.
    ReleaseStgMedium(medium);
    return S_OK;
}

HRESULT OS_DataObject::EnumFormatEtc(DWORD direction, IEnumFORMATETC** formats)
{
    if (direction != DATADIR_GET)
        return E_NOTIMPL;
    std::vector<FORMATETC> offered;
    for (auto const& entry : mEntries)
        offered.push_back(entry.format);
    // A format with both an entry and a promise is listed twice, and GetData prefers the entry.
    for (auto const& [format, promise] : mPromises)
        offered.push_back(promise.format);
    return SHCreateStdEnumFmtEtc(static_cast<UINT>(offered.size()), offered.data(), formats);
}

HRESULT OS_DataObject::DAdvise(FORMATETC*, DWORD, IAdviseSink*, DWORD*)
{
    return OLE_E_ADVISENOTSUPPORTED;
}

HRESULT OS_DataObject::EnumDAdvise(IEnumSTATDATA**)
{
    return OLE_E_ADVISENOTSUPPORTED;
}

} // namespace zylui::datatransfer
