#include "zylui/controls/UI_ImageRadioButton.h"

#include "SuppliedPicture.h"
#include "zylui/controls/DrawImageRadioParams.h"
#include "zylui/controls/LikeAButtonDrawer.h"

namespace zylui::controls {

void UI_ImageRadioButton::SetImageSupplyFunction(ui::ConstMessageCallback function)
{
    SetAndInvalidateIfChanged(*this, function, mImageSupply);
}

void UI_ImageRadioButton::SetDrawsLikeAButton(bool likeAButton)
{
    SetAndInvalidateIfChanged(*this, likeAButton, mDrawsLikeAButton);
}

void UI_ImageRadioButton::SetBorderLess(bool borderLess)
{
    SetAndInvalidateIfChanged(*this, borderLess, mBorderLess);
}

drawbot::ImageInterface const* UI_ImageRadioButton::GetImage() const
{
    return GetSuppliedImage(mImageSupply);
}

RectT<Long32> UI_ImageRadioButton::GetImageRect() const
{
    return GetImageBounds(GetImage());
}

bool UI_ImageRadioButton::UI_HitTest(PointT<float> const& point) const
{
    return UI_Node::UI_HitTest(point);
}

void UI_ImageRadioButton::UI_SetLocalRectF(RectT<float> const& frame)
{
    constexpr float kMargin = 4; // on both sides together

    RectT<float> fitted = frame;
    if (drawbot::ImageInterface const* const image = mFitImageSize ? GetImage() : nullptr)
        fitted.SetWidth(float(image->GetWidth()) + kMargin)
            .SetHeight(float(image->GetHeight()) + kMargin);
    UI_RadioButton::UI_SetLocalRectF(fitted);
}

// Drawing

DrawImageRadioParams::DrawImageRadioParams(UI_ImageRadioButton const* button)
    : DrawRadioButtonParams(button)
    , mCheckImage(button ? button->GetImage() : nullptr)
{
}

void DrawImageRadioParams::SetDefaults()
{
    mWellImage = nullptr;
    mCheckImage = nullptr;
}

void UI_ImageRadioButton::UI_Draw(drawbot::Drawbot* drawbot) const
{
    if (!mDrawsLikeAButton) {
        DrawImageRadioParams params(this);
        params.SetWellImage(GetIcon(UI_GetDrawSupplier(), "SP_IconWell_N"));
        Draw(params, drawbot);
        return;
    }
    LikeAButtonDrawer<UI_ImageRadioButton> const picture(this);
    DrawButtonParameters params(this);
    params.SetControlState(
        params.GetControlState().Set(kControlStateDown, params.IsDown() || GetValue() == kRadioOn));
    params.SetDrawOutline(!mBorderLess);
    DrawWithFace(params, picture, drawbot);
}

void UI_ImageRadioButton::Draw(DrawImageRadioParams const& params, drawbot::Drawbot* drawbot)
{
    bool const showsPicture = params.GetRadioValue() != kRadioOff || params.GetValueUnknown();
    DrawWellAndLabel(params, params.GetWellImage(), showsPicture ? params.GetCheckImage() : nullptr,
        params.GetString(), params.GetFontSize(), drawbot);
}

} // namespace zylui::controls
