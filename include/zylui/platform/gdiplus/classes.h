/*
 * Gives each flat object a C++ owner: constructors create the native object, methods pass it to
 * the flat calls, and destructors hand it to the matching delete function. The owners derive from
 * NativeOwner, which holds the native pointer and the latest failing status. Setters and drawing
 * calls report through SetStatus, and simple value getters go through Get. A constructor cannot
 * return a status, so callers ask GetLastStatus after building an object. Wrapper arguments are
 * unwrapped with GetNative, which turns a null wrapper into a null native pointer.
 */
#pragma once

// Thin classes through which callers own the objects behind the flat functions.

#include "zylui/platform/gdiplus/gdiplus.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace Gdiplus {

// Creation with new answers null when drawing was not started.
class GdiplusBase {
public:
    // The noexcept matters: with it, a new expression tests the answer and skips the constructor
    // when it is null. Without it, the constructor would run on a null address. Array forms are
    // not declared here, so an array made with new[] uses the global operators instead.
    static void* operator new(std::size_t size) noexcept { return DllExports::GdipAlloc(size); }
    // Memory from GdipAlloc must go back through GdipFree. Wrappers on the stack or in static
    // storage do not pass through here.
    static void operator delete(void* memory) { DllExports::GdipFree(memory); }
};

// Keeps one native object and the last failure of a call on it, which GetLastStatus answers once.
template <class Native> class NativeOwner : public GdiplusBase {
public:
    // A copy would hold the same native pointer, and both destructors would delete it. Declaring
    // the copy also suppresses the implicit move, so a wrapper stays where it was built and
    // travels by pointer or reference.
    NativeOwner(NativeOwner const&) = delete;
    NativeOwner& operator=(NativeOwner const&) = delete;

    // Reads and clears in one step. After a failed call with InvalidParameter, the first question
    // gets InvalidParameter and the second gets Ok, unless another call has failed in between.
    Status GetLastStatus() const { return std::exchange(mLastStatus, Ok); }

    // Found by argument-dependent lookup through the base class, so a SolidBrush const* converts
    // by itself and yields its GpBrush*. The pointer comes back non-const even from a const owner,
    // because many flat functions take their inputs that way.
    friend Native* GetNative(NativeOwner const* owner) { return owner ? owner->mNative : nullptr; }

protected:
    NativeOwner() = default;
    // Does not free mNative: every class that creates an object needs its own destructor with the
    // right flat function. Being protected, it cannot be reached by deleting through a NativeOwner
    // pointer.
    ~NativeOwner() = default;

    // Stores failures only, so a caller may make several calls and ask once at the end.
    // InvalidParameter followed by Ok still reads as InvalidParameter, while a later failure
    // replaces an earlier one.
    Status SetStatus(Status status) const
    {
        if (status != Ok)
            mLastStatus = status;
        return status;
    }

    // The value that a flat getter writes behind its object.
    template <class Value> Value Get(Status (*getter)(Native*, Value*)) const
    {
        // Starts at zero, so a getter that fails without writing gives 0, a null handle or the
        // enumerator with value 0. The caller needs GetLastStatus to tell that from a real zero.
        Value value{};
        SetStatus(getter(mNative, &value));
        return value;
    }

    // Null until a creating call fills it in. The methods and destructors pass it on without
    // testing it.
    Native* mNative = nullptr;

private:
    // Mutable because const methods record their failures here too.
    mutable Status mLastStatus = Ok;
};

class Matrix : public NativeOwner<GpMatrix> {
public:
    Matrix() { SetStatus(DllExports::GdipCreateMatrix(&mNative)); }
    // A point (x, y) goes to (x * m11 + y * m21 + dx, x * m12 + y * m22 + dy). With 2, 0, 0, 2,
    // 10, 0 the point (3, 4) becomes (16, 8).
    Matrix(REAL m11, REAL m12, REAL m21, REAL m22, REAL dx, REAL dy)
    {
        SetStatus(DllExports::GdipCreateMatrix2(m11, m12, m21, m22, dx, dy, &mNative));
    }
    ~Matrix() { DllExports::GdipDeleteMatrix(mNative); }

