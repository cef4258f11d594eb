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
PointT<float> UI_ImageToggleT<Control>::UI_GetRecommendedSize(drawbot::Drawbot* drawbot) const
{
    PointT<float> size = Control::UI_GetRecommendedSize(drawbot);
    drawbot::ImageInterface const* const well =
        size.x > 0 && !mDrawsLikeAButton ? GetWell(*this, drawbot->GetSupplier()) : nullptr;
    if (well) {
        size.x = static_cast<float>(well->GetWidth()) + kMarkLabelGap
            + MeasureLabel(*this, this->GetText(), drawbot);
        size.y = std::max(size.y, static_cast<float>(well->GetHeight()));
    }
    return size;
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
