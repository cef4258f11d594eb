/*
 * Declares the flat GDI+ functions together with the enums, structures and colour values they
 * exchange, then includes the owning classes built on them. Native objects are opaque: a creating
 * function writes a pointer through a parameter, later calls take that pointer, and a matching
 * delete function ends its life. Results travel through output parameters, because the return
 * value is nearly always a Status. GdiplusStartup comes before other use and GdiplusShutdown after
 * it. The macro named Status is set aside for the whole header, the classes included, and put back
 * at the end.
 */
#pragma once

#include "zylui/platform/gdi/gdi.h"

// Only pointers to it pass through here, so the full definition is not needed.
struct IStream;

// X11 has a macro of this name. Behind it, hosts write GpStatus.
#pragma push_macro("Status")
#undef Status

namespace Gdiplus {

using REAL = float;
using ARGB = DWORD;
using PixelFormat = INT;
using GraphicsState = UINT;

// The numbers are those of Windows GDI+, which is why 5, 7 to 10 and 12 are skipped. A code added
// here needs its explicit number.
enum Status {
    Ok = 0,
    GenericError = 1,
    InvalidParameter = 2,
    OutOfMemory = 3,
    ObjectBusy = 4,
    NotImplemented = 6,
    ValueOverflow = 11,
    UnknownImageFormat = 13,
    FontFamilyNotFound = 14
};
using GpStatus = Status;

enum Unit { UnitWorld = 0, UnitPixel = 2 };
enum FlushIntention { FlushIntentionFlush = 0 };
// Prepend applies the new matrix before the existing one, append after it.
enum MatrixOrder { MatrixOrderPrepend = 0, MatrixOrderAppend = 1 };
enum CombineMode { CombineModeReplace = 0, CombineModeIntersect = 1 };
// For two nested rectangles drawn in the same direction, alternate leaves the inner one empty, as
// it is enclosed twice, while winding fills it.
enum FillMode { FillModeAlternate = 0, FillModeWinding = 1 };
enum WrapMode { WrapModeTile = 0 };

// HighQuality and AntiAlias both smooth edges, so a test for smoothing has to consider both
// values.
enum SmoothingMode {
    SmoothingModeHighQuality = 2,
    SmoothingModeNone = 3,
    SmoothingModeAntiAlias = 4
};

enum InterpolationMode {
    InterpolationModeDefault = 0,
    InterpolationModeLowQuality = 1,
    InterpolationModeHighQuality = 2,
    InterpolationModeNearestNeighbor = 5
};

enum TextRenderingHint {
    TextRenderingHintSystemDefault = 0,
    TextRenderingHintSingleBitPerPixelGridFit = 1,
    TextRenderingHintAntiAliasGridFit = 3,
    TextRenderingHintAntiAlias = 4,
    TextRenderingHintClearTypeGridFit = 5
};

// SourceOver blends by alpha, and SourceCopy writes the source with its alpha. Filling with the
// colour 0 changes nothing under the first and clears to transparent under the second.
enum CompositingMode { CompositingModeSourceOver = 0, CompositingModeSourceCopy = 1 };
enum CompositingQuality { CompositingQualityHighSpeed = 1, CompositingQualityGammaCorrected = 3 };
enum PixelOffsetMode { PixelOffsetModeHighSpeed = 1 };

enum LineCap { LineCapFlat = 0, LineCapSquare = 1, LineCapRound = 2 };
enum DashCap { DashCapFlat = 0 };
enum LineJoin { LineJoinMiter = 0, LineJoinBevel = 1, LineJoinRound = 2 };

// The values are bits, 1 | 2 = 3, and the functions take the style as INT so that combinations
// pass without a cast.
enum FontStyle {
    FontStyleRegular = 0,
    FontStyleBold = 1,
    FontStyleItalic = 2,
    FontStyleBoldItalic = 3
};
// Near means the side where reading starts: left for text that runs from left to right, right for
// the opposite.
enum StringAlignment { StringAlignmentNear = 0, StringAlignmentCenter = 1, StringAlignmentFar = 2 };
// Separate bits that can be combined. Without MeasureTrailingSpaces, spaces at the end of a line
// do not count in the measured width.
enum StringFormatFlags {
    StringFormatFlagsNoFitBlackBox = 0x4,
    StringFormatFlagsMeasureTrailingSpaces = 0x800,
    StringFormatFlagsNoClip = 0x4000
};

enum ColorAdjustType { ColorAdjustTypeDefault = 0 };
enum ColorMatrixFlags { ColorMatrixFlagsDefault = 0 };

// In these formats, bits 8 to 15 hold the bits per pixel: 0x21808 has 0x18 there, which is 24, and
// the other three have 0x20, which is 32.
constexpr PixelFormat PixelFormat24bppRGB = 0x21808;
constexpr PixelFormat PixelFormat32bppRGB = 0x22009;
constexpr PixelFormat PixelFormat32bppARGB = 0x26200A;
// Colours are stored multiplied by their alpha: white at alpha 0x80 is 0x80FFFFFF as ARGB but
// 0x80808080 here.
constexpr PixelFormat PixelFormat32bppPARGB = 0xE200B;

// Values are written with braces, which also suits the constructors they have on Windows.
struct PointF {
    REAL X = 0;
    REAL Y = 0;
};

// Holds a size, unlike the RECT of GDI, which holds the far edges: left 10, top 10, right 30,
// bottom 20 becomes 10, 10, 20, 10.
struct Rect {
    INT X = 0;
    INT Y = 0;
    INT Width = 0;
    INT Height = 0;
};

struct RectF {
    REAL X = 0;
    REAL Y = 0;
    REAL Width = 0;
    REAL Height = 0;
};

class Color {
public:
    // Not explicit, so a plain number works wherever a Color is expected. It must include the
    // alpha: 0xFF0000FF is opaque blue, but 0x0000FF is fully transparent. A COLORREF does not
    // fit, having no alpha and red in its lowest byte.
    Color(ARGB argb)
        : mValue(argb)
    {
    }
    // Each byte is widened to ARGB before the shift, since an alpha of 128 or more shifted by 24
    // would overflow int. For example, 255, 0, 128, 255 gives 0xFF0080FF.
    Color(BYTE a, BYTE r, BYTE g, BYTE b)
        : mValue(ARGB{a} << 24 | ARGB{r} << 16 | ARGB{g} << 8 | b)
    {
    }

