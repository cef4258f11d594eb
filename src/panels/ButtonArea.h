#pragma once

#include "CmdButton.h"
#include "zylui/ui/UI_SubView.h"

namespace zylui::sharedui {

// Actions of the welcome screen side by side, or in rows
class ButtonArea : public ui::UI_SubView {
public:
    enum Background { kNone, kWhite }; // without one, rows are as wide as their labels

    ButtonArea(Background background, ResourcePicturesP pictures, WelcomeDlgVersion version);

    PointT<float> GetSize() const { return mSize; } // for all buttons

    boost::intrusive_ptr<CmdButton> AddButton(
        UTF16String const& label, UTF16String const& imageName, UTF16String const& toolTip);
    void RemoveAllButtons();
    // Those that show the old picture, or all without an old one
    void SetButtonsImage(UTF16String const& newName, UTF16String const& oldName);

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;

private:
    static constexpr PointT<float> kEmptySize{104, 127};

    RectT<float> PlaceTile();
    RectT<float> PlaceRow(UTF16String const& label);

    Background mBackground;
    ResourcePicturesP mPictures;
    WelcomeDlgVersion mVersion;
    PointT<float> mSize = kEmptySize;
};

} // namespace zylui::sharedui
