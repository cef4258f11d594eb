#pragma once

#include "zylui/controls/DrawButtonPicture.h"
#include "zylui/controls/UI_Button.h"

namespace zylui::controls {

class DrawPictureButtonParameters;
class UI_PictureSupplyMessage;

// A button with a picture on its face, which it asks its owner for whenever it needs it. Idle, it
// shows the picture alone, unless SetDisplayBorderAlways(true). It tells of presses as UI_Button
// does.
//
//     button->SetImageSupplyFunction(zylui::Callback([image](UI_PictureSupplyMessage* message) {
//         message->SetImage(image.get()); // such as by NewImageFromFile() of a draw supplier
//     }));
//
// host::GetPicture() of Host.h does so with a picture that the build has put into the program.
class ZYLUI_API UI_PictureButton : public UI_Button {
public:
    UI_PictureButton();

    // It gets a UI_PictureSupplyMessage.
    void SetImageSupplyFunction(ui::ConstMessageCallback supply) { SetLook_(supply, mImageSupply); }
    bool HasImageSupplyFunction() const { return mImageSupply != nullptr; }

    // While these modifier keys are held, the owner is asked with a message of its own that names
    // them.
    void InsertModifiedPicture(Flags<unsigned char> modifiers);
    void SetPictureSupplyMessage(std::shared_ptr<UI_PictureSupplyMessage> message);

    PointT<float> GetScale() const { return mScale; }
    void SetScale(PointT<float> const& scale) { SetLook_(scale, mScale); }
    float GetAlpha() const { return mAlpha; }
    void SetAlpha(float alpha) { SetLook_(alpha, mAlpha); }

    PointT<float> GetImageBorder() const { return mImageBorder; }
    void SetImageBorder(PointT<float> const& border) { mImageBorder = border; }
    RectT<Long32> GetImageRect() const; // of the unscaled picture and its border

    static void Draw(DrawPictureButtonParameters const& params, drawbot::Drawbot* drawbot);

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;

    UTF8String const& GetImageBaseName() const { return mImageBaseName; } // only kept
    virtual void SetImageBaseName(UTF8String const& name) { mImageBaseName = name; }

protected:
    friend class DrawPictureButtonParameters;
    template <class Control> friend class LikeAButtonDrawer;

    // UI_Button
    bool IsPressedByEnter_() const override;
    void ModKeyChanged(Flags<unsigned char> modifiers) override;

    drawbot::ImageInterface const* GetImage() const; // null without one

private:
    using MessagePointer_ = std::shared_ptr<UI_PictureSupplyMessage>;

    MessagePointer_ NewMessage_(Flags<unsigned char> modifiers) const;

    PointT<float> mScale{1, 1};
    ui::ConstMessageCallback mImageSupply;
    UTF8String mImageBaseName;
    ModKeyChoiceT<MessagePointer_> mMessages;
    MessagePointer_ mCurrentMessage;
    PointT<float> mImageBorder;
    float mAlpha = 1;
};

} // namespace zylui::controls
