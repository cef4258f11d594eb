#pragma once

#include "zylui/toolbars/PictureToolBarItem.h"

namespace zylui::controls {

// All tools of a tool bar, to be dragged onto it. Those that are on the bar show too.
class PaletteView : public ui::UI_SubView {
public:
    PaletteView(UTF16String const& toolBarID, PictureToolBarItem::Source_ source);

    void SetItems(ToolBarItemsInfo items); // a copy, since tips may change the list
    PointT<float> GetContentSize() const;

private:
    UTF16String const mToolBarID;
    PictureToolBarItem::Source_ const mSource;
};

} // namespace zylui::controls
