#pragma once

#include "zylui/drawbot/DataDeleter.h"
#include "zylui/drawbot/GdiOwners.h"
#include "zylui/drawbot/OSImageInterface.h"
#include "zylui/drawbot/ScSaveSurfaceState.h"
#include "zylui/drawbot/SurfaceInterface.h"
#include "zylui/platform/platform.h"

#include <memory>
#include <optional>
#include <string_view>
#include <typeinfo>
#include <utility>
#include <vector>

namespace zylui::drawbot {

class BitmapCacheInterface;
struct SharedFont;

// Draws with GDI+: on a window, on a picture of its own, in the caller's memory, or as a layer that
// shows in its source when flushed. A layer takes the source's coordinates.
class ZYLUI_API OSSurfaceInterface : public SurfaceInterface {
public:
    OSSurfaceInterface(SupplierInterface const* supplier, HDC dc, HRGN updateRegion, bool flag);
    OSSurfaceInterface(SupplierInterface const* supplier, OSSurfaceInterface* source, bool onDevice,
        RectT<Long32> const* bounds);
    OSSurfaceInterface(SupplierInterface const* supplier, int width, int height, bool flag);
    OSSurfaceInterface(SupplierInterface const* supplier, int width, int height, int rowBytes,
        int pixelLayout, void* data, boost::intrusive_ptr<DataDeleter> keeper);
    ~OSSurfaceInterface() override;
    OSSurfaceInterface(OSSurfaceInterface const&) = delete;
    OSSurfaceInterface& operator=(OSSurfaceInterface const&) = delete;

    // The source of a layer
    virtual SurfaceInterface* GetOutputOSSurface() { return mSource ? mSource : this; }

    // Whether texts of one line have all the room that their letters may need; see OSFontInterface.
    virtual void SetExactTextWidths(bool exact) { mStates.back().exactTextWidths = exact; }
    virtual bool GetExactTextWidths() const { return mStates.back().exactTextWidths; }

    Gdiplus::Graphics* GetOutputGraphics() const { return mGraphics; }
    PointT<Long32> GetReferenceOffset() const { return mBounds.GetOrigin(); }
    PointT<Long32> GetPixelOrigin() const; // of the pixels drawn on, in device coordinates

    // Where places far apart have changed, a window is painted in pieces with gaps between them.
    // What is drawn in one place need not go through those elsewhere: leaves only the pieces that
    // meet the rect, in device pixels, until the state is popped.
    bool HasGaps() const { return mPieces.size() > mStates.back().pieces + 1; }
    bool MeetsPiece(RectT<Long32> const& rect) const;
    void KeepPiecesAt(RectT<Long32> const& rect);

    // Shows a part of a picture that is valid here. False on a surface that is turned or derived.
    bool DrawPart(BitmapCacheInterface const& cache, RectT<float> const& part);

    // Leads from the source's pixels to those of a layer, and back.
    void ApplyReferenceTransform(bool apply) const;

