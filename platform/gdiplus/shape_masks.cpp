#include "platform/gdiplus/shape_masks.h"

#include <algorithm>
#include <iterator>
#include <unordered_map>

namespace Gdiplus {
namespace {

constexpr double kMostPixels = 4096;
constexpr std::size_t kMostBytes = 1 << 18;
constexpr double kFixedUnits = 256; // in a pixel, as cairo places points

// All that the coverage depends on: the fill mode, the size in pixels and the pieces, with their
// points in fixed units from the corner. Cairo has a shape that is cut otherwise a little
// different.
using Outline = std::vector<int>;
constexpr int kPieces = 3; // begin there

struct Hash {
    std::size_t operator()(Outline const& outline) const
    {
        std::size_t hash = 0;
        for (auto const value : outline)
            hash = (hash ^ static_cast<unsigned>(value)) * 0x9E3779B97F4A7C15;
        return hash ^ hash >> 32;
    }
};

// Without the empty rows and columns around it
struct DrawnShape {
    PixmanPtr coverage;
    POINT corner; // in the pixels of the outline
};

struct Masks {
    std::unordered_map<Outline, DrawnShape, Hash> known;
    std::size_t bytes = 0;
    Outline wanted;
};

std::optional<RECT> GetPixels(GpPath const& path, cairo_matrix_t const& matrix)
{
    auto const [least, greatest] = path.GetBounds();
    auto const [left, top, right, bottom] =
        Transform({least.X, least.Y, greatest.X, greatest.Y}, matrix);
    bool const isSmall = (right - left + 2) * (bottom - top + 2) < kMostPixels
        && std::max({-left, -top, right, bottom}) < kFarthestExactPixel;
    if (!isSmall)
        return {};
    // A point may be placed a little further out than it is.
    auto const toPixel = [](double place) { return static_cast<int>(place); };
    return RECT{toPixel(std::floor(left - 1 / kFixedUnits)),
        toPixel(std::floor(top - 1 / kFixedUnits)), toPixel(std::ceil(right + 1 / kFixedUnits)),
        toPixel(std::ceil(bottom + 1 / kFixedUnits))};
}

void Describe(
    GpPath const& path, cairo_matrix_t const& matrix, RECT const& pixels, Outline& outline)
{
    auto const corner = platform::GetOrigin(pixels);
    auto const toFixed = [](double place) {
        return static_cast<int>(std::lrint(place * kFixedUnits));
    };
    outline.resize(kPieces + 2 * path.data.size()); // room for all
    auto* next = outline.data();
    *next++ = path.mode;
    *next++ = platform::GetWidth(pixels);
    *next++ = platform::GetHeight(pixels);
    for (auto const *item = path.data.data(), *end = item + path.data.size(); item != end;) {
        auto const* const behind = item + item->header.length;
        *next++ = item->header.type;
        while (++item != behind) {
            auto const [x, y] = item->point;
            *next++ = toFixed(matrix.xx * x + matrix.xy * y + matrix.x0 - corner.x);
            *next++ = toFixed(matrix.yx * x + matrix.yy * y + matrix.y0 - corner.y);
        }
    }
    outline.resize(static_cast<std::size_t>(next - outline.data()));
}

DrawnShape CutOutInk(PixmanPtr mask)
{
    auto const width = pixman_image_get_width(mask.get());
    auto const height = pixman_image_get_height(mask.get());
    auto const stride = pixman_image_get_stride(mask.get());
    auto const* const bytes = reinterpret_cast<BYTE*>(pixman_image_get_data(mask.get()));
    auto const isInk = [](BYTE share) { return share != 0; };
    RECT ink{width, height, 0, 0};
    for (int y = 0; y < height; ++y) {
        auto const* const row = bytes + y * stride;
        auto const* const first = std::find_if(row, row + width, isInk);
        if (first == row + width)
            continue;
        auto const last = std::find_if(
            std::make_reverse_iterator(row + width), std::make_reverse_iterator(row), isInk);
        ink = {std::min<LONG>(ink.left, first - row), std::min<LONG>(ink.top, y),
            std::max<LONG>(ink.right, last.base() - row), y + 1};
    }
    if (platform::IsEmpty(ink))
        ink = {0, 0, 1, 1}; // a mask has a pixel at least
    PixmanPtr cut(pixman_image_create_bits(
        PIXMAN_a8, platform::GetWidth(ink), platform::GetHeight(ink), nullptr, 0));
    auto const cutStride = pixman_image_get_stride(cut.get());
    auto* const cutBytes = reinterpret_cast<BYTE*>(pixman_image_get_data(cut.get()));
    for (int y = 0; y < platform::GetHeight(ink); ++y)
        std::copy_n(bytes + (ink.top + y) * stride + ink.left, platform::GetWidth(ink),
            cutBytes + y * cutStride);
    return {std::move(cut), platform::GetOrigin(ink)};
}

DrawnShape Draw(Outline const& outline)
{
    PixmanPtr mask(pixman_image_create_bits(PIXMAN_a8, outline[1], outline[2], nullptr, 0));
    ContextPtr const cairo(cairo_create(ToCairo(mask.get()).get()));
    cairo_set_fill_rule(cairo.get(),
        outline.front() == FillModeWinding ? CAIRO_FILL_RULE_WINDING : CAIRO_FILL_RULE_EVEN_ODD);
    auto next = outline.begin() + kPieces;
    auto const read = [&] { return *next++ / kFixedUnits; };
    while (next != outline.end()) {
        auto const type = *next++;
        if (type == CAIRO_PATH_CLOSE_PATH) {
            cairo_close_path(cairo.get());
            continue;
        }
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
    cairo_fill(cairo.get());
    return CutOutInk(std::move(mask));
}

} // namespace

std::optional<ShapeMask> FindShapeMask(
    GpPath const& path, cairo_matrix_t const& matrix, DrawingState const& state)
{
    thread_local Masks masks;

    if (path.rectangle || path.data.empty())
        return {};
    auto const whole = GetPixels(path, matrix);
    if (!whole)
        return {};
    auto const pixels = platform::Intersect(*whole, state.shapeClip);
    if (platform::IsEmpty(platform::Intersect(pixels, state.clip.GetBox())))
        return {};
    Describe(path, matrix, pixels, masks.wanted);
    auto found = masks.known.find(masks.wanted);
    if (found == masks.known.end()) {
        if (masks.bytes > kMostBytes) {
            masks.known.clear();
            masks.bytes = 0;
        }
        found = masks.known.emplace(masks.wanted, Draw(masks.wanted)).first;
        masks.bytes += masks.wanted.size() * sizeof(int)
            + std::size_t(platform::GetWidth(pixels)) * platform::GetHeight(pixels);
    }
    auto const& [coverage, corner] = found->second;
    auto const place = platform::operator+(platform::GetOrigin(pixels), corner);
    return ShapeMask{coverage.get(),
        platform::MakeRect(place,
            {pixman_image_get_width(coverage.get()), pixman_image_get_height(coverage.get())})};
}

} // namespace Gdiplus
