/*
 * Declares the factory through which callers get GDI+ surfaces, pens, brushes, shaders, fonts,
 * images and paths while knowing only the abstract interfaces. Each New method hands back a bare
 * pointer that the caller has to take over, as PathP and PenP do with SetImpl. The supplier's own
 * state is a measuring context, which it shares with its fonts.
 */
#pragma once

#include "zylui/drawbot/SupplierInterface.h"

#include <memory>

namespace zylui::drawbot {

class MeasuringContext;

// Makes drawing objects over GDI+, which the host has started with StartupShutdownGdiPlus. Surfaces
// point back to their supplier and must not outlive it.
class ZYLUI_API OSSupplier : public SupplierInterface {
public:
    OSSupplier();
    ~OSSupplier() override;
    OSSupplier(OSSupplier const&) = delete;
    OSSupplier& operator=(OSSupplier const&) = delete;

    // SupplierInterface
    SurfaceInterface* NewWindowSurface(
        void* deviceContext, void* updateRegion, bool flag) const override;
    SurfaceInterface* NewReferenceSurface(
        SurfaceInterface* source, bool onDevice, RectT<Long32> const* bounds) const override;
    SurfaceInterface* NewOffscreenSurface(int width, int height, bool flag) const override;
    SurfaceInterface* NewBufferSurface(int width, int height, int rowBytes, int pixelLayout,
        void* data, boost::intrusive_ptr<DataDeleter> deleter) const override;
    PenInterface* NewPen(ColorRGBA const& color, float width) const override;
    BrushInterface* NewSolidBrush(ColorRGBA const& color) const override;
    // Both shader queries read the same switch, so linear and radial gradients are reported as
    // supported or unsupported together.
    bool SupportsLinearShader() const override { return GetShadersEnabled(); }
    using SupplierInterface::NewLinearShader;
    // An override hides the base's overloads of the same name; the using-declaration above keeps
    // those for two colours and for a list of stops callable on this class.
    LinearShaderInterface* NewLinearShader(PointT<float> const& start, PointT<float> const& end,
        ColorRGBA const* colors, float const* positions, int count) const override;
    bool SupportsRadialShader() const override { return GetShadersEnabled(); }
    RadialShaderInterface* NewRadialShader(PointT<float> const& center,
        PointT<float> const& edgePoint, ColorRGBA const& centerColor,
        ColorRGBA const& edgeColor) const override;
    bool SupportsFeature() const override { return true; }
    FontInterface* NewFont(
        wchar_t const* faceName, wchar_t const* styleName, float size) const override;
    ImageInterface* NewImageFromFile(zylcore::filesupport::File const& file) const override;
    ImageInterface* NewImageFromResource(
        utility::ResourceManager const* resources, UTF16String const& name) const override;
    ImageInterface* NewImageFromData(
        ImageFileType type, unsigned char const* data, std::size_t size) const override;
    ImageInterface* NewBufferImage(int width, int height, int rowBytes, int pixelLayout, void* data,
        boost::intrusive_ptr<DataDeleter> deleter) const override;
    PathInterface* NewPath() const override;
    bool SupportsPixelLayoutBGRA() const override { return true; }
    bool PrefersPixelLayoutBGRA() const override { return true; }

private:
    // Gives fonts, which are constructed with a pointer to their supplier, access to the private
    // measuring context.
    friend class OSFontInterface;

    // Held by shared_ptr because fonts hold one too: a font that outlives the supplier can still
    // measure.
    std::shared_ptr<MeasuringContext> mMeasuringContext; // what its fonts measure on
};

// A supplier without an owner yet.
ZYLUI_API SupplierInterface* NewOSSupplier();

} // namespace zylui::drawbot
