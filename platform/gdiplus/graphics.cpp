/*
 * Turns fills, strokes and clips into pixels of a cairo surface, behind flat functions that answer
 * with a status. World coordinates pass through a matrix to surface pixels; then the cheapest way
 * that gives the right pixels is taken: whole rectangles, then ready masks or strokes, and cairo
 * itself last. The direct ways and cairo share one surface and one clip, so each direct way
 * flushes cairo first and marks the surface dirty afterwards. The flat functions mostly run
 * through Use, which refuses null and holds the busy flag during the call. What a caller can save
 * and restore lies in DrawingState.
 */
#include "platform/gdi/dc_internal.h"
#include "platform/gdiplus/gdiplus_internal.h"
#include "platform/gdiplus/shape_masks.h"
#include "platform/gdiplus/strokes.h"

#include <cstdlib>

namespace Gdiplus {
namespace {

// Startups less shutdowns. GdipAlloc hands out memory only while this is above zero.
std::atomic<int> startups{0};

// The edges of a rectangle in 256ths of a pixel, which is where cairo places them.
std::optional<RECT> GetFixedEdges(RectF const& rect, cairo_matrix_t const& matrix)
{
    // With either of these set, a rectangle comes out turned or slanted and has no level and
    // upright edges to give.
    if (matrix.xy != 0 || matrix.yx != 0)
        return {};
    // 10.5 pixels become 2688, and 10 become 2560, whose low byte is zero. GetPixels tells whole
    // pixels by that.
    auto const toFixed = [](double pixels) {
        return static_cast<int>(std::lrint(256 * LimitPixel(pixels)));
    };
    auto const x1 = toFixed(matrix.xx * rect.X + matrix.x0);
    auto const y1 = toFixed(matrix.yy * rect.Y + matrix.y0);
    // The sum is made in double. In float, 16777216 + 1 would stay 16777216 and the rectangle
    // would lose its width.
    auto const x2 = toFixed(matrix.xx * (double{rect.X} + rect.Width) + matrix.x0);
    auto const y2 = toFixed(matrix.yy * (double{rect.Y} + rect.Height) + matrix.y0);
    // A mirroring matrix or a negative size swaps edges; this puts them in order again.
    return RECT{std::min(x1, x2), std::min(y1, y2), std::max(x1, x2), std::max(y1, y2)};
}

// Those whose centres lie between the edges
RECT GetPixelsWithin(RECT const& edges)
{
    // The centre of pixel n lies at 256 n + 128. An edge at 128 gives (128 + 127) >> 8 = 0, one at
    // 129 gives 1. Used for both ends, this takes in a centre on the left or top edge and leaves
    // out one on the right or bottom edge, so that rectangles side by side neither overlap nor
    // leave a gap: edges 128 and 384 give pixel 0 alone.
    auto const firstCentreFrom = [](int edge) { return (edge + 127) >> 8; };
    return {firstCentreFrom(edges.left), firstCentreFrom(edges.top), firstCentreFrom(edges.right),
        firstCentreFrom(edges.bottom)};
}

// The one gate for whole matrices. GdipGetVisibleClipBoundsI inverts the world without asking, so
// one that cannot be inverted must not get in; the old one then stays.
Status SetWorld(GpGraphics& graphics, cairo_matrix_t const& matrix)
{
    if (!IsInvertible(matrix))
        return InvalidParameter;
    graphics.state.world = matrix;
    return Ok;
}

// Takes the region in pixels of the surface. Every mode but Replace intersects with the present
// clip. Replace starts from the whole drawable area and also forgets the shape clip, so that the
// clip never leaves the area.
void Clip(GpGraphics& graphics, platform::Region region, CombineMode mode)
{
    auto& state = graphics.state;
    if (mode == CombineModeReplace)
        state.shapeClip = GetBounds(graphics.surface.get());
    region.Intersect(mode == CombineModeReplace ? graphics.area : state.clip);
    state.clip = std::move(region);
    state.clipped = true;
}

// Clips have no soft edges: they take in the pixels whose centres lie inside. Answers within which
// box the path lets anything show; none for places that are no numbers.
std::optional<RECT> ClipToPath(GpGraphics& graphics, GpPath const& path, CombineMode mode)
{
    // Without soft edges GetPixels fails only for a turned rectangle, which then goes through the
    // bitmap below.
    if (path.rectangle) {
        if (auto const box = graphics.GetPixels(*path.rectangle, false)) {
            Clip(graphics, *box, mode);
            return box;
        }
    }

    // Clip would cut away whatever lies outside this box, so the bitmap need not be larger.
    auto const bounds = (mode == CombineModeReplace ? graphics.area : graphics.state.clip).GetBox();
    SurfacePtr const bits(cairo_image_surface_create(
        CAIRO_FORMAT_A1, platform::GetWidth(bounds), platform::GetHeight(bounds)));
    ContextPtr const context(cairo_create(bits.get()));
    auto matrix = graphics.GetShapeMatrix(false);
    // The corner of the box becomes the corner of the bitmap, and region.Move undoes it below.
    // With a box that starts at 100, pixel 130 is drawn in column 30 and moved back to 130.
    matrix.x0 -= bounds.left;
    matrix.y0 -= bounds.top;
    cairo_set_matrix(context.get(), &matrix);
    // Clip has not been called yet, so a path that fails leaves the old clip in force.
    if (!path.AppendTo(context.get(), true))
        return {};
    cairo_set_antialias(context.get(), CAIRO_ANTIALIAS_NONE);
    cairo_fill(context.get());

    platform::Region region(bits.get());
    region.Move(platform::GetOrigin(bounds));
    Clip(graphics, std::move(region), mode);
    return graphics.state.clip.GetBox();
}

// Tries the ways from cheap to dear: a rectangle of whole pixels in one colour, the same in rows
// of colour, a mask for soft edges, then cairo. A new way has to come before BeginCairo and return
// only when it has drawn everything.
Status FillPath(GpGraphics& graphics, GpBrush const& brush, GpPath const& path)
{
    if (graphics.state.clip.IsEmpty())
        return Ok;
    auto const isSmooth = graphics.IsSmooth();
    auto const pixels =
        path.rectangle ? graphics.GetPixels(*path.rectangle, isSmooth) : std::nullopt;
    if (pixels && !brush.gradient) {
        graphics.Fill(*pixels, brush.color);
        return Ok;
    }
    if (pixels) {
        if (auto const colors = RowColors::Make(brush, graphics.GetShapeMatrix(true), path)) {
            graphics.FillRows(*pixels, *colors);
            return Ok;
        }
    }

    if (isSmooth && graphics.state.compositing == CompositingModeSourceOver) {
        auto const matrix = graphics.GetShapeMatrix(true);
        auto const colors = RowColors::Make(brush, matrix, path);
        // A gradient that cannot be given as one colour for each row has no use for a mask, so
        // none is looked for. Without a gradient colors is empty, and the mask is filled with the
        // solid colour.
        auto const mask =
            !brush.gradient || colors ? FindShapeMask(path, matrix, graphics.state) : std::nullopt;
        if (mask) {
            colors ? graphics.FillMaskRows(*mask, *colors) : graphics.FillMask(*mask, brush.color);
            return Ok;
        }
    }

    // Cairo ties a source to the matrix in force when it is set. The brush therefore goes first,
    // under the smooth matrix, and the matrix may then change for the shape without shifting the
    // colours.
    auto* const cairo = graphics.BeginCairo(graphics.GetShapeMatrix(true));
    brush.ApplyTo(cairo, &path);
    if (pixels) {
        cairo_identity_matrix(cairo);
        cairo_rectangle(cairo, pixels->left, pixels->top, platform::GetWidth(*pixels),
            platform::GetHeight(*pixels));
    } else {
        auto const matrix = graphics.GetShapeMatrix(isSmooth);
        cairo_set_matrix(cairo, &matrix);
        if (!path.AppendTo(cairo, true))
            return ValueOverflow;
    }
    cairo_fill(cairo);
    return graphics.EndCairo();
}

// A frame whose edges lie between pixels needs no soft ones. Answers false for any other.
bool DrawFrame(GpGraphics& graphics, GpPen const& pen, RectF const& rect)
{
    auto const half = pen.width / 2;
    // The mitre of a right angle is about 1.414 times as long as the line is wide, so a limit of
    // 1.5 keeps the corners square. A lower one might cut them off.
    auto const hasCorners = pen.join == LineJoinMiter && pen.miterLimit >= 1.5f;
    if (!graphics.IsSmooth() || !pen.dashes.empty() || !hasCorners
        || !(rect.Width > pen.width && rect.Height > pen.width))
        return false;
    // For a pen of 1 around 10, 10 with size 20 by 10, the outer edges come to 10, 10, 31, 21 and
    // the inner ones to 11, 11, 30, 20, all whole under an identity matrix. A pen of 2 would put
    // them at halves, and the frame is left to the other ways.
    auto const outer = graphics.GetPixels(
        {rect.X - half, rect.Y - half, rect.Width + pen.width, rect.Height + pen.width}, true);
    auto const inner = graphics.GetPixels(
        {rect.X + half, rect.Y + half, rect.Width - pen.width, rect.Height - pen.width}, true);
    if (!outer || !inner)
        return false;
    // Top and bottom take the corners, left and right only what lies between. No pixel is in two
    // sides, so a translucent colour is laid on once.
    for (RECT const& side : {RECT{outer->left, outer->top, outer->right, inner->top},
             RECT{outer->left, inner->top, inner->left, inner->bottom},
             RECT{inner->right, inner->top, outer->right, inner->bottom},
             RECT{outer->left, inner->bottom, outer->right, outer->bottom}})
        graphics.Fill(side, pen.color);
    return true;
}

// A level or upright line, such as those between rows, is a rectangle. Answers false for any other,
// and for soft edges.
bool DrawLine(GpGraphics& graphics, GpPen const& pen, GpPath const& path, float width, float longer)
{
    // Cairo stores a move and a line as a header and a point each. Four entries with a line header
    // at index 2 are thus one single line.
    auto const& data = path.data;
    if (!pen.dashes.empty() || pen.cap != LineCapFlat || data.size() != 4
        || data[2].header.type != CAIRO_PATH_LINE_TO)
        return false;
    auto const [least, greatest] = path.GetBounds();
    auto const [left, top] = least;
    auto const [right, bottom] = greatest;
    // Exactly one pair must be equal. Both equal is a mere point, neither is a slanted line.
    if ((left == right) == (top == bottom))
        return false;
    // Half the width goes to either side across the line, the extra length to either end along it.
    // With hard edges a line from 0, 5 to 10, 5 covers pixels 0 to 9 of row 5; an extra 1/64
    // brings the right edge past the centre of pixel 10 and takes that in too.
    auto const x = left == right ? width / 2 : longer;
    auto const y = top == bottom ? width / 2 : longer;
    auto const pixels = graphics.GetPixels(
        {left - x, top - y, right - left + 2 * x, bottom - top + 2 * y}, graphics.IsSmooth());
    if (pixels)
        graphics.Fill(*pixels, pen.color);
    return pixels.has_value();
}

Status DrawPath(GpGraphics& graphics, GpPen const& pen, GpPath const& path)
{
    // The negation also refuses a width that is no number.
    if (!(pen.width < kFarthestPixel))
        return InvalidParameter;
    if (graphics.state.clip.IsEmpty())
        return Ok;
    auto const matrix = graphics.GetShapeMatrix(graphics.IsSmooth());
    // The side of one pixel in world units, from the area that the matrix gives a unit square. A
    // scale of 2 both ways has determinant 4 and gives 0.5.
    auto const pixel = 1 / std::sqrt(std::abs(matrix.xx * matrix.yy - matrix.xy * matrix.yx));
    auto width = double{pen.width};
    // Halves go down, with a little room for noise: 1.5 pixels give ceil(0.999) = 1, 1.6 give 2,
    // 2.5 give 2. A width of 0 still draws one pixel.
    if (!graphics.IsSmooth()) // in whole pixels, or the sides of a frame would differ
        width = std::max(1.0, std::ceil(width / pixel - 0.501)) * pixel;

    // The pixels of both ends belong to a thin line with hard edges; an edge through a centre alone
    // leaves one out.
    auto const longer = width == pixel && !graphics.IsSmooth() && !path.rectangle ? pixel / 64 : 0;
    // DrawFrame turns down hard edges itself, so it may use the pen's own width; DrawLine needs
    // the rounded one.
    if (path.rectangle ? DrawFrame(graphics, pen, *path.rectangle)
                       : DrawLine(graphics, pen, path, float(width), float(longer)))
        return Ok;

    GpPath prolonged;
    // The caller's path must stay as it is, so a copy is made longer.
    if (longer > 0) {
        prolonged = path;
        prolonged.Prolong(longer);
    }
    auto const& line = longer > 0 ? prolonged : path;
    if (DrawStroke(graphics, pen, width, line))
        return Ok;

    auto* const cairo = graphics.BeginCairo(matrix);
    pen.ApplyTo(cairo, width);
    if (!line.AppendTo(cairo, false))
        return ValueOverflow;
    cairo_stroke(cairo);
    return graphics.EndCairo();
}

} // namespace

std::optional<RECT> GetCoveredPixels(RectF const& rect, cairo_matrix_t const& matrix)
{
    auto const edges = GetFixedEdges(rect, matrix);
    return edges ? std::optional(GetPixelsWithin(*edges)) : std::nullopt;
}

// Holds its own reference to the target. The row length is counted in pixels, not bytes: a stride
// of 400 is 100. Clip and shape clip start as wide as they can ever be.
GpGraphics::GpGraphics(cairo_surface_t* target, platform::Region drawable)
    : surface(cairo_surface_reference(target))
    , pixels(ToPixman(target))
    , area(std::move(drawable))
    , mFirstRow(platform::GetRow(target, 0))
    , mRowLength(cairo_image_surface_get_stride(target) / int(sizeof(DWORD)))
{
    constexpr std::size_t kUsualDepth = 8; // of views within views

    state.clip = area;
    state.shapeClip = GetBounds(target);
    saved.reserve(kUsualDepth);
}

bool GpGraphics::IsSmooth() const
{
    return state.smoothing == SmoothingModeAntiAlias || state.smoothing == SmoothingModeHighQuality;
}

cairo_matrix_t GpGraphics::GetPictureMatrix() const
{
    // The origin is added behind the world transform and so is not scaled: with a scale of 2 and
    // an origin of 5, world 3 lies at pixel 11.
    auto matrix = state.world;
    matrix.x0 += origin.x;
    matrix.y0 += origin.y;
    return matrix;
}

cairo_matrix_t GpGraphics::GetShapeMatrix(bool smooth) const
{
    auto const centre = smooth ? 0.5 : 0.5 - kOffCentre;
    auto matrix = GetPictureMatrix();
    matrix.x0 += centre;
    matrix.y0 += centre;
    return matrix;
}

std::optional<RECT> GpGraphics::GetPixels(RectF const& rect, bool smooth) const
{
    auto const edges = GetFixedEdges(rect, GetShapeMatrix(smooth));
    // Or-ing the edges shows in one test whether any has a fraction of a pixel: 2560 has none,
    // 2688 leaves 128.
    auto const isSharp =
        edges && ((edges->left | edges->top | edges->right | edges->bottom) & 0xFF) == 0;
    if (!edges || (smooth && !isSharp))
        return {};
    return GetPixelsWithin(*edges);
}

// Calls draw once for each rectangle of the clip that meets rect, with the common part, which is
// never empty. The order matters: the image is made ready first, cairo's pending work is flushed
// before the memory is touched, and cairo is told of the change at the end.
template <class Draw> void GpGraphics::DrawWithinClip(RECT const& rect, Draw const& draw)
{
    if (image)
        image->BeginDrawing();
    cairo_surface_flush(surface.get());
    state.clip.ForEachRect([&](RECT const& part) {
        auto const visible = platform::Intersect(part, rect);
        if (!platform::IsEmpty(visible))
            draw(visible);
    });
    cairo_surface_mark_dirty(surface.get());
}

// Hands on the row's number and a range of pixels whose end is exclusive.
template <class Draw> void GpGraphics::DrawRows(RECT const& rect, Draw const& draw)
{
    DrawWithinClip(rect, [&](RECT const& part) {
        for (auto y = part.top; y < part.bottom; ++y)
            draw(y, GetRow(y) + part.left, GetRow(y) + part.right);
    });
}

void GpGraphics::Fill(RECT const& rect, ARGB color)
{
    auto const pixel = ToPixel(color);
    // Only a translucent colour laid over the ground has to read it. An opaque one, or one that
    // replaces, is simply written.
    auto const put = color >> 24 != 0xFF && GetOperator() == PIXMAN_OP_OVER ? PutOver : FillRow;
    DrawRows(rect, [=](int, DWORD* first, DWORD* last) { put(first, last, pixel); });
}

void GpGraphics::FillMask(ShapeMask const& mask, ARGB color)
{
    auto const value = ToPixel(color);
    MixWithin(mask, color >> 24 == 0xFF ? HalvesDown : HalvesUp, [=](int) { return value; });
}

void GpGraphics::FillMaskRows(ShapeMask const& mask, RowColors const& colors)
{
    MixWithin(mask, colors.AreSame() ? HalvesDown : HalvesUp,
        [&](int row) { return colors.At(row, RowColors::kAsCairo); });
}

// Needs the runs sorted by row, since it searches them by halves and then walks each row to its
// end. The colour is asked for once a row, by the row of the surface. Drawing goes straight to
// memory, one part of the clip after another.
template <class GetColor>
void GpGraphics::MixWithin(ShapeMask const& mask, Rounding half, GetColor const& getColor)
{
    auto const& runs = mask.coverage.runs;
    auto const& shares = mask.coverage.shares;
    DrawWithinClip(mask.pixels, [&, corner = platform::GetOrigin(mask.pixels)](RECT const& part) {
        // Runs count from the corner of the mask, so the part is moved there as well. Rows and
        // columns get the corner added again when the ground is found.
        auto const seen = platform::operator-(part, corner);
        auto run = std::partition_point(runs.begin(), runs.end(),
            [&](ShapeMask::Run const& each) { return each.row < seen.top; });
        while (run != runs.end() && run->row < seen.bottom) {
            auto const row = run->row;
            auto const color = getColor(row + corner.y);
            auto* const ground = GetRow(row + corner.y) + corner.x;
            for (; run != runs.end() && run->row == row; ++run) {
                // A run beside the visible part ends up with start at or behind end, and nothing
                // is drawn.
                auto const start = std::max<int>(run->start, seen.left);
                auto const end = std::min<int>(run->end, seen.right);
                if (run->shares != ShapeMask::kWhole) {
                    // Shifted so that x can index it directly. For a run that starts at 10 with
                    // its shares from 40 on, x = 12 reads share 42.
                    auto const* const share = shares.data() + run->shares - run->start;
                    for (auto x = start; x < end; ++x)
                        ground[x] = Mix(color, share[x], ground[x], half);
                } else if (start < end) {
                    color >> 24 == 0xFF ? FillRow(ground + start, ground + end, color)
                                        : PutOver(ground + start, ground + end, color);
                }
            }
        }
    });
}

void GpGraphics::FillRows(RECT const& rect, RowColors const& colors)
{
    DrawRows(
        rect, [&](int row, DWORD* first, DWORD* last) { FillRow(first, last, colors.At(row)); });
}

void GpGraphics::Composite(
    pixman_op_t op, pixman_image_t* source, pixman_image_t* mask, RECT const& target, POINT from)
{
    // Each part has to read source and mask at its own offset, or every rectangle of the clip
    // would show their beginning. With a target from 10 and a part from 30, the mask is read at 20
    // and the source at from.x + 20.
    DrawWithinClip(target, [&](RECT const& part) {
        auto const x = part.left - target.left;
        auto const y = part.top - target.top;
        pixman_image_composite32(op, source, mask, pixels.get(), from.x + x, from.y + y, x, y,
            part.left, part.top, platform::GetWidth(part), platform::GetHeight(part));
    });
}

// The context is kept between calls, and its clip is rebuilt only when it differs from the
// state's. The clip must not be empty here: it would equal that of a new context, which in truth
// has none. FillPath and DrawPath turn back before that. Each call is to be followed by EndCairo.
cairo_t* GpGraphics::BeginCairo(cairo_matrix_t const& matrix)
{
    if (image)
        image->BeginDrawing();
    if (!mCairo) {
        mCairo.reset(cairo_create(surface.get()));
        mCairoClip = {};
    }
    auto* const cairo = mCairo.get();
    if (!(mCairoClip == state.clip)) {
        mCairoClip = state.clip;
        cairo_reset_clip(cairo);
        // The clip is in pixels, so no matrix from an earlier call may act on it. The caller's
        // matrix is set after it.
        cairo_identity_matrix(cairo);
        state.clip.ForEachRect([&](RECT const& rect) {
            cairo_rectangle(
                cairo, rect.left, rect.top, platform::GetWidth(rect), platform::GetHeight(rect));
        });
        cairo_clip(cairo);
    }
    cairo_set_matrix(cairo, &matrix);
    cairo_set_antialias(cairo, IsSmooth() ? CAIRO_ANTIALIAS_DEFAULT : CAIRO_ANTIALIAS_NONE);
    cairo_set_operator(cairo,
        state.compositing == CompositingModeSourceCopy ? CAIRO_OPERATOR_SOURCE
                                                       : CAIRO_OPERATOR_OVER);
    return cairo;
}

Status GpGraphics::EndCairo()
{
    // Cairo's drawing calls return nothing and keep the first error in the context, so one look at
    // the end covers them all.
    auto const status = cairo_status(mCairo.get());
    if (status == CAIRO_STATUS_SUCCESS)
        return Ok;
    mCairo.reset(); // it would refuse everything from now on
    return status == CAIRO_STATUS_NO_MEMORY ? OutOfMemory : GenericError;
}

Status GdiplusStartup(ULONG_PTR* token, GdiplusStartupInput const* input, GdiplusStartupOutput*)
{
    if (!token || !input || input->GdiplusVersion != 1)
        return InvalidParameter;
    *token = ++startups;
    return Ok;
}

void GdiplusShutdown(ULONG_PTR)
{
    --startups;
}

namespace DllExports {

void* GdipAlloc(std::size_t size)
{
    return startups > 0 ? std::malloc(size) : nullptr;
}

void GdipFree(void* memory)
{
    std::free(memory);
}

Status GdipCreateFromHDC(HDC handle, GpGraphics** graphics)
{
    auto const dc = platform::Find<platform::DeviceContext>(handle);
    if (!dc || !dc->pixels)
        return InvalidParameter;
    *graphics = new GpGraphics(dc->pixels.get(), dc->GetClip());
    (*graphics)->dc = handle;
    (*graphics)->origin = dc->origin;
    return Ok;
}

Status GdipGetImageGraphicsContext(GpImage* image, GpGraphics** graphics)
{
    return Use(image, [&](GpImage& i) {
        *graphics = new GpGraphics(i.surface.get(), GetBounds(i.surface.get()));
        (*graphics)->image = image;
    });
}

Status GdipDeleteGraphics(GpGraphics* graphics)
{
    // What was drawn on an image reaches the caller's memory before the graphics goes. While a DC
    // is out, the flush answers ObjectBusy and the graphics lives on.
    auto const status = GdipFlush(graphics, FlushIntentionFlush);
    if (status == Ok)
        delete graphics;
    return status;
}

Status GdipFlush(GpGraphics* graphics, FlushIntention)
{
    return Use(graphics, [](GpGraphics& g) {
        if (g.image)
            g.image->Deliver();
    });
}

// The graphics stays busy until the DC is back.
Status GdipGetDC(GpGraphics* graphics, HDC* dc)
{
    if (!graphics)
        return InvalidParameter;
    if (graphics->busy.exchange(true, std::memory_order_acquire))
        return ObjectBusy;
    // A graphics made from a DC lends that same handle. One on an image makes a new DC on the same
    // surface, limited to the area and not to the present clip.
    graphics->lentDC = graphics->dc;
    if (graphics->image) {
        // Whoever draws through the DC goes past DrawWithinClip and BeginCairo, so the image is
        // made ready here.
        graphics->image->BeginDrawing();
        auto const lent = std::make_shared<platform::DeviceContext>();
        lent->pixels.reset(cairo_surface_reference(graphics->surface.get()));
        lent->visible = graphics->area;
        graphics->lentDC = platform::MakeHandle<HDC>(lent);
    }
    *dc = graphics->lentDC;
    return Ok;
}

Status GdipReleaseDC(GpGraphics* graphics, HDC dc)
{
    // Busy is not asked, as GdipGetDC has left it set. Only the handle that is out is taken, so a
    // second release fails.
    if (!graphics || !dc || graphics->lentDC != dc)
        return InvalidParameter;
    // Only a handle that GdipGetDC made is removed; the other belongs to the caller.
    if (graphics->image)
        platform::RemoveHandle(dc);
    graphics->lentDC = nullptr;
    graphics->busy.store(false, std::memory_order_release);
    return Ok;
}

Status GdipSaveGraphics(GpGraphics* graphics, GraphicsState* state)
{
    return Use(graphics, [&](GpGraphics& g) {
        // Numbers rise from 1 and are not used again after a restore, so an outdated one is not
        // mistaken for a newer state.
        g.saved.emplace_back(++g.lastSaved, g.state);
        *state = g.lastSaved;
    });
}

Status GdipRestoreGraphics(GpGraphics* graphics, GraphicsState state)
{
    return Use(graphics, [&](GpGraphics& g) {
        auto const isWanted = [&](auto const& saved) { return saved.first == state; };
        auto const found = std::find_if(g.saved.rbegin(), g.saved.rend(), isWanted);
        if (found == g.saved.rend())
            return InvalidParameter;
        g.state = std::move(found->second);
        // The entry goes, and all that were saved after it. With 1, 2 and 3 saved, restoring 2
        // leaves 1, and 3 is refused from then on. The base of a reverse iterator lies one behind
        // its element, hence the step back.
        g.saved.erase(std::prev(found.base()), g.saved.end());
        return Ok;
    });
}

Status GdipSetSmoothingMode(GpGraphics* graphics, SmoothingMode mode)
{
    return Use(graphics, [&](GpGraphics& g) { g.state.smoothing = mode; });
}

Status GdipGetSmoothingMode(GpGraphics* graphics, SmoothingMode* mode)
{
    return Use(graphics, [&](GpGraphics& g) { *mode = g.state.smoothing; });
}

Status GdipSetInterpolationMode(GpGraphics* graphics, InterpolationMode mode)
{
    return Use(graphics, [&](GpGraphics& g) { g.state.interpolation = mode; });
}

Status GdipSetTextRenderingHint(GpGraphics* graphics, TextRenderingHint hint)
{
    return Use(graphics, [&](GpGraphics& g) { g.state.textHint = hint; });
}

Status GdipGetTextRenderingHint(GpGraphics* graphics, TextRenderingHint* hint)
{
    return Use(graphics, [&](GpGraphics& g) { *hint = g.state.textHint; });
}

Status GdipSetCompositingMode(GpGraphics* graphics, CompositingMode mode)
{
    return Use(graphics, [&](GpGraphics& g) { g.state.compositing = mode; });
}

// These fine adjustments have no counterpart here.
Status GdipSetTextContrast(GpGraphics* graphics, UINT)
{
    // Still goes through Use, so that null and a busy graphics are answered as elsewhere.
    return Use(graphics, [](GpGraphics&) {});
}

Status GdipSetCompositingQuality(GpGraphics* graphics, CompositingQuality)
{
    return Use(graphics, [](GpGraphics&) {});
}

Status GdipSetPixelOffsetMode(GpGraphics* graphics, PixelOffsetMode)
{
    return Use(graphics, [](GpGraphics&) {});
}

Status GdipSetWorldTransform(GpGraphics* graphics, GpMatrix* matrix)
{
    if (!matrix)
        return InvalidParameter;
    return Use(graphics, [&](GpGraphics& g) { return SetWorld(g, matrix->value); });
}

Status GdipGetWorldTransform(GpGraphics* graphics, GpMatrix* matrix)
{
    if (!matrix)
        return InvalidParameter;
    return Use(graphics, [&](GpGraphics& g) { matrix->value = g.state.world; });
}

Status GdipResetWorldTransform(GpGraphics* graphics)
{
    return Use(graphics, [](GpGraphics& g) { cairo_matrix_init_identity(&g.state.world); });
}

Status GdipMultiplyWorldTransform(GpGraphics* graphics, GpMatrix const* matrix, MatrixOrder order)
{
    if (!matrix)
        return InvalidParameter;
    return Use(graphics, [&](GpGraphics& g) {
        auto const& world = g.state.world;
        auto const isFirst = order == MatrixOrderPrepend;
        cairo_matrix_t product;
        // Cairo applies the first factor first. Prepend lets the given matrix act before the
        // world, any other order after it. The product is kept apart, since world refers to the
        // state and may yet have to stay.
        cairo_matrix_multiply(
            &product, isFirst ? &matrix->value : &world, isFirst ? &world : &matrix->value);
        return SetWorld(g, product);
    });
}

Status GdipTranslateWorldTransform(GpGraphics* graphics, REAL x, REAL y, MatrixOrder order)
{
    return Use(graphics, [&](GpGraphics& g) { // twice for each shape
        auto world = g.state.world;
        double dx = x, dy = y;
        // A prepended shift is in world units and passes through the scale and turn: 3 under a
        // scale of 2 moves by 6 pixels, appended by 3.
        if (order == MatrixOrderPrepend)
            cairo_matrix_transform_distance(&world, &dx, &dy);
        world.x0 += dx;
        world.y0 += dy;
        // A shift cannot make a matrix lose its inverse, so finite numbers are all there is to
        // check. Infinity or NaN in either one shows in the sum, and the state is still untouched.
        if (!std::isfinite(world.x0 + world.y0))
            return InvalidParameter;
        g.state.world = world;
        return Ok;
    });
}

Status GdipCreateMatrix(GpMatrix** matrix)
{
    return GdipCreateMatrix2(1, 0, 0, 1, 0, 0, matrix);
}

// The six numbers stand in the order of cairo_matrix_t's fields: xx, yx, xy, yy, x0, y0. Any
// values are taken; SetWorld judges them on use.
Status GdipCreateMatrix2(
    REAL m11, REAL m12, REAL m21, REAL m22, REAL dx, REAL dy, GpMatrix** matrix)
{
    *matrix = new GpMatrix{{m11, m12, m21, m22, dx, dy}};
    return Ok;
}

Status GdipDeleteMatrix(GpMatrix* matrix)
{
    delete matrix;
    return Ok;
}

Status GdipGetMatrixElements(GpMatrix const* matrix, REAL* elements)
{
    return Use(matrix, [&](GpMatrix const& m) {
        // Writes six numbers in the order that GdipCreateMatrix2 takes them, so elements needs
        // room for six.
        auto const& v = m.value;
        for (auto const element : {v.xx, v.yx, v.xy, v.yy, v.x0, v.y0})
            *elements++ = static_cast<REAL>(element);
    });
}

// Narrows the clip but, unlike GdipSetClipPath, not the shape clip, which only Replace sets back.
Status GdipSetClipRectI(GpGraphics* graphics, INT x, INT y, INT width, INT height, CombineMode mode)
{
    return Use(graphics, [&](GpGraphics& g) {
        GpPath path;
        path.AddRectangle({static_cast<REAL>(x), static_cast<REAL>(y), static_cast<REAL>(width),
            static_cast<REAL>(height)});
        return ClipToPath(g, path, mode) ? Ok : ValueOverflow;
    });
}

Status GdipSetClipPath(GpGraphics* graphics, GpPath* path, CombineMode mode)
{
    if (!path)
        return InvalidParameter;
    return Use(graphics, [&](GpGraphics& g) {
        auto const box = ClipToPath(g, *path, mode);
        if (!box)
            return ValueOverflow;
        // Comes after ClipToPath, which in Replace mode has just widened the shape clip to the
        // whole surface.
        g.state.shapeClip = platform::Intersect(g.state.shapeClip, *box);
        return Ok;
    });
}

Status GdipSetClipHrgn(GpGraphics* graphics, HRGN region, CombineMode mode)
{
    auto const object = platform::Find<platform::RegionObject>(region);
    if (!object)
        return InvalidParameter;
    return Use(graphics, [&](GpGraphics& g) {
        // Moves a copy, so the caller's region stays where it is. It is in device coordinates: the
        // origin counts, the world transform does not.
        auto pixels = object->region;
        pixels.Move(g.origin);
        Clip(g, std::move(pixels), mode);
    });
}

Status GdipGetClip(GpGraphics* graphics, GpRegion* region)
{
    if (!region)
        return InvalidParameter;
    return Use(graphics, [&](GpGraphics& g) {
        // Until a clip is set the region counts as infinite, though its pixels still hold the
        // drawable area.
        region->infinite = !g.state.clipped;
        region->pixels = g.state.clip;
        region->pixels.Move({-g.origin.x, -g.origin.y});
    });
}

Status GdipGetVisibleClipBoundsI(GpGraphics* graphics, Rect* bounds)
{
    return Use(graphics, [&](GpGraphics& g) {
        auto const box = g.state.clip.GetBox();
        auto matrix = g.GetPictureMatrix();
        cairo_matrix_invert(&matrix);
        Box const pixels{1.0 * box.left, 1.0 * box.top, 1.0 * box.right, 1.0 * box.bottom};
        auto const [left, top, right, bottom] = Transform(pixels, matrix);
        // World coordinates reach further than pixels. Half the range leaves room for the size.
        constexpr INT farthest = (1 << 30) - 1;
        auto const toWhole = [](double value) { return static_cast<INT>(Limit(value, farthest)); };
        // Outward, but not for the noise of the matrix.
        constexpr double noise = 0.001;
        // A left edge of 9.9999 gives 10 rather than 9, while 9.5 gives 9. On the right 20.0002
        // gives 20, and 20.5 gives 21.
        bounds->X = toWhole(std::floor(left + noise));
        bounds->Y = toWhole(std::floor(top + noise));
        bounds->Width = toWhole(std::ceil(right - noise)) - bounds->X;
        bounds->Height = toWhole(std::ceil(bottom - noise)) - bounds->Y;
    });
}

Status GdipCreateRegion(GpRegion** region)
{
    *region = new GpRegion;
    return Ok;
}

Status GdipDeleteRegion(GpRegion* region)
{
    delete region;
    return Ok;
}

Status GdipIsInfiniteRegion(GpRegion* region, GpGraphics*, BOOL* infinite)
{
    return Use(region, [&](GpRegion& r) { *infinite = r.infinite; });
}

// An infinite region has no handle.
Status GdipGetRegionHRgn(GpRegion* region, GpGraphics*, HRGN* handle)
{
    return Use(region, [&](GpRegion& r) {
        *handle = nullptr;
        // An infinite region answers Ok with a null handle; an empty one gets a real handle, so
        // the two can be told apart.
        if (!r.infinite)
            *handle =
                platform::MakeHandle<HRGN>(std::make_shared<platform::RegionObject>(r.pixels));
    });
}

Status GdipFillRectangle(
    GpGraphics* graphics, GpBrush* brush, REAL x, REAL y, REAL width, REAL height)
{
    if (!brush)
        return InvalidParameter;
    return Use(graphics, [&](GpGraphics& g) {
        // Goes in as a path so that FillPath sees a rectangle and can take its short ways.
        GpPath path;
        path.AddRectangle({x, y, width, height});
        return FillPath(g, *brush, path);
    });
}

Status GdipFillPath(GpGraphics* graphics, GpBrush* brush, GpPath* path)
{
    if (!brush || !path)
        return InvalidParameter;
    return Use(graphics, [&](GpGraphics& g) { return FillPath(g, *brush, *path); });
}

Status GdipDrawPath(GpGraphics* graphics, GpPen* pen, GpPath* path)
{
    if (!pen || !path)
        return InvalidParameter;
    return Use(graphics, [&](GpGraphics& g) { return DrawPath(g, *pen, *path); });
}

} // namespace DllExports
} // namespace Gdiplus
