#include "platform/gdi/regions.h"

#include "platform/gdi/dc_internal.h"
#include "zylui/platform/gdi/gdi.h"

#include <algorithm>
#include <cstring>

namespace platform {

Region::Region(RECT const& rect)
{
    pixman_region32_init_rect(&mRegion, rect.left, rect.top,
        static_cast<unsigned>(std::max(GetWidth(rect), 0)),
        static_cast<unsigned>(std::max(GetHeight(rect), 0)));
}

Region::Region(std::vector<RECT> const& rects, Bands bands)
    : mBands(bands)
{
    std::vector<pixman_box32_t> boxes;
    boxes.reserve(rects.size());
    for (auto const& rect : rects)
        boxes.push_back(ToBox(rect));
    pixman_region32_init_rects(&mRegion, boxes.data(), static_cast<int>(boxes.size()));
}

Region::Region(cairo_surface_t* bits)
{
    cairo_surface_flush(bits);
    auto* const image = pixman_image_create_bits(PIXMAN_a1, cairo_image_surface_get_width(bits),
        cairo_image_surface_get_height(bits),
        reinterpret_cast<DWORD*>(cairo_image_surface_get_data(bits)),
        cairo_image_surface_get_stride(bits));
    pixman_region32_init_from_image(&mRegion, image);
    pixman_image_unref(image);
}

Region::Region(Region const& other)
    : Region()
{
    pixman_region32_copy(&mRegion, &other.mRegion);
    mBands = other.mBands;
}

Region::Region(Region&& other) noexcept
    : Region()
{
    std::swap(mRegion, other.mRegion);
    std::swap(mBands, other.mBands);
}

Region& Region::operator=(Region other) noexcept
{
    std::swap(mRegion, other.mRegion);
    std::swap(mBands, other.mBands);
    return *this;
}

bool Region::Overlaps(RECT const& rect) const
{
    auto const box = ToBox(rect);
    return !platform::IsEmpty(rect)
        && pixman_region32_contains_rectangle(&mRegion, &box) != PIXMAN_REGION_OUT;
}

int Region::GetComplexity() const
{
    auto const count = pixman_region32_n_rects(&mRegion);
    return count == 0 ? NULLREGION : count == 1 ? SIMPLEREGION : COMPLEXREGION;
}

RECT Region::GetBox() const
{
    return FromBox(mRegion.extents);
}

std::vector<RECT> Region::GetRects() const
{
    std::vector<RECT> rects;
    rects.reserve(static_cast<std::size_t>(pixman_region32_n_rects(&mRegion)));
    ForEachRect([&](RECT const& rect) { rects.push_back(rect); });
    return rects;
}

Region Region::InBands(Bands bands) const
{
    return bands == mBands ? *this : Region(GetRects(), bands);
}

void Region::Combine(Region const& other, Combination* combine)
{
    if (mBands == other.mBands) {
        combine(&mRegion, &mRegion, &other.mRegion);
        return;
    }
    if (GetComplexity() == COMPLEXREGION)
        return Combine(other.InBands(mBands), combine);
    *this = InBands(other.mBands);
    Combine(other, combine);
}

void Region::Add(Region const& other)
{
    Combine(other, pixman_region32_union);
}

void Region::Subtract(Region const& other)
{
    Combine(other, pixman_region32_subtract);
}

void Region::Intersect(Region const& other)
{
    auto const kind = GetComplexity(), otherKind = other.GetComplexity();
    bool const isCut =
        (kind == COMPLEXREGION && otherKind == SIMPLEREGION && Cut(*this, other.GetBox()))
        || (kind == SIMPLEREGION && otherKind == COMPLEXREGION && Cut(other, GetBox()));
    if (!isCut)
        Combine(other, pixman_region32_intersect);
}

// Becomes what of the region lies in the rect: of a window's many changes, most lie elsewhere than
// what is painted just now. Answers false where there are more, or all of it lies there.
bool Region::Cut(Region const& region, RECT const& rect)
{
    constexpr int kMost = 32;

    auto const box = region.GetBox();
    if (AreSame(platform::Intersect(box, rect), box))
        return false;
    auto const cut = region.ToBox(rect);
    int count = 0, kept = 0;
    auto const* const boxes = pixman_region32_rectangles(&region.mRegion, &count);
    pixman_box32_t parts[kMost];
    auto const isBefore = [&](pixman_box32_t const& each) { return each.y2 <= cut.y1; };
    for (auto const* each = std::partition_point(boxes, boxes + count, isBefore);
         each != boxes + count && each->y1 < cut.y2; ++each) {
        if (each->x1 >= cut.x2 || each->x2 <= cut.x1)
            continue;
        pixman_box32_t const part{std::max(each->x1, cut.x1), std::max(each->y1, cut.y1),
            std::min(each->x2, cut.x2), std::min(each->y2, cut.y2)};
        auto* const last = kept > 0 ? parts + kept - 1 : nullptr;
        if (last && last->x1 == part.x1 && last->x2 == part.x2 && last->y2 == part.y1)
            last->y2 = part.y2;
        else if (kept == kMost)
            return false;
        else
            parts[kept++] = part;
    }
    mBands = region.mBands;
    pixman_region32_fini(&mRegion);
    pixman_region32_init_rects(&mRegion, parts, kept);
    return true;
}

void Region::Move(POINT by)
{
    auto const [x, y] = mBands == kRows ? by : POINT{by.y, by.x};
    pixman_region32_translate(&mRegion, x, y);
}

bool operator==(Region const& a, Region const& b)
{
    return a.mBands == b.mBands ? pixman_region32_equal(&a.mRegion, &b.mRegion)
                                : a == b.InBands(a.mBands);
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
    return result->region.GetComplexity();
}

int GetRgnBox(HRGN handle, RECT* box)
{
    auto const object = Find<RegionObject>(handle);
    if (!object)
        return ERROR;
    *box = object->region.GetBox();
    return object->region.GetComplexity();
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
