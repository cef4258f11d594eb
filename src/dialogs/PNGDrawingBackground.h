#pragma once

#include "dialogs/ResourcePictures.h"
#include "zylui/ui/UI_SubView.h"

namespace zylui::sharedui {

// A picture in its upper left corner, with its children over it
class PNGDrawingBackground : public ui::UI_SubView {
public:
    PNGDrawingBackground(UTF16String const& imageName, ResourcePicturesP pictures);

    PointT<Long32> GetImageSize() const; // 0 without one

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;

private:
    UTF16String mImageName;
    ResourcePicturesP mPictures;
};

} // namespace zylui::sharedui
