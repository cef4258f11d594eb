/*
 * Backs GDI+ images with cairo surfaces and draws them with pixman or cairo. An image may mirror
 * foreign memory whose layout cairo can't use: BeginReading refreshes the surface from it,
 * BeginDrawing also marks it as changed, and Deliver writes changes back. The drawing entry points
 * end in DrawImage, which builds a matrix from picture to target pixels, clips the source, and
 * then either copies pixels one to one with Place or hands over to Resample. Resample picks
 * nearest pixels itself or lets cairo filter.
 */
#include "platform/gdi/dc_internal.h"
#include "platform/gdiplus/gdiplus_internal.h"
#include "platform/gdiplus/picture_files.h"
#include "zylui/platform/ole/ole.h"

#include <cstring>
#include <memory>
#include <string>

namespace Gdiplus {
namespace {

// How the pixels of foreign memory become premultiplied ones, and back.
struct Opaque24 {
    static constexpr int kSize = 3;
    // Bytes lie as blue, green, red, so 10 20 30 in hex becomes 0xFF302010. Full alpha makes the
    // colour its own premultiplied form.
    static ARGB Load(BYTE const* p) { return 0xFF000000 | p[2] << 16 | p[1] << 8 | p[0]; }
    // Copies the low three bytes of a little-endian ARGB, which drops alpha.
    static void Store(ARGB color, BYTE* p) { std::memcpy(p, &color, 3); }
};
struct Straight32 {
    static constexpr int kSize = 4;
    static ARGB Load(BYTE const* p)
    {
        ARGB color;
        // Copied byte by byte because foreign memory need not be aligned for an ARGB.
        std::memcpy(&color, p, 4);
        return Premultiply(color);
    }
    static void Store(ARGB color, BYTE* p)
    {
        color = Unpremultiply(color);
        std::memcpy(p, &color, 4);
    }
};

// Visits each pixel of foreign memory together with its twin on the surface.
template <class Form, class Visit> void VisitPixels(GpImage& image, Visit visit)
{
    // The caller must have checked that the image has foreign memory. Surface and memory share one
    // size, so the surface's bounds serve for both.
    auto* const surface = image.surface.get();
    auto const width = cairo_image_surface_get_width(surface);
    auto const height = cairo_image_surface_get_height(surface);
    // Cairo must finish pending drawing before its pixels are touched directly, and must be told
    // afterwards that they may have changed.
    cairo_surface_flush(surface);
    for (int y = 0; y < height; ++y) {
        // Rows are found by stride, since they may end in padding that the inner loop doesn't step
        // over.
        auto* foreign = image.foreign->bytes + y * image.foreign->stride;
        auto* const colors = platform::GetRow(surface, y);
        for (int x = 0; x < width; ++x, foreign += Form::kSize)
            visit(foreign, colors[x]);
    }
    cairo_surface_mark_dirty(surface);
}

template <class Form> void Read(GpImage& image)
{
    VisitPixels<Form>(image, [](BYTE const* foreign, ARGB& color) { color = Form::Load(foreign); });
}

// Leaves unchanged pixels alone: their colours would suffer from the way there and back.
template <class Form> void Write(GpImage& image)
{
    VisitPixels<Form>(image, [](BYTE* foreign, ARGB color) {
        // The comparison is between premultiplied colours. A straight pixel with alpha 0 but some
        // red loads as 0, so if the surface still holds 0 there, the red survives in the foreign
        // memory.
        if (Form::Load(foreign) != color)
            Form::Store(color, foreign);
    });
}

// Returns what was read until the end or the first failure. The result is empty if the stream
// begins with no known picture format.
std::string ReadAll(IStream& stream)
{
    std::string bytes;
    char buffer[16384];
    ULONG count = 0;
    while (SUCCEEDED(stream.Read(buffer, sizeof buffer, &count)) && count > 0) {
        // An empty string means this is the first block, the one that holds the signature. Unknown
        // data is given up here instead of being read to its end.
        if (bytes.empty() && !FindPictureFormat({buffer, count}))
            break;
        bytes.append(buffer, count);
    }
    return bytes;
}

// Cairo returns a surface in an error state rather than null, so each new surface has to be asked.
// Failures other than lack of memory, such as a bad stride, count as bad parameters.
Status GetStatus(cairo_surface_t* surface)
{
    auto const status = cairo_surface_status(surface);
    if (status == CAIRO_STATUS_SUCCESS)
        return Ok;
    return status == CAIRO_STATUS_NO_MEMORY ? OutOfMemory : InvalidParameter;
}

// Takes over the surface at once, so it is released on failure too. The output pointer is written
// only on success.
Status MakeImage(cairo_surface_t* surface, std::optional<GpImage::Foreign> foreign, GpImage** image)
{
    SurfacePtr owner(surface);
    if (auto const status = GetStatus(surface); status != Ok)
        return status;
    *image = new GpImage{std::move(owner), ToPixman(surface), foreign};
    return Ok;
}

// True when the matrix moves a picture of that size and does nothing else that shows.
bool OnlyMoves(cairo_matrix_t const& m, double width, double height)
{
    // Each sum bounds how far scaling and shear can shift a point of the picture along one axis. A
    // scale of 1.00001 shifts a width of 500 by 0.005 pixels and passes; a width of 2000 is off by
    // 0.02 and fails.
    return std::abs(m.xx - 1) * width + std::abs(m.xy) * height < 0.01
        && std::abs(m.yx) * width + std::abs(m.yy - 1) * height < 0.01;
}

// Some of a picture's pixels, which stay where they are.
SurfacePtr CutOut(cairo_surface_t* picture, RECT const& pixels)
{
    // The result borrows the picture's memory, so the picture must outlive it. Keeping the full
    // stride makes each row skip the pixels that were cut away.
    return SurfacePtr(cairo_image_surface_create_for_data(
        reinterpret_cast<unsigned char*>(platform::GetRow(picture, pixels.top) + pixels.left),
        cairo_image_surface_get_format(picture), platform::GetWidth(pixels),
        platform::GetHeight(pixels), cairo_image_surface_get_stride(picture)));
}

// What can be seen of a picture that reaches far out, and where it stands
SurfacePtr GetNearPart(GpGraphics const& graphics, cairo_surface_t* picture, cairo_matrix_t& matrix)
{
    // The clip box is taken back into picture coordinates. With scale 64 and offset -640000, a
    // clip from 0 to 640 shows columns 10000 to 10010 of a picture 20000 wide; the part then
    // starts at 9998, is 15 wide, and its offset shrinks to -128.
    auto inverse = matrix;
    cairo_matrix_invert(&inverse);
    auto const box = graphics.state.clip.GetBox();
    double left = box.left, top = box.top, right = box.right, bottom = box.bottom;
    cairo_matrix_transform_point(&inverse, &left, &top);
    cairo_matrix_transform_point(&inverse, &right, &bottom);
    // Limits the value while it is still a double, because a huge one would not fit the int.
    auto const limit = [](double value, int size) {
        return static_cast<int>(std::max(0.0, std::min<double>(size, value)));
    };
    auto const width = cairo_image_surface_get_width(picture);
    auto const height = cairo_image_surface_get_height(picture);
    constexpr int kFilter = 2; // reads so many pixels around
    // A mirrored picture swaps left and right, hence the minimum here and the maximum below.
    auto const x = limit(std::min(left, right) - kFilter, width - 1);
    auto const y = limit(std::min(top, bottom) - kFilter, height - 1);
    auto const partWidth = limit(std::max(left, right) + kFilter + 1, width) - x;
    auto const partHeight = limit(std::max(top, bottom) + kFilter + 1, height) - y;
    // Two opposite corners bound the visible part only when there is no rotation or shear. The
    // caller takes an empty result as nothing to paint.
    if (matrix.xy != 0 || matrix.yx != 0 || partWidth <= 0 || partHeight <= 0)
        return {};

    // Moves the origin to the part's first pixel, so that the part lands where those pixels were.
    cairo_matrix_translate(&matrix, x, y);
    // Resample pads the picture with its edge colours, so a single column gives the same colour at
    // any x. Dropping scale and offset gets rid of values that may be too large for cairo.
    if (partWidth == 1) { // looks the same at every width
        matrix.xx = 1;
        matrix.x0 = 0;
    }
    if (partHeight == 1) {
        matrix.yy = 1;
        matrix.y0 = 0;
    }
    return CutOut(picture, {x, y, x + partWidth, y + partHeight});
}

// The picture in the pixels of the target, each with the colour nearest to its centre. Cairo counts
// them from where painting begins, so that a part that is painted again would not match.
SurfacePtr PickNearest(cairo_surface_t* picture, cairo_matrix_t matrix, RECT const& target)
{
    // From here on the matrix leads from target to picture. Only its scales and offsets are used,
    // so it must not rotate or shear.
    cairo_matrix_invert(&matrix);
    auto const find = [](int pixel, double scale, double offset, int size) {
        // Works from centre to centre: at double size the scale is 0.5, so target pixel 5 gives
        // 0.5 * 5.5 - 0.5 = 2.25, which is pixel 2. Clamping keeps pixels at the rim from reading
        // outside the picture.
        return std::clamp(RoundToPixel(scale * (pixel + 0.5) + offset - 0.5), 0, size - 1);
    };
    // Without shear the columns are the same in each row, so they are worked out once.
    std::vector<int> columns(static_cast<std::size_t>(platform::GetWidth(target)));
    for (std::size_t i = 0; i < columns.size(); ++i) {
        columns[i] = find(target.left + static_cast<int>(i), matrix.xx, matrix.x0,
            cairo_image_surface_get_width(picture));
    }

    SurfacePtr result(cairo_image_surface_create(cairo_image_surface_get_format(picture),
        platform::GetWidth(target), platform::GetHeight(target)));
    if (cairo_surface_status(result.get()) != CAIRO_STATUS_SUCCESS)
        throw std::bad_alloc();
    cairo_surface_flush(picture);
    for (int y = target.top; y < target.bottom; ++y) {
        auto const* const from = platform::GetRow(
            picture, find(y, matrix.yy, matrix.y0, cairo_image_surface_get_height(picture)));
        std::transform(columns.begin(), columns.end(),
            platform::GetRow(result.get(), y - target.top), [&](int x) { return from[x]; });
    }
    cairo_surface_mark_dirty(result.get());
    return result;
}

// Without scaling, from that pixel of the picture on
void Place(GpGraphics& graphics, pixman_image_t* picture, RECT const& target, double opacity,
    POINT from = {})
{
    // Opacity must lie between 0 and 1 to fit 16 bits; 0.5 becomes 32767. A full opacity needs no
    // mask at all.
    pixman_color_t const alpha{0, 0, 0, static_cast<std::uint16_t>(opacity * 0xFFFF)};
    PixmanPtr const mask(opacity < 1 ? pixman_image_create_solid_fill(&alpha) : nullptr);
    graphics.Composite(graphics.GetOperator(), picture, mask.get(), target, from);
}

// Paints the source rectangle, given in picture coordinates, through the matrix. When the covered
// area is a pixel rectangle, target holds it; otherwise the outline is clipped as a path.
Status Resample(GpGraphics& graphics, cairo_surface_t* picture, cairo_matrix_t const& matrix,
    RectF const& source, double opacity)
{
    // Only the edges are shifted. The colours are still looked up with the unshifted matrix.
    auto edgeMatrix = matrix;
    edgeMatrix.x0 -= kOffCentre;
    edgeMatrix.y0 -= kOffCentre;
    auto target = GetCoveredPixels(source, edgeMatrix);
    RECT whole{};
    if (target) {
        // The area within the surface is kept apart from the area within the clip, because the
        // choice below depends on whether the clip hides some of it.
        whole = platform::Intersect(*target, GetBounds(graphics.surface.get()));
        target = platform::Intersect(whole, graphics.state.clip.GetBox());
        if (platform::IsEmpty(*target))
            return Ok;
    }

    auto const isSoft = graphics.state.interpolation == InterpolationModeLowQuality;
    auto const isFine = graphics.state.interpolation == InterpolationModeHighQuality;
    if (target && !isSoft && !isFine) {
        auto const pixels = PickNearest(picture, matrix, *target);
        Place(graphics, ToPixman(pixels.get()).get(), *target, opacity);
        return Ok;
    }

    // Cairo rounds its way through the picture for the middle of what it paints. So that a part
    // that is painted again matches, all of a small picture is painted, in the same place.
    constexpr int kMostPixels = 1 << 16;
    // Dividing avoids an overflow of width times height: with 200 rows, up to 327 columns count as
    // small. The height can't be 0, as the target inside it isn't empty.
    if (target && !platform::AreSame(*target, whole)
        && platform::GetWidth(whole) <= kMostPixels / platform::GetHeight(whole)) {
        // Of the room up to that place, only its rows take memory.
        auto const stride = static_cast<std::size_t>(whole.right);
        std::unique_ptr<DWORD[]> const rows(new DWORD[stride * platform::GetHeight(whole)]);
        // Only the columns of the area are cleared. Those to its left stay uninitialised, so
        // nothing may read them.
        for (int y = 0; y < platform::GetHeight(whole); ++y)
            std::fill_n(&rows[y * stride + whole.left], platform::GetWidth(whole), 0);
        // This is where row 0 would lie. With top 100 and right 50 it is 20000 bytes before the
        // buffer, and row 100 falls on the buffer's start. Rows above the area have no memory and
        // must not be touched.
        auto const start =
            reinterpret_cast<std::uintptr_t>(rows.get()) - whole.top * stride * sizeof(DWORD);
        SurfacePtr const painted(
            cairo_image_surface_create_for_data(reinterpret_cast<unsigned char*>(start),
                CAIRO_FORMAT_ARGB32, whole.right, whole.bottom, whole.right * int(sizeof(DWORD))));
        GpGraphics all(painted.get(), whole);
        all.state.interpolation = graphics.state.interpolation;
        // Coordinates and matrix are the same as for the real surface, which is what makes cairo
        // round alike each time.
        if (auto const status = Resample(all, picture, matrix, source, opacity); status != Ok)
            return status;
        // The opacity is already in the painted pixels, so a mask here would apply it twice.
        graphics.Composite(graphics.GetOperator(), all.pixels.get(), nullptr, *target,
            platform::GetOrigin(*target));
        return Ok;
    }

    auto pictureMatrix = matrix;
    SurfacePtr part;
    if (!SuitsPatterns(matrix)) {
        // Changes pictureMatrix to suit the part. The target and edgeMatrix still describe the
        // whole picture, so the clip stays right.
        part = GetNearPart(graphics, picture, pictureMatrix);
        if (!part || !SuitsPatterns(pictureMatrix))
            return Ok;
    }
    auto* const cairo = graphics.BeginCairo(pictureMatrix);
    cairo_save(cairo);
    // Cairo ties a source to the matrix in force when it is set. This must come before the matrix
    // changes for the clip, or the picture would move with it.
    cairo_set_source_surface(cairo, part ? part.get() : picture, 0, 0);
    // Filters read beyond the rim; repeating the edge pixels keeps the borders from fading into
    // transparency.
    cairo_pattern_set_extend(cairo_get_source(cairo), CAIRO_EXTEND_PAD);
    // Nearest is reached only for areas that are not pixel rectangles, as PickNearest has dealt
    // with the others.
    cairo_pattern_set_filter(cairo_get_source(cairo),
        isFine       ? CAIRO_FILTER_GOOD
            : isSoft ? CAIRO_FILTER_BILINEAR
                     : CAIRO_FILTER_NEAREST);
    cairo_set_antialias(cairo, CAIRO_ANTIALIAS_NONE);
    if (target) {
        // The target is already in device pixels.
        cairo_identity_matrix(cairo);
        cairo_rectangle(cairo, target->left, target->top, platform::GetWidth(*target),
            platform::GetHeight(*target));
    } else {
        cairo_set_matrix(cairo, &edgeMatrix);
        GpPath frame;
        frame.AddRectangle(source);
        frame.AppendTo(cairo, true);
    }
    cairo_clip(cairo);
    cairo_paint_with_alpha(cairo, opacity);
    cairo_restore(cairo);
    return graphics.EndCairo();
}

// The pixels that a part of a picture consists of: those whose centres lie in it, or one if there
// are none.
RECT GetPixelsOf(RectF const& part, RECT const& picture)
{
    // A centre on the start counts and one on the end doesn't: 0.5 to 2.5 gives pixels 0 and 1.
    // From 1.2 to 1.4 holds no centre, so both ends round to 1 and the maximum makes it pixel 1
    // alone.
    auto const find = [](double start, double end, int size) {
        auto const first = std::min(static_cast<int>(std::ceil(start - 0.5)), size - 1);
        return std::make_pair(first, std::max(static_cast<int>(std::ceil(end - 0.5)), first + 1));
    };
    auto const [left, right] = find(part.X, double{part.X} + part.Width, picture.right);
    auto const [top, bottom] = find(part.Y, double{part.Y} + part.Height, picture.bottom);
    return {left, top, right, bottom};
}

Status DrawImage(
    GpGraphics& graphics, GpImage& image, RectF const& target, RectF const& source, double opacity)
{
    // Written as a negation so that NaN is refused too.
    if (!(source.Width > 0 && source.Height > 0))
        return InvalidParameter;
    auto matrix = graphics.GetPictureMatrix();
    // The last step applies first. For a source at 10, 20 wide, and a target at 100, 40 wide, x =
    // 15 becomes 5, then 10, then 110. A negative target width mirrors.
    cairo_matrix_translate(&matrix, target.X, target.Y);
    cairo_matrix_scale(&matrix, target.Width / source.Width, target.Height / source.Height);
    cairo_matrix_translate(&matrix, -source.X, -source.Y);
    if (!IsInvertible(matrix) || graphics.state.clip.IsEmpty())
        return Ok;

    // Must come before any use of the surface, which may lag behind the foreign memory.
    image.BeginReading();
    auto const copy = platform::CopyIfShared(image.surface.get(), graphics.surface.get());
    auto* const surface = copy ? copy.get() : image.surface.get();
    auto const picture = GetBounds(surface);
    auto const left = std::max(source.X, 0.f),
               top = std::max(source.Y, 0.f); // nothing is around it
    // Clipping the source leaves the matrix alone, so the rest is not stretched. A source from -10
    // to 20 on a target from 0 to 60 keeps its part from 0 to 20, which still begins at 20.
    RectF part{left, top, std::min(source.X + source.Width, REAL(picture.right)) - left,
        std::min(source.Y + source.Height, REAL(picture.bottom)) - top};
    if (!(part.Width > 0 && part.Height > 0))
        return Ok;

    auto const pixels = GetPixelsOf(part, picture);
    auto const isWhole = part.X == REAL(pixels.left) && part.Y == REAL(pixels.top)
        && part.Width == REAL(platform::GetWidth(pixels))
        && part.Height == REAL(platform::GetHeight(pixels));
    POINT const corner{RoundToPixel(matrix.x0), RoundToPixel(matrix.y0)};
    auto const isSmooth = graphics.state.interpolation == InterpolationModeLowQuality
        || graphics.state.interpolation == InterpolationModeHighQuality;
    auto const isBetweenPixels =
        std::abs(matrix.x0 - corner.x) > 0.01 || std::abs(matrix.y0 - corner.y) > 0.01;
    // Plain copying needs whole source pixels and no scaling. With a smooth mode a fractional
    // offset has to mix neighbours, so that goes to Resample; other modes just use the rounded
    // corner.
    if (isWhole && OnlyMoves(matrix, picture.right, picture.bottom)
        && !(isSmooth && isBetweenPixels)) {
        // The image's own pixman view shows the original surface, so a copy needs a view of its
        // own.
        auto const copied = copy ? ToPixman(surface) : nullptr;
        auto* const shown = copied ? copied.get() : image.pixels.get();
        Place(graphics, shown, platform::operator+(pixels, corner), opacity,
            platform::GetOrigin(pixels));
        return Ok;
    }
    if (platform::AreSame(pixels, picture))
        return Resample(graphics, surface, matrix, part, opacity);

    // Its edges would be mixed with what lies beside them.
    cairo_matrix_translate(&matrix, pixels.left, pixels.top);
    // Part and matrix shift by opposite amounts, which leaves the picture in place.
    part.X -= REAL(pixels.left);
    part.Y -= REAL(pixels.top);
    // The cut-out borrows from the surface and lasts until the call returns.
    return Resample(graphics, CutOut(surface, pixels).get(), matrix, part, opacity);
}

} // namespace

// Reads the foreign memory anew each time, since its owner may have changed it. While drawing is
// undelivered the surface is the newer one, and reading would wipe that drawing out.
void GpImage::BeginReading()
{
    if (!foreign || undelivered)
        return;
    if (foreign->format == PixelFormat24bppRGB)
        Read<Opaque24>(*this);
    else
        Read<Straight32>(*this);
}

// Reads first, so that drawing lands on the current contents. The mark is set only where foreign
// memory exists, which Deliver relies on.
void GpImage::BeginDrawing()
{
    BeginReading();
    undelivered = foreign.has_value();
}

void GpImage::Deliver()
{
    // Clears the mark as it tests it, so a second call does nothing until drawing begins again.
    if (!std::exchange(undelivered, false))
        return;
    if (foreign->format == PixelFormat24bppRGB)
        Write<Opaque24>(*this);
    else
        Write<Straight32>(*this);
}

namespace DllExports {

Status GdipCreateBitmapFromScan0(
    INT width, INT height, INT stride, PixelFormat format, BYTE* scan0, GpBitmap** bitmap)
{
    auto const pixelSize = format == PixelFormat24bppRGB ? 3 : 4;
    // Also refuses negative strides. For 24 bits and width 5, a stride of 16 holds 5 pixels and
    // passes, while 14 holds 4 and fails.
    if (width <= 0 || height <= 0 || (scan0 && stride / pixelSize < width))
        return InvalidParameter;

    auto const hasAlpha = format == PixelFormat32bppARGB || format == PixelFormat32bppPARGB;
    auto const cairoFormat = hasAlpha ? CAIRO_FORMAT_ARGB32 : CAIRO_FORMAT_RGB24;
    if (!scan0)
        return MakeImage(cairo_image_surface_create(cairoFormat, width, height), {}, bitmap);
    // Cairo can use these two layouts directly, so drawing goes straight into the caller's memory,
    // which must outlive the image.
    if (format == PixelFormat32bppRGB || format == PixelFormat32bppPARGB) {
        return MakeImage(
            cairo_image_surface_create_for_data(scan0, cairoFormat, width, height, stride), {},
            bitmap);
    }
    // Other layouts get a surface of their own. Nothing is read from the memory yet; that waits
    // for BeginReading.
    return MakeImage(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height),
        GpImage::Foreign{scan0, stride, format}, bitmap);
}

Status GdipCreateBitmapFromStream(IStream* stream, GpBitmap** bitmap)
{
    return Use(stream, [&](IStream& bytes) {
        // MakeImage becomes the owner of the released surface, even if it fails.
        auto picture = DecodePicture(ReadAll(bytes));
        return picture ? MakeImage(picture.release(), {}, bitmap) : UnknownImageFormat;
    });
}

Status GdipDisposeImage(GpImage* image)
{
    delete image;
    return Ok;
}

Status GdipGetImageWidth(GpImage* image, UINT* width)
{
    return Use(image, [&](GpImage& i) { *width = cairo_image_surface_get_width(i.surface.get()); });
}

Status GdipGetImageHeight(GpImage* image, UINT* height)
{
    return Use(
        image, [&](GpImage& i) { *height = cairo_image_surface_get_height(i.surface.get()); });
}

Status GdipDrawImageI(GpGraphics* graphics, GpImage* image, INT x, INT y)
{
    return Use(image, [&](GpImage& i) {
        auto const width = static_cast<REAL>(cairo_image_surface_get_width(i.surface.get()));
        auto const height = static_cast<REAL>(cairo_image_surface_get_height(i.surface.get()));
        // Source and target have the same size in pixels, so the scale is 1 before the graphics'
        // own matrix applies.
        return GdipDrawImageRectRect(graphics, image, static_cast<REAL>(x), static_cast<REAL>(y),
            width, height, 0, 0, width, height, UnitPixel, nullptr, nullptr, nullptr);
    });
}

Status GdipDrawImageRectRect(GpGraphics* graphics, GpImage* image, REAL x, REAL y, REAL width,
    REAL height, REAL sourceX, REAL sourceY, REAL sourceWidth, REAL sourceHeight, Unit,
    GpImageAttributes const* attributes, DrawImageAbort, void*)
{
    // Use covers only the graphics, and the image is dereferenced inside.
    if (!image)
        return InvalidParameter;
    return Use(graphics, [&](GpGraphics& g) {
        return DrawImage(g, *image, {x, y, width, height},
            {sourceX, sourceY, sourceWidth, sourceHeight}, attributes ? attributes->opacity : 1);
    });
}

// The caller owns the result and gives it back through GdipDisposeImageAttributes.
Status GdipCreateImageAttributes(GpImageAttributes** attributes)
{
    *attributes = new GpImageAttributes;
    return Ok;
}

// Only the opacity can change.
Status GdipSetImageAttributesColorMatrix(GpImageAttributes* attributes, ColorAdjustType,
    BOOL enable, ColorMatrix const* matrix, ColorMatrix const*, ColorMatrixFlags)
{
    return Use(attributes, [&](GpImageAttributes& a) {
        if (!matrix)
            return InvalidParameter;
        for (int row = 0; row < 5; ++row) {
            for (int column = 0; column < 5; ++column) {
                // All entries but this one must match the identity matrix exactly. With 0.9 at row
                // 0, column 0 the call is refused and the old opacity stays, even when enable is
                // false.
                auto const isOpacity = row == 3 && column == 3;
                if (!isOpacity && matrix->m[row][column] != (row == column ? 1 : 0))
                    return NotImplemented;
            }
        }
        // Limited to the range that Place needs: 1.7 becomes 1. Disabling makes pictures opaque
        // again.
        a.opacity = enable ? std::max(0.f, std::min(1.f, matrix->m[3][3])) : 1;
        return Ok;
    });
}

Status GdipDisposeImageAttributes(GpImageAttributes* attributes)
{
    delete attributes;
    return Ok;
}

Status GdipCreateHBITMAPFromBitmap(GpBitmap* bitmap, HBITMAP* handle, ARGB background)
{
    return Use(bitmap, [&](GpImage& i) {
        i.BeginReading();
        auto* const source = i.surface.get();
        platform::Pixels pixels(cairo_image_surface_create(CAIRO_FORMAT_ARGB32,
            cairo_image_surface_get_width(source), cairo_image_surface_get_height(source)));
        ContextPtr const context(cairo_create(pixels.get()));
        // The background goes first, so it shows wherever the picture is transparent.
        GpBrush{background}.ApplyTo(context.get());
        cairo_paint(context.get());
        cairo_set_source_surface(context.get(), source, 0, 0);
        cairo_paint(context.get());
        // A cairo context keeps its first error, so one test covers all the steps above.
        if (cairo_status(context.get()) != CAIRO_STATUS_SUCCESS)
            return OutOfMemory;
        *handle = platform::MakeHandle<HBITMAP>(
            std::make_shared<platform::BitmapObject>(std::move(pixels), WORD{32}));
        return Ok;
    });
}

} // namespace DllExports
} // namespace Gdiplus
