#include "zylui/controls/UI_PictureTextButton.h"

#include "BaselineGuide.h"
#include "SuppliedPicture.h"

#include <algorithm>
#include <cmath>

namespace zylui::controls {

using drawbot::ImageInterface;
using drawbot::SupplierInterface;
using zylcore::geom::RoundToInt;

namespace {

constexpr float kLabelMargin = 2;

// Adds the picture to the size that the label needs.
PointT<float> AddPicture(
    PointT<float> const& labelSize, ImageInterface const* image, float fontSize, float spacing)
{
    constexpr PointT<float> kUnknownPictureSize(14, 14);

    PointT<float> const picture = image
        ? PointT<float>(float(image->GetWidth()), float(image->GetHeight()))
        : kUnknownPictureSize;
    float const heightAroundPicture = std::max(0.f, labelSize.y - fontSize); // 0 without a label
    return {float(RoundToInt(labelSize.x + spacing + picture.x)),
        std::max(labelSize.y, float(RoundToInt(heightAroundPicture + picture.y)))};
}

} // namespace

UI_PictureTextButton::UI_PictureTextButton()
{
    UI_SetNodeID("UI_PictureTextButton");
    UI_TextButton::SetTextAlignment(drawbot::kTextLeft);
}

// The picture

RectT<Long32> UI_PictureTextButton::GetImageRect() const
{
    return GetImageBounds(GetImage());
}

// Layout

float UI_PictureTextButton::GetLabelWidth_() const
{
    SupplierInterface const* const supplier = UI_GetDrawSupplier();
    UTF16String const label = GetText();
    float const fontSize = GetFontSize();
    if (!supplier || label.empty() || fontSize == 0)
        return 0;
    drawbot::FontP const font(supplier, GetThemeFontName(0).c_str(), nullptr, fontSize);
    return font->MeasureStringWidth(label.c_str(), -1) + kLabelMargin;
}

void UI_PictureTextButton::ComputeTextAndImageOffsets(
    PointT<float>& text, PointT<float>& image) const
{
    float const labelWidth = GetLabelWidth_();
    float const pictureWidth = std::abs(mScale.x) * float(GetImageBounds(GetImage()).Width());
    RectT<float> const bounds = UI_GetLocalRectF(false);
    float const room = bounds.Width() - (pictureWidth + mSpacing + labelWidth);
    float const start = bounds.Left()
        + (mAlignment == drawbot::kTextLeft         ? 0
                : mAlignment == drawbot::kTextRight ? room
                                                    : room / 2);

    text = image = GetContentOffset() + (GetDownState() ? GetDownOffset() : PointT<float>());
    if (mStyle.IsSet(kStyleTextFirst)) {
        text.x += start;
        image.x = text.x + labelWidth + mSpacing;
    } else {
        image.x += start - mAdjustment.x;
        text.x = image.x + pictureWidth + mSpacing;
    }
    if (mScale.x < 0)
        image.x += pictureWidth; // which is drawn to the left of it
    image.y += mPictureVerticalOffset;
}

PointT<float> UI_PictureTextButton::UI_GetRecommendedSize(drawbot::Drawbot* drawbot) const
{
    // Outside a window owners have nothing to make their picture with.
    ImageInterface const* const image = UI_GetDrawSupplier() ? GetImage() : nullptr;
    PointT<float> label = UI_TextButton::UI_GetRecommendedSize(drawbot);
    float const least = label.y; // that of the button, which may have its picture's height already
    if (least > 0)
        label.y =
            UI_TextButton::UI_GetRecommendedSize(drawbot->GetSupplier(), L"", GetFontSize()).y;
    PointT<float> const size = AddPicture(label, image, GetFontSize(), mSpacing);
    return {size.x, std::max(size.y, least)};
}

PointT<float> UI_PictureTextButton::UI_GetRecommendedSize(SupplierInterface const* supplier,
    ImageInterface const* image, UTF16String const& text, float fontSize, float spacing)
{
    return AddPicture(
        UI_TextButton::UI_GetRecommendedSize(supplier, text, fontSize), image, fontSize, spacing);
}

void UI_PictureTextButton::measure(orrivan::extents_t& extents)
{
    PointT<float> label;
    if (!GetText().empty()) {
        UI_TextButton::measure(extents);
        label = PointT<float>(float(extents.width()), float(extents.height()));
    }
    PointT<float> const size =
        AddPicture(label, UI_GetDrawSupplier() ? GetImage() : nullptr, GetFontSize(), mSpacing);
    extents.width() = static_cast<Long32>(size.x);
    extents.height() = static_cast<Long32>(size.y);
    SetBaselineGuide(extents, *this, GetMeasuringSupplier_());
}

// UI_TextControlBase

RectT<float> UI_PictureTextButton::GetLabelTextRect() const
{
    PointT<float> text, image;
    ComputeTextAndImageOffsets(text, image);
    RectT<float> const bounds = UI_GetLocalRectF(false);
    return {bounds.GetOrigin() + text, {GetLabelWidth_(), bounds.Height() - text.y}};
}

} // namespace zylui::controls
