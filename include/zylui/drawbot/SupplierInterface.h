#pragma once

#include "zylcore/objects/RefCountedObject.h"
#include "zylui/Export.h"
#include "zylui/Types.h"
#include "zylui/drawbot/ColorRGBA.h"
#include "zylui/drawbot/DrawbotTypes.h"

#include <boost/intrusive_ptr.hpp>

#include <cstddef>
#include <utility>
#include <vector>

namespace zylcore::filesupport {
class File;
}

namespace zylui::utility {
class ResourceManager;
}

namespace zylui::drawbot {

class BrushInterface;
class DataDeleter;
class FontInterface;
class ImageInterface;
class LinearShaderInterface;
class PathInterface;
class PenInterface;
class RadialShaderInterface;
class SurfaceInterface;

// Makes all drawing objects of one backend. Every object starts without an owner and goes straight
// into a handle or counted pointer; a failure raises, so the answer is never null.
class ZYLUI_API SupplierInterface : public zylcore::utility::RefCountedObject {
public:
    // Draws on a device context of the system (an HDC), inside the update region (an HRGN) if
    // given.
    virtual SurfaceInterface* NewWindowSurface(
        void* deviceContext, void* updateRegion, bool flag) const = 0;

    // Draws into the source, within the bounds if given, and shows there when flushed. On the
    // source's own kind of device every pixel of the bounds must be painted; a layer that is not
    // starts transparent and replaces what it covers.
    virtual SurfaceInterface* NewReferenceSurface(
        SurfaceInterface* source, bool onDevice, RectT<Long32> const* bounds) const = 0;
    virtual SurfaceInterface* NewOffscreenSurface(int width, int height, bool flag) const = 0;

    // Draws into the caller's memory, which the deleter keeps alive. Layouts are PixelLayout
    // values.
    virtual SurfaceInterface* NewBufferSurface(int width, int height, int rowBytes, int pixelLayout,
        void* data, boost::intrusive_ptr<DataDeleter> deleter) const = 0;

    virtual PenInterface* NewPen(ColorRGBA const& color, float width) const = 0;
    virtual BrushInterface* NewSolidBrush(ColorRGBA const& color) const = 0;

    // Whether gradients should be used; they can be made all the same.
    virtual bool SupportsLinearShader() const = 0;

    // Positions ascend from exactly 0 to exactly 1.
    virtual LinearShaderInterface* NewLinearShader(PointT<float> const& start,
        PointT<float> const& end, ColorRGBA const* colors, float const* positions,
        int count) const = 0;
    virtual bool SupportsRadialShader() const = 0;
    virtual RadialShaderInterface* NewRadialShader(PointT<float> const& center,
        PointT<float> const& edgePoint, ColorRGBA const& centerColor,
        ColorRGBA const& edgeColor) const = 0;
    virtual bool SupportsFeature() const = 0;

    // The styles are "Bold", "Italic" and "Bold Italic"; any other name, or none, is the regular
    // one.
    virtual FontInterface* NewFont(
        wchar_t const* faceName, wchar_t const* styleName, float size) const = 0;

    // These decode a picture on any thread, such as those of a folder. The main thread shows them.
    virtual ImageInterface* NewImageFromFile(zylcore::filesupport::File const& file) const = 0;
    virtual ImageInterface* NewImageFromResource(
        utility::ResourceManager const* resources, UTF16String const& name) const = 0;
    virtual ImageInterface* NewImageFromData(
        ImageFileType type, unsigned char const* data, std::size_t size) const = 0;

    // Shows the caller's memory as it is when drawn.
    virtual ImageInterface* NewBufferImage(int width, int height, int rowBytes, int pixelLayout,
        void* data, boost::intrusive_ptr<DataDeleter> deleter) const = 0;

    virtual PathInterface* NewPath() const = 0;

    virtual bool PrefersToCacheAggressively() const { return false; }
    virtual bool SupportsPixelLayoutBGRA() const { return false; }
    virtual bool PrefersPixelLayoutBGRA() const { return false; }
    virtual bool SupportsPixelLayoutARGB() const { return false; }
    virtual bool PrefersPixelLayoutARGB() const { return false; }

    void SetShadersEnabled(bool enabled) { mShadersEnabled = enabled; }
    bool GetShadersEnabled() const { return mShadersEnabled; }

    LinearShaderInterface* NewLinearShader(PointT<float> const& start, PointT<float> const& end,
        ColorRGBA const& first, ColorRGBA const& second) const;

    // The first and last colour reach out to the ends that the stops leave open.
    LinearShaderInterface* NewLinearShader(PointT<float> const& start, PointT<float> const& end,
        std::vector<std::pair<float, ColorRGBA>> const& stops) const;

private:
    bool mShadersEnabled = true;
};

} // namespace zylui::drawbot
