#include "zylui/controls/UI_ImageToggleT.h"

#include "MarkAndLabel.h"
#include "SuppliedPicture.h"
#include "zylui/controls/DrawButtonParameters.h"
#include "zylui/controls/LikeAButtonDrawer.h"

#include <algorithm>

namespace zylui::controls {

template <class Control>
void UI_ImageToggleT<Control>::SetImageSupplyFunction(ui::ConstMessageCallback function)
{
    this->SetLook_(function, mImageSupply);
}

template <class Control> bool UI_ImageToggleT<Control>::UI_HitTest(PointT<float> const& point) const
{
    return this->UI_Node::UI_HitTest(point);
}

template <class Control>
PointT<float> UI_ImageToggleT<Control>::FitToImage_(PointT<float> const& size) const
{
    drawbot::ImageInterface const* const image = mFitImageSize ? GetImage() : nullptr;
    return image
        ? PointT<float>(float(image->GetWidth()) + mMargin, float(image->GetHeight()) + mMargin)
        : size;
}

template <class Control> void UI_ImageToggleT<Control>::UI_SetLocalRectF(RectT<float> const& frame)
{
    Control::UI_SetLocalRectF({frame.GetOrigin(), FitToImage_(frame.GetSize())});
}

template <class Control>
drawbot::ImageInterface const* UI_ImageToggleT<Control>::GetLabelledWell_(
    drawbot::SupplierInterface const* supplier) const
{
    bool const isAlone =
        mDrawsLikeAButton || this->GetText().empty() || (mFitImageSize && GetImage());
    return isAlone ? nullptr : GetWell(*this, supplier);
}

template <class Control>
PointT<float> UI_ImageToggleT<Control>::UI_GetRecommendedSize(drawbot::Drawbot* drawbot) const
{
    drawbot::ImageInterface const* const well = GetLabelledWell_(drawbot->GetSupplier());
    if (!well)
        return this->UI_GetLocalRectF(false).GetSize();
    return {static_cast<float>(well->GetWidth()) + kMarkLabelGap
            + MeasureLabel(*this, this->GetText(), drawbot),
        std::max(Control::UI_GetRecommendedSize(drawbot).y, static_cast<float>(well->GetHeight()))};
}

template <class Control> void UI_ImageToggleT<Control>::measure(orrivan::extents_t& extents)
{
    this->UI_Button::measure(extents);
    PointT<float> const size = FitToImage_({float(extents.width()), float(extents.height())});
    extents.width() = static_cast<Long32>(size.x);
    extents.height() = static_cast<Long32>(size.y);
    drawbot::SupplierInterface const* const supplier = this->GetMeasuringSupplier_();
    if (drawbot::ImageInterface const* const well = GetLabelledWell_(supplier))
        RaiseToMarkAndLabel(extents, *this, static_cast<float>(well->GetWidth()),
            /*verticalAlign=*/false, this->GetText(), supplier);
}

template <class Control>
void UI_ImageToggleT<Control>::DrawLikeAButton_(
    DrawButtonParameters params, bool isOn, drawbot::Drawbot* drawbot) const
{
    params.SetControlState(
        params.GetControlState().Set(kControlStateDown, params.IsDown() || isOn));
    this->DrawWithFace_(params, LikeAButtonDrawer<UI_ImageToggleT>(this), drawbot);
}

template class UI_ImageToggleT<UI_Checkbox>;
template class UI_ImageToggleT<UI_RadioButton>;

} // namespace zylui::controls
