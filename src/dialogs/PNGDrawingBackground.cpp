#include "PNGDrawingBackground.h"

#include "zylui/drawbot/Drawbot.h"

namespace zylui::sharedui {

PNGDrawingBackground::PNGDrawingBackground(UTF16String const& imageName, ResourcePicturesP pictures)
    : mImageName(imageName)
    , mPictures(std::move(pictures))
{
    UI_SetNodeID("PNGDrawingBackground");
}

drawbot::ImageInterface const* PNGDrawingBackground::GetImage() const
{
    if (!std::exchange(mHasLoaded, true))
        mImage = mPictures->Get(UI_GetDrawSupplier(), mImageName);
    return mImage.get();
}

PointT<Long32> PNGDrawingBackground::GetImageSize() const
{
    auto const* const image = GetImage();
    return image ? PointT<Long32>(image->GetWidth(), image->GetHeight()) : PointT<Long32>(0, 0);
}

void PNGDrawingBackground::UI_Draw(drawbot::Drawbot* drawbot) const
{
    if (auto const* const image = GetImage())
        drawbot->GetSurface()->DrawImage(*image, {0, 0}, /*opacity=*/1);
    UI_SubView::UI_Draw(drawbot);
}

} // namespace zylui::sharedui
