#pragma once

#include "zylcore/Types.h"
#include "zylui/drawbot/DrawbotTypes.h"
#include "zylui/drawbot/ImageInterface.h"

#include <boost/intrusive_ptr.hpp>
#include <boost/noncopyable.hpp>

#include <map>
#include <mutex>
#include <tuple>
#include <typeindex>
#include <unordered_map>

namespace zylui::drawbot {
class SupplierInterface;
class SurfaceInterface;
} // namespace zylui::drawbot

namespace zylui::utility {

class ResourceManager;

// Decoded pictures by name. Each is decoded once for all suppliers of a class, with the versions
// for other screen scales that the custom settings ask for, and kept until it is removed. Without a
// supplier the node manager's is meant.
class ZYLUI_API DrawbotImageResourceCache : private boost::noncopyable {
public:
    using Image_ = boost::intrusive_ptr<drawbot::ImageInterface>;

    DrawbotImageResourceCache() = default;
    virtual ~DrawbotImageResourceCache();

    static UTF8String GetFileTypeString(drawbot::ImageFileType type);

    bool HasResourceImage(ResourceManager const* resources, UTF8String const& name,
        drawbot::ImageFileType type) const;

    // Null when there is no such picture.
    Image_ GetImage(ResourceManager const* resources, drawbot::SupplierInterface const* supplier,
        UTF8String const& name, drawbot::ImageFileType type) const;
    // The version for the scale of the surface, or else the nearest, loaded when it is first needed
    Image_ GetImage(ResourceManager const* resources, drawbot::SupplierInterface const* supplier,
        UTF8String const& name, drawbot::ImageFileType type,
        drawbot::SurfaceInterface* surface) const;
    // The version for the ratio, made from the caller's bytes when it is not there yet
    Image_ GetImage(void const* data, std::size_t size, drawbot::SupplierInterface const* supplier,
        UTF8String const& name, drawbot::ImageFileType type,
        drawbot::ImageInterface::Ratio_ const& ratio) const;
    Image_ FindImage(drawbot::SupplierInterface const* supplier, UTF8String const& name,
        drawbot::ImageFileType type) const; // never loads

    // An image that is there already stays.
    void CacheImage(drawbot::SupplierInterface const* supplier, UTF8String const& name,
        drawbot::ImageFileType type, Image_ image) const;
    bool RemoveCachedImage(drawbot::SupplierInterface const* supplier, UTF8String const& name,
        drawbot::ImageFileType type) const;

    // Pictures that were painted, by all that decides their look. Only the latest few megabytes are
    // kept, since a theme may go through thousands of colours.
    Image_ FindPainted(UTF8String const& look) const;
    void KeepPainted(UTF8String const& look, Image_ image) const;

private:
    using Key_ = std::tuple<std::type_index, UTF8String, drawbot::ImageFileType>;

    // Adds a version to the image cached under the name, or begins with it.
    void CacheVersion_(drawbot::SupplierInterface const* supplier, UTF8String const& name,
        drawbot::ImageFileType type, drawbot::ImageInterface::Ratio_ const& ratio,
        Image_ const& image) const;

    mutable std::map<Key_, Image_, std::less<>> mImages;
    // What is asked for moves to the latest ones. When these are full, the older ones go.
    mutable std::unordered_map<UTF8String, Image_> mLatestPainted, mOlderPainted;
    mutable std::size_t mLatestPaintedBytes = 0;
    mutable std::recursive_mutex mMutex;
};

// What the version of a picture for a screen scale is stored under
ZYLUI_API UTF16String GetAlternateResourceName(
    UTF8String const& name, drawbot::ImageInterface::Ratio_ const& ratio);

} // namespace zylui::utility
