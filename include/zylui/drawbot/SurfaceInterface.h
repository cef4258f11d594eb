#pragma once

#include "zylcore/objects/RefCountedObject.h"
#include "zylui/Export.h"
#include "zylui/Types.h"
#include "zylui/drawbot/ColorRGBA.h"
#include "zylui/drawbot/DrawbotTypes.h"

#include <boost/intrusive_ptr.hpp>

#include <optional>
#include <vector>

namespace zylui::drawbot {

class BrushInterface;
class CacheInterface;
class FontInterface;
class ImageInterface;
class PathInterface;
class PenInterface;
class ShaderInterface;
class SupplierInterface;

// What is drawn on. Coordinates are in the user space that Transform lays over the surface; rects
// and points of whole numbers are device pixels unless a comment says otherwise.
class ZYLUI_API SurfaceInterface : public zylcore::utility::RefCountedObject {
public:
    explicit SurfaceInterface(SupplierInterface const* supplier)
        : mSupplier(supplier)
    {
    }

    // The state is transform, clip and policies. ScSaveSurfaceState pairs the two calls.
    virtual void PushStateStack() = 0;
    virtual void PopStateStack() = 0;

    // A cache to draw on instead of this surface; null when the rect is empty.
    virtual boost::intrusive_ptr<CacheInterface> PushCacheStack(
        RectT<float> const& rect, CachePreference preference);
    virtual void PopCacheStack(
        boost::intrusive_ptr<CacheInterface> cache, CachePreference preference);

    virtual void PaintRect(ColorRGBA const& color, RectT<float> const& rect) = 0;
    virtual void FillPath(
        BrushInterface const& brush, PathInterface const& path, FillType type) = 0;
    virtual void StrokePath(PenInterface const& pen, PathInterface const& path) = 0;
    virtual void ShadePath(
        ShaderInterface const& shader, PathInterface const& path, FillType type) = 0;

    virtual SupplierInterface const* GetSupplier() const { return mSupplier; }
    virtual SupplierInterface const* GetOutputSupplier() const { return GetSupplier(); }

    // The surface that this one's drawing ends up on.
    virtual SurfaceInterface const* GetOutputSurface() const { return this; }
    virtual SurfaceInterface* GetNonConstOutputSurface() { return this; }
    virtual void GetOutputTransform(MatrixT<float>* out) const { out->SetIdentity(); }
    virtual void GetTransformToScreen(MatrixT<float>* out) const { GetTransform(out); }
    virtual PointT<float> GetTransformToScreenScale() const;
    virtual void GetOutputClipRects(std::vector<RectT<Long32>>* out) const = 0;

    // Clipping only ever narrows; PopStateStack widens again. The bounds span all that changed,
    // here and there. A node that paints thousands of parts asks IsWithinClipBounds() for each.
    virtual void Clip(PathInterface const& path, FillType type) = 0;
    virtual RectT<Long32> GetClipBounds() const = 0; // in user space

    // The rect without the columns and rows at its edges that the clip hides.
    virtual RectT<Long32> GetMinimumClipBounds(RectT<Long32> const& rect) const;
    virtual RectT<Long32> GetMinimumHorizontalClipBounds(RectT<Long32> const& rect) const;
    virtual RectT<Long32> GetMinimumVerticalClipBounds(RectT<Long32> const& rect) const;
    virtual bool IsWithinClipBounds(RectT<Long32> const& rect) const; // in user space

    // The matrix acts before the transform that is there already.
    virtual void Transform(MatrixT<float> const& matrix) = 0;
    virtual void GetTransform(MatrixT<float>* out) const = 0;

    // The point lies on the baseline. A width of 0 cuts the text to nothing when truncating.
    virtual void DrawString(BrushInterface const& brush, FontInterface const& font,
        wchar_t const* text, PointT<float> const& point, TextAlignment alignment,
        TextTruncation truncation, float width);
    virtual void DrawMultiLineString(BrushInterface const& brush, FontInterface const& font,
        wchar_t const* text, RectT<float> const& rect, TextAlignment alignment);

    // Underlines the characters from the first to the last index, both included. A width of 0
    // leaves the text whole.
    virtual void DrawStringWithUnderline(BrushInterface const& brush, FontInterface const& font,
        PenInterface const& pen, wchar_t const* text, PointT<float> const& point,
        TextAlignment alignment, TextTruncation truncation, float width, Long32 underlineStart,
        Long32 underlineEnd);

    // A count of -1 stands for the text up to its terminating zero.
    virtual float MeasureStringWidth(
        FontInterface const& font, wchar_t const* text, Long32 count) const = 0;
    virtual float MeasureMultiLineStringHeight(
        FontInterface const& font, wchar_t const* text, float width, Long32 count) const = 0;
    virtual float MeasureMaximumMultiLineStringWidth(
        FontInterface const& font, UTF16String const& text) const;

    // Stretches the source, or the whole image, over the destination, in the version that suits the
    // screen's scale. Both are in units. Photos look smooth after
    // SetInterpolationPolicy(kInterpolationHigh); icons are sharp without.
    virtual void DrawImage(SupplierInterface const& supplier, ImageInterface const& image,
        RectT<float> const& destination, RectT<float> const* source, float opacity);
    virtual void DrawCache(CacheInterface const& cache);

    // The picture that an offscreen surface draws on; later drawing shows in it.
    virtual boost::intrusive_ptr<ImageInterface> GetSurfaceImage() = 0;

    virtual void SetInterpolationPolicy(InterpolationPolicy policy) = 0;
    virtual InterpolationPolicy GetInterpolationPolicy() const = 0;
    virtual void SetAntiAliasPolicy(AntiAliasPolicy policy) = 0;
    virtual AntiAliasPolicy GetAntiAliasPolicy() const = 0;
    virtual void SetTextDisplayPolicy(TextDisplayPolicy policy) = 0;
    virtual TextDisplayPolicy GetTextDisplayPolicy() const = 0;

    // Makes everything drawn so far visible in the output surface.
    virtual void Flush() = 0;

    // Draws one pixel of the image for each unit.
    virtual void DrawImageImpl(
        ImageInterface const& image, PointT<float> const& point, float opacity) = 0;

    // Draws the version of the image that suits the screen's scale, at its logical size and snapped
    // to whole device pixels.
    void DrawImage(ImageInterface const& image, PointT<float> const& point, float opacity);

protected:
    virtual void DrawStringImpl(BrushInterface const& brush, FontInterface const& font,
        wchar_t const* text, PointT<float> const& point, TextAlignment alignment) = 0;
    virtual void DrawMultiLineStringImpl(BrushInterface const& brush, FontInterface const& font,
        wchar_t const* text, RectT<float> const& rect, TextAlignment alignment) = 0;

    struct ImagePart_ {
        ImageInterface const& version;
        RectT<float> pixels; // in it
    };
    std::optional<ImagePart_> FindPart_(ImageInterface const& image,
        RectT<float> const& destination,
        RectT<float> const* source) const; // none when nothing is to be seen

private:
    SupplierInterface const* mSupplier;
};

// While not 0, each paint of a window first shows the area to be painted in green for that long.
ZYLUI_API void SetRedrawDebugFlashDelay(ULong32 milliseconds);
ZYLUI_API ULong32 GetRedrawDebugFlashDelay();

} // namespace zylui::drawbot
