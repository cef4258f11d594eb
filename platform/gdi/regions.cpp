#include "platform/gdi/regions.h"

#include "platform/gdi/dc_internal.h"
#include "platform/gdi/gdi.h"

#include <cstring>

namespace platform {
namespace {

cairo_rectangle_int_t ToCairo(RECT const& rect)
{
    return {rect.left, rect.top, std::max(GetWidth(rect), 0), std::max(GetHeight(rect), 0)};
}

RECT ToRect(cairo_rectangle_int_t const& rect)
{
    return MakeRect({rect.x, rect.y}, {rect.width, rect.height});
}

int GetComplexity(Region const& region)
{
    auto const count = region.GetRects().size();
    return count == 0 ? NULLREGION : count == 1 ? SIMPLEREGION : COMPLEXREGION;
}

} // namespace

Region::Region()
    : mRegion(cairo_region_create())
{
}

Region::Region(RECT const& rect)
{
    auto const area = ToCairo(rect);
    mRegion.reset(cairo_region_create_rectangle(&area));
}

Region::Region(Region const& other)
    : mRegion(cairo_region_copy(other.mRegion.get()))
{
}

Region& Region::operator=(Region other)
{
    mRegion = std::move(other.mRegion);
    return *this;
}

bool Region::IsEmpty() const
{
    return cairo_region_is_empty(mRegion.get());
}

bool Region::Overlaps(RECT const& rect) const
{
    auto const area = ToCairo(rect);
    return cairo_region_contains_rectangle(mRegion.get(), &area) != CAIRO_REGION_OVERLAP_OUT;
}

RECT Region::GetBox() const
{
    cairo_rectangle_int_t box;
    cairo_region_get_extents(mRegion.get(), &box);
    return ToRect(box);
}

std::vector<RECT> Region::GetRects() const
{
    std::vector<RECT> rects(static_cast<std::size_t>(cairo_region_num_rectangles(mRegion.get())));
    for (std::size_t i = 0; i < rects.size(); ++i) {
        cairo_rectangle_int_t rect;
        cairo_region_get_rectangle(mRegion.get(), static_cast<int>(i), &rect);
        rects[i] = ToRect(rect);
    }
    return rects;
}

void Region::Add(Region const& other)
{
    cairo_region_union(mRegion.get(), other.mRegion.get());
}

void Region::Subtract(Region const& other)
{
    cairo_region_subtract(mRegion.get(), other.mRegion.get());
}

void Region::Intersect(Region const& other)
{
    cairo_region_intersect(mRegion.get(), other.mRegion.get());
}

void Region::Move(POINT by)
{
    cairo_region_translate(mRegion.get(), by.x, by.y);
}

} // namespace platform

using namespace platform;

HRGN CreateRectRgn(int left, int top, int right, int bottom)
{
    RECT const rect = {left, top, right, bottom};
    return CreateRectRgnIndirect(&rect);
}

HRGN CreateRectRgnIndirect(RECT const* rect)
{
    return MakeHandle<HRGN>(std::make_shared<RegionObject>(*rect));
}

int CombineRgn(HRGN target, HRGN first, HRGN second, int mode)
{
    auto const result = Find<RegionObject>(target);
    auto const a = Find<RegionObject>(first);
    auto const b = Find<RegionObject>(second);
    if (!result || !a || !b || mode != RGN_AND)
        return ERROR;
    auto both = a->region; // the target may be one of the two
    both.Intersect(b->region);
    result->region = std::move(both);
    return GetComplexity(result->region);
}

int GetRgnBox(HRGN handle, RECT* box)
{
    auto const object = Find<RegionObject>(handle);
    if (!object)
        return ERROR;
    *box = object->region.GetBox();
    return GetComplexity(object->region);
}

DWORD GetRegionData(HRGN handle, DWORD capacity, RGNDATA* data)
{
    auto const object = Find<RegionObject>(handle);
    if (!object)
        return 0;
    auto const rects = object->region.GetRects();
    auto const count = static_cast<DWORD>(rects.size());
    auto const bytes = count * static_cast<DWORD>(sizeof(RECT));
    auto const size = static_cast<DWORD>(sizeof(RGNDATAHEADER)) + bytes;
    if (!data)
        return size;
    if (capacity < size)
        return 0;
    data->rdh = {sizeof(RGNDATAHEADER), RDH_RECTANGLES, count, bytes, object->region.GetBox()};
    std::memcpy(data->Buffer, rects.data(), bytes);
    return size;
}

BOOL RectInRegion(HRGN handle, RECT const* rect)
{
    auto const object = Find<RegionObject>(handle);
    return object && object->region.Overlaps(*rect);
}