    // SurfaceInterface
    void PushStateStack() override;
    void PopStateStack() override;
    void PaintRect(ColorRGBA const& color, RectT<float> const& rect) override;
    void FillPath(BrushInterface const& brush, PathInterface const& path, FillType type) override;
    void StrokePath(PenInterface const& pen, PathInterface const& path) override;
    void ShadePath(
        ShaderInterface const& shader, PathInterface const& path, FillType type) override;
    SurfaceInterface const* GetOutputSurface() const override { return mSource ? mSource : this; }
    void GetOutputClipRects(std::vector<RectT<Long32>>* out) const override;
    void Clip(PathInterface const& path, FillType type) override;
    RectT<Long32> GetClipBounds() const override;
    bool IsWithinClipBounds(RectT<Long32> const& rect) const override;
    void Transform(MatrixT<float> const& matrix) override;
    void GetTransform(MatrixT<float>* out) const override;
    float MeasureStringWidth(
        FontInterface const& font, wchar_t const* text, Long32 count) const override;
    float MeasureMultiLineStringHeight(
        FontInterface const& font, wchar_t const* text, float width, Long32 count) const override;
    using SurfaceInterface::DrawImage;
    void DrawImage(SupplierInterface const& supplier, ImageInterface const& image,
        RectT<float> const& destination, RectT<float> const* source, float opacity) override;
    boost::intrusive_ptr<ImageInterface> GetSurfaceImage() override;
    void SetInterpolationPolicy(InterpolationPolicy policy) override;
    InterpolationPolicy GetInterpolationPolicy() const override
    {
        return mStates.back().interpolation;
    }
    void SetAntiAliasPolicy(AntiAliasPolicy policy) override;
    AntiAliasPolicy GetAntiAliasPolicy() const override { return mStates.back().antiAlias; }
    void SetTextDisplayPolicy(TextDisplayPolicy policy) override;
    TextDisplayPolicy GetTextDisplayPolicy() const override { return mStates.back().textDisplay; }
    void Flush() override;
    void DrawImageImpl(
        ImageInterface const& image, PointT<float> const& point, float opacity) override;

protected:
    void DrawStringImpl(BrushInterface const& brush, FontInterface const& font, wchar_t const* text,
        PointT<float> const& point, TextAlignment alignment) override;
    void DrawMultiLineStringImpl(BrushInterface const& brush, FontInterface const& font,
        wchar_t const* text, RectT<float> const& rect, TextAlignment alignment) override;

private:
    // What PushStateStack saves; transform, clip and modes are kept by GDI+ under the token.
    struct State_ {
        Gdiplus::GraphicsState token = 0;
        AntiAliasPolicy antiAlias = kAntiAliasNone;
        InterpolationPolicy interpolation = kInterpolationNearest;
        TextDisplayPolicy textDisplay = kTextAsSystem;
        bool exactTextWidths = true;
        std::size_t pieces = 0; // its own begin there in mPieces
    };

    // From the top or the left. There may be thousands, of which a node looks only at those beside
    // it.
    struct Piece_ {
        RectT<Long32> area;
        Long32 furthest; // end of this one and those before it
    };
    using Pieces_ = std::vector<Piece_>;
    std::pair<Pieces_::const_iterator, Pieces_::const_iterator> FindPiecesBeside_(
        RectT<Long32> const& rect) const;
    void AddPiece_(RectT<Long32> const& area);

    void MakePicture_();
    void MakeDeviceBitmap_();
    template <class Target> void MakeGraphics_(Target target);
    void ApplyPolicies_();
    void ApplyTextHint_();
    void CopyToSource_();
    void DrawPixels_(ImageInterface const& image, RectT<float> const& destination,
        RectT<float> const& source, float opacity);

    bool UsesClearType_() const;
    bool IsDerived_() const { return typeid(*this) != typeid(OSSurfaceInterface); }
    void DrawLayout_(BrushInterface const& brush, SharedFont const& font, std::wstring_view text,
        PointT<float> const& origin, Gdiplus::RectF const& layout,
        Gdiplus::StringFormat const* format);

    // Released from the last to the first: the graphics before what it draws on, and that before
    // the source gets its state back.
    std::optional<ScSaveSurfaceState> mSourceState;
    OSSurfaceInterface* mSource = nullptr; // of a layer that has pixels of its own
    ScOwnedHDC mMemoryDC;
    ScOwnedGdiObject<HBITMAP> mDeviceBitmap;
    HGDIOBJ mPreviousBitmap = nullptr; // was selected into the memory DC before
    boost::intrusive_ptr<OSImageInterface> mPicture;
    std::unique_ptr<Gdiplus::Graphics> mOwnGraphics;
    Gdiplus::Graphics* mGraphics = nullptr;

    RectT<Long32> mBounds; // in device pixels of the window or picture that all layers lie over
    std::vector<State_> mStates{State_()};
    Pieces_ mPieces; // those of the present state at the end; none for a picture
    bool mPiecesGoDown = true; // else to the right
    bool mDirty = false;

    // Painting asks for these so often that new ones each time would cost more than their use.
    Gdiplus::SolidBrush mRectBrush{Gdiplus::ARGB{0}};
    mutable Gdiplus::Matrix mMatrix;
};

} // namespace zylui::drawbot
