/*
 * Paints the line of a path through coverage masks that are kept and found again while nothing
 * they depend on changes. DrawStroke works out which pixels the line can touch and cuts them into
 * columns when the path has many pieces. For a column in sight it picks the pieces that reach in,
 * describes them in the shared masks, and has a mask drawn when none fits. The description must be
 * written before the search, which gets no other key. The pen's colour comes last and is not
 * described.
 */
#include "platform/gdiplus/strokes.h"

#include "platform/gdiplus/shape_masks.h"

#include <algorithm>
#include <cstring>

namespace Gdiplus {
namespace {

struct Stroke {
    GpPen const& pen;
    double width; // in the path's units
    cairo_matrix_t matrix; // to pixels
    bool isSmooth;
};

// How far from a path there may be something of its line, in pixels
double GetReach(Stroke const& stroke)
{
    constexpr double kCorner = 1.5; // of a square end, in half widths
    constexpr double kSoftEdge = 1;

    auto const& [pen, width, m, isSmooth] = stroke;
    // No vector grows by more than this root of the summed squares, even when the matrix turns or
    // skews. An even scale of 2 gives 2.83, so the reach errs on the large side.
    auto const stretch = std::sqrt(m.xx * m.xx + m.xy * m.xy + m.yx * m.yx + m.yy * m.yy);
    // A miter sticks out from its corner by at most the limit times half the width. With a limit
    // of 10 and a width of 4 that is 20 units.
    auto const tip =
        pen.join == LineJoinMiter ? std::max<double>(pen.miterLimit, kCorner) : kCorner;
    return width / 2 * stretch * tip + kSoftEdge;
}

// The pieces of a path that reach into a column. Where one is left out, the line ends.
class PiecesWithin {
public:
    PiecesWithin(GpPath const& whole, cairo_matrix_t const& matrix, double left, double right)
        : mMatrix(matrix)
        , mLeft(left)
        , mRight(right)
    {
        auto const& data = whole.data;
        for (auto const *item = data.data(), *end = item + data.size(); item != end;
             item += item->header.length) {
            if (item->header.type == CAIRO_PATH_MOVE_TO)
                Begin(item[1]);
            else if (item->header.type == CAIRO_PATH_CLOSE_PATH)
                Close(item);
            else
                Add(item);
        }
    }

    GpPath path;

private:
    void Begin(cairo_path_data_t const& start)
    {
        mStart = mLast = start;
        // Both are equal until a gap comes. No move is written yet, so a figure whose pieces all
        // lie outside leaves nothing behind.
        mFigure = mFirstEnd = path.data.size();
        mIsDown = false;
        mIsWhole = true;
    }

    void Add(cairo_path_data_t const* piece)
    {
        auto const* const end = piece + piece->header.length;
        // A curve stays within the hull of its control points, so their range holds all of it. A
        // piece may be kept for nothing, but none that shows is lost.
        auto least = GetX(mLast), greatest = least;
        for (auto const* point = piece + 1; point != end; ++point) {
            least = std::min(least, GetX(*point));
            greatest = std::max(greatest, GetX(*point));
        }
        if (greatest < mLeft || least > mRight) {
            if (std::exchange(mIsWhole, false))
                mFirstEnd = path.data.size();
            mIsDown = false;
        } else {
            // Behind a gap the line must start anew where the last piece left out ended, or cairo
            // would draw straight across the gap.
            if (!std::exchange(mIsDown, true))
                Append({MakeHeader(CAIRO_PATH_MOVE_TO), mLast});
            path.data.insert(path.data.end(), piece, end);
        }
        mLast = end[-1];
    }

