#pragma once

#include "zylui/toolbars/PictureToolBarItem.h"

namespace zylui::controls {

// All tools of a tool bar, to be dragged onto it. Those that are on the bar show too.
class PaletteView : public ui::UI_SubView {
public:
    PaletteView(UTF16String const& toolBarID, utility::ResourceManager const* resources,
        utility::DrawbotImageResourceCache* images, PictureToolBarItem::GetImageFunction getImage,
        PictureToolBarItem::GetTooltipFunction getTooltip);

    void SetItems(ToolBarItemsInfo items); // a copy, since tips may change the list
    PointT<float> GetContentSize() const;

private:
    UTF16String const mToolBarID;
    utility::ResourceManager const* const mResourceManager;
    utility::DrawbotImageResourceCache* const mImageCache;
    PictureToolBarItem::GetImageFunction const mGetImage;
    PictureToolBarItem::GetTooltipFunction const mGetTooltip;
};

} // namespace zylui::controls