    // Needs room for six values, which arrive in the order of the constructor above.
    Status GetElements(REAL* elements) const
    {
        return SetStatus(DllExports::GdipGetMatrixElements(mNative, elements));
    }
};

// Segments added one after another belong to one open figure, and GDI+ joins the end of one to the
// start of the next with a line where they differ. StartFigure and CloseFigure set the borders
// between figures.
class GraphicsPath : public NativeOwner<GpPath> {
public:
    explicit GraphicsPath(FillMode mode = FillModeAlternate)
    {
        SetStatus(DllExports::GdipCreatePath(mode, &mNative));
    }
    ~GraphicsPath() { DllExports::GdipDeletePath(mNative); }

    Status SetFillMode(FillMode mode)
    {
        return SetStatus(DllExports::GdipSetPathFillMode(mNative, mode));
    }

    // Leaves the figure before it open. Without this call, the next segment would be connected to
    // the previous end point.
    Status StartFigure() { return SetStatus(DllExports::GdipStartPathFigure(mNative)); }
    // Draws the closing line back to the start of the figure, so a stroke gets a join there
    // instead of two caps.
    Status CloseFigure() { return SetStatus(DllExports::GdipClosePathFigure(mNative)); }

    Status AddLine(PointF const& from, PointF const& to)
    {
        return SetStatus(DllExports::GdipAddPathLine(mNative, from.X, from.Y, to.X, to.Y));
    }
    Status AddBezier(
        PointF const& from, PointF const& control1, PointF const& control2, PointF const& to)
    {
        return SetStatus(DllExports::GdipAddPathBezier(
            mNative, from.X, from.Y, control1.X, control1.Y, control2.X, control2.Y, to.X, to.Y));
    }
    Status AddRectangle(RectF const& rect)
    {
        return SetStatus(
            DllExports::GdipAddPathRectangle(mNative, rect.X, rect.Y, rect.Width, rect.Height));
    }
    // Angles are in degrees, clockwise from the x axis. A start of 0 with a sweep of 90 runs from
    // the middle of the right edge to the middle of the bottom edge of the bounds.
    Status AddArc(RectF const& bounds, REAL startAngle, REAL sweepAngle)
    {
        return SetStatus(DllExports::GdipAddPathArc(
            mNative, bounds.X, bounds.Y, bounds.Width, bounds.Height, startAngle, sweepAngle));
    }
    Status AddEllipse(RectF const& bounds)
    {
        return SetStatus(DllExports::GdipAddPathEllipse(
            mNative, bounds.X, bounds.Y, bounds.Width, bounds.Height));
    }

    Status GetLastPoint(PointF* point) const
    {
        return SetStatus(DllExports::GdipGetPathLastPoint(mNative, point));
    }
};

class Pen : public NativeOwner<GpPen> {
public:
    // The width is in world units and so grows with the transform of the graphics: a width of 2
    // under a scale of 3 covers 6 pixels.
    explicit Pen(Color const& color, REAL width = 1)
    {
        SetStatus(DllExports::GdipCreatePen1(color.GetValue(), width, UnitWorld, &mNative));
    }
    ~Pen() { DllExports::GdipDeletePen(mNative); }

    REAL GetWidth() const { return Get(DllExports::GdipGetPenWidth); }
    Status SetWidth(REAL width) { return SetStatus(DllExports::GdipSetPenWidth(mNative, width)); }

    REAL GetMiterLimit() const { return Get(DllExports::GdipGetPenMiterLimit); }
    Status SetMiterLimit(REAL limit)
    {
        return SetStatus(DllExports::GdipSetPenMiterLimit(mNative, limit));
    }

    LineJoin GetLineJoin() const { return Get(DllExports::GdipGetPenLineJoin); }
    Status SetLineJoin(LineJoin join)
    {
        return SetStatus(DllExports::GdipSetPenLineJoin(mNative, join));
    }

