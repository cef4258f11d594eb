/*
 * Collects data in one OLE data object and hands it to a drag or to the clipboard. The Put methods
 * look up a clipboard format for the type and store bytes, text, file lists or promises under it,
 * so they have to come before DoDragAndDrop or PutOnClipboard. SetDragImage just remembers a
 * picture, which DoDragAndDrop attaches right before it enters the blocking OLE drag loop. While
 * that loop runs, draggedHere points to the object on its way.
 */
#include "zylui/ui/OS_SendData.h"

#include "DataTransfer.h"
#include "zylcore/files/File.h"
#include "zylcore/objects/ScAtEnd.h"
#include "zylcore/text/Convert.h"
#include "zylui/drawbot/DrawingErrors.h"
#include "zylui/drawbot/GdiOwners.h"
#include "zylui/drawbot/OSImageInterface.h"
#include "zylui/ui/KeyState.h"
#include "zylui/ui/OS_DataObject.h"
#include "zylui/ui/OS_DropSource.h"

namespace zylui::datatransfer {
namespace {

bool PutUnits(OS_DataObject& data, unsigned int format, UTF16String const& text)
{
    auto const units = zylcore::utility::ToUTF16Units(text);
    // The size includes the closing zero: "ab" is stored as 3 units, 6 bytes, and empty text as a
    // single zero.
    return data.Put(
        format, TYMED_HGLOBAL, units.c_str(), (units.size() + 1) * sizeof units.front());
}

// Shows the image under the pointer as long as the bitmap lives.
HBITMAP AttachImage(IDragSourceHelper& manager, drawbot::ImageP& image, PointT<float> const& offset,
    IDataObject& data)
{
    auto const* const picture =
        drawbot::CheckedDowncast<drawbot::OSImageInterface>(image.GetMutableImpl());
    HBITMAP bitmap = nullptr;
    picture->GetBitmap()->GetHBITMAP(Gdiplus::Color(0, 0, 0, 0), &bitmap);
    // The shell wants the pointer's place inside the picture, hence the signs: an offset of (-10,
    // -5) puts the pointer 10 pixels right of and 5 below its upper left corner.
    SHDRAGIMAGE description{{picture->GetWidth(), picture->GetHeight()},
        {-static_cast<LONG>(offset.x), -static_cast<LONG>(offset.y)}, bitmap, 0};
    manager.InitializeFromBitmap(&description, &data);
    return bitmap;
}

} // namespace

// Object of the innermost drag that DoDragAndDrop has running, null outside of one. It owns
// nothing.
IDataObject const* draggedHere = nullptr;

OS_SendData::OS_SendData()
    : mDataObject(new OS_DataObject)
{
}

// The event itself is not used. An object from the other constructor has no image manager, so it
// drags without a picture.
OS_SendData::OS_SendData(ui::OS_Event const&)
    : mDataObject(new OS_DataObject)
    , mDragImageManager(MakeDragImageManager<IDragSourceHelper>(IID_IDragSourceHelper))
{
}

OS_SendData::~OS_SendData() = default;

bool OS_SendData::PutAsBytes(UTF16String const& type, unsigned char const* bytes, ULong32 size)
{
    auto const format = LookupDataType(type);
    return format && mDataObject->Put(format, GetMedium(format), bytes, size);
}

bool OS_SendData::PutAsString(UTF16String const& type, UTF16String const& text)
{
    auto const format = LookupDataType(type);
    return format && PutUnits(*mDataObject, format, text);
}

bool OS_SendData::PutText(UTF16String const& text)
{
    return PutUnits(*mDataObject, CF_UNICODETEXT, text);
}

bool OS_SendData::PutAsPromise(UTF16String const& type, PromiseFunction function)
{
    auto const format = LookupDataType(type);
    if (format)
        mDataObject->PutPromise(format, type, function);
    // Says that the type has a format, not that the promise can be kept.
    return format != 0;
}

bool OS_SendData::PutFiles(std::list<zylcore::filesupport::File> const& files,
    std::list<zylcore::filesupport::Dir> const& folders)
{
    std::u16string paths;
    auto const append = [&](UTF16String const& path) {
        paths += zylcore::utility::ToUTF16Units(path) + u'\0';
    };
    for (auto const& file : files)
        append(file.FullPath());
    for (auto const& folder : folders)
        append(folder.FullPath());

    // The first field is the distance from the start of the block to the paths, the last one says
    // that they are UTF-16. For the single file C:\a the header is followed by 5 units with their
    // zero and one more zero, 12 bytes.
    constexpr DROPFILES kHeader{sizeof(DROPFILES), {0, 0}, FALSE, TRUE};
    std::string block(reinterpret_cast<char const*>(&kHeader), sizeof kHeader);
    block.append(reinterpret_cast<char const*>(paths.c_str()),
        (paths.size() + 1) * sizeof paths.front()); // an empty path ends the list
    return mDataObject->Put(CF_HDROP, TYMED_HGLOBAL, block.data(), block.size());
}

void OS_SendData::SetDragImage(drawbot::ImageP& image, PointT<float> const& offset)
{
    mDragImage = image;
    mImageOffset = offset;
}

bool OS_SendData::DoDragAndDrop(Long32 allowedEffects, Long32* performedEffect)
{
    DWORD allowed = DROPEFFECT_NONE;
    for (auto const& [effect, ole] : kDropEffects)
        allowed |= allowedEffects & effect ? ole : DROPEFFECT_NONE;

    drawbot::ScOwnedGdiObject<HBITMAP> bitmap;
    if (mDragImageManager && mDragImage.GetImpl())
        bitmap.Reset(AttachImage(*mDragImageManager, mDragImage, mImageOffset, *mDataObject));

    if (utility::GetRecentEventMouseButtonState() == 0)
        return false; // people let go in a dialog that was shown meanwhile

    // Puts the outer value back on whichever return is taken, so a drag started within another one
    // does not wipe it out.
    zylcore::utility::ScAtEnd const ended(
        [outer = std::exchange(draggedHere, mDataObject.get())] { draggedHere = outer; });
    OS_DropSource source;
    DWORD performed = DROPEFFECT_NONE;
    HRESULT const result = DoDragDrop(mDataObject.get(), &source, allowed, &performed);
    // Stored before the result is judged, so it is also known for a drag that failed.
    mWasLetGo = source.WasLetGo_();
    if (result != DRAGDROP_S_DROP)
        return false;
    // If the target reports several effects, the first one in the order of kDropEffects wins.
    for (auto const& [effect, ole] : kDropEffects) {
        if (performed & ole) {
            if (performedEffect)
                *performedEffect = effect;
            return true;
        }
    }
    return false; // the target refused it
}

// Every promise is kept now, since nobody may ask for it once the program has ended.
bool OS_SendData::PutOnClipboard()
{
    if (OleSetClipboard(mDataObject.get()) != S_OK)
        return false;
    OleFlushClipboard();
    return true;
}

} // namespace zylui::datatransfer
