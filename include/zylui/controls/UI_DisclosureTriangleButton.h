#pragma once

#include "zylui/controls/DrawTrianglePicture.h"
#include "zylui/controls/UI_PictureTextButton.h"
#include "zylui/drawbot/ImageP.h"
#include "zylui/drawbot/SurfaceP.h"
#include "zylui/utility/OS_Time.h"

namespace zylui::controls {

class UI_PictureSupplyMessage;

// Opens and closes what lies below it: on while open. A press first turns the triangle; only then
// does the value change, of which it tells as UI_Button does. Outside a window both happen at once.
class ZYLUI_API UI_DisclosureTriangleButton : public UI_PictureTextButton {
public:
    UI_DisclosureTriangleButton();

    void SetTwirlDuration(double seconds) { mTwirlDuration = seconds; }
    bool IsSendingButtonChangeMessage() const { return mSendingCount > 0; }
    drawbot::ImageInterface const* GetImageInButton() const { return GetImage(); }
    void SetAccessibilityName(UTF16String const& name) { mAccessibilityName = name; }

    // UI_Node
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;
    bool UI_DoTimerNotify(Long32 id) override;

    // UI_PictureTextButton
    RectT<Long32> GetImageRect() const override;

    // AccessibleObject
    bool Acc_ProvidesNameForSelf() const override { return false; }
    bool Acc_GetName(UTF16String& name) const override;
    bool Acc_GetState(Flags<ULong32>& state) const override;

protected:
    // UI_Button
    bool HandleControlActivateViaKeyboard(ui::KeyboardEvent const& event) override;
    void SendButtonChangedMessage(Flags<unsigned char> modifiers) override;

    // UI_PictureTextButton
    void DrawPicture(
        DrawPictureTextButtonParameters const& params, drawbot::Drawbot* drawbot) const override;

    // In place of SendButtonChangedMessage(), where the triangle may be gone before it has turned
    void TellBeforeTwirl_(Flags<unsigned char> modifiers);

    double GetAnimationTime() const; // seconds since the press, -1 when the triangle is at rest

private:
    void GetPictureButtonImage(UI_PictureSupplyMessage* message);
    void BeginTwirl_();
    void FinishTwirl_();
    bool FinishBeforePress_(); // false when the triangle has gone by that
    void Tell_(Flags<unsigned char> modifiers);

    UTF16String mAccessibilityName;
    Flags<unsigned char> mPendingModifiers;
    utility::OS_Time mTwirlStart; // valid until the triangle has turned
    Long32 mTimerID;
    double mTwirlDuration = 0.075f;
    drawbot::SurfaceP mPictureSurface; // blank: the triangle's place in the layout
    drawbot::ImageP mPictureImage;
    int mSendingCount = 0;
};

} // namespace zylui::controls