    LineCap GetStartCap() const { return Get(DllExports::GdipGetPenStartCap); }
    // Sets all three caps at once. Only the start cap can be read back through this class, so a
    // caller that wants to keep the others must remember them.
    Status SetLineCap(LineCap start, LineCap end, DashCap dash)
    {
        return SetStatus(DllExports::GdipSetPenLineCap197819(mNative, start, end, dash));
    }

    INT GetDashPatternCount() const { return Get(DllExports::GdipGetPenDashCount); }
    // Ask GetDashPatternCount first and provide room for that many values.
    Status GetDashPattern(REAL* dashes, INT count) const
    {
        return SetStatus(DllExports::GdipGetPenDashArray(mNative, dashes, count));
    }
    // Lengths are multiples of the pen width, dash and gap in turn: 3, 1 on a pen of width 2 gives
    // dashes of 6 and gaps of 2.
    Status SetDashPattern(REAL const* dashes, INT count)
    {
        return SetStatus(DllExports::GdipSetPenDashArray(mNative, dashes, count));
    }
};

// The virtual destructor lets callers delete any brush through a Brush pointer. A single flat
// function frees them all, because the native brush kinds are aliases of GpBrush. The protected
// constructor leaves mNative null for the derived constructor to fill.
class Brush : public NativeOwner<GpBrush> {
public:
    virtual ~Brush() { DllExports::GdipDeleteBrush(mNative); }

protected:
    Brush() = default;
};

class SolidBrush : public Brush {
public:
    explicit SolidBrush(Color const& color)
    {
        // The address of a GpBrush pointer fits here only because GpSolidFill is the same type.
        // The gradient brushes rely on the same thing.
        SetStatus(DllExports::GdipCreateSolidFill(color.GetValue(), &mNative));
    }

    Status SetColor(Color const& color)
    {
        return SetStatus(DllExports::GdipSetSolidFillColor(mNative, color.GetValue()));
    }
};

class LinearGradientBrush : public Brush {
public:
    // With WrapModeTile the gradient repeats beyond start and end instead of holding the outer
    // colours.
    LinearGradientBrush(
        PointF const& start, PointF const& end, Color const& startColor, Color const& endColor)
    {
        SetStatus(DllExports::GdipCreateLineBrush(
            &start, &end, startColor.GetValue(), endColor.GetValue(), WrapModeTile, &mNative));
    }

    // Both arrays must have count entries. Positions rise from 0 at the start to 1 at the end, for
    // example 0, 0.5 and 1 for three colours.
    Status SetInterpolationColors(Color const* colors, REAL const* positions, INT count)
    {
        // Must come before the vector is made: a count of -1 cast to size_t would ask for an
        // enormous size.
        if (!colors || count <= 0)
            return SetStatus(InvalidParameter);
        // The flat call wants packed ARGB values in a row, so the Color objects are converted into
        // a temporary array that lives until the call returns.
        std::vector<ARGB> values(static_cast<std::size_t>(count));
        std::transform(colors, colors + count, values.begin(),
            [](Color const& color) { return color.GetValue(); });
        return SetStatus(
            DllExports::GdipSetLinePresetBlend(mNative, values.data(), positions, count));
    }
};

class PathGradientBrush : public Brush {
public:
    explicit PathGradientBrush(GraphicsPath const* path)
    {
        SetStatus(DllExports::GdipCreatePathGradientFromPath(GetNative(path), &mNative));
    }

    Status SetCenterColor(Color const& color)
    {
        return SetStatus(DllExports::GdipSetPathGradientCenterColor(mNative, color.GetValue()));
    }

    // Only one colour for the whole edge: count is 1 before and after the call.
    Status SetSurroundColors(Color const* colors, INT* count)
    {
        if (!colors || !count)
            return SetStatus(InvalidParameter);
        // Reads the first colour alone. The flat call gets the address of this single value, so a
        // count above 1 would promise it more than there is.
        auto const color = colors->GetValue();
        return SetStatus(
            DllExports::GdipSetPathGradientSurroundColorsWithCount(mNative, &color, count));
    }
};

