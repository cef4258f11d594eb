#include "PopupParts.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/popups/DrawPopup.h"
#include "zylui/popups/DrawPopupParameters.h"
#include "zylui/resources/DrawbotImageResourceCache.h"

namespace zylui::controls {

using namespace drawbot;

DrawPopupParameters::DrawPopupParameters(UI_Popup const* popup)
    : DrawPopupParameters(popup, popup ? popup->GetItemSelectedImage() : nullptr)
{
}

DrawPopupParameters::DrawPopupParameters(UI_Popup const* popup, ImageInterface const* image)
    : DrawButtonParameters(popup)
    , DrawTextControlBaseParameters(popup)
{
    if (!popup)
        return;
    mFace = {popup->GetDrawDivider(), image, popup->IsEditable(), popup->GetShownIconColumnWidth_(),
        popup->GetArrowWidth(), popup->mArrowDirectionRight, popup->GetValueColor(mItemColor),
        popup->mSwatchSize, popup->GetTightMargins()};
    SetIsCustomControl(popup->mIsCustomControl);
}

void DrawPopupParameters::SetDefaults()
{
    mFace = Face_();
    mString.clear();
    SetIsCustomControl(false);
}

void UI_Popup::UI_Draw(Drawbot* drawbot) const
{
    DrawPopupParameters params(this);
    bool const isEditing = IsEditingInPlace();
    bool const isHot = params.IsDown() || UI_IsMouseOver(true);

    bool const drawsOutline = (!params.IsDisabled() && isHot)
        || (!ShouldDisplayBorderNever() && !ShouldDisplayChromelessNormalState()) || isEditing
        || UI_HasKeyboardFocus(false);
    params.SetDrawOutline(drawsOutline);
    params.SetDrawContainer(
        ShouldDisplayContainerAlways() || (drawsOutline && !ShouldDisplayContainerNever()));
    if (params.IsDown())
        params.SetOffset(params.GetOffset() + GetDownOffset());

    if (isEditing)
        params.SetControlState(params.GetControlState().Set(kControlStateRollover));
    else
        params.SetString(GetValueString());
    Draw(params, drawbot);
    UI_Node::UI_Draw(drawbot);
}

void UI_Popup::Draw(DrawPopupParameters const& params, Drawbot* drawbot)
{
    DrawPopup const face(params.GetValueUnknown(), params.GetEditable(), params.GetDrawContainer(),
        params.GetDrawDivider(), params.GetString().c_str(), params.GetImage(),
        params.GetIconColumnWidth(), params.GetFontSize(), params.GetTextAlignment(),
        params.GetTextTruncation(), params.GetArrowDirection(), params.GetItemHasColor(),
        params.GetIsCustomControl(), params.GetItemColor(), params.GetItemColorSwatchSize(),
        params.GetTightMargins(), params.GetArrowWidth());
    DrawWithFace_(params, face, drawbot);
}

ImageInterface const* UI_Popup::GetItemSelectedImage() const
{
    UI_PictureSupplyMessage message(
        GetControlState(true), *this, Flags<unsigned char>(), /*supplier=*/nullptr);
    SelectedImageMessageFunction(&message);
    return message.GetImage();
}

// A picture that its owner fails to give is left out.
void UI_Popup::SelectedImageMessageFunction(UI_PictureSupplyMessage* message) const
try {
    auto const& menu = mParts->menu.GetOptions();
    UTF8String name;
    if (GetValueIcon(name))
        CallFunction(menu.customIconFunction, message, static_cast<Long32>(GetValue()));
    else if (!name.empty())
        message->SetImage(
            menu.images->GetImage(menu.resources, UI_GetDrawSupplier(), name, kImageFilePNG).get());
} catch (...) {
}

} // namespace zylui::controls
