#pragma once

#include "zylui/popups/IconColumnMenuItem.h"

namespace zylui::controls {

class ColorMenuItem;
class UI_Swatch;

// A row with a swatch of its colour.
class ZYLUI_API ColorFlyoutMenuItem : public IconColumnMenuItem {
public:
    ColorFlyoutMenuItem(utility::ResourceManager const& resources,
        utility::DrawbotImageResourceCache const& images); // a separator
    ColorFlyoutMenuItem(boost::intrusive_ptr<ColorMenuItem> record, bool selected,
        utility::ResourceManager const& resources,
        utility::DrawbotImageResourceCache const& images);
    ~ColorFlyoutMenuItem() override;

protected:
    // UI_Node
    void UI_SizeChanged(RectT<float> const& bounds) override;

private:
    boost::intrusive_ptr<UI_Swatch> mSwatch; // null in separators; it fades by itself
};

} // namespace zylui::controls
