#include "zylui/controls/UI_PictureButton.h"

#include "SuppliedPicture.h"
#include "ui/CustomSetting.h"
#include "zylui/controls/ControlMessages.h"

namespace zylui::controls {

UI_PictureButton::UI_PictureButton()
    : mCurrentMessage(NewMessage_(Flags<unsigned char>()))
{
    UI_SetNodeID("UI_PictureButton");
    SetSupportLegacyWindowsKeyboardActivation(true);
}

// The picture

drawbot::ImageInterface const* UI_PictureButton::GetImage() const
{
    if (!mImageSupply || !mCurrentMessage)
        return nullptr;
    mCurrentMessage->SetStateFlags(GetControlState(true));
    mCurrentMessage->SetImage(nullptr); // the last one may be gone
    SendControlMessage(mImageSupply, mCurrentMessage.get());
    return mCurrentMessage->GetImage();
}

RectT<Long32> UI_PictureButton::GetImageRect() const
{
    RectT<Long32> rect = GetImageBounds(GetImage());
    if (!rect.IsEmpty())
        rect.SetWidth(rect.Width() + static_cast<Long32>(mImageBorder.x))
            .SetHeight(rect.Height() + static_cast<Long32>(mImageBorder.y));
    return rect;
}

UI_PictureButton::MessagePointer_ UI_PictureButton::NewMessage_(
    Flags<unsigned char> modifiers) const
{
    return std::make_shared<UI_PictureSupplyMessage>(
        Flags<ULong32>(), *this, modifiers, /*supplier=*/nullptr); // GetImage() tells the state
}

void UI_PictureButton::InsertModifiedPicture(Flags<unsigned char> modifiers)
{
    mMessages.Insert(modifiers, NewMessage_(modifiers));
    SetModifierKeyCallbackEnabled(true);
}

void UI_PictureButton::SetPictureSupplyMessage(MessagePointer_ message)
{
    SetLook_(message, mCurrentMessage);
}

void UI_PictureButton::ModKeyChanged(Flags<unsigned char> modifiers)
{
    if (!mMessages.IsEmpty())
        SetPictureSupplyMessage(mMessages.Get(modifiers));
    UI_Button::ModKeyChanged(modifiers);
}

bool UI_PictureButton::IsPressedByEnter_() const
{
    return UI_Button::IsPressedByEnter_()
        && ui::GetCustomSetting(
            ui::WINDOWS_LEGACY_ACTIVATION_FROM_PICTUREBUTTON_ON_RETURN_OR_ENTER, true);
}

} // namespace zylui::controls
