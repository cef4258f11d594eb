#pragma once

#include "dialogs/ResourcePictures.h"
#include "zylui/controls/UI_Button.h"
#include "zylui/panels/ZYLWelcomeDlog.h"

namespace zylui::sharedui {

// An action of the welcome screen: a large picture over its label, or a small one beside it
class CmdButton : public controls::UI_Button {
public:
    static constexpr float kRowPadding = 2;
    static constexpr float kRowGap = 5; // beside the picture

    CmdButton(UTF16String const& label, UTF16String const& imageName, ResourcePicturesP pictures,
        WelcomeDlgVersion version);

    UTF16String const& GetImageName() const { return mImageName; }
    void SetImageName(UTF16String const& name) { SetLook_(name, mImageName); }

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;

    // AccessibleObject
    bool Acc_GetName(UTF16String& name) const override;

private:
    void DrawTile(bool isDown, drawbot::Drawbot* drawbot) const;
    void DrawRow(bool isDown, drawbot::Drawbot* drawbot) const;
    ResourcePictures::Image GetImage() const
    {
        return mPictures->Get(UI_GetDrawSupplier(), mImageName);
    }

    UTF16String mLabel;
    UTF16String mImageName;
    ResourcePicturesP mPictures;
    WelcomeDlgVersion mVersion;
};

} // namespace zylui::sharedui
