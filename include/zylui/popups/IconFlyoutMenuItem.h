#pragma once

#include "zylui/popups/IconColumnMenuItem.h"

namespace zylui::controls {

class CustomIconMenuItem;
class IconMenuItem;

// A row with a picture of the library or of its owner.
class ZYLUI_API IconFlyoutMenuItem : public IconColumnMenuItem {
public:
    IconFlyoutMenuItem(utility::ResourceManager const& resources,
        utility::DrawbotImageResourceCache const& images); // a separator
    IconFlyoutMenuItem(boost::intrusive_ptr<IconMenuItem> record, bool selected,
        utility::ResourceManager const& resources,
        utility::DrawbotImageResourceCache const& images);
    IconFlyoutMenuItem(boost::intrusive_ptr<CustomIconMenuItem> record, bool selected,
        utility::ResourceManager const& resources,
        utility::DrawbotImageResourceCache const& images);
    ~IconFlyoutMenuItem() override;

    // BasicFlyoutMenuItem
    void SetItemEnabled(bool enabled) override;

protected:
    void GetIconItemImage(UI_PictureSupplyMessage* message);

    // UI_Node
    void UI_SizeChanged(RectT<float> const& bounds) override;

private:
    void Init_(BasicMenuItem const& record);
    bool HasIcon_() const;

    boost::intrusive_ptr<IconMenuItem> mIconRecord; // one of the two, in separators none
    boost::intrusive_ptr<CustomIconMenuItem> mCustomIconRecord;
    boost::intrusive_ptr<UI_StaticImage> mIconView; // null in separators
};

} // namespace zylui::controls
