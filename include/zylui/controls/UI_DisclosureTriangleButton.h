#pragma once

#include "zylui/controls/UI_PictureTextButton.h"
#include "zylui/drawbot/ImageP.h"
#include "zylui/drawbot/SurfaceP.h"
#include "zylui/utility/OS_Time.h"

namespace zylui::controls {

class UI_PictureSupplyMessage;

// Opens and closes what lies below it: on while open. A press first turns the triangle; only then
// does the value change and do the owners hear of it. Outside a window both happen at once.
class ZYLUI_API UI_DisclosureTriangleButton : public UI_PictureTextButton {
public:
    UI_DisclosureTriangleButton();

    void SetTwirlDuration(double seconds) { mTwirlDuration = seconds; }
    bool IsSendingButtonChangeMessage() const { return mSendingButtonChangeMessage; }
    drawbot::ImageInterface const* GetImageInButton() const { return GetImage(); }
    void SetAccessibilityName(UTF16String const& name) { mAccessibilityName = name; }

    // UI_Node
    bool UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event) override;
    bool UI_DoTimerNotify(Long32 id) override;

    // UI_PictureTextButton
    RectT<Long32> GetImageRect() const override;

    // AccessibleObject
    bool Acc_ProvidesNameForSelf() const override;
    bool Acc_GetName(UTF16String& name) const override;

protected:
    // UI_Button
    void SendButtonChangedMessage(Flags<unsigned char> modifiers) override;

    // UI_PictureTextButton
    void DrawPicture(
        DrawPictureTextButtonParameters const& params, drawbot::Drawbot* drawbot) const override;

    double GetAnimationTime() const; // seconds since the press, -1 when the triangle is at rest

private:
    void GetPictureButtonImage(UI_PictureSupplyMessage* message);

    UTF16String mAccessibilityName;
    Flags<unsigned char> mPendingModifiers;
    utility::OS_Time mTwirlStart;
    Long32 mTimerID;
    double mTwirlDuration = 0.075f;
    drawbot::SurfaceP mPictureSurface; // blank: the triangle's place in the layout
    drawbot::ImageP mPictureImage;
    bool mSendingButtonChangeMessage = false;
};

} // namespace zylui::controls
