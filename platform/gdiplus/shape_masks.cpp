#include "platform/gdiplus/shape_masks.h"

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

struct Masks {
    std::unordered_map<Outline, PixmanPtr, Hash> known;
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
    outline.assign({path.mode, platform::GetWidth(pixels), platform::GetHeight(pixels)});
    for (std::size_t i = 0; i < path.data.size(); i += path.data[i].header.length) {
        outline.push_back(path.data[i].header.type);
        for (int point = 1; point < path.data[i].header.length; ++point) {
            auto [x, y] = path.data[i + point].point;
            cairo_matrix_transform_point(&matrix, &x, &y);
            outline.push_back(static_cast<int>(std::lrint((x - corner.x) * kFixedUnits)));
            outline.push_back(static_cast<int>(std::lrint((y - corner.y) * kFixedUnits)));
        }
    }
}

PixmanPtr Draw(Outline const& outline)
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
    return mask;
}

} // namespace

std::optional<ShapeMask> FindShapeMask(
    GpPath const& path, cairo_matrix_t const& matrix, RECT const& clip)
{
    thread_local Masks masks;

    if (path.rectangle || path.data.empty())
        return {};
    auto const whole = GetPixels(path, matrix);
    if (!whole)
        return {};
    auto const pixels = platform::Intersect(*whole, clip);
    if (platform::IsEmpty(pixels))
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
    return ShapeMask{found->second.get(), pixels};
}

} // namespace Gdiplus
