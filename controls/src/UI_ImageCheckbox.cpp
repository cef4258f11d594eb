#include "zylui/controls/UI_ImageCheckbox.h"

#include "SuppliedPicture.h"
#include "zylui/controls/DrawImageCheckboxParams.h"
#include "zylui/controls/LikeAButtonDrawer.h"

namespace zylui::controls {

void UI_ImageCheckbox::SetImageSupplyFunction(ui::ConstMessageCallback function)
{
    SetAndInvalidateIfChanged(*this, function, mImageSupply);
}

void UI_ImageCheckbox::SetDrawsLikeAButton(bool likeAButton)
{
    SetAndInvalidateIfChanged(*this, likeAButton, mDrawsLikeAButton);
}

drawbot::ImageInterface const* UI_ImageCheckbox::GetImage() const
{
    return GetSuppliedImage(mImageSupply);
}

bool UI_ImageCheckbox::UI_HitTest(PointT<float> const& point) const
{
    return UI_Node::UI_HitTest(point);
}

void UI_ImageCheckbox::UI_SetLocalRectF(RectT<float> const& frame)
{
    RectT<float> fitted = frame;
    if (drawbot::ImageInterface const* const image = mFitImageSize ? GetImage() : nullptr)
        fitted.SetWidth(float(image->GetWidth())).SetHeight(float(image->GetHeight()));
    UI_Checkbox::UI_SetLocalRectF(fitted);
}

// Drawing

DrawImageCheckboxParams::DrawImageCheckboxParams(UI_ImageCheckbox const* checkbox)
    : DrawCheckBoxParams(checkbox)
    , mCheckImage(checkbox ? checkbox->GetImage() : nullptr)
{
}

void DrawImageCheckboxParams::SetDefaults()
{
    mWellImage = nullptr;
    mCheckImage = nullptr;
}

void UI_ImageCheckbox::UI_Draw(drawbot::Drawbot* drawbot) const
{
    if (!mDrawsLikeAButton) {
        DrawImageCheckboxParams params(this);
        params.SetWellImage(GetIcon(UI_GetDrawSupplier(), "SP_IconWell_N"));
        Draw(params, drawbot);
        return;
    }
    LikeAButtonDrawer<UI_ImageCheckbox> const picture(this);
    DrawButtonParameters params(this);
    params.SetControlState(params.GetControlState().Set(
        kControlStateDown, params.IsDown() || GetValue() == kCheckboxOn));
    DrawWithFace(params, picture, drawbot);
}

void UI_ImageCheckbox::Draw(DrawImageCheckboxParams const& params, drawbot::Drawbot* drawbot)
{
    bool const showsPicture = params.GetCheckboxValue() != kCheckboxOff || params.GetValueUnknown();
    DrawWellAndLabel(params, params.GetWellImage(), showsPicture ? params.GetCheckImage() : nullptr,
        params.GetString(), params.GetFontSize(), drawbot);
}

} // namespace zylui::controls
