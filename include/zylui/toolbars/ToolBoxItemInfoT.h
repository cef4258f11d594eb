#pragma once

#include "zylui/Types.h"

#include <boost/shared_ptr.hpp>

namespace zylui::utility {
class DrawbotImageResourceCache;
class ResourceManager;
} // namespace zylui::utility

namespace zylui::controls {

// A tool of a tool box. Its pictures are PNG resources, two for light and two for dark themes. The
// normal one takes the place of those that are not given.
template <class Value> struct ToolBoxItemInfoT {
    UTF16String mDescription; // its name in menus
    UTF16String mShortcut; // as menus show it
    UTF16String mImageNormal;
    UTF16String mImageRollover;
    UTF16String mImageDarkNormal;
    UTF16String mImageDarkRollover;
    UTF16String mToolTip;
    Value mToolID{}; // no other tool of the box has it
    bool mVisible = true; // an item without visible tools takes no place in its box

    // Where the pictures are found. Null for those of the library
    boost::shared_ptr<utility::ResourceManager> mResourceManager;
    boost::shared_ptr<utility::DrawbotImageResourceCache> mImageCache;
};

} // namespace zylui::controls
