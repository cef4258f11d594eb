/*
 * Draws a picture from the resources behind the content of a view. Size and drawing look it up by
 * the same name, so without a picture the size is 0 by 0 and only the view itself is drawn.
 */
#include "PNGDrawingBackground.h"

#include "zylui/controls/UI_StaticImage.h"

namespace zylui::sharedui {

PNGDrawingBackground::PNGDrawingBackground(UTF16String const& imageName, ResourcePicturesP pictures)
    : mImageName(imageName)
    , mPictures(std::move(pictures))
{
    UI_SetNodeID("PNGDrawingBackground");
}

PointT<Long32> PNGDrawingBackground::GetImageSize() const
{
    auto const image = mPictures->Get(UI_GetDrawSupplier(), mImageName);
    return image ? PointT<Long32>(image->GetWidth(), image->GetHeight()) : PointT<Long32>(0, 0);
}

void PNGDrawingBackground::UI_Draw(drawbot::Drawbot* drawbot) const
{
    if (auto const image = mPictures->Get(UI_GetDrawSupplier(), mImageName))
        controls::UI_StaticImage::Draw(*image, /*alpha=*/1, drawbot, {0, 0});
    // Comes last, so that it covers the picture.
    UI_SubView::UI_Draw(drawbot);
}

} // namespace zylui::sharedui