    // With gaps, the figure begins behind one of them, so that its last piece is joined to the
    // first.
    void Close(cairo_path_data_t const* item)
    {
        if (mIsWhole) {
            path.data.push_back(*item);
            return;
        }
        // After a gap a real close would run back to the latest move instead of the figure's
        // start, so the closing line is added as a plain piece.
        cairo_path_data_t const line[] = {MakeHeader(CAIRO_PATH_LINE_TO), mStart};
        Add(line);
        auto const size = std::ptrdiff_t(mFirstEnd - mFigure);
        // There is nothing to join if the closing line was left out, or if the first piece was and
        // the figure already begins behind a gap.
        if (!mIsDown || size == 0)
            return;
        auto const figure = path.data.begin() + std::ptrdiff_t(mFigure);
        // For a square ABCD without BC, the path holds move A, line B, move C, line D, line A.
        // Turned by the first four items and freed of the move to A, it runs C, D, A, B, with a
        // proper join at A.
        std::rotate(figure, figure + size, path.data.end());
        path.data.erase(path.data.end() - size, path.data.end() - size + 2); // its first move
    }

    static cairo_path_data_t MakeHeader(cairo_path_data_type_t type)
    {
        cairo_path_data_t item;
        item.header = {type, 2};
        return item;
    }
    void Append(std::initializer_list<cairo_path_data_t> items)
    {
        path.data.insert(path.data.end(), items);
    }
    double GetX(cairo_path_data_t const& item) const
    {
        return mMatrix.xx * item.point.x + mMatrix.xy * item.point.y + mMatrix.x0;
    }