class ImageAttributes : public NativeOwner<GpImageAttributes> {
public:
    ImageAttributes() { SetStatus(DllExports::GdipCreateImageAttributes(&mNative)); }
    ~ImageAttributes() { DllExports::GdipDisposeImageAttributes(mNative); }

    Status SetColorMatrix(ColorMatrix const* matrix,
        ColorMatrixFlags flags = ColorMatrixFlagsDefault,
        ColorAdjustType type = ColorAdjustTypeDefault)
    {
        // The effect is always enabled here, so a matrix can be replaced but not switched off. No
        // separate matrix for greys is given.
        return SetStatus(DllExports::GdipSetImageAttributesColorMatrix(
            mNative, type, TRUE, matrix, nullptr, flags));
    }
};

// Like Brush, can be deleted through the base pointer, and frees bitmaps with the same flat
// function since GpBitmap is an alias of GpImage.
class Image : public NativeOwner<GpImage> {
public:
    virtual ~Image() { DllExports::GdipDisposeImage(mNative); }

    UINT GetWidth() const { return Get(DllExports::GdipGetImageWidth); }
    UINT GetHeight() const { return Get(DllExports::GdipGetImageHeight); }

protected:
    Image() = default;
};

class Bitmap : public Image {
public:
    // The second parameter is accepted so that callers can pass it, but has no effect.
    explicit Bitmap(IStream* stream, BOOL /*useColorManagement*/ = FALSE)
    {
        SetStatus(DllExports::GdipCreateBitmapFromStream(stream, &mNative));
    }
    // A stride of 0 and no memory make GDI+ allocate the pixels itself.
    Bitmap(INT width, INT height, PixelFormat format = PixelFormat32bppARGB)
        : Bitmap(width, height, 0, format, nullptr)
    {
    }
    // When scan0 is given, the memory stays the caller's and must outlive the bitmap. The stride
    // is the number of bytes from one row to the next, a multiple of 4: ten pixels of 24 bits take
    // 30 bytes, so the stride is 32.
    Bitmap(INT width, INT height, INT stride, PixelFormat format, BYTE* scan0)
    {
        SetStatus(
            DllExports::GdipCreateBitmapFromScan0(width, height, stride, format, scan0, &mNative));
    }

    // The background shows through where the bitmap is transparent. The caller owns the new handle
    // and frees it with DeleteObject.
    Status GetHBITMAP(Color const& background, HBITMAP* handle)
    {
        return SetStatus(
            DllExports::GdipCreateHBITMAPFromBitmap(mNative, handle, background.GetValue()));
    }
};

class FontFamily : public NativeOwner<GpFontFamily> {
public:
    // An empty family, meant to be filled by Font::GetFamily.
    FontFamily() = default;
    explicit FontFamily(WCHAR const* name)
    {
        SetStatus(DllExports::GdipCreateFontFamilyFromName(name, nullptr, &mNative));
    }
    ~FontFamily() { DllExports::GdipDeleteFontFamily(mNative); }

    static FontFamily const* GenericSansSerif()
    {
        // Built at the first call and shared from then on, so callers must not delete it. If
        // creation fails that first time, it is not tried again.
        static FontFamily const family{Generic{}};
        return &family;
    }

    BOOL IsAvailable() const { return mNative != nullptr; }

    // These four measures are in design units of the font. To get a size, scale by the em: with an
    // em height of 2048, a line spacing of 2560 and a font size of 16, lines are 16 * 2560 / 2048
    // = 20 apart.
    UINT16 GetEmHeight(INT style) const { return Measure(DllExports::GdipGetEmHeight, style); }
    UINT16 GetCellAscent(INT style) const { return Measure(DllExports::GdipGetCellAscent, style); }
    UINT16 GetCellDescent(INT style) const
    {
        return Measure(DllExports::GdipGetCellDescent, style);
    }
    UINT16 GetLineSpacing(INT style) const
    {
        return Measure(DllExports::GdipGetLineSpacing, style);
    }

private:
    // Font::GetFamily writes the native pointer and the status of a family directly.
    friend class Font;
    // A tag that selects the private constructor, which would otherwise clash with the default
    // one.
    struct Generic { };

