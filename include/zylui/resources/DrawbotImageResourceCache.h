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

namespace zylui::drawbot {
class SupplierInterface;
}

namespace zylui::utility {

class ResourceManager;

// Decoded pictures by name. Each is decoded once for all suppliers of a class, with the versions
// for other screen scales that the custom settings ask for, and kept until it is removed.
class ZYLUI_API DrawbotImageResourceCache : private boost::noncopyable {
public:
    using Image = boost::intrusive_ptr<drawbot::ImageInterface>;

    DrawbotImageResourceCache() = default;
    virtual ~DrawbotImageResourceCache();

    static UTF8String GetFileTypeString(drawbot::ImageFileType type);

    bool HasResourceImage(ResourceManager const* resources, UTF8String const& name,
        drawbot::ImageFileType type) const;

    // Null when there is no such picture.
    Image GetImage(ResourceManager const* resources, drawbot::SupplierInterface const* supplier,
        UTF8String const& name, drawbot::ImageFileType type) const;
    Image FindImage(drawbot::SupplierInterface const* supplier, UTF8String const& name,
        drawbot::ImageFileType type) const; // never loads

    // An image that is there already stays.
    void CacheImage(drawbot::SupplierInterface const* supplier, UTF8String const& name,
        drawbot::ImageFileType type, Image image) const;
    bool RemoveCachedImage(drawbot::SupplierInterface const* supplier, UTF8String const& name,
        drawbot::ImageFileType type) const;

private:
    using Key = std::tuple<std::type_index, UTF8String, drawbot::ImageFileType>;

    mutable std::map<Key, Image> mImages;
    mutable std::recursive_mutex mMutex;
};

// What the version of a picture for a screen scale is stored under
ZYLUI_API UTF16String GetAlternateResourceName(
    UTF8String const& name, drawbot::ImageInterface::Ratio const& ratio);

} // namespace zylui::utility