    ARGB GetValue() const { return mValue; }

private:
    ARGB mValue;
};

// Multiplies the row red, green, blue, alpha, 1, with components from 0 to 1, so the fifth row
// adds constants. An identity matrix with m[3][3] set to 0.5 halves the opacity.
struct ColorMatrix {
    REAL m[5][5];
};

using DebugEventProc = void(WINAPI*)(int level, CHAR* message);
using DrawImageAbort = BOOL(CALLBACK*)(void*);

struct GdiplusStartupInput {
    UINT32 GdiplusVersion = 1;
    DebugEventProc DebugEventCallback = nullptr;
    BOOL SuppressBackgroundThread = FALSE;
    BOOL SuppressExternalCodecs = FALSE;
};

// Used when SuppressBackgroundThread is TRUE: the caller then gets these two functions and must
// call them itself. Otherwise the output may be null.
struct GdiplusStartupOutput {
    Status(WINAPI* NotificationHook)(ULONG_PTR* token);
    void(WINAPI* NotificationUnhook)(ULONG_PTR token);
};

// Writes the token that GdiplusShutdown needs later, so the caller must keep it.
Status GdiplusStartup(
    ULONG_PTR* token, GdiplusStartupInput const* input, GdiplusStartupOutput* output);
// Each successful start needs one shutdown with its own token.
void GdiplusShutdown(ULONG_PTR token);

struct GpGraphics;
struct GpMatrix;
struct GpRegion;
struct GpPath;
struct GpPen;
// All brush kinds share one type, so any of them fits the fill and delete functions without a
// cast. The compiler therefore does not notice a gradient passed to a function for solid fills.
struct GpBrush;
using GpSolidFill = GpBrush;
using GpLineGradient = GpBrush;
using GpPathGradient = GpBrush;
// The same holds for bitmaps: every function for images accepts them.
struct GpImage;
using GpBitmap = GpImage;
struct GpImageAttributes;
struct GpFontCollection;
struct GpFontFamily;
struct GpFont;
struct GpStringFormat;

namespace DllExports {

// Answers null before start-up, by which callers tell that drawing was not started.
void* GdipAlloc(std::size_t size);
// Takes only memory that came from GdipAlloc.
void GdipFree(void* memory);

// While a DC of the graphics is out, or another thread is inside a call on it, calls on a graphics
// answer ObjectBusy.
Status GdipCreateFromHDC(HDC dc, GpGraphics** graphics);
Status GdipGetImageGraphicsContext(GpImage* image, GpGraphics** graphics);
Status GdipDeleteGraphics(GpGraphics* graphics);
Status GdipFlush(GpGraphics* graphics, FlushIntention intention);
Status GdipGetDC(GpGraphics* graphics, HDC* dc);
// Expects the DC that GdipGetDC gave for the same graphics.
Status GdipReleaseDC(GpGraphics* graphics, HDC dc);
Status GdipSaveGraphics(GpGraphics* graphics, GraphicsState* state);
Status GdipRestoreGraphics(GpGraphics* graphics, GraphicsState state);

Status GdipSetSmoothingMode(GpGraphics* graphics, SmoothingMode mode);
Status GdipGetSmoothingMode(GpGraphics* graphics, SmoothingMode* mode);
Status GdipSetInterpolationMode(GpGraphics* graphics, InterpolationMode mode);
Status GdipSetTextRenderingHint(GpGraphics* graphics, TextRenderingHint hint);
Status GdipGetTextRenderingHint(GpGraphics* graphics, TextRenderingHint* hint);
Status GdipSetTextContrast(GpGraphics* graphics, UINT contrast);
Status GdipSetCompositingMode(GpGraphics* graphics, CompositingMode mode);
Status GdipSetCompositingQuality(GpGraphics* graphics, CompositingQuality quality);
Status GdipSetPixelOffsetMode(GpGraphics* graphics, PixelOffsetMode mode);

Status GdipSetWorldTransform(GpGraphics* graphics, GpMatrix* matrix);
Status GdipGetWorldTransform(GpGraphics* graphics, GpMatrix* matrix);
Status GdipResetWorldTransform(GpGraphics* graphics);
Status GdipMultiplyWorldTransform(GpGraphics* graphics, GpMatrix const* matrix, MatrixOrder order);
Status GdipTranslateWorldTransform(GpGraphics* graphics, REAL dx, REAL dy, MatrixOrder order);
Status GdipCreateMatrix(GpMatrix** matrix);
Status GdipCreateMatrix2(
    REAL m11, REAL m12, REAL m21, REAL m22, REAL dx, REAL dy, GpMatrix** matrix);
Status GdipDeleteMatrix(GpMatrix* matrix);
// Writes six values, in the parameter order of GdipCreateMatrix2.
Status GdipGetMatrixElements(GpMatrix const* matrix, REAL* elements);

Status GdipSetClipRectI(
    GpGraphics* graphics, INT x, INT y, INT width, INT height, CombineMode mode);
Status GdipSetClipHrgn(GpGraphics* graphics, HRGN region, CombineMode mode);
Status GdipSetClipPath(GpGraphics* graphics, GpPath* path, CombineMode mode);
Status GdipGetClip(GpGraphics* graphics, GpRegion* region);
Status GdipGetVisibleClipBoundsI(GpGraphics* graphics, Rect* bounds);
Status GdipCreateRegion(GpRegion** region);
Status GdipDeleteRegion(GpRegion* region);
Status GdipIsInfiniteRegion(GpRegion* region, GpGraphics* graphics, BOOL* infinite);
// Converting a region needs a graphics, whose transform and resolution place it in device pixels.
Status GdipGetRegionHRgn(GpRegion* region, GpGraphics* graphics, HRGN* handle);

Status GdipFillRectangle(
    GpGraphics* graphics, GpBrush* brush, REAL x, REAL y, REAL width, REAL height);
Status GdipFillPath(GpGraphics* graphics, GpBrush* brush, GpPath* path);
Status GdipDrawPath(GpGraphics* graphics, GpPen* pen, GpPath* path);

Status GdipCreatePath(FillMode mode, GpPath** path);
Status GdipDeletePath(GpPath* path);
Status GdipSetPathFillMode(GpPath* path, FillMode mode);
Status GdipStartPathFigure(GpPath* path);
Status GdipClosePathFigure(GpPath* path);
Status GdipAddPathLine(GpPath* path, REAL x1, REAL y1, REAL x2, REAL y2);
// The first and last pairs are the ends of the curve, the two between them its control points.
Status GdipAddPathBezier(
    GpPath* path, REAL x1, REAL y1, REAL x2, REAL y2, REAL x3, REAL y3, REAL x4, REAL y4);
Status GdipAddPathRectangle(GpPath* path, REAL x, REAL y, REAL width, REAL height);
Status GdipAddPathArc(
    GpPath* path, REAL x, REAL y, REAL width, REAL height, REAL startAngle, REAL sweepAngle);
Status GdipAddPathEllipse(GpPath* path, REAL x, REAL y, REAL width, REAL height);
Status GdipGetPathLastPoint(GpPath* path, PointF* point);

Status GdipCreatePen1(ARGB color, REAL width, Unit unit, GpPen** pen);
Status GdipDeletePen(GpPen* pen);
Status GdipSetPenWidth(GpPen* pen, REAL width);
Status GdipGetPenWidth(GpPen* pen, REAL* width);
Status GdipSetPenMiterLimit(GpPen* pen, REAL limit);
Status GdipGetPenMiterLimit(GpPen* pen, REAL* limit);
Status GdipSetPenLineJoin(GpPen* pen, LineJoin join);
Status GdipGetPenLineJoin(GpPen* pen, LineJoin* join);
Status GdipSetPenLineCap197819(GpPen* pen, LineCap start, LineCap end, DashCap dash);
Status GdipGetPenStartCap(GpPen* pen, LineCap* cap);
Status GdipSetPenDashArray(GpPen* pen, REAL const* dashes, INT count);
// The count comes from GdipGetPenDashCount, and dashes must have room for it.
Status GdipGetPenDashArray(GpPen* pen, REAL* dashes, INT count);
Status GdipGetPenDashCount(GpPen* pen, INT* count);

Status GdipCreateSolidFill(ARGB color, GpSolidFill** brush);
Status GdipSetSolidFillColor(GpSolidFill* brush, ARGB color);
Status GdipCreateLineBrush(PointF const* start, PointF const* end, ARGB startColor, ARGB endColor,
    WrapMode mode, GpLineGradient** brush);
// Colours and positions are parallel arrays of count entries each.
Status GdipSetLinePresetBlend(
    GpLineGradient* brush, ARGB const* colors, REAL const* positions, INT count);
Status GdipCreatePathGradientFromPath(GpPath const* path, GpPathGradient** brush);
Status GdipSetPathGradientCenterColor(GpPathGradient* brush, ARGB color);
// The count is a pointer because the call reads how many colours there are and writes back how
// many it used.
Status GdipSetPathGradientSurroundColorsWithCount(
    GpPathGradient* brush, ARGB const* colors, INT* count);
Status GdipDeleteBrush(GpBrush* brush);

// A bitmap over the caller's memory reads it at every use. Drawings reach memory in a form other
// than PixelFormat32bppRGB and PixelFormat32bppPARGB with GdipFlush, or when the graphics is
// deleted.
Status GdipCreateBitmapFromScan0(
    INT width, INT height, INT stride, PixelFormat format, BYTE* scan0, GpBitmap** bitmap);
Status GdipCreateBitmapFromStream(IStream* stream, GpBitmap** bitmap);
Status GdipDisposeImage(GpImage* image);
Status GdipGetImageWidth(GpImage* image, UINT* width);
Status GdipGetImageHeight(GpImage* image, UINT* height);
Status GdipDrawImageI(GpGraphics* graphics, GpImage* image, INT x, INT y);
// Source coordinates are measured in sourceUnit, while the destination is in world units.
Status GdipDrawImageRectRect(GpGraphics* graphics, GpImage* image, REAL x, REAL y, REAL width,
    REAL height, REAL sourceX, REAL sourceY, REAL sourceWidth, REAL sourceHeight, Unit sourceUnit,
    GpImageAttributes const* attributes, DrawImageAbort callback, void* callbackData);
Status GdipCreateImageAttributes(GpImageAttributes** attributes);
Status GdipSetImageAttributesColorMatrix(GpImageAttributes* attributes, ColorAdjustType type,
    BOOL enable, ColorMatrix const* matrix, ColorMatrix const* grayMatrix, ColorMatrixFlags flags);
Status GdipDisposeImageAttributes(GpImageAttributes* attributes);
// A bitmap handle for GDI is made by blending over the background colour.
Status GdipCreateHBITMAPFromBitmap(GpBitmap* bitmap, HBITMAP* handle, ARGB background);

// A null collection searches the installed fonts.
Status GdipCreateFontFamilyFromName(
    WCHAR const* name, GpFontCollection* collection, GpFontFamily** family);
Status GdipGetGenericFontFamilySansSerif(GpFontFamily** family);
Status GdipDeleteFontFamily(GpFontFamily* family);
Status GdipCreateFont(GpFontFamily const* family, REAL emSize, INT style, Unit unit, GpFont** font);
Status GdipDeleteFont(GpFont* font);
// Gives the caller a family object of its own, to be freed with GdipDeleteFontFamily.
Status GdipGetFamily(GpFont* font, GpFontFamily** family);
Status GdipGetFontStyle(GpFont* font, INT* style);
Status GdipGetFontSize(GpFont* font, REAL* size);
// This and the three measures below are in design units and depend on the style, so ask with the
// style of the font in use.
Status GdipGetEmHeight(GpFontFamily const* family, INT style, UINT16* height);
Status GdipGetCellAscent(GpFontFamily const* family, INT style, UINT16* ascent);
Status GdipGetCellDescent(GpFontFamily const* family, INT style, UINT16* descent);
Status GdipGetLineSpacing(GpFontFamily const* family, INT style, UINT16* spacing);

Status GdipStringFormatGetGenericDefault(GpStringFormat** format);
Status GdipStringFormatGetGenericTypographic(GpStringFormat** format);
Status GdipCloneStringFormat(GpStringFormat const* format, GpStringFormat** clone);
Status GdipDeleteStringFormat(GpStringFormat* format);
Status GdipSetStringFormatAlign(GpStringFormat* format, StringAlignment alignment);
Status GdipSetStringFormatFlags(GpStringFormat* format, INT flags);
// The last two outputs are optional and may be null, as MeasureString in the classes passes them.
Status GdipMeasureString(GpGraphics* graphics, WCHAR const* text, INT length, GpFont const* font,
    RectF const* layout, GpStringFormat const* format, RectF* bounds, INT* charactersFitted,
    INT* linesFilled);
Status GdipDrawString(GpGraphics* graphics, WCHAR const* text, INT length, GpFont const* font,
    RectF const* layout, GpStringFormat const* format, GpBrush const* brush);

} // namespace DllExports
} // namespace Gdiplus

#include "zylui/platform/gdiplus/classes.h"

#pragma pop_macro("Status")
