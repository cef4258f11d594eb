/*
 * Draws through GDI+ onto a window, a bitmap of its own, a caller's buffer, or a layer over
 * another surface. Drawing methods check their arguments, enter a ScDrawingSpace, draw and set
 * mDirty; Flush then carries a layer's pixels down to its source, and on from there. Clip and
 * transform live in the Graphics object, while mStates holds what has to be known besides:
 * policies, the token for restoring, and where the state's pieces begin in mPieces. Those pieces
 * are the parts of an update region in device pixels, and let callers skip what lies in the gaps.
 */
#include "zylui/drawbot/OSSurfaceInterface.h"

#include "GdiplusText.h"
#include "ScDrawingSpace.h"
#include "utility/Axis.h"

#include "zylcore/errors/Contract.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylui/drawbot/BitmapCacheInterface.h"
#include "zylui/drawbot/DeviceGeometry.h"
#include "zylui/drawbot/GdiplusConversions.h"
#include "zylui/drawbot/OSBrushInterface.h"
#include "zylui/drawbot/OSImageBufferInterface.h"
#include "zylui/drawbot/OSPathInterface.h"
#include "zylui/drawbot/OSPenInterface.h"
#include "zylui/drawbot/RetryOnLowMemory.h"
#include "zylui/drawbot/ScAcquireSurfaceHDC.h"
#include "zylui/utility/WinConversions.h"

#include <boost/container/small_vector.hpp>

#include <algorithm>

