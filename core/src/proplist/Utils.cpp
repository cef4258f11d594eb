/*
 * Loads and saves property lists as files, and keeps points and rectangles in them as arrays of
 * numbers. Files pass through ReadPropList and WritePropList as one whole text. A point takes two
 * numbers; a rectangle is written as left, top, width and height. The functions that read them
 * return false and leave the caller's point or rectangle alone if the array is missing or too
 * short.
 */
#include "zylcore/proplist/Utils.h"

#include "zylcore/files/Paths.h"
#include "zylcore/files/PlatformByteStream.h"
#include "zylcore/files/ScFolderLock.h"

namespace zylcore::proplist::utils {
namespace {

template <class T>
bool ReadArray(UTF8String const& key, PropList const& list, std::vector<T>& array, std::size_t size)
{
    // Longer arrays pass too; the callers use only the first numbers.
    return list.GetValue(key, array) && array.size() >= size;
}

template <class T>
bool ReadPoint(UTF8String const& key, PropList const& list, geom::PointT<T>& point)
{
    std::vector<T> array;
    if (!ReadArray(key, list, array, 2))
        return false;
    point = {array[0], array[1]};
    return true;
}

template <class T> bool ReadRect(UTF8String const& key, PropList const& list, geom::RectT<T>& rect)
{
    std::vector<T> array;
    if (!ReadArray(key, list, array, 4))
        return false;
    rect = {array[0], array[1], array[2], array[3]};
    return true;
}

template <class T> void WriteRect(UTF8String const& key, PropList& list, geom::RectT<T> const& rect)
{
    list.SetValue(key, std::vector<T>{rect.Left(), rect.Top(), rect.Width(), rect.Height()});
}

} // namespace

void LoadPropList(UTF16String const& path, PropList& list, bool)
{
    filesupport::File const file(path);
    if (!file.Exists()) {
        // On some disks a file has no name for a moment while it is replaced.
        filesupport::ScFolderLock const lock(file);
        // Asks again under the lock, because the first answer may have come in the middle of a
        // replacement. Only now does a missing file count as an empty list.
        if (!file.Exists()) {
            list.Clear();
            return;
        }
    }
    ReadPropList(filesupport::ReadWholeFile(file), list);
}

void SavePropList(UTF16String const& path, PropList const& list)
{
    UTF8String xml;
    // The text is complete before the file is touched, so the error for a list nested too deeply
    // leaves the old file as it is.
    WritePropList(xml, list);
    filesupport::ReplaceFile(path, xml);
}

bool ReadPoint32(UTF8String const& key, PropList const& list, geom::PointT<Long32>& point)
{
    return ReadPoint(key, list, point);
}

bool ReadPointF32(UTF8String const& key, PropList const& list, geom::PointT<float>& point)
{
    return ReadPoint(key, list, point);
}

bool ReadRect32(UTF8String const& key, PropList const& list, geom::RectT<Long32>& rect)
{
    return ReadRect(key, list, rect);
}

bool ReadRectF32(UTF8String const& key, PropList const& list, geom::RectT<float>& rect)
{
    return ReadRect(key, list, rect);
}

void WriteRect32(UTF8String const& key, PropList& list, geom::RectT<Long32> const& rect)
{
    WriteRect(key, list, rect);
}

void WritePointF32(UTF8String const& key, PropList& list, geom::PointT<float> const& point)
{
    list.SetValue(key, std::vector<float>{point.x, point.y});
}

void WriteRectF32(UTF8String const& key, PropList& list, geom::RectT<float> const& rect)
{
    WriteRect(key, list, rect);
}

} // namespace zylcore::proplist::utils