    explicit FontFamily(Generic)
    {
        SetStatus(DllExports::GdipGetGenericFontFamilySansSerif(&mNative));
    }

    // Does the work of Get for getters that take a const family and a style, which the signature
    // in Get does not accept.
    UINT16 Measure(Status (*getter)(GpFontFamily const*, INT, UINT16*), INT style) const
    {
        UINT16 value = 0;
        SetStatus(getter(mNative, style, &value));
        return value;
    }
};

class Font : public NativeOwner<GpFont> {
public:
    Font(FontFamily const* family, REAL emSize, INT style, Unit unit)
    {
        SetStatus(DllExports::GdipCreateFont(GetNative(family), emSize, style, unit, &mNative));
    }

    // The generic sans-serif family stands in for a family that is not there.
    Font(WCHAR const* familyName, REAL emSize, INT style, Unit unit)
    {
        // A failed lookup is recorded on this local family, not on the font. When the generic
        // family works instead, GetLastStatus of the font answers Ok, so a caller cannot see the
        // replacement there.
        FontFamily const family(familyName);
        auto const* const found = family.IsAvailable() ? &family : FontFamily::GenericSansSerif();
        SetStatus(DllExports::GdipCreateFont(GetNative(found), emSize, style, unit, &mNative));
    }
    ~Font() { DllExports::GdipDeleteFont(mNative); }

    BOOL IsAvailable() const { return mNative != nullptr; }

    INT GetStyle() const { return Get(DllExports::GdipGetFontStyle); }
    REAL GetSize() const { return Get(DllExports::GdipGetFontSize); }
    // Pass a family that is still empty: its pointer is overwritten without being freed first.
    Status GetFamily(FontFamily* family) const
    {
        if (!family)
            return SetStatus(InvalidParameter);
        auto const status = DllExports::GdipGetFamily(mNative, &family->mNative);
        // The failure is recorded on both objects, so either one can be asked.
        family->SetStatus(status);
        return SetStatus(status);
    }
};

class StringFormat : public NativeOwner<GpStringFormat> {
public:
    // The way to get a changeable format: the shared generic ones are const, so clone one and set
    // alignment and flags on the clone.
    explicit StringFormat(StringFormat const* format)
    {
        SetStatus(DllExports::GdipCloneStringFormat(GetNative(format), &mNative));
    }
    ~StringFormat() { DllExports::GdipDeleteStringFormat(mNative); }

    static StringFormat const* GenericDefault()
    {
        static StringFormat const format(DllExports::GdipStringFormatGetGenericDefault);
        return &format;
    }
    static StringFormat const* GenericTypographic()
    {
        static StringFormat const format(DllExports::GdipStringFormatGetGenericTypographic);
        return &format;
    }

    Status SetAlignment(StringAlignment alignment)
    {
        return SetStatus(DllExports::GdipSetStringFormatAlign(mNative, alignment));
    }
    // Replaces the whole set, so combine flags in one call: 0x800 | 0x4000 passes 0x4800.
    Status SetFormatFlags(INT flags)
    {
        return SetStatus(DllExports::GdipSetStringFormatFlags(mNative, flags));
    }

private:
    // Takes the flat function that supplies the format, so both shared generic formats are built
    // by the same constructor.
    explicit StringFormat(Status (*generic)(GpStringFormat**)) { SetStatus(generic(&mNative)); }
};

// Region needs only the name here. Its two methods that unwrap a Graphics are defined after that
// class, because the conversion to its base needs the full definition.
class Graphics;

class Region : public NativeOwner<GpRegion> {
public:
    Region() { SetStatus(DllExports::GdipCreateRegion(&mNative)); }
    ~Region() { DllExports::GdipDeleteRegion(mNative); }

    BOOL IsInfinite(Graphics const* graphics) const;
    HRGN GetHRGN(Graphics const* graphics) const;
};

