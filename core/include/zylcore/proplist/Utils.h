#pragma once

#include "zylcore/proplist/PropList.h"
#include "zylcore/values/RectT.h"

namespace zylcore::proplist::utils {

// The stored form of a list. Text that is none raises an error and leaves the list as it was.
ZYLCORE_API void ReadPropList(UTF8String const& xml, PropList& list);
ZYLCORE_API void WritePropList(UTF8String& xml, PropList const& list);

// For the settings of a program. A missing file gives an empty list. One that is damaged or cannot
// be read raises an error; after filesupport::kCannotRead don't save, for the old settings may be
// whole. Saving is filesupport::ReplaceFile().
ZYLCORE_API void LoadPropList(UTF16String const& path, PropList& list, bool = false);
ZYLCORE_API void SavePropList(UTF16String const& path, PropList const& list);

// Points and rects are arrays: x, y, width, height. Reading a missing or shorter one answers false.
ZYLCORE_API bool ReadPoint32(
    UTF8String const& key, PropList const& list, geom::PointT<Long32>& point);
ZYLCORE_API bool ReadRect32(UTF8String const& key, PropList const& list, geom::RectT<Long32>& rect);
ZYLCORE_API bool ReadPointF32(
    UTF8String const& key, PropList const& list, geom::PointT<float>& point);
ZYLCORE_API bool ReadRectF32(UTF8String const& key, PropList const& list, geom::RectT<float>& rect);
ZYLCORE_API void WriteRect32(
    UTF8String const& key, PropList& list, geom::RectT<Long32> const& rect);
ZYLCORE_API void WritePointF32(
    UTF8String const& key, PropList& list, geom::PointT<float> const& point);
ZYLCORE_API void WriteRectF32(
    UTF8String const& key, PropList& list, geom::RectT<float> const& rect);

} // namespace zylcore::proplist::utils
