#include "zylui/resources/DrawbotImageResourceCache.h"

#include "drawbot/Surroundings.h"
#include "zylcore/errors/Error.h"
#include "zylcore/text/Convert.h"
#include "zylui/drawbot/SupplierInterface.h"
#include "zylui/drawbot/SurfaceInterface.h"
#include "zylui/resources/ResourceManager.h"

#include <algorithm>
#include <array>

namespace zylui::utility {

using drawbot::ImageFileType;
using drawbot::ImageInterface;
using drawbot::SupplierInterface;
using zylcore::utility::UTF8to16;
using Image = DrawbotImageResourceCache::Image_;

namespace {

std::vector<ImageInterface::Ratio_> GetWantedRatios()
{
    std::vector<ImageInterface::Ratio_> ratios = {ImageInterface::kNormalRes};
    if (drawbot::Surroundings::Get().Loads3To2Images())
        ratios.push_back(ImageInterface::k3to2Res);
    if (drawbot::Surroundings::Get().Loads2xImages())
        ratios.push_back(ImageInterface::kDoubleRes);
    return ratios;
}

SupplierInterface const& GetSupplier(SupplierInterface const* supplier)
{
    return *drawbot::GivenOrOwn(supplier);
}

// Null when the bytes are no picture.
Image Decode(
    SupplierInterface const* supplier, ImageFileType type, void const* data, std::size_t size)
{
    if (!data || size == 0)
        return nullptr;
    try {
        return GetSupplier(supplier).NewImageFromData(
            type, static_cast<unsigned char const*>(data), size);
    } catch (zylcore::config::Error const&) {
        return nullptr;
    }
}

Image Load(ResourceManager const* resources, SupplierInterface const* supplier,
    UTF8String const& name, ImageFileType type, ImageInterface::Ratio_ const& ratio)
{
    UTF16String const resourceName = GetAlternateResourceName(name, ratio);
    UTF16String const resourceType = UTF8to16(DrawbotImageResourceCache::GetFileTypeString(type));
    if (!resources->HasBinary(resourceName, resourceType))
        return nullptr;
    std::vector<char> bytes;
    resources->GetBinary(resourceName, resourceType, &bytes);
    return Decode(supplier, type, bytes.data(), bytes.size());
}

} // namespace

DrawbotImageResourceCache::~DrawbotImageResourceCache() = default;

UTF8String DrawbotImageResourceCache::GetFileTypeString(ImageFileType type)
{
    return type == drawbot::kImageFilePNG ? "png" : type == drawbot::kImageFileJPEG ? "jpg" : "";
}

bool DrawbotImageResourceCache::HasResourceImage(
    ResourceManager const* resources, UTF8String const& name, ImageFileType type) const
{
    return resources->HasBinary(UTF8to16(name), UTF8to16(GetFileTypeString(type)));
}

Image DrawbotImageResourceCache::GetImage(ResourceManager const* resources,
    SupplierInterface const* supplier, UTF8String const& name, ImageFileType type) const
{
    std::lock_guard const lock(mMutex);
    Image_ image = FindImage(supplier, name, type);
    if (image)
        return image;

    for (ImageInterface::Ratio_ const& ratio : GetWantedRatios()) {
        Image_ const loaded = Load(resources, supplier, name, type, ratio);
        if (!loaded)
            continue;
        if (image)
            image->AppendVariant(ratio, loaded);
        else
            image = loaded;
    }
    CacheImage(supplier, name, type, image);
    return image;
}

Image DrawbotImageResourceCache::GetImage(ResourceManager const* resources,
    SupplierInterface const* supplier, UTF8String const& name, ImageFileType type,
    drawbot::SurfaceInterface* surface) const
{
    PointT<float> const scale =
        surface ? surface->GetTransformToScreenScale() : PointT<float>(1, 1);
    auto const wanted = GetImageScaleRatioFromScreenScale(std::max(scale.x, scale.y));

    std::lock_guard const lock(mMutex);
    Image_ const cached = FindImage(supplier, name, type);
    Image_ const nearest = cached ? cached->AcquireVariant(wanted, true) : nullptr;
    ImageInterface::Ratio_ const held = nearest ? nearest->GetScaleRatio() : 0;
    if (held == wanted)
        return nearest;

    // From the wanted ratio towards the one that is there
    std::array<ImageInterface::Ratio_, 3> ratios = {
        ImageInterface::kDoubleRes, ImageInterface::k3to2Res, ImageInterface::kNormalRes};
    if (held > wanted)
        std::reverse(ratios.begin(), ratios.end());
    auto const first = std::find(ratios.begin(), ratios.end(), wanted);
    auto const last = std::find(first, ratios.end(), held);
    for (auto ratio = first; ratio != last; ++ratio) {
        if (Image_ const loaded = Load(resources, supplier, name, type, *ratio)) {
            CacheVersion_(supplier, name, type, *ratio, loaded);
            return loaded;
        }
    }
    return nearest;
}

Image DrawbotImageResourceCache::GetImage(void const* data, std::size_t size,
    SupplierInterface const* supplier, UTF8String const& name, ImageFileType type,
    ImageInterface::Ratio_ const& ratio) const
{
    std::lock_guard const lock(mMutex);
    Image_ const cached = FindImage(supplier, name, type);
    Image_ const nearest = cached ? cached->AcquireVariant(ratio, true) : nullptr;
    if (nearest && nearest->GetScaleRatio() == ratio)
        return nearest;
    Image_ const decoded = Decode(supplier, type, data, size);
    if (!decoded)
        return nearest;
    CacheVersion_(supplier, name, type, ratio, decoded);
    return decoded;
}

void DrawbotImageResourceCache::CacheVersion_(SupplierInterface const* supplier,
    UTF8String const& name, ImageFileType type, ImageInterface::Ratio_ const& ratio,
    Image_ const& image) const
{
    if (Image_ const cached = FindImage(supplier, name, type)) {
        cached->AppendVariant(ratio, image);
    } else {
        image->SetScaleRatio(ratio);
        CacheImage(supplier, name, type, image);
    }
}

Image DrawbotImageResourceCache::FindImage(
    SupplierInterface const* supplier, UTF8String const& name, ImageFileType type) const
{
    std::lock_guard const lock(mMutex);
    // Without a copy of the name
    using KeyView = std::tuple<std::type_index, UTF8String const&, ImageFileType>;
    auto const found = mImages.find(KeyView(typeid(GetSupplier(supplier)), name, type));
    return found == mImages.end() ? nullptr : found->second;
}

void DrawbotImageResourceCache::CacheImage(SupplierInterface const* supplier,
    UTF8String const& name, ImageFileType type, Image_ image) const
{
    std::lock_guard const lock(mMutex);
    if (image)
        mImages.emplace(Key_(typeid(GetSupplier(supplier)), name, type), image);
}

bool DrawbotImageResourceCache::RemoveCachedImage(
    SupplierInterface const* supplier, UTF8String const& name, ImageFileType type) const
{
    std::lock_guard const lock(mMutex);
    return mImages.erase(Key_(typeid(GetSupplier(supplier)), name, type)) > 0;
}

Image DrawbotImageResourceCache::FindPainted(UTF8String const& look) const
{
    std::lock_guard const lock(mMutex);
    auto const latest = mLatestPainted.find(look);
    if (latest != mLatestPainted.end())
        return latest->second;
    auto const older = mOlderPainted.find(look);
    if (older == mOlderPainted.end())
        return nullptr;
    auto const image = older->second;
    KeepPainted(look, image);
    return image;
}

void DrawbotImageResourceCache::KeepPainted(UTF8String const& look, Image_ image) const
{
    constexpr std::size_t kMostBytes = 4 << 20; // of each half
    constexpr std::size_t kBytesBesidesPixels = 2048;

    std::lock_guard const lock(mMutex);
    if (mLatestPaintedBytes > kMostBytes) {
        mOlderPainted = std::exchange(mLatestPainted, {});
        mLatestPaintedBytes = 0;
    }
    mLatestPaintedBytes +=
        kBytesBesidesPixels + std::size_t{4} * image->GetWidth() * image->GetHeight();
    mLatestPainted.insert_or_assign(look, std::move(image));
}

UTF16String GetAlternateResourceName(UTF8String const& name, ImageInterface::Ratio_ const& ratio)
{
    if (ratio == 1)
        return UTF8to16(name);
    std::string suffix = "@" + std::to_string(ratio.numerator());
    if (ratio.denominator() != 1)
        suffix += "to" + std::to_string(ratio.denominator());
    return UTF8to16(name + suffix + "x");
}

} // namespace zylui::utility
