#include "zylui/resources/DrawbotImageResourceCache.h"

#include "zylcore/text/Convert.h"
#include "zylui/drawbot/SupplierInterface.h"
#include "zylui/resources/ResourceManager.h"
#include "zylui/ui/CustomSettings.h"
#include "zylui/ui/CustomSettingsManager.h"
#include "zylui/ui/UI_NodeManager.h"

namespace zylui::utility {

using drawbot::ImageFileType;
using drawbot::ImageInterface;
using drawbot::SupplierInterface;
using zylcore::utility::UTF8to16;

namespace {

bool GetSetting(ui::SettingKey& key)
{
    ui::UI_NodeManager const* const manager = ui::UI_NodeManager::GetConst();
    auto const* const settings = manager ? manager->GetCustomSettingsManager() : nullptr;
    return settings && settings->GetCustomSetting<bool>(key, false);
}

std::vector<ImageInterface::Ratio> GetWantedRatios()
{
    std::vector<ImageInterface::Ratio> ratios = {ImageInterface::kNormalRes};
    if (GetSetting(ui::LOAD_3TO2X_IMAGES))
        ratios.push_back(ImageInterface::k3to2Res);
    if (GetSetting(ui::LOAD_2X_IMAGES))
        ratios.push_back(ImageInterface::kDoubleRes);
    return ratios;
}

} // namespace

DrawbotImageResourceCache::~DrawbotImageResourceCache() = default;

UTF8String DrawbotImageResourceCache::GetFileTypeString(ImageFileType type)
{
    return type == drawbot::kImageFilePNG ? "png" : type == 0 ? "jpg" : "";
}

bool DrawbotImageResourceCache::HasResourceImage(
    ResourceManager const* resources, UTF8String const& name, ImageFileType type) const
{
    return resources->HasBinary(UTF8to16(name), UTF8to16(GetFileTypeString(type)));
}

DrawbotImageResourceCache::Image DrawbotImageResourceCache::GetImage(
    ResourceManager const* resources, SupplierInterface const* supplier, UTF8String const& name,
    ImageFileType type) const
{
    std::lock_guard const lock(mMutex);
    Image image = FindImage(supplier, name, type);
    if (image)
        return image;

    UTF16String const resourceType = UTF8to16(GetFileTypeString(type));
    for (ImageInterface::Ratio const& ratio : GetWantedRatios()) {
        UTF16String const resourceName = GetAlternateResourceName(name, ratio);
        if (!resources->HasBinary(resourceName, resourceType))
            continue;
        std::vector<char> bytes;
        resources->GetBinary(resourceName, resourceType, &bytes);
        if (bytes.empty())
            continue;
        Image const loaded = supplier->NewImageFromData(
            type, reinterpret_cast<unsigned char const*>(bytes.data()), bytes.size());
        if (image)
            image->AppendVariant(ratio, loaded);
        else
            image = loaded;
    }
    if (image)
        CacheImage(supplier, name, type, image);
    return image;
}

DrawbotImageResourceCache::Image DrawbotImageResourceCache::FindImage(
    SupplierInterface const* supplier, UTF8String const& name, ImageFileType type) const
{
    std::lock_guard const lock(mMutex);
    auto const found = mImages.find(Key(typeid(*supplier), name, type));
    return found == mImages.end() ? nullptr : found->second;
}

void DrawbotImageResourceCache::CacheImage(SupplierInterface const* supplier,
    UTF8String const& name, ImageFileType type, Image image) const
{
    std::lock_guard const lock(mMutex);
    if (image)
        mImages.emplace(Key(typeid(*supplier), name, type), image);
}

bool DrawbotImageResourceCache::RemoveCachedImage(
    SupplierInterface const* supplier, UTF8String const& name, ImageFileType type) const
{
    std::lock_guard const lock(mMutex);
    return mImages.erase(Key(typeid(*supplier), name, type)) > 0;
}

UTF16String GetAlternateResourceName(UTF8String const& name, ImageInterface::Ratio const& ratio)
{
    if (ratio == 1)
        return UTF8to16(name);
    std::string suffix = "@" + std::to_string(ratio.numerator());
    if (ratio.denominator() != 1)
        suffix += "to" + std::to_string(ratio.denominator());
    return UTF8to16(name + suffix + "x");
}

} // namespace zylui::utility