    cairo_matrix_t const& mMatrix;
    double const mLeft, mRight;
    cairo_path_data_t mStart, mLast;
    std::size_t mFigure = 0, mFirstEnd = 0; // where the figure begins, and its first gap
    bool mIsDown = false;
    bool mIsWhole = true;
};

// All that the coverage depends on. Places count from a pixel of the path.
void Describe(Stroke const& stroke, GpPath const& path, RECT const& pixels, POINT start,
    KnownMasks::Description& description)
{
    constexpr int kStroke = 2; // fills begin with their mode

    auto const& [pen, width, m, isSmooth] = stroke;
    // Counting from the path's own pixel lets a path that moved by whole pixels find its old mask.
    auto const seen = platform::operator-(pixels, start);
    description.assign({kStroke, int(seen.left), int(seen.top), int(seen.right), int(seen.bottom),
        isSmooth, pen.join, pen.cap, int(pen.dashes.size())});
    auto const add = [&](auto const& value) {
        int words[sizeof(value) / sizeof(int)];
        std::memcpy(words, &value, sizeof(value));
        description.insert(description.end(), std::begin(words), std::end(words));
    };
    // The matrix's shift is left out because the points below are in pixels and already carry it.
    for (double const value : {width, double{pen.miterLimit}, m.xx, m.xy, m.yx, m.yy})
        add(value);
    for (auto const dash : pen.dashes)
        add(dash);
    auto const addPoint = [&](double x, double y) {
        cairo_matrix_transform_point(&stroke.matrix, &x, &y);
        description.push_back(int(std::lrint((x - start.x) * kFixedUnits)));
        description.push_back(int(std::lrint((y - start.y) * kFixedUnits)));
    };
    if (auto const& rect = path.rectangle) {
        addPoint(rect->X, rect->Y);
        addPoint(double{rect->X} + rect->Width, double{rect->Y} + rect->Height);
    }
    for (auto const *item = path.data.data(), *end = item + path.data.size(); item != end;) {
        auto const* const behind = item + item->header.length;
        description.push_back(item->header.type);
        while (++item != behind)
            addPoint(item->point.x, item->point.y);
    }
}

PixmanPtr Draw(Stroke const& stroke, GpPath const& path, RECT const& pixels)
{
    PixmanPtr mask(pixman_image_create_bits(
        PIXMAN_a8, platform::GetWidth(pixels), platform::GetHeight(pixels), nullptr, 0));
    ContextPtr const cairo(cairo_create(ToCairo(mask.get()).get()));
    auto matrix = stroke.matrix;
    // The column's corner lands on the mask's first pixel: with pixels.left at 100, what was at
    // 103.5 is drawn at 3.5.
    matrix.x0 -= pixels.left;
    matrix.y0 -= pixels.top;
    cairo_set_matrix(cairo.get(), &matrix);
    cairo_set_antialias(
        cairo.get(), stroke.isSmooth ? CAIRO_ANTIALIAS_DEFAULT : CAIRO_ANTIALIAS_NONE);
    stroke.pen.ApplyTo(cairo.get(), stroke.width);
    cairo_set_source_rgb(cairo.get(), 0, 0, 0);
    path.AppendTo(cairo.get(), false);
    cairo_stroke(cairo.get());
    return mask;
}

} // namespace

bool DrawStroke(GpGraphics& graphics, GpPen const& pen, double width, GpPath const& path)
{
    constexpr int kPiecesInColumn = 32, kLeastWidth = 32;

    auto const& state = graphics.state;
    auto const isSmooth = graphics.IsSmooth();
    Stroke const stroke{pen, width, graphics.GetShapeMatrix(isSmooth), isSmooth};
    auto const reach = GetReach(stroke);
    auto const [least, greatest] = path.GetBounds();
    auto const box = Transform({least.X, least.Y, greatest.X, greatest.Y}, stroke.matrix);
    auto const farthest = std::max({-box.left, -box.top, box.right, box.bottom}) + reach;
    // Put this way, the test also turns back when the sum is NaN. It has to come before the casts
    // to int below, which are undefined for values out of range.
    if (state.compositing != CompositingModeSourceOver || !(farthest < kFarthestExactPixel))
        return false;

    POINT const start{int(std::floor(box.left)), int(std::floor(box.top))};
    RECT const around{int(std::floor(box.left - reach)), int(std::floor(box.top - reach)),
        int(std::ceil(box.right + reach)), int(std::ceil(box.bottom + reach))};
    auto const shown = platform::Intersect(around, state.shapeClip);
    auto const pieces = int(path.data.size() / 2);
    // Leaving out pieces would shift the pattern of dashes, so a dashed line stays in one column.
    // Otherwise 1000 pieces on 1900 pixels give 1900 / 31, which is columns of 61 pixels.
    auto const columnWidth = pen.dashes.empty() && pieces > kPiecesInColumn
        ? std::max(kLeastWidth, platform::GetWidth(around) / (pieces / kPiecesInColumn))
        : platform::GetWidth(around);
    auto const hasColumns = columnWidth < platform::GetWidth(around);
    auto const seen = platform::Intersect(shown, state.clip.GetBox());
    // A single column that a plain rectangular clip leaves whole gains nothing from a mask.
    if (!hasColumns && platform::AreSame(seen, shown) && state.clip.GetComplexity() == SIMPLEREGION)
        return false;

    auto& masks = KnownMasks::Get();
    // Columns count from the line's own left edge, not from the clip, so their borders stay put
    // whichever part is painted.
    for (auto left = around.left; left < seen.right; left += columnWidth) {
        auto const pixels =
            platform::Intersect(shown, {left, shown.top, left + columnWidth, shown.bottom});
        if (platform::IsEmpty(pixels) || !state.clip.Overlaps(pixels))
            continue;
        std::optional<PiecesWithin> within;
        // Widened by the reach, the range also takes in pieces beside the column whose width or
        // miters show in it. The ends at gaps lie farther out, so their caps stay out of sight.
        if (hasColumns)
            within.emplace(path, stroke.matrix, pixels.left - reach, pixels.right + reach);
        auto const& part = within ? within->path : path;
        Describe(stroke, part, pixels, start, masks.wanted);
        auto const* const coverage =
            masks.Find(/*isNeeded=*/true, [&] { return Draw(stroke, part, pixels); });
        graphics.FillMask({*coverage, pixels}, pen.color);
    }
    return true;
}

} // namespace Gdiplus
