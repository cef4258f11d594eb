#pragma once

// The records behind the flat functions, shared by the sources of this room.

#include "platform/gdi/regions.h"
#include "platform/gdiplus/pixels.h"
#include "zylui/platform/gdiplus/gdiplus.h"

#include <boost/container/small_vector.hpp>

#include <atomic>
#include <cmath>
#include <functional>
#include <mutex>
#include <new>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Gdiplus {

struct GpMatrix {
    cairo_matrix_t value;
};

struct GpRegion {
    bool infinite = true;
    platform::Region pixels; // in device coordinates
};

struct GpPath {
    void Add(cairo_path_data_type_t type, std::initializer_list<PointF> points);
    void AddRectangle(RectF const& rect);
    // Ends the open figure. One of four level and upright sides is the rectangle from then on.
    void Close();
    // Leads the open figure to the point with a straight line, or begins a figure there.
    void Join(PointF const& point);

    // Draws the ends of open figures out.
    void Prolong(double length);

    // Hands path and fill rule to the context, for a filled shape or for a line. Fails for places
    // that are no numbers.
    bool AppendTo(cairo_t* context, bool filled) const;
    // For a path that reaches further than cairo's numbers
    void AppendNearParts(cairo_t* context, bool filled) const;

    std::pair<PointF, PointF> GetBounds() const; // the least and the greatest coordinates

    FillMode mode = FillModeWinding;
    std::optional<RectF> rectangle{}; // the first piece, as long as it is the only one
    // All pieces otherwise, with room for a rounded rectangle
    boost::container::small_vector<cairo_path_data_t, 32> data{};
    std::optional<PointF> last{};
    bool open = false; // the last figure goes on
};

struct GpBrush {
    // Along a line, or from the centre of a circle to its edge
    struct Gradient {
        struct Stop {
            double position;
            Channels color;
        };

        using Stops = boost::container::small_vector<Stop, 3>; // as most have

        double x1, y1, x2, y2;
        std::optional<double> radius; // of a circle
        Stops stops;
    };

    // For a shape that is filled with it, or for anything else.
    void ApplyTo(cairo_t* context, GpPath const* shape = nullptr) const;

    ARGB color;
    std::optional<Gradient> gradient{}; // none for a solid brush
};

// A gradient that runs straight down or up and lets nothing show through: each row of pixels has
// one colour.
class RowColors {
public:
    // The matrix leads from the brush to the pixels.
    static std::optional<RowColors> Make(
        GpBrush const& brush, cairo_matrix_t const& matrix, GpPath const& shape);

    enum Precision { kExact, kAsCairo };
    DWORD At(int row, Precision precision = kExact) const;
    bool AreSame() const;

private:
    GpBrush::Gradient::Stops const* mStops; // of the brush
    double mStart; // the row that the first stop lies on, and how many there are to the last
    double mLength;
    bool mRepeats;
};

struct GpPen {
    void ApplyTo(cairo_t* context, double lineWidth) const;

    ARGB color;
    REAL width;
    REAL miterLimit = 10;
    LineJoin join = LineJoinMiter;
    LineCap cap = LineCapFlat;
    std::vector<REAL> dashes{}; // in pen widths
};

struct FontMetrics {
    UINT16 emHeight, ascent, descent, lineSpacing; // in the font file's units
};

struct GpFontFamily {
    explicit GpFontFamily(std::string const& givenName)
        : name(givenName)
    {
    }

    struct Style {
        bool isOwn; // not another family's that stands in
        FontMetrics metrics;
    };
    Style GetStyle(INT style) const;
    FontMetrics GetMetrics(INT style) const { return GetStyle(style).metrics; }

    std::string const name;

private:
    mutable std::mutex mMutex;
    mutable std::optional<Style> mStyles[4];
};

struct GpFont {
    GpFontFamily const* family;
    REAL size; // of the em, in world units
    INT style;
};

struct GpStringFormat {
    bool typographic; // leaves no room at the ends of a line
    bool countsBlanks = false; // at the end of a line
    StringAlignment alignment = StringAlignmentNear;
};

struct GpImage {
    // Pixels in the caller's memory, in a form that cairo does not know.
    struct Foreign {
        BYTE* bytes;
        std::ptrdiff_t stride;
        PixelFormat format;
    };

    // To be called before the surface is read, and before it is drawn on.
    void BeginReading();
    void BeginDrawing();
    // Writes what was drawn to the caller's memory.
    void Deliver();

