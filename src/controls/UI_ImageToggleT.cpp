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
    this->SetLook(function, mImageSupply);
}

template <class Control> bool UI_ImageToggleT<Control>::UI_HitTest(PointT<float> const& point) const
{
    return this->UI_Node::UI_HitTest(point);
}

template <class Control> void UI_ImageToggleT<Control>::UI_SetLocalRectF(RectT<float> const& frame)
{
    RectT<float> fitted = frame;
    if (drawbot::ImageInterface const* const image = mFitImageSize ? GetImage() : nullptr)
        fitted.SetWidth(static_cast<float>(image->GetWidth()) + mMargin)
            .SetHeight(static_cast<float>(image->GetHeight()) + mMargin);
    Control::UI_SetLocalRectF(fitted);
}

template <class Control>
drawbot::ImageInterface const* UI_ImageToggleT<Control>::GetLabelledWell(
    drawbot::SupplierInterface const* supplier) const
{
    bool const isAlone =
        mDrawsLikeAButton || this->GetText().empty() || (mFitImageSize && GetImage());
    return isAlone ? nullptr : GetWell(*this, supplier);
}

template <class Control>
PointT<float> UI_ImageToggleT<Control>::UI_GetRecommendedSize(drawbot::Drawbot* drawbot) const
{
    drawbot::ImageInterface const* const well = GetLabelledWell(drawbot->GetSupplier());
    if (!well)
        return this->UI_GetLocalRectF(false).GetSize();
    return {static_cast<float>(well->GetWidth()) + kMarkLabelGap
            + MeasureLabel(*this, this->GetText(), drawbot),
        std::max(Control::UI_GetRecommendedSize(drawbot).y, static_cast<float>(well->GetHeight()))};
}

template <class Control> void UI_ImageToggleT<Control>::measure(orrivan::extents_t& extents)
{
    this->UI_Button::measure(extents);
    drawbot::SupplierInterface const* const supplier = this->GetMeasuringSupplier();
    if (drawbot::ImageInterface const* const well = GetLabelledWell(supplier))
        RaiseToMarkAndLabel(extents, *this, static_cast<float>(well->GetWidth()),
            /*verticalAlign=*/false, this->GetText(), supplier);
}

template <class Control>
void UI_ImageToggleT<Control>::DrawLikeAButton(
    DrawButtonParameters params, bool isOn, drawbot::Drawbot* drawbot) const
{
    params.SetControlState(
        params.GetControlState().Set(kControlStateDown, params.IsDown() || isOn));
    this->DrawWithFace(params, LikeAButtonDrawer<UI_ImageToggleT>(this), drawbot);
}

template class UI_ImageToggleT<UI_Checkbox>;
template class UI_ImageToggleT<UI_RadioButton>;

} // namespace zylui::controls
