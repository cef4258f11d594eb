#pragma once

#include "zylui/drawbot/CacheInterface.h"
#include "zylui/drawbot/ImageInterface.h"
#include "zylui/drawbot/ScSaveSurfaceState.h"
#include "zylui/drawbot/SurfaceInterface.h"

namespace zylui::drawbot {

// Hands everything on to another surface, whose state it saves for as long as it lives. Hosts
// derive from it to change single operations.
class ZYLUI_API BasicSurfaceReferenceInterface : public SurfaceInterface {
public:
    BasicSurfaceReferenceInterface(SupplierInterface const* supplier, SurfaceInterface* target,
        bool flag, RectT<Long32> const* rect);

    void ClipToReferenceSurface(SupplierInterface const* supplier);

    // SurfaceInterface
    void PushStateStack() override { mTarget->PushStateStack(); }
    void PopStateStack() override { mTarget->PopStateStack(); }
    boost::intrusive_ptr<CacheInterface> PushCacheStack(
        RectT<float> const& rect, CachePreference preference) override
    {
        return mTarget->PushCacheStack(rect, preference);
    }
    void PopCacheStack(
        boost::intrusive_ptr<CacheInterface> cache, CachePreference preference) override
    {
        mTarget->PopCacheStack(cache, preference);
    }
    void PaintRect(ColorRGBA const& color, RectT<float> const& rect) override
    {
        mTarget->PaintRect(color, rect);
    }
    void FillPath(BrushInterface const& brush, PathInterface const& path, FillType type) override
    {
        mTarget->FillPath(brush, path, type);
    }
    void StrokePath(PenInterface const& pen, PathInterface const& path) override
    {
        mTarget->StrokePath(pen, path);
    }
    void ShadePath(ShaderInterface const& shader, PathInterface const& path, FillType type) override
    {
        mTarget->ShadePath(shader, path, type);
    }
    SurfaceInterface const* GetOutputSurface() const override { return mTarget; }
    SurfaceInterface* GetNonConstOutputSurface() override { return mTarget; }
    void GetOutputTransform(MatrixT<float>* out) const override
    {
        mTarget->GetOutputTransform(out);
    }
    PointT<float> GetTransformToScreenScale() const override
    {
        return mTarget->GetTransformToScreenScale();
    }
    void GetOutputClipRects(std::vector<RectT<Long32>>* out) const override
    {
        mTarget->GetOutputClipRects(out);
    }
    void Clip(PathInterface const& path, FillType type) override { mTarget->Clip(path, type); }
    RectT<Long32> GetClipBounds() const override { return mTarget->GetClipBounds(); }
    RectT<Long32> GetMinimumClipBounds(RectT<Long32> const& rect) const override
    {
        return mTarget->GetMinimumClipBounds(rect);
    }
    RectT<Long32> GetMinimumHorizontalClipBounds(RectT<Long32> const& rect) const override
    {
        return mTarget->GetMinimumHorizontalClipBounds(rect);
    }
    RectT<Long32> GetMinimumVerticalClipBounds(RectT<Long32> const& rect) const override
    {
        return mTarget->GetMinimumVerticalClipBounds(rect);
    }
    bool IsWithinClipBounds(RectT<Long32> const& rect) const override
    {
        return mTarget->IsWithinClipBounds(rect);
    }
    void Transform(MatrixT<float> const& matrix) override { mTarget->Transform(matrix); }
    void GetTransform(MatrixT<float>* out) const override { mTarget->GetTransform(out); }
    void DrawString(BrushInterface const& brush, FontInterface const& font, wchar_t const* text,
        PointT<float> const& point, TextAlignment alignment, TextTruncation truncation,
        float width) override
    {
        mTarget->DrawString(brush, font, text, point, alignment, truncation, width);
    }
    void DrawMultiLineString(BrushInterface const& brush, FontInterface const& font,
        wchar_t const* text, RectT<float> const& rect, TextAlignment alignment) override
    {
        mTarget->DrawMultiLineString(brush, font, text, rect, alignment);
    }
    void DrawStringWithUnderline(BrushInterface const& brush, FontInterface const& font,
        PenInterface const& pen, wchar_t const* text, PointT<float> const& point,
        TextAlignment alignment, TextTruncation truncation, float width, Long32 underlineStart,
        Long32 underlineEnd) override
    {
        mTarget->DrawStringWithUnderline(brush, font, pen, text, point, alignment, truncation,
            width, underlineStart, underlineEnd);
    }
    float MeasureStringWidth(
        FontInterface const& font, wchar_t const* text, Long32 count) const override
    {
        return mTarget->MeasureStringWidth(font, text, count);
    }
    float MeasureMultiLineStringHeight(
        FontInterface const& font, wchar_t const* text, float width, Long32 count) const override
    {
        return mTarget->MeasureMultiLineStringHeight(font, text, width, count);
    }
    float MeasureMaximumMultiLineStringWidth(
        FontInterface const& font, UTF16String const& text) const override
    {
        return mTarget->MeasureMaximumMultiLineStringWidth(font, text);
    }
    using SurfaceInterface::DrawImage;
    void DrawImage(SupplierInterface const& supplier, ImageInterface const& image,
        RectT<float> const& destination, RectT<float> const* source, float opacity) override
    {
        mTarget->DrawImage(supplier, image, destination, source, opacity);
    }
    void DrawCache(CacheInterface const& cache) override { mTarget->DrawCache(cache); }
    boost::intrusive_ptr<ImageInterface> GetSurfaceImage() override
    {
        return mTarget->GetSurfaceImage();
    }
    void SetInterpolationPolicy(InterpolationPolicy policy) override
    {
        mTarget->SetInterpolationPolicy(policy);
    }
    InterpolationPolicy GetInterpolationPolicy() const override
    {
        return mTarget->GetInterpolationPolicy();
    }
    void SetAntiAliasPolicy(AntiAliasPolicy policy) override
    {
        mTarget->SetAntiAliasPolicy(policy);
    }
    AntiAliasPolicy GetAntiAliasPolicy() const override { return mTarget->GetAntiAliasPolicy(); }
    void SetTextDisplayPolicy(TextDisplayPolicy policy) override
    {
        mTarget->SetTextDisplayPolicy(policy);
    }
    TextDisplayPolicy GetTextDisplayPolicy() const override
    {
        return mTarget->GetTextDisplayPolicy();
    }
    void Flush() override { mTarget->Flush(); }
    void DrawImageImpl(
        ImageInterface const& image, PointT<float> const& point, float opacity) override
    {
        mTarget->DrawImageImpl(image, point, opacity);
    }

protected:
    // Text reaches the target through the calls above, so there is nothing left to draw.
    void DrawStringImpl(BrushInterface const&, FontInterface const&, wchar_t const*,
        PointT<float> const&, TextAlignment) override
    {
    }
    void DrawMultiLineStringImpl(BrushInterface const&, FontInterface const&, wchar_t const*,
        RectT<float> const&, TextAlignment) override
    {
    }

private:
    SurfaceInterface* mTarget;
    ScSaveSurfaceState mSaved;
    RectT<Long32> mRect;
};

} // namespace zylui::drawbot
