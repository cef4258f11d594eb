#include "zylui/controls/DrawPictureTextButtonParameters.h"
#include "zylui/controls/UI_PictureTextButton.h"

namespace zylui::controls {

DrawPictureTextButtonParameters::DrawPictureTextButtonParameters(UI_PictureTextButton const* button)
    : DrawTextButtonParameters(button)
{
    if (!button)
        return;
    mImage = button->GetImage();
    mScale = button->GetScale();
}

void DrawPictureTextButtonParameters::SetDefaults()
{
    mImage = nullptr;
    mScale = {};
}

void UI_PictureTextButton::UI_Draw(drawbot::Drawbot* drawbot) const
{
    DrawPictureTextButtonParameters params(this);
    bool const isIdle =
        params.GetControlState().IsEmpty() || (params.IsDisabled() && !params.IsDown());
    params.SetDrawContainer(
        ShouldDisplayBorderAlways() || (!isIdle && !ShouldDisplayBorderNever()));

    PointT<float> text, image;
    ComputeTextAndImageOffsets(text, image);
    params.SetOffset(text);
    ShowFocusInDialog_(params);
    UI_TextButton::Draw(params, drawbot);
    params.SetOffset(image);
    params.SetDrawContainer(false);
    DrawPicture(params, drawbot);
    UI_Node::UI_Draw(drawbot);
}

void UI_PictureTextButton::DrawPicture(
    DrawPictureTextButtonParameters const& params, drawbot::Drawbot* drawbot) const
{
    DrawWithFace_(params, DrawPTButtonPicture(params.GetScale(), params.GetImage()), drawbot);
}

} // namespace zylui::controls