class Graphics : public NativeOwner<GpGraphics> {
public:
    // The DC must stay valid for as long as this object exists.
    explicit Graphics(HDC dc) { SetStatus(DllExports::GdipCreateFromHDC(dc, &mNative)); }
    // Draws into the image, which must outlive this object.
    explicit Graphics(Image* image)
    {
        SetStatus(DllExports::GdipGetImageGraphicsContext(GetNative(image), &mNative));
    }
    ~Graphics() { DllExports::GdipDeleteGraphics(mNative); }

    // Returns nothing, so a failure shows only in GetLastStatus.
    void Flush(FlushIntention intention = FlushIntentionFlush)
    {
        SetStatus(DllExports::GdipFlush(mNative, intention));
    }

    // Pair with ReleaseHDC before drawing through this object again, since calls in between answer
    // ObjectBusy.
    HDC GetHDC() { return Get(DllExports::GdipGetDC); }
    void ReleaseHDC(HDC dc) { SetStatus(DllExports::GdipReleaseDC(mNative, dc)); }

    // Pass the answer to Restore to bring back settings such as transform and clip. Restoring an
    // outer state also drops the states saved after it.
    GraphicsState Save() const { return Get(DllExports::GdipSaveGraphics); }
    Status Restore(GraphicsState state)
    {
        return SetStatus(DllExports::GdipRestoreGraphics(mNative, state));
    }

    SmoothingMode GetSmoothingMode() const { return Get(DllExports::GdipGetSmoothingMode); }
    Status SetSmoothingMode(SmoothingMode mode)
    {
        return SetStatus(DllExports::GdipSetSmoothingMode(mNative, mode));
    }

    // Has no getter here, so the earlier mode comes back only through Save and Restore.
    Status SetInterpolationMode(InterpolationMode mode)
    {
        return SetStatus(DllExports::GdipSetInterpolationMode(mNative, mode));
    }
    TextRenderingHint GetTextRenderingHint() const
    {
        return Get(DllExports::GdipGetTextRenderingHint);
    }
    Status SetTextRenderingHint(TextRenderingHint hint)
    {
        return SetStatus(DllExports::GdipSetTextRenderingHint(mNative, hint));
    }

    Status SetTextContrast(UINT contrast)
    {
        return SetStatus(DllExports::GdipSetTextContrast(mNative, contrast));
    }
    Status SetCompositingMode(CompositingMode mode)
    {
        return SetStatus(DllExports::GdipSetCompositingMode(mNative, mode));
    }

    Status SetCompositingQuality(CompositingQuality quality)
    {
        return SetStatus(DllExports::GdipSetCompositingQuality(mNative, quality));
    }
    Status SetPixelOffsetMode(PixelOffsetMode mode)
    {
        return SetStatus(DllExports::GdipSetPixelOffsetMode(mNative, mode));
    }

    Status SetTransform(Matrix const* matrix)
    {
        return SetStatus(DllExports::GdipSetWorldTransform(mNative, GetNative(matrix)));
    }
    // Writes into an existing matrix rather than creating one, so pass a constructed Matrix.
    Status GetTransform(Matrix* matrix) const
    {
        return SetStatus(DllExports::GdipGetWorldTransform(mNative, GetNative(matrix)));
    }
    Status ResetTransform() { return SetStatus(DllExports::GdipResetWorldTransform(mNative)); }
    Status MultiplyTransform(Matrix const* matrix, MatrixOrder order = MatrixOrderPrepend)
    {
        return SetStatus(DllExports::GdipMultiplyWorldTransform(mNative, GetNative(matrix), order));
    }
    // The order decides whether the offset is scaled: under a scale of 2, moving by 10 shifts the
    // drawing by 20 when prepended and by 10 when appended.
    Status TranslateTransform(REAL dx, REAL dy, MatrixOrder order = MatrixOrderPrepend)
    {
        return SetStatus(DllExports::GdipTranslateWorldTransform(mNative, dx, dy, order));
    }

