/*
 * Spares a painter from running again where the same shape comes on the same ground.
 * PaintOrRepeat() makes a key of the shape's scale, place, clips and drawing modes, and looks it
 * up in a store that each thread has for itself. If the remembered ground equals the surface byte
 * for byte, the remembered result is copied; otherwise the painter runs, and the pixels before and
 * after are kept. The caller's look has to tell all else that the painter depends on.
 */
#include "zylui/platform/gdiplus/repeated_paint.h"

#include "platform/base/recent.h"
#include "platform/gdiplus/gdiplus_internal.h"

#include <string>

namespace Gdiplus {
namespace {

constexpr int kLargestPainted = 1 << 14; // in pixels

struct Painted {
    std::vector<DWORD> ground, result;
    // Stays 0 until a painter has run to its end, so an entry that a throwing one leaves behind is
    // not taken for a picture.
    std::size_t weight = 0; // in bytes
};

// Whether sums with whole pixels, as painters make them in floats, leave nothing to round. Then a
// shape is the same further along the surface.
bool IsExact(double number)
{
    constexpr double kParts = 256;
    return std::abs(number) < kFarthestExactPixel && number * kParts == std::floor(number * kParts);
}

} // namespace

void GpGraphics::PaintOrRepeat(POINT corner, RectF const& bounds, platform::Shading shading,
    std::string_view look, std::function<void()> const& paint)
{
    thread_local platform::Recent<std::string, Painted, 1 << 20> known;

    auto m = GetPictureMatrix();
    m.x0 -= corner.x;
    m.y0 -= corner.y;
    auto const isExact =
        IsExact(m.xx) && IsExact(m.yy) && IsExact(m.x0) && IsExact(m.y0) && m.xy == 0 && m.yx == 0;
    // Added up as doubles and then rounded outwards: 2.25 to 5.5 takes the pixels from 2 up to 6.
    auto const [left, top, right, bottom] = Transform(
        {bounds.X, bounds.Y, double{bounds.X} + bounds.Width, double{bounds.Y} + bounds.Height}, m);
    auto const toPixel = [](double place) { return static_cast<int>(LimitPixel(place)); };
    RECT const place{toPixel(std::floor(left)), toPixel(std::floor(top)), toPixel(std::ceil(right)),
        toPixel(std::ceil(bottom))};
    auto const box = platform::Intersect(state.clip.GetBox(), place);
    auto const shapeClip = platform::Intersect(state.shapeClip, place);
    auto const count = platform::GetWidth(box) * platform::GetHeight(box);
    // Of the clip only the box enters the key, so one of another form would be mistaken for its
    // box.
    if (!isExact || platform::IsEmpty(box) || count > kLargestPainted
        || state.clip.GetComplexity() != SIMPLEREGION || busy)
        return paint();

    POINT const pixel{int(std::floor(m.x0)), int(std::floor(m.y0))};
    // With kAcross the key holds pixel.x, so a shape is found again at another height but not
    // further to the side; otherwise it is the other way round.
    struct {
        double matrix[4];
        RECT clips[2];
        int others[6];
    } const found{{m.xx, m.yy, m.x0 - pixel.x, m.y0 - pixel.y},
        {platform::operator-(box, pixel), platform::operator-(shapeClip, pixel)},
        {shading == platform::Shading::kAcross ? int(pixel.x) : int(pixel.y), state.smoothing,
            state.interpolation, state.textHint, state.compositing,
            cairo_image_surface_get_format(surface.get())}};
    std::string key;
    key.reserve(sizeof(found) + look.size());
    key.append(reinterpret_cast<char const*>(&found), sizeof(found)).append(look);

    auto const forEachRow = [&](std::vector<DWORD>& copy, auto const& use) {
        auto const width = static_cast<std::size_t>(platform::GetWidth(box));
        copy.resize(static_cast<std::size_t>(count));
        auto* kept = copy.data();
        for (auto y = box.top; y < box.bottom; ++y, kept += width)
            use(GetRow(y) + box.left, kept, width * sizeof(DWORD));
    };
    auto const keep = [](DWORD* row, DWORD* kept, std::size_t size) {
        std::memcpy(kept, row, size);
    };

    if (image)
        image->BeginDrawing();
    // Cairo wants a flush before others touch its memory, and to be told once they have written
    // there.
    cairo_surface_flush(surface.get());
    auto& last = known[key];
    auto isSame = last.weight > 0;
    if (isSame) {
        forEachRow(last.ground, [&](DWORD* row, DWORD* kept, std::size_t size) {
            isSame = isSame && std::memcmp(row, kept, size) == 0;
        });
    }
    if (isSame) {
        forEachRow(last.result,
            [](DWORD* row, DWORD* kept, std::size_t size) { std::memcpy(row, kept, size); });
        cairo_surface_mark_dirty(surface.get());
        return;
    }

    std::vector<DWORD> ground;
    forEachRow(ground, keep);
    // Should the painter throw, its caller puts this back with the rest of the state.
    auto const clip = std::exchange(state.clip, platform::Region(box));
    // Held to the box, since pixels changed outside it would be missing from the copies.
    paint();
    state.clip = clip;
    auto& painted = known[key]; // which others may have dropped meanwhile
    // A new ground under the same key takes as many bytes, so the weight is added only once.
    if (painted.weight == 0)
        known.AddWeight(painted, key.size() + 2 * ground.size() * sizeof(DWORD));
    painted.ground = std::move(ground);
    forEachRow(painted.result, keep);
}

} // namespace Gdiplus

namespace platform {

void PaintOrRepeat(Gdiplus::Graphics const& graphics, POINT corner, Gdiplus::RectF const& bounds,
    Shading shading, std::string_view look, std::function<void()> const& paint)
{
    GetNative(&graphics)->PaintOrRepeat(corner, bounds, shading, look, paint);
}

} // namespace platform
