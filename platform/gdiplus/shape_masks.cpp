/*
 * Turns small shapes into runs of covered pixels, and remembers those that come again.
 * FindShapeMask() has Describe() write the shape into the thread's KnownMasks::wanted, which
 * serves both as the key for Find() and as the instructions for Draw(). What Draw() fills is split
 * by FindRuns(), and kept from the second time on. The mask handed out refers to memory of
 * KnownMasks, so it has to be used before the next shape is looked for.
 */
#include "platform/gdiplus/shape_masks.h"

#include <algorithm>
#include <climits>

namespace Gdiplus {
namespace {

constexpr int kMostPixels = 4096;

// All that the coverage depends on: the fill mode, the pixels and the pieces, whose points are in
// fixed units. All places count from the pixel of the first point. Cairo has a shape that is cut
// otherwise a little different.
using Outline = KnownMasks::Description;
constexpr int kPieces = 5; // begin there

// Answers which pixels of the target it has within the clip. None for a large shape.
std::optional<RECT> Describe(
    GpPath const& path, cairo_matrix_t const& matrix, RECT const& clip, Outline& outline)
{
    auto const getX = [&](auto const& p) { return matrix.xx * p.x + matrix.xy * p.y + matrix.x0; };
    auto const getY = [&](auto const& p) { return matrix.yx * p.x + matrix.yy * p.y + matrix.y0; };
    auto const toPixel = [](double place) { return static_cast<int>(std::floor(place)); };
    auto const toFixed = [](double place) {
        return static_cast<int>(std::lrint(place * kFixedUnits));
    };
    auto const& first = path.data[1].point;
    if (!(std::max(std::abs(getX(first)), std::abs(getY(first))) < kFarthestExactPixel))
        return {};
    // Only whole pixels are taken off, so a shape moved from 10.25 to 42.25 still begins at 0.25
    // and has the same description.
    POINT const start{toPixel(getX(first)), toPixel(getY(first))};

    // A header takes one number and a point two, so two for each item suffice; the rest is cut off
    // below.
    outline.resize(kPieces + 2 * path.data.size()); // room for all
    auto* next = outline.data() + kPieces;
    RECT bounds{INT_MAX, INT_MAX, INT_MIN, INT_MIN}; // in fixed units
    for (auto const *item = path.data.data(), *end = item + path.data.size(); item != end;) {
        auto const* const behind = item + item->header.length;
        *next++ = item->header.type;
        while (++item != behind) {
            auto const x = getX(item->point) - start.x, y = getY(item->point) - start.y;
            // Written so that what is no number fails too. The limit also keeps the fixed units
            // and the area below within an int.
            if (!(std::abs(x) + std::abs(y) < kMostPixels))
                return {};
            auto const fixedX = toFixed(x), fixedY = toFixed(y);
            // Control points count as well: a curve stays within them, so the bounds may be too
            // wide but not too narrow.
            bounds = {std::min(fixedX, bounds.left), std::min(fixedY, bounds.top),
                std::max(fixedX, bounds.right), std::max(fixedY, bounds.bottom)};
            *next++ = fixedX;
            *next++ = fixedY;
        }
    }
    outline.resize(static_cast<std::size_t>(next - outline.data()));
    // Rounds outwards, below zero too: -1 to 257 becomes -1 to 2.
    RECT const whole{
        bounds.left >> 8, bounds.top >> 8, (bounds.right + 0xFF) >> 8, (bounds.bottom + 0xFF) >> 8};
    if (platform::GetWidth(whole) * platform::GetHeight(whole) > kMostPixels)
        return {};
    auto const seen = platform::Intersect(whole, platform::operator-(clip, start));
    auto const description = {int(path.mode), int(seen.left), int(seen.top),
        platform::GetWidth(seen), platform::GetHeight(seen)};
    // Draw() reads these by their index, and kPieces has to be their number.
    std::copy(description.begin(), description.end(), outline.begin());
    return platform::operator+(seen, start);
}

PixmanPtr Draw(Outline const& outline)
{
    PixmanPtr mask(pixman_image_create_bits(PIXMAN_a8, outline[3], outline[4], nullptr, 0));
    // The context keeps the surface alive, but the pixels belong to the mask, which therefore has
    // to outlive the context.
    ContextPtr const cairo(cairo_create(ToCairo(mask.get()).get()));
    cairo_set_fill_rule(cairo.get(),
        outline.front() == FillModeWinding ? CAIRO_FILL_RULE_WINDING : CAIRO_FILL_RULE_EVEN_ODD);
    cairo_translate(cairo.get(), -outline[1], -outline[2]);
    auto next = outline.begin() + kPieces;
    auto const read = [&] { return *next++ / kFixedUnits; };
    while (next != outline.end()) {
        auto const type = *next++;
        if (type == CAIRO_PATH_CLOSE_PATH) {
            cairo_close_path(cairo.get());
            continue;
        }
        // Declared one after the other, they are read in that order; as arguments of one call they
        // might not be.
        auto const x = read(), y = read();
        if (type == CAIRO_PATH_MOVE_TO) {
            cairo_move_to(cairo.get(), x, y);
        } else if (type == CAIRO_PATH_LINE_TO) {
            cairo_line_to(cairo.get(), x, y);
        } else {
            auto const x2 = read(), y2 = read(), x3 = read(), y3 = read();
            cairo_curve_to(cairo.get(), x, y, x2, y2, x3, y3);
        }
    }
    // Cairo's source is opaque black unless set, so the mask receives the bare coverage.
    cairo_fill(cairo.get());
    return mask;
}

} // namespace

KnownMasks& KnownMasks::Get()
{
    thread_local KnownMasks masks;
    return masks;
}

ShapeMask::Coverage KnownMasks::FindRuns(pixman_image_t* mask)
{
    enum Kind { kNone, kPart, kWhole };
    auto const getKind = [](BYTE share) { return share == 0xFF ? kWhole : share ? kPart : kNone; };
    auto const* const bytes = reinterpret_cast<BYTE*>(pixman_image_get_data(mask));
    auto const width = pixman_image_get_width(mask);
    ShapeMask::Coverage found;
    for (int y = 0; y < pixman_image_get_height(mask); ++y) {
        auto const* const row = bytes + y * pixman_image_get_stride(mask);
        // A row of 0, 0x40, 0xFF, 0xFF, 0x80 gives a part from 1 to 2 with shares at 0, a whole
        // from 2 to 4, and a part from 4 to 5 with shares at 1. Only the parts store bytes.
        for (int start = 0, end = 0; start < width; start = end) {
            auto const kind = getKind(row[start]);
            while (end < width && getKind(row[end]) == kind)
                ++end;
            if (kind == kNone)
                continue;
            found.runs.push_back({y, start, end, ShapeMask::kWhole});
            if (kind == kPart) {
                found.runs.back().shares = static_cast<int>(found.shares.size());
                found.shares.insert(found.shares.end(), row + start, row + end);
            }
        }
    }
    return found;
}

bool KnownMasks::NoteNewcomer()
{
    auto const hash = Hash()(wanted);
    // Each place remembers one hash, so another shape that falls on it makes the former new again.
    // That changes only when a mask is kept, not which one is found, as mKnown compares whole
    // descriptions.
    return std::exchange(mNewcomers[hash % std::size(mNewcomers)], hash) != hash;
}

ShapeMask::Coverage const& KnownMasks::Keep()
{
    constexpr std::size_t kMostBytes = 1 << 22;

    if (mBytes > kMostBytes) {
        // Emptied before the new one goes in, so that the reference returned stays valid. Those
        // handed out earlier do not.
        mKnown.clear();
        mBytes = 0;
    }
    auto const& [runs, shares] = mNewest;
    mBytes += wanted.size() * sizeof(int) + runs.size() * sizeof(ShapeMask::Run) + shares.size();
    return mKnown.emplace(wanted, std::move(mNewest)).first->second;
}

std::optional<ShapeMask> FindShapeMask(
    GpPath const& path, cairo_matrix_t const& matrix, DrawingState const& state)
{
    if (path.rectangle || path.data.empty())
        return {};
    auto& masks = KnownMasks::Get();
    auto const pixels = Describe(path, matrix, state.shapeClip, masks.wanted);
    if (!pixels)
        return {};
    // The clip is no part of the description, and the mask is not cut by it: the caller still has
    // to keep within it.
    auto const seen = platform::Intersect(*pixels, state.clip.GetBox());
    if (platform::IsEmpty(seen))
        return {};
    // Cairo draws one that is not cut in the same way.
    auto const isCut =
        !platform::AreSame(seen, *pixels) || state.clip.GetComplexity() != SIMPLEREGION;
    auto const* const coverage = masks.Find(isCut, [&] { return Draw(masks.wanted); });
    return coverage ? std::optional(ShapeMask{*coverage, *pixels}) : std::nullopt;
}

} // namespace Gdiplus