    // Replaces the current clip by default. Code that draws within a clip set by its caller should
    // pass CombineModeIntersect, or it may paint outside it.
    Status SetClip(Rect const& rect, CombineMode mode = CombineModeReplace)
    {
        return SetStatus(
            DllExports::GdipSetClipRectI(mNative, rect.X, rect.Y, rect.Width, rect.Height, mode));
    }
    Status SetClip(HRGN region, CombineMode mode = CombineModeReplace)
    {
        return SetStatus(DllExports::GdipSetClipHrgn(mNative, region, mode));
    }
    Status SetClip(GraphicsPath const* path, CombineMode mode = CombineModeReplace)
    {
        return SetStatus(DllExports::GdipSetClipPath(mNative, GetNative(path), mode));
    }
    Status GetClip(Region* region) const
    {
        return SetStatus(DllExports::GdipGetClip(mNative, GetNative(region)));
    }
    Status GetVisibleClipBounds(Rect* bounds) const
    {
        return SetStatus(DllExports::GdipGetVisibleClipBoundsI(mNative, bounds));
    }

    Status FillRectangle(Brush const* brush, RectF const& rect)
    {
        return SetStatus(DllExports::GdipFillRectangle(
            mNative, GetNative(brush), rect.X, rect.Y, rect.Width, rect.Height));
    }
    Status FillPath(Brush const* brush, GraphicsPath const* path)
    {
        return SetStatus(DllExports::GdipFillPath(mNative, GetNative(brush), GetNative(path)));
    }
    Status DrawPath(Pen const* pen, GraphicsPath const* path)
    {
        return SetStatus(DllExports::GdipDrawPath(mNative, GetNative(pen), GetNative(path)));
    }

    Status DrawImage(Image* image, INT x, INT y)
    {
        return SetStatus(DllExports::GdipDrawImageI(mNative, GetNative(image), x, y));
    }
    // Stretches the source rectangle to the destination: 10 by 10 drawn into 20 by 20 is doubled.
    // The two nulls at the end mean that no callback can stop the drawing.
    Status DrawImage(Image* image, RectF const& destination, REAL sourceX, REAL sourceY,
        REAL sourceWidth, REAL sourceHeight, Unit sourceUnit,
        ImageAttributes const* attributes = nullptr)
    {
        return SetStatus(DllExports::GdipDrawImageRectRect(mNative, GetNative(image), destination.X,
            destination.Y, destination.Width, destination.Height, sourceX, sourceY, sourceWidth,
            sourceHeight, sourceUnit, GetNative(attributes), nullptr, nullptr));
    }

    // A length of -1 means that the text ends with a null character.
    Status DrawString(WCHAR const* text, INT length, Font const* font, RectF const& layout,
        StringFormat const* format, Brush const* brush)
    {
        return SetStatus(DllExports::GdipDrawString(
            mNative, text, length, GetNative(font), &layout, GetNative(format), GetNative(brush)));
    }
    // Use the font, format and layout of the later DrawString, or the bounds will not match what
    // is drawn. The counts of fitted characters and lines are not asked for.
    Status MeasureString(WCHAR const* text, INT length, Font const* font, RectF const& layout,
        StringFormat const* format, RectF* bounds) const
    {
        return SetStatus(DllExports::GdipMeasureString(mNative, text, length, GetNative(font),
            &layout, GetNative(format), bounds, nullptr, nullptr));
    }
};

inline BOOL Region::IsInfinite(Graphics const* graphics) const
{
    // A failed call that writes nothing therefore reads as not infinite.
    BOOL infinite = FALSE;
    SetStatus(DllExports::GdipIsInfiniteRegion(mNative, GetNative(graphics), &infinite));
    return infinite;
}

// The caller owns the handle and frees it with DeleteObject. GDI+ gives null for an infinite
// region, so ask IsInfinite to tell that from a failure.
inline HRGN Region::GetHRGN(Graphics const* graphics) const
{
    HRGN handle = nullptr;
    SetStatus(DllExports::GdipGetRegionHRgn(mNative, GetNative(graphics), &handle));
    return handle;
}

} // namespace Gdiplus