namespace zylui::drawbot {

using zylcore::config::ErrorManager;
using zylcore::geom::Rounding;
using zylcore::geom::RoundToInt;

namespace {

constexpr std::pair<AntiAliasPolicy, Gdiplus::SmoothingMode> kSmoothingModes[] = {
    {kAntiAliasNone, Gdiplus::SmoothingModeNone},
    {kAntiAliasNormal, Gdiplus::SmoothingModeAntiAlias},
    {kAntiAliasHigh, Gdiplus::SmoothingModeHighQuality},
};

constexpr std::pair<InterpolationPolicy, Gdiplus::InterpolationMode> kInterpolationModes[] = {
    {kInterpolationNearest, Gdiplus::InterpolationModeNearestNeighbor},
    {kInterpolationLow, Gdiplus::InterpolationModeLowQuality},
    {kInterpolationHigh, Gdiplus::InterpolationModeHighQuality},
};

// Makes what takes so many bytes for each pixel.
template <class Action>
void RetryFor(RectT<Long32> const& pixels, int bytesPerPixel, Action const& action)
{
    constexpr int kAttempts = 3;
    std::size_t const count = static_cast<std::size_t>(pixels.Width()) * pixels.Height();
    RetryOnLowMemory(ErrorManager::Get(), count * bytesPerPixel, action, kAttempts);
}

// Coordinates that overflow belong to shapes too far away to be seen.
void CheckDrawnOrFarAway(Gdiplus::Status status)
{
    if (status != Gdiplus::ValueOverflow)
        CheckDrawingStatus(status);
}

// A region may lie in bands from the top, which cut each of its pieces where others begin and end.
std::vector<RectT<Long32>> JoinBands(std::vector<RectT<Long32>> const& rects)
{
    std::vector<RectT<Long32>> pieces;
    std::vector<std::size_t> above, band; // the pieces in the last band and in this one
    std::size_t next = 0; // of those above
    for (RectT<Long32> const& rect : rects) {
        // Rectangles of one band share their bottom, so a different one starts the next band.
        if (!band.empty() && pieces[band.back()].Bottom() != rect.Bottom()) {
            above.swap(band);
            band.clear();
            next = 0;
        }
        // Both bands run from left to right, so next never has to go back within a band.
        while (next < above.size() && pieces[above[next]].Left() < rect.Left())
            ++next;
        bool const goesOn = next < above.size() && pieces[above[next]].Left() == rect.Left()
            && pieces[above[next]].Right() == rect.Right()
            && pieces[above[next]].Bottom() == rect.Top();
        // This comes before the push below, while pieces.size() is still the index that the new
        // piece will get.
        band.push_back(goesOn ? above[next] : pieces.size());
        if (goesOn)
            pieces[above[next]].SetBottom(rect.Bottom());
        else
            pieces.push_back(rect);
    }
    return pieces;
}

template <class Usual, class Brush> Gdiplus::Brush const* GetNativeBrush(Brush const& brush)
{
    // Only an exact type match allows the plain cast; other brushes take the checked way through
    // OSBrushInterface.
    if (typeid(brush) == typeid(Usual)) // found without a search
        return static_cast<Usual const&>(brush).GetBrush();
    return CheckedDowncast<OSBrushInterface const>(&brush)->GetBrush();
}

} // namespace

OSSurfaceInterface::OSSurfaceInterface(
    SupplierInterface const* supplier, HDC dc, HRGN updateRegion, bool /*flag*/)
    : SurfaceInterface(supplier)
    , mOwnGraphics(new Gdiplus::Graphics(dc))
    , mGraphics(mOwnGraphics.get())
{
    constexpr std::size_t kUsualDepth = 16; // of views within views, and of what they draw

    mStates.reserve(kUsualDepth);
    // The operator new of GDI+ classes returns null instead of throwing.
    if (!mGraphics)
        RaiseDrawingError(kGdiplusNotInitialized.key, kGdiplusNotInitialized.code);
    CheckDrawingStatus(mGraphics->GetLastStatus(), kUnableToCreateSurface);
    ApplyPolicies_();

    RECT clipBox;
    Gdiplus::Region clip;
    mGraphics->GetClip(&clip);
    // The DC can be clipped to a rectangle while GDI+ still calls its own clip infinite. Setting
    // it explicitly gives GetClip a finite region, which GetOutputClipRects relies on.
    if (GetClipBox(dc, &clipBox) == SIMPLEREGION && clip.IsInfinite(mGraphics)) {
        mGraphics->SetClip(Gdiplus::Rect{
            clipBox.left, clipBox.top, clipBox.right - clipBox.left, clipBox.bottom - clipBox.top});
    }

    mBounds = GetClipBounds();
    // Clipping to all that is visible anyway would only cost time.
    RECT updateBox;
    // ERROR stands for no region, so neither of the branches for pieces below is taken.
    int const kind = updateRegion ? GetRgnBox(updateRegion, &updateBox) : ERROR;
    bool const isRedundant =
        !updateRegion || (kind == SIMPLEREGION && utility::WINtoZYL(updateBox) == mBounds);
    if (!isRedundant) {
        CheckDrawingStatus(mGraphics->SetClip(updateRegion, Gdiplus::CombineModeIntersect));
        // The clip has just become smaller, so the bounds from before no longer hold.
        mBounds = GetClipBounds();
    }
    if (kind == SIMPLEREGION)
        AddPiece_(utility::WINtoZYL(updateBox));
    if (kind == COMPLEXREGION) {
        auto const pieces = JoinBands(utility::GetRegionData(updateRegion));
        // The direction has to be settled before the first AddPiece_, which measures along it.
        mPiecesGoDown = std::is_sorted(pieces.begin(), pieces.end(),
            [](auto const& a, auto const& b) { return a.Top() < b.Top(); });
        for (RectT<Long32> const& piece : pieces)
            AddPiece_(piece);
    }
}

// A layer starts with the source's current state, transform and pieces. Its bounds are the
// source's visible part in device pixels, cut down to the given bounds. The source's state is
// saved as well, since policies set on the layer are passed on to it.
OSSurfaceInterface::OSSurfaceInterface(SupplierInterface const* supplier,
    OSSurfaceInterface* source, bool onDevice, RectT<Long32> const* bounds)
    : SurfaceInterface(supplier)
    , mSourceState(std::in_place, source)
    , mStates{source->mStates.back()}
    , mPieces(source->mPieces.cbegin() + std::ptrdiff_t(source->mStates.back().pieces),
          source->mPieces.cend())
    , mPiecesGoDown(source->mPiecesGoDown)
{
    // Only the pieces of the source's current state were copied, so they begin at 0 here: of 9
    // pieces with a state that starts at 6, the last 3 arrive.
    mStates.back().pieces = 0;
    MatrixT<float> transform(false);
    source->GetTransform(&transform);
    mBounds = GetDeviceRect(transform, RectT<float>(source->GetClipBounds()));
    if (bounds)
        mBounds.Intersect(*bounds);

    // Nothing can be seen then, so drawing straight into the source does no harm.
    if (mBounds.IsEmpty()) {
        // mSource stays null, so Flush won't try to copy a bitmap that doesn't exist.
        mGraphics = source->mGraphics;
        return;
    }

    // This must be set before the bitmaps are made: they take their DC from the source and apply
    // their policies to it too.
    mSource = source;
    if (onDevice)
        MakeDeviceBitmap_();
    else
        MakePicture_();
    Transform(transform);
}

OSSurfaceInterface::OSSurfaceInterface(
    SupplierInterface const* supplier, int width, int height, bool /*flag*/)
    : SurfaceInterface(supplier)
    , mBounds(0, 0, width, height)
{
    MakePicture_();
}

OSSurfaceInterface::OSSurfaceInterface(SupplierInterface const* supplier, int width, int height,
    int rowBytes, int pixelLayout, void* data, boost::intrusive_ptr<DataDeleter> keeper)
    : SurfaceInterface(supplier)
    , mBounds(0, 0, width, height)
{
    // The lambda copies keeper instead of moving it, because a second attempt would otherwise find
    // it empty.
    RetryFor(mBounds, 4, [&] {
        mPicture = new OSImageBufferInterface(width, height, rowBytes, pixelLayout, data, keeper);
    });
    MakeGraphics_(mPicture->GetBitmap());
}

// Flush can throw while it copies a layer, so it runs under the error manager. The Graphics has to
// let go of the memory DC before the old bitmap is selected again, and the layer's bitmap can only
// be deleted once it is no longer selected.
OSSurfaceInterface::~OSSurfaceInterface()
{
    ErrorManager::Get().Run([this] { Flush(); });
    if (mMemoryDC.Get()) {
        mOwnGraphics.reset();
        SelectObject(mMemoryDC.Get(), mPreviousBitmap);
    }
}

// The bitmap begins transparent.
void OSSurfaceInterface::MakePicture_()
{
    using namespace Gdiplus;
    RetryFor(mBounds, 4, [this] {
        mPicture = new OSImageInterface(
            std::make_unique<Bitmap>(mBounds.Width(), mBounds.Height(), PixelFormat32bppPARGB));
    });
    MakeGraphics_(mPicture->GetBitmap());
}

// The bitmap begins with undefined pixels.
void OSSurfaceInterface::MakeDeviceBitmap_()
{
    {
        ScAcquireSurfaceHDC sourceDC(mSource);
        mMemoryDC.Reset(CreateCompatibleDC(sourceDC));
        if (!mMemoryDC.Get())
            ThrowDrawingError(kUnableToCreateImageBuffer);
        RetryFor(mBounds, 3, [&] {
            // The bitmap is modelled on the source DC, as a new memory DC holds a monochrome
            // bitmap and would yield another of that kind.
            mDeviceBitmap.Reset(
                CreateCompatibleBitmap(sourceDC, mBounds.Width(), mBounds.Height()));
            if (!mDeviceBitmap.Get())
                ThrowDrawingError(kUnableToCreateImageBuffer);
        });
    }
    mPreviousBitmap = SelectObject(mMemoryDC.Get(), mDeviceBitmap.Get());
    MakeGraphics_(mMemoryDC.Get());
}

// The target is either a bitmap or a DC. mOwnGraphics owns the object, while mGraphics is what
// drawing uses and may belong to the source instead.
template <class Target> void OSSurfaceInterface::MakeGraphics_(Target target)
{
    RetryFor(mBounds, 4, [&] {
        mOwnGraphics.reset(new Gdiplus::Graphics(target));
        CheckDrawingStatus(mOwnGraphics ? mOwnGraphics->GetLastStatus() : Gdiplus::OutOfMemory,
            kUnableToCreateImageBuffer);
    });
    mGraphics = mOwnGraphics.get();
    ApplyPolicies_();
}

// A new Graphics knows nothing of the state's policies. The text hint follows from within
// SetAntiAliasPolicy.
void OSSurfaceInterface::ApplyPolicies_()
{
    SetAntiAliasPolicy(mStates.back().antiAlias);
    SetInterpolationPolicy(mStates.back().interpolation);
}

void OSSurfaceInterface::ApplyTextHint_()
{
    State_ const& state = mStates.back();
    CheckDrawingStatus(
        mGraphics->SetTextRenderingHint(GetTextRenderingHint(state.antiAlias, state.textDisplay)));
}

// Device position of the bitmap's first pixel. Only a layer lies away from the origin.
PointT<Long32> OSSurfaceInterface::GetPixelOrigin() const
{
    return mSource ? mBounds.GetOrigin() : PointT<Long32>();
}

void OSSurfaceInterface::ApplyReferenceTransform(bool apply) const
{
    if (!mSource)
        return;
    PointT<float> const offset(apply ? -GetReferenceOffset() : GetReferenceOffset());
    // Appending puts the shift behind the current transform, so it counts in pixels whatever the
    // scale. A call with true has to be matched by one with false.
    mGraphics->TranslateTransform(offset.x, offset.y, Gdiplus::MatrixOrderAppend);
}

// The token is stored in the new state, as popping that state is what restores it. The copy shares
// the pieces of the state below until KeepPiecesAt gives it its own.
void OSSurfaceInterface::PushStateStack()
{
    State_ state = mStates.back();
    state.token = mGraphics->Save();
    mStates.push_back(state);
}

void OSSurfaceInterface::PopStateStack()
{
    ZYL_REQUIRE(mStates.size() > 1);
    State_ const popped = mStates.back();
    mStates.pop_back();
    // A state with pieces of its own added them at the end. If it began at 9 and the list holds
    // 11, cutting it to 9 leaves the outer state's pieces as they were.
    if (popped.pieces != mStates.back().pieces)
        mPieces.resize(popped.pieces);
    CheckDrawingStatus(mGraphics->Restore(popped.token));
}

void OSSurfaceInterface::PaintRect(ColorRGBA const& color, RectT<float> const& rect)
{
    if (rect.IsEmpty())
        return;
    ScDrawingSpace const space(*this);
    // One brush is kept and recoloured, which saves making one for each rectangle.
    CheckDrawingStatus(mRectBrush.SetColor(ToGdiplus(color)));
    CheckDrawnOrFarAway(mGraphics->FillRectangle(&mRectBrush, ToGdiplus(rect)));
    mDirty = true;
}

void OSSurfaceInterface::FillPath(
    BrushInterface const& brush, PathInterface const& path, FillType type)
{
    auto const* const osBrush = GetNativeBrush<OSSolidBrushInterface>(brush);
    auto const* const osPath = CheckedDowncast<OSPathInterface const>(&path);
    Gdiplus::GraphicsPath const* const outline = osPath->GetPath(type);
    ScDrawingSpace const space(*this);
    CheckDrawnOrFarAway(mGraphics->FillPath(osBrush, outline));
    mDirty = true;
}

void OSSurfaceInterface::StrokePath(PenInterface const& pen, PathInterface const& path)
{
    auto const* const osPen = CheckedDowncast<OSPenInterface const>(&pen);
    // GDI+ would draw a pen of width 0 as a line one pixel wide. The negated test also turns away
    // NaN.
    if (!(osPen->GetWidth() > 0))
        return;
    auto const* const osPath = CheckedDowncast<OSPathInterface const>(&path);
    // Lines without soft edges fill the pixels that begin at their whole coordinates.
    bool const isOnPixels = osPath->IsIntegral() && mStates.back().antiAlias == kAntiAliasNone;
    ScDrawingSpace const space(
        *this, isOnPixels ? ScDrawingSpace::kNoShift : ScDrawingSpace::kHalfPixel);
    CheckDrawnOrFarAway(mGraphics->DrawPath(osPen->GetPen(), osPath->GetPath(kFillWinding)));
    mDirty = true;
}

// Gradients always fill by the winding rule, whatever rule is asked for.
void OSSurfaceInterface::ShadePath(
    ShaderInterface const& shader, PathInterface const& path, FillType)
{
    // Linear gradients are the usual case here; radial ones take the checked way.
    auto const* const osBrush = GetNativeBrush<OSLinearGradientBrushInterface>(shader);
    auto const* const osPath = CheckedDowncast<OSPathInterface const>(&path);
    ScDrawingSpace const space(*this);
    CheckDrawnOrFarAway(mGraphics->FillPath(osBrush, osPath->GetPath(kFillWinding)));
    mDirty = true;
}

void OSSurfaceInterface::GetOutputClipRects(std::vector<RectT<Long32>>* out) const
{
    Gdiplus::Region clip;
    if (mGraphics->GetClip(&clip) == Gdiplus::Ok) {
        // GetHRGN hands over a region that the caller has to delete.
        ScOwnedGdiObject<HRGN> const region(clip.GetHRGN(mGraphics));
        *out = utility::GetRegionData(region.Get());
    } else {
        out->clear();
    }
    for (RectT<Long32>& rect : *out)
        rect.Offset(GetPixelOrigin());
    // The list is never returned empty; without any rectangles the whole bounds stand in.
    if (out->empty())
        out->push_back(mBounds);
}

// Clips only ever shrink the visible part; PopStateStack brings back the larger one. The pieces
// are not touched.
void OSSurfaceInterface::Clip(PathInterface const& path, FillType type)
{
    auto const* const outline = CheckedDowncast<OSPathInterface const>(&path)->GetPath(type);
    ScDrawingSpace const space(*this);
    CheckDrawingStatus(mGraphics->SetClip(outline, Gdiplus::CombineModeIntersect));
}

// The result is in the coordinates of the current transform, not in device pixels.
RectT<Long32> OSSurfaceInterface::GetClipBounds() const
{
    ScDrawingSpace const space(*this, ScDrawingSpace::kNoShift);
    Gdiplus::Rect bounds;
    CheckDrawingStatus(mGraphics->GetVisibleClipBounds(&bounds));
    return {bounds.X, bounds.Y, bounds.Width, bounds.Height};
}

// The cheap test against the bounds comes first. The pieces are in device pixels, so the rectangle
// has to be transformed before it is compared with them.
bool OSSurfaceInterface::IsWithinClipBounds(RectT<Long32> const& rect) const
{
    if (!SurfaceInterface::IsWithinClipBounds(rect))
        return false;
    if (!HasGaps())
        return true;
    MatrixT<float> transform(false);
    GetTransform(&transform);
    return MeetsPiece(GetDeviceRect(transform, RectT<float>(rect)));
}

// Two binary searches narrow the state's pieces to those that may touch the rectangle along one
// axis. Spans 0-10, 0-50 and 20-30 have furthest values 10, 50 and 50. For 35-40 the first is
// skipped and the other two are returned, though 20-30 misses it, so callers still have to test
// each piece.
auto OSSurfaceInterface::FindPiecesBeside_(RectT<Long32> const& rect) const
    -> std::pair<Pieces_::const_iterator, Pieces_::const_iterator>
{
    utility::Axis const axis(mPiecesGoDown);
    auto const span = axis.GetSpan(rect);
    auto const first = std::partition_point(mPieces.begin() + std::ptrdiff_t(mStates.back().pieces),
        mPieces.end(), [&](Piece_ const& piece) { return piece.furthest <= span.first; });
    return {first, std::partition_point(first, mPieces.end(), [&](Piece_ const& piece) {
                return axis.GetSpan(piece.area).first < span.second;
            })};
}

// furthest is the largest end so far, which keeps it ascending for the search even when a long
// piece precedes shorter ones. It starts afresh with a state's first piece, so the state's own
// start must be set beforehand.
void OSSurfaceInterface::AddPiece_(RectT<Long32> const& area)
{
    Long32 const end = utility::Axis(mPiecesGoDown).GetSpan(area).second;
    bool const isFirst = mPieces.size() == mStates.back().pieces;
    mPieces.push_back({area, isFirst ? end : std::max(end, mPieces.back().furthest)});
}

bool OSSurfaceInterface::MeetsPiece(RectT<Long32> const& rect) const
{
    auto const [first, end] = FindPiecesBeside_(rect);
    return std::any_of(
        first, end, [&](Piece_ const& piece) { return !piece.area.Intersection(rect).IsEmpty(); });
}

// Narrows the current state to the pieces that meet a rectangle in device pixels, and outside
// layers clips to their common bounds. With few pieces, or if all of them remain, nothing changes.
void OSSurfaceInterface::KeepPiecesAt(RectT<Long32> const& rect)
{
    constexpr std::size_t kFew = 4; // cost less than another clip

    auto const before = mPieces.size() - mStates.back().pieces;
    if (before <= kFew)
        return;
    // Copies are needed, as the list they come from may be cut below.
    boost::container::small_vector<RectT<Long32>, 16> kept;
    auto const [first, end] = FindPiecesBeside_(rect);
    for (auto piece = first; piece != end; ++piece) {
        if (!piece->area.Intersection(rect).IsEmpty())
            kept.push_back(piece->area);
    }
    if (kept.size() == before)
        return;
    // Those of the state around this one stay for later.
    if (mStates.size() == 1 || mStates.back().pieces != mStates[mStates.size() - 2].pieces)
        mPieces.resize(mStates.back().pieces);
    mStates.back().pieces = mPieces.size();
    RectT<Long32> bounds;
    for (RectT<Long32> const& piece : kept) {
        AddPiece_(piece);
        bounds.Union(piece);
    }
    if (mSource)
        return; // a layer also has room for what lies between the pieces
    CheckDrawingStatus(mGraphics->GetTransform(&mMatrix));
    // The bounds are in device pixels, so the clip has to be set without a transform.
    mGraphics->ResetTransform();
    CheckDrawingStatus(mGraphics->SetClip(ToGdiplus(bounds), Gdiplus::CombineModeIntersect));
    mGraphics->SetTransform(&mMatrix);
}

// A transform that GDI+ refuses, such as a scale of 0, changes nothing.
void OSSurfaceInterface::Transform(MatrixT<float> const& m)
{
    bool const onlyMoves = m[0][0] == 1 && m[0][1] == 0 && m[1][0] == 0 && m[1][1] == 1;
    if (onlyMoves) { // as most views do
        // TranslateTransform prepends by default, just like the general case below: under a scale
        // of 2, a move by 10 shifts by 20 pixels.
        mGraphics->TranslateTransform(m[2][0], m[2][1]);
        return;
    }
    Gdiplus::Matrix const matrix(m[0][0], m[0][1], m[1][0], m[1][1], m[2][0], m[2][1]);
    mGraphics->MultiplyTransform(&matrix, Gdiplus::MatrixOrderPrepend);
}

void OSSurfaceInterface::GetTransform(MatrixT<float>* out) const
{
    CheckDrawingStatus(mGraphics->GetTransform(&mMatrix));
    // GetElements writes six floats in a row, which fill these rows in order, the translation
    // last. The third column keeps its identity values.
    float rows[3][2];
    CheckDrawingStatus(mMatrix.GetElements(rows[0]));

    out->SetIdentity();
    for (int row = 0; row < 3; ++row) {
        (*out)[row][0] = rows[row][0];
        (*out)[row][1] = rows[row][1];
    }
}

// Only surfaces with a bitmap of their own can hand it out. Windows have none, and layers are
// refused even if they do.
boost::intrusive_ptr<ImageInterface> OSSurfaceInterface::GetSurfaceImage()
{
    if (mSource || !mPicture)
        ThrowDrawingError(kInvalidSurfaceImage);
    return mPicture;
}

void OSSurfaceInterface::SetInterpolationPolicy(InterpolationPolicy policy)
{
    mStates.back().interpolation = policy;
    CheckDrawingStatus(mGraphics->SetInterpolationMode(Translate<Gdiplus::InterpolationMode>(
        policy, kInterpolationModes, kUnknownInterpolationPolicy)));
    // A layer passes the policy down through all the surfaces below it.
    if (mSource)
        mSource->SetInterpolationPolicy(policy);
}

void OSSurfaceInterface::SetAntiAliasPolicy(AntiAliasPolicy policy)
{
    mStates.back().antiAlias = policy;
    CheckDrawingStatus(mGraphics->SetSmoothingMode(
        Translate<Gdiplus::SmoothingMode>(policy, kSmoothingModes, kUnknownAntiAliasPolicy)));
    // The hint depends on both the smoothing and the text policy, so both setters renew it.
    ApplyTextHint_();
    if (mSource)
        mSource->SetAntiAliasPolicy(policy);
}

void OSSurfaceInterface::SetTextDisplayPolicy(TextDisplayPolicy policy)
{
    mStates.back().textDisplay = policy;
    ApplyTextHint_();
    if (mSource)
        mSource->SetTextDisplayPolicy(policy);
}

void OSSurfaceInterface::DrawImageImpl(
    ImageInterface const& image, PointT<float> const& point, float opacity)
{
    Gdiplus::Bitmap* const bitmap = CheckedDowncast<OSImageInterface const>(&image)->GetBitmap();
    // The destination takes the bitmap's size in pixels, so one pixel covers one unit.
    RectT<float> const whole(
        0, 0, static_cast<float>(bitmap->GetWidth()), static_cast<float>(bitmap->GetHeight()));
    DrawPixels_(image, {point, whole.GetSize()}, whole, opacity);
}

void OSSurfaceInterface::DrawImage(SupplierInterface const& supplier, ImageInterface const& image,
    RectT<float> const& destination, RectT<float> const* source, float opacity)
{
    if (IsDerived_()) // it may draw images its own way
        return SurfaceInterface::DrawImage(supplier, image, destination, source, opacity);
    // Without a part to show, nothing is drawn.
    if (auto const part = FindPart_(image, destination, source))
        DrawPixels_(part->version, destination, part->pixels, opacity);
}

void OSSurfaceInterface::DrawPixels_(ImageInterface const& image, RectT<float> const& destination,
    RectT<float> const& source, float opacity)
{
    Gdiplus::Bitmap* const bitmap = CheckedDowncast<OSImageInterface const>(&image)->GetBitmap();
    // Written so that NaN fails as well as values outside the range.
    if (!(opacity > 0 && opacity <= 1))
        return;

    std::optional<Gdiplus::ImageAttributes> attributes;
    if (opacity < 1) {
        // An identity matrix except for the alpha factor: opacity 0.5 turns alpha 200 into 100.
        // Opaque images do without attributes.
        Gdiplus::ColorMatrix matrix{};
        for (int i = 0; i < 5; ++i)
            matrix.m[i][i] = 1;
        matrix.m[3][3] = opacity;
        attributes.emplace();
        CheckDrawingStatus(attributes->SetColorMatrix(&matrix));
    }

    ScDrawingSpace const space(*this, ScDrawingSpace::kNoShift);
    CheckDrawingStatus(mGraphics->DrawImage(bitmap, ToGdiplus(destination), source.Left(),
        source.Top(), source.Width(), source.Height(), Gdiplus::UnitPixel,
        attributes ? &*attributes : nullptr));
    mDirty = true;
}

// Shows the pixels whose centres lie in the part, as if it were clipped to that.
bool OSSurfaceInterface::DrawPart(BitmapCacheInterface const& cache, RectT<float> const& part)
{
    constexpr float kToCentre = 0.5f + 0.01f; // an edge that runs there leaves the pixel behind it

    if (IsDerived_()) // it may draw images its own way
        return false;
    MatrixT<float> m(false);
    GetTransform(&m);
    if (m[0][1] != 0 || m[1][0] != 0 || !(m[0][0] > 0 && m[1][1] > 0))
        return false;
    // Finds the first pixel whose centre is not before the edge. An edge at 10.5 gives 9.99,
    // rounded up to 10; one at 10.6 gives 10.09 and so 11. Neighbours that share an edge thus
    // neither both draw a pixel nor both omit it.
    auto const toPixel = [&](float place, int axis) {
        return RoundToInt(place * m[axis][axis] + m[2][axis] - kToCentre, Rounding::kUp);
    };
    MatrixT<float> const& drawn = cache.GetSurfaceTransform();
    // The place of the cache's first pixel: with a translation of 130 now and 10 in the cache, it
    // lies at 120. This holds only while both have the same scale, which the caller has to ensure.
    PointT<Long32> const corner(
        RoundToInt(m[2][0] - drawn[2][0]), RoundToInt(m[2][1] - drawn[2][1]));
    RectT<Long32> shown;
    shown.SetEdges(toPixel(part.Left(), 0), toPixel(part.Top(), 1), toPixel(part.Right(), 0),
        toPixel(part.Bottom(), 1));
    shown.Intersect({corner, cache.GetSurfaceDestRect().GetSize()});
    bool const isInPieces = mPieces.size() > mStates.back().pieces;
    if (shown.IsEmpty() || (isInPieces && !MeetsPiece(shown)))
        return true;

    auto const image = cache.GetSurface()->GetSurfaceImage();
    auto* const bitmap = CheckedDowncast<OSImageInterface const>(image.get())->GetBitmap();
    // Has to be read before the next line, where Offset moves shown itself.
    PointT<float> const from(shown.GetOrigin() - corner);
    RectT<float> const to(shown.Offset(-GetPixelOrigin()));
    CheckDrawingStatus(mGraphics->GetTransform(&mMatrix));
    mGraphics->ResetTransform();
    // The status is checked only after the transform is back, so that an error doesn't leave the
    // surface without it.
    auto const status = mGraphics->DrawImage(
        bitmap, ToGdiplus(to), from.x, from.y, to.Width(), to.Height(), Gdiplus::UnitPixel);
    mGraphics->SetTransform(&mMatrix);
    CheckDrawingStatus(status);
    mDirty = true;
    return true;
}

// Sends pending drawing on its way. A layer copies itself into its source, which is then marked
// dirty, as its own Flush would otherwise return at once; this repeats down to the surface without
// a source.
void OSSurfaceInterface::Flush()
{
    if (!mDirty)
        return;
    mDirty = false;
    mGraphics->Flush();
    if (!mSource)
        return;
    CopyToSource_();
    mSource->mDirty = true;
    mSource->Flush();
}

void OSSurfaceInterface::CopyToSource_()
{
    ScSaveSurfaceState const saved(mSource);
    Gdiplus::Graphics& target = *mSource->mGraphics;
    if (mMemoryDC.Get()) {
        // BitBlt knows nothing of the GDI+ clip, so that is carried over as a region. It must be
        // fetched before the DC is acquired, since the Graphics refuses calls from then on.
        Gdiplus::Region clip;
        CheckDrawingStatus(target.GetClip(&clip));
        ScOwnedGdiObject<HRGN> const region(clip.GetHRGN(&target));
        ScAcquireSurfaceHDC dc(mSource);
        int const savedDC = SaveDC(dc);
        SelectClipRgn(dc, region.Get());
        BitBlt(dc, mBounds.Left(), mBounds.Top(), mBounds.Width(), mBounds.Height(),
            mMemoryDC.Get(), 0, 0, SRCCOPY);
        RestoreDC(dc, savedDC);
    } else {
        // These settings make a plain copy, pixel for pixel, that replaces what was there instead
        // of blending with it.
        target.ResetTransform();
        target.SetInterpolationMode(Gdiplus::InterpolationModeNearestNeighbor);
        target.SetCompositingMode(Gdiplus::CompositingModeSourceCopy);
        target.SetCompositingQuality(Gdiplus::CompositingQualityHighSpeed);
        target.SetPixelOffsetMode(Gdiplus::PixelOffsetModeHighSpeed);
        // The source may be a layer itself: bounds at (120, 80) over a source at (100, 50) land at
        // (20, 30) in its bitmap.
        PointT<Long32> const at = mBounds.GetOrigin() - mSource->GetPixelOrigin();
        CheckDrawingStatus(target.DrawImage(mPicture->GetBitmap(), at.x, at.y));
    }
}

} // namespace zylui::drawbot
