#pragma once

#include "zylcore/text/Convert.h"
#include "zylui/resources/DrawbotImageResourceCache.h"
#include "zylui/ui/UI_Node.h"

namespace zylui::sharedui {

// The pictures of one window, by their names in the host's resources
class ResourcePictures {
public:
    using Image = utility::DrawbotImageResourceCache::Image_;

    explicit ResourcePictures(utility::ResourceManager const* resources)
        : mResources(resources)
    {
    }

    // Null when there is none
    Image Get(drawbot::SupplierInterface const* supplier, UTF16String const& name) const
    {
        return mCache.GetImage(
            mResources, supplier, zylcore::utility::UTF16to8(name), drawbot::kImageFilePNG);
    }

private:
    utility::ResourceManager const* mResources;
    utility::DrawbotImageResourceCache mCache;
};

using ResourcePicturesP = boost::shared_ptr<ResourcePictures const>;

} // namespace zylui::sharedui