    SurfacePtr surface;
    PixmanPtr pixels;
    std::optional<Foreign> foreign;
    bool undelivered = false;
};

struct GpImageAttributes {
    REAL opacity = 1;
};

// Everything that GdipSaveGraphics keeps.
struct DrawingState {
    cairo_matrix_t world{1, 0, 0, 1, 0, 0}; // always invertible
    platform::Region clip; // never reaches beyond the area
    RECT shapeClip; // what painters let show, whichever part of it is painted just now
    bool clipped = false;
    SmoothingMode smoothing = SmoothingModeNone;
    InterpolationMode interpolation = InterpolationModeDefault;
    TextRenderingHint textHint = TextRenderingHintSystemDefault;

    CompositingMode compositing = CompositingModeSourceOver;
};

struct ShapeMask;

struct GpGraphics {
    GpGraphics(cairo_surface_t* target, platform::Region drawable);

    bool IsSmooth() const;

    // From world coordinates to pixels of the surface. Shapes and text lie half a pixel further
    // right and down than pictures: whole device coordinates are pixel centres for them.
    cairo_matrix_t GetPictureMatrix() const;
    cairo_matrix_t GetShapeMatrix(bool smooth) const;

    // The pixels that a rectangle fills. None when it is turned, or when soft edges are wanted and
    // some pixels are filled in part.
    std::optional<RECT> GetPixels(RectF const& rect, bool smooth) const;

    // The short ways to the pixels, within the clip. Masks begin at the target's corner, and so
    // does a source, unless another of its pixels lies there.
    void Fill(RECT const& rect, ARGB color);
    void FillMask(ShapeMask const& mask, ARGB color);
    void FillMaskRows(ShapeMask const& mask, RowColors const& colors);
    void FillRows(RECT const& rect, RowColors const& colors);
    void Composite(pixman_op_t op, pixman_image_t* source, pixman_image_t* mask, RECT const& target,
        POINT from = {});
    pixman_op_t GetOperator() const
    {
        return state.compositing == CompositingModeSourceCopy ? PIXMAN_OP_SRC : PIXMAN_OP_OVER;
    }

    // The long way: a context with clip and modes set, and how it went.
    cairo_t* BeginCairo(cairo_matrix_t const& matrix);
    Status EndCairo();

    SurfacePtr surface;
    PixmanPtr pixels;
    platform::Region area; // where it may draw at all
    POINT origin{}; // of the device coordinates, on the surface
    GpImage* image = nullptr; // that it draws on, or
    HDC dc = nullptr;

    DrawingState state;
    std::vector<std::pair<GraphicsState, DrawingState>> saved;
    GraphicsState lastSaved = 0;

    std::atomic<bool> busy{false}; // also while a DC is out
    HDC lentDC = nullptr;

private:
    DWORD* GetRow(int row) const { return mFirstRow + row * mRowLength; }
    template <class Draw> void DrawWithinClip(RECT const& rect, Draw const& draw);
    template <class Draw> void DrawRows(RECT const& rect, Draw const& draw);
    template <class GetColor>
    void MixWithin(ShapeMask const& mask, Rounding half, GetColor const& getColor);

    DWORD* const mFirstRow;
    std::ptrdiff_t const mRowLength;
    ContextPtr mCairo; // made when first needed
    platform::Region mCairoClip;
};

// What moves hard edges off the centres of pixels, where they often run. A centre belongs to the
// shape on its right or below then; cairo would decide now this way, now that.
constexpr double kOffCentre = 1.0 / 128;

// The pixels whose centres a rectangle covers, by a matrix that leads to pixels. None when it is
// turned.
std::optional<RECT> GetCoveredPixels(RectF const& rect, cairo_matrix_t const& matrix);

// Runs a call on the object of a flat function.
template <class Object, class Call> Status Use(Object* object, Call const& call)
{
    if (!object)
        return InvalidParameter;
    try {
        if constexpr (std::is_void_v<decltype(call(*object))>) {
            call(*object);
            return Ok;
        } else {
            return call(*object);
        }
    } catch (std::bad_alloc const&) {
        return OutOfMemory;
    }
}

template <class Call> Status Use(GpGraphics* graphics, Call const& call)
{
    if (!graphics)
        return InvalidParameter;
    if (graphics->busy.exchange(true, std::memory_order_acquire))
        return ObjectBusy;
    auto const status = Use<GpGraphics, Call>(graphics, call);
    graphics->busy.store(false, std::memory_order_release);
    return status;
}

} // namespace Gdiplus
