#include "SuppliedPicture.h"
#include "zylui/controls/DrawPictureButtonParameters.h"
#include "zylui/controls/UI_PictureButton.h"

namespace zylui::controls {

DrawPictureButtonParameters::DrawPictureButtonParameters(UI_PictureButton const* button)
    : DrawButtonParameters(button)
{
    if (button)
        mPicture = {button->GetImage(), button->GetScale(), button->GetAlpha()};
}

void UI_PictureButton::UI_Draw(drawbot::Drawbot* drawbot) const
{
    DrawPictureButtonParameters params(this);
    ChooseFrame(*this, params);
    if (params.IsDown())
        params.SetOffset(params.GetOffset() + GetDownOffset());
    ShowFocusInDialog_(params);
    Draw(params, drawbot);
    UI_Node::UI_Draw(drawbot);
}

void UI_PictureButton::Draw(DrawPictureButtonParameters const& params, drawbot::Drawbot* drawbot)
{
    DrawButtonPicture picture(params.GetScale(), params.GetImage());
    picture.SetAlpha(params.GetAlpha());
    DrawWithFace_(params, picture, drawbot);
    if (!params.GetDrawContainer())
        DrawFocusRing(params, params.GetRectF(), drawbot);
}

} // namespace zylui::controls
