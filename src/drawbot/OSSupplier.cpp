/*
 * Creates the GDI+ versions of surfaces, pens, brushes, fonts, images and paths behind the
 * supplier interface. The New methods return a fresh object that the caller has to take over, and
 * errors from the constructors pass through. Images from files and resources are first read into
 * memory and then go through NewImageFromData, so decoding has a single entry. Fonts share the
 * measuring context that the supplier makes once.
 */
#include "zylui/drawbot/OSSupplier.h"

#include "GdiplusText.h"

#include "zylcore/files/PlatformByteStream.h"
#include "zylui/drawbot/DrawingErrors.h"
#include "zylui/drawbot/OSBrushInterface.h"
#include "zylui/drawbot/OSFontInterface.h"
#include "zylui/drawbot/OSImageBufferInterface.h"
#include "zylui/drawbot/OSImageFileInterface.h"
#include "zylui/drawbot/OSPathInterface.h"
#include "zylui/drawbot/OSPenInterface.h"
#include "zylui/drawbot/OSSurfaceInterface.h"
#include "zylui/resources/ResourceManager.h"

#include <algorithm>
#include <limits>
#include <string_view>
#include <typeinfo>

namespace zylui::drawbot {
namespace {

// As PNG, JPEG, GIF, BMP, TIFF of both byte orders and ICO do.
bool BeginsPicture(std::vector<unsigned char> const& bytes)
{
    using namespace std::string_view_literals;
    std::string_view const start(reinterpret_cast<char const*>(bytes.data()), bytes.size());
    // The literals are views because several contain zeros: as a plain C string the last one would
    // be empty and match any file. The longest has four bytes, which is as much as
    // NewImageFromFile reads before it decides.
    auto const signatures = {
        "\x89PNG"sv, "\xFF\xD8\xFF"sv, "GIF8"sv, "BM"sv, "II*\0"sv, "MM\0*"sv, "\0\0\1\0"sv};
    return std::any_of(signatures.begin(), signatures.end(),
        [&](std::string_view each) { return start.substr(0, each.size()) == each; });
}

} // namespace

OSSupplier::OSSupplier()
    : mMeasuringContext(std::make_shared<MeasuringContext>())
{
}

OSSupplier::~OSSupplier() = default;

// The casts are unchecked: deviceContext must be an HDC, and updateRegion an HRGN or null for no
// further clipping.
SurfaceInterface* OSSupplier::NewWindowSurface(
    void* deviceContext, void* updateRegion, bool flag) const
{
    return new OSSurfaceInterface(
        this, static_cast<HDC>(deviceContext), static_cast<HRGN>(updateRegion), flag);
}

// The source has to be a surface of this implementation, as the new one reaches into its state.
SurfaceInterface* OSSupplier::NewReferenceSurface(
    SurfaceInterface* source, bool onDevice, RectT<Long32> const* bounds) const
{
    return new OSSurfaceInterface(
        this, CheckedDowncast<OSSurfaceInterface>(source), onDevice, bounds);
}

SurfaceInterface* OSSupplier::NewOffscreenSurface(int width, int height, bool flag) const
{
    return new OSSurfaceInterface(this, width, height, flag);
}

SurfaceInterface* OSSupplier::NewBufferSurface(int width, int height, int rowBytes, int pixelLayout,
    void* data, boost::intrusive_ptr<DataDeleter> deleter) const
{
    return new OSSurfaceInterface(
        this, width, height, rowBytes, pixelLayout, data, std::move(deleter));
}

PenInterface* OSSupplier::NewPen(ColorRGBA const& color, float width) const
{
    return new OSPenInterface(color, width);
}

BrushInterface* OSSupplier::NewSolidBrush(ColorRGBA const& color) const
{
    return new OSSolidBrushInterface(color);
}

LinearShaderInterface* OSSupplier::NewLinearShader(PointT<float> const& start,
    PointT<float> const& end, ColorRGBA const* colors, float const* positions, int count) const
{
    return new OSLinearGradientBrushInterface(start, end, colors, positions, count);
}

RadialShaderInterface* OSSupplier::NewRadialShader(PointT<float> const& center,
    PointT<float> const& edgePoint, ColorRGBA const& centerColor, ColorRGBA const& edgeColor) const
{
    return new OSRadialGradientBrushInterface(center, edgePoint, centerColor, edgeColor);
}

FontInterface* OSSupplier::NewFont(
    wchar_t const* faceName, wchar_t const* styleName, float size) const
{
    return new OSFontInterface(this, faceName, styleName, size);
}

// Reads the start, decides whether to go on, and then reads the rest behind it. A file of 10 bytes
// is read as 4 and 6, one of 2 bytes as 2 and 0. An empty file skips the signature test and is
// left to NewImageFromData.
ImageInterface* OSSupplier::NewImageFromFile(zylcore::filesupport::File const& file) const
{
    zylcore::filesupport::IPlatformByteStream stream(file);
    auto const length = stream.Length();
    std::vector<unsigned char> bytes(std::min<std::size_t>(length, 4));
    stream.ReadBlock(bytes.data(), bytes.size());
    bool const isTooLong = length > std::numeric_limits<ULong32>::max();
    // A derived supplier may decode formats that are not in the signature list, so only the plain
    // class rejects them here.
    bool const mayKnowOthers = typeid(*this) != typeid(OSSupplier);
    if (isTooLong || (!bytes.empty() && !mayKnowOthers && !BeginsPicture(bytes)))
        ThrowDrawingError(kUnableToReadImageFile); // before a whole film is in memory
    auto const read = bytes.size();
    // Resizing keeps the bytes already read, and the stream stands right behind them.
    bytes.resize(length);
    stream.ReadBlock(bytes.data() + read, length - read);
    return NewImageFromData(kImageFilePNG, bytes.data(), bytes.size());
}

ImageInterface* OSSupplier::NewImageFromResource(
    utility::ResourceManager const* resources, UTF16String const& name) const
{
    // These bytes live only until NewImageFromData returns, so the image can't count on them
    // afterwards.
    std::vector<char> bytes;
    resources->GetBinary(name, L"png", &bytes);
    return NewImageFromData(
        kImageFilePNG, reinterpret_cast<unsigned char const*>(bytes.data()), bytes.size());
}

ImageInterface* OSSupplier::NewImageFromData(
    ImageFileType type, unsigned char const* data, std::size_t size) const
{
    return new OSImageFileInterface(type, data, size);
}

ImageInterface* OSSupplier::NewBufferImage(int width, int height, int rowBytes, int pixelLayout,
    void* data, boost::intrusive_ptr<DataDeleter> deleter) const
{
    return new OSImageBufferInterface(
        width, height, rowBytes, pixelLayout, data, std::move(deleter));
}

PathInterface* OSSupplier::NewPath() const
{
    return new OSPathInterface;
}

SupplierInterface* NewOSSupplier()
{
    return new OSSupplier;
}

} // namespace zylui::drawbot
