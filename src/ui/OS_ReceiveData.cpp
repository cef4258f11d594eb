/*
 * Reads data from the clipboard or a drag as bytes, text or files. Without a given data object,
 * the clipboard's is fetched when first needed and then kept. Type names are looked up as format
 * numbers, ReceivedMedium fetches the data of one format and gives it back, and the readers stay
 * within the size of the block, because another program may have filled it.
 */
#include "zylui/ui/OS_ReceiveData.h"

#include "DataTransfer.h"
#include "zylcore/files/File.h"
#include "zylcore/text/Convert.h"

#include <algorithm>

namespace zylui::datatransfer {
namespace {

// What a data object hands out for one format, given back at the end.
class ReceivedMedium {
public:
    ReceivedMedium(IDataObject* data, unsigned int format, DWORD kind)
    {
        auto wanted = DescribeFormat(format, kind);
        // After a failure the medium is emptied, so that the destructor has nothing to release.
        if (!data || data->GetData(&wanted, &mMedium) != S_OK)
            mMedium = {};
        // A source may answer with another kind of medium than was asked for. The handles share a
        // union, so testing hGlobal covers a metafile handle too.
        mUsable = mMedium.tymed == kind && mMedium.hGlobal;
    }
    ~ReceivedMedium() { ReleaseStgMedium(&mMedium); }
    // A copy would release the same medium twice.
    ReceivedMedium(ReceivedMedium const&) = delete;
    ReceivedMedium& operator=(ReceivedMedium const&) = delete;

    explicit operator bool() const { return mUsable; }
    STGMEDIUM const* operator->() const { return &mMedium; }

private:
    STGMEDIUM mMedium{};
    bool mUsable;
};

std::vector<unsigned int> ListFormats(IDataObject& data)
{
    IEnumFORMATETC* made = nullptr;
    if (data.EnumFormatEtc(DATADIR_GET, &made) != S_OK || !made)
        return {};
    OwnedInterface<IEnumFORMATETC> const enumerator(made);
    std::vector<unsigned int> formats;
    for (FORMATETC format; enumerator->Next(1, &format, nullptr) == S_OK;) {
        formats.push_back(format.cfFormat);
        // Next leaves the device description to the caller to free; null is allowed here.
        CoTaskMemFree(format.ptd);
    }
    return formats;
}

bool Offers(IDataObject& data, unsigned int format)
{
    // With all bits set, any kind of medium will do.
    auto wanted = DescribeFormat(format, ~0u);
    if (data.QueryGetData(&wanted) == S_OK)
        return true;
    // A source may turn down the query and still list the format, so the list is the second try.
    auto const formats = ListFormats(data);
    return std::find(formats.begin(), formats.end(), format) != formats.end();
}

template <class Character, class Convert>
std::vector<UTF16String> SplitPaths(
    Character const* path, Character const* end, Convert const& convert)
{
    std::vector<UTF16String> paths;
    // Stops at an empty path or at the end of the block, whichever comes first. The characters a,
    // 0, b, 0, 0 give "a" and "b", and so do a, 0, b with nothing after them.
    while (path != end && *path) {
        auto const* const last = std::find(path, end, Character());
        paths.push_back(convert({path, last}));
        path = last == end ? end : last + 1;
    }
    return paths;
}

// As far as they lie within the block. Read here, since the system's own function starts again at
// the first path for each one.
std::vector<UTF16String> ReadPaths(HGLOBAL memory)
{
    ScLockedBlock const block(memory);
    auto const size = block.GetSize();
    auto const* const header = reinterpret_cast<DROPFILES const*>(block.GetBytes());
    // The size is tested first, since a shorter block has no complete header to read. pFiles
    // counts bytes from the start of the block, so it must lie behind the header and not beyond
    // the end.
    if (size < sizeof *header || header->pFiles < sizeof *header || header->pFiles > size)
        return {};
    auto const* const first = block.GetBytes() + header->pFiles;
    if (!header->fWide) // from older programs
        return SplitPaths(reinterpret_cast<char const*>(first),
            reinterpret_cast<char const*>(block.GetBytes() + size), zylcore::utility::UTF8to16);
    // An odd offset would make the 16-bit reads below misaligned.
    if (header->pFiles % sizeof(char16_t))
        return {};
    // The header takes 20 bytes, so a block of 60 with its paths at 20 holds (60 - 20) / 2 = 20
    // units.
    auto const* const wide = reinterpret_cast<char16_t const*>(first);
    return SplitPaths(
        wide, wide + (size - header->pFiles) / sizeof(char16_t), zylcore::utility::FromUTF16Units);
}

bool IsFolder(UTF16String const& path)
{
    auto const attributes = GetFileAttributesW(path.c_str());
    // The failure value has all bits set, the folder bit among them, so it must be ruled out
    // first.
    return attributes != INVALID_FILE_ATTRIBUTES && attributes & FILE_ATTRIBUTE_DIRECTORY;
}

} // namespace

OS_ReceiveData::OS_ReceiveData()
    : mFromClipboard(true)
{
}

// mDataObject is used for access in either case; mOwnedObject is set only if the reference is to
// be released here.
OS_ReceiveData::OS_ReceiveData(IDataObject* dataObject, bool owns)
    : mDataObject(dataObject)
    , mOwnedObject(owns ? dataObject : nullptr)
{
}

OS_ReceiveData::~OS_ReceiveData() = default;

bool OS_ReceiveData::IsDraggedHere_() const
{
    // Without a data object the answer is false, even if draggedHere is null as well.
    return mDataObject && mDataObject == draggedHere;
}

IDataObject* OS_ReceiveData::GetDataObject_()
{
    // OleGetClipboard hands over a reference, which mOwnedObject then releases. Once it has
    // succeeded, later calls use the same object, even if the clipboard changes.
    if (mFromClipboard && !mDataObject && OleGetClipboard(&mDataObject) == S_OK)
        mOwnedObject.reset(mDataObject);
    return mDataObject;
}

bool OS_ReceiveData::DataAvailable(UTF16String const& type)
{
    auto* const data = GetDataObject_();
    auto const format = LookupDataType(type);
    if (!data || !format)
        return false;
    // For the clipboard the system knows the formats itself; a dragged object has to be asked.
    return mFromClipboard ? IsClipboardFormatAvailable(format) : Offers(*data, format);
}

void OS_ReceiveData::GetAvailablePlatformDataTypes(std::vector<UTF16String>& types)
{
    types.clear();
    auto* const data = GetDataObject_();
    if (!data)
        return;
    for (auto const format : ListFormats(*data)) {
        UTF16String name;
        // Formats for which no name is found are left out.
        if (LookupDataTypeName(format, name))
            types.push_back(name);
    }
}

bool OS_ReceiveData::GetAsBytes(UTF16String const& type, std::vector<unsigned char>& bytes)
{
    if (!DataAvailable(type))
        return false;
    auto const format = LookupDataType(type);
    ReceivedMedium const medium(GetDataObject_(), format, GetMedium(format));
    if (!medium)
        return false;
    // A metafile comes as a handle, not as a memory block. The first call, without a buffer,
    // returns the size, and the second copies the bits.
    if (medium->tymed == TYMED_ENHMF) {
        bytes.resize(GetEnhMetaFileBits(medium->hEnhMetaFile, 0, nullptr));
        return !bytes.empty()
            && GetEnhMetaFileBits(
                medium->hEnhMetaFile, static_cast<UINT>(bytes.size()), bytes.data());
    }
    ScLockedBlock const block(medium->hGlobal);
    bytes.assign(block.GetBytes(), block.GetBytes() + block.GetSize());
    return true;
}

bool OS_ReceiveData::GetAsString(UTF16String const& type, UTF16String& text)
{
    auto const format = LookupDataType(type);
    return format && GetTextOfFormat_(format, text);
}

// Other programs may leave out the final 0.
bool OS_ReceiveData::GetTextOfFormat_(unsigned int format, UTF16String& text)
{
    ReceivedMedium const medium(GetDataObject_(), format, TYMED_HGLOBAL);
    if (!medium)
        return false;
    ScLockedBlock const block(medium->hGlobal);
    auto const* const first = reinterpret_cast<char16_t const*>(block.GetBytes());
    // The division drops an odd last byte: 7 bytes give 3 units. If no 0 is found, the text runs
    // to this end.
    auto const* const end = first + block.GetSize() / sizeof(char16_t);
    text = zylcore::utility::FromUTF16Units({first, std::find(first, end, u'\0')});
    return true;
}

// Adds to both lists without clearing them. Once the medium has been read the result is true, even
// if it held no valid paths.
bool OS_ReceiveData::GetAsFiles(
    std::list<zylcore::filesupport::File>& files, std::list<zylcore::filesupport::Dir>& folders)
{
    ReceivedMedium const medium(GetDataObject_(), CF_HDROP, TYMED_HGLOBAL);
    if (!medium)
        return false;
    for (auto const& path : ReadPaths(medium->hGlobal)) {
        if (IsFolder(path)) {
            folders.emplace_back(path);
        } else {
            zylcore::filesupport::File file(path);
            ResolveIfAliasFileOnly(file);
            files.push_back(file);
        }
    }
    return true;
}

} // namespace zylui::datatransfer
